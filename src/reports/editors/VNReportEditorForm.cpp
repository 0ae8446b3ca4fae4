/*
 * Shows each line definition that has columns as its own line editor and edits them through two
 * popup menus. The editor activated last becomes ActiveLine, on which the column commands work,
 * mostly through ChangeSelected. Columns are edited in the line editors and reach the writer in
 * SaveLayout, whereas the default font changes there at once. Each change ends in SetGeaendert,
 * and UpdateMenu passes font, print width and active state on to the lines. Loading discards the
 * line editors and builds new ones.
 */
#include "reports/editors/VNReportEditorForm.h"

#include "foundation/messages/FormHelpers.h"
#include "reports/editors/VNReportGrafikEditorForm.h"
#include "reports/output/VNPrintDlgForm.h"
#include "reports/output/VNReportPrint.h"

static const TFormRegistration<TVNReportEditorForm> Registration;

// Definition 0 is the header; definition 2, for example, is looked up as ztList + 2.
static int ZeilenTypOf(int aznr)
{
  return aznr == 0 ? ztHeader : ztList + aznr;
}

// ActiveLine must be set, which holds once a line has been activated. The layout is marked as
// changed even if no column is selected.
template <class TChange> void TVNReportEditorForm::ChangeSelected(const TChange &change)
{
  for (TLineColumn &column : ActiveLine->Line.Columns)
    if (column.IsSelected)
      change(column);
  SetGeaendert();
}

// --- controls

void TVNReportEditorForm::BuildMenus(TBuild &page)
{
  setWindowTitle("Berichts-Layout Editor");
  HelpContext = 10140;
  TBuild menu = page.Panel<TVNMenuBar>("mnRepEdMenue");
  BuildLayoutItems(menu);
  menu.Item(VN(miDrucker), "Drucker-Einstellungen", "Drucker-Einstellungen aendern", "",
            [this] { EditPrinter(*CreateDlg<TVNPrintDlgForm>(this, Layout()), miDrucker); });
  menu.Item(VN(miReportGrafik), "Grafik", "Grafiken im Bericht bearbeiten", "",
            &TVNReportEditorForm::miReportGrafikClick);
  menu.Item("miSelectDefaultFont", "Vorgabe-Font", "Vorgabe-Font fuer den Bericht einstellen", "",
            &TVNReportEditorForm::miSelectDefaultFontClick);
  BuildClose(menu);
}

void TVNReportEditorForm::BuildArea()
{
  LayoutScroller->setWidgetResizable(true);
  LayoutScroller->setWidget(new QWidget); // and owns it
  LayoutScroller->setFocusPolicy(Qt::StrongFocus);
  FLines = new QVBoxLayout(LayoutScroller->widget());
  FLines->setContentsMargins({});
  FLines->setSpacing(0);
  // The stretch stays last and takes the spare height, so the lines keep to the top.
  FLines->addStretch();
  BuildColumnMenu();
  BuildColumnsMenu();
  ShowHint("Spalten am Namen verschieben, am Rand verbreitern. Rechte Maustaste: Spalten-Eigenschaften");
}

void TVNReportEditorForm::BuildColumnMenu()
{
  TBuild popup = BuildPopup(smReportLine, "smReportLine");
  TBuild text = popup.Panel("gb_Text", "Text");
  text.Item(VN(miText), "Text", "Ueberschrift fuer diese Spalte aendern", "", &TVNReportEditorForm::miTextClick);
  // An empty LabelText stands for the default heading, just as a Font without value stands for the
  // default font.
  text.Item(VN(miSetStandardText), "Vorgabe-Text", "Ueberschrift fuer diese Spalte auf die Vorgabe zuruecksetzen", "",
            [this] { ChangeSelected([](TLineColumn &column) { column.LabelText.clear(); }); });
  text.Item("miFont", "Font", "Font fuer diese Spalte setzen", "", &TVNReportEditorForm::miFontClick);
  text.Item("miSetDefaultFont", "Vorgabe-Font", "Font fuer diese Spalte auf die Vorgabe zuruecksetzen", "",
            [this] { ChangeSelected([](TLineColumn &column) { column.Font.reset(); }); });
  BuildFormatItems(
      popup, [this](TTextFormat format) { ChangeSelected([&](TLineColumn &column) { column.Format = format; }); });
  TBuild width = popup.Panel("gb_Breite", "Breite");
  width.Item(VN(miAdjustColWidths), "Spaltenbreiten anpassen", "Breite der markierten Spalten anpassen", "",
             &TVNReportEditorForm::miAdjustColWidthsClick);
  width.Item(VN(miCloneColumns), "Serienspalten anpassen", "Alle Spalten dieser Serie auf die aktuelle Spalte anpassen",
             "", &TVNReportEditorForm::miCloneColumnsClick);
  width.Item("miSeitenBreite", "Seitenbreite", "Zeile auf die Seitenbreite anpassen", "",
             &TVNReportEditorForm::miSeitenBreiteClick);
  width.Indented().Add(VN(miSeitenbreiteFont), "Font skalieren", "Font mit skalieren");
}

void TVNReportEditorForm::BuildColumnsMenu()
{
  BuildPopup(smReportLineColumns, "smReportLineColumns")
      .Panel(VN(gb_ReportLineColumns), "Spalten")
      .Add(VN(fld_ReportLineColumns));
  fld_ReportLineColumns->SetMovable(Layout().EditErlaubt);
  // Rows and columns share their index, because the list is filled with all columns in order,
  // hidden ones included, and row moves are repeated in the line.
  Connect(fld_ReportLineColumns, &TVNAdvancedListbox::ItemChecked, this, [this](int row) {
    ActiveLine->Line.SetColumnVisible(row, fld_ReportLineColumns->IsChecked(row));
    SetGeaendert();
  });
  Connect(fld_ReportLineColumns->model(), &QAbstractItemModel::rowsMoved, this,
          [this](const QModelIndex &, int from, int, const QModelIndex &, int before) {
            // Qt reports the row before which the entry is dropped, counted before it is taken
            // out. Moving row 1 between 3 and 4 reports 4 and ends at index 3; moving row 3 to the
            // top reports 0 and needs no correction.
            ActiveLine->Line.MoveColumn(from, before > from ? before - 1 : before);
            SetGeaendert();
          });
}

void TVNReportEditorForm::TranslateTexts()
{
  if (parentWidget())
    setWindowTitle(windowTitle() + " - " + parentWidget()->windowTitle());
}

void TVNReportEditorForm::AddLineEditor(int aznr)
{
  const TRptLabelListe &columns = Layout().RptLabelListe[aznr];
  QString title = aznr == 0 ? MLTranslate("rpt_Header") : MLTranslate("rpt_Line") + ' ' + QString::number(aznr);
  if (!columns.Name.isEmpty())
    title += ": " + MLTranslate(columns.Name);
  auto *editor =
      new TVNReportLineEditor({columns, Layout().FindFirstzTypLine(ZeilenTypOf(aznr))}, title, Layout().EditErlaubt);
  // The map does not hold the new editor yet, so its size is the place after the existing lines
  // and before the stretch. That works only while definitions are added in ascending order, and
  // the insertion must come before the map entry.
  FLines->insertWidget(ReportLines.size(), editor); // owned by the area
  ReportLines[aznr] = editor;
  // The line becomes active before UpdateMenu runs, so that the refresh highlights it and not the
  // former one.
  Connect(editor, &TVNReportLineEditor::Activated, this, [this, editor] {
    ActiveLine = editor;
    UpdateMenu();
  });
  Connect(editor, &TVNReportLineEditor::Geaendert, this, [this] { SetGeaendert(); });
  Connect(editor, &TVNReportLineEditor::ShowLayoutMenu, this, &TVNReportEditorForm::ShowColumnMenu);
  Connect(editor, &TVNReportLineEditor::ShowColumnsMenu, this, &TVNReportEditorForm::ShowColumnsMenu);
}

// Asked anew each time, so a changed printer takes effect at the next refresh.
int TVNReportEditorForm::DruckBreite() const
{
  return GetPrinterSheet(Layout(), Layout().SelectPrinter()).DruckBreite();
}

void TVNReportEditorForm::UpdateMenu()
{
  TLayoutEditorForm::UpdateMenu();
  const int druckBreite = DruckBreite();
  for (TVNReportLineEditor *editor : ReportLines)
    editor->Refresh(Layout().DefaultFont, druckBreite, editor == ActiveLine);
}

// --- the layout

void TVNReportEditorForm::LoadLayout()
{
  // ActiveLine would point to a deleted editor, so it is cleared first. The map is emptied before
  // its old editors are deleted, so no walk through ReportLines can meet one of them.
  ActiveLine = nullptr;
  qDeleteAll(std::exchange(ReportLines, {}));
  // Definitions without columns get no editor, so the keys can have gaps, such as 0 and 2.
  for (int aznr = 0; aznr < int(Layout().RptLabelListe.size()); ++aznr)
    if (!Layout().RptLabelListe[aznr].IsEmpty())
      AddLineEditor(aznr);
}

void TVNReportEditorForm::ConfirmSerien(const QStringList &captions, const MLText &one, const MLText &several)
{
  // No captions, no question. One caption picks the singular text, several the plural, and the
  // names are joined by semicolons.
  if (!captions.isEmpty() && !FrageNeinDlg(this, "Warnung",
                                           MLTranslate(captions.size() == 1 ? one : several) + ": " +
                                               captions.join("; ") + '\n' + MLTranslate("Trotzdem speichern?")))
    Abort();
}

void TVNReportEditorForm::SaveLayout()
{
  // Both questions are put for each line before the writer's columns are touched.
  for (const TVNReportLineEditor *editor : ReportLines) {
    ConfirmSerien(editor->Line.CheckSerienSpaltenAnzeige(), "Diese Spalte sollte nicht versteckt werden",
                  "Diese Spalten sollten nicht versteckt werden");
    ConfirmSerien(editor->Line.CheckSerienSpaltenReihenfolge(), "Diese Spalte ist aus der Reihe",
                  "Diese Spalten sind aus der Reihe");
  }
  TVNReportWriter &writer = Layout();
  // The copy serves twice: it restores the columns if saving fails, and it tells FollowColumns
  // what they were before.
  const auto before = writer.RptLabelListe;
  for (const int aznr : ReportLines.keys())
    writer.RptLabelListe[aznr] = ReportLines[aznr]->Line.ToLabelListe();
  // If saving the printer settings fails, the layout settings are not tried.
  if (!writer.SavePrinterSettings() || !writer.SaveLAyoutSettings()) {
    writer.RptLabelListe = before;
    Abort();
  }
  // Reached with the new columns saved; the sizes are calculated last, from the final columns.
  writer.FollowColumns(before);
  writer.CalcSizes();
}

void TVNReportEditorForm::miReportGrafikClick()
{
  const auto editor = CreateDlg<TVNReportGrafikEditorForm>(this, Layout());
  CopyFormIcon(miReportGrafik, &*editor);
  editor->ShowModal();
  // An earlier unsaved change stays marked even if the pictures were left alone.
  SetGeaendert(Geaendert() || editor->Geaendert());
}

void TVNReportEditorForm::miSelectDefaultFontClick()
{
  // Without a chosen font nothing is changed or marked.
  if (const auto font = AskForFont(Layout().DefaultFont)) {
    Layout().DefaultFont = *font;
    SetGeaendert();
  }
}

// --- the columns

void TVNReportEditorForm::ShowColumnsMenu(const QPoint &globalPos)
{
  constexpr int Frame = 60, LeastWidth = 220, LeastRows = 8;
  TVNAdvancedListbox &list = *fld_ReportLineColumns;
  list.clear();
  for (const TLineColumn &column : ActiveLine->Line.Columns)
    list.AddCheckItem(column.GetDescription(), column.ShowField);
  list.setCurrentRow(0);
  gb_ReportLineColumns->SetCaption(ActiveLine->Title);
  // Needs at least one row, as its height is the divisor below; lines without columns have no
  // editor and so never get here.
  const int row = list.sizeHintForRow(0), room = height() - mapFromGlobal(globalPos).y() - Frame;
  // With 30 columns, rows of 20 pixels and room for 300, the list shows 15 rows and scrolls. With
  // room for 100 it still shows 8, and with 5 columns just 5.
  list.setFixedSize(std::max(LeastWidth, list.sizeHintForColumn(0) + Frame),
                    std::min(list.count(), std::max(LeastRows, room / row)) * row + 2 * list.frameWidth());
  ShowPopup(smReportLineColumns, globalPos);
  list.setFocus();
}

// The reference points into the active line's columns, so it should be used at once and not kept
// across a change of that list.
const TLineColumn &TVNReportEditorForm::LastClicked() const
{
  return ActiveLine->Line.Columns[ActiveLine->Line.LastClicked];
}

void TVNReportEditorForm::ShowColumnMenu(const QPoint &globalPos)
{
  const TReportLineColumns &line = ActiveLine->Line;
  ShowFormat(LastClicked().Format);
  // Equal widths make sense from two selected columns on, and heading commands only if the line
  // prints a header. Cloning needs more than one column in the series, counted from the edited
  // columns and not from the saved ones.
  miAdjustColWidths->setEnabled(line.SelectedCount() > 1);
  miText->setEnabled(line.HeaderAusgeben());
  miSetStandardText->setEnabled(line.HeaderAusgeben());
  miCloneColumns->setEnabled(line.ToLabelListe().GetAnzReihenFelder(LastClicked().FeldId, false) > 1);
  ShowPopup(smReportLine, globalPos);
}

void TVNReportEditorForm::miTextClick()
{
  if (const auto text = AskForText(LastClicked().GetDisplayText(), LastClicked().GetDescription()))
    ChangeSelected([&](TLineColumn &column) { column.SetText(*text); });
}

void TVNReportEditorForm::miFontClick()
{
  // The dialog starts with the column's own font, or with the default if it has none.
  if (const auto font = AskForFont(LastClicked().Font.value_or(Layout().DefaultFont)))
    ChangeSelected([&](TLineColumn &column) { column.Font = font; });
}

void TVNReportEditorForm::miAdjustColWidthsClick()
{
  // The width is copied before the loop, so each selected column gets the same value.
  ChangeSelected([breite = LastClicked().Breite](TLineColumn &column) { column.Breite = breite; });
}

void TVNReportEditorForm::miCloneColumnsClick()
{
  ActiveLine->Line.CloneLastClickedToSerienColumns();
  SetGeaendert();
}

void TVNReportEditorForm::miSeitenBreiteClick()
{
  // The font is handed over only if the checkbox asks for it to be scaled too; otherwise the
  // pointer is null.
  ActiveLine->Line.ScaleLine(DruckBreite(), miSeitenbreiteFont->isChecked() ? &Layout().DefaultFont : nullptr);
  SetGeaendert();
}
