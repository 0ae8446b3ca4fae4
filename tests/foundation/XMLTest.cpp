#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLImport.h"
#include "foundation/exchange/XMLRecords.h"
#include "foundation/exchange/XMLScanner.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"

namespace {
class XMLTest : public TAppTest
{
};

// Persons with their names and nations; every event is noted.
class TPersonImport : public TXMLImport
{
public:
  QStringList Events;

  void DoStartTag(const QString &tag, const TXMLAttributes &attributes) override
  {
    Events += "<" + tag;
    if (IsTag(tag, "Wrong"))
      throw std::runtime_error("not for this reader");
    if (IsTag(tag, "PersonList"))
      IsIOFV3 = attributes.Has("xmlns");
    FTag = tag;
  }
  void DoEmptyTag(const QString &tag, const TXMLAttributes &attributes) override
  {
    Events += "<" + tag + "/";
    if (IsTag(tag, "CountryId"))
      FNation = attributes.FirstValue();
    else
      ListIgnored(tag);
  }
  void DoContent(const QString &content) override
  {
    Events += content;
    if (IsTag(FTag, "Name"))
      FName = content;
  }
  void DoEndTag(const QString &tag) override
  {
    Events += ">" + tag;
    if (IsTag(tag, "Person"))
      Lines.append({std::exchange(FName, {}), std::exchange(FNation, {})});
  }
  void DoComment(const QString &comment) override { Events += "#" + comment; }

private:
  QString FTag, FName, FNation;
};

bool Scan(const QByteArray &document, TXMLImport &reader)
{
  TVNXmlScanner scanner;
  scanner.LoadFromBytes(document);
  return scanner.Execute(reader);
}
} // namespace

TEST_F(XMLTest, ManyEntitiesAndUnknownTagsTakeNoTime)
{
  QByteArray document = "<!DOCTYPE PersonList [<!ENTITY e 'x'>]><PersonList><Person><Name>" +
                        QByteArray("&uuml;&e;").repeated(300'000) + "</Name></Person>";
  for (int i = 0; i < 20'000; ++i)
    document += "<T" + QByteArray::number(i * 7919 % 10'000) + "/>";
  TVNXmlScanner scanner;
  TPersonImport import;
  const std::clock_t start = std::clock();
  scanner.LoadFromBytes(document + "</PersonList>");
  EXPECT_TRUE(scanner.Execute(import));
  EXPECT_LT(std::clock() - start, 30 * CLOCKS_PER_SEC);
  EXPECT_EQ(import.TagList.size(), 10'000);
  EXPECT_TRUE(std::is_sorted(import.TagList.begin(), import.TagList.end()));
}

TEST_F(XMLTest, NamesComeBackAsTheyWereWritten)
{
  const QStringList names = {"O'Neil & Søn <\"x\">", "Dvořák", "Müller ]]> &amp;", "Łukasz 🏃", "Ελένη"};
  for (const bool utf8 : {true, false}) {
    for (const bool version3 : {true, false}) {
      const QString prolog = version3 ? WriteXMLPrologIOF3("PersonList", utf8) : WriteXMLPrologIOF2("PersonList", utf8);
      QString text = prolog + "\r\n";
      for (const QString &name : names)
        text += XMLStartTagAttr("Person", "label", name) + XMLTag("Name", name + QChar(7)) + XMLCountry("cze") +
                XMLEndTag("Person") + "\r\n";
      const QString fileName = JoinPath(Folder(), "persons.xml");
      WriteFileAtomic(fileName, EncodeXML(text + XMLEndTag("PersonList"), utf8));
      // The tool of another maker accepts it too.
      EXPECT_EQ(QProcess::execute("xmllint", {"--noout", "--nonet", fileName}), 0);

      TPersonImport reader;
      TVNXmlScanner scanner;
      scanner.LoadFromFile(fileName);
      EXPECT_TRUE(scanner.Execute(reader));
      QStringList read;
      for (const QStringList &line : reader.Lines)
        read += line.join('|');
      EXPECT_EQ(read, QStringList(names).replaceInStrings(QRegularExpression("$"), "|CZE"));
      EXPECT_EQ(reader.Encoding, utf8 ? "utf-8" : "windows-1252");
      EXPECT_EQ(reader.IsIOFV3, version3);
      EXPECT_EQ(reader.XMLDocType, version3 ? "Unknown" : "PersonList");
    }
  }
}

TEST_F(XMLTest, ScannerTellsElementsInTheirOrder)
{
  TPersonImport reader;
  EXPECT_TRUE(Scan("<PersonList>\n <Person><Name>A &amp; <![CDATA[B & <C>]]>\n &uuml; R&D</Name><!--x-->"
                   "<CountryId value='AUT'></CountryId></Person>\n</PersonList>",
                   reader));
  EXPECT_EQ(reader.Events, QStringList({"<PersonList", "<Person", "<Name", "A & B & <C> ü R&D", ">Name", "#x",
                                        "<CountryId/", ">Person", ">PersonList"}));
}

TEST_F(XMLTest, RefusesDamagedAndWrongDocuments)
{
  const struct {
    const char *Document;
    int Persons;
  } cases[] = {{"", 0},
               {"no xml", 0},
               {"<PersonList><Person><Name>A</Name></Person><Person>", 1},
               {"<PersonList><Person><Name>A</Name></Person><Wrong x='1'>a</Wrong><Person><Name>B</Name></Person>"
                "</PersonList>",
                1}};
  for (const auto &c : cases) {
    TPersonImport reader;
    EXPECT_FALSE(Scan(c.Document, reader)) << c.Document;
    EXPECT_EQ(reader.Lines.size(), c.Persons) << c.Document;
  }
}

TEST_F(XMLTest, ReadsDeclaredEncodings)
{
  const struct {
    QByteArray Encoding, Name;
  } cases[] = {{"iso-8859-1", "M\xFCller"},
               {"windows-1250", "Dvo\xF8\xE1k"},
               {"utf-8", "M\xFCller"},
               {"iso-8859-1", "M\xC3\xBCller"}, // is UTF-8
               {"utf-8", "Dvo\xC5\x99\xC3\xA1k"}};
  QStringList names;
  for (const auto &c : cases) {
    TPersonImport reader;
    EXPECT_TRUE(Scan("<?xml version=\"1.0\" encoding=\"" + c.Encoding + "\"?><PersonList><Person><Name>" + c.Name +
                         "</Name></Person></PersonList>",
                     reader));
    names += reader.Lines.value(0).value(0);
  }
  EXPECT_EQ(names, QStringList({"Müller", "Dvořák", "Müller", "Müller", "Dvořák"}));
}

TEST_F(XMLTest, ReadsWhatOtherProgramsWriteCarelessly)
{
  constexpr char Document[] =
      "\r\n<?xml version=\"1.0\"?><PersonList><Person><Name>A\vb &#x1F;&#9;c &5; &#x; R&D&#65;</Name>"
      "</Person></PersonList>\0";
  TPersonImport reader;
  EXPECT_TRUE(Scan(QByteArray(Document, sizeof(Document) - 1), reader));
  EXPECT_EQ(reader.Lines.value(0).value(0), "Ab c &5; &#x; R&DA");
}

TEST_F(XMLTest, ReadsRecordsAsTrees)
{
  struct TReader : TXMLRecords {
    TReader()
        : TXMLRecords({"PersonList"})
    {
    }
    bool ReadRecord(const TXMLElement &record) override
    {
      if (!IsTag(record.Name, "Person"))
        return false;
      Lines.append({record.Text("Name/Family"), record.Joined("Name/Given"), record.Text("Tele/@mail"),
                    record.Text("@sex"), record.Text("Nation")});
      return true;
    }
  };
  const QByteArray persons =
      "<Event><Name>x</Name></Event><Person sex='F'><Name><Family/><Family>Berger</Family><Given>Anna</Given>"
      "<Given>M.</Given><Extra>x</Extra></Name><Tele mail='a@b.at'/><Tele mail='c@d.at'></Tele><Nation/>"
      "<Blank>x</Blank></Person><person/></PersonList>";
  TReader reader;
  EXPECT_TRUE(Scan("<PersonList xmlns:xsi='any'>" + persons, reader));
  EXPECT_EQ(reader.Lines, QList<QStringList>({{"Berger", "Anna M.", "a@b.at", "F", ""}, {"", "", "", "", ""}}));
  EXPECT_FALSE(reader.Lines[0][4].isNull());                               // the document says that it is empty,
  EXPECT_TRUE(reader.Lines[1][0].isNull() && reader.Lines[1][3].isNull()); // and nothing of these
  EXPECT_TRUE(!reader.IsIOFV3 && reader.TagList.isEmpty());

  reader.Clear();
  EXPECT_TRUE(Scan("<o:PersonList xmlns:o='http://www.orienteering.org/datastandard/3.0' creator='Me'>" +
                       QByteArray(persons).replace("</PersonList", "</o:PersonList"),
                   reader));
  EXPECT_TRUE(reader.IsIOFV3 && reader.Creator == "Me" && reader.Lines.size() == 2);
  EXPECT_EQ(reader.TagList, QStringList({"Blank", "Event", "Extra"}));

  for (const char *root : {"<PersonList iofVersion='4.0'>", "<EventList>"}) {
    TReader refused;
    EXPECT_FALSE(Scan(QByteArray(root) + "<Person/>" + (root[1] == 'P' ? "</PersonList>" : "</EventList>"), refused));
    EXPECT_TRUE(refused.Lines.isEmpty());
  }
  constexpr int deep = 200000; // more than the stack holds
  TReader refused;
  EXPECT_FALSE(Scan("<PersonList>" + QByteArray("<Person>").repeated(deep) + QByteArray("</Person>").repeated(deep) +
                        "</PersonList>",
                    refused));
}

TEST_F(XMLTest, WritesValues)
{
  EXPECT_EQ(XMLTag("Given", "a && b & c"), "<Given>a &amp; b &amp; c</Given>");
  EXPECT_EQ(XMLStartTagAttr("Event", {{"a", "1"}, {"b", "<"}}), "<Event a=\"1\" b=\"&lt;\">");
  EXPECT_EQ(XMLCountry("ger"), "<CountryId value=\"GER\"/>\r\n");
  EXPECT_EQ(XMLCountry("XYZ") + XMLCountry("DE") + XMLCountry("G R"), XMLCountry("other").repeated(3));
  EXPECT_EQ(XMLResultStatus(6) + XMLResultStatus(7) + XMLResultStatus(10), "OverTimeInactiveNotCompeting");
  EXPECT_EQ(FloatToXML(12.5) + FloatToXML({}), "12.50");

  const QDateTime time(QDate(2026, 3, 5), QTime(10, 0, 5, 120), Qt::UTC);
  EXPECT_EQ(DateTimeToXML(time), "2026-03-05T10:00:05.120");
  for (const char *text : {"2026-03-05T10:00:05.12", "2026-03-05T10:00:05.120+02:00", "2026-03-05T10:00:05.120Z"})
    EXPECT_EQ(XMLToDateTime(text), time) << text;
  EXPECT_EQ(XMLToDate("2026-03-05+01:00"), time.date());
  EXPECT_FALSE(XMLToDateTime("heute").isValid() || XMLToTime("25:00:00").isValid() || XMLToDate("").isValid());
}
