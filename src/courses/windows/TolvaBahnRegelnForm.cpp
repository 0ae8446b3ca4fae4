#include "courses/windows/TolvaBahnRegelnForm.h"

#include "courses/Bahnen.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/InputControl.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/grid/GridCellEdit.h"

#include <QLayout>

static const TFormRegistration<TTolvaBahnRegelnForm> Registration;

namespace {
const QColor GutText(0, 128, 0), GutFill(221, 255, 221), StrafText(208, 0, 0), StrafFill(255, 221, 221);

void DrawRegelHeader(TGridHeaderLook &header)
{
  const QString name = header.Column.Name();
  if (name.contains("Strafe"))
    header.TextColor = StrafText;
  else if (name.startsWith("Gut") && !name.startsWith("GutPunkte"))
    header.TextColor = GutText;
}

void DrawZeitrasterCell(TGridCellLook &cell)
{
  const bool isGut = cell.Record.Bool("IsGut"), isRaster = cell.Column.Name() == "Raster";
  if (isRaster)
    cell.TextColor = isGut ? GutText : StrafText;
  if (isRaster || cell.Record.Value("Zeit") == 0)
    cell.Fill = isGut ? GutFill : StrafFill;
}

QString ZeitrasterText(const TGridRecord &stufe)
{
  const QString text = TWKZeit(stufe.Int("Zeit"), MMMSS).RptText();
  return text.isEmpty() || stufe.Int("Zeit") == 0 ? text : (stufe.Bool("IsGut") ? "- " : "+ ") + text;
}

// Each kind has a row for the limit itself, and none for its last step, which stays open.
int RowOf(const TZeitstufen &stufen, int stufe)
{
  const TZeitstufen gut = TZeitstufen::Gut();
  return stufen.Name == gut.Name ? stufe : gut.Max() + stufe;
}

void SetTextColor(QWidget *label, const QColor &color)
{
  QPalette palette = label->palette();
  palette.setColor(QPalette::WindowText, color);
  label->setPalette(palette);
}
} // namespace

// --- the window

void TTolvaBahnRegelnForm::BuildViews()
{
  setWindowTitle("Regeln fuer Gutschriften/Strafen");
  resize(1000, 560);
  HelpContext = 3040;
  GridLayouts.NewGridRelDate = "20240102";
  miFormate->hide();
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(RefRegelDB, Tabelle::ScoRegel);
  UseTable(WorkDB, Tabelle::ScoRegel);
  BuildPanels();
  BuildRegelView();
  BuildZeitrasterView();
}

void TTolvaBahnRegelnForm::BuildPanels()
{
  TBuild legend = TBuild(TopPanel).Row();
  SetTextColor(legend.Add<TVNLabel>("lbl_Gut", "Gruen: Gutschriften"), GutText);
  SetTextColor(legend.Add<TVNLabel>("lbl_Strafe", "Rot: Strafen"), StrafText);
  legend.Stretch();

  TBuild bottom = TBuild(BottomPanel).Row();
  bottom.Add(VN(fld_ZeitrasterUnit), "Zeiteinheit", "", &TTolvaBahnRegelnForm::ZeitrasterChanged)->setFixedWidth(70);
  fld_ZeitrasterUnit->SetWKZeitFormat(MMMSS);
  bottom.Add<TVNLabel>("lbl_ZeitrasterFormat", "[MMM:SS]");
  bottom.Add(VN(btn_OK), "OK", "", [this] { miPostClick(); });
  bottom.Add(VN(btn_Cancel), "Abbrechen", "", [this] { miCancelClick(); });
  bottom.Stretch();
  SetDiscardsInput(btn_Cancel);
  for (QWidget *panel : {TopPanel, BottomPanel})
    panel->layout()->setContentsMargins(6, 4, 6, 4);
}

void TTolvaBahnRegelnForm::OpenDatabase()
{
  TBaseWorkForm::OpenDatabase();
  LoadStufen();
}

void TTolvaBahnRegelnForm::UpdateForm()
{
  TBaseWorkForm::UpdateForm();
  LoadStufen();
}

void TTolvaBahnRegelnForm::LoadStufen()
{
  LoadZeitraster();
  SetStufenSpalten();
  if (RefRegelDB.CanModify()) // a step that stays empty would cost nothing, so the user is told of a failure
    RunGuarded([this] { RunDBStep([this] { FillRegelStufen(RefRegelDB); }, RefRegelDB.TableName()); });
}

void TTolvaBahnRegelnForm::RestoreOrgLayout()
{
  TBaseWorkForm::RestoreOrgLayout();
  UpdateForm();
}

void TTolvaBahnRegelnForm::WorkGridFocusedViewChanged()
{
  TBaseWorkForm::WorkGridFocusedViewChanged();
  if (!IsRegelView())
    LoadZeitraster();
}

void TTolvaBahnRegelnForm::UpdateMenuExtra()
{
  for (QWidget *part : std::initializer_list<QWidget *>{mpSuchen, miInsert, miDelete, TopPanel})
    part->setVisible(IsRegelView());
  BottomPanel->setVisible(!IsRegelView());
  for (QWidget *button : {btn_OK, btn_Cancel})
    button->setEnabled(FGeaendert);
}

// --- rules

void TTolvaBahnRegelnForm::BuildRegelView()
{
  TGridColumns columns{
      {"IdNr", "Nr", 45, {}, coKeep, 1},
      {"Name", "Bezeichnung", 150, {}, coKeep},
      {"GutPunkteNeedAll", "Gut Alle", 90},
      {"GutPunkteLimit", "Gut Ab", 90, GridInteger(9)},
      {"TeamStempelDiffStrafe", "Diff.Strafe", 90},
  };
  for (const TZeitstufen &stufen : StoredZeitraster())
    for (int stufe = 1; stufe <= stufen.Max(); ++stufe)
      columns += TGridColumnDef{stufen.Feld(stufe), {}, 98, {}, coKeep | coNotOffered | coNoSort | coNoMove};
  tvWorkGridDB = AddView({
      .Name = "tvWorkGridDB",
      .Caption = "Regeln",
      .Table = &WorkDB,
      .Columns = columns,
      .NoDataText = "Keine Regeln gefunden",
      .DeleteConfirm = "Regel wirklich loeschen?",
  });
  tvWorkGridDB->OnDrawHeader = DrawRegelHeader;
}

void TTolvaBahnRegelnForm::SetStufenSpalten()
{
  int index = 0;
  for (const char *name : {"IdNr", "Name", "GutPunkteNeedAll", "GutPunkteLimit", "TeamStempelDiffStrafe"})
    SetSpaltePosition(tvWorkGridDB->Column(name), true, index);
  for (const TZeitstufen &stufen : StoredZeitraster())
    for (int stufe = 1; stufe <= stufen.Max(); ++stufe) {
      TGridColumn *column = tvWorkGridDB->Column(stufen.Feld(stufe));
      column->SetCaption(stufen.Text(stufe));
      SetSpaltePosition(column, stufe <= stufen.Anzahl(), index);
    }
}

void TTolvaBahnRegelnForm::DoNewRecord()
{
  const int regelNr = GetNextIdNr(WorkDB, "IdNr");
  WKDaten->InitScoRegelRec(WorkDB);
  WorkDB.Set("IdNr", regelNr);
  WorkDB.Set("Name", MLTranslate("Regel") + ' ' + QString::number(regelNr));
  WorkDB.Set("Gut1", 0);
  WorkDB.Set("Strafe1", 0);
}

void TTolvaBahnRegelnForm::EingabePruefen()
{
  CheckSpalteEingabe(tvWorkGridDB->Column("IdNr"));
  CheckSpalteEingabe(tvWorkGridDB->Column("Name"));
  AbortOnFehler();
  if (!IsFieldValueUnique(WorkDB, "IdNr"))
    AddSpaltenFehler(tvWorkGridDB->Column("IdNr"), "Nr. schon vorhanden");
  AbortOnFehler();
  PruefeUmnummerieren();

  SetStufenSpalten(); // another window may have read other steps meanwhile, and a mark needs its column
  const TZeitraster raster = StoredZeitraster();
  for (const TZeitstufen &stufen : raster)
    for (const int stufe : stufen.FehlendePunkte(WorkDB))
      CheckSpalteEingabe(tvWorkGridDB->Column(stufen.Feld(stufe)));
  AbortOnFehler();
  for (const TZeitstufen &stufen : raster)
    stufen.FuelleStufen(WorkDB);
  if (WorkDB.Bool("GutPunkteNeedAll"))
    WorkDB.Clear("GutPunkteLimit");
}

void TTolvaBahnRegelnForm::PruefeUmnummerieren()
{
  if (const int altRegelNr = WorkDB.OldValue("IdNr").toInt();
      WorkDB.State() == TTableState::Edit && altRegelNr != WorkDB.Int("IdNr"))
    CheckRegelFrei(altRegelNr);
}

void TTolvaBahnRegelnForm::CheckRegelFrei(int regelNr)
{
  if (!IsRegelFrei(regelNr, FormEtappe))
    FehlerDlgAbort(this, "Regel wird noch verwendet");
}

// --- the time steps

void TTolvaBahnRegelnForm::BuildZeitrasterView()
{
  tvZeitraster = AddView({
      .Name = "tvZeitraster",
      .Caption = "Zeitraster",
      .Columns =
          {
              {"IsGut", "Gutschrift", 50, GridCheck(), coHidden | coNotOffered},
              {"Raster", "Raster", 70, GridInteger(), coNoFocus | coKeep | coNoSort},
              {"Zeit", "Zeit [MMM:SS]", 130, GridWKZeit(MMMSS), coKeep | coNoSort},
              {"Gespeichert", "Gespeichert", 50, {}, coHidden | coNotOffered},
          },
      .NoDataText = "Interner Fehler",
  });
  tvZeitraster->SetAppending(false);
  tvZeitraster->Column("Raster")->SetAlignment(Qt::AlignHCenter);
  tvZeitraster->Column("Zeit")->OnGetText = ZeitrasterText;
  tvZeitraster->OnDrawCell = DrawZeitrasterCell;
  tvZeitraster->OnCanFocusRow = [](const TGridRecord &stufe) { return stufe.Int("Raster") > 0; };
  Connect(tvZeitraster, &TGridView::EditChanged, this, [this] {
    if (tvZeitraster->CellEdit() && tvZeitraster->CellEdit()->isModified())
      ZeitrasterChanged();
  });
}

void TTolvaBahnRegelnForm::LoadZeitraster()
{
  const QSignalBlocker filling(fld_ZeitrasterUnit);
  fld_ZeitrasterUnit->SetWert(KeineZeit); // also over a text that was refused
  fld_ZeitrasterUnit->SetWert(FEinheit = WKDaten->ZeitrasterUnit);
  tvZeitraster->CancelCell();
  tvZeitraster->ClearRows();
  for (const TZeitstufen &stufen : StoredZeitraster())
    for (int stufe = 0; stufe < stufen.Max(); ++stufe) {
      const int ende = stufen.Enden.value(stufe - 1, 0);
      tvZeitraster->AppendRow({RowOf(stufen, 0) == 0, stufe, ende, ende});
    }
  tvZeitraster->FocusCell(1, "Zeit");
  tvZeitraster->SetTopRow(0);
}

void TTolvaBahnRegelnForm::ZeitrasterChanged()
{
  if (Creating || IsRegelView())
    return;
  ClearFehler();
  SetGeaendert(true);
  UpdateMenu();
}

void TTolvaBahnRegelnForm::ShowFremdeStufen()
{
  RereadWKCfg();
  const int einheit = WKDaten->ZeitrasterUnit;
  if (const int alt = std::exchange(FEinheit, einheit); fld_ZeitrasterUnit->Wert() == alt)
    fld_ZeitrasterUnit->SetWert(einheit);
  for (const TZeitstufen &stufen : StoredZeitraster())
    for (int stufe = 1; stufe < stufen.Max(); ++stufe) {
      const int row = RowOf(stufen, stufe), ende = stufen.Enden[stufe - 1];
      if (tvZeitraster->Value(row, "Zeit") == tvZeitraster->Value(row, "Gespeichert"))
        tvZeitraster->SetValue(row, "Zeit", ende);
      tvZeitraster->SetValue(row, "Gespeichert", ende);
    }
}

TTolvaBahnRegelnForm::TZeitraster TTolvaBahnRegelnForm::TypedZeitraster() const
{
  TZeitraster raster = StoredZeitraster();
  for (TZeitstufen &stufen : raster)
    for (int stufe = 1; stufe < stufen.Max(); ++stufe)
      stufen.Enden[stufe - 1] = tvZeitraster->Value(RowOf(stufen, stufe), "Zeit").toInt();
  return raster;
}

void TTolvaBahnRegelnForm::FocusStufe(const TZeitstufen &stufen, int stufe)
{
  FocusGrid();
  tvZeitraster->FocusCell(RowOf(stufen, stufe), "Zeit");
  tvZeitraster->ShowFocusedCell();
}

void TTolvaBahnRegelnForm::PruefeZeitraster(TZeitraster raster)
{
  ClearFehler();
  CheckEditFelder();
  CheckFeldEingabe(fld_ZeitrasterUnit);
  if (fld_ZeitrasterUnit->Wert() <= 0)
    AddFeldFehler(fld_ZeitrasterUnit, "Die Zeiteinheit muss groesser als 0 sein.");
  AbortOnFehler();

  for (TZeitstufen &stufen : raster) {
    stufen.Enden.last() = KeineZeit; // it has no row in which it could be mended
    if (const QList<int> luecken = stufen.Luecken(); !luecken.isEmpty()) {
      FocusStufe(stufen, luecken.first());
      AddSpaltenFehler(tvZeitraster->Column("Zeit"), "Eingabe fehlt");
      AbortOnFehler();
    }
  }
  const auto refuse = [this](const TZeitstufen &stufen, std::optional<int> stufe, const MLText &text) {
    if (!stufe)
      return;
    FocusStufe(stufen, *stufe);
    FehlerDlgAbort(this, text);
  };
  for (const TZeitstufen &stufen : raster)
    refuse(stufen, stufen.NichtAufsteigend(), MLText("Die Zeitstufen muessen linear aufsteigend definiert werden."));
  for (const TZeitstufen &stufen : raster)
    refuse(stufen, stufen.KeinVielfaches(fld_ZeitrasterUnit->Wert()),
           MLText("Die Zeitstufen muessen ein Vielfaches der Zeiteinheit sein."));
}

void TTolvaBahnRegelnForm::DoPost()
{
  if (IsRegelView())
    return TBaseWorkForm::DoPost();
  tvZeitraster->LeaveRecord();
  if (!fld_ZeitrasterUnit->CheckInput())
    Abort();
  ShowFremdeStufen();
  const TZeitraster raster = TypedZeitraster();
  PruefeZeitraster(raster);
  SaveZeitraster(raster[0], raster[1], fld_ZeitrasterUnit->Wert(), FormEtappe);
  SetGeaendert(false);
  UpdateMenu();
  WorkTabs->setCurrentIndex(0);
  UpdateForm();
  FocusGrid();
}

// Who enters one step after the other stays there when Enter has stored it.
bool TTolvaBahnRegelnForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  const bool wasRegelView = IsRegelView();
  const int row = tvZeitraster->FocusedRow(), last = tvZeitraster->RowCount() - 1;
  const bool done = TBaseWorkForm::tvWorkGridDBEditKeyDown(key);
  if (wasRegelView == IsRegelView())
    return done;
  WorkTabs->setCurrentIndex(1);
  for (int next = row; next <= last && tvZeitraster->FocusedRow() <= row; ++next)
    tvZeitraster->FocusRow(next); // not every row has a step
  FocusGrid();
  return done;
}

void TTolvaBahnRegelnForm::DoCancel()
{
  if (IsRegelView())
    return TBaseWorkForm::DoCancel();
  LoadZeitraster();
  SetGeaendert(false);
  FocusGrid();
}
