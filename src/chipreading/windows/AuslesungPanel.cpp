#include "chipreading/windows/AuslesungPanel.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/Style.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/text/FieldText.h"
#include "platform/grid/GridCellEdit.h"
#include "scoring/Korrektur.h"
#include "scoring/ScoreChipSatz.h"

#include <span>

namespace {
constexpr int LeastWidth = 315;

struct TWert {
  const char *Name;
  MLText Caption;
};
const TWert Werte[] = {{"stf_Punkte", "Score_Punkte"},
                       {"stf_Strafe", "Score Strafe"},
                       {"stf_XtraPunkte", "Score_PunkteManuell"},
                       {"stf_Ergebnis", "Ergebnis_Score"}};

// In an order each passage counts.
QList<int> Fehlende(const TChipSatz &satz, bool mitPunkten)
{
  QList<int> codes;
  const auto zuteilung = mitPunkten ? satz.TeileCodesZu(satz.Sollposten, satz.Stempel) : TChipSatz::TZuteilung();
  for (int pNr = 1; pNr <= satz.Sollposten.size(); ++pNr) {
    const int code = satz.Sollposten[pNr - 1];
    const auto gueltige = satz.GueltigeCodes(code, zuteilung);
    const bool isPunched =
        std::ranges::any_of(gueltige, [&](int gueltig) { return satz.GetCodeNrIndex(gueltig) >= 0; });
    if (mitPunkten ? !isPunched : !satz.HasPNr(pNr)) // one that only his team has missed is punched, and worth nothing
      codes += gueltige.contains(code) ? code : gueltige.value(0, code);
  }
  return codes;
}

QString AuslesungText(const TChipSatz &satz)
{
  QStringList parts{MLTranslate("Eingelesen") + satz.LeseZeit.Time.toString(" HH:mm:ss")};
  if (satz.ManuellZeit.IsValid())
    parts += MLTranslate("Geaendert") + satz.ManuellZeit.Time.toString(" HH:mm:ss");
  return parts.join(",  ");
}
} // namespace

TAuslesungPanel::TAuslesungPanel(QWidget *parent)
    : TVNSlidePanel(parent)
{
  SetPlacement(Right);
  SetSizeLimits(LeastWidth);
  SetOpenedSize(LeastWidth);
  TBuild panel(this);
  panel.Add(VN(stf_Name))->setFont(GetAppFont(true));
  panel.Add(VN(stf_Auslesung));
  for (TVNLabel *label : {stf_Name, stf_Auslesung})
    label->SetEllipsis(ekEnd);
  TBuild row = panel.Row();
  const bool mitPunkten = WKDaten->IsScoreWK();
  for (const TWert &wert : std::span(Werte).last(mitPunkten ? std::size(Werte) : 1)) {
    TBuild column = row.Column();
    column.Add<TVNLabel>((QByteArray("lbl_") + wert.Name).constData(), wert.Caption);
    FWerte += column.Add<TVNLabel>(wert.Name);
    FWerte.last()->setFont(GetAppFont(true));
  }

  auto *grid = panel.Add<TGrid>("StempelGrid");
  grid->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  tvStempel = grid->AddView("tvStempel");
  tvStempel->AddColumns({
      {"Gestempelt", "Gestempelt", 75, GridCheck(), coNoSort},
      {"CodeNr", "Posten", 55, GridInteger(1, MaxStempelCode), coNoSort},
      {"ChipStempel", "Zeit", 72, GridWKZeit(), coNoSort},
      {"PNr", "Punkte", 55, GridInteger(), coNoSort | coNoFocus | (mitPunkten ? coNone : coHidden | coNotOffered)},
      {"Ausserhalb", "", 0, GridCheck(), coHidden | coNotOffered},
  });
  tvStempel->Column("CodeNr")->EditorAs<TGridIntegerEditor>()->OnValidate = [](TGridInput &input) {
    if (input.Value.toInt() <= 0)
      input = {false, {}, MLTranslate("Eingabe fehlt")};
  };
  tvStempel->SetColumnMoving(false);
  tvStempel->OnDrawCell = DrawCell;
  Connect(tvStempel, &TGridView::ValueChanged, this, &TAuslesungPanel::ValueChanged);
  Connect(tvStempel, &TGridView::EditChanged, this, [this] {
    if (tvStempel->CellEdit() && tvStempel->CellEdit()->isModified())
      emit Editing();
  });
}

void TAuslesungPanel::DrawCell(TGridCellLook &cell)
{
  if (!cell.Record.Bool("Gestempelt") && !cell.Focused)
    cell.TextColor = Grau;
  else if (cell.Record.Bool("Ausserhalb") && cell.Column.Name() == "ChipStempel" && !cell.Focused)
    cell.TextColor = Rot;
}

// --- showing

void TAuslesungPanel::Show(const QString &name, const QString &ergebnis, const TChipSatz &satz, TStartZiel lauf,
                           const TTeilnStempelList &stempel, bool isRead)
{
  if (std::exchange(FIdNr, satz.IdNr) != satz.IdNr)
    ShowRows({}); // another runner is shown from his first punch on
  const auto *score = dynamic_cast<const TScoreChipSatz *>(&satz);
  stf_Name->setText(name);
  stf_Auslesung->setText(!isRead                         ? MLTranslate("Noch nicht eingelesen")
                         : !score || score->TeamKomplett ? AuslesungText(satz)
                                                         : MLTranslate("!!! Mannschaft nicht komplett !!!"));
  const auto mitZeichen = [](int punkte) { return VarToIntStrNullAsZero(punkte, true, true, true); };
  if (score)
    ShowWerte({QString::number(score->ScorePunkte), mitZeichen(score->ScoreStrafe),
               mitZeichen(score->XtraPunkteManuell), ergebnis});
  else
    ShowWerte({ergebnis});

  FStempel = stempel;
  const QList<bool> ausserhalb = satz.Ausserhalb(lauf);
  qsizetype index = 0; // in the read-out
  TRows rows;
  QList<int> fehlende = Fehlende(satz, score);
  for (const TTeilnStempel &punch : FStempel) {
    rows +=
        QVariantList{!punch.IsFehlend, punch.CodeNr, punch.CodeZeit, punch.IsFehlend ? QVariant() : qMax(punch.PNr, 0),
                     !punch.IsFehlend && ausserhalb.value(index++)};
    if (punch.IsFehlend)
      fehlende.removeOne(punch.CodeNr);
  }
  for (const int code : std::as_const(fehlende))
    rows += QVariantList{false, code, KeineZeit, {}, false};
  ShowRows(rows);
}

void TAuslesungPanel::ShowNobody()
{
  stf_Name->clear();
  stf_Auslesung->clear();
  ShowWerte({});
  FStempel.clear();
  ShowRows({});
}

void TAuslesungPanel::ShowWerte(const QStringList &werte)
{
  for (int i = 0; i < FWerte.size(); ++i)
    FWerte[i]->setText(werte.value(i));
}

// Every card that is read brings this again; the user stays where he is.
void TAuslesungPanel::ShowRows(const TRows &rows)
{
  if (!std::exchange(FIsTouched, false) && rows == FRows)
    return;
  FRows = rows;
  const int focused = tvStempel->FocusedRow(), top = tvStempel->TopRow();
  tvStempel->CancelCell();
  tvStempel->ClearRows();
  for (const QVariantList &row : rows)
    tvStempel->AppendRow(row);
  tvStempel->SetTopRow(top);
  if (!rows.isEmpty())
    tvStempel->FocusRow(std::clamp(focused, 0, int(rows.size()) - 1));
}

// --- changing

void TAuslesungPanel::ValueChanged(TGridColumn *column)
{
  const int row = tvStempel->FocusedRow();
  FIsTouched = true;
  if (column->Name() != "Gestempelt")
    tvStempel->SetValue(row, "Gestempelt", true);
  tvStempel->SetValue(row, "PNr", {}); // known when it is stored
  emit Editing();
}

void TAuslesungPanel::AddStempel(int codeNr)
{
  int row = tvStempel->FindRow("CodeNr", codeNr);
  if (row < 0 || tvStempel->Value(row, "Gestempelt").toBool())
    row = tvStempel->AppendRow({false, codeNr, KeineZeit});
  SetOpened(true);
  tvStempel->setFocus();
  tvStempel->FocusCell(row, "ChipStempel");
  ValueChanged(tvStempel->Column("CodeNr"));
}

void TAuslesungPanel::DeleteStempel()
{
  const int row = tvStempel->FocusedRow();
  if (!tvStempel->Value(row, "Gestempelt").toBool())
    return;
  tvStempel->CancelCell();
  tvStempel->SetValue(row, "Gestempelt", false);
  ValueChanged(tvStempel->Column("Gestempelt"));
}

std::optional<TTeilnStempelList> TAuslesungPanel::Geaendert() const
{
  TTeilnStempelList bisher = FStempel, bleiben, neue;
  bisher.removeIf([](const TTeilnStempel &stempel) { return stempel.IsFehlend; });
  for (int row = 0; row < tvStempel->RowCount(); ++row) {
    const TGridRecord record = tvStempel->Record(row);
    if (!record.Bool("Gestempelt"))
      continue;
    TTeilnStempel stempel = FStempel.value(row);
    const bool bleibt = row < FStempel.size() && stempel.CodeZeit == record.Int("ChipStempel");
    stempel.IsFehlend = false;
    stempel.CodeNr = record.Int("CodeNr");
    stempel.CodeZeit = record.Int("ChipStempel");
    (bleibt ? bleiben : neue) += stempel;
  }
  if (neue.isEmpty() && bleiben == bisher)
    return {};
  return MitNeuenStempeln(bleiben, neue);
}
