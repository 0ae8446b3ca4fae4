/*
 * Builds a whole event on disk as soon as an object is constructed: a settings text file first,
 * then one table after another. Small tables are written out in the constructor, while teams and
 * their members are generated in a loop. Both ways end in the same helper, which creates a table,
 * fills it and closes the folder again. Records refer to each other by plain numbers, so a changed
 * number must be changed wherever it is repeated.
 */
#pragma once
// An event of the older team product: 300 teams of two.

#include "eventdb/tables/WKTables.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Table.h"

class TRavontEvent
{
public:
  explicit TRavontEvent(const QString &folder)
      : FFolder(folder)
  {
    // The decimal mark is a comma in StZTDate1 and a point in RentSIPrice, so whoever reads this
    // file meets both.
    WriteFileAtomic(JoinPath(FFolder, "wk.cfg"),
                    "[Event]\nName=Team-Cup\nStZTDate1=46150,5\nStZT1=360000\nChipSystem=1\n"
                    "RentSIPrice=2.5\nEFName2=Zelt\nEFAmount2=10\n");
    using enum TFieldType;
    const TFieldDef name{"Name", Text, 40}, ort{"Ort", Text, 30};
    Table("Kat", Ints("KatNr " + StartFelder) + TFields{{"KatKurz", Text, 12}},
          {{{"KatNr", 1}, {"KatKurz", "Damen"}, {"StartZ11", 3000}, {"StartInt1", 36000001}, {"StartInt2", -1}}});
    // Club 1 refers to address 7, which is written next; club 2 has no address.
    Table("Club", Ints("ClubNr AdressIdNr") + TFields{ort, {"Abk", Text, 16}},
          {{{"ClubNr", 1}, {"Ort", "Berg"}, {"Abk", "OLV"}, {"AdressIdNr", 7}},
           {{"ClubNr", 2}, {"Ort", "Ein sehr langer Name im Tal"}, {"Abk", "OLG Langental"}}});
    Table("Adress", Ints("IdNr") + TFields{name}, {{{"IdNr", 7}, {"Name", "Präsident"}}});
    TDefaults bahn{{"BahnNr", 3}, {"CodeCheckTypTeam", 2}};
    // Fills CodeNr1 to CodeNr60 with 101 to 160, and below ACodeNr1 to ACodeNr10 with 201 to 210.
    // The table has 64 of each, so the rest stay unset.
    for (int i = 1; i <= 60; ++i)
      bahn += {"CodeNr" + QString::number(i), 100 + i};
    for (int i = 1; i <= 10; ++i)
      bahn += {"ACodeNr" + QString::number(i), 200 + i};
    // Two calls, because the start fields are numbered to 6 and the controls to 64.
    Table("Bahnen", Ints("BahnNr CodeCheckTypTeam " + StartFelder) + Ints("CodeNr# ACodeNr#", 64), {bahn});
    // 1001 is the first member of team 1, and SIP1 is the first control of the course above.
    Table("SITeiln",
          Ints("IdNr SCVersion SIKartenNr SICnt SIStartP SIStartTag SIStart SILastPostenP SILastPostenTag SILastPosten "
               "SIZielP SIZielTag SIZiel SIClearP SIClearTag SIClear SICheckP SICheckTag SICheck") +
              Ints("SIP# SITag# SIZeit#", 64) +
              TFields{{"ProdDatum", DateTime}, {"SILesezeit", DateTime}, {"SIManZeit", DateTime}},
          {{{"IdNr", 1001},
            {"SIKartenNr", 4711},
            {"SIZielP", 10},
            {"SIZiel", 400000},
            {"SIP1", 101},
            {"SITag1", -1},
            {"SIZeit1", 370005},
            {"SIP2", -1}}});
    Table("SIStation", Ints("IdNr CodeNr"), {{{"IdNr", 9}, {"CodeNr", 31}}});
    Table("SIPunch", Ints("IdNr SIP SITag SIZeit SIKartennr"), {{{"IdNr", 9}, {"SIP", 31}, {"SIZeit", 5}}});
    Table("PosBes", Ints("CodeNr"), {{{"CodeNr", 101}}});
    Table("PosReserv", Ints("IdNr CodeNr ReserveCodeNr"), {{{"IdNr", 5}, {"CodeNr", 101}, {"ReserveCodeNr", 131}}});
    MakeTeams();
  }

private:
  // Shared by classes and courses. With the usual count, "StartZ1#" gives StartZ11 to StartZ16;
  // the names without "#" give one field each.
  static inline const QString StartFelder = "StartZ1# StartInt# JagdStartZ1 JagdStartZL";

  // "#" stands for the numbers up to count.
  static TFields Ints(const QString &names, int count = 6)
  {
    TFields fields;
    for (const QString &name : names.split(' '))
      fields += name.contains('#') ? Repeat(count, {{name}}) : TFields{{name}};
    return fields;
  }

  // 300 teams of two, each with a time of 10 minutes.
  void MakeTeams()
  {
    using enum TFieldType;
    // Times are in tenths of a second, so 36000000 is 1000 hours. Teams 2 to 6 finish just after
    // that, but only team 6 gets a Zeit1 to match; the others keep 6000.
    static const QHash<int, TDefaults> special{{2, {{"Ziel1", 36000100}, {"ClubNr", 2}, {"Name", "Die Unermüdlichen"}}},
                                               {3, {{"Ziel1", 36000101}}},
                                               {4, {{"Ziel1", 36000102}}},
                                               {5, {{"Ziel1", 36000050}}},
                                               {6, {{"Ziel1", 36000001}, {"Zeit1", 36000001}}},
                                               {17, {{"ClubNr", 0}}}};
    QList<TDefaults> teams, members;
    for (int nr = 1; nr <= 300; ++nr) {
      // The special values are appended, not merged: team 2 has ClubNr twice, and the later 2 wins
      // because fields are set in list order.
      teams += TDefaults{{"IdNr", nr},
                         {"Name", QString::number(nr)},
                         {"ClubNr", 1},
                         {"KatNr", 1},
                         {"StartNr", 100 + nr},
                         {"Start1", 600 * nr},
                         {"Ziel1", 600 * nr + 6000},
                         {"Zeit1", 6000},
                         {"Bezahlt", true},
                         {"IstStartgeld", 30}} +
               special.value(nr);
      // Team 7 gets the members 1007 and 2007. With at most 300 teams the two ranges cannot meet.
      for (const int idNr : {1000 + nr, 2000 + nr})
        members += TDefaults{
            {"IdNr", idNr}, {"TeilnIdNr", nr}, {"Name", "Lauf"}, {"Jgg", nr == 1 ? -1 : 85}, {"SIKartenNr", idNr}};
    }
    // A member without a team, since team numbers end at 300.
    members += TDefaults{{"IdNr", 5000}, {"TeilnIdNr", 999}, {"Name", "Allein"}};
    Table("Teiln",
          Ints("IdNr ClubNr KatNr StartNr StBlock1 NCKen1 Start1 Ziel1 Zeit1 Num1 Num2 Num3") +
              TFields{{"Name", Text, 40},
                      {"AKKen1", Boolean},
                      {"Text1", Text, 20},
                      {"Text2", Text, 20},
                      {"Text3", Text, 20},
                      {"Bezahlt", Boolean},
                      {"IstStartgeld", Currency}},
          teams);
    Table("TeilnT",
          Ints("IdNr TeilnIdNr Jgg SIKartenNr") + TFields{{"Name", Text, 24},
                                                          {"Vorname", Text, 16},
                                                          {"Maennlich", Boolean},
                                                          {"DBIdNr", Text, 20},
                                                          {"MietSIKarte", Boolean}},
          members);
  }

  // The first field of the list also goes into the index definition, so the record's number has to
  // come first. Fields that a record does not name are not set.
  void Table(const QString &name, const TFields &fields, const QList<TDefaults> &records) const
  {
    CreateTable(FFolder, {name, fields, {{"", fields[0].Name, true}}});
    TBatch batch(FFolder);
    TTable table(FFolder, name);
    table.Open();
    for (const TDefaults &record : records) {
      table.Append();
      for (const auto &[field, value] : record)
        table.Set(field, value);
      table.Post();
    }
    table.Close();
    batch.Commit();
    // Done after each table, so the folder is not left open once the constructor returns.
    CloseDataFolder(FFolder);
  }

  const QString FFolder;
};
