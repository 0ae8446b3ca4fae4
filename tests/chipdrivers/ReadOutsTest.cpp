// Read-outs as they went over the wire, and what must be found in them.
#include "DriverTest.h"
#include "platform/files/TextFile.h"

#include <QRandomGenerator>

namespace {

// One recorded session: the bytes sent to the station, the bytes that came back, and the lines
// that describe the card.
struct TReadOut {
  QString Title;
  QByteArrayList Requests, Answers;
  QStringList Expected;
};

QList<TReadOut> ReadOuts()
{
  static const QRegularExpression notOnACard("^(station|status|made|text) ");
  QList<TReadOut> all;
  // The first characters tell what a line is: == begins a read-out, > is a request, < an answer
  // and = an expected line. The double sign must be tested before the single one, and a title must
  // come before the other kinds, as they are added to the last read-out.
  for (const QString &line : ReadLines(SourceFolder() + "/tests/chipdrivers/cards.txt")) {
    const QString rest = line.mid(2);
    if (line.startsWith("=="))
      all += {rest};
    else if (line.startsWith('>'))
      all.last().Requests += QByteArray::fromHex(rest.toLatin1());
    else if (line.startsWith('<'))
      all.last().Answers += QByteArray::fromHex(rest.toLatin1());
    else if (line.startsWith('=') && !rest.contains(notOnACard))
      all.last().Expected += rest;
  }
  return all;
}

// The caller names the value that means "no time", because punches use another one than the clear,
// check, start and finish times.
QString TimeText(const TStempelRec &stempel, int none)
{
  if (stempel.CodeZeit == none)
    return "-";
  // Times are hundredths of a second: 360050 becomes 01:00:00.500, then 01:00:00.50. Whole seconds
  // lose their .00.
  const QString time =
      QTime::fromMSecsSinceStartOfDay(stempel.CodeZeit * 10).toString("HH:mm:ss.zzz").chopped(1).remove(".00");
  // An asterisk marks a time without a weekday. Otherwise three letters are cut out, so day 2
  // gives Tue.
  return stempel.CodeTag < 0 ? time + "*" : QString("SunMonTueWedThuFriSat").mid(stempel.CodeTag * 3, 3) + " " + time;
}

QStringList Describe(const TSIControlCard &card)
{
  // With version 5 PostenZeiger is one higher than the number of punches.
  const int count = card.PostenZeiger - (card.SCVersion == 5);
  const QString owner = (card.Vorname + " " + card.Nachname).trimmed();
  // The two numbers on the card must agree; if not, -1 makes the comparison fail.
  QStringList lines{QString("type SI-Card %1").arg(card.SCVersion),
                    QString("number %1").arg(card.ChipNr == card.SNrKarte ? card.ChipNr : -1),
                    "clear " + TimeText(card.ClearStempel, KeineZeit),
                    "check " + TimeText(card.CHeckStempel, KeineZeit),
                    "start " + TimeText(card.StartStempel, KeineZeit),
                    "finish " + TimeText(card.ZielStempel, KeineZeit),
                    "owner " + (owner.isEmpty() ? "-" : owner),
                    QString("punches %1").arg(count)};
  for (int i = 1; i <= count; ++i)
    lines += QString("%1 %2").arg(card.Posten[i].CodeNr).arg(TimeText(card.Posten[i], ZeitOhneWert));
  return lines;
}

QStringList Describe(const TEmitControlCard &card)
{
  QStringList entries;
  // The first entry is listed even if its code is 0; after that a code of 0 ends the list.
  for (int i = 1; i == 1 || card.Posten[i].CodeNr != 0; ++i)
    entries += QString("%1 %2 s").arg(card.Posten[i].CodeNr).arg(card.Posten[i].CodeZeit / 100.0);
  QStringList lines{"type e-card", QString("number %1").arg(card.ChipNr)};
  // The device and package are fixed text, so only the time of reading is really compared here.
  if (card.TimeStamp.isValid())
    lines += "MTR 14209, package 4158629826, read " + card.TimeStamp.toString("yyyy-MM-dd HH:mm:ss");
  return lines + QStringList{QString("entries %1").arg(entries.size())} + entries;
}

// Gives the recorded answer to each request, in whatever order they come.
void Replay(TSimStation &station, const TReadOut &readOut)
{
  // An answer fits if the command byte is the same and the request either has no data or asks for
  // the block that the answer carries. The size is tested first because shorter requests lack
  // these bytes. Other requests go to the simulated station. The read-out is held by reference and
  // has to outlive the station's use of it.
  station.OnRequest = [&](const QByteArray &request) {
    for (const QByteArray &answer : readOut.Answers)
      if (request.size() > 5 && request[1] == answer[1] && (request[2] == 0 || request[3] == answer[5])) {
        station.Send(answer);
        return true;
      }
    return false;
  };
}

QByteArrayList CardFrames(const TReadOut &readOut) // from "card inserted" on, without "card removed"
{
  // The last answer is the removal; F0 and 83 answer questions about the station, not the card.
  QByteArrayList frames = readOut.Answers.mid(0, readOut.Answers.size() - 1);
  frames.removeIf([](const QByteArray &frame) { return frame[1] == '\xF0' || frame[1] == '\x83'; });
  return frames;
}

QString ExpectedOfSI(const TReadOut &readOut)
{
  // Describe knows only version numbers and hundredths of a second, so the names and the one time
  // with thousandths are adapted to it.
  return readOut.Expected.join('\n').replace("SIAC", "SI-Card 11").replace("pCard", "SI-Card 8").replace(".195", ".19");
}

class ReadOutsTest : public TAppTest
{
};

TEST_F(ReadOutsTest, SportIdentCardsComeAsStatedInPiecesOrAtOnce)
{
  const QList<TReadOut> readOuts = ReadOuts();
  // The tests pick read-outs by position: the first ten are SportIdent cards, then come one of the
  // 250 reader and one of the MTR.
  ASSERT_EQ(readOuts.size(), 12);
  for (const QString how : {"asked", "singly", "at once"})
    for (const TReadOut &readOut : readOuts.mid(0, 10)) {
      SCOPED_TRACE((how + readOut.Title).toStdString());
      TRig<TSITreiber> rig;
      rig.Station.SendsBytesSingly = how == "singly";
      Replay(rig.Station, readOut);
      rig.Start();
      // Forgets the requests of the start, so that the checks below see only what the card caused.
      rig.Station.Received.clear();
      if (how == "at once")
        rig.Station.IsSilent = true;
      rig.Station.Send(how == "at once" ? CardFrames(readOut).join() : CardFrames(readOut).first());
      const TControlCard card = rig.Next();
      EXPECT_EQ(Describe(*card.SI()).join('\n'), ExpectedOfSI(readOut));
      // The acknowledgement FF 06 tells the runner that the card is done, so it may go out only
      // after SetSignal.
      EXPECT_FALSE(rig.Station.Received.contains("\xFF\x06"));
      rig.Treiber.SetSignal(card);
      ASSERT_SOON(rig.Station.Received.endsWith("\xFF\x06"));
      EXPECT_EQ(rig.Errors, QStringList());
    }
}

TEST_F(ReadOutsTest, RequestsAndSystemValuesAreThoseOfARealStation)
{
  const TReadOut readOut = ReadOuts().first();
  TRig<TSITreiber> rig;
  Replay(rig.Station, readOut);
  rig.Start();
  rig.Station.Send(CardFrames(readOut).first());
  rig.Treiber.SetSignal(rig.Next());
  // Nothing was cleared, so the whole traffic since the start must match the recording byte for
  // byte.
  ASSERT_SOON(rig.Station.Received == readOut.Requests.join());

  TPostenDaten daten;
  rig.Treiber.ReadPostenDaten(daten);
  EXPECT_EQ(std::tuple(daten.Boardnumber, daten.ModeId, daten.CodeNr, daten.SoftVersion, daten.ProdDate),
            std::tuple(558489, 5, 11, QString("657"), QDate(2023, 8, 9)));
  EXPECT_TRUE(daten.CPCExtended && daten.CPCHandshake && !daten.CPCAutoSend);
}

TEST_F(ReadOutsTest, AStationInAutosendModeIsReadWithoutARequest)
{
  const TReadOut readOut = ReadOuts()[8];
  TRig<TSITreiber> rig;
  rig.Station.Unit.Protocol = 3;
  rig.Start();
  // The expected message has to be announced before the call that shows it.
  Script.Expect("Autosend-Modus");
  rig.Treiber.CheckAutosend();
  for (const int first : {0, 1}) { // with and without "card inserted"
    rig.Station.Send(CardFrames(readOut).mid(first).join());
    EXPECT_EQ(Describe(*rig.Next().SI()).join('\n'), ExpectedOfSI(readOut));
  }
  // No block was asked for, as the station sent them all by itself.
  EXPECT_FALSE(rig.Station.Received.contains("\x02\xEF"));
}

TEST_F(ReadOutsTest, EmitCardsComeAsStatedInPiecesOrAtOnce)
{
  for (const bool singly : {false, true})
    for (const auto kind : {TSimStation::Emit250, TSimStation::EmitMTR}) {
      const TReadOut readOut = ReadOuts()[kind == TSimStation::Emit250 ? 10 : 11];
      TRig<TEmitTreiber> rig(kind);
      rig.Station.SendsBytesSingly = singly;
      rig.Station.OnRequest = [&](const QByteArray &request) {
        // value(0) gives an empty request where none was recorded, so any request then fails the
        // comparison.
        EXPECT_EQ(request, readOut.Requests.value(0));
        rig.Station.Send(readOut.Answers.first());
        return true;
      };
      rig.Start();
      // The tail of an earlier message comes first and must be skipped without harm to the whole
      // one.
      rig.Station.Send(readOut.Answers.last().right(100) + readOut.Answers.last());
      EXPECT_EQ(Describe(*rig.Next().Emit()).join('\n'), readOut.Expected.join('\n'));
    }
}

TEST_F(ReadOutsTest, RandomBytesGiveNoCardAndReadingGoesOn)
{
  // The fixed seed makes a failure repeatable.
  QRandomGenerator random(16);
  QByteArray noise;
  for (int i = 0; i < 100'000; ++i) // often those that begin and end a message
    noise += random.bounded(4) ? char(random.bounded(256)) : "\x02\x03\xFF\xFF\x20\x20\xE8\x15"[random.bounded(8)];

  // Damaged messages are fine here, but none may pass for a card.
  for (const int emTyp : {em250, emMTR, emText}) {
    QByteArray bytes = noise;
    for (const TEmitMessage &message : CutEmitMessages(emTyp, bytes, true))
      EXPECT_EQ(message.Kind, TEmitMessage::Damaged) << emTyp;
  }
  for (int at = 0; at < 50'000; at += 8 * SIBlockSize) { // with a right checksum, on any kind of card
    TSIBlocks blocks;
    for (int block = 0; block < 8; ++block)
      blocks[block] = noise.mid(at + block * SIBlockSize, SIBlockSize);
    // The card number decides how the blocks are decoded. Whatever they hold, the count of punches
    // must stay within 192.
    for (const int chipNr : {1, 500'000, 1'000'000, 2'000'000, 4'000'000, 8'000'000})
      EXPECT_LE(DecodeSICard(*TSICardKind::Of(chipNr), chipNr, blocks).PostenZeiger, 192);
  }

  TRig<TSITreiber> rig;
  rig.Start();
  rig.Station.Send(noise + "\x02\xE8\xF0"); // the last one swallows what follows, until there is a pause
  rig.Station.Insert("8000001 31@10:05:00");
  EXPECT_EQ(rig.Next().ChipNr(), 8000001);
  EXPECT_TRUE(rig.Treiber.ControlcardListe.isEmpty());
}

} // namespace
