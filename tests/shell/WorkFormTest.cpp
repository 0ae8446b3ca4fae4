#include "ClubForm.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/settings/FormIni.h"
#include "kit/GridKit.h"
#include "kit/WKTest.h"
#include "kit/WindowKit.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridCellEdit.h"
#include "platform/grid/GridFilterList.h"

namespace {

// The window as a user has it, with the clubs of an event.
class WorkFormTest : public TWKTest
{
protected:
  void SetUp() override
  {
    TWKTest::SetUp();
    Club("Lund", "OKL", {{"Nat", "SWE"}});
    Club("Berg", "OLV", {{"Nat", "GER"}});
    Club("Alm", "SC", {{"Nat", "Swe"}});
    Neu("Adress", {{"Name", "Ek"}, {"Vorname", "Bo"}});
    Open();
  }
  void TearDown() override
  {
    if (Form)
      Close();
    TWKTest::TearDown();
  }
  void Open()
  {
    Form = OpenWindow<TClubForm>({}, {900, 420});
    View = Form->WorkGrid->ActiveView();
  }
  void Close() { EXPECT_TRUE(CloseWindow(Form)); }

  static void Key(Qt::Key key, Qt::KeyboardModifiers modifiers = {})
  {
    PressKey(key, modifiers);
    QTest::qWait(1);
  }

  QPointer<TClubForm> Form;
  TGridView *View = nullptr;
};

TEST_F(WorkFormTest, DoesNotCloseUnderItsOwnCode)
{
  QTimer::singleShot(0, Form, [this] {
    QMetaObject::invokeMethod(
        qApp, [this] { EXPECT_FALSE(Form->AgreesToClose() || Form->close()); }, Qt::QueuedConnection);
    ProcessMessages();
    EXPECT_TRUE(Form->close()); // by itself it may
  });
  EXPECT_TRUE(QTest::qWaitFor([this] { return !Form; }, 60'000));
}

TEST_F(WorkFormTest, AChangeIsRefusedCorrectedAndStored)
{
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Berg Lund");
  ClickCell(View, 1, "Ort");
  EXPECT_FALSE(Form->miPost->isEnabled());
  TypeText("Alm");
  EXPECT_EQ(Form->stf_Geaendert->text(), "Geaendert");
  EXPECT_TRUE(Form->miPost->isEnabled());
  EXPECT_FALSE(Form->miInsert->isEnabled());
  ClickCell(View, 1, "Abk");
  TypeText("SC");
  Key(Qt::Key_Return); // there is such a club
  EXPECT_EQ(MarkCount(View), 1);
  EXPECT_EQ(View->FocusedColumn(), View->Column("Ort"));
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Alm Lund");
  TakePicture(*Form, "work_refused");

  ClickCell(View, 2, "Ort"); // cannot be left either
  ClickHeader(View, "ClubNr");
  EXPECT_EQ(View->FocusedRow(), 1);
  EXPECT_FALSE(Form->close());
  TypeText("Dal");
  Key(Qt::Key_Return);
  EXPECT_EQ(MarkCount(View), 0);
  EXPECT_EQ(Form->stf_Geaendert->text(), "");
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Dal Lund");
  EXPECT_EQ(Wert("Club", 2, "Abk"), "SC");
}

TEST_F(WorkFormTest, WhoeverIsRefusedGoesOnTypingWhereHeWas)
{
  ClickCell(View, 1, "Ort");
  TypeText("i");
  const QRect rest = View->CellRect(1, View->Column("Ort")).adjusted(12, 3, -3, -3);
  const QImage cell = View->grab(rest).toImage();
  EXPECT_EQ(cell, cell.copy(0, 0, 1, 1).scaled(cell.size())); // nothing shines through from the old text
  EXPECT_FALSE(Form->close());
  EXPECT_FALSE(Form->close()); // the note stands there once
  EXPECT_EQ(MarkCount(View), 1);
  TypeText("o");
  EXPECT_EQ(MarkCount(View), 0);
  ASSERT_TRUE(View->CellEdit());
  EXPECT_EQ(View->CellEdit()->text(), "io");
  PressKey(Qt::Key_Backtab);
  PressKey(Qt::Key_Backtab); // would lead to the row above
  EXPECT_EQ(View->FocusedRow(), 1);
  EXPECT_EQ(QApplication::focusWidget(), View);
  Key(Qt::Key_Escape);
  EXPECT_TRUE(Form->WorkTabs->tabRect(1).isValid()); // the other view is there again
}

TEST_F(WorkFormTest, WhatIsTypedForTheNextRecordDoesNotGoIntoThisOne)
{
  QGuiApplication::clipboard()->setText("Mora");
  struct TWay {
    std::function<void()> Next, Back;
  };
  const TWay ways[] = {{[this] { ClickCell(View, 2, "Ort"); }, [this] { ClickCell(View, 1, "Ort"); }},
                       {[] { Key(Qt::Key_Up); }, [] { Key(Qt::Key_F2); }},
                       {[] { Key(Qt::Key_Insert); }, [] { Keys("\t"); }},
                       {[] { Key(Qt::Key_Tab, Qt::ControlModifier); }, [] { Key(Qt::Key_F2); }},
                       {[] { Key(Qt::Key_F5); }, [] { Key(Qt::Key_F2); }},
                       {[] { Key(Qt::Key_F6); }, [] { Key(Qt::Key_F2); }},
                       {[this] { Click(Form->spWorkLeft); }, [] { Key(Qt::Key_F2); }},
                       {[this] { Click(Form->miSuchen); }, [] { Key(Qt::Key_F2); }},
                       {[this] { Click(Form->miInsert); }, [] { Key(Qt::Key_F2); }}};
  for (const TWay &way : ways) {
    ClickCell(View, 1, "Ort");
    Key(Qt::Key_Delete);
    Key(Qt::Key_Return); // is refused, and he puts it right
    TypeText("Berg");
    way.Next();
    TypeText("Mora");
    Key(Qt::Key_Delete);
    Key(Qt::Key_V, Qt::ControlModifier);
    Key(Qt::Key_Insert, Qt::ShiftModifier);
    EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Berg Lund");
    EXPECT_EQ(MarkCount(View), 2); // what was wrong, and that it is not stored
    way.Back();
    TypeText("X");
    EXPECT_EQ(View->CellEdit()->text(), "X");
    Key(Qt::Key_Escape);
  }
}

TEST_F(WorkFormTest, AfterANewRecordTheNextOneBegins)
{
  Key(Qt::Key_Insert);
  EXPECT_EQ(Form->stf_Geaendert->text(), "Einfuegen");
  EXPECT_EQ(View->RowCount(), 4);
  Key(Qt::Key_Tab);
  for (const Qt::Key next : {Qt::Key_Insert, Qt::Key_Down})
    Key(next); // it is waiting already
  EXPECT_EQ(MarkCount(View), 0);
  TypeText("Ny");
  TakePicture(*Form, "work_insert");
  for (const Qt::Key next : {Qt::Key_Insert, Qt::Key_Down}) { // the next one would be typed over this one
    Key(next);
    TypeText("x");
    EXPECT_EQ(MarkCount(View), 1);
    Key(Qt::Key_F2);
  }
  for (int tabs = 0; tabs < View->VisibleColumns().size(); ++tabs)
    Key(Qt::Key_Tab);
  EXPECT_EQ(QApplication::focusWidget(), View); // not in the settings, where the next keys would change something
  Key(Qt::Key_Return);
  EXPECT_EQ(Anzahl("Club"), 4);
  EXPECT_EQ(Form->stf_Geaendert->text(), "Einfuegen");
  EXPECT_EQ(View->Value(View->FocusedRow(), "ClubNr"), 5);
  QKeyEvent held(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
  QApplication::sendEvent(QApplication::focusWidget(), &held);
  EXPECT_EQ(MarkCount(View), 0); // else the user would be at the first empty field when he types on
  Key(Qt::Key_Escape);
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Berg Lund Ny");
  EXPECT_TRUE(Form->miInsert->isEnabled());
}

TEST_F(WorkFormTest, DeletesAfterAQuestionWhatIsNotInUse)
{
  Teiln("Bo Ek", Kat("H21"), 3);
  Form->miRefresh->click();
  ClickCell(View, 0, "Abk");
  Script.Expect("Verein wirklich loeschen?", 6).Expect("Verein wird noch verwendet");
  Key(Qt::Key_Delete, Qt::ControlModifier);
  ClickCell(View, 1, "Abk");
  Script.Expect("Verein wirklich loeschen?", 7).Expect("Verein wirklich loeschen?", 6);
  Click(Form->miDelete);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Lund");
  EXPECT_FALSE(View->CellEdit()); // it was the cell of the deleted record
  EXPECT_EQ(View->FocusedRow(), 1);
}

TEST_F(WorkFormTest, WhatOthersDidMeanwhileIsKeptOrTold)
{
  ClickCell(View, 1, "Ort");
  TypeText("Bergen");
  Aendern("Club", 2, {{"Abk", "NY"}});
  Script.Expect("inzwischen eingetragen:\r\nAbk: NY\r\nDas bleibt");
  Key(Qt::Key_Return);
  EXPECT_EQ(Wert("Club", 2, "Ort"), "Bergen");
  EXPECT_EQ(Wert("Club", 2, "Abk"), "NY");

  TypeText("Bremen");
  Aendern("Club", 2, {{"Ort", "Bonn"}});
  Script.Expect("inzwischen eingetragen:\r\nOrt: Bonn", 7).Expect("inzwischen eingetragen", 6);
  Key(Qt::Key_Return);
  EXPECT_EQ(Wert("Club", 2, "Ort"), "Bonn");
  Key(Qt::Key_Return);
  EXPECT_EQ(Wert("Club", 2, "Ort"), "Bremen");

  ClickCell(View, 1, "Ort");
  TypeText("Voss");
  TTable other = WKDaten->CreateWKTable("Club");
  OpenDBTable(other);
  ASSERT_TRUE(other.Locate("ClubNr", 2));
  other.Delete();
  Script.Expect("an einem anderen Computer geloescht");
  Key(Qt::Key_Return);
  EXPECT_EQ(Form->stf_Geaendert->text(), "");
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Lund");
  EXPECT_EQ(View->FocusedRow(), 1);
}

const TProcessStep AndererOrt("Anderer Ort", [](const QStringList &arguments) {
  TTable club(arguments[0], "Club");
  club.Open();
  if (!club.Locate("ClubNr", 2))
    return 1;
  club.Edit();
  club.Set("Ort", "Bonn");
  club.Set("Abk", "SV");
  club.Post();
  return 0;
});

TEST_F(WorkFormTest, WhoeverTypesOverWhatHeHasNotSeenIsAsked)
{
  ClickCell(View, 1, "Ort");
  const auto other = TProcessStep::Start("Anderer Ort", {WKDaten->aktWKVerz});
  ASSERT_TRUE(other->waitForFinished(-1));
  ASSERT_EQ(other->exitCode(), 0);
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Berg Lund");
  TypeText("Bremen");
  Script.Expect("inzwischen eingetragen:\r\nOrt: Bonn\r\nTrotzdem", 7);
  Key(Qt::Key_Return);
  EXPECT_EQ(Wert("Club", 2, "Ort"), "Bonn");
  Key(Qt::Key_Escape);
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Bonn Lund");
}

TEST_F(WorkFormTest, ARecordThatAnotherComputerChangedIsDeletedOnlyKnowingly)
{
  ClickCell(View, 1, "Ort");
  const auto other = TProcessStep::Start("Anderer Ort", {WKDaten->aktWKVerz});
  ASSERT_TRUE(other->waitForFinished(-1));
  Script.Expect("inzwischen eingetragen:\r\nOrt: Bonn\r\nAbk: SV\r\nVerein wirklich loeschen?", 7);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Bonn Lund");
  Script.Expect("Verein wirklich loeschen?", 6);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Lund");
}

TEST_F(WorkFormTest, WhatIsWrittenWithARecordStandsAndFallsWithIt)
{
  TTable club = WKDaten->CreateWKTable("Club");
  OpenDBTable(club);
  club.WithPost = [&] { club.Set("AdressIdNr1", Neu("Adress")); };
  club.Append();
  club.Set("ClubNr", 1);
  EXPECT_THROW(club.Post(), ETableError);
  EXPECT_EQ(Anzahl("Adress"), 1);
  EXPECT_TRUE(club.IsNull("AdressIdNr1"));
  club.Set("ClubNr", 4);
  club.Post();
  EXPECT_EQ(Wert("Club", 4, "AdressIdNr1"), 2);

  club.WithDelete = [&] {
    Aendern("Adress", 2, {{"Name", "Weg"}});
    Abort();
  };
  EXPECT_THROW(club.Delete(), TAbort);
  EXPECT_EQ(Anzahl("Club"), 4);
  EXPECT_TRUE(Wert("Adress", 2, "Name").isNull());
}

TEST_F(WorkFormTest, ARecordThatTheFilterHidesIsNotInUse)
{
  View->SetColumnFilter(View->Column("Nat"), TGridFilterTerm{View->Column("Nat"), TGridOperator::Equal, {"SWE"}});
  ClickCell(View, 0, "Nat");
  TypeText("GER");
  Key(Qt::Key_Tab);
  Aendern("Club", 2, {{"Abk", "X"}}); // on another computer
  View->Table()->Refresh();
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Lund"); // it is not confirmed yet
  Key(Qt::Key_Return);
  EXPECT_EQ(ShownTexts(View, "Ort"), "Lund");
  EXPECT_EQ(View->FocusedRow(), 0);
  Key(Qt::Key_Insert);
  Key(Qt::Key_Escape);
  Script.Expect("Verein wirklich loeschen?", 6);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(View->RowCount(), 0);
  Key(Qt::Key_Delete, Qt::ControlModifier); // there is nothing to see, so nothing to delete
  EXPECT_EQ(Anzahl("Club"), 2);
}

TEST_F(WorkFormTest, TheSecondViewHasItsOwnTableAndWaitsWhileARecordIsChanged)
{
  Form->WorkTabs->setCurrentIndex(1);
  View = Form->WorkGrid->ActiveView();
  ASSERT_EQ(View->objectName(), "tvAdressDB");
  EXPECT_FALSE(Form->fld_GroupBy->isEnabled()); // the groups are those of the clubs
  ClickCell(View, 0, "Name");
  TypeText("Alm");
  EXPECT_FALSE(Form->WorkTabs->isTabVisible(0));
  Click(Form->miCancel);
  EXPECT_TRUE(Form->WorkTabs->isTabVisible(0));
  EXPECT_EQ(ShownTexts(View, "Name"), "Ek");
  TakePicture(*Form, "work_adressen");
}

TEST_F(WorkFormTest, TheLayoutIsThereAgainAndGoesBackToTheDesign)
{
  const auto order = [this] {
    QStringList names;
    for (const TGridColumn *column : View->VisibleColumns())
      names += column->Name();
    return names.join(' ');
  };
  const QString designed = order();
  Click(Form->miWorkGridColumns);
  TakePicture(*Form, "work_columns");
  const int club = 0, nation = 3;
  Form->fld_WorkGridColumns->SetChecked(club, false); // cannot be hidden
  Form->fld_WorkGridColumns->SetChecked(nation, false);
  EXPECT_TRUE(Form->fld_WorkGridColumns->IsChecked(club));
  EXPECT_TRUE(Form->fld_WorkGridColumns->model()->moveRow({}, 2, {}, 0)); // as dragging does
  View->Column("Ort")->SetWidth(222);
  View->SortBy("ClubNr", TGridSort::Descending);
  EXPECT_EQ(order(), "Abk ClubNr Ort AdressIdNr1");

  Close();
  Open();
  EXPECT_EQ(order(), "Abk ClubNr Ort AdressIdNr1");
  EXPECT_EQ(View->Column("Ort")->Width(), 222);
  EXPECT_EQ(ShownTexts(View, "ClubNr"), "3 2 1");
  Form->miRestoreWorkGrid->click();
  EXPECT_EQ(order(), designed);
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Berg Lund");
}

TEST_F(WorkFormTest, OpensAndClosesWithoutAPlaceForItsLayout)
{
  const TReadOnlyFolder settings(QFileInfo(Form->FormIniDateiName).path());
  Close();
  Open();
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Berg Lund");
  Close();
}

TEST_F(WorkFormTest, AHeadersListOpensWithTheFocusedValueTicked)
{
  const QPoint button = View->CellRect(0, View->Column("Nat")).topRight() - QPoint(8, 8);
  QTest::mouseClick(View->viewport(), Qt::LeftButton, {}, button);
  ASSERT_TRUE(View->FilterList());
  QTest::qWait(1);
  TGridFilterList *list = View->FilterList();
  EXPECT_EQ(list->Ticked(), QStringList("SWE"));
  QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, list->visualItemRect(list->item(0)).center()); // on its text
  EXPECT_EQ(list->Ticked(), QStringList({"GER", "SWE"}));
  QTest::keyClick(list, Qt::Key_Space);
  QTest::keyClick(list, Qt::Key_Escape);
  EXPECT_FALSE(list->isVisible());
  EXPECT_EQ(ShownTexts(View, "Ort"), "Alm Lund");
  TakePicture(*Form, "work_filter");

  View->OpenFilterList(View->Column("Nat"));
  QTest::qWait(1);
  list = View->FilterList();
  EXPECT_EQ(list->Ticked(), QStringList("SWE")); // is ticked already
  QTest::mouseClick(list, Qt::LeftButton, {}, {-50, 30});
  EXPECT_FALSE(list->isVisible());
}

TEST_F(WorkFormTest, GroupsOpenWithTheFocusAndSwitchTheSearchOff)
{
  Click(Form->miWorkGridLayout);
  Form->fld_GroupBy->setFocus();
  Key(Qt::Key_Down);
  EXPECT_EQ(View->GroupColumn(), View->Column("Nat"));
  EXPECT_FALSE(Form->miSuchen->isEnabled());
  HideSubMenus();
  EXPECT_EQ(ShownTexts(View, "Nat"), "GER SWE Swe");             // two groups
  EXPECT_TRUE(View->CellRect(1, View->Column("Ort")).isEmpty()); // closed
  View->setFocus();
  View->FocusRow(0);
  Key(Qt::Key_Down);
  EXPECT_EQ(View->FocusedRow(), 1);
  EXPECT_FALSE(View->CellRect(2, View->Column("Ort")).isEmpty());
  Key(Qt::Key_Insert);
  for (const QString ort : {"Mora", "Nora"}) { // both belong to the group
    EXPECT_EQ(View->Text(View->FocusedRow(), "Nat"), "SWE");
    Key(Qt::Key_Tab);
    TypeText(ort);
    TakePicture(*Form, "work_group");
    Key(Qt::Key_Return);
  }
  Key(Qt::Key_Escape);
  ClickCell(View, 1, "Nat");
  TypeText("GER"); // and goes to the closed group, which opens
  Key(Qt::Key_Return);
  EXPECT_EQ(ShownTexts(View, "Nat"), "GER GER Swe SWE SWE");
  EXPECT_FALSE(View->CellRect(View->FocusedRow(), View->Column("Nat")).isEmpty());
}

TEST_F(WorkFormTest, SearchesInTheSortedColumn)
{
  Click(Form->miSuchen);
  TypeText("lu");
  EXPECT_EQ(View->FocusedRow(), 2);
  TakeBeeps();
  TypeText("x");
  EXPECT_EQ(TakeBeeps().size(), 1);
  EXPECT_EQ(View->FocusedRow(), 2);
}

// The controls of one stage of several, with start times as the user wants to read them.
class TStartForm : public TBaseWorkForm
{
public:
  using TBaseWorkForm::TBaseWorkForm, TBaseWorkForm::tvWorkGridDB;

protected:
  void BuildViews() override
  {
    setWindowTitle("Startzeiten");
    HelpContext = 4711;
    UseTable(WorkDB, Tabelle::Bahnen);
    tvWorkGridDB =
        AddView({.Name = "tvWorkGridDB",
                 .Table = &WorkDB,
                 .Columns = {{"BahnNr", "Nr", 60, {}, coNone, 1}, {"JagdStartZ1", "Start", 90, GridWKZeit()}}});
    AddView({.Name = "tvNamen", .Table = &WorkDB, .Columns = {{"BahnNr", "Nr", 60}, {"Bez", "Bahn", 90}}});
    AddView({.Name = "tvFrei", .Columns = {{"Nr", "", 60}}});
    gb_NameLayout->hide();
    spWorkLeft->show();
    CheckEtappeFeld();
  }
  TGridColumn *FindWKZeitSpalte() override { return tvWorkGridDB->Column("JagdStartZ1"); }
  void DoAfterShow() override { UpdateWKZeitSpalte(); }
};

// A window with the slips that are easily made; the test says which.
class TSlipForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;
  using TBaseWorkForm::tvWorkGridDB;
  using TBaseWorkForm::WorkDB;
  TVNMenuItem *miOwn;

protected:
  void BuildCommands(TBuild &menu) override { menu.Item(VN(miOwn), "Eigenes"); }
  void BuildViews() override
  {
    HelpContext = 4712;
    UseTable(WorkDB, "Adress");
    tvWorkGridDB =
        AddView({.Name = "tvWorkGridDB", .Table = &WorkDB, .Columns = {{FormArgument == "field" ? "Nam" : "Name"}}});
  }
  void DoBeforeInit() override { UseAutoIncIdNr = true; }
  void EingabePruefen() override { CheckSpalteEingabe(tvWorkGridDB->Column(FormArgument == "check" ? "Nme" : "Name")); }
  void DoBeforeClose() override
  {
    if (FormArgument == "close")
      throw std::logic_error("before close");
  }
};
const TFormRegistration<TSlipForm> Registration;

class SlipTest : public TWKTest
{
protected:
  SlipTest()
  {
    SetErrorDisplay([this](const QString &message) { Errors += message; });
  }
  static void Enter(const QString &name)
  {
    PressKey(Qt::Key_Insert);
    TypeText(name);
    PressKey(Qt::Key_Return);
    PressKey(Qt::Key_Escape);
  }
  QString Errors;
};

TEST_F(SlipTest, AWrongNameIsTold)
{
  Script.Expect("Adress has no field Nam");
  EXPECT_THROW(OpenWindow<TSlipForm>("field"), TAbort);
  OpenWindow<TSlipForm>("check");
  Enter("Ek");
  EXPECT_TRUE(Errors.contains("tvWorkGridDB has no column Nme")) << Errors;
}

TEST_F(SlipTest, AFaultInClosingIsShownAndTheSettingsAreSaved)
{
  EXPECT_TRUE(CloseWindow(OpenWindow(TSlipForm::staticMetaObject.className(), "close")));
  EXPECT_TRUE(Errors.contains("before close"));
  EXPECT_TRUE(TIniFile(GetFormIniName(4712)).HasKey("Settings", "TimeFormat"));
}

TEST_F(SlipTest, RecordsGetTheirNumbersAndCodeCanChangeThem)
{
  const auto form = OpenWindow<TSlipForm>({}, {1200, 400});
  EXPECT_LT(form->miOwn->x(), form->mpSuchen->x());
  Enter("Ek");
  Enter("Berg");
  TTable &table = form->WorkDB;
  for (table.First(); !table.Eof(); table.Next()) {
    table.Edit();
    table.Set("Name", table.Str("Name") + table.Str("IdNr"));
    table.Post();
  }
  EXPECT_EQ(ShownTexts(form->tvWorkGridDB, "Name"), "Ek1 Berg2");
  EXPECT_TRUE(CloseWindow(form));
  EXPECT_EQ(Errors, "");
}

TEST_F(WorkFormTest, AViewNumbersItsNewRecords)
{
  Form->WorkTabs->setCurrentIndex(1);
  Key(Qt::Key_Insert);
  TypeText("Lind");
  Key(Qt::Key_Return);
  Key(Qt::Key_Escape);
  EXPECT_EQ(Wert("Adress", 2, "Name"), "Lind");
}

TEST_F(WorkFormTest, AComposedLetterBeginsTheEdit)
{
  ClickCell(View, 0, "Ort");
  for (const char *letter : {"Č", "é"}) {
    QInputMethodEvent composed;
    composed.setCommitString(letter);
    ASSERT_TRUE(QApplication::focusWidget()->testAttribute(Qt::WA_InputMethodEnabled));
    QApplication::sendEvent(QApplication::focusWidget(), &composed);
  }
  Key(Qt::Key_Return);
  EXPECT_EQ(Wert("Club", 3, "Ort"), "Čé");
}

class StageFormTest : public TWKTest
{
public:
  StageFormTest()
      : TWKTest(2)
  {
  }
};

TEST_F(StageFormTest, TwoViewsShowTheSameTableAndOneHasNone)
{
  Bahn("Lang", {31});
  const std::unique_ptr<TStartForm> form(CreateForm<TStartForm>(nullptr));
  form->setAttribute(Qt::WA_DeleteOnClose, false);
  form->show();
  form->activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(form.get()));
  form->fld_ZeitFormat->setFocus();
  Click(form->miInsert); // leads the keyboard from the settings to the new record
  TypeText("7");
  ASSERT_TRUE(form->tvWorkGridDB->CellEdit());
  EXPECT_EQ(form->tvWorkGridDB->CellEdit()->text(), "7");
  PressKey(Qt::Key_Escape);
  form->miSuchen->setFocus();
  form->WorkTabs->setCurrentIndex(1);
  TGridView *view = form->WorkGrid->ActiveView();
  EXPECT_EQ(QApplication::focusWidget(), view);
  ClickCell(view, 0, "Bez");
  TypeText("Kurz");
  EXPECT_FALSE(form->fld_MT->isEnabled()); // another stage has other records
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Wert("Bahnen1", 1, "Bez"), "Kurz");
  form->WorkTabs->setCurrentIndex(2);
  for (const int key : {Qt::Key_Insert, Qt::Key_Return, Qt::Key_Escape})
    PressKey(key);
  PressKey(Qt::Key_Delete, Qt::ControlModifier);
  form->close();
}

TEST_F(StageFormTest, FollowsTheStageAndTheTimeFormat)
{
  Bahn("Lang", {31}, 1, {{"JagdStartZ1", Zeit("0:30:00")}});
  Bahn("Kurz", {31}, 2, {{"JagdStartZ1", Zeit("1:05:00")}});
  Bahn("Mittel", {31}, 2, {{"JagdStartZ1", Zeit("2:05:00")}});
  const std::unique_ptr<TStartForm> form(CreateForm<TStartForm>(nullptr));
  form->setAttribute(Qt::WA_DeleteOnClose, false);
  form->show();
  EXPECT_EQ(ShownTexts(form->tvWorkGridDB, "JagdStartZ1"), "10:30:00");
  form->fld_Etappe->stepUp();
  EXPECT_EQ(ShownTexts(form->tvWorkGridDB, "JagdStartZ1"), "11:05:00 12:05:00");
  form->fld_ZeitAbs->SetWKZeitAbs(false);
  form->fld_ZeitFormat->SetWKZeitFormat(MMMSS);
  EXPECT_EQ(ShownTexts(form->tvWorkGridDB, "JagdStartZ1"), "65:00 125:00");
  form->resize(800, 300);
  TakePicture(*form, "work_stage");
  form->close();
}

} // namespace

#include "WorkFormTest.moc"
