// The simulated station by hand: it plays the runners of an event as they come to the finish.
#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/tables/Felder.h"
#include "simulator/SimStation.h"

#include <QCoreApplication>
#include <QRandomGenerator>
#include <QSet>
#include <iostream>
#include <poll.h>
#include <unistd.h>

namespace {

constexpr char Usage[] = "usage: simulate-station EVENT-FOLDER [--mtr | --line]\n"
                         "An emit event gets the 250 reader unless --mtr is given. The event is only read.\n"
                         "With --line it is the finish line: a beam, and a station that hears the cards.\n";
constexpr char LineKeys[] =
    "Enter        the next runner without a read-out crosses the line: the beam, then his card\n"
    "8000001      the card of this number, without the beam\n"
    "pulse        only the beam\n"
    "Ctrl+D       ends\n";
constexpr char Keys[] =
    "Enter        the next runner without a read-out\n"
    "8000001      the card of this number, known or not\n"
    "8000001 start@10:00:00 31@10:05:00 finish@10:40:00\n"
    "             just this card\n"
    "control 31   lays this control on the station, with the punches of the cards so far\n"
    "check, start lays that station on it; all but three of those who are still out have punched it\n"
    "Ctrl+D       ends\n";

struct TOpenTable : TTable {
  TOpenTable(const QString &folder, const QString &name)
      : TTable(folder, name)
  {
    Open();
  }
};

// The tables are open only for a moment, so that they never stand in the way of a backup.
class TEvent
{
public:
  explicit TEvent(const QString &folder)
      : FFolder(folder)
  {
  }

  bool IsEmit() const { return Open("WKCfg").Int("WKChipSystem") == 0; }

  QList<int> ChipsImWald(const QSet<int> &inserted) const
  {
    const int etappe = Etappe();
    TOpenTable chip = Open(Tabelle::Chip[etappe]);
    QList<int> chips;
    for (TOpenTable teiln = Open("Teiln"); !teiln.Eof(); teiln.Next())
      if (const int chipNr = teiln.Int(Feld::ChipNr[etappe]); chipNr > 0 && !inserted.contains(chipNr) &&
                                                              teiln.Bool(Feld::MldKen[etappe]) &&
                                                              !chip.Locate("IdNr", teiln.Value("IdNr")))
        chips += chipNr;
    return chips;
  }

  // Most of the controls of his course, in about the time limit; the same run each time. A stranger runs the first one.
  QString CardOf(int chipNr) const
  {
    const int etappe = Etappe();
    TOpenTable teiln = Open("Teiln"), kat = Open("Kat"), bahnen = Open(Tabelle::Bahnen[etappe]);
    const bool isKnown = teiln.Locate(Feld::ChipNr[etappe], chipNr) && teiln.Int("KatNr") != ReserveKatNr &&
                         kat.Locate("KatNr", teiln.Value("KatNr"));
    const TTable &hasBahn = isKnown && kat.Bool(Feld::BahnIndividuell[etappe]) ? teiln : kat;
    QList<int> codes =
        TZRWKDaten::ReadBahnPosten(isKnown ? hasBahn.Int(Feld::BahnNr[etappe]) : bahnen.Int("BahnNr"), bahnen);
    QRandomGenerator random(chipNr);
    std::shuffle(codes.begin(), codes.end(), random);
    codes.resize((codes.size() * random.bounded(60, 101) + 99) / 100);

    const auto seconds = [&](const TTable &table, const QString &field, int other) {
      return isKnown && ZeitFeld(table, field) < ZeitMarken ? table.Int(field) / 100 : other;
    };
    const QDateTime start = Nullzeit().addSecs(seconds(teiln, Feld::Start[etappe], 0));
    const int runTime = seconds(kat, Feld::ZeitLimit[etappe], 3600) * random.bounded(85, 104) / 100;
    const int leg = runTime / int(codes.size() + 1);
    QString line = QString::number(chipNr);
    const auto punch = [&](const QString &what, int after) {
      line += start.addSecs(after).toString(" yyyy-MM-dd '" + what + "@'H:mm:ss");
    };
    if (isKnown)
      line += " name=" + QString(teiln.Str("Vorname") + "_" + teiln.Str("Name")).replace(' ', '-');
    punch("clear", -180);
    punch("check", -120);
    punch("start", 0);
    for (int i = 0; i < codes.size(); ++i)
      punch(QString::number(codes[i]), (i + 1) * leg + random.bounded(leg / 2 + 1));
    const int zielCode = IsEmit() ? Open("WKCfg").Int(QString("WKEmitZielCodeNr%1").arg(etappe) + "1") : 0;
    punch(zielCode > 0 ? QString::number(zielCode) : "finish", runTime);
    return line;
  }

  // A station leaves out what was punched on other days.
  QString OnItsDay(const QString &card) const
  {
    return card.section(' ', 0, 0) + Nullzeit().toString(" yyyy-MM-dd ") + card.section(' ', 1);
  }

private:
  TOpenTable Open(const QString &name) const { return {FFolder, name}; }
  int Etappe() const { return Open("WKCfg").Int("WKaktEtappe"); }
  QDateTime Nullzeit() const
  {
    const TOpenTable cfg = Open("WKCfg");
    const QString etappe = QString::number(Etappe());
    return cfg.Value("WKNzDatum" + etappe).toDate().startOfDay(Qt::UTC).addSecs(cfg.Int("WKNullzeit" + etappe) / 100);
  }

  const QString FFolder;
};

class TFinish
{
public:
  TFinish(const QString &folder, bool isMTR)
      : FEvent(folder),
        FIsEmit(FEvent.IsEmit()),
        FStation(!FIsEmit ? TSimStation::SportIdent
                 : isMTR  ? TSimStation::EmitMTR
                          : TSimStation::Emit250)
  {
    std::cout << "The station is plugged in as " << FStation.PortName().toStdString() << ".\n" << Keys << std::flush;
  }

  QString Obey(const QString &line)
  {
    if (line.startsWith("control ")) {
      FStation.PutControl(line.section(' ', 1).toInt(), FCards);
      return "The control lies on the station.";
    }
    if (line == "check" || line == "start")
      return PutStartStation(line);
    if (!line.isEmpty())
      return Insert(line.toInt() > 0 ? FEvent.CardOf(line.toInt()) : FEvent.OnItsDay(line));
    const QList<int> chips = FEvent.ChipsImWald(FInserted);
    return chips.isEmpty() ? "Every runner has been here." : Insert(FEvent.CardOf(chips.first()));
  }

private:
  QString PutStartStation(const QString &name)
  {
    constexpr int NieGestartet = 3;
    const bool isCheck = name == "check";
    const int code = isCheck ? 11 : 12, mode = isCheck ? 10 : 3;
    QList<int> chips = FEvent.ChipsImWald(FInserted);
    chips.resize(qMax(0, chips.size() - NieGestartet));
    QStringList cards = FCards;
    for (const int chipNr : std::as_const(chips))
      cards += FEvent.CardOf(chipNr);
    cards.replaceInStrings(' ' + name + '@', QString(" %1@").arg(code));
    FStation.PutControl(code, cards, mode);
    return "The " + name + " station lies on the station.";
  }

  QString Insert(const QString &line)
  {
    constexpr int Patience = 5000;
    const TSimCard card(line);
    FInserted += card.Number; // also when it fails, so that the queue moves on
    const bool isAcknowledged = FStation.Read(line, Patience);
    FCards += line;
    return QString("%1 %2 %3, %4 punches: ")
               .arg(card.Number)
               .arg(card.Vorname, card.Nachname)
               .arg(card.Punches.size()) +
           (FIsEmit          ? "sent; with emit the computer beeps"
            : isAcknowledged ? "acknowledged"
                             : "NOT acknowledged");
  }

  const TEvent FEvent;
  const bool FIsEmit;
  TSimStation FStation;
  QStringList FCards;
  QSet<int> FInserted;
};

class TLine
{
public:
  explicit TLine(const QString &folder)
      : FEvent(folder),
        FStation(FEvent.IsEmit() ? TSimStation::EmitText : TSimStation::SportIdent)
  {
    FStation.Unit.Mode = TSimStation::FinishLine;
    FStation.Unit.Protocol = 3;
    std::cout << "The line is plugged in as " << FStation.PortName().toStdString() << ".\n" << LineKeys << std::flush;
  }

  QString Obey(const QString &line)
  {
    int chipNr = line.toInt();
    if (chipNr == 0)
      FStation.Pulse();
    if (line == "pulse")
      return "The beam was broken.";
    if (chipNr == 0) {
      const QList<int> chips = FEvent.ChipsImWald(FCrossed);
      if (chips.isEmpty())
        return "Every runner has been here.";
      chipNr = chips.first();
    }
    FCrossed += chipNr;
    FStation.Punch(chipNr);
    return QString("%1 has crossed the line.").arg(chipNr);
  }

private:
  const TEvent FEvent;
  TSimStation FStation;
  QSet<int> FCrossed;
};

std::optional<QString> ReadLine() // the station answers meanwhile
{
  QByteArray line;
  for (char byte = 0; byte != '\n'; line += byte) {
    pollfd input{STDIN_FILENO, POLLIN, 0};
    while (!RunUntil([&] { return poll(&input, 1, 0) > 0; })) {
    }
    if (read(STDIN_FILENO, &byte, 1) != 1)
      return {};
  }
  return QString::fromUtf8(line).simplified();
}

template <class TPlace> void Play(TPlace place)
{
  while (const auto line = ReadLine())
    try {
      std::cout << place.Obey(*line).toStdString() << std::endl;
    } catch (const std::exception &error) {
      std::cout << error.what() << std::endl;
    }
}

} // namespace

int main(int argc, char **argv)
{
  const QCoreApplication application(argc, argv);
  QStringList arguments = application.arguments().mid(1);
  const bool isMTR = arguments.removeAll("--mtr") > 0, isLine = arguments.removeAll("--line") > 0;
  if (arguments.size() != 1) {
    std::cerr << Usage;
    return 2;
  }
  try {
    if (isLine)
      Play<TLine>(TLine(arguments.first()));
    else
      Play<TFinish>(TFinish(arguments.first(), isMTR));
  } catch (const std::exception &error) {
    std::cerr << error.what() << '\n' << Usage;
    return 1;
  }
}
