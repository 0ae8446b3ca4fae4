#pragma once
// A grid: one or several views, of which one is shown. Tabs or a program switch between them.
//
//     WorkGrid = new TGrid(this);
//     tvWorkGridDB = WorkGrid->AddView("tvWorkGridDB", "Bahnen");
//     tvPosten = WorkGrid->AddView("tvPosten", "Postens");

#include "platform/grid/GridView.h"

class TGrid : public QFrame
{
  Q_OBJECT

public:
  explicit TGrid(QWidget *parent = nullptr);

  // The caption is that of its tab.
  template <class TView = TGridView> TView *AddView(const QString &name, const MLText &caption = {})
  {
    auto *view = new TView(name, this);
    TakeView(view, caption);
    return view;
  }
  const QList<TGridView *> &Views() const { return FViews; }
  QString Caption(const TGridView *view) const { return FCaptions.value(FViews.indexOf(view)); }

  TGridView *ActiveView() const { return FActive; }
  void SetActiveView(TGridView *view); // refused by the silent abort when the record in use cannot be left

signals:
  void ActiveViewChanged(TGridView *oldView, TGridView *view);

protected:
  void resizeEvent(QResizeEvent *event) override;

private:
  void TakeView(TGridView *view, const MLText &caption);

  QList<TGridView *> FViews;
  QStringList FCaptions;
  TGridView *FActive = nullptr;
};
