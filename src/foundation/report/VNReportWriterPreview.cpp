// How the report writer draws its preview.

#include "foundation/report/ReportCell.h"
#include "foundation/report/VNReportGrid.h"
#include "foundation/report/VNReportWriter.h"

#include <QPainter>
#include <cmath>

// A long name leaves room for the count behind it: "Damen Elite  (5/6)".
static QString WithCount(const TPageCanvas &canvas, const QString &text, double room)
{
  // Two blanks and a bracket mark the count. The last such place is taken, so a bracket earlier in
  // the name stays part of the name; without a count, or with nothing before it, the text is
  // returned whole.
  const qsizetype end = text.lastIndexOf("  (");
  if (end <= 0 || canvas.TextWidth(text) <= room)
    return text;
  const QString count = "..." + text.sliced(end);
  // Letters are taken from the end of the name until it fits: "Damen Elite  (5/6)" may become
  // "Damen...  (5/6)". The count itself is not shortened, even if it is too wide when no letter is
  // left.
  qsizetype letters = end;
  while (letters > 0 && canvas.TextWidth(text.first(letters) + count) > room)
    --letters;
  return text.first(letters) + count;
}

void DrawCell(TPageCanvas &canvas, const TCellPlace &place, const QString &text, const TFont &font, int format,
              TFontStyles style, bool ignoreCodes)
{
  QString rest = text;
  // Takes the codes off the front of the text in any case; ignoreCodes only keeps them from
  // changing the font. A cell that consists of codes alone therefore draws nothing.
  const TFontStyles codes = ExtractStyleCodes(rest);
  if (rest.isEmpty())
    return;
  TFont styled = font;
  styled.Style |= ignoreCodes ? style : style | codes;
  if (!(styled == canvas.Font()))
    canvas.SetFont(styled);
  canvas.DrawText(place.Left, place.Right, place.Baseline, WithCount(canvas, rest, place.Right - place.Left), format);
}

void TVNReportWriter::ConnectPreview()
{
  if (!ReportGrid)
    return;
  // The callbacks hold a plain pointer to this writer, so the grid may call them only while the
  // writer lives.
  ReportGrid->OnGetCellHeight = [this](int row) { return CalcRowHeight(row); };
  ReportGrid->OnCustomDrawCell = [this](QPainter &painter, int row, const QRect &rect) {
    DrawReportLine(painter, row, rect);
  };
  ReportGrid->OnPanelPaint = [this](QPainter &painter, const QRect &rect) { PaintHeader(painter, rect); };
}

// Rounds to whole pixels: 19 at a zoom of 75 percent is 14.25 and gives 14.
int TVNReportWriter::ScaleToScreen(double value) const
{
  return int(std::lrint(value * ZoomFaktor / 100));
}

void TVNReportWriter::CalcSizes()
{
  const TTextMetrics metrics = GetTextMetricsInfo(DefaultFont);
  // EnsureLineWidth only lets the width grow. Starting from -1 allows a narrower layout to shrink
  // the view, and even a width of 0 is passed on to the grid.
  maxZeilenBreite = -1;
  ColW = ScaleToScreen(metrics.AvgCharWidth);
  DefaultRowHeight = ScaleToScreen(metrics.Height);
  int captionLines = 0;
  for (TRptLabelListe &columns : RptLabelListe) {
    columns.SetLineHeight(DefaultFont, ZoomFaktor / 100.0);
    for (int i = 0; i < columns.Count(); ++i) {
      TRptLabel &column = columns.Edit(i);
      column.rgXPos = ScaleToScreen(GetPixelFromMM(column.XPos));
      column.rgBreite = ScaleToScreen(GetPixelFromMM(column.Breite));
    }
    EnsureLineWidth(columns.GetGesamtBreite());
    // Adds 1 for each definition that shows captions. The group headers are left out, exactly as
    // in PaintHeader; both must count alike or the captions do not fit the panel.
    captionLines += &columns != &HeaderLabelListe && columns.HeaderAusgeben;
  }
  // The width of log lines is only estimated, as letters times the average width of a letter,
  // which spares measuring every line.
  int longestLog = 0;
  for (const TReportZeile &line : ZeilenListe)
    if (line.zTyp == ztLog)
      longestLog = std::max(longestLog, int(line.Text().size()));
  EnsureLineWidth(longestLog * ColW);
  if (!ReportGrid)
    return;
  // A quarter of a row stands above and below the captions: with a row height of 19 and two
  // caption lines, 2 * 4 + 2 * 19 = 46 pixels. PaintHeader starts with the same quarter.
  ReportGrid->SetHeaderHeight(captionLines ? 2 * (DefaultRowHeight / 4) + captionLines * DefaultRowHeight : 0);
  ReportGrid->SetRowCount(ReportGrid->RowCount());
}

void TVNReportWriter::EnsureLineWidth(int width)
{
  if (width <= maxZeilenBreite)
    return;
  maxZeilenBreite = width;
  if (ReportGrid)
    ReportGrid->SetLineWidth(maxZeilenBreite + 4 * ColW);
}

int TVNReportWriter::CalcRowHeight(int index) const
{
  if (index < 0 || index >= ZeilenListe.size())
    return 0;
  const TReportZeile &line = ZeilenListe[index];
  const int lineH = LabelListeOf(line).LineH;
  // Without a shown column a definition has no height, but a text across the line still needs one.
  const int logH = lineH > 0 ? lineH : DefaultRowHeight;
  // Blank lines and rules take half a row, 9 pixels for a height of 19. Page breaks and the reset
  // of the page number end in the default branch with 0, so they occupy a row of the grid but no
  // space on the screen.
  switch (line.zTyp) {
  case ztLeer:
  case ztStrich:
    return logH / 2;
  case ztLog:
    return logH;
  default:
    return line.zTyp == ztHeader || line.IsList() ? lineH : 0;
  }
}

void TVNReportWriter::DrawReportLine(QPainter &painter, int index, const QRect &rect) const
{
  painter.fillRect(rect, Qt::white);
  if (index < 0 || index >= ZeilenListe.size())
    return;
  const TReportZeile &line = ZeilenListe[index];
  TPageCanvas canvas(&painter, 0.96 * ZoomFaktor);
  const double left = rect.left() + ColW, bottom = rect.top() + rect.height();
  if (line.zTyp == ztStrich) {
    const double y = rect.top() + rect.height() / 2 + 0.5;
    canvas.DrawLine({double(rect.left()), y}, {double(rect.right()), y}, 1, Qt::black, Qt::DotLine);
    return;
  }
  const TRptLabelListe &columns = LabelListeOf(line);
  if (line.zTyp == ztLog) {
    // A log line has no column of its own and borrows the font of the first column of its
    // definition.
    const TFont font = columns.IsEmpty() ? DefaultFont : columns[0].Font.value_or(DefaultFont);
    const int descent = std::max(columns.LineDist, ScaleToScreen(GetTextMetricsInfo(font).Descent));
    DrawCell(canvas, {left, double(rect.right()), bottom - descent}, line.Text(), font, tfLeft);
    return;
  }
  if (line.zTyp != ztHeader && !line.IsList())
    return;
  // A line may have fewer cells than there are columns, or more, so the shorter of the two ends
  // the loop.
  for (int i = 0; i < std::min(columns.Count(), int(line.Zeilentext.size())); ++i) {
    const TRptLabel &column = columns[i];
    if (!column.ShowField || column.rgXPos < 0)
      continue;
    const TCellPlace place = GetCellPlace(left, bottom, columns.LineDist, column.rgXPos, column.rgBreite, ColW);
    if (place.Right > 0 && place.Left < painter.viewport().right()) // a list of split times is many screens wide
      DrawCell(canvas, place, line.Zeilentext[i], column.Font.value_or(DefaultFont), column.Format);
  }
}

void TVNReportWriter::PaintHeader(QPainter &painter, const QRect &rect) const
{
  TPageCanvas canvas(&painter, 0.96 * ZoomFaktor);
  TFont font = DefaultFont;
  font.Color = Qt::blue;
  const int descent = ScaleToScreen(GetTextMetricsInfo(DefaultFont).Descent);
  // Each caption line moves the bottom edge down by one row. The left edge and the pixel positions
  // are those of DrawReportLine, which keeps the captions above their cells.
  int bottom = rect.top() + DefaultRowHeight / 4;
  for (const TRptLabelListe &columns : RptLabelListe) {
    if (&columns == &HeaderLabelListe || !columns.HeaderAusgeben)
      continue;
    bottom += DefaultRowHeight;
    for (const TRptLabel &column : columns)
      if (column.ShowField && column.rgXPos >= 0)
        DrawCell(canvas, GetCellPlace(rect.left() + ColW, bottom, descent, column.rgXPos, column.rgBreite, ColW),
                 column.Caption, font, column.Format);
  }
}
