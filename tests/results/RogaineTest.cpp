/*
 * Tests a score event for pairs, in which a team is placed in its own class and also in the others
 * that its age and sex fit. SetUp makes twelve classes, four types for each of three letters, all
 * on one course with one scoring rule, and keeps their ids in Klassen. The tests enter teams with
 * Paar, open the result list and compare its lines with places and points worked out by hand. What
 * a list shall tell has to be stored before it is opened or refreshed.
 */
#include "Abgleich.h"
#include "ErgebnisTest.h"

namespace {

class RogaineTest : public TErgebnisTest
{
protected:
  void SetUp() override
  {
    TErgebnisTest::SetUp();
    SetWKArt(2);
    Neu("KatTyp", {{"IdNr", 2}, {"Name", "Junioren"}});
    for (const auto &[letter, maennlich] : TWerte{{"M", true}, {"W", false}, {"X", QVariant()}}) {
      Klasse(letter + "SV", maennlich, 4, 55, 99);
      Klasse(letter + "O", maennlich, 1, 0, 99);
      Klasse(letter + "J", maennlich, 2, 0, 20);
      Klasse(letter + "V", maennlich, 3, 40, 99);
    }
  }
  void Klasse(const QString &kurz, const QVariant &maennlich, int typ, int von, int bis)
  {
    Klassen[kurz] =
        Kat(kurz, Lang + TWerte{{"Maennlich", maennlich}, {"KatTyp1", typ}, {"AlterVon", von}, {"AlterBis", bis}});
  }
  // The slower member sets the time of the team: A needs 1:00:00, just the limit, so there is
  // neither penalty nor bonus and the score is the plain sum of the controls, as 40 + 30 = 70 for
  // "34 33". The extra values go to A alone.
  void Paar(const QString &name, const QString &kat, const QString &stempel, const TWerte &werte = {})
  {
    const int katNr = Klassen[kat];
    Team(name, katNr,
         {Laeufer(name + " A", katNr, Berg, stempel, "1:00:00", werte),
          Laeufer("Mit B", katNr, Berg, stempel, "0:59:00")});
  }

  QHash<QString, int> Klassen;
};

TEST_F(RogaineTest, ATeamCountsInEveryClassThatItIsOldEnoughFor)
{
  Paar("Offen", "MO", "34 33");
  Paar("Alt", "MSV", "31 32 33 34");
  Paar("Jung", "MJ", "31");
  Paar("Reif", "MV", "31 32 34");
  Paar("Frauen", "WV", "32 33 34");
  Paar("Raus", "XV", "34", {{"NCKen1", ncDisqualifiziert}});
  Script.Expect("Anzahl der Platz-Spalten"); // five columns for four types, told once
  Open("Rogaine", 5500035);
  Click(List->miRefresh);
  // Equal scores share a place and the next one is skipped: with 70 each, Offen and Reif are third
  // and Jung is fifth. Within MO the scores 100, 70, 70 and 10 give 1, 2, 2 and 4 in the same way.
  EXPECT_EQ(Text({fidPlatz, fidMannschaft, fidScoreErgebnis, fidKatPlatz}).replace('\1', '*'),
            "1 Alt 100 *MO:1 *MV:1 *MSV:1, 2 Frauen 90 *WO:1 *WV:1, 3 Offen 70 *MO:2, 3 Reif 70 *MO:2 *MV:2, "
            "5 Jung 10 MO:4 *MJ:1, Raus Disqu");
  const TRptLabelListe &columns = List->ReportWriter.RptLabelListe[1];
  EXPECT_EQ(columns[columns.GetRptColumnIndex(fidKatPlatz, 4)].Caption, "Junioren");
  // The key is the entry of the first member; a pair takes two ids, so the keys go up by two.
  const QMap<int, TSoll> soll{
      {1, {"Offen", "3", "", 70, 70, 0, "1:00:00"}},  {3, {"Alt", "1", "", 100, 100, 0, "1:00:00"}},
      {5, {"Jung", "5", "", 10, 10, 0, "1:00:00"}},   {7, {"Reif", "3", "", 70, 70, 0, "1:00:00"}},
      {9, {"Frauen", "2", "", 90, 90, 0, "1:00:00"}}, {11, {"Raus", "", "Disqu", 40, 40, 0, "1:00:00"}}};
  const auto abgleich = [&] { return TAbgleich{List, soll, Folder("Out")}.CheckAll(); };
  const QList<int> gesamt = abgleich();
  EXPECT_FALSE(List->ReportWriter.AllowXML3);

  Choose("fld_AnzTypkeinOW");
  EXPECT_EQ(abgleich(), gesamt.first(5));
  Open("Bahnen", 5500013);
  EXPECT_EQ(abgleich(), gesamt);

  // With its class annulled, Alt loses its place and no longer stands before the others in MO:
  // Offen and Reif move up from 2 to 1, Jung from 4 to 3.
  Aendern("Kat", Klassen["MSV"], {{"EtOK1", false}});
  Script.Expect("Anzahl der Platz-Spalten");
  Open("Rogaine", 5500035);
  EXPECT_EQ(Text({fidPlatz, fidMannschaft, fidKatPlatz}).remove('\1'),
            "Alt, 1 Frauen WO:1 WV:1, 2 Offen MO:1, 2 Reif MO:1 MV:1, 4 Jung MO:3 MJ:1");
}

// The best men's team is a veteran one. Who reads out the winners must know which list has which title.
TEST_F(RogaineTest, ResultAndPrizeListSayInTheirHeadsHowTheyCount)
{
  Paar("Offen", "MO", "34 33");
  Paar("Reif", "MV", "31 32 33 34");
  for (const char *kat : {"MO", "MV"})
    Aendern("Kat", Klassen[kat], {{"PreisAnz1", 1}});
  Script.Expect("Anzahl der Platz-Spalten");
  Open("Rogaine", 5500035);
  EXPECT_EQ(List->ReportWriter.ListTitel, "Rogaining Gesamtergebnis - jedes Team in allen Kategorien seines Alters");
  EXPECT_EQ(Text({fidMannschaft, fidKatPlatz}).remove('\1'), "Reif MO:1 MV:1, Offen MO:2");
  TakePicture(*List, "Rogaine_Kopf");
  const auto preise = OpenList("TTolvaRptZielPreiseForm", 5160001);
  EXPECT_TRUE(preise->ReportWriter.ListTitel.endsWith(" - jedes Team nur in seiner Kategorie"));
  // Offen is only second in MO above, but wins here, since Reif counts in MV alone.
  EXPECT_EQ(ListText(preise, {fidPlatz, fidMannschaft}), "1 Offen\n1 Reif");
  TakePicture(*preise, "Preise_Kopf");
}

TEST_F(RogaineTest, FaultyClassesAreNamedInPlaceOfTheResult)
{
  Paar("Offen", "MO", "34 33");
  const struct {
    QString Kat, Feld;
    QVariant Wert;
    QString Fehler;
    int Zeilen;
  } cases[] = {
      {"WJ", "AlterBis", 40, "Fehler in Junioren-Kategorie", 4},
      {"WO", "AlterBis", 30, "Mehrere Junioren-Kategorien gefunden\n***** Fehler in Offener Kategorie", 4},
      {"XV", "AlterVon", 0, "Mehrere Offene Kategorien gefunden", 4},
      {"MV", "KatTyp1", 1, "Gleicher Kategorientyp mehrfach verwendet", 12},
      {"XSV", "BahnNr1", QVariant(), "Unterschiedliche Kategorientypen gefunden", 11},
  };
  for (const auto &c : cases) {
    // The right value is kept and put back at the end of the round, else the next case would meet
    // two faults at once.
    const QVariant richtig = Wert("Kat", Klassen[c.Kat], c.Feld);
    Aendern("Kat", Klassen[c.Kat], {{c.Feld, c.Wert}});
    Open("Rogaine", 5500035);
    EXPECT_TRUE(LogText(List).startsWith("\1### Kategorien-Definitionen fehlerhaft:   Lang"));
    EXPECT_TRUE(LogText(List).contains("***** " + c.Fehler)) << LogText(List);
    EXPECT_EQ(ListShape(List).count('2'), c.Zeilen) << c.Fehler;
    EXPECT_EQ(Text({fidName}), "");
    Aendern("Kat", Klassen[c.Kat], {{c.Feld, richtig}});
  }
  // Seven types beside the four of SetUp make eleven columns, one more than allowed. The growing
  // size of Klassen gives each new class a name of its own.
  for (int typ = 5; typ <= 11; ++typ)
    for (const QVariant &maennlich : {QVariant(true), QVariant(false), QVariant()})
      Klasse(QString("S%1").arg(Klassen.size()), maennlich, typ, 60 + typ, 99);
  Click(List->miRefresh);
  EXPECT_TRUE(LogText(List).contains("***** Zuviele Spalten im Ergebnis, max. 10 erlaubt: 11"));
}

} // namespace
