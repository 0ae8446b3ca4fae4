#pragma once
// A test with a chosen archive beside the open event. One line enters a record, as in WKTest.h:
//
//     ArNeu("Teiln", {{"Name", "Lind"}, {"Vorname", "Ida"}, {"ClubNr", 5}});
//     EXPECT_EQ(ArDump("Teiln", {"Name", "ClubNr"}), "Lind,5");

#include "entries/WKCursor.h"
#include "eventdb/archive/ArchivDaten.h"
#include "kit/MeldeKeys.h"
#include "kit/WKTest.h"
#include "platform/tables/Folder.h"

// One line for each record, with these fields; none = all.
inline QString TabellenText(const TUrWKDaten &daten, const QString &tableName, const QStringList &fields = {})
{
  QStringList lines;
  for (TWKCursor table(daten, tableName); !table.Eof(); table.Next()) {
    QStringList values;
    for (int i = 0; i < (fields.isEmpty() ? table.FieldCount() : fields.size()); ++i)
      values += fields.isEmpty() ? table.Str(i) : table.Str(fields[i]);
    lines += values.join(',');
  }
  return lines.join("; ");
}

inline QString AlleTabellen(const TUrWKDaten &daten)
{
  QString all;
  for (const QString &table : TableNames(daten.aktWKVerz))
    all += table + ": " + TabellenText(daten, table) + "\n";
  return all;
}

class TArchivTest : public TWKTest, public TMeldeKeys
{
protected:
  void SetUp() override
  {
    TWKTest::SetUp();
    AppCfg->aktArchivDatenVerz = WithSlash(Folder("Archive"));
    Choose("Verband");
  }

  // Makes it when it is not there yet.
  void Choose(const QString &name)
  {
    AppCfg->LAstArchivVerz = AppCfg->aktArchivDatenVerz + name + "/";
    if (!IsDataFolder(AppCfg->LAstArchivVerz))
      TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
    Archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
    Archiv->Bez = name;
    Archiv->NzDatum = QDate(2026, 1, 1).startOfDay();
    Archiv->WriteWKCfg();
  }

  void TearDown() override
  {
    DeleteOpenWindows();
    Archiv.reset();
    TWKTest::TearDown();
  }

  int ArNeu(const QString &table, const TWerte &werte = {}) { return TWKCursor(*Archiv, table).Add(werte); }

  QString ArDump(const QString &table, const QStringList &fields = {}) const
  {
    return TabellenText(*Archiv, table, fields);
  }

  std::unique_ptr<TArchivDaten> Archiv;
};
