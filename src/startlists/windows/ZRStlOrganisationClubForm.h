#pragma once

#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "shell/forms/BaseWorkForm.h"

// "Startlisten-Organisation Vereine": the number and length of the time blocks, and the block of each club.
class TZRStlOrganisationClubForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void BuildViews() override;
  void OpenDatabase() override;
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void StoreLinks() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void UpdateWKZeitSpalte() override;
  void EingabePruefen() override;
  void WorkDBAfterPost(TTable &table) override;
  void keyPressEvent(QKeyEvent *event) override;

private:
  int Anz() const { return fld_StlOrgZeitblockAnz->Value().toInt(); }
  int AktEtappe() const; // of the focused column
  void CheckBloecke(bool isRequired);
  void CheckGroessteBloecke();
  void ShowBloecke();
  void miAutoStBlockClick();
  void miStBlockDuplicateClick();

  TVNMenuItem *miRptUebersicht, *miStBlockDuplicate, *miAutoStBlock;
  TVNCheckbox *fld_StlOrgZeitblock;
  TVNIntegerEdit *fld_StlOrgZeitblockAnz;
  TVNWKZeitEdit *fld_StlOrgZeitblockLaenge, *fld_LastStartzeit;
  TVNGroupbox *gb_BlockAnz;
  TVNAdvancedListbox *fld_BlockAnz;
  QHash<int, int> ClubAnzListe;
};
