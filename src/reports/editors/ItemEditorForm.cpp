/*
 * Connects the menus, the canvas and the picture popup of an editor with its Items, which hold the
 * fields and the selection. Commands alter Items through Change, which also marks the layout as
 * changed; the canvas reports its own edits and selections by signals. UpdateMenu follows the
 * selection and the zoom and refreshes the canvas.
 */
#include "reports/editors/ItemEditorForm.h"

#include "foundation/settings/AppCfg.h"
#include "shell/forms/VNFileForm.h"

#include <QFileInfo>

void TItemEditorForm::BuildItemCommands(TBuild &menu, const TItemHints &hints)
{
  menu.Item("miInsertGrafik", "Grafik", "Grafik einfuegen", "", [this] { InsertGrafik(false); });
  menu.Item(VN(miDuplicate), "Duplizieren", hints.Duplicate, "",
            [this] { Change([this] { Items.DuplicateFields(); }); });
  menu.Item(VN(miDelete), "LoeschenDel", hints.Delete, "",
            [this] { Change([this] { Items.DeleteSelectedFields(); }); });
  TBuild adjust = menu.SubMenu(VN(miAdjustFields), VN(smAdjustFields), "Ausrichten", hints.Adjust)
                      .Panel("gb_AdjustFields", hints.Adjust);
  // The returned command runs long after this method has ended, so it keeps its own copy of edge.
  // The inner lambda may refer to it, as Change calls it at once.
  const auto align = [this](TLabelItems::TEdge edge) {
    return [this, edge] { Change([&] { Items.AlignSelectedFields(edge); }); };
  };
  adjust.Item("miAFLeft", "Links", "", "", align(TLabelItems::Left));
  adjust.Item("miAFRight", "Rechts", "", "", align(TLabelItems::Right));
  adjust.Item("miAFBottom", "Unten", "", "", align(TLabelItems::Bottom));
  adjust.Item("miAFWIdth", "Breite", "", "", align(TLabelItems::Width));
}

void TItemEditorForm::BuildZoom(TBuild &menu)
{
  menu.Separator();
  menu.Item(VN(miZoomIn), "Vergroessern", "Ansicht vergroessern", "", [this] { Zoom(1); });
  menu.Item(VN(miZoomOut), "Verkleinern", "Ansicht verkleinern", "", [this] { Zoom(-1); });
}

void TItemEditorForm::BuildArea()
{
  LabelFieldsEditor = new TVNLabelFieldsEditor(Items, LayoutScroller->Zoom());
  LayoutScroller->setWidget(LabelFieldsEditor); // and owns it
  LayoutScroller->ShowVertRuler();
  QPalette colors = LayoutScroller->palette();
  colors.setColor(QPalette::Window, VNColor::Disabled); // around the paper
  LayoutScroller->setPalette(colors);
  Connect(LabelFieldsEditor, &TVNLabelFieldsEditor::Geaendert, this, [this] { SetGeaendert(); });
  Connect(LabelFieldsEditor, &TVNLabelFieldsEditor::SelectionChanged, this, &TItemEditorForm::UpdateMenu);
  Connect(LabelFieldsEditor, &TVNLabelFieldsEditor::ShowLayoutMenu, this, [this] {
    // The popup serves the lead item, so the selection is first reduced to items of the lead's
    // kind.
    Items.KeepLikeLead();
    ShowFieldMenu();
  });

  TBuild picture = BuildPopup(smGrafikLayout, "smGrafikLayout").Panel("gb_Grafik", "Bild");
  picture.Add(VN(fld_GrafikDateiname))->setMinimumWidth(320);
  picture.Item(VN(miChoosePicture), "Datei auswaehlen", "", "", &TItemEditorForm::ChooseGrafik);
  // The same slot as for Enter: loading a picture also sets its width from its pixels.
  picture.Item("miSetOrgPictureSize", "Originalgroesse setzen", "", "", &TItemEditorForm::LoadGrafik);
  Connect(fld_GrafikDateiname, &QLineEdit::returnPressed, this, &TItemEditorForm::LoadGrafik);
  ShowHint("Rechte Maustaste: Feld-Eigenschaften");
}

void TItemEditorForm::UpdateMenu()
{
  TLayoutEditorForm::UpdateMenu();
  // Steps runs from -MostSteps to MostSteps, and at either end the command for that direction is
  // disabled.
  miZoomIn->setEnabled(LayoutScroller->Zoom().Steps < TLayoutZoom::MostSteps);
  miZoomOut->setEnabled(LayoutScroller->Zoom().Steps > -TLayoutZoom::MostSteps);
  miDelete->setEnabled(!Items.Selected.isEmpty());
  miDuplicate->setEnabled(!Items.Selected.isEmpty());
  // Items are aligned with the lead, so one alone has nothing to follow.
  miAdjustFields->setEnabled(Items.Selected.size() > 1);
  LabelFieldsEditor->Refresh();
}

void TItemEditorForm::CheckLayout()
{
  LabelFieldsEditor->setFocus();
  // Only a warning, and it names just the first such field even when there are several.
  if (const TLabelItem *item = Items.FindOutside())
    MeldungDlg(this, "Warnung",
               MLTranslate("Es befinden sich einige Felder ausserhalb des Etiketts.") + "\r\n" + item->DisplayText());
}

void TItemEditorForm::Change(const std::function<void()> &change)
{
  // When the change throws, the layout is not marked as changed.
  change();
  SetGeaendert();
}

void TItemEditorForm::Zoom(int steps)
{
  LayoutScroller->Skaliere(steps);
  // Needed after each step, both for the limits of the zoom commands and to refresh the canvas at
  // the new scale.
  UpdateMenu();
}

// --- pictures

void TItemEditorForm::InsertGrafik(bool isEmitLabel)
{
  Items.InsertNewGrafikField(LayoutScroller->FirstVisibleMM(), isEmitLabel);
  LabelFieldsEditor->setFocus();
  SetGeaendert();
}

void TItemEditorForm::ShowFieldMenu()
{
  // Needs a lead item. For one without a file the box shows the report folder, as a starting point
  // for choosing; LoadGrafik ignores a folder.
  const TLabelItem &item = *Items.Lead;
  fld_GrafikDateiname->setText(item.Dateiname.isEmpty() ? AppCfg->GetAppSettingsSubVerz("Report") : item.Dateiname);
  // An Emit label has a fixed picture, so only its original size can be set.
  fld_GrafikDateiname->setVisible(!item.IsEmitLabel);
  miChoosePicture->setVisible(!item.IsEmitLabel);
  // Only the visible part counts, so the popup opens inside the view even when the item begins
  // above or left of it.
  const QRect visible = LabelFieldsEditor->RectOf(item) & LabelFieldsEditor->visibleRegion().boundingRect();
  ShowPopup(smGrafikLayout, LabelFieldsEditor->mapToGlobal(visible.topLeft() + QPoint(10, 10)));
  if (!item.IsEmitLabel)
    fld_GrafikDateiname->setFocus();
}

void TItemEditorForm::ChooseGrafik()
{
  // A pasted path may be enclosed in quotes, which would not be found as a file name.
  QString fileName = fld_GrafikDateiname->text().remove('"');
  if (!SelectFile(this, fileName, {".jpg", ".jpeg", ".bmp", ".png"}, true))
    return;
  fld_GrafikDateiname->setText(fileName);
  LoadGrafik();
}

void TItemEditorForm::LoadGrafik()
{
  HideSubMenus(this);
  const QString fileName = fld_GrafikDateiname->text().remove('"');
  // A folder means that no file was chosen yet, so the item stays as it is and the layout is not
  // marked.
  if (Items.Lead && !QFileInfo(fileName).isDir())
    Change([&] { Items.LoadImage(*Items.Lead, fileName); });
}
