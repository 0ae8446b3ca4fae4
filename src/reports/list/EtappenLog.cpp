#include "reports/list/EtappenLog.h"

#include <QPainter>

void ShowAuffaellige(TVNReportGrid &grid, const TVNReportWriter &writer)
{
  grid.OnCustomDrawCell = [&writer, draw = grid.OnCustomDrawCell](QPainter &painter, int row, QRect rect) {
    draw(painter, row, rect);
    const QStringList &cells = writer.ZeilenListe[row].Zeilentext;
    if (std::ranges::any_of(cells, [](const QString &cell) { return cell.startsWith(Auffaellig); }))
      painter.fillRect(rect, QColor(255, 0, 0, 50));
  };
}
