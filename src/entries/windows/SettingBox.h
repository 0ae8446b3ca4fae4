#pragma once

#include <QAbstractButton>

// The box shows the setting and changes it with every click.
inline void LinkSetting(QAbstractButton *box, bool &setting)
{
  box->setChecked(setting);
  QObject::connect(box, &QAbstractButton::toggled, box, [&setting](bool on) { setting = on; });
}

// The box is fixed in this window alone; the setting stays as it is.
inline void ForceSetting(QAbstractButton *box, bool on)
{
  const QSignalBlocker forcing(box);
  box->setChecked(on);
  box->setEnabled(false);
}
