#include "imports/KatImport.h"

#include "entries/Meldungen.h"
#include "eventdb/event/Besitz.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "imports/KatXML.h"
#include "imports/StammAnlage.h"

using enum TImportArt;

static constexpr TImportFeld<TOLKatExport> KatImportFelder[] = {
    {"KatNr", &TOLKatExport::KatNr, Zahl},
    {"KatKurz", &TOLKatExport::KatKurz},
    {"KatLang", &TOLKatExport::KatLang},
    {"Startgeld", &TOLKatExport::Startgeld, Betrag},
    {"Startgeld2", &TOLKatExport::Startgeld2, Kommazahl},
    {"KatDoResult", &TOLKatExport::KatDoResult, Ja},
    {"AlterVon", &TOLKatExport::AlterVon, Zahl},
    {"AlterBis", &TOLKatExport::AlterBis, Zahl},
};
static constexpr TImportFeld<TOLKatExport> KatImportFelderWettkampf[] = {
    {"KatTx", &TOLKatExport::KatTx},
    {"StartgeldEt", &TOLKatExport::StartgeldEt, Kommazahl},
};

const TStamm &TKatImport::Stamm() const
{
  static const TStamm stamm{.Tabelle = "Kat",
                            .NrFeld = "KatNr",
                            .TeilnFelder = {"KatNr", "MldKatNr"},
                            .Bleibt = {ReserveKatNr},
                            .IdentNachNamen = "KatKurz",
                            .NrFehlt = "Kategoriennummer fehlt",
                            .NrVorhanden = "Kategoriennummer schon vorhanden",
                            .Doppelt = "Kategorie doppelt",
                            .Unbekannt = "Kategorie unbekannt",
                            .NichtImportiert = "Kategorie wurde nicht importiert"};
  return stamm;
}

std::unique_ptr<TXMLImport> TKatImport::CreateXMLImport()
{
  return std::make_unique<TKatXML>(Saetze);
}

void TKatImport::Columns(TCSVColumns &csv, TOLKatExport &kat) const
{
  KatColumns(csv, kat, WKDaten->IsMTWK());
}

QStringList TKatImport::Kuerze(const TTable &tabelle, TOLKatExport &kat) const
{
  const QString kurz = kat.KatKurz;
  QStringList unlesbar =
      KuerzeFelder(tabelle, kat, KatImportFelder) + KuerzeFelder(tabelle, kat, KatImportFelderWettkampf);
  kat.KatKurz = kurz; // until it is known which one is meant
  for (QString &anzahl : kat.KatAnzTeiln)
    LiesWert(anzahl, Zahl, unlesbar);
  return unlesbar;
}

// Several may have one long name.
bool TKatImport::Heisst(const TTable &tabelle, const TOLKatExport &kat) const
{
  const QString &name = kat.KatKurz.isEmpty() ? kat.KatLang : kat.KatKurz;
  return IstErsatz(tabelle, "KatKurz", name) || (!name.isEmpty() && HeisstKat(tabelle, name, {}));
}

int TKatImport::NaechsteNr(TWKCursor &tabelle) const
{
  return GetNextKatNr(tabelle);
}

void TKatImport::DeleteOldData()
{
  TStammImport::DeleteOldData();
  const QSet<int> verwendet = GetNummern(Cursor("Kat"), {"KatTyp1"});
  TWKCursor &typ = Cursor("KatTyp");
  for (typ.First(); !typ.Eof();)
    verwendet.contains(typ.Int("IdNr")) ? typ.Next() : typ.Delete();
}

// A class always has both names, and its short one alone.
void TKatImport::PruefeNamen(TWKCursor &tabelle, TOLKatExport &kat, bool gefunden)
{
  const QString ersatz = "IMP" + kat.KatNr;
  bool umbenannt = false;
  FIstAndere = gefunden && Wahl.ImportAction == iaNeuErzeugen && !HeisstKat(tabelle, kat.KatKurz, kat.KatLang);
  const auto ergaenzt = [&](const QString &name, const QString &andererName) {
    if (!name.isEmpty() || (name.isNull() && gefunden && !FIstAndere))
      return name;
    if (name.isNull() && !andererName.isEmpty())
      return andererName;
    umbenannt = true;
    return ersatz;
  };
  kat.KatKurz = KuerzeText(tabelle, "KatKurz", ergaenzt(kat.KatKurz, kat.KatLang));
  kat.KatLang = ergaenzt(kat.KatLang, kat.KatKurz);
  TWKCursor andere(Daten, "Kat");
  if (!kat.KatKurz.isNull() && andere.Locate("KatKurz", kat.KatKurz, loCaseInsensitive) &&
      !(gefunden && andere.RowId() == tabelle.RowId())) {
    kat.KatKurz = KuerzeText(tabelle, "KatKurz", ersatz + " " + kat.KatKurz);
    umbenannt = true;
  }
  if (umbenannt)
    FUmbenannt += QStringList{kat.KatNr, kat.KatKurz, kat.KatLang}.join(' ');
  else if (const QString bisher = tabelle.Str("KatKurz");
           gefunden && !kat.KatKurz.isNull() && !MeintDasselbe(bisher, kat.KatKurz))
    FUmbenannt += AndererName(tabelle, bisher, kat.KatKurz);
}

void TKatImport::Speichere(TWKCursor &tabelle, const TOLKatExport &kat)
{
  if (FIstAndere) { // course, time limit and start plan stay
    TWKCursor neue(Daten, "Kat");
    neue.Append();
    Daten.InitRec(neue);
    for (const char *feld : {"Maennlich", "AlterVon", "AlterBis", "Startgeld", "Startgeld2", "StartgeldEt"})
      if (tabelle.HasField(feld))
        tabelle.Set(feld, neue.Value(feld));
    neue.Cancel();
  }
  SpeichereFelder(tabelle, kat, KatImportFelder);
  SpeichereFelder(tabelle, kat, KatImportFelderWettkampf);
  if (const QString sex = kat.Geschlecht.toUpper(); !sex.isNull())
    tabelle.Set("Maennlich", sex == "B" ? QVariant() : IsMaennlich(sex));
  if (!kat.KatTyp.isNull())
    tabelle.Set("KatTyp1", KatTypNr(kat.KatTyp));
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    SpeichereWert(tabelle, Feld::KatAnzTeiln[etappe], kat.KatAnzTeiln[etappe], Zahl);
}

void TKatImport::AfterNummer(const QVariant &alt, const QVariant &neu)
{
  if (&Daten == WKDaten.get())
    FolgeKatNr(alt, neu);
}

QVariant TKatImport::KatTypNr(const QString &name)
{
  if (name.isEmpty())
    return {};
  TWKCursor &typ = Cursor("KatTyp");
  const QString gekuerzt = KuerzeText(typ, "Name", name);
  for (typ.First(); !typ.Eof(); typ.Next())
    if (MeintDasselbe(typ.Str("Name"), gekuerzt))
      return typ.Value("IdNr");
  FNeueTypen += gekuerzt;
  return typ.Add({{"Name", gekuerzt}});
}

void TKatImport::WriteSummary()
{
  Protokoll.Eintraege("Kategorientypen", FNeueTypen);
}

void TKatImport::WriteWarnings()
{
  Protokoll.Eintraege("Kategorien: Kurzbezeichnung geaendert", FUmbenannt);
  Protokoll.Werte("Kategorien, die durch diesen Import verloren gingen", NummernTexte(Verloren));
}
