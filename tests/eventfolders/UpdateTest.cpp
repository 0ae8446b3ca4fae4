// Events of earlier versions.

#include "FolderTest.h"
#include "OlderEvent.h"

#include "eventdb/tables/PostenHelpers.h"
#include "kit/FileCallsKit.h"
#include "kit/Plaetze.h"
#include "platform/files/IniFile.h"
#include "shell/events/DatenArt.h"
#include "shell/events/WKFolders.h"

using namespace OlderEvent;

namespace {
const QString TheQuestion = "stammen aus einer aelteren Version", TheNote = "Genauigkeit der Zeitmessung";

// Points, time and place of everybody, and who runs with whom.
QStringList ResultsOf(const QString &folder)
{
  WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
  const QHash<int, int> plaetze = KlassenPlaetze();
  TTable teiln = WKDaten->CreateWKTable("Teiln"), team = WKDaten->CreateWKTable("Team");
  const TOpenDBTables open(teiln, team);
  TScoreAuswertung auswertung(1);
  QStringList results;
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    const bool isRead = auswertung.Evaluate(teiln);
    const bool hasTeam = !teiln.IsNull("TeamIdNr") && team.Locate("IdNr", teiln.Value("TeamIdNr"));
    results += QString("%1 %2 %3 %4 %5 %6")
                   .arg(teiln.Str("IdNr"), teiln.Str("Jgg"), teiln.Str("Zeit1"))
                   .arg(isRead ? auswertung.Satz.ScoreErgebnis : -1)
                   .arg(plaetze.value(teiln.Int("IdNr")))
                   .arg(hasTeam ? team.Str("LeaderIdNr") : "");
  }
  return results;
}

// A cursor on the first record.
struct TFirst : TTable {
  TFirst(const QString &folder, const QString &name)
      : TTable(folder, name)
  {
    Open();
  }
};

void Add(const QString &folder, const QString &tableName, const TDefaults &values)
{
  TFirst table(folder, tableName);
  table.Append();
  for (const auto &[field, value] : values)
    table.Set(field, value);
  table.Post();
}

// Another copy of the program, which opens an event and answers the question, until it writes for the n-th time.
const TProcessStep Upgrade("upgrade-event", [](const QStringList &arguments) {
  SetUserFoldersRoot(arguments[1]);
  const TTolvaAppCfg cfg;
  TMessageScript script;
  script.Expect(TheQuestion).Expect(TheNote);
  DieAtWrite(arguments[2].toInt());
  return RunGuarded([&] { OpenWKDaten<TTolvaWKDaten>(arguments[0]); }) ? 0 : 2;
});
} // namespace

class UpdateTest : public TFolderTest
{
protected:
  void TearDown() override
  {
    WKDaten.reset();
    TFolderTest::TearDown();
  }
  static QString VersionOf(const QString &folder) { return TFirst(folder, "WKCfg").Str("WKDBVersion"); }
  // All that the open event must have are those of this program; the others are made when a window needs them.
  static void CheckTables()
  {
    for (const TWKTable &table : WKDaten->Tables()) {
      const QString folder = WKDaten->aktWKVerz, name = table.Name + (table.Ort == TWKTable::JeEtappe ? "1" : "");
      const bool mustExist = table.Ort == TWKTable::Ordner || table.Ort == TWKTable::JeEtappe;
      if (!mustExist && !TableExists(folder, name))
        continue;
      const TTableDef def = ReadTableDef(folder, name);
      EXPECT_TRUE(def.Fields == table.Fields && def.Indexes == table.Indexes)
          << name << " of older events lacks what is new: see docs/where-things-go.md, table field";
    }
  }
};

TEST_F(UpdateTest, AnOldEventIsChosenAndHasTheSameResults)
{
  const struct {
    TDemo Demo;
    QString Mark, Oldest, Dialog;
  } cases[] = {{Score, "Tolva", "V110BC", "TTolvaWKAuswaehlenForm"},
               {Rogaine, "Tolva", "V120AB", "TTolvaWKAuswaehlenForm"},
               {Score, "ZR", "V110BC", "TZRWKAuswaehlenForm"}};
  for (const auto &[demo, mark, oldest, dialog] : cases) {
    OpenDemo(demo);
    const QStringList before = ResultsOf(EventFolder());
    WKDaten.reset();
    MakeOlder(EventFolder(), oldest);
    const bool isFamily = mark == "ZR";
    EditRecords(EventFolder(), "WKCfg", [&](TTable &cfg) {
      cfg.Set("WKApp", mark);
      if (isFamily)
        cfg.Set("WKDBVersion", "V110BQ");
    });
    Script.Expect(TheQuestion, mrCancel).Expect("konnte nicht ausgewaehlt werden");
    EXPECT_EQ(Run(dialog), "open");
    EXPECT_EQ(VersionOf(EventFolder()), isFamily ? "V110BQ" : oldest);
    EXPECT_FALSE(TableExists(EventFolder(), "Team"));

    Script.Expect(TheQuestion).Expect(TheNote);
    EXPECT_EQ(Run(dialog), "OK");
    EXPECT_EQ(VersionOf(EventFolder()), "V120AS");
    EXPECT_EQ(ResultsOf(EventFolder()), before);
  }
}

TEST_F(UpdateTest, ABackupOfAnOldEventIsRestored)
{
  const QStringList before = ResultsOf(EventFolder());
  WKDaten.reset();
  MakeOlder(EventFolder(), "V110BC");
  const QString backup = JoinPath(Folder("Stick"), "Alt.vnb");
  WriteBackup(EventFolder(), backup);
  Script.Expect(TheQuestion).Expect(TheNote);
  EXPECT_EQ(Run("TTolvaWKWiederherstellenForm",
                {{"fld_Dateiname", backup}, {"fld_CreateNewRestoreEvent", true}, {"fld_aktWKVerz", "Neu"}}),
            "OK");
  EXPECT_EQ(ResultsOf(Path("Neu")), before);
  EXPECT_EQ(VersionOf(EventFolder()), "V110BC");
}

TEST_F(UpdateTest, AnEventOfTheFirstFinishedVersionHasEveryTable)
{
  WKDaten.reset();
  const QString folder = Folder("Fertig");
  TZipFile(JoinPath(SourceFolder(), "tests/eventfolders/V120AS.vnb"), TZipFile::Read).ExtractAll(folder);
  if (VersionOf(folder) != AktWKDBVersion)
    Script.Expect(TheQuestion);
  WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
  CheckTables();
  EXPECT_EQ(Wert("Teiln", 1, "Name"), "Berger");
}

TEST_F(UpdateTest, EachVersionChangedItsData)
{
  TTable log;
  WKDaten->CheckChipLogDB(1, log);
  Add(log.Folder(), log.TableName(), {{"RecordIdNr", 1}, {"TbNr", 1}, {"ChipNr", 4711}});
  DropFields(log.Folder(), log.TableName(), {"TbNr"});
  WKDaten.reset();
  const QString folder = EventFolder(), layout = JoinPath(AppCfg->GetAppSettingsSubVerz("Report"), "Alt.vnrpt");
  MakeOlder(folder, "V110BC");
  EditRecords(folder, "Teiln", [](TTable &teiln) {
    static const QHash<int, TDefaults> old{
        {1, {{"Text2", "5.3.1987"}, {"Jgg", 5}, {"TeamIdNr", 2}}},
        {2, {{"Text2", "1987"}, {"Jgg", 85}, {"TeamIdNr", 2}}},
        {3, {{"Jgg", 1985}, {"TeamIdNr", 2}}},
        {4, {{"TeamIdNr", 99}}}, // whose leader has gone
        {20, {{"TeamIdNr", 99}}},
    };
    for (const auto &[field, value] : old.value(teiln.Int("IdNr")))
      teiln.Set(field, value);
  });
  const QList<QVariant> types{0, 2, {}};
  EditRecords(folder, "Kat", [&](TTable &kat) { kat.Set("KatTyp1", types.value(kat.Int("KatNr") - 1)); });
  EditRecords(folder, "WKCfg", [](TTable &cfg) {
    for (const int type : {0, 1, 2}) {
      cfg.Set("WKPunchZielzeit" + QString::number(type + 1), true);
      cfg.Set("WKZielPostenTyp" + QString::number(type + 1), type);
    }
    cfg.Set("WKPunchZielzeit4", false);
    cfg.Set("WKZielPostenTyp4", 2);
  });
  for (const int code : {999, 31}) {
    Add(folder, "SpPunch1", {{"TeilnIdNr", 1}, {"CodeNr", code}, {"ChipNr", 4711}});
    Add(folder, "SpKat1", {{"IdNr", code}, {"KatNr", 1}, {"PNr", code}, {"CodeNr", code}});
  }
  WriteFileAtomic(layout, "[General]\nTitle=Alt\n");
  CloseDataFolder(folder);

  Script.Expect(TheQuestion).Expect(TheNote);
  WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
  CheckTables();
  EXPECT_EQ(std::tuple(WKDaten->WKArt, WKDaten->StgAdd, WKDaten->MAxTeamStempelDiff, WKDaten->NoCodeChecking),
            std::tuple(0, 50.0, KeineZeit, false));
  EXPECT_EQ(Wert("ScoRegel1", 1, "TeamStempelDiffStrafe"), QVariant());
  EXPECT_EQ(Wert("SpKat1", 31, "Show"), true);

  WKDaten->CheckChipLogDB(1, log);
  OpenDBTable(log);
  EXPECT_EQ(std::tuple(log.Int("TbNr"), log.Int("ChipNr")), std::tuple(1, 4711));
  EXPECT_EQ(Wert("Teiln", 1, "GebDatum").toDate(), QDate(1987, 3, 5));
  EXPECT_TRUE(Wert("Teiln", 2, "GebDatum").isNull());
  EXPECT_EQ(Wert("Teiln", 2, "Text2"), "1987");
  EXPECT_EQ(Wert("Teiln", 1, "Jgg"), 2005);
  EXPECT_EQ(Wert("Teiln", 2, "Jgg"), 1985);
  EXPECT_EQ(Wert("Teiln", 3, "Jgg"), 1985);

  ASSERT_EQ(Anzahl("Team"), 2);
  EXPECT_EQ(Wert("Team", 1, "Name").toString(), "Team " + Wert("Teiln", 2, "Name").toString());
  EXPECT_EQ(Wert("Team", 1, "LeaderIdNr"), 2);
  EXPECT_EQ(Wert("Team", 2, "Name"), "Team 2");
  EXPECT_EQ(Wert("Team", 2, "LeaderIdNr"), 20);
  EXPECT_EQ(Wert("Team", 2, "KatNr"), Wert("Teiln", 4, "KatNr"));
  EXPECT_EQ(Wert("Teiln", 3, "TeamIdNr"), 1);
  EXPECT_EQ(Wert("Teiln", 4, "TeamIdNr"), 2);

  for (const auto &[katNr, type] : {std::pair(1, 1), {2, 3}, {3, 1}})
    EXPECT_EQ(Wert("Kat", katNr, "KatTyp1"), type);
  EXPECT_EQ(Wert("KatTyp", 1, "Name"), "Cat_type_1");

  EXPECT_EQ(Anzahl("SpKat1"), 1);
  TFirst punch(folder, "SpPunch1");
  EXPECT_EQ(std::tuple(punch.Int("opTyp"), punch.Bool("TransOK")), std::tuple(int(opFinish), true));
  punch.Last();
  EXPECT_EQ(punch.Value("opTyp"), 0);

  QString finish;
  for (int etappe = 1; etappe <= 4; ++etappe) {
    const TChipOptions &options = WKDaten->EtappeChipOptions[etappe];
    finish += QString::number(options.PunchZielzeit) + QString::number(options.ZielpostenTyp) + ' ';
    EXPECT_EQ(std::tuple(options.ChipOptionsOK, options.WKCalcZeitFormat), std::tuple(false, SSMMSS));
  }
  EXPECT_EQ(finish, "10 00 11 00 ");
  EXPECT_EQ(TIniFile(layout).ReadInteger("General", "AppId", -1), AppCfg->AppId);
}

TEST_F(UpdateTest, KilledAtAnyMomentTheNextOpeningEndsTheWork)
{
  const QStringList before = ResultsOf(EventFolder());
  WKDaten.reset();
  MakeOlder(EventFolder(), "V110BC");
  const QByteArray old = ReadFileBytes(JoinPath(EventFolder(), "WKCfg.Dat"));
  QSet<QString> versions;
  for (int nr = 1;; nr += 50) {
    CloseDataFolder(EventFolder());
    WriteFileAtomic(JoinPath(EventFolder(), "WKCfg.Dat"), old);
    const auto process = TProcessStep::Start("upgrade-event", {EventFolder(), Folder("Other"), QString::number(nr)});
    ASSERT_TRUE(process->waitForFinished(-1));
    const bool isDone = process->exitStatus() == QProcess::NormalExit;
    EXPECT_TRUE(!isDone || process->exitCode() == 0);
    const QString reached = VersionOf(EventFolder());
    versions += reached;
    if (reached < "V120AS")
      Script.Expect(TheQuestion);
    if (reached < "V120AI")
      Script.Expect(TheNote);
    ASSERT_EQ(ResultsOf(EventFolder()), before) << reached;
    WKDaten.reset();
    if (isDone)
      break;
  }
  EXPECT_GE(versions.size(), 2);
}

TEST_F(UpdateTest, AFullDiskOrAnotherComputerStopsItUnharmed)
{
  const QStringList before = ResultsOf(EventFolder());
  WKDaten.reset();
  MakeOlder(EventFolder(), "V110BC");
  {
    const TFullDisk full;
    Script.Expect(TheQuestion).Expect("");
    EXPECT_THROW(OpenWKDaten<TTolvaWKDaten>(EventFolder()), TAbort);
  }
  {
    const TFirst teiln(EventFolder(), "Teiln");
    Script.Expect(TheQuestion).Expect("exclusiver Zugriff");
    EXPECT_THROW(OpenWKDaten<TTolvaWKDaten>(EventFolder()), TAbort);
  }
  EXPECT_EQ(VersionOf(EventFolder()), "V110BC");
  Script.Expect(TheQuestion).Expect(TheNote);
  EXPECT_EQ(ResultsOf(EventFolder()), before);
}
