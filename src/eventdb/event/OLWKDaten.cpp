#include "eventdb/event/OLWKDaten.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"

#include <QFileInfo>

constexpr int FinishPNr = 999; // what older logs wrote for the finish

MLText TOLWKDaten::GetIncompleteDataText() const
{
  return "Wettkampfdaten sind nicht vollstaendig";
}

QString TOLWKDaten::GetZeitnahmeFehlerText(int code)
{
  static const MLText texts[] = {"Startnummer unbekannt", "Zeit frueher als Startzeit",
                                 "Startzeit spaeter als Zielzeit", "Chip nicht gefunden"};
  return IsInRange(code, 1, std::size(texts)) ? "*** " + MLTranslate(texts[code - 1]) : QString();
}

// --- logs

void TOLWKDaten::CheckChipLogDB(int etappe, TTable &table) const
{
  CheckLogDB(GetAktLogVerz(), GetChipLogDBName(etappe), table);
}

void TOLWKDaten::CheckPunchLogDB(int etappe, TTable &table) const
{
  CheckLogDB(GetAktLogVerz(), GetPunchLogDBName(etappe), table);
}

void TOLWKDaten::CheckNotfallChipLogDB(int etappe, TTable &table) const
{
  CheckLogDB(GetLogsFolder(), GetChipLogDBName(etappe) + "_EM", table);
}

void TOLWKDaten::CheckNotfallFinishLogDB(int etappe, TTable &table) const
{
  CheckLogDB(GetLogsFolder(), GetFinishLogDBName(etappe) + "_EM", table);
}

void TOLWKDaten::CheckLogDB(const QString &folder, const QString &name, TTable &table) const
{
  LinkTableToFolder(table, folder);
  table.SetTableName(name);
  const QFileInfo file(JoinPath(folder, name + ".DAT"));
  const bool isBegun = file.exists() && file.size() == 0; // on a full disk
  if (!isBegun)
    RepairIfDamaged(folder, name); // the repair of an event does not reach its logs
  if (isBegun || !TableExists(folder, name))
    CreateDB(folder, name);
  else if (!name.startsWith("FinishLog"))
    UpdateLogDB(folder, name);
}

// A log that an older version wrote gets the current layout the first time it is used.
void TOLWKDaten::UpdateLogDB(const QString &folder, const QString &name) const
{
  const QString newField = name.startsWith("PunchLog") ? "opTyp" : "TbNr";
  const TFields fields = ReadTableDef(folder, name).Fields;
  if (std::any_of(fields.begin(), fields.end(), [&](const TFieldDef &field) { return field.Name == newField; }))
    return;
  const TWKTable &table = FindTable(name);
  TBatch batch(folder);
  ::RebuildTable(folder, {name, table.Fields, table.Indexes}, DBLocaleId, [&](TTable &log) { InitRec(log, name); });
  TTable log(folder, name);
  for (OpenDBTable(log); !log.Eof(); log.Next()) {
    log.Edit();
    log.Set(newField, newField == "TbNr" ? 1 : log.Int("ChipStempelP") == FinishPNr ? 9 : 0);
    log.Post();
  }
  batch.Commit();
}

// --- reserved records

namespace {

// Makes sure that the record with this number exists, under the first of the names that is free.
void CheckReserved(TTable &table, const QString &numberField, int number, const QString &nameField,
                   const QStringList &names, const std::function<void()> &initRecord)
{
  if (table.Locate(numberField, number))
    return;
  const auto name = std::find_if(names.begin(), names.end(), [&](const QString &candidate) {
    return !table.Locate(nameField, candidate, loCaseInsensitive);
  });
  if (name == names.end())
    return;
  table.Append();
  initRecord();
  table.Set(numberField, number);
  table.Set(nameField, *name);
  table.Post();
}

} // namespace

void TOLWKDaten::CheckBckClub(TTable &club) const
{
  CheckReserved(club, "ClubNr", BckChipClubNr, "Ort", {"Additional Chip", "Additional Chip01"},
                [&] { InitClubRec(club); });
}

void TOLWKDaten::CheckReserveKat(TTable &kat) const
{
  CheckReserved(kat, "KatNr", ReserveKatNr, "KatKurz", {"Res", "Res01"}, [&] {
    InitKatRec(kat);
    kat.Set("KatLang", MLTranslate("Reserve"));
  });
}

// --- insurance codes

static const QStringList InsCodeFields{"WKInsCodeList", "WKLastInsCode"};

void TOLWKDaten::WriteInsCodes()
{
  WriteCfgFields(InsCodeFields);
}

void TOLWKDaten::ReadInsCodes()
{
  ReadCfgFields(InsCodeFields);
}

// --- clubs from the archive

bool TOLWKDaten::InsertClubFromArchiv(bool useArchivClubNr, TTable &club, bool silent, TTable &arAdress, TTable &arClub,
                                      TTable &adress) const
{
  try {
    TBatch batch(aktWKVerz);
    club.Append();
    InitClubRec(club);
    CopyFieldsByName(arClub, club);
    if (!useArchivClubNr)
      club.Set("ClubNr", GetNextClubNr(club));
    for (const QString field : {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"}) {
      if (arClub.IsNull(field) || !arAdress.Locate("IdNr", arClub.Value(field))) {
        club.Clear(field);
        continue;
      }
      adress.Append();
      InitAdressRec(adress);
      CopyFieldsByName(arAdress, adress);
      SetNewIdNr(adress);
      adress.Post();
      club.Set(field, adress.Int("IdNr"));
    }
    club.Post();
    batch.Commit();
    return true;
  } catch (const EDatabaseError &) {
    club.Cancel();
    adress.Cancel();
  }
  if (!silent)
    FehlerDlg(nullptr, MLTranslate("Verein kann nicht eingefuegt werden") + ":\r\n" +
                           GetClubStr(arClub.Value("ClubNr"), arClub, true));
  return false;
}
