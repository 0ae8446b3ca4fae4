#include "BahnTest.h"
#include "kit/ListKit.h"
#include "kit/PdfKit.h"

namespace {

class BahnenTest : public TBahnTest
{
protected:
  static QPoint Row(TGridView *view, int row)
  {
    return row < 0 ? QPoint(60, view->viewport()->height() - 30) : view->CellRect(row, view->Column("CodeNr")).center();
  }

  static void Drag(TGridView *from, int fromRow, TGridView *to, int toRow) // -1 = the empty area
  {
    const QPoint start = Row(from, fromRow);
    const QPoint end = from->viewport()->mapFromGlobal(to->viewport()->mapToGlobal(Row(to, toRow)));
    QTest::mousePress(from->viewport(), Qt::LeftButton, {}, start);
    for (const QPoint step : {start + QPoint(0, 30), end})
      QTest::mouseMove(from->viewport(), step);
    QTest::mouseRelease(from->viewport(), Qt::LeftButton, {}, end);
  }

  void Delete()
  {
    Script.Expect("wirklich loeschen", mrYes);
    Click(Form->miDelete);
  }
};

TEST_F(BahnenTest, ACourseOfAHundredControlsIsEditedAndPrintedWhole)
{
  Netz(Codes(101, 101));
  Open("TTolvaBahnBahnenForm");
  Keys("+");
  EditPosten([](QWidget &) { Keys(QString("\n|").repeated(100)); });
  Keys("\n\033");
  EXPECT_EQ(Stored(1), Codes(101, 100));

  EditPosten([](QWidget &dialog) { // the last one gives way to another
    ClickCell(Control<TGridView>(dialog, "tvBahn"), 0, "CodeNr");
    PressKey(Qt::Key_End);
    PressKey(Qt::Key_Delete);
    Click(Control<QWidget>(dialog, "fld_CodeNr"));
    Keys("201\n");
    TakePicture(dialog, "BahnPosten100");
  });
  Keys("\n");
  const QList<int> posten = Codes(101, 99) << 201;
  EXPECT_EQ(Stored(1), posten);

  const QString pdf = WriteOutput(OpenList("TTolvaRptBahnBahnenForm"), TOutput::Pdf, Folder("Out"));
  TakePdfPictures(pdf, "Bahn100");
  const QString text = PdfPages(pdf).join(' ');
  for (const int code : posten)
    EXPECT_TRUE(text.contains(QString("%1(10)").arg(code))) << code;
  EXPECT_TRUE(text.contains("(1000)"));
}

TEST_F(BahnenTest, ALongCourseIsRenumberedCopiedAndDeletedWithAllItsRecords)
{
  Bahn("Lang", Codes(31, 150), 1, {{"BahnNr", 7}});
  Open("TTolvaBahnBahnenForm");
  Type(0, "Bez", "Weit\n");
  Type(0, "BahnNr", "9\n");
  EXPECT_EQ(Dump("Bahnen1", {"BahnNr", "Bez"}), "9:Weit, 9:9: 65 - 128, 9:9: 129 - 192");
  ClickItem("miBahnDuplizieren");
  EXPECT_EQ(View()->Text(View()->FocusedRow(), "Bez"), "Bahn 10");

  ClickCell(View(), 0, "Bez");
  {
    const TFullDisk full;
    Script.Expect("wirklich loeschen", mrYes).Expect("");
    Click(Form->miDelete);
  }
  EXPECT_EQ(Stored(9), Codes(31, 150));
  Delete();
  EXPECT_EQ(Dump("Bahnen1", {"BahnNr"}), "10, 10, 10");
  EXPECT_EQ(Stored(10), Codes(31, 150));
}

TEST_F(BahnenTest, RefusesDoublesAndKeepsWhatIsInUse)
{
  Netz({5, 31, 32, 100});
  Kat("H19", {{"BahnNr1", Bahn("Lang", QList<int>(64, 31) << 100)}});
  Bahn("Kurz", {31, 5});
  Open("TTolvaBahnBahnenForm");
  const QString before = Dump("Bahnen1", {"BahnNr", "Bez"}) + Dump("PosBes1", {"CodeNr", "Score"});
  const auto refuse = [this](int row, const char *column, const QString &text) {
    SCOPED_TRACE(text.toStdString());
    ClickCell(View(), row, column);
    PressKey(Qt::Key_Delete);
    Keys(text + '\n');
    ExpectRefusedAt(column);
  };
  refuse(1, "BahnNr", "1");
  refuse(1, "Bez", "LANG");
  refuse(0, "BahnNr", "5");
  Script.Expect("wirklich loeschen", mrYes).Expect("Bahn wird noch verwendet");
  Click(Form->miDelete);

  NextTab();
  for (const char *code : {"0", "10000", "31"})
    refuse(2, "CodeNr", code);
  refuse(2, "Score", "");
  refuse(0, "CodeNr", "6");
  refuse(3, "CodeNr", "101"); // it is in the second record of a course
  Script.Expect("wirklich loeschen", mrYes).Expect("noch in einer Bahn verwendet");
  Click(Form->miDelete);
  EXPECT_EQ(Dump("Bahnen1", {"BahnNr", "Bez"}) + Dump("PosBes1", {"CodeNr", "Score"}), before);
}

// What somebody else does to the controls meanwhile.
const TProcessStep AndereBahn("Andere Bahn", [](const QStringList &arguments) {
  TTable bahnen(arguments[0], "Bahnen1"), netz(arguments[0], "PosBes1");
  bahnen.Open();
  netz.Open();
  const QList<int> posten = TChipSatz::ReadZRBahnPostenFromDB(1, bahnen);
  TChipSatz::WriteZRBahnPostenToDB(1, bahnen, posten + QList{arguments[1].toInt()});
  if (netz.Locate("CodeNr", arguments[2].toInt()))
    netz.Delete();
  return 0;
});

TEST_F(BahnenTest, TwoWhoEditTheControlsOfACourseDoNotLoseThoseOfTheOther)
{
  Netz(Codes(31, 73));
  Bahn("Lang", Codes(31, 70), 1, {{"BahnKm", 4.5}}); // two records
  Open("TTolvaBahnBahnenForm");
  EditPosten([](QWidget &) {}); // nothing was changed
  EXPECT_FALSE(Form->miPost->isEnabled());
  const auto ergaenze = [&](const char *code, const QString &anderer, const QString &geloescht) {
    EditPosten([=](QWidget &dialog) {
      ClickCell(Control<TGridView>(dialog, "tvBahn"), 0, "CodeNr");
      PressKey(Qt::Key_End);
      Click(Control<QWidget>(dialog, "fld_CodeNr"));
      Keys(code);
      EXPECT_TRUE(TProcessStep::Start("Andere Bahn", {WKDaten->aktWKVerz, anderer, geloescht})->waitForFinished(-1));
    });
  };
  ergaenze("101\n", "102", "");
  Script.Expect("inzwischen eingetragen:\r\nPostens: [71] 31 ", mrNo);
  Keys("\n");
  EXPECT_EQ(Stored(1), Codes(31, 70) + QList{102});
  Keys("\033");
  ergaenze("101\n", "103", "101");
  Script.Expect("Postens: [72] 31 ", mrYes); // he knows better
  Keys("\n");
  ExpectRefusedAt("Posten");
  EXPECT_EQ(Stored(1), Codes(31, 70) + (QList{102, 103}));
}

TEST_F(BahnenTest, ControlsAreDraggedAndNothingIsStoredUnlessConfirmedTwice)
{
  Netz(Codes(31, 6));
  Neu("PosBes1", {{"CodeNr", 77}, {"PTyp", 1}});
  Bahn("Lang", Codes(31, 5));
  Open("TTolvaBahnBahnenForm");
  const auto change = [this](QWidget &dialog) {
    auto *bahn = Control<TGridView>(dialog, "tvBahn"), *alle = Control<TGridView>(dialog, "tvAlle");
    const struct {
      TGridView *From;
      int Row;
      TGridView *To;
      int ToRow;
      const char *Result;
    } drags[] = {
        {bahn, 2, bahn, 0, "33 31 32 34 35"}, {bahn, 0, bahn, -1, "31 32 34 35 33"},
        {bahn, 0, bahn, 3, "32 34 31 35 33"}, {alle, 5, bahn, 1, "32 36 34 31 35 33"},
        {bahn, 2, alle, 0, "32 36 31 35 33"}, {alle, 0, alle, 3, "32 36 31 35 33"},
    };
    for (const auto &drag : drags) {
      Drag(drag.From, drag.Row, drag.To, drag.ToRow);
      EXPECT_EQ(ShownTexts(bahn, "CodeNr"), drag.Result);
    }
    Click(Control<QWidget>(dialog, "fld_CodeNr"));
    Script.Expect("Code-Nr. unbekannt"); // a start is no control
    Keys("77\n");
    EXPECT_EQ(ShownTexts(bahn, "PNr"), "1 2 3 4 5");
  };
  EditPosten(change, "btn_Cancel");
  EXPECT_FALSE(Form->miPost->isEnabled());
  EditPosten(change);
  EXPECT_EQ(View()->Text(0, "Posten"), "[5] 32 36 31 35 33 ");
  Keys("\033");
  Type(0, "Bez", "Weit\n");
  EXPECT_EQ(Stored(1), Codes(31, 5));
}

TEST_F(BahnenTest, ACourseHasRoomFor192Controls)
{
  Netz(Codes(31, 200));
  Bahn("Lang", {230});
  Open("TTolvaBahnBahnenForm");
  Script.Expect("hat bereits Posten", mrNo);
  ClickItem("miBahnInsertAlle");
  EXPECT_EQ(Stored(1), QList{230});
  Script.Expect("hat bereits Posten", mrYes).Expect("nicht alle Posten");
  ClickItem("miBahnInsertAlle");
  EditPosten([](QWidget &dialog) {
    auto *bahn = Control<TGridView>(dialog, "tvBahn");
    Keys("\n");
    Drag(Control<TGridView>(dialog, "tvAlle"), 3, bahn, 0);
    Drag(bahn, 1, bahn, 0);
  });
  Keys("\n");
  EXPECT_EQ(Stored(1), (QList{32, 31} + Codes(33, 190)));
}

TEST_F(BahnenTest, TheDividerOfAMixedCourseIsOneOfItsControlsAndEndsTheNumbering)
{
  Bahn("Lang", {31, 45, 50, 52}, 1, {{"BahnKm", 4.5}, {"CodeCheckTyp", 1}});
  Open("TZRBahnBahnenForm");
  Type(0, "PNrEnde1", "46\n");
  ExpectRefusedAt("PNrEnde1");
  Script.Expect("Gemischte Code-Kontrolle");
  Type(0, "PNrEnde1", "45\n");
  EditPosten([](QWidget &dialog) { EXPECT_EQ(ShownTexts(Control<TGridView>(dialog, "tvBahn"), "PNr"), "1 2  "); },
             "btn_Cancel");
  EXPECT_EQ(ListText(OpenList("TZRRptBahnBahnenForm"), {fidCodeNr}, 3), "S_Startcourse 31 45 Z_Finishcourse ### 50 52");
}

TEST_F(BahnenTest, ReserveControlsAreCheckedAndDoubtfulOnesRemarkedOn)
{
  Netz({45, 46, 47});
  Open("TZRBahnPosReservForm");
  Keys("+44\t144\n");
  ExpectRefusedAt("CodeNr");
  Keys("+45\t45\n");
  ExpectRefusedAt("ReserveCodeNr");
  Script.Expect("Trotzdem speichern", mrNo).Expect("Trotzdem speichern", mrYes).Expect("mehrere Ersatzposten");
  Keys("+47\t147\n45\t145\n45\t46\n\n\033");

  const auto list = OpenList("TZRRptBahnPosReservForm");
  EXPECT_EQ(ListText(list, {fidNr, fidCodeNr, fidText}),
            "47 147 OK\n"
            "45 145 *** Der Posten hat mehrere verschiedene Ersatz-Codenummern.\n"
            "45 46 *** Der Posten hat mehrere verschiedene Ersatz-Codenummern.\n"
            "*** Die Ersatz-Codenummer ist im Postennetz definiert.");
  EXPECT_EQ(LogText(list), "Anzahl ausgewaehlte Posten: 3/3");

  Open("TTolvaBahnBahnenForm"); // they follow their controls
  NextTab();
  Type(1, "CodeNr", "48\n");
  ClickCell(View(), View()->FindRow("CodeNr", 47), "CodeNr");
  Delete();
  EXPECT_EQ(Dump("PosReserv1", {"CodeNr", "ReserveCodeNr"}), "45:145, 45:48");
}

} // namespace
