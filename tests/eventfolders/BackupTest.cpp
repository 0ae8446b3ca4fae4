#include "FolderTest.h"

#include "eventdb/archive/ArchivDaten.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "shell/events/OLWKSichernForm.h"
#include "shell/events/OLWKWiederherstellenForm.h"
#include "shell/events/WKFolders.h"

#include <QDirIterator>

class BackupTest : public TFolderTest
{
protected:
  QString File() const { return JoinPath(Folder("Stick"), "Lauf.vnb"); }
  QString Restore(const TInput &input = {}) const
  {
    return Run("TTolvaWKWiederherstellenForm", TInput{{"fld_Dateiname", File()}} + input);
  }
  static void Log(int etappe, const QList<int> &chips = {})
  {
    TTable log;
    WKDaten->CheckChipLogDB(etappe, log);
    OpenDBTable(log);
    for (const int chip : chips) {
      log.Append();
      log.Set("RecordIdNr", log.RecordCount() + 1);
      log.Set("TbNr", 1);
      log.Set("ChipNr", chip);
      log.Set("ChipLesezeit", QDateTime(QDate(2026, 5, 9), QTime(12, 0)).addSecs(chip));
      log.Post();
    }
  }
  static QStringList Logs(const QString &folder) { return TableNames(TUrWKDaten::GetLogVerzName(folder)); }
  const TInput AsNew{{"fld_CreateNewRestoreEvent", true}, {"fld_aktWKVerz", "Neu"}};
};

TEST_F(BackupTest, HoldsFilesAndLogsButNeitherLocksNorItself)
{
  Log(1);
  for (const char *name : {"Notiz.txt", "ini.lck"})
    WriteFileAtomic(JoinPath(EventFolder(), name), "x");
  const QString file = JoinPath(EventFolder(), "Lauf.zip");
  for (int round = 0; round < 2; ++round) {
    Script.Expect("Fertig!");
    EXPECT_EQ(Run("TOLWKSichernForm", {{"fld_Dateiname", '"' + file + '"'}}), "OK");
  }
  EXPECT_EQ(TZipFile(file + ".vnb", TZipFile::Read).Names().join(' '), "Notiz.txt WKCfg.Dat Logs/ChipLog1.DAT");
  EXPECT_EQ(Run("TOLWKSichernForm", {{"fld_Dateiname", EventFolder()}}), "Geben Sie bitte einen Dateinamen an!");
  EXPECT_EQ(Run("TOLWKSichernForm", {{"fld_Dateiname", "/no/where"}}), "Ordner nicht gefunden");
  Script.Expect("Fertig!");
  EXPECT_EQ(Run("TOLWKSichernForm", {{"fld_Dateiname", "Abend"}}), "OK"); // beside the last one
  EXPECT_TRUE(QFile::exists(JoinPath(EventFolder(), "Abend.vnb")));
}

TEST_F(BackupTest, AsksBeforeTheBackupOfAnotherEventIsReplaced)
{
  const auto sichere = [this] { return Run("TOLWKSichernForm", {{"fld_Dateiname", File()}}); };
  for (const char *bez : {"Fruehlings-OL", "Fruehlingslauf"}) { // its name was corrected
    WKDaten->Bez = bez;
    WKDaten->WriteWKCfg();
    Script.Expect("Fertig!");
    EXPECT_EQ(sichere(), "OK");
  }
  WKDaten->EtappeNzDatum[1] = QDate(2026, 5, 16); // next week, with the same name
  WKDaten->WriteWKCfg();
  Script.Expect("etwas anderes gesichert", mrNo);
  EXPECT_EQ(sichere(), "open");
}

TEST_F(BackupTest, GoesToAnotherPlaceWithoutTyping)
{
  MakeFolder(UserDocumentsFolder());
  Script.Expect("Fertig!");
  OnNextDialog([&](QWidget &dialog) {
    OnNextDialog([&](QWidget &chooser) {
      Control<QAbstractButton>(chooser, "btn_Dokumente")->click();
      Control<QAbstractButton>(chooser, "btn_OK")->click();
    });
    emit Control<TVNTextEdit>(dialog, "fld_Dateiname")->RightButtonClick();
    Control<QAbstractButton>(dialog, "btn_OK")->click();
  });
  EXPECT_EQ(CreateDlgByName("TOLWKSichernForm", nullptr)->ShowModal(), mrOk);
  EXPECT_EQ(QDir(UserDocumentsFolder()).entryList({"Event_2*.vnb"}).size(), 1);
  EXPECT_TRUE(AppCfg->LastWKBackupFile.endsWith(".vnb"));
  TDatenArt(TDatenArt::Score).MakeCurrent(Path("Andere"));
  EXPECT_EQ(AppCfg->LastWKBackupFile, WithSlash(UserDocumentsFolder())); // its name belongs to this event
}

TEST_F(BackupTest, RestoresOverTheOpenEventOrAsANewOneAndLeavesNothingBehind)
{
  Log(1, {11, 12});
  WriteBackup(EventFolder(), File());
  Teiln("Neu Hier", 1);
  Log(1, {13});
  Log(2);
  WriteFileAtomic(JoinPath(EventFolder(), "Notiz.txt"), "x");

  Script.Expect("ueberschrieben", mrNo);
  EXPECT_EQ(Restore(), "open");
  EXPECT_EQ(Anzahl("Teiln"), 61);
  Script.Expect("ueberschrieben", mrYes);
  EXPECT_EQ(Restore(), "OK");
  EXPECT_EQ(Anzahl("Teiln"), 60);
  EXPECT_EQ(Logs(EventFolder()), QStringList{"ChipLog1"});
  EXPECT_EQ(Count(TUrWKDaten::GetLogVerzName(EventFolder()), "ChipLog1"), 3); // no other file has the last card
  EXPECT_TRUE(QFile::exists(JoinPath(EventFolder(), "Notiz.txt")));

  EXPECT_EQ(Restore(AsNew), "OK");
  EXPECT_EQ(AppCfg->LAstWKVerz, Path("Neu/"));
  EXPECT_EQ(Count(Path("Neu"), "Teiln"), 60);
  EXPECT_EQ(Logs(Path("Neu")), QStringList{"ChipLog1"});
  EXPECT_TRUE(Restore(AsNew).startsWith("Ordner besteht bereits"));
  EXPECT_EQ(Restore(AsNew + TInput{{"fld_aktWKVerz", "../"}}), "Eingabe fehlt");

  const auto folders = [](const QString &folder) { return QDir(folder).entryList(QDir::Dirs | QDir::NoDotAndDotDot); };
  EXPECT_EQ(folders(TUrWKDaten::GetLogsFolder()).join(' '), "Event Neu");
  EXPECT_EQ(folders(AppCfg->GetAutoBackupVerz()).filter("_"), QStringList());
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(Restore({{"fld_CreateNewRestoreEvent", true}}), "OK"); // each time a folder that is free
}

TEST_F(BackupTest, OfADamagedLogTheOtherCardsAreKept)
{
  QList<int> chips(100);
  std::iota(chips.begin(), chips.end(), 1);
  Log(1, chips.first(1));
  WriteBackup(EventFolder(), File());
  Log(1, chips.sliced(1));
  const QString logs = TUrWKDaten::GetLogVerzName(EventFolder());
  CloseDataFolder(logs);
  QFile file(JoinPath(logs, "ChipLog1.DAT"));
  ASSERT_TRUE(file.open(QFile::ReadWrite) && file.seek(file.size() - 2 * 4096));
  file.write(QByteArray(4096, 'z')); // a page of cards
  file.close();
  WriteFileAtomic(JoinPath(logs, "ChipLog0.DAT"), QByteArray(4096, 'z')); // nothing of it can be read
  Script.Expect("ueberschrieben", mrYes);
  EXPECT_EQ(Restore(), "OK");
  EXPECT_GT(Count(logs, "ChipLog1"), 70);
  EXPECT_EQ(QDir(logs).entryList({"*.defekt"}).size(), 2);
}

TEST_F(BackupTest, TheNewestIsOfferedAndTheQuestionTellsFromWhenItIs)
{
  const QString frueh = JoinPath(Folder("Stick"), "Frueh.vnb"), spaet = JoinPath(Folder("Stick"), "Spaet.vnb");
  for (const auto &[name, stunde] : {std::pair(frueh, 9), {spaet, 12}}) {
    WriteBackup(EventFolder(), name);
    QFile file(name);
    ASSERT_TRUE(file.open(QFile::ReadWrite) &&
                file.setFileTime(QDateTime(QDate(2026, 5, 2), QTime(stunde, 30)), QFile::FileModificationTime));
  }
  const auto restore = [](const QString &gesichert, const QString &geholt) {
    AppCfg->LastWKBackupFile = gesichert;
    AppCfg->LastWKRestoreFile = geholt;
    return Run("TTolvaWKWiederherstellenForm", {{"fld_CreateNewRestoreEvent", false}});
  };
  Script.Expect("vom 02.05.2026 12:30", mrNo).Expect("vom 02.05.2026 12:30", mrNo);
  EXPECT_EQ(restore(spaet, frueh), "open");
  EXPECT_EQ(restore(frueh, spaet), "open");                                              // of another laptop
  EXPECT_EQ(restore(JoinPath(Folder(), "away/Neu.vnb"), frueh), "Datei nicht gefunden"); // its stick is missing
}

TEST_F(BackupTest, WhatIsNoSoundBackupOfThisKindIsRefused)
{
  const QByteArray tables = ReadFileBytes(JoinPath(EventFolder(), "WKCfg.Dat"));
  for (const QString name : {"../../x", "/tmp/x", "Logs/../../x", "Logs/a/b", "Other/x", "..\\x"}) {
    TZipFile zip(File(), TZipFile::Create);
    zip.AddBytes(tables, "WKCfg.Dat");
    zip.AddBytes("x", name);
    zip.Finish();
    Script.Expect("ungueltiges Dateiformat");
    EXPECT_EQ(Restore(AsNew), "open") << name;
  }
  EXPECT_FALSE(QDirIterator(AppCfg->aktDatenVerz, {"x"}, QDir::Files, QDirIterator::Subdirectories).hasNext());

  TZRWKDaten().CreateNeuenWK(Path("Family"), 1);
  WriteBackup(Path("Family"), File());
  Script.Expect("ungueltiges Dateiformat");
  EXPECT_EQ(Restore(AsNew), "open");

  DeleteTable(AddDemo(Score, "Broken"), "Kat");
  WriteBackup(Path("Broken"), File());
  Script.Expect("Kat").Expect("in der Sicherungsdatei sind nicht").Expect("unvollstaendig oder beschaedigt");
  EXPECT_EQ(Restore(AsNew), "open");
  EXPECT_FALSE(QFile::exists(Path("Neu")));
}

TEST_F(BackupTest, RestoresOnlyWhatBelongsIntoAnEvent)
{
  TZipFile zip(File(), TZipFile::Create);
  zip.AddFile(JoinPath(EventFolder(), "WKCfg.Dat"), "WKCfg.Dat");
  for (const char *name : {"Plan.PDF", "WKCfg.Dat-journal", "Logs/ChipLog1.DAT-journal", "export.so", "run.sh",
                           "SpResult.ini", "SpClientIP.ini", "other.ini", "Logs/SpResult.ini", "ini.lck"})
    zip.AddBytes("x", name);
  zip.Finish();
  Script.Expect("WKCfg.Dat-journal\r\nLogs/ChipLog1.DAT-journal\r\nexport.so\r\nrun.sh\r\n"
                "other.ini\r\nLogs/SpResult.ini");
  EXPECT_EQ(Restore(AsNew), "OK");
  QStringList files = QDir(Path("Neu")).entryList(QDir::Files);
  files.removeIf(IsEngineFile);
  EXPECT_EQ(files, QStringList({"Plan.PDF", "SpClientIP.ini", "SpResult.ini", "WKCfg.Dat"}));
}

// A stranger's event, with links to files of this user wherever the program reads or writes.
TEST_F(BackupTest, NoLinkInAnEventFolderIsFollowed)
{
  const QStringList engine{"WKCfg.Dat-journal", "WKCfg.Dat.$$$", "brenvol.vnlc", "ini.lck"},
      files{"id_rsa", "Notiz.txt", "SpResult.ini"};
  const QString event = AddDemo(Rogaine, "Fremd"), lists = JoinPath(event, "Listen"), home = Folder("Home");
  const auto plant = [&](const QString &folder) {
    for (const QString &name : engine + files) {
      QFile::remove(JoinPath(folder, name));
      EXPECT_TRUE(QFile::link(JoinPath(home, name), JoinPath(folder, name)));
    }
  };
  const auto outside = [&] {
    QStringList state;
    for (const QFileInfo &file : QDir(home).entryInfoList(QDir::Files))
      state += QString("%1 %2 %3")
                   .arg(file.fileName(), QString::fromUtf8(ReadFileBytes(file.filePath())))
                   .arg(int(file.permissions()), 0, 16);
    return state;
  };
  for (const QString &name : engine + files)
    WriteFileAtomic(JoinPath(home, name), "[secret]\nkey=" + name.toUtf8(), true);
  const QStringList before = outside();
  ASSERT_EQ(before.size(), engine.size() + files.size());

  plant(event);
  WKDaten->Open(event);
  const auto write = [&](const QString &folder) {
    TIniFile settings(JoinPath(folder, "SpResult.ini"));
    EXPECT_EQ(settings.ReadString("secret", "key"), "");
    settings.WriteString("Radio", "1", "2");
    settings.Save();
    for (const QString &name : {JoinPath(folder, "id_rsa"), JoinPath(folder, "Listen/id_rsa")}) {
      EXPECT_THROW(ReadFileBytes(name), EFileError);
      WriteFileAtomic(name, "a list");
    }
  };
  WriteBackup(AddDemo(Rogaine, "Eigener"), File());
  WriteFileAtomic(Path("Eigener/Notiz.txt"), "mine");
  EXPECT_EQ(WriteBackup(event, File()), files);
  EXPECT_EQ(TZipFile(File(), TZipFile::Read).Names().join(' '), "WKCfg.Dat");
  CopyWKFolder(event, Path("Kopie"));
  EXPECT_FALSE(QFile::exists(Path("Kopie/id_rsa")));

  MakeFolder(lists);
  EXPECT_TRUE(QFile::link(JoinPath(home, "id_rsa"), JoinPath(lists, "id_rsa")));
  write(event);
  plant(event);
  CopyWKFolder(Path("Eigener"), event); // as a restore does it
  EXPECT_EQ(ReadFileBytes(JoinPath(event, "Notiz.txt")), "mine");
  plant(event);
  RepairDataFolder(event);
  EXPECT_EQ(outside(), before);

  // The tables themselves are another event's, which would be changed under its user.
  const QString tables = JoinPath(event, "WKCfg.Dat");
  WKDaten->Open(EventFolder());
  CloseDataFolder({});
  QFile::remove(tables);
  EXPECT_TRUE(QFile::link(Path("Eigener/WKCfg.Dat"), tables));
  const QByteArray others = ReadFileBytes(Path("Eigener/WKCfg.Dat"));
  EXPECT_FALSE(IsDataFolder(event));
  plant(event);
  CopyWKFolder(Path("Kopie"), event);
  EXPECT_TRUE(IsDataFolder(event) && !QFileInfo(tables).isSymLink());
  EXPECT_TRUE(ReadFileBytes(Path("Eigener/WKCfg.Dat")) == others);
  EXPECT_EQ(outside(), before);
}

TEST_F(BackupTest, LinksToFoldersAndLinksElsewhereWorkAsEver)
{
  const QString event = AddDemo(Rogaine, "Echt"), link = Path("Link"), other = JoinPath(Folder("Home"), "liste.txt");
  EXPECT_TRUE(QFile::link(event, link));
  WriteFileAtomic(JoinPath(link, "Notiz.txt"), "x");
  EXPECT_EQ(WriteBackup(link, File()), QStringList());
  EXPECT_EQ(TZipFile(File(), TZipFile::Read).Names().join(' '), "Notiz.txt WKCfg.Dat");
  WriteFileAtomic(other, "old");
  EXPECT_TRUE(QFile::link(other, JoinPath(Folder("Stick"), "liste.txt")));
  WriteFileAtomic(JoinPath(Folder("Stick"), "liste.txt"), "new");
  EXPECT_EQ(ReadFileBytes(other), "new");
}

TEST_F(BackupTest, TheCopyOfAKilledBackupGoesAtTheNextStart)
{
  WriteBackup(EventFolder(), File());
  const QString backups = AppCfg->GetAutoBackupVerz();
  for (const char *folder : {"20260502_101010_aB3dEf", "20260502_101020_aB3dEf", "2026_Berg"})
    TZipFile(File(), TZipFile::Read).ExtractAll(backups + folder);
  const TOtherComputer restoring(backups + "20260502_101020_aB3dEf");
  RemoveKilledCopies();
  EXPECT_EQ(QDir(backups).entryList(QDir::Dirs | QDir::NoDotAndDotDot).filter("2026").join(' '),
            "20260502_101020_aB3dEf 2026_Berg");
}

TEST_F(BackupTest, AFullDiskLeavesTheOldBackupAndTheOldEvent)
{
  WriteBackup(EventFolder(), File());
  const QByteArray old = ReadFileBytes(File());
  const TUnpackedBackup unpacked(File());
  Teiln("Neu Hier", 1);
  {
    const TFullDisk full;
    EXPECT_ANY_THROW(WriteBackup(EventFolder(), File()));
    EXPECT_ANY_THROW(unpacked.RestoreTo(EventFolder()));
    EXPECT_ANY_THROW(unpacked.RestoreTo(Path("Neu")));
  }
  {
    const TReadOnlyFolder stick(Folder("Stick")); // fails later, when the data is ready to be packed
    EXPECT_THROW(WriteBackup(EventFolder(), File()), EFileError);
  }
  EXPECT_TRUE(ReadFileBytes(File()) == old);
  EXPECT_EQ(QDir(Folder("Stick")).entryList(QDir::Files).size(), 1);
  EXPECT_EQ(Anzahl("Teiln"), 61);
  EXPECT_FALSE(QFile::exists(Path("Neu")));
}

TEST_F(BackupTest, OneTakenWhileCardsAreReadRestoresWhole)
{
  const int unread = Anzahl("Teiln") - Anzahl("Chip1");
  const TOtherComputer finish(EventFolder(), true);
  QSet<int> counts;
  for (int round = 0; round < 200 && counts.size() < 5; ++round) {
    Script.Expect("Fertig!");
    ASSERT_EQ(Run("TOLWKSichernForm", {{"fld_Dateiname", File()}}), "OK");
    TUnpackedBackup(File()).RestoreTo(Path("Neu"));
    EXPECT_EQ(RepairDataFolder(Path("Neu")), QStringList());
    EXPECT_EQ(Count(Path("Neu"), "Teiln") - Count(Path("Neu"), "Chip1"), unread);
    counts += Count(Path("Neu"), "Teiln");
  }
  EXPECT_EQ(counts.size(), 5); // the other one was at work
}

TEST_F(BackupTest, AnEventOpenOnAnotherComputerIsNeitherOverwrittenNorDeleted)
{
  WriteBackup(AddDemo(Rogaine, "Zweiter"), File());
  const TOtherComputer idle(EventFolder()); // with its main window only
  const struct {
    QString Form;
    TInput Input;
  } cases[] = {
      {"TTolvaWKWiederherstellenForm", {{"fld_Dateiname", File()}}},
      {"TTolvaWKLoeschenForm"},
      {"TTolvaWKKopierenForm"},
      {"TTolvaWKNeuForm", {{"fld_WKBez", "Event"}, {"fld_nzDatum", "1.5.2026"}, {"fld_Nullzeit", "10:00:00"}}},
  };
  for (const auto &[form, input] : cases) {
    Script.Expect("", mrYes).Expect("exclusiver Zugriff");
    EXPECT_EQ(Run(form, input), "open") << form;
    EXPECT_EQ(Anzahl("Teiln"), 60) << form;
  }
}

TEST_F(BackupTest, ArchivesUseTheSameDialogsWithSettingsOfTheirOwn)
{
  AppCfg->aktArchivDatenVerz = WithSlash(Folder("Archive"));
  AppCfg->LAstArchivVerz = AppCfg->aktArchivDatenVerz + "Alt/";
  TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
  const auto confirm = [](const TInput &input) {
    OnNextDialog([input](QWidget &dialog) {
      Fill(dialog, input);
      Click(Control<QWidget>(dialog, "btn_OK"));
    });
  };
  Script.Expect("Fertig!");
  confirm({{"fld_Dateiname", File()}});
  EXPECT_EQ(RunDlg<TOLWKSichernForm>(nullptr, TDatenArt::Archiv), mrOk);
  confirm(AsNew);
  EXPECT_EQ(RunDlg<TOLWKWiederherstellenForm>(nullptr, TDatenArt::Archiv), mrOk);
  EXPECT_EQ(AppCfg->LAstArchivVerz, AppCfg->aktArchivDatenVerz + "Neu/");
  EXPECT_TRUE(TUrWKDaten::CHeckWKApp(AppCfg->LAstArchivVerz, "AM"));
  EXPECT_EQ(AppCfg->LAstWKVerz, WithSlash(EventFolder()));
}
