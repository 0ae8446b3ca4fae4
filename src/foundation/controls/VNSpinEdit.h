#pragma once

#include "foundation/controls/VNInput.h"

#include <QDoubleSpinBox>
#include <QLineEdit>

// A number with buttons that step it: a whole number from 0 to 100 unless said otherwise.
class TVNSpinEdit : public TVNInput<QDoubleSpinBox>
{
  Q_OBJECT
public:
  explicit TVNSpinEdit(QWidget *parent = nullptr);
  int Value() const { return qRound(value()); }
  void SetValue(int number) { setValue(number); }
  void SetRange(int min, int max) { setRange(min, max); }
  void SetPrefix(const QString &prefix, bool behind = false);                                 // "Nr. 12" or "12 Nr."
  void SetButtonsBeside(bool beside) { setButtonSymbols(beside ? PlusMinus : UpDownArrows); } // one at each end
  void SetTyping(bool allowed) { lineEdit()->setReadOnly(!allowed); } // else only buttons and arrow keys change it
  bool CheckInput() override;
  QSize sizeHint() const override;
  QSize minimumSizeHint() const override { return sizeHint(); }

signals:
  void Changed(); // also when code sets the value
};
