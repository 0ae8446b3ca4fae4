#pragma once

#include "platform/grid/Grid.h"

// The numbers of the runners whom the operator sees coming, in their order: each of the next times takes the first one.
// They can be dragged to another place, and a right click takes one away.
class TStartNrListe : public TGrid
{
  Q_OBJECT
public:
  explicit TStartNrListe(QWidget *parent = nullptr);

  void Add(int startNr, bool hatZeit); // with a warning for who has a time already
  int First() const;                   // -1 = there is none
  void Remove(int startNr);
  bool Contains(int startNr) const;
  void Clear();
  bool IsEmpty() const { return FView->RowCount() == 0; }
  QSize sizeHint() const override { return {100, 240}; }
  bool IsDragging() const { return FDragged.has_value(); }
  std::function<void()> OnDrag = [] {}; // begins or ends

private:
  void Move(int from, int to);

  TGridView *FView;
  std::optional<int> FDragged;
};
