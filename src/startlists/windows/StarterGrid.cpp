#include "startlists/windows/StarterGrid.h"

#include "foundation/controls/VNGridEdits.h"

namespace {
constexpr int Verborgen = coHidden | coNotOffered | coReadOnly | coNoSort;
constexpr int Gezeigt = coReadOnly | coNoSort;
} // namespace

TStarterGrid::TStarterGrid(TGridView *view, bool mitKategorie)
    : QObject(view),
      View(view)
{
  View->SetAppending(false);
  View->AddColumns({
      {"Zeit", "Zeit", 60, {}, Verborgen},
      {"IdNr", "", 60, {}, Verborgen},
      {"StartOK", "", 60, {}, Verborgen},
      {"BlockOK", "", 60, {}, Verborgen},
      {"StartNr", "Stnr", 48, GridInteger(), Gezeigt},
      {"XStartNr", "XStnr", 52, {}, Gezeigt},
      {"Name", "Name", 180, {}, Gezeigt},
      {"Club", "Verein", 170, {}, Gezeigt},
      {"Kat", "Kategorie", 70, {}, mitKategorie ? Gezeigt : Verborgen},
      {"Team", "Mannschaft", 110, {}, Gezeigt},
      {"Block", "Block", 45, GridInteger(), Gezeigt},
      {"RangPunkte", "Ranglistenpunkte", 108, {}, Gezeigt},
      {"Rang", "Rang", 45, GridInteger(), Gezeigt},
      {"RangPunkteIOF", "IOF Ranglistenpunkte", 132, {}, Gezeigt},
      {"RangIOF", "IOF Rang", 62, GridInteger(), Gezeigt},
      {"Ziel", "Ziel", 70, GridWKZeit(), Verborgen},
  });
  for (const char *punkte : {"RangPunkte", "RangPunkteIOF"}) {
    View->Column(punkte)->SetAlignment(Qt::AlignRight);
    View->Column(punkte)->OnGetText = [punkte](const TGridRecord &row) {
      const QVariant value = row.Value(punkte);
      return value.isNull() ? QString() : QLocale().toString(value.toDouble(), 'f', 3);
    };
  }
  View->OnDrawCell = [this](TGridCellLook &cell) { DrawCell(cell); };
  View->OnDrawIndicator = [this](TGridIndicatorLook &indicator) { DrawIndicator(indicator); };
}

void TStarterGrid::Show(const TStartreihe &reihe, const TStarterListe &starter, bool mitZeitbloecken,
                        const TZeile &zeile)
{
  const TGridUpdate update(View);
  FMitZeitbloecken = mitZeitbloecken;
  View->ClearRows();
  for (const TStartplatz &platz : reihe.Plaetze) {
    const int idNr = platz.Index < 0 ? 0 : starter[platz.Index].IdNr;
    const QVariantList werte{platz.Start, idNr == 0 ? QVariant() : idNr, platz.StartOK, platz.BlockOK};
    View->AppendRow(idNr == 0 ? werte : werte + zeile(idNr));
  }
  View->Column("Ziel")->SetVisible(reihe.Status == StlZielDa);
}

QList<int> TStarterGrid::IdNrs() const
{
  QList<int> idNrs;
  for (int row = 0; row < View->RowCount(); ++row)
    idNrs += IdNr(row);
  return idNrs;
}

void TStarterGrid::FocusZeit(int zeit)
{
  int row = 0; // the first one that is not earlier
  while (row + 1 < View->RowCount() && Zeit(row) < zeit)
    ++row;
  View->FocusRow(row);
  View->CentreRow(row);
}

void TStarterGrid::Verschiebe(int von, int nach)
{
  QVariantList werte(View->Columns().size());
  for (const TGridColumn *column : View->Columns())
    werte[column->Slot()] = View->Value(von, column);
  const TGridUpdate update(View);
  View->DeleteRow(von);
  View->InsertRow(nach, werte);
}

void TStarterGrid::DrawCell(TGridCellLook &cell) const
{
  const auto istFalsch = [&] {
    if (cell.Column.Name() == "Block" && !cell.Record.Bool("BlockOK"))
      return true;
    if (cell.Column.Name() == "Ziel" && cell.Record.Value("Ziel").toInt() < KeineZeit && cell.Record.Int("IdNr") > 0)
      return true;
    return !cell.Record.Bool("StartOK") || (!FMitZeitbloecken && cell.Record.Int("IdNr") == 0);
  };
  if (!cell.Selected && !cell.Focused && istFalsch())
    cell.Fill = TGridView::Style().ErrorFill;
}

void TStarterGrid::DrawIndicator(TGridIndicatorLook &indicator) const
{
  if (indicator.Row < 0) {
    indicator.Text = Name + ' ';
    return;
  }
  indicator.Text = (OnGetZeit ? OnGetZeit(Zeit(indicator.Row)) : QString::number(Zeit(indicator.Row))) + ' ';
  if (!PasstInPlan(indicator.Row))
    indicator.TextColor = Qt::red;
}
