/*
 * Evaluates the entries of two demo events and compares the summary with fixed numbers. Auswerten
 * reads whichever event WKDaten holds, so OpenDemo has to switch it before the second round.
 */
#include "kit/DemoTest.h"
#include "scoring/ScoreAuswertung.h"

namespace {

class DemoEventsTest : public TDemoTest
{
protected:
  struct TStand {
    int Gelesen = 0;
    QList<int> MitStrafe, Aufgegeben;
  };
  // The column named by nummer supplies the collected numbers. MitStrafe lists each once, in order
  // of first appearance, while Aufgegeben keeps repeats: two who gave up in team 4 give {4, 4}.
  // Rows that Evaluate refuses count nowhere.
  static TStand Auswerten(const QString &nummer)
  {
    TStand stand;
    TScoreAuswertung auswertung(1);
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next()) {
      if (!auswertung.Evaluate(teiln))
        continue;
      ++stand.Gelesen;
      EXPECT_GT(auswertung.Satz.ScoreErgebnis, 0) << teiln.Int("IdNr");
      if (const int nr = teiln.Int(nummer); auswertung.Satz.ScoreStrafe < 0 && !stand.MitStrafe.contains(nr))
        stand.MitStrafe += nr;
      if (teiln.Int("NCKen1") == ncAufgegeben)
        stand.Aufgegeben += teiln.Int(nummer);
    }
    return stand;
  }
};

TEST_F(DemoEventsTest, AreWhatTheKitPromises)
{
  const TStand score = Auswerten("IdNr");
  EXPECT_EQ(Anzahl("Teiln"), 60);
  EXPECT_EQ(score.Gelesen, 40);
  EXPECT_EQ(score.MitStrafe, QList({3, 9, 21, 33, 39, 51, 57}));
  EXPECT_EQ(score.Aufgegeben, QList({5}));

  OpenDemo(Rogaine);
  const TStand rogaine = Auswerten("TeamIdNr");
  EXPECT_TRUE(WKDaten->IsRogaineWK());
  EXPECT_EQ(Anzahl("Team"), 18);
  EXPECT_EQ(rogaine.Gelesen, 39);
  EXPECT_EQ(rogaine.MitStrafe, QList({3, 9, 15}));
  EXPECT_EQ(rogaine.Aufgegeben, QList({4, 4}));
}

} // namespace
