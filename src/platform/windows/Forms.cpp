#include "platform/windows/Forms.h"

#include <QMap>

namespace {
QMap<QString, TFormFactory> &Registry()
{
  static QMap<QString, TFormFactory> registry;
  return registry;
}
} // namespace

TFormRegistration::TFormRegistration(const char *className, TFormFactory factory)
{
  Registry().insert(QString::fromLatin1(className), std::move(factory));
}

TFormRegistration::TFormRegistration(const char *className, QWidget *(*factory)(QWidget *owner))
    : TFormRegistration(className, [factory](QWidget *owner, const QVariant &) { return factory(owner); })
{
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
  const auto factory = Registry().value(className);
  return factory ? factory(owner, argument) : nullptr;
}
