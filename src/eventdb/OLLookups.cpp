#include "eventdb/OLLookups.h"

#include "eventdb/DBTable.h"
#include "eventdb/OLWKDaten.h"
#include "foundation/Allgemein.h"
#include "foundation/MessageDlg.h"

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

int GetNextKatNr(TTable &kat)
{
  return NextNumberBelow(kat, ReserveKatNr);
}

int GetNextClubNr(TTable &club)
{
  return NextNumberBelow(club, BckChipClubNr);
}

bool CheckArchivSchnellOeffnen(QWidget *owner, int teilnAnz, bool schnell)
{
  constexpr int large = 20000;
  if (schnell == (teilnAnz >= large))
    return true;
  return !FrageDlg(owner, MLTranslate("Anzahl Teilnehmer im Archiv") + ": " + QString::number(teilnAnz),
                   schnell ? "Es wird empfohlen, fuer dieses Archiv die Option Schnell oeffnen zu deaktivieren.\\\\n"
                             "Option anpassen?"
                           : "Es wird empfohlen, fuer dieses Archiv die Option Schnell oeffnen zu aktivieren.\\\\n"
                             "Option anpassen?");
}

namespace {

// Goes to the first runner of the class or club whose name is nearest to the text.
void FindByName(const QString &text, TTable &arTeiln, TTable &names, const QString &nameIndex, const QString &keyField)
{
  const QString formerIndex = names.IndexName();
  names.SetIndexName(nameIndex);
  names.FindNearest(text);
  arTeiln.Locate(keyField, names.Value(keyField));
  names.SetIndexName(formerIndex);
}

} // namespace

void ArchivTeilnFindNearest(const QString &text, TTable &arTeiln, TTable &arKat, TTable &arClub)
{
  const QString index = arTeiln.IndexName();
  if (index == "Name" || index == "DBIdNr")
    arTeiln.FindNearest(text);
  else if (index == "KatNr")
    FindByName(text, arTeiln, arKat, "KatKurz", "KatNr");
  else if (index == "ClubNr")
    FindByName(text, arTeiln, arClub, "OrtAbk", "ClubNr");
  else if (index.isEmpty() || index == "ChipNr" || index == "ChipNrEmit") {
    bool isNumber = false;
    if (const int number = text.toInt(&isNumber); isNumber)
      arTeiln.FindNearest(number);
  }
}
