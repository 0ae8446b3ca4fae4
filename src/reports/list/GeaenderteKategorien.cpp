/*
 * Keeps an MD5 sum of what each class showed in a settings file, so that a list can tell which
 * classes have changed. Read fills FSummen with the sums of the last turn, Update compares against
 * them and collects the new ones in FNeue, and Write joins both. FSummen stays as read during the
 * turn, so repeated builds are compared with the same state.
 */
#include "reports/list/GeaenderteKategorien.h"

#include "platform/files/IniFile.h"

#include <QCryptographicHash>

namespace {
constexpr char EventSection[] = "Automatic", Classes[] = "Automatic_Classes";
}

void TGeaenderteKategorien::Read(const QString &iniFileName, const QString &eventFolder, int etappe)
{
  FIniFileName = iniFileName;
  FEventFolder = eventFolder;
  FEtappe = etappe;
  FSummen.clear();
  FNeue.clear();
  const TIniFile ini(iniFileName);
  // The sums count for one event and stage; otherwise FSummen stays empty and each class with
  // content counts as changed.
  if (ini.ReadString(EventSection, "Event", eventFolder).compare(eventFolder, Qt::CaseInsensitive) != 0 ||
      ini.ReadInteger(EventSection, "EventStage", 1) != etappe)
    return;
  for (const QString &key : ini.Keys(Classes))
    FSummen[key.toInt()] = ini.ReadString(Classes, key);
}

bool TGeaenderteKategorien::Update(int katNr, const QString &gezeigt)
{
  const QByteArray summe = QCryptographicHash::hash(gezeigt.toUtf8(), QCryptographicHash::Md5).toHex();
  // Empty content gets an empty sum, which equals the default for a class without an entry: a
  // class that was empty before and still is has not changed.
  const QString neu = gezeigt.isEmpty() ? QString() : QString::fromLatin1(summe);
  if (!FNeue.contains(katNr))
    FNeue[katNr] = neu;
  return FSummen.value(katNr) != neu;
}

void TGeaenderteKategorien::Write() const
{
  TIniFile ini(FIniFileName);
  ini.WriteString(EventSection, "Event", FEventFolder);
  ini.WriteInteger(EventSection, "EventStage", FEtappe);
  // Erased first, since a class that has become empty is not written below and its old sum would
  // otherwise survive.
  ini.EraseSection(Classes);
  QHash<int, QString> summen = FSummen;
  summen.insert(FNeue);
  for (auto kat = summen.cbegin(); kat != summen.cend(); ++kat)
    if (!kat->isEmpty())
      ini.WriteString(Classes, QString::number(kat.key()), *kat);
  ini.Save();
}
