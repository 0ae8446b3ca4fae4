#pragma once
// The pages of a PDF as a surface to draw on, in points. Qt's writer is not used: it prepares its fonts anew for each
// document, which takes longer than all else between a runner's card and his slip.

#include "platform/canvas/PdfFile.h"
#include "platform/canvas/Surface.h"

#include <QByteArrayList>
#include <QHash>
#include <QSizeF>

class TPdfPages final : public TSurface
{
public:
  static constexpr double DotsPerInch = 72;
  explicit TPdfPages(const QSizeF &size);

  void NewPage(); // also the first one; it ends a clip
  int PageCount() const { return int(FPages.size()) + !FPage.isEmpty(); }
  QByteArray Finish(const QString &title, const QString &creator);

  void SetClip(const QRectF &rect) override;
  void SetFont(const TFont &font, double size) override;
  double TextWidth(const QString &text) const override;
  void DrawText(const QPointF &start, const QString &text, const QRectF &cut) override;
  void DrawLine(const QLineF &line, const QPen &pen) override;
  void DrawFrame(const QRectF &rect, const QPen &pen) override;
  void DrawImage(const QRectF &rect, const QImage &image) override;

private:
  struct TCode {
    qsizetype Font; // among FFonts
    QByteArray Digits;
  };
  void EndPage();
  const TCode &CodeOf(const TGlyph *glyph);
  void ShowGlyphs(const TGlyphLine &line);
  void DrawTextLines(const QPointF &start, double width);
  void Stroke(const QByteArray &path, const QPen &pen);
  QByteArray Point(const QPointF &point) const;
  QByteArray Rect(const QRectF &rect) const;

  const QSizeF FSize;
  TPdfFile FFile;
  const int FPageTree = FFile.Reserve(), FResources = FFile.Reserve();
  QByteArrayList FPages; // references to those that are complete
  QByteArray FPage;      // what is drawn on the current one

  TFont FFont;
  double FFontSize = 0;
  QList<QList<const TGlyph *>> FFonts; // the glyphs that are used, for each typeface
  QHash<const TGlyph *, TCode> FCodes;
  QList<qint64> FImageKeys;
  QByteArray FImages; // their names and references
};
