// Points and places of the classes that were worked out by hand.

#include "kit/Plaetze.h"
#include "kit/VonHandTest.h"

namespace {

class KlassenTest : public TVonHandTest
{
protected:
  // "points+bonus=result place", as a list would show it
  QStringList Ergebnisse(const QList<int> &entries)
  {
    // The places come from the class as a whole, so they are fetched once, before the loop. An
    // entry missing from the hash reads as 0 and is shown as "-".
    const QHash<int, int> plaetze = KlassenPlaetze();
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    const TOpenDBTables open(teiln);
    TScoreAuswertung auswertung(1);
    QStringList lines;
    for (const int idNr : entries) {
      EXPECT_TRUE(teiln.Locate("IdNr", idNr)) << idNr;
      const bool isRead = auswertung.Evaluate(teiln);
      const TScoreChipSatz &satz = auswertung.Satz;
      lines += (isRead ? QString("%1%2%3=%4")
                             .arg(satz.ScorePunkte)
                             .arg(satz.ScoreStrafe < 0 ? "" : "+")
                             .arg(satz.ScoreStrafe)
                             .arg(satz.ScoreErgebnis)
                       : QString("-")) +
               " " + (plaetze.value(idNr) > 0 ? QString::number(plaetze.value(idNr)) : "-");
    }
    return lines;
  }

  // Both lists keep the order of klasse, so a wrong line is found by its index. The Mitglieder are
  // evaluated as well, but each of their lines must end in " -": the place belongs to the entry
  // itself, not to them.
  void Check(const QList<TVonHand> &klasse)
  {
    QList<int> entries, others;
    QStringList expected;
    for (const TVonHand &entry : klasse) {
      entries += entry.IdNr;
      others += entry.Mitglieder;
      expected += entry.Ergebnis;
    }
    EXPECT_EQ(Ergebnisse(entries), expected);
    for (const QString &line : Ergebnisse(others))
      EXPECT_TRUE(line.endsWith(" -")) << line;
  }
};

TEST_F(KlassenTest, FortyRunners)
{
  const QList<TVonHand> klasse = EinzelKlasse();
  Check(klasse);
  EXPECT_EQ(Wert("Teiln", klasse[23].IdNr, "NCKen1"), ncFehlstempel); // computing places changes nothing
}

TEST_F(KlassenTest, Teams)
{
  Check(TeamKlasse());
}

} // namespace
