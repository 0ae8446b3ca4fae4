#include "eventdb/event/OLLookups.h"

#include "eventdb/event/OLWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/Allgemein.h"

namespace {

constexpr char Unknown[] = "???";

QString Lookup(const QVariant &number, TTable &table, const QString &keyField, const std::function<QString()> &text)
{
  if (number.isNull() || number.toInt() < 0)
    return {};
  try {
    return table.Locate(keyField, number) ? text() : Unknown;
  } catch (const EDatabaseError &) {
    return Unknown;
  }
}

bool LocateOrtAbk(TTable &club, const QStringList &abkWords, const QStringList &ortWords)
{
  return club.Locate("Ort;Abk", QVariantList{ortWords.join(' '), abkWords.join(' ')}, loCaseInsensitive);
}

// The highest number below the limit + 1, or the next free one when that is the limit.
int NextNumberBelow(const TTable &table, int limit)
{
  TTable numbers;
  CopyTableSettings(table, numbers);
  numbers.SetIndexName({});
  OpenDBTable(numbers);
  int position = numbers.FindNearest(limit) ? numbers.Position() : numbers.RecordCount();
  int number = 0;
  while (--position >= 0 && (number = numbers.ValueAt(position, 0).toInt()) == limit - 1)
    --limit;
  return position < 0 ? 1 : qMax(1, number + 1);
}

} // namespace

QString GetClubStr(const QVariant &clubNr, TTable &club, bool abkFirst)
{
  return Lookup(clubNr, club, "ClubNr", [&] {
    return abkFirst ? FormatClubAbkOrt(club.Str("Ort"), club.Str("Abk"))
                    : FormatClubOrtAbk(club.Str("Ort"), club.Str("Abk"));
  });
}

QString FormatClubAbkOrt(const QString &ort, const QString &abk)
{
  return abk.isEmpty() ? ort : abk + " " + ort;
}

QString FormatClubOrtAbk(const QString &ort, const QString &abk)
{
  return abk.isEmpty() ? ort : ort + ", " + abk;
}

QString GetKatKurzStr(const QVariant &katNr, TTable &kat)
{
  return Lookup(katNr, kat, "KatNr", [&] { return kat.Str("KatKurz"); });
}

QString GetKatLangStr(const QVariant &katNr, TTable &kat)
{
  return Lookup(katNr, kat, "KatNr", [&] { return kat.Str("KatLang"); });
}

QString GetKatTypName(const QVariant &katTyp, TTable &katTypen)
{
  return Lookup(katTyp, katTypen, "IdNr", [&] { return katTypen.Str("Name"); });
}

QStringList GetKatTypNamen(TTable &katTypen)
{
  constexpr int MostTypes = 1000; // whatever a file from elsewhere says
  QStringList names;
  for (katTypen.First(); !katTypen.Eof(); katTypen.Next()) {
    while (names.size() < std::clamp(katTypen.Int("IdNr"), 1, MostTypes) - 1)
      names += "???";
    names += katTypen.Str("Name");
  }
  return names;
}

QString GetAdressStr(const QVariant &adressNr, TTable &adress, bool withName)
{
  try {
    return !adressNr.isNull() && adress.Locate("IdNr", adressNr) ? FormatAdressStr(adress, withName) : QString();
  } catch (const EDatabaseError &) {
    return Unknown;
  }
}

QString FormatAdressStr(const TTable &adress, bool withName)
{
  QStringList parts;
  try {
    for (const QString field : {"Name", "Vorname", "EMail", "Strasse", "Zus", "PLZ", "Ort"})
      parts += adress.Str(field);
  } catch (const EDatabaseError &) {
    return Unknown;
  }
  return parts.mid(withName ? 0 : 2).join(", ");
}

bool LocateClub(const QString &ort, const QString &abk, TTable &club)
{
  if (LocateOrtAbk(club, {abk}, {ort}) || club.Locate("Ort", FormatClubAbkOrt(ort, abk), loCaseInsensitive))
    return true;
  if (!abk.isEmpty())
    return false;
  QStringList words;
  for (const QString &word : SplitQuoted(ort, ' '))
    if (!word.isEmpty())
      words += DequoteStr(word, '"');
  for (int ortWords = 1; ortWords <= 2; ++ortWords)
    if (words.size() > ortWords && LocateOrtAbk(club, words.mid(0, words.size() - ortWords), words.last(ortWords)))
      return true;
  return false;
}

bool IsClubUnique(TTable &club, const QString &ort, const QString &abk, bool isNew)
{
  if (ort.isEmpty() && abk.isEmpty())
    return false;
  TTable found;
  CopyTableSettings(club, found);
  OpenDBTable(found);
  return !LocateClub(ort, abk, found) || (!isNew && found.RowId() == club.RowId());
}

bool IsClubFieldUnique(TTable &club, const QString &ort, const QString &abk)
{
  return IsClubUnique(club, ort, abk, club.State() == TTableState::Insert);
}

static bool IsArchivTabelle(const TTable &table)
{
  return table.TableName().startsWith("Ar");
}

int GetNextKatNr(TTable &kat)
{
  return IsArchivTabelle(kat) ? GetNextIdNr(kat) : NextNumberBelow(kat, ReserveKatNr);
}

int GetNextClubNr(TTable &club)
{
  return IsArchivTabelle(club) ? GetNextIdNr(club) : NextNumberBelow(club, BckChipClubNr);
}
