/*
 * Turns a report into drawn pages for the output classes that derive from it. Print runs DoPrint
 * under a guard; the derived class calls InitPrintout, which measures the font, checks the width
 * and pages the lines, and then DrawPage for the pages it got. Both steps share the sheet, the
 * font measures and the copied lines, so DrawPage depends on an InitPrintout before it. Lengths
 * are tenths of a millimetre, and vertical positions grow downwards from the top of the paper.
 */
#include "reports/output/VNReportPrintBase.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/report/ReportCell.h"
#include "foundation/text/Allgemein.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

#include <cmath>

int TReportSheet::DruckBreite() const
{
  // Rounded, not cut, as a product just below a whole number would lose a tenth. A sheet of 210 mm
  // with margins of 100 and 150 leaves 1850.
  return int(std::lrint(SheetMM.width() * 10)) - LRand - RRand;
}

int TReportSheet::DruckHoehe() const
{
  return int(std::lrint(SheetMM.height() * 10)) - ORand - URand;
}

// The writer is held by reference and must outlive this object. The time is taken once here, so
// the pages of one output agree even if drawing takes long.
TVNReportPrintBase::TVNReportPrintBase(TVNReportWriter &writer, const QString &wkStr, const QString &leftStr,
                                       const QString &rightStr, bool printExtraLine)
    : ReportWriter(writer),
      WKStr(wkStr),
      L2LeftStr(leftStr),
      L2RightStr(rightStr),
      DatumStr(GetNowText()),
      FktStr(MLTranslate(writer.ListTitel)),
      PrintExtraLine2(printExtraLine)
{
}

TVNReportPrintBase::~TVNReportPrintBase() = default;

bool TVNReportPrintBase::Print()
{
  const TWaitCursor wait;
  return RunGuarded([this] { DoPrint(); });
}

// --- before the first page

void TVNReportPrintBase::Measure(const TReportSheet &sheet)
{
  FSheet = sheet;
  // At 254 dots to the inch a dot is a tenth of a millimetre, so the font measures can be added to
  // the margins without conversion.
  const TTextMetrics metrics = GetTextMetricsInfo(ReportWriter.DefaultFont, 254);
  FColW = metrics.AvgCharWidth;
  FWeight = metrics.PenWidth;
  FDefLineDist = metrics.Descent;
  FDefLineH = metrics.Height + metrics.ExternalLeading;
  FLeft = sheet.LRand;
  FRight = sheet.LRand + sheet.DruckBreite();
}

QList<TReportPage> TVNReportPrintBase::InitPrintout(const TReportSheet &sheet, bool seitenTrennen)
{
  Measure(sheet);
  for (TRptLabelListe &columns : ReportWriter.RptLabelListe)
    columns.SetPrinterLineHeight(ReportWriter.DefaultFont);
  CheckWidth();
  FLines = ReportWriter.ZeilenListe; // those that are paged: cards may have come during the question
  return PageReport(ReportWriter, {sheet.DruckHoehe(), FDefLineH, GetHeadHeight(), DoPrintHeader, seitenTrennen});
}

void TVNReportPrintBase::CheckWidth()
{
  // The page header needs room too, so with it even a narrow list asks for 60 average characters:
  // at FColW 20 that is 1200, or 120 mm.
  int width = DoPrintHeader ? 60 * FColW : 0;
  for (const TRptLabelListe &columns : ReportWriter.RptLabelListe)
    width = std::max(width, columns.GetPrinterGesamtBreite());
  // Without ShowBox nobody is asked and the output goes on; DrawPage then clips what lies beyond
  // the right margin.
  if (ShowBox && FSheet.DruckBreite() < width &&
      !FrageDlg(ReportWriter.ReportForm, "Bericht ist zu breit fuer diesen Drucker",
                "Sie sollten den Ausdruck abbrechen und das Berichts-Layout anpassen.\\\\nTrotzdem drucken?"))
    Abort();
}

// --- the page header: a rule, the event, an optional second line, the title, a rule

int TVNReportPrintBase::GetHeadHeight() const
{
  // Must agree with the steps in DrawHead. With FWeight 3, FDefLineH 42 and three lines the height
  // is 139; DrawHead puts the title's bottom at 94 and the second rule at 97, which leaves 42 for
  // the empty line.
  const int lines = PrintExtraLine2 ? 4 : 3; // with an empty one below the second rule
  return 3 * FWeight + 1 + lines * FDefLineH + FWeight;
}

void TVNReportPrintBase::DrawRule(TPageCanvas &canvas, int y) const
{
  canvas.DrawLine({double(FLeft), double(y)}, {double(FRight), double(y)}, FWeight, ReportWriter.DefaultFont.Color);
}

void TVNReportPrintBase::DrawHead(TPageCanvas &canvas, int number) const
{
  const auto drawLine = [&](int bottom, const QString &left, const QString &right) {
    // The bottom is the lower edge of the line, and the text stands above it by the font's
    // descent. The left text gets the room up to one character width before the right one.
    const double baseline = bottom - FDefLineDist;
    const double end = FRight - FColW;
    canvas.DrawText(FLeft + FColW, end - canvas.TextWidth(right) - FColW, baseline, left, tfLeft);
    canvas.DrawText(FLeft + FColW, end, baseline, right, tfRight);
  };
  canvas.SetFont(ReportWriter.DefaultFont);
  DrawRule(canvas, FSheet.ORand + FWeight + 1);
  int bottom = FSheet.ORand + 3 * FWeight + 1 + FDefLineH;
  drawLine(bottom, WKStr, DatumStr);
  // The bottom moves on inside the call, so the title below takes the next line whether or not
  // this one is printed.
  if (PrintExtraLine2)
    drawLine(bottom += FDefLineH, L2LeftStr, L2RightStr);
  DrawTitleLine(canvas, bottom += FDefLineH, number);
  DrawRule(canvas, bottom + FWeight);
}

// The banner stands between the title and the page number.
void TVNReportPrintBase::DrawTitleLine(TPageCanvas &canvas, int bottom, int number) const
{
  const double baseline = bottom - FDefLineDist, left = FLeft + FColW, right = FRight - FColW;
  const QString page = MLTranslate("Seite") + ' ' + QString::number(number);
  // Title and page number are measured while the default font is still set; after the change to
  // the small one the widths would be wrong.
  const double bannerLeft = left + canvas.TextWidth(FktStr) + FColW;
  const double bannerRight = right - canvas.TextWidth(page) - FColW;
  canvas.DrawText(left, bannerRight, baseline, FktStr, tfLeft);
  canvas.DrawText(left, right, baseline, page, tfRight);
  TFont small = ReportWriter.DefaultFont;
  small.Style = {};
  // Two thirds of the size, rounded: 10 becomes 7. The lower limit keeps the size at 1 or more.
  small.Size = std::max(1, int(std::lrint(small.Size * 2 / 3.0)));
  canvas.SetFont(small);
  const QString banner = ' ' + MLTranslate(BannerText) + ' ';
  // A banner too wide for the gap starts right after the title; centred, it would reach over the
  // title as well.
  const bool fits = canvas.TextWidth(banner) <= bannerRight - bannerLeft;
  canvas.DrawText(bannerLeft, bannerRight, baseline, banner, fits ? tfCenter : tfLeft);
  canvas.SetFont(ReportWriter.DefaultFont);
}

// --- lines

void TVNReportPrintBase::DrawCaptions(TPageCanvas &canvas, const TRptLabelListe &columns, int bottom) const
{
  for (const TRptLabel &column : columns)
    if (column.ShowField)
      DrawCell(canvas, GetCellPlace(FLeft, bottom, FDefLineDist, column.XPos, column.Breite, FColW), column.Caption,
               ReportWriter.DefaultFont, column.Format);
}

void TVNReportPrintBase::DrawCells(TPageCanvas &canvas, const TReportZeile &line, int bottom, TFontStyles style,
                                   bool ignoreCodes) const
{
  const TRptLabelListe &columns = ReportWriter.LabelListeOf(line);
  // Texts and columns belong together by index, so a hidden column still uses up its text. The
  // shorter of the two lists ends the loop.
  for (int i = 0; i < std::min(columns.Count(), int(line.Zeilentext.size())); ++i)
    if (const TRptLabel &column = columns[i]; column.ShowField)
      DrawCell(canvas, GetCellPlace(FLeft, bottom, columns.prLineDist, column.XPos, column.Breite, FColW),
               line.Zeilentext[i], column.Font.value_or(ReportWriter.DefaultFont), column.Format, style, ignoreCodes);
}

void TVNReportPrintBase::DrawContinued(TPageCanvas &canvas, const TReportZeile &line, int bottom) const
{
  DrawCells(canvas, line, bottom, fsItalic, true);
  TFont font = ReportWriter.DefaultFont;
  font.Style |= fsItalic;
  canvas.SetFont(font);
  const TRptLabelListe &columns = ReportWriter.HeaderLabelListe;
  const QString text = MLTranslate("(Forts.)");
  // Normally the note follows the header by two character widths: FLeft 100, a header of 600 and
  // FColW 20 give 740.
  const double right = FRight - FColW;
  // A header as wide as the page leaves no room; then it stands at the end of the line.
  const double left = std::min(FLeft + columns.GetPrinterGesamtBreite() + 2.0 * FColW, right - canvas.TextWidth(text));
  canvas.DrawText(left, right, bottom - columns.prLineDist, text);
}

void TVNReportPrintBase::DrawReportLine(TPageCanvas &canvas, const TReportZeile &line, int top, int bottom) const
{
  const TRptLabelListe &columns = ReportWriter.LabelListeOf(line);
  // Rules and log lines ignore the columns: a rule runs through the middle of a default line, and
  // a log text may use the whole width, in the font of the first column if there is one.
  if (line.zTyp == ztStrich)
    DrawRule(canvas, top + FDefLineH / 2);
  else if (line.zTyp == ztLog)
    DrawCell(canvas,
             {double(FLeft), double(FRight - FColW), double(bottom - std::max(columns.prLineDist, FDefLineDist))},
             line.Text(),
             columns.IsEmpty() ? ReportWriter.DefaultFont : columns[0].Font.value_or(ReportWriter.DefaultFont), tfLeft);
  else
    DrawCells(canvas, line, bottom, {}, false);
}

void TVNReportPrintBase::DrawPage(TPageCanvas &canvas, const TReportPage &page)
{
  // Pictures are placed from the corner of the paper, not from the margins, and their millimetres
  // become tenths here. They come before the clip and before the text, so they may reach into the
  // right margin and lie beneath the lines.
  for (const TGrafikFeld &picture : ReportWriter.GrafikListe)
    canvas.DrawPicture(picture.Dateiname, picture.XPos * 10, picture.YPos * 10, picture.Breite * 10);
  // Cuts at the right margin only; the other sides stay open to the edge of the paper.
  canvas.SetClip({0, 0, double(FRight), FSheet.SheetMM.height() * 10});
  if (DoPrintHeader)
    DrawHead(canvas, page.Number);
  for (const TPageLine &line : page.Lines) {
    const int top = FSheet.ORand + line.Top, bottom = top + line.Height;
    // The index means different things: for captions it picks a line definition, otherwise a line
    // in FLines. Looking it up in the writer's current list could hit another line.
    switch (line.Kind) {
    case TPageLineKind::Captions:
      DrawCaptions(canvas, ReportWriter.RptLabelListe[line.Line], bottom);
      break;
    case TPageLineKind::Continued:
      DrawContinued(canvas, FLines[line.Line], bottom);
      break;
    case TPageLineKind::SubHeader:
      DrawCells(canvas, FLines[line.Line], bottom, {}, true);
      break;
    case TPageLineKind::Report:
      DrawReportLine(canvas, FLines[line.Line], top, bottom);
      break;
    }
  }
  canvas.SetClip({});
}
