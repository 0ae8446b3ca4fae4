/*
 * Shows a message with icon, text and up to four buttons and returns the answer. The constructor
 * builds all parts; SetMessage then picks buttons, picture and default from the Kinds table, and
 * ShowModal sizes, centres and runs the dialog. SetMessage must come before ShowModal, because the
 * layout is measured from the text and from the buttons that are not hidden. A button ends the
 * dialog through done, whose value ShowModal returns.
 */
#include "foundation/messages/VNMessageDlgForm.h"

#include "foundation/controls/Buttons.h"
#include "foundation/controls/InputControl.h"
#include "foundation/controls/Panels.h"
#include "foundation/controls/Pictures.h"
#include "foundation/controls/Style.h"
#include "foundation/messages/FormHelpers.h"
#include "platform/windows/Feedback.h"

#include <QHBoxLayout>
#include <QLayout>
#include <QScreen>
#include <QScrollBar>
#include <QTimer>
#include <QVBoxLayout>

namespace {
constexpr int ButtonWidth = 117, Space = 5, IconSize = 48, TextSpace = 10;

struct TKind {
  bool YesNo, OK, Cancel; // which buttons it has
  int Default;
  const char *Picture;
};

constexpr TKind Kinds[] = {
    {false, true, false, mrOk, "msg_Fehler"}, {false, true, false, mrOk, "msg_Meldung"},
    {true, false, false, mrYes, "msg_Frage"}, {true, false, false, mrNo, "msg_Frage"},
    {false, true, true, mrOk, "msg_Frage"},   {true, false, true, mrYes, "msg_Frage"},
    {true, true, true, mrNone, "msg_Frage"}, // OK stands for "Alle"
};
} // namespace

TVNMessageDlgForm::TVNMessageDlgForm(QWidget *owner)
    : TVNCaptionForm(OwnerOrActive(owner), Qt::Dialog)
{
  setFocusPolicy(Qt::ClickFocus); // Tab leads from button to button
  auto *body = new QHBoxLayout;
  body->setContentsMargins(TextSpace, TextSpace, TextSpace, TextSpace);
  body->setSpacing(TextSpace);
  imgIcon = new TVNImage(this);
  body->addWidget(imgIcon, 0, Qt::AlignTop);
  lblText = new TVNLabel(this);
  lblText->setObjectName("lblText");
  FTextBox = new QScrollArea(this); // for a text that is higher than the screen
  FTextBox->setFrameShape(QFrame::NoFrame);
  FTextBox->setFocusPolicy(Qt::NoFocus);
  FTextBox->setWidget(lblText);
  MsgPanel = new QVBoxLayout;
  MsgPanel->addWidget(FTextBox);
  body->addLayout(MsgPanel);
  body->addStretch(1);
  Content()->addLayout(body);

  auto *bottom = new TVNPanel(this);
  bottom->SetFillColor(VNColor::Light);
  BottomPanel = new QHBoxLayout(bottom);
  BottomPanel->setContentsMargins(Space, Space, Space, Space);
  BottomPanel->setSpacing(Space);
  BottomPanel->addStretch();
  btn_Yes = AddButton("btn_Yes", "Ja", mrYes);
  btn_No = AddButton("btn_No", "Nein", mrNo);
  btn_OK = AddButton("btn_OK", "OK", mrOk);
  btn_Cancel = AddButton("btn_Cancel", "Abbrechen", mrCancel);
  Content()->addWidget(bottom);
  // The window follows the size of its content, so the fixed size that AdjustLayout gives the text
  // box carries through to it.
  Content()->setSizeConstraint(QLayout::SetFixedSize);
}

TVNButton *TVNMessageDlgForm::AddButton(const char *name, const MLText &caption, int result)
{
  auto *button = new TVNButton(this);
  button->setObjectName(name);
  button->setText(MLTranslate(caption));
  button->setIcon(GetPicture(name));
  button->setMinimumWidth(ButtonWidth);
  // Push buttons in a QDialog are auto-default, and Qt would pick one itself; turned off, the
  // choice stays with SetMessage.
  button->setAutoDefault(false);
  SetDiscardsInput(button); // a field of the window below is no matter here
  connect(button, &QPushButton::clicked, this, [this, result] { done(result); });
  BottomPanel->addWidget(button);
  return button;
}

void TVNMessageDlgForm::SetMessage(TVNMsgDlgTyp kind, const MLText &caption, const MLText &text)
{
  const TKind &look = Kinds[int(kind)];
  SetCaption(MLTranslate(caption));
  SetCaptionColor(kind == TVNMsgDlgTyp::mdtFehler ? VNColor::Error : VNColor::Caption);
  lblText->setText(MLTranslate(text));
  imgIcon->SetPicture(GetPicture(look.Picture), {IconSize, IconSize});
  btn_Yes->setVisible(look.YesNo);
  btn_No->setVisible(look.YesNo);
  btn_OK->setVisible(look.OK);
  btn_Cancel->setVisible(look.Cancel);
  if (kind == TVNMsgDlgTyp::mdtFrageAbbruchAlle) {
    btn_OK->setText(MLTranslate("Alle"));
    btn_OK->setFont(GetAppFont(true));
    // The connection made by AddButton has to go first, or one click would call done twice, with
    // mrOk and then with mrAll.
    disconnect(btn_OK, &QPushButton::clicked, this, nullptr);
    connect(btn_OK, &QPushButton::clicked, this, [this] { done(mrAll); });
  }
  const QMap<int, TVNButton *> buttons{{mrYes, btn_Yes}, {mrNo, btn_No}, {mrOk, btn_OK}};
  // mrNone is not in the map, so value gives null and no button gets the default or the focus.
  TVNButton *button = buttons.value(look.Default);
  if (button) {
    button->setDefault(true);
    button->setFocus();
  } else
    setFocus(); // else Qt would choose a button
}

// As wide as three buttons, or four when it has them all; narrower when the text fits on one line between the width of
// its own buttons and that.
void TVNMessageDlgForm::AdjustLayout()
{
  const auto widthOf = [](const TVNButton *button) {
    return std::max(ButtonWidth, button->sizeHint().width()) + Space;
  };
  const int button = widthOf(btn_Cancel);
  int shown = 0, own = Space;
  // isHidden and not isVisible: before the dialog is shown, isVisible is false for all of them.
  for (const TVNButton *each : {btn_Yes, btn_No, btn_OK, btn_Cancel})
    if (!each->isHidden()) {
      shown++;
      own += widthOf(each);
    }
  own = std::max(own, 2 * button + Space);
  const int beside = IconSize + 3 * TextSpace, oneLine = beside + lblText->sizeHint().width();
  const int widest = std::max(3, shown) * button + Space;
  // With buttons 117 wide each takes 122, so "Ja" and "Nein" give own 249 and widest 371. A text
  // of 200 makes oneLine 278, which lies between and becomes the width. One of 100 makes 178 and
  // one of 400 makes 478; both get 371, and the longer one wraps.
  const int width = oneLine > own && oneLine < widest ? oneLine : widest;

  lblText->setWordWrap(oneLine > width);
  const int room = width - beside;
  lblText->setText(Breakable(lblText->text(), *lblText, room));
  const QSize text(room, lblText->wordWrap() ? lblText->heightForWidth(room) : lblText->sizeHint().height());
  lblText->resize(text);
  const int highest = screen()->availableGeometry().height() * 2 / 3;
  // The scroll bar gets room of its own beside the text, otherwise it would cover part of it and
  // call for a horizontal bar as well.
  FTextBox->setFixedSize(text.width() +
                             (text.height() > highest ? FTextBox->verticalScrollBar()->sizeHint().width() : 0),
                         std::min(text.height(), highest));
}

int TVNMessageDlgForm::ShowModal(const std::function<bool()> &isOver)
{
  constexpr int lookInterval = 200;
  QTimer look;
  // exec runs an event loop in which this timer fires; reject then ends it just as Escape does.
  connect(&look, &QTimer::timeout, this, [&] {
    if (isOver())
      reject();
  });
  if (isOver)
    look.start(lookInterval);
  // Extras come before measuring, and centring needs the final size.
  ShowExtras();
  AdjustLayout();
  adjustSize();
  CenterFormOnOwner(this);
  const auto layer = ShowDimLayer(parentWidget());
  const bool isWaiting = IsWaitCursorShown();
  HideWaitCursor();
  const int result = exec();
  if (isWaiting)
    ShowWaitCursor();
  // Escape and reject end exec with 0, which is mrNone. So even a kind without btn_Cancel can
  // return mrCancel, and a caller must not take everything but mrNo for a yes.
  return result == mrNone ? mrCancel : result;
}
