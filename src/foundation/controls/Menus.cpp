/*
 * Builds bars that scroll when their items do not fit, and sub-menus that are child panels of the
 * window instead of windows of their own. The focus drives most of it: a click on an item first
 * takes the focus out of the edited field, then opens the sub-menu or hands the focus back. Bars
 * and sub-menus both remember the control used before them, and FocusOfWork reads that memory so
 * that going from menu to menu does not lose it. An open sub-menu watches the whole application
 * and closes on a press or a focus change outside itself.
 */
#include "foundation/controls/Menus.h"

#include "foundation/controls/Groupbox.h"
#include "foundation/controls/InputControl.h"
#include "foundation/controls/PackedLayout.h"
#include "foundation/controls/Painting.h"
#include "foundation/controls/VNCustomEdit.h"
#include "foundation/text/MLTranslate.h"

#include <QPainter>
#include <QScrollBar>
#include <QShortcut>
#include <QToolTip>

namespace {
constexpr int ArrowButton = 18, ScrollStep = 15, ItemMargin = 8, TightMargin = 3;

class TScrollButton : public QAbstractButton
{
public:
  // NoFocus leaves the focus in the field while the user scrolls. Held down, the button clicks
  // again every 50 ms, so ScrollBy moves 15 pixels each time.
  TScrollButton(QWidget *parent, Qt::ArrowType arrow)
      : QAbstractButton(parent),
        Arrow(arrow)
  {
    setFocusPolicy(Qt::NoFocus);
    setAttribute(Qt::WA_Hover);
    setAutoRepeat(true);
    setAutoRepeatInterval(50);
    hide();
  }
  Qt::ArrowType Arrow;

protected:
  void paintEvent(QPaintEvent *) override
  {
    QPainter painter(this);
    painter.fillRect(rect(), GetStateFillColor(GetCtrlState(this, isDown())));
    DrawArrow(painter, rect(), Arrow, isEnabled());
  }
};

// A menu item in a bar has the policy NoFocus and still counts here, otherwise the arrow keys
// could not reach it.
bool CanTakeFocus(const QWidget *widget)
{
  return widget->isVisible() && widget->isEnabled() &&
         (widget->focusPolicy() & Qt::TabFocus || qobject_cast<const TVNMenuItem *>(widget));
}

// The order is that of the object tree, not of the places on the screen. A widget with a focus
// proxy is left out because it would pass the focus on to another one.
QList<QWidget *> FocusControls(const QWidget *area)
{
  QList<QWidget *> controls;
  for (QWidget *widget : area->findChildren<QWidget *>())
    if (CanTakeFocus(widget) && !widget->focusProxy())
      controls.append(widget);
  return controls;
}

// The nearest control beside, above or below; null at the end.
QWidget *Neighbour(const QWidget *area, const QWidget *from, int key)
{
  const QPoint center = from->mapTo(area, from->rect().center());
  const bool flat = key == Qt::Key_Left || key == Qt::Key_Right;
  const int sign = key == Qt::Key_Right || key == Qt::Key_Down ? 1 : -1;
  QWidget *nearest = nullptr;
  int best = INT_MAX;
  for (QWidget *widget : FocusControls(area)) {
    const QPoint way = widget->mapTo(area, widget->rect().center()) - center;
    // Distance aside counts three times, so the keys prefer to stay in their row or column: 40
    // ahead and 10 aside gives 70 and wins over 80 straight ahead, but 40 ahead and 20 aside gives
    // 100 and loses.
    const int ahead = sign * (flat ? way.x() : way.y()), aside = std::abs(flat ? way.y() : way.x());
    // Centres up to 2 pixels ahead count as level, so small differences in size do not make a
    // control of the same row a neighbour above or below.
    if (widget == from || ahead <= 2)
      continue;
    if (const int distance = ahead + 3 * aside; distance < best) {
      best = distance;
      nearest = widget;
    }
  }
  return nearest;
}

bool FocusNeighbour(const QWidget *area, const QWidget *from, int key)
{
  QWidget *nearest = Neighbour(area, from, key);
  if (nearest)
    nearest->setFocus(Qt::TabFocusReason);
  return nearest;
}

// The object itself or what holds it.
template <class T> T *ParentOf(QObject *object)
{
  for (; object; object = object->parent())
    if (auto *found = qobject_cast<T *>(object))
      return found;
  return nullptr;
}

// The control in use, or the one that was before the user came into the menus.
QWidget *FocusOfWork()
{
  QWidget *focus = QApplication::focusWidget();
  if (auto *subMenu = ParentOf<TVNSubMenu>(focus))
    return subMenu->FocusBefore();
  if (auto *bar = ParentOf<TVNMenuBar>(focus))
    return bar->FocusBefore();
  return focus;
}

// A window that opens gives the focus to its first control. That is to be a field, not a menu.
bool IsOpening(const QFocusEvent *event, bool &hadFocus)
{
  // The first call sets the flag whatever the reason was, so a window that is merely activated
  // again later does not count as opening.
  return !std::exchange(hadFocus, true) && event->reason() == Qt::ActiveWindowFocusReason;
}

bool IsArrowKey(int key)
{
  // Qt numbers Left, Up, Right and Down in a row, so the range holds exactly these four.
  return key >= Qt::Key_Left && key <= Qt::Key_Down;
}

bool IsEnterKey(int key)
{
  return key == Qt::Key_Return || key == Qt::Key_Enter;
}
} // namespace

// --- tool bar

TVNToolBar::TVNToolBar(QWidget *parent)
    : TVNPanel(parent),
      FView(new QWidget(this)),
      FContent(new QWidget(FView)),
      FBack(new TScrollButton(this, Qt::LeftArrow)),
      FForward(new TScrollButton(this, Qt::RightArrow))
{
  // The content lies in FView, which clips it, and is placed by Arrange, not by a layout of the
  // bar. Its layout changes are therefore picked up through the event filter.
  FContent->installEventFilter(this);
  connect(FBack, &QAbstractButton::clicked, this, [this] { ScrollBy(-ScrollStep); });
  connect(FForward, &QAbstractButton::clicked, this, [this] { ScrollBy(ScrollStep); });
  connect(qApp, &QApplication::focusChanged, this, [this](QWidget *, QWidget *now) {
    if (now && FContent->isAncestorOf(now))
      ScrollTo(now);
  });
  SetVertical(false);
}

// A widget takes just one layout, so the old one has to go first. Widgets already in it stay
// children of the content but are no longer arranged: choose the direction before filling the bar.
void TVNToolBar::SetVertical(bool vertical)
{
  FVertical = vertical;
  static_cast<TScrollButton *>(FBack)->Arrow = vertical ? Qt::UpArrow : Qt::LeftArrow;
  static_cast<TScrollButton *>(FForward)->Arrow = vertical ? Qt::DownArrow : Qt::RightArrow;
  delete FContent->layout();
  if (vertical)
    new TRows(FContent); // owned by the content
  else
    new QHBoxLayout(FContent);
  FContent->layout()->setContentsMargins({});
  if (!vertical) {
    FContent->layout()->setSpacing(0);
    FContent->layout()->setAlignment(Qt::AlignLeft);
  }
  setSizePolicy(vertical ? QSizePolicy::Preferred : QSizePolicy::Expanding,
                vertical ? QSizePolicy::Expanding : QSizePolicy::Fixed);
}

void TVNToolBar::SetThickness(int thickness)
{
  FThickness = thickness;
  updateGeometry();
}

// A horizontal bar is measured by its minimum size, so the items first shrink and the arrows
// appear when even that is too long. A vertical one may wrap, and its height then depends on the
// width it has.
int TVNToolBar::ContentLength() const
{
  const QLayout *layout = FContent->layout();
  if (!layout)
    return 0;
  if (FVertical && layout->hasHeightForWidth())
    return layout->totalHeightForWidth(width());
  return Along(FVertical ? layout->totalSizeHint() : layout->totalMinimumSize());
}

QSize TVNToolBar::sizeHint() const
{
  const QSize content = FContent->layout() ? FContent->layout()->totalSizeHint() : QSize();
  return FVertical ? content : QSize(content.width(), std::max(content.height(), FThickness));
}

QSize TVNToolBar::minimumSizeHint() const
{
  const QSize content = FContent->layout() ? FContent->layout()->totalMinimumSize() : QSize();
  // Room for both arrow buttons and a view of the same length between them, 54 pixels in all.
  return FVertical ? QSize(content.width(), 3 * ArrowButton) : QSize(3 * ArrowButton, sizeHint().height());
}

void TVNToolBar::Arrange()
{
  const int room = Along(size()), length = ContentLength();
  const bool scrolls = length > room;
  // With a room of 200 and a content of 300 the view is 164 long and starts at 18, behind the back
  // arrow. The offset may then run from 0 to 136.
  const int view = scrolls ? room - 2 * ArrowButton : room, start = scrolls ? ArrowButton : 0;
  // Clamping here lets ScrollBy add any distance without a check, and brings the offset back to 0
  // when the bar has grown enough to show everything.
  FOffset = std::clamp(FOffset, 0, std::max(length - view, 0));
  const auto place = [this](QWidget *widget, int from, int extent) {
    widget->setGeometry(FVertical ? QRect(0, from, width(), extent) : QRect(from, 0, extent, height()));
  };
  place(FView, start, view);
  // The content fills at least the view, so a short one can still spread over the whole bar.
  place(FContent, -FOffset, std::max(length, view));
  place(FBack, 0, ArrowButton);
  place(FForward, room - ArrowButton, ArrowButton);
  FBack->setVisible(scrolls);
  FForward->setVisible(scrolls);
  FBack->setEnabled(FOffset > 0);
  FForward->setEnabled(FOffset < length - view);
}

void TVNToolBar::ScrollBy(int distance)
{
  FOffset += distance;
  Arrange();
}

void TVNToolBar::ScrollTo(QWidget *control)
{
  const QPoint corner = control->mapTo(FContent, QPoint());
  const int from = FVertical ? corner.y() : corner.x(), extent = Along(control->size()), view = Along(FView->size());
  // Moves just as far as needed. With offset 0 and a view of 164, a control from 150 to 190
  // scrolls by 26. One longer than the view, from 200 to 380, would need 216 but gets 200, so that
  // its beginning stays in sight.
  if (from < FOffset)
    ScrollBy(from - FOffset);
  else if (from + extent > FOffset + view)
    ScrollBy(std::min(from + extent - FOffset - view, from - FOffset));
}

void TVNToolBar::resizeEvent(QResizeEvent *)
{
  Arrange();
}

void TVNToolBar::wheelEvent(QWheelEvent *event)
{
  // A usual wheel notch reports 120 and moves 30 pixels, turning up goes back. The sideways turn
  // counts when there is no vertical one.
  const QPoint turn = event->angleDelta();
  ScrollBy(-(turn.y() ? turn.y() : turn.x()) / 4);
}

bool TVNToolBar::eventFilter(QObject *, QEvent *event)
{
  // Returning false lets the content handle the request itself as well.
  if (event->type() == QEvent::LayoutRequest) {
    updateGeometry();
    Arrange();
  }
  return false;
}

// --- menu bar

TVNMenuBar::TVNMenuBar(QWidget *parent)
    : TVNToolBar(parent)
{
  SetFillColor(VNColor::Normal);
  SetThickness(25);
  setFocusPolicy(Qt::TabFocus);
  // Remembered just when the focus comes in from outside. Moving from item to item must not
  // overwrite it, since Escape and BeforeClick lead back to it.
  connect(qApp, &QApplication::focusChanged, this, [this](QWidget *before, QWidget *now) {
    if (ParentOf<TVNMenuBar>(now) == this && ParentOf<TVNMenuBar>(before) != this)
      FFocusBefore = before;
  });
  // Several bars of a window take turns.
  auto *key = new QShortcut(Qt::Key_F10, this);
  const auto focus = [this] {
    setFocus(Qt::ShortcutFocusReason);
    // setFocus on the bar normally ends in focusInEvent, which passes the focus on to the first
    // item. If the bar already had the focus no such event comes, so the step is made here.
    if (hasFocus()) // it had it before
      FocusFirstItem(Qt::ShortcutFocusReason);
  };
  connect(key, &QShortcut::activated, this, focus);
  connect(key, &QShortcut::activatedAmbiguously, this, focus);
}

bool TVNMenuBar::FocusFirstItem(Qt::FocusReason reason)
{
  QWidget *first = FocusControls(Content()).value(0);
  if (first)
    first->setFocus(reason);
  return first;
}

// By key the focus goes on to the first item. With any other reason it rests on the bar itself,
// and BeforeClick relies on that when it passes OtherFocusReason.
void TVNMenuBar::focusInEvent(QFocusEvent *event)
{
  TVNToolBar::focusInEvent(event);
  if (IsOpening(event, FHadFocus)) {
    focusNextPrevChild(true);
    return;
  }
  static const QList<Qt::FocusReason> byKey = {Qt::TabFocusReason, Qt::BacktabFocusReason, Qt::ShortcutFocusReason};
  if (byKey.contains(event->reason()))
    FocusFirstItem(event->reason());
}

void TVNMenuBar::keyPressEvent(QKeyEvent *event)
{
  if (!hasFocus() || !IsArrowKey(event->key()) || !FocusFirstItem(Qt::TabFocusReason))
    TVNToolBar::keyPressEvent(event);
}

// --- menu item

TVNMenuItem::TVNMenuItem(QWidget *parent)
    : TVNButton(parent)
{
  // The surroundings are read once, from the parents at construction. An item moved into a bar or
  // group later keeps the policies set here.
  SetAlignment(Qt::AlignLeft);
  // One Tab stop for a whole bar; the arrows move in it.
  setFocusPolicy(ParentOf<TVNMenuBar>(this) ? Qt::NoFocus : Qt::TabFocus);
  if (ParentOf<TVNGroupbox>(this)) // a list of commands, each as wide as the group
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  // Qt calls slots in the order they were connected. Connecting in the constructor puts
  // BeforeClick ahead of the handlers added later, which can then rely on the edited value.
  connect(this, &QAbstractButton::clicked, this, &TVNMenuItem::BeforeClick);
}

QSize TVNMenuItem::minimumSizeHint() const
{
  const QSize size = TVNButton::minimumSizeHint();
  // In a bar an item may shrink by 10 pixels, 5 on each side, before the bar has to scroll.
  // paintEvent narrows its margin to match.
  return ParentOf<TVNMenuBar>(parent()) ? size - QSize(2 * (ItemMargin - TightMargin), 0) : size;
}

// Both sides of the link are kept: the sub-menu needs its item to have it repainted on hiding, and
// the former sub-menu lets go of it.
void TVNMenuItem::SetSubMenu(TVNSubMenu *subMenu)
{
  if (FSubMenu)
    FSubMenu->FMenuItem = nullptr;
  FSubMenu = subMenu;
  if (subMenu)
    subMenu->FMenuItem = this;
}

// Runs before the handlers of the click. The bar takes the focus for a moment, so that whatever was edited is taken
// over; then it goes back to where the user works.
void TVNMenuItem::BeforeClick()
{
  // Collected before anything closes, because closing a sub-menu moves the focus. The list runs
  // from the control in use outward to its window.
  QList<QPointer<QWidget>> work; // a cell editor may be gone afterwards, its grid is not
  for (QWidget *widget = FocusOfWork(); widget; widget = widget->parentWidget())
    work.append(widget);
  HideSubMenus();
  if (auto *bar = ParentOf<TVNMenuBar>(this))
    bar->setFocus(Qt::OtherFocusReason);
  if (FSubMenu) {
    // The innermost control, or null when nothing was in use. Close gives the focus back to it.
    FSubMenu->FFocusBefore = work.value(0);
    ShowSubMenu();
    return;
  }
  // The innermost widget that still exists and can take the focus gets it. If a cell editor has
  // vanished, that is its grid.
  for (const auto &widget : work)
    if (widget && widget->isVisible() && widget->isEnabled() && widget->focusPolicy() != Qt::NoFocus) {
      widget->setFocus(Qt::OtherFocusReason);
      break;
    }
}

void TVNMenuItem::ShowSubMenu()
{
  if (!FSubMenu || !FSubMenu->isHidden())
    return;
  // The sub-menu is placed in window coordinates, and HideSubMenus searches just the direct
  // children of a window, so it has to hang directly on the window that holds the item.
  if (FSubMenu->parentWidget() != window())
    FSubMenu->setParent(window());
  FSubMenu->Open(mapTo(window(), QPoint(0, height())));
}

// Down or Enter opens the sub-menu and enters its first control, once the active input has been
// accepted. Left and Right move along the bar. Up in a bar is swallowed, while outside one the
// arrows are left unaccepted and so rise to the parent, which may be a sub-menu. Escape returns to
// the control used before the bar.
void TVNMenuItem::keyPressEvent(QKeyEvent *event)
{
  const int key = event->key();
  auto *bar = ParentOf<TVNMenuBar>(this);
  if (FSubMenu && (key == Qt::Key_Down || IsEnterKey(key))) {
    if (!CheckActiveInput(this))
      return;
    click();
    // Asked again because click() runs foreign handlers too, which may have removed or closed the
    // sub-menu.
    if (QWidget *first = FSubMenu && FSubMenu->isVisible() ? FocusControls(FSubMenu).value(0) : nullptr)
      first->setFocus(Qt::TabFocusReason);
  } else if (bar && (key == Qt::Key_Left || key == Qt::Key_Right))
    FocusNeighbour(bar->Content(), this, key);
  else if (IsArrowKey(key))
    event->setAccepted(bar); // a sub-menu moves by itself
  else if (bar && key == Qt::Key_Escape && bar->FocusBefore())
    bar->FocusBefore()->setFocus(Qt::OtherFocusReason);
  else
    TVNButton::keyPressEvent(event);
}

void TVNMenuItem::focusInEvent(QFocusEvent *event)
{
  TVNButton::focusInEvent(event);
  if (!IsOpening(event, FHadFocus))
    return;
  // Each round moves one stop on and ends at the first widget that is no menu item. Coming back to
  // this item means that there is none, and then nobody keeps the focus.
  TVNMenuItem *item = this;
  do {
    item->focusNextPrevChild(true);
    item = qobject_cast<TVNMenuItem *>(QApplication::focusWidget());
  } while (item && item != this);
  if (item) // the window has nothing else
    item->clearFocus();
}

bool TVNMenuItem::focusNextPrevChild(bool next)
{
  // Going back must pass the bar itself, which would give the focus to its items again.
  auto *bar = ParentOf<TVNMenuBar>(this);
  if (!bar || next)
    return TVNButton::focusNextPrevChild(next);
  // Without a focus policy the bar is passed over in the search. The focus moves within the call,
  // so the policy can be restored right after it, found or not.
  bar->setFocusPolicy(Qt::NoFocus);
  const bool found = TVNButton::focusNextPrevChild(next);
  bar->setFocusPolicy(Qt::TabFocus);
  return found;
}

bool TVNMenuItem::event(QEvent *event)
{
  // An item without a shortcut uses the plain tooltip. Otherwise the shortcut follows in brackets,
  // after the item's text if no tooltip was set.
  if (event->type() != QEvent::ToolTip || FShortCutText.isEmpty())
    return TVNButton::event(event);
  const QString hint = toolTip().isEmpty() ? text() : toolTip();
  const QPoint pos = static_cast<QHelpEvent *>(event)->globalPos();
  QToolTip::showText(pos, hint + " (" + MLTranslate(FShortCutText) + ")", this, {}, toolTipDuration());
  return true;
}

void TVNMenuItem::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  const bool open = FSubMenu && FSubMenu->isVisible();
  // A checked item looks like a pressed one, and that wins over the highlight of an open sub-menu.
  const TCtrlState state = GetCtrlState(this, isDown() || isChecked());
  if (state == TCtrlState::Pressed)
    painter.fillRect(rect(), VNColor::Frame);
  else if (isEnabled() && (open || state == TCtrlState::Hot || state == TCtrlState::Focused))
    painter.fillRect(rect(), VNColor::Hot);
  if (hasFocus())
    DrawFrameRect(painter, rect(), TCtrlState::Hot);
  // Half of the spare width, at most 8: a width of 100 leaves 5 for a content of 90 and 8 for one
  // of 60. A content wider than the item gets 0, not a negative margin.
  const int margin = std::clamp((width() - ContentSize().width()) / 2, 0, ItemMargin);
  DrawContent(painter, rect().adjusted(margin, 0, -margin, 0), palette().color(QPalette::ButtonText));
}

// --- sub-menu

namespace {
// Leaves the keys to the sub-menu.
class TMenuScroll : public QScrollArea
{
public:
  using QScrollArea::QScrollArea;

protected:
  // A scroll area would use the arrows for scrolling. Ignored, they go on to the parent and reach
  // TVNSubMenu::keyPressEvent.
  void keyPressEvent(QKeyEvent *event) override { event->ignore(); }
};
} // namespace

TVNSubMenu::TVNSubMenu(QWidget *form)
    : TVNPanel(form),
      FScroll(new TMenuScroll(this))
{
  hide();
  SetFillColor(VNColor::Hot);
  // Lets the panel itself hold the focus: Open puts it there, and a click on an empty spot keeps
  // it inside, so CheckFocus does not close the menu.
  setFocusPolicy(Qt::ClickFocus);
  FScroll->setFrameShape(QFrame::NoFrame);
  FScroll->setFocusPolicy(Qt::NoFocus);
  FScroll->setWidgetResizable(true);
  FScroll->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  FScroll->setWidget(new QWidget);
  auto *frame = new QVBoxLayout(this);
  frame->setContentsMargins(2, 2, 2, 2);
  frame->addWidget(FScroll);
  auto *columns = new QHBoxLayout(Content());
  columns->setContentsMargins(4, 4, 4, 4);
  columns->setSpacing(4);
  Content()->installEventFilter(this);
  connect(qApp, &QApplication::focusChanged, this, [this](QWidget *, QWidget *now) { CheckFocus(now); });
}

// Left alone, the connection would last until the QObject base goes, which is after the child
// widgets, and CheckFocus would run on a half destroyed object.
TVNSubMenu::~TVNSubMenu()
{
  disconnect(qApp, nullptr, this, nullptr); // its content gives the focus away when it is gone
}

// Follows the object parents, even across windows, so a dialog owned by a control in here counts
// as inside. Null is outside.
bool TVNSubMenu::Holds(const QObject *object) const
{
  for (; object; object = object->parent())
    if (object == this)
      return true;
  return false;
}

// No new focus widget, as when the user switches to another program, leaves the menu open. So does
// an edit in here that is just taking the focus back.
void TVNSubMenu::CheckFocus(const QWidget *now)
{
  if (isVisible() && now && !Holds(now) && !Holds(TVNCustomEdit::Returning()))
    hide();
}

// The position is in window coordinates. The panel must be visible before it can take the focus,
// and raised because it lies among the other children of the window. hideEvent removes the filter
// set here.
void TVNSubMenu::Open(const QPoint &pos)
{
  FPos = pos;
  Arrange();
  show();
  raise();
  setFocus(Qt::PopupFocusReason);
  qApp->installEventFilter(this);
}

void TVNSubMenu::PopupFromPos(const QPoint &pos)
{
  // Read before the other menus close, since closing them moves the focus.
  FFocusBefore = FocusOfWork();
  HideSubMenus();
  Open(pos);
}

// As large as its content and inside the window, which grows downward when it is too low. What does not fit on the
// screen scrolls.
void TVNSubMenu::Arrange()
{
  QWidget *form = parentWidget();
  Content()->ensurePolished();
  const QMargins frame = layout()->contentsMargins();
  QSize size = Content()->layout()->totalSizeHint().grownBy(frame);
  // The lower end of the screen, measured from the top of the window, to compare with positions
  // inside it.
  const int screenEnd = form->screen()->availableGeometry().bottom() - form->mapToGlobal(QPoint()).y();
  // In a window 400 high, a menu of 250 at 300 ends at 550, and the window grows to that if the
  // screen allows. A maximized or full-screen window keeps its size, and the menu moves up to 150
  // instead.
  if (const int end = std::min(FPos.y() + size.height(), screenEnd);
      end > form->height() && !form->isMaximized() && !form->isFullScreen())
    form->resize(form->width(), end);
  const int y = std::max(std::min(FPos.y(), form->height() - size.height()), 0);
  // Even from the top edge the menu is too high: it is cut to the window and gets extra width, so
  // that the scroll bar does not cover the content.
  if (const int room = form->height() - y; size.height() > room) {
    size.setHeight(room);
    size.rwidth() += FScroll->verticalScrollBar()->sizeHint().width();
  }
  // Limiting the width first keeps the upper bound of the following clamp from falling below 0,
  // which std::clamp does not allow.
  size.setWidth(std::min(size.width(), form->width()));
  setGeometry(QRect(QPoint(std::clamp(FPos.x(), 0, form->width() - size.width()), y), size));
}

// Stays open when the text being edited in it is wrong. The focus is given back before hiding, or
// Qt would choose the next widget itself, and just when it is still in here: a field the user has
// already gone to keeps it.
void TVNSubMenu::Close()
{
  if (!isVisible())
    return;
  const bool inUse = Holds(QApplication::focusWidget()) || Holds(TVNCustomEdit::Returning());
  if (inUse && !CheckActiveInput()) // the text has to be put right where it is
    return;
  if (FFocusBefore && FFocusBefore->isVisible() && Holds(QApplication::focusWidget()))
    FFocusBefore->setFocus(Qt::PopupFocusReason);
  hide();
}

// Close and CheckFocus both end here, so the filter on the application does not outlast the open
// menu. The item is repainted to lose its open look.
void TVNSubMenu::hideEvent(QHideEvent *event)
{
  qApp->removeEventFilter(this);
  if (FMenuItem)
    FMenuItem->update();
  TVNPanel::hideEvent(event);
}

// While the menu is open this sees the events of the whole application. Qt delivers a press to the
// QWindow first, which has no place under the panel; without the isWidgetType test even a press
// inside would close the menu.
bool TVNSubMenu::eventFilter(QObject *watched, QEvent *event)
{
  if (watched == Content()) {
    if (event->type() == QEvent::LayoutRequest && isVisible())
      Arrange();
  } else if (event->type() == QEvent::MouseButtonPress && watched->isWidgetType() && isVisible() && !Holds(watched))
    Close();
  return TVNPanel::eventFilter(watched, event);
}

void TVNSubMenu::keyPressEvent(QKeyEvent *event)
{
  const int key = event->key();
  const QWidget *from = QApplication::focusWidget();
  if (key == Qt::Key_Escape)
    Close();
  else if (IsArrowKey(key) && from && Holds(from)) {
    // Right after Open the panel itself has the focus, so the first arrow enters the first control
    // whatever its direction.
    if (from == this)
      focusNextPrevChild(true);
    else
      FocusNeighbour(Content(), from, key);
  } else
    TVNPanel::keyPressEvent(event);
}

// Tab goes round inside the menu and does not leave it.
bool TVNSubMenu::focusNextPrevChild(bool next)
{
  const QList<QWidget *> controls = FocusControls(Content());
  if (controls.isEmpty())
    return false;
  const int index = controls.indexOf(QApplication::focusWidget()), count = int(controls.size());
  // Adding count - 1 steps back without a negative remainder: of 4 controls, 0 leads to 3 and,
  // forward, 3 leads to 0. When none of them has the focus, it starts at the first or, going back,
  // at the last.
  const int target = index < 0 ? (next ? 0 : count - 1) : (index + (next ? 1 : count - 1)) % count;
  controls[target]->setFocus(next ? Qt::TabFocusReason : Qt::BacktabFocusReason);
  return true;
}

// Without a form the sub-menus of all windows are closed. One with a wrong text in use may stay
// open, so callers cannot take for granted that all are gone.
void HideSubMenus(const QWidget *form)
{
  for (QWidget *window : QApplication::topLevelWidgets())
    if (!form || window == form)
      for (auto *subMenu : window->findChildren<TVNSubMenu *>(Qt::FindDirectChildrenOnly))
        subMenu->Close();
}

// --- separator

TVNMenuSeparator::TVNMenuSeparator(QWidget *parent)
    : QWidget(parent)
{
  setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
}

void TVNMenuSeparator::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  // A line one pixel wide in the middle, 4 pixels short of either end: 17 long at a height of 25.
  painter.fillRect(width() / 2, 4, 1, height() - 8, VNColor::Frame);
}
