// The course setter's files, from the first one to the last on the morning of the race.

#include "ImportTest.h"

#include "chipreading/LesenKit.h"
#include "imports/BahnText.h"
#include "imports/Import.h"
#include "platform/files/FileBytes.h"

#include <numeric>

namespace {

// One course as the tests describe it; the functions below write it in each file format. Not every
// format carries all of it: AlsOCAD and AlsCondes drop the number, and points get into AlsCSV and
// AlsXML3 alone, and there only if MitPunkten is set.
struct TBahnVorlage {
  int Nr;
  QString Name;
  QList<int> Codes;
  bool MitPunkten = true;
};

// Both ends are included: Folge(31, 90) gives 60 codes.
QList<int> Folge(int von, int bis)
{
  QList<int> codes(bis - von + 1);
  std::iota(codes.begin(), codes.end(), von);
  return codes;
}

int PunkteOf(int code)
{
  return code - 30;
}

// Each course is 5.3 km long, climbs 120 m, and has 150 m from its last control to the finish.
QByteArray AlsCSV(const QList<TBahnVorlage> &bahnen)
{
  QString text = "Tolva0015_V12;Bahnnummer;Bahn;\r\n";
  for (const auto &[nr, name, codes, mitPunkten] : bahnen) {
    text += QString(";%1;\"%2\";5,3;120;1;150;0;;").arg(nr).arg(name);
    // Codes and points each take 192 columns, filled up with empty ones, so the points begin at
    // the same column however short the course is. Codes and points match by position: the first
    // point column belongs to the first code.
    for (int i = 0; i < 192; ++i)
      text += i < codes.size() ? QString::number(codes[i]) + ';' : ";";
    for (int i = 0; i < 192; ++i)
      text += i < codes.size() && mitPunkten ? QString::number(PunkteOf(codes[i])) + ';' : ";";
    text += "\r\n";
  }
  return text.toUtf8();
}

QByteArray AlsOCAD(const QList<TBahnVorlage> &bahnen)
{
  QString text;
  for (const TBahnVorlage &bahn : bahnen) {
    text += ";" + bahn.Name + ";;5.3;120;S1";
    // Each control comes as a pair of leg length and code. The route adds a pair whose second part
    // is no control, and the reader has to leave it out of the course.
    for (const int code : bahn.Codes)
      text += QString(";0.25;%1").arg(code) + (code == 33 ? ";0.01;M1" : ""); // a marked route
    text += ";0.15;F1\r\n";
  }
  return text.toUtf8();
}

QByteArray AlsCondes(const QList<TBahnVorlage> &bahnen)
{
  QString text;
  for (const TBahnVorlage &bahn : bahnen) {
    text += bahn.Name.leftJustified(10) + "5300 m S1    120\r\n\r\n";
    // Nothing but the width of three parts the codes: 99 and 100 are written as " 99100". The
    // format has no length for the last leg either, which is why a test expects 0 there.
    for (const int code : bahn.Codes)
      text += QString::number(code).rightJustified(3);
    text += "\r\n";
  }
  return text.toUtf8();
}

QByteArray AlsXML2(const QList<TBahnVorlage> &bahnen)
{
  QString text = "<?xml version=\"1.0\"?>\n<CourseData><IOFVersion version=\"2.0.3\"/>";
  for (const TBahnVorlage &bahn : bahnen) {
    // The id is one less than the number that the tests expect after the import, so course 3 is
    // written as 2. The length is in metres, and the blanks around each code have to be ignored.
    text += QString("<Course><CourseName>%1</CourseName><CourseId>%2</CourseId><ClassShortName>Offen</ClassShortName>"
                    "<CourseVariation><CourseVariationId>0</CourseVariationId><CourseLength>5300</CourseLength>"
                    "<CourseClimb>120</CourseClimb><StartPointCode>S1</StartPointCode>")
                .arg(bahn.Name)
                .arg(bahn.Nr - 1);
    for (int i = 0; i < bahn.Codes.size(); ++i)
      text += QString("<CourseControl><Sequence>%1</Sequence><ControlCode> %2 </ControlCode></CourseControl>")
                  .arg(i + 1)
                  .arg(bahn.Codes[i]);
    text += "<FinishPointCode>F1</FinishPointCode><DistanceToFinish>150</DistanceToFinish></CourseVariation></Course>";
  }
  return (text + "</CourseData>\n").toUtf8();
}

QByteArray AlsXML3(const QList<TBahnVorlage> &bahnen)
{
  QString text = "<CourseData xmlns=\"http://www.orienteering.org/datastandard/3.0\" iofVersion=\"3.0\"><Event><Name>x"
                 "</Name></Event><RaceCourseData>";
  for (const auto &[nr, name, codes, mitPunkten] : bahnen) {
    // Length and climb have decimals on purpose: 5300.4 m and 119.8 m have to be stored as 5.3 km
    // and 120 m. As in AlsXML2, the id is one less than the number.
    text += QString("<Course><Id>%1</Id><Name>%2</Name><Length>5300.4</Length><Climb>119.8</Climb><CourseControl "
                    "type=\"Start\"><Control>S1</Control></CourseControl>")
                .arg(nr - 1)
                .arg(name);
    for (const int code : codes)
      text += QString("<CourseControl type=\"Control\" randomOrder=\"true\"><Control>%1</Control>").arg(code) +
              (mitPunkten ? QString("<Score>%1.0</Score>").arg(PunkteOf(code)) : "") + "</CourseControl>";
    text += "<CourseControl type=\"Finish\"><Control>F1</Control><LegLength>150</LegLength></CourseControl></Course>";
  }
  for (const TBahnVorlage &bahn : bahnen)
    text += "<ClassCourseAssignment><ClassName>Offen</ClassName><CourseName>" + bahn.Name +
            "</CourseName></ClassCourseAssignment>";
  return (text + "</RaceCourseData></CourseData>\n").toUtf8();
}

struct TPunkte : TZielTest { // of a runner
  using TZielTest::Punkte;
};

class BahnImportTest : public TImportTest
{
protected:
  using TWahl = QList<std::pair<QString, QString>>;

  void SetUp() override
  {
    TWKTest::SetUp();
    WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
    WKDaten->WriteWKCfg();
    Offen = NeueKlasse("Offen");
  }

  // Makes a class with a time limit of two hours and a score rule of its own. The runners in these
  // tests take one hour, so no result depends on the limit. The values passed in are added behind
  // the standard ones.
  int NeueKlasse(const QString &kurz, const TWerte &werte = {})
  {
    return Kat(kurz, TWerte{{"ZeitLimit1", 2 * ZeitStunde},
                            {"ScoRegel1", Neu("ScoRegel1", {{"Name", kurz}})},
                            {"EmitStartpunchKat1", true}} +
                         werte);
  }

  QPointer<TBaseReportForm> Bahnen(TBahnFormat format, const QByteArray &inhalt, const TWahl &wahl,
                                   const char *className = "TTolvaRptBahnImportForm")
  {
    // Writes the content to a file and runs the import on it. The path is given under both text
    // file keys whatever the format, so one helper serves all of them. The caller gets the open
    // window with messages and log and has to close it.
    const QString datei = Datei(format == bfXML ? "bahnen.xml" : "bahnen.txt", inhalt);
    return Import(className, 3100001, datei,
                  TWahl{{"Format", QString::number(format)}, {"CondesTxtFile", datei}, {"OCADTxtFile", datei}} + wahl);
  }
  // With new controls, as the dialog has it at first.
  static TWahl Wahl(const char *aktion, const char *ident = "BahnNr", const char *postenNeu = "1")
  {
    // As the tests below show, action 0 replaces all stored courses, 1 changes those that exist, 2
    // adds new ones, and 3 does both. IdentField says whether a course is recognised by its number
    // or by its name.
    return {{"Action", aktion}, {"IdentField", ident}, {"ControlsNew", postenNeu}};
  }
  // Compares the messages with the expected ones, by default none, and keeps the log in Protokoll,
  // because the window that shows it is closed here.
  void Importiere(TBahnFormat format, const QByteArray &inhalt, const TWahl &wahl, const QString &meldungen = {})
  {
    const auto list = Bahnen(format, inhalt, wahl);
    EXPECT_EQ(ListText(list, {fidMeldung}), meldungen) << LogText(list);
    Protokoll = LogText(list);
    EXPECT_TRUE(CloseWindow(list));
  }

  // "1 Lang 5.3 120 1 150: 31 32"
  static QStringList Gespeichert()
  {
    // Two table objects, so that reading the controls of a course through the second does not move
    // the first, which walks through the courses. A long course takes several records; the one
    // with TbNr 1 gives the line its head, and the others are skipped here.
    TTable bahnen = WKDaten->CreateWKTable("Bahnen1"), saetze = WKDaten->CreateWKTable("Bahnen1");
    OpenDBTable(bahnen);
    OpenDBTable(saetze);
    QStringList texte;
    for (bahnen.First(); !bahnen.Eof(); bahnen.Next())
      if (bahnen.Int("TbNr") == 1) {
        QStringList teile;
        for (const char *feld : {"BahnNr", "Bez", "BahnKm", "BahnHm", "StartCodeNr", "ZielStr"})
          teile += bahnen.Value(feld).toString();
        for (const int code : TChipSatz::ReadZRBahnPostenFromDB(bahnen.Int("BahnNr"), saetze))
          teile += QString::number(code);
        texte += teile.join(' ');
      }
    return texte;
  }
  static QString Erwartet(int nr, const QString &name, const QList<int> &codes)
  {
    QString text = QString("%1 %2 5.3 120 1 150").arg(nr).arg(name);
    for (const int code : codes)
      text += ' ' + QString::number(code);
    return text;
  }

  void Tippe(const QList<int> &codes) // what each control is worth
  {
    for (const int code : codes)
      Aendern("PosBes1", code, {{"Score", PunkteOf(code)}, {"PBes", "Stein"}});
  }

  int Offen = 0;
  QString Protokoll;
};

TEST_F(BahnImportTest, TheSameCourseComesFromEachFormatAndScoresACard)
{
  const int anna = Teiln("Anna Berger", Offen, {}, {{"StartNr", 1}, {"ChipNr1", 8000001}});
  const QList<TBahnVorlage> score{{3, "Score", Folge(31, 90)}};
  // Nr is the number expected after the import. Files without numbers get theirs from 9001 on.
  // MitPunkten and MitKlasse say whether the file itself brings the points and the class; where it
  // does not, the test enters them.
  const struct {
    TBahnFormat Format;
    QByteArray Inhalt;
    int Nr;
    bool MitPunkten, MitKlasse;
  } cases[] = {{bfCSV, AlsCSV(score), 3, true, false},
               {bfOCAD, AlsOCAD(score), 9001, false, false},
               {bfCondes, AlsCondes(score), 9001, false, false},
               {bfXML, AlsXML2(score), 3, false, true},
               {bfXML, AlsXML3(score), 3, true, true}};
  TSimStation station;
  for (const auto &[format, inhalt, nr, mitPunkten, mitKlasse] : cases) {
    SCOPED_TRACE(inhalt.left(100).toStdString());
    if (inhalt.contains("iofVersion")) {
      EXPECT_EQ(IOFSchemaErrors(Datei("v3.xml", inhalt)), "");
    }
    Importiere(format, inhalt, Wahl("0"));
    QString erwartet = Erwartet(nr, "Score", Folge(31, 90));
    if (format == bfCondes)
      erwartet.replace("1 150 31", "1 0 31");
    EXPECT_EQ(Gespeichert(), QStringList{erwartet});
    EXPECT_EQ(Anzahl("PosBes1"), 60);
    // The round before has given the class a course, so this also checks that replacing all
    // courses clears an assignment that the file does not repeat.
    EXPECT_EQ(Wert("Kat", Offen, "BahnNr1"), mitKlasse ? QVariant(nr) : QVariant());
    if (!mitPunkten)
      Tippe(Folge(31, 90));
    Aendern("Kat", Offen, {{"BahnNr1", nr}});

    const QPointer form = OpenWindow<TTolvaZielChipsLesenForm>({}, {1200, 680});
    EXPECT_TRUE(station.Read("8000001 start@10:00:00 31@10:31:00 45@10:32:00 99@10:33:00 90@10:34:00 45@10:35:00 "
                             "finish@11:00:00"));
    EXPECT_TRUE(RunUntil([&] { return CountLines(form) > 0; }));
    EXPECT_EQ(TPunkte::Punkte(anna), 1 + 15 + 60); // 99 is not on the course, and 45 counts once
    Script.Expect("Abschnitte zu drucken", Nein);
    EXPECT_TRUE(CloseWindow(form));
    // The next round reads the same card again and must not find the records of this one.
    TTable chips = WKDaten->CreateWKTable("Chip1");
    OpenDBTable(chips);
    while (chips.RecordCount() > 0)
      chips.Delete();
  }
}

TEST_F(BahnImportTest, ARaceWeek)
{
  const int jugend = NeueKlasse("Jugend"), riesen = NeueKlasse("Riesen"), kurz = NeueKlasse("Kurz");
  // Without numbers in the file the courses become 9001 to 9005 in this order. The four classes
  // below get the first four of them; Frei stays without a class.
  Importiere(bfOCAD,
             AlsOCAD({{0, "Lang", Folge(31, 90)},
                      {0, "Mittel", Folge(31, 60)},
                      {0, "Riese", Folge(31, 180)},
                      {0, "Kurz", Folge(31, 40)},
                      {0, "Frei", Folge(41, 50)}}),
             Wahl("0"));
  // The evening before: points, a reserve control, and who runs what.
  Tippe(Folge(31, 180));
  Neu("PosReserv1", {{"CodeNr", 32}, {"ReserveCodeNr", 232}});
  for (const int code : {40, 45})
    Neu("SpKat1", {{"KatNr", Offen}, {"PNr", code - 30}, {"CodeNr", code}});
  QList<int> laeufer;
  for (int bahn = 9001; const int katNr : {Offen, jugend, riesen, kurz}) {
    Aendern("Kat", katNr, {{"BahnNr1", bahn++}});
    laeufer += Teiln("Anna Berger", katNr, {}, {{"Start1", 0}, {"Ziel1", ZeitStunde}, {"Zeit1", ZeitStunde}});
    Auslesen(laeufer.last(), "31 232 45 60 150");
  }
  const auto punkte = [&] {
    QStringList texte;
    for (const int idNr : laeufer)
      texte += QString::number(TPunkte::Punkte(idNr));
    return texte.join(' ');
  };
  EXPECT_EQ(punkte(), "48 48 168 3"); // 1 + 2 + 15 + 30 (+ 120)

  // Thursday: 45 became 145, the giant has lost most of its controls, and all courses have numbers.
  const QList<int> neu = Folge(31, 44) + QList<int>{145} + Folge(46, 90);
  // Courses are recognised by name here, and capitals do not matter: RIESE is the stored Riese. No
  // class in the file is known, so each class keeps the course it had.
  Importiere(bfXML,
             AlsXML3({{1, "Lang", neu, false},
                      {2, "Mittel", Folge(31, 60), false},
                      {3, "RIESE", Folge(31, 70), false},
                      {5, "Frei", Folge(41, 50), false},
                      {6, "Neu", Folge(171, 180), false}})
                 .replace("<ClassName>Offen", "<ClassName>Unbekannt"),
             Wahl("3", "Bez"), QStringList(5, "Kategorie unbekannt").join('\n'));
  // The first course has lost 45 and its 15 points: 1 + 2 + 30 = 33. The giant now ends at 70, so
  // the 120 points for control 150 are gone: 168 - 120 = 48.
  EXPECT_EQ(punkte(), "33 48 48 3");
  EXPECT_EQ(Gespeichert().size(), 6);
  // Recognised by name, this course keeps its stored number although the file calls it 5.
  EXPECT_TRUE(Gespeichert().contains(Erwartet(9005, "Frei", Folge(41, 50)))) << Gespeichert().join('\n');
  EXPECT_TRUE(Gespeichert().contains(Erwartet(9004, "Kurz", Folge(31, 40)))); // the file says nothing of it
  EXPECT_TRUE(Protokoll.contains("     91 92 93 94 95 96 97 98 99 100\n")) << Protokoll;
  EXPECT_FALSE(Protokoll.contains(" 180")); // is on the new course
  EXPECT_EQ(Wert("PosBes1", 180, "Score"), 150);
  EXPECT_EQ(Wert("PosBes1", 180, "PBes"), "Stein");
  // Control 45 itself is still on the course Mittel. What goes is the entry for the class Offen,
  // whose own course no longer has it; the entry for 40 stays.
  EXPECT_EQ(std::pair(Anzahl("SpKat1"), Wert("SpKat1", 1, "CodeNr").toInt()), std::pair(1, 40)); // 45 is gone
  EXPECT_TRUE(Protokoll.contains("Funkposten wurden geloescht"));

  // The morning of the race: the old control is back, with what it is worth in the setter's file.
  Importiere(bfCSV, AlsCSV({{9001, "Ganz lang", Folge(31, 90)}, {9004, "Kurz", Folge(32, 40)}}), Wahl("3"));
  // The first course has 45 again, so 33 + 15 = 48. The short one now starts at 32, for which the
  // reserve control 232 counts, so 2 points are left of 3.
  EXPECT_EQ(punkte(), "48 48 48 2");
  EXPECT_EQ(Anzahl("PosReserv1"), 1);
  EXPECT_TRUE(Protokoll.contains("     145\n")) << Protokoll;
  EXPECT_FALSE(Protokoll.contains("Wiederholen Sie daher die Code-Kontrolle")); // there is none in a score event

  // A course that is not in use moves with all its records.
  const int nr = Bahn("Umzug", Folge(31, 180));
  Importiere(bfCSV, AlsCSV({{77, "umzug", Folge(31, 170)}}), Wahl("3", "Bez", "0"));
  EXPECT_TRUE(Gespeichert().contains(Erwartet(77, "umzug", Folge(31, 170))));
  EXPECT_TRUE(Gespeichert().filter(QRegularExpression(QString("^%1 ").arg(nr))).isEmpty());
  EXPECT_EQ(punkte(), "48 48 48 2");
}

TEST_F(BahnImportTest, OurOwnListGivesTheSameList)
{
  OpenDemo(Score);
  // The codes 31 to 222 are 192 controls, just as many as the file has columns for codes, so this
  // course fills the line to its end.
  const int voll = Bahn("Voll", Folge(31, 222), 1, {{"BahnKm", 12.457}, {"BahnHm", 0}, {"StartCodeNr", 1}});
  for (const int code : Folge(55, 222))
    Neu("PosBes1", {{"CodeNr", code}, {"Score", code % 5 ? QVariant(code % 5) : QVariant()}});
  const auto liste = [&] { return ReadFileBytes(Export("TTolvaRptBahnBahnenForm", 3020001)); };
  const QByteArray vorher = liste();
  ASSERT_TRUE(vorher.contains(";222;"));
  for (const char *aktion : {"3", "1", "0"}) {
    Importiere(bfCSV, vorher, Wahl(aktion));
    EXPECT_TRUE(liste() == vorher) << aktion;
    // The list shows 12.5 for the stored 12.457. Actions 3 and 1 must not overwrite the exact
    // length with the rounded one; action 0 builds the courses from the file alone and so has
    // 12.5. It comes last because the exact value is lost with it.
    EXPECT_EQ(Wert("Bahnen1", voll, "BahnKm"), *aktion == '0' ? 12.5 : 12.457); // the file has one decimal
  }
}

TEST_F(BahnImportTest, ReadsTheExamplesOfTheStandard)
{
  const auto beispiel = [](const char *name) {
    return ReadFileBytes(JoinPath(SourceFolder(), QString("tests/imports/iof/") + name));
  };
  const int men = NeueKlasse("MO", {{"KatLang", "Men Open"}}), women = NeueKlasse("W", {{"KatLang", "Women Open"}});
  const QString mehrere = "Die Kategorie hat in der Datei mehrere Bahnen; die letzte gilt";
  // Both classes are given two courses in the file, so each causes the message once, and both end
  // up with the later course, 9002.
  Importiere(bfXML, beispiel("CourseData_Individual_Step2.xml"), Wahl("0"), mehrere + '\n' + mehrere);
  // The two blanks in a row stand for an empty start code. A control may come several times on a
  // course, as 31 does here.
  EXPECT_EQ(Gespeichert(), (QStringList{"9001 Open long_A 2.96 95  150 31 32 33 31 34 35 31 100",
                                        "9002 Open long_B 2.96 95  150 31 34 35 31 32 33 31 100"}));
  EXPECT_EQ(Wert("Kat", men, "BahnNr1"), 9002);
  EXPECT_EQ(Wert("Kat", women, "BahnNr1"), 9002);

  // In this class runners may have courses of their own, so start number 101 gets one. Number 102
  // runs in a class without that setting and causes the message.
  const int eigene = NeueKlasse("Eigene", {{"BahnIndividuell1", true}});
  const int erster = Teiln("Emil Moser", eigene, {}, {{"StartNr", 101}});
  Teiln("Ida Moser", men, {}, {{"StartNr", 102}});
  Importiere(bfXML, beispiel("CourseData_Individual_Step4.xml"), Wahl("0"),
             "Keine individuelle Bahn erlaubt fuer diesen Teilnehmer");
  EXPECT_EQ(Wert("Teiln", erster, "BahnNr1"), 9001);

  Importiere(bfXML, beispiel("CourseData203.xml"), Wahl("0"), "Kategorie unbekannt\nKategorie unbekannt");
  EXPECT_EQ(Gespeichert(),
            (QStringList{"1 Bane 01 7.6  1 240 40 46 51 56 57 62 64 75 81 999 125 134 138 145 149 154 200",
                         "2 Bane 02 10.95  1 240 36 52 44 47 50 54 55 57 60 78 74 72 81 999 102 91 93 99 "
                         "110 135 138 145 148 154 200"}));
}

TEST_F(BahnImportTest, ACourseIsWholeOrAsBefore)
{
  const QList<TBahnVorlage> alt{{1, "Lang", Folge(31, 100)}, {2, "Kurz", Folge(31, 40)}};
  Importiere(bfCSV, AlsCSV(alt), Wahl("0"));
  Aendern("Kat", Offen, {{"BahnNr1", 1}});
  const auto vorher = Inhalt();
  const QList<TBahnVorlage> neu{{1, "Lang", Folge(41, 100)}, {2, "Kurz", Folge(31, 42)}};

  // A letter in a code: the other course is as in the file.
  const std::tuple<TBahnFormat, QByteArray, QByteArray, QByteArray> formate[] = {
      {bfCSV, AlsCSV(neu), ";77;", ";7l;"},
      {bfOCAD, AlsOCAD(neu), ";77;", ";7l;"},
      {bfCondes, AlsCondes(neu), " 77", " 7l"},
      {bfXML, AlsXML2(neu), " 77 ", "7l"},
      {bfXML, AlsXML3(neu), ">77<", ">7l<"}};
  // Code 77 is on the course Lang alone, and the points in the file end at 70, so the replacement
  // hits a single code. Lang must then stay as it was stored, 31 to 100, while Kurz gets its new
  // controls up to 42.
  for (const auto &[format, inhalt, code, falsch] : formate)
    for (const char *aktion : {"3", "0"}) {
      SCOPED_TRACE(inhalt.left(60).toStdString() + aktion);
      Importiere(bfCSV, AlsCSV(alt), Wahl("0"));
      const auto list = Bahnen(format, QByteArray(inhalt).replace(code, falsch), Wahl(aktion, "Bez"));
      EXPECT_TRUE(ListText(list, {fidMeldung}).contains("Die Code-Nr. ist keine Zahl: 7l")) << LogText(list);
      EXPECT_TRUE(CloseWindow(list));
      EXPECT_EQ(Gespeichert().value(0), Erwartet(1, "Lang", Folge(31, 100)));
      EXPECT_TRUE(Gespeichert().value(1).endsWith(" 40 41 42")) << Gespeichert().value(1);
    }

  // Another format than the chosen one.
  Importiere(bfCSV, AlsCSV(alt), Wahl("0"));
  Aendern("Kat", Offen, {{"BahnNr1", 1}});
  // Each wrong choice is tried with actions 3 and 0. Action 0 is the harder case: the old courses
  // must not be cleared before the file has proved readable. The snapshot includes the class with
  // its course, which is why that was set again above.
  for (const TBahnFormat gewaehlt : {bfCSV, bfCondes, bfOCAD, bfXML})
    for (const auto &[format, inhalt, code, falsch] : formate)
      for (const char *aktion : {"3", "0"})
        if (format != gewaehlt) {
          const auto list = Bahnen(gewaehlt, inhalt, Wahl(aktion, "Bez"));
          EXPECT_TRUE(LogText(list).contains("Es wurde nichts veraendert")) << gewaehlt << format;
          EXPECT_TRUE(CloseWindow(list));
          EXPECT_EQ(Unterschied(vorher), "") << gewaehlt << format;
        }

  // Cut off anywhere.
  for (const auto &[format, inhalt, code, falsch] : formate)
    for (qsizetype ende = 1; ende < inhalt.size() && format != bfXML; ++ende)
      try {
        // Each cut may end in an exception or in a course with an error text. What must not happen
        // is a course without an error whose controls differ from the full file, for example
        // because its last code lost a digit.
        const auto bahnen = ReadBahnText(format, QString::fromUtf8(inhalt.left(ende)), "Tolva0015_V12");
        for (size_t i = 0; i < bahnen.size(); ++i)
          if (bahnen[i].Fehler.isEmpty() && bahnen[i].Codes() != neu[qsizetype(i)].Codes)
            ADD_FAILURE() << format << " cut at " << ende << ": " << inhalt.left(ende).right(40).toStdString();
      } catch (const EImportFehler &) {
        continue;
      }
  // The closing tags and the line end take 31 bytes, so all courses are complete and just the end
  // of the document is missing. Even so nothing may be stored.
  EXPECT_TRUE(CloseWindow(Bahnen(bfXML, AlsXML3(neu).chopped(30), Wahl("0"))));
  EXPECT_EQ(Unterschied(vorher), "");
  const auto cancel = PressCancel();
  const auto list = Bahnen(bfCSV, AlsCSV(neu), Wahl("0"));
  EXPECT_TRUE(LogText(list).contains("Es wurde nichts veraendert"));
  EXPECT_EQ(Unterschied(vorher), "");
}

TEST_F(BahnImportTest, EachLineIsStoredOrToldWhyNot)
{
  Importiere(bfCSV, AlsCSV({{1, "Lang", {31}}, {2, "Kurz", {32}}}), Wahl("0"));
  const QList<TBahnVorlage> bahnen{
      {1, "Kurz", {31}}, {2, "", {31}}, {0, "lang", {31}}, {0, "Neu", {33}}, {9, "Neun", {34}}};
  // Each row starts from what the one before has left. First, 1 and lang meet names already
  // stored, 2 has no name, and Neu and Neun are added: 2 + 2 = 4. With action 2 all five lines are
  // refused, as their numbers or names exist by then. By name, action 1 fails on the empty name
  // alone. By number it also refuses the two lines without a number.
  const std::tuple<const char *, const char *, const char *, int> cases[] = {
      {"3", "BahnNr", "Bezeichnung schon vorhanden\nBahnbezeichnung fehlt\nBezeichnung schon vorhanden", 4},
      {"2", "BahnNr",
       "Bahn-Nr. schon vorhanden\nBahnbezeichnung fehlt\nBezeichnung schon vorhanden\nBezeichnung schon vorhanden\n"
       "Bahn-Nr. schon vorhanden",
       4},
      {"1", "Bez", "Bahnbezeichnung fehlt", 4},
      {"1", "BahnNr", "Bezeichnung schon vorhanden\nBahnbezeichnung fehlt\nBahnnummer fehlt\nBahnnummer fehlt", 4}};
  for (const auto &[aktion, ident, meldungen, anzahl] : cases) {
    SCOPED_TRACE(std::string(aktion) + ident);
    Importiere(bfCSV, AlsCSV(bahnen), Wahl(aktion, ident, "0"), meldungen);
    EXPECT_EQ(Gespeichert().size(), anzahl);
  }
  EXPECT_TRUE(Gespeichert().last().startsWith("9001 Neu ")) << Gespeichert().last();

  // The number of another program may mean another class.
  const QByteArray fremd =
      AlsXML3({{1, "Lang", {31}}}).replace("<ClassName>Offen", "<ClassId>1</ClassId><ClassName>H45");
  Importiere(bfXML, fremd, Wahl("3"), "Die Nummer gehoert zu: Offen");

  for (int mal = 1; mal <= 2; ++mal) // a name that is too long still means the same course
    Importiere(bfOCAD, AlsOCAD({{0, "Eine Bahn mit dreissig Zeichen und mehr", {31}}}), Wahl("3", "Bez"));
  // The name is stored shortened. The second import has to recognise the course by the shortened
  // name, or there would be six courses now instead of 4 + 1.
  EXPECT_EQ(Gespeichert().size(), 5);
}

TEST_F(BahnImportTest, ACourseIsTakenForNoOther)
{
  Importiere(bfCSV, AlsCSV({{1, "Lang", {31, 32}}, {2, "Kurz", {33}}}), Wahl("0"));
  Aendern("Kat", Offen, {{"BahnNr1", 1}});
  // The setter has put a new course in front, and renamed another one.
  Importiere(bfXML, AlsXML3({{1, "Neu", {34}}, {2, "Lang", {31, 35}}, {3, "Kurz", {33}}}).replace(">Offen<", ">x<"),
             Wahl("3"), "Kategorie unbekannt\nKategorie unbekannt\nKategorie unbekannt");
  // The file has moved Lang from 1 to 2 and Kurz from 2 to 3. By number alone, Lang would have
  // become Neu. A name that is stored already goes before the number, and since 1 is taken, the
  // new course gets 9001.
  EXPECT_EQ(Gespeichert(),
            (QStringList{Erwartet(1, "Lang", {31, 35}), Erwartet(2, "Kurz", {33}), Erwartet(9001, "Neu", {34})}));
  Importiere(bfXML, AlsXML3({{1, "Extralang", {31, 35}}}), Wahl("3"));
  EXPECT_EQ(Gespeichert().value(0), Erwartet(1, "Extralang", {31, 35}));
  EXPECT_TRUE(Protokoll.contains("1 Lang -> Extralang")) << Protokoll;

  // A number or a name that stands twice.
  Importiere(bfCSV, AlsCSV({{2, "Kurz B", {41}}, {2, "Kurz", {42}}, {2, "Kurz C", {43}}}), Wahl("3"),
             "Bahn-Nr. schon vorhanden\nBahn-Nr. schon vorhanden");
  Importiere(bfCSV, AlsCSV({{0, "Extralang", {51}}, {0, "Extralang", {52}}}), Wahl("3", "Bez"),
             "Bezeichnung schon vorhanden");
  // Of the three lines with number 2, the one whose name is stored wins, although it is not the
  // first. Where the same name comes twice, the first line counts, so 51 is stored and not 52.
  EXPECT_EQ(Gespeichert().mid(0, 2), (QStringList{Erwartet(1, "Extralang", {51}), Erwartet(2, "Kurz", {42})}));

  // All anew: a course starts as it was planned, wherever it stands in the file.
  Aendern("Bahnen1", 2, {{"Startbox1", 3}, {"StartZ11", ZeitStunde}, {"StartInt1", ZeitMinute}});
  Importiere(bfXML, AlsXML3({{1, "KURZ", {42}}, {2, "Neu", {51}}, {3, "kurz", {43}}}).replace(">Offen<", ">x<"),
             Wahl("0"), "Bezeichnung schon vorhanden\nKategorie unbekannt\nKategorie unbekannt\nKategorie unbekannt");
  const auto plan = [this](int nr) {
    return QList{Wert("Bahnen1", nr, "Startbox1"), Wert("Bahnen1", nr, "StartZ11"), Wert("Bahnen1", nr, "StartInt1")};
  };
  // The start plan belonged to course 2, Kurz. It follows the name to number 1, and the new course
  // that now has number 2 starts without a plan.
  EXPECT_EQ(plan(1), (QList<QVariant>{3, ZeitStunde, ZeitMinute}));
  EXPECT_EQ(plan(2), (QList<QVariant>{{}, KeineZeit, KeineZeit}));

  // The setter's number of a class that is not here means another one, which has its own course.
  Importiere(
      bfXML,
      AlsXML3({{1, "Lang", {51}}, {2, "Kurz", {42}}})
          .replace("<ClassName>Offen</ClassName><CourseName>Kurz",
                   "<ClassId>" + QByteArray::number(Offen) + "</ClassId><ClassName>x</ClassName><CourseName>Kurz"),
      Wahl("0"), "Kategorie unbekannt");
  // The second assignment carries the number of Offen but the name x. It must not replace course
  // 1, which the file gives to Offen by name.
  EXPECT_EQ(Wert("Kat", Offen, "BahnNr1"), 1);
}

TEST_F(BahnImportTest, RunnersWithCoursesOfTheirOwnBelongToOtherEvents)
{
  const int eigene = NeueKlasse("Eigene", {{"BahnIndividuell1", true}});
  const int emil = Teiln("Emil Moser", eigene, {}, {{"StartNr", 7}});
  const int ida = Teiln("Ida Moser", eigene, {}, {{"StartNr", 8}});
  Teiln("Otto Berg", Offen, {}, {{"StartNr", 9}});
  // The third field, which AlsOCAD leaves empty, holds a start number here. The first two courses
  // have the same controls, so one course is stored and given to both runners. The third is
  // refused with its message, as class Offen has no courses for single runners, and is not stored.
  const QByteArray datei = ";Schleife;7;5.3;120;S1;0.2;31;0.2;32;0.15;F1\n;Gleiche;8;5.3;120;S1;0.2;31;0.2;32;0.15;F1\n"
                           ";Dritte;9;5.3;120;S1;0.2;33;0.15;F1\n";
  const auto list = Bahnen(bfOCAD, datei, Wahl("0"), "TZRRptBahnImportForm");
  EXPECT_EQ(ListText(list, {fidMeldung}), "Keine individuelle Bahn erlaubt fuer diesen Teilnehmer");
  EXPECT_EQ(Gespeichert(), QStringList{Erwartet(9001, "Schleife 9001", {31, 32})});
  EXPECT_EQ(Wert("Teiln", emil, "BahnNr1"), 9001);
  EXPECT_EQ(Wert("Teiln", ida, "BahnNr1"), 9001);
  EXPECT_TRUE(CloseWindow(list));
  // Read by the default form, the same file gives three ordinary courses, and the runners lose the
  // ones they had.
  Importiere(bfOCAD, datei, Wahl("0"));
  EXPECT_EQ(Gespeichert().size(), 3);
  EXPECT_TRUE(Wert("Teiln", emil, "BahnNr1").isNull());
}

} // namespace
