#pragma once
// "Nur geaenderte Kat.": how many results each class had when the automatic report last put it out. The list's settings
// file keeps the counts for one event and stage.

#include <QHash>
#include <QString>

class TGeaenderteKategorien
{
public:
  void Read(const QString &iniFileName, const QString &eventFolder, int etappe);
  bool Update(int katNr, int gewertet, int ohneWertung); // true when the counts are others than before
  void Write() const;

private:
  QString FIniFileName, FEventFolder;
  int FEtappe = 1;
  QHash<int, std::pair<int, int>> FCounts;
};
