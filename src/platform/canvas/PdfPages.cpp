/*
 * Collects what is drawn as PDF operators in FPage and moves each completed page into FFile. The
 * page tree and the resources have reserved numbers, so pages can refer to them at once, though
 * their contents are known only in Finish: until then CodeOf gathers the glyphs in use and
 * DrawImage the pictures. NewPage must come before any drawing or clip, and nothing may follow
 * Finish.
 */
#include "platform/canvas/PdfPages.h"

#include <QDateTime>
#include <QFontMetricsF>
#include <QImage>
#include <QLineF>
#include <QPen>
#include <algorithm>

static QByteArray Color(const QColor &color)
{
  return PdfNumbers({color.redF(), color.greenF(), color.blueF()});
}

TPdfPages::TPdfPages(const QSizeF &size)
    : FSize(size)
{
}

// In a PDF y grows upward.
QByteArray TPdfPages::Point(const QPointF &point) const
{
  return PdfNumbers({point.x(), FSize.height() - point.y()});
}

QByteArray TPdfPages::Rect(const QRectF &rect) const
{
  // PDF wants the lower corner and measures the height upward: on a sheet 842 high, a rectangle
  // from y 100 to 120 starts at 722.
  return Point(rect.bottomLeft()) + PdfNumbers({rect.width(), rect.height()}) + "re ";
}

// --- pages

// "q" saves the state and "Q" returns to it, which is the only way to end a clip.
void TPdfPages::NewPage()
{
  EndPage();
  FPage = "q\n";
}

void TPdfPages::SetClip(const QRectF &rect)
{
  // Going back to the saved state also loses colors, line width and font, so the drawing methods
  // write those they need each time.
  FPage += "Q q\n";
  if (!rect.isEmpty())
    FPage += Rect(rect) + "W n\n";
}

void TPdfPages::EndPage()
{
  if (FPage.isEmpty())
    return;
  // FPage is emptied on the way, so that PageCount does not count the page twice and another
  // EndPage does nothing.
  const QByteArray contents = FFile.AddStream({}, std::exchange(FPage, {}) + "Q\n");
  FPages += FFile.Add("/Type/Page/Parent " + PdfReference(FPageTree) + "/Resources " + PdfReference(FResources) +
                      "/MediaBox[" + PdfNumbers({0, 0, FSize.width(), FSize.height()}) + "]/Contents " + contents);
}

QByteArray TPdfPages::Finish(const QString &title, const QString &creator)
{
  EndPage();
  QByteArray fonts;
  for (qsizetype i = 0; i < FFonts.size(); ++i)
    fonts += "/F" + QByteArray::number(i) + ' ' + FFile.AddFont(FFonts[i]);
  // All pages share these resources, written once the last glyph and picture are known.
  FFile.Write(FResources, "/Font<<" + fonts + ">>/XObject<<" + FImages + ">>");
  FFile.Write(FPageTree, "/Type/Pages/Kids[" + FPages.join(' ') + "]/Count " + QByteArray::number(FPages.size()));
  const QByteArray now = QDateTime::currentDateTimeUtc().toString("yyyyMMddHHmmss").toLatin1();
  return FFile.Finish("/Type/Catalog/Pages " + PdfReference(FPageTree),
                      "/Title" + PdfText(title) + "/Creator" + PdfText(creator) + "/CreationDate(D:" + now + "Z)");
}

// --- texts

void TPdfPages::SetFont(const TFont &font, double size)
{
  FFont = font;
  FFontSize = size;
}

double TPdfPages::TextWidth(const QString &text) const
{
  return ToGlyphs(FFont, text).Width * FFontSize / ReferenceFontSize;
}

void TPdfPages::DrawText(const QPointF &start, const QString &text, const QRectF &cut)
{
  if (!cut.isEmpty())
    FPage += "q " + Rect(cut) + "W n ";
  FPage += Color(FFont.Color) + "rg BT " + Point(start) + "Td ";
  ShowGlyphs(ToGlyphs(FFont, text));
  FPage += "ET\n";
  // The lines come after ET, since a text object may not contain paths, and before Q, so that the
  // cut holds for them too.
  if (FFont.Style & (fsUnderline | fsStrikeOut))
    DrawTextLines(start, TextWidth(text));
  if (!cut.isEmpty())
    FPage += "Q\n";
}

const TPdfPages::TCode &TPdfPages::CodeOf(const TGlyph *glyph)
{
  // A glyph met for the first time has an entry without digits. It is appended to the list of its
  // typeface and the new size is its code, 0001 for the first. AddFont counts the same way, so
  // these lists may grow only at the end. Use the returned reference before the next call, which
  // may move the entries of the hash.
  TCode &code = FCodes[glyph];
  if (!code.Digits.isEmpty())
    return code;
  const auto typeface = [](const QList<const TGlyph *> &font) { return font.first()->Typeface; };
  code.Font = std::ranges::find(FFonts, glyph->Typeface, typeface) - FFonts.begin();
  if (code.Font == FFonts.size())
    FFonts.emplaceBack();
  FFonts[code.Font] += glyph;
  code.Digits = PdfCode(FFonts[code.Font].size());
  return code;
}

// Glyphs of one font and height form a run. A number within it moves the next one to the left of where it would stand.
void TPdfPages::ShowGlyphs(const TGlyphLine &line)
{
  qsizetype font = -1;
  QPoint pen;
  for (const auto &[glyph, at] : line.Glyphs) {
    const TCode &code = CodeOf(glyph);
    if (code.Font != font || at.y() != pen.y()) {
      FPage += font < 0 ? "/F" : ">]TJ /F";
      FPage += QByteArray::number(code.Font) + ' ' + PdfNumbers({FFontSize}) + "Tf ";
      if (at.y() != pen.y())
        FPage += PdfNumbers({at.y() * FFontSize / ReferenceFontSize}) + "Ts ";
      FPage += "[<";
      font = code.Font;
    }
    // TJ counts in thousandths of the font size: when the pen is at 500 and the glyph belongs at
    // 480, a 20 goes between them and pulls it closer.
    if (at.x() != pen.x())
      FPage += '>' + QByteArray::number(pen.x() - at.x()) + '<';
    FPage += code.Digits;
    pen = at + QPoint(glyph->Advance, 0);
  }
  // The rise outlasts ET and would shift the next text, so it returns to 0.
  if (font >= 0)
    FPage += pen.y() == 0 ? ">]TJ " : ">]TJ 0 Ts ";
}

// Below the text and through it.
void TPdfPages::DrawTextLines(const QPointF &start, double width)
{
  const QFontMetricsF metrics(ReferenceFont(FFont));
  const double scale = FFontSize / ReferenceFontSize;
  const QPen pen(FFont.Color, metrics.lineWidth() * scale);
  for (const auto &[style, below] :
       {std::pair(fsUnderline, metrics.underlinePos()), {fsStrikeOut, -metrics.strikeOutPos()}})
    if (FFont.Style.testFlag(style))
      DrawLine(QLineF(0, 0, width, 0).translated(start.x(), start.y() + below * scale), pen);
}

// --- lines and pictures

void TPdfPages::Stroke(const QByteArray &path, const QPen &pen)
{
  QByteArray dashes;
  // Qt gives dashes in pen widths, PDF wants lengths: 4 and 2 at a width of 0.5 become 2 and 1. A
  // solid line has an empty list, which also ends the dashes of an earlier line.
  for (const double length : pen.dashPattern())
    dashes += PdfNumbers({length * pen.widthF()});
  FPage += Color(pen.color()) + "RG " + PdfNumbers({pen.widthF()}) + "w [" + dashes + "]0 d " + path + "S\n";
}

void TPdfPages::DrawLine(const QLineF &line, const QPen &pen)
{
  Stroke(Point(line.p1()) + "m " + Point(line.p2()) + "l ", pen);
}

void TPdfPages::DrawFrame(const QRectF &rect, const QPen &pen)
{
  Stroke(Rect(rect), pen);
}

void TPdfPages::DrawImage(const QRectF &rect, const QImage &image)
{
  if (!FImageKeys.contains(image.cacheKey())) {
    // The picture is named by the index that its key gets on the next line, so the key must be
    // added afterwards.
    FImages += "/I" + QByteArray::number(FImageKeys.size()) + ' ' + FFile.AddImage(image);
    FImageKeys += image.cacheKey();
  }
  // PDF draws a picture into a unit square; the matrix stretches and places it, and q and Q
  // confine the matrix to this picture.
  FPage += "q " + PdfNumbers({rect.width(), 0, 0, rect.height()}) + Point(rect.bottomLeft()) + "cm /I" +
           QByteArray::number(FImageKeys.indexOf(image.cacheKey())) + " Do Q\n";
}
