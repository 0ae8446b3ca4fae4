#pragma once
// A user who runs every command of the main window once, in an order of his own, and presses whatever it shows. His
// clicks and keys come the way of real ones, through the window system, and each is printed before it is sent.
//
// He acts when the program is idle, and time passes only then (OwnTime.h), so a seed gives the same steps again. A
// hasty one lives by the real clock and also acts in the middle of the program's work, wherever it lets events run.

#include "shell/main/WKMainForm.h"
#include "simulator/SimStation.h"

#include <QAbstractButton>
#include <QElapsedTimer>
#include <QPointer>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <QTimer>
#include <QWidget>

class TRandomUser : public QObject
{
public:
  TRandomUser(quint32 seed, const QRegularExpression &commands, TSimStation::TKind station, int stepsPerCommand,
              bool isHasty);
  void Run(); // starts the program, and again whenever he has ended it too early
  [[noreturn]] static void Fail(const QString &reason);

  bool IsFamily = false; // he has the main window with the commands that the product hides
  QStringList Cards;     // numbers that the event knows; he has others too

private:
  bool eventFilter(QObject *, QEvent *) override;
  bool HasSettled();
  void Idle();
  void Step();
  void Say(const QString &what, const QWidget *target = nullptr);

  void GoOn();
  QAbstractButton *EnabledItem(const TCommand &command) const;
  void LookAtTheMenus();
  void RunNextCommand(bool hasWindows);
  void Leave(QWidget *window);
  void Refuse(QWidget *window);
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
  void PlugStation(bool isAtLine);
  bool IsAtLine() const { return FStation.Unit.Mode == TSimStation::FinishLine; }

  int Below(qsizetype limit) { return FRandom.bounded(int(limit)); }
  bool Chance(int percent) { return Below(100) < percent; }
  template <class TList> auto OneOf(const TList &list) { return *std::next(std::begin(list), Below(std::size(list))); }

  const quint32 FSeed;
  QRandomGenerator FRandom;
  const int FStepsPerCommand;
  const bool FIsHasty, FHasSI;
  QList<TCommand> FCommands; // still to run
  QStringList FMissed;       // enabled at the start, and not reached yet
  int FStep = 0, FStepsLeft = 0, FTicks = 0, FRounds = 0, FQuietRounds = 0;
  QHash<QString, int> FUses; // of each control
  QElapsedTimer FSinceStep, FSinceLeaving;
  QTimer FHaste;
  std::unique_ptr<TWKMainForm> FMain;
  TSimStation FStation;
};
