#include "platform/canvas/PageCanvas.h"

#include "platform/canvas/PainterSurface.h"

#include <QCache>
#include <QDateTime>
#include <QFileInfo>
#include <QImageReader>
#include <QLineF>
#include <QPen>

constexpr double PointsPerInch = 72;

TPageCanvas::TPageCanvas(QPainter *painter, double unitsPerInch, double pixelsPerUnit)
    : TPageCanvas(std::make_shared<TPainterSurface>(*painter), unitsPerInch, pixelsPerUnit)
{
}

TPageCanvas::TPageCanvas(std::shared_ptr<TSurface> surface, double unitsPerInch, double dotsPerUnit)
    : FSurface(std::move(surface)),
      FDotsPerInch(unitsPerInch * dotsPerUnit),
      FDotsPerUnit(dotsPerUnit)
{
  // Gives the surface a font from the start, so text can be measured before the caller sets one.
  SetFont({});
}

QPointF TPageCanvas::ToDots(const QPointF &point) const
{
  return point * FDotsPerUnit;
}

QRectF TPageCanvas::ToDots(const QRectF &rect) const
{
  return {ToDots(rect.topLeft()), rect.size() * FDotsPerUnit};
}

void TPageCanvas::SetClip(const QRectF &rect)
{
  FSurface->SetClip(ToDots(rect));
}

void TPageCanvas::SetFont(const TFont &font)
{
  FFont = font;
  FSurface->SetFont(font, font.Size * FDotsPerInch / PointsPerInch);
}

// Imported and pasted names bring along what each surface would show in its own way: tabs and line ends become blanks,
// what is invisible is left out, and an accent joins its letter, since many fonts cannot place it.
static QString OneLine(const QString &text)
{
  constexpr char16_t SoftHyphen = 0xAD, ZeroWidthSpace = 0x200B, FirstAccent = 0x300, LastAccent = 0x36F;
  const auto isInvisible = [](QChar c) {
    return c.category() == QChar::Other_Control || c == SoftHyphen || c == ZeroWidthSpace;
  };
  // Most plain texts end here without a copy being built. Tabs and line ends are control
  // characters and so take the long way.
  if (std::ranges::none_of(text, [&](QChar c) { return c >= FirstAccent || isInvisible(c); }))
    return text;
  QString line;
  bool hasAccents = false;
  for (const QChar c : text) {
    // This test must come before the one for invisible characters: a tab is both, and would vanish
    // instead of becoming a blank. A no-break space is a Separator_Space and stays.
    if (c.isSpace() && c.category() != QChar::Separator_Space)
      line += ' ';
    else if (!isInvisible(c))
      line += c;
    hasAccents |= c >= FirstAccent && c <= LastAccent;
  }
  // Composing turns "e" and U+0301 into the single letter "é".
  return hasAccents ? line.normalized(QString::NormalizationForm_C) : line;
}

double TPageCanvas::TextWidth(const QString &text) const
{
  return FSurface->TextWidth(OneLine(text)) / FDotsPerUnit;
}

void TPageCanvas::DrawText(double left, double right, double baseline, const QString &text, int format)
{
  if (text.isEmpty() || right <= left)
    return;
  // Negative when the text is too wide. In a column from 0 to 100, a text of 60 starts at 40 when
  // right-aligned and at 20 when centred; one of 120 starts at -20, so that clipping leaves its
  // end visible.
  const double room = right - left - TextWidth(text);
  const double x = left + (format == tfRight ? room : format == tfCenter ? room / 2 : 0);
  const double reach = 2 * FFont.Size * FDotsPerInch / PointsPerInch / FDotsPerUnit; // no letter is higher or deeper
  const QRectF column(left, baseline - reach, right - left, 2 * reach);
  // An overrun of up to half a dot is not clipped, so rounding does not cut the last letter.
  FSurface->DrawText(ToDots(QPointF(x, baseline)), OneLine(text),
                     room * FDotsPerUnit < -0.5 ? ToDots(column) : QRectF());
}

void TPageCanvas::DrawLine(const QPointF &from, const QPointF &to, double width, const QColor &color,
                           Qt::PenStyle style)
{
  FSurface->DrawLine({ToDots(from), ToDots(to)}, QPen(color, width * FDotsPerUnit, style, Qt::FlatCap));
}

void TPageCanvas::DrawFrame(const QRectF &rect, double width, const QColor &color)
{
  FSurface->DrawFrame(ToDots(rect), QPen(color, width * FDotsPerUnit, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin));
}

// Logos stand on every page: a file is read once as long as it does not change, and a photograph only as fine as
// paper shows it.
static QImage LoadPicture(const QString &fileName)
{
  struct TLoaded {
    QDateTime Changed;
    QImage Image;
  };
  static QCache<QString, TLoaded> loaded(64 * 1024); // kilobytes
  const QFileInfo file(fileName);
  if (!file.isFile())
    return {};
  // The time of the last change is compared, so a replaced logo is read again. A picture that
  // could not be read is kept as well, until its file changes.
  if (const TLoaded *picture = loaded.object(fileName); picture && picture->Changed == file.lastModified())
    return picture->Image;
  QImageReader reader(fileName);
  constexpr int MostPixels = 2500;
  // 5000 by 3000 pixels are read as 2500 by 1500. If the reader cannot tell the size, it is
  // invalid and nothing is scaled.
  if (const QSize size = reader.size(); std::max(size.width(), size.height()) > MostPixels)
    reader.setScaledSize(size.scaled(MostPixels, MostPixels, Qt::KeepAspectRatio));
  reader.setAutoTransform(true);
  const QImage image = reader.read();
  // An image larger than the whole cache is deleted at once by insert, so the local copy is
  // returned.
  loaded.insert(fileName, new TLoaded{file.lastModified(), image}, int(image.sizeInBytes() / 1024));
  return image;
}

void TPageCanvas::DrawPicture(const QString &fileName, double x, double bottom, double width)
{
  const QImage image = LoadPicture(fileName);
  if (image.isNull() || width <= 0)
    return;
  // The height follows from the picture's proportions: 300 by 150 pixels at a width of 60 are 30
  // high. The picture stands on bottom, as y grows downward.
  const double height = width * image.height() / image.width();
  FSurface->DrawImage(ToDots(QRectF(x, bottom - height, width, height)), image);
}

QSize GetPictureSize(const QString &fileName)
{
  // The size is that of the loaded image, after any reduction and rotation, so it serves for
  // proportions rather than the file's true pixels. A missing file gives 0 by 0.
  return LoadPicture(fileName).size();
}
