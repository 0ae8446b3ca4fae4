#pragma once
// A day and a time as the clock on the wall showed them, which is how tables keep them. A QDateTime asks the system
// about the time zone whenever one is made, and that takes longer than scoring a card: records that are read by the
// thousand hold this instead.

#include <QDateTime>

struct TMoment {
  TMoment() = default;
  TMoment(QDate date, QTime time)
      : Date(date),
        Time(time)
  {
  }
  TMoment(const QDateTime &moment)
      : TMoment(moment.date(), moment.time())
  {
  }

  QDate Date;
  QTime Time;
  bool IsValid() const { return Date.isValid(); }
  QDateTime DateTime() const { return IsValid() ? QDateTime(Date, Time) : QDateTime(); }
  bool operator==(const TMoment &) const = default;
};
