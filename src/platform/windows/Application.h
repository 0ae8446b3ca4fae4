#pragma once

#include <QApplication>

// The application object: the last net for exceptions that leave an event handler.
class TApplication : public QApplication
{
public:
  TApplication(int &argc, char **argv);
  bool notify(QObject *receiver, QEvent *event) override;
};

// False without a display; the text says how to name one.
bool HasDisplay(QString &message);
