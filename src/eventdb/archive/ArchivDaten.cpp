#include "eventdb/archive/ArchivDaten.h"

#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/windows/Abort.h"

#include <QDir>

QList<TWKTable> TArchivDaten::Tables() const
{
  using enum TFieldType;
  const TWKTable wkCfg{"WKCfg",
                       TWKTable::Ordner,
                       {{"WKApp", Text, 10}, {"WKDBVersion", Text, 10}, {"WKBez", Text, 60}, {"WKNzDatum", DateTime}}};
  const TWKTable arTeiln{"ArTeiln",
                         TWKTable::Ordner,
                         {{"IdNr", Int32},       {"DBIdNr", Text},      {"IOFIdNr", Text},      {"ClubNr", Int32},
                          {"KatNr", Int32},      {"ChipNr", Int32},     {"ChipNrEmit", Int32},  {"Name", Text, 24},
                          {"Vorname", Text, 16}, {"Jgg", Int16},        {"Maennlich", Boolean}, {"AdressIdNr", Int32},
                          {"Rang", Int32},       {"RangPunkte", Float}, {"Num1", Int32},        {"Num2", Int32},
                          {"Num3", Int32},       {"Text1", Text, 20},   {"Text2", Text, 20},    {"Text3", Text, 20},
                          {"MietChip", Boolean}},
                         {{"", "IdNr", true},
                          {"KatNr", "KatNr"},
                          {"Name", "Name;Vorname", false, true},
                          {"DBIdNr", "DBIdNr"},
                          {"IOFIdNr", "IOFIdNr"},
                          {"ClubNr", "ClubNr"},
                          {"ChipNr", "ChipNr"},
                          {"ChipNrEmit", "ChipNrEmit"}},
                         {{"Maennlich", true}, {"MietChip", false}}};
  const TWKTable arKat{"ArKat",
                       TWKTable::Ordner,
                       {{"KatNr", Int32},
                        {"KatKurz", Text, 12},
                        {"KatLang", Text, 20},
                        {"SortIdNr", Int32},
                        {"KatDoResult", Boolean},
                        {"Startgeld", Currency},
                        {"Startgeld2", Currency},
                        {"AlterVon", Int16},
                        {"AlterBis", Int16},
                        {"Maennlich", Boolean},
                        {"KatTyp1", Int16},
                        {"Num1", Int32},
                        {"Num2", Int32},
                        {"Num3", Int32}},
                       {{"", "KatNr", true}, {"KatKurz", "KatKurz", true, true}},
                       {{"Maennlich", true}, {"KatDoResult", true}}};
  return {wkCfg, arTeiln, AdressTable("ArAdress"), ClubTable("ArClub", true), arKat, KatTypTable("ArKatTyp")};
}

QString TArchivDaten::NameOf(const QString &tableName) const
{
  static const QStringList both{"Adress", "Club", "Kat", "KatTyp", "Teiln"};
  return both.contains(tableName) ? "Ar" + tableName : tableName;
}

void TArchivDaten::CreateNeuesArchiv(const QString &folder) const
{
  CreateTables(folder, 0, {{"WKApp", "AM"}, {"WKDBVersion", aktDBVersion}});
}

MLText TArchivDaten::GetIncompleteDataText() const
{
  return "Archivdaten sind nicht vollstaendig";
}

void TArchivDaten::SetDirectories()
{
  if (aktWKVerz.isEmpty())
    Abort();
  if (!FolderExists(aktWKVerz))
    FehlerDlgAbort(nullptr, MLTranslate("Archiv nicht gefunden") + ": " + aktWKVerz);
}

QList<TCfgField> TArchivDaten::CfgFields()
{
  return {{"WKApp", App}, {"WKDBVersion", DBVersion}, {"WKBez", Bez}, {"WKNzDatum", NzDatum}};
}

// --- older archives

bool TArchivDaten::ConfirmDBUpdate()
{
  return FrageIstOKDlg(nullptr, "Archiv aus frueherer Version",
                       MLTranslate("Die Daten des Archivs stammen aus einer aelteren Version.") + "\r\n" +
                           MLTranslate("Sie werden jetzt in das aktuelle Format konvertiert."));
}

QList<TUrWKDaten::TUpdateStep> TArchivDaten::UpdateSteps()
{
  return {{"V110BE", "V120AA", [] {}},
          {"V120AA", "V120AB", [this] { UpdateKatTypen(InitArKatTypDB); }},
          {"V120AB", "V120AC", [] {}}};
}

std::unique_ptr<TArchivDaten> OpenLastArchiv(bool isNeeded)
{
  std::unique_ptr<TArchivDaten> archiv;
  if (QString &folder = AppCfg->LAstArchivVerz; !folder.isEmpty()) {
    if (isNeeded || TUrWKDaten::CHeckWKApp(folder, "AM", true))
      RunGuarded([&] { archiv = OpenWKDaten<TArchivDaten>(folder); });
    if (!archiv)
      folder.clear();
  }
  return archiv;
}
