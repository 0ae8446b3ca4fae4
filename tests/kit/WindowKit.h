#pragma once
// Opening and closing windows as the main window and the user do:
//
//     const auto form = OpenWindow<TClubForm>();        // or OpenWindow("TClubForm"); a list with its report id
//     Click(form->miInsert);
//     EXPECT_TRUE(CloseWindow(form));                   // else it is closed at the end of the test
//
//     OnNextDialog([](QWidget &dialog) { Click(Control<QWidget>(dialog, "btn_OK")); });
//     Click(form->miSettings);                          // runs that dialog

#include "kit/TestKit.h"
#include "shell/forms/WindowForm.h"

#include <QApplication>
#include <QDialog>
#include <QTimer>

// Returns when the window gets the keys. isActiveWindow does not tell: it holds for a dialog and its owner alike.
inline void Activate(QWidget *widget)
{
  const QPointer window(widget); // it may close itself
  window->activateWindow();
  QCoreApplication::processEvents(); // an earlier activation may still be on its way
  EXPECT_TRUE(
      QTest::qWaitFor([window] { return !window || QApplication::activeWindow() == window->window(); }, 60'000));
}

inline void ShowForTest(const QPointer<TWindowForm> &form, QSize size)
{
  if (size.isValid())
    form->resize(size);
  form->ShowWindow();
  if (form) // one whose first question was answered by No is gone
    Activate(form);
  QTest::qWait(1);
}

template <class TForm> QPointer<TForm> OpenWindow(const QVariant &argument = {}, QSize size = {})
{
  auto form = std::make_unique<TForm>(nullptr);
  form->FormArgument = argument;
  form->Init();
  ShowForTest(form.get(), size);
  return form.release(); // deletes itself when it is closed
}

inline QPointer<TWindowForm> OpenWindow(const QString &className, const QVariant &argument = {}, QSize size = {})
{
  const QPointer form = qobject_cast<TWindowForm *>(CreateFormByName(className, nullptr, argument));
  if (!form)
    throw std::logic_error("no window " + className.toStdString());
  ShowForTest(form, size);
  return form;
}

// False when the window refuses.
inline bool CloseWindow(QPointer<QWidget> form)
{
  form->close();
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  return !form;
}
template <class TForm> bool CloseWindow(const QPointer<TForm> &form)
{
  return CloseWindow(QPointer<QWidget>(form.data()));
}

template <class T> T *Control(const QWidget &form, const QString &name)
{
  T *control = form.findChild<T *>(name);
  if (!control)
    throw std::logic_error("no control " + name.toStdString());
  return control;
}

inline void Click(QWidget *control)
{
  QTest::mouseClick(control, Qt::LeftButton);
  QTest::qWait(1); // a menu gives the focus back
}

// Runs the steps in the modal dialog that opens next, or in the next one of that name. One that they leave open is
// cancelled.
inline void OnNextDialog(const std::function<void(QWidget &dialog)> &steps, const QString &name = {})
{
  auto *timer = new QTimer(qApp);
  timer->setObjectName(TestTimerName);
  QObject::connect(timer, &QTimer::timeout, [=, before = QPointer(QApplication::activeModalWidget())] {
    const QPointer<QDialog> dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
    if (!dialog || dialog == before || (!name.isEmpty() && dialog->objectName() != name))
      return;
    timer->stop();
    dialog->setProperty(ExpectedDialog, true);
    Activate(dialog);
    EXPECT_TRUE(RunGuarded([&] { steps(*dialog); }));
    if (dialog && dialog->isVisible())
      dialog->QDialog::done(0);
  });
  timer->start(1);
}
