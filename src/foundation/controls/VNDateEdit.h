#pragma once

#include "foundation/controls/VNCustomEdit.h"

#include <QDate>

// A date in the user's format, or none. Its button opens a calendar.
class TVNDateEdit : public TVNCustomEdit
{
  Q_OBJECT
public:
  explicit TVNDateEdit(QWidget *parent = nullptr);
  QDate Date() const { return FValue.toDate(); } // invalid = none
  void SetDate(const QDate &date);
  bool IsValid() const; // the text is a date
  bool IsNull() const override { return text().isEmpty() || Date().isNull(); }

protected:
  bool IsValidChar(QChar key) override;
  bool TextToValue() override;
  void ValueToText() override { SetDate(Date()); }

private:
  void ShowCalendar();
};
