#pragma once
// What the selection grid of a list offers, as a value. A list takes one of those below and adds what it needs:
//
//     TAuswahl auswahl = TeilnAuswahl();
//     auswahl.Columns += {"Ziel#", "Ziel", 70, GridWKZeit()};
//     auswahl.Filter = "MietChip=true";
//     UseAuswahl(auswahl);
//
// "#" in the name of a table or field, or in the filter, stands for the number of the list's stage.

#include "platform/grid/GridColumn.h"
#include "platform/tables/Table.h"

#include <map>

class TUrWKDaten;

// The other tables that a selection reads; each is opened when it is first asked for.
class TAuswahlDaten
{
public:
  const TUrWKDaten *Daten = nullptr;
  int Etappe = 1;

  QString OfEtappe(QString name) const { return name.replace('#', QString::number(Etappe)); }
  TTable &Table(const QString &name);
  void Refresh();
  void Close() { FTables.clear(); }

private:
  std::map<QString, TTable> FTables;
};

struct TAuswahl {
  QString Tabelle;
  QString Key; // the field that LoadRecord gets, and by which the selection is remembered
  TGridColumns Columns;
  QString Filter;
  std::function<bool(const TTable &record, TAuswahlDaten &daten)> Accept; // what a filter cannot say

  // In place of a table of the event: a list in memory, filled anew with every refresh.
  TTableDef MemDef;
  std::function<void(TTable &list, TAuswahlDaten &daten)> Fill;

  using TText = std::function<QString(const TGridRecord &record, TAuswahlDaten &daten)>;
  QHash<QString, TText> Texte;                 // by column: what it shows in place of its value
  QList<std::pair<QString, QString>> NameCols; // a click on the first of a pair sorts by both
  QString ZeitSpalte;                          // shows times in the format of the window
  MLText NoDataText = "Keine Auswahltabelle vorhanden";

  // The quick selection: the k-th of the names chooses the rows that have k in the field.
  QString SchnellFeld;
  std::function<QStringList()> SchnellNamen;

  TGridColumnDef &Column(const QString &name);
  void RemoveColumn(const QString &name);
};

TAuswahl KatAuswahl();    // without the class of reserve entries
TAuswahl KatTypAuswahl(); // the same with the class types, by which classes can be chosen quickly
TAuswahl BahnAuswahl();   // of the stage
TAuswahl ClubAuswahl();   // without the club of additional chips
TAuswahl AlleClubsAuswahl();
TAuswahl NationAuswahl(); // those of the clubs; the key is the text "Nat"
TAuswahl RegionAuswahl(); // the same
TAuswahl TeilnAuswahl();  // runners and leaders of teams, without reserve entries; sorted by name
