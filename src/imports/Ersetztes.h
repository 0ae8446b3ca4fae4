#pragma once
// What a list has replaced in the entries that were there already. Its protocol tells each such value: the organiser,
// or another list, may have known better.

#include "imports/Import.h"

class TErsetztes
{
public:
  TErsetztes();
  void Merke(const TWKCursor &teiln); // the entry in edit, before it is stored
  void Merke(const MLText &titel, const QString &bisher, const QString &neu, const QString &laeufer);
  void Schreibe(TImportProtokoll &protokoll) const;

private:
  struct TSpalte {
    QString Feld;
    int Etappe = 0; // 0: the same in all
    QString Titel;
  };
  struct TTitel {
    QString Text;
    bool IstGruppe = true;              // more than a few are counted
    QMap<QString, QStringList> Laeufer; // by "old -> new"
  };
  QHash<int, QString> FTeams; // before the import: a team goes with its last member
  QList<TSpalte> FSpalten;
  QList<TTitel> FTitel; // in the order of the protocol
};
