#include "FolderTest.h"

#include "kit/ListKit.h"

#include <QtEndian>

class RepairTest : public TFolderTest
{
protected:
  void SetUp() override
  {
    TFolderTest::SetUp();
    List = OpenList("TTolvaRptWKReparierenForm");
  }
  QString Repair() const
  {
    Click(Control<QWidget>(*List, "btn_Start"));
    return LogText(List);
  }
  QPointer<TBaseReportForm> List;
};

TEST_F(RepairTest, RebuildsEveryTableInTheChosenOrderAndOnlyWhenStarted)
{
  TTableDef old = ReadTableDef(EventFolder(), "Teiln");
  old.Fields.removeIf([](const TFieldDef &field) { return field.Name == "GutZeit1"; });
  RebuildTable(EventFolder(), old);
  CreateTable(EventFolder(), {"Fremd", {{"IdNr", TFieldType::Int32}}, {}});
  Neu("KatAlt", {{"ArKatNr", 5}});
  List->DoRefresh();
  EXPECT_EQ(LogText(List), "");

  auto *locale = Control<QComboBox>(*List, "fld_LocaleId");
  EXPECT_EQ(locale->currentData(), WKDaten->GetLocaleId());
  locale->setCurrentIndex(locale->count() - 1);
  const QString log = Repair();
  EXPECT_TRUE(log.contains("Daten reparieren Ende") && !log.contains("***")) << log;
  EXPECT_EQ(std::tuple(Anzahl("Teiln"), Anzahl("KatAlt"), Wert("Teiln", 1, "GutZeit1").toInt()),
            std::tuple(60, 1, KeineZeit));
  for (const char *table : {"Teiln", "Chip1", "Fremd"})
    EXPECT_EQ(ReadTableLocale(EventFolder(), table), locale->currentData().toInt()) << table;
  TakePicture(*List, "Reparieren");
}

TEST_F(RepairTest, SavesWhatCanBeReadOfADamagedFile)
{
  CloseDataFolder(EventFolder());
  const QString file = JoinPath(EventFolder(), "WKCfg.Dat");
  QByteArray bytes = ReadFileBytes(file);
  const qsizetype runner =
      bytes.indexOf(Wert("Teiln", 30, "Name").toByteArray() + Wert("Teiln", 30, "Vorname").toByteArray());
  ASSERT_GT(runner, 0);
  CloseDataFolder(EventFolder());
  const int pageSize = qFromBigEndian<quint16>(bytes.constData() + 16);
  WriteFileAtomic(file, bytes.replace(runner / pageSize * pageSize, pageSize, QByteArray(pageSize, 'x')));

  const QString log = Repair();
  EXPECT_FALSE(log.contains("unbeschaedigt") || log.contains("abgebrochen")) << log;
  EXPECT_TRUE(log.contains("*** Teiln: nicht alle Datensaetze sind lesbar") && !log.contains("database")) << log;
  EXPECT_TRUE(Anzahl("Teiln") > 0 && Anzahl("Teiln") < 60) << Anzahl("Teiln");
  EXPECT_EQ(Anzahl("Kat"), 6);
}

TEST_F(RepairTest, RefusesAnEventInUseAndLeavesItAsItWasAfterAFailure)
{
  {
    const TOtherComputer other(EventFolder());
    Script.Expect("exclusiver Zugriff");
    EXPECT_EQ(Repair(), "");
  }
  Script.Expect("");
  {
    const TFullDisk full;
    Repair();
  }
  EXPECT_TRUE(LogText(List).contains("*** Daten reparieren abgebrochen"));
  EXPECT_EQ(Anzahl("Teiln"), 60);
}

TEST_F(RepairTest, MakesNothingWhereTheEventIsNot)
{
  const QString event = WithoutSlash(EventFolder()), away = event + "_away";
  CloseDataFolder({});
  ASSERT_TRUE(QDir().rename(event, away));
  Script.Expect("Wettkampf wurde nicht gefunden: " + event);
  EXPECT_EQ(Repair(), "");
  Script.Expect("Wettkampf wurde nicht gefunden: " + event);
  EXPECT_THROW(OpenList("TTolvaRptWKReparierenForm"), TAbort);
  AppCfg->LAstArchivVerz = event + '/';
  Script.Expect("Archiv nicht gefunden: " + event);
  EXPECT_THROW(OpenList("TOLRptArchivReparierenForm"), TAbort);
  EXPECT_FALSE(QFile::exists(event));
  ASSERT_TRUE(QDir().rename(away, event));
  EXPECT_TRUE(Repair().contains("Daten reparieren Ende"));
}
