#pragma once
// Gives read-outs to entries. The object is one transaction: nothing lasts without Commit, and nothing waits while it
// exists. It shows no message; a failure throws EDatabaseError. Entries are named by their IdNr.
//
//     TZuordnung zuordnung(etappe);
//     zuordnung.Zuordnen(reserve, anna);
//     zuordnung.Commit();
//
// A read-out that leaves an entry takes along its punched start and finish, what was corrected in it, the card number
// that it had brought, and what it had added to another one. Additional cards stay with their runner.
// windows/ChipFragen.h asks the user first.

#include "eventdb/event/Merkzettel.h"
#include "eventdb/tables/DBTable.h"
#include "platform/tables/Folder.h"
#include "scoring/Auswertung.h"

bool IsReserveTeiln(const TTable &teiln); // made for a card that waits for its runner
QList<int> GetKartenBesitzer(int chipNr, int etappe,
                             TTable &teiln); // by the first number or, when none has it, the second

// Tells a read-out from a later one of its entry. None has the default.
using TKennung = std::tuple<int, int, TMoment>;
TKennung Kennung(const TChipSatz &satz);
QHash<int, TKennung> GetKennungen(TTable &chip); // of all entries, as the open table has them

[[noreturn]] void ThrowChanged(); // another computer was faster

struct TAnmeldung {
  QString Name, Vorname;
  QVariant ClubNr;
  int KatNr = 0;
  bool Maennlich = true;
};

class TZuordnung
{
  struct TFrischeBatch : TBatch {
    TFrischeBatch(); // reads the event's settings again, which another computer may have corrected
  };
  const TThrowDBErrors FThrowing;
  TFrischeBatch FBatch;
  const std::unique_ptr<TAuswertung> FAuswertung;

public:
  explicit TZuordnung(int etappe);
  void Commit() { FBatch.Commit(); }

  const int Etappe;
  TAuswertung &Auswertung; // after Speichern it has the stored read-out, evaluated
  TTable TeilnDB;

  TTable &Teiln(int idNr); // TeilnDB on that entry
  std::optional<TChipSatz> Auslesung(int idNr);
  void PruefeGesehen(int idNr, const TKennung &gesehen); // refuses when it is another one than the user saw

  // In place of the one that he has. The card's number becomes his; status 1 and 3 become 0.
  void Speichern(const TChipSatz &satz, int idNr);
  int NeueReserve(const TChipSatz &satz);

  // Each takes the read-out of "von", which may be a reserve entry or a runner.
  void Zuordnen(int von, int an);       // to one who has none; a reserve entry is deleted
  QStringList Mischen(int von, int an); // fills the gaps of his own, and stays as additional chip; what was taken
  void Tauschen(int von, int an);
  void Loeschen(int von); // a reserve entry goes with it
  void Anmelden(int reserve, const TAnmeldung &anmeldung);

private:
  struct TGenommen {
    TChipSatz Satz;
    QList<TMerk> Karte;        // its punches before they were corrected
    QList<TMerk> VorWettkampf; // its run was over before the event began
  };
  TChipSatz Gespeichert(int idNr);
  TGenommen Wegnehmen(int idNr);
  void Geben(const TGenommen &auslesung, int idNr);
  QList<int> Trennen(int idNr);
  void TrenneZusatz(int zusatz);
  void Verbinden(int idNr, const QList<int> &zusatzChips);
  TGenommen Abgeben(int idNr); // a reserve entry goes with it
  std::unique_ptr<TChipSatz> Geprueft(int idNr, int laeufer);
};
