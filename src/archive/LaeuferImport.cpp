#include "archive/LaeuferImport.h"

#include "archive/LaeuferXML.h"
#include "eventdb/event/Besitz.h"
#include "foundation/text/Allgemein.h"
#include "imports/ClubNamen.h"
#include "imports/ImportAdresse.h"
#include "imports/ImportFelder.h"
#include "imports/StammAnlage.h"

using enum TImportArt;

namespace {
using T = TArTeilnSatz;
constexpr TImportFeld<TArTeilnSatz> LaeuferFelder[] = {
    {"ChipNr", &T::ChipNr, Zahl},   {"ChipNrEmit", &T::ChipNrEmit, Zahl},
    {"DBIdNr", &T::DBIdNr},         {"IOFIdNr", &T::IOFIdNr},
    {"Name", &T::NachName},         {"Vorname", &T::Vorname},
    {"Rang", &T::Rang, Zahl},       {"RangPunkte", &T::RangPunkte, Kommazahl},
    {"Num1", &T::Num1, Zahl},       {"Num2", &T::Num2, Zahl},
    {"Num3", &T::Num3, Zahl},       {"Text1", &T::Text1},
    {"Text2", &T::Text2},           {"Text3", &T::Text3},
    {"MietChip", &T::MietChip, Ja},
};
} // namespace

std::unique_ptr<TXMLImport> TLaeuferImport::CreateXMLImport()
{
  return std::make_unique<TLaeuferXML>(Saetze);
}

// --- old data: clubs and classes go only together with all runners

void TLaeuferImport::DeleteOldData()
{
  TWKCursor &teiln = Cursor("Teiln"), &adress = Cursor("Adress");
  if (Option("ClubNew", true)) {
    adress.DeleteAll();
    Cursor("Club").DeleteAll();
  } else
    for (const int nr : GetNummern(teiln, {"AdressIdNr"}))
      if (adress.Locate("IdNr", nr))
        adress.Delete();
  if (Option("ClassNew", true))
    Cursor("Kat").DeleteAll();
  teiln.DeleteAll();
}

void TLaeuferImport::BeforeImport()
{
  FUmbenannteClubs = UnterscheideLange(Cursor("Club"), Cursor("Teiln"), Saetze);
}

// --- one runner

QVariant TLaeuferImport::KatNr(const TArTeilnSatz &satz)
{
  if (TextToInt(satz.KatNr) <= 0)
    return {};
  const int nr = KatNrOderNeu(Cursor("Kat"), satz.KatNr, satz.KatKurz, satz.KatLang,
                              FVergleich.IstKatUmbenannt(*this, Saetze, satz), FKats, FUmbenannteKats);
  NenneAnderen(FVergleich.Kat(Cursor("Kat"), satz.KatKurz, satz.KatLang));
  return nr;
}

QVariant TLaeuferImport::ClubNr(const TArTeilnSatz &satz)
{
  const QVariant nr = ClubNrOderNeu(Cursor("Club"), satz.Club, FVergleich.IstClubUmbenannt(*this, Saetze, satz), FClubs,
                                    FUmbenannteClubs);
  NenneAnderen(FVergleich.Club(Cursor("Club"), satz.Club));
  return nr;
}

std::optional<int> TLaeuferImport::Finde(const TArTeilnSatz &satz)
{
  if (Wahl.ImportAction == iaNeuErzeugen || Wahl.ImportAction == iaAlleNeu)
    return {};
  const TTeilnIdent &ident = FindeIdent(Wahl.ImportIdentField.isEmpty() ? "DBIdNr" : Wahl.ImportIdentField);
  const auto werte = [&](const TArTeilnSatz &zeile) {
    return ident.Name == "Name"         ? QStringList{zeile.NachName, zeile.Vorname}
           : ident.Name == "ChipNr"     ? QStringList{NummerText(zeile.ChipNr)}
           : ident.Name == "ChipNrEmit" ? QStringList{NummerText(zeile.ChipNrEmit)}
                                        : QStringList{zeile.DBIdNr};
  };
  if (!FSuche) {
    FSuche.emplace(Cursor("Teiln"), ident, 0);
    for (TArTeilnSatz zeile : Saetze) {
      KuerzeFelder(Cursor("Teiln"), zeile, LaeuferFelder);
      FSuche->Zaehle(werte(zeile));
    }
  }
  const std::optional<int> idNr =
      FSuche->FindePerson(Cursor("Teiln"), werte(satz), {satz.NachName, satz.Vorname, ReadGebJahr(satz.Jgg)}, FGelesen);
  if (!idNr && Wahl.ImportAction == iaNurAendern)
    throw EImportFehler{ident.Unbekannt};
  return idNr;
}

void TLaeuferImport::Import(TArTeilnSatz &satz)
{
  TWKCursor &teiln = Cursor("Teiln");
  QStringList unlesbar = KuerzeFelder(teiln, satz, LaeuferFelder);
  for (QString *nummer : {&satz.Jgg, &satz.KatNr, &satz.Club.ClubNr})
    LiesWert(*nummer, Zahl, unlesbar);
  NenneUnlesbare(unlesbar);
  const std::optional<int> idNr = Finde(satz);
  if (idNr)
    FGelesen += *idNr;
  if (idNr && Wahl.ImportAction == iaNurNeue) {
    ++Zahlen.Geaendert;
    return;
  }
  if (idNr) {
    teiln.Locate("IdNr", *idNr);
    teiln.Edit();
  } else {
    teiln.Append();
    Daten.InitRec(teiln);
    teiln.NumberOnPost("IdNr");
  }
  Speichere(teiln, satz);
  if (teiln.Str("Name").isEmpty())
    Hinweis("Name fehlt");
  PostWennAnders(teiln);
  FGelesen += teiln.Int("IdNr");
  if (FSuche)
    FSuche->Merke(teiln);
  ++(idNr ? Zahlen.Geaendert : Zahlen.Neu);
}

void TLaeuferImport::Speichere(TWKCursor &teiln, const TArTeilnSatz &satz)
{
  SpeichereFelder<TArTeilnSatz>(teiln, satz, LaeuferFelder);
  for (const char *chip : {"ChipNr", "ChipNrEmit"})
    if (teiln.Int(chip) <= 0)
      teiln.Clear(chip);
  if (!satz.Jgg.isNull())
    teiln.Set("Jgg", TextToInt(satz.Jgg) < 0 ? QVariant() : ExpandYear(TextToInt(satz.Jgg)));
  if (!satz.Sex.isEmpty())
    teiln.Set("Maennlich", IsMaennlich(satz.Sex));
  if (!satz.Club.ClubNr.isNull() || !satz.Club.Ort.isNull())
    teiln.Set("ClubNr", ClubNr(satz));
  if (!satz.KatNr.isNull())
    teiln.Set("KatNr", KatNr(satz));
  teiln.Set("AdressIdNr", SpeichereAdresse(Cursor("Adress"), teiln.Value("AdressIdNr"), satz.Adresse, FAdressen));
}

// --- protocol

void TLaeuferImport::AfterImport()
{
  std::vector<std::pair<int, QString>> chips, chipsEmit;
  std::vector<std::pair<QString, QString>> dbIdNr, namen;
  TWKCursor &teiln = Cursor("Teiln");
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    for (const auto &[feld, liste] : {std::pair("ChipNr", &chips), std::pair("ChipNrEmit", &chipsEmit)})
      if (const int nr = teiln.Int(feld); nr > 0)
        liste->emplace_back(nr, QString::number(nr));
    if (const QString id = teiln.Str("DBIdNr"); !id.isEmpty())
      dbIdNr.emplace_back(id.toCaseFolded(), id);
    if (const QString name = GetLayoutName(teiln, 1).trimmed(); !name.isEmpty())
      namen.emplace_back(name.toCaseFolded(), name);
  }
  FDoppelteChips = Doppelte(chips);
  FDoppelteChipsEmit = Doppelte(chipsEmit);
  FDoppelteDBIdNr = Doppelte(dbIdNr);
  FDoppelteNamen = Doppelte(namen);
  FDoppelteNamen.removeDuplicates();
}

void TLaeuferImport::WriteSummary()
{
  Protokoll.Anzahl("Teilnehmer-Adressen", FAdressen);
  Protokoll.Leer();
  Protokoll.Spalten("Eingefuegt", "Anz_Gefunden", "Fehlers");
  Protokoll.Anzahl("Vereine", FClubs);
  Protokoll.Anzahl("Kategorien", FKats);
}

void TLaeuferImport::WriteWarnings()
{
  Protokoll.Werte("Teilnehmer: doppelte Datenbank-Id", FDoppelteDBIdNr);
  Protokoll.Eintraege("Teilnehmer: doppelte Namen", FDoppelteNamen);
  Protokoll.Werte("Teilnehmer: doppelte Chip-Nummern", FDoppelteChips);
  Protokoll.Werte("Teilnehmer: doppelte Chip-Nummern Emit", FDoppelteChipsEmit);
  Protokoll.Eintraege("Vereine: Bezeichnung geaendert", FUmbenannteClubs);
  Protokoll.Eintraege("Kategorien: Kurzbezeichnung geaendert", FUmbenannteKats);
}
