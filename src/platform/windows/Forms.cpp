/*
 * Keeps a map from class name to factory, through which windows are created by name.
 */
#include "platform/windows/Forms.h"

#include <QMap>

namespace {
// Built at the first call, so registering works even from static initializers of other source
// files.
QMap<QString, TFormFactory> &Registry()
{
  static QMap<QString, TFormFactory> registry;
  return registry;
}
} // namespace

void RegisterForm(const QString &className, TFormFactory factory)
{
  if (Registry().contains(className))
    qFatal("the window %s is registered twice", qPrintable(className));
  Registry().insert(className, factory);
}

bool IsFormRegistered(const QString &className)
{
  return Registry().contains(className);
}

QStringList RegisteredForms()
{
  return Registry().keys();
}

QWidget *CreateFormByName(const QString &className, QWidget *owner, const QVariant &argument)
{
  // An unknown name gives an empty factory and adds nothing to the map.
  const auto factory = Registry().value(className);
  return factory ? factory(owner, className, argument) : nullptr;
}
