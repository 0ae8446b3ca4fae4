#pragma once
// A station on a pseudo-terminal. As long as it is plugged in, every device list of the program has it. It answers
// while events run.
//
//     TSimStation station;                        // before the window starts its station
//     ...
//     EXPECT_TRUE(station.Read("8000001 start@10:00:00 31@10:05:00 finish@10:40:00")); // in, acknowledged, out
//
// SimCard.h tells how cards are written.

#include "simulator/SimCard.h"

#include <QSocketNotifier>
#include <QTimer>
#include <functional>
#include <memory>
#include <optional>

// Lets events run until the condition holds; false when it never did. Unlike QTest::qWaitFor it does not sleep.
bool RunUntil(const std::function<bool()> &condition, int milliseconds = 60'000);

class TSimStation : public QObject
{
public:
  enum TKind { SportIdent, Emit250, EmitMTR, EmitText };
  explicit TSimStation(TKind kind = SportIdent);
  ~TSimStation() override;

  void Unplug();
  void Plug(); // under another port name than before
  QString PortName() const;
  QString PortLocation() const { return FLink; }

  // --- cards
  void Insert(const QString &card);
  void Remove();
  // Inserts the card, waits for the acknowledgement, and takes it out. An emit reader hears none, as the computer
  // beeps: it is true at once, and a test waits for what the card does.
  bool Read(const QString &card, int milliseconds = 60'000);
  bool IsAcknowledged() const { return FIsAcknowledged; } // the card that was last inserted

  // --- at a line: a beam tells the time, a card who it was. Not for Emit250 and EmitMTR.
  void Pulse(const QDateTime &time = QDateTime::currentDateTime()) { Cross({}, time); }
  void Punch(int chipNr, const QDateTime &time = QDateTime::currentDateTime()) { Cross(QString::number(chipNr), time); }
  enum { StartLine = 12, FinishLine = 13 }; // Unit.Mode; with Protocol 3

  // --- SportIdent
  struct TUnit {
    int Serial = 0, Code = 10, Mode = 5;
    int Protocol = 5; // 1 extended, 2 autosend, 4 handshake
    QByteArray Memory;
  };
  TUnit Unit;
  std::optional<TUnit> Control;                                      // that lies on it
  void PutControl(int code, const QStringList &cards, int mode = 2); // with the punches of these cards at its code
  void Punch(const QString &card); // as a control that sends its punches by itself: those of the card at its code
  static QByteArray Frame(int command, int code, const QByteArray &data);

  // --- what goes wrong
  int DamagedAnswers = 0;      // so many of the next ones have a wrong checksum
  int PullOutAfterBlocks = -1; // the runner does not wait for more
  bool IsSilent = false;
  bool IsCut = false; // what it sends is lost
  bool SendsBytesSingly = false;

  // --- for the tests of the drivers
  void Send(const QByteArray &bytes);
  QByteArray Received;                                      // all that the program has sent
  std::function<bool(const QByteArray &request)> OnRequest; // true: it has answered instead

private:
  void ReadPort();
  void WritePort();
  qsizetype RequestSize() const;
  void Answer(const QByteArray &message);
  void AnswerSI(const QByteArray &request);
  void AnswerBlock(int command, int block);
  void AnswerMTR(const QByteArray &request);
  void Cross(const QString &card, const QDateTime &time);

  const TKind FKind;
  int FMaster = -1, FSlave = -1, FPlugs = 0;
  QString FLink;
  std::unique_ptr<QSocketNotifier> FNotifier;
  QTimer FWriter, FTick;
  QByteArray FIn, FOut;
  std::optional<TSimCard> FCard;
  bool FIsAcknowledged = false, FIsRemote = false;
  QByteArrayList FPackages;
};
