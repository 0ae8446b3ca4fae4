#pragma once
// The options of a list that its settings file keeps. Each is declared once, beside its control; the window reads them
// when it opens and writes them when it closes. An empty section is the window's own.
//
//     panel.Add(VN(fld_ErgAnz), "Nur die ersten");
//     Optionen.Add(fld_ErgAnz, "Display", "Number", 3);

#include "shell/forms/FieldLinks.h"

class TIniFile;

class TReportOptionen
{
public:
  // The type of the default, bool, int or QString, is that of the option.
  template <class TControl, class TValue>
  void Add(TControl *control, const QString &section, const QString &key, const TValue &fallback)
  {
    FOptionen += {section, key, fallback,
                  [control](const QVariant &value) { FieldLinks::Show(*control, value.value<TValue>()); },
                  [control] {
                    TValue value{};
                    FieldLinks::Read(std::as_const(*control), value);
                    return QVariant(value);
                  }};
  }
  // The box is ticked when the key is false; the default is that of the key.
  void AddInverted(QAbstractButton *box, const QString &section, const QString &key, bool fallback);
  // The number of the chosen button, from 0; any other number reads as the default.
  void AddChoice(const QList<QAbstractButton *> &buttons, const QString &section, const QString &key, int fallback = 0);
  // A number that is checked or converted on its way.
  void AddNumber(const QString &section, const QString &key, int fallback, const std::function<void(int)> &show,
                 const std::function<int()> &value);

  void AddText(const QString &section, const QString &key, const QString &fallback, QString &value); // has no control

  void Read(const TIniFile &ini, const QString &ownSection) const;
  void Write(TIniFile &ini, const QString &ownSection) const;

private:
  struct TOption {
    QString Section, Key;
    QVariant Fallback;
    std::function<void(const QVariant &)> Show;
    std::function<QVariant()> Value;
  };
  QList<TOption> FOptionen;
};
