#pragma once
// "Nur geaenderte Kat.": what the list showed of each class when the automatic report last put it out. The list's
// settings file keeps a check sum of it for one event and stage. A turn reads it at its start, and writes it when all
// is out.

#include <QHash>
#include <QString>

class TGeaenderteKategorien
{
public:
  void Read(const QString &iniFileName, const QString &eventFolder, int etappe);
  // True when it shows something else than before this turn. What the turn showed first counts as put out: a later
  // build of it may know more, which is not on all papers.
  bool Update(int katNr, const QString &gezeigt);
  void Write() const;

private:
  QString FIniFileName, FEventFolder;
  int FEtappe = 1;
  QHash<int, QString> FSummen, FNeue;
};
