#pragma once
// Makes a list of classes a screen in the event centre: no menus, lines as wide as the window, rolling from top to
// bottom and following the results without losing its place. The list hands over these steps of its own:
//
//     BuildSettings -> Build, DoAfterVisible -> Show, miRefreshClick -> Refresh, DoDestroy -> Closed,
//     GetSelections and SetSelections

#include "reports/list/AutoTakt.h"
#include "reports/list/BaseReportForm.h"

class TLiveAnzeige : public QObject
{
public:
  explicit TLiveAnzeige(TBaseReportForm &form);
  void Build(TBuild &panel);
  void Show();
  void Refresh(); // begins at the top; without a selected class it asks for one
  void Closed();
  QString GetSelections() const;
  void SetSelections(const QString &text);

protected:
  bool eventFilter(QObject *grid, QEvent *event) override;

private:
  bool Rebuild();
  void RebuildInPlace();
  void AskForSelection();
  void ShowMenus(bool all); // else those that the user wants
  void ShowTopLine();
  void FitZoom();
  void SetInterval(int interval);
  void SetScrollSpeed(int ms);
  void btn_SaveLiveCfgClick();

  TBaseReportForm &Form;
  TAutoTakt Takt;
  int FInterval = 0, FScrollSpeed = 0;
  bool FHasFailed = false;
  TVNWKZeitEdit *fld_LiveIntervall = nullptr;
  TVNTrackBar *fld_ScrollSpeed = nullptr;
  TVNButton *btn_SaveLiveCfg = nullptr;
  TVNLabel *lbl_TopHeader = nullptr;
};
