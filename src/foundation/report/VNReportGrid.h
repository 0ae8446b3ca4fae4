#pragma once
// The preview of a list: a caption strip above the lines of the report. The report writer tells the height of each row
// and draws it. While a report is being built, a text stands in its place; a log window shows its lines as they come.

#include "platform/canvas/Font.h"

#include <QFrame>
#include <functional>

class QLabel;
class QPainter;
class TVNReportHeader;
class TVNReportViewGrid;

class TVNReportGrid : public QFrame
{
public:
  explicit TVNReportGrid(QWidget *parent = nullptr);

  // Shown while there is no report, such as "Aktualisiere..." or what to do next.
  void SetText(const QString &text, TFontStyles style = {}, const QColor &color = Qt::black);
  void BeginUpdate(bool isLogWindow);
  void EndUpdate(bool isLogWindow);
  void Refresh();         // repaints captions and lines
  bool KeepsView = false; // the old lines stay on the screen during a build, and the new ones take their place

  // --- scrolling, in pixels from the first line
  int ScrollPos() const;
  int MaxScrollPos() const; // 0: all lines fit
  void SetScrollPos(int pos);
  int RowAt(int pos) const;
  int ViewWidth() const; // the room for a line, whether or not there is a scroll bar

  // --- for the report writer
  std::function<int(int row)> OnGetCellHeight;
  std::function<void(QPainter &painter, int row, const QRect &rect)> OnCustomDrawCell;
  std::function<void(QPainter &painter, const QRect &rect)> OnPanelPaint; // shifted along with the lines
  void Disconnect();
  void SetRowCount(int count); // measures all rows
  void AddRow();
  void RemoveFirstRows(int count);
  int RowCount() const;
  int RowTop(int row) const;
  void SetLineWidth(int width);
  int LineWidth() const;
  void SetHeaderHeight(int height);
  void ScrollToEnd();

private:
  TVNReportHeader *Header;
  TVNReportViewGrid *ViewGrid;
  QLabel *fld_Text;
  int FKeptPos = -1; // during a build that keeps the view
  void ShowInFront(QWidget *child);
};
