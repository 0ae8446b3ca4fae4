#include "reports/list/ReportOptionen.h"

#include "platform/files/IniFile.h"

void TReportOptionen::AddInverted(QAbstractButton *box, const QString &section, const QString &key, bool fallback)
{
  FOptionen += {section, key, fallback, [box](const QVariant &value) { box->setChecked(!value.toBool()); },
                [box] { return QVariant(!box->isChecked()); }};
}

void TReportOptionen::AddChoice(const QList<QAbstractButton *> &buttons, const QString &section, const QString &key,
                                int fallback)
{
  FOptionen +=
      {section, key, fallback,
       [=](const QVariant &value) { buttons.value(value.toInt(), buttons[fallback])->setChecked(true); },
       [=] { return QVariant(int(std::ranges::find_if(buttons, &QAbstractButton::isChecked) - buttons.begin())); }};
}

void TReportOptionen::AddNumber(const QString &section, const QString &key, int fallback,
                                const std::function<void(int)> &show, const std::function<int()> &value)
{
  FOptionen += {section, key, fallback, [show](const QVariant &number) { show(number.toInt()); }, value};
}

void TReportOptionen::AddText(const QString &section, const QString &key, const QString &fallback, QString &value)
{
  FOptionen += {section, key, fallback, [&value](const QVariant &text) { value = text.toString(); },
                [&value] { return QVariant(value); }};
}

void TReportOptionen::Read(const TIniFile &ini, const QString &ownSection) const
{
  for (const TOption &option : FOptionen) {
    const QString &section = option.Section.isEmpty() ? ownSection : option.Section;
    if (option.Fallback.typeId() == QMetaType::Bool)
      option.Show(ini.ReadBool(section, option.Key, option.Fallback.toBool()));
    else if (option.Fallback.typeId() == QMetaType::Int)
      option.Show(ini.ReadInteger(section, option.Key, option.Fallback.toInt()));
    else
      option.Show(ini.ReadString(section, option.Key, option.Fallback.toString()));
  }
}

void TReportOptionen::Write(TIniFile &ini, const QString &ownSection) const
{
  for (const TOption &option : FOptionen) {
    const QString &section = option.Section.isEmpty() ? ownSection : option.Section;
    if (const QVariant value = option.Value(); value.typeId() == QMetaType::Bool)
      ini.WriteBool(section, option.Key, value.toBool());
    else
      ini.WriteString(section, option.Key, value.toString());
  }
}
