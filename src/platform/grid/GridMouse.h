#pragma once
// What the mouse does in a view: focus and selection, sorting, widths and places of columns, dragging rows.

#include "platform/grid/GridGeometry.h"

#include <QLabel>
#include <QTimer>

class TGridMouse
{
public:
  TGridMouse(TGridView &view, const TGridGeometry &geometry);
  ~TGridMouse();
  void Press(const QMouseEvent &event);
  void Move(const QMouseEvent &event);
  void Release(const QMouseEvent &event);
  void DoubleClick(const QMouseEvent &event);
  void EndDrag(); // without a drop
  bool IsDragging() const { return FAction == TAction::DragRow; }
  const TGridColumn *PressedHeader() const { return FAction == TAction::Header ? FHit.Column : nullptr; }
  QRect DropMark() const { return FDropMark; } // where a dragged header would go

private:
  enum class TAction { None, Header, MoveColumn, ResizeColumn, ResizeBand, Cell, DragRow };
  void PressCell(const QMouseEvent &event);
  void StartDrag();
  void DragTo(const QPoint &global);
  void ScrollTarget();
  void Drop(const QPoint &global);
  struct TDropPlace {
    int Index = -1, Line = 0; // -1 = it stays
    QRect Mark;
  };
  TDropPlace DropPlace(const QPoint &point) const;
  void DropColumn(const QPoint &point);
  void ShowHint(const QString &text, const QPoint &global);
  void Resize(int x);
  void UpdateCursor(const TGridView::THit &hit);

  TGridView &FView;
  const TGridGeometry &FPlaces;
  TAction FAction = TAction::None;
  TGridView::THit FHit; // of the press
  QPoint FStart;
  int FStartWidth = 0;
  QRect FDropMark;
  bool FEditOnRelease = false;
  QPointer<TGridView> FTarget; // that would take the dragged row
  bool FAccepted = false;
  QPoint FPointer;               // of the dragged row, on the screen
  QTimer FScrollTimer;           // while it is held at the first or last row
  std::unique_ptr<QLabel> FHint; // beside the pointer
};
