#pragma once
// A line of a report as the layout describes it: its columns in the order of the cells, which has nothing to do with
// where they stand on the line.
//
//     TRptZeile line = columns.InitRptZeile();
//     columns.WriteRptColumn(line, "Meier", fidName);
//     columns.WriteRptColumn(line, "12:03", fidPosten, 7); // the seventh of a series

#include "foundation/report/RptLabel.h"

#include <QHash>
#include <QSet>
#include <QStringList>

using TRptZeile = QStringList; // one text for each column

// Lengths of layouts are in tenths of a millimetre; a pixel is 1/96 inch, whatever the screen.
int GetPixelFromMM(int tenths);

class TRptLabelListe
{
public:
  // --- the line itself
  QString Name;
  bool HeaderAusgeben = false;     // captions are printed above lines of this kind
  QString SerienSpalten;           // field numbers of series, each followed by ","
  int LineH = 0, LineDist = 0;     // height and descent in the preview
  int prLineH = 0, prLineDist = 0; // on paper, in tenths of a millimetre

  // --- its columns
  int Count() const { return FColumns.size(); }
  bool IsEmpty() const { return FColumns.isEmpty(); }
  const TRptLabel &operator[](int index) const { return FColumns[index]; }
  QList<TRptLabel>::const_iterator begin() const { return FColumns.cbegin(); }
  QList<TRptLabel>::const_iterator end() const { return FColumns.cend(); }
  TRptLabel &Edit(int index);
  void Add(const TRptLabel &column);
  void Clear();
  void ClearSerienSpalten() { SerienSpalten.clear(); }
  void ApplySerienSpalten(); // after reading: numbers the series and sets all captions
  void CalculateXPos();      // closes the gaps between the shown columns

  // --- measures
  int GetGesamtBreite() const;                 // in the preview
  int GetPrinterGesamtBreite() const;          // in tenths of a millimetre
  int GetSpaltenAnz(const TFont &defaultFont); // in characters, after counting those of each column
  void SetLineHeight(const TFont &defaultFont, double zoom);
  void SetPrinterLineHeight(const TFont &defaultFont);
  bool IsVisible() const; // some column is shown

  // --- cells. An index above 0 means the member of a series, 0 the first column of the field. What the layout does not
  // have is dropped.
  TRptZeile InitRptZeile() const;
  int GetRptColumnIndex(int feldId, int index = 0) const; // -1 when there is none
  QString GetRptColumnText(const TRptZeile &line, int feldId, int index = 0) const;
  bool WriteRptColumn(TRptZeile &line, const QString &text, int feldId, int index = 0) const; // always true
  // Fields that a list wrote and no column shows, not even a hidden one: its shipped layout lacks them.
  const QSet<int> &FehlendeFelder() const { return FFehlendeFelder; }

  // --- captions that a list changes for one report, unless the user chose his own
  bool UpdateRptColumnHeader(const QString &text, int feldId, int index = 0); // an empty text always clears it
  bool IsDefaultHeader(int feldId, int index = 0) const;

  // --- series
  int GetAnzReihenFelder(int feldId, bool visibleOnly = true) const;

private:
  QList<TRptLabel> FColumns;
  mutable QHash<quint64, int> FIndex; // lists write a thousand cells for each line of a layout
  mutable QSet<int> FFehlendeFelder;
  void BuildIndex() const;
};
