#include "shell/forms/BaseDlgForm.h"

#include "foundation/controls/InputControl.h"
#include "foundation/controls/Pictures.h"
#include "foundation/controls/ScrollPage.h"
#include "foundation/controls/Style.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "platform/grid/Grid.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/ScreenRoom.h"
#include "shell/forms/FormHelp.h"

#include <QLayout>
#include <QScopedValueRollback>
#include <QShortcut>

namespace {
constexpr int ButtonWidth = 117, PageMargin = 8, FrameButtons = 120;

void FocusFirstField(QWidget *page)
{
  for (QWidget *field = page->nextInFocusChain(); page->isAncestorOf(field); field = field->nextInFocusChain())
    if (field->focusPolicy() & Qt::TabFocus) {
      field->setFocus();
      return;
    }
}
} // namespace

TBaseDlgForm::TBaseDlgForm(QWidget *owner)
    : TFormMessageReceiver<QDialog>(owner ? owner->window() : nullptr),
      TFormCore(this)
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
  miCfg->hide();
  miView->hide();

  TBuild page(form.Add<TVNScrollPage>(""));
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
    const auto menus = findChildren<TVNSubMenu *>();
    if (std::any_of(menus.begin(), menus.end(), [](const TVNSubMenu *menu) { return menu->isVisible(); }))
      HideSubMenus(this);
    else if (btn_Cancel->isVisible())
      btn_Cancel->click();
  });
}

void TBaseDlgForm::Init()
{
  RunCreation([this] {
    BuildFrame();
    DoBeforeInit();
    TranslateWindow();
    SetSizing();
    miHilfe->setVisible(HelpContext > 0 && IsHelpInstalled());
    FormTitle->setVisible(!miHilfe->isHidden() || !miCfg->isHidden() || !miView->isHidden());
    DoBeforeLinkDatabase();
    LinkDatabase();
    OpenDatabase();
    Creating = false;
    DoInit();
  });
  CenterFormOnOwner(this);
}

void TBaseDlgForm::SetSizing()
{
  const int title = QFontMetrics(GetAppFont(true)).horizontalAdvance(windowTitle());
  BottomPanel->setMinimumWidth(title + FrameButtons); // the desktop shows the whole title
  adjustSize();
  if (AllowResize) // Qt alone grants two thirds of the screen
    resize(sizeHint().boundedTo(screen()->availableSize() * 0.9).expandedTo(size()));
  if (!AllowResize)
    layout()->setSizeConstraint(QLayout::SetFixedSize); // follows its content
  else if (AppCfg)
    ReadFormPosition(this, GetIniDateiName());
  if (AllowResizeVerticalOnly)
    setFixedWidth(sizeHint().width());
}

void TBaseDlgForm::AlignWindow()
{
  constexpr int Below = 30;
  if (!parentWidget() || std::exchange(AlignedOK, true))
    return;
  const QRect owner = parentWidget()->geometry();
  move(owner.x() + owner.width() / 2, owner.y() + Below);
  KeepOnScreen(*this);
}

int TBaseDlgForm::ShowModal()
{
  QCoreApplication::sendPostedEvents(this, FormMessageType()); // a caller may have given the dialog an icon
  if (!AllowResize)
    adjustSize();
  if (!std::exchange(AlignedOK, true))
    CenterFormOnOwner(this);
  const auto layer = ShowDimLayer(parentWidget(), IsDarkLayer);
  const int result = exec();
  return result == mrNone ? mrCancel : result;
}

void TBaseDlgForm::showEvent(QShowEvent *event)
{
  TFormMessageReceiver::showEvent(event);
  if (event->spontaneous())
    return;
  if (!IsIconLocked && parentWidget() && parentWidget() != MainForm())
    setWindowIcon(parentWidget()->windowIcon());
  RunGuarded([this] { DoAfterShow(); });
}

void TBaseDlgForm::ShowCancelAsClose(bool asClose)
{
  btn_Cancel->setText(asClose ? MLTranslate("Schliessen") : MLTranslate("Abbrechen"));
  btn_Cancel->setIcon(GetPicture(asClose ? "btn_Close" : "btn_Cancel"));
}

void TBaseDlgForm::ConfirmByRow(TGridView &view)
{
  Connect(&view, &TGridView::CellDoubleClicked, this, [this] { btn_OK->click(); });
  view.OnKeyDown = [this](QKeyEvent &key) {
    const bool isEnter = key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
    if (isEnter)
      btn_OK->click();
    return isEnter;
  };
}

void TBaseDlgForm::btn_OKClick()
{
  if (IsAtWork) // the second click of an impatient user, while the work lets events run
    return;
  const QScopedValueRollback<bool> atWork(IsAtWork, true);
  const TWaitCursor waiting;
  ClearFehler();
  btn_OK->setFocus();
  CheckEditFelder();
  EingabePruefen();
  AbortOnFehler();
  Links.Store();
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
  if (btn_Cancel->isEnabled()) // else only OK ends the dialog
    done(mrCancel);
}

void TBaseDlgForm::done(int result)
{
  RunGuarded([this] { DoBeforeClose(); });
  TFormMessageReceiver::done(result);
  if (parentWidget())
    parentWidget()->activateWindow();
}

void TBaseDlgForm::Destroy()
{
  RunGuarded([this] { DoDestroy(); });
  RunGuarded([this] { CloseDatabase(); });
  RunSaving([this] {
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
  event->ignore();
}

void TBaseDlgForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg == TFormMsg::KeepIcon)
    IsIconLocked = true;
}

TDlg<TBaseDlgForm> CreateDlgByName(const QString &className, QWidget *owner, const QVariant &argument)
{
  return TDlg(qobject_cast<TBaseDlgForm *>(CreateFormByName(className, owner, argument)));
}
