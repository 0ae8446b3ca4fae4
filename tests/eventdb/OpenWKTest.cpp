/*
 * Creates, opens, refuses, lists and changes whole events on disk and checks what ends up in their
 * tables and settings. The tests work on the event in EventFolder(), held by WKDaten, or make
 * further ones in folders of their own; a second object from OpenWKDaten plays another computer.
 * Settings live in the members of such an object until WriteWKCfg stores them and ReadWKCfg
 * fetches them again, while Store and Stored go directly to the table WKCfg. A message that a step
 * brings up has to be announced to Script before that step.
 */
#include "eventdb/archive/ArchivDaten.h"
#include "foundation/controls/VNSpinEdit.h"
#include "kit/WKTest.h"
#include "platform/tables/Folder.h"

namespace {

class OpenWKTest : public TWKTest
{
protected:
  // Changes the stored settings behind the back of WKDaten, whose members keep their old values
  // until the next ReadWKCfg. This way a test can store values that no window would write.
  void Store(const TWerte &settings)
  {
    TTable wkCfg(EventFolder(), "WKCfg");
    wkCfg.Open();
    wkCfg.Edit();
    for (const auto &[field, value] : settings)
      wkCfg.Set(field, value);
    wkCfg.Post();
  }
  // Opens the table anew for each question, so the answer is what is stored and not what WKDaten
  // has in memory.
  QVariant Stored(const QString &field)
  {
    TTable wkCfg(EventFolder(), "WKCfg");
    wkCfg.Open();
    return wkCfg.Value(field);
  }
};

TEST_F(OpenWKTest, AnEventWithAbsurdContentsIsRefused)
{
  // Each stage brings eleven tables, so this event would claim to have eleven million of them.
  Store({{"WKIstEtappenAnz", 1'000'000}});
  Script.Expect("inkonsistent");
  EXPECT_THROW(OpenWKDaten<TTolvaWKDaten>(EventFolder()), TAbort);

  // The number of stages is put right first, so that the second refusal can only come from the
  // table, whose IdNr is now a text.
  Store({{"WKIstEtappenAnz", 1}});
  TTableDef def = ReadTableDef(EventFolder(), "Teiln");
  def.Fields[0] = {"IdNr", TFieldType::Text, 10};
  CreateTable(EventFolder(), def);
  Script.Expect("");
  EXPECT_THROW(OpenWKDaten<TTolvaWKDaten>(EventFolder()), TAbort);
}

TEST_F(OpenWKTest, ATableForAFewEventsIsMadeWhenItIsNeeded)
{
  // Adds one table to those of the base class. BeiBedarf keeps it from being made with the event,
  // and the last list holds the value that InitRec puts into a new record.
  struct TMitDienst : TTolvaWKDaten {
    QList<TWKTable> Tables() const override
    {
      return TTolvaWKDaten::Tables() +
             QList<TWKTable>{{"Dienst", TWKTable::BeiBedarf, {{"IdNr", TFieldType::Int32}}, {}, {{"IdNr", 7}}}};
    }
  };
  const QString folder = Folder("Neu");
  TMitDienst().CreateNeuenWK(folder, 1);
  const auto wk = OpenWKDaten<TMitDienst>(folder);
  EXPECT_FALSE(TableExists(folder, "Dienst"));
  wk->CreateDB(folder, "Dienst");
  TTable dienst = OpenWKDaten<TMitDienst>(folder)->CreateWKTable("Dienst");
  OpenDBTable(dienst);
  dienst.Append();
  wk->InitRec(dienst);
  EXPECT_EQ(dienst.Int("IdNr"), 7);
}

TEST_F(OpenWKTest, ANewEventHasAllTablesOfItsStages)
{
  for (const int etappen : {1, 6}) {
    const QString folder = Folder("Neu" + QString::number(etappen));
    TTolvaWKDaten().CreateNeuenWK(folder, etappen);
    const auto wk = OpenWKDaten<TTolvaWKDaten>(folder);
    EXPECT_EQ(wk->IstEtappenAnz, etappen);
    // One stage gives 7 + 11 = 18 tables in the list, six give 7 + 66 = 73. The folder holds two
    // more than the list.
    EXPECT_EQ(wk->WKDBList.size(), 7 + 11 * etappen);
    EXPECT_EQ(TableNames(folder).size(), 9 + 11 * etappen);
    EXPECT_FALSE(TableExists(folder, "Chip" + QString::number(etappen + 1)));
    // Each table has to accept a new record with its defaults. Cancel drops the record again, so
    // the event stays empty.
    for (const QString &name : TableNames(folder)) {
      TTable table = wk->CreateWKTable(name);
      OpenDBTable(table);
      table.Append();
      wk->InitRec(table);
      table.Cancel();
    }
    EXPECT_EQ(wk->SondergeldName[5], "Gebuehr Nr. 5");
    EXPECT_EQ(wk->StgAdd, 50.0);
    // The options exist up to stage 6 and have their defaults even when the event has a single
    // stage.
    EXPECT_EQ(wk->EtappeChipOptions[6].EmitZielCodeNr[3], -1);
    EXPECT_TRUE(wk->EtappeChipOptions[6].PunchZielzeit);
  }
}

TEST_F(OpenWKTest, ANewEventReplacesTheOneThatWasThere)
{
  TTolvaWKDaten().CreateNeuenWK(EventFolder(), 2);
  Neu("Chip2", {{"IdNr", 1}, {"TbNr", 1}});
  Kat("HE");
  // The new event has one stage fewer. It is not enough to empty the old tables: those of the
  // second stage have to disappear.
  TTolvaWKDaten().CreateNeuenWK(EventFolder(), 1);
  EXPECT_EQ(Anzahl("Kat"), 0);
  EXPECT_FALSE(TableExists(EventFolder(), "Chip2"));
}

TEST_F(OpenWKTest, AnEventInUseIsNotReplaced)
{
  Kat("HE");
  // This table stays open to the end of the test and so keeps the event in use. The refusal has to
  // come before anything is deleted, which the record in Kat and the name read anew confirm.
  TTable kat = WKDaten->CreateWKTable("Kat");
  OpenDBTable(kat);
  Script.Expect("exclusiver Zugriff");
  EXPECT_THROW(TTolvaWKDaten().CreateNeuenWK(EventFolder(), 1), TAbort);
  EXPECT_EQ(Anzahl("Kat"), 1);
  WKDaten->ReadWKCfg();
  EXPECT_EQ(WKDaten->Bez, "Testlauf");
}

TEST_F(OpenWKTest, AFurtherStageGetsItsTables)
{
  Neu("Chip1", {{"IdNr", 1}, {"TbNr", 1}});
  // For stage 1 the tables are there already and must keep their records; for stage 2 they are
  // made.
  WKDaten->CheckMultiMtDB(1);
  WKDaten->CheckMultiMtDB(2);
  EXPECT_EQ(Anzahl("Chip1"), 1);
  // Making the tables does not raise the number of stages. It is a setting of its own, and the
  // next opening goes by it: 7 + 2 * 11 tables.
  WKDaten->IstEtappenAnz = 2;
  WKDaten->WriteWKCfg();
  EXPECT_EQ(OpenWKDaten<TTolvaWKDaten>(EventFolder())->WKDBList.size(), 7 + 22);

  TVNSpinEdit field;
  // With two stages, 5 is brought down to 2 and -1 up to 1.
  WKDaten->CheckEtappeFeld(field, 5);
  EXPECT_EQ(field.Value(), 2);
  WKDaten->CheckEtappeFeld(field, -1);
  EXPECT_EQ(field.Value(), 1);
}

TEST_F(OpenWKTest, RefusesWhatItCannotOpen)
{
  const auto refused = [this](const QString &folder, const QStringList &messages) {
    for (const QString &message : messages)
      Script.Expect(message);
    EXPECT_THROW(OpenWKDaten<TTolvaWKDaten>(folder), TAbort) << folder;
  };
  refused(EventFolder() + "x", {"Wettkampf wurde nicht gefunden: " + EventFolder() + "x"});

  // The event opens with V120AS. A higher number or a later last letter is refused as too new and
  // V120AC as too old, while V110BQ gets a message that names a way to go on.
  const std::pair<QString, QString> versions[] = {{"V120AT", "neueste Programm-Version"},
                                                  {"V130AA", "neueste Programm-Version"},
                                                  {"V120AC", "zu alt"}, // only events of the family had it
                                                  {"V110BQ", "mit der letzten Version von Tolvaro"},
                                                  {"", "zu alt"}};
  for (const auto &[version, message] : versions) {
    Store({{"WKDBVersion", version}});
    refused(EventFolder(), {message});
    // A refused event must stay as it was, so that the program that fits its version can still
    // open it.
    EXPECT_EQ(Stored("WKDBVersion").toString(), version);
  }
  Store({{"WKDBVersion", "V120AS1"}}); // a version of the same layout
  OpenWKDaten<TTolvaWKDaten>(EventFolder());

  {
    // Connections that are still open would go on with their old rights, so they are closed before
    // the rights change and again before they are given back. The folder is writable again at the
    // end of the block, which DeleteTable below needs.
    CloseDataFolder({});
    const QString file = JoinPath(EventFolder(), "WKCfg.Dat");
    const auto permissions = QFile::permissions(file);
    QFile::setPermissions(file, QFile::ReadOwner);
    const TReadOnlyFolder readOnly(EventFolder());
    refused(EventFolder(), {"Unzureichende Zugriffsrechte"});
    CloseDataFolder({});
    QFile::setPermissions(file, permissions);
  }
  DeleteTable(EventFolder(), "SIPunch1");
  // Two messages appear: one names the missing table, the other says that the event is incomplete.
  refused(EventFolder(), {"SIPunch1", "Wettkampfdaten sind nicht vollstaendig"});
}

TEST_F(OpenWKTest, ListsTheEventsOfAFolder)
{
  WKDaten->Bez = "Fruehling";
  WKDaten->EtappeNullZeit[1] = 9 * ZeitStunde + 30 * ZeitMinute;
  WKDaten->WriteWKCfg();
  // An archive, an empty folder and one with an unreadable WKCfg.Dat lie next to the event. They
  // must neither appear among the events nor stop the search.
  TArchivDaten().CreateNeuesArchiv(Folder("Archiv"));
  QDir(Folder("Leer")).mkpath(".");
  QFile broken(JoinPath(Folder("Kaputt"), "WKCfg.Dat"));
  ASSERT_TRUE(broken.open(QFile::WriteOnly) && broken.write("not a table") > 0);
  broken.close();

  TTable list;
  list.BindList(TUrWKDaten::WKListDef());
  TUrWKDaten::ReadWKList(Folder(), "Tolva", list);
  ASSERT_EQ(list.RecordCount(), 1);
  EXPECT_EQ(list.Str("WKBez"), "Fruehling");
  EXPECT_EQ(list.Str("WKNullzeit"), "    9:30");
  EXPECT_EQ(list.Date("WKNzDatum"), QDate(2026, 5, 2));
  EXPECT_EQ(list.Str("WKOrdner"), "Event");
  // The kind decides what is listed: "AM" finds the archive and not the event. The list is filled
  // anew, so its count is 1 again and not 2.
  TUrWKDaten::ReadWKList(Folder(), "AM", list);
  ASSERT_EQ(list.RecordCount(), 1);
  EXPECT_EQ(list.Str("WKOrdner"), "Archiv");

  // A folder of another kind or without an event gives false here and no message.
  EXPECT_TRUE(TUrWKDaten::TestWKDBVersion(EventFolder(), "V120AS"));
  EXPECT_FALSE(TUrWKDaten::TestWKDBVersion(Folder("Archiv"), "V120AS"));
  EXPECT_FALSE(TUrWKDaten::TestWKDBVersion(Folder("Leer"), "V120AS"));
}

// --- settings

TEST_F(OpenWKTest, AWriteKeepsWhatAnotherComputerChanged)
{
  // Both objects have read the same settings. After the writes of this one, WKDaten still holds
  // the old name, penalty and date, and its own write must not bring them back.
  const auto other = OpenWKDaten<TTolvaWKDaten>(EventFolder());
  other->Bez = "Herbst";
  other->StrafZeiten[30] = 5 * ZeitMinute;
  other->EtappeNzDatum[1] = QDate(2026, 10, 4);
  other->WriteWKCfg();
  // StgAdd and StgAddUnit belong to the same window, 2010. Each side changes one of them, so the
  // write has to go by the single setting and not by the whole window.
  other->StgAdd = 20;
  other->WriteWKCfg(2010);
  WKDaten->RptZus1 = "Zusatz";
  WKDaten->StgAddUnit = 1;
  WKDaten->WriteWKCfg(2010); // the entry windows of both are open
  WKDaten->WriteWKCfg();
  WKDaten->ReadWKCfg();
  EXPECT_EQ(WKDaten->Bez, "Herbst");
  EXPECT_EQ(WKDaten->RptZus1, "Zusatz");
  EXPECT_EQ(WKDaten->StgAdd, 20);
  EXPECT_EQ(WKDaten->StgAddUnit, 1);
  EXPECT_EQ(WKDaten->StrafZeiten[30], 5 * ZeitMinute);
  EXPECT_EQ(WKDaten->EtappeNzDatum[1], QDate(2026, 10, 4));
}

TEST_F(OpenWKTest, AStageThatIsGoneIsNotTheCurrentOne)
{
  TTolvaWKDaten().CreateNeuenWK(EventFolder(), 2);
  const auto wk = OpenWKDaten<TTolvaWKDaten>(EventFolder());
  // With two stages only 1 and 2 can be current; 3 and 0 lead back to stage 1.
  for (const auto &[gewaehlt, etappe] : {std::pair(2, 2), std::pair(3, 1), std::pair(0, 1)}) {
    EditRecords(EventFolder(), "WKCfg", [nr = gewaehlt](TTable &wkCfg) { wkCfg.Set("WKaktEtappe", nr); });
    wk->ReadWKCfg();
    EXPECT_EQ(wk->aktEtappe, etappe) << gewaehlt;
  }
}

TEST_F(OpenWKTest, AWindowWritesItsOwnSettings)
{
  const auto change = [] {
    WKDaten->StlDefVakant += 1;
    WKDaten->Bez += "+";
    WKDaten->EtappeChipOptions[1].WKDauerSI = 12;
    WKDaten->EtappeChipOptions[2].WKDauerSI = 12;
  };
  change();
  // Window 4030 stores only the first of the four changes. The others stay in memory as unsaved.
  WKDaten->WriteWKCfg(4030);
  EXPECT_EQ(Stored("WKStlDefVakant"), 11);
  EXPECT_EQ(Stored("WKBez"), "Testlauf");
  EXPECT_EQ(Stored("WKDauerSI1"), 0);
  // The second argument is the stage: the options of stage 2 are stored, those of stage 1 still
  // wait.
  WKDaten->WriteWKCfg(10230, 2);
  EXPECT_EQ(Stored("WKDauerSI1"), 0);
  EXPECT_EQ(Stored("WKDauerSI2"), 12);
  change();
  // The name gets both plus signs at once, since the first one was never stored; WKStlDefVakant
  // goes from 11 to 12.
  WKDaten->WriteWKCfg(5); // no window of that number: everything that was changed
  EXPECT_EQ(Stored("WKStlDefVakant"), 12);
  EXPECT_EQ(Stored("WKBez"), "Testlauf++");
  EXPECT_EQ(Stored("WKDauerSI1"), 12);
}

TEST_F(OpenWKTest, AsksForStartPunchesOnlyWhenTheyAreMissing)
{
  // The answer 7 leaves the option off, so the next call asks again. The answer 6 turns it on and
  // stores it, and the calls after that have no message announced because none may come.
  Script.Expect("Startstempel verwendet", 7);
  WKDaten->CheckChipOptionsStartStempel("Startzeiten", 1);
  EXPECT_FALSE(WKDaten->EtappeChipOptions[1].PunchStartzeit);
  Script.Expect("Startstempel verwendet", 6);
  WKDaten->CheckChipOptionsStartStempel("Startzeiten", 1);
  EXPECT_TRUE(Stored("WKPunchStartzeit1").toBool());
  WKDaten->CheckChipOptionsStartStempel("Startzeiten", 1);
  WKDaten->CheckChipOptions(nullptr, 1, true); // confirmed already
}

TEST_F(OpenWKTest, TellsTheEventInXML)
{
  // The ampersand shows that texts are escaped. The start time is the zero time of the stage, and
  // with a stage number the race is told as well.
  WKDaten->Bez = "Berg & Tal";
  EXPECT_EQ(WKDaten->LoadExportXMLV3WK(), "<Event>\r\n<Name>Berg &amp; Tal</Name>\r\n<StartTime>\r\n"
                                          "<Date>2026-05-02</Date>\r\n<Time>10:00:00.000</Time>\r\n"
                                          "</StartTime>\r\n</Event>");
  EXPECT_TRUE(WKDaten->LoadExportXMLV3WK(1).contains("<Race>\r\n<RaceNumber>1</RaceNumber>"));
}

// --- logs

TEST_F(OpenWKTest, EventsOfOneNameHaveLogsOfTheirOwn)
{
  // Both folders end in Cup, so the name alone does not tell whose logs they are; the second event
  // gets Cup_2. A slash at the end of the path does not make it another event.
  const QString first = Folder("A/Cup"), second = Folder("B/Cup");
  TTolvaWKDaten().CreateNeuenWK(first, 1);
  TTolvaWKDaten().CreateNeuenWK(second, 1);
  const QString firstLog = OpenWKDaten<TTolvaWKDaten>(first)->GetAktLogVerz();
  const QString secondLog = OpenWKDaten<TTolvaWKDaten>(second)->GetAktLogVerz();
  EXPECT_EQ(FolderNameOf(firstLog), "Cup");
  EXPECT_EQ(FolderNameOf(secondLog), "Cup_2");
  EXPECT_EQ(TUrWKDaten::GetLogVerzName(first + "/"), firstLog);

  // Copying logs from one event to the other brings its note along; each still finds its own.
  for (const QFileInfo &file : QDir(firstLog).entryInfoList(QDir::Files))
    QFile::copy(file.filePath(), JoinPath(secondLog, file.fileName()));
  // QFile::copy does not overwrite, so a file of the second log stays when the first has one of
  // the same name.
  EXPECT_EQ(TUrWKDaten::GetLogVerzName(second), secondLog);

  TTable log;
  // This gives the log of the current event a chip table. It survives the cleaning below, while
  // the first log, which has no such table, is removed.
  WKDaten->CheckChipLogDB(1, log);
  TUrWKDaten::RemoveObsoleteLogVerz(Folder("Anders"));
  EXPECT_FALSE(QDir(firstLog).exists());
  EXPECT_TRUE(QDir(WKDaten->GetAktLogVerz()).exists());
  EXPECT_EQ(TUrWKDaten::GetChipLogDBName(0), "ChipLog");
}

TEST_F(OpenWKTest, AnOldLogGetsTheCurrentLayout)
{
  using enum TFieldType;
  const QString folder = WKDaten->GetAktLogVerz();
  // The old layout lacks opTyp and ChipStempel. The check has to add them and keep both rows: the
  // one with code 999 becomes opTyp 9 without a time, the one with 31 gets opTyp 0.
  CreateTable(folder,
              {"PunchLog1", {{"IdNr", Int32}, {"ChipStempelP", Int16}, {"ChipNr", Int32}}, {{"", "IdNr", true}}});
  TTable log(folder, "PunchLog1");
  log.Open();
  for (const int code : {999, 31}) {
    log.Append();
    log.NumberOnPost("IdNr");
    log.Set("ChipStempelP", code);
    log.Post();
  }
  WKDaten->CheckPunchLogDB(1, log);
  OpenDBTable(log);
  ASSERT_EQ(log.RecordCount(), 2);
  EXPECT_EQ(log.Int("opTyp"), 9);
  EXPECT_EQ(log.Int("ChipStempel"), KeineZeit);
  log.Last();
  EXPECT_EQ(log.Value("opTyp"), 0);
  EXPECT_EQ(log.Int("ChipStempelP"), 31);
}

// --- several computers

const TProcessStep ChangeRunner("ChangeRunner", [](const QStringList &arguments) {
  // This runs in a process of its own. The first argument is the folder of the event, the second a
  // root for the user's files, so that the two processes share nothing but the event.
  SetUserFoldersRoot(arguments[1]);
  TTolvaAppCfg appCfg;
  const auto wk = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  TTable teiln = wk->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  for (int i = 0; i < 20; ++i) {
    teiln.Append();
    wk->InitTeilnRec(teiln);
    // The other process adds entries at the same time, so the number must be one that neither of
    // them has used.
    SetNewIdNr(teiln);
    teiln.Set("Name", "Neu");
    teiln.Post();
  }
  // The exit code 1 tells the test that entry 1, which was stored before the start, is not visible
  // here.
  if (!teiln.Locate("IdNr", 1))
    return 1;
  teiln.Edit();
  teiln.Set("Name", "Dvořák");
  teiln.Post();
  wk->Bez = "Vom anderen";
  wk->WriteWKCfg();
  return 0;
});

TEST_F(OpenWKTest, SeesWhatAnotherComputerEnters)
{
  const int katNr = Kat("HE");
  Teiln("Anna Berger", katNr);
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  const auto other = TProcessStep::Start("ChangeRunner", {EventFolder(), Folder("Other")});
  for (int i = 0; i < 20; ++i)
    Teiln("Bea Berger", katNr);
  // Only when the other process has ended are all its entries certain to be there.
  ASSERT_TRUE(other->waitForFinished(-1));
  EXPECT_EQ(other->exitCode(), 0);

  // Opening again fetches what was entered meanwhile: 1 + 20 + 20 = 41 entries, none lost and none
  // overwritten.
  OpenDBTable(teiln);
  EXPECT_EQ(teiln.RecordCount(), 41);
  ASSERT_TRUE(teiln.Locate("IdNr", 1));
  EXPECT_EQ(teiln.Str("Name"), "Dvořák");
  WKDaten->ReadWKCfg();
  EXPECT_EQ(WKDaten->Bez, "Vom anderen");
}

} // namespace
