/*
 * Checks a grid view bound to a database table. The fixture fills two tables and shows a grid in
 * which one column turns a stored number into text by looking it up in the second table. The tests
 * send keys, clicks and program calls, then compare the cell editor, the rows shown and the state
 * and fields of the table. A typed change passes through these in that order, so many tests leave
 * the row, which posts the record, before they look at the result. Short waits let the event loop
 * run where grid and table catch up with each other.
 */
#include "kit/GridKit.h"
#include "platform/grid/Grid.h"
#include "platform/grid/GridCellEdit.h"
#include "platform/grid/GridPick.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Table.h"
#include "platform/windows/Abort.h"

namespace {

const TTableDef KatDef{"Kat", {{"KatNr", TFieldType::Int32}, {"KatKurz", TFieldType::Text, 10}}, {{"", "KatNr", true}}};
const TTableDef TeilnDef{"Teiln",
                         {{"IdNr", TFieldType::Int32},
                          {"Name", TFieldType::Text, 24},
                          {"Vorname", TFieldType::Text, 16},
                          {"KatNr", TFieldType::Int32},
                          {"Bezahlt", TFieldType::Boolean},
                          {"Jgg", TFieldType::Int16}},
                         {{"", "IdNr", true}}};

// Entries of an event, their classes looked up.
class GridTableTest : public TAppTest
{
public:
  GridTableTest()
  {
    CreateDataFolder(EventFolder());
    CreateTable(EventFolder(), KatDef);
    CreateTable(EventFolder(), TeilnDef);
    KatDB.Open();
    for (const auto &[nr, name] : {std::pair(1, "H21"), std::pair(2, "D21"), std::pair(3, "H10")})
      Add(KatDB, {nr, name});
    TeilnDB.Open();
    Add(TeilnDB, {1, "Öberg", "Åsa", 2, true});
    Add(TeilnDB, {2, "Ek", "Bo", 1, false});
    Add(TeilnDB, {3, "Ek", "Al", 3, false});
    Add(TeilnDB, {4, "Alm", "Eva", 2, false});
    View = Grid.AddView("tvTeiln");
    View->AddColumns({
        {"IdNr", "Nr", 40, {}, coReadOnly},
        {"Name", "Nachname", 110, {}, coKeep, 1},
        {"Vorname", {}, 90},
        {"KatNr", "Kategorie", 80, GridLookup(&KatDB, "KatNr", "KatKurz"), coFilter},
        {"Bezahlt", {}, 70},
        {"Jgg", {}, 50},
    });
    // The partner has no part in the first order: that goes by Name alone, and the two Ek stay as
    // record 2 before record 3. It joins in when the header is clicked.
    View->Column("Name")->SortPartner = View->Column("Vorname");
    View->SetTable(&TeilnDB);
    Grid.resize(520, 240);
    Grid.show();
    Grid.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Grid));
    Grid.setFocus();
  }
  // Fills the fields by position, as many as there are values. The rest stay unset: one test
  // passes two values for the six fields of Teiln.
  static void Add(TTable &table, const QVariantList &values)
  {
    table.Append();
    for (int field = 0; field < values.size(); ++field)
      table.Set(field, values[field]);
    table.Post();
  }

  // Reads through a table object of its own, so it sees what was posted and not what TeilnDB still
  // holds in an unfinished edit. Gives -1 if there is no such record.
  int Wert(int idNr) // the class that is stored
  {
    TTable teiln(EventFolder(), "Teiln");
    teiln.Open();
    return teiln.Locate("IdNr", idNr) ? teiln.Int("KatNr") : -1;
  }

  // The grid holds pointers to both tables, so they are declared before it: members are destroyed
  // in reverse order, and the grid goes first.
  TTable KatDB{EventFolder(), "Kat"}, TeilnDB{EventFolder(), "Teiln"};
  TGrid Grid;
  TGridView *View;
};

TEST_F(GridTableTest, CursorAndFocusFollowEachOther)
{
  EXPECT_EQ(ShownTexts(View, "Name"), "Alm Ek Ek Öberg");
  ClickCell(View, 1, "Vorname");
  EXPECT_EQ(TeilnDB.Int("IdNr"), 2);
  ASSERT_TRUE(TeilnDB.Locate("IdNr", 4));
  EXPECT_EQ(View->FocusedRow(), 0);
  QTest::qWait(1);
  int moved = 0;
  QObject::connect(View, &TGridView::FocusedRowChanged, [&] { ++moved; });
  // The walk runs by IdNr from 1 to 4, and reaching Eof leaves the table on record 4, where Locate
  // had put it.
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next()) {
  }
  QTest::qWait(1);
  EXPECT_EQ(moved, 0); // a walk through the table that ends where it began is none of the grid's business
  TeilnDB.Delete();
  EXPECT_EQ(ShownTexts(View, "Name"), "Ek Ek Öberg");
  EXPECT_EQ(TeilnDB.Int("IdNr"), View->Value(View->FocusedRow(), "IdNr").toInt());
}

TEST_F(GridTableTest, TheRowInUseStaysInViewWhenItsPlaceChanges)
{
  // Fifty more records make the view far longer than the window. The Ek in row 1 becomes Zorn, so
  // its row moves past all of these, and the focus has to move with it. An empty CellRect would
  // mean that the row is out of sight.
  for (int nr = 10; nr < 60; ++nr)
    Add(TeilnDB, {nr, "M" + QString::number(nr)});
  View->FocusCell(1, "Name");
  TypeText("Zorn");
  PressKey(Qt::Key_Return);
  TeilnDB.Post();
  QTest::qWait(1);
  EXPECT_EQ(View->FocusedRow(), View->FindRow("Name", "zorn"));
  EXPECT_FALSE(View->CellRect(View->FocusedRow(), View->Column("Name")).isEmpty());
}

TEST_F(GridTableTest, LeavingTheRowPostsItAndARefusedPostKeepsEverything)
{
  bool refuse = true;
  TeilnDB.BeforePost = [&] {
    if (refuse)
      Abort();
  };
  ClickCell(View, 0, "Vorname");
  EXPECT_EQ(TeilnDB.State(), TTableState::Browse);
  TypeText("I");
  EXPECT_EQ(TeilnDB.State(), TTableState::Edit); // with the first change
  TypeText("da");
  ClickCell(View, 2, "Name");
  EXPECT_EQ(View->FocusedRow(), 0);
  EXPECT_EQ(View->FocusedColumn(), View->Column("Vorname"));
  ASSERT_TRUE(View->CellEdit());
  EXPECT_EQ(View->CellEdit()->text(), "Ida");
  EXPECT_EQ(QApplication::focusWidget(), View->CellEdit());
  PressKey(Qt::Key_Down);
  EXPECT_EQ(View->FocusedRow(), 0);
  refuse = false;
  PressKey(Qt::Key_Down);
  EXPECT_EQ(View->FocusedRow(), 1);
  EXPECT_EQ(TeilnDB.State(), TTableState::Browse);
  EXPECT_EQ(ShownTexts(View, "Vorname"), "Ida Bo Al Åsa");

  TypeText("x");
  PressKey(Qt::Key_Escape);
  EXPECT_EQ(TeilnDB.State(), TTableState::Browse);
  EXPECT_EQ(ShownTexts(View, "Vorname"), "Ida Bo Al Åsa");
}

TEST_F(GridTableTest, WhatTheFieldCannotHoldIsRefusedInTheCell)
{
  // Int16 ends at 32767, so 99999 is refused and the cell marked. One Backspace leaves 9999, which
  // fits, and Down posts it. The expected text ends in three blanks because the other three rows
  // have no Jgg.
  ClickCell(View, 0, "Jgg");
  TypeText("99999");
  PressKey(Qt::Key_Down);
  EXPECT_EQ(MarkCount(View), 1);
  EXPECT_EQ(View->FocusedRow(), 0);
  PressKey(Qt::Key_Backspace);
  PressKey(Qt::Key_Down);
  EXPECT_EQ(TeilnDB.State(), TTableState::Browse);
  EXPECT_EQ(ShownTexts(View, "Jgg"), "9999   ");
  TypeText("1");
  // Settles the failed post without asking anyone. The record being edited is deleted through the
  // other table, so Up cannot store it. Once the two Escapes have given up the cell and the
  // record, its row has to go too: 4 - 1 = 3.
  TeilnDB.OnPostError = [](const EDatabaseError &, TErrorAction &action) { action = TErrorAction::Abort; };
  TTable other(EventFolder(), "Teiln"); // deletes the record meanwhile
  other.Open();
  ASSERT_TRUE(other.Locate("IdNr", View->Value(1, "IdNr")));
  other.Delete();
  PressKey(Qt::Key_Up);
  PressKey(Qt::Key_Escape);
  PressKey(Qt::Key_Escape);
  EXPECT_EQ(View->RowCount(), 3);
  EXPECT_EQ(TeilnDB.State(), TTableState::Browse);
}

TEST_F(GridTableTest, WhoeverComesBackToAnOpenCellFindsMarkedWhatWasMarked)
{
  QLineEdit other(&Grid);
  other.show();
  const auto click = [this] {
    const QPoint cell = View->CellRect(0, View->Column("Name")).center();
    QTest::mouseClick(Grid.windowHandle(), Qt::LeftButton, {}, View->viewport()->mapTo(&Grid, cell));
  };
  const auto setFocus = [this] { View->setFocus(); };
  const auto tab = [] { PressKey(Qt::Key_Backtab); };
  // The record changes while the focus is elsewhere. The text behind which the caret stood is
  // gone, so the new one is marked as a whole, and X replaces all of it.
  const auto byProgram = [this] {
    TeilnDB.Edit();
    TeilnDB.Set("Name", "Vakant");
    View->setFocus();
  };
  const auto all = [] {};
  const auto caret = [] { PressKey(Qt::Key_End); };
  const auto part = [] { PressKey(Qt::Key_Home), PressKey(Qt::Key_Right, Qt::ShiftModifier); };
  struct TCase {
    std::function<void()> Mark, ComeBack;
    const char *Text;
  };
  for (const TCase &each : {TCase{all, setFocus, "X"},
                            {all, tab, "X"},
                            {all, click, "X"},
                            {caret, setFocus, "AlmX"},
                            {caret, tab, "AlmX"},
                            {part, setFocus, "Xlm"},
                            {caret, byProgram, "X"}}) {
    click();
    each.Mark();
    other.setFocus();
    QTest::qWait(1);
    each.ComeBack();
    TypeText("X");
    ASSERT_TRUE(View->CellEdit());
    EXPECT_EQ(View->CellEdit()->text(), each.Text);
    PressKey(Qt::Key_Escape);
  }
}

TEST_F(GridTableTest, ADoubleClickMarksAllThatItOpensAndAWordWhereItIsOpen)
{
  ClickCell(View, 0, "Name");
  TypeText("Eva Alm");
  PressKey(Qt::Key_Return);
  // The point lies over the first word. In the first round the double click opens the cell, all is
  // marked and X replaces it. In the second a single click has opened it before, so the double
  // click marks Eva and X Alm remains.
  const QPoint cell = View->CellRect(0, View->Column("Name")).topLeft() + QPoint(10, 8);
  const QPoint point = View->viewport()->mapTo(&Grid, cell);
  for (const char *text : {"X", "X Alm"}) {
    if (text != QString("X"))
      QTest::mouseClick(Grid.windowHandle(), Qt::LeftButton, {}, point);
    QTest::mouseDClick(Grid.windowHandle(), Qt::LeftButton, {}, point);
    TypeText("X");
    EXPECT_EQ(View->CellEdit()->text(), text);
    PressKey(Qt::Key_Escape);
  }
}

// As when a message says that another computer has changed the record, and the grid shows it anew below the message.
TEST_F(GridTableTest, AnEditorThatClosesDuringItsKeyStaysUntilTheEndOfThatKey)
{
  for (const bool isOpen : {false, true}) { // the grid gets the key, or the editor itself
    ClickCell(View, 0, "Name");
    if (isOpen)
      PressKey(Qt::Key_F2);
    QPointer<QWidget> edit;
    // The first change calls this while its key is still being handled. The wait runs a nested
    // event loop in which the timer cancels the cell. The editor has to outlive that, because the
    // code handling the key is still on the call stack. Abort then refuses the edit.
    TeilnDB.BeforeEdit = [&] {
      edit = View->CellEdit();
      QTimer::singleShot(0, View, [&] { View->CancelCell(); });
      QTest::qWait(5);
      EXPECT_TRUE(edit);
      Abort();
    };
    PressKey(isOpen ? Qt::Key_Backspace : Qt::Key_X);
    EXPECT_FALSE(View->CellEdit());
    QTest::qWait(1);
    EXPECT_FALSE(edit);
    EXPECT_EQ(View->Text(0, "Name"), "Alm");
  }
}

TEST_F(GridTableTest, LookedUpValuesAreTypedPickedAndSortedByTheirText)
{
  EXPECT_EQ(ShownTexts(View, "KatNr"), "D21 H21 H10 D21");
  ClickCell(View, 0, "KatNr");
  TypeText("h1");
  EXPECT_EQ(View->CellEdit()->text(), "H10");
  TakePicture(Grid, "grid_lookup");
  PressKey(Qt::Key_Return); // takes the entry
  PressKey(Qt::Key_Down);
  EXPECT_EQ(ShownTexts(View, "KatNr"), "H10 H21 H10 D21");
  EXPECT_EQ(View->Value(0, "KatNr"), 3);
  View->FocusRow(1);
  TypeText("H15"); // there is only an H10
  PressKey(Qt::Key_Return);
  ASSERT_TRUE(View->CellEdit());
  EXPECT_EQ(View->CellEdit()->text(), "H15");
  EXPECT_EQ(MarkCount(View), 1);
  PressKey(Qt::Key_Escape);
  // Unsorted, the list has H10, number 3, before H1, number 4. Typing H1 must still choose the
  // entry that matches in full and not the first one that begins that way.
  View->Column("KatNr")->EditorAs<TGridLookupEditor>()->List()->ClearSorting();
  Add(KatDB, {4, "H1"}); // behind the H10
  TypeText("H1");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(View->Value(1, "KatNr"), 4);
  PressKey(Qt::Key_Escape);
  PressKey(Qt::Key_Escape);
  KatDB.Delete();
  ClickHeader(View, "KatNr");
  EXPECT_EQ(ShownTexts(View, "KatNr"), "D21 H10 H10 H21");
  View->Column("KatNr")->SetSortsByText(false);
  EXPECT_EQ(ShownTexts(View, "KatNr"), "H21 D21 H10 H10");
  KatDB.Locate("KatNr", 2);
  KatDB.Delete();
  EXPECT_EQ(ShownTexts(View, "KatNr"), "H21 ??? 2 H10 H10");
  while (KatDB.RecordCount() > 0)
    KatDB.Delete();
  ClickCell(View, 0, "KatNr");
  PressKey(Qt::Key_F4);
  ASSERT_TRUE(View->CellEdit() && View->CellEdit()->IsDroppedDown());
  PressKey(Qt::Key_Down); // in an empty list
  PressKey(Qt::Key_Return);
  EXPECT_EQ(View->Value(0, "KatNr"), 1);
}

TEST_F(GridTableTest, TheShownTextTypedAgainKeepsTheStoredValue)
{
  Add(KatDB, {4, "H21"}); // another one of that name
  // Numbers 1 and 4 both read H21, so the text cannot tell which is meant. Typed in full, in small
  // letters or only as a beginning, it has to leave the number that was there.
  for (const int katNr : {4, 1})
    for (const char *text : {"H21", "h21", "h2"}) {
      TeilnDB.Locate("IdNr", 2);
      TeilnDB.Edit();
      TeilnDB.Set("KatNr", katNr);
      TeilnDB.Post();
      // The two Ek rows may change places. Record 2 is in row 1 unless Al, record 3, stands there;
      // then it is in row 2.
      ClickCell(View, 1 + (View->Text(1, "Vorname") == "Al"), "KatNr");
      TypeText(text);
      PressKey(Qt::Key_Return);
      PressKey(Qt::Key_Down);
      EXPECT_EQ(Wert(2), katNr) << text;
    }
}

TEST_F(GridTableTest, WhatIsWorkedOutIsSortedAsItIsShown)
{
  const QStringList texts{"1,250.00", "900.00", "", "Öberg"}, times{"10:05", "9:05", "9:50", ""};
  for (const auto &[column, shown] : {std::pair("Betrag", texts), std::pair("Start", times)}) {
    View->AddColumn({column, column, 80, {}, coUnbound});
    // The texts decide the order. Betrag puts the empty one first, then 900 before 1,250 by
    // amount, then the word: 3 2 1 4. Start puts 9:05 and 9:50 before 10:05, which a comparison by
    // character would not. The texts are captured by value because the handler outlives the loop.
    View->Column(column)->OnGetText = [shown](const TGridRecord &teiln) { return shown[teiln.Int("IdNr") - 1]; };
  }
  Grid.resize(900, 240);
  ClickHeader(View, "Betrag");
  EXPECT_EQ(ShownTexts(View, "IdNr"), "3 2 1 4");
  ClickHeader(View, "Start");
  EXPECT_EQ(ShownTexts(View, "IdNr"), "4 2 3 1");
}

TEST_F(GridTableTest, WhoeverLeavesTheCellTakesWhatTheArrowKeysHaveChosenInTheList)
{
  const std::function<void()> ways[] = {[] { PressKey(Qt::Key_Tab); }, [this] { ClickCell(View, 0, "Name"); },
                                        [this] { View->StoreCell(); }}; // as a card does that is read now
  for (const auto &leave : ways) {
    ClickCell(View, 0, "KatNr");
    // Down then moves on to H21, which each way of leaving has to store. The two Escapes after it
    // take back the cell and the record, so the next round starts from D21 again.
    TypeText("h"); // the H10
    PressKey(Qt::Key_Down);
    EXPECT_EQ(View->CellEdit()->text(), "H21");
    leave();
    EXPECT_EQ(View->Text(0, "KatNr"), "H21");
    PressKey(Qt::Key_Escape);
    PressKey(Qt::Key_Escape);
    EXPECT_EQ(View->Text(0, "KatNr"), "D21");
  }
  for (const auto &[typed, text] : {std::pair("", "D21"), std::pair("h", "H10")}) {
    ClickCell(View, 0, "KatNr");
    TypeText(typed);
    if (!View->CellEdit()->IsDroppedDown())
      PressKey(Qt::Key_F4);
    PressKey(Qt::Key_PageDown);
    PressKey(Qt::Key_Escape); // closes the list
    // Closing the list gives up what PageDown chose. With nothing typed the editor may be gone, so
    // the shown text is compared instead; after h the completed H10 stays, and so does the edit.
    EXPECT_EQ(View->CellEdit() ? View->CellEdit()->text() : View->Text(0, "KatNr"), text);
    EXPECT_EQ(TeilnDB.IsEditing(), text != QString("D21")); // who has changed nothing can go on
    PressKey(Qt::Key_Escape);
    PressKey(Qt::Key_Escape);
  }
  ClickCell(View, 0, "KatNr");
  PressKey(Qt::Key_F4); // only to look
  PressKey(Qt::Key_Tab);
  EXPECT_EQ(TeilnDB.State(), TTableState::Browse);
}

TEST_F(GridTableTest, ASpaceKeyThatIsHeldTicksABoxOnce)
{
  View->FocusCell(0, "Bezahlt");
  const bool bezahlt = View->Value(0, "Bezahlt").toBool();
  // The second event is marked as an auto-repeat. If it counted, the box would change twice and
  // end as it began.
  for (const bool isRepeat : {false, true}) {
    QKeyEvent space(QEvent::KeyPress, Qt::Key_Space, Qt::NoModifier, " ", isRepeat);
    QApplication::sendEvent(View, &space);
  }
  EXPECT_NE(View->Value(0, "Bezahlt").toBool(), bezahlt);
}

TEST_F(GridTableTest, AHeaderSortsItsPartnerToo)
{
  ClickHeader(View, "Bezahlt");
  ClickHeader(View, "Name");
  EXPECT_EQ(ShownTexts(View, "Vorname"), "Eva Al Bo Åsa");
  ClickHeader(View, "Name");
  EXPECT_EQ(ShownTexts(View, "Vorname"), "Åsa Bo Al Eva");
  // A plain click replaces the earlier sorting, and one with Shift adds to it: Bezahlt, Name and
  // the partner Vorname make three. False comes before true, so record 1, the one that is paid,
  // stands last until Bezahlt is turned round.
  ClickHeader(View, "Bezahlt");
  ClickHeader(View, "Name", Qt::ShiftModifier);
  EXPECT_EQ(ShownTexts(View, "Vorname"), "Eva Al Bo Åsa");
  EXPECT_EQ(View->SortedColumns().size(), 3);
  ClickHeader(View, "Bezahlt", Qt::ShiftModifier); // turns round, and is still the first
  EXPECT_EQ(View->SortedColumns()[0], View->Column("Bezahlt"));
  EXPECT_EQ(ShownTexts(View, "Vorname"), "Åsa Eva Al Bo");
}

TEST_F(GridTableTest, ANewRecordComesLastAndTakesTheValueOfItsGroup)
{
  View->SetAppending(true);
  ClickCell(View, 3, "Name");
  PressKey(Qt::Key_Escape);
  PressKey(Qt::Key_Down);
  EXPECT_EQ(TeilnDB.State(), TTableState::Insert);
  EXPECT_EQ(View->FocusedRow(), 4);
  TypeText("Ny");
  PressKey(Qt::Key_Escape); // only what was typed: the next letters are for nobody else
  EXPECT_EQ(View->FocusedRow(), 4);
  PressKey(Qt::Key_Up); // untouched, so it is dropped
  EXPECT_EQ(TeilnDB.State(), TTableState::Browse);
  EXPECT_EQ(View->RowCount(), 4);

  View->GroupBy(View->Column("KatNr"));
  EXPECT_EQ(ShownTexts(View, "KatNr"), "D21 D21 H10 H21");
  // Row 2 belongs to the group H10. The test sets no KatNr for the new record, so Zorn can stand
  // behind the Ek of that group only if it took the value over from there.
  View->FocusRow(2);
  TeilnDB.Append();
  TeilnDB.Set("IdNr", 9);
  QTest::qWait(1);
  View->FocusColumn("Name");
  TypeText("Zorn");
  TakePicture(Grid, "grid_group");
  PressKey(Qt::Key_Up);
  EXPECT_EQ(ShownTexts(View, "Name"), "Alm Öberg Ek Zorn Ek");
}

TEST_F(GridTableTest, AValueWithoutAFieldBelongsToItsRecordOnly)
{
  // The table has no field of this name, so the view itself has to keep the value with the record.
  // Record 8 keeps it through Post and is found by its number, as its row may have moved. The
  // cancelled 9 must not pass its tick on to the next 9.
  View->AddColumn({"Ausgewaehlt", {}, 60, GridCheck()});
  const auto begin = [&](int nr) {
    TeilnDB.Append();
    TeilnDB.Set("IdNr", nr);
    return View->FocusedRow();
  };
  View->SetValue(begin(8), "Ausgewaehlt", true);
  TeilnDB.Post();
  EXPECT_EQ(View->Value(View->FindRow("IdNr", 8), "Ausgewaehlt"), true);
  View->SetValue(begin(9), "Ausgewaehlt", true);
  TeilnDB.Cancel();
  EXPECT_FALSE(View->Value(begin(9), "Ausgewaehlt").isValid());
  EXPECT_FALSE(View->Value(-1, "Name").isValid()); // no row
}

} // namespace
