#pragma once
// The start boxes of a stage: a column for each box, a row for each time at which somebody starts. What stands in them
// is given as lists of starts:
//
//     TBoxInhalt inhalt;
//     inhalt.Add(kat.Box, {{start, {kat.Nr, "H21  1"}}, ...}); // all starts of a class; it gets a colour
//     Boxen->Show(inhalt);

#include "platform/grid/GridView.h"

#include <QMap>

inline constexpr int MaxBoxen = 99;

struct TBoxStart {
  int Nr = 0;               // of a class, a course or an entry
  QString Text;             // with the name first
  bool HatIntervall = true; // two of them in one cell collide
  int Farbe = 0;
};
using TBoxZelle = QList<TBoxStart>;

struct TBoxInhalt {
  void Add(int box, const QList<std::pair<int, TBoxStart>> &starts);
  QMap<int, QMap<int, TBoxZelle>> Zeiten; // by time and box
  QMap<int, QString> Zusatz;              // by box: what its caption says behind the number
  int Boxen = 1;                          // as many are shown at least

private:
  QHash<int, int> FFarben; // the next one of each box
};

class TBoxGrid : public QObject
{
  Q_OBJECT
public:
  explicit TBoxGrid(TGridView *view);

  // The focus stays at its box and time.
  void Show(const TBoxInhalt &inhalt, bool nurGefuellte = false);
  std::function<QString(int zeit)> OnGetZeit; // the text left of a row
  void SetZeitBreite(int width);

  // --- the focused cell
  int Box() const; // 0 = none
  int Zeit() const;
  const TBoxZelle &Zelle() const { return ZelleOf(Zeit(), Box()); }
  void FocusZelle(int box, int zeit, bool inDieMitte = false);

  int BoxenAnz() const { return int(View->Columns().size()) - 1; }
  void AddBoxen(int anz); // until there are so many

  TGridView *const View;

signals:
  void ZelleChanged();

private:
  const TBoxZelle &ZelleOf(int zeit, int box) const;
  void RemoveBoxen(int anz); // beyond so many
  void DrawCell(TGridCellLook &cell) const;
  void DrawHeader(TGridHeaderLook &header) const;
  void DrawIndicator(TGridIndicatorLook &indicator) const;
  void FocusMoved();

  TBoxInhalt FInhalt;
  QSet<int> FVolle;             // boxes in which starts collide
  std::pair<int, int> FGezeigt; // box and time that were told last
};
