#include "chipreading/slips/VNEmitLabel.h"

#include "platform/canvas/Font.h"
#include "scoring/ChipSatz.h"

#include <QDir>
#include <QPainter>
#include <QTemporaryFile>

namespace {
constexpr int Columns = 10, CellWidth = 80, CellHeight = 52, Gap = 3, TextHeight = 32;

// Black and white only: a receipt printer has no grey.
void DrawStempel(QPainter &painter, const QRect &cell, const TTeilnStempel &stempel)
{
  const bool scores = stempel.PNr > 0;
  QFont font = ToQFont({});
  font.setPixelSize(TextHeight);
  font.setBold(scores);
  font.setStrikeOut(stempel.IsFehlend);
  painter.setFont(font);
  painter.setPen(QPen(Qt::black, 2, stempel.IsFehlend ? Qt::DotLine : Qt::SolidLine));
  painter.setBrush(scores ? Qt::black : Qt::white);
  painter.drawRect(cell);
  painter.setPen(scores ? Qt::white : Qt::black);
  painter.drawText(cell, Qt::AlignCenter, (scores || stempel.IsFehlend ? "" : "*") + QString::number(stempel.CodeNr));
}
} // namespace

void TVNEmitLabel::Update(const TChipSatz &satz)
{
  TTeilnStempelList cells = satz.Stempel;
  cells.removeIf([&](const TTeilnStempel &stempel) {
    return stempel.PNr == 0 && (stempel.CodeNr == EmitBestaetigung || satz.IsZeitCode(stempel.CodeNr));
  });
  const int rows = qMax(1, int(cells.size() + Columns - 1) / Columns);
  FPicture = QImage(Columns * CellWidth, rows * CellHeight, QImage::Format_Grayscale8);
  FPicture.fill(Qt::white);
  QPainter painter(&FPicture);
  for (int i = 0; i < cells.size(); ++i) {
    const QRect cell(i % Columns * CellWidth, i / Columns * CellHeight, CellWidth, CellHeight);
    DrawStempel(painter, cell.adjusted(Gap, Gap, -Gap, -Gap), cells[i]);
  }
}

QString TVNEmitLabel::PrintToLabel() const
{
  QTemporaryFile file(QDir::temp().filePath("emit-XXXXXX.pgm")); // nothing to pack and unpack
  if (!file.open() || !FPicture.save(&file, "PGM") || !file.flush())
    return {};
  file.setAutoRemove(false);
  return file.fileName();
}
