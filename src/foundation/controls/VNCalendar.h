#pragma once

#include "foundation/text/MLTranslate.h"

#include <QFrame>

class QCalendarWidget;
class QDate;
class QHBoxLayout;
class QLabel;

// The calendar that drops down from a date edit. It closes when a day is chosen or at a click elsewhere.
class TVNCalendar : public QFrame
{
  Q_OBJECT
public:
  TVNCalendar(QWidget *edit, const QDate &date);

signals:
  void Chosen(const QDate &date);

private:
  void AddStep(const char *name, const MLText &hint, int months);
  void ShowPage();
  void Choose(const QDate &date);

  QCalendarWidget *FDays;
  QLabel *FPage;
  QHBoxLayout *FHeader;
};
