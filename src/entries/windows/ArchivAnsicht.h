#pragma once
// What every grid of the archive's runners can do: in a very large archive it shows them in the order of an index, so
// that it opens at once, and searches by that index.

#include "foundation/controls/Build.h"
#include "foundation/controls/Choice.h"
#include "platform/tables/Table.h"

class TGridView;

class TArchivAnsicht : public QObject
{
  Q_OBJECT
public:
  TArchivAnsicht(TGridView &view, TTable &arKat, TTable &arClub); // belongs to the view
  void BuildSettings(TBuild &box);

  void BeforeOpen(); // the tables
  void AfterOpen();
  void Empfehlen();                                 // the mode that fits the number of runners
  bool Suchen(const QString &text, bool fromStart); // false when nobody begins with it

  TVNCheckbox *fld_ArchivQuickLoad;

signals:
  void ModusChanged(); // the tables are open and must be opened again

private:
  bool IsOffen() const;

  TGridView &View;
  TTable &ArKat, &ArClub;
};
