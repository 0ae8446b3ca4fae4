/*
 * Turns the live times into the texts of a scoreboard: Bild for one runner, Liste for the whole
 * ranking of the class. Both take the ranking at the chosen point from Rangliste and format its
 * lines with Platziert. Punkt is a number in the list that Punkte returned last, because Punkte
 * also fills FPosten, where Posten looks it up. The methods that look at runners move
 * Live.TeilnDB, so a caller can't rely on its position afterwards.
 */
#include "speaker/Anzeigetafel.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"

QStringList TAnzeigetafel::Punkte()
{
  // The finish is taken out, since it already has the fixed number 0.
  FPosten = GetFunkposten(KatNr, Live.SpKatDB);
  FPosten.removeIf([](const TFunkposten &p) { return p.IsZiel(); });
  QStringList punkte{MLTranslate("Ziel"), MLTranslate("Start")};
  for (const TFunkposten &posten : std::as_const(FPosten))
    punkte += posten.Bezeichnung();
  return punkte;
}

TFunkposten TAnzeigetafel::Posten() const
{
  // Number 3 is FPosten[1]. A number beyond the list, as after a change of class, falls back to
  // the finish.
  return Punkt < ErsterPosten ? LiveZiel : FPosten.value(Punkt - ErsterPosten, LiveZiel);
}

bool TAnzeigetafel::IsGezeigt()
{
  return Live.IsKatTeiln() && !Live.TeilnDB.Bool(Feld::AKKen[Live.Etappe]);
}

// At the start: in the order of the start times, without places.
QList<TLivePlatz> TAnzeigetafel::Rangliste()
{
  QList<TLivePlatz> liste;
  if (Punkt != Start) {
    liste = Live.Rangliste(KatNr, Posten());
    // At the finish the live ranking also holds runners who are out of the race; here only those
    // in good standing stay.
    liste.removeIf([](const TLivePlatz &platz) { return platz.ncKen != ncOK; });
    return liste;
  }
  const TFilterScope kat(Live.TeilnDB, "KatNr=" + QString::number(KatNr));
  for (Live.TeilnDB.First(); !Live.TeilnDB.Eof(); Live.TeilnDB.Next())
    if (IsGezeigt()) {
      const TLiveStand stand = Live.Stand();
      // The start time takes the place of the running time, so that sorting and Platziert work
      // with the same field.
      liste += TLivePlatz{{{stand.IdNr, stand.Start}}};
    }
  // Runners with the same start time keep the order of the table.
  std::ranges::stable_sort(liste, {}, &TLivePlatz::Zeit);
  return liste;
}

TAnzeigeLaeufer TAnzeigetafel::Person(int idNr)
{
  // Leaves the table on this runner, which the name and club lookups below need. A team shows the
  // names of its members, and its own name in place of the club.
  TTable &teiln = Live.TeilnDB;
  if (!teiln.Locate("IdNr", idNr))
    return {};
  const bool isTeam = !teiln.IsNull("TeamIdNr");
  TAnzeigeLaeufer person{.StartNr = teiln.Int("StartNr") > 0 ? teiln.Str("StartNr") : QString()};
  person.Name = isTeam ? GetTeamNamesStr(teiln, Live.RefTeilnDB, NameLayout) : GetLayoutName(teiln, NameLayout);
  const QString club = GetClubStr(teiln.Value("ClubNr"), Live.ClubDB, true);
  person.Nat = GetTeilnNat(teiln, Live.ClubDB);
  person.Club = isTeam ? GetTeilnTeamName(teiln, Live.TeamDB) : club;
  return person;
}

QString TAnzeigetafel::StartText(int start) const
{
  return TWKZeit(start, ZeitFormat, WKDaten->GetAktNullzeit(Live.Etappe), true).RptText();
}

// At the start Zeit is a start time, and there is nobody to be behind, so Diff stays empty.
TAnzeigeLaeufer TAnzeigetafel::Platziert(const TLivePlatz &platz)
{
  TAnzeigeLaeufer laeufer = Person(platz.IdNr);
  laeufer.Platz = platz.Platz > 0 ? QString::number(platz.Platz) : QString();
  laeufer.Zeit = Punkt == Start ? StartText(platz.Zeit) : TWKZeit(platz.Zeit, ZeitFormat).RptText();
  laeufer.Diff = Punkt == Start ? QString() : TWKZeit(platz.Diff, ZeitFormat).RptDiffText();
  return laeufer;
}

TAnzeigeBild TAnzeigetafel::Bild(int idNr, const QDateTime &jetzt)
{
  TAnzeigeBild bild{.Aktuell = Person(idNr), .IsAmStart = Punkt == Start};
  // An unknown runner gives an empty picture.
  if (!Live.TeilnDB.Locate("IdNr", idNr))
    return bild;
  const TLiveStand stand = Live.Stand();
  const int laufzeit = stand.LaufZeit(Live.Jetzt(jetzt));
  if (Punkt == Start) {
    // Until the start, Zeit shows the start time and Diff the countdown; from then on Zeit is
    // empty and Diff counts up.
    const bool isVorher = laufzeit < 0 || laufzeit >= ZeitMarken;
    bild.Aktuell.Zeit = isVorher ? StartText(stand.Start) : QString();
    bild.Aktuell.Diff = TWKZeit(laufzeit, isVorher ? SSMMSS : ZeitFormat).RptText();
    return bild;
  }
  const QList<TLivePlatz> liste = Rangliste();
  const int beste = liste.isEmpty() ? KeineZeit : liste.first().Zeit, zeit = Live.ZeitAm(stand, Posten());
  if (!liste.isEmpty())
    bild.Fuehrender = Platziert(liste.first());
  // Being out of the race matters only at the finish; at a radio control his time there still
  // counts as an arrival.
  const bool isRaus = Punkt == Ziel && stand.ncKen != ncOK;
  bild.IsAngekommen = isRaus || zeit < ZeitMarken;
  const auto er = std::ranges::find(liste, idNr, &TLivePlatz::IdNr);
  if (isRaus)
    bild.Aktuell.Zeit = TWKZeit(KeineZeit, stand.ncKen, ZeitFormat).RptText();
  else if (er != liste.end())
    bild.Aktuell = Platziert(*er);
  else if (bild.IsAngekommen) // he was there, but is out of the race since
    bild.Aktuell.Zeit = TWKZeit(zeit, ZeitFormat).RptText();
  else {
    // Still on his way: with 30:00, 32:00 and 35:00 in the ranking and 31:10 on his clock, Diff is
    // 1:10 behind the leader and Naechster is the runner with 32:00, the next one he can still
    // beat.
    bild.Aktuell.Zeit = TWKZeit(laufzeit, ZeitFormat).RptText();
    bild.Aktuell.Diff = TWKZeit(WKZeitSub(laufzeit, beste), ZeitFormat).RptDiffText();
    const auto naechster = std::ranges::find_if(liste, [&](const TLivePlatz &p) { return p.Zeit >= laufzeit; });
    if (naechster != liste.end())
      bild.Naechster = Platziert(*naechster);
  }
  return bild;
}

QString TAnzeigetafel::Liste()
{
  QString text;
  for (const MLText spalte : {"StartNr", "Name", "Verein", "Nat", "Pl", "Zeit", "Diff"})
    text += MLTranslate(spalte) + ';';
  // Every field ends with a semicolon, the last one too, and the break is written before each
  // line, so one more closes the text.
  for (const TLivePlatz &platz : Rangliste()) {
    const TAnzeigeLaeufer l = Platziert(platz);
    text += "\r\n";
    for (const QString &zelle : {l.StartNr, l.Name, l.Club, l.Nat, l.Platz, l.Zeit, l.Diff})
      text += WriteCSVField(zelle, ';', '"') + ';';
  }
  return text + "\r\n";
}
