/*
 * Declares a painter for a single repaint: the constructor takes the view, its geometry, its rows
 * and the damage, and Paint() then does everything else through the private methods.
 */
#pragma once
// Paints a view: only what lies in the damaged part of the window.

#include "platform/grid/GridGeometry.h"

#include <QPainter>

class TGridPainter
{
public:
  TGridPainter(TGridView &view, const TGridGeometry &geometry, const TGridRows &rows, const QRect &damage);
  void Paint();

private:
  void PaintLines();
  void PaintRow(int line, int row);
  void PaintCell(const QRect &rect, const TGridCellLook &cell);
  void PaintCheckBox(const QRect &rect, const TGridCellLook &cell);
  void PaintGroup(int line, int group);
  void PaintIndicator(int line, int row);
  void PaintHeaders();
  void PaintHeader(const TGridGeometry::TPlace &place);
  void PaintBands();
  void PaintFilterRow();
  void PaintFilterBar();
  void PaintNoData();
  void FillHead(const QRect &rect, bool pressed);
  void SetFont(bool bold, bool italic);
  QString Fitting(const QString &text, int width) const;
  QColor Color(QPalette::ColorRole role) const;

  // The view, geometry and rows are only borrowed and must outlive the painter.
  TGridView &FView;
  const TGridGeometry &FPlaces;
  const TGridRows &FRows;
  // In viewport coordinates, like the places from the geometry.
  QRect FDamage;
  QPainter FPainter;
};
