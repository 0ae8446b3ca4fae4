#pragma once
// An open data folder: the base of events and of the archive of clubs and runners.
//
//     auto wk = OpenWKDaten<TTolvaWKDaten>(folder);   // a failure shows its message and aborts
//     TTable kat = wk->CreateWKTable("Kat");          // a table for this function
//     wk->LinkDB(TeilnDB);                            // binds a table that a window keeps

#include "eventdb/tables/Felder.h"
#include "foundation/text/MLTranslate.h"
#include "foundation/text/WKZeit.h"
#include "platform/tables/Table.h"

#include <QPointer>
#include <QStringList>
#include <array>

class TFileLocks;

// A field of the settings record and the member that holds it.
struct TCfgField {
  // leer: what Null reads as
  template <class T> TCfgField(const QString &name, T &member, const T &leer = {})
      : Name(name),
        Read([&member, leer](const QVariant &value) { member = value.isNull() ? leer : value.value<T>(); }),
        Value([&member] { return QVariant::fromValue(member); })
  {
  }
  TCfgField &IfMissing(const QVariant &value) // what is taken where a folder of an older version lacks the field
  {
    Missing = value;
    return *this;
  }
  TCfgField &StoredBy(const QList<int> &windows, int etappe = 0) // by their help contexts, each for its stage
  {
    Windows = windows;
    Etappe = etappe;
    return *this;
  }
  QString Name;
  QVariant Missing; // invalid = the field must exist
  QList<int> Windows;
  int Etappe = 0;
  std::function<void(const QVariant &)> Read;
  std::function<QVariant()> Value;
};
using TCfgValues = QHash<QString, QVariant>; // by the names of their fields

// What a folder says of itself.
struct TWKKopf {
  QString App; // "Tolva", "AM" for archives; empty where there is no event
  QString Bez;
  QDate NzDatum;
  TWKZeit Nullzeit;
  int EtappenAnz = -1; // -1 = the application knows no stages

  QString Text() const; // for the user
};

class TUrWKDaten
{
public:
  virtual ~TUrWKDaten() = default;
  Q_DISABLE_COPY(TUrWKDaten)

  void Open(const QString &folder);
  bool IsOpen() const { return !aktWKVerz.isEmpty(); }

  QString App; // begins the header line of CSV files
  QString Bez; // the name of the event
  int WKArt = 0;
  QString RptZus1, RptZus2; // additional heading lines of lists
  bool RptPrintExtraLine = false;
  QString aktDBVersion; // that this program writes
  QString DBVersion;    // that the folder has
  QStringList WKDBList; // the tables that must exist
  QString aktWKVerz;

  // --- settings
  void ReadWKCfg();
  // Writes what was changed here, so that what another computer changed meanwhile stays. The context is the number of
  // the window: it writes its own settings only, those whose row in CfgFields names it; a window without any writes
  // all.
  void WriteWKCfg(int context = 0, int etappe = 0);
  // A dialog that fills an object of its own gives back only what was changed in it: what differs from the values that
  // the dialog began with.
  TCfgValues CfgValues();
  void TakeChanges(const TCfgValues &values, const TCfgValues &begun);

  // --- tables. An archive answers to the event's names of those that both have: its "Club" is "ArClub".
  virtual QString NameOf(const QString &tableName) const { return tableName; }
  TTable CreateWKTable(const QString &tableName) const { return TTable(aktWKVerz, NameOf(tableName)); }
  void LinkDB(TTable &table) const; // nothing happens without an open folder
  virtual QList<TWKTable> Tables() const = 0;
  // Creates a table by its name, with the stage where it has one: CreateDB(folder, "Bahnen2"). Over an existing one:
  // its data is gone.
  void CreateDB(const QString &folder, const QString &tableName) const;
  // Gives a new record the defaults of its table; a table of another name says whose.
  void InitRec(TTable &table, const QString &tableName = {}) const;
  void RebuildTable(const QString &tableName) const; // in the current layout, with its records; a missing one stays so
  // For folders of older versions: the class types, which were fixed numbers from 0, got a table of their own that
  // counts from 1.
  void UpdateKatTypen(const std::function<bool(TTable &)> &fill) const;
  int GetLocaleId() const;

  // --- logs: tables in a folder of their own below the settings folder, named after the event's folder
  QString GetAktLogVerz() const { return CreateLogVerz(aktWKVerz); }
  static QString GetLogVerzName(const QString &folder);     // creates nothing
  static QString CreateLogVerz(const QString &folder);      // the same, created when missing
  static void RemoveObsoleteLogVerz(const QString &folder); // the empty ones of other events
  static QString GetLogsFolder();                           // that holds them all, and the emergency logs
  static QString GetChipLogDBName(int etappe) { return LogName("ChipLog", etappe); }
  static QString GetFinishLogDBName(int etappe) { return LogName("FinishLog", etappe); }
  static QString GetPunchLogDBName(int etappe) { return LogName("PunchLog", etappe); }

  // --- CSV files: how the header and the other lines begin. The delimiter is that of the settings unless one is given.
  QString InitCSVLabel(const QString &layoutId, int delimiter = -1, QChar delimiterChar = {}) const;
  static QString InitCSVLine();

  virtual MLText GetIncompleteDataText() const = 0;

  // --- folders that are not open
  static TWKKopf LiesKopf(const QString &folder, bool keepQuiet = true);
  // Does the folder belong to this application?
  static bool CHeckWKApp(const QString &folder, const QString &app, bool keepQuiet = false);
  static bool TestWKDBVersion(const QString &folder, const QString &version);
  // All folders of the application below the data folder, as records of WKListDef.
  static void ReadWKList(const QString &dataFolder, const QString &app, TTable &list);
  static TTableDef WKListDef();

protected:
  explicit TUrWKDaten(const QString &version)
      : aktDBVersion(version)
  {
  }
  struct TUpdateStep {
    QString From, To;
    std::function<void()> Run;
  };

  // Makes the folder with empty tables and one settings record, in place of what was there.
  void CreateTables(const QString &folder, int etappenAnz, const TDefaults &settings) const;
  const TWKTable &FindTable(const QString &tableName) const;
  virtual void SetDirectories(); // refuses a missing folder
  virtual void InitWKDBList();
  virtual QList<TCfgField> CfgFields() = 0;
  virtual void AfterReadWKCfg() {}
  virtual void AfterWriteWKCfg(const QStringList &) {}
  void ReadCfgFields(const QStringList &names); // none = all
  void WriteCfgFields(const QStringList &names);
  // --- folders of older versions. The steps change data only: they find every table built as Tables() says.
  virtual QList<TUpdateStep> UpdateSteps() { return {}; }
  [[noreturn]] virtual void RefuseDBVersion() const; // no step begins there
  virtual bool ConfirmDBUpdate();
  virtual void AfterDBUpdate(const QString & /*oldVersion*/) {}
  // Fills a table of class types with the translations of the texts prefix + 1, 2, ...; false after an error.
  static bool FillKatTypen(TTable &katTyp, const QString &prefix, int count);

private:
  static QString LogName(const QString &name, int etappe) { return etappe < 1 ? name : name + QString::number(etappe); }
  void CheckDBVersion();
  void RebuildOldTables() const;
  void CheckWKTables() const;

  std::shared_ptr<TFileLocks> FFolderUse;
  TCfgValues FStored; // the settings as they were last read or written
  mutable QHash<QString, TWKTable> FTables;
};

template <class TWKDaten> std::unique_ptr<TWKDaten> OpenWKDaten(const QString &folder)
{
  auto daten = std::make_unique<TWKDaten>();
  daten->Open(folder);
  return daten;
}

// The window that last asked the main window for one of its check lists.
extern QPointer<QWidget> LastWorkForm;
