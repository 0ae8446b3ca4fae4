#include "archive/lists/ArchivTeilnForms.h"

#include "entries/lists/AdressAuswahl.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/export/OLExport.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "platform/windows/Feedback.h"

static const TFormRegistration<TOLRptArchivTeilnehmerForm> Registration;
static const TFormVariant Variants[] = {
    FormVariant<TOLRptArchivTeilnGruppenForm, TArchivGruppe::Club>("TOLRptArchivTeilnClubsForm"),
    FormVariant<TOLRptArchivTeilnGruppenForm, TArchivGruppe::Kat>("TOLRptArchivTeilnKategorienForm"),
    FormVariant<TOLRptArchivTeilnehmerzahlenForm, TArchivGruppe::Club>("TOLRptArchivTeilnehmerzahlenClubForm"),
    FormVariant<TOLRptArchivTeilnehmerzahlenForm, TArchivGruppe::Kat>("TOLRptArchivTeilnehmerzahlenKatForm")};

// --- tables and groups

void TArchivReportForm::InitReport()
{
  HelpContext = 8200;
  UseTable(TeilnDB, "Teiln");
  UseTable(KatDB, "Kat");
  UseTable(ClubDB, "Club");
  UseTable(AdressDB, "Adress");
  ReportMainTable = &TeilnDB;
}

void TArchivReportForm::UseGruppe(TArchivGruppe gruppe)
{
  IsNachClub = gruppe == TArchivGruppe::Club;
  if (IsNachClub)
    return UseAuswahl(AlleClubsAuswahl());
  TAuswahl klassen = KatTypAuswahl();
  klassen.SchnellNamen = [this] {
    TTable typen = Archiv->CreateWKTable("KatTyp");
    OpenDBTable(typen);
    return GetKatTypNamen(typen);
  };
  UseAuswahl(klassen);
}

void TArchivReportForm::OpenDatabase()
{
  TArchivFenster::OpenDatabase();
  FGruppen.clear();
}

const QList<int> &TArchivReportForm::TeilnDerGruppe(const QVariant &key)
{
  constexpr int Keine = -1;
  if (FGruppen.isEmpty()) {
    SetSubIndex(TeilnDB);
    const int idNr = TeilnDB.FieldIndex("IdNr"), gruppe = TeilnDB.FieldIndex(IsNachClub ? "ClubNr" : "KatNr");
    for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
      FGruppen[TeilnDB.IsNull(gruppe) ? Keine : TeilnDB.Int(gruppe)] += TeilnDB.Int(idNr);
    TeilnDB.SetIndexName({});
  }
  return FGruppen[key.isNull() ? Keine : key.toInt()];
}

TFelder TArchivReportForm::GruppenFelder(int key, const QString &suffix)
{
  if (IsNachClub)
    return ClubDB.Locate("ClubNr", key) ? ClubFelder(ClubDB, suffix) : TFelder();
  return KatDB.Locate("KatNr", key) ? KatFelder(KatDB, suffix) : TFelder();
}

// --- runners

void TOLRptArchivTeilnBaseForm::InitReport()
{
  TArchivReportForm::InitReport();
  UseXMLExport("CompetitorList");
  ReportWriter.AllowXML = true;
  xml3IncludeEvent = false;
}

TZeile TOLRptArchivTeilnBaseForm::TeilnZeile(int lfdNr)
{
  const auto text = [this](const char *field) { return TeilnDB.Str(field); };
  const auto nummer = [this](const char *field) { return VarToIntStrZero(TeilnDB.Value(field), false); };
  return Zeile(1).Add({
      {fidKatLang, GetKatLangStr(TeilnDB.Value("KatNr"), KatDB)},
      {fidKatKurz, GetKatKurzStr(TeilnDB.Value("KatNr"), KatDB)},
      {fidVerein, GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true)},
      {fidNr, VarToIntStrZero(lfdNr, false)},
      {fidName, GetLayoutName(TeilnDB, NameLayout())},
      {fidNachname, text("Name")},
      {fidVorname, text("Vorname")},
      {fidJg, VarToJgStr(TeilnDB.Value("Jgg"))},
      {fidGeschlecht, VarToSexStr(TeilnDB.Value("Maennlich"))},
      {fidChipNr, nummer("ChipNr")},
      {fidChipNrEmit, nummer("ChipNrEmit")},
      {fidRang, text("Rang")},
      {fidRangPunkte, VarToFloatStr(TeilnDB.Value("RangPunkte"), 3)},
      {fidGemietet, VarToBoolX(TeilnDB.Value("MietChip"))},
      {fidDBIdNr, text("DBIdNr")},
      {fidIOFIdNr, text("IOFIdNr")},
      {fidNum1, text("Num1")},
      {fidNum2, text("Num2")},
      {fidNum3, text("Num3")},
      {fidText1, text("Text1")},
      {fidText2, text("Text2")},
      {fidText3, text("Text3")},
  });
}

void TOLRptArchivTeilnBaseForm::DefineLabelFields()
{
  OfferLabelFelder({fidGemietet});
  DefineArTeilnLabelFields(LabelLayout);
  DefineClubLabelFields(LabelLayout);
  DefineAdressLabelFields(LabelLayout);
}

void TOLRptArchivTeilnBaseForm::LoadLabelPrint(int idNr)
{
  if (!LoadLabelArTeiln(*LabelPrintout, idNr, TeilnDB, KatDB, NameLayout()))
    return;
  WriteLabelFelder({{fidGemietet, VarToBoolX(TeilnDB.Value("MietChip"))}});
  LoadLabelAdress(*LabelPrintout, TeilnDB.Value("AdressIdNr"), AdressDB, NameLayout());
  LoadLabelClub(*LabelPrintout, TeilnDB.Value("ClubNr"), ClubDB);
}

QString TOLRptArchivTeilnBaseForm::LoadExportCSVLabel()
{
  return Archiv->InitCSVLabel("0009a") + LoadExportCSVLabelArTeiln();
}

QString TOLRptArchivTeilnBaseForm::LoadExportCSVLine(int idNr)
{
  return TUrWKDaten::InitCSVLine() + LoadExportCSVArTeiln(idNr, Tabellen());
}

QString TOLRptArchivTeilnBaseForm::LoadExportXMLLine(int idNr)
{
  return ReportWriter.ExportTyp == TExportTyp::XML ? LoadExportXMLArTeiln(idNr, Tabellen())
                                                   : LoadExportXMLV3ArTeiln(idNr, Tabellen());
}

// --- by club or class

void TOLRptArchivTeilnGruppenForm::InitReport()
{
  TOLRptArchivTeilnBaseForm::InitReport();
  UseGruppe(FGruppe);
  UseListen({IsNachClub ? TListe{8010003, "Archiv - Teilnehmer nach Vereinen", "", 0, 8010900}
                        : TListe{8010004, "Archiv - Teilnehmer nach Kategorien", "", 0, 8010900}});
  SetSubIndexes({{"Eingabereihenfolge", ""},
                 {"Name", "Name"},
                 IsNachClub ? TSubIndex{"Kategorie", "KatNr"} : TSubIndex{"Verein", "ClubNr"},
                 {"Chipnr", "ChipNr"}});
  ReportWriter.TeilnReportTyp = IsNachClub ? rtClub : rtKat;
}

void TOLRptArchivTeilnGruppenForm::LoadRecord(int key)
{
  const QList<int> &teiln = TeilnDerGruppe(key);
  const int anz = int(teiln.size());
  const TFelder gruppe = GruppenFelder(key, "  (" + QString::number(anz) + ')');
  if (anz == 0 || gruppe.isEmpty())
    return;
  ReportWriter.WriteCondFF(anz > 5 ? 5 : anz + 2);
  Kopf().Add(gruppe).Write(key);
  WriteLeer();
  int lfdNr = 0;
  for (const int idNr : teiln)
    if (TeilnDB.Locate("IdNr", idNr))
      TeilnZeile(++lfdNr).Write(idNr);
  WriteLeer(2);
}

// --- one by one

static TAuswahl ArchivTeilnAuswahl()
{
  TAuswahl auswahl = TeilnAuswahl();
  for (const char *name : {"StartNr", "Start#", "ChipNr#", "TeamIdNr"}) // an archive has neither starts nor teams
    auswahl.RemoveColumn(name);
  auswahl.Filter.clear();
  auswahl.ZeitSpalte.clear();
  auswahl.Accept = {};
  auswahl.Texte.remove("TeamIdNr");
  auswahl.Columns += TGridColumns{
      {"ChipNr", "Chipnr SI", 80}, {"ChipNrEmit", "Chipnr Emit", 80},
      {"DBIdNr", "DB Id", 80},     {"IOFIdNr", "IOF Id", 70},
      {"Rang", "Rang", 60},        {"RangPunkte", "Ranglistenpunkte", 110},
  };
  auswahl.Texte["RangPunkte"] = [](const TGridRecord &teiln, TAuswahlDaten &) {
    return VarToFloatStr(teiln.Value("RangPunkte"), 3);
  };
  AddAdressen(auswahl);
  return auswahl;
}

void TOLRptArchivTeilnehmerForm::InitReport()
{
  TOLRptArchivTeilnBaseForm::InitReport();
  UseListen({{8010005, "Archiv - Teilnehmer einzeln", "", 0, 8010900}});
  UseAuswahl(ArchivTeilnAuswahl());
  AddNurAdressen(*spAuswahl);
}

TZeile TOLRptArchivTeilnehmerForm::TeilnZeile(int lfdNr)
{
  return TOLRptArchivTeilnBaseForm::TeilnZeile(lfdNr).Add(
      AdressFelder(TeilnDB.Value("AdressIdNr"), AdressDB, NameLayout()));
}

void TOLRptArchivTeilnehmerForm::LoadRecord(int idNr)
{
  if (TeilnDB.Locate("IdNr", idNr))
    TeilnZeile(0).Write(idNr);
}

// --- how many

void TOLRptArchivTeilnehmerzahlenForm::InitReport()
{
  TArchivReportForm::InitReport();
  UseGruppe(FGruppe);
  UseListen({IsNachClub ? TListe{8010007, "Archiv - Teilnehmerzahlen nach Vereinen"}
                        : TListe{8010008, "Archiv - Teilnehmerzahlen nach Kategorien"}});
  miFormate->hide();
}

void TOLRptArchivTeilnehmerzahlenForm::Zaehle(const TFelder &gruppe, int anz, int key)
{
  FGesamt += anz;
  Zeile(1).Add(gruppe).Set(fidAnzahl, anz).Write(key);
}

void TOLRptArchivTeilnehmerzahlenForm::DoBeforeLoad()
{
  FGesamt = FGruppenAnz = 0;
  const int ohne = int(TeilnDerGruppe({}).size());
  const MLText text = IsNachClub ? "- ohne Verein -" : "- ohne Kategorie -";
  if (ohne > 0)
    Zaehle({{IsNachClub ? fidVerein : fidKatLang, MLTranslate(text)}}, ohne, IdNrNone);
}

void TOLRptArchivTeilnehmerzahlenForm::LoadRecord(int key)
{
  const TFelder gruppe = GruppenFelder(key);
  if (gruppe.isEmpty())
    return;
  ++FGruppenAnz;
  Zaehle(gruppe, int(TeilnDerGruppe(key).size()), key);
}

void TOLRptArchivTeilnehmerzahlenForm::DoAfterLoad()
{
  const int name = IsNachClub ? fidVerein : fidKatLang;
  const MLText anzahlText = IsNachClub ? "Anzahl Vereine" : "Anzahl Kategorien";
  const int vorhanden = (IsNachClub ? ClubDB : KatDB).RecordCount();
  WriteLeer();
  Zeile(1).Set(name, MLTranslate("Gesamt")).Set(fidAnzahl, FGesamt).Write();
  WriteLeer();
  Zeile(1).Set(name, MLTranslate(anzahlText)).Set(fidAnzahl, QString("%1/%2").arg(FGruppenAnz).arg(vorhanden)).Write();
}
