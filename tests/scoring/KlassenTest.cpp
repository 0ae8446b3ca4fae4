// Points and places of the classes that were worked out by hand.

#include "kit/VonHandTest.h"
#include "scoring/ScoreAuswertung.h"

namespace {

class KlassenTest : public TVonHandTest
{
protected:
  // "points+bonus=result place", as a list would show it
  QStringList Ergebnisse(const QList<int> &entries)
  {
    TTable kat = WKDaten->CreateWKTable("Kat"), teiln = WKDaten->CreateWKTable("Teiln"), plaetze;
    plaetze.BindList({"Platz", {{"IdNr"}, {"Pl1"}}, {{"", "IdNr", true}}});
    const TOpenDBTables open(kat, teiln, plaetze);
    WKDaten->RechneTagesErgebnisse(kat, teiln, 1, plaetze);
    TScoreAuswertung auswertung(1);
    QStringList lines;
    for (const int idNr : entries) {
      EXPECT_TRUE(teiln.Locate("IdNr", idNr) && plaetze.Locate("IdNr", idNr)) << idNr;
      const bool isRead = auswertung.Evaluate(teiln);
      const TScoreChipSatz &satz = auswertung.Satz;
      lines += (isRead ? QString("%1%2%3=%4")
                             .arg(satz.ScorePunkte)
                             .arg(satz.ScoreStrafe < 0 ? "" : "+")
                             .arg(satz.ScoreStrafe)
                             .arg(satz.ScoreErgebnis)
                       : QString("-")) +
               " " + (plaetze.IsNull("Pl1") ? "-" : plaetze.Str("Pl1"));
    }
    return lines;
  }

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
