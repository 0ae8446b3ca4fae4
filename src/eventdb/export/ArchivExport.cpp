#include "eventdb/export/ArchivExport.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/export/OLExport.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"

void TArchivTeilnExport::LoadRecord(const QVariant &idNr, TTable &arTeiln, TTable &arKat)
{
  TeilnOK = !idNr.isNull() && arTeiln.Locate("IdNr", idNr);
  if (!TeilnOK)
    return;
  const auto number = [&](const char *field) { return VarToIntStrZero(arTeiln.Value(field), false); };
  ClubNr = arTeiln.Str("ClubNr");
  KatNr = number("KatNr");
  DBIdNr = arTeiln.Str("DBIdNr");
  IOFIdNr = arTeiln.Str("IOFIdNr");
  NachName = arTeiln.Str("Name");
  Vorname = arTeiln.Str("Vorname");
  Jgg = VarToJgStrEx(arTeiln.Value("Jgg"), false);
  Num1 = arTeiln.Str("Num1");
  Num2 = arTeiln.Str("Num2");
  Num3 = arTeiln.Str("Num3");
  Text1 = arTeiln.Str("Text1");
  Text2 = arTeiln.Str("Text2");
  Text3 = arTeiln.Str("Text3");
  MietChip = VarToBoolX0(arTeiln.Value("MietChip"));
  ChipNr = number("ChipNr");
  ChipNrEmit = number("ChipNrEmit");
  Rang = arTeiln.Str("Rang");
  RangPunkte = VarToFloatStr(arTeiln.Value("RangPunkte"), 3);
  Maennlich = arTeiln.Value("Maennlich");
  XMLJgg = IsInRange(arTeiln.Int("Jgg"), 1900, 2100) ? arTeiln.Int("Jgg") : -1;
  KatKurz = GetKatKurzStr(arTeiln.Value("KatNr"), arKat);
  KatLang = GetKatLangStr(arTeiln.Value("KatNr"), arKat);
}

// --- CSV

void ArTeilnColumns(TCSVColumns &csv, TArTeilnSatz &t)
{
  csv.PlainColumn("Chipnr SI", t.ChipNr).PlainColumn("Chipnr Emit", t.ChipNrEmit).TextColumn("Datenbank Id", t.DBIdNr);
  csv.TextColumn("Nachname", t.NachName).TextColumn("Vorname", t.Vorname).PlainColumn("Jg", t.Jgg);
  csv.PlainColumn("G_Sex", t.Sex);
  ClubColumns(csv, t.Club, false);
  csv.PlainColumn("Katnr", t.KatNr).TextColumn("Kurz", t.KatKurz).TextColumn("Lang", t.KatLang);
  csv.PlainColumn("Rang", t.Rang).PlainColumn("Ranglistenpunkte", t.RangPunkte);
  csv.Cell("Num1", t.Num1, false).Cell("Num2", t.Num2, false).Cell("Num3", t.Num3, false);
  csv.Cell("Text1", t.Text1, true).Cell("Text2", t.Text2, true).Cell("Text3", t.Text3, true);
  AdressColumns(csv, t.Adresse);
  csv.PlainColumn("Gemietet", t.MietChip).TextColumn("IOF Id", t.IOFIdNr);
}

QString LoadExportCSVLabelArTeiln()
{
  TCSVColumns csv;
  TArTeilnSatz teiln;
  ArTeilnColumns(csv, teiln);
  return csv.Line;
}

QString LoadExportCSVArTeiln(const QVariant &idNr, const TArchivTabellen &archiv)
{
  TArTeilnSatz t;
  t.LoadRecord(idNr, archiv.ArTeiln, archiv.ArKat);
  if (!t.TeilnOK)
    return "???";
  t.Sex = VarToSexLetter(t.Maennlich);
  t.Club.LoadRecord(archiv.ArTeiln.Value("ClubNr"), archiv.ArClub);
  t.Adresse.LoadRecord(archiv.ArTeiln.Value("AdressIdNr"), archiv.ArAdress);
  TCSVColumns csv(TCSVColumns::Write);
  ArTeilnColumns(csv, t);
  return csv.Line;
}

QString LoadExportCSVLabelArKat()
{
  TCSVColumns csv;
  TOLKatExport kat;
  ArKatColumns(csv, kat);
  return csv.Line;
}

// --- IOF XML 3.0

// A person is M or F; classes know B, too.
static TXMLAttributes PersonSex(const TArchivTeilnExport &t)
{
  return t.Maennlich.isNull() ? TXMLAttributes() : TXMLAttributes{{"sex", VarToSexLetter(t.Maennlich)}};
}

QString LoadExportXMLV3ArKatExt(const QVariant &katNr, TTable &arKat)
{
  if (katNr.isNull() || !arKat.Locate("KatNr", katNr))
    return {};
  TXMLAttributes attributes{{"resultListMode", XMLResultListMode(arKat.Bool("KatDoResult"))},
                            {"sex", VarToSexLetter(arKat.Value("Maennlich"))}};
  if (!arKat.IsNull("AlterBis"))
    attributes += {"maxAge", arKat.Str("AlterBis")};
  if (!arKat.IsNull("AlterVon"))
    attributes += {"minAge", arKat.Str("AlterVon")};
  TXMLText xml;
  const auto fee = [&](const QString &field, const QString &name) {
    if (!arKat.IsNull(field))
      xml.Element("Fee", [&] {
        xml.Tag("Name", name);
        xml.Tag("Amount", FloatToXML(arKat.Value(field)));
      });
  };
  xml.Element("Class", attributes, [&] {
    xml.Tag("Id", arKat.Str("KatNr"));
    xml.Tag("Name", arKat.Str("KatLang"));
    xml.Tag("ShortName", arKat.Str("KatKurz"));
    fee("Startgeld", "Default");
    fee("Startgeld2", "Startfee 2");
  });
  return xml.Text();
}

QString LoadExportXMLV3ArTeiln(const QVariant &idNr, const TArchivTabellen &archiv)
{
  TArchivTeilnExport t;
  t.LoadRecord(idNr, archiv.ArTeiln, archiv.ArKat);
  if (!t.TeilnOK)
    return {};
  const TTable &arTeiln = archiv.ArTeiln;
  TXMLText xml;
  xml.Element("Competitor", [&] {
    xml.Element("Person", PersonSex(t), [&] {
      xml.TagIfSet("Id", t.DBIdNr);
      xml.TagIfSet("Id", t.IOFIdNr, {{"type", "IOF"}});
      xml.Element("Name", [&] {
        xml.Tag("Family", t.NachName);
        xml.Tag("Given", t.Vorname);
      });
      if (t.XMLJgg > 0)
        xml.Tag("BirthDate", DateToXML(QDate(t.XMLJgg, 1, 1)));
      xml.Add(LoadExportXMLV3Adress(arTeiln.Value("AdressIdNr"), archiv.ArAdress));
      xml.Add(LoadExportXMLV3Contact(arTeiln.Value("AdressIdNr"), archiv.ArAdress));
    });
    xml.Add(LoadExportXMLV3Club(arTeiln.Value("ClubNr"), archiv.ArClub, archiv.ArAdress, "CompetitorList"));
    if (!arTeiln.IsNull("ChipNr"))
      xml.Tag("ControlCard", t.ChipNr);
    xml.Add(LoadExportXMLV3ArKatExt(arTeiln.Value("KatNr"), archiv.ArKat));
    xml.TagIfSet("Score", t.Rang, {{"type", "RankingPosition"}});
    xml.TagIfSet("Score", FloatToXML(arTeiln.Value("RangPunkte")), {{"type", "RankingPoints"}});
  });
  return xml.Text();
}

// --- IOF XML 2.0.3

QString LoadExportXMLArTeiln(const QVariant &idNr, const TArchivTabellen &archiv)
{
  TArchivTeilnExport t;
  t.LoadRecord(idNr, archiv.ArTeiln, archiv.ArKat);
  if (!t.TeilnOK)
    return {};
  TXMLText xml;
  const auto preselectedClass = [&](const QString &sequence, const QString &element, const QString &value) {
    xml.Element("PreSelectedClass", {{"sequence", sequence}}, [&] { xml.Tag(element, value); });
  };
  const auto card = [&](const QString &chipNr, const QString &unit) {
    if (!chipNr.isEmpty())
      xml.Element("CCard", [&] {
        xml.Tag("CCardId", chipNr);
        xml.Add(XMLEmptyTagAttr("PunchingUnitType", "value", unit));
      });
  };
  xml.Element("Competitor", [&] {
    xml.Element("Person", PersonSex(t), [&] {
      xml.Element("PersonName", [&] {
        xml.Tag("Family", t.NachName);
        xml.Tag("Given", t.Vorname);
      });
      xml.Tag("PersonId", t.DBIdNr);
      xml.Element("BirthDate", [&] { xml.Tag("Date", t.Jgg, {{"dateFormat", "YYYY"}}); });
      xml.Add(LoadExportXMLAdressTele(archiv.ArTeiln.Value("AdressIdNr"), archiv.ArAdress));
    });
    xml.Add(LoadExportXMLClub(archiv.ArTeiln.Value("ClubNr"), archiv.ArClub, archiv.ArAdress, "CompetitorList"));
    if (!t.KatKurz.trimmed().isEmpty()) {
      preselectedClass("1", "ClassId", t.KatNr);
      preselectedClass("2", "ClassShortName", t.KatKurz);
      preselectedClass("3", "ClassShortName", t.KatLang);
    }
    card(t.ChipNr, "SI");
    card(t.ChipNrEmit, "Emit");
    if (!(t.Rang + t.RangPunkte).trimmed().isEmpty())
      xml.Element("Rank", [&] {
        xml.Tag("Name", "Unknown");
        xml.Tag("RankPosition", t.Rang);
        xml.Tag("RankValue", t.RangPunkte);
      });
  });
  return xml.Text();
}

// --- labels

namespace {

struct TLabel {
  MLText Name;
  int FeldId;
  QString TArchivTeilnExport::*Wert; // without a member it is put together when the label is filled
};

const TLabel Labels[] = {
    {"Name", fidName, nullptr},
    {"Nachname", fidNachname, &TArchivTeilnExport::NachName},
    {"Vorname", fidVorname, &TArchivTeilnExport::Vorname},
    {"Kategorie (kurz)", fidKatKurz, &TArchivTeilnExport::KatKurz},
    {"Kategorie (lang)", fidKatLang, &TArchivTeilnExport::KatLang},
    {"Jg", fidJg, &TArchivTeilnExport::Jgg},
    {"Geschlecht", fidGeschlecht, nullptr},
    {"Datenbank Id", fidDBIdNr, &TArchivTeilnExport::DBIdNr},
    {"IOF Id", fidIOFIdNr, &TArchivTeilnExport::IOFIdNr},
    {"Chipnr SI", fidChipNr, &TArchivTeilnExport::ChipNr},
    {"Chipnr Emit", fidChipNrEmit, &TArchivTeilnExport::ChipNrEmit},
    {"Rang", fidRang, &TArchivTeilnExport::Rang},
    {"Ranglistenpunkte", fidRangPunkte, &TArchivTeilnExport::RangPunkte},
    {"Text1", fidText1, &TArchivTeilnExport::Text1},
    {"Text2", fidText2, &TArchivTeilnExport::Text2},
    {"Text3", fidText3, &TArchivTeilnExport::Text3},
    {"Num1", fidNum1, &TArchivTeilnExport::Num1},
    {"Num2", fidNum2, &TArchivTeilnExport::Num2},
    {"Num3", fidNum3, &TArchivTeilnExport::Num3},
};

} // namespace

void DefineArTeilnLabelFields(TVNLabelLayout &layout)
{
  for (const TLabel &label : Labels)
    layout.InsertFeldDef(label.Name, label.FeldId);
}

bool LoadLabelArTeiln(TVNLabelPrintBase &output, const QVariant &idNr, TTable &arTeiln, TTable &arKat, int nameLayout)
{
  TArchivTeilnExport t;
  t.LoadRecord(idNr, arTeiln, arKat);
  if (!t.TeilnOK)
    return false;
  output.WriteFeld(GetLayoutName(t.NachName, t.Vorname, nameLayout), fidName);
  output.WriteFeld(VarToSexStr(t.Maennlich), fidGeschlecht);
  for (const TLabel &label : Labels)
    if (label.Wert)
      output.WriteFeld(t.*label.Wert, label.FeldId);
  return true;
}
