/*
 * Builds a dialog from a title bar, a page and a row of buttons, and runs it until OK or Cancel.
 * Init comes first, because it creates the controls that the other methods use; derived classes
 * add their part in hooks such as BuildControls, DoBeforeInit, DoInit and DoOK. OK checks the
 * input, stores it and then closes a modal dialog, while Cancel goes through reject; both end in
 * done. AlignWindow and ShowModal share AlignedOK, so the dialog is placed once and later keeps
 * the position the user gave it.
 */
#include "shell/BaseDlgForm.h"

#include "foundation/AppCfg.h"
#include "foundation/FormHelpers.h"
#include "foundation/FormIni.h"
#include "foundation/controls/InputControl.h"
#include "foundation/controls/Style.h"
#include "platform/windows/Feedback.h"
#include "shell/FormHelp.h"

namespace {
constexpr int ButtonWidth = 117, PageMargin = 8, FrameButtons = 120;

// Errors of a step that must not keep a dialog from closing.
void IgnoreErrors(const std::function<void()> &step)
{
  try {
    step();
  } catch (...) {
  }
}

void FocusFirstField(QWidget *page)
{
  // The page is not its own ancestor, so the loop ends at the first widget outside it and also
  // when the chain comes round to the page.
  for (QWidget *field = page->nextInFocusChain(); page->isAncestorOf(field); field = field->nextInFocusChain())
    if (field->focusPolicy() & Qt::TabFocus) {
      field->setFocus();
      return;
    }
}
} // namespace

TBaseDlgForm::TBaseDlgForm(QWidget *owner)
    : TFormMessageReceiver<QDialog>(owner ? owner->window() : nullptr),
      TFeldPruefung(this)
{
}

void TBaseDlgForm::BuildFrame()
{
  TBuild form(this);
  form.Tight();

  TBuild title = form.Panel(VN(FormTitle)).Row();
  title.Add(VN(FormIcon));
  title.Stretch();
  title.Item(VN(miCfg), "Einstellungen");
  title.Item(VN(miView), "Ansicht", "Menues und Panels verbergen/anzeigen");
  title.Item(VN(miHilfe), "Hilfe", "Hilfe zu dieser Funktion", "F1", [this] { ShowHelpTopic(this, HelpContext); });
  // Both stay hidden unless a derived class shows them; Init hides the title bar when no item is
  // left in it.
  miCfg->hide();
  miView->hide();

  TBuild page = form.Column();
  page.Container()->layout()->setContentsMargins(PageMargin, PageMargin, PageMargin, PageMargin);
  BuildControls(page);
  FocusFirstField(page.Container());

  TBuild bottom = form.Panel(VN(BottomPanel)).Row();
  bottom.Stretch();
  bottom.Add(VN(btn_OK), "OK", "", &TBaseDlgForm::btn_OKClick);
  bottom.Add(VN(btn_Cancel), "Abbrechen", "", &TBaseDlgForm::reject);
  for (TVNButton *button : {btn_OK, btn_Cancel})
    button->setMinimumWidth(ButtonWidth);
  for (TVNMenuPanel *panel : {FormTitle, BottomPanel}) {
    panel->SetFillColor(VNColor::Light);
    panel->layout()->setContentsMargins(PageMargin, 4, PageMargin, 4);
  }
  FormTitle->SetFrameSides(Qt::BottomEdge);
  BottomPanel->SetFrameSides(Qt::TopEdge);
  SetDiscardsInput(btn_Cancel);
  btn_OK->setDefault(true);

  Connect(new QShortcut(Qt::Key_F1, this), &QShortcut::activated, miHilfe, &QAbstractButton::click);
  // Before the field that has the focus, which would undo its last change.
  Connect(new QShortcut(Qt::Key_Escape, this), &QShortcut::activated, this, [this] {
    // The first Escape closes an open menu and leaves the dialog alone; the next one cancels.
    // Without a visible Cancel button nothing happens.
    const auto menus = findChildren<TVNSubMenu *>();
    if (std::any_of(menus.begin(), menus.end(), [](const TVNSubMenu *menu) { return menu->isVisible(); }))
      HideSubMenus(this);
    else if (btn_Cancel->isVisible())
      btn_Cancel->click();
  });
}

void TBaseDlgForm::Init()
{
  const TWaitCursor waiting;
  HideSubMenus();
  try {
    BuildFrame();
    // Drops the leading T of the class: TBaseDlgForm gives BaseDlgForm.
    if (objectName().isEmpty())
      setObjectName(QString(metaObject()->className()).mid(1));
    DoBeforeInit();
    MLTranslateForm(this);
    TranslateTexts();
    SetSizing();
    miHilfe->setVisible(HelpContext > 0 && IsHelpInstalled());
    // Asks isHidden, since isVisible is false for every child until the dialog itself is shown.
    FormTitle->setVisible(!miHilfe->isHidden() || !miCfg->isHidden() || !miView->isHidden());
    Creating = false;
    DoInit();
  } catch (const TAbort &) {
    throw;
  } catch (const std::exception &e) {
    qWarning("%s: %s", metaObject()->className(), e.what());
    FehlerDlgAbort(parentWidget(), "Diese Funktion kann nicht aufgerufen werden, weil die dafuer benoetigten Daten "
                                   "nicht vorhanden oder fehlerhaft sind.");
  }
  CenterFormOnOwner(this);
}

QString TBaseDlgForm::GetIniDateiName() const
{
  const QString name = GetFormIniName(HelpContext);
  return IsSpecialFormat ? InsertIniNameSuffix(name, AppCfg->GetSpecialIniText()) : name;
}

void TBaseDlgForm::SetSizing()
{
  const int title = QFontMetrics(GetAppFont(true)).horizontalAdvance(windowTitle());
  // A title 200 pixels wide gives a minimum of 320.
  BottomPanel->setMinimumWidth(title + FrameButtons); // the desktop shows the whole title
  adjustSize();
  if (!AllowResize)
    layout()->setSizeConstraint(QLayout::SetFixedSize); // follows its content
  else if (AppCfg)
    ReadFormPosition(this, GetIniDateiName());
  // Comes after the stored position was read, so a stored width does not count.
  if (AllowResizeVerticalOnly)
    setFixedWidth(sizeHint().width());
}

void TBaseDlgForm::AlignWindow()
{
  constexpr int Below = 30, Border = 10;
  // Without a parent the flag stays untouched, and ShowModal still centres the dialog.
  if (!parentWidget() || std::exchange(AlignedOK, true))
    return;
  const QRect owner = parentWidget()->geometry(), screen = parentWidget()->screen()->availableGeometry();
  // Shrinks first, because std::clamp needs an upper limit that is not below the lower one.
  resize(size().boundedTo(screen.size() - QSize(Border, Border)));
  // The left edge goes to the middle of the owner, as far as the screen allows. On a screen from 0
  // to 1199, an owner at 0 with a width of 1000 asks for 500, but a dialog 800 wide gets 400.
  // QRect::right() is the last pixel inside, hence the + 1.
  move(std::clamp(owner.x() + owner.width() / 2, screen.left(), screen.right() + 1 - width()),
       std::clamp(owner.y() + Below, screen.top(), screen.bottom() + 1 - height()));
}

int TBaseDlgForm::ShowModal()
{
  QCoreApplication::sendPostedEvents(this, FormMessageType()); // a caller may have given the dialog an icon
  if (!AllowResize)
    adjustSize();
  if (!std::exchange(AlignedOK, true))
    CenterFormOnOwner(this);
  // Held in a variable so that the layer lasts as long as exec().
  const auto layer = ShowDimLayer(parentWidget(), IsDarkLayer);
  const int result = exec();
  return result == mrNone ? mrCancel : result;
}

void TBaseDlgForm::showEvent(QShowEvent *event)
{
  TFormMessageReceiver::showEvent(event);
  // Spontaneous events come from the window system, for instance when a minimized window returns;
  // the hook is not for them.
  if (event->spontaneous())
    return;
  if (!IsIconLocked && parentWidget() && parentWidget() != MainForm())
    setWindowIcon(parentWidget()->windowIcon());
  RunGuarded([this] { DoAfterShow(); });
}

void TBaseDlgForm::btn_OKClick()
{
  if (IsAtWork) // the second click of an impatient user, while the work lets events run
    return;
  // Set back also when a check leaves by an exception; otherwise OK would stay dead.
  const QScopedValueRollback<bool> atWork(IsAtWork, true);
  const TWaitCursor waiting;
  ClearFehler();
  // Takes the focus from the field being edited, so that its editing ends before the checks.
  btn_OK->setFocus();
  CheckEditFelder();
  EingabePruefen();
  // Both checks above come first, so the user sees all their faults together; nothing is stored
  // before this point.
  AbortOnFehler();
  FLinks.Store();
  DoOK();
  SetOKResult();
}

void TBaseDlgForm::SetOKResult()
{
  if (isModal())
    done(mrOk);
}

void TBaseDlgForm::reject()
{
  // Qt also comes here when the window is closed by its title bar.
  if (btn_Cancel->isEnabled()) // else only OK ends the dialog
    done(mrCancel);
}

void TBaseDlgForm::done(int result)
{
  IgnoreErrors([this] { DoBeforeClose(); });
  TFormMessageReceiver::done(result);
  if (parentWidget())
    parentWidget()->activateWindow();
}

void TBaseDlgForm::Destroy()
{
  // Guarded one by one, so the position is written even when DoDestroy fails.
  IgnoreErrors([this] { DoDestroy(); });
  IgnoreErrors([this] {
    if (AppCfg)
      WriteFormPosition(this, GetIniDateiName());
  });
}

// What no control has taken. Enter confirms only when no field has the focus; buttons take it themselves.
void TBaseDlgForm::keyPressEvent(QKeyEvent *event)
{
  const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
  if (enter && (!focusWidget() || focusWidget() == this) && btn_OK->isVisible())
    btn_OK->click();
  // QDialog's own handler is left out on purpose: it would press the default button on Enter in a
  // field.
  event->ignore();
}

void TBaseDlgForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg == TFormMsg::RestoreSelection)
    DoRestoreSelection(message);
  else if (message.Msg == TFormMsg::KeepIcon)
    IsIconLocked = true;
}
