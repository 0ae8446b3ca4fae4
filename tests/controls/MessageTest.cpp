#include "foundation/controls/Buttons.h"
#include "foundation/controls/Panels.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/VNMessageDlgForm.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/text/MLTranslator.h"
#include "kit/TestKit.h"

namespace {

class MessageTest : public TAppTest
{
public:
  using TDlg = TVNMsgDlgTyp;
  static inline const QString LongText = "Diese Funktion ist nur sinnvoll, falls Startstempel verwendet "
                                         "werden.\\\\nDiese Einstellung wird jetzt angepasst.";
  // Presses a key in the open dialog.
  int Answer(TDlg kind, Qt::Key key, const QString &text = LongText)
  {
    TVNMessageDlgForm dialog(nullptr);
    dialog.SetMessage(kind, "Warnung", text);
    QTimer::singleShot(0, &dialog, [&] {
      TakePicture(dialog, QString("Message%1_%2_%3").arg(int(kind)).arg(text.size()).arg(Translator.Language()));
      Focused = QApplication::focusWidget() ? QApplication::focusWidget()->objectName() : QString();
      Size = dialog.size();
      QTest::keyClick(QApplication::focusWidget() ? QApplication::focusWidget() : &dialog, key);
    });
    return dialog.ShowModal();
  }
  TMLTranslator Translator{nullptr};
  QString Focused;
  QSize Size;
};

TEST_F(MessageTest, EveryKindHasItsDefaultAndItsResults)
{
  struct TCase {
    TDlg Kind;
    const char *Focused;
    int Enter;
  };
  const TCase cases[] = {
      {TDlg::mdtFehler, "btn_OK", mrOk},         {TDlg::mdtMeldung, "btn_OK", mrOk},
      {TDlg::mdtFrage, "btn_Yes", mrYes},        {TDlg::mdtFrageNein, "btn_No", mrNo},
      {TDlg::mdtFrageIstOK, "btn_OK", mrOk},     {TDlg::mdtFrageAbbruch, "btn_Yes", mrYes},
      {TDlg::mdtFrageAbbruchAlle, "", mrCancel},
  };
  for (const TCase &c : cases) {
    SCOPED_TRACE(int(c.Kind));
    Translator.SetLanguage(2);
    EXPECT_EQ(Answer(c.Kind, Qt::Key_Escape), mrCancel);
    EXPECT_EQ(Focused, c.Focused);
    Translator.SetLanguage(3);
    EXPECT_EQ(Answer(c.Kind, c.Enter == mrCancel ? Qt::Key_Escape : Qt::Key_Return), c.Enter);
  }
}

TEST_F(MessageTest, AnEnterKeyThatIsStillHeldDownAnswersNothing)
{
  TVNMessageDlgForm dialog(nullptr);
  dialog.SetMessage(TDlg::mdtFrage, "Zielzeiten eingeben", LongText);
  QTimer::singleShot(0, &dialog, [&] {
    auto *yes = dialog.findChild<TVNButton *>("btn_Yes");
    QKeyEvent repeated(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
    QApplication::sendEvent(yes, &repeated);
    EXPECT_TRUE(dialog.isVisible());
    QTest::keyClick(yes, Qt::Key_Return);
  });
  EXPECT_EQ(dialog.ShowModal(), mrYes);
}

TEST_F(MessageTest, AMessageGoesAwayWhenItIsOver)
{
  TVNMessageDlgForm dialog(nullptr);
  dialog.SetMessage(TDlg::mdtFehler, "Fehler", LongText);
  int looks = 0;
  EXPECT_EQ(dialog.ShowModal([&] { return ++looks == 2; }), mrCancel);
}

TEST_F(MessageTest, WidthFollowsTheText)
{
  Answer(TDlg::mdtMeldung, Qt::Key_Return, "Kurz.");
  const int full = Size.width();
  Answer(TDlg::mdtMeldung, Qt::Key_Return, "Dieser Text passt genau auf eine Zeile");
  EXPECT_LT(Size.width(), full);
  const int line = Size.height();
  Answer(TDlg::mdtMeldung, Qt::Key_Return, QString("Ein langer Text. ").repeated(20));
  EXPECT_EQ(Size.width(), full);
  EXPECT_GT(Size.height(), line);
  Answer(TDlg::mdtMeldung, Qt::Key_Return, QString("Liste_").repeated(60) + ".html");
  EXPECT_GT(Size.height(), line) << "a file name has no place to break";
  Answer(TDlg::mdtMeldung, Qt::Key_Return, QString("Zeile\n").repeated(200));
  EXPECT_LT(Size.height(), QGuiApplication::primaryScreen()->geometry().height());
  Answer(TDlg::mdtFrageAbbruchAlle, Qt::Key_Escape, "Kurz.");
  EXPECT_GT(Size.width(), full);
}

TEST_F(MessageTest, AnOwnerThatClosesTakesItsMessageAlong)
{
  QPointer<QWidget> owner = new QWidget;
  owner->show();
  auto *dialog = new TVNMessageDlgForm(owner);
  QTimer::singleShot(0, dialog, [&] { owner->deleteLater(); });
  EXPECT_EQ(dialog->ShowModal(), mrCancel);
  EXPECT_FALSE(owner);
}

TEST_F(MessageTest, AProgressBoxCountsItsSteps)
{
  TWartebox box(nullptr, "Importiere neue Daten ...", "Import");
  auto *bar = box.findChild<TVNProgressbar *>("pb_Status");
  box.Show();
  box.StepStatus(false);
  EXPECT_EQ(bar->value(), 0);
  box.InitBar(1, 230);
  box.StepStatus(true);
  box.StepStatus(true);
  EXPECT_EQ(bar->StatusText(), "2/230");
  for (int i = 0; i < 100; i++)
    box.StepStatus(false);
  box.OfferCancel();
  for (const int language : {2, 3}) {
    Translator.SetLanguage(language);
    box.WriteLabel(LongText);
    box.SetCaption(MLTranslate("Bitte warten"));
    TakePicture(box, QString("Wartebox%1").arg(language));
    const auto *label = box.findChild<TVNLabel *>("fld_Label");
    EXPECT_GE(label->height(), label->heightForWidth(label->width()));
  }
}

TEST_F(MessageTest, AProgressBoxGuardsItsWindowUntilTheWorkIsDone)
{
  QWidget window;
  window.show();
  window.activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
  {
    TWartebox box(nullptr, "Ueberpruefe Stempelzeiten ...");
    box.Show();
    EXPECT_EQ(box.parentWidget(), &window);
    QTest::keyClick(&box, Qt::Key_Escape);
    box.close();
    EXPECT_TRUE(box.isVisible());
  }
  EXPECT_TRUE(window.isVisible());
}

} // namespace
