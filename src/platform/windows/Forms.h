#pragma once
// Creating windows in two steps, and finding their classes by name.
//
// A virtual hook that runs in a constructor never reaches the derived class. So every window is created by
// CreateForm: the constructor builds the controls, then Init runs the hooks in their stated order. When Init fails,
// the window is deleted and the exception goes on to the caller.

#include <QStringList>
#include <QVariant>
#include <memory>

class QWidget;

template <class TForm, class... TArgs> TForm *CreateForm(TArgs &&...args)
{
  std::unique_ptr<TForm> form(new TForm(std::forward<TArgs>(args)...));
  form->Init();
  return form.release(); // owned by its parent, or deleted when closed
}

// The registry: the main menu, favourites and reports open windows by class name and need no header of them.
// A window, which needs Q_OBJECT for its name, registers itself in its source file:
//     static const TFormRegistration<TTolvaClubForm> Registration; // several go into the same: <TClubForm, TOrtForm>
//     static const TFormRegistration<TZRSICfgForm> Registration({"TZRMTSICfgForm"}); // under a second name too
// or once for each set of arguments that its constructor gets after the owner:
//     static const TFormVariant Variants[] = {FormVariant<TOLWKKopierenForm, Score>("TTolvaWKKopierenForm"), ...};
// Its object name is the registered name without the T; its settings are stored under it.
using TFormFactory = QWidget *(*)(QWidget *owner, const QString &className, const QVariant &argument);
void RegisterForm(const QString &className, TFormFactory factory);

template <class TForm, auto... Arguments>
QWidget *CreateRegisteredForm(QWidget *owner, const QString &className, const QVariant &argument)
{
  auto form = std::make_unique<TForm>(owner, Arguments...);
  form->setObjectName(className.mid(1));
  form->FormArgument = argument;
  form->Init();
  return form.release();
}

template <class... TForms> struct TFormRegistration {
  static_assert((QtPrivate::HasQ_OBJECT_Macro<TForms>::Value && ...), "a registered window needs Q_OBJECT");

  TFormRegistration() { (RegisterForm(TForms::staticMetaObject.className(), &CreateRegisteredForm<TForms>), ...); }
  explicit TFormRegistration(std::initializer_list<const char *> otherNames) requires(sizeof...(TForms) == 1)
      : TFormRegistration()
  {
    for (const char *name : otherNames)
      RegisterForm(name, &CreateRegisteredForm<TForms...>);
  }
};

struct TFormVariant {
  TFormVariant(const char *className, TFormFactory factory) { RegisterForm(className, factory); }
};

template <class TForm, auto... Arguments> TFormVariant FormVariant(const char *className)
{
  return {className, &CreateRegisteredForm<TForm, Arguments...>};
}

bool IsFormRegistered(const QString &className);
QStringList RegisteredForms();

// Creates the window; the argument is what the class expects in its FormArgument (a list window: its report id). Null
// for an unknown class.
QWidget *CreateFormByName(const QString &className, QWidget *owner, const QVariant &argument = {});
