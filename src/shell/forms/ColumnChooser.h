#pragma once

#include <QObject>

class TGridColumn;
class TGridView;
class TVNAdvancedListbox;

// A list of the columns of a view: a tick shows a column, dragging moves it. In a view with bands it holds the columns
// of one band, in their fixed order.
class TColumnChooser : public QObject
{
public:
  explicit TColumnChooser(TVNAdvancedListbox *list);
  void Fill(TGridView *view, int band = -1);

private:
  void Tick(int row);
  void TakeOrder();
  TGridColumn *ColumnAt(int row) const;

  TVNAdvancedListbox *FList;
  TGridView *FView = nullptr;
};
