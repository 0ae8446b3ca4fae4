#include "shell/events/DatenArt.h"

#include "eventdb/archive/ArchivDaten.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"

#include <QFileInfo>

namespace {
// The open event is a TTolvaWKDaten also in the family's main window, so its events need those tables.
class TFamilyWKDaten : public TTolvaWKDaten
{
  QString WKApp() const override { return "ZR"; }
  QString GetWKArtText(int wkArt) const override { return TZRWKDaten::GetWKArtText(wkArt); }
  bool InitKatTypDB(TTable &katTyp) const override { return TZRWKDaten::InitKatTypDB(katTyp); }
};

class TWKRestoreDaten : public TTolvaWKDaten
{
  MLText GetIncompleteDataText() const override
  {
    return "Wettkampfdaten in der Sicherungsdatei sind nicht vollstaendig";
  }
};

class TArchivRestoreDaten : public TArchivDaten
{
  MLText GetIncompleteDataText() const override { return "Archivdaten in der Sicherungsdatei sind nicht vollstaendig"; }
};
} // namespace

QString TDatenArt::WKapp() const
{
  return Kind == Family ? "ZR" : Kind == Score ? "Tolva" : "AM";
}

TVerzSettings TDatenArt::Settings() const
{
  TAppCfg &cfg = *AppCfg;
  if (IsArchiv())
    return {cfg.aktArchivDatenVerz,   cfg.LAstArchivDatenVerzLokal, cfg.LAstArchivDatenVerzRemote,
            cfg.LAstArchivVerz,       cfg.LAstArchivVerzLokal,      cfg.LAstArchivVerzRemote,
            cfg.LastArchivBackupFile, cfg.LastArchivRestoreFile};
  return {cfg.aktDatenVerz,    cfg.LAstDatenVerzLokal, cfg.LAstDatenVerzRemote, cfg.LAstWKVerz,
          cfg.LAstWKVerzLokal, cfg.LAstWKVerzRemote,   cfg.LastWKBackupFile,    cfg.LastWKRestoreFile};
}

void TDatenArt::MakeCurrent(const QString &folder) const
{
  const TVerzSettings verz = Settings();
  if (verz.Last != WithSlash(folder) &&
      !verz.BackupFile.isEmpty()) // else the next backup would replace that of another
    verz.BackupFile = WithSlash(QFileInfo(verz.BackupFile).path());
  verz.Last = (IsRemoteDrive(folder) ? verz.LastRemote : verz.LastLokal) = WithSlash(folder);
  AppCfg->WriteAppCfgWKVerz();
}

QString TDatenArt::CurrentBez() const
{
  const TWKKopf kopf = TUrWKDaten::LiesKopf(Settings().Last);
  return kopf.App == WKapp() ? kopf.Bez : QString();
}

std::unique_ptr<TUrWKDaten> TDatenArt::NewDaten() const
{
  if (IsArchiv())
    return std::make_unique<TArchivDaten>();
  return NewWKDaten();
}

std::unique_ptr<TZRWKDaten> TDatenArt::NewWKDaten() const
{
  return Kind == Score ? std::make_unique<TTolvaWKDaten>() : std::make_unique<TFamilyWKDaten>();
}

std::unique_ptr<TUrWKDaten> TDatenArt::NewRestoreDaten() const
{
  if (IsArchiv())
    return std::make_unique<TArchivRestoreDaten>();
  return std::make_unique<TWKRestoreDaten>();
}
