/*
 * Shows the entries in a read-only grid and lets the user edit the biography and VIP mark of the
 * focused one in a panel below. The grid runs on WorkDB, while text and mark live in SpMemoDB and
 * are looked up by IdNr. LoadMemo fills the panel when the focus changes; the first input puts
 * WorkDB into edit state, which keeps LoadMemo from overwriting it. DoPost stores text and mark in
 * SpMemo and then ends the edit through DoCancel, since nothing in WorkDB itself is to be saved.
 */
#include "speaker/windows/ZRSpBiografieForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNMemoEdit.h"
#include "foundation/text/Allgemein.h"
#include "platform/windows/Feedback.h"
#include "speaker/Biografien.h"

static const TFormRegistration<TZRSpBiografieForm> Registration;

void TZRSpBiografieForm::BuildCommands(TBuild &menu)
{
  miInsert->hide();
  miDelete->hide();
  menu.Item(VN(miRptUebersicht), "Uebersicht", "Uebersicht Biografien", "", [this] { OpenReport(6080001); });
}

void TZRSpBiografieForm::BuildViews()
{
  setWindowTitle("Biografien");
  resize(1150, 640);
  HelpContext = 6080;
  miFormate->hide();
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(SpMemoDB, "SpMemo");
  UseTable(KatDB, "Kat");
  UseTable(ClubDB, "Club");
  UseTable(WorkDB, "Teiln");
  TGridColumns columns{{"IdNr", "Eingabereihenfolge", 120, {}, coHidden},
                       {"StartNr", "Startnr", 60},
                       {"DBIdNr", "Db Id", 80, {}, coHidden},
                       {"ChipNr1", "Chipnr", 75, {}, coHidden},
                       {"Name", "Nachname", 120, {}, coKeep, 1},
                       {"Vorname", "", 100, {}, coNone, 2},
                       {"KatNr", "Kategorie", 80},
                       {"ClubNr", "Verein", 150},
                       {"VIP", "VIP", 45, {}, coUnbound},
                       {"SpText", "Text", 330, {}, coUnbound}};
  for (const char *feld : {"Num1", "Num2", "Num3", "Text1", "Text2", "Text3"})
    columns += TGridColumnDef{feld, "", 80, {}, coHidden};
  tvWorkGridDB = AddView(
      {.Name = "tvWorkGridDB", .Table = &WorkDB, .Columns = columns, .NoDataText = "Keine Teilnehmer gefunden"});
  tvWorkGridDB->SetReadOnly(true);
  const auto text = [this](const char *spalte, const std::function<QString(const TGridRecord &)> &textOf) {
    tvWorkGridDB->Column(spalte)->OnGetText = textOf;
    tvWorkGridDB->Column(spalte)->SetAlignment(Qt::AlignLeft);
  };
  text("KatNr", [this](const TGridRecord &teiln) { return GetKatKurzStr(teiln.Value("KatNr"), KatDB); });
  text("ClubNr", [this](const TGridRecord &teiln) { return GetClubStr(teiln.Value("ClubNr"), ClubDB, false); });
  text("SpText",
       [this](const TGridRecord &teiln) { return BiografieZeile(GetBiografie(teiln.Value("IdNr"), SpMemoDB)); });
  // Locate must stay on the left: it moves SpMemoDB to the record from which SpVIP is then read.
  // An entry without a record is no VIP.
  const auto isVIP = [this](const TGridRecord &teiln) {
    return SpMemoDB.Locate("IdNr", teiln.Value("IdNr")) && SpMemoDB.Bool("SpVIP");
  };
  text("VIP", [isVIP](const TGridRecord &teiln) { return isVIP(teiln) ? QString("X") : QString(); });
  tvWorkGridDB->OnDrawCell = [isVIP](TGridCellLook &cell) {
    if ((cell.Column.Name() == "VIP" || cell.Column.Name() == "SpText") && isVIP(cell.Record))
      cell.Fill = QColor(255, 221, 255);
  };
  tvWorkGridDB->Column("Name")->SortPartner = tvWorkGridDB->Column("Vorname");
  Connect(tvWorkGridDB, &TGridView::FocusedRowChanged, this, &TZRSpBiografieForm::LoadMemo);

  TBuild bio(spWorkBottom->Content());
  bio.Add<TVNLabel>("lbl_Hint", "Der Text kann maximal 255 Zeichen lang sein und aus mehreren Zeilen bestehen.");
  bio.Add(VN(fld_SpMemoText), "", "", &TZRSpBiografieForm::fld_SpMemoTextChange);
  TBuild row = bio.Row();
  row.Add(VN(fld_SpVIP), "VIP (Extra-Markierung)", "", &TZRSpBiografieForm::fld_SpMemoTextChange);
  row.Add(VN(btn_Post), "Speichern", "", [this] { miPostClick(); });
  row.Add(VN(btn_Cancel), "Zuruecksetzen", "", [this] { miCancelClick(); });
  row.Stretch();
  SetDiscardsInput(btn_Cancel);
  spWorkBottom->SetOpenedSize(200);
  spWorkBottom->show();
}

void TZRSpBiografieForm::OpenDatabase()
{
  RunDBStep([] { CheckBiografien(); }, "SpMemo");
  TBaseWorkForm::OpenDatabase();
}

void TZRSpBiografieForm::UpdateForm()
{
  RunDBStep([] { CheckBiografien(); }, "SpMemo");
  TBaseWorkForm::UpdateForm();
  LoadMemo();
}

void TZRSpBiografieForm::UpdateMenuExtra()
{
  btn_Post->setEnabled(FGeaendert);
  btn_Cancel->setEnabled(FGeaendert);
}

// Painting moves the cursor of the notes, so each of these looks up the entry that is shown.

void TZRSpBiografieForm::LoadMemo()
{
  if (Creating || !WorkDB.Active() || WorkDB.IsEditing())
    return;
  FSpMemoUpdating = true;
  const auto done = qScopeGuard([this] { FSpMemoUpdating = false; });
  // GetBiografie is also relied on to leave SpMemoDB on the entry, as SpVIP is read from there
  // next. FGesehen keeps the text as stored, for DoPost to compare with.
  FGesehen = FText = GetBiografie(WorkDB.Value("IdNr"), SpMemoDB);
  FVIPGesehen = !FText.isEmpty() && SpMemoDB.Bool("SpVIP");
  fld_SpVIP->setChecked(FVIPGesehen);
  fld_SpMemoText->SetText(FText == KeineBiografie ? QString() : FText);
  // Read back from the field, so that fld_SpMemoTextChange compares lengths of texts in the same
  // form.
  FText = fld_SpMemoText->Text();
  spWorkBottom->SetCaption(QString(GetLayoutName(WorkDB, 0)));
}

void TZRSpBiografieForm::fld_SpMemoTextChange()
{
  if (FSpMemoUpdating || Creating || WorkDB.RecordCount() == 0)
    return;
  const QString text = fld_SpMemoText->Text();
  // A line break counts twice because DoPost stores it as two characters. With the limit of 255
  // from the hint, 253 characters including 3 line breaks count as 256 and are refused.
  if (text.size() + text.count('\n') > MaxBiografie) {
    FSpMemoUpdating = true;
    // Takes the cursor back by what the text has grown: 10 characters pasted at 100 leave it at
    // 110, and 110 - 10 gives 100 again. The clamp below keeps it inside the restored text.
    const int position = fld_SpMemoText->textCursor().position() - int(text.size() - FText.size());
    fld_SpMemoText->SetText(FText);
    QTextCursor cursor = fld_SpMemoText->textCursor();
    cursor.setPosition(std::clamp(position, 0, int(FText.size())));
    fld_SpMemoText->setTextCursor(cursor);
    FSpMemoUpdating = false;
    Beep();
    return;
  }
  FText = text;
  // The edit state only marks that there is input; the guard keeps it from being started anew with
  // each keystroke.
  if (!WorkDB.IsEditing()) {
    WorkDB.Edit();
    WorkDB.Set("Name", WorkDB.Value("Name")); // an entry in which nothing was set would be left without a word
  }
}

void TZRSpBiografieForm::DoPost()
{
  if (!WorkDB.IsEditing())
    return;
  const QString text = QString(fld_SpMemoText->Text()).replace('\n', "\r\n");
  RunDBStep(
      [&] {
        SpMemoDB.Refresh();
        const QString jetzt = GetBiografie(WorkDB.Value("IdNr"), SpMemoDB);
        const bool isGeaendert = fld_SpVIP->isChecked() != FVIPGesehen;
        // If the user left the box alone, the mark stored now is kept, so a change made elsewhere
        // in the meantime survives.
        const bool isVIP = isGeaendert ? fld_SpVIP->isChecked() : !jetzt.isEmpty() && SpMemoDB.Bool("SpVIP");
        // The question comes only if the stored text is neither the one seen nor the new one: seen
        // A, typed B, now C asks; now B does not.
        if (jetzt != FGesehen && jetzt != text)
          FrageUeberschreiben(MLTranslate("Text") + ": " + jetzt + "\r\n");
        StoreBiografie(WorkDB.Int("IdNr"), text, isVIP);
      },
      "SpMemo");
  DoCancel();
}

void TZRSpBiografieForm::DoCancel()
{
  // Must come before LoadMemo, which returns at once while WorkDB is being edited.
  WorkDB.Cancel();
  SpMemoDB.Refresh();
  LoadMemo();
  // The VIP and text columns are unbound and drawn from SpMemoDB, so the grid is told to repaint.
  tvWorkGridDB->viewport()->update();
  FocusGrid();
}
