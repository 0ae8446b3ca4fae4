#pragma once
// Columns of a report, for tests without a layout file:
//
//     AddColumn(Writer.RptLabelListe[1], "Name", fidName, 0, 800);

#include "foundation/report/RptLabelListe.h"

inline void AddColumn(TRptLabelListe &line, const MLText &caption, int feldId, int xPos, int breite,
                      quint8 format = tfLeft, bool showField = true, const std::optional<TFont> &font = {})
{
  TRptLabel column;
  column.OrgText = column.Caption = caption;
  column.FeldId = feldId;
  column.XPos = xPos;
  column.Breite = breite;
  column.Format = format;
  column.ShowField = showField;
  column.Font = font;
  line.Add(column);
}
