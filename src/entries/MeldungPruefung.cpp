#include "entries/MeldungPruefung.h"

#include "entries/Meldungen.h"
#include "entries/StammPruefung.h"
#include "entries/WKCursor.h"
#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"
#include "scoring/ZeitenDerLinie.h"

using enum TVNMsgDlgTyp;

TMeldungPruefung::TMeldungPruefung(TTable &teiln, TTable &kat, const TMeldeOptionen &optionen, IRueckfragen &user)
    : Teiln(teiln),
      Kat(kat),
      Optionen(optionen),
      User(user)
{
}

int TMeldungPruefung::Alt(const QString &field) const
{
  return VarToInt(Teiln.OldValue(field));
}

QList<TFilterTerm> TMeldungPruefung::AndereMit(const QString &field) const
{
  return {{field, "=", Teiln.Value(field)}, {"IdNr", "<>", Alt("IdNr")}};
}

// --- the fields of the entry

void TMeldungPruefung::PruefeEingabe(const std::function<void()> &extra)
{
  PruefeZusatzChip();
  PruefePflichtfelder();
  PruefeTeamKat();
  User.StopWennMarkiert();
  if (!Teiln.IsNull("Jgg") && !IsInRange(Teiln.Int("Jgg"), 1900, 2100))
    User.MarkFeld("Jgg", "Jahrgang unzulaessig, bitte im Format JJJJ eingeben");
  if (extra)
    extra();
  PruefeStartNr();
  if (Optionen.AlleEtappen) {
    User.StopWennMarkiert();
    for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
      if (Teiln.Bool(Feld::MldKen[etappe]))
        FrageOhneStartzeit(etappe, MLTranslate("Keine Startzeit eingetragen") + "  " + MLTranslate("Etappe") + " " +
                                       QString::number(etappe));
  }
  PruefeBahn();
  if (Optionen.AlleEtappen)
    PruefeChipsAllerEtappen();
  else
    PruefeChip();
  PruefeKat();
  User.StopWennMarkiert();
}

void TMeldungPruefung::PruefeErneut()
{
  PruefeStartNr();
  PruefeKat();
  PruefeClub();
  PruefeTeamKat();
}

void TMeldungPruefung::PruefeZusatzChip()
{
  if (Alt("ClubNr") == BckChipClubNr && Alt("KatNr") == ReserveKatNr)
    User.StopMitFehler("Das ist ein Zusatz-Chip.\\\\nDieser Teilnehmer darf nicht geaendert werden.");
  if (Teiln.Int("ClubNr") == BckChipClubNr)
    User.MarkFeld("ClubNr", "Club-Nr. unzulaessig");
  if (Alt("StartNr") > 0 && IsGeaendert("StartNr") && HatZusatzChip(Alt("StartNr")))
    User.StopMitFehler("Dieser Teilnehmer hat einen Zusatz-Chip.\\\\nDie Startnummer darf nicht geaendert werden.");
}

// At the desk, somebody who only wants another class or card.
static void FrageSchonGemeldet(const TTable &neu, IRueckfragen &user)
{
  const auto gleich = [&](const TTable &teiln, const char *feld) {
    return neu.Str(feld).trimmed().compare(teiln.Str(feld).trimmed(), Qt::CaseInsensitive) == 0;
  };
  if (neu.IsNull("Vorname"))
    return;
  for (TWKCursor teiln("Teiln", {{"IdNr", "<>", neu.OldValue("IdNr")}}); !teiln.Eof(); teiln.Next())
    if (gleich(teiln, "Name") && gleich(teiln, "Vorname") && !IsZusatzChip(teiln) &&
        (neu.IsNull("Jgg") || teiln.IsNull("Jgg") || neu.Int("Jgg") == teiln.Int("Jgg"))) {
      TWKCursor kat("Kat");
      const QString wer = GetLayoutName(teiln, 0) + ", " + GetKatKurzStr(teiln.Value("KatNr"), kat);
      if (!user.Frage(mdtFrageNein, MLTranslate("Schon gemeldet") + ": " + wer,
                      "Soll der Teilnehmer ein zweites Mal gemeldet werden?"))
        user.MarkFeld("Name", "Schon gemeldet");
      return user.StopWennMarkiert();
    }
}

void TMeldungPruefung::PruefePflichtfelder()
{
  if (User.IsSichtbar("StartNr") && Teiln.IsNull("StartNr") &&
      !User.Frage(mdtFrage, "Keine Startnummer eingetragen",
                  "Soll der Teilnehmer ohne Startnummer gespeichert werden?"))
    User.MarkFeld("StartNr", "Eingabe fehlt");
  if (!Optionen.AlleEtappen)
    FrageOhneStartzeit(Optionen.Etappe, "Keine Startzeit eingetragen");
  MarkLeereFelder(Teiln, {"Name", "Maennlich", "KatNr"}, User);
  if (Alt("ClubNr") == VakantClubNr)
    if (const double startgeld = CalcStartgeld(Optionen.Startgeld, Teiln, Kat); startgeld >= 0)
      Teiln.Set("IstStartgeld", startgeld);
  if (Optionen.AlleEtappen || !IsZusatzChip(Teiln))
    MarkLeereFelder(Teiln, {"IstStartgeld"}, User);
  User.StopWennMarkiert();
  if ((IsNeu() || Alt("ClubNr") == VakantClubNr) && !IsVakant(Teiln))
    FrageSchonGemeldet(Teiln, User);
}

// The first one without a start was asked about; the next question comes when others have theirs.
static bool IsVorDerAuslosung(int idNr, int etappe)
{
  TWKCursor teiln("Teiln", {{"IdNr", "<>", idNr}});
  const bool hatAndere = !teiln.Eof();
  while (!teiln.Eof() && ZeitFeld(teiln, Feld::Start[etappe]) >= KeineZeit)
    teiln.Next();
  return hatAndere && teiln.Eof();
}

void TMeldungPruefung::FrageOhneStartzeit(int etappe, const MLText &caption)
{
  const QString start = Feld::Start[etappe];
  const bool kommtNoch = Teiln.IsNull("KatNr") || (etappe == Optionen.Etappe && BrauchtStart()) ||
                         StempeltStart(Teiln.Value("KatNr"), Kat, etappe) || BekommtTeamStart(etappe);
  const auto istAusgelost = [&] { // meanwhile, at another computer
    TWKCursor jetzt("Teiln");
    return !IsNeu() && !IsGeaendert(start) && jetzt.Locate("IdNr", Alt("IdNr")) && ZeitFeld(jetzt, start) < KeineZeit;
  };
  if (User.IsSichtbar(start) && !kommtNoch && ZeitFeld(Teiln, start) >= KeineZeit && !istAusgelost() &&
      !IsVorDerAuslosung(Alt("IdNr"), etappe) &&
      !User.Frage(mdtFrage, caption, "Soll der Teilnehmer ohne Startzeit gespeichert werden?"))
    User.MarkFeld(start, "Eingabe fehlt");
}

bool TMeldungPruefung::BekommtTeamStart(int etappe) const
{
  if (etappe != Optionen.Etappe || Teiln.Int("TeamIdNr") <= 0 || !IsGeaendert("TeamIdNr"))
    return false;
  const TDefaults start = GetTeamStart(Teiln, etappe);
  return !start.isEmpty() && !start[0].second.isNull() && start[0].second.toInt() < KeineZeit;
}

void TMeldungPruefung::PruefeTeamKat()
{
  if (!Teiln.IsNull("TeamIdNr") && IsGeaendert("TeamIdNr") &&
      !TWKCursor("Team").Locate("IdNr;KatNr", QVariantList{Teiln.Value("TeamIdNr"), Teiln.Value("KatNr")}))
    User.MarkFeld("TeamIdNr", "Mannschaft passt nicht zur Kategorie");
}

void TMeldungPruefung::PruefeStartNr()
{
  if (!User.IsSichtbar("StartNr") || Teiln.IsNull("StartNr") || TWKCursor("Teiln", AndereMit("StartNr")).IsEmpty())
    return;
  if (Optionen.Tagesmeldung && IsNeu())
    Teiln.Set("StartNr", NextNumber(Teiln.Folder(), Teiln.TableName(), "StartNr", 1));
  else if (!IsStartNrErlaubt())
    User.MarkFeld("StartNr", "Startnummer schon vorhanden");
}

// A number is shared by the members of a team, and by a runner and his additional card. Who leaves a team gets another.
bool TMeldungPruefung::IsStartNrErlaubt() const
{
  const int team = Teiln.Int("TeamIdNr"), altTeam = Alt("TeamIdNr");
  if (team < 1 && altTeam < 1 && (Optionen.AlleEtappen || !HatZusatzChip(Teiln.Value("StartNr"))))
    return false;
  for (TWKCursor andere("Teiln", AndereMit("StartNr")); !andere.Eof(); andere.Next())
    if (const int sein = andere.Int("TeamIdNr");
        !IsZusatzChip(andere) && (sein < 1 || (sein != team && sein != altTeam)))
      return false;
  return true;
}

void TMeldungPruefung::PruefeBahn()
{
  const QString bahn = Feld::BahnNr[Optionen.Etappe];
  if (User.IsSichtbar(bahn) && !Teiln.IsNull(bahn) && Kat.Locate("KatNr", Teiln.Value("KatNr")) &&
      !Kat.Bool(Feld::BahnIndividuell[Optionen.Etappe]))
    User.MarkFeld(bahn, "Fuer diese Kategorie sind keine individuellen Bahnen erlaubt.");
  User.StopWennMarkiert();
}

// --- cards

void TMeldungPruefung::PruefeChip()
{
  const int etappe = Optionen.Etappe;
  const QString chip = Feld::ChipNr[etappe];
  if (!User.IsSichtbar(chip))
    return;
  if (!Teiln.IsNull(chip)) {
    if (Teiln.Int(chip) < 1)
      User.MarkFeld(chip, "Fehlerhafte Chipnr.");
    else if (IsGeaendert(chip) && !TWKCursor("Teiln", AndereMit(chip)).IsEmpty()) // one that stays was asked for
      FrageDoppelterChip(etappe);
    else if (Teiln.Int(chip) == Optionen.LetzteChipNr && !Optionen.OrgChipNr.isNull())
      FrageChipGeaendert(etappe, Optionen.OrgChipNr);
  }
  User.StopWennMarkiert();
  PruefeChipSatz(etappe, true);
}

void TMeldungPruefung::PruefeChipsAllerEtappen()
{
  GleicheChipsAn();
  QList<int> etappen;
  bool doppeltGefragt = false, geaendertGefragt = false;
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe) {
    const QString chip = Feld::ChipNr[etappe];
    if (!User.IsSichtbar(chip) || Teiln.IsNull(chip))
      continue;
    etappen += etappe;
    if (Teiln.Int(chip) < 1)
      User.MarkFeld(chip, "Fehlerhafte Chipnr.");
    else if (IsGeaendert(chip) && !TWKCursor("Teiln", AndereMit(chip)).IsEmpty() &&
             !std::exchange(doppeltGefragt, true))
      FrageDoppelterChip(etappe);
    if (etappe == Optionen.Etappe && Optionen.OrgChipNr.toInt() > 0 && Teiln.Int(chip) == Optionen.LetzteChipNr) {
      FrageChipGeaendert(etappe, Optionen.OrgChipNr);
      geaendertGefragt = true;
    }
    User.StopWennMarkiert();
  }
  for (const int etappe : etappen)
    PruefeChipSatz(etappe, !geaendertGefragt);
}

// A runner has cards only in the stages that he entered for, and one card in all of them unless he names several.
void TMeldungPruefung::GleicheChipsAn()
{
  QSet<int> chips;
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
    if (!Teiln.Bool(Feld::MldKen[etappe]))
      Teiln.Clear(Feld::ChipNr[etappe]);
    else if (const int chipNr = Teiln.Int(Feld::ChipNr[etappe]); chipNr > 0)
      chips += chipNr;
  if (chips.size() != 1)
    return;
  FGemeinsamerChip = *chips.begin();
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
    if (Teiln.Bool(Feld::MldKen[etappe]))
      Teiln.Set(Feld::ChipNr[etappe], FGemeinsamerChip);
}

static QString GetBesitzer(const TTable &chip)
{
  const TWKCursor besitzer("Teiln", {{"StartNr", "=", chip.Value("StartNr")}, {"ClubNr", "<>", BckChipClubNr}});
  return GetLayoutName(IsZusatzChip(chip) && !besitzer.IsEmpty() ? besitzer : chip, 0).trimmed();
}

void TMeldungPruefung::FrageDoppelterChip(int etappe)
{
  const QString chip = Feld::ChipNr[etappe];
  const TWKCursor andere("Teiln", AndereMit(chip));
  if (User.Frage(mdtFrageNein,
                 MLTranslate("Doppelte Chipnummer:") + " " + Teiln.Str(chip) + " - " + GetBesitzer(andere),
                 "Soll diese Chipnummer trotzdem fuer diesen Teilnehmer eingetragen werden?"))
    return;
  if (Teiln.Int(chip) == Optionen.LetzteChipNr)
    Teiln.Set(chip, Optionen.OrgChipNr);
  User.MarkFeld(chip, "Chip schon vorhanden");
}

void TMeldungPruefung::FrageChipGeaendert(int etappe, const QVariant &bisher, const MLText &frage)
{
  const QString chip = Feld::ChipNr[etappe];
  if (Teiln.Value(chip) == bisher || User.Frage(mdtFrageNein, "", frage))
    return;
  Teiln.Set(chip, bisher);
  User.MarkFeld(chip, "Die Chipnummer wird geaendert.");
}

void TMeldungPruefung::PruefeChipSatz(int etappe, bool fragen)
{
  const QString chip = Feld::ChipNr[etappe];
  const bool hatteKeinen = Teiln.IsNull(chip) && !IsGeaendert(chip); // his controls may have been ticked by hand
  if (IsNeu() || Optionen.IstAnderer || hatteKeinen)
    return;
  TWKCursor satz(Tabelle::Chip[etappe]);
  if (!satz.Locate("IdNr;TbNr", QVariantList{Alt("IdNr"), 1}))
    return;
  FAusgelesen += etappe;
  if (!fragen || satz.Int("ChipCnt") <= 0)
    return;
  if (!Teiln.IsNull(chip))
    FrageChipGeaendert(etappe, satz.Value("ChipNr"),
                       "Die Chipnummer wird geaendert.\\\\nDie gelesenen Stempel bleiben bei diesem Teilnehmer. Mit "
                       "\"Chip zuordnen\" in \"Chips auswerten\" gehen sie an einen anderen.");
  else if (!FrageStempelLoeschen(User))
    User.StopBeiFeld(chip);
  User.StopWennMarkiert();
}

QVariant TMeldungPruefung::NeuerChip() const
{
  if (Optionen.AlleEtappen)
    return FGemeinsamerChip;
  return FAusgelesen.isEmpty() ? Teiln.Value(Feld::ChipNr[Optionen.Etappe]) : QVariant();
}

// --- club and class

void TMeldungPruefung::PruefeKat()
{
  if (!Kat.Locate("KatNr", Teiln.Value("KatNr")))
    User.MarkFeld("KatNr", "Kategorie unbekannt");
}

void TMeldungPruefung::PruefeClub()
{
  if (!Teiln.IsNull("ClubNr") && !TWKCursor("Club").Locate("ClubNr", Teiln.Value("ClubNr")))
    User.MarkFeld("ClubNr", "Verein unbekannt");
}

void TMeldungPruefung::PruefeAufnahme()
{
  PruefeClub();
  const bool bleibtVakant = Alt("ClubNr") == VakantClubNr && !IsGeaendert("Name"); // in whatever language
  if (IsVakant(Teiln) && !bleibtVakant && Teiln.Str("Name").toUpper() != MLTranslate("Vakant").toUpper())
    User.MarkFeld("Name", "Fuer den Vakantplatz bitte als Namen \"Vakant\" eintragen.");
  User.StopWennMarkiert();
  if (BrauchtStart() && NaechsterStart() >= KeineZeit)
    User.StopMitFehler(
        MLTranslate("Es konnte keine Startzeit berechnet werden.\\\\nUeberpruefen Sie die Startlisten-Organisation!") +
        "\r\n" + MLTranslate("Oder tippen Sie seine Startzeit."));
  if (!CheckKatAnzTeiln())
    Abort();
  FragePartner();
  FrageNeuenStart();
}

// Only the class was changed: his team goes with him, or he leaves it.
void TMeldungPruefung::FragePartner()
{
  if (Alt("TeamIdNr") > 0 && !IsGeaendert("TeamIdNr") && IsGeaendert("KatNr") &&
      !TWKCursor("Teiln", AndereMit("TeamIdNr")).IsEmpty() &&
      !User.Frage(mdtFrageAbbruch, GetLayoutName(Teiln, 0), FrageFuersTeam))
    Teiln.Clear("TeamIdNr");
}

bool FrageNeueStarts(const QList<TNeuerStart> &starts, const MLText &caption, IRueckfragen &user)
{
  QStringList text;
  TVNMsgDlgTyp typ = mdtFrage;
  for (const auto &[etappe, bisher, neu, einzeln] : starts) {
    const int nullzeit = WKDaten->EtappeNullZeit[etappe];
    const auto uhrzeit = [&](int start) { return TWKZeit(start, SSMMSS, nullzeit, true).RptText(); };
    const QString name = WKDaten->IsMTWK() ? WKDaten->EtappeName[etappe] + ": " : QString();
    const bool warMassenstart = bisher < KeineZeit;
    text +=
        name +
        (warMassenstart
             ? MLTranslate("Die neue Kategorie startet um %1, die bisherige um %2.").arg(uhrzeit(neu), uhrzeit(bisher))
             : MLTranslate("Die neue Kategorie startet um %1.").arg(uhrzeit(neu)));
    const TWKZeit jetzt(QDateTime::currentDateTime(), SSMMSS, WKDaten->EtappeNzDatum[etappe], nullzeit);
    if (jetzt.Wert >= (warMassenstart ? std::min(bisher, neu) : 0)) // he may be on his way
      typ = mdtFrageNein;
  }
  text += MLTranslate("Soll jetzt der neue Start gelten?");
  return !starts.isEmpty() && user.Frage(typ, caption, text.join('\n'));
}

void TMeldungPruefung::FrageNeuenStart()
{
  if (IsNeu() || !IsGeaendert("KatNr"))
    return;
  QList<TNeuerStart> starts = GetNeueStarts(Alt("KatNr"), Teiln.Int("KatNr"), true);
  starts.removeIf([this](const TNeuerStart &start) {
    return IsGeaendert(Feld::Start[start.Etappe]) || BekommtTeamStart(start.Etappe) || !start.Betrifft(Teiln);
  });
  if (FrageNeueStarts(starts, GetLayoutName(Teiln, 0), User))
    for (const TNeuerStart &start : starts)
      Teiln.Set(Feld::Start[start.Etappe], start.Neu);
}

bool TMeldungPruefung::BrauchtStart() const
{
  return IsNeu() && Optionen.CalcStart && ZeitFeld(Teiln, Feld::Start[Optionen.Etappe]) >= KeineZeit &&
         !StempeltStart(Teiln.Value("KatNr"), Kat, Optionen.Etappe);
}

int TMeldungPruefung::NaechsterStart() const
{
  TWKCursor andere("Teiln");
  return WKDaten->CalcNextFreeStart(Optionen.Etappe, Teiln.Int("KatNr"), andere, Kat, Optionen.CalcStartVorn);
}

bool TMeldungPruefung::CheckKatAnzTeiln()
{
  const QString limit = Feld::KatAnzTeiln[Optionen.Etappe], gemeldet = Feld::MldKen[Optionen.Etappe];
  if (!Kat.Locate("KatNr", Teiln.Value("KatNr")) || Kat.IsNull(limit) ||
      (Optionen.AlleEtappen && !Teiln.Bool(gemeldet)))
    return true;
  const bool kommtDazu = IsGeaendert("KatNr") || !Teiln.OldValue(gemeldet).toBool();
  const int anz = CountKatTeiln(Teiln.Int("KatNr"), Optionen.Etappe) + kommtDazu;
  return anz <= Kat.Int(limit) ||
         User.Frage(mdtFrage, "Zuviele Teilnehmer in dieser Kategorie",
                    MLTranslate("Aktuelle Teilnehmerzahl dieser Kategorie") + ": " + QString::number(anz) + "\r\n" +
                        MLTranslate("Maximale Teilnehmerzahl dieser Kategorie") + ": " + Kat.Str(limit) + "\r\n" +
                        MLTranslate("Trotzdem speichern?"));
}

// --- what is written with it

void TMeldungPruefung::Write()
{
  if (IsNeu())
    Teiln.Set("MldKatNr", Teiln.Value("KatNr"));
  if (BrauchtStart())
    Teiln.Set(Feld::Start[Optionen.Etappe], NaechsterStart());
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe) // the others have no tables
    if (IsGeaendert(Feld::Start[etappe])) {
      if (!Optionen.IstAnderer)
        HoleZielNach(Teiln, etappe);
      WriteStart(Teiln, etappe);
    }
  for (const int etappe : FAusgelesen)
    WriteChipSatz(etappe);
  if (IsVakant(Teiln))
    Teiln.Clear("IstStartgeld");
  else if (Alt("ClubNr") == VakantClubNr) // his place is no longer vacant
    PlaneVakant(Teiln.OldValue("KatNr"), -1);
  WriteTeam();
}

void TMeldungPruefung::WriteChipSatz(int etappe)
{
  TWKCursor satz(Tabelle::Chip[etappe], {{"IdNr", "=", Teiln.Value("IdNr")}});
  const QVariant chipNr = Teiln.Value(Feld::ChipNr[etappe]);
  if (!satz.Locate("TbNr", 1))
    return;
  if (Optionen.AlleEtappen || (!chipNr.isNull() && satz.Int("ChipCnt") != 0))
    return satz.Change({{"ChipNr", chipNr}});
  DeleteAuslesung(Teiln, etappe); // else he would be ranked by a finish that was not his
}

void TMeldungPruefung::WriteTeam()
{
  const int team = VarToInt(Teiln.Value("TeamIdNr")), altTeam = Alt("TeamIdNr");
  if (team == altTeam) {
    if (team > 0 && IsGeaendert("KatNr"))
      MoveTeamToKat(team, Teiln);
    return;
  }
  Merke(mkTeam, 0, Teiln.Int("IdNr"), {{.Nr = std::max(team, 0)}});
  if (altTeam > 0)
    LeaveTeam(Teiln, altTeam);
  if (team > 0)
    JoinTeam(Teiln, Optionen.Etappe);
  if (altTeam > 0 && TeiltStartNr(Teiln, altTeam) && !HatZusatzChip(Teiln.Value("StartNr"))) // it stays with the team
    Teiln.Set("StartNr", NextNumber(Teiln.Folder(), Teiln.TableName(), "StartNr", 1));
}
