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
using TFormFactory = QWidget *(*)(QWidget *owner, const QVariant &argument);
void RegisterForm(const QString &className, TFormFactory factory);

template <class... TForms> class TFormRegistration
{
  static_assert((QtPrivate::HasQ_OBJECT_Macro<TForms>::Value && ...), "a registered window needs Q_OBJECT");

public:
  TFormRegistration() { (RegisterForm(TForms::staticMetaObject.className(), &Create<TForms>), ...); }
  explicit TFormRegistration(std::initializer_list<const char *> otherNames) requires(sizeof...(TForms) == 1)
      : TFormRegistration()
  {
    for (const char *name : otherNames)
      RegisterForm(name, &Create<TForms...>);
  }

private:
  template <class TForm> static QWidget *Create(QWidget *owner, const QVariant &argument)
  {
    auto form = std::make_unique<TForm>(owner);
    form->FormArgument = argument;
    form->Init();
    return form.release();
  }
};

bool IsFormRegistered(const QString &className);
QStringList RegisteredForms();

// Creates the window; the argument is what the class expects in its FormArgument (a list window: its report id). Null
// for an unknown class.
QWidget *CreateFormByName(const QString &className, QWidget *owner, const QVariant &argument = {});
