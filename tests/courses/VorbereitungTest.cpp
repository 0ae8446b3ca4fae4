// An organiser prepares a score event with keys and mouse, and corrects it from another computer after a card was read.

#include "BahnTest.h"
#include "chipreading/slips/Schnellwertung.h"
#include "kit/ListKit.h"
#include "kit/PdfKit.h"
#include "scoring/ScoreAuswertung.h"

namespace {

class VorbereitungTest : public TBahnTest
{
public:
  // In another process: control 60 is worth 80 in place of 30, the first class has ten minutes more, and the first
  // step of the penalty ends after two minutes.
  void Korrigiere()
  {
    Open("TTolvaBahnBahnenForm");
    Script.Expect("eine Bahn an");
    ClickItem("miBahnInsertAlle");
    NextTab();
    PressKey(Qt::Key_End, Qt::ControlModifier);
    Type(29, "Score", "80\n");
    Open("TTolvaBahnKategorienForm");
    Type(0, "ZeitLimit#", "1:40:00\n");
    Open("TTolvaBahnRegelnForm");
    NextTab();
    Type(6, "Zeit", "2:00\n");
    CloseWindow(Form);
  }

protected:
  void Lies(int idNr, const QList<int> &codes, const QString &ziel)
  {
    TSIControlCard karte;
    karte.SCVersion = 10;
    karte.SNrKarte = 8000000 + idNr;
    karte.PostenZeiger = int(codes.size());
    const int tag = WKDaten->EtappeNzDatum[1].dayOfWeek();
    for (int i = 1; i <= codes.size(); ++i)
      karte.Posten[i] = {codes[i - 1], tag, Zeit("10:00:00") + i * ZeitMinute};
    karte.ZielStempel = {2, tag, Zeit(ziel)};
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    OpenDBTable(teiln);
    ASSERT_TRUE(teiln.Locate("IdNr", idNr));
    TScoreAuswertung auswertung(1);
    auswertung.Satz.ReadFromSIKarte(karte);
    auswertung.StoreSatz(teiln);
  }

  QString Abschnitt(int idNr)
  {
    const QDir printer(Folder("Drucker"));
    UseFilePrinters(printer.path(), {"Test"});
    OnNextDialog([](QWidget &dialog) { Click(Control<QWidget>(dialog, "btn_OK")); });
    PrintAbschnitt(nullptr, idNr, 1, {});
    return PdfPages(printer.filePath(printer.entryList({"*.pdf"}).value(0))).join(' ').simplified();
  }

  void GibPostenUndBahnenEin()
  {
    Open("TTolvaBahnBahnenForm");
    NextTab();
    Keys("+");
    for (int code = 31; code <= 60; ++code) // 10, 20 and 30 points; Enter alone repeats those of the last one
      Keys(code % 10 == 1 ? QString("\t\t%1\n").arg((code / 10 - 2) * 10) : "\n");
    Keys("\033");
    TakePicture(*Form, "Posten");
    NextTab();
    Keys("+\tLang\n\tKurz");
    EditPosten([](QWidget &dialog) {
      Click(Control<QWidget>(dialog, "fld_CodeNr"));
      Keys("31\n32\n41\n51\n");
      TakePicture(dialog, "BahnPosten");
    });
    Keys("\n\033");
    ClickCell(View(), 0, "Bez");
    ClickItem("miBahnInsertAlle");
    TakePicture(*Form, "Bahnen");
  }

  // Early: 1 point a minute. Late: 2 a minute for five minutes, 5 for the next five, then 10.
  void GibRegelEin()
  {
    Open("TTolvaBahnRegelnForm");
    NextTab();
    Type(6, "Zeit", "5:00|10:00");
    TakePicture(*Form, "Zeitraster");
    Keys("\n");
    NextTab();
    Keys("+\tStandard\t\t\t\t1\t2\t5\t10\n\033");
    TakePicture(*Form, "Regeln");
  }

  void GibKategorienEin()
  {
    Script.Expect("nicht vollstaendig");
    Open("TTolvaBahnKategorienForm");
    Type(0, "BahnNr#", "La\t1:30:00\tSt\n");
    Type(1, "BahnNr#", "La\t1:00:00\tSt\n");
    Type(2, "BahnNr#", "Ku\t0:45:00\tSt\n");
    TakePicture(*Form, "Kategorien");
  }
};

const TProcessStep Korrektur("Korrektur", [](const QStringList &arguments) {
  struct TZweiter : VorbereitungTest {
    void TestBody() override {}
  } computer;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  computer.Korrigiere();
  WKDaten.reset();
  return testing::Test::HasFailure() ? 1 : 0;
});

TEST_F(VorbereitungTest, WhatWasTypedScoresAsWorkedOutByHandAlsoAfterACorrectionElsewhere)
{
  WKDaten->EtappeChipOptions[1].PunchZielzeit = true;
  WKDaten->WriteWKCfg();
  const int h19 = Kat("H19"), d19 = Kat("D19"), h14 = Kat("H14");
  GibPostenUndBahnenEin();
  GibRegelEin();
  Open("TZRBahnPosReservForm");
  Keys("+45\t145\n\033");
  TakePicture(*Form, "Ersatzposten");
  GibKategorienEin();

  EXPECT_EQ(Stored(1), Codes(31, 30));
  EXPECT_EQ(Stored(2), (QList{31, 32, 41, 51}));
  EXPECT_EQ(Dump("ScoRegel1", {"Name", "Gut1", "Strafe1", "Strafe2", "Strafe3"}), "Standard:1:2:5:10");
  ASSERT_EQ(WKDaten->GetAktNullzeit(1), 10 * ZeitStunde);
  EXPECT_EQ(Wert("Kat", h19, "ZeitLimit1"), 90 * ZeitMinute);
  EXPECT_EQ(ShownTexts(View(), "ZeitLimit#"), "1:30:00 1:00:00 0:45:00");

  const TWerte start{{"Start1", 0}};
  Lies(Teiln("Otto Spaet", h19, {}, start), {31, 145, 51, 52, 53, 60, 99}, "11:42:30");
  Lies(Teiln("Anna Frueh", d19, {}, start), {31, 41, 60, 31}, "10:52:30");
  Lies(Teiln("Tim Kurz", h14, {}, start), {31, 41, 60}, "10:45:00");
  // Otto: 10 + 20 at the reserve control + 4 x 30, 12:30 late: 5 x 2 + 5 x 5 + 3 x 10. Anna: 7 whole minutes early.
  // Tim: 60 is not on his course.
  const auto list = OpenList("TTolvaRptErgBahnenForm", 5500013);
  const auto ergebnis = [&] { return ListText(list, {fidName, fidPunkte, fidScoreStrafe, fidScoreErgebnis}); };
  EXPECT_EQ(ergebnis(), "Otto Spaet 150 -65 85\nAnna Frueh 60 +7 67\nTim Kurz 30 30");

  const auto other = TProcessStep::Start("Korrektur", {EventFolder()});
  ASSERT_TRUE(other->waitForFinished(-1));
  ASSERT_EQ(other->exitCode(), 0);
  const QString abschnitt = Abschnitt(1); // Otto is 2:30 late now: 2 x 2 + 1 x 5
  EXPECT_TRUE(abschnitt.contains(" 191 1:42:30 ")) << abschnitt;
  Click(list->miRefresh);
  EXPECT_EQ(ergebnis(), "Otto Spaet 200 -9 191\nAnna Frueh 110 +7 117\nTim Kurz 30 30");
}

} // namespace
