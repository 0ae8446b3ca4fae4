#pragma once
// A user who runs every command of the main window once, in an order of his own, and presses whatever it shows. His
// clicks and keys come the way of real ones, through the window system, and each is printed before it is sent.
//
// He acts when the program is idle, so a seed gives the same steps again, as far as the program's own timers let it. A
// hasty one also acts in the middle of its work, wherever it lets events run.

#include "simulator/SimStation.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QRandomGenerator>
#include <QTimer>
#include <QWidget>

class TRandomUser : public QObject
{
public:
  TRandomUser(quint32 seed, int stepsPerCommand, bool isHasty);
  void Run(); // starts the program, and again whenever he has ended it too early
  [[noreturn]] static void Fail(const QString &reason);

  QStringList Cards; // numbers that the event knows; he has others too

private:
  void Idle();
  void Step();
  void Say(const QString &what, const QWidget *target = nullptr);

  void GoOn();
  void RunNextCommand();
  void Leave(QWidget *window);
  void Close(QWidget *window);

  QWidget *ChooseWindow();
  QWidget *ChooseControl(QWidget *window);
  QPoint PointIn(const QWidget *control);
  void UseControl(QWidget *window);
  void Click(QWidget *control);
  void Drag(QWidget *window);
  void PressKey(QWidget *window);
  void Type(QWidget *window);
  void Resize(QWidget *window);
  void UseStation(QWidget *);

  int Below(qsizetype limit) { return FRandom.bounded(int(limit)); }
  bool Chance(int percent) { return Below(100) < percent; }
  template <class TList> auto OneOf(const TList &list) { return *std::next(std::begin(list), Below(std::size(list))); }

  const quint32 FSeed;
  QRandomGenerator FRandom;
  const int FStepsPerCommand;
  const bool FIsHasty;
  QStringList FCommands; // still to run
  int FStep = 0, FStepsLeft = 0, FIdleRounds = 0;
  QHash<QString, int> FUses; // of each control
  QElapsedTimer FSinceStep;
  QTimer FHaste, FWakeUp;
  std::unique_ptr<QWidget> FMain;
  TSimStation FStation;
};
