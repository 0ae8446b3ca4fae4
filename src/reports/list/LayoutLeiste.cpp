/*
 * Runs the controls with which a user switches between the layouts of a report or its labels. Both
 * kinds share this code: the constructor picks the layout file, the argument for the editor and
 * the table of names and texts. Each action works on FLayout, then fills the combobox again from
 * it and tells the list through OnChanged. Build has to come before Read, which fills the
 * combobox; ReadFile does without it.
 */
#include "reports/list/LayoutLeiste.h"

#include "foundation/messages/FormHelpers.h"
#include "foundation/report/VNLabelLayout.h"
#include "foundation/report/VNReportWriter.h"
#include "shell/forms/BaseDlgForm.h"

// The object names, the class name of the editor and the messages in which the two kinds of layout
// differ. FArt refers to one of the two constants below.
struct TLayoutArt {
  const char *Editor, *Combo, *Edit, *Add, *Delete, *Reset;
  MLText Caption, Hint, WrongVersion, WrongDefaultVersion, NoDefault, ResetQuestion, NewLayouts;
};

namespace {
constexpr int ComboWidth = 130;

const TLayoutArt Bericht = {
    "TVNReportEditorForm",
    "fld_LayoutNamen",
    "miLayout",
    "miAddLayout",
    "miDeleteLayout",
    "miResetToDefault",
    "Bericht",
    "Ausgewaehltes Berichtslayout",
    "Falsche Version des Berichts-Layouts.\\\\nDas Layout wird auf die Berichts-Vorgabe zurueckgesetzt.",
    "Falsche Version der Berichts-Vorgabe",
    "Berichts-Vorgabe wurde nicht gefunden.\\\\nBitte installieren Sie die Berichts-Vorgaben neu.",
    "Alle Layouts fuer diesen Bericht werden auf die Vorgabe zurueckgesetzt.\\\\nDie individuellen Anpassungen gehen "
    "dabei verloren.",
    "Neue Berichtslayouts installiert",
};

const TLayoutArt Etiketten = {
    "TVNLabelEditorForm",
    "fld_LabelLayoutNamen",
    "miLabelLayout",
    "miAddLabelLayout",
    "miDeleteLabelLayout",
    "miResetLabelToDefault",
    "Etiketten",
    "Ausgewaehltes Etikettenlayout",
    "Falsche Version des Etiketten-Layouts.\\\\nDas Layout wird auf die Etiketten-Vorgabe zurueckgesetzt.",
    "Falsche Version der Etiketten-Vorgabe",
    "Etiketten-Vorgabe wurde nicht gefunden.\\\\nBitte installieren Sie die Etiketten-Vorgaben neu.",
    "Alle Etiketten-Layouts fuer diesen Bericht werden auf die Vorgabe zurueckgesetzt.\\\\nDie individuellen "
    "Anpassungen gehen dabei verloren.",
    "Neue Etikettenlayouts installiert",
};
} // namespace

// The variant keeps the exact pointer type, so it is made from the writer itself and not from
// FLayout, through which the editor could not get its TVNReportWriter * back.
TLayoutLeiste::TLayoutLeiste(TVNReportWriter &writer)
    : FLayout(writer),
      FEditorArgument(QVariant::fromValue(&writer)),
      FArt(Bericht)
{
}

TLayoutLeiste::TLayoutLeiste(TVNLabelLayout &labelLayout)
    : FLayout(labelLayout),
      FEditorArgument(QVariant::fromValue(&labelLayout)),
      FArt(Etiketten)
{
}

void TLayoutLeiste::Build(TBuild &bar)
{
  FNamen = bar.Add<TVNCombobox>(FArt.Combo, FArt.Caption, FArt.Hint, [this] {
    ReadLayout(FNamen->currentData().toInt());
    OnChanged();
  });
  FNamen->setFixedWidth(ComboWidth);
  LabelOf(FNamen)->setContentsMargins(8, 0, 6, 0);
  FEdit = bar.Item(FArt.Edit, "Bearbeiten", "Layout bearbeiten", "", [this] { Edit(); });
  // Without a registered editor the button stays visible but cannot be used.
  FEdit->setEnabled(IsFormRegistered(FArt.Editor));
  FControls = {
      FNamen,
      FEdit,
      bar.Item(FArt.Add, "Neu", "Neues Layout", "", [this] { Add(); }),
      bar.Item(FArt.Delete, "LoeschenDel", "Layout loeschen", "", [this] { Delete(); }),
      bar.Item(FArt.Reset, "Zuruecksetzen auf die Vorgabe", "Zuruecksetzen auf die Vorgabe", "", [this] { Reset(); }),
  };
}

void TLayoutLeiste::Hide()
{
  for (QWidget *control : FControls)
    control->hide();
}

void TLayoutLeiste::FillNamen()
{
  // Clearing and filling move the current index. With the signals blocked, nobody takes that for a
  // choice of the user.
  const QSignalBlocker filling(FNamen);
  FNamen->clear();
  for (const TLayoutName &layout : FLayout.ReadLAyoutNamen())
    FNamen->addItem(layout.Name, layout.Id);
  // The items carry the layout id as data, so the current layout is found by id and not by name or
  // position.
  FNamen->setCurrentIndex(FNamen->findData(FLayout.aktLAyoutId));
}

void TLayoutLeiste::Read()
{
  ReadFile();
  FillNamen();
}

void TLayoutLeiste::ReadFile()
{
  // Speaks up only for a file that could be read but has the wrong version. A missing or
  // unreadable file is replaced without this message.
  const auto tellWrongVersion = [this](const MLText &text) {
    if (FLayout.FileOK && !FLayout.CheckVersion())
      FehlerDlg(FLayout.ReportForm, text);
  };
  if (!FLayout.ReadFromFile({}, -1, true)) {
    tellWrongVersion(FArt.WrongVersion);
    // Two steps down: the user's file gives way to the shipped one, and when that fails too there
    // is nothing to work with, so the call aborts.
    if (!FLayout.ResetToDefault()) {
      tellWrongVersion(FArt.WrongDefaultVersion);
      FehlerDlgAbort(FLayout.ReportForm, FArt.NoDefault);
    }
  }
}

void TLayoutLeiste::InstallNewDefaults()
{
  int count = 0;
  // RunGuarded keeps a failed installation from stopping the caller; the layouts then stay as they
  // were read.
  if (FLayout.CheckRelDatum() || !RunGuarded([&] { count = FLayout.INsertNewDefaults(); }))
    return;
  // Read again even when the count is 0; the message below needs at least one new layout.
  Read();
  if (count > 0)
    MeldungDlg(FLayout.ReportForm, FArt.NewLayouts,
               MLTranslate("layout_New1") + '\n' + MLTranslate("layout_New2") + '\n' + MLTranslate("layout_New3"));
}

// Another window of the same list may have deleted it.
void TLayoutLeiste::ReadLayout(int layoutId)
{
  // Tries the wanted layout, then id 0, and last the whole file with its fallback to the shipped
  // one. The combobox is filled in each case, so it shows what was really loaded.
  if (!FLayout.ReadFromFile({}, layoutId)) {
    FehlerDlg(FLayout.ReportForm, "Layout wurde nicht gefunden.\\\\nEs wird auf das erste Layout zurueckgesetzt.");
    if (!FLayout.ReadFromFile({}, 0, true))
      Read();
  }
  FillNamen();
}

void TLayoutLeiste::Edit()
{
  // The hook is empty unless a list sets it, and calling an empty std::function throws.
  if (OnBeforeStore)
    OnBeforeStore();
  if (const auto editor = CreateDlgByName(FArt.Editor, FLayout.ReportForm, FEditorArgument)) {
    CopyFormIcon(FEdit, &*editor);
    editor->ShowModal();
  }
  // The editor writes to the file and not to this object, so the current layout is loaded again
  // under its id, also after a cancelled dialog.
  ReadLayout(FLayout.aktLAyoutId);
  OnChanged();
}

void TLayoutLeiste::Add()
{
  if (OnBeforeStore)
    OnBeforeStore();
  if (FLayout.AddNewLayout())
    FillNamen();
  // The hook has taken the list's own columns out, so OnChanged must follow to let the list put
  // them back, even if no layout was added.
  if (OnBeforeStore)
    OnChanged();
}

void TLayoutLeiste::Delete()
{
  // The first layout, index 0, cannot be deleted, so one remains to fall back on. An index of -1,
  // with nothing chosen, is refused as well.
  if (FNamen->currentIndex() <= 0)
    FehlerDlg(FLayout.ReportForm, "Dieses Layout darf nicht geloescht werden.");
  else if (FrageNeinDlg(FLayout.ReportForm, FLayout.aktLayoutName, "Dieses Layout wirklich loeschen?"))
    FLayout.DeleteLayout();
  FillNamen();
  OnChanged();
}

void TLayoutLeiste::Reset()
{
  if (!FrageDlg(FLayout.ReportForm, "Zuruecksetzen auf die Vorgabe", FArt.ResetQuestion))
    return;
  // The abort leaves the method, so the list hears of a change only after a successful reset.
  if (!FLayout.ResetToDefault())
    FehlerDlgAbort(FLayout.ReportForm, FArt.NoDefault);
  FillNamen();
  OnChanged();
}
