#pragma once

#include "platform/grid/Grid.h"
#include "platform/tables/Table.h"
#include "shell/events/DatenArt.h"

// The events or archives below a root folder, one to choose.
class TWKListeGrid : public TGrid
{
  Q_OBJECT
public:
  using TGrid::TGrid;
  TGridView *BuildView(const QString &name, TDatenArt art);
  void ReadList(const QString &root, TDatenArt art, const QString &focusedFolder = {}); // else the last is focused
  bool MitBeschaedigten = false; // also those of which nothing but the folder is known

  bool IsEmpty() const { return WKListDB.RecordCount() == 0; }
  QString Bez() const { return WKListDB.Str("WKBez"); } // of the focused row
  QString Ordner() const { return WKListDB.Str("WKOrdner"); }
  QSize sizeHint() const override { return {640, 240}; }

private:
  TTable WKListDB;
};
