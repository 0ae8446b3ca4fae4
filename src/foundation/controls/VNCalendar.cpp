/*
 * Builds a popup calendar at a date edit and shows it straight from the constructor. The step
 * buttons move the selected date by months; when that turns the page, the label follows through
 * currentPageChanged. A clicked or activated day and the Today button all end in Choose, which
 * emits Chosen and closes.
 */
#include "foundation/controls/VNCalendar.h"

#include "foundation/controls/Buttons.h"
#include "foundation/controls/Pictures.h"
#include "foundation/text/LocaleFormats.h"

#include <QCalendarWidget>
#include <QHBoxLayout>
#include <QLabel>
#include <QScreen>

TVNCalendar::TVNCalendar(QWidget *edit, const QDate &date)
    : QFrame(edit, Qt::Popup),
      FDays(new QCalendarWidget(this)),
      FPage(new QLabel(this)),
      FHeader(new QHBoxLayout)
{
  // Closing deletes the object, so it must be created with new and not be used afterwards.
  setAttribute(Qt::WA_DeleteOnClose);
  setFrameShape(StyledPanel);
  auto *rows = new QVBoxLayout(this);
  rows->addLayout(FHeader);
  rows->addWidget(FDays);

  AddStep("JahrZurueck", "Ein Jahr zurueck", -12);
  AddStep("MonatZurueck", "Einen Monat zurueck", -1);
  FHeader->addWidget(FPage, 1);
  AddStep("MonatVor", "Einen Monat vor", 1);
  AddStep("JahrVor", "Ein Jahr vor", 12);

  auto *today = new TVNButton(this);
  today->setObjectName("btn_Today");
  today->setText(MLTranslate("Heute"));
  connect(today, &QPushButton::clicked, this, [this] { Choose(QDate::currentDate()); });
  rows->addWidget(today);

  FPage->setAlignment(Qt::AlignCenter);
  FDays->setLocale(LocaleFormats().Words);
  FDays->setNavigationBarVisible(false);
  FDays->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
  FDays->setDateEditEnabled(false); // dates are typed into the field; this editor leaks when it is closed
  connect(FDays, &QCalendarWidget::currentPageChanged, this, &TVNCalendar::ShowPage);
  connect(FDays, &QCalendarWidget::clicked, this, &TVNCalendar::Choose);
  connect(FDays, &QCalendarWidget::activated, this, &TVNCalendar::Choose);
  FDays->setSelectedDate(date);
  // No page change is signalled when the date lies in the month already shown, so the label is
  // filled here.
  ShowPage();

  // The placing below needs the final width and height.
  adjustSize();
  const QRect screen = edit->screen()->availableGeometry();
  QPoint place = edit->mapToGlobal(QPoint(0, edit->height()));
  // Without room below the edit, the calendar goes above it.
  if (place.y() + height() > screen.bottom())
    place = edit->mapToGlobal(QPoint(0, -height()));
  // The inner max keeps the clamp's bounds in order if the calendar is wider than the screen.
  move(std::clamp(place.x(), screen.left(), std::max(screen.left(), screen.right() - width())), place.y());
  FDays->setFocus(); // so that it comes with the popup: the edit is not left, whatever text it holds
  show();
}

void TVNCalendar::AddStep(const char *name, const MLText &hint, int months)
{
  auto *button = new TVNButton(this);
  button->setObjectName(name);
  button->setIcon(GetPicture(name));
  button->setToolTip(MLTranslate(hint));
  // The focus stays in the days, so the keyboard still works there after a step.
  button->setFocusPolicy(Qt::NoFocus);
  button->setAutoRepeat(true);
  // addMonths shortens the day where needed: 31 January goes to the last day of February, and a
  // step back gives that day in January, not the 31st.
  connect(button, &QPushButton::clicked, this,
          [this, months] { FDays->setSelectedDate(FDays->selectedDate().addMonths(months)); });
  FHeader->addWidget(button);
}

void TVNCalendar::ShowPage()
{
  const QLocale locale = FDays->locale();
  FPage->setText(QString("%1 %2").arg(locale.standaloneMonthName(FDays->monthShown())).arg(FDays->yearShown()));
}

void TVNCalendar::Choose(const QDate &date)
{
  emit Chosen(date);
  close();
}
