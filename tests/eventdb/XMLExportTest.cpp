#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/export/OLExport.h"
#include "eventdb/export/TeilnExport.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "kit/PdfKit.h"
#include "kit/WKTest.h"

#include <QXmlStreamReader>

namespace {

// What the standard (IOF XML 3.0) allows inside the elements that are written: the children in their order, or the form
// of the text. "Parent/Name" goes before "Name"; an element that is not listed is a text.
const QHash<QString, QString> Standard = {
    {"EntryList", "Event (TeamEntry )*(PersonEntry )*"},
    {"StartList", "Event (ClassStart )*"},
    {"ResultList", "Event (ClassResult )*"},
    {"Event", "Name (StartTime )?(Race )*"},
    {"Race", "RaceNumber Name (StartTime )?"},
    {"Event/StartTime", "Date (Time )?"},
    {"Race/StartTime", "Date (Time )?"},
    {"Event/StartTime/Time", "#\\d\\d:\\d\\d:\\d\\d\\.\\d{3}"},
    {"Race/StartTime/Time", "#\\d\\d:\\d\\d:\\d\\d\\.\\d{3}"},
    {"Date", "#\\d{4}-\\d\\d-\\d\\d"},
    {"TeamEntry", "(Id )?Name (Organisation )*(TeamEntryPerson )*(Class )*(AssignedFee )*"},
    {"TeamEntryPerson", "(Person )?(ControlCard )*(AssignedFee )*"},
    {"PersonEntry", "(Id )?Person (Organisation )?(ControlCard )*(Class )*(RaceNumber )*(AssignedFee )*"},
    {"Person", "(Id )*Name (BirthDate )?(Nationality )?(Address )*(Contact )*"},
    {"Person/Name", "Family Given "},
    {"BirthDate", "#\\d{4}-\\d\\d-\\d\\d"},
    {"Organisation", "(Id )?Name (ShortName )?(Country )?(Address )*(Contact )*"},
    {"Address", "(CareOf )?(Street )?(ZipCode )?(City )?"},
    {"AssignedFee", "Fee "},
    {"Fee", "Name (Amount )?"},
    {"Amount", "#-?\\d+\\.\\d\\d"},
    {"Class", "(Id )?Name (ShortName )?(Fee )*(RaceClass )*"},
    {"RaceClass", ""},
    {"ClassStart", "Class (Course )*(PersonStart )*(TeamStart )*"},
    {"ClassResult", "Class (Course )*(PersonResult )*(TeamResult )*"},
    {"Course", "(Id )?Name (Length )?(Climb )?(NumberOfControls )?"},
    {"PersonStart", "(EntryId )?Person (Organisation )?(Start )+"},
    {"TeamStart", "(EntryId )?Name (Organisation )*(BibNumber )?(TeamMemberStart )*(AssignedFee )*"},
    {"TeamMemberStart", "(EntryId )?(Person )?(Start )+"},
    {"Start", "(BibNumber )?(StartTime )?(Course )?(ControlCard )*(AssignedFee )*"},
    {"StartTime", "#\\d{4}-\\d\\d-\\d\\dT\\d\\d:\\d\\d:\\d\\d\\.\\d{3}"},
    {"FinishTime", "#\\d{4}-\\d\\d-\\d\\dT\\d\\d:\\d\\d:\\d\\d\\.\\d{3}"},
    {"PersonResult", "(EntryId )?Person (Organisation )?(Result )*"},
    {"TeamResult", "(EntryId )?Name (Organisation )*(BibNumber )?(TeamMemberResult )*(AssignedFee )*"},
    {"TeamMemberResult", "(EntryId )?(Person )?(Result )*"},
    {"Result", "(BibNumber )?(StartTime )?(FinishTime )?(Time )?(TimeBehind )?(Position )?Status (Score )*"
               "(OverallResult )?(Course )?(SplitTime )*(ControlCard )*(AssignedFee )*"},
    {"TeamMemberResult/Result", "(StartTime )?(FinishTime )?Status (Score )*(OverallResult )?(SplitTime )*"
                                "(ControlCard )*(AssignedFee )*"},
    {"OverallResult", "(Time )?(TimeBehind )?(Position )?Status (Score )*"},
    {"SplitTime", "ControlCode (Time )?"},
    {"Time", "#-?\\d+(\\.\\d+)?"},
    {"TimeBehind", "#-?\\d+(\\.\\d+)?"},
    {"Position", "#\\d+"},
    {"RaceNumber", "#\\d+"},
    {"Status", "#OK|MissingPunch|Disqualified|DidNotFinish|Inactive|OverTime|NotCompeting|DidNotStart"},
};

class TStandardCheck
{
public:
  explicit TStandardCheck(const QByteArray &document)
      : FXml(document)
  {
    if (FXml.readNextStartElement())
      Element({});
    if (FXml.hasError())
      Faults += "line " + QString::number(FXml.lineNumber()) + ": " + FXml.errorString();
  }
  QStringList Faults;
  QHash<QString, QStringList> Texts; // of all elements of a name

private:
  void Element(const QString &parents)
  {
    const QString name = FXml.name().toString(), path = parents + name;
    QString children, text;
    while (!FXml.atEnd() && FXml.readNext() != QXmlStreamReader::EndElement)
      if (FXml.isStartElement()) {
        children += FXml.name().toString() + " ";
        Element(path + "/");
      } else if (FXml.isCharacters() && !FXml.isWhitespace()) {
        text += FXml.text();
      }
    Texts[name] += text;
    QString key = path;
    while (!Standard.contains(key) && key.contains('/'))
      key = key.section('/', 1);
    const QString rule = Standard.value(key, "#.*");
    const bool isText = rule.startsWith('#');
    const QRegularExpression form(QRegularExpression::anchoredPattern(isText ? rule.mid(1) : rule));
    if (!form.match(isText ? text : children).hasMatch() || !(isText ? children : text).isEmpty())
      Faults += path + ": " + children + text;
  }

  QXmlStreamReader FXml;
};

class XMLExportTest : public TWKTest
{
protected:
  XMLExportTest()
      : TWKTest(2)
  {
  }

  // A night event with two classes. HE has two runners and a team, DE courses of its own for each runner.
  void SetUp() override
  {
    TWKTest::SetUp();
    WKDaten->Bez = "Nachtlauf <Österreich> & Süd";
    WKDaten->EtappeNullZeit[1] = 22 * ZeitStunde;
    const int adresse = Neu("Adress", {{"Name", "Müller & Söhne"},
                                       {"Strasse", "Hauptstraße 1"},
                                       {"PLZ", "5020"},
                                       {"Ort", "Salzburg"},
                                       {"Tel", "+43 662 1"},
                                       {"EMail", "\"büro\"@ol.at"}});
    const int olv = Club("Grünau", "OLV", {{"Nat", "AUT"}, {"AdressIdNr1", adresse}, {"AdressIdNr3", adresse}});
    const int lang = Bahn("Lang", {31, 32, 33}, 1, {{"BahnKm", 4.2505}, {"BahnHm", 120}, {"PNrEnde1", 32}});
    HE = Kat("HE", {{"BahnNr1", lang}, {"Startgeld", 12.5}, {"KatAnzTeiln2", 40}});
    DE = Kat("DE", {{"Maennlich", {}}, {"BahnIndividuell1", true}, {"AlterVon", 18}, {"AlterBis", 99}});
    Anna = Teiln("Anna Dvořák", DE, olv,
                 {{"Maennlich", false},
                  {"Jgg", 1985},
                  {"BahnNr1", lang},
                  {"ChipNr1", 4711},
                  {"StartNr", 7},
                  {"EntryIdNr", 99},
                  {"IstStartgeld", 12.5},
                  {"AdressIdNr", adresse},
                  {"Start1", Zeit("1:50:00")},
                  {"Ziel1", Zeit("2:20:30")},
                  {"Zeit1", Zeit("0:30:30")}});
    Otto = Teiln("Otto O'Neil", HE, {}, {{"Jgg", 0}, {"MldKen2", false}, {"NLStartNr1", 12}, {"NLText1", "A"}});
    Max = Teiln("Max <Moser>", HE, olv, {{"DBIdNr", "D7"}, {"IOFIdNr", "I9"}, {"GebDatum", QDate(2001, 2, 28)}});
    Eva = Teiln("Eva Huber", HE, olv, {{"Start1", 0}, {"Ziel1", Zeit("3:00:00")}, {"Zeit1", Zeit("3:00:00")}});
    Team("Füchse & Hasen", HE, {Eva, Max});
    for (TTable *table : {&TeilnDB, &RefTeilnDB, &TeamDB, &KatDB, &ClubDB, &AdressDB, &BahnenDB}) {
      WKDaten->LinkDB(*table);
      OpenDBTable(*table);
    }
  }

  struct TGruppe {
    int KatNr;
    QList<int> Teilnehmer;
  };

  // A document as a list window writes it: persons and teams in the order of the standard, placeholders filled.
  TStandardCheck Check(const QString &typ, const QList<TGruppe> &gruppen, const std::function<QString(int)> &loadTeiln)
  {
    Quelle.XMLListenTyp = typ;
    const bool isEntryList = typ == "EntryList";
    QString text = WriteXMLPrologIOF3(typ, true) + "\r\n" + WKDaten->LoadExportXMLV3WK(1) + "\r\n";
    for (const TGruppe &gruppe : gruppen) {
      const QString element = typ == "StartList" ? "ClassStart" : "ClassResult";
      if (!isEntryList)
        text += XMLStartTag(element) + "\r\n" + LoadExportXMLV3KatExt(gruppe.KatNr, 1, KatDB) + "\r\n";
      QStringList entries;
      for (const int idNr : gruppe.Teilnehmer)
        entries += loadTeiln(idNr);
      text += InXMLV3Order(entries, typ).join("\r\n") + "\r\n";
      if (!isEntryList)
        text += XMLEndTag(element) + "\r\n";
    }
    const QByteArray document = EncodeXML(text + XMLEndTag(typ), true);
    const QString fileName = JoinPath(Folder(), typ + QString::number(gruppen.size()) + ".xml");
    WriteFileAtomic(fileName, document);
    KeepFile(fileName); // for a check with the official schema: xmllint --noout --schema IOF.xsd *.xml
    return TStandardCheck(document);
  }

  QString LoadResult(int idNr)
  {
    QString xml = LoadExportXMLV3TeilnTag(idNr, 1, Quelle, BahnenDB);
    const int platz = idNr == Otto ? 0 : 1;
    const QString splits = "<SplitTime>\r\n<ControlCode>31</ControlCode>\r\n<Time>61</Time>\r\n</SplitTime>\r\n";
    SetXMLPlatzhalter(xml, XMLPosition, platz > 0 ? QString::number(platz) : QString());
    SetXMLPlatzhalter(xml, XMLTimeBehind, platz > 0 ? XMLTag("TimeBehind", "0") : QString());
    SetXMLPlatzhalter(xml, XMLScore, platz > 0 ? "<Score type=\"Score\">70</Score>\r\n" : "");
    SetXMLPlatzhalter(xml, XMLSplitTimeOf(Eva), splits);
    SetXMLPlatzhalter(xml, XMLSplitTimeOf(Max), {});
    SetXMLPlatzhalter(xml, XMLSplitTime, splits);
    return xml;
  }

  int HE = 0, DE = 0, Anna = 0, Otto = 0, Eva = 0, Max = 0;
  TTable TeilnDB{"", "Teiln"}, RefTeilnDB{"", "Teiln"}, TeamDB{"", "Team"}, KatDB{"", "Kat"}, ClubDB{"", "Club"},
      AdressDB{"", "Adress"}, BahnenDB{"", "Bahnen1"};
  TTeilnQuelle Quelle{TeilnDB, RefTeilnDB, TeamDB, KatDB, ClubDB, AdressDB, SSMMSS, true};
};

TEST_F(XMLExportTest, AResultTellsWhoItIsButNotWhereSheLives)
{
  Quelle.XMLListenTyp = "ResultList";
  Aendern("Teiln", Anna, {{"Name", XMLPosition}, {"AKKen1", true}});
  for (QString xml : {LoadExportXMLV3TeilnTag(Anna, 1, Quelle, BahnenDB), LoadExportXMLTeilnTag(Anna, 1, Quelle)}) {
    SetXMLPlatzhalter(xml, XMLPosition, "3");
    for (const char *part : {"sex=\"F\"", "NotCompeting", ">$$$$$</Family>", "Position>3</"})
      EXPECT_TRUE(xml.contains(part)) << part << xml;
    for (const char *part : {"Hauptstra", "+43", "@ol.at"})
      EXPECT_FALSE(xml.contains(part)) << part << xml;
  }
  EXPECT_TRUE(LoadResult(Otto).contains("sex=\"M\""));
}

TEST_F(XMLExportTest, ListsOfOneStageFollowTheStandard)
{
  const QList<TGruppe> gruppen = {{DE, {Anna}}, {HE, {Eva, Otto}}};
  const auto load = [&](int idNr) { return LoadExportXMLV3TeilnTag(idNr, 1, Quelle, BahnenDB); };

  const TStandardCheck entries = Check("EntryList", {{0, {Anna, Eva, Otto}}}, load);
  EXPECT_EQ(entries.Faults, QStringList());
  EXPECT_EQ(entries.Texts["BirthDate"], QStringList({"2001-02-28", "1985-01-01"})); // Otto's and Eva's are not known
  EXPECT_EQ(entries.Texts["Street"].size(), 2 * 2 + 1);                             // of two clubs and of Anna
  EXPECT_EQ(entries.Texts["Family"], QStringList({"<Moser>", "Huber", "Dvořák", "O'Neil"}));

  const TStandardCheck starts = Check("StartList", gruppen, load);
  EXPECT_EQ(starts.Faults, QStringList());
  EXPECT_EQ(starts.Texts["Street"] + starts.Texts["Contact"], QStringList()); // it gets published
  EXPECT_EQ(starts.Texts["BibNumber"], QStringList({"7", "A 12"}));
  EXPECT_EQ(starts.Texts["StartTime"].filter("T"), // both members start with their team
            QStringList({"2026-05-02T23:50:00.000", "2026-05-02T22:00:00.000", "2026-05-02T22:00:00.000"}));

  const TStandardCheck results = Check("ResultList", gruppen, [&](int idNr) { return LoadResult(idNr); });
  EXPECT_EQ(results.Faults, QStringList());
  EXPECT_EQ(results.Texts["FinishTime"],
            QStringList({"2026-05-03T00:20:30.000", "2026-05-03T01:00:00.000", "2026-05-03T01:00:00.000"}));
  EXPECT_EQ(results.Texts["Status"], QStringList({"OK", "Inactive", "OK", "OK", "OK", "OK"}));
  EXPECT_EQ(results.Texts["Length"], QStringList("4250")); // only a course of one's own
  EXPECT_EQ(results.Texts["NumberOfControls"], QStringList("3"));

  WKDaten->EtappeNzDatum[1] = QDate(); // a new event has none yet
  EXPECT_EQ(Check("StartList", gruppen + gruppen, load).Faults, QStringList());
}

TEST_F(XMLExportTest, ListsOfAllStagesFollowTheStandard)
{
  TTable platzMem;
  platzMem.BindList(TZRWKDaten::PlatzMemDef());
  OpenDBTable(platzMem);
  WKDaten->RechneTagesErgebnisse(KatDB, TeilnDB, 2, platzMem);
  const QList<TGruppe> gruppen = {{DE, {Anna}}, {HE, {Otto}}, {HE, {}}};
  const auto load = [&](int idNr) { return LoadExportXMLV3TeilnGesamt(idNr, 2, Quelle, &platzMem); };

  const TStandardCheck entries = Check("EntryList", {{0, {Anna, Otto}}, {0, {}}}, load);
  EXPECT_EQ(entries.Faults, QStringList());
  EXPECT_EQ(entries.Texts["RaceNumber"], QStringList({"1", "1"})); // of the event, and Otto's
  const TStandardCheck starts = Check("StartList", gruppen, load);
  EXPECT_EQ(starts.Faults, QStringList());
  EXPECT_EQ(starts.Texts["Amount"].size(), 1 + 2 * 1); // a fee stands with the first stage only
  const TStandardCheck results = Check("ResultList", gruppen, [&](int idNr) {
    QString xml = load(idNr);
    xml.replace("<OverallResult></OverallResult>", "<OverallResult>\r\n<Status>OK</Status>\r\n</OverallResult>");
    SetXMLPlatzhalter(xml, XMLSplitTime, {});
    return xml;
  });
  EXPECT_EQ(results.Faults, QStringList());
  EXPECT_EQ(results.Texts["Position"], QStringList("1"));
  EXPECT_EQ(results.Texts["Status"], QStringList({"OK", "Inactive", "OK", "Inactive", "NotCompeting", "OK"}));
}

// --- version 2.0.3

TEST_F(XMLExportTest, WritesTheFormerVersionToo)
{
  const auto load = [&](const QString &typ, int idNr) {
    Quelle.XMLListenTyp = typ;
    QString xml = LoadExportXMLTeilnTag(idNr, 1, Quelle);
    SetXMLPlatzhalter(xml, XMLPosition, {});
    return xml.split("\r\n");
  };
  const QStringList start = load("StartList", Anna);
  EXPECT_EQ(start.first(), "<PersonStart>");
  EXPECT_EQ(start.last(), "</PersonStart>");
  EXPECT_TRUE(start.contains("<Clock>23:50:00</Clock>"));
  EXPECT_FALSE(start.contains("<Contact>")); // the club's addresses are for entries only
  EXPECT_EQ(load("EntryList", Anna).filter("<Tele ").size(), 1);
  const QStringList result = load("ResultList", Anna);
  EXPECT_EQ(result.last(), "<CompetitorStatus value=\"OK\"/>"); // left open
  EXPECT_TRUE(result.contains("<ResultPosition></ResultPosition>"));
  EXPECT_TRUE(result.contains("<Clock>0:20:30</Clock>"));
  EXPECT_TRUE(result.contains("<Time>30:30</Time>"));
  EXPECT_TRUE(result.contains("<ShortName>OLV Grünau</ShortName>"));
  for (const auto &[ncKen, status] : QList<std::pair<int, QString>>{{0, "Inactive"}, {6, "OverTime"}, {8, "8"}}) {
    Aendern("Teiln", Otto, {{"NCKen1", ncKen}});
    EXPECT_EQ(load("ResultList", Otto).last(), "<CompetitorStatus value=\"" + status + "\"/>");
  }
  EXPECT_EQ(load("EntryList", Anna).filter("ClassId"), QStringList("<ClassId>2</ClassId>"));
  EXPECT_EQ(load("", Anna).last(), "</Person>");
  EXPECT_EQ(load("EntryList", 99), QStringList(""));

  Quelle.XMLListenTyp = "ResultList";
  EXPECT_EQ(LoadExportXMLTeilnGesamt(Anna, 2, Quelle).count("<RaceResult>"), 2);
  Quelle.XMLListenTyp = "EntryList";
  EXPECT_EQ(LoadExportXMLTeilnGesamt(Anna, 2, Quelle).count("<CCardId>4711</CCardId>"), 1); // the only one that he has
  EXPECT_EQ(LoadExportXMLClub(1, ClubDB, AdressDB, "EntryList").count("<ContactType"), 2);
  EXPECT_EQ(LoadExportXMLKat(HE, KatDB, "StartList"), "<ClassShortName>HE</ClassShortName>");
  EXPECT_EQ(LoadExportXMLBahn(1, BahnenDB, ""), "<ClassId>1</ClassId>\r\n<ClassShortName>Lang</ClassShortName>");
}

TEST_F(XMLExportTest, ClassesTellTheirLimits)
{
  const auto attributes = [&](int etappe) { return LoadExportXMLV3KatExt(HE, etappe, KatDB).section('>', 0, 0); };
  EXPECT_FALSE(attributes(1).contains("maxNumber"));
  EXPECT_TRUE(attributes(2).contains(" maxNumberOfCompetitors=\"40\""));
  EXPECT_TRUE(LoadExportXMLV3KatExt(HE, 0, KatDB)
                  .contains("<RaceClass raceNumber=\"2\" maxNumberOfCompetitors=\"40\"></RaceClass>"));
  EXPECT_EQ(LoadExportXMLV3KatExt(99, 0, KatDB), "");
  EXPECT_EQ(LoadExportXMLV3Bahn(99, 0, BahnenDB), "");
  EXPECT_TRUE(LoadExportXMLV3Bahn(1, 2, BahnenDB).startsWith("<Course raceNumber=\"2\">"));
}

} // namespace
