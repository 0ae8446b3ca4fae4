#pragma once
// The first half of a data-editing window: its controls, its grid, and what the user can change about how they look.
// Windows derive from the second half, TBaseWorkForm, which adds the editing.

#include "foundation/controls/Build.h"
#include "foundation/controls/Choice.h"
#include "foundation/controls/PageControl.h"
#include "foundation/controls/SlidePanel.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNCustomEdit.h"
#include "foundation/controls/VNListbox.h"
#include "foundation/controls/VNSpinEdit.h"
#include "platform/grid/Grid.h"
#include "platform/windows/FormMessages.h"
#include "shell/FeldPruefung.h"
#include "shell/GridLayouts.h"

class TColumnChooser;

class TWorkGridForm : public TFormMessageReceiver<QWidget>, protected TFeldPruefung
{
  Q_OBJECT
public:
  explicit TWorkGridForm(QWidget *owner);

  int HelpContext = 0; // names the window's settings file and its help topic
  QString GetIniDateiName() const;
  QString FormIniDateiName; // the same, from the time when the window was created

  TVNMenuPanel *FormTitle;
  TVNFormIcon *FormIcon;
  TVNMenuItem *miAnsicht, *miFormate, *miWorkGridColumns, *miWorkGridLayout, *miHilfe;
  TVNSubMenu *smAnsicht, *smFormate, *smWorkGridColumns, *smWorkGridLayout;
  TVNCheckbox *fld_ShowWorkMenue, *fld_ShowLeftSlider, *fld_ShowStatusbar, *fld_ShowBottomSlider,
      *fld_ShowWorkMenueCaptions;
  TVNGroupbox *gb_NameLayout, *gb_ZeitFormat;
  TVNNAmeLayoutCombo *fld_NameLayout;
  TVNWKZeitFormatCombo *fld_ZeitFormat;
  TVNWKZeitAbsCombo *fld_ZeitAbs;
  TVNAdvancedListbox *fld_WorkGridColumns;
  TVNMenuItem *miOptimizeWorkGrid, *miRestoreWorkGrid;
  TVNCombobox *fld_GroupBy; // hidden without AddGroup

  TVNMenuBar *mnWorkMenue;
  TVNMenuItem *miRefresh, *miInsert, *miDelete, *miPost, *miCancel;
  TVNMenuPanel *mpSuchen, *fld_MT; // fld_MT holds the stage and is hidden
  TVNTextEdit *miSuchen;
  TVNSpinEdit *fld_Etappe;

  TVNSlidePanel *spWorkLeft, *spWorkBottom; // hidden until a window shows them
  TVNGroupbox *gb_Settings;
  TVNMenuPanel *WorkPanel, *TopPanel, *BottomPanel;
  TVNWorkTab *WorkTabs;
  TGrid *WorkGrid;

  TVNStatusLine *WorkStatusLine;
  TVNLabel *stf_Geaendert, *stf_Hint;

protected:
  void BuildFrame();
  TGridView *ActiveView() const { return WorkGrid->ActiveView(); }

  // --- layouts
  virtual void SaveOrgLayout(); // the design, before anything is restored
  virtual void RestoreLayout(); // what the user made of it
  virtual void SaveLayout();
  virtual void RestoreOrgLayout(); // of the active view
  virtual void OptimizeGrid();     // column widths
  virtual void CheckSliderSizes();
  virtual void ArrangeControls() {}

  // --- formats of times and names
  virtual void ReadSettings();
  virtual void WriteSettings();
  virtual TGridColumn *FindWKZeitSpalte() { return nullptr; } // that shows competition times
  virtual void UpdateWKZeitSpalte();
  void SetWKZeitSpalteFormat(TGridColumn *column);

  // --- searching, stages, groups
  virtual void DoSuchen(const QString &text, bool fromStart);
  virtual void DoEtappeChange() {}
  void AddGroup(const MLText &caption, TGridColumn *column); // the first is none: AddGroup("- keine -", nullptr)
  virtual void DoGroupByChange();
  bool HasGroups() const; // the active view
  void CheckEtappeFeld(); // shows the stage when the event has several

  virtual void UpdateMenu() = 0;
  void SetSpaltePosition(TGridColumn *column, bool visible, int &index);
  void HandleFormMessage(TFormMessage &message) override;
  void resizeEvent(QResizeEvent *event) override;

  bool Creating = true;
  bool IsSpecialFormat = false; // has a settings file of this product's own
  bool SAveLayout = true;       // when the window closes
  int FormEtappe = 1;           // the stage that the window works on
  QString strEt = "1";
  TGridLayouts GridLayouts;
  int WorkGridColCustomizeBandIndex = -1; // whose columns the chooser lists in a view with bands

private:
  void BuildTitle(TBuild &form);
  void BuildMenu(TBuild &form);
  void BuildSettings(TBuild &middle);
  void BuildWork(TBuild &middle);
  void ConnectControls();
  void ShowMenuCaptions(bool show);
  void ShowSlider(TVNSlidePanel *slider, bool show);
  void miWorkGridColumnsClick();
  void miRestoreWorkGridClick();
  void ZeitFormatChange();
  void fld_EtappeChange();
  void fld_GroupByChange();

  TColumnChooser *FChooser = nullptr;
  QList<TGridColumn *> FGroups;                // the items of fld_GroupBy
  QHash<TVNMenuItem *, QString> FMenuCaptions; // while they are hidden
};
