/*
 * Builds a dialog that draws its own frame and caption band. The constructor puts the band at the
 * top of a vertical layout, to which derived forms add their content. An event filter on the band
 * turns mouse presses and moves into moving the window, with the grip point kept from one event to
 * the next.
 */
#include "foundation/messages/VNCaptionForm.h"

#include "foundation/controls/Painting.h"
#include "foundation/controls/Panels.h"

#include <QEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QRegularExpression>
#include <QVBoxLayout>

namespace {
constexpr int CaptionHeight = 25, CaptionSpace = 6;
}

TVNCaptionForm::TVNCaptionForm(QWidget *owner, Qt::WindowFlags flags)
    : QDialog(owner ? owner->window() : nullptr, flags | Qt::FramelessWindowHint),
      CaptionText(new TVNLabel(this)),
      FContent(new QVBoxLayout(this))
{
  EnsureHouseStyle();
  FContent->setContentsMargins(1, 1, 1, 1); // the frame
  FContent->setSpacing(0);
  CaptionText->setObjectName("CaptionText");
  CaptionText->setAutoFillBackground(true);
  CaptionText->setFont(GetAppFont(true));
  CaptionText->setContentsMargins(CaptionSpace, 0, CaptionSpace, 0);
  CaptionText->setFixedHeight(CaptionHeight);
  CaptionText->installEventFilter(this);
  FContent->addWidget(CaptionText);
  SetCaptionColor(VNColor::Caption);
}

void TVNCaptionForm::SetCaption(const QString &caption)
{
  setWindowTitle(caption);
  CaptionText->setText(caption);
}

void TVNCaptionForm::SetCaptionColor(const QColor &color)
{
  QPalette colors = CaptionText->palette();
  colors.setColor(QPalette::Window, color);
  CaptionText->setPalette(colors);
}

QString TVNCaptionForm::Breakable(const QString &text, const QLabel &label, int width)
{
  constexpr char16_t MayBreak = u'\u200B';
  // A run without blank, slash, hyphen or zero-width space is looked at as a whole. Inside it a
  // break may go before each word character but the first, so the dot of "ab.txt" stays with the
  // b. Existing break marks end a run, so a text that went through here can go through again.
  static const QRegularExpression unbroken("[^\\s/\\x{200B}-]+"), inside("(?<=\\S)(?=\\w)");
  QString result;
  qsizetype done = 0;
  for (auto matches = unbroken.globalMatch(text); matches.hasNext();) {
    const auto match = matches.next();
    if (label.fontMetrics().horizontalAdvance(match.captured()) <= width)
      continue;
    result += text.mid(done, match.capturedStart() - done) + match.captured().replace(inside, QChar(MayBreak));
    done = match.capturedEnd();
  }
  return result + text.mid(done);
}

void TVNCaptionForm::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  DrawFrameRect(painter, rect());
}

bool TVNCaptionForm::eventFilter(QObject *watched, QEvent *event)
{
  if (watched != CaptionText)
    return QDialog::eventFilter(watched, event);
  if (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::MouseMove)
    return false;
  const auto *mouse = static_cast<QMouseEvent *>(event);
  // The grip is the offset of the press from the window's corner: a window at 100,100 pressed at
  // 130,110 gives 30,10, and a mouse at 150,120 then moves it to 120,110.
  if (event->type() == QEvent::MouseButtonPress)
    FGrip = mouse->globalPosition().toPoint() - pos();
  else if (mouse->buttons() & Qt::LeftButton)
    move(mouse->globalPosition().toPoint() - FGrip);
  return false;
}
