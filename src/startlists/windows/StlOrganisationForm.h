#pragma once
// "Startlisten-Organisation": in which box, from when on and how fast each class starts, or each course. Who has no
// place yet stands in the list at the right and is dragged into the grid.

#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "startlists/Planung.h"
#include "startlists/windows/StartboxForm.h"

class TZRStlOrganisationKatForm : public TStartboxForm
{
  Q_OBJECT
public:
  using TStartboxForm::TStartboxForm;

protected:
  virtual const TPlanArt &Art() const { return PlanKategorien; }
  virtual bool MitZeitlimit() const { return false; } // in place of the first control

  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void BuildViews() override;
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void StoreLinks() override;
  void DoEtappeChange() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void UpdateWKZeitSpalte() override;
  void DoSuchen(const QString &text, bool fromStart) override;
  void keyPressEvent(QKeyEvent *event) override;
  void EingabePruefen() override;

  void ShowBoxen() override;
  void LoadPanel(int nr) override;
  void DoPost() override;
  void StorePanel() override;
  int NrInListe() const override;
  void SelectNr(int nr) override;

  TTable KatDB, BahnenDB;

private:
  bool IstBahn() const { return Art().IstBahn; }
  void BuildGruppe();
  void BuildDragging();
  void StartDrag(int nr);
  void DropOn(int row, const TGridColumn *column);
  void BoxMoved(TGridColumn *column, int from);
  void FocusGruppe(int nr);
  void Suchen(const QString &text);

  void CheckZeitbloecke();
  bool IstSichtbar(const TPlanGruppe &gruppe) const; // in the boxes
  void FillStartplaetze();
  void FillListe();
  void ShowJagdstartHinweis();
  TDefaults PanelWerte() const;
  bool FrageAendern(const MLText &caption);

  void miStlAnpassenClick();
  void miStlKopierenClick();
  void miStlPruefenClick();
  void btn_ResetKatClick();

  std::optional<TStartplan> FPlan;
  TDefaults FGeladen; // what the panel showed at first
  int FDragNr = 0;
  int FBoxen = 1;        // as many as the user wants to see
  int aktStartPlatz = 0; // 0 = all
  TVNMenuItem *miStlAnpassen, *miStlKopieren, *miRptUebersicht, *miStlPruefen;
  TVNSpinEdit *fld_StlDefStartboxen, *fld_StlDefVakant;
  TVNCombobox *fld_StlDefVakantUnit, *fld_StartplatzAusw;
  TVNWKZeitEdit *fld_StlDefStartInt, *fld_StartZ1, *fld_StartInt, *fld_Zeitlimit;
  TVNCheckbox *fld_StlOrgZeitblock;
  TVNTextEdit *fld_KatNr, *fld_KatKurz, *fld_KatLang, *fld_Anz, *fld_Bahnnr, *fld_BahnBez, *fld_BahnP1;
  TVNIntegerEdit *fld_Startbox, *fld_StartPlatz, *fld_Vakant;
  TVNButton *btn_ResetKat;
};

// By course. The vacant places of the classes are entries here, and count with their course.
class TZRStlOrganisationBahnForm : public TZRStlOrganisationKatForm
{
  Q_OBJECT
public:
  using TZRStlOrganisationKatForm::TZRStlOrganisationKatForm;

protected:
  const TPlanArt &Art() const override { return PlanBahnen; }
  void UpdateForm() override;
};

class TTolvaStlOrganisationKatForm : public TZRStlOrganisationKatForm
{
  Q_OBJECT
public:
  using TZRStlOrganisationKatForm::TZRStlOrganisationKatForm;
  bool MitZeitlimit() const override { return true; }
};

class TTolvaStlOrganisationBahnForm : public TZRStlOrganisationBahnForm
{
  Q_OBJECT
public:
  using TZRStlOrganisationBahnForm::TZRStlOrganisationBahnForm;
  bool MitZeitlimit() const override { return true; }
};
