/*
 * Keeps the punches of a client in one table that is log and send queue at once. Add appends them
 * in one batch and hands back their numbers, Read picks those still to be sent or those that a
 * filter wants, and SetGesendet takes the numbers to mark them. All of this works on the one table
 * FLog, so Open or OpenAndere has to come first.
 */
#include "speaker/PunchLog.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"

#include <QFileInfo>

static constexpr int AltesZiel = 999; // the code by which older logs tell a finish

bool TStempelFilter::NimmtZeit(int uhrzeit, int nullzeit) const
{
  // With a zero time of 18:00, 00:30 counts as 24:30 and so lies between 23:00 and 01:00, which
  // becomes 25:00.
  const auto imWettkampf = [nullzeit](int zeit) { return zeit < nullzeit ? zeit + ZeitTag : zeit; };
  return (Von >= ZeitMarken || imWettkampf(uhrzeit) >= imWettkampf(Von)) &&
         (Bis >= ZeitMarken || imWettkampf(uhrzeit) <= imWettkampf(Bis));
}

void TPunchLog::Open(int etappe)
{
  WKDaten->CheckPunchLogDB(etappe, FLog);
  OpenDBTable(FLog);
}

bool TPunchLog::OpenAndere(const QString &fileName)
{
  const QFileInfo file(fileName);
  try {
    FLog.Bind(file.absolutePath(), file.completeBaseName());
    FLog.Open();
    // opTyp is not asked for, since Read derives it from the code in logs that lack it.
    const QStringList fields{"IdNr", "TransOK", "ChipStempelP", "ChipStempelTag", "ChipStempel", "ChipNr"};
    return std::ranges::all_of(fields, [this](const QString &field) { return FLog.HasField(field); }) &&
           !FLog.HasField("Boardnumber"); // as the memory of a station has
  } catch (const EDatabaseError &) {
    return false;
  }
}

QString TPunchLog::DateiName() const
{
  return JoinPath(FLog.Folder(), FLog.TableName() + ".DAT");
}

QList<TLogStempel> TPunchLog::Add(const QList<TOnlineStempelRec> &stempel)
{
  const TThrowDBErrors throwing;
  QList<TLogStempel> added;
  TBatch batch(FLog.Folder());
  try {
    for (const TOnlineStempelRec &rec : stempel) {
      FLog.Append();
      WKDaten->InitPunchLogRec(FLog);
      FLog.NumberOnPost("IdNr");
      FLog.Set("opTyp", rec.opTyp);
      FLog.Set("ChipStempelP", rec.CodeNr);
      FLog.Set("ChipStempelTag", rec.CodeTag);
      FLog.Set("ChipStempel", rec.CodeZeit);
      FLog.Set("ChipNr", rec.ChipNr);
      FLog.Post();
      added += {FLog.Int("IdNr"), rec};
    }
    batch.Commit();
  } catch (...) {
    FLog.Cancel();
    throw;
  }
  return added;
}

void TPunchLog::SetGesendet(const QList<int> &idNrs, bool gesendet)
{
  if (idNrs.isEmpty())
    return;
  const TThrowDBErrors throwing;
  TBatch batch(FLog.Folder());
  for (const int idNr : idNrs)
    if (FLog.Locate("IdNr", idNr) && FLog.Bool("TransOK") != gesendet) {
      FLog.Edit();
      FLog.Set("TransOK", gesendet);
      FLog.Post();
    }
  batch.Commit();
}

QList<TLogStempel> TPunchLog::Read(const TStempelFilter &filter, int nullzeit)
{
  FLog.Refresh();
  QList<TLogStempel> found;
  const bool hasOpTyp = FLog.HasField("opTyp");
  for (FLog.First(); !FLog.Eof(); FLog.Next()) {
    const int codeNr = FLog.Int("ChipStempelP");
    // In a log without opTyp, code 999 is read as a finish and every other code, say 31, as a
    // control.
    const int opTyp = hasOpTyp ? FLog.Int("opTyp") : codeNr == AltesZiel ? opFinish : opControl;
    const TOnlineStempelRec rec{
        {}, quint8(opTyp), quint16(codeNr), FLog.Int("ChipNr"), FLog.Int("ChipStempelTag"), FLog.Int("ChipStempel")};
    // For the missing ones TransOK alone decides; time, code and chip are compared only otherwise.
    // Code 0 can be filtered for, chip 0 means all.
    const bool isWanted = filter.NurFehlende ? !FLog.Bool("TransOK")
                                             : filter.NimmtZeit(rec.CodeZeit, nullzeit) &&
                                                   (filter.CodeNr < 0 || filter.CodeNr == codeNr) &&
                                                   (filter.ChipNr <= 0 || filter.ChipNr == rec.ChipNr);
    if (isWanted)
      found += {FLog.Int("IdNr"), rec};
  }
  return found;
}

void TPunchLog::Clear()
{
  EmptyTableExclusive(FLog);
}

int TPunchLog::AnzahlFehlende()
{
  // The default filter wants what is not sent and does not look at the time, so the zero time may
  // be 0.
  return int(Read({}, 0).size());
}
