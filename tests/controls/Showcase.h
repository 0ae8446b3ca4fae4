#pragma once

#include "foundation/controls/Build.h"
#include "foundation/controls/Choice.h"
#include "foundation/controls/ColorButton.h"
#include "foundation/controls/FensterMenuItem.h"
#include "foundation/controls/PageControl.h"
#include "foundation/controls/SlidePanel.h"
#include "foundation/controls/VNCustomEdit.h"

// A window with one of each control, written as every window is.
class TShowcase : public QWidget
{
public:
  TShowcase() { BuildControls(); }

  TVNMenuBar *mnWorkMenue;
  TVNMenuItem *miRefresh, *miInsert, *miDelete, *miPost, *miLayout, *miDetails;
  TVNSubMenu *smLayout;
  TVNTextEdit *fld_Suchen;
  QComboBox *fld_GroupBy;
  TVNCheckbox *fld_ShowStatus;

  TVNSlidePanel *spLeft, *spBottom;
  TVNToolBar *tbLeft;
  TVNGroupbox *gb_Settings, *gb_More;
  TVNRadioButton *rb_XML, *rb_CSV;
  TVNCheckbox *fld_Aktiv, *fld_Fest;
  TVNSwitch *fld_Auto;
  TVNTrackBar *fld_Zoom;
  TVNColorButton *fld_Farbe;

  TVNWorkPanel *WorkPanel;
  TVNGroupbox *gb_Club;
  TVNTextEdit *fld_Ort, *fld_PLZ, *fld_AdrOrt;
  TVNButton *btn_Neu, *btn_OK, *btn_Cancel;
  TVNPageControl *pcPages;
  TVNWorkTab *WorkTabs;
  TVNScrollbox *sbListe;
  TVNFensterMenuItem *fiMeldungen, *fiFavorit;

  TVNStatusLine *WorkStatusLine;
  TVNLabel *stf_Hint, *stf_Pfad;
  TVNCSLed *stf_Led;
  TVNProgressbar *stf_Progress;

  QStringList Log;

private:
  void BuildControls();
  void BuildMenu(TBuild &page);
  void BuildSettings(TBuild &middle);
  void BuildWork(TBuild &middle);
  void BuildPage(TBuild page);
  void BuildStatusLine(TBuild &page);
  void miRefreshClick() { Log << "Refresh"; }
  void miPostClick() { Log << "Post"; }
  void fld_AktivClick() { Log << "Aktiv"; }
};
