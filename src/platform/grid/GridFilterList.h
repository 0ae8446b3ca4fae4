#pragma once
// The list that drops down from a header: every text of the column with a tick. The ticked ones filter the view at
// once; without a tick the column does not filter.

#include <QListWidget>

class TGridColumn;
class TGridView;

class TGridFilterList : public QListWidget
{
public:
  TGridFilterList(TGridView &view, TGridColumn &column);
  TGridColumn &Column() const { return FColumn; }
  QStringList Ticked() const;
  bool Toggle(const QString &text); // as a click on it; false when there is no such text
  void Place();                     // below the header

protected:
  bool event(QEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;

private:
  void ToggleItem(QListWidgetItem *item);
  void Apply();

  TGridView &FView;
  TGridColumn &FColumn;
};
