/*
 * Plays a card reader behind a pseudo-terminal, driven by the Qt event loop of the test. ReadPort
 * collects incoming bytes in FIn, cuts them into requests with RequestSize and passes these to the
 * method for the kind of station. Replies go through Answer, which can damage them, and Send into
 * FOut, which WritePort drains. Insert and Remove set and clear FCard, from which the block
 * requests are answered. Plug and Unplug open and close the port, while the card, the unit and the
 * stored packages outlive both.
 */
#include "simulator/SimStation.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QDir>
#include <QMap>
#include <QStandardPaths>
#include <QtEndian>
#include <fcntl.h>
#include <numeric>
#include <stdexcept>
#include <sys/ioctl.h>
#include <termios.h>
#include <unistd.h>

namespace {
constexpr int BlockSize = 128, MemoryStart = 0x100;
// Beyond the range of a signed 32-bit int, so package numbers have to stay quint32. The message at
// index i of FPackages has the number FirstPackage + i.
constexpr quint32 FirstPackage = 4'000'000'001;
const QByteArray Nak = "\x15";

// The checksum as a division of the bytes, filled up with zeros.
quint16 Checksum(QByteArray bytes)
{
  // An even length gets two zeros, an odd one gets one. One or two bytes stay as they are and are
  // their own remainder.
  if (bytes.size() > 2)
    bytes += QByteArray(2 - bytes.size() % 2, 0);
  quint32 rest = 0;
  for (const char byte : std::as_const(bytes))
    for (int bit = 7; bit >= 0; --bit)
      if (rest = rest << 1 | (byte >> bit & 1); rest & 0x10000)
        rest ^= 0x18005;
  return rest;
}

QByteArray Values(const TSimStation::TUnit &unit)
{
  // The first free address, split in two halves: with 128 bytes stored it is 0x180, so 00 00 goes
  // to 0x1C and 01 80 to 0x21.
  const QByteArray end = SimHighFirst(MemoryStart + unit.Memory.size(), 4);
  QByteArray values(BlockSize, 0);
  values.replace(0x00, 14, SimHighFirst(unit.Serial, 4) + QByteArray::fromHex("F7 363537 170809 9198 80"));
  values.replace(0x1C, 2, end.left(2)).replace(0x21, 2, end.mid(2));
  // Mode, low byte of the code, its bits 8 and 9 at the top of the third byte, protocol. Mode 5,
  // code 300 and protocol 5 give 05 2C 40 05.
  return values.replace(
      0x71, 4, SimHighFirst(unit.Mode << 24 | (unit.Code & 255) << 16 | unit.Code >> 8 << 14 | unit.Protocol, 4));
}
// With the sum of all that is not blank.
QByteArray TextFrame(const QByteArray &text)
{
  const QByteArray summed = QByteArray(text).replace(" ", "");
  const int sum = std::accumulate(summed.begin(), summed.end(), 0) & 255;
  return '\x02' + text + " R" + QByteArray::number(sum, 16).toUpper() + "\x03\r\n";
}
} // namespace

bool RunUntil(const std::function<bool()> &condition, int milliseconds)
{
  // Wakes the waiting call below every 10 ms. Without it, a loop without events would look at
  // neither the condition nor the deadline again.
  QTimer look;
  look.start(10);
  // The condition is tested before the deadline, so one that already holds gives true even with 0
  // milliseconds.
  for (const QDeadlineTimer end(milliseconds); !condition();) {
    if (end.hasExpired())
      return false;
    QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  }
  return true;
}

TSimStation::TSimStation(TKind kind)
    : FKind(kind)
{
  static int stations = 0;
  // Keeps stations of test processes that run side by side apart: process 54321 numbers its first
  // one 432101.
  Unit.Serial = getpid() % 10'000 * 100 + ++stations;
  connect(&FWriter, &QTimer::timeout, this, &TSimStation::WritePort);
  connect(&FTick, &QTimer::timeout, this, [this] {
    ioctl(FSlave, TIOCNXCL); // a real port is free again when the program that held it was killed
    // This kind hears no requests, so it repeats the message at each tick for as long as the card
    // is in.
    if (FKind == Emit250 && FCard)
      Answer(FCard->Emit250Message());
  });
  FTick.start(300);
  Plug();
}

TSimStation::~TSimStation()
{
  Unplug();
}

// --- the port

void TSimStation::Plug()
{
  Unplug();
  // Non-blocking, so that a full or empty terminal cannot hold up the event loop in which the
  // station answers.
  FMaster = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
  if (FMaster < 0 || grantpt(FMaster) != 0 || unlockpt(FMaster) != 0)
    throw std::runtime_error("no pseudo-terminal");
  FSlave = open(ptsname(FMaster), O_RDWR | O_NOCTTY | O_CLOEXEC); // so that the program may close it and come again
  termios settings{};
  tcgetattr(FSlave, &settings);
  // Otherwise the terminal would echo, translate line ends and take control bytes such as the 03
  // at the end of a frame as an interrupt.
  cfmakeraw(&settings);
  tcsetattr(FSlave, TCSANOW, &settings);
  FNotifier = std::make_unique<QSocketNotifier>(FMaster, QSocketNotifier::Read);
  connect(FNotifier.get(), &QSocketNotifier::activated, this, &TSimStation::ReadPort);

  const QDir links(QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/tolvaro-stations");
  links.mkpath(links.path());
  // Not by the terminal's own name: after a kill the link would lead to whoever gets that name next.
  const QString terminal = QString("/proc/%1/fd/%2").arg(getpid()).arg(FSlave);
  // QDir::System is needed to list broken links. exists() follows the link, so it is false once
  // the process that held the terminal is gone.
  for (const QFileInfo &link : links.entryInfoList(QDir::Files | QDir::System))
    if (!link.exists()) // of a station that was killed
      QFile::remove(link.filePath());
  FLink = links.filePath(QString("%1-%2.%3").arg(FKind == SportIdent ? "SI" : "emit").arg(Unit.Serial).arg(++FPlugs));
  if (!QFile::link(terminal, FLink))
    throw std::runtime_error("cannot create " + FLink.toStdString());
}

void TSimStation::Unplug()
{
  // Lets Plug and the destructor call this whether or not a port is open.
  if (FMaster < 0)
    return;
  QFile::remove(FLink);
  // Has to go before the descriptor it watches is closed. FWriter may still fire once; it then
  // finds FOut empty and stops.
  FNotifier.reset();
  close(std::exchange(FSlave, -1));
  close(std::exchange(FMaster, -1));
  FIn.clear();
  FOut.clear();
  FIsRemote = false;
}

QString TSimStation::PortName() const
{
  return QFileInfo(FLink).fileName();
}

void TSimStation::Send(const QByteArray &bytes)
{
  // The bytes are dropped, not kept for the next Plug.
  if (FMaster < 0 || IsCut)
    return;
  FOut += bytes;
  WritePort();
}

void TSimStation::WritePort()
{
  // A full terminal makes write return -1, which counts as 0 here: nothing is removed, and the
  // timer tries again.
  if (!FOut.isEmpty())
    FOut.remove(0, qMax<qsizetype>(0, write(FMaster, FOut.constData(), SendsBytesSingly ? 1 : FOut.size())));
  if (FOut.isEmpty())
    FWriter.stop();
  else
    FWriter.start(SendsBytesSingly ? 0 : 1);
}

void TSimStation::ReadPort()
{
  char buffer[1024];
  const QByteArray bytes(buffer, qMax<qsizetype>(0, read(FMaster, buffer, sizeof buffer)));
  Received += bytes;
  FIn += bytes;
  // One read can bring several requests or only part of one. An unfinished one stays in FIn until
  // the rest arrives.
  while (!FIn.isEmpty() && RequestSize() <= FIn.size()) {
    const QByteArray request = FIn.left(RequestSize());
    FIn.remove(0, request.size());
    // The request is already taken out of FIn, so one that is ignored does not come up again.
    if (IsSilent || (OnRequest && OnRequest(request)))
      continue;
    if (FKind == SportIdent)
      AnswerSI(request);
    else if (FKind == EmitMTR)
      AnswerMTR(request);
    else if (FKind == EmitText && request == "/ST")
      Answer(TextFrame("IETS1-HW1-SW1-V1.02 M1-1 C" + QByteArray::number(Unit.Code)));
  }
}

qsizetype TSimStation::RequestSize() const
{
  // Besides the data, a frame has six bytes: start, command, length, two of checksum, end. Before
  // the length is known, 6 is more than what is there and makes ReadPort wait. Other first bytes,
  // such as an acknowledgement, stand alone.
  if (FKind == SportIdent)
    return FIn[0] != 2 ? 1 : FIn.size() < 3 ? 6 : quint8(FIn[2]) + 6;
  // /GB and /SB are followed by a package number of four bytes.
  return FIn[0] != '/' ? 1 : FIn.startsWith("/GB") || FIn.startsWith("/SB") ? 7 : 3;
}

void TSimStation::Answer(const QByteArray &message)
{
  QByteArray sent = message;
  if (DamagedAnswers > 0) {
    --DamagedAnswers;
    // One flipped bit in the middle is enough for the checksum to disagree. Whatever goes straight
    // to Send is neither damaged nor counted.
    sent[sent.size() / 2] = char(sent[sent.size() / 2] ^ 0x10);
  }
  Send(sent);
}

// --- cards

void TSimStation::Insert(const QString &card)
{
  // Comes before the parsing, so a line that throws leaves the station without a card.
  Remove();
  const TSimCard inserted(card);
  FIsAcknowledged = false;
  if (FKind == SportIdent) {
    Send(Frame(0xE0 + inserted.SIGeneration(), Unit.Code, '\0' + inserted.SINumber()));
  } else if (FKind == Emit250) {
    Answer(inserted.Emit250Message());
  } else {
    // The size before the append is the index of the new message, which keeps number and index in
    // step for AnswerMTR.
    FPackages += inserted.MTRMessage(FirstPackage + FPackages.size());
    Answer(FPackages.last());
  }
  FCard = inserted;
}

void TSimStation::Remove()
{
  if (FCard && FKind == SportIdent)
    Send(Frame(0xE7, Unit.Code, '\0' + FCard->SINumber()));
  FCard.reset();
}

bool TSimStation::Read(const QString &card, int milliseconds)
{
  Insert(card);
  // Also ends when AnswerBlock has pulled the card out. The Remove below then does nothing, and
  // the result is false.
  RunUntil([this] { return FKind != SportIdent || !FCard || FIsAcknowledged; }, milliseconds);
  Remove();
  return FIsAcknowledged || FKind != SportIdent;
}

// --- at a line

void TSimStation::Cross(const QString &card, const QDateTime &time)
{
  constexpr int HalfDay = 43'200'000, Punched = 0xD3;
  const int clock = time.time().msecsSinceStartOfDay();
  if (FKind == EmitText)
    return Answer(TextFrame("BM " + (card.isEmpty() ? QByteArray() : 'N' + card.toLatin1() + ' ') + 'C' +
                            QByteArray::number(Unit.Code) + time.toString(" 'E'HH:mm:ss.zzz").toLatin1()));
  // A beam has no card, so its number is three zeros.
  const QByteArray number = card.isEmpty() ? QByteArray(3, 0) : TSimCard(card).SINumber();
  const int day = time.date().dayOfWeek() % 7;
  // The time is in seconds of the half day and 256ths of a second: Saturday 13:00:00.500 gives 0D,
  // 0E 10 and 80.
  Answer(Frame(Punched, Unit.Code,
               '\0' + number + char(day << 1 | (clock >= HalfDay)) + SimHighFirst(clock % HalfDay / 1000, 2) +
                   char(clock % 1000 * 256 / 1000) + QByteArray(3, 0)));
}

// --- SportIdent

QByteArray TSimStation::Frame(int command, int code, const QByteArray &data)
{
  // The length counts the two code bytes and the data. The checksum covers command to data,
  // without the start and end bytes.
  const QByteArray body = SimHighFirst(command << 8 | (data.size() + 2), 2) + SimHighFirst(code, 2) + data;
  return '\x02' + body + SimHighFirst(Checksum(body), 2) + '\x03';
}

void TSimStation::PutControl(int code, const QStringList &cards, int mode)
{
  Control = {500'000 + code, code, mode, 1};
  for (const QString &line : cards) {
    TSimCard card(line);
    // Must come before the records are made, as SIBackupRecords writes all punches the card still
    // has.
    card.Punches.removeIf([code](const TSimCard::TPunch &punch) { return punch.Code != code; });
    Control->Memory += card.SIBackupRecords();
  }
}

void TSimStation::Punch(const QString &line)
{
  const TSimCard card(line);
  for (const TSimCard::TPunch &punch : card.Punches)
    if (punch.Code == Unit.Code)
      Cross(QString::number(card.Number), punch.Time);
}

void TSimStation::AnswerSI(const QByteArray &request)
{
  if (request == "\x06" && FCard)
    FIsAcknowledged = true;
  if (request.size() == 1)
    return;
  const int command = quint8(request[1]);
  // The body is what the checksum covers, command, length and data; the data starts after the
  // first two.
  const QByteArray body = request.mid(1, request.size() - 4), data = body.mid(2);
  // In remote mode with no control on the station, only 0xF0 gets through, so that the program can
  // switch back.
  if (request.right(3) != SimHighFirst(Checksum(body), 2) + '\x03' || (FIsRemote && !Control && command != 0xF0))
    return Send(Nak);
  const TUnit &unit = FIsRemote && Control ? *Control : Unit;
  if (command == 0xF0) {
    FIsRemote = data == "S";
    Answer(Frame(command, Unit.Code, data));
  } else if (command == 0x83 && data.size() == 2) {
    // The request names offset and count within the 128 bytes of Values; 00 80 asks for all of
    // them.
    Answer(Frame(command, unit.Code, data.left(1) + Values(unit).mid(quint8(data[0]), quint8(data[1]))));
  } else if (command == 0x81 && data.size() == 4) {
    // Three bytes of address and one of count: 00 01 80 80 reads 128 bytes from index 0x80 of the
    // memory. What lies past its end is filled with FF.
    const int at = int(qFromBigEndian<quint32>(data.constData()) >> 8) - MemoryStart, count = quint8(data[3]);
    Answer(Frame(command, unit.Code, data.left(3) + unit.Memory.mid(at, count).leftJustified(count, '\xFF')));
  } else {
    AnswerBlock(command, data.isEmpty() ? 0 : data[0]);
  }
}

void TSimStation::AnswerBlock(int command, int block)
{
  static const QMap<int, int> commands{{5, 0xB1}, {6, 0xE1}, {8, 0xEF}};
  if (!FCard || command != commands[FCard->SIGeneration()])
    return Send(Nak);
  // With 2, two requests are answered and the third takes the card out. The counter is then -1,
  // which turns this off again.
  if (PullOutAfterBlocks >= 0 && PullOutAfterBlocks-- == 0)
    return Remove();
  const QByteArray bytes = FCard->SIImage().mid(block * BlockSize, BlockSize);
  // Runs before Answer lowers DamagedAnswers, so a block that is sent damaged and then asked for
  // again is stored once.
  if (DamagedAnswers == 0 && Unit.Memory.size() + MemoryStart < 128 * 1024)
    Unit.Memory += bytes;
  Answer(Frame(command, Unit.Code, (command == 0xB1 ? QByteArray() : QByteArray(1, char(block))) + bytes));
}

// --- MTR

void TSimStation::AnswerMTR(const QByteArray &request)
{
  // Package 4,000,000,003 has index 2. Requests without a number start at 0.
  const quint32 index = request.size() == 7 ? qFromLittleEndian<quint32>(request.constData() + 3) - FirstPackage : 0;
  if (request == "/ST") {
    // Newest and first number. Before any card, the newest is one less than the first.
    const QByteArray numbers = SimLowFirst(FirstPackage + FPackages.size() - 1, 4) + SimLowFirst(FirstPackage, 4);
    Answer(SimMTRMessage('S', QDateTime::currentDateTime(), QByteArray('\0' + numbers).leftJustified(41, 0)));
  } else if (request == "/SA" || request.startsWith("/SB") || request.startsWith("/GB")) {
    // /GB sends one message, the others everything from the index on. They go out as stored, so a
    // repeated request brings the same bytes.
    for (const QByteArray &message : FPackages.mid(index, request.startsWith("/GB") ? 1 : -1))
      Answer(message);
  }
}
