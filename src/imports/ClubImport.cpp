#include "imports/ClubImport.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/OLWKDaten.h"
#include "imports/ClubNamen.h"
#include "imports/ClubXML.h"
#include "imports/ImportAdresse.h"
#include "imports/StammAnlage.h"

using enum TImportArt;

static constexpr TImportFeld<TOLClubExport> ClubImportFelder[] = {
    {"ClubNr", &TOLClubExport::ClubNr, Zahl},
    {"Abk", &TOLClubExport::Abk},
    {"Ort", &TOLClubExport::Ort},
    {"Nat", &TOLClubExport::Nat},
    {"ClubOrt", &TOLClubExport::ClubOrt},
    {"Region", &TOLClubExport::Region},
    {"Num1", &TOLClubExport::Num1, Zahl},
    {"Num2", &TOLClubExport::Num2, Zahl},
    {"Text1", &TOLClubExport::Text1},
    {"Text2", &TOLClubExport::Text2},
};

const TStamm &TClubImport::Stamm() const
{
  static const TStamm stamm{.Tabelle = "Club",
                            .NrFeld = "ClubNr",
                            .TeilnFelder = {"ClubNr"},
                            .Bleibt = {VakantClubNr, BckChipClubNr},
                            .ErsteNr = 0,
                            .IdentNachNamen = "OrtAbk",
                            .NrFehlt = "Clubnummer fehlt",
                            .NrVorhanden = "Club-Nr. schon vorhanden",
                            .Doppelt = "Verein doppelt",
                            .Unbekannt = "Verein unbekannt",
                            .NichtImportiert = "Verein wurde nicht importiert"};
  return stamm;
}

std::unique_ptr<TXMLImport> TClubImport::CreateXMLImport()
{
  return std::make_unique<TClubXML>(Saetze);
}

void TClubImport::BeforeImport()
{
  QList<TListenClub> liste;
  for (TOLClubExport &club : Saetze)
    liste += {.Ort = &club.Ort};
  UnterscheideLange(Cursor("Club"), Cursor("Teiln"), liste);
  TStammImport::BeforeImport();
}

void TClubImport::Columns(TCSVColumns &csv, TOLClubExport &club) const
{
  ClubColumns(csv, club, true);
}

QStringList TClubImport::Kuerze(const TTable &tabelle, TOLClubExport &club) const
{
  const QString ort = club.Ort;
  const QStringList unlesbar = KuerzeFelder(tabelle, club, ClubImportFelder);
  club.Ort = ort; // until it is known who is meant; in XML the abbreviation may stand there, too
  return unlesbar;
}

int TClubImport::NaechsteNr(TWKCursor &tabelle) const
{
  return GetNextClubNr(tabelle);
}

void TClubImport::BeforeDelete(TWKCursor &tabelle)
{
  for (const QString feld : {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"})
    if (TWKCursor &adress = Cursor("Adress"); !tabelle.IsNull(feld) && adress.Locate("IdNr", tabelle.Value(feld)))
      adress.Delete();
}

// In XML the name and the abbreviation of a club stand in one text. One that means the club as it is changes nothing.
static bool IstSoGemeint(const TTable &tabelle, const TOLClubExport &club)
{
  const QString ort = tabelle.Str("Ort"), abk = tabelle.Str("Abk");
  return club.Abk.isNull() && QStringList{ort, FormatClubAbkOrt(ort, abk), FormatClubOrtAbk(ort, abk)}.contains(
                                  club.Ort, Qt::CaseInsensitive);
}

void TClubImport::PruefeNamen(TWKCursor &tabelle, TOLClubExport &club, bool gefunden)
{
  if (gefunden && (club.Ort.isNull() || IstSoGemeint(tabelle, club))) {
    club.Ort = {};
    return;
  }
  const QString bisher = gefunden ? tabelle.Str("Ort") : QString(); // a long name may stand there with its last words
  club.Ort = Schreibweisen(tabelle, club.Ort).contains(bisher) ? bisher : KuerzeText(tabelle, "Ort", club.Ort);
  const QString ersatz = "IMP" + club.ClubNr;
  bool umbenannt = club.Ort.isEmpty();
  if (umbenannt)
    club.Ort = ersatz;
  const QString abk = gefunden && club.Abk.isNull() ? tabelle.Str("Abk") : club.Abk;
  if (!IsClubUnique(tabelle, club.Ort, abk, !gefunden)) {
    club.Ort = KuerzeText(tabelle, "Ort", ersatz + " " + club.Ort);
    umbenannt = true;
  }
  if (umbenannt)
    FUmbenannt += club.ClubNr + " " + FormatClubOrtAbk(club.Ort, abk);
  else if (gefunden && !MeintDasselbe(bisher, club.Ort))
    FUmbenannt += AndererName(tabelle, bisher, club.Ort);
}

void TClubImport::Speichere(TWKCursor &tabelle, const TOLClubExport &club)
{
  SpeichereFelder(tabelle, club, ClubImportFelder);
  SpeichereClubAdressen(tabelle, Cursor("Adress"), club, IsXML(), FAdressen);
}

void TClubImport::WriteWarnings()
{
  Protokoll.Eintraege("Vereine: Bezeichnung geaendert", FUmbenannt);
  Protokoll.Werte("Vereine, die durch diesen Import verloren gingen", NummernTexte(Verloren));
}
