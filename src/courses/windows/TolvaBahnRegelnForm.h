#pragma once
// The rules for being early or late and, in a second view, the time steps that all rules share.

#include "courses/Zeitstufen.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "shell/forms/BaseWorkForm.h"

#include <array>

class TTolvaBahnRegelnForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  void BuildViews() override;
  void OpenDatabase() override;
  void DoAfterShow() override { SetStufenSpalten(); }
  void WorkGridFocusedViewChanged() override;
  void RestoreOrgLayout() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;

  bool tvWorkGridDBEditKeyDown(const QKeyEvent &key) override;
  void DoPost() override;
  void DoCancel() override;
  void DoNewRecord() override;
  void EingabePruefen() override;
  void DoBeforeDelete() override { CheckRegelFrei(WorkDB.Int("IdNr")); }
  void WriteWithPost() override { PruefeUmnummerieren(); } // another computer may have used it since
  void WriteWithDelete() override { DoBeforeDelete(); }

private:
  using TZeitraster = std::array<TZeitstufen, 2>; // bonus and penalty
  static TZeitraster StoredZeitraster() { return {TZeitstufen::Gut(), TZeitstufen::Strafe()}; }
  bool IsRegelView() const { return ActiveView() == tvWorkGridDB; }

  void BuildRegelView();
  void SetStufenSpalten();
  void PruefeUmnummerieren();
  void CheckRegelFrei(int regelNr);
  void LoadStufen();

  void BuildZeitrasterView();
  void BuildPanels();
  void LoadZeitraster();
  void ZeitrasterChanged();
  void ShowFremdeStufen(); // what another computer has changed since, but for what was changed here
  TZeitraster TypedZeitraster() const;
  void FocusStufe(const TZeitstufen &stufen, int stufe);
  void PruefeZeitraster(TZeitraster raster);

  TTable RefRegelDB;
  TGridView *tvZeitraster = nullptr;
  TVNWKZeitEdit *fld_ZeitrasterUnit;
  int FEinheit = 0; // as it was stored
  TVNButton *btn_OK, *btn_Cancel;
};
