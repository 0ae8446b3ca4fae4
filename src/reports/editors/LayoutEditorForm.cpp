/*
 * Builds the frame that the layout editors derive from and drives loading, saving and closing.
 * DoInit loads the layout through the virtual LoadLayout, and miPostClick hands name and PDF page
 * to Layout() before the virtual SaveLayout writes them. FGeaendert links the parts: edits set it,
 * loading and saving clear it, and it decides whether the menu items are enabled and whether
 * closing asks first. Steps that fail leave by an abort, so the entry points that Qt calls wrap
 * them in RunGuarded.
 */
#include "reports/editors/LayoutEditorForm.h"

#include "foundation/messages/FormHelpers.h"
#include "foundation/report/LayoutFile.h"
#include "reports/editors/VNFontForm.h"
#include "reports/editors/VNLayoutTextForm.h"
#include "reports/output/PrinterSettingsForm.h"

#include <QTimer>

// --- controls

void TLayoutEditorForm::BuildControls(TBuild &page)
{
  AllowResize = true;
  IsDarkLayer = false;
  // The page fills from top to bottom, so the menus come before the scroller and the status line
  // after it. BuildArea runs last because it needs LayoutScroller.
  BuildMenus(page.Tight());
  page.Add(VN(LayoutScroller));
  TBuild status = page.Panel<TVNStatusLine>("StatusLine");
  status.Add(VN(stf_Geaendert))->setMinimumWidth(70);
  status.Separator();
  status.Add(VN(stf_Hint));
  BuildArea();
}

void TLayoutEditorForm::BuildLayoutItems(TBuild &menu)
{
  menu.Item(VN(miPost), "Speichern", "Layout speichern", "", &TLayoutEditorForm::miPostClick);
  menu.Item(VN(miCancel), "Zuruecksetzen", "Aenderungen zuruecksetzen", "", &TLayoutEditorForm::miCancelClick);
  menu.Add(VN(fld_LayoutName), "Bezeichnung", "Bezeichnung", [this] { SetGeaendert(); })->setFixedWidth(180);
  fld_LayoutName->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
  LabelOf(fld_LayoutName)->setContentsMargins(8, 0, 6, 0);
}

void TLayoutEditorForm::BuildClose(TBuild &menu)
{
  menu.Separator();
  menu.Item("miClose", "Schliessen", "Editor schliessen", "", &TLayoutEditorForm::reject);
}

// The form owns the popup as its parent. The caller's pointer is set before the builder is
// returned, so items can be added at once.
TBuild TLayoutEditorForm::BuildPopup(TVNSubMenu *&popup, const char *name)
{
  popup = new TVNSubMenu(this);
  popup->setObjectName(name);
  return TBuild(popup);
}

void TLayoutEditorForm::BuildFormatItems(TBuild &popup, const std::function<void(TTextFormat)> &set)
{
  TBuild group = popup.Panel(VN(gb_Format), "Ausrichtung");
  // The order must follow TTextFormat, since ShowFormat compares the index with the format. Each
  // lambda holds its own copy of the callback, which has to outlive this call.
  FFormatItems = {group.Item("midtLeft", "Links", "", "", [set] { set(tfLeft); }),
                  group.Item("midtCenter", "Zentriert", "", "", [set] { set(tfCenter); }),
                  group.Item("midtRight", "Rechts", "", "", [set] { set(tfRight); })};
  group.Stretch();
  for (TVNMenuItem *item : FFormatItems)
    item->setCheckable(true);
}

// A format that matches no index, such as -1, leaves all three unticked.
void TLayoutEditorForm::ShowFormat(int format, bool enabled)
{
  gb_Format->setEnabled(enabled);
  for (int i = 0; i < int(FFormatItems.size()); ++i)
    FFormatItems[i]->setChecked(i == format);
}

void TLayoutEditorForm::ShowPopup(TVNSubMenu *popup, const QPoint &globalPos)
{
  popup->PopupFromPos(mapFromGlobal(globalPos));
}

void TLayoutEditorForm::ShowHint(const MLText &hint)
{
  QString text = MLTranslate(hint);
  if (Layout().SelectPrinter().Name.isEmpty())
    text += "   -   " + MLTranslate("Drucker nicht gefunden") + ": " + MLTranslate("Es wird mit A4 gerechnet.");
  stf_Hint->setText(text);
}

// --- loading, saving, closing

void TLayoutEditorForm::DoInit()
{
  BottomPanel->hide();
  LayoutScroller->setFocus(); // a stray key must not rename the layout
  Load();
}

// A warning belongs over the editor, so it waits until that is on the screen.
void TLayoutEditorForm::DoAfterShow()
{
  // The timer calls from the event loop, where an abort from CheckLayout must not get out, hence
  // the guard. With this as context the call is dropped if the form is gone by then.
  QTimer::singleShot(0, this, [this] { RunGuarded([this] { CheckLayout(); }); });
}

void TLayoutEditorForm::Load()
{
  fld_LayoutName->setText(Layout().aktLayoutName);
  const TPdfPage pdfPage = GetPdfPage(Layout());
  // A PDF page that differs from both the default and the shown page was chosen on purpose, and
  // saving then leaves it alone. Without a shown page, only the default one counts as following.
  FPdfFollows = pdfPage == TPdfPage() || pdfPage == ShownPage();
  LoadLayout();
  // Stands last, because filling the controls may itself have marked the layout as changed.
  SetGeaendert(false);
}

void TLayoutEditorForm::SetGeaendert(bool geaendert)
{
  FGeaendert = geaendert;
  stf_Geaendert->setText(geaendert ? MLTranslate("Geaendert") : QString());
  UpdateMenu();
}

// An override has to call this too, or saving and resetting keep their old state.
void TLayoutEditorForm::UpdateMenu()
{
  miPost->setEnabled(FGeaendert);
  miCancel->setEnabled(FGeaendert);
}

void TLayoutEditorForm::miPostClick()
{
  const QString name = fld_LayoutName->text().trimmed();
  // Checked before Layout() is touched, so an empty name changes nothing.
  if (name.isEmpty())
    FehlerDlgAbort(this, "Bitte geben Sie eine Bezeichnung ein!");
  Layout().aktLayoutName = name;
  if (const auto page = ShownPage(); page && FPdfFollows)
    SetPdfPage(Layout(), *page);
  // An abort in here skips the next line, so the changes stay marked and AskForSaving returns
  // false.
  SaveLayout();
  SetGeaendert(false);
  CheckLayout();
}

void TLayoutEditorForm::ResetLayout()
{
  Layout().ReadFromFile({}, Layout().aktLAyoutId);
}

void TLayoutEditorForm::miCancelClick()
{
  ResetLayout();
  Load();
  CheckLayout();
}

bool TLayoutEditorForm::AskForSaving()
{
  return !FGeaendert || !FrageDlg(this, windowTitle(), "Aenderungen speichern?") ||
         RunGuarded([this] { miPostClick(); });
}

// Closing after a successful save ends with mrCancel as well, so a caller learns nothing about
// saving from the result.
void TLayoutEditorForm::reject()
{
  RunGuarded([this] {
    if (CanClose())
      done(mrCancel);
  });
}

// --- dialogs

bool TLayoutEditorForm::EditPrinter(TPrinterSettingsForm &dialog, const TVNMenuItem *item)
{
  dialog.setWindowTitle(item->toolTip());
  dialog.SetSettingsOnly();
  CopyFormIcon(item, &dialog);
  if (dialog.ShowModal() != mrOk)
    return false;
  SetGeaendert();
  return true;
}

// Empty after a cancel. Unlike EditPrinter it does not mark the layout as changed, which is left
// to the caller.
std::optional<TFont> TLayoutEditorForm::AskForFont(const TFont &font)
{
  const auto dialog = CreateDlg<TVNFontForm>(this, font);
  return dialog->ShowModal() == mrOk ? std::optional(dialog->GetFont()) : std::nullopt;
}

std::optional<QString> TLayoutEditorForm::AskForText(const QString &text, const QString &caption)
{
  const auto dialog = CreateDlg<TVNLayoutTextForm>(this, text, caption);
  return dialog->ShowModal() == mrOk ? std::optional(dialog->Fixedtext) : std::nullopt;
}
