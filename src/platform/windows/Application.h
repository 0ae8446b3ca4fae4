#pragma once

#include <QApplication>

// The application object: the last net for exceptions that leave an event handler. Without a display that can be opened
// it ends the program with a message that says how to name one.
class TApplication : public QApplication
{
public:
  TApplication(int &argc, char **argv);
  bool notify(QObject *receiver, QEvent *event) override;
};
