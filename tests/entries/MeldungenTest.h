#pragma once
// The entries window, worked by keys alone.

#include "entries/WKCursor.h"
#include "eventdb/archive/ArchivDaten.h"
#include "kit/MeldeKeys.h"
#include "kit/WKTest.h"
#include "platform/tables/Folder.h"

class TMeldungenTest : public TWKTest, public TMeldeKeys
{
public:
  using TWKTest::TWKTest;

protected:
  // The texts of all marks that the user sees, and where he is.
  QString Refusal() const
  {
    QStringList texts;
    for (const QLabel *mark : View()->findChildren<QLabel *>())
      if (mark->isVisible())
        texts += mark->text();
    return View()->FocusedColumn()->Name() + ": " + texts.join(" | ");
  }

  // One line for each record, with these fields; none = all.
  static QString Dump(const QString &tableName, const QStringList &fields = {})
  {
    TTable table = WKDaten->CreateWKTable(tableName);
    QStringList lines;
    for (OpenDBTable(table); !table.Eof(); table.Next()) {
      QStringList values;
      for (int i = 0; i < (fields.isEmpty() ? table.FieldCount() : fields.size()); ++i)
        values += fields.isEmpty() ? table.Str(i) : table.Str(fields[i]);
      lines += values.join(',');
    }
    return lines.join("; ");
  }
  static QString DumpAll()
  {
    QString all;
    for (const QString &table : TableNames(WKDaten->aktWKVerz))
      all += table + ": " + Dump(table) + "\n";
    return all;
  }

  // Ida Lind (12 years, OK Ravinen, with an address), Per Holm without a card, and the card for rent 777.
  void MakeArchiv()
  {
    const int naechstesJahr = QDate::currentDate().year() + 1; // entered in December
    WKDaten->EtappeNzDatum[1] = QDate(naechstesJahr, 1, 6);
    WKDaten->WriteWKCfg();
    AppCfg->LAstArchivVerz = Folder("Archiv");
    TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
    const auto archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
    const auto add = [&](const QString &name, const TWerte &werte) {
      TTable table = archiv->CreateWKTable(name);
      OpenDBTable(table);
      table.Append();
      archiv->InitRec(table);
      ::SetWerte(table, werte);
      table.Post();
    };
    add("ArAdress", {{"IdNr", 4}, {"Name", "Lind"}, {"EMail", "ida@example.org"}});
    add("ArClub", {{"ClubNr", 321}, {"Ort", "Ravinen"}, {"Abk", "OK"}});
    add("ArTeiln", {{"IdNr", 1},
                    {"Name", "Lind"},
                    {"Vorname", "Ida"},
                    {"Maennlich", false},
                    {"ClubNr", 321},
                    {"Jgg", naechstesJahr - 12},
                    {"ChipNr", 555},
                    {"ChipNrEmit", 214807},
                    {"AdressIdNr", 4}});
    add("ArTeiln", {{"IdNr", 2}, {"Name", "Holm"}, {"Vorname", "Per"}, {"Maennlich", true}});
    add("ArTeiln", {{"IdNr", 3}, {"Name", "Leihchip"}, {"ChipNr", 777}, {"MietChip", true}});
  }
};
