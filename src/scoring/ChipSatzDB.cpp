// Read-outs in the chip table of a stage and in the log of read-outs. Stored times are those of the card's clock, so
// that a changed zero time holds for the read-outs that are there already.
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"
#include "scoring/ChipSatz.h"

namespace {

constexpr int MaxSaetze = 3; // with 64 punches each
constexpr int InvalidCode = 9999;

// A special punch takes three fields in a row: code, day, time.
struct TStempelFeld {
  const char *CodeFeld;
  TStempelRec TChipSatz::*Stempel;
};
constexpr TStempelFeld StempelFelder[] = {
    {"ChipStartP", &TChipSatz::StartStempel},           {"ChipZielP", &TChipSatz::ZielStempel},
    {"ChipLastPostenP", &TChipSatz::LastPostenStempel}, {"ChipClearP", &TChipSatz::ClearStempel},
    {"ChipCheckP", &TChipSatz::CHeckStempel},
};

int IntOr(const TTable &table, int field, int ifNull)
{
  const int value = table.Int(field);
  return value == 0 && table.IsNull(field) ? ifNull : value;
}

TStempelRec ReadStempelFromDB(const TTable &table, int codeField)
{
  const int code = table.Int(codeField), time = IntOr(table, codeField + 2, KeineZeit);
  return {code >= InvalidCode ? 0 : code, IntOr(table, codeField + 1, -1), time < 0 ? KeineZeit : time};
}

void WriteStempelToDB(TTable &table, int codeField, const TStempelRec &stempel)
{
  table.Set(codeField, stempel.CodeNr > InvalidCode ? 0 : stempel.CodeNr);
  table.Set(codeField + 1, stempel.CodeTag);
  table.Set(codeField + 2, stempel.CodeZeit < 0 ? KeineZeit : stempel.CodeZeit);
}

QString KeyField(const TTable &table)
{
  return table.HasField("RecordIdNr") ? "RecordIdNr" : "IdNr"; // of a log or of a chip table
}

bool LocateSatz(TTable &table, const QVariant &key, int tbNr)
{
  return table.Locate(KeyField(table) + ";TbNr", QVariantList{key, tbNr});
}

} // namespace

bool TChipSatz::ReadFromDB(TTable &table)
{
  Clear();
  bool isFound = false;
  RunDBStep([&] { isFound = ReadSaetze(table); }, table.TableName());
  return isFound;
}

bool TChipSatz::ReadSaetze(TTable &table)
{
  if (!LocateSatz(table, IdNr, 1))
    return false;
  ChipVersion = table.Int("ChipVersion");
  ProdDatum = table.Moment("ProdDatum");
  ChipNr = table.Int("ChipNr");
  LeseZeit = table.Moment("ChipLesezeit");
  ManuellZeit = table.Moment("ChipManzeit");
  WorkCount = table.Int("ChipCnt");
  for (const auto &[field, stempel] : StempelFelder)
    this->*stempel = ReadStempelFromDB(table, table.FieldIndex(field));
  if (IsEmit())
    CHeckStempel = LastPostenStempel;

  const int firstField = table.FieldIndex("ChipStempelP1"), lastField = firstField + 3 * PostenJeSatz;
  Stempel.reserve(PostenJeSatz);
  for (int tbNr = 1; tbNr <= MaxSaetze && (tbNr == 1 || LocateSatz(table, IdNr, tbNr)); ++tbNr) {
    int field = firstField;
    for (; field < lastField && !table.IsNull(field); field += 3)
      AddStempel({table.Int(field), IntOr(table, field + 1, -1), IntOr(table, field + 2, KeineZeit)});
    if (field < lastField)
      break;
  }
  SpecialsFromKarte();
  return true;
}

QList<TStempelRec> TChipSatz::KartenStempel() const
{
  QList<TStempelRec> karte;
  for (const TTeilnStempel &stempel : Stempel)
    karte += ToKarte(stempel);
  return karte;
}

void TChipSatz::SetKartenStempel(const QList<TStempelRec> &karte)
{
  const TStempelRec check = CHeckStempel;
  if (IsEmit()) // see EmitLeseZeit
    CHeckStempel = LastPostenStempel;
  Stempel.clear();
  for (const TStempelRec &stempel : karte)
    AddStempel(stempel);
  CHeckStempel = check;
}

void TChipSatz::WriteToDBOrThrow(TTable &table, bool isLogDB, const std::function<void()> &alsoStore) const
{
  if (FHasLaufzeiten)
    throw std::logic_error("CalcErgStempel before WriteToDB"); // punches off the course would be lost
  if (!isLogDB && IdNr <= 0)
    return;
  const TThrowDBErrors throwing;
  try {
    TBatch batch(table.Folder());
    WriteSaetze(table, isLogDB);
    if (alsoStore)
      alsoStore();
    batch.Commit();
  } catch (...) {
    table.Cancel();
    throw;
  }
}

bool TChipSatz::WriteToDB(TTable &table, bool isLogDB) const
{
  try {
    WriteToDBOrThrow(table, isLogDB);
    return true;
  } catch (const EDatabaseError &error) {
    ShowDatabaseError(error, table.TableName());
  } catch (const TAbort &) { // an event of the table has told what is wrong
  }
  FehlerDlg(nullptr, "Die Stempel auf dem Chip wurden nicht gespeichert.");
  return false;
}

void TChipSatz::WriteSaetze(TTable &table, bool isLogDB) const
{
  if (!isLogDB && LocateSatz(table, IdNr, 1)) {
    table.Edit();
  } else {
    const int recordIdNr = isLogDB ? GetNextIdNr(table) : 0;
    table.Append();
    if (isLogDB)
      table.Set("RecordIdNr", recordIdNr);
    table.Set("IdNr", IdNr);
    table.Set("TbNr", 1);
  }
  table.Set("ChipVersion", ChipVersion);
  table.Set("ProdDatum", ProdDatum.DateTime());
  table.Set("ChipNr", ChipNr);
  table.Set("ChipLesezeit", LeseZeit.DateTime());
  table.Set("ChipManzeit", ManuellZeit.DateTime());
  table.Set("ChipCnt", table.Int("ChipCnt") + 1);
  for (const auto &[field, stempel] : StempelFelder) {
    const bool isCardTime = IsEmit() && stempel == &TChipSatz::LastPostenStempel; // see EmitLeseZeit
    WriteStempelToDB(table, table.FieldIndex(field), isCardTime ? this->*stempel : ToKarte(this->*stempel));
  }
  const QVariant key = table.Value(KeyField(table));

  TTeilnStempelList stempel = Stempel;
  stempel.RemoveFehlende(); // else they were punched when it is read
  if (!IsChip5())
    stempel.removeIf([](const TTeilnStempel &punch) { return punch.CodeNr >= InvalidCode; });
  WriteStempel(table, stempel.mid(0, PostenJeSatz));
  table.Post();
  for (int tbNr = 2; tbNr <= MaxSaetze; ++tbNr) {
    const bool isThere = LocateSatz(table, key, tbNr);
    const auto rest = stempel.mid((tbNr - 1) * PostenJeSatz, PostenJeSatz);
    if (rest.isEmpty()) {
      if (isThere)
        table.Delete();
      continue;
    }
    if (isThere) {
      table.Edit();
    } else {
      table.Append();
      table.Set(KeyField(table), key);
      table.Set("IdNr", IdNr);
      table.Set("TbNr", tbNr);
    }
    table.Set("ChipVersion", ChipVersion);
    table.Set("ChipNr", ChipNr);
    table.Set("ChipLesezeit", LeseZeit.DateTime());
    WriteStempel(table, rest);
    table.Post();
  }
}

void TChipSatz::WriteStempel(TTable &table, const QList<TTeilnStempel> &stempel) const
{
  int field = table.FieldIndex("ChipStempelP1");
  for (int i = 0; i < PostenJeSatz; ++i, field += 3) {
    const bool isUsed = i < stempel.size();
    const TStempelRec karte = isUsed ? ToKarte(stempel[i]) : TStempelRec();
    table.Set(field, isUsed ? QVariant(karte.CodeNr) : QVariant());
    table.Set(field + 1, isUsed && !IsChip5() ? QVariant(karte.CodeTag) : QVariant());
    table.Set(field + 2, karte.CodeZeit);
  }
}
