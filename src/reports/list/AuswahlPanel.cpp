/*
 * Fills a grid with the records that a list can report on and keeps track of which are selected.
 * Define takes the description of the list once, Open binds AuswDB to the data of a stage, and
 * Refresh loads it again; both go through Fill and then KeepSelection. There the view's
 * AllSelected decides whether new rows are selected too. The filter and the column texts read
 * FAuswahl and FDaten at each call, so they follow the stage last opened.
 */
#include "reports/list/AuswahlPanel.h"

#include "eventdb/event/UrWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/FormCore.h"

#include <QLayout>

namespace {
constexpr int MaxRemembered = 10, LeastHeight = 150, MenuWidth = 190;
}

TAuswahlPanel::TAuswahlPanel(QWidget *parent)
    : TVNSlidePanel(parent)
{
  SetPlacement(Bottom);
  SetSizeLimits(LeastHeight);
  TBuild row = TBuild(this).Tight().Row();
  TBuild menu = row.Panel(VN(AuswahlMenu));
  menu.Add(VN(btn_Alles), "Alles markieren/loeschen", "", &TAuswahlPanel::btn_AllesClick);
  menu.Add(VN(btn_RefreshAuswahl), "Refresh", "Tabelle aktualisieren", [this] {
    Refresh();
    ReportAuswahlGrid->setFocus();
  });
  menu.Beside(VN(fld_Anz));
  menu.Add(VN(fld_KatTyp), "", "Schnellauswahl");
  row.Add(VN(ReportAuswahlGrid));

  AuswahlMenu->setMinimumWidth(MenuWidth);
  AuswahlMenu->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
  AuswahlMenu->Content()->layout()->setContentsMargins(6, 4, 0, 0);
  ReportAuswahlGrid->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  fld_KatTyp->hide();
  tvReportAuswahl = ReportAuswahlGrid->AddView("tvReportAuswahl");
  Connect(fld_KatTyp, &TVNCombobox::CloseUp, this, &TAuswahlPanel::SelectSchnell);
  Connect(tvReportAuswahl, &TGridView::SelectionChanged, this, [this] {
    // With 12 of 12 rows selected the flag is set, and rows that a later refresh brings are
    // selected as well. An empty table counts as complete too, 0 of 0.
    tvReportAuswahl->AllSelected = tvReportAuswahl->SelectedRows().size() == tvReportAuswahl->RowCount();
    UpdateAuswahlAnz();
  });
}

// The view goes last, and must not ask for texts any more.
TAuswahlPanel::~TAuswahlPanel()
{
  // Cut first, so that a change of selection caused by taking the table away does not run the
  // constructor's lambda. AuswDB is a member and is gone before the base class deletes the child
  // widgets.
  tvReportAuswahl->disconnect(this);
  tvReportAuswahl->SetTable(nullptr);
}

void TAuswahlPanel::Define(const TAuswahl &auswahl)
{
  FAuswahl = auswahl;
  DefineColumns();
  tvReportAuswahl->SetNoDataText(auswahl.NoDataText);
  if (auswahl.Accept)
    AuswDB.OnFilterRecord = [this](const TTable &record) { return FAuswahl.Accept(record, FDaten); };
  if (!auswahl.SchnellNamen)
    return;
  fld_KatTyp->ClearCheckItems();
  for (const QString &name : auswahl.SchnellNamen())
    fld_KatTyp->AddCheckItem(name, false);
  fld_KatTyp->show();
}

void TAuswahlPanel::DefineColumns()
{
  tvReportAuswahl->AddColumns(FAuswahl.Columns);
  for (TGridColumn *column : tvReportAuswahl->Columns()) {
    const TAuswahl::TText text = FAuswahl.Texte.value(column->Name());
    if (!text)
      continue;
    column->SetSortsByText(true);
    column->SetAlignment(Qt::AlignLeft);
    column->OnGetText = [this, text](const TGridRecord &record) {
      try {
        return text(record, FDaten);
      } catch (const EDatabaseError &) { // in the middle of painting; the next refresh tells
        return QString();
      }
    };
  }
  for (const auto &[name, vorname] : FAuswahl.NameCols)
    tvReportAuswahl->Column(name)->SortPartner = tvReportAuswahl->Column(vorname);
}

// --- the table

void TAuswahlPanel::Open(const TUrWKDaten *daten, int etappe)
{
  // Asked before Close, which ends the active state. True at the first opening and for a table
  // name with '#', which differs by stage; then all rows are selected below, while the same table
  // opened again keeps its selection.
  const bool isOtherTable = !AuswDB.Active() || FAuswahl.Tabelle.contains('#');
  Close();
  FDaten.Daten = daten;
  FDaten.Etappe = etappe;
  LinkEtappenSpalten(*tvReportAuswahl, etappe);
  if (FAuswahl.Fill) {
    AuswDB.BindList(FAuswahl.MemDef);
  } else {
    AuswDB.SetTableName(FDaten.OfEtappe(FAuswahl.Tabelle));
    if (daten)
      daten->LinkDB(AuswDB);
  }
  AuswDB.SetFilter(FDaten.OfEtappe(FAuswahl.Filter));
  AuswDB.SetFiltered(true);
  Fill();
  if (!tvReportAuswahl->Table())
    tvReportAuswahl->SetTable(&AuswDB, FAuswahl.Key);
  tvReportAuswahl->AllSelected |= isOtherTable;
  KeepSelection();
}

void TAuswahlPanel::Refresh()
{
  FDaten.Refresh();
  Fill();
  KeepSelection();
}

void TAuswahlPanel::Fill()
{
  const TGridUpdate update(tvReportAuswahl);
  if (!FAuswahl.Fill)
    return OpenDBTable(AuswDB);
  // A list with its own Fill is emptied and filled anew, so the position is kept and found again
  // by stepping: from 4, First and MoveBy(4). The lower bound 0 covers a negative position.
  const int position = std::max(0, AuswDB.Active() ? AuswDB.Position() : 0);
  EmptyMemTable(AuswDB);
  RunDBStep([this] { FAuswahl.Fill(AuswDB, FDaten); });
  AuswDB.First();
  AuswDB.MoveBy(position);
}

void TAuswahlPanel::Close()
{
  CloseDBTable(AuswDB);
  FDaten.Close();
}

// --- the selection

void TAuswahlPanel::KeepSelection()
{
  if (tvReportAuswahl->AllSelected)
    tvReportAuswahl->SelectAll();
  else
    tvReportAuswahl->ForgetGoneRows();
  UpdateAuswahlAnz();
}

void TAuswahlPanel::UpdateAuswahlAnz()
{
  fld_Anz->setText(QString("%1/%2").arg(tvReportAuswahl->SelectedCount()).arg(tvReportAuswahl->RowCount()));
  SetCaption(MLTranslate("Auswahl") + "  " + fld_Anz->text());
}

QVariantList TAuswahlPanel::SelectedKeys() const
{
  QVariantList keys;
  for (const int row : tvReportAuswahl->SelectedRows())
    keys += tvReportAuswahl->Value(row, FAuswahl.Key);
  return keys;
}

void TAuswahlPanel::SelectWhere(const std::function<bool(const TGridRecord &record)> &test)
{
  const TWaitCursor waiting;
  tvReportAuswahl->SelectWhere(test);
  ReportAuswahlGrid->setFocus();
}

void TAuswahlPanel::btn_AllesClick()
{
  // Taken before SelectWhere changes the rows: 3 of 12 selected gives true and selects all, 12 of
  // 12 gives false and clears them.
  const bool select = tvReportAuswahl->SelectedRows().size() < tvReportAuswahl->RowCount();
  SelectWhere([select](const TGridRecord &) { return select; });
  tvReportAuswahl->SetTopRow(0);
}

void TAuswahlPanel::SelectSchnell()
{
  fld_KatTyp->CheckAlleIfNone();
  SelectWhere([this](const TGridRecord &record) {
    const int item = record.Int(FAuswahl.SchnellFeld);
    // Entry 0 lets every record pass. Otherwise the field's number is the index of an entry: 2
    // passes if entry 2 is ticked, while 0 or a number beyond the entries does not.
    return fld_KatTyp->IsChecked(0) || (item > 0 && item < fld_KatTyp->count() && fld_KatTyp->IsChecked(item));
  });
}

QString TAuswahlPanel::GetSelections() const
{
  const QVariantList keys = SelectedKeys();
  QString text;
  // Keys 4 and 7 give "4;7;", eleven keys give an empty text, which SetSelections reads as all.
  if (!tvReportAuswahl->AllSelected && keys.size() <= MaxRemembered)
    for (const QVariant &key : keys)
      text += key.toString() + ';';
  return text;
}

void TAuswahlPanel::SetSelections(const QString &text)
{
  const QStringList keys = text.split(';', Qt::SkipEmptyParts);
  tvReportAuswahl->SelectWhere(
      [&](const TGridRecord &record) { return keys.isEmpty() || keys.contains(record.Str(FAuswahl.Key)); });
}
