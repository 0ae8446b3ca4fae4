#pragma once
// "Nur geaenderte Kat.": what the list showed of each class when the automatic report last put it out. The list's
// settings file keeps a check sum of it for one event and stage.

#include <QHash>
#include <QString>

class TGeaenderteKategorien
{
public:
  void Read(const QString &iniFileName, const QString &eventFolder, int etappe);
  bool Update(int katNr, const QString &gezeigt); // true when it shows something else than before
  void Write() const;

private:
  QString FIniFileName, FEventFolder;
  int FEtappe = 1;
  QHash<int, QString> FSummen;
};
