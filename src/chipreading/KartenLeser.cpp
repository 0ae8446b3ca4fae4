#include "chipreading/KartenLeser.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/TableErrorText.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Waiting.h"

using namespace std::chrono_literals;

namespace {

constexpr auto LongestReadWait = 2s; // for a busy folder, with runners in the queue

// Whatever goes wrong, the card must go on to the next place. Answers the reason of a failure.
std::optional<QString> Failure(const std::function<void()> &step)
{
  const TThrowDBErrors throwing;
  const TWaitLimit limit(LongestReadWait);
  try {
    step();
    return {};
  } catch (const ETableError &error) {
    const MLText text = TableErrorText(error.Code);
    return text.isEmpty() ? error.Message : MLTranslate(text);
  } catch (const std::exception &error) {
    return QString::fromUtf8(error.what());
  } catch (const TAbort &) {
    return QString();
  }
}

} // namespace

void TKartenLeser::Vorbereiten() noexcept
{
  Failure([this] { OpenLog(FLog, &TOLWKDaten::CheckChipLogDB); });
  Failure([this] {
    TEtappenTabellen &tabellen = FTabellen.emplace(FEtappe);
    for (const QString &field : {Feld::ChipNr[FEtappe], Feld::ChipNrBck[FEtappe]})
      tabellen.RefTeilnDB.Locate(field, 0); // an index is sorted when it is first used
    tabellen.ChipDB.Locate("ChipNr", 0);
  });
}

TLesung TKartenLeser::Lesen(const TKarte &karte)
{
  const QStringList hinweise = Protokollieren({karte});
  TLesung lesung;
  if (!FIsNotfall) {
    if (const auto grund = Failure([&] { lesung = SpeichereKarte(karte, FEtappe); }))
      NotfallGrund = *grund;
  }
  if (!lesung.IsSicher())
    lesung = InNotfallLog(karte);
  lesung.Hinweise += hinweise;
  return lesung;
}

QList<TLesung> TKartenLeser::Nachlesen(QList<TKarte> &karten)
{
  constexpr qsizetype AtOnce = 50;
  const QList<TKarte> teil = karten.first(std::min(AtOnce, karten.size()));
  const QStringList hinweise = Protokollieren(teil);
  QList<TLesung> lesungen;
  TBatch batch(WKDaten->aktWKVerz);
  for (const TKarte &karte : teil) {
    lesungen += SpeichereKarte(karte, FEtappe);
    lesungen.last().Hinweise += hinweise;
  }
  batch.Commit();
  karten.remove(0, teil.size());
  return lesungen;
}

QList<TLesung> TKartenLeser::LesenAusNotfall(QList<TKarte> &karten)
{
  const QList<TKarte> vorher = karten;
  QList<TLesung> lesungen;
  if (FIsNotfall || Failure([&] { lesungen = Nachlesen(karten); }))
    lesungen = {Lesen(karten.takeFirst())};
  if (!FIsNotfall) // else the next event on this computer would take them for its own
    Zugestellt(vorher.first(lesungen.size()));
  return lesungen;
}

QStringList TKartenLeser::Protokollieren(const QList<TKarte> &karten)
{
  if (WriteLog(FLog, &TOLWKDaten::CheckChipLogDB, karten))
    return {};
  return {MLTranslate("Log-Datei konnte nicht geschrieben werden")};
}

TLesung TKartenLeser::InNotfallLog(const TKarte &karte)
{
  FIsNotfall = true;
  TLesung lesung;
  lesung.ChipNr = karte.ChipNr();
  lesung.LeseZeit = karte.LeseZeit;
  if (!WriteLog(FNotfallLog, &TOLWKDaten::CheckNotfallChipLogDB, {karte})) {
    lesung.Fehler += MLTranslate("Nicht gespeichert! Chip nicht loeschen und nochmals einlesen");
    return lesung;
  }
  FNotfallKarten += karte;
  FNotfallKarten.last().IsFromLog = true;
  lesung.Ablage = TLesung::NotfallLog;
  lesung.Hinweise += MLTranslate("In der Notfall-Log-Datei gespeichert");
  return lesung;
}

QList<TKarte> TKartenLeser::EndeNotfall()
{
  FIsNotfall = false;
  NotfallGrund.clear();
  FNotfallLog.Close(); // so that it can be emptied
  return std::exchange(FNotfallKarten, {});
}

int TKartenLeser::NurImNotfallLog() const
{
  TTable log;
  OpenLog(log, &TOLWKDaten::CheckNotfallChipLogDB);
  QList<TKarte> karten = ReadKartenLog(log);
  karten.removeIf([dauer = TWettkampfDauer(FEtappe)](const TKarte &karte) { return !dauer.Umfasst(karte.LeseZeit); });
  return CountNichtImWettkampf(karten, FEtappe);
}

QList<TKarte> TKartenLeser::NichtZugestellt() const
{
  QList<TKarte> karten;
  Failure([&] {
    TTable log;
    OpenLog(log, &TOLWKDaten::CheckNotfallChipLogDB);
    karten = ReadKartenLog(log);
  });
  const QDateTime seit = QDateTime::currentDateTime().addDays(-1);
  karten.removeIf([&](const TKarte &karte) {
    return karte.LeseZeit < seit || bool(karte.Card.Emit()) != (WKDaten->ChipSystem == 0);
  });
  return karten;
}

void TKartenLeser::Zugestellt(const QList<TKarte> &karten) const
{
  Failure([&] {
    TTable log;
    OpenLog(log, &TOLWKDaten::CheckNotfallChipLogDB);
    TBatch batch(log.Folder());
    for (const TKarte &karte : karten)
      while (log.Locate("ChipNr;ChipLesezeit", QVariantList{karte.ChipNr(), karte.LeseZeit}))
        log.Delete();
    batch.Commit();
  });
}

void TKartenLeser::OpenLog(TTable &log, TBindLog bind) const
{
  if (log.Active())
    return;
  (*WKDaten.*bind)(FEtappe, log);
  log.Open();
}

bool TKartenLeser::WriteLog(TTable &log, TBindLog bind, const QList<TKarte> &karten) const
{
  const auto write = [&] {
    OpenLog(log, bind);
    std::optional<TBatch> batch;
    if (karten.size() > 1)
      batch.emplace(log.Folder());
    for (const TKarte &karte : karten)
      WriteKartenLog(log, karte, FEtappe);
    if (batch)
      batch->Commit();
  };
  if (!Failure(write))
    return true;
  Failure([&] { CloseDBTable(log); }); // the next card makes a new one, should this one be gone
  return false;
}
