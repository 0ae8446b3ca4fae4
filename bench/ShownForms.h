#pragma once
// Windows as a user sees them: until they are painted, and until they are gone.

#include "shell/forms/WindowForm.h"

#include <QCoreApplication>

inline void Show(TWindowForm *form)
{
  form->ShowWindow();
  QCoreApplication::processEvents();
  form->repaint();
}

inline TWindowForm *Open(const char *className)
{
  auto *form = qobject_cast<TWindowForm *>(CreateFormByName(className, nullptr));
  form->resize(1366, 720);
  Show(form);
  return form;
}

inline void Close(QWidget *form)
{
  form->close();
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}
