#pragma once
// What a scoreboard shows of one runner on his way to a point of the course: the start, a radio control or the finish.

#include "speaker/LiveZeiten.h"

struct TAnzeigeLaeufer {
  QString Platz, StartNr, Zeit, Diff, Name, Club, Nat;
  bool operator==(const TAnzeigeLaeufer &) const = default;
};

struct TAnzeigeBild {
  TAnzeigeLaeufer Aktuell, Naechster, Fuehrender;
  bool IsAngekommen = false; // or out of the race: nothing changes any more
  bool IsAmStart = false;
};

class TAnzeigetafel
{
public:
  enum TPunkt { Ziel = 0, Start = 1, ErsterPosten = 2 }; // as the library knows them

  explicit TAnzeigetafel(TLiveZeiten &live)
      : Live(live)
  {
  }

  int KatNr = 0;
  int Punkt = Ziel;
  TWKZeitFormat ZeitFormat = SSMMSS;
  int NameLayout = 0;

  QStringList Punkte(); // of the class, by their numbers, which hold until this is asked again
  TAnzeigeBild Bild(int idNr, const QDateTime &jetzt);
  QString Liste(); // the ranking there, as CSV

  // Who is shown: he competes, and leads his team or has none.
  bool IsGezeigt();

private:
  QList<TLivePlatz> Rangliste();
  TFunkposten Posten() const;
  TAnzeigeLaeufer Person(int idNr);
  TAnzeigeLaeufer Platziert(const TLivePlatz &platz);
  QString StartText(int start) const;

  TLiveZeiten &Live;
  QList<TFunkposten> FPosten;
};
