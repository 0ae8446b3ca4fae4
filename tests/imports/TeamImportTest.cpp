#include "MeldungenImportTest.h"
#include "entries/Meldungen.h"
#include "entries/windows/TolvaMldForms.h"
#include "eventdb/event/TeilnHelpers.h"

class TeamImportTest : public MeldungenImportTest
{
protected:
  static QByteArray Team(const QByteArray &kopf, const QList<QByteArray> &mitglieder)
  {
    QByteArray text = "<TeamEntry>" + kopf;
    for (const QByteArray &name : mitglieder)
      text += "<TeamEntryPerson><Person><Name><Family>" + name +
              "</Family><Given>X</Given></Name></Person>"
              "</TeamEntryPerson>";
    return text + "<Class><Name>H45</Name></Class></TeamEntry>";
  }
  using MeldungenImportTest::Liste;
  QString Liste(const QString &className, TExportTyp typ) // of our own
  {
    const auto list = OpenList(className, 2010004);
    const QString datei = JoinPath(Folder("Import"), typ == TExportTyp::CSV ? "liste.csv" : "liste.xml");
    list->ReportWriter.CSVFilename = list->ReportWriter.XMLFilename = datei;
    list->ReportWriter.ExportTyp = typ;
    list->Ausgabe[agExport].ShowDialog = false;
    EXPECT_TRUE(list->RunOutput(agExport));
    EXPECT_TRUE(CloseWindow(list));
    return datei;
  }
  // "Die Zwei: Berger* Huber", the leader with a star.
  QStringList Teams()
  {
    QStringList teams;
    TTable team = WKDaten->CreateWKTable("Team"), teiln = WKDaten->CreateWKTable("Teiln");
    team.Open();
    teiln.Open();
    for (team.First(); !team.Eof(); team.Next()) {
      QStringList namen;
      for (teiln.First(); !teiln.Eof(); teiln.Next())
        if (teiln.Int("TeamIdNr") == team.Int("IdNr"))
          namen += teiln.Str("Name") + (teiln.Int("IdNr") == team.Int("LeaderIdNr") ? "*" : "");
      teams += team.Str("Name") + ": " + namen.join(' ');
    }
    return teams;
  }
};

TEST_F(TeamImportTest, TeamsKeepTheirMembersAndTheirLeaders)
{
  const auto importiere = [&](const QByteArray &entries) {
    const auto list = Meldungen(Datei("t.xml", Liste(entries)), "3", "Name");
    EXPECT_EQ(ListText(list, {fidMeldung}), "");
    EXPECT_TRUE(CloseWindow(list));
    return Teams();
  };
  const QByteArray eins = "<Name>Eins</Name>", zwei = "<Id>7</Id><Name>Zwei</Name>";
  const QStringList erste{"Zwei: Moser-A* N.N.", "Eins: Berger-A* Huber-A"};
  EXPECT_EQ(importiere(Team(zwei, {"Moser-A"}) + Team(eins, {"Berger-A", "Huber-A"})), erste);
  EXPECT_EQ(importiere(Team(zwei, {"Moser-A"}) + Team(eins, {"Berger-A", "Huber-A"})), erste);
  // The place that nobody had is taken, and a leader who leaves hands over.
  EXPECT_EQ(importiere(Team(zwei, {"Moser-A", "Roth-A"}) + Team("<Id>9</Id><Name>Neu</Name>", {"Berger-A", "Ott-A"})),
            QStringList({"Zwei: Moser-A* Roth-A", "Eins: Huber-A*", "Neu: Berger-A* Ott-A"}));
  // In our own list a team without names gets all of them, and its own.
  const int offen = TWKTest::Team("Offen", 3, {Neu("Teiln", {{"Name", "N.N."}, {"KatNr", 3}, {"MldKatNr", 3}})});
  EXPECT_TRUE(CloseWindow(Meldungen(
      Datei("t.csv",
            "Tolva0001_V12;\n" + Zeile({{7, "See-A"}, {8, "X"}, {27, "3"}, {54, QString::number(offen)}, {55, "Wir"}})),
      "3", "Name")));
  EXPECT_EQ(Teams().last(), "Wir: See-A*");
}

TEST_F(TeamImportTest, ATeamKeepsTheClassAndTheNamesThatTheOrganiserGaveIt)
{
  for (const QByteArray kopf : {"<Name>Eins</Name>", "<Id>7</Id><Name>Zwei</Name>"})
    for (const char *ident : {"Name", "EntryIdNr"}) {
      SCOPED_TRACE(kopf.toStdString() + ident);
      const auto importiere = [&](const QList<QByteArray> &mitglieder) {
        const auto list = Meldungen(Datei("t.xml", Liste(Team(kopf, mitglieder))), "3", ident);
        EXPECT_EQ(ListText(list, {fidMeldung}), "");
        EXPECT_TRUE(CloseWindow(list));
      };
      importiere({"Moser-D"});
      const int letzter = Anzahl("Teiln");
      ASSERT_EQ(Wert("Teiln", letzter, "Name"), "N.N.");
      Aendern("Teiln", letzter, {{"Name", "Roth-D"}, {"Vorname", "Rosa"}, {"ChipNr1", 815}, {"KatNr", 1}});
      Aendern("Teiln", letzter - 1, {{"KatNr", 1}});
      Aendern("Team", Wert("Teiln", letzter, "TeamIdNr").toInt(), {{"KatNr", 1}});
      const auto vorher = Inhalt();
      importiere({"Moser-D"});
      EXPECT_EQ(Unterschied(vorher), "");
      OpenDemo(Score);
    }
}

TEST_F(TeamImportTest, ATeamJoinsNoStranger)
{
  TWKTest::Team("Am Tisch", 3, {2, 1}); // has number 1
  for (const char *aktion : {"3", "2"}) {
    const auto list =
        Meldungen(Datei("t.xml", Liste(Team("<Id>1</Id><Name>Neu</Name>", {"Moser-F", "Roth-F"}))), aktion, "Name");
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Teams().mid(1), QStringList("Neu: Moser-F* Roth-F")) << aktion;
    EXPECT_TRUE(Teams()[0].startsWith("Am Tisch: "));
  }
  // Whose members are there already makes no empty team.
  auto list = Meldungen(Datei("t.xml", Liste(Team("<Id>8</Id><Name>Leer</Name>", {"Moser-F", "Roth-F"}))), "2", "Name");
  EXPECT_TRUE(CloseWindow(list));
  EXPECT_EQ(Teams().size(), 2);

  QStringList zellen(60);
  for (const auto &[spalte, wert] : {std::pair(7, "Fremd"), {8, "A"}, {27, "3"}, {54, "1"}, {55, "Gast"}})
    zellen[spalte] = wert;
  const QByteArray zeile = zellen.join(';').toUtf8() + "\n";
  list = Import("TZRRptImportTeilnehmerForm", 7040001, Datei("a.csv", "Tolva0001_V12;\n" + zeile + zeile),
                {{"Action", "4"}, {"ClubNew", "0"}, {"ClassNew", "0"}});
  EXPECT_EQ(Teams().mid(2), QStringList("Gast: Fremd* Fremd")) << LogText(list);
}

TEST_F(TeamImportTest, PairsOfTwoSchoolsStayTwo)
{
  const auto paar = [](const QString &schule, const QString &nr, const QString &name) {
    QByteArray zeilen;
    for (const char *wer : {"1", "2"})
      zeilen += Zeile({{7, schule + wer}, {8, "A"}, {23, "Schule " + schule}, {27, "3"}, {54, nr}, {55, name}});
    return zeilen;
  };
  const auto importiere = [&](const QByteArray &zeilen) {
    const auto list = Meldungen(Datei("p.csv", "Tolva0001_V12;\n" + zeilen), "3", "Name");
    const QString meldungen = ListText(list, {fidMeldung});
    EXPECT_TRUE(CloseWindow(list));
    return meldungen;
  };
  const QString fremd = "Team-Bezeichnung nicht eindeutig\nTeam-Bezeichnung nicht eindeutig";
  const QStringList nord{"Rehe: Nord1* Nord2"};
  const QByteArray namensvetter = Zeile({{7, "Nord1"}, {8, "A"}, {23, "Schule Sued"}, {27, "3"}});
  for (const QString nr : {"", "1"}) {
    SCOPED_TRACE(qPrintable(nr));
    for (int mal = 1; mal <= 2; ++mal) {
      EXPECT_EQ(importiere(paar("Nord", nr, "Rehe")), mal == 1 ? "Verein neu eingefuegt" : "");
      EXPECT_EQ(importiere(namensvetter + paar("Sued", nr, nr.isEmpty() ? "Rehe" : "Hasen")),
                "Name nicht eindeutig\n" + fremd);
      EXPECT_EQ(importiere(Zeile({{7, "Ohne"}, {8, "Club"}, {27, "3"}, {54, "1"}, {55, "Wilde"}})),
                "Team-Bezeichnung nicht eindeutig");
      EXPECT_EQ(Teams(), nord);
    }
    EXPECT_EQ(importiere(paar("Sued", nr.isEmpty() ? "" : "2", "Hasen")), "Verein neu eingefuegt");
    EXPECT_EQ(Teams(), nord + QStringList("Hasen: Sued1* Sued2"));
    // A single line of our own list moves its runner.
    TWKCursor("Teiln", {{"Name", "=", "Sued2"}}).Change({{"StartNr", 907}});
    const QString unsere = ReadTextFile(Liste("TZRRptMldMeldungenKategorienForm", TExportTyp::CSV));
    static const QRegularExpression zeile("[^\\n]*\"Sued2\"[^\\n]*\\n");
    EXPECT_EQ(importiere(zeile.match(unsere).captured().replace(";2;\"Hasen\"", ";1;\"Rehe\"").toUtf8()), "");
    EXPECT_EQ(Teams(), QStringList({"Rehe: Nord1* Nord2 Sued2", "Hasen: Sued1*"}));
    OpenDemo(Score);
  }
  // In one table they are one team, which is named until they are two. Two friends of two schools are one.
  const QByteArray freunde = Zeile({{7, "Ost"}, {8, "A"}, {23, "Schule Ost"}, {27, "3"}, {55, "Wir"}}) +
                             Zeile({{7, "West"}, {8, "A"}, {23, "Schule West"}, {27, "3"}, {55, "Wir"}});
  const auto nenntTeam = [&](const QString &zweiter) {
    const auto list =
        Meldungen(Datei("p.csv", "Tolva0001_V12;\n" + freunde + paar("Nord", "", "Rehe") + paar("Sued", "", zweiter)),
                  "3", "Name");
    EXPECT_FALSE(LogText(list).contains("Wir"));
    const bool istGenannt = LogText(list).contains(QRegularExpression("^ *Rehe$", QRegularExpression::MultilineOption));
    EXPECT_TRUE(CloseWindow(list));
    return istGenannt;
  };
  EXPECT_TRUE(nenntTeam("Rehe"));
  EXPECT_FALSE(nenntTeam("Hasen"));
  EXPECT_EQ(Teams(), QStringList("Wir: Ost* West") + nord + QStringList("Hasen: Sued1* Sued2"));
  OpenDemo(Score);
  // In XML several may have one name.
  for (int mal = 1; mal <= 2; ++mal)
    for (const QByteArray schule : {"Nord", "Sued"})
      EXPECT_TRUE(CloseWindow(Meldungen(
          Datei("p.xml", Liste(Team("<Name>Rehe</Name><Organisation><Name>Schule " + schule + "</Name></Organisation>",
                                    {schule + "1", schule + "2"}))),
          "3", "Name")));
  EXPECT_EQ(Teams(), nord + QStringList("Rehe: Sued1* Sued2"));
}

// A pair withdraws, and its school numbers the others anew.
TEST_F(TeamImportTest, PairsWithNewNumbersStayPairs)
{
  const auto importiere = [this](const QByteArray &paare) {
    QByteArray zeilen;
    for (qsizetype i = 0; i < paare.size(); ++i)
      for (const char *wer : {"1", "2"})
        zeilen += Zeile({{7, paare.mid(i, 1) + wer},
                         {8, "X"},
                         {23, "Schule Nord"},
                         {27, "3"},
                         {54, QString::number(i + 1)},
                         {55, "Paar " + paare.mid(i, 1)}});
    const auto list = Meldungen(Datei("p.csv", "Tolva0001_V12;\n" + zeilen), "3", "Name");
    const QString text = ListText(list, {fidMeldung}) + Ersetztes(list);
    EXPECT_TRUE(CloseWindow(list));
    return text;
  };
  EXPECT_EQ(importiere("ABCD"), "Verein neu eingefuegt");
  const QStringList vier{"Paar A: A1* A2", "Paar B: B1* B2", "Paar C: C1* C2", "Paar D: D1* D2"};
  for (const char *paare : {"C", "ACD", "DBCA"}) { // also only the pair that has changed
    EXPECT_EQ(importiere(paare), "") << paare;
    EXPECT_EQ(Teams(), vier) << "who has withdrawn stays until the organiser takes him out";
  }
  EXPECT_EQ(importiere("ACDE"), "");
  EXPECT_EQ(Teams(), vier + QStringList("Paar E: E1* E2"));
}

TEST_F(TeamImportTest, AVacantMemberKeepsHisPlace)
{
  CheckVakantClub();
  const TWerte paar{{"KatNr", 3}, {"MldKatNr", 3}, {"EntryIdNr", 77}, {"MldKen1", true}};
  const int vakant = Neu("Teiln", paar + TWerte{{"Name", "Vakant"}, {"ClubNr", VakantClubNr}}),
            zweiter = Neu("Teiln", paar + TWerte{{"Name", "Alt"}, {"Vorname", "X"}});
  TWKTest::Team("Paar", 3, {vakant, zweiter});
  const QString liste = ReadTextFile(Export("TZRRptMldMeldungenKategorienForm", 2010004)).replace("\"Alt\"", "\"Neu\"");
  EXPECT_TRUE(CloseWindow(Meldungen(Datei("v.csv", liste.toUtf8()), "3", "EntryIdNr")));
  EXPECT_EQ(Teams(), QStringList("Paar: Vakant* Neu"));
}

// Four lists of a service, the desk in between, and at last a club's own table.
TEST_F(TeamImportTest, AWeekOfEntries)
{
  const auto chip = [](const QByteArray &nr) { return "<ControlCard>" + nr + "</ControlCard>"; };
  const auto liste = [&](const QByteArray &entries) {
    const auto list = Meldungen(Datei("w.xml", Liste(entries)), "3", "Name");
    const QString meldungen = ListText(list, {fidMeldung});
    EXPECT_TRUE(CloseWindow(list));
    return meldungen;
  };
  const auto stand = [&](int idNr) {
    return QString("%1 %2 %3 %4")
        .arg(Wert("Teiln", idNr, "Name").toString())
        .arg(Wert("Teiln", idNr, "KatNr").toInt())
        .arg(Wert("Teiln", idNr, "ChipNr1").toInt())
        .arg(Wert("Teiln", idNr, "TeamIdNr").toInt());
  };
  const QByteArray geburt = "<BirthDate>1990-05-01</BirthDate>";
  const auto mitJahr = [&](QByteArray person) {
    return person.replace("</Name></Person>", "</Name>" + geburt + "</Person>");
  };
  const QByteArray montag = mitJahr(Person("P1", "Berger-W", "H19", chip("4711"))) +
                            Person("P2", "Moser-W", "H19", chip("4712")) +
                            Team("<Id>1</Id><Name>Raben</Name>", {"Eins-W", "Zwei-W"});
  EXPECT_EQ(liste(montag), "Verein neu eingefuegt");
  const int berger = 61, moser = 62;

  // Tuesday, at the desk: ten entries, of whom one has a namesake's name, two teams, and another card for Moser.
  for (int nr = 1; nr <= 10; ++nr)
    Teiln(QString("Anna Tisch%1").arg(nr), 3);
  TWKTest::Team("Am Tisch A", 3, {65, 66});
  TWKTest::Team("Am Tisch B", 3, {67, 68});
  Aendern("Teiln", moser, {{"ChipNr1", 999}});
  Aendern("Teiln", berger, {{"IstStartgeld", 5}});
  auto vorher = Inhalt();
  EXPECT_EQ(liste(montag), "");
  EXPECT_EQ(Unterschied(vorher), "") << "a list that repeats itself";

  // Wednesday: a new team whose entry has the number of one of the desk, and a namesake of 1950.
  const QByteArray mittwoch = montag + Team("<Id>2</Id><Name>Wölfe</Name>", {"Drei-W", "Vier-W"});
  EXPECT_EQ(liste(mittwoch + mitJahr(Person("P9", "Berger-W", "D19")).replace("1990", "1950")), "Name nicht eindeutig");
  EXPECT_EQ(Teams(), (QStringList{"Raben: Eins-W* Zwei-W", "Am Tisch A: Tisch1* Tisch2", "Am Tisch B: Tisch3* Tisch4",
                                  "Wölfe: Drei-W* Vier-W"}));
  EXPECT_EQ(stand(berger), "Berger-W 1 4711 0");

  // Thursday: Berger has changed his class, Moser his card.
  EXPECT_EQ(liste(QByteArray(mittwoch)
                      .replace("4712", "4713")
                      .replace("<Class><Name>H19</Name></Class>", "<Class><Name>H45</Name></Class>")),
            "");
  EXPECT_EQ(stand(berger) + " / " + stand(moser), "Berger-W 3 4711 0 / Moser-W 3 4713 0");
  EXPECT_EQ(Wert("Teiln", berger, "IstStartgeld"), Wert("Kat", 3, "Startgeld")) << "the fee of the new class";

  // Friday: a club sends back our own table, which its spreadsheet has formatted. Moser has another card since then.
  QString tabelle = ReadTextFile(Export("TZRRptMldMeldungenKategorienForm", 2010004));
  Aendern("Teiln", moser, {{"ChipNr1", 998}});
  vorher = Inhalt();
  tabelle.replace(QRegularExpression(";(\\d)(\\d{3})(\\d{3});"), ";\\1.\\2.\\3;")
      .replace(QRegularExpression("\"(\\d+,\\d\\d)\""), "\"\\1 \u20ac\"");
  ASSERT_TRUE(tabelle.contains(";2.0"));
  const auto list = Meldungen(Datei("club.csv", tabelle.toUtf8()), "3", "Name");
  EXPECT_EQ(ListText(list, {fidMeldung}), "");
  EXPECT_EQ(Unterschied(vorher), "");
}

TEST_F(TeamImportTest, OurOwnListOfTeamsChangesNothing)
{
  OpenDemo(Rogaine);
  const QString datei = Export("TZRRptMldMeldungenKategorienForm", 2010004);
  const auto vorher = Inhalt();
  for (const char *ident : {"EntryIdNr", "Name"}) {
    const auto list = Meldungen(datei, "3", ident);
    EXPECT_EQ(ListText(list, {fidMeldung}) + Ersetztes(list), "") << ident;
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Unterschied(vorher), "") << ident;
  }
}

TEST_F(TeamImportTest, InATeamEventTheProtocolCountsWhoHasNoFee)
{
  OpenDemo(Rogaine);
  const QString xml = Datei("t.xml", Liste(Team("<Name>Neu</Name>", {"Eins", "Zwei"}).replace("H45", "Men Open"))),
                csv =
                    Datei("t.csv", "Tolva0001_V12;\n" + Zeile({{7, "Drei"}, {11, "M"}, {29, "Men Open"}, {55, "Alt"}}));
  for (const auto &[datei, anzahl] : {std::pair(xml, 2), {csv, 3}}) {
    const auto list = Meldungen(datei, "3", "Name");
    const QString zahlen = ListText(list, {fidText, fidAnzahl}, 2);
    EXPECT_TRUE(zahlen.contains(QString("ohne Startgeld %1").arg(anzahl))) << zahlen;
    EXPECT_TRUE(CloseWindow(list));
  }
}

TEST_F(TeamImportTest, ATeamAmongSingleRunnersStaysWhole)
{
  TWKTest::Team("Die Zwei", 1, {2, 1});
  Aendern("Teiln", 1, {{"ClubNr", 1}});
  Aendern("Teiln", 2, {{"ClubNr", 2}});
  const auto vorher = Inhalt();
  for (const TExportTyp typ : {TExportTyp::CSV, TExportTyp::XML3}) {
    const auto list = Meldungen(Liste("TZRRptMldMeldungenKategorienForm", typ), "3", "Name");
    EXPECT_EQ(ListText(list, {fidMeldung}) + Ersetztes(list), "");
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Unterschied(vorher), "") << int(typ);
  }
}

TEST_F(TeamImportTest, WhatAFileCannotTellStaysAsItIs)
{
  // CSV has no Cyrillic. XML knows a team by its entry, has no gap between the addresses of a club, and its name and
  // abbreviation in one text.
  TWKTest::Team("Andere", 1, {5, 6});
  TWKTest::Team("Дружина", 1, {2, 1});
  Aendern("Teiln", 2, {{"EntryIdNr", 1}, {"ClubNr", 1}});
  Aendern("Teiln", 1, {{"EntryIdNr", 9}, {"ClubNr", 1}, {"NCKommentar1", "Нога"}});
  Aendern("Kat", 1, {{"KatTyp1", Neu("KatTyp", {{"Name", "Элита"}})}});
  Aendern("Club", 1,
          {{"Abk", "Naturfreunde"},
           {"Ort", "Wiener Neustadt"},
           {"AdressIdNr1", {}},
           {"AdressIdNr2", Neu("Adress", {{"Ort", "Berg"}, {"Name", "Moser"}})}});
  const auto vorher = Inhalt();
  const auto pruefe = [&](const QPointer<TBaseReportForm> &list) {
    EXPECT_EQ(ListText(list, {fidMeldung}) + Ersetztes(list), "");
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Unterschied(vorher), "");
  };
  pruefe(Import("TZRRptImportKategorienForm", 7020001, Export("TZRRptMldKategorienForm", 2010001), {{"Action", "3"}}));
  const QString csv = Liste("TZRRptMldMeldungenKategorienForm", TExportTyp::CSV);
  pruefe(Meldungen(csv, "3", "Name"));
  pruefe(Import("TZRRptImportTeilnehmerForm", 7040001, csv,
                {{"Action", "3"}, {"IdentField", "Name"}, {"ClubNew", "0"}, {"ClassNew", "0"}}));
  const QString xml = Liste("TZRRptMldMeldungenKategorienForm", TExportTyp::XML3);
  pruefe(Meldungen(xml, "3", "Name"));
  const QString ohneNr = ReadTextFile(xml).remove(QRegularExpression("(?<=<Organisation>)\\s*<Id>\\d+</Id>"));
  pruefe(Meldungen(Datei("ohne.xml", ohneNr.toUtf8()), "3", "Name"));
}

TEST_F(TeamImportTest, TeamsOfSeveralStagesComeBackWhole)
{
  OpenDemo(Rogaine);
  for (const int etappe : {2, 3})
    WKDaten->CheckMultiMtDB(etappe);
  WKDaten->IstEtappenAnz = 3;
  WKDaten->WriteWKCfg();
  for (const int einer : {1, 2})
    Aendern("Teiln", einer, {{"MldKen2", false}});
  const QStringList vorher = Teams();
  ASSERT_EQ(vorher.size(), 18);
  const auto list =
      Import("TZRRptMldImportForm", 2010015, Liste("TZRRptMldMeldungenKategorienMTForm", TExportTyp::XML3),
             {{"Action", "0"}, {"ClubNew", "0"}, {"UseArchive", "0"}}, "Meldungen: 39");
  EXPECT_EQ(ListText(list, {fidMeldung}), "");
  EXPECT_EQ(Teams(), vorher);
}

TEST_F(TeamImportTest, TwoTeamsOfOneNameStayTwo)
{
  const QByteArray kopf = "<Name>Die Zwei</Name>",
                   liste = Liste(Team(kopf, {"Berger-Z", "Huber-Z"}) + Team(kopf, {"Moser-Z", "Roth-Z"}));
  const QStringList erwartet{"Die Zwei: Berger-Z* Huber-Z", "Die Zwei: Moser-Z* Roth-Z"};
  for (const QByteArray &datei : {liste, liste, Liste(Team(kopf, {"Moser-Z", "Roth-Z"}) + Team(kopf, {"Berger-Z"}))}) {
    EXPECT_TRUE(CloseWindow(Meldungen(Datei("t.xml", datei), "3", "Name")));
    EXPECT_EQ(Teams(), erwartet);
  }
  const auto vorher = Inhalt();
  EXPECT_TRUE(CloseWindow(Meldungen(Liste("TZRRptMldMeldungenKategorienForm", TExportTyp::XML3), "3", "Name")));
  EXPECT_EQ(Unterschied(vorher), "");
}

TEST_F(TeamImportTest, WhoSeeksAPartnerComesBackWithTheVacantPlace)
{
  OpenDemo(Rogaine);
  const int leiter = 14; // of "Die Eulen"
  if (!TWKCursor("Club").Locate("ClubNr", VakantClubNr))
    Neu("Club", {{"ClubNr", VakantClubNr}, {"Ort", "Vakant"}});
  Aendern("Teiln", leiter, {{"Name", "N.N."}, {"Vorname", {}}, {"ClubNr", VakantClubNr}});
  const QStringList vorher = Teams();
  const auto list = Import("TZRRptMldImportForm", 2010015, Liste("TZRRptMldMeldungenKategorienForm", TExportTyp::CSV),
                           {{"Action", "0"}, {"ClubNew", "0"}, {"UseArchive", "0"}}, "Meldungen: 39");
  EXPECT_EQ(ListText(list, {fidMeldung}), "");
  EXPECT_EQ(Teams(), vorher);
}

TEST_F(TeamImportTest, OnlyWhoIsStoredChangesHisTeam)
{
  TWKTest::Team("Rehe", 1, {1, 2, 5});
  TWKTest::Team("Rehe", 1, {3, 4});
  const auto importiere = [this](const QString &team, const QString &name, const char *aktion) {
    QByteArray zeilen = "Tolva0001_V12;\n" + Zeile({{7, "Fremd"}, {8, "Eva"}, {27, "1"}, {54, team}, {55, name}});
    for (const int idNr : {1, 2})
      zeilen += Zeile({{7, Wert("Teiln", idNr, "Name").toString()},
                       {8, Wert("Teiln", idNr, "Vorname").toString()},
                       {27, "1"},
                       {54, team},
                       {55, name}});
    const auto list = Meldungen(Datei("t.csv", zeilen), aktion, "Name");
    const QString ersetzt = Ersetztes(list);
    EXPECT_TRUE(CloseWindow(list));
    return ersetzt;
  };
  const QString erster = Wert("Teiln", 1, "Name").toString() + " " + Wert("Teiln", 1, "Vorname").toString(),
                zweiter = Wert("Teiln", 2, "Name").toString() + " " + Wert("Teiln", 2, "Vorname").toString();
  EXPECT_EQ(importiere("1", "Hirsche", "1"), "Rehe -> Hirsche: " + erster) << "not by who was refused";
  EXPECT_EQ(importiere("1", "Rehe", "1"), "Hirsche -> Rehe: " + erster);
  EXPECT_EQ(importiere("2", "Rehe", "1"), "Rehe -> Rehe 2: " + erster + "\nRehe -> Rehe 2: " + zweiter);
}

TEST_F(TeamImportTest, WhomTheOrganiserPutsIntoATeamStaysThere)
{
  const auto amTisch = [](int idNr, int team) {
    const auto form = OpenWindow<TTolvaMldTeilnehmerForm>();
    TTable &teiln = *form->WorkGrid->ActiveView()->Table();
    ASSERT_TRUE(teiln.Locate("IdNr", idNr));
    teiln.Edit();
    for (const auto &[feld, wert] :
         {std::pair("TeamIdNr", team), {"StartNr", 900 + idNr}, {"ClubNr", 1}, {"Start1", 6000}})
      teiln.Set(feld, wert);
    Click(form->miPost);
    EXPECT_TRUE(CloseWindow(form));
  };
  const auto laeufer = [](const QByteArray &name) {
    return "<TeamEntryPerson><Person><Id>" + name + "</Id><Name><Family>" + name +
           "</Family><Given>X</Given></Name></Person></TeamEntryPerson>";
  };
  for (const QByteArray id : {"", "<Id>7</Id>"})
    for (const char *ident : {"Name", "DBIdNr", "EntryIdNr"}) {
      if (id.isEmpty() && QByteArray(ident) == "EntryIdNr")
        continue;
      SCOPED_TRACE(id.toStdString() + ident);
      const QString datei = Datei("t.xml", Liste("<TeamEntry>" + id + "<Name>Raben</Name>" + laeufer("Eins") +
                                                 laeufer("Zwei") + "<Class><Name>H45</Name></Class></TeamEntry>"));
      EXPECT_TRUE(CloseWindow(Meldungen(datei, "3", ident)));
      const int gast = Teiln("Tim Gast", 3, {}, {{"StartNr", 901}}), team = TWKTest::Team("Am Tisch", 3, {gast});
      amTisch(IdNr("Eins"), team);
      const QStringList erwartet{"Raben: Zwei*", "Am Tisch: Eins Gast*"};
      EXPECT_EQ(Teams(), erwartet);
      const auto vorher = Inhalt();
      const auto list = Meldungen(datei, "3", ident);
      EXPECT_TRUE(LogText(list).contains("Raben: Eins X")) << LogText(list);
      EXPECT_TRUE(CloseWindow(list));
      EXPECT_EQ(Teams(), erwartet);
      EXPECT_EQ(Unterschied(vorher), "");
      // In our own list he arranges them anew, and they stay there, too.
      const QString raben = ";1;\"Raben\"", tisch = ";2;\"Am Tisch\"";
      QStringList zeilen = ReadLines(Liste("TZRRptMldMeldungenKategorienForm", TExportTyp::CSV));
      for (QString &zeile : zeilen)
        if (zeile.contains("\"Eins\""))
          zeile.replace(tisch, raben);
        else if (zeile.contains("\"Zwei\""))
          zeile.replace(raben, tisch);
      for (const QString &liste : {Datei("t.csv", zeilen.join('\n').toUtf8()), datei}) {
        const auto protokoll = Meldungen(liste, "3", liste == datei ? ident : "Name");
        EXPECT_TRUE(LogText(protokoll).contains(liste == datei ? "Raben: Zwei X" : "Raben: Eins X"))
            << LogText(protokoll);
        EXPECT_TRUE(CloseWindow(protokoll));
        EXPECT_EQ(Teams(), QStringList({"Raben: Eins*", "Am Tisch: Zwei Gast*"}));
      }
      OpenDemo(Score);
    }
}

TEST_F(TeamImportTest, AReplacedMemberStaysAndTheProtocolNamesHim)
{
  const QByteArray kopf = "<Name>Eins</Name>";
  EXPECT_TRUE(CloseWindow(Meldungen(Datei("t.xml", Liste(Team(kopf, {"Berger-C", "Huber-C"}))), "3", "Name")));
  const auto list = Meldungen(Datei("t.xml", Liste(Team(kopf, {"Berger-C", "Ott-C"}))), "3", "Name");
  EXPECT_EQ(Teams(), QStringList("Eins: Berger-C* Huber-C Ott-C"));
  EXPECT_TRUE(LogText(list).contains("Eins: Huber-C X")) << LogText(list);
}

TEST_F(TeamImportTest, WhoComesToATeamStartsWithIt)
{
  AppCfg->MldCalcStart = AppCfg->MldCalcStartVorn = true;
  Aendern("Kat", 3, {{"StartZ11", 60 * ZeitMinute}, {"StartInt1", ZeitMinute}});
  const auto importiere = [&](const QByteArray &entries) {
    const auto list = Meldungen(Datei("t.xml", Liste(entries)), "3", "Name");
    EXPECT_EQ(ListText(list, {fidMeldung}), "");
    EXPECT_TRUE(CloseWindow(list));
  };
  const QByteArray eins = "<Name>Eins</Name>", zwei = "<Name>Zwei</Name>";
  importiere(Team(eins, {"Berger-S", "Huber-S"}) + Team(zwei, {"Moser-S", "Roth-S"}));
  const auto start = [&](int idNr) { return Wert("Teiln", idNr, "Start1").toInt(); };
  EXPECT_EQ(start(62), start(61));
  EXPECT_EQ(start(63), start(61) - ZeitMinute);
  EXPECT_EQ(start(64), start(63));
  for (int idNr = 61; idNr <= 64; ++idNr)
    Aendern("Teiln", idNr, {{"StartNr", idNr <= 62 ? 701 : 702}});
  // Two days later Huber has changed his team, and somebody is new.
  importiere(Team(eins, {"Berger-S", "Neu-S"}) + Team(zwei, {"Moser-S", "Roth-S", "Huber-S"}));
  EXPECT_EQ(Wert("Teiln", 65, "StartNr"), 701);
  EXPECT_EQ(start(65), start(61));
  EXPECT_EQ(Wert("Teiln", 62, "StartNr"), 702);
  EXPECT_EQ(start(62), start(63));
}

TEST_F(TeamImportTest, WhoNamesAPartnerRunsWithHim)
{
  const QByteArray wunsch = "<StartTimeAllocationRequest type='GroupedWith'><Person><Id>P1</Id></Person>"
                            "</StartTimeAllocationRequest>";
  const auto list =
      Meldungen(Datei("p.xml", Liste(Person("P1", "Berger-B", "H45") + Person("P2", "Huber-B", "H45", wunsch) +
                                     Person("P3", "Roth-B", "H19", wunsch))
                                   .replace("<EntryList", "<EntryList creator='Eventor'")),
                "3");
  EXPECT_TRUE(ListText(list, {fidMeldung}).endsWith("Team: Kategoriennr. falsch")) << ListText(list, {fidMeldung});
  ASSERT_EQ(Teams().size(), 1);
  EXPECT_TRUE(Teams()[0].endsWith("Huber-B: Berger-B* Huber-B")) << Teams()[0];
}
