#include "startlists/windows/BoxGrid.h"

#include "foundation/controls/Style.h"
#include "foundation/text/MLTranslate.h"
#include "foundation/text/WKZeit.h"
#include "platform/windows/Abort.h"

namespace {
constexpr QRgb Ueberschneidung = 0xFFDDDD, BoxRot = 0xFF0000, Gruen = 0x008000;
constexpr QRgb Farben[] = {0x0000FF, 0xFF0000, 0x008000, 0xFF00FF, 0x000000,
                           0x800080, 0x800000, 0x00FF00, 0x000080, 0x008080};
constexpr int BoxBreite = 70; // a dozen fit on a laptop

bool IstVoll(const TBoxZelle &zelle)
{
  return std::ranges::count_if(zelle, &TBoxStart::HatIntervall) > 1;
}

QString ZelleText(const TBoxZelle &zelle)
{
  QStringList texte;
  for (const TBoxStart &start : zelle)
    texte += start.Text;
  return texte.join(" | ");
}
} // namespace

void TBoxInhalt::Add(int box, const QList<std::pair<int, TBoxStart>> &starts)
{
  const int farbe = FFarben[box]++ % int(std::size(Farben));
  Boxen = std::max(Boxen, box);
  for (auto [zeit, start] : starts) {
    start.Farbe = farbe;
    Zeiten[zeit][box] += start;
  }
}

TBoxGrid::TBoxGrid(TGridView *view)
    : QObject(view),
      View(view)
{
  View->SetAppending(false);
  View->AddColumn({"Zeit", "Zeit", 60, {}, coHidden | coNotOffered | coNoSort | coNoMove});
  AddBoxen(1);
  View->OnDrawCell = [this](TGridCellLook &cell) { DrawCell(cell); };
  View->OnDrawHeader = [this](TGridHeaderLook &header) { DrawHeader(header); };
  View->OnDrawIndicator = [this](TGridIndicatorLook &indicator) { DrawIndicator(indicator); };
  Connect(View, &TGridView::FocusedRowChanged, this, &TBoxGrid::FocusMoved);
  Connect(View, &TGridView::FocusedColumnChanged, this, &TBoxGrid::FocusMoved);
}

void TBoxGrid::SetZeitBreite(int width)
{
  View->SetIndicatorWidth(width);
  View->viewport()->update();
}

// --- boxes

void TBoxGrid::AddBoxen(int anz)
{
  const int width = BoxenAnz() > 0 ? View->Column("Box1")->Width() : BoxBreite;
  while (BoxenAnz() < anz) {
    const int box = BoxenAnz() + 1;
    TGridColumn *column =
        View->AddColumn({"Box" + QString::number(box), {}, width, {}, coReadOnly | coKeep | coNoSort | coUnbound});
    column->Tag = box;
    column->SetCaption(MLTranslate("Box") + ' ' + QString::number(box));
    column->OnGetText = [this, box](const TGridRecord &row) { return ZelleText(ZelleOf(row.Int("Zeit"), box)); };
  }
}

void TBoxGrid::RemoveBoxen(int anz)
{
  while (BoxenAnz() > anz)
    View->RemoveColumn(View->Column("Box" + QString::number(BoxenAnz())));
}

void TBoxGrid::Show(const TBoxInhalt &inhalt, bool nurGefuellte)
{
  const auto [box, zeit] = std::pair(Box(), Zeit());
  const int top = View->TopRow();
  const TGridUpdate update(View);
  FInhalt = inhalt;
  FVolle.clear();
  View->ClearRows();
  RemoveBoxen(inhalt.Boxen);
  AddBoxen(inhalt.Boxen);
  QSet<int> gefuellte;
  const int ende = inhalt.Zeiten.isEmpty() ? 0 : inhalt.Zeiten.lastKey();
  QList<int> zeiten = inhalt.Zeiten.keys();
  for (int minute = 0; minute <= ende; minute += ZeitMinute) // one row at least
    if (!inhalt.Zeiten.contains(minute))
      zeiten += minute;
  std::ranges::sort(zeiten);
  for (const int each : zeiten)
    View->AppendRow({each});
  for (const auto &boxen : inhalt.Zeiten)
    for (auto zelle = boxen.cbegin(); zelle != boxen.cend(); ++zelle) {
      gefuellte += zelle.key();
      if (IstVoll(*zelle))
        FVolle += zelle.key();
    }
  for (int nr = 1; nr <= BoxenAnz(); ++nr) {
    TGridColumn *column = View->Column("Box" + QString::number(nr));
    const QString zusatz = inhalt.Zusatz.value(nr);
    column->SetCaption(MLTranslate("Box") + ' ' + QString::number(nr) + (zusatz.isEmpty() ? "" : " - " + zusatz));
    column->SetVisible(!nurGefuellte || gefuellte.contains(nr));
  }
  View->SetTopRow(top);
  FocusZelle(std::clamp(box, 1, BoxenAnz()), zeit);
}

// --- the focused cell

const TBoxZelle &TBoxGrid::ZelleOf(int zeit, int box) const
{
  static const TBoxZelle leer;
  const auto boxen = FInhalt.Zeiten.constFind(zeit);
  if (boxen == FInhalt.Zeiten.constEnd())
    return leer;
  const auto zelle = boxen->constFind(box);
  return zelle == boxen->constEnd() ? leer : *zelle;
}

int TBoxGrid::Box() const
{
  return View->FocusedColumn() ? View->FocusedColumn()->Tag : 0;
}

int TBoxGrid::Zeit() const
{
  return View->Value(View->FocusedRow(), "Zeit").toInt();
}

void TBoxGrid::FocusZelle(int box, int zeit, bool inDieMitte)
{
  if (View->RowCount() == 0 || box < 1 || box > BoxenAnz())
    return;
  int row = 0; // the last one that is not later
  while (row + 1 < View->RowCount() && View->Value(row + 1, "Zeit").toInt() <= zeit)
    ++row;
  View->FocusCell(row, "Box" + QString::number(box));
  if (inDieMitte)
    View->CentreRow(row);
  else
    View->ShowFocusedCell();
  FGezeigt = {Box(), Zeit()};
}

void TBoxGrid::FocusMoved()
{
  const std::pair jetzt(Box(), Zeit());
  if (std::exchange(FGezeigt, jetzt) != jetzt)
    emit ZelleChanged();
  View->viewport()->update(); // the headers show where the focus is
}

// --- look

void TBoxGrid::DrawCell(TGridCellLook &cell) const
{
  const TBoxZelle &zelle = ZelleOf(cell.Record.Int("Zeit"), cell.Column.Tag);
  if (zelle.isEmpty())
    return;
  if (!cell.Focused)
    cell.TextColor = Farben[zelle.first().Farbe];
  if (IstVoll(zelle) && !cell.Focused)
    cell.Fill = Ueberschneidung;
}

void TBoxGrid::DrawHeader(TGridHeaderLook &header) const
{
  header.Pressed |= &header.Column == View->FocusedColumn();
  if (FVolle.contains(header.Column.Tag))
    header.TextColor = BoxRot;
}

void TBoxGrid::DrawIndicator(TGridIndicatorLook &indicator) const
{
  if (indicator.Row < 0) {
    indicator.Text = MLTranslate("Zeit") + ' ';
    return;
  }
  const int zeit = View->Value(indicator.Row, "Zeit").toInt();
  indicator.Text = (OnGetZeit ? OnGetZeit(zeit) : QString::number(zeit)) + ' ';
  indicator.Pressed = indicator.Row == View->FocusedRow();
  if (indicator.Pressed)
    indicator.TextColor = Gruen;
}
