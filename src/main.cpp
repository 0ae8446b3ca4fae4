#include "platform/windows/Application.h"

#include <QMainWindow>
#include <cstdio>

int main(int argc, char **argv)
{
  if (QString message; !HasDisplay(message)) {
    std::fprintf(stderr, "%s\n", qPrintable(message));
    return 1;
  }
  TApplication application(argc, argv);
  application.setApplicationName("Tolvaro");
  QMainWindow window;
  window.setWindowTitle("Tolvaro");
  window.resize(900, 400);
  window.show();
  return application.exec();
}
