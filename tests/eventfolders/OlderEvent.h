#pragma once
// Makes an event older by undoing what each version changed, from the newest back to the one that is asked for.
//
//     OlderEvent::MakeOlder(EventFolder(), "V110BC");

#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"

namespace OlderEvent {
// With "#" in all six tables or fields.
inline void DropFields(const QString &folder, const QString &tableName, const QStringList &names)
{
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    const QString name = QString(tableName).replace('#', QString::number(etappe));
    if (!TableExists(folder, name))
      continue;
    TTableDef def = ReadTableDef(folder, name);
    const auto isDropped = [&](const QString &field) {
      return std::any_of(names.begin(), names.end(), [&](QString dropped) {
        return QRegularExpression("\\A" + dropped.replace('#', "[1-6]") + "\\z").match(field).hasMatch();
      });
    };
    def.Fields.removeIf([&](const TFieldDef &field) { return isDropped(field.Name); });
    for (TIndexDef &index : def.Indexes) {
      QStringList fields = index.Fields.split(';');
      fields.removeIf(isDropped);
      index.Fields = fields.join(';');
    }
    def.Indexes.removeIf([](const TIndexDef &index) { return index.Fields.isEmpty(); });
    RebuildTable(folder, def);
  }
}

inline void UndoTeams(const QString &folder)
{
  QHash<int, int> leaders;
  TTable team(folder, "Team");
  for (team.Open(); !team.Eof(); team.Next())
    leaders[team.Int("IdNr")] = team.Int("LeaderIdNr");
  team.Close();
  DeleteTable(folder, "Team");
  EditRecords(folder, "Teiln", [&](TTable &teiln) {
    if (!teiln.IsNull("TeamIdNr"))
      teiln.Set("TeamIdNr", leaders[teiln.Int("TeamIdNr")]);
  });
}

inline void UndoFinishControls(const QString &folder)
{
  EditRecords(folder, "WKCfg", [&](TTable &cfg) {
    for (const char nr : {'1', '2', '3', '4', '5', '6'}) {
      const QString punched = QString("WKPunchZielzeit") + nr, type = QString("WKZielPostenTyp") + nr;
      cfg.Set(type, !cfg.Bool(punched) ? 1 : cfg.Int(type) == 1 ? 2 : 0);
      cfg.Set(punched, true);
    }
  });
}

inline void MakeOlder(const QString &folder, const QString &version)
{
  const auto drop = [&](const QString &table, const QStringList &fields) {
    return [=] { DropFields(folder, table, fields); };
  };
  const std::pair<QString, std::function<void()>> undo[] = {
      {"V120AR",
       [&] {
         DropFields(folder, "ScoRegel#", {"TeamStempelDiffStrafe"});
         DropFields(folder, "Teiln", {"MergeText#"});
       }},
      {"V120AQ", drop("Teiln", {"NCKommentar6"})},
      {"V120AP", drop("VoidLeg#", {"AllVoided", "VoidedLimit"})},
      {"V120AO", drop("Teiln", {"ChipNrBck#"})},
      {"V120AN", drop("WKCfg", {"WKStgAdd", "WKStgAddUnit", "WKMldLateDatum", "MtP.*"})},
      {"V120AM", drop("Teiln", {"IOFIdNr"})},
      {"V120AL", drop("WKCfg", {"WKkeinCC"})},
      {"V120AK", drop("WKCfg", {"WKStlSortOrder", "WKStlSortItem", "WKRptZus1", "WKRptZus2", "WKRptPrintExtraLine"})},
      {"V120AI", drop("SpKat#", {"Show"})},
      {"V120AH",
       [&] {
         DropFields(folder, "Bahnen#", {"StartCodeNr"});
         DropFields(folder, "WKCfg", {"WKCalcZeitFormat#"});
       }},
      {"V120AG",
       [&] {
         UndoFinishControls(folder);
         DropFields(folder, "WKCfg", {"WKStartPostenTyp#"});
       }},
      {"V120AF",
       [&] {
         EditRecords(folder, "Teiln", [](TTable &teiln) {
           if (!teiln.IsNull("Jgg"))
             teiln.Set("Jgg", teiln.Int("Jgg") % 100);
         });
       }},
      {"V120AE", drop("SpPunch#", {"opTyp", "TransOK"})},
      {"V120AD",
       [&] {
         DeleteTable(folder, "KatTyp");
         EditRecords(folder, "Kat", [](TTable &kat) {
           if (!kat.IsNull("KatTyp1"))
             kat.Set("KatTyp1", kat.Int("KatTyp1") - 1);
         });
         DropFields(folder, "Kat", {"ErgDr", "ErgDrOW"});
       }},
      {"V120AC", [&] { UndoTeams(folder); }},
      {"V120AB", [] {}}, // no version of the score events lies between
      {"V120AA", drop("WKCfg", {"WKArt"})},
      {"V110BD", drop("WKCfg", {"HiddenCodeMode", "MaxTeamStempelDiff"})},
      {"V110BC",
       [&] {
         DropFields(folder, "Teiln", {"GebDatum"});
         DropFields(folder, "Chip#", {"TbNr"});
         DropFields(folder, "Bahnen#", {"TbNr"});
       }},
  };
  QString reached = "V120AS";
  for (const auto &[before, step] : undo) {
    if (reached == version)
      break;
    step();
    reached = before;
  }
  EditRecords(folder, "WKCfg", [&](TTable &cfg) { cfg.Set("WKDBVersion", version); });
  CloseDataFolder(folder);
}
} // namespace OlderEvent
