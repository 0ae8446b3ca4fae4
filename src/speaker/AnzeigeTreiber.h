#pragma once
// The library that drives a scoreboard: a shared library of the user's, loaded for the whole program. It exports C
// functions of these names and may lack any of them; texts are in Windows-1252.
//
//     AnzeigeTreiber().Call("ShowRunner", startNr, name, club, nat);

#include <QByteArray>
#include <QString>
#include <memory>

class QLibrary;
class QWidget;

class TAnzeigeTreiber
{
public:
  ~TAnzeigeTreiber();
  // By its full path. False after a message; nothing is called then. One that was loaded before stays in memory.
  bool Load(QWidget *owner, const QString &fileName);

  // Whatever goes wrong inside the library is its own affair.
  template <class... TWerte> void Call(const char *name, const TWerte &...werte) const
  {
    if (void (*function)() = Resolve(name))
      try {
        CallWith(function, Uebergabe(werte)...);
      } catch (...) {
      }
  }

private:
  static QByteArray Uebergabe(const QString &text);
  static int Uebergabe(int number) { return number; }
  static const char *AsC(const QByteArray &text) { return text.constData(); }
  static int AsC(int number) { return number; }
  template <class... T> static void CallWith(void (*function)(), const T &...werte)
  {
    reinterpret_cast<void (*)(decltype(AsC(werte))...)>(function)(AsC(werte)...);
  }
  void (*Resolve(const char *name) const)();

  std::unique_ptr<QLibrary> FLibrary;
};

TAnzeigeTreiber &AnzeigeTreiber();
