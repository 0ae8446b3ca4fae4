#pragma once
// Values and the controls that stand for them. A new kind of control needs one line in each of the two groups below.

#include "foundation/controls/Choice.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNDateEdit.h"
#include "foundation/controls/VNMemoEdit.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNSpinEdit.h"
#include "foundation/controls/VNWKZeitEdit.h"

namespace FieldLinks {
inline void Show(QAbstractButton &control, bool value)
{
  control.setChecked(value);
}
inline void Show(QComboBox &control, int index)
{
  control.setCurrentIndex(index);
}
inline void Show(QComboBox &control, const QString &text)
{
  control.setCurrentText(text);
}
inline void Show(QLineEdit &control, const QString &text)
{
  control.setText(text);
}
inline void Show(TVNNumberEdit &control, const QVariant &number)
{
  control.SetValue(number);
}
inline void Show(TVNWKZeitEdit &control, qint32 wert)
{
  control.SetWert(wert);
}
inline void Show(TVNDateEdit &control, const QDate &date)
{
  control.SetDate(date);
}
inline void Show(TVNSpinEdit &control, int number)
{
  control.SetValue(number);
}
inline void Show(TVNMemoEdit &control, const QString &text)
{
  control.SetText(text);
}

inline void Read(const QAbstractButton &control, bool &value)
{
  value = control.isChecked();
}
template <class T> void Read(const QComboBox &control, T &index)
{
  index = T(control.currentIndex());
}
inline void Read(const QComboBox &control, QString &text)
{
  text = control.currentText();
}
inline void Read(const QLineEdit &control, QString &text)
{
  text = control.text();
}
template <class T> void Read(const TVNNumberEdit &control, T &number)
{
  number = control.Value().value<T>();
}
inline void Read(const TVNWKZeitEdit &control, qint32 &wert)
{
  wert = control.Wert();
}
inline void Read(const TVNDateEdit &control, QDate &date)
{
  date = control.Date();
}
inline void Read(const TVNSpinEdit &control, int &number)
{
  number = control.Value();
}
inline void Read(const TVNMemoEdit &control, QString &text)
{
  text = control.Text();
}
} // namespace FieldLinks

class TFieldLinks
{
public:
  // The control shows the value now; Store gives it back.
  template <class TControl, class TValue> void Add(TControl *control, TValue &value)
  {
    FieldLinks::Show(*control, value);
    FStores.append([control, &value] { FieldLinks::Read(std::as_const(*control), value); });
  }
  void Store() const
  {
    for (const auto &store : FStores)
      store();
  }

private:
  QList<std::function<void()>> FStores;
};
