#pragma once
// Values and the controls that stand for them. Others change the same values, at this computer or another one: only
// what was changed in its control is stored, and the others' values are shown where nothing was. A new kind of control
// needs one line in each of the two groups below.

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
inline void Show(TVNDateEdit &control, const QDateTime &day)
{
  control.SetDate(day.date());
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
inline void Read(const TVNDateEdit &control, QDateTime &day)
{
  day = control.Date().startOfDay();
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
  template <class TControl, class TValue> void Add(TControl *control, TValue &value) // which is shown from now on
  {
    const auto gezeigt = std::make_shared<TValue>();
    const auto read = [control] {
      TValue jetzt{};
      FieldLinks::Read(std::as_const(*control), jetzt);
      return jetzt;
    };
    FLinks += {[=] { return read() != *gezeigt; }, [=, &value] { value = read(); },
               [=, &value] { FieldLinks::Show(*control, value); }, [=] { *gezeigt = read(); }};
    FLinks.last().Show();
    FLinks.last().SetShown();
  }
  bool IsEmpty() const { return FLinks.isEmpty(); }
  bool IsChanged() const
  {
    return std::ranges::any_of(FLinks, [](const TLink &link) { return link.IsChanged(); });
  }
  void Store() const // what was changed since it was shown
  {
    for (const TLink &link : FLinks)
      if (link.IsChanged())
        link.Store();
  }
  void SetStored() const // for a window that stays open
  {
    for (const TLink &link : FLinks)
      link.SetShown();
  }
  void Show(bool keepChanges = false) const
  {
    for (const TLink &link : FLinks)
      if (!keepChanges || !link.IsChanged()) {
        link.Show();
        link.SetShown();
      }
  }

private:
  struct TLink {
    std::function<bool()> IsChanged;
    std::function<void()> Store, Show, SetShown;
  };
  QList<TLink> FLinks;
};
