#include "kit/ChipTest.h"
#include "scoring/ScoreZeitListe.h"

namespace {

class PlaetzeTest : public TChipTest
{
protected:
  PlaetzeTest()
      : TChipTest(2)
  {
  }

  int Laeufer(int katNr, int zeit, const QString &stempel, int etappe = 1)
  {
    const QString et = QString::number(etappe);
    const int idNr = Teiln("A B", katNr, 5, {{"Start" + et, 0}, {"Ziel" + et, zeit}, {"Zeit" + et, zeit}});
    Auslesen(idNr, stempel, 0, etappe);
    return idNr;
  }
};

TEST_F(PlaetzeTest, MostPointsThenShortestTime)
{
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

TEST_F(PlaetzeTest, ByClassAndByCourse)
{
  Posten(1, {{31, 10}, {32, 20}});
  Posten(2, {{31, 50}});
  const int bahn = Bahn("A", {31, 32}), bahn2 = Bahn("A", {31}, 2);
  const int he = Kat("HE", {{"BahnNr1", bahn}, {"BahnNr2", bahn2}}), da = Kat("DA", {{"BahnNr1", bahn}}),
            offen = Kat("Offen", {{"BahnNr1", bahn}, {"EtOK1", false}}), ohne = Kat("Ohne");
  const int a = Laeufer(he, 5000, "31"), b = Laeufer(he, 5000, "31 32"), c = Laeufer(da, 4000, "31"),
            d = Laeufer(offen, 4000, "31 32"), e = Laeufer(ohne, 4000, "31"), f = Laeufer(he, 4000, "31", 2),
            vakant = Laeufer(he, 3000, "31 32");
  Aendern("Teiln", vakant, {{"ClubNr", 0}});

  TTable kat = WKDaten->CreateWKTable("Kat"), bahnen = WKDaten->CreateWKTable("Bahnen1"),
         teiln = WKDaten->CreateWKTable("Teiln"), plaetze;
  plaetze.BindList({"Platz", {{"IdNr"}, {"Pl1"}, {"Pl2"}}, {{"", "IdNr", true}}});
  teiln.OnFilterRecord = [](TTable &record) { return record.Int("ClubNr") != 0; };
  const TOpenDBTables open(kat, bahnen, teiln, plaetze);
  const auto platz = [&](int etappe) {
    QString text;
    for (const int idNr : {a, b, c, d, e, f, vakant})
      text += !plaetze.Locate("IdNr", idNr)                    ? "."
              : plaetze.IsNull("Pl" + QString::number(etappe)) ? "-"
                                                               : plaetze.Str("Pl" + QString::number(etappe));
    return text;
  };
  WKDaten->RechneTagesErgebnisse(kat, teiln, 0, plaetze);
  EXPECT_EQ(plaetze.RecordCount(), 0);
  WKDaten->RechneTagesErgebnisse(kat, teiln, 2, plaetze);
  EXPECT_EQ(platz(1), "211-1-."); // a class that does not count has no places
  EXPECT_EQ(platz(2), "-----1.");
  plaetze.Close();
  plaetze.Open();
  WKDaten->RechneTagesErgebnisseBahnen(bahnen, kat, teiln, 1, plaetze);
  EXPECT_EQ(platz(1), "312-.-."); // its runners do not take those of the others
}

} // namespace
