#include "ImportTest.h"
#include "entries/WKCursor.h"
#include "imports/StammAnlage.h"

class StammImportTest : public TImportTest
{
protected:
  QPointer<TBaseReportForm> Kategorien(const QString &datei, const QString &aktion, const QString &ident = "KatNr")
  {
    return Import("TZRRptImportKategorienForm", 7020001, datei, {{"Action", aktion}, {"IdentField", ident}});
  }
  QPointer<TBaseReportForm> Vereine(const QString &datei, const QString &aktion, const QString &ident = "ClubNr")
  {
    return Import("TZRRptImportClubsForm", 7030001, datei, {{"Action", aktion}, {"IdentField", ident}});
  }
  static QByteArray KatDatei(const QByteArrayList &zeilen)
  {
    return "Tolva0003_V12;Katnr;\r\n;" + zeilen.join("\r\n;") + "\r\n";
  }
};

TEST_F(StammImportTest, OurOwnFilesChangeNothing)
{
  const QString kats = Export("TZRRptMldKategorienForm", 2010001), clubs = Export("TZRRptMldClubsForm", 2010002);
  const QSet<QString> vorher = Inhalt();
  for (const char *aktion : {"3", "1"}) {
    auto list = Kategorien(kats, aktion);
    EXPECT_EQ(ListText(list, {fidMeldung}), "") << aktion;
    EXPECT_TRUE(CloseWindow(list));
    list = Vereine(clubs, aktion);
    EXPECT_EQ(ListText(list, {fidMeldung}), "") << aktion;
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Unterschied(vorher), "") << aktion;
  }
}

TEST_F(StammImportTest, EachLineIsStoredOrToldWhyNot)
{
  Aendern("Kat", 6, {{"KatKurz", "D18"}, {"KatLang", "Damen 18"}});
  const QString datei = Datei(
      "kat.csv", KatDatei({"20;H21;Herren 21;12,50;X;M;21;;15;Elite;;40", ";H22;ohne Nummer", "abc;H23", "21;;;;0;F",
                           "22;h19;Herren neu", "6;D18;Damen 18 neu;;;B", "23;Ein sehr langer Name;;;"}));
  const auto list = Kategorien(datei, "3");
  EXPECT_EQ(ListText(list, {fidMeldung}), "Kategoriennummer fehlt\nKategoriennummer fehlt");
  EXPECT_TRUE(ListText(list, {fidText, fidAnzahl}, 2).contains("Kategorien 4 1 2"))
      << ListText(list, {fidText, fidAnzahl}, 2);
  EXPECT_EQ(Wert("Kat", 20, "Startgeld").toDouble(), 12.5);
  EXPECT_EQ(Wert("KatTyp", Wert("Kat", 20, "KatTyp1").toInt(), "Name"), "Elite");
  EXPECT_EQ(Wert("Kat", 21, "KatKurz"), "IMP21");
  EXPECT_EQ(Wert("Kat", 22, "KatKurz"), "IMP22 h19"); // the name of another class
  EXPECT_TRUE(Wert("Kat", 6, "Maennlich").isNull());
  EXPECT_EQ(Wert("Kat", 6, "KatLang"), "Damen 18 neu");
  EXPECT_TRUE(LogText(list).contains("22 IMP22 h19 Herren neu"));

  const auto doppelt = Kategorien(Datei("doppelt.csv", KatDatei({"20;H21;Herren 21;12,50", "20;H35;Herren 35"})), "3");
  EXPECT_EQ(ListText(doppelt, {fidMeldung}), "Kategoriennummer schon vorhanden");
  EXPECT_EQ(Wert("Kat", 20, "KatKurz"), "H21");
  EXPECT_TRUE(CloseWindow(doppelt));

  // A number that stands twice by mistake makes no men's class of the women's.
  const auto verschrieben = Kategorien(Datei("v.csv", KatDatei({"6;H40;Herren 40;;;M", "6;D18;Damen 18;;;F"})), "3");
  EXPECT_EQ(ListText(verschrieben, {fidMeldung}), "Kategoriennummer schon vorhanden");
  EXPECT_EQ(Wert("Kat", 6, "KatKurz").toString() + Wert("Kat", 6, "Maennlich").toString(), "D18false");
  EXPECT_TRUE(CloseWindow(verschrieben));
  const auto namen = Kategorien(Datei("n.csv", KatDatei({"6;D18;Damen 18", "9;D18;Damen 18 B"})), "3", "KatKurz");
  EXPECT_EQ(ListText(namen, {fidMeldung}), "Kategorie doppelt");
  EXPECT_TRUE(CloseWindow(namen));

  // The same file means the same classes and clubs, also those whose names were too long.
  const QByteArray schule = QByteArray::number(Club("Gemeinschaftsgr. Neustadt Nord"));
  const QSet<QString> vorher = Inhalt();
  EXPECT_TRUE(CloseWindow(Kategorien(Datei("lang.csv", KatDatei({"23;Ein sehr langer Name;IMP23;"})), "1", "KatKurz")));
  EXPECT_TRUE(CloseWindow(
      Vereine(Datei("schule.csv", "Tolva0004;\n;" + schule + ";;Gemeinschaftsgrundschule Neustadt Nord\n"), "1")));
  EXPECT_EQ(Unterschied(vorher), "");
}

TEST_F(StammImportTest, WhatEntriesUseKeepsItsNumberAndStays)
{
  const int frei = Kat("Frei");
  const auto neu = Kategorien(Datei("kat.csv", KatDatei({"30;H19;Herren"})), "0");
  EXPECT_EQ(ListText(neu, {fidMeldung}), "");
  EXPECT_FALSE(Inhalt().contains(QString("Kat %1 KatKurz=Frei").arg(frei)));
  EXPECT_EQ(Wert("Kat", 1, "KatKurz"), "H19"); // 15 runners are in it
  EXPECT_FALSE(Inhalt().contains("Kat 30 KatNr=30"));

  const auto nummer = Kategorien(Datei("kat2.csv", KatDatei({"31;H19;Herren 19"})), "3", "KatKurz");
  EXPECT_TRUE(ListText(nummer, {fidMeldung}).startsWith("Die alte Nummer bleibt")) << ListText(nummer, {fidMeldung});
  EXPECT_EQ(Wert("Kat", 1, "KatLang"), "Herren 19");

  // Numbers of last year: the runners are in another class now, of which the protocol tells.
  for (const char *aktion : {"3", "0"}) {
    const QByteArray name = QByteArray("D10-") + aktion;
    const auto andere = Kategorien(Datei("kat3.csv", KatDatei({"1;" + name + ";Damen"})), aktion);
    EXPECT_TRUE(LogText(andere).contains(" -> " + name)) << LogText(andere);
    EXPECT_TRUE(CloseWindow(andere));
  }
}

// Of a service, or of another event.
TEST_F(StammImportTest, AListWithNumbersOfItsOwnTakesNoneForAnother)
{
  const auto namen = [](const QString &tabelle, const QString &feld) {
    QStringList alle;
    for (TWKCursor satz(tabelle); !satz.Eof(); satz.Next())
      alle += satz.Str(0) + " " + satz.Str(feld);
    return alle;
  };
  const QStringList kats = namen("Kat", "KatKurz"), clubs = namen("Club", "Ort");
  const QString kat =
                    Datei("k.xml", "<ClassList iofVersion='3.0'><Class><Id>1</Id><Name>H45</Name></Class>"
                                   "<Class><Id>2</Id><Name>Neu</Name></Class><Class><Id>4</Id><Name>D45</Name></Class>"
                                   "<Class><Id>5</Id><Name>H18</Name></Class></ClassList>"),
                club = Datei("c.csv", "Tolva0004;\n;1;;" + Wert("Club", 3, "Ort").toByteArray() + "\n;2;;Neu\n");
  for (const bool nachNamen : {false, true, false}) {
    EXPECT_TRUE(CloseWindow(Kategorien(kat, "3", nachNamen ? "KatKurz" : "KatNr")));
    EXPECT_EQ(namen("Kat", "KatKurz"), kats + QStringList("7 Neu"));
    EXPECT_TRUE(CloseWindow(Vereine(club, "3", nachNamen ? "OrtAbk" : "ClubNr")));
    EXPECT_EQ(namen("Club", "Ort"), clubs + QStringList("9 Neu"));
  }
}

TEST_F(StammImportTest, TheNumberOfALineWithAnotherNameMeansNobody)
{
  TWKCursor kat("Kat"), clubs("Club");
  const QString katNr = kat.Str("KatNr"), clubNr = clubs.Str("ClubNr");
  EXPECT_TRUE(LocateKat(kat, katNr, "", "") && LocateGemeinten(clubs, {.ClubNr = clubNr}));
  EXPECT_FALSE(LocateKat(kat, katNr, "Familien", "") || LocateGemeinten(clubs, {.ClubNr = clubNr, .Ort = "Anderswo"}));
}

TEST_F(StammImportTest, AnImportThatGoesWrongChangesNothing)
{
  const QSet<QString> vorher = Inhalt();
  const struct {
    QString Name;
    QByteArray Inhalt;
    QString Grund;
  } cases[] = {
      {"leer.csv", KatDatei({"x;;"}), "nichts, was die alten Daten"},
      {"kaputt.xml", "<ClassList iofVersion='3.0'><Class><Name>H21</Name></Class><Class>", "falsche XML-Datei"},
      {"andere.xml", "<EntryList iofVersion='3.0'></EntryList>", "falsche XML-Datei"},
  };
  for (const auto &[name, inhalt, grund] : cases) {
    const auto list = Kategorien(Datei(name, inhalt), "0");
    EXPECT_TRUE(LogText(list).contains(grund)) << LogText(list);
    EXPECT_TRUE(LogText(list).contains("Es wurde nichts veraendert")) << name;
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Unterschied(vorher), "") << name;
  }
  TTable andere = WKDaten->CreateWKTable("Teiln");
  andere.Open();
  Script.Expect("Wissen Sie genau", Ja).Expect("exclusiver Zugriff");
  const auto list = OpenList("TZRRptImportKategorienForm", 7020001);
  EXPECT_TRUE(!list || !list->isVisible());
}

TEST_F(StammImportTest, ReadsClassesAndClubsInBothVersionsOfIOFXML)
{
  const auto kat =
      Kategorien(Datei("kat.xml", "<ClassList xmlns='http://www.orienteering.org/datastandard/3.0' "
                                  "iofVersion='3.0'><Class sex='B' minAge='20' maxNumberOfCompetitors='30'>"
                                  "<Id>abc</Id><Name>Offen</Name><Fee><Amount>8.50</Amount></Fee>"
                                  "<Fee type='Late'><Amount>10</Amount></Fee><Status>x</Status></Class>"
                                  "<Class><Id>1</Id><Name>Herren 19</Name></Class></ClassList>"),
                 "3");
  EXPECT_EQ(ListText(kat, {fidMeldung}), "");
  EXPECT_TRUE(LogText(kat).contains("ignoriert:\nStatus")) << LogText(kat);
  EXPECT_EQ(Wert("Kat", 1, "KatKurz"), "H19"); // of which the file says nothing
  TTable klassen = WKDaten->CreateWKTable("Kat");
  klassen.Open();
  ASSERT_TRUE(klassen.Locate("KatKurz", "Offen"));
  EXPECT_TRUE(klassen.IsNull("Maennlich"));
  EXPECT_EQ(klassen.Str("AlterVon") + klassen.Str("KatAnzTeiln1") + klassen.Str("Startgeld2"), "203010");
  klassen.Close();

  EXPECT_TRUE(CloseWindow(kat));
  const auto club = Vereine(
      Datei("club.xml", "<ClubList><Club><ClubId>77</ClubId><ShortName>OLV Neustadt</ShortName><CountryId value='AUT'/>"
                        "<Address street='Weg 1' city='Ort'/><Tele phoneNumber='123'></Tele></Club></ClubList>"),
      "3");
  EXPECT_EQ(ListText(club, {fidMeldung}), "");
  EXPECT_EQ(Wert("Club", 77, "Ort"), "OLV Neustadt");
  const int adresse = Wert("Club", 77, "AdressIdNr1").toInt();
  EXPECT_EQ(Wert("Adress", adresse, "Strasse").toString() + Wert("Adress", adresse, "Tel").toString(), "Weg 1123");
}

TEST_F(StammImportTest, ReadsTheExamplesOfTheStandard)
{
  const std::tuple<const char *, bool, int> cases[] = {
      {"ClassList.xml", true, 0}, {"OrganisationList.xml", false, 2}, {"ClubList203.xml", false, 2}}; // new ones
  for (const auto &[name, istKat, anzahl] : cases) {
    const int vorher = Anzahl(istKat ? "Kat" : "Club");
    const QString datei = JoinPath(SourceFolder(), QString("tests/imports/iof/") + name);
    const auto list = istKat ? Kategorien(datei, "3") : Vereine(datei, "3");
    EXPECT_EQ(ListText(list, {fidMeldung}), "") << name;
    EXPECT_EQ(Anzahl(istKat ? "Kat" : "Club") - vorher, anzahl) << name;
    EXPECT_TRUE(CloseWindow(list));
  }
}
