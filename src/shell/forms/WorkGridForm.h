#pragma once
// The first half of a data-editing window: its controls, its grid, and what the user can change about how they look.
// Windows derive from the second half, TBaseWorkForm, which adds the editing.

#include "foundation/controls/PageControl.h"
#include "foundation/controls/VNCustomEdit.h"
#include "foundation/controls/VNListbox.h"
#include "platform/grid/Grid.h"
#include "shell/forms/GridLayouts.h"
#include "shell/forms/WindowForm.h"

class TColumnChooser;

class TWorkGridForm : public TWindowForm
{
  Q_OBJECT
public:
  using TWindowForm::TWindowForm;

  TVNMenuItem *miWorkGridColumns, *miWorkGridLayout;
  TVNSubMenu *smWorkGridColumns, *smWorkGridLayout;
  TVNCheckbox *fld_ShowWorkMenue, *fld_ShowLeftSlider, *fld_ShowStatusbar, *fld_ShowBottomSlider,
      *fld_ShowWorkMenueCaptions;
  TVNAdvancedListbox *fld_WorkGridColumns;
  TVNMenuItem *miOptimizeWorkGrid, *miRestoreWorkGrid;
  TVNCombobox *fld_GroupBy; // hidden without AddGroup

  TVNMenuBar *mnWorkMenue;
  TVNMenuItem *miRefresh, *miInsert, *miDelete, *miPost, *miCancel;
  TVNMenuPanel *mpSuchen;
  TVNTextEdit *miSuchen;

  TVNSlidePanel *spWorkLeft, *spWorkBottom; // hidden until a window shows them
  TVNToolBar *tbWorkLeft;                   // scrolls the settings; further group boxes: TBuild(tbWorkLeft).Panel(...)
  TVNGroupbox *gb_Settings;
  TVNMenuPanel *WorkPanel, *TopPanel, *BottomPanel;
  TVNWorkTab *WorkTabs;
  TGrid *WorkGrid;

  TVNStatusLine *WorkStatusLine;

protected:
  void BuildFrame();
  TGridView *ActiveView() const { return WorkGrid->ActiveView(); }

  // --- layouts
  virtual void SaveOrgLayout(); // the design, before anything is restored
  void RestoreLayout() override;
  void SaveLayout() override;
  virtual void RestoreOrgLayout(); // of the active view
  virtual void OptimizeGrid();     // column widths
  void CheckSliderSizes() override;
  std::optional<TFormate> StdFormate() const override;

  // --- searching and groups
  virtual void DoSuchen(const QString &text, bool fromStart);
  void AddGroup(const MLText &caption, TGridColumn *column); // the first is none: AddGroup("- keine -", nullptr)
  virtual void DoGroupByChange();
  bool HasGroups() const; // the active view

  virtual void UpdateMenu() = 0;
  void SetSpaltePosition(TGridColumn *column, bool visible, int &index);
  void HandleFormMessage(TFormMessage &message) override;
  void resizeEvent(QResizeEvent *event) override;

  bool SAveLayout = true; // when the window closes
  TGridLayouts GridLayouts;
  int WorkGridColCustomizeBandIndex = -1; // whose columns the chooser lists in a view with bands

private:
  void BuildViewMenu(TBuild &parts) override;
  void BuildTitleMenus(TBuild &title) override;
  void BuildMenu(TBuild &form);
  void BuildLeft(TBuild &middle);
  void BuildWork(TBuild &middle);
  void ConnectControls();
  void miWorkGridColumnsClick();
  void miRestoreWorkGridClick();
  void fld_GroupByChange();

  TColumnChooser *FChooser = nullptr;
  QList<TGridColumn *> FGroups; // the items of fld_GroupBy
};
