// Courses in order: the check of the punches, run times, split times, and how they are shown.
#include "kit/ChipTest.h"
#include "scoring/EtappenTabellen.h"
#include "scoring/VoidedLegs.h"

namespace {

class BahnTest : public TChipTest
{
protected:
  static QList<int> Codes(const QString &text)
  {
    QList<int> codes;
    for (const QString &code : text.split(' ', Qt::SkipEmptyParts))
      codes += code.toInt();
    return codes;
  }

  // A read-out on a course whose part behind "|" may be visited in any order.
  static TChipSatz Satz(const QString &bahn, const QString &stempel)
  {
    TChipSatz satz(TChipSatzCfg(1), 7);
    satz.ChipVersion = 8;
    satz.Sollposten = Codes(bahn.section('|', 0, 0));
    satz.ScoreSollposten = Codes(bahn.section('|', 1));
    satz.CCTyp = bahn.contains('|');
    satz.ReservePosten.AddObject(31, 131);
    satz.Stempel = Stempel(stempel);
    satz.SetStartZiel(0, Zeit("1:00:00"));
    return satz;
  }

  // "1:31@1:00": position, code, time
  static QString Text(const TChipSatz &satz, const QList<TTeilnStempel> &list)
  {
    QStringList texts;
    for (const TTeilnStempel &stempel : list)
      texts += QString("%1:%2@%3").arg(stempel.PNr).arg(stempel.CodeNr).arg(satz.StempelZeitStr(stempel.CodeZeit));
    return texts.join(' ');
  }
};

TEST_F(BahnTest, FindsThePunchOfEachControl)
{
  const struct {
    QString Bahn, Stempel;
    QList<int> PNr;
    bool IsOK;
  } cases[] = {
      {"31 32 33", "31 34 32 33", {1, 0, 2, 3}, true},
      {"31 32 33", "31 33 32", {1, 0, 2}, false},
      {"31 32 33", "31 32 31 32 33", {1, 2, 0, 0, 3}, true},
      {"31 32", "131 32", {1, 2}, true},
      {"31 32", "", {}, false},
      {"", "31", {0}, true},
      {"31 32 31 33", "31 32 31 31 33", {1, 2, 0, 3, 4}, true},
      {"31 31 32", "31 31 32", {1, 2, 3}, true},
      {"31 32 31 33 31 34", "31 32 31 33 31 34", {1, 2, 3, 4, 5, 6}, true},
      {"31 32 31 33 31 34", "31 32 33 31 34", {1, 2, 4, 5, 6}, false},
      {"31 32|50 60", "31 60 32 50", {1, 202, 2, 201}, true},
      {"32|31 131", "32 131 31", {1, 202, 201}, true}, // 131 stands for both
      {"32|31 131", "32 131 131", {1, 202, 202}, false},
      {"31 32|50 60", "31 32 50", {1, 2, 201}, false},
      {"31 32|50 60", "50 60 32 31", {201, 202, 0, 1}, false},
      {"|50 60", "60 50", {202, 201}, true},
  };
  for (const auto &[bahn, stempel, pNr, isOK] : cases) {
    TChipSatz satz = Satz(bahn, stempel);
    EXPECT_EQ(satz.CheckCode(), isOK) << bahn << " / " << stempel;
    EXPECT_EQ(satz.IsFehlstempel, !isOK);
    QList<int> positions;
    for (const TTeilnStempel &punch : satz.Stempel)
      positions += punch.PNr;
    EXPECT_EQ(positions, pNr) << bahn << " / " << stempel;
  }
  TChipSatz hidden = Satz("31 32", "31 32");
  hidden.HiddenCodeMode = true;
  EXPECT_FALSE(hidden.CheckCode());
  hidden.Stempel[0].CodeNr = 131;
  EXPECT_TRUE(hidden.CheckCode());
}

TEST_F(BahnTest, ManyMissingControlsAreGivingUp)
{
  const QString ten = "31 32 33 34 35 36 37 38 39 40";
  const struct {
    QString Stempel;
    bool IsFehlAufg;
  } cases[] = {
      {"31 32 33 34 35", true},
      {"31 32 33 34 35 36", false},
      {"31 36 37 38 39 40", true},
      {"31 35 36 37 38 39 40", false},
      {"", true},
      {"99", false},
      {ten, false},
  };
  for (const auto &[stempel, isFehlAufg] : cases) {
    TChipSatz satz = Satz(ten, stempel);
    satz.CheckCode();
    EXPECT_EQ(satz.IsFehlAufg(), isFehlAufg) << stempel;
  }
  TChipSatz offen = Satz("31 32 33", "32 31");
  offen.CheckCode();
  EXPECT_TRUE(offen.CheckCodeOffen()); // in any order, and the last one is not asked for
}

TEST_F(BahnTest, MissingControlsAreListedOrPutIn)
{
  TChipSatz satz = Satz("31 32 33|50", "31 33");
  satz.CheckCode();
  satz.InsertFehlendeCodes();
  EXPECT_EQ(satz.FehlCodeNrStr(0) + " " + satz.FehlCodeNrStr(1), "32 50");
  satz.RemoveFehlendeCodes();
  satz.IncludeFehlendeCodes();
  EXPECT_EQ(Text(satz, satz.Stempel), "1:31@1:00 2:32@ 3:33@2:00");
  EXPECT_EQ(satz.FehlCodeNrStr(0) + satz.FehlCodeNrStr(1), "50");
  satz.RemoveFehlendeCodes();
  EXPECT_EQ(satz.Stempel.size(), 2);
}

TEST_F(BahnTest, RunTimesAndSplitTimes)
{
  const struct {
    QString Bahn, Stempel, Zeiten, Weitere, TeilZeiten;
  } cases[] = {
      {"31 32 33", "31@2:00 45@3:00 33@5:00", "1:31@2:00 2:32@----- 3:33@5:00", "1:45@3:00",
       "0:31@2:00 0:32@ 0:33@3:00 0:0@55:00"},
      {"31 32", "31@2:00 31@2:10 32@3:00", "1:31@2:00 2:32@3:00", "", "0:31@2:00 0:32@1:00 0:0@57:00"},
      {"31 32", "45@1:00 31@2:00 32@3:00 32@3:10", "1:31@2:00 2:32@3:00", "255:45@1:00 2:32@3:10",
       "0:31@2:00 0:32@1:00 0:0@57:00"},
      {"31|50 60", "60@1:00 45@2:00 31@3:00", "202:60@1:00 1:31@3:00 201:50@-----", "0:45@2:00",
       "0:60@1:00 0:31@2:00 0:50@ 0:0@57:00"},
  };
  for (const auto &[bahn, stempel, zeiten, weitere, teilZeiten] : cases) {
    TChipSatz satz = Satz(bahn, stempel);
    satz.CheckCode();
    satz.CalcErgStempel();
    EXPECT_EQ(Text(satz, satz.Stempel), zeiten);
    EXPECT_EQ(Text(satz, satz.FehlendeStempel), weitere);
    EXPECT_EQ(Text(satz, satz.TeilZeiten), teilZeiten);
    EXPECT_EQ(satz.Ziel, Zeit("1:00:00"));
  }
  TChipSatz early = Satz("31", "31@9:58");
  early.SetStartZiel(Zeit("10:00"), Zeit("1:00:00"));
  early.CheckCode();
  early.CalcErgStempel();
  EXPECT_EQ(early.CodeZeitStr(0), "0.00");
}

TEST_F(BahnTest, VoidedLegsAreTakenOut)
{
  const int he = 1, da = 2;
  const struct {
    int CodeNr1, CodeNr2;
    QString Limit, Stempel, Zeit;
  } cases[] = {
      {31, 32, "2:00", "31@1:00 32@4:00 45@9:00", "2:00"},
      {31, 32, "2:00", "31@1:00 32@2:00 45@9:00", "1:00"},
      {31, 32, "", "31@1:00 32@4:00 45@9:00", "3:00"},
      {VoidedStart, 31, "0:10", "31@1:00 32@4:00 45@9:00", "1:00"},
      {45, VoidedZiel, "1:00", "31@1:00 32@4:00 45@9:00", "1:00"},
      {31, 32, "", "31@1:00 45@9:00", "0:00"},
      {32, 31, "", "31@1:00 32@4:00 45@9:00", "0:00"},
  };
  for (const auto &[from, to, limit, stempel, zeit] : cases) {
    TVoidedLegsList legs;
    legs.AddObject({1, from, to, false, Zeit(limit), TArray1<int, 5>(he)});
    for (const int katNr : {he, da}) {
      TChipSatz satz = Satz("31 32 45", stempel);
      satz.CheckCode();
      satz.CalcErgStempel();
      EXPECT_EQ(satz.GetVoidedTime(legs, katNr), katNr == he ? Zeit(zeit) : 0) << from << " " << stempel;
    }
  }

  EXPECT_FALSE(HasVoidedLegs(1));
  Neu("VoidLeg1", {{"CodeNr1", 45}, {"CodeNr2", VoidedZiel}, {"VoidedLimit", Zeit("1:00")}});
  Neu("VoidLeg1", {{"CodeNr1", 32}, {"CodeNr2", 31}});
  Neu("VoidLeg1", {{"CodeNr1", 31}, {"CodeNr2", 32}, {"AllVoided", false}, {"KatNr1", da}, {"KatNr2", he}});
  Neu("VoidLeg1", {{"CodeNr1", VoidedStart}, {"CodeNr2", 31}});
  EXPECT_TRUE(HasVoidedLegs(1));
  TVoidedLegsList legs;
  legs.ReadfromDB(1);
  EXPECT_EQ(legs.GetVoidedKatStr(he, {31, 32, 45}), "Ann. Teilstr.: S_Startpunch-31, 31-32, 45-Z_Finishpunch(1:00)");
  EXPECT_EQ(legs.GetVoidedKatStr(3, {32, 31, 33}), "Ann. Teilstr.: 32-31");
}

// --- courses in tables

TEST_F(BahnTest, ReadsTheCourseOfTheClassOrTheRunner)
{
  QList<int> lang;
  for (int i = 0; i < 130; ++i)
    lang += 31 + i;
  const int kurz = Bahn("Kurz", {31, 32, 50, 60}, 1, {{"CodeCheckTyp", 1}, {"PNrEnde1", 32}, {"BahnKm", 4.5}}),
            ohneTeiler = Bahn("Frei", {31, 32}, 1, {{"CodeCheckTyp", 1}, {"PNrEnde1", 99}}), weit = Bahn("Lang", lang);
  Neu("PosReserv1", {{"CodeNr", 31}, {"ReserveCodeNr", 131}});
  Neu("PosReserv1", {{"CodeNr", 32}}); // not complete yet
  const struct {
    TWerte Kat, Teiln;
    QList<int> Soll, Frei;
  } cases[] = {
      {{{"BahnNr1", kurz}}, {{"BahnNr1", weit}}, {31, 32}, {50, 60}},
      {{{"BahnNr1", kurz}, {"BahnIndividuell1", true}}, {{"BahnNr1", weit}}, lang, {}},
      {{{"BahnNr1", ohneTeiler}}, {}, {}, {31, 32}},
      {{{"BahnNr1", 77}}, {}, {}, {}},
      {{}, {}, {}, {}},
  };
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  for (const auto &[kat, werte, soll, frei] : cases) {
    const int idNr = Teiln("A B", Kat(QString::number(teiln.RecordCount()), kat), 0, werte);
    TEtappenTabellen tabellen(1);
    ASSERT_TRUE(teiln.Locate("IdNr", idNr));
    TChipSatz satz = Satz("1 2 3", "31");
    satz.CalcSollPosten(teiln, tabellen);
    EXPECT_EQ(satz.Sollposten, soll);
    EXPECT_EQ(satz.ScoreSollposten, frei);
    EXPECT_EQ(satz.ReservePosten.size(), 1);
  }
}

TEST_F(BahnTest, WritesTheControlsOfACourse)
{
  const int bahn = Bahn("Lang", {31});
  TTable bahnen = WKDaten->CreateWKTable("Bahnen1");
  OpenDBTable(bahnen);
  for (const int count : {200, 65, 64, 0}) {
    QList<int> codes;
    for (int i = 0; i < count; ++i)
      codes += 31 + i;
    TChipSatz::WriteZRBahnPostenToDB(bahn, bahnen, codes);
    EXPECT_EQ(TChipSatz::ReadZRBahnPostenFromDB(bahn, bahnen), codes.mid(0, 192));
    EXPECT_EQ(bahnen.RecordCount(), count == 200 ? 3 : count == 65 ? 2 : 1);
    if (count > 64) {
      EXPECT_TRUE(bahnen.Locate("Bez", QString::number(bahn) + ": 65 - 128"));
    }
  }
  Script.Expect("Datenbank inkonsistent");
  EXPECT_THROW(TChipSatz::WriteZRBahnPostenToDB(99, bahnen, {31}), TAbort);
}

// --- texts

TEST_F(BahnTest, ShowsPunchesAsTexts)
{
  TChipSatz satz = Satz("31 32", "31@2:00 32@3:00");
  satz.StartStempel.CodeZeit = 0;
  satz.ZielStempel.CodeZeit = Zeit("5:00");
  EXPECT_EQ(satz.LoadExportCSV(), "0:00;5:00;31;2:00;32;3:00;");
  satz.Stempel = {{3, 45, 100}, {203, 45, 100}, {0, 45, 100}};
  const auto texts = [&] { return QStringList{satz.CodeNrStrPNr(0), satz.CodeNrStrPNr(1), satz.CodeNrStrPNr(2)}; };
  EXPECT_EQ(texts(), QStringList({"3(45)", "#(45)", "45"}));
  satz.CCTyp = 10;
  EXPECT_EQ(texts(), QStringList({"C(45)", "45", "45"}));
  EXPECT_EQ(satz.CodeNrStrPNr(3), "");

  for (const int version : {1, 5, 8}) { // the event counts from 15:00
    satz.ChipVersion = version;
    satz.Nullzeit = Zeit("15:00:00");
    satz.RptZeitAbsolut = true;
    EXPECT_EQ(satz.StempelZeitStr(Zeit("1:10:00")), "16:10:00");
    TChipSatz copy(TChipSatzCfg(1));
    copy.Clone(satz);
    copy.RptZeitAbsolut = true;
    EXPECT_EQ(copy.StempelZeitStr(Zeit("1:10:00")), "16:10:00");
  }
}

TEST_F(BahnTest, SplitTimesAsXML)
{
  TChipSatz satz = Satz("31 32", "31@2:00");
  satz.CheckCode();
  satz.CalcErgStempel();
  EXPECT_EQ(satz.LoadExportXMLV3().split("\r\n"),
            QStringList({"<SplitTime>", "<ControlCode>31</ControlCode>", "<Time>120</Time>", "</SplitTime>",
                         "<SplitTime status=\"Missing\">", "<ControlCode>32</ControlCode>", "</SplitTime>", ""}));
  EXPECT_EQ(satz.LoadExportXML().split("\r\n").mid(0, 4),
            QStringList(
                {"<SplitTime sequence=\"1\">", "<ControlCode>31</ControlCode>", "<Time>2:00</Time>", "</SplitTime>"}));
}

TEST_F(BahnTest, MissingControlsArePutInOnceHoweverOftenItIsChecked)
{
  TChipSatz satz = Satz("31 32 33", "31@2:00 45@3:00 33@5:00 99@6:00");
  for (int i = 0; i < 2; ++i) {
    satz.RemoveFehlendeCodes();
    satz.CheckCodeNachTyp();
    satz.IncludeFehlendeCodes();
    EXPECT_EQ(Text(satz, satz.Stempel), "1:31@2:00 0:45@3:00 2:32@ 3:33@5:00 0:99@6:00");
  }
}

} // namespace

TEST(ReservePostenTest, AreSortedAndFoundInOneDirection)
{
  TReservePostenListe liste;
  liste.AddObject(45, 145);
  liste.AddObject(31, 132);
  liste.AddObject(31, 131);
  liste.SortList();
  EXPECT_EQ(liste.first().ResCodeNr, 131);
}
