/*
 * Checks how results become places and how a card that was read becomes stored times. A list is
 * sorted first and then numbered, because the places come back in the order the list has at that
 * moment; Rangieren ranks an unsorted group and adds rows and counts. The last test runs from the
 * raw card through TScoreAuswertung into the Teiln table, with starts on both sides of the zero
 * time.
 */
#include "kit/ChipTest.h"
#include "scoring/ScoreAuswertung.h"

namespace {

class PlaetzeTest : public TChipTest
{
protected:
  PlaetzeTest()
      : TChipTest(2)
  {
  }
};

TEST_F(PlaetzeTest, MostPointsThenShortestTime)
{
  // An entry holds IdNr, time, state and points. In the first row 5000 is the fastest time but
  // comes last with 280 points against 300; the two at 5500 share place 1, so 5800 gets place 3.
  // An entry with place 0 uses up no place: the last row goes 1, 0, 2, 2.
  const struct {
    QList<TScoreZeit> Eintraege; // the number tells the place in the list
    QList<int> Plaetze;
  } cases[] = {
      {{{1, 5500, 0, 300}, {2, 5500, 0, 300}, {4, 5000, 0, 280}, {3, 5800, 0, 300}}, {1, 1, 3, 4}},
      {{{2, 5500, 4, 300}, {1, 5000, 0, 0}}, {1, 0}},          // disqualified
      {{{1, KeineZeit, 0, 300}, {2, 5500, 0, 200}}, {0, 1}},   // still running: the others have their places
      {{{3, 1, 1, 9}, {1, 1, 3, 0}, {2, 1, 4, 9}}, {0, 0, 0}}, // in the order of their states
      {{{2, 5500, 10, 300}, {1, 5600, 7, 100}, {3, 5400, 10, 200}}, {0, 0, 0}}, // states of one rank
      {{{1, 5500, 0, 300}, {2, KeineZeit, 0, 300}, {3, 5500, 0, 200}, {4, 5500, 0, 200}}, {1, 0, 2, 2}},
  };
  for (const auto &[eintraege, plaetze] : cases) {
    TScoreZeitListe liste;
    for (const TScoreZeit &eintrag : eintraege)
      liste.append(eintrag);
    liste.SortList();
    for (int i = 0; i < liste.size(); ++i)
      EXPECT_EQ(liste[i].IdNr, i + 1);
    EXPECT_EQ(liste.CalcPlaetze(), plaetze);
  }
}

TEST_F(PlaetzeTest, RowsAndCountsOfAGroup)
{
  const QList<TErgebnis> ergebnisse = {{{5, 5000, ncAufgegeben, 90}}, {{4, 5000, ncOK, 10}},
                                       {{3, 5000, ncOK, 50}},         {{2, 5000, ncOK, 50}},
                                       {{1, 5000, ncOK, 60}},         {{6, KeineZeit, ncNichtAngetreten, 0}},
                                       {{7, KeineZeit, ncOK, 0}},     {{8, KeineZeit, ncOK, 0}, false}};
  // The text is IdNr:Platz for each row, then the three counts. Wieviele limits places, not rows:
  // with 2, both who share place 2 stay, which makes three rows. The counts remain 6 5 1 however
  // the rows are cut.
  const std::pair<TRangOptionen, QString> cases[] = {
      {{}, "1:1 2:2 3:2 4:4 5:0 | 6 5 1"},
      {{.Wieviele = 2}, "1:1 2:2 3:2 | 6 5 1"},
      {{.MitUnplatzierten = false}, "1:1 2:2 3:2 4:4 | 6 5 1"},
      {{.Wieviele = 4, .MitNichtAngetretenen = true}, "1:1 2:2 3:2 4:4 5:0 6:0 | 7 6 2"},
  };
  for (const auto &[optionen, expected] : cases) {
    const TRangfolge rang = Rangieren(ergebnisse, optionen);
    QString text;
    for (const TRangZeile &zeile : rang.Zeilen)
      text += QString("%1:%2 ").arg(ergebnisse[zeile.Index].IdNr).arg(zeile.Platz);
    EXPECT_EQ(text + QString("| %1 %2 %3").arg(rang.Gemeldet).arg(rang.MitErgebnis).arg(rang.OhneWertung), expected);
  }
}

// The zero time is 10:00.
TEST_F(PlaetzeTest, AStartJustBeforeTheZeroTimeCountsAsThat)
{
  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  options.PunchStartzeit = options.PunchZielzeit = true;
  options.StartpostenTyp = options.ZielpostenTyp = 0;
  options.EmitZielCodeNr[1] = 90;
  const int kat = Kat("HE", {{"EmitStartpunchKat1", true}});
  // Locate comes first because StoreSatz writes to the current record of teiln.
  const auto stored = [&](const TWerte &werte, const std::function<void(TChipSatz &)> &read) {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    OpenDBTable(teiln);
    teiln.Locate("IdNr", Teiln("A B", kat, 5, werte));
    TScoreAuswertung auswertung(1);
    read(auswertung.Satz);
    auswertung.StoreSatz(teiln);
    return QList{teiln.Int("Start1"), teiln.Int("Zeit1"), auswertung.Satz.Stempel.value(0).CodeZeit};
  };

  TSIControlCard card5;
  card5.SCVersion = 5;
  // Ten seconds before zero must become -0:10, not almost twelve hours on the 12-hour clock of
  // this card. With the finish at 50:00 the run takes 50:10.
  card5.StartStempel = {1, -1, Zeit("9:59:50")};
  card5.Posten[1] = {31, -1, Zeit("10:20:00")};
  card5.PostenZeiger = 2;
  EXPECT_EQ(stored({{"Ziel1", Zeit("50:00")}}, [&](TChipSatz &satz) { satz.ReadFromSIKarte(card5); }),
            (QList{-Zeit("0:10"), Zeit("50:10"), Zeit("20:00")}));
  card5.StartStempel.CodeZeit = Zeit("10:00:20");
  EXPECT_EQ(stored({{"Start1", -Zeit("0:30")}, {"Ziel1", Zeit("50:00")}},
                   [&](TChipSatz &satz) { satz.ReadFromSIKarte(card5); }),
            (QList{Zeit("0:20"), Zeit("49:40"), Zeit("20:00")}));

  TEmitControlCard emitCard;
  // Emit times count from the card's own start. Read at 10:52:00 with 52:01 on it, the card began
  // at 9:59:59, so the start is -0:01 and control 31 moves from 20:01 to 20:00.
  emitCard.TimeStamp = QDateTime(QDate(2026, 5, 2), QTime(10, 52));
  emitCard.Posten[1] = {0, -1, 0};
  emitCard.Posten[2] = {31, -1, Zeit("20:01")};
  emitCard.Posten[3] = {90, -1, Zeit("50:01")};
  emitCard.Posten[4] = {EmitLastCode, -1, Zeit("52:01")};
  const auto readEmit = [&](TChipSatz &satz) { satz.ReadFromECard(emitCard); };
  EXPECT_EQ(stored({}, readEmit), (QList{-Zeit("0:01"), Zeit("50:01"), Zeit("20:00")}));
  options.PunchStartzeit = false; // a mass start
  EXPECT_EQ(stored({{"Start1", 0}}, readEmit), (QList{0, Zeit("50:00"), Zeit("20:00")}));
}

} // namespace
