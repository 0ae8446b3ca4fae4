#include "MeldungenImportTest.h"
#include "entries/Meldungen.h"
#include "eventdb/archive/ArchivDaten.h"

TEST_F(MeldungenImportTest, AWeeksWorkSurvivesTheNextList)
{
  const QByteArray lang = "Mustermann-Beispielberger-Hofer"; // longer than its field
  const QByteArray erste = Liste(
      Person("P1", "Berger", "H19", "<ControlCard punchingSystem='SI'>4711</ControlCard>") + Person("P2", lang, "D19") +
      Person("P3", "Moser", "Gibt es nicht") +
      "<TeamEntry><Name>Die Zwei</Name><TeamEntryPerson><Person><Name><Family>Eins</Family><Given>A</Given></Name>"
      "</Person></TeamEntryPerson><Class><Name>H45</Name></Class></TeamEntry>");
  auto list = Meldungen(Datei("erste.xml", erste), "3", "Name");
  EXPECT_EQ(ListText(list, {fidMeldung}), "Kategorie unbekannt\nVerein neu eingefuegt"); // first who was refused
  EXPECT_TRUE(LogText(list).contains("     Gibt es nicht")) << LogText(list);
  EXPECT_TRUE(CloseWindow(list));
  EXPECT_EQ(Anzahl("Teiln"), 60 + 2 + 2);
  const int anna = IdNr("P1");
  ASSERT_GT(anna, 0);
  EXPECT_EQ(Wert("Teiln", anna, "ChipNr1"), 4711);
  EXPECT_EQ(Wert("Teiln", anna, "ClubNr"), 900);
  EXPECT_EQ(Wert("Teiln", anna, "KatNr"), 1);

  Aendern("Teiln", anna, {{"StartNr", 7}, {"Bezahlt", true}, {"ChipNr1", 999}, {"Text1", "Bus"}, {"Rang", 3}});
  const QSet<QString> vorher = Inhalt();
  for (const char *chip : {"", "<ControlCard>0</ControlCard><AssignedFee><PaidAmount>0</PaidAmount></AssignedFee>"}) {
    EXPECT_TRUE(CloseWindow(Meldungen(
        Datei("wieder.xml", QByteArray(erste).replace("<ControlCard punchingSystem='SI'>4711</ControlCard>", chip)),
        "3", "Name")));
    EXPECT_EQ(Unterschied(vorher), "") << chip;
  }

  EXPECT_TRUE(CloseWindow(Meldungen(Datei("erste.xml", erste), "3", "Name")));
  EXPECT_EQ(Unterschied(vorher), "") << "a list with the same card as before does not replace the typed one";
  for (const QString &datei : {Export("TZRRptMldMeldungenKategorienForm", 2010004), Datei("erste.xml", erste)})
    EXPECT_TRUE(CloseWindow(Meldungen(datei, "3", "Name")));
  EXPECT_EQ(Unterschied(vorher), "") << "nor with our own list in between";

  list = Meldungen(Datei("chip.xml", QByteArray(erste).replace("4711", "4712")), "3", "Name");
  EXPECT_EQ(Ersetztes(list), "999 -> 4712: Berger Anna");
  EXPECT_EQ(Wert("Teiln", anna, "ChipNr1"), 4712);
  EXPECT_TRUE(CloseWindow(list));
  Aendern("Teiln", anna, {{"ChipNr1", 999}});
  Aendern("Teiln", IdNr("P2"), {{"ChipNr1", 888}}); // the service knew none
  list = Meldungen(Datei("chip.xml", Liste(Person("P2", lang, "D19", "<ControlCard>4713</ControlCard>"))), "3");
  EXPECT_EQ(Ersetztes(list), "888 -> 4713: Mustermann-Beispielberge Anna");
  EXPECT_TRUE(CloseWindow(list));

  list = Meldungen(Datei("zweite.xml", Liste(Person("P1", "Berger-Huber", "H45") + Person("P9", "Neu", "H19"))), "3");
  EXPECT_EQ(ListText(list, {fidMeldung}), "");
  EXPECT_EQ(Ersetztes(list), "H19 -> H45: Berger-Huber Anna\nBerger -> Berger-Huber: Berger-Huber Anna");
  EXPECT_EQ(Wert("Teiln", anna, "Name"), "Berger-Huber");
  EXPECT_EQ(Wert("Teiln", anna, "KatNr"), 3);
  EXPECT_EQ(Wert("Teiln", anna, "ChipNr1"), 999);
  EXPECT_EQ(Wert("Teiln", anna, "StartNr"), 7);
  EXPECT_TRUE(Wert("Teiln", anna, "Bezahlt").toBool());
  EXPECT_EQ(Anzahl("Teiln"), 65);
}

// Each list comes twice, then with changes, and again: told is what was replaced, and nothing else.
TEST_F(MeldungenImportTest, TheProtocolTellsAllThatAListHasReplacedAndNothingElse)
{
  const QByteArray dienst = Person("P1", "Berg", "H19", "<ControlCard>4711</ControlCard>") + Person("P2", "Tal", "D19");
  const auto schule = [](const QString &name, const QString &klasse) {
    QByteArray zeilen = "Tolva0001_V12;\n";
    for (const char *pupil : {"Anna", "Emil"}) // each school has both
      zeilen += Zeile({{7, name + "er"}, {8, pupil}, {10, "2014"}, {23, "Schule " + name}, {28, klasse}, {52, "9,00"}});
    return zeilen;
  };
  Aendern("Teiln", 45, {{"Bezahlt", true}, {"IstStartgeld", 12}, {"Text1", "Bus"}, {"ChipNr1", 4745}});
  const QStringList unsere = ReadLines(Export("TZRRptMldMeldungenKategorienForm", 2010004));
  const auto bearbeitet = [&](const QList<std::pair<int, QString>> &werte) { // in a spreadsheet
    QStringList lines = unsere;
    const auto eine = std::ranges::find_if(lines, [](const QString &line) { return line.contains("\"Bus\""); });
    QStringList zellen = eine->split(';');
    for (const auto &[spalte, wert] : werte)
      zellen[spalte] = wert;
    *eine = zellen.join(';');
    return lines.join('\n').toUtf8();
  };
  const struct {
    const char *Ident;
    QByteArray Bisher, Neu;
    QString Beginn, Ersetzt; // told of the first list, and of the new one
  } cases[] = {
      {"DBIdNr", Liste(dienst), Liste(QByteArray(dienst).replace("4711", "4712").replace("D19", "D45")), "",
       "D19 -> D45: Tal Anna\n4711 -> 4712: Berg Anna"},
      {"Name", schule("Nord", "D19"), schule("Nord", "D45"), "12,00 -> 9,00: Norder Anna\n12,00 -> 9,00: Norder Emil",
       "D19 -> D45: Norder Anna\nD19 -> D45: Norder Emil"},
      {"Name", schule("Sued", "H19"), schule("Sued", "H19").replace("9,00", "8,00"),
       "12,00 -> 9,00: Sueder Anna\n12,00 -> 9,00: Sueder Emil",
       "9,00 -> 8,00: Sueder Anna\n9,00 -> 8,00: Sueder Emil"},
      {"StartNr", bearbeitet({}),
       bearbeitet({{4, ""}, {7, "Neu"}, {8, "Eva"}, {9, ""}, {10, "1999"}, {11, "F"}, {38, ""}, {52, "13"}, {53, ""}}),
       "",
       "4745 -> -: Neu Eva\n12,00 -> 13,00: Neu Eva\nX -> -: Neu Eva\nReiter -> Neu: Neu Eva\nLena -> Eva: Neu Eva\n"
       "1965 -> 1999: Neu Eva\n03.02.1965 -> -: Neu Eva\nBus -> -: Neu Eva"},
  };
  for (const auto &[ident, bisher, neu, beginn, ersetzt] : cases) {
    SCOPED_TRACE(bisher.left(200).toStdString());
    const auto importiere = [&, ident = ident](const QByteArray &liste) {
      const auto list = Meldungen(Datei(liste.startsWith('<') ? "l.xml" : "l.csv", liste), "3", ident);
      EXPECT_EQ(ListText(list, {fidMeldung}).remove("Verein neu eingefuegt"), "");
      const QString text = Ersetztes(list);
      EXPECT_TRUE(CloseWindow(list));
      return text;
    };
    EXPECT_EQ(importiere(bisher), beginn);
    EXPECT_EQ(importiere(bisher), "");
    EXPECT_EQ(importiere(neu), ersetzt);
    EXPECT_EQ(importiere(neu), "");
  }
  // Also of many.
  TWKCursor("Teiln", {{"IdNr", "<=", 60}}).ChangeAll({{"Text2", "alt"}});
  const auto list = Meldungen(Datei("alle.csv", bearbeitet({})), "3", "StartNr");
  EXPECT_EQ(Ersetztes(list).count("alt -> -"), 60);
}

// The stations know by his number that he has started.
TEST_F(MeldungenImportTest, WhoIsStillOutWhenTheNextHeatGetsTheCardsIsNamed)
{
  const auto importiere = [this](const QString &chip) {
    const auto list = Meldungen(
        Datei("lauf.csv", "Tolva0001_V12;\n" + Zeile({{2, "701"}, {4, chip}, {7, "Noch"}, {8, "Anna"}, {27, "1"}}) +
                              Zeile({{2, "702"}, {4, "7002"}, {7, "Naechste"}, {8, "Anna"}, {27, "1"}})),
        "3", "StartNr");
    const QString meldung = ListText(list, {fidMeldung}) + Ersetztes(list);
    EXPECT_TRUE(CloseWindow(list));
    return meldung;
  };
  EXPECT_EQ(importiere("7001"), "");
  EXPECT_EQ(importiere(""), "7001 -> -: Noch Anna");
  EXPECT_TRUE(Wert("Teiln", 61, "ChipNr1").isNull());
  EXPECT_EQ(importiere("7001"), "");
  Neu("Chip1", {{"IdNr", 61}});
  EXPECT_EQ(importiere(""), "") << "he is back";
}

TEST_F(MeldungenImportTest, OurOwnEntryListChangesNothing)
{
  const QString datei = Export("TZRRptMldMeldungenKategorienForm", 2010004);
  const QSet<QString> vorher = Inhalt();
  const QString karte = Wert("Teiln", 15, "ChipNr1").toString();
  Aendern("Teiln", 15, {{"ChipNr1", 4711}}); // at the desk, after the export
  const auto zurueck = Meldungen(datei, "3", "Name");
  EXPECT_TRUE(Ersetztes(zurueck).startsWith("4711 -> " + karte)) << Ersetztes(zurueck);
  EXPECT_TRUE(CloseWindow(zurueck));
  for (const char *ident : {"StartNr", "ChipNr", "Name"}) {
    const auto list = Meldungen(datei, "3", ident);
    EXPECT_EQ(ListText(list, {fidMeldung}) + Ersetztes(list), "");
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Unterschied(vorher), "") << ident;
  }
  Neu("SpMemo", {{"IdNr", 1}});
  Neu("SpPunch1", {{"TeilnIdNr", 1}});
  Aendern("Kat", 1, {{"Startgeld2", 7}});
  Aendern("Teiln", 1, {{"IstStartgeld", 7}}); // as youths owe
  const auto alle = Meldungen(Export("TZRRptMldMeldungenKategorienForm", 2010004), "0");
  EXPECT_EQ(ListText(alle, {fidMeldung}) + Ersetztes(alle), "");
  EXPECT_EQ(Anzahl("Teiln"), 60);
  for (const char *table : {"Chip1", "SpMemo", "SpPunch1"}) // else they were those of others now
    EXPECT_EQ(Anzahl(table), 0) << table;
}

TEST_F(MeldungenImportTest, OurOwnListOfAllStagesChangesNothing)
{
  for (const int etappe : {2, 3})
    WKDaten->CheckMultiMtDB(etappe);
  WKDaten->IstEtappenAnz = 3;
  WKDaten->aktEtappe = 2;
  WKDaten->WriteWKCfg();
  Aendern("Teiln", 1, {{"NLText2", "A"}, {"NLStartNr2", 12}, {"ChipNr3", 77}, {"MldKen1", false}, {"ChipNr1", {}}});
  const auto vorher = Inhalt();
  const auto list = Meldungen(Export("TZRRptMldMeldungenKategorienMTForm", 2010004), "3", "StartNr");
  EXPECT_EQ(ListText(list, {fidMeldung}) + Ersetztes(list), "");
  EXPECT_EQ(Unterschied(vorher), "");
}

TEST_F(MeldungenImportTest, NobodyBecomesSomebodyElse)
{
  const int anna = Teiln("Anna Berg", 1, {}, {{"StartNr", 901}, {"Jgg", 1990}, {"IstStartgeld", 12}}),
            berta = Teiln("Berta Tal", 1, {}, {{"StartNr", 902}, {"Jgg", 1950}, {"IstStartgeld", 12}});
  const QStringList lines = ReadLines(Export("TZRRptMldMeldungenKategorienForm", 2010004));
  const int annas = lines.indexOf(lines.filter("\"Berg\";\"Anna\"").value(0)),
            bertas = lines.indexOf(lines.filter("\"Tal\";\"Berta\"").value(0));
  const auto datei = [&](const QString &name, int zeile, const QString &alt, const QString &neu) {
    QStringList geaendert = lines;
    geaendert[zeile].replace(alt, neu);
    return Datei(name, geaendert.join('\n').toUtf8());
  };
  // Anna's start number is typed wrong: Berta stays herself, whichever line comes first.
  const auto vorher = Inhalt();
  for (const auto &[zeile, alt, neu] : {std::tuple(annas, ";901;", ";902;"), std::tuple(bertas, ";902;", ";901;")}) {
    const auto list = Meldungen(datei("nr.csv", zeile, alt, neu), "3", "StartNr");
    EXPECT_EQ(ListText(list, {fidMeldung}), "Startnummer nicht eindeutig");
    EXPECT_EQ(Unterschied(vorher), "");
    EXPECT_TRUE(CloseWindow(list));
  }
  // A namesake is somebody else.
  const auto list = Meldungen(datei("name.csv", bertas, "\"Tal\";\"Berta\"", "\"Berg\";\"Anna\""), "3", "Name");
  EXPECT_EQ(ListText(list, {fidMeldung}), "Name nicht eindeutig");
  EXPECT_EQ(Unterschied(vorher), "");
  EXPECT_LT(anna, berta);
}

// Each in a list of its own, and the names differ only behind the end of their field.
TEST_F(MeldungenImportTest, TwoSchoolsThatBeginAlikeStayTwo)
{
  const auto importiere = [this](const QString &schule, const QStringList &namen) {
    QByteArray zeilen = "Tolva0001_V12;\n";
    for (const QString &name : namen)
      zeilen += Zeile({{7, "Pupil-" + name}, {8, "Anna"}, {23, schule}, {27, "2"}});
    const auto list = Meldungen(Datei("s.csv", zeilen), "3", "Name");
    const bool istAbgelehnt = ListText(list, {fidMeldung}).contains("Verein nicht eindeutig");
    EXPECT_TRUE(CloseWindow(list));
    return istAbgelehnt;
  };
  const QString schule = "Gemeinschaftsgrundschule Neustadt ";
  EXPECT_FALSE(importiere(schule + "Nord", {"A", "B", "C"}));
  EXPECT_FALSE(importiere(schule + "Nord", {"B", "C", "D"})) << "corrected";
  const auto vorher = Inhalt();
  EXPECT_TRUE(importiere(schule + "Sued", {"E", "F"}));
  EXPECT_TRUE(importiere(schule + "Sued", QString("BCEFGHIJKLMNOPQRSTUV").split("", Qt::SkipEmptyParts)));
  EXPECT_EQ(Unterschied(vorher), "");
  EXPECT_FALSE(importiere("GGS Sued", {"E", "F"})) << "as the handbook says";
  EXPECT_EQ(Vereine("Pupil-").filter("GGS").size(), 2);
}

// The next list of a club does not know what was changed at the desk.
TEST_F(MeldungenImportTest, WhatAClubsListTakesBackIsNamed)
{
  const auto importiere = [this](const QByteArray &andere = {}) {
    const auto list = Meldungen(
        Datei("c.csv", "Tolva0001_V12;\n" + andere + Zeile({{7, "Berg"}, {8, "Anna"}, {23, "Tal"}, {28, "D19"}})), "3",
        "Name");
    const QString ersetztes = Ersetztes(list);
    EXPECT_TRUE(CloseWindow(list));
    return ersetztes;
  };
  importiere();
  EXPECT_EQ(importiere(), "");
  const TWerte vonUns{{"StartNr", 901},  {"DBIdNr", "77"}, {"AKKen1", true}, {"ChipNr1", 4711}, {"MietChip", true},
                      {"Bezahlt", true}, {"Jgg", 1990},    {"Nat", "AUT"},   {"Text1", "Bus"}};
  Aendern("Teiln", 61, vonUns + TWerte{{"KatNr", 4}});
  EXPECT_EQ(importiere(), "D45 -> D19: Berg Anna");
  for (const auto &[feld, wert] : vonUns)
    EXPECT_EQ(Wert("Teiln", 61, feld), wert) << feld;
  // Where others have a cross, or a 0 as in our own list, she has none. What matters more comes first, and names all.
  Aendern("Teiln", 61, {{"KatNr", 4}});
  QByteArray andere;
  for (const char *name : {"A", "B", "C"}) {
    Teiln(QString("Otto ") + name, 1, {}, {{"Bezahlt", true}});
    andere += Zeile({{7, name}, {8, "Otto"}, {27, "1"}, {53, "0"}});
  }
  EXPECT_EQ(importiere(andere),
            "D45 -> D19: Berg Anna\nX -> -: A Otto\nX -> -: B Otto\nX -> -: C Otto\nX -> -: Berg Anna");

  const QByteArray ausUnsererListe = Zeile({{7, "A"}, {8, "Otto"}, {17, "0"}, {27, "1"}});
  EXPECT_EQ(importiere(ausUnsererListe), "4711 -> -: Berg Anna\nX -> -: Berg Anna\n1990 -> -: Berg Anna\n"
                                         "AUT -> -: Berg Anna\nX -> -: Berg Anna\nBus -> -: Berg Anna")
      << "whose columns were emptied";

  // The club that the organiser has given somebody, or a whole club.
  const int anderer = Club("Anderer");
  for (const int anzahl : {1, 4}) {
    QByteArray dienst;
    for (int nr = 1; nr <= anzahl; ++nr)
      dienst += Person(QByteArray::number(nr), "Umzug", "H19");
    const auto log = [&] {
      const auto list = Meldungen(Datei("d.xml", Liste(dienst)), "3");
      const QString text = LogText(list);
      EXPECT_TRUE(CloseWindow(list));
      return text;
    };
    EXPECT_FALSE(log().contains(" -> "));
    for (int nr = 1; nr <= anzahl; ++nr)
      Aendern("Teiln", IdNr(QString::number(nr)), {{"ClubNr", anderer}});
    EXPECT_TRUE(log().contains(anzahl == 1 ? "Anderer -> OLC Testdorf: Umzug Anna" : "Anderer -> OLC Testdorf: 4"));
  }
}

// Each school sends its own list. Who has changed his club is still himself.
TEST_F(MeldungenImportTest, PupilsOfOneNameStayApart)
{
  const int nord = Club("Schule Nord");
  const auto zeile = [](const QString &name, const QString &club, const QString &geburt = {}) {
    return Zeile({{7, name}, {8, "Anna"}, {9, geburt}, {10, "2014"}, {23, club}, {27, "2"}});
  };
  const QByteArray anna = zeile("Berg", "Schule Sued"), andere = zeile("Tal", "Schule West");
  const struct {
    const char *Fall;
    QByteArray Liste;
    bool IstSie;
  } cases[] = {
      {"a list of one school", anna + zeile("Tal", "Schule Sued"), false},
      {"which spells itself in two ways", anna + zeile("Tal", "SCHULE SUED"), false},
      {"with the number of the other one",
       QByteArray(anna + zeile("Tal", "Schule Sued") + zeile("See", "Schule Sued"))
           .replace(";;Schule", QByteArray::number(nord) + ";;Schule"),
       false},
      {"with the bib of a line that was copied",
       QByteArray(anna + zeile("Tal", "Schule Sued"))
           .replace(";;;;;;;Berg", ";;7;;;;;Berg")
           .replace(";;;;;;;Tal", ";;7;;;;;Tal"),
       false},
      {"both are in the list", anna + zeile("Berg", "Schule Nord"), false},
      {"her birthday", zeile("Berg", "Schule Sued", "5.3.2014"), true},
      {"clubs, and her year", anna + andere, true},
      {"clubs without years", QByteArray(anna + andere).replace("2014", ""), false},
      {"without years, but her mates are there",
       QByteArray(anna + andere + zeile("Mit", "Schule Sued")).replace("2014", ""), true},
  };
  for (const auto &[fall, liste, istSie] : cases) {
    SCOPED_TRACE(fall);
    const int erste = Teiln("Anna Berg", 1, nord, {{"StartNr", 7}, {"Jgg", 2014}, {"GebDatum", QDate(2014, 3, 5)}});
    if (QByteArray(fall).contains("mates"))
      Teiln("Anna Mit", 1, nord);
    const auto list = Meldungen(Datei("s.csv", "Tolva0001_V12;\n" + liste), "3", "Name");
    EXPECT_EQ(ListText(list, {fidMeldung}).contains("Name nicht eindeutig"), !istSie) << ListText(list, {fidMeldung});
    EXPECT_EQ(Wert("Club", Wert("Teiln", erste, "ClubNr").toInt(), "Ort"), istSie ? "Schule Sued" : "Schule Nord");
    EXPECT_FALSE(Vereine("See").contains("See: Schule Nord"));
    EXPECT_TRUE(CloseWindow(list));
    for (TWKCursor teiln("Teiln", {{"IdNr", ">=", erste}}); !teiln.Eof();)
      teiln.Delete();
  }
}

// A school has dragged down a line of ours, and the spreadsheet has counted the database id up.
TEST_F(MeldungenImportTest, ThePersonToWhomAnIdBelongsTakesNobodysEntry)
{
  const int lea = Teiln("Lea Eder", 1, 1, {{"DBIdNr", "10101"}, {"Jgg", 2012}});
  const QByteArray anna =
      Person("10101", "Berger", "H19").replace("</Name></Person>", "</Name><BirthDate>1988-05-01</BirthDate></Person>");
  const auto list = Meldungen(Datei("d.xml", Liste(anna)), "3");
  EXPECT_TRUE(ListText(list, {fidMeldung}).contains("Datenbank Id nicht eindeutig")) << ListText(list, {fidMeldung});
  EXPECT_EQ(Wert("Teiln", lea, "Name"), "Eder");
}

TEST_F(MeldungenImportTest, ASpreadsheetFormatsNumbersInItsOwnWay)
{
  const struct {
    const char *Stnr, *Chip, *Jahr, *Startgeld, *Bezahlt, *Danach;
  } cases[] = {
      {"901", "2001248", "1998", "12,00", "X", "2001248 1998 12 true"},
      {"901,0", "2.001.249", "1997,0", "1.012,50 \u20ac", "0", "2001249 1997 1012.5 false"},
      {"901.00", "2,001,250", "1996.00", "EUR 12.5", "x", "2001250 1996 12.5 true"},
      {"901", "2'001'251", "95", "12.-", "X", "2001251 1995 12 true"},
      {"901", "2 Mio", "?", "zwoelf", "nein", "2001251 1995 12 true"}, // as before, and named
  };
  for (const auto &[stnr, chip, jahr, startgeld, bezahlt, danach] : cases) {
    QStringList zellen(60);
    for (const auto &[spalte, wert] : {std::pair(2, stnr),
                                       {4, chip},
                                       {7, "Berg"},
                                       {8, "Anna"},
                                       {10, jahr},
                                       {27, "1"},
                                       {52, startgeld},
                                       {53, bezahlt}})
      zellen[spalte] = QString::fromUtf8(wert);
    const auto list = Meldungen(Datei("x.csv", ("Tolva0001_V12;\n" + zellen.join(';')).toUtf8()), "3", "StartNr");
    EXPECT_EQ(ListText(list, {fidMeldung}), *jahr == '?' ? "Der Wert ist nicht lesbar: nein, zwoelf, ?, 2 Mio" : "");
    const auto wert = [&](const char *feld) { return " " + Wert("Teiln", 61, feld).toString(); };
    EXPECT_EQ((wert("ChipNr1") + wert("Jgg") + wert("IstStartgeld") + wert("Bezahlt")).trimmed(), danach);
    EXPECT_TRUE(CloseWindow(list));
  }
  EXPECT_EQ(Anzahl("Teiln"), 61);
}

TEST_F(MeldungenImportTest, AMovedColumnChangesNobody)
{
  const QStringList lines = ReadLines(Export("TZRRptMldMeldungenKategorienForm", 2010004));
  const auto vorher = Inhalt();
  const auto ohneSpalte = [&](qsizetype spalte) {
    QByteArray text;
    for (QString line : lines) {
      QStringList zellen = line.split(';');
      zellen.removeAt(spalte);
      text += zellen.join(';').toUtf8() + "\n";
    }
    return text;
  };
  const auto list = Meldungen(Datei("o.csv", ohneSpalte(6)), "3", "StartNr");
  EXPECT_TRUE(LogText(list).contains("Die Spalten der Datei stehen nicht an ihrem Platz: Nachname")) << LogText(list);
  EXPECT_EQ(Unterschied(vorher), "");
}

TEST_F(MeldungenImportTest, AllIsReplacedOrNothing)
{
  const QString datei = Export("TZRRptMldMeldungenKategorienForm", 2010004);
  const auto vorher = Inhalt();
  auto list = Meldungen(Datei("fremd.xml", Liste(Person("P1", "Berger", "Gibt es nicht"))), "0", "Name", "1");
  EXPECT_TRUE(LogText(list).contains("     Gibt es nicht\n")) << LogText(list);
  EXPECT_TRUE(LogText(list).contains("Es wurde nichts veraendert")) << LogText(list);
  EXPECT_TRUE(CloseWindow(list));
  EXPECT_EQ(Unterschied(vorher), "");

  Club("Ohne Laeufer");
  Aendern("Club", 1, {{"AdressIdNr1", Neu("Adress", {{"EMail", "a@b.ch"}})}});
  list = Meldungen(datei, "0", "Name", "1");
  EXPECT_EQ(ListText(list, {fidMeldung}), "");
  EXPECT_EQ(Wert("Adress", Wert("Club", 1, "AdressIdNr1").toInt(), "EMail"), "a@b.ch") << "the file has the same club";
  EXPECT_TRUE(CloseWindow(list));
  EXPECT_EQ(Anzahl("Club"), 8 + 1); // with that of vacant places
  EXPECT_EQ(Anzahl("Teiln"), 60);
  EXPECT_EQ(ReadLines(Export("TZRRptMldMeldungenKategorienForm", 2010004)).size(), ReadLines(datei).size());
}

// Two laptops have read cards, each in its copy of the event, and one of them corrections.
TEST_F(MeldungenImportTest, WhoseCardWasReadHereKeepsWhatAnotherCopyDoesNotKnow)
{
  const int gestraft = 1, verschoben = 2, fremd = 3, beide = 4, ohneKarte = 15;
  Aendern("Teiln", ohneKarte,
          {{"Ziel1", Wert("Teiln", ohneKarte, "Start1").toInt() + ZeitStunde}, {"Zeit1", ZeitStunde}});
  Aendern("Teiln", gestraft, {{"NCKen1", ncDisqualifiziert}, {"NCKommentar1", "Zaun"}});
  Aendern("Teiln", beide, {{"NCKen1", ncDisqualifiziert}});
  const auto hier = Inhalt();
  const auto werte = [this](int idNr, const QStringList &felder) {
    TWerte gelesen;
    for (const QString &feld : felder)
      gelesen += {feld, Wert("Teiln", idNr, feld)};
    return gelesen;
  };
  const QStringList lauf{"Start1", "Ziel1", "Zeit1", "NCKen1", "NCKommentar1"};
  const TWerte ohneLauf{{"Ziel1", KeineZeit}, {"Zeit1", KeineZeit}, {"NCKen1", ncOK}, {"NCKommentar1", {}}};
  const TWerte vorher[] = {werte(gestraft, lauf), werte(verschoben, lauf), werte(ohneKarte, lauf)};
  Aendern("Teiln", gestraft, ohneLauf + TWerte{{"Start1", KeineZeit}});
  Aendern("Teiln", verschoben, ohneLauf + TWerte{{"Start1", Wert("Teiln", verschoben, "Start1").toInt() + ZeitMinute}});
  Aendern("Teiln", ohneKarte, ohneLauf);
  Aendern("Teiln", fremd, {{"NCKen1", ncDisqualifiziert}, {"AKKen1", true}});
  Aendern("Teiln", beide, {{"NCKen1", ncOK}});
  const QString datei = Export("TZRRptMldMeldungenKategorienForm", 2010004);
  Aendern("Teiln", gestraft, vorher[0]);
  Aendern("Teiln", verschoben, vorher[1]);
  Aendern("Teiln", ohneKarte, vorher[2]);
  Aendern("Teiln", fremd, {{"NCKen1", ncOK}, {"AKKen1", false}});
  Aendern("Teiln", beide, {{"NCKen1", ncDisqualifiziert}});
  ASSERT_EQ(Unterschied(hier), "");
  const auto list =
      Import("TZRRptImportTeilnehmerForm", 7040001, datei, {{"Action", "3"}, {"ClubNew", "0"}, {"ClassNew", "0"}});
  EXPECT_EQ(Unterschied(hier),
            "+ Teiln 2 OrgStart1=36000\n+ Teiln 2 Start1=36000\n+ Teiln 2 Zeit1=347600\n" // a minute less
            "+ Teiln 3 AKKen1=true\n+ Teiln 3 NCKen1=4\n+ Teiln 4 NCKen1=0\n- Teiln 2 OrgStart1=30000\n"
            "- Teiln 2 Start1=30000\n- Teiln 2 Zeit1=353600\n- Teiln 3 AKKen1=false\n- Teiln 3 NCKen1=0\n"
            "- Teiln 4 NCKen1=4");
  EXPECT_EQ(ListText(list, {fidMeldung}), "");
  EXPECT_EQ(Ersetztes(list), "10:05:00 -> 10:06:00: Zeller Pavel\n58:56 -> 57:56: Zeller Pavel\n"
                             "- -> Disqu: Hofer Matti\nDisqu -> -: Roth Emil\n- -> X: Hofer Matti");
}

TEST_F(MeldungenImportTest, AClassOfTheFileKeepsWhatTheFileDoesNotKnow)
{
  QString liste = ReadTextFile(Export("TZRRptMldMeldungenKategorienForm", 2010004));
  liste.replace(";3;\"H45\"", ";9;\"H45\""); // of another event
  const QVariant bahn = Wert("Kat", 3, "BahnNr1");
  const auto list = Import("TZRRptImportTeilnehmerForm", 7040001, Datei("t.csv", liste.toUtf8()),
                           {{"Action", "0"}, {"ClubNew", "1"}, {"ClassNew", "1"}}, "Auslesungen: 40");
  EXPECT_EQ(ListText(list, {fidMeldung}), "");
  EXPECT_EQ(Anzahl("Kat"), 6);
  EXPECT_EQ(Wert("Kat", 3, "BahnNr1"), bahn);
}

TEST_F(MeldungenImportTest, OurOwnXMLChangesNothingInEitherVersion)
{
  const std::tuple<TDemo, TExportTyp, int> cases[] = {{Score, TExportTyp::XML3, 60},
                                                      {Score, TExportTyp::XML, 60},
                                                      {Rogaine, TExportTyp::XML3, 39},
                                                      {Rogaine, TExportTyp::XML, 18}}; // one for each team
  for (const auto &[demo, version, laeufer] : cases) {
    OpenDemo(demo);
    for (const int nr : {1, 2}) // both of a club have all that one can have
      Aendern("Club", 1,
              {{"AdressIdNr" + QString::number(nr), Neu("Adress", {{"Name", "Moser"},
                                                                   {"Ort", "Berg"},
                                                                   {"Tel", 100 + nr},
                                                                   {"Mobil", 200 + nr},
                                                                   {"EMail", QString("m%1@example.org").arg(nr)}})}});
    const auto export_ = OpenList("TZRRptMldMeldungenClubsForm", 2010003);
    const QString datei = export_->ReportWriter.XMLFilename = JoinPath(Folder("Import"), "liste.xml");
    export_->ReportWriter.ExportTyp = version;
    export_->Ausgabe[agExport].ShowDialog = false;
    ASSERT_TRUE(export_->RunOutput(agExport));
    EXPECT_TRUE(CloseWindow(export_));
    const auto vorher = Inhalt();
    const auto list = Meldungen(datei, "3", "Name");
    EXPECT_TRUE(ListText(list, {fidText, fidAnzahl}, 2).contains(QString("Teilnehmers 0 %1 0").arg(laeufer)))
        << ListText(list, {fidText, fidAnzahl}, 2);
    EXPECT_EQ(Unterschied(vorher) + Ersetztes(list), "") << int(version);
    EXPECT_TRUE(CloseWindow(list));
  }
}

// Everything that our lists write of an event makes the same lists in an empty one.
TEST_F(MeldungenImportTest, ClassesClubsAndResultsFillAnEmptyEvent)
{
  const struct {
    TDemo Demo;
    int Etappen;
    QString Liste;
  } cases[] = {{Score, 1, "TZRRptMldMeldungenKategorienForm"},
               {Rogaine, 1, "TZRRptMldMeldungenKategorienForm"},
               {Score, 3, "TZRRptMldMeldungenKategorienMTForm"}};
  for (const auto &[demo, etappen, liste] : cases) {
    SCOPED_TRACE(qPrintable(liste + QString::number(demo)));
    const auto exportiere = [&, liste = liste] {
      return QStringList{Export("TZRRptMldKategorienForm", 2010001), Export("TZRRptMldClubsForm", 2010002),
                         Export(liste, 2010004)};
    };
    OpenDemo(demo);
    for (int etappe = 2; etappe <= etappen; ++etappe)
      WKDaten->CheckMultiMtDB(etappe);
    WKDaten->IstEtappenAnz = etappen;
    WKDaten->WriteWKCfg();
    if (etappen > 1)
      Aendern("Teiln", 1, {{"Start2", 6000}, {"Ziel2", 360000}, {"NCKen3", 1}, {"MldKen3", false}, {"ChipNr2", 77}});
    const int art = WKDaten->WKArt;
    const QStringList vorher = exportiere();

    WKDaten.reset();
    CloseDataFolder(EventFolder());
    TTolvaWKDaten().CreateNeuenWK(EventFolder(), etappen);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(EventFolder());
    WKDaten->WKArt = art;
    WKDaten->WriteWKCfg();
    const std::tuple<const char *, int, QString> imports[] = {{"TZRRptImportKategorienForm", 7020001, vorher[0]},
                                                              {"TZRRptImportClubsForm", 7030001, vorher[1]},
                                                              {"TZRRptImportTeilnehmerForm", 7040001, vorher[2]}};
    for (const auto &[form, id, datei] : imports) {
      const auto list = Import(form, id, datei,
                               {{"Action", id == 7040001 ? "4" : "3"},
                                {"ClubNew", "0"},
                                {"ClassNew", "0"},
                                {"SingleDay", etappen > 1 ? "0" : "1"}});
      EXPECT_EQ(ListText(list, {fidMeldung}), "") << form;
      EXPECT_TRUE(CloseWindow(list));
    }
    const QStringList nachher = exportiere();
    for (int i = 0; i < vorher.size(); ++i) {
      const QStringList alt = ReadLines(vorher[i]), neu = ReadLines(nachher[i]);
      ASSERT_EQ(neu.size(), alt.size());
      for (int line = 0; line < alt.size(); ++line)
        ASSERT_EQ(neu[line], alt[line]);
    }
  }
}

TEST_F(MeldungenImportTest, TellsWhomItCannotFind)
{
  Aendern("Teiln", 2, {{"StartNr", 101}}); // as the first one
  const QByteArray kopf = "Tolva0001_V12;\n";
  const auto zeile = [](const QByteArray &stnr, const QByteArray &name, const QByteArray &kat) {
    return ";;" + stnr + ";;;;;" + name + ";Anna;;;F" + QByteArray(";").repeated(16) + kat + "\n";
  };
  const auto list = Meldungen(Datei("m.csv", kopf + zeile("101", "A", "1") + zeile("", "B", "1") +
                                                 zeile("999", "C", "1") + zeile("103", "D", "77")),
                              "1", "StartNr");
  EXPECT_EQ(ListText(list, {fidMeldung}),
            "Startnummer nicht eindeutig\nStartnummer fehlt\nStartnummer unbekannt\nKategorie unbekannt");
  EXPECT_TRUE(LogText(list).contains("101"));
}

TEST_F(MeldungenImportTest, AdditionalCardsFollowTheirRunnersToNewNumbers)
{
  for (const int nr : {101, 102, 104}) // of the runners 1, 2 and 4
    Teiln("Zusatz " + QString::number(nr), ReserveKatNr, BckChipClubNr, {{"StartNr", nr}});
  QByteArray zeilen;
  for (const auto &[idNr, stnr] : {std::pair(1, "102"), std::pair(2, "101"), std::pair(3, "203")})
    zeilen += ";;" + QByteArray(stnr) + ";;;;;" + Wert("Teiln", idNr, "Name").toByteArray() + ";" +
              Wert("Teiln", idNr, "Vorname").toByteArray() + ";;;" + QByteArray(";").repeated(16) + "1\n";
  Meldungen(Datei("n.csv", "Tolva0001_V12;\n" + zeilen), "1", "Name");
  EXPECT_EQ(Wert("Teiln", 1, "StartNr"), 102);
  for (const auto &[idNr, stnr] : {std::pair(61, 102), std::pair(62, 101), std::pair(63, 104)})
    EXPECT_EQ(Wert("Teiln", idNr, "StartNr"), stnr) << idNr;
}

TEST_F(MeldungenImportTest, TwoOfOneFileDoNotBecomeOne)
{
  const auto zeile = [](const QByteArray &stnr, const QByteArray &chip, const QByteArray &name, const QByteArray &jg) {
    return ";;" + stnr + ";;" + chip + ";;;" + name + ";Anna;;" + jg + ";w" + QByteArray(";").repeated(16) + "1\n";
  };
  const struct {
    const char *Ident;
    QByteArray Zweite, Meldung;
  } cases[] = {{"Name", zeile("702", "7002", "Doppelt", "1950"), "Name nicht eindeutig"},
               {"StartNr", zeile("701", "7002", "Andere", "1950"), "Startnummer nicht eindeutig"},
               {"ChipNr", zeile("702", "7001", "Andere", "1950"), "Chipnummer nicht eindeutig"}};
  for (const auto &[ident, zweite, meldung] : cases)
    for (int lauf = 1; lauf <= 2; ++lauf) {
      const auto list =
          Meldungen(Datei("z.csv", "Tolva0001_V12;\n" + zeile("701", "7001", "Doppelt", "1985") + zweite), "3", ident);
      EXPECT_EQ(ListText(list, {fidMeldung}).toUtf8(), meldung);
      EXPECT_TRUE(CloseWindow(list));
      EXPECT_EQ(Anzahl("Teiln"), 61);
      EXPECT_EQ(Wert("Teiln", 61, "Jgg"), 1985);
      EXPECT_FALSE(Wert("Teiln", 61, "Maennlich").toBool());
    }
}

TEST_F(MeldungenImportTest, ARefusedEntryTakesNoClubFromTheOthers)
{
  const auto list = Meldungen(Datei("c.xml", Liste(Person("", "Ohne Id", "H19") + Person("P1", "Berger", "H19"))), "3");
  EXPECT_EQ(ListText(list, {fidMeldung}), "Datenbank Id fehlt\nVerein neu eingefuegt");
  EXPECT_EQ(Wert("Club", Wert("Teiln", IdNr("P1"), "ClubNr").toInt(), "Ort"), "OLC Testdorf");
}

TEST_F(MeldungenImportTest, TheWholeFileTellsWhichNumberIsTheMonth)
{
  const struct {
    QByteArrayList Daten;
    QString Erster, Meldung;
  } cases[] = {{{"03/04/85", "03/25/1990"}, "1985-03-04", ""},
               {{"03/04/85", "25/03/1990"}, "1985-04-03", ""},
               {{"03/04/85", "5.6.1990"}, "", "Geburtsdatum: falsches Format"}};
  int idNr = 60;
  for (const auto &[daten, erster, meldung] : cases) {
    QByteArray zeilen = "Tolva0001_V12;\n";
    for (const QByteArray &datum : daten)
      zeilen += ";;;;;;;A;Anna;" + datum + ";;F" + QByteArray(";").repeated(16) + "1\n";
    const auto list = Meldungen(Datei("d.csv", zeilen), "4");
    EXPECT_EQ(ListText(list, {fidMeldung}), meldung);
    EXPECT_TRUE(CloseWindow(list));
    if (!erster.isEmpty()) {
      EXPECT_EQ(Wert("Teiln", idNr + 1, "GebDatum").toDate().toString(Qt::ISODate), erster);
    }
    idNr = Anzahl("Teiln");
  }
}

TEST_F(MeldungenImportTest, ReadsTheExamplesOfTheStandard)
{
  for (const char *kurz : {"Men Elite", "Women Elite", "M21E", "H21", "D21"})
    Kat(kurz);
  for (const QString name : {"EntryList1.xml", "EntryList2.xml", "EntryList203.xml"}) {
    const QString datei = JoinPath(SourceFolder(), "tests/imports/iof/" + name);
    const auto list = Meldungen(datei, "4");
    EXPECT_FALSE(LogText(list).contains("***")) << LogText(list);
    EXPECT_TRUE(CloseWindow(list));
  }
}

TEST_F(MeldungenImportTest, ClubsComeFromTheArchiveWithTheirNumbers)
{
  AppCfg->LAstArchivVerz = WithSlash(Folder("Archiv"));
  TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
  {
    const auto archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
    const int adresse = TWKCursor(*archiv, "Adress").Add({{"Ort", "Weg"}});
    TWKCursor(*archiv, "Club").Add({{"ClubNr", 500}, {"Ort", "Archivdorf"}, {"Abk", "OLA"}, {"AdressIdNr1", adresse}});
    TWKCursor(*archiv, "Club").Add({{"ClubNr", 4}, {"Ort", "Berghausen"}});
  }
  const auto zeile = [](const QByteArray &name, const QByteArray &nr, const QByteArray &abk, const QByteArray &ort) {
    return ";;;;;;;" + name + ";Anna;;;F" + QByteArray(";").repeated(10) + nr + ";" + abk + ";" + ort + ";;;;1\n";
  };
  const auto list = Import("TZRRptMldImportForm", 2010015,
                           Datei("a.csv", "Tolva0001_V12;\n" + zeile("A", "", "OLA", "Archivdorf") +
                                              zeile("B", "", "", "OLA Archivdorf") + zeile("C", "", "", "Neudorf") +
                                              zeile("D", "3", "", "ganz anders") + zeile("F", "4", "", "Berghausen") +
                                              zeile("E", "777", "", "")),
                           {{"Action", "4"}, {"ClubNew", "0"}, {"UseArchive", "1"}});
  const QString meldungen = ListText(list, {fidMeldung});
  EXPECT_TRUE(
      meldungen.startsWith("Verein nicht gefunden im Archiv\nVerein unbekannt\nVerein aus dem Archiv eingefuegt\n"
                           "Verein neu eingefuegt\nClub-Nr. geaendert"))
      << meldungen;
  EXPECT_EQ(Wert("Teiln", 61, "ClubNr"), 500);
  EXPECT_EQ(Wert("Teiln", 62, "ClubNr"), 500);
  EXPECT_EQ(Wert("Teiln", 63, "ClubNr"), 90001);
  EXPECT_EQ(Wert("Teiln", 64, "ClubNr"), 90002) << "3 and 4 are others here";
  EXPECT_EQ(Wert("Teiln", 65, "ClubNr"), 90003);
  EXPECT_EQ(Wert("Club", 90003, "Ort"), "Berghausen");
  EXPECT_EQ(Wert("Adress", Wert("Club", 500, "AdressIdNr1").toInt(), "Ort"), "Weg");
}

TEST_F(MeldungenImportTest, LateEntriesPayMoreAndStartBehindTheOthers)
{
  AppCfg->MldCalcStart = AppCfg->MldUseStgAdd = true;
  AppCfg->MldCalcStartVorn = false;
  WKDaten->StgAdd = 50;
  WKDaten->StgAddUnit = 0;
  WKDaten->MldLateDatum = QDateTime(QDate(2026, 5, 8), QTime(0, 0));
  WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
  WKDaten->EtappeChipOptions[1].StartpostenTyp = 0;
  WKDaten->WriteWKCfg();
  Aendern("Kat", 1, {{"StartZ11", 0}, {"StartInt1", ZeitMinute}, {"Startgeld", 12}, {"EmitStartpunchKat1", false}});
  Aendern("Kat", 2, {{"StartZ11", 0}, {"StartInt1", ZeitMinute}, {"EmitStartpunchKat1", true}});
  const auto um = [](const QByteArray &tag) { return "<EntryTime>2026-05-" + tag + "T10:00:00</EntryTime>"; };
  const auto list = Meldungen(
      Datei("n.xml", Liste(Person("P1", "Berger-N", "H19", um("07")) + Person("P2", "Huber-N", "H19", um("08")) +
                           Person("P3", "Moser-N", "D19", um("08")))),
      "3");
  EXPECT_EQ(ListText(list, {fidMeldung}), "Verein neu eingefuegt");
  EXPECT_EQ(Wert("Teiln", IdNr("P3"), "Start1"), KeineZeit); // punches it; else nobody would notice a missing punch
  EXPECT_EQ(Wert("Teiln", IdNr("P1"), "IstStartgeld"), 12);
  EXPECT_EQ(Wert("Teiln", IdNr("P1"), "Start1"), KeineZeit);
  EXPECT_EQ(Wert("Teiln", IdNr("P2"), "IstStartgeld"), 18);
  EXPECT_EQ(Wert("Teiln", IdNr("P2"), "Start1"), 342000 + ZeitMinute); // one minute behind the last of the class
}

TEST_F(MeldungenImportTest, EachOwesTheFeeOfHisClass)
{
  Aendern("Kat", 1, {{"Startgeld", 12}});
  Aendern("Kat", 3, {{"Startgeld", 20}});
  const auto importiere = [&](const QByteArray &entries) {
    EXPECT_TRUE(CloseWindow(Meldungen(Datei("f.xml", Liste(entries)), "3")));
    QStringList texte;
    for (int idNr = 61; idNr <= Anzahl("Teiln"); ++idNr)
      texte += Wert("Teiln", idNr, "IstStartgeld").toString() + (Wert("Teiln", idNr, "Bezahlt").toBool() ? "*" : "");
    return texte.join(' ');
  };
  EXPECT_EQ(importiere(Person("P1", "Berger", "H19")), "12");
  Aendern("Teiln", 61, {{"IstStartgeld", 5}});
  EXPECT_EQ(importiere(Person("P1", "Berger", "H19")), "5") << "typed for the same class";
  Aendern("Teiln", 61, {{"KatNr", 2}}); // at the desk
  EXPECT_EQ(importiere(Person("P1", "Berger", "H19", "<AssignedFee><Fee><Amount>12</Amount></Fee></AssignedFee>")),
            "5");
  EXPECT_EQ(importiere(Person("P1", "Berger", "H45")), "20");
  AppCfg->MldUseStgAdd = true; // for the new ones of the list; he was there in time
  WKDaten->StgAdd = 50;
  WKDaten->WriteWKCfg();
  EXPECT_EQ(importiere(Person("P1", "Berger", "H19")), "12");
  Aendern("Teiln", 61, {{"IstStartgeld", 18}});
  EXPECT_EQ(importiere(Person("P1", "Berger", "H45")), "30") << "late";
  AppCfg->MldUseStgAdd = false;
  const struct {
    const char *Fall, *KatNr, *Kurz, *Geld, *Danach;
    int Bisher = 12;
  } zeilen[] = {{"a line of H45 was copied", "3", "H19", "20,00", "20"},
                {"a typed fee in our own list", "1", "H45", "7,00", "7"},
                {"the class was typed over in our own list", "1", "H45", "12,00", "20"},
                {"and a typed fee stays in our own list", "1", "H45", "5,00", "5", 5}};
  for (const auto &[fall, katNr, kurz, geld, danach, bisher] : zeilen) {
    const bool istDa = QByteArray(fall).contains("own");
    const int idNr = istDa ? Teiln("X Kopie", 1, {}, {{"MldKatNr", 1}, {"IstStartgeld", bisher}}) : Anzahl("Teiln") + 1;
    const auto list = Meldungen(Datei("f.csv", "Tolva0001_V12;\n" + Zeile({{7, "Kopie"},
                                                                           {8, "X"},
                                                                           {27, katNr},
                                                                           {28, kurz},
                                                                           {30, istDa ? "1" : "4"},
                                                                           {31, istDa ? "H19" : "H45"},
                                                                           {52, geld}})),
                                "3", "Name");
    EXPECT_EQ(Ersetztes(list).contains(QString("%1,00 -> %2,00: Kopie X").arg(bisher).arg(danach)),
              QString(danach) != QString::number(bisher))
        << Ersetztes(list);
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Wert("Teiln", idNr, "IstStartgeld").toString(), danach) << fall;
    TWKCursor("Teiln", {{"IdNr", "=", idNr}}).Delete();
  }
  Aendern("Teiln", 61, {{"IstStartgeld", 20}});
  const auto laeufer = [](const QByteArray &id) {
    return "<TeamEntryPerson><Person><Id>" + id + "</Id><Name><Family>" + id +
           "</Family><Given>X</Given></Name></Person></TeamEntryPerson>";
  };
  EXPECT_EQ(importiere("<TeamEntry><Name>Eins</Name>" + laeufer("P2") + laeufer("P3") +
                       "<Class><Name>H45</Name></Class><AssignedFee><Fee><Amount>50</Amount></Fee><PaidAmount>50"
                       "</PaidAmount></AssignedFee></TeamEntry>"),
            "20 50* 0*");
  Aendern("Team", Wert("Teiln", 62, "TeamIdNr").toInt(), {{"KatNr", 1}}); // at the desk, as its members
  for (const int idNr : {62, 63})
    Aendern("Teiln", idNr, {{"KatNr", 1}, {"IstStartgeld", 12}});
  EXPECT_EQ(importiere("<TeamEntry><Name>Eins</Name>" + laeufer("P2") + laeufer("P3") +
                       "<Class><Name>H45</Name></Class><AssignedFee><Fee><Amount>50</Amount></Fee></AssignedFee>"
                       "</TeamEntry>"),
            "20 12* 12*");
  for (const char *geld : {"40", "50"}) { // of both, each of whom would owe 20
    const auto list =
        Meldungen(Datei("paar.xml", Liste("<TeamEntry><Name>Paar " + QByteArray(geld) + "</Name>" +
                                          laeufer("A" + QByteArray(geld)) + laeufer("B" + QByteArray(geld)) +
                                          "<Class><Name>H45</Name></Class><AssignedFee><Fee><Amount>" + geld +
                                          "</Amount></Fee></AssignedFee></TeamEntry>")),
                  "3");
    EXPECT_EQ(Ersetztes(list), QByteArray(geld) == "40" ? "" : "20,00 -> 0,00: B50 X\n20,00 -> 50,00: A50 X");
    EXPECT_TRUE(CloseWindow(list));
  }

  EXPECT_TRUE(
      CloseWindow(Import("TZRRptImportKategorienForm", 7020001,
                         Datei("k.xml", "<ClassList iofVersion='3.0'><Class><Id>3</Id><Name>H45</Name><RaceClass>"
                                        "<Fee><Amount>33</Amount></Fee></RaceClass></Class></ClassList>"),
                         {{"Action", "3"}})));
  EXPECT_EQ(Wert("Kat", 3, "Startgeld"), 33);
}

// As a service or another event writes them, with 0 for who has no club.
TEST_F(MeldungenImportTest, ATableWithClassNumbersOfItsOwnBringsItsFees)
{
  Neu("Club", {{"ClubNr", VakantClubNr}, {"Ort", "Vakant"}});
  for (const char *geld : {"15,00", "9,50"}) { // and corrects them
    const QByteArray zeilen = Zeile({{7, "Eins"}, {8, "A"}, {21, "0"}, {27, "301"}, {28, "H19"}, {52, geld}}) +
                              Zeile({{7, "Zwei"}, {8, "A"}, {21, "0"}, {27, "1"}, {28, "D19"}, {52, geld}});
    EXPECT_TRUE(CloseWindow(Meldungen(Datei("d.csv", "Tolva0001_V12;\n" + zeilen), "3", "Name")));
    for (const int idNr : {61, 62}) {
      EXPECT_EQ(Wert("Teiln", idNr, "IstStartgeld").toDouble(), QString(geld).replace(',', '.').toDouble());
      EXPECT_TRUE(Wert("Teiln", idNr, "ClubNr").isNull()) << "else he is a vacant place, and in no result list";
    }
  }
}

TEST_F(MeldungenImportTest, WhoChangesTheClassGoesWithItsMassStart)
{
  const int kurz = Kat("Kurz", {{"StartZ11", ZeitStunde}, {"StartInt1", 0}}),
            lang = Kat("Lang", {{"StartZ11", 2 * ZeitStunde}, {"StartInt1", 0}});
  for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next())
    teiln.Change({{"Ziel1", KeineZeit}});
  const int eigener = Teiln("Anna Eigen", Kat("Gelost"), {},
                            {{"Start1", ZeitMinute}, {"IstStartgeld", 7}}); // the list brings his start
  const QByteArray zeile =
      Zeile({{7, "Eigen"}, {8, "Anna"}, {14, "1:30:00"}, {27, QString::number(lang)}, {28, "Lang"}});
  EXPECT_TRUE(CloseWindow(Import("TZRRptImportTeilnehmerForm", 7040001, Datei("e.csv", "Tolva0001_V12;\n" + zeile),
                                 {{"Action", "3"}, {"IdentField", "Name"}, {"ClubNew", "0"}, {"ClassNew", "0"}})));
  EXPECT_EQ(std::pair(Wert("Teiln", eigener, "KatNr").toInt(), Wert("Teiln", eigener, "Start1").toInt()),
            std::pair(lang, 90 * ZeitMinute));
  EXPECT_EQ(Wert("Teiln", eigener, "IstStartgeld"), 7) << "of which the list says nothing";
  TWKCursor("Teiln", {{"IdNr", "=", eigener}}).DeleteAll(); // else he alone tells when the class starts
  for (const QByteArray name : {"Frueh", "Spaet", "Zurueck"}) {
    const bool istJemandZurueck = name != "Frueh";
    const int idNr = Teiln("Anna " + name, kurz, {}, {{"Start1", ZeitStunde}});
    if (istJemandZurueck)
      Aendern("Teiln", name == "Spaet" ? 1 : idNr, {{"Ziel1", 4 * ZeitStunde}});
    const auto list = Meldungen(Datei("s.xml", Liste(Person("", name, "Lang"))), "3", "Name");
    EXPECT_EQ(Ersetztes(list).count("Kurz -> Lang: " + name + " Anna"), istJemandZurueck ? 2 : 1) << LogText(list);
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Wert("Teiln", idNr, "KatNr"), lang);
    EXPECT_EQ(Wert("Teiln", idNr, "Start1"), istJemandZurueck ? ZeitStunde : 2 * ZeitStunde);
  }
}

TEST_F(MeldungenImportTest, VacantPlacesOweNothing)
{
  Aendern("Kat", 1, {{"Vakant", 1}});
  GleicheVakantplaetzeAb(1);
  const int vakant = Anzahl("Teiln");
  EXPECT_TRUE(CloseWindow(Meldungen(Export("TZRRptMldMeldungenKategorienForm", 2010004), "3", "Name")));
  EXPECT_TRUE(Wert("Teiln", vakant, "IstStartgeld").isNull());
  Aendern("Teiln", vakant, {{"IstStartgeld", 12}}); // of an earlier version
  const QString rechnungen = ReadTextFile(Export("TZRRptMldStartgeldClubsForm", 2010010));
  EXPECT_TRUE(rechnungen.contains("Lesná Hora")) << rechnungen;
  EXPECT_FALSE(rechnungen.contains("Vakant"));

  // Until a late entry is written over the place, in our own list.
  Aendern("Kat", 1, {{"Startgeld", 14}});
  Aendern("Teiln", vakant, {{"StartNr", 901}, {"IstStartgeld", {}}});
  QString liste = ReadTextFile(Export("TZRRptMldMeldungenKategorienForm", 2010004));
  const QString name = "\"Vakant\";\"\"";
  liste.replace(liste.indexOf(name), name.size(), "\"Spaet\";\"Eva\""); // the other one is that of the club
  EXPECT_TRUE(CloseWindow(Meldungen(Datei("v.csv", liste.toUtf8()), "3", "StartNr")));
  EXPECT_EQ(Wert("Teiln", vakant, "Name").toString() + Wert("Teiln", vakant, "IstStartgeld").toString(), "Spaet14");
  EXPECT_TRUE(Wert("Teiln", vakant, "ClubNr").isNull());
}

TEST_F(MeldungenImportTest, VacantPlacesOfOurListStayWhatTheyAre)
{
  for (const int kat : {1, 2})
    Aendern("Kat", kat, {{"Vakant", 2}});
  GleicheVakantplaetzeAb({});
  const auto vorher = Inhalt();
  const QString liste = Export("TZRRptMldMeldungenKategorienForm", 2010004);
  const auto importiere = [&](const char *aktion, const char *ident) {
    const auto list = Meldungen(liste, aktion, ident);
    EXPECT_EQ(ListText(list, {fidMeldung}), "") << ident;
    EXPECT_TRUE(CloseWindow(list));
  };
  importiere("3", "Name");
  EXPECT_EQ(Unterschied(vorher), "");
  for (const char *table : {"Teiln", "Club"}) // an event where nothing was drawn yet
    TWKCursor(table, {{"ClubNr", "=", VakantClubNr}}).DeleteAll();
  importiere("3", "Name");
  EXPECT_EQ(Anzahl("Teiln"), 60);
  importiere("0", "Name");
  EXPECT_EQ(TWKCursor("Teiln", {{"ClubNr", "=", VakantClubNr}}).RecordCount(), 4);
}

TEST_F(MeldungenImportTest, AVacantPlaceThatTheListTellsApartFollowsIt)
{
  for (const auto &[anzahl, ident] : {std::pair(1, "Name"), {2, "ChipNr"}}) {
    Aendern("Kat", 1, {{"Vakant", anzahl}});
    GleicheVakantplaetzeAb({});
    const int letzter = 60 + anzahl;
    Aendern("Teiln", letzter, {{"ChipNr1", 4710 + anzahl}, {"Start1", ZeitStunde}});
    const QString liste = Export("TZRRptMldMeldungenKategorienForm", 2010004);
    Aendern("Teiln", letzter, {{"Start1", 2 * ZeitStunde}});
    EXPECT_TRUE(CloseWindow(Import("TZRRptImportTeilnehmerForm", 7040001, liste,
                                   {{"Action", "3"}, {"IdentField", ident}, {"ClubNew", "0"}, {"ClassNew", "0"}})));
    EXPECT_EQ(Wert("Teiln", letzter, "Start1"), ZeitStunde) << ident;
  }
}

// Our clubs came from the archive, from an earlier list and from the desk. The service has numbers of its own.
TEST_F(MeldungenImportTest, EverybodyIsInTheClubThatTheListNames)
{
  const auto importiere = [&](const QByteArray &liste) {
    EXPECT_TRUE(CloseWindow(Meldungen(Datei("dienst.xml", Liste(liste)), "3", "Name")));
  };
  const auto meldung = [](const QString &name, int clubNr, const QString &club) {
    return Person("", name.toUtf8(), "H19")
        .replace("<Id>900</Id><Name>OLC Testdorf", QString("<Id>%1</Id><Name>%2").arg(clubNr).arg(club).toUtf8());
  };
  Club("Archivdorf", "OLA", {{"ClubNr", 12}});
  importiere(Person("", "Frueher", "H19"));
  const QStringList namen{"OLA Archivdorf", "Neudorf",      Wert("Club", 3, "Ort").toString(),
                          "Am Bach",        "OLC Testdorf", Wert("Club", 1, "Ort").toString()};
  QByteArray liste;
  QStringList erwartet;
  for (int tag = 0; tag < 3; ++tag) {
    for (int nr = 0; nr < 4; ++nr) {
      const int club = (2 * tag + nr) % int(namen.size());
      const QString name = QString("Dienst%1%2").arg(tag).arg(nr);
      liste += meldung(name, club + 1, namen[club]);
      erwartet += name + ": " + QString(namen[club]).remove("OLA ");
    }
    for (int mal = 1; mal <= 2; ++mal) {
      importiere(liste);
      EXPECT_EQ(Vereine("Dienst"), erwartet) << tag << mal;
    }
  }
  // Whom the organiser has renamed, and who changes to a new club whose number stayed that of the old one.
  Aendern("Club", 900, {{"Ort", "Umbenannt"}});
  importiere(Person("", "Frueher", "H19") + Person("", "Frueher2", "H19") + meldung("Dienst00", 12, "Ganz neu") +
             meldung("Dienst10", 12, "OLA Archivdorf"));
  EXPECT_EQ(Vereine("Frueher"), QStringList({"Frueher: Umbenannt", "Frueher2: Umbenannt"}));
  EXPECT_EQ(Vereine("Dienst00"), QStringList("Dienst00: Ganz neu"));
  // Longer than their field, and they begin alike. One of them has the common name, also at the desk.
  const QString schule = "Gemeinschaftsgrundschule Neustadt";
  importiere(meldung("Schule1", 12, schule + " Nord") + meldung("Schule2", 12, schule + " Nord e.V."));
  const int nord = Wert("Teiln", Anzahl("Teiln"), "ClubNr").toInt();
  EXPECT_EQ(Wert("Club", nord, "Ort"), "Gemeinschaftsgrundschule Neust");
  Teiln("Anna Schule3", 1, nord);
  for (int mal = 1; mal <= 2; ++mal) {
    importiere(
        meldung("Schule1", 12, schule + " Nord") + meldung("Schule4", 13, schule + " West") +
        meldung("Schule5", 14, "Gemeinschaftsgrundschule Neustadt-Nord") +
        meldung("Schule6", 15, "Gemeinschaftsgrundschule Neustift Lange Gasse") +
        meldung("Schule7", 16, "Gemeinschaftsgrundschule Neustift Breite Gasse" + QString(mal == 1 ? "" : " e.V.")));
    EXPECT_EQ(Vereine("Schule"),
              QStringList({"Schule1: Gemeinschaftsgr. Neustadt Nord", "Schule2: Gemeinschaftsgr. Neustadt Nord",
                           "Schule3: Gemeinschaftsgr. Neustadt Nord", "Schule4: Gemeinschaftsgr. Neustadt West",
                           "Schule5: Gemeinschaftsgr. Neustadt Nord", "Schule6: Gemeinschaftsgrun. Lange Gasse",
                           "Schule7: Gemeinschaftsgru. Breite Gasse"}));
  }
}

// Somebody has copied a line of our own list and left the numbers in it.
TEST_F(MeldungenImportTest, ANumberAloneMeansWhatTheOrganiserHasRenamed)
{
  const QString berg = Wert("Club", 2, "Ort").toString();
  const auto zeile = [](const char *stnr, const char *clubNr, const QString &club, const char *kat, const char *lang) {
    return Zeile({{2, stnr}, {7, stnr}, {8, "Anna"}, {21, clubNr}, {23, club}, {27, "3"}, {28, kat}, {29, lang}});
  };
  const std::tuple<const char *, int, QString> cases[] = {{"TZRRptMldImportForm", 2010015, "Senioren"},
                                                          {"TZRRptImportTeilnehmerForm", 7040001, "D10"}};
  for (const auto &[form, id, fremde] : cases) {
    SCOPED_TRACE(form);
    const auto importiere = [&, form = form, id = id](const QByteArray &zeilen) {
      EXPECT_TRUE(
          CloseWindow(Import(form, id, Datei("a.csv", "Tolva0001_V12;\n" + zeilen),
                             {{"Action", "3"}, {"IdentField", "StartNr"}, {"ClubNew", "0"}, {"ClassNew", "0"}})));
      QStringList stand;
      for (TWKCursor teiln("Teiln", {{"StartNr", ">", 900}}); !teiln.Eof(); teiln.Next())
        stand += Wert("Kat", teiln.Int("KatNr"), "KatKurz").toString() + " " +
                 Wert("Club", teiln.Int("ClubNr"), "Ort").toString();
      return stand.join(", ");
    };
    const QByteArray eine = zeile("901", "2", berg, "H45", "Herren 45");
    const QByteArray kopiert = zeile("902", "2", "Anderswo", "H19", "Herren 45");
    EXPECT_EQ(importiere(eine + kopiert), "H45 " + berg + ", H19 Anderswo");
    Aendern("Kat", 3, {{"KatKurz", "Senioren"}, {"KatLang", "Senioren"}});
    Aendern("Club", 2, {{"Ort", "Umbenannt"}});
    EXPECT_EQ(importiere(eine + kopiert + zeile("903", "1", "", "D10", "")),
              "Senioren Umbenannt, H19 Anderswo, " + fremde + " " + Wert("Club", 1, "Ort").toString());
    OpenDemo(Score);
  }
}

TEST_F(MeldungenImportTest, AClassIsTakenForNoOther)
{
  const auto importiere = [&](const QByteArray &name, const QByteArray &klasse) {
    const auto list =
        Meldungen(Datei("k.xml", Liste(Person(name, name, "").replace("<Name></Name>", klasse))), "3", "Name");
    const QString meldungen = ListText(list, {fidMeldung});
    EXPECT_TRUE(CloseWindow(list));
    return QString("%1 %2").arg(Wert("Teiln", IdNr(name), "KatNr").toInt()).arg(meldungen);
  };
  // The service has numbers of its own, and its 3 is H45 here.
  const QByteArray h19 = "<Id>3</Id><Name>H19</Name>";
  EXPECT_EQ(importiere("Eins", h19), "1 Verein neu eingefuegt");
  const QByteArray neu = "<Id>" + QByteArray::number(Kat("Leer")) + "</Id><Name>Neu</Name>";
  const auto list = Meldungen(Datei("n.xml", Liste(Person("Eins", "Eins", "").replace("<Name></Name>", h19) +
                                                   Person("Neu", "Neu", "").replace("<Name></Name>", neu))),
                              "3", "Name");
  EXPECT_EQ(ListText(list, {fidMeldung}), "Kategorie unbekannt");
  EXPECT_TRUE(CloseWindow(list));
  Aendern("Kat", 1, {{"KatKurz", "Elite"}, {"KatLang", "Elite"}});
  EXPECT_EQ(importiere("Eins", h19), "1 Kategorie unbekannt");
  // Their short names begin alike.
  Kat("Familie mit", {{"KatLang", "Familie mit Kindern"}});
  const int hund = Kat("Familie 2", {{"KatLang", "Familie mit Hund"}});
  EXPECT_EQ(importiere("Zwei", "<Name>Familie mit Hund</Name><ShortName>Familie mit Hund</ShortName>"),
            QString("%1 ").arg(hund));
  EXPECT_EQ(importiere("Zwei", "<Name>Familie mit Katze</Name>"), QString("%1 Kategorie unbekannt").arg(hund));
  const QString katze =
      Datei("k.csv", "Tolva0001_V12;\n" + Zeile({{7, "Drei"}, {27, "30"}, {28, "Familie mit Katze"}}));
  for (int mal = 1; mal <= 2; ++mal) { // this import makes the classes that are missing
    EXPECT_TRUE(CloseWindow(Import("TZRRptImportTeilnehmerForm", 7040001, katze,
                                   {{"Action", "3"}, {"IdentField", "Name"}, {"ClubNew", "0"}, {"ClassNew", "0"}})));
    EXPECT_EQ(Wert("Kat", Wert("Teiln", Anzahl("Teiln"), "KatNr").toInt(), "KatLang"), "Familie mit Katze");
  }
}

TEST_F(MeldungenImportTest, WhoEntersSomeStagesHasACardForThose)
{
  for (const int etappe : {2, 3})
    WKDaten->CheckMultiMtDB(etappe);
  WKDaten->IstEtappenAnz = 3;
  WKDaten->WriteWKCfg();
  const auto list = Meldungen(Datei("e.xml", Liste(Person("P1", "Berger-E", "H19",
                                                          "<ControlCard>4711</ControlCard><RaceNumber>1</RaceNumber>"
                                                          "<RaceNumber>3</RaceNumber>"))),
                              "3");
  const int anna = IdNr("P1");
  EXPECT_EQ(Wert("Teiln", anna, "ChipNr1").toString() + Wert("Teiln", anna, "ChipNr2").toString() +
                Wert("Teiln", anna, "ChipNr3").toString(),
            "47114711");
  EXPECT_FALSE(Wert("Teiln", anna, "MldKen2").toBool());
}
