/*
 * Drives real modal dialogs with simulated clicks and keys, and checks the order of their hooks,
 * how faults are shown, how they close and what they store. TTestDlg writes each hook into a log,
 * and Run starts a dialog and plays the steps of a test inside its modal loop. Linked values, the
 * log and the result of ShowModal then tell what happened. Size and column layouts go through
 * settings files, so those tests create a dialog anew to see what was kept.
 */
#include "foundation/controls/InputControl.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "kit/TestKit.h"
#include "platform/files/IniFile.h"
#include "platform/grid/Grid.h"
#include "shell/forms/VNNummernForm.h"
#include "shell/settings/OLCfgFormatForm.h"

namespace {

class TTestDlg : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::btn_Cancel, TBaseDlgForm::btn_OK, TBaseDlgForm::AllowResize;
  using TBaseDlgForm::TBaseDlgForm;

  // Both are set by BuildControls. A test that wants OK to succeed must fill fld_Ort, which starts
  // empty and is checked like fld_Name.
  TVNTextEdit *fld_Name, *fld_Ort;
  QStringList Log;
  // Runs inside DoOK, so a test can act while the dialog is still busy with its work.
  std::function<void()> WhileAtWork;
  bool StayOpen = false;
  QString Name = "Ahlert";

protected:
  void BuildControls(TBuild &page) override
  {
    setWindowTitle("Verein");
    HelpContext = 42;
    page.Add(VN(fld_Name), "Name");
    page.Add(VN(fld_Ort), "Ort");
    // The link carries Name into the field and, once OK has passed the checks, back again. fld_Ort
    // has none, so its text stays in the control.
    Link(fld_Name, Name);
    Log += "Build";
  }
  void DoBeforeInit() override { Log += "BeforeInit"; }
  void TranslateTexts() override { Log += "Translate"; }
  void DoInit() override { Log += "Init"; }
  void DoAfterShow() override { Log += "AfterShow"; }
  void EingabePruefen() override
  {
    CheckFeldEingabe(fld_Name);
    CheckFeldEingabe(fld_Ort);
    Log += "Pruefen";
  }
  void DoOK() override
  {
    // Name is logged rather than the field, which shows that the linked value has been written
    // back before DoOK runs.
    Log += "OK " + Name;
    if (WhileAtWork)
      WhileAtWork();
  }
  void SetOKResult() override
  {
    // Without the call of the base class no result is set, and the dialog stays open after
    // successful work.
    if (!StayOpen)
      TBaseDlgForm::SetOKResult();
  }
  void DoBeforeClose() override { Log += "BeforeClose"; }
};

class DialogTest : public TAppTest
{
public:
  DialogTest()
  {
    Owner.resize(800, 600);
    Owner.show();
  }

  // Runs the steps in the open dialog; each begins when the dialog waits for the user.
  template <class TForm> int Run(TForm &dialog, const std::function<void()> &steps)
  {
    // The timer fires once the modal loop runs, since ShowModal blocks the code after it. For the
    // same reason the steps may be captured by reference.
    QTimer::singleShot(0, &dialog, [&] {
      EXPECT_TRUE(QTest::qWaitForWindowActive(&dialog));
      steps();
      EXPECT_FALSE(dialog.isVisible()) << "the dialog is still open";
      // Closes a dialog that the steps have left open, so that the test fails instead of waiting
      // in ShowModal for ever.
      if (dialog.isVisible())
        static_cast<QDialog &>(dialog).done(mrNone);
    });
    return dialog.ShowModal();
  }
  // Goes to whichever control has the focus, so the effect of Enter depends on where the steps
  // have put it.
  static void Key(Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); }

  TTolvaAppCfg Cfg;
  QWidget Owner;
};

TEST_F(DialogTest, HooksRunInTheirOrder)
{
  const auto dialog = CreateDlg<TTestDlg>(&Owner);
  const int result = Run(*dialog, [&] {
    EXPECT_TRUE(dialog->fld_Name->hasFocus());
    dialog->fld_Name->setText("  Berger ");
    dialog->fld_Ort->setText("x");
    QTest::mouseClick(dialog->btn_OK, Qt::LeftButton);
  });
  EXPECT_EQ(result, mrOk);
  // The spaces around "Berger" are gone from the value, and the check comes before the work.
  EXPECT_EQ(dialog->Log.join(' '), "Build BeforeInit Translate Init AfterShow Pruefen OK Berger BeforeClose");
}

TEST_F(DialogTest, FaultsKeepItOpen)
{
  const auto dialog = CreateDlg<TTestDlg>(&Owner);
  const int result = Run(*dialog, [&] {
    dialog->fld_Name->clear();
    dialog->fld_Ort->setFocus();
    QTest::mouseClick(dialog->btn_OK, Qt::LeftButton);
    EXPECT_TRUE(dialog->isVisible());
    // The focus leaves fld_Ort for the first field at fault, although both are empty and both are
    // marked.
    EXPECT_TRUE(dialog->fld_Name->hasFocus());
    EXPECT_EQ(TakeBeeps(), QList{TBeep::Error});
    EXPECT_EQ(dialog->findChildren<TVNFehlerHintPanel *>().size(), 2);
    QTest::keyClick(dialog->fld_Name, 'A');
    const auto marks = dialog->findChildren<TVNFehlerHintPanel *>();
    // Counts the visible marks, because a hidden panel can still be a child of the dialog.
    EXPECT_EQ(std::count_if(marks.begin(), marks.end(), std::mem_fn(&QWidget::isVisible)), 1)
        << "that of a field goes when it is typed in";

    // a text that its field refuses
    dialog->fld_Name->SetMaxLength(2);
    dialog->fld_Name->setText("abc");
    dialog->fld_Ort->setText("x");
    dialog->fld_Name->setFocus();
    QTest::mouseClick(dialog->btn_OK, Qt::LeftButton);
    // Lets queued events run, so that the focus is tested where it comes to rest.
    ProcessMessages();
    EXPECT_TRUE(dialog->isVisible());
    EXPECT_TRUE(dialog->fld_Name->hasFocus());
    EXPECT_TRUE(IsControlFormatFehler(dialog->fld_Name));
    // A refused text must not reach the linked value: "abc" is too long for two characters, so the
    // old name stays.
    EXPECT_EQ(dialog->Name, "Ahlert");

    dialog->fld_Name->setText("ab");
    dialog->StayOpen = true;
    QTest::mouseClick(dialog->btn_OK, Qt::LeftButton);
    EXPECT_TRUE(dialog->isVisible());
    // The value is taken over by the successful OK, and the Cancel that follows does not take it
    // back.
    EXPECT_EQ(dialog->Name, "ab");
    QTest::mouseClick(dialog->btn_Cancel, Qt::LeftButton);
  });
  EXPECT_EQ(result, mrCancel);
}

TEST_F(DialogTest, EnterAndEscape)
{
  const auto dialog = CreateDlg<TTestDlg>(&Owner);
  EXPECT_EQ(Run(*dialog,
                [&] {
                  // With both fields filled OK would succeed, so a dialog still open after Enter
                  // shows that Enter in a field does not press OK.
                  dialog->fld_Ort->setText("x");
                  Key(Qt::Key_Return);
                  EXPECT_TRUE(dialog->isVisible());
                  Key(Qt::Key_Escape);
                }),
            mrCancel);
  EXPECT_EQ(Run(*dialog,
                [&] {
                  dialog->btn_Cancel->setFocus();
                  Key(Qt::Key_Return);
                }),
            mrCancel);
  EXPECT_EQ(Run(*dialog,
                [&] {
                  // This OK needs no new text, because the same dialog object still has the "x" of
                  // the first run in fld_Ort.
                  dialog->btn_OK->setFocus();
                  Key(Qt::Key_Return);
                }),
            mrOk);
  EXPECT_EQ(Run(*dialog,
                [&] {
                  dialog->fld_Name->SetMaxLength(1); // Cancel works with a wrong text too
                  dialog->fld_Name->setText("abc");
                  dialog->fld_Name->setFocus();
                  QTest::mouseClick(dialog->btn_Cancel, Qt::LeftButton);
                }),
            mrCancel);
  EXPECT_TRUE(TakeBeeps().isEmpty());
}

TEST_F(DialogTest, ASecondClickOnOKDoesNotRepeatTheWork)
{
  const auto dialog = CreateDlg<TTestDlg>(&Owner);
  dialog->fld_Ort->setText("x");
  // The click arrives while DoOK is running. If it were let through, DoOK would call this function
  // again, and that would click again without end.
  dialog->WhileAtWork = [&] { QTest::mouseClick(dialog->btn_OK, Qt::LeftButton); }; // events run meanwhile
  EXPECT_EQ(Run(*dialog, [&] { QTest::mouseClick(dialog->btn_OK, Qt::LeftButton); }), mrOk);
  EXPECT_EQ(dialog->Log.count("OK Ahlert"), 1);
}

TEST_F(DialogTest, EscapeClosesAnOpenListAndNotTheDialog)
{
  const auto dialog = CreateDlg<TTestDlg>(&Owner);
  auto *combo = new TVNChoiceCombo(&*dialog, {"Name", "Ort"});
  Run(*dialog, [&] {
    combo->showPopup();
    // The key goes to the list itself, since an open popup takes the keys before the dialog does.
    QTest::keyClick(combo->view(), Qt::Key_Escape);
    EXPECT_FALSE(combo->view()->isVisible());
    EXPECT_TRUE(dialog->isVisible());
    dialog->btn_Cancel->click();
  });
}

TEST_F(DialogTest, KeepsItsSizeOnlyWhenItMayChange)
{
  {
    // The inner block destroys the dialog before its file is read. Equal minimum and maximum sizes
    // are what makes it fixed.
    const auto dialog = CreateDlg<TTestDlg>(&Owner);
    Run(*dialog, [&] {
      EXPECT_EQ(dialog->minimumSize(), dialog->maximumSize());
      Key(Qt::Key_Escape);
    });
  }
  TIniFile ini(GetFormIniName(42));
  EXPECT_GT(ini.ReadInteger("TestDlg", "Width", 0), 0);
  ini.WriteInteger("TestDlg", "Width", 555);
  ini.WriteInteger("TestDlg", "Height", 444);
  ini.Save();
  // It has no Q_OBJECT of its own, so its meta object still bears the name TTestDlg, and the size
  // stored under "TestDlg" is expected to apply to it.
  class TResizable : public TTestDlg
  {
  public:
    using TTestDlg::TTestDlg;
    void DoBeforeInit() override { AllowResize = true; }
  };
  EXPECT_EQ(CreateDlg<TResizable>(&Owner)->size(), QSize(555, 444));
  // The stored size is there for this dialog too, but it must be ignored because AllowResize was
  // not set.
  EXPECT_NE(CreateDlg<TTestDlg>(&Owner)->size(), QSize(555, 444));
}

TEST_F(DialogTest, StandsOverItsOwnerOrBesideIt)
{
  Owner.setGeometry(0, 0, 600, 500);
  const auto over = CreateDlg<TTestDlg>(&Owner), beside = CreateDlg<TTestDlg>(&Owner);
  beside->AlignWindow();
  for (const auto *dialog : {&over, &beside})
    Run(**dialog, [&] { Key(Qt::Key_Escape); });
  // The centre of a rectangle is rounded to whole pixels, hence the tolerance of 1.
  EXPECT_NEAR(over->geometry().center().x(), Owner.geometry().center().x(), 1);
  EXPECT_EQ(beside->pos(), QPoint(300, 30));
}

TEST_F(DialogTest, AGridLayoutIsKeptUntilItsDesignChanges)
{
  class TGridDlg : public TTestDlg
  {
  public:
    using TTestDlg::TTestDlg;
    TGridView *View = nullptr;
    TGrid *Grid = nullptr;
    void DoInit() override
    {
      Grid = new TGrid(this);
      View = Grid->AddView("tvGrid");
      View->AddColumn({"Name", "Name"});
      // Must come before a stored layout is restored, as this is the state that BackToDesign
      // returns to.
      SaveOrgGridLayout(*Grid);
    }
    void Open(const QString &date)
    {
      GridLayouts.NewGridRelDate = date;
      RestoreGridLayout(*Grid);
    }
    // Each dialog saves its column widths when it goes, so the next one can find them.
    void DoDestroy() override { SaveGridLayout(*Grid); }
    void BackToDesign() { GridLayouts.RestoreOrg(*View, GetIniDateiName()); }
    int Width() const { return View->Column("Name")->Width(); }
  };
  int designed = 0;
  // Opens a dialog, reports the width it finds and leaves newWidth behind. The first call stores
  // 123, which the second finds. The third brings a newer design date, so 123 is dropped and the
  // designed width returns; it leaves 77, which the fourth finds under the same date.
  const auto open = [&](const QString &date, int newWidth) {
    const auto dialog = CreateDlg<TGridDlg>(&Owner);
    designed = dialog->Width();
    dialog->Open(date);
    const int width = dialog->Width();
    dialog->View->Column("Name")->SetWidth(newWidth);
    return width;
  };
  open("20160101", 123);
  EXPECT_EQ(open("20160101", 123), 123);
  EXPECT_EQ(open("20240102", 77), designed);
  EXPECT_EQ(open("20240102", 77), 77);
  const auto dialog = CreateDlg<TGridDlg>(&Owner);
  dialog->Open("20240102");
  dialog->BackToDesign();
  EXPECT_EQ(dialog->Width(), designed);
}

TEST_F(DialogTest, AFailureWhileItIsCreatedTellsOnce)
{
  class TFailing : public TTestDlg
  {
  public:
    using TTestDlg::TTestDlg;
    // The error is thrown during creation. The user gets one message, the caller gets a TAbort in
    // place of the runtime_error, and the wait cursor must be gone again.
    void DoInit() override { throw std::runtime_error("no data"); }
  };
  Script.Expect("Diese Funktion kann nicht aufgerufen werden");
  EXPECT_THROW(CreateDlg<TFailing>(&Owner), TAbort);
  EXPECT_FALSE(IsWaitCursorShown());
}

TEST_F(DialogTest, NumberEntry)
{
  // Returns the number, or -1 when the dialog was not left with OK. A max of 0 sets no limit, so
  // INT_MAX passes, while 100000 is refused with a max of 99999.
  const auto ask = [&](int preset, int max, const QString &keys) {
    const auto dialog = CreateDlg<TVNNummernForm>(&Owner, preset, "Anzahl:", "Zahl eingeben");
    dialog->maxWert = max;
    const int result = Run(*dialog, [&] {
      auto *edit = dialog->template findChild<TVNIntegerEdit *>("fld_Nummer");
      // The typed keys replace the preset; with no keys it stays as it is.
      edit->selectAll();
      QTest::keyClicks(edit, keys);
      QTest::mouseClick(dialog->template findChild<TVNButton *>("btn_OK"), Qt::LeftButton);
      if (dialog->isVisible())
        Key(Qt::Key_Escape);
    });
    return result == mrOk ? dialog->Nummer() : -1;
  };
  EXPECT_EQ(ask(0, 0, ""), 0);
  EXPECT_EQ(ask(-1, 0, ""), -1);
  EXPECT_EQ(ask(5, 0, "2147483647"), INT_MAX);
  EXPECT_EQ(ask(5, 99999, "100000"), -1);
  EXPECT_EQ(ask(5, 99999, "99999"), 99999);
}

TEST_F(DialogTest, DisplayFormatsAreStored)
{
  Cfg.ReportStdZeitAbs = false;
  Cfg.ReportStdZeitFormat = MMMSS;
  const auto dialog = CreateDlg<TOLCfgFormatForm>(&Owner);
  auto *format = dialog->findChild<TVNWKZeitFormatCombo *>("fld_ReportStdZeitFormat");
  EXPECT_EQ(Run(*dialog,
                [&] {
                  TakePicture(*dialog, "Anzeige-Formate");
                  EXPECT_EQ(format->WKZeitFormat(), MMMSS);
                  // Changing this setting also changes the choice in the other combo, from MMMSS
                  // to SSMMSS, without a step by the user.
                  dialog->findChild<TVNWKZeitAbsCombo *>("fld_ReportStdZeitAbs")->SetWKZeitAbs(true);
                  EXPECT_EQ(format->WKZeitFormat(), SSMMSS);
                  dialog->findChild<TVNCheckbox *>("fld_UseReportStdFormat")->setChecked(true);
                  QTest::mouseClick(dialog->findChild<TVNButton *>("btn_OK"), Qt::LeftButton);
                }),
            mrOk);
  // A new object reads the stored settings, which proves that they were saved and not merely
  // changed in memory.
  TTolvaAppCfg again;
  EXPECT_TRUE(again.UseReportStdFormat);
  EXPECT_EQ(again.ReportStdZeitFormat, SSMMSS);
}

} // namespace

#include "DialogTest.moc"
