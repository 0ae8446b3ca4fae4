#pragma once
// The panel at the bottom of a list window in which the user chooses the records of the list. When all of them are
// chosen, so are those that come later.

#include "foundation/controls/Build.h"
#include "foundation/controls/SlidePanel.h"
#include "foundation/controls/VNAuswahlGrid.h"
#include "foundation/controls/VNCheckCombobox.h"
#include "reports/list/Auswahl.h"

class TAuswahlPanel : public TVNSlidePanel
{
  Q_OBJECT
public:
  explicit TAuswahlPanel(QWidget *parent = nullptr);
  ~TAuswahlPanel() override;

  void Define(const TAuswahl &auswahl); // once
  bool IsDefined() const { return !FAuswahl.Key.isEmpty(); }
  TGridColumn *ZeitSpalte() const { return tvReportAuswahl->Column(FAuswahl.ZeitSpalte); }

  void Open(const TUrWKDaten *daten, int etappe); // also again, for another stage
  void Refresh();
  void Close();

  QVariantList SelectedKeys() const;                                            // in the order shown
  void SelectWhere(const std::function<bool(const TGridRecord &record)> &test); // for a button: with the focus
  void SelectSchnell();                                                         // what the quick selection says
  // The keys, each followed by ";". An empty text stands for all, also when there are too many to remember.
  QString GetSelections() const;
  void SetSelections(const QString &text);

  TTable AuswDB; // Locate finds the record of a key
  TVNAuswahlGrid *ReportAuswahlGrid;
  TVNAuswahlView *tvReportAuswahl;
  TVNMenuPanel *AuswahlMenu; // a list adds its buttons: TBuild(spAuswahl->AuswahlMenu).Add(...)
  TVNButton *btn_RefreshAuswahl, *btn_Alles;
  TVNLabel *fld_Anz;
  TVNCheckCombobox *fld_KatTyp; // the quick selection

private:
  void DefineColumns();
  void Fill();
  void KeepSelection();
  void UpdateAuswahlAnz();
  void btn_AllesClick();

  TAuswahl FAuswahl;
  TAuswahlDaten FDaten;
};
