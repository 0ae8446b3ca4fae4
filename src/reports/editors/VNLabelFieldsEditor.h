#pragma once
// A label or page on which the user selects, moves and resizes items. They are drawn as the printer draws them, and
// always stand on whole millimetres.

#include "reports/editors/LabelItems.h"
#include "reports/editors/VNLayoutControls.h"

#include <QMarginsF>
#include <QWidget>

class TPageCanvas;

class TVNLabelFieldsEditor : public QWidget
{
  Q_OBJECT
public:
  TVNLabelFieldsEditor(TLabelItems &items, const TLayoutZoom &zoom);
  void Refresh(); // after a change of the items, their area or the zoom
  QRect RectOf(const TLabelItem &item) const;
  QMarginsF MarginsMM;                                  // of a page, shown as lines
  std::function<void(TPageCanvas &canvas)> OnPaintPage; // what is printed over the pictures, in tenths of a millimetre

signals:
  void Geaendert();
  void SelectionChanged();
  void ShowLayoutMenu(); // for the lead item

protected:
  void paintEvent(QPaintEvent *) override;
  void mousePressEvent(QMouseEvent *event) override;
  void mouseMoveEvent(QMouseEvent *event) override;
  void mouseReleaseEvent(QMouseEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;

private:
  enum TDragStyle { dsNone, dsMove, dsSizeLeft, dsSizeRight, dsSelect };
  bool IsOnLetters(const TLabelItem &item, int x) const;
  TLabelItem *ItemAt(const QPoint &pos) const;
  TDragStyle DragStyleAt(const QPoint &pos) const;
  void DragTo(const QPoint &pos);
  void PaintItem(QPainter &painter, const TLabelItem &item) const;
  void PaintSelection(QPainter &painter) const;

  TLabelItems &FItems;
  const TLayoutZoom &FZoom;
  TDragStyle FDragStyle = dsNone;
  QPoint FPress, FMouse;
  TLabelFeld FAtPress;    // the lead item
  QRectF FRectAtPress;    // in millimetres
  bool FKeepsTop = false; // a picture that is dragged at a lower corner
};
