#pragma once
// An editor in which items are placed freely: those of a label, or the pictures of a report page.

#include "reports/editors/LayoutEditorForm.h"
#include "reports/editors/VNLabelFieldsEditor.h"

class TItemEditorForm : public TLayoutEditorForm
{
  Q_OBJECT
public:
  using TLayoutEditorForm::TLayoutEditorForm;
  TLabelItems Items;

protected:
  struct TItemHints {
    MLText Duplicate, Delete, Adjust;
  };
  void BuildItemCommands(TBuild &menu, const TItemHints &hints);
  void BuildZoom(TBuild &menu);
  void BuildArea() override;
  void UpdateMenu() override; // and the canvas
  void CheckLayout() override;
  virtual void ShowFieldMenu(); // for the lead item

  void InsertGrafik(bool isEmitLabel);
  void Change(const std::function<void()> &change);

  TVNLabelFieldsEditor *LabelFieldsEditor;

private:
  void Zoom(int steps);
  void ChooseGrafik();
  void LoadGrafik();

  TVNMenuItem *miDuplicate, *miDelete, *miAdjustFields, *miZoomIn, *miZoomOut, *miChoosePicture;
  TVNSubMenu *smAdjustFields, *smGrafikLayout;
  TVNTextEdit *fld_GrafikDateiname;
};
