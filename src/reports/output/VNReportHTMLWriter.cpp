/*
 * Builds the HTML text of a report page by page. The constructor works out the visible columns of
 * the line definitions 0 to 5, with 0 for group headers, and the width of the widest table.
 * PrintDateiAnfang starts a page in FPage, the other Print methods append to it, and
 * PrintDateiEnde returns the text and leaves the buffer empty; PrintAutoLink alone returns a whole
 * page without touching it. Callers must pair PrintTableStart with PrintTableEnd and set CSSName
 * before the first page. Texts are escaped here, so callers pass them raw.
 */
#include "reports/output/VNReportHTMLWriter.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "reports/output/HtmlStyleSheet.h"

#include <QUrl>
#include <cmath>

static constexpr int BodyMargins = 16;
static const char DocType[] =
    R"(<!DOCTYPE HTML PUBLIC "-//W3C//DTD HTML 4.01//EN" "http://www.w3.org/TR/html4/loose.dtd">)";

// Fields whose texts never break into a second line.
static const QList<int> NoBreakFields = {0, 1, 2, 3, 15, 35, 43, 44, 45, 54, 130, 131};

// Each part ends in "; " so that parts can be joined freely; callers that put them into a style
// attribute trim the last blank.
static QString GetFontStyle(TFontStyles style)
{
  static const struct {
    TFontStyle Style;
    const char *Css;
  } styles[] = {{fsBold, "font-weight: bold; "},
                {fsItalic, "font-style: italic; "},
                {fsUnderline, "text-decoration: underline; "},
                {fsStrikeOut, "text-decoration: line-through; "}};
  QString css;
  for (const auto &entry : styles)
    if (style.testFlag(entry.Style))
      css += entry.Css;
  return css;
}

static QString GetColor(const QColor &color)
{
  // Black is left out as the normal colour of text; red gives "color: #FF0000; ".
  return color == Qt::black ? QString() : "color: " + color.name().toUpper() + "; ";
}

static QString GetAlignId(int format)
{
  return format == tfRight ? "rb" : format == tfCenter ? "ce" : "";
}

static QString GetAlignStyle(int format)
{
  return format == tfRight ? "text-align: right; " : format == tfCenter ? "text-align: center; " : "";
}

static QString GetIdAttribute(const QString &id)
{
  return id.isEmpty() ? QString() : " id=" + id;
}

// FPixels adapts widths to the default font: size 10 gives 1, size 8 gives 10 / 8 = 1.25. The
// lower limit of 1 prevents a division by zero.
TVNReportHTMLWriter::TVNReportHTMLWriter(const TVNReportWriter &writer, const QString &wkStr, const QString &leftStr,
                                         const QString &rightStr, bool printExtraLine)
    : FWriter(writer),
      FWKStr(wkStr),
      FLeftStr(leftStr),
      FRightStr(rightStr),
      FDatumStr(GetNowText()),
      FTitel(MLTranslate(writer.ListTitel)),
      FExtraLine(printExtraLine),
      FPixels(10.0 / std::max(1, writer.DefaultFont.Size))
{
  for (int aznr = 0; aznr <= 5; ++aznr) {
    AddColumns(aznr);
    FWidth = std::max(FWidth, GetTableWidth(aznr));
  }
}

// --- columns and their styles

int TVNReportHTMLWriter::GetWidth(int tenths) const
{
  return int(std::lrint(GetPixelFromMM(tenths) * FPixels));
}

int TVNReportHTMLWriter::GetTableWidth(int aznr) const
{
  // The cast cuts off the fraction, so one pixel is added to keep the table from being narrower
  // than its columns: 500.4 becomes 501.
  return int(GetPixelFromMM(FWriter.RptLabelListe[aznr].GetPrinterGesamtBreite()) * FPixels) + 1;
}

void TVNReportHTMLWriter::AddColumns(int aznr)
{
  const TRptLabelListe &columns = FWriter.RptLabelListe[aznr];
  QList<int> order;
  for (int i = 0; i < columns.Count(); ++i)
    if (columns[i].ShowField)
      order.append(i);
  // Columns appear from left to right by XPos, and the stable sort keeps those at the same
  // position in their defined order. Each entry keeps its original index, which is needed to find
  // its text in a line.
  std::stable_sort(order.begin(), order.end(), [&](int a, int b) { return columns[a].XPos < columns[b].XPos; });
  for (const int i : order) {
    const TRptLabel &column = columns[i];
    TColumn entry{i, GetWidth(column.Breite), GetAlignId(column.Format), {}, GetAlignStyle(column.Format)};
    // A column with a font of its own, and every header column, gets its own id and CSS rule:
    // "c12" is the third visible column of definition 1. That id replaces "rb" or "ce" from
    // GetAlignId, so the rule must carry the alignment too.
    if (column.Font || aznr == 0) {
      entry.Id = QString("c%1%2").arg(aznr).arg(FColumns[aznr].size());
      const QString back = aznr == 0 ? "background-color: #ebffeb; color: black; padding: 5px 3px 2px 3px; " : "";
      QString font = column.Font ? GetFontStyle(column.Font->Style) + GetColor(column.Font->Color) : QString();
      // Scaled like the widths: size 6 with a default of 8 gives 6 * 1.25 = 7.5pt. The result is
      // below 10, so two significant digits keep one decimal.
      if (column.Font && column.Font->Size < FWriter.DefaultFont.Size) // else its texts would not fit
        font += QString("font-size: %1pt; ").arg(column.Font->Size * FPixels, 0, 'g', 2);
      entry.Style = '#' + entry.Id + " { " + back + font + entry.Align + '}';
    }
    FColumns[aznr].append(entry);
  }
}

QString TVNReportHTMLWriter::StyleSheet() const
{
  QString sheet = QString(HtmlStyleSheet).replace('\n', "\r\n");
  for (const QList<TColumn> &columns : FColumns)
    for (const TColumn &column : columns)
      if (!column.Style.isEmpty())
        sheet += column.Style + "\r\n";
  return sheet;
}

// --- the page

void TVNReportHTMLWriter::Write(const QString &line)
{
  FPage += line + "\r\n";
}

QString TVNReportHTMLWriter::GetHead(const QString &extra) const
{
  // A double hyphen is not allowed inside an HTML comment, hence the replacement.
  const QString application = QString(GetAppNameVersion() + "  Time: " + FDatumStr).replace("--", "-").toHtmlEscaped();
  const QStringList lines = {DocType,
                             "<!-- Application: " + application + " -->",
                             "<html>",
                             "<head>",
                             extra,
                             "",
                             "<title>" + (FWKStr + " - " + FTitel).toHtmlEscaped() + "</title>",
                             "</head>",
                             "",
                             "<body>",
                             ""};
  return lines.join("\r\n");
}

void TVNReportHTMLWriter::PrintDateiAnfang()
{
  // Must agree with the encoding in which the page is saved, which depends on the same setting;
  // otherwise umlauts come out wrong.
  const QString charset = FWriter.HTMLExportUTF8 ? "utf-8" : "windows-1252";
  const QString style = CSSName.isEmpty() ? "<style type=\"text/css\">\r\n" + StyleSheet() + "</style>"
                                          : "<link rel=\"stylesheet\" type=\"text/css\" href=\"" +
                                                QUrl::toPercentEncoding(CSSName) + "\">";
  const QStringList head = {"<meta http-equiv=\"content-type\" content=\"text/html; charset=" + charset + "\">",
                            "<meta name=\"robots\" content=\"noindex,nofollow\">",
                            // a phone shows the whole width, and no more
                            QString("<meta name=\"viewport\" content=\"width=%1\">").arg(FWidth + BodyMargins), "",
                            style};
  // Assigned, not appended: whatever FPage still held is dropped. The head leaves the body open
  // for PrintDateiEnde to close.
  FPage = GetHead(head.join("\r\n"));
  const auto row = [&](const QString &left, const QString &right, const QString &attributes = {}) {
    Write("<tr><td>" + left.toHtmlEscaped() + "</td><td id=rb" + attributes + '>' + right.toHtmlEscaped() +
          "</td></tr>");
  };
  Write("<div id=reporttop>");
  Write(QString("<table width=%1px style=\"table-layout:auto;\">").arg(FWidth));
  row(FWKStr, FDatumStr);
  if (FExtraLine)
    row(FLeftStr, FRightStr);
  row(FTitel, MLTranslate("erzeugt von") + ' ' + MLTranslate(BannerText),
      " style=\"font-weight:normal; font-size: 7pt;\"");
  Write("</table>\r\n<hr>\r\n</div>");
  PrintBlankLine();
  Write({});
}

QString TVNReportHTMLWriter::PrintDateiEnde()
{
  Write("</body>\r\n</html>");
  return std::exchange(FPage, {});
}

QString TVNReportHTMLWriter::PrintAutoLink(const QString &file) const
{
  // The delay of 0 makes the browser go on to the file at once, so the body stays empty.
  return GetHead(
             "<meta name=\"robots\" content=\"noindex,nofollow\">\r\n<meta http-equiv=\"refresh\" content=\"0; URL=" +
             QUrl::toPercentEncoding(file) + "\">") +
         "</body>\r\n</html>\r\n";
}

void TVNReportHTMLWriter::PrintBlankLine()
{
  Write("<table id=ln><tr><td>&nbsp;</td></tr></table>");
}

void TVNReportHTMLWriter::PrintLine()
{
  Write("<hr>");
}

void TVNReportHTMLWriter::PrintAnchor(const QString &name)
{
  Write("<a id=\"" + name.toHtmlEscaped() + "\"></a>");
}

// --- tables

QString TVNReportHTMLWriter::GetCell(int aznr, const TColumn &column, const TRptZeile &line,
                                     const QString &attributes) const
{
  QString text = line.value(column.Index);
  // Takes the style codes out of the text, so it has to run before the escaping and before the
  // text goes into the cell.
  const QString style = GetFontStyle(ExtractStyleCodes(text)).trimmed();
  QString cell = "<td" + GetIdAttribute(column.Id) + attributes;
  if (!style.isEmpty())
    cell += " style=\"" + style + '"';
  text = text.toHtmlEscaped();
  const bool isNoBreak = NoBreakFields.contains(FWriter.RptLabelListe[aznr][column.Index].FeldId);
  // The cell is left open, which HTML 4 permits: the next cell or the end of the row closes it.
  return cell + '>' + (isNoBreak ? "<nobr>" + text + "</nobr>" : text);
}

void TVNReportHTMLWriter::WriteColumns(int aznr)
{
  for (const TColumn &column : FColumns[aznr])
    Write(QString("<col width=%1px>").arg(column.Breite));
}

void TVNReportHTMLWriter::WriteCaptionRow(int aznr, const QString &style)
{
  QString row = "<tr>";
  for (const TColumn &column : FColumns[aznr]) {
    const TRptLabel &label = FWriter.RptLabelListe[aznr][column.Index];
    row += "<th" + GetIdAttribute(GetAlignId(label.Format)) + style + '>' + label.Caption.toHtmlEscaped() + "</th>";
  }
  // The empty last cell takes the width that the columns leave over, as PrintCaptions makes its
  // table as wide as the widest one.
  Write("<thead>\r\n" + row + "<th></th></tr>\r\n</thead>");
}

void TVNReportHTMLWriter::PrintHeader(const TRptZeile &line)
{
  QString row = "<tr>";
  for (const TColumn &column : FColumns[0])
    row += GetCell(0, column, line, QString(" width=%1px").arg(column.Breite));
  Write(QString("<table width=%1px>\r\n<tbody>").arg(FWidth));
  // Here too an extra cell fills the row up to the full width.
  Write(row + "<td id=\"header\" ></td></tr>");
  PrintTableEnd();
}

void TVNReportHTMLWriter::PrintCaptions(int aznr)
{
  Write(QString("<table width=%1px>").arg(FWidth));
  WriteColumns(aznr);
  WriteCaptionRow(aznr);
  Write("</table>");
}

void TVNReportHTMLWriter::PrintTableStart(int aznr)
{
  // There is no filling cell in the records, so the table is only as wide as its own columns. The
  // same column widths as in PrintCaptions keep the texts under their captions.
  Write(QString("<table width=%1px>").arg(GetTableWidth(aznr)));
  WriteColumns(aznr);
  Write("<tbody>");
  FRows = 0;
}

void TVNReportHTMLWriter::PrintTableEnd()
{
  Write("</tbody>\r\n</table>");
}

// Every second record is coloured, and counted anew after one that has a colour of its own.
void TVNReportHTMLWriter::PrintRecord(int aznr, const TReportZeile &line)
{
  // With HTMLColorEven, rows 1 to 4 get none, "ev", none, "ev". A "fix" row sets the count to 0,
  // so the row after it is number 1 and plain. FRowId outlives the call so that an IdNrRest row
  // can reuse it.
  if (line.IdNr != IdNrRest) { // which has the colour of the row before
    ++FRows;
    FRowId.clear();
    if (FWriter.HTMLColorEven && FWriter.HTMLColorZeile[aznr] && line.IdNr >= 0) {
      FRowId = "fix";
      FRows = 0;
    } else if (FWriter.HTMLColorEven && FRows % 2 == 0)
      FRowId = "ev";
  }
  QString row = "<tr" + GetIdAttribute(FRowId) + '>';
  for (const TColumn &column : FColumns[aznr])
    row += GetCell(aznr, column, line.Zeilentext);
  Write(row + "</tr>");
}

void TVNReportHTMLWriter::PrintBlankRecord(int aznr)
{
  // Uses the id of the first column for the same font as the records; value(0) yields an empty
  // entry if no column is visible.
  Write("<tr><td" + GetIdAttribute(FColumns[aznr].value(0).Id) + ">&nbsp;</tr>");
}

void TVNReportHTMLWriter::PrintLog(const QString &text)
{
  QString rest = text;
  const QString style = GetFontStyle(ExtractStyleCodes(rest)).trimmed();
  Write("<table><tr><td" + (style.isEmpty() ? QString() : " style=\"" + style + '"') + "><nobr>" +
        rest.toHtmlEscaped() + "</nobr></tr></table>");
}

// --- links

// A target that begins with "#" is a place on the same page.
static QString GetLink(const QString &target, const QString &text)
{
  // The "#" is kept out of the encoding, which would turn it into "%23" and make the browser look
  // for a file. "#H 21" becomes "#H%2021".
  const bool isAnchor = target.startsWith('#');
  const QString address = QUrl::toPercentEncoding(isAnchor ? target.mid(1) : target);
  return "<a href=\"" + QString(isAnchor ? "#" : "") + address + "\">" + text.toHtmlEscaped() + "</a>";
}

QString TVNReportHTMLWriter::GetLinkLeiste(const MLText &caption, const QList<THTMLLink> &links)
{
  QString box = "<div id=\"navigation\"><span id=navcaption>" + MLTranslate(caption).toHtmlEscaped() +
                "</span><table style=\"table-layout:auto;\">\r\n";
  for (const THTMLLink &link : links)
    box += "<tr><td>" + GetLink(link.Target, link.Caption) + "</td></tr>\r\n";
  return box + "</table></div>";
}

void TVNReportHTMLWriter::PrintLinkTable(const QList<THTMLLink> &links)
{
  // One row per group in the columns of the group header, where each cell with text links to the
  // page of that group.
  Write(QString("<table width=%1px style=\"margin-left: 40px; font-weight:bold;\">").arg(GetTableWidth(0)));
  WriteColumns(0);
  WriteCaptionRow(0, " style=\"font-weight:bold; font-style: italic\"");
  Write("<tbody>");
  for (int i = 0; i < links.size(); ++i) {
    // The index starts at 0, so the second, fourth and further even rows are coloured, as in
    // PrintRecord.
    QString row = FWriter.HTMLColorEven && i % 2 == 1 ? "<tr id=ev>" : "<tr>";
    for (const TColumn &column : FColumns[0]) {
      QString text = links[i].Header.value(column.Index);
      // The codes are removed and their style is ignored; left in, they would show up in the link
      // text.
      ExtractStyleCodes(text);
      // Alignment is written into the cell because the ids of the header columns would also bring
      // their background colour.
      row += "<td" + (column.Align.isEmpty() ? QString() : " style=\"" + column.Align.trimmed() + '"') + '>' +
             (text.isEmpty() ? QString() : GetLink(links[i].Target, text)) + "</td>";
    }
    Write(row + "</tr>");
  }
  PrintTableEnd();
}

void TVNReportHTMLWriter::PrintBackLink(const QString &mainFile)
{
  // As wide as the group header table, and followed by a blank line to set it off from what comes
  // next.
  Write(QString("<table width=%1px style=\"font-weight:bold;\">").arg(GetTableWidth(0)));
  Write("<tr><td>" + GetLink(mainFile, MLTranslate("Zurueck zur Hauptseite")) + "</td></tr>\r\n</table>");
  PrintBlankLine();
}
