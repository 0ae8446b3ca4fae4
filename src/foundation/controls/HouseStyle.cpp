/*
 * Draws Qt's widgets in the colours of VNColor on top of the Fusion style. Qt calls the draw
 * functions of THouseStyle with an option that holds the widget's state; they hand the elements
 * known here to free helpers and leave the rest to QProxyStyle. StateOf reduces the option's flags
 * to one TCtrlState, by which helpers choose fill and frame, and DrawBox paints the rounded
 * shapes. Scroll bars, sliders, combos and spin boxes get the rectangles of their parts from
 * subControlRect, so they are painted where Qt looks for the mouse.
 */
#include "foundation/controls/HouseStyle.h"

#include "foundation/controls/Painting.h"

#include <QtWidgets>

namespace {
constexpr qreal Radius = 4;

// The first match wins: disabled, pressed, hot, focused, normal. A focused widget under the mouse
// is therefore Hot, and helpers that must show the focus anyway test State_HasFocus themselves.
// The mask says what counts as pressed; by default a checked button does too.
TCtrlState StateOf(const QStyleOption *option, QStyle::State pressed = QStyle::State_Sunken | QStyle::State_On)
{
  if (!(option->state & QStyle::State_Enabled))
    return TCtrlState::Disabled;
  if (option->state & pressed)
    return TCtrlState::Pressed;
  if (option->state & QStyle::State_MouseOver)
    return TCtrlState::Hot;
  return option->state & QStyle::State_HasFocus ? TCtrlState::Focused : TCtrlState::Normal;
}

void DrawBox(QPainter *painter, const QRectF &rect, const QColor &fill, const QColor &frame, qreal radius = Radius,
             qreal width = 1)
{
  painter->save();
  painter->setRenderHint(QPainter::Antialiasing);
  painter->setPen(QPen(frame, width));
  painter->setBrush(fill);
  // A pen straddles its path, so the path moves in by half the pen's width to stay inside rect:
  // 0.5 for a line of 1, 0.75 for one of 1.5.
  const qreal half = width / 2;
  painter->drawRoundedRect(rect.adjusted(half, half, -half, -half), radius, radius);
  painter->restore();
}

// White with a frame: edits, combos, memos, lists.
void DrawEditBox(QPainter *painter, const QStyleOption *option, qreal radius = Radius)
{
  // State_None matches no flag, so an edit is never Pressed, although Qt marks a line edit as
  // sunken.
  const TCtrlState state = StateOf(option, QStyle::State_None);
  // Looked up on its own because Hot hides Focused in StateOf; a field in use keeps its focus
  // frame under the mouse.
  const bool focused = option->state & QStyle::State_HasFocus && state != TCtrlState::Disabled;
  const QColor fill = state == TCtrlState::Disabled ? VNColor::DisabledTrack : option->palette.color(QPalette::Base);
  DrawBox(painter, option->rect, fill, GetStateFrameColor(focused ? TCtrlState::Focused : state), radius,
          focused ? 1.5 : 1);
}

void DrawButton(QPainter *painter, const QStyleOptionButton *option)
{
  // Read by the numeric value of TCtrlState, so the order must follow that enum.
  static constexpr QColor fills[] = {VNColor::Normal, VNColor::Hot, VNColor::Frame, VNColor::Pressed,
                                     VNColor::Disabled};
  TCtrlState state = StateOf(option);
  // The default button takes the fill of a focused one, but only from Normal, so that hover and
  // press still show. It gets no focus frame, because marked goes by the real focus.
  if (state == TCtrlState::Normal && option->features & QStyleOptionButton::DefaultButton)
    state = TCtrlState::Focused;
  const bool marked = option->state & QStyle::State_HasFocus;
  QColor fill = fills[int(state)];
  if (state == TCtrlState::Disabled)
    fill.setAlpha(120);
  // A flat button has no ground until it is hot, pressed or focused.
  if (option->features & QStyleOptionButton::Flat && (state == TCtrlState::Normal || state == TCtrlState::Disabled))
    fill = Qt::transparent;
  // Without the focus the frame has the colour of the fill and cannot be told from it.
  DrawBox(painter, option->rect, fill, marked ? VNColor::FocusFrame : fill, Radius, marked ? 1.5 : 1);
}

void DrawCheckMark(QPainter *painter, const QRectF &box, const QStyleOption *option)
{
  const QColor color = option->state & QStyle::State_Enabled ? Darker(VNColor::Glyph, 25) : VNColor::DisabledText;
  painter->save();
  painter->setRenderHint(QPainter::Antialiasing);
  painter->setPen(QPen(color, 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  // Turns fractions of the box into points, so the mark grows with the box: at a width of 16, x =
  // 0.24 lies 3.84 from the left.
  const auto at = [&](qreal x, qreal y) { return QPointF(box.left() + x * box.width(), box.top() + y * box.height()); };
  // A partly checked box gets a dash, a checked one the tick, an unchecked one nothing.
  if (option->state & QStyle::State_NoChange)
    painter->drawLine(at(0.27, 0.5), at(0.73, 0.5));
  else if (option->state & QStyle::State_On)
    painter->drawPolyline(QPolygonF{at(0.24, 0.52), at(0.43, 0.71), at(0.77, 0.31)});
  painter->restore();
}

struct TBoxColors {
  QColor Fill, Frame;
};

TBoxColors ChoiceColors(const QStyleOption *option)
{
  // Only State_Sunken counts as pressed here. With the default mask a checked box would look held
  // down all the time, since Qt marks it with State_On.
  switch (StateOf(option, QStyle::State_Sunken)) {
  case TCtrlState::Disabled:
    return {QColor(255, 255, 255, 150), VNColor::Disabled};
  case TCtrlState::Pressed:
    return {VNColor::Hot, VNColor::FocusFrame};
  case TCtrlState::Hot:
    return {VNColor::Hot, VNColor::HotFrame};
  case TCtrlState::Focused:
    return {Qt::white, VNColor::FocusFrame};
  default:
    return {Qt::white, VNColor::Frame};
  }
}

void DrawCheckBox(QPainter *painter, const QStyleOption *option)
{
  const TBoxColors colors = ChoiceColors(option);
  // The wider frame keeps the focus visible while the mouse is over the box and the hot colours
  // apply.
  const bool focused = option->state & QStyle::State_HasFocus;
  DrawBox(painter, option->rect, colors.Fill, colors.Frame, 2, focused ? 2 : 1);
  DrawCheckMark(painter, option->rect, option);
}

void DrawRadioButton(QPainter *painter, const QStyleOption *option)
{
  const TBoxColors colors = ChoiceColors(option);
  const bool focused = option->state & QStyle::State_HasFocus;
  const QRectF rect = option->rect;
  // A radius of half the width turns the square into a circle.
  DrawBox(painter, rect, colors.Fill, colors.Frame, rect.width() / 2, focused ? 2 : 1);
  if (!(option->state & QStyle::State_On))
    return;
  // At a width of 16 the inset is 4.48, which leaves a dot about 7 wide. The radius passed for it
  // is larger than half the dot; Qt limits it, so the dot is round as well.
  const qreal inset = rect.width() * 0.28;
  const QColor dot = option->state & QStyle::State_Enabled ? Darker(VNColor::Glyph, 25) : VNColor::DisabledText;
  DrawBox(painter, rect.adjusted(inset, inset, -inset, -inset), dot, dot, rect.width());
}

void DrawItemPanel(QPainter *painter, const QStyleOption *option)
{
  // The item's own background comes first, so that selection or hover lies over it. An option that
  // is not a view item carries no brush and gets only the latter.
  if (const auto *item = qstyleoption_cast<const QStyleOptionViewItem *>(option))
    painter->fillRect(option->rect, item->backgroundBrush);
  if (option->state & QStyle::State_Selected)
    painter->fillRect(option->rect, VNColor::Pressed);
  else if (option->state & QStyle::State_MouseOver && option->state & QStyle::State_Enabled)
    painter->fillRect(option->rect, Lighter(VNColor::Hot, 50));
}

void DrawTab(QPainter *painter, const QStyleOptionTab *option)
{
  const bool selected = option->state & QStyle::State_Selected;
  const bool hot = option->state & QStyle::State_MouseOver && option->state & QStyle::State_Enabled;
  if (selected || hot)
    painter->fillRect(option->rect, selected ? VNColor::Pressed : VNColor::Hot);
  QRect line = option->rect;
  // From bottom - 1 to bottom are two rows of pixels, so the selected tab has a line of 2 and the
  // others one of 1.
  line.setTop(line.bottom() - (selected ? 1 : 0));
  painter->fillRect(line, selected ? VNColor::FocusFrame : VNColor::Frame);
  if (option->state & QStyle::State_HasFocus)
    DrawFocusFrame(*painter, option->rect);
}

void DrawHeaderSection(QPainter *painter, const QStyleOption *option)
{
  const TCtrlState state = StateOf(option, QStyle::State_Sunken);
  painter->fillRect(option->rect, GetStateFillColor(state));
  // Only the right and the lower edge get a line; with all four, neighbouring sections would show
  // a double one.
  painter->fillRect(QRect(option->rect.right(), option->rect.top(), 1, option->rect.height()), VNColor::Frame);
  painter->fillRect(QRect(option->rect.left(), option->rect.bottom(), option->rect.width(), 1), VNColor::Frame);
}

// The colour of one part of a scroll bar or spin box.
QColor PartColor(const QStyleOptionComplex *option, QStyle::SubControl part, bool enabled)
{
  if (!enabled)
    return VNColor::Disabled;
  if (!(option->activeSubControls & part))
    return VNColor::Normal;
  // State_Sunken belongs to the whole control. Only together with the test above does it say that
  // this very part is held down.
  return option->state & QStyle::State_Sunken ? VNColor::Frame : VNColor::Hot;
}
} // namespace

// Fusion is the base style, which draws whatever the functions below pass on to QProxyStyle.
THouseStyle::THouseStyle()
    : QProxyStyle("Fusion")
{
}

QPalette THouseStyle::standardPalette() const
{
  // The two colours are those of buttons and windows. Qt derives the other roles from them, and
  // the table replaces the ones that need a fixed colour.
  QPalette palette(VNColor::Normal, Qt::white);
  struct TRole {
    QPalette::ColorRole Role;
    QColor Color, Disabled;
  };
  const TRole roles[] = {
      {QPalette::WindowText, VNColor::Text, VNColor::DisabledText},
      {QPalette::Text, VNColor::Text, VNColor::DisabledText},
      {QPalette::ButtonText, VNColor::Text, VNColor::DisabledText},
      {QPalette::PlaceholderText, VNColor::DisabledText, VNColor::DisabledText},
      {QPalette::Base, Qt::white, VNColor::DisabledTrack},
      {QPalette::AlternateBase, VNColor::Light, VNColor::Light},
      {QPalette::Highlight, VNColor::Frame, VNColor::Disabled},
      {QPalette::HighlightedText, VNColor::Text, VNColor::DisabledText},
      {QPalette::Link, Qt::blue, VNColor::DisabledText},
      {QPalette::ToolTipBase, VNColor::Hint, VNColor::Hint},
      {QPalette::ToolTipText, Qt::blue, Qt::blue},
  };
  for (const TRole &role : roles) {
    // Active and Inactive are set alike, so a window keeps its colours when another one becomes
    // active.
    palette.setColor(QPalette::Active, role.Role, role.Color);
    palette.setColor(QPalette::Inactive, role.Role, role.Color);
    palette.setColor(QPalette::Disabled, role.Role, role.Disabled);
  }
  return palette;
}

void THouseStyle::polish(QWidget *widget)
{
  QProxyStyle::polish(widget);
  // With WA_Hover Qt repaints a widget when the mouse enters or leaves it. Without it the hot look
  // would show only at some later repaint.
  if (qobject_cast<QLineEdit *>(widget) || qobject_cast<QAbstractButton *>(widget) ||
      qobject_cast<QAbstractSlider *>(widget) || qobject_cast<QTabBar *>(widget))
    widget->setAttribute(Qt::WA_Hover);
  // Negative is Qt's default, which takes the time from the length of the text; here it becomes
  // five seconds. A duration that was set for the widget stays.
  if (widget->toolTipDuration() < 0)
    widget->setToolTipDuration(5000);
}

int THouseStyle::pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const
{
  // Built at the first call and only read afterwards; a metric that is not listed comes from the
  // base style. The button shifts of 0 keep picture and text in place while a button is held down.
  static const QHash<PixelMetric, int> metrics = {
      {PM_IndicatorWidth, 16},
      {PM_IndicatorHeight, 16},
      {PM_ExclusiveIndicatorWidth, 16},
      {PM_ExclusiveIndicatorHeight, 16},
      {PM_CheckBoxLabelSpacing, 6},
      {PM_RadioButtonLabelSpacing, 6},
      {PM_ScrollBarExtent, 15},
      {PM_ScrollBarSliderMin, 24},
      {PM_ButtonShiftHorizontal, 0},
      {PM_ButtonShiftVertical, 0},
      {PM_ButtonIconSize, 16},
      {PM_SmallIconSize, 16},
      {PM_SliderThickness, 18},
      {PM_SliderLength, 14},
      {PM_SliderControlThickness, 18},
      {PM_TabBarTabShiftVertical, 0},
      {PM_TabBarTabShiftHorizontal, 0},
      {PM_TabBarTabOverlap, 0},
      {PM_TabBarBaseHeight, 0},
      {PM_TabBarBaseOverlap, 0},
      {PM_SplitterWidth, 5},
      {PM_ToolTipLabelFrameWidth, 3},
      {PM_LayoutLeftMargin, 8},
      {PM_LayoutRightMargin, 8},
      {PM_LayoutTopMargin, 6},
      {PM_LayoutBottomMargin, 6},
      {PM_LayoutHorizontalSpacing, 8},
      {PM_LayoutVerticalSpacing, 5},
  };
  const auto found = metrics.constFind(metric);
  return found != metrics.cend() ? *found : QProxyStyle::pixelMetric(metric, option, widget);
}

int THouseStyle::styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                           QStyleHintReturn *data) const
{
  switch (hint) {
  case SH_ToolTip_WakeUpDelay:
    return 400;
  case SH_Slider_AbsoluteSetButtons:
    // A left click on the track sets the slider to that point instead of moving it by a page.
    return Qt::LeftButton;
  case SH_ComboBox_Popup:             // the list opens below the combo, not over it
  case SH_TabBar_AllowWheelScrolling: // the wheel would leave a record in the middle of its input
  case SH_EtchDisabledText:
  case SH_UnderlineShortcut:
    return 0;
  default:
    return QProxyStyle::styleHint(hint, option, widget, data);
  }
}

void THouseStyle::drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                                const QWidget *widget) const
{
  // A return means that the element is done. A break leads to the base style at the end, also when
  // the option is not of the type a helper needs.
  switch (element) {
  case PE_PanelButtonCommand:
    if (const auto *button = qstyleoption_cast<const QStyleOptionButton *>(option))
      return DrawButton(painter, button);
    break;
  case PE_PanelButtonTool:
    // Fill and frame are the same, so no border shows. A checked tool button looks pressed, by the
    // default mask of StateOf.
    return DrawBox(painter, option->rect, GetStateFillColor(StateOf(option)), GetStateFillColor(StateOf(option)));
  case PE_FrameFocusRect:
    return DrawBox(painter, option->rect, Qt::transparent, VNColor::FocusFrame, 2);
  // Left empty because DrawButton has already drawn the frame and the mark of the default button;
  // the base style would put its own on top.
  case PE_FrameButtonBevel:
  case PE_FrameDefaultButton:
    return;
  case PE_IndicatorCheckBox:
  case PE_IndicatorItemViewItemCheck:
    return DrawCheckBox(painter, option);
  case PE_IndicatorRadioButton:
    return DrawRadioButton(painter, option);
  case PE_PanelLineEdit:
    // A line edit without a frame, such as the one inside a spin box or an editable combo, reports
    // a line width of 0. The control around it draws the box, and a second one would appear inside
    // it.
    if (const auto *frame = qstyleoption_cast<const QStyleOptionFrame *>(option); frame && frame->lineWidth > 0)
      DrawEditBox(painter, option);
    return;
  case PE_FrameLineEdit:
    return;
  case PE_Frame: {
    const bool focused = option->state & State_HasFocus && option->state & State_Enabled;
    return DrawFrameRect(*painter, option->rect, focused ? TCtrlState::Focused : TCtrlState::Normal);
  }
  case PE_PanelTipLabel:
    return DrawBox(painter, option->rect, VNColor::Hint, Darker(VNColor::Hint, 20), 0);
  case PE_FrameTabWidget:
    return DrawFrameRect(*painter, option->rect);
  case PE_PanelItemViewItem:
    return DrawItemPanel(painter, option);
  // Items colour themselves in DrawItemPanel; the base style's ground for the row would show
  // wherever an item has none.
  case PE_PanelItemViewRow:
    return;
  case PE_IndicatorArrowUp:
    return DrawArrow(*painter, option->rect, Qt::UpArrow, option->state & State_Enabled, SmallArrowSize);
  case PE_IndicatorArrowDown:
    return DrawArrow(*painter, option->rect, Qt::DownArrow, option->state & State_Enabled, SmallArrowSize);
  case PE_IndicatorArrowLeft:
    return DrawArrow(*painter, option->rect, Qt::LeftArrow, option->state & State_Enabled, SmallArrowSize);
  case PE_IndicatorArrowRight:
    return DrawArrow(*painter, option->rect, Qt::RightArrow, option->state & State_Enabled, SmallArrowSize);
  default:
    break;
  }
  QProxyStyle::drawPrimitive(element, option, painter, widget);
}

void THouseStyle::drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                              const QWidget *widget) const
{
  switch (element) {
  case CE_TabBarTabShape:
    if (const auto *tab = qstyleoption_cast<const QStyleOptionTab *>(option))
      return DrawTab(painter, tab);
    break;
  case CE_HeaderSection:
    return DrawHeaderSection(painter, option);
  case CE_HeaderEmptyArea:
    return painter->fillRect(option->rect, VNColor::Normal);
  case CE_Splitter:
    return painter->fillRect(option->rect, option->state & State_MouseOver ? VNColor::Frame : VNColor::Normal);
  case CE_ProgressBarGroove:
    return DrawBox(painter, option->rect, VNColor::Light, VNColor::Frame, 2);
  case CE_ProgressBarContents:
    if (const auto *bar = qstyleoption_cast<const QStyleOptionProgressBar *>(option)) {
      // Taken in 64 bits, as the difference and the product below can exceed an int.
      const qint64 range = qint64(bar->maximum) - bar->minimum;
      // A bar that only shows activity has equal minimum and maximum. There is no share to compute
      // and nothing to divide by, so the base style draws it.
      if (range <= 0)
        break;
      QRect done = bar->rect.adjusted(1, 1, -1, -1);
      // From 0 to 200 with progress 50 and 100 pixels of room, 100 * 50 / 200 = 25 pixels are
      // filled.
      done.setWidth(int(done.width() * (qint64(bar->progress) - bar->minimum) / range));
      return painter->fillRect(done, bar->palette.color(QPalette::Highlight));
    }
    break;
  default:
    break;
  }
  QProxyStyle::drawControl(element, option, painter, widget);
}

namespace {
void DrawScrollBar(const QStyle *style, const QStyleOptionSlider *bar, QPainter *painter, const QWidget *widget)
{
  const bool flat = bar->orientation == Qt::Horizontal;
  // A bar with nothing to scroll is drawn like a disabled one, without a thumb.
  const bool enabled = bar->state & QStyle::State_Enabled && bar->maximum > bar->minimum;
  const auto rect = [&](QStyle::SubControl part) {
    return style->subControlRect(QStyle::CC_ScrollBar, bar, part, widget);
  };
  painter->fillRect(bar->rect, enabled ? VNColor::Slide : VNColor::DisabledTrack);
  struct TArrow {
    QStyle::SubControl Part;
    Qt::ArrowType Arrow;
  };
  for (const TArrow &arrow : {TArrow{QStyle::SC_ScrollBarSubLine, flat ? Qt::LeftArrow : Qt::UpArrow},
                              TArrow{QStyle::SC_ScrollBarAddLine, flat ? Qt::RightArrow : Qt::DownArrow}}) {
    painter->fillRect(rect(arrow.Part), PartColor(bar, arrow.Part, enabled));
    DrawArrow(*painter, rect(arrow.Part), arrow.Arrow, enabled, SmallArrowSize);
  }
  if (enabled)
    DrawBox(painter, rect(QStyle::SC_ScrollBarSlider), PartColor(bar, QStyle::SC_ScrollBarSlider, true), VNColor::Frame,
            2);
}

void DrawSlider(const QStyle *style, const QStyleOptionSlider *slider, QPainter *painter, const QWidget *widget)
{
  const bool flat = slider->orientation == Qt::Horizontal, enabled = slider->state & QStyle::State_Enabled;
  const QRect handle = style->subControlRect(QStyle::CC_Slider, slider, QStyle::SC_SliderHandle, widget);
  QRect track = slider->rect;
  // Five pixels thick and centred on the handle: with the handle's centre at y = 9 the track
  // covers 7 to 11.
  if (flat)
    track = QRect(track.left(), handle.center().y() - 2, track.width(), 5);
  else
    track = QRect(handle.center().x() - 2, track.top(), 5, track.height());
  DrawBox(painter, track, VNColor::Light, enabled ? VNColor::Frame : VNColor::Disabled, 2);
  // The part from the minimum to the handle. With upsideDown the minimum lies at the right or at
  // the bottom, as in an ordinary vertical slider. For a track from 0 to 99 and a handle centred
  // at 40 this is 0 to 40, or 40 to 99 when upside down.
  QRect done = track;
  if (flat)
    slider->upsideDown ? done.setLeft(handle.center().x()) : done.setRight(handle.center().x());
  else
    slider->upsideDown ? done.setTop(handle.center().y()) : done.setBottom(handle.center().y());
  if (enabled)
    DrawBox(painter, done, VNColor::Progress, VNColor::Progress, 2);
  const bool hot = slider->state & QStyle::State_MouseOver, focused = slider->state & QStyle::State_HasFocus;
  const QColor fill = !enabled ? VNColor::DisabledText : hot ? VNColor::Hot : VNColor::Frame;
  const QRectF thumb = QRectF(handle).adjusted(1, 1, -1, -1);
  // The fill tells of the mouse and the frame of the focus first, so both can be seen together.
  DrawBox(painter, thumb, fill,
          focused ? VNColor::Glyph
          : hot   ? VNColor::HotFrame
                  : VNColor::FocusFrame,
          3, focused ? 1.5 : 1);
}

void DrawComboBox(const QStyle *style, const QStyleOptionComboBox *combo, QPainter *painter, const QWidget *widget)
{
  // Only box and arrow are drawn here; Qt asks for the current text of a combo separately, as
  // CE_ComboBoxLabel.
  QStyleOption box(*combo);
  DrawEditBox(painter, &box);
  const QRect arrow = style->subControlRect(QStyle::CC_ComboBox, combo, QStyle::SC_ComboBoxArrow, widget);
  DrawArrow(*painter, arrow, Qt::DownArrow, combo->state & QStyle::State_Enabled, SmallArrowSize);
}

// One button at each end instead of both at the right.
bool HasButtonsBeside(const QStyleOptionSpinBox &spin)
{
  // The PlusMinus setting serves as the switch for this arrangement; DrawSpinBox draws arrows in
  // either case.
  return spin.buttonSymbols == QAbstractSpinBox::PlusMinus;
}

QRect SpinPartBeside(const QRect &box, QStyle::SubControl part)
{
  // Both buttons are squares inside the frame line. A box of 80 by 24 has a side of 22: down
  // covers x from 1 to 22, up from 57 to 78, and the field from 25 to 54, which leaves 2 pixels
  // free at each button.
  const int side = box.height() - 2;
  const QRect inner = box.adjusted(1, 1, -1, -1);
  if (part == QStyle::SC_SpinBoxDown)
    return QRect(inner.topLeft(), QSize(side, side));
  if (part == QStyle::SC_SpinBoxUp)
    return QRect(inner.right() + 1 - side, inner.top(), side, side);
  return part == QStyle::SC_SpinBoxEditField ? inner.adjusted(side + 2, 0, -side - 2, 0) : box;
}

void DrawSpinBox(const QStyle *style, const QStyleOptionSpinBox *spin, QPainter *painter, const QWidget *widget)
{
  QStyleOption box(*spin);
  DrawEditBox(painter, &box);
  // Without buttons the box is all there is to draw.
  if (spin->buttonSymbols == QAbstractSpinBox::NoButtons)
    return;
  // Draws one of the two buttons. Its ground shows only while the part is active and a step that
  // way is possible; at the end of the range just the arrow remains, in its disabled look.
  const auto button = [&](QStyle::SubControl part, Qt::ArrowType arrow, QAbstractSpinBox::StepEnabledFlag step) {
    const QRect rect = style->subControlRect(QStyle::CC_SpinBox, spin, part, widget);
    const bool enabled = spin->state & QStyle::State_Enabled && spin->stepEnabled & step;
    if (spin->activeSubControls & part && enabled)
      painter->fillRect(rect, PartColor(spin, part, true));
    DrawArrow(*painter, rect, arrow, enabled, SmallArrowSize);
  };
  const bool beside = HasButtonsBeside(*spin);
  button(QStyle::SC_SpinBoxUp, beside ? Qt::RightArrow : Qt::UpArrow, QAbstractSpinBox::StepUpEnabled);
  button(QStyle::SC_SpinBoxDown, beside ? Qt::LeftArrow : Qt::DownArrow, QAbstractSpinBox::StepDownEnabled);
}
} // namespace

// The helpers get proxy() instead of this, so their questions for rectangles also reach a style
// that is wrapped around this one. An option of an unexpected type falls through to the base
// style.
void THouseStyle::drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                                     const QWidget *widget) const
{
  if (control == CC_ScrollBar)
    if (const auto *bar = qstyleoption_cast<const QStyleOptionSlider *>(option))
      return DrawScrollBar(proxy(), bar, painter, widget);
  if (control == CC_Slider)
    if (const auto *slider = qstyleoption_cast<const QStyleOptionSlider *>(option))
      return DrawSlider(proxy(), slider, painter, widget);
  if (control == CC_ComboBox)
    if (const auto *combo = qstyleoption_cast<const QStyleOptionComboBox *>(option))
      return DrawComboBox(proxy(), combo, painter, widget);
  if (control == CC_SpinBox)
    if (const auto *spin = qstyleoption_cast<const QStyleOptionSpinBox *>(option))
      return DrawSpinBox(proxy(), spin, painter, widget);
  QProxyStyle::drawComplexControl(control, option, painter, widget);
}

QRect THouseStyle::subControlRect(ComplexControl control, const QStyleOptionComplex *option, SubControl part,
                                  const QWidget *widget) const
{
  // Qt places the line edit and finds the button under the mouse by these rectangles, and
  // DrawSpinBox paints by them. All three must agree, or a click would hit something other than
  // what is shown.
  if (const auto *spin = qstyleoption_cast<const QStyleOptionSpinBox *>(option); spin && HasButtonsBeside(*spin))
    return SpinPartBeside(spin->rect, part);
  return QProxyStyle::subControlRect(control, option, part, widget);
}
