/*
 * Holds the columns of one report line, places and measures them, and finds the cell that belongs
 * to a field. Once the columns are added, ApplySerienSpalten numbers the series and sets the
 * captions. Cells are then read and written by field and series number through FIndex, which is
 * built at the first lookup and cleared when columns are added, removed or handed out for editing.
 */
#include "foundation/report/RptLabelListe.h"

#include <cmath>
#include <numeric>

// --- columns

TRptLabel &TRptLabelListe::Edit(int index)
{
  // The index is cleared now, not when the caller changes something. A field or series number
  // changed through a kept reference after the next lookup would go unnoticed.
  FIndex.clear();
  return FColumns[index];
}

void TRptLabelListe::Add(const TRptLabel &column)
{
  FIndex.clear();
  FColumns.append(column);
}

void TRptLabelListe::Clear()
{
  FIndex.clear();
  FColumns.clear();
  FFehlendeFelder.clear();
}

void TRptLabelListe::ApplySerienSpalten()
{
  FIndex.clear();
  // The comma after the last number leaves an empty part, which is skipped. The captions come
  // after the splitting because they depend on the series number.
  for (const QString &field : SerienSpalten.split(',', Qt::SkipEmptyParts)) {
    bool isNumber = false;
    const int feldId = field.trimmed().toInt(&isNumber);
    if (!isNumber)
      break;
    for (TRptLabel &column : FColumns)
      if (column.FeldId == feldId)
        column.SplitSerienText();
  }
  for (TRptLabel &column : FColumns)
    column.Caption = column.GetDisplayText();
}

void TRptLabelListe::CalculateXPos()
{
  std::vector<int> order(FColumns.size());
  std::iota(order.begin(), order.end(), 0);
  // Only the places change; the columns keep their order in the list, because the cells of a line
  // follow it.
  std::stable_sort(order.begin(), order.end(), [&](int a, int b) { return FColumns[a].XPos < FColumns[b].XPos; });
  int position = 0, previous = -1;
  for (const int i : order) {
    TRptLabel &column = FColumns[i];
    // A hidden column takes no room but keeps its rank for the next sorting. With A shown and 100
    // wide, B hidden and C shown, the places become 0, 1 and 100.
    column.XPos = column.ShowField ? position : previous + 1;
    if (column.ShowField)
      position += column.Breite;
    previous = column.XPos;
  }
}

// --- measures

int GetPixelFromMM(int tenths)
{
  // 254 tenths of a millimetre are one inch, or 96 pixels; 100 tenths give 37.8 and so 38.
  return int(std::lrint(tenths * 96 / 254.0));
}

int TRptLabelListe::GetGesamtBreite() const
{
  int width = 0;
  for (const TRptLabel &column : FColumns)
    if (column.ShowField)
      width = std::max(width, column.rgXPos + column.rgBreite);
  return width;
}

int TRptLabelListe::GetPrinterGesamtBreite() const
{
  int width = 0;
  for (const TRptLabel &column : FColumns)
    if (column.ShowField)
      width = std::max(width, column.XPos + column.Breite);
  return width;
}

int TRptLabelListe::GetSpaltenAnz(const TFont &defaultFont)
{
  int count = 0;
  for (TRptLabel &column : FColumns) {
    const int charWidth = GetTextMetricsInfo(column.Font.value_or(defaultFont)).AvgCharWidth;
    // Hidden columns get their width in characters as well, but do not count in the sum. The lower
    // bound of 1 prevents a division by zero.
    column.AnzSpalten = int(std::lrint(GetPixelFromMM(column.Breite) / std::max(1.0, double(charWidth))));
    if (column.ShowField)
      count += column.AnzSpalten;
  }
  return count;
}

// The largest height and descent of the shown columns; 0 without any.
static void MeasureLine(const TRptLabelListe &columns, const TFont &defaultFont, double unitsPerInch, bool withLeading,
                        int &height, int &descent)
{
  height = descent = 0;
  for (const TRptLabel &column : columns) {
    if (!column.ShowField)
      continue;
    // Height and descent are maxima of their own and may come from different columns, so that
    // texts in several fonts fit on a common baseline.
    const TTextMetrics metrics = GetTextMetricsInfo(column.Font.value_or(defaultFont), unitsPerInch);
    height = std::max(height, metrics.Height + (withLeading ? metrics.ExternalLeading : 0));
    descent = std::max(descent, metrics.Descent);
  }
}

void TRptLabelListe::SetLineHeight(const TFont &defaultFont, double zoom)
{
  MeasureLine(*this, defaultFont, 96 * zoom, false, LineH, LineDist);
}

void TRptLabelListe::SetPrinterLineHeight(const TFont &defaultFont)
{
  // At 254 units per inch the metrics come out in tenths of a millimetre.
  MeasureLine(*this, defaultFont, 254, true, prLineH, prLineDist);
}

bool TRptLabelListe::IsVisible() const
{
  return std::any_of(begin(), end(), [](const TRptLabel &column) { return column.ShowField; });
}

// --- cells

static quint64 ColumnKey(int feldId, int index)
{
  // The field number fills the upper half and the series number the lower one. The cast to 32 bits
  // keeps a negative field number from spilling over, and a column outside any series, with -1,
  // shares the key for index 0.
  return quint64(quint32(feldId)) << 32 | quint32(std::max(0, index));
}

void TRptLabelListe::BuildIndex() const
{
  for (int i = FColumns.size() - 1; i >= 0; --i) { // backwards, so that the first one of a kind stays
    FIndex[ColumnKey(FColumns[i].FeldId, FColumns[i].SerienIndex)] = i;
    FIndex[ColumnKey(FColumns[i].FeldId, 0)] = i;
  }
}

TRptZeile TRptLabelListe::InitRptZeile() const
{
  return TRptZeile(FColumns.size());
}

int TRptLabelListe::GetRptColumnIndex(int feldId, int index) const
{
  if (FIndex.isEmpty())
    BuildIndex();
  return FIndex.value(ColumnKey(feldId, index), -1);
}

QString TRptLabelListe::GetRptColumnText(const TRptZeile &line, int feldId, int index) const
{
  return line.value(GetRptColumnIndex(feldId, index));
}

bool TRptLabelListe::WriteRptColumn(TRptZeile &line, const QString &text, int feldId, int index) const
{
  const int column = GetRptColumnIndex(feldId, index);
  // An unknown field gives -1 and is noted in FFehlendeFelder. A missing member of a series whose
  // field has a column is dropped without a note.
  if (column >= line.size() && !text.isEmpty())
    line.resize(column + 1);
  if (column >= 0 && column < line.size())
    line[column] = text;
  else if (GetRptColumnIndex(feldId) < 0)
    FFehlendeFelder.insert(feldId);
  return true;
}

// --- captions

bool TRptLabelListe::UpdateRptColumnHeader(const QString &text, int feldId, int index)
{
  const int i = GetRptColumnIndex(feldId, index);
  if (i < 0)
    return text.isEmpty();
  TRptLabel &column = FColumns[i];
  // A caption that differs from the column's description counts as the user's own and is kept.
  if (!text.isEmpty() && column.GetDescription() != column.GetDisplayText())
    return false;
  column.Caption = text;
  return true;
}

bool TRptLabelListe::IsDefaultHeader(int feldId, int index) const
{
  const int column = GetRptColumnIndex(feldId, index);
  return column < 0 || FColumns[column].IsDefaultDisplaytext();
}

// --- series

int TRptLabelListe::GetAnzReihenFelder(int feldId, bool visibleOnly) const
{
  return int(std::count_if(begin(), end(), [&](const TRptLabel &column) {
    return column.FeldId == feldId && (column.ShowField || !visibleOnly);
  }));
}
