#include "reports/list/GeaenderteKategorien.h"

#include "platform/files/IniFile.h"

#include <utility>

namespace {
constexpr char EventSection[] = "Automatic", Classes[] = "Automatic_Classes";
}

void TGeaenderteKategorien::Read(const QString &iniFileName, const QString &eventFolder, int etappe)
{
  FIniFileName = iniFileName;
  FEventFolder = eventFolder;
  FEtappe = etappe;
  FCounts.clear();
  const TIniFile ini(iniFileName);
  if (ini.ReadString(EventSection, "Event", eventFolder).compare(eventFolder, Qt::CaseInsensitive) != 0 ||
      ini.ReadInteger(EventSection, "EventStage", 1) != etappe)
    return;
  for (const QString &key : ini.Keys(Classes)) {
    const QStringList counts = ini.ReadString(Classes, key).split(',');
    FCounts[key.toInt()] = {counts.value(0).toInt(), counts.value(1).toInt()};
  }
}

bool TGeaenderteKategorien::Update(int katNr, int gewertet, int ohneWertung)
{
  const std::pair counts{gewertet, ohneWertung};
  return std::exchange(FCounts[katNr], counts) != counts;
}

void TGeaenderteKategorien::Write() const
{
  TIniFile ini(FIniFileName);
  ini.WriteString(EventSection, "Event", FEventFolder);
  ini.WriteInteger(EventSection, "EventStage", FEtappe);
  ini.EraseSection(Classes);
  for (auto kat = FCounts.cbegin(); kat != FCounts.cend(); ++kat)
    ini.WriteString(Classes, QString::number(kat.key()), QString("%1,%2,").arg(kat->first).arg(kat->second));
  ini.Save();
}
