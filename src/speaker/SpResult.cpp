/*
 * Stores the chosen controls of a class as one line of text in an ini file of the event folder,
 * with one section per stage, and reads them back. Reading matches the stored names against the
 * current controls of the class, so a control that is gone drops out.
 */
#include "speaker/SpResult.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"

static QString SpResultIni()
{
  return JoinPath(WKDaten->aktWKVerz, "SpResult.ini");
}

static QString SpResultSection(int etappe)
{
  return "Radio  E" + QString::number(etappe);
}

TKatPosten ReadSpResult(int katNr, int etappe, TTable &spKat)
{
  const QList<TFunkposten> alle = GetFunkposten(katNr, spKat);
  QStringList teile = TIniFile(SpResultIni())
                          .ReadString(SpResultSection(etappe), QString::number(katNr))
                          .split(';', Qt::SkipEmptyParts);
  TKatPosten kat;
  bool isZahl = false;
  const int sortIndex = teile.value(1).toInt(&isZahl);
  for (qsizetype i = 2; isZahl && i < teile.size(); ++i) {
    const auto posten = std::ranges::find_if(alle, [&](const TFunkposten &p) { return p.Bezeichnung() == teile[i]; });
    if (posten != alle.end())
      kat.Posten += *posten;
    // In "1;2;A;B;C;" the class is ranked at B. If A is gone, B moves up and SortIndex becomes 1;
    // if B itself is gone, the first remaining control ranks.
    if (i - 1 == sortIndex) // its own control may be gone
      kat.SortIndex = posten == alle.end() ? 1 : int(kat.Posten.size());
  }
  if (kat.Posten.isEmpty())
    return {.Posten = alle.first(qMin<qsizetype>(alle.size(), TKatPosten::MaxAnz))};
  kat.Gewaehlt = teile[0] != "0";
  return kat;
}

void WriteSpResult(const QHash<int, TKatPosten> &kategorien, int etappe)
{
  TIniFile ini(SpResultIni());
  const QString section = SpResultSection(etappe);
  // A class without controls is left out below, and so reads as the default later.
  ini.EraseSection(section);
  for (const auto &[katNr, kat] : kategorien.asKeyValueRange()) {
    if (kat.Posten.isEmpty())
      continue;
    QString text = QString("%1;%2;").arg(int(kat.Gewaehlt)).arg(kat.SortIndex);
    for (const TFunkposten &posten : kat.Posten)
      text += posten.Bezeichnung() + ';';
    ini.WriteString(section, QString::number(katNr), text);
  }
  ini.Save();
}
