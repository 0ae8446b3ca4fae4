#include "courses/windows/OLBahnPostenForm.h"

#include "courses/Bahnen.h"
#include "platform/windows/Feedback.h"
#include "scoring/BahnPosten.h"

#include <QKeyEvent>

namespace {
constexpr QSize ListSize(150, 320);
constexpr int HintShowings = 10;
const QColor MarkedWithoutFocus(240, 240, 240), MarkerColor(Qt::darkGreen);

bool IsKey(const QKeyEvent &key, std::initializer_list<int> keys)
{
  return std::ranges::count(keys, key.key()) > 0 && !(key.modifiers() & ~Qt::KeypadModifier);
}

bool IsEnter(const QKeyEvent &key)
{
  return IsKey(key, {Qt::Key_Return, Qt::Key_Enter});
}

void DrawMarkedCell(const TGridView *view, TGridCellLook &cell)
{
  if (cell.Selected && !view->hasFocus())
    cell.Fill = MarkedWithoutFocus;
}
} // namespace

TOLBahnPostenForm::TOLBahnPostenForm(QWidget *owner, int etappe, QList<int> &postenListe, const TTable &bahn)
    : TBaseDlgForm(owner),
      PostenListe(postenListe),
      BAhnenDB(bahn),
      FPosten(postenListe)
{
  SetFormEtappe(etappe);
}

// --- controls

void TOLBahnPostenForm::BuildControls(TBuild &page)
{
  setWindowTitle("Bahn definieren");
  AllowResize = AllowResizeVerticalOnly = true;
  UseTable(PosbesDB, Tabelle::PosBes);
  PosbesDB.OnFilterRecord = [](TTable &posten) { return posten.Int("PTyp") == 0; };
  PosbesDB.SetFiltered(true);

  const MLText hint = "Ziehen Sie einen Posten mit der Maus oder benutzen Sie die Tastatur";
  page.Add(VN(fld_BahnBez));
  TBuild lists = page.Row();
  lists.Panel("gb_Bahn", "Bahn").Add(VN(fld_Bahn), "", hint);
  lists.Panel("gb_Alle", "Alle Posten").Add(VN(fld_Alle), "", hint);
  page.Add(VN(fld_CodeNr), "Codenr", "Codenummern manuell eingeben")->SetMaxLength(4);

  tvBahn = AddList(fld_Bahn, "tvBahn", {{"PNr", "Nr", 45, GridInteger()}, {"CodeNr", "Codenr", 75, GridInteger()}});
  tvBahn->OnDrawCell = [this](TGridCellLook &cell) { DrawBahnCell(cell); };
  tvAlle = AddList(fld_Alle, "tvAlle", {{"CodeNr", "Codenr", 120}});
  tvAlle->Column("CodeNr")->SetAlignment(Qt::AlignHCenter);
  tvAlle->OnDrawCell = [this](TGridCellLook &cell) { DrawMarkedCell(tvAlle, cell); };
  tvAlle->SetTable(&PosbesDB);
  ConnectKeys();
  ConnectDragging();
}

TGridView *TOLBahnPostenForm::AddList(TGrid *grid, const QString &name, const TGridColumns &columns)
{
  grid->setMinimumSize(ListSize);
  grid->installEventFilter(this);
  TGridView *view = grid->AddView(name);
  view->AddColumns(columns);
  view->SetReadOnly(true);
  view->SetShowHeader(false);
  view->SetGridLines(false);
  view->SetRowHeightFactor(0.8);
  view->OnStartDrag = [view] { return view->Text(view->FocusedRow(), "CodeNr"); };
  view->OnEndDrag = [this] {
    DragZeiger = -1;
    tvBahn->viewport()->update();
  };
  return view;
}

void TOLBahnPostenForm::ConnectKeys()
{
  fld_CodeNr->installEventFilter(this);
  Connect(tvAlle, &TGridView::CellDoubleClicked, this, [this] { AddFocusedPosten(); });
  tvAlle->OnKeyDown = [this](QKeyEvent &key) {
    if (IsEnter(key))
      AddFocusedPosten();
    return IsEnter(key);
  };
  Connect(tvBahn, &TGridView::CellClicked, this, [this] { SetAmEnde(false); });
  tvBahn->OnKeyDown = [this](QKeyEvent &key) {
    if (IsKey(key, {Qt::Key_Delete})) {
      RemovePosten();
      return true;
    }
    const bool isLast = tvBahn->FocusedRow() == Count() - 1, comesBack = FAmEnde && IsKey(key, {Qt::Key_Up});
    if (IsKey(key, {Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown, Qt::Key_Home, Qt::Key_End}))
      SetAmEnde(key.key() == Qt::Key_End || (isLast && IsKey(key, {Qt::Key_Down, Qt::Key_PageDown})));
    return comesBack;
  };
}

void TOLBahnPostenForm::ConnectDragging()
{
  tvBahn->OnDragOver = [this](TGridView *, int row, TGridColumn *) {
    DragZeiger = row < 0 ? Count() : row;
    return true;
  };
  tvBahn->OnDragDrop = [this](TGridView *source, int row, TGridColumn *) { DropOnBahn(source, row); };
  tvAlle->OnDragOver = [this](TGridView *source, int, TGridColumn *) { return source == tvBahn; };
  tvAlle->OnDragDrop = [this](TGridView *, int, TGridColumn *) {
    RemovePosten();
    tvBahn->setFocus();
  };
}

bool TOLBahnPostenForm::eventFilter(QObject *control, QEvent *event)
{
  if (control == fld_CodeNr && event->type() == QEvent::KeyPress && IsEnter(*static_cast<QKeyEvent *>(event))) {
    RunGuarded([this] { AddTypedPosten(); });
    return true;
  }
  if (event->type() == QEvent::Leave && qobject_cast<TGrid *>(control))
    CountHint();
  return TBaseDlgForm::eventFilter(control, event);
}

// Who has seen the hint that often knows it.
void TOLBahnPostenForm::CountHint()
{
  if (++HIntCnt > HintShowings)
    for (TGrid *list : {fld_Bahn, fld_Alle})
      list->setToolTip({});
}

void TOLBahnPostenForm::DrawBahnCell(TGridCellLook &cell) const
{
  DrawMarkedCell(tvBahn, cell);
  if (cell.Record.Value("PNr").isNull())
    cell.TextColor = Qt::blue;
  const int row = tvBahn->RowOf(cell.Record.Id()), marker = DragZeiger < 0 && FAmEnde ? Count() : DragZeiger;
  if (row == marker)
    cell.LineAbove = MarkerColor;
  else if (row == Count() - 1 && marker == Count())
    cell.LineBelow = MarkerColor;
}

// --- beginning and end

void TOLBahnPostenForm::DoInit()
{
  fld_BahnBez->SetCaption(BAhnenDB.IsNull("Bez") ? "???" : BAhnenDB.Str("Bez"));
  PosbesDB.First();
  NumerierePosten(0);
}

void TOLBahnPostenForm::DoAfterShow()
{
  tvAlle->setFocus();
}

void TOLBahnPostenForm::DoOK()
{
  if (std::exchange(PostenListe, FPosten) != FPosten)
    SendFormMessage(parentWidget(), TFormMsg::CourseChanged);
}

// --- changing the course

void TOLBahnPostenForm::NumerierePosten(int focusRow)
{
  const int topRow = tvBahn->TopRow(), nummeriert = AnzNummeriertePosten(BAhnenDB, FPosten);
  {
    const TGridUpdate update(tvBahn);
    tvBahn->ClearRows();
    for (int i = 0; i < Count(); ++i)
      tvBahn->AppendRow({i < nummeriert ? QVariant(i + 1) : QVariant(), FPosten[i]});
  }
  tvBahn->FocusRow(std::min(focusRow, Count() - 1));
  tvBahn->SetTopRow(topRow);
  tvBahn->ShowFocusedCell();
  SetAmEnde(focusRow >= Count());
}

void TOLBahnPostenForm::SetAmEnde(bool amEnde)
{
  FAmEnde = amEnde || FPosten.isEmpty();
  tvBahn->viewport()->update();
}

bool TOLBahnPostenForm::HasRoom() const
{
  if (Count() >= MaxPostenInBahn)
    Beep(TBeep::Warning);
  return Count() < MaxPostenInBahn;
}

// The course stays on the row that it stood on, so that controls come in the order in which they are added.
void TOLBahnPostenForm::AddPosten(int codeNr)
{
  if (!HasRoom())
    return;
  const int row = FAmEnde ? Count() : tvBahn->FocusedRow();
  FPosten.insert(row, codeNr);
  NumerierePosten(row + 1);
}

void TOLBahnPostenForm::AddFocusedPosten()
{
  if (tvAlle->FocusedRow() >= 0)
    AddPosten(tvAlle->Value(tvAlle->FocusedRow(), "CodeNr").toInt());
}

void TOLBahnPostenForm::AddTypedPosten()
{
  if (fld_CodeNr->text().isEmpty())
    return Beep(TBeep::Warning);
  if (PosbesDB.Locate("CodeNr", fld_CodeNr->text().toInt())) {
    AddPosten(PosbesDB.Int("CodeNr"));
  } else {
    Beep();
    FehlerDlg(this, "Code-Nr. unbekannt");
  }
  fld_CodeNr->setFocus();
  fld_CodeNr->selectAll();
}

void TOLBahnPostenForm::RemovePosten()
{
  const int row = tvBahn->FocusedRow();
  if (row < 0)
    return Beep();
  FPosten.removeAt(row);
  NumerierePosten(row);
}

void TOLBahnPostenForm::DropOnBahn(TGridView *source, int row)
{
  const int from = source->FocusedRow(), codeNr = source->Value(from, "CodeNr").toInt();
  int to = row < 0 ? Count() : row;
  if (source == tvBahn) {
    FPosten.removeAt(from);
    to -= from < to;
  } else if (!HasRoom()) {
    return;
  }
  FPosten.insert(to, codeNr);
  NumerierePosten(row < 0 ? Count() : to);
  tvBahn->setFocus();
}
