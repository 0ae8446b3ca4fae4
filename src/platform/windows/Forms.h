#pragma once
// Creating windows in two steps, and finding their classes by name.
//
// A virtual hook that runs in a constructor never reaches the derived class. So every window is created by
// CreateForm: the constructor builds the controls, then Init runs the hooks in their stated order. When Init fails,
// the window is deleted and the exception goes on to the caller.

#include <QStringList>
#include <QVariant>
#include <functional>
#include <memory>

class QWidget;

template <class TForm, class... TArgs> TForm *CreateForm(TArgs &&...args)
{
  std::unique_ptr<TForm> form(new TForm(std::forward<TArgs>(args)...));
  form->Init();
  return form.release(); // owned by its parent, or deleted when closed
}

// The registry: the main menu, favourites and reports open windows by class name and need no header of them.
// A window registers itself in its source file:
//     static const TFormRegistration Registration("TTolvaClubForm", &CreateForm<TTolvaClubForm, QWidget *>);
using TFormFactory = std::function<QWidget *(QWidget *owner, const QVariant &argument)>;

class TFormRegistration
{
public:
  TFormRegistration(const char *className, TFormFactory factory);
  TFormRegistration(const char *className, QWidget *(*factory)(QWidget *owner));
};

bool IsFormRegistered(const QString &className);
QStringList RegisteredForms();

// Creates the window; the argument is what the class expects (a list window: its report id). Null for an unknown class.
QWidget *CreateFormByName(const QString &className, QWidget *owner, const QVariant &argument = {});
