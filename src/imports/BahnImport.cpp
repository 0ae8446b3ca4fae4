#include "imports/BahnImport.h"

#include "courses/Bahnen.h"
#include "eventdb/event/Besitz.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/TeilnExport.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "imports/BahnXML.h"
#include "imports/ImportFelder.h"
#include "imports/StammAnlage.h"
#include "platform/files/IniFile.h"
#include "scoring/BahnPosten.h"
#include "scoring/ChipSatz.h"
#include "scoring/Funkposten.h"

#include <QScopeGuard>

constexpr int ErsteFreieNr = 9001, MaxStartCodeNr = 9;

TBahnImport::TBahnImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll,
                         bool mitPunkten)
    : TImport(daten, wahl, protokoll),
      FMitPunkten(mitPunkten),
      FPostenNeu(Option("ControlsNew", true)),
      FEtappe(WKDaten->aktEtappe),
      FFormat(IsXML() ? bfXML : TBahnFormat(TIniFile(wahl.IniFilename).ReadInteger("Import", "Format", bfCSV))),
      FBahnNrFeld(Feld::BahnNr[FEtappe])
{
}

bool TBahnImport::HatIndividuelle()
{
  return Cursor("Kat").Locate(Feld::BahnIndividuell[FEtappe], true);
}

// --- reading

QString TBahnImport::Datei() const
{
  const char *key = FFormat == bfCondes ? "CondesTxtFile" : FFormat == bfOCAD ? "OCADTxtFile" : nullptr;
  return key ? TIniFile(Wahl.IniFilename).ReadString("Import", key) : TImport::Datei();
}

void TBahnImport::ReadText(const QString &text)
{
  FDaten.Bahnen = ReadBahnText(FFormat, text, Daten.App + "0015_V12");
  if (FFormat == bfCSV)
    CheckSpalten(text.section('\n', 0, 0), LoadExportCSVLabelBahn());
}

std::unique_ptr<TXMLImport> TBahnImport::CreateXMLImport()
{
  return std::make_unique<TBahnXML>(FDaten);
}

// --- old data

void TBahnImport::DeleteOldData()
{
  for (const TBahnSatz &satz : FDaten.Bahnen)
    for (const TBahnSatz::TPosten &posten : satz.Posten)
      FDateiHatPunkte = FDateiHatPunkte || posten.Punkte.value_or(0) > 0;
  FAltePosten = GetNummern(Cursor(Tabelle::PosBes[FEtappe]), {"CodeNr"});
  if (Wahl.ImportAction == iaNeuErzeugen) {
    for (const QString tabelle : {"Kat", "Teiln"})
      if (tabelle == "Kat" || HatIndividuelle())
        TWKCursor(Daten, tabelle, {{FBahnNrFeld, "<>", {}}}).ChangeAll({{FBahnNrFeld, {}}});
    // A course that the file has only in part stays as it was.
    QSet<int> bleibt;
    for (const TBahnSatz &satz : FDaten.Bahnen)
      if (!satz.Fehler.isEmpty() && (LocateBahn(satz.BahnNr) || LocateBez(satz.Bez)))
        bleibt += Cursor(Tabelle::Bahnen[FEtappe]).Int("BahnNr");
    TWKCursor &bahnen = Cursor(Tabelle::Bahnen[FEtappe]);
    FAlteBahnen = GetNummern(bahnen, {"BahnNr"});
    for (bahnen.First(); !bahnen.Eof(); bahnen.Next())
      if (bahnen.Int("TbNr") == 1)
        FStartplaene.emplaceBack(bahnen.Str("Bez"),
                                 GetWerte(bahnen, {Feld::Startbox[FEtappe], Feld::StartZ1[FEtappe],
                                                   Feld::StartInt[FEtappe], "JagdStartZ1", "JagdStartZL"}));
    for (bahnen.First(); !bahnen.Eof();)
      bleibt.contains(bahnen.Int("BahnNr")) ? bahnen.Next() : bahnen.Delete();
  }
}

// --- one course

bool TBahnImport::LocateBahn(int bahnNr)
{
  return Cursor(Tabelle::Bahnen[FEtappe]).Locate("BahnNr;TbNr", QVariantList{bahnNr, 1});
}

bool TBahnImport::LocateBez(const QString &bez)
{
  TWKCursor &bahnen = Cursor(Tabelle::Bahnen[FEtappe]);
  return bahnen.Locate("Bez;TbNr", QVariantList{KuerzeText(bahnen, "Bez", bez), 1}, loCaseInsensitive);
}

void TBahnImport::ImportSatz(int nr)
{
  aktSatz = nr;
  const TBahnSatz &satz = FDaten.Bahnen.at(nr);
  const bool istEigene = !FMitPunkten && satz.StartNr > 0;
  auto refused = qScopeGuard([&] { FStartNr.Fehler += istEigene; });
  if (!satz.Fehler.isEmpty()) {
    ++FPosten.Fehler;
    throw EImportFehler{satz.Fehler};
  }
  if (satz.Bez.isEmpty())
    throw EImportFehler{"Bahnbezeichnung fehlt"};
  istEigene ? ImportEigene(satz) : (void)ImportBahn(satz);
  refused.dismiss();
}

// Answers its number.
int TBahnImport::ImportBahn(TBahnSatz satz)
{
  const TZiel ziel = FindeBahn(satz);
  if (!FMitPunkten && satz.StartNr > 0 && !ziel.Gefunden)
    satz.Bez += ' ' + QString::number(ziel.BahnNr);
  satz.Bez = KuerzeText(Cursor(Tabelle::Bahnen[FEtappe]), "Bez", satz.Bez);
  if (LocateBez(satz.Bez) && Cursor(Tabelle::Bahnen[FEtappe]).Int("BahnNr") != ziel.AlteNr)
    throw EImportFehler{"Bezeichnung schon vorhanden"};
  if (LocateBahn(ziel.AlteNr) && !IsBahnFrei(ziel.AlteNr, FEtappe))
    if (const QString bisher = Cursor(Tabelle::Bahnen[FEtappe]).Str("Bez"); !MeintDasselbe(bisher, satz.Bez))
      FUmbenannt += QString("%1 %2 -> %3").arg(ziel.BahnNr).arg(bisher, satz.Bez);
  Speichere(satz, ziel);
  if (satz.StartNr < 1)
    FImportiert += ziel.BahnNr;
  if (satz.Posten.size() > MaxPostenInBahn)
    FZuLang += QString("%1 %2 (%3)").arg(ziel.BahnNr).arg(satz.Bez).arg(satz.Posten.size());
  ++(ziel.Gefunden ? Zahlen.Geaendert : Zahlen.Neu);
  return ziel.BahnNr;
}

// In XML a number is only the place of the course in its file. It means a course here as long as no other line has that
// one's name. Elsewhere it may stand in two lines by mistake, and then the name decides.
bool TBahnImport::LocateNr(const TBahnSatz &satz)
{
  if (satz.BahnNr < 1 || !LocateBahn(satz.BahnNr))
    return false;
  const auto meint = [&, bez = Cursor(Tabelle::Bahnen[FEtappe]).Str("Bez")](const TBahnSatz &zeile) {
    return MeintDasselbe(bez, KuerzeText(Cursor(Tabelle::Bahnen[FEtappe]), "Bez", zeile.Bez));
  };
  const auto hatNr = [&](const TBahnSatz &zeile) { return zeile.BahnNr == satz.BahnNr && zeile.StartNr < 1; };
  if (IsXML())
    return std::ranges::none_of(FDaten.Bahnen, meint);
  if (satz.StartNr < 1 && !meint(satz) && std::ranges::count_if(FDaten.Bahnen, hatNr) > 1)
    throw EImportFehler{"Bahn-Nr. schon vorhanden"};
  return true;
}

TBahnImport::TZiel TBahnImport::FindeBahn(const TBahnSatz &satz)
{
  const int aktion = Wahl.ImportAction;
  const bool nurAendern = aktion == iaNurAendern, nachNamen = Wahl.ImportIdentField == "Bez";
  TZiel ziel{satz.BahnNr, -1, false};
  if (nurAendern || aktion == iaNeueUndAendern) {
    if (nurAendern && !nachNamen && satz.BahnNr < 1 && !IsXML())
      throw EImportFehler{"Bahnnummer fehlt"};
    ziel.Gefunden = ((nachNamen || IsXML()) && LocateBez(satz.Bez)) || (!nachNamen && LocateNr(satz));
    if (nurAendern && !ziel.Gefunden)
      throw EImportFehler{"Bahn nicht gefunden"};
  }
  TWKCursor &bahnen = Cursor(Tabelle::Bahnen[FEtappe]);
  if (ziel.Gefunden) {
    ziel.AlteNr = bahnen.Int("BahnNr");
    if (FImportiert.contains(ziel.AlteNr)) // another one of this file
      throw EImportFehler{"Bezeichnung schon vorhanden"};
    if (nurAendern || ziel.BahnNr < 1 || IsXML())
      ziel.BahnNr = ziel.AlteNr;
  } else if (ziel.BahnNr < 1 || (IsXML() && LocateBahn(ziel.BahnNr))) {
    ziel.BahnNr = GetNextIdNr(bahnen, "BahnNr", ErsteFreieNr);
    ++FAutomatisch;
  }
  if (ziel.BahnNr == ziel.AlteNr)
    return ziel;
  if (ziel.Gefunden && !IsBahnFrei(ziel.AlteNr, FEtappe)) {
    Hinweis("Die alte Nummer bleibt, weil sie noch verwendet wird", ": " + QString::number(ziel.AlteNr));
    ziel.BahnNr = ziel.AlteNr;
  } else if (LocateBahn(ziel.BahnNr)) {
    throw EImportFehler{"Bahn-Nr. schon vorhanden"};
  }
  return ziel;
}

void TBahnImport::Speichere(const TBahnSatz &satz, const TZiel &ziel)
{
  TWKCursor &bahnen = Cursor(Tabelle::Bahnen[FEtappe]);
  if (ziel.Gefunden) {
    if (ziel.BahnNr != ziel.AlteNr)
      WriteBahnFortsetzung(ziel.AlteNr, bahnen, {}); // its further records come anew
    LocateBahn(ziel.AlteNr);
    bahnen.Edit();
  } else {
    bahnen.Append();
    Daten.InitRec(bahnen);
    for (const auto &[bez, plan] : FStartplaene)
      if (MeintDasselbe(bez, satz.Bez))
        SetWerte(bahnen, plan);
  }
  const QVariant bisherKm = bahnen.Value("BahnKm");
  SetWerte(bahnen, {{"BahnNr", ziel.BahnNr}, {"TbNr", 1}, {"Bez", satz.Bez}});
  SetWerte(bahnen, satz.Kopf);
  // Our own file has one decimal.
  if (FFormat == bfCSV && !bisherKm.isNull() && KommaZahl(VarToFloatStr(bisherKm, 1)) == bahnen.Value("BahnKm"))
    bahnen.Set("BahnKm", bisherKm);
  const bool istTyp = satz.CodeCheckTyp == 1 || IsInRange(satz.CodeCheckTyp, 10, 12);
  bahnen.Set("CodeCheckTyp", istTyp && !FMitPunkten ? satz.CodeCheckTyp : 0);
  if (!FMitPunkten)
    bahnen.Set("PNrEnde1", satz.Teiler);
  PostWennAnders(bahnen);
  const QList<int> codes = satz.Codes().mid(0, MaxPostenInBahn);
  if (TChipSatz::ReadZRBahnPostenFromDB(ziel.BahnNr, bahnen) != codes)
    TChipSatz::WriteZRBahnPostenToDB(ziel.BahnNr, bahnen, codes);
  for (const TBahnSatz::TPosten &posten : satz.Posten)
    if (posten.CodeNr > 0)
      ImportPosten(posten);
}

// Points that the organiser has typed stay, unless he wants those of the file. One that has only zeros has none.
void TBahnImport::ImportPosten(const TBahnSatz::TPosten &posten)
{
  TWKCursor &netz = Cursor(Tabelle::PosBes[FEtappe]);
  const bool mitPunkten = FMitPunkten && posten.Punkte.value_or(-1) >= 0;
  const bool istErster = mitPunkten && !FPunkte.contains(posten.CodeNr);
  if (istErster)
    FPunkte[posten.CodeNr] = *posten.Punkte;
  else if (mitPunkten && FPunkte[posten.CodeNr] != *posten.Punkte)
    Hinweis("Der Posten hat in der Datei verschiedene Punkte; die ersten gelten",
            ": " + QString::number(posten.CodeNr));
  if (netz.Locate("CodeNr", posten.CodeNr)) {
    ++FPosten.Geaendert;
    if (istErster && FPostenNeu && FDateiHatPunkte && netz.Value("Score") != *posten.Punkte)
      netz.Change({{"Score", *posten.Punkte}});
    return;
  }
  TDefaults werte{{"CodeNr", posten.CodeNr}, {"PTyp", 0}, {"PBes", MLTranslate("Importiert")}};
  if (mitPunkten)
    werte += {"Score", *posten.Punkte};
  netz.Add(werte);
  ++FPosten.Neu;
}

// --- runners with courses of their own

void TBahnImport::LocateLaeufer(const QString &startNr)
{
  TWKCursor &teiln = Cursor("Teiln"), &kat = Cursor("Kat");
  if (TextToInt(startNr) < 1 || !teiln.Locate("StartNr", TextToInt(startNr)))
    throw EImportFehler{"Startnummer unbekannt"};
  if (!kat.Locate("KatNr", teiln.Value("KatNr")))
    throw EImportFehler{"Kategorie unbekannt"};
  if (!kat.Bool(Feld::BahnIndividuell[FEtappe]))
    throw EImportFehler{"Keine individuelle Bahn erlaubt fuer diesen Teilnehmer"};
}

void TBahnImport::GibLaeuferBahn(int bahnNr)
{
  Cursor("Teiln").Change({{FBahnNrFeld, bahnNr}});
  ++FStartNr.Geaendert;
}

// Runners with the same controls share a course.
void TBahnImport::ImportEigene(const TBahnSatz &satz)
{
  LocateLaeufer(QString::number(satz.StartNr));
  TWKCursor &saetze = Cursor(Tabelle::Bahnen[FEtappe]);
  const QList<int> codes = satz.Codes().mid(0, MaxPostenInBahn);
  for (const int bahnNr : GetNummern(saetze, {"BahnNr"}))
    if (TChipSatz::ReadZRBahnPostenFromDB(bahnNr, saetze) == codes) {
      GibLaeuferBahn(bahnNr);
      ++Zahlen.Geaendert;
      return;
    }
  GibLaeuferBahn(ImportBahn(satz));
}

// --- behind the courses

void TBahnImport::AfterImport()
{
  OrdneZu(FDaten.Kategorien, FKategorien, &TBahnImport::OrdneKategorieZu);
  OrdneZu(FDaten.Teilnehmer, FStartNr, &TBahnImport::OrdneTeilnehmerZu);
  ImportErsatz();
  if (LoeschtDaten())
    LoescheFunkposten();
  if (FPostenNeu)
    LoescheFreiePosten();
  SucheVerlorene();
}

void TBahnImport::OrdneZu(const QList<TBahnZuordnung> &liste, TImportZahlen &zahlen,
                          void (TBahnImport::*eine)(const TBahnZuordnung &))
{
  for (const TBahnZuordnung &zuordnung : liste)
    try {
      (this->*eine)(zuordnung);
    } catch (const EImportFehler &fehler) {
      ++zahlen.Fehler;
      Protokoll.Zeile(zuordnung.Zeile(), fehler.Meldung);
    }
}

void TBahnImport::OrdneKategorieZu(const TBahnZuordnung &zuordnung)
{
  TWKCursor &kat = Cursor("Kat");
  const auto istUmbenannt = [&] { // else the file knows its name, and means another one by the number
    return std::ranges::none_of(FDaten.Kategorien, [&](const TBahnZuordnung &zeile) {
      return !zeile.Kat.isEmpty() && HeisstKat(kat, zeile.Kat, zeile.Kat);
    });
  };
  if (!LocateKat(kat, zuordnung.KatNr, zuordnung.Kat, zuordnung.Kat, istUmbenannt))
    throw EImportFehler{"Kategorie unbekannt"};
  if (!LocateBez(zuordnung.Bahn))
    throw EImportFehler{"Bahn nicht gefunden"};
  if (kat.Bool(Feld::BahnIndividuell[FEtappe]))
    throw EImportFehler{"Diese Kategorie hat individuelle Bahnen"};
  const QStringList namen{kat.Str("KatKurz"), kat.Str("KatLang")};
  if (!zuordnung.Kat.isEmpty() && !namen.contains(KuerzeText(kat, "KatKurz", zuordnung.Kat), Qt::CaseInsensitive) &&
      !namen.contains(zuordnung.Kat, Qt::CaseInsensitive)) // the number of another program may mean another class
    Protokoll.Zeile(zuordnung.Zeile(), "Die Nummer gehoert zu:", " " + namen.first());
  const int katNr = kat.Int("KatNr"), bahnNr = Cursor(Tabelle::Bahnen[FEtappe]).Int("BahnNr");
  if (FZugeordnet.contains(katNr) && kat.Int(FBahnNrFeld) != bahnNr)
    Protokoll.Zeile(zuordnung.Zeile(), "Die Kategorie hat in der Datei mehrere Bahnen; die letzte gilt");
  FZugeordnet += katNr;
  if (kat.Value(FBahnNrFeld) != bahnNr)
    kat.Change({{FBahnNrFeld, bahnNr}});
  ++FKategorien.Geaendert;
}

void TBahnImport::OrdneTeilnehmerZu(const TBahnZuordnung &zuordnung)
{
  LocateLaeufer(zuordnung.StartNr);
  if (!LocateBez(zuordnung.Bahn))
    throw EImportFehler{"Bahn nicht gefunden"};
  GibLaeuferBahn(Cursor(Tabelle::Bahnen[FEtappe]).Int("BahnNr"));
}

// With new controls those of the file replace the others of the same control.
void TBahnImport::ImportErsatz()
{
  TWKCursor &ersatz = Cursor(Tabelle::PosReserv[FEtappe]);
  QSet<int> hatEigene;
  for (const TErsatzPosten &paar : FDaten.Ersatz)
    hatEigene += paar.CodeNr;
  for (ersatz.First(); FPostenNeu && !ersatz.Eof();) {
    const TErsatzPosten paar{ersatz.Int("CodeNr"), ersatz.Int("ReserveCodeNr")};
    hatEigene.contains(paar.CodeNr) && !FDaten.Ersatz.contains(paar) ? ersatz.Delete() : ersatz.Next();
  }
  for (const auto &[codeNr, reserveCodeNr] : FDaten.Ersatz)
    if (!Cursor(Tabelle::PosBes[FEtappe]).Locate("CodeNr", codeNr)) {
      ++FErsatz.Fehler;
      Protokoll.Zeile(QString("%1; %2").arg(codeNr).arg(reserveCodeNr), "Code-Nr. unbekannt");
    } else if (ersatz.Locate("CodeNr;ReserveCodeNr", QVariantList{codeNr, reserveCodeNr})) {
      ++FErsatz.Geaendert;
    } else {
      ersatz.Add({{"CodeNr", codeNr}, {"ReserveCodeNr", reserveCodeNr}});
      ++FErsatz.Neu;
    }
}

// Those of a class that its course no longer has at their places.
void TBahnImport::LoescheFunkposten()
{
  TWKCursor funkposten(Daten, Tabelle::SpKat[FEtappe], {{"KatNr", ">", 0}});
  TWKCursor &kat = Cursor("Kat"), &bahnen = Cursor(Tabelle::Bahnen[FEtappe]);
  while (!funkposten.Eof()) {
    const int codeNr = funkposten.Int("CodeNr");
    const bool hatBahn = kat.Locate("KatNr", funkposten.Value("KatNr")) && !kat.IsNull(FBahnNrFeld);
    const QList<int> posten = hatBahn ? TChipSatz::ReadZRBahnPostenFromDB(kat.Int(FBahnNrFeld), bahnen) : QList<int>();
    if (!posten.isEmpty() && (codeNr == FunkZiel || posten.value(funkposten.Int("PNr") - 1) == codeNr)) {
      funkposten.Next();
    } else {
      funkposten.Delete();
      FFunkpostenGeloescht = true;
    }
  }
}

void TBahnImport::LoescheFreiePosten()
{
  QSet<int> codes = CodesAllerBahnen(FEtappe);
  TWKCursor &ersatz = Cursor(Tabelle::PosReserv[FEtappe]);
  for (ersatz.First(); !ersatz.Eof();)
    if (codes.contains(ersatz.Int("CodeNr"))) {
      codes += ersatz.Int("ReserveCodeNr");
      ersatz.Next();
    } else {
      ersatz.Delete();
    }
  TWKCursor &netz = Cursor(Tabelle::PosBes[FEtappe]);
  for (netz.First(); !netz.Eof();) {
    const int code = netz.Int("CodeNr");
    codes.contains(code) || (code <= MaxStartCodeNr && !IsCodeNrFrei(code, FEtappe)) ? netz.Next() : netz.Delete();
  }
}

void TBahnImport::SucheVerlorene()
{
  const QSet<int> bahnen = GetNummern(Cursor(Tabelle::Bahnen[FEtappe]), {"BahnNr"});
  const QSet<int> netz = GetNummern(Cursor(Tabelle::PosBes[FEtappe]), {"CodeNr"});
  FVerloreneBahnen =
      FAlteBahnen + GetNummern(Cursor("Kat"), {FBahnNrFeld}) + GetNummern(Cursor("Teiln"), {FBahnNrFeld}) - bahnen;
  FVerlorenePosten = FAltePosten + CodesAllerBahnen(FEtappe) - netz;
}

// --- protocol

void TBahnImport::WriteSummary()
{
  Protokoll.Leer();
  Protokoll.Spalten("Eingefuegt", "Anz_Gefunden", "Fehlers");
  Protokoll.Anzahl("Postens", FPosten);
  if (HatIndividuelle())
    Protokoll.Anzahl("Startnummern: Bahnen zugeordnet", FStartNr);
  Protokoll.Leer();
  Protokoll.Anzahl("Automatisch erzeugte Bahnnummern (ab 9001)", FAutomatisch);
  if (IsXML()) {
    Protokoll.Anzahl("Zuordnung zu Kategorien", FKategorien);
    Protokoll.Anzahl("Ersatzposten", FErsatz);
  }
}

void TBahnImport::WriteWarnings()
{
  Protokoll.Eintraege(MLTranslate("Bahnen mit mehr Posten als erlaubt") + QString(" (%1)").arg(MaxPostenInBahn),
                      FZuLang);
  Protokoll.Eintraege("Bahnen: Bezeichnung geaendert", FUmbenannt);
  Protokoll.Werte("Bahnen, die durch diesen Import verloren gingen", NummernTexte(FVerloreneBahnen));
  Protokoll.Werte("Posten, die durch diesen Import verloren gingen", NummernTexte(FVerlorenePosten));
  Protokoll.Titel("Bitte ueberpruefen Sie die Zuordnung der Bahnen zu Kategorien/Teilnehmern!");
  if (!FMitPunkten && (FFormat == bfCondes || FFormat == bfXML)) {
    Protokoll.Titel(
        "Bitte ueberpruefen Sie die von Condes importierten Start-Codenummern und Laenge der Zieleinlaeufe!");
    Protokoll.Titel("Bitte ergaenzen Sie die Steigung, falls noetig.");
  }
  if (FFunkpostenGeloescht)
    Protokoll.Titel("Funkposten wurden geloescht. Bitte ueberpruefen!");
  if (!FMitPunkten && !Cursor(Tabelle::Chip[FEtappe]).IsEmpty()) // points are worked out anew by themselves
    Protokoll.Titel(MLTranslate(ChipsEingelesenText()).simplified());
}
