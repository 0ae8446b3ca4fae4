#pragma once
// One kind of report line as a strip: a title, and for each shown column its name, its printed caption and an example,
// drawn as the printer draws them. A border is dragged to resize a column, its name to move it.

#include "reports/editors/ReportLineColumns.h"
#include "reports/editors/VNLayoutControls.h"

#include <QWidget>
#include <array>

class TVNButton;

class TVNReportLineEditor : public QWidget
{
  Q_OBJECT
public:
  enum TRow { NameRow, CaptionRow, DemoRow, RowCount };

  TVNReportLineEditor(const TReportLineColumns &line, const QString &title, bool editErlaubt);

  TReportLineColumns Line;
  const QString Title;
  void Refresh(const TFont &defaultFont, int druckBreite, bool isActive); // after every change
  QRect CellRect(int index, TRow row) const;

signals:
  void Geaendert();
  void Activated();
  void ShowColumnsMenu(const QPoint &globalPos);
  void ShowLayoutMenu(const QPoint &globalPos); // for the column that was clicked last

protected:
  void paintEvent(QPaintEvent *) override;
  void mousePressEvent(QMouseEvent *event) override;
  void mouseMoveEvent(QMouseEvent *event) override;
  void mouseReleaseEvent(QMouseEvent *event) override;

private:
  enum TDrag { None, Sizing, Moving };
  int ToPixel(int tenths) const;
  int ColumnAt(int x) const;             // -1 = none
  int BorderAt(const QPoint &pos) const; // the column whose right edge is there
  int DropColumn() const;
  QString HintAt(const QPoint &pos) const;
  void PaintGrid(QPainter &painter) const;
  void PaintName(QPainter &painter, int index, const QRect &rect) const;
  void PaintTexts(QPainter &painter) const;
  void PaintMove(QPainter &painter) const;

  const bool EditErlaubt;
  const TLayoutZoom FZoom;
  TVNButton *btnColumns;
  TFont FDefaultFont;
  int FDruckBreite = 0, FLineDist = 0;
  bool FIsActive = false;
  std::array<int, RowCount + 1> FRowTop{};
  TDrag FDrag = None;
  int FDragColumn = -1, FPressX = 0, FMouseX = 0, FPressBreite = 0;
};
