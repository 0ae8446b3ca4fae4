#include "randomuser/RandomUser.h"

#include "foundation/controls/Menus.h"
#include "foundation/messages/VNMessageDlgForm.h"
#include "foundation/messages/Wartebox.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Forms.h"
#include "platform/windows/Undisturbed.h"
#include "randomuser/OwnTime.h"
#include "shell/main/ProgramStart.h"
#include "shell/main/TolvaMainForm.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QtTest/QTest>
#include <QtWidgets>
#include <cstdio>
#include <unistd.h>

namespace {
constexpr int HangSeconds = 120, BusySeconds = 30, MostWindows = 5, TriesToLeave = 300, MoreForWorkWindows = 6;

const char *const Texts[] = {
    "0",        "1",        "2",      "3",     "12",          "31",       "37",         "64",
    "101",      "115",      "999",    "-1",    "32768",       "8000001",  "2147483647", "99999999999",
    "1,5",      "0:00",     "5:00",   "45:30", "10:20:30",    "23:59:59", "99:99:99",   "9.5.2026",
    "31.12.99", "1.1.0001", "H19",    "Berg",  "a",           " ",        "Müller-Łoś", "O'Neil \"%1\";<&>",
    "*",        "[(\\",     "1-5,31", "a/b",   "a@b.invalid",
};

const QKeyCombination Keys[] = {
    Qt::Key_Return,
    Qt::Key_Return,
    Qt::Key_Return,
    Qt::Key_Tab,
    Qt::Key_Tab,
    Qt::SHIFT | Qt::Key_Backtab,
    Qt::Key_Escape,
    Qt::Key_Space,
    Qt::Key_Backspace,
    Qt::Key_Delete,
    Qt::Key_Insert,
    Qt::Key_Up,
    Qt::Key_Down,
    Qt::Key_Down,
    Qt::Key_Left,
    Qt::Key_Right,
    Qt::Key_Home,
    Qt::Key_End,
    Qt::Key_PageUp,
    Qt::Key_PageDown,
    Qt::Key_Plus,
    Qt::Key_Minus,
    Qt::Key_Menu,
    Qt::SHIFT | Qt::Key_Down,
    Qt::ALT | Qt::Key_Down,
    Qt::CTRL | Qt::Key_Delete,
    Qt::CTRL | Qt::Key_Insert,
    Qt::CTRL | Qt::Key_Home,
    Qt::CTRL | Qt::Key_End,
    Qt::CTRL | Qt::Key_Return,
    Qt::CTRL | Qt::Key_Tab,
};

template <class... T> bool IsOneOf(const QObject *object)
{
  return (dynamic_cast<const T *>(object) || ...);
}

QString NameOf(const QWidget *widget)
{
  const QString name = widget->objectName();
  if (widget->isWindow())
    return widget->metaObject()->className();
  if (name.isEmpty() || name.startsWith("qt_"))
    return NameOf(widget->parentWidget()) + '/' + widget->metaObject()->className();
  return NameOf(widget->window()) + '.' + name;
}

QString TextOf(const QWidget *message)
{
  QStringList texts;
  for (const QLabel *label : message->findChildren<QLabel *>())
    texts += label->text();
  return (message->windowTitle() + ": " + texts.join(' ')).simplified();
}

// The archive replaces classes and clubs of the event, also those that entries still have.
bool LosesWhatIsUsed(const QString &question)
{
  return question.contains(MLTranslate("Die Kategorien im aktuellen Wettkampf werden jetzt ueberschrieben.")) ||
         question.contains(MLTranslate("Die Vereine im aktuellen Wettkampf werden jetzt ueberschrieben."));
}

QWidgetList OpenWindows()
{
  QWidgetList windows = QApplication::topLevelWidgets();
  windows.removeIf([](const QWidget *window) { return !window->isVisible() || window->windowType() == Qt::ToolTip; });
  static int count = 0; // Qt lists them by their addresses
  std::ranges::sort(windows, {}, &NameOf);
  for (QWidget *window : windows)
    if (!window->property("Seen").isValid())
      window->setProperty("Seen", ++count);
  std::ranges::sort(windows, {}, [](const QWidget *window) { return window->property("Seen").toInt(); });
  return windows;
}

QWidget *WindowInTheWay()
{
  QWidget *popup = QApplication::activePopupWidget();
  return popup ? popup : QApplication::activeModalWidget();
}

// Does an event loop wait for something else than the user, such as a station?
bool IsBusy()
{
  const auto waitsForUser = [](const QWidget *window) {
    return IsOneOf<QDialog, QMenu>(window) && !IsOneOf<TWartebox>(window);
  };
  return QThread::currentThread()->loopLevel() > 1 + std::ranges::count_if(OpenWindows(), waitsForUser);
}

// QTest::keyClick would go on with a window that the first key has closed.
void SendKey(const QPointer<QWindow> &window, QKeyCombination key, const QString &text = {})
{
  for (const bool isPress : {true, false})
    if (window)
      QTest::simulateEvent(window.data(), isPress, key.key(), key.keyboardModifiers(), text, false);
}

QWidgetList ControlsIn(const QWidget *area)
{
  QWidgetList controls = area->findChildren<QWidget *>();
  controls.removeIf([area](const QWidget *control) {
    return !control->isVisible() || !control->isEnabled() || control->window() != area->window() ||
           !IsOneOf<QAbstractButton, QLineEdit, QComboBox, QAbstractSpinBox, QAbstractSlider, QAbstractScrollArea,
                    QTabBar>(control) ||
           IsOneOf<QScrollArea>(control) || control->visibleRegion().isEmpty();
  });
  return controls;
}

// What may leave him without his event comes last.
QList<TCommand> ShuffledCommands(QRandomGenerator &random, const QRegularExpression &names)
{
  QList<TCommand> commands = AllCommands();
  std::shuffle(commands.begin(), commands.end(), random);
  std::stable_partition(commands.begin(), commands.end(), [](const TCommand &command) {
    return !(command.Rules & Cmd::OpensEvent) && !QString(command.Name).contains(QRegularExpression("Loeschen|Path"));
  });
  commands.removeIf([&](const TCommand &command) { return !QString(command.Name).contains(names); });
  return commands;
}
} // namespace

TRandomUser::TRandomUser(quint32 seed, const QRegularExpression &commands, TSimStation::TKind station,
                         int stepsPerCommand, bool isHasty)
    : FSeed(seed),
      FRandom(seed),
      FStepsPerCommand(stepsPerCommand),
      FIsHasty(isHasty),
      FHasSI(station == TSimStation::SportIdent),
      FCommands(ShuffledCommands(FRandom, commands)),
      FStation(station)
{
  connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, this, &TRandomUser::Idle);
  connect(&FHaste, &QTimer::timeout, this, &TRandomUser::Step);
  qApp->installEventFilter(this);
  if (isHasty)
    FHaste.start(30);
  FSinceStep.start();
}

void TRandomUser::Run()
{
  bool isFirstStart = true;
  do {
    Say("start the program");
    if (!RunGuarded([this] { FMain.reset(IsFamily ? CreateForm<TZRMainForm>() : CreateForm<TTolvaMainForm>()); }))
      Fail("the program does not start");
    if (std::exchange(isFirstStart, false))
      LookAtTheMenus();
    RunUntilClosed(*FMain);
    std::exchange(FMain, nullptr).reset();
  } while (!FCommands.isEmpty());
  Say("done, but for " + FMissed.join(' '));
}

void TRandomUser::Fail(const QString &reason)
{
  std::printf("FAILED: %s\n", qPrintable(reason));
  std::fflush(stdout);
  std::abort();
}

void TRandomUser::Say(const QString &what, const QWidget *target)
{
  std::printf("%d %s %s\n", FStep, qPrintable(what), target ? qPrintable(NameOf(target)) : "");
  std::fflush(stdout);
  alarm(HangSeconds);
}

// --- when he acts

bool TRandomUser::eventFilter(QObject *, QEvent *)
{
  FQuietRounds = 0;
  return false;
}

// True when events have stopped coming, or never will.
bool TRandomUser::HasSettled()
{
  constexpr int Quiet = 2, MostRounds = 200;
  AwaitOtherThreads();
  if (++FQuietRounds <= Quiet && ++FRounds < MostRounds)
    return false;
  FQuietRounds = FRounds = 0;
  return true;
}

void TRandomUser::Idle()
{
  constexpr int TicksPerStep = 4, TickMs = 40, PatienceMs = 3000;
  if (FIsHasty || HasSettled()) {
    PassTime(TickMs);
    if ((FIsHasty || !IsBusy() || FSinceStep.hasExpired(PatienceMs)) && ++FTicks % TicksPerStep == 0)
      Step();
  }
  QAbstractEventDispatcher::instance()->wakeUp();
}

void TRandomUser::Step()
{
  static const struct {
    int Percent;
    void (TRandomUser::*Do)(QWidget *window);
  } habits[] = {{62, &TRandomUser::UseControl}, {23, &TRandomUser::PressKey},  {6, &TRandomUser::Type},
                {3, &TRandomUser::Drag},        {4, &TRandomUser::UseStation}, {1, &TRandomUser::Resize},
                {1, &TRandomUser::Close}};
  if (IsUndisturbed() || (!FMain && !WindowInTheWay()))
    return;
  FSinceStep.start();
  ++FStep;
  if (QWidget *box = WindowInTheWay(); IsOneOf<TVNMessageDlgForm>(box) && !box->property("Read").toBool()) {
    box->setProperty("Read", true);
    Say("read \"" + TextOf(box) + '"');
    if (TextOf(box).contains(MLTranslate("Interner Fehler")))
      Fail("internal error");
    if (LosesWhatIsUsed(TextOf(box)))
      return Refuse(box);
  }
  if (--FStepsLeft < 0)
    return GoOn();
  QWidget *window = ChooseWindow();
  int dice = Below(100);
  for (const auto &habit : habits)
    if ((dice -= habit.Percent) < 0 && window)
      return (this->*habit.Do)(window);
}

// --- from one command to the next

void TRandomUser::GoOn()
{
  if (FStepsLeft == -1)
    FSinceLeaving.start();
  else if (IsBusy() && !FSinceLeaving.hasExpired(BusySeconds * 1000))
    ++FStepsLeft; // in haste he would use up his tries before a station has answered
  if (FStepsLeft < -TriesToLeave) {
    QStringList windows;
    for (const QWidget *window : OpenWindows())
      windows += NameOf(window);
    Fail(QString("there is no way out, in event loop %1 of %2")
             .arg(QThread::currentThread()->loopLevel())
             .arg(windows.join(' ')));
  }
  QWidgetList forms = OpenWindows();
  forms.removeIf([](const QWidget *window) { return !window->inherits("TWindowForm"); });
  if (QWidget *window = WindowInTheWay())
    Leave(window);
  else if (forms.size() > MostWindows || (FCommands.isEmpty() && !forms.isEmpty()))
    Leave(OneOf(forms));
  else if (FCommands.isEmpty())
    Close(FMain.get());
  else
    RunNextCommand(!forms.isEmpty());
}

QAbstractButton *TRandomUser::EnabledItem(const TCommand &command) const
{
  auto *item = FMain->findChild<QAbstractButton *>(command.Name);
  return item && item->isEnabled() ? item : nullptr;
}

// A command that is disabled has its turn as soon as it is enabled.
void TRandomUser::LookAtTheMenus()
{
  const auto isDisabled = [this](const TCommand &command) { return !EnabledItem(command); };
  for (const TCommand &command : std::ranges::stable_partition(FCommands, isDisabled))
    FMissed += command.Name;
}

void TRandomUser::RunNextCommand(bool hasWindows)
{
  const auto next = std::ranges::find_if(FCommands, [this](const TCommand &each) { return EnabledItem(each); });
  if (next == FCommands.end())
    return FCommands.clear();
  const TCommand command = FCommands.takeAt(next - FCommands.begin());
  QAbstractButton *item = EnabledItem(command);
  Say("command", item);
  if (!hasWindows || !(command.Rules & Cmd::ClosesAll || command.How == Cmd::Import)) // else he may not get past them
    FMissed.removeOne(command.Name);
  FRandom.seed(FSeed << 16 | qChecksum(command.Name)); // a change in one window leaves his way through the others
  if (const bool isAtLine = QString(command.Name).contains(QRegularExpression("Zeitnahme|SpMon"));
      FHasSI && isAtLine != IsAtLine())
    PlugStation(isAtLine);
  FStepsLeft = FStepsPerCommand * (command.How == Cmd::Work || command.How == Cmd::SingleWork ? MoreForWorkWindows : 1);
  FMain->activateWindow();
  const auto click = [item = QPointer(item)] {
    if (item)
      item->click();
  };
  QTimer::singleShot(0, item, [click] { WhenUndisturbedEnds(click); }); // as a real click would not come in between
}

void TRandomUser::Leave(QWidget *window)
{
  window->activateWindow();
  if (IsOneOf<TWartebox>(window)) // it goes by itself
    ++FStepsLeft;
  if (auto *stop = window->findChild<QAbstractButton *>("btn_AutoStop"); stop && !stop->isHidden()) {
    Say("click", stop); // a list that uploads itself stays open until then
    return stop->click();
  }
  if (IsOneOf<TVNMessageDlgForm>(window) || (IsOneOf<QDialog>(window) && Chance(20)))
    return UseControl(window);
  if (Chance(60))
    return Close(window);
  Refuse(window);
}

void TRandomUser::Refuse(QWidget *window)
{
  Say("key Esc", window);
  SendKey(window->windowHandle(), Qt::Key_Escape);
}

void TRandomUser::Close(QWidget *window)
{
  Say("close", window);
  window->windowHandle()->close();
}

// --- what he chooses

QWidget *TRandomUser::ChooseWindow()
{
  if (QWidget *popup = QApplication::activePopupWidget())
    return popup;
  QWidget *window = QApplication::activeModalWidget(), *active = QApplication::activeWindow();
  if (!window || (window->windowModality() == Qt::WindowModal && Chance(50))) {
    if (active == FMain.get()) // its commands have their turn
      FStepsLeft /= 2;
    const QWidgetList windows = OpenWindows();
    window = windows.contains(active) && Chance(96) ? active : windows.isEmpty() ? nullptr : OneOf(windows);
  }
  if (!window || window == active || window->property("Activated").toInt() == FStep - 1)
    return window;
  Say("activate", window);
  window->setProperty("Activated", FStep);
  window->activateWindow();
  return nullptr;
}

// Mostly in the menu that is open, and rather what he has seldom used.
QWidget *TRandomUser::ChooseControl(QWidget *window)
{
  QWidgetList controls;
  for (const TVNSubMenu *menu : window->findChildren<TVNSubMenu *>())
    if (menu->isVisible() && menu->window() == window)
      controls += ControlsIn(menu);
  if (controls.isEmpty() || Chance(15))
    controls = ControlsIn(window);
  if (controls.isEmpty())
    return window;
  QWidgetList grids = controls;
  grids.removeIf([](const QWidget *control) { return !IsOneOf<QAbstractScrollArea>(control); });
  if (!grids.isEmpty() && Chance(20))
    return OneOf(grids);
  QWidget *first = OneOf(controls), *second = OneOf(controls);
  QWidget *chosen = FUses.value(NameOf(second)) < FUses.value(NameOf(first)) ? second : first;
  ++FUses[NameOf(chosen)];
  return chosen;
}

QPoint TRandomUser::PointIn(const QWidget *control)
{
  const QRect room = control->visibleRegion().boundingRect();
  const QPoint any{Below(qMax(room.width(), 1)), Below(qMax(Chance(50) ? room.height() : room.height() / 4, 1))};
  const QPoint box(qMin(8, room.width() / 2), room.height() / 2);
  return control->mapTo(control->window(), room.topLeft() + (IsOneOf<QAbstractButton>(control) ? box : any));
}

// --- what he does

void TRandomUser::UseControl(QWidget *window)
{
  const QPointer control = ChooseControl(window);
  const int step = FStep;
  Click(control);
  if (step == FStep && control && IsOneOf<QLineEdit, QAbstractScrollArea>(control) && Chance(60))
    Type(control->window());
}

void TRandomUser::Click(QWidget *control)
{
  const QPoint point = PointIn(control);
  const QString where = QString(" %1,%2").arg(point.x()).arg(point.y());
  const QPointer window = control->window()->windowHandle();
  const int dice = Below(100);
  if (control->window()->windowType() == Qt::Popup) { // it takes no click from a mouse that has not moved
    const QPointer stillThere = control;
    for (int way = 8; way >= 0 && window; --way)
      QTest::mouseMove(window, QPoint(qMax(point.x() - way, 0), point.y()));
    if (!window || !stillThere)
      return;
  }
  if (dice < (IsOneOf<QAbstractButton>(control) ? 4 : 20)) {
    Say("double click" + where, control);
    QTest::mouseDClick(window, Qt::LeftButton, {}, point);
  } else if (dice >= (IsOneOf<QAbstractScrollArea>(control) ? 85 : 98)) {
    Say("right click" + where, control);
    QTest::mouseClick(window, Qt::RightButton, {}, point);
  } else {
    Say("click" + where, control);
    QTest::mouseClick(window, Qt::LeftButton,
                      Chance(90)   ? Qt::NoModifier
                      : Chance(50) ? Qt::ShiftModifier
                                   : Qt::ControlModifier,
                      point);
  }
}

void TRandomUser::Drag(QWidget *window)
{
  const QWidget *control = ChooseControl(window);
  const QPoint from = PointIn(control);
  const QPoint to = PointIn(Chance(70) ? control : window);
  Say(QString("drag %1,%2 to %3,%4").arg(from.x()).arg(from.y()).arg(to.x()).arg(to.y()), control);
  const QPointer handle = window->windowHandle();
  QTest::mousePress(handle, Qt::LeftButton, {}, from);
  for (const QPoint &point : {(from + to) / 2, to})
    if (handle)
      QTest::mouseMove(handle, point);
  if (handle)
    QTest::mouseRelease(handle, Qt::LeftButton, {}, to);
}

void TRandomUser::PressKey(QWidget *window)
{
  const QKeyCombination key = Chance(70) ? OneOf(Keys)
                              : Chance(50)
                                  ? QKeyCombination(Qt::Key(Qt::Key_F1 + Below(12)))
                                  : QKeyCombination{Chance(80) ? Qt::CTRL : Qt::ALT, Qt::Key(Qt::Key_A + Below(26))};
  Say("key " + QKeySequence(key).toString(), window->focusWidget() ? window->focusWidget() : window);
  const bool isLetter = key.key() <= Qt::Key_Minus && !key.keyboardModifiers();
  SendKey(window->windowHandle(), key, isLetter ? QString(QChar(key.key())) : QString());
}

void TRandomUser::Type(QWidget *window)
{
  const QString text = Chance(3) ? QString(300, 'W') : QString(OneOf(Texts));
  const QPointer handle = window->windowHandle();
  const int step = FStep;
  const auto isStillThere = [&] { return handle && step == FStep; };
  Say("type \"" + text.left(20) + '"', window->focusWidget() ? window->focusWidget() : window);
  if (IsOneOf<QLineEdit>(window->focusWidget()) && Chance(70))
    SendKey(handle, Qt::CTRL | Qt::Key_A);
  for (const QChar letter : text)
    if (isStillThere())
      SendKey(handle, Qt::Key(letter.toUpper().unicode()), letter);
  if (isStillThere() && Chance(30))
    SendKey(handle, Qt::Key_Return);
}

void TRandomUser::Resize(QWidget *window)
{
  const QSize size{Below(1366), Below(768)};
  Say(QString("resize %1x%2").arg(size.width()).arg(size.height()), window);
  window->resize(size.expandedTo(window->minimumSizeHint()));
}

void TRandomUser::UseStation(QWidget *)
{
  if (Chance(5))
    return PlugStation(FHasSI && Chance(30));
  QString card = Cards.isEmpty() || Chance(30) ? QString::number(8000001 + Below(9)) : OneOf(Cards);
  if (IsAtLine()) {
    Say("at the line " + card);
    return Chance(50) ? FStation.Pulse() : FStation.Punch(card.toInt());
  }
  card += " 2026-05-09";
  if (Chance(80))
    card += " start@10:00:00";
  for (int minute = 10, last = 10 + Below(30); minute < last; ++minute)
    card += QString(" %1@10:%2:00").arg(31 + Below(26)).arg(minute);
  if (Chance(90))
    card += QString(" finish@%1:45:00").arg(10 + Below(2));
  Say("card " + card.left(7));
  FStation.Remove();
  FStation.Insert(card);
}

// At the line it tells times; else it reads cards.
void TRandomUser::PlugStation(bool isAtLine)
{
  Say(isAtLine ? "plug the station in, at the line" : "plug the station in");
  FStation.Unplug();
  FStation.Unit.Mode = isAtLine ? int(TSimStation::FinishLine) : TSimStation::TUnit().Mode;
  FStation.Unit.Protocol = isAtLine ? 3 : TSimStation::TUnit().Protocol;
  FStation.Plug();
}
