/*
 * Shows the punches stored for one stage in a read-only grid and adds to each the runner who holds
 * its card. Inhaber maps a card number to the IdNr of a runner; it is filled before the grid opens
 * and again on each update, and the computed columns use it to place TeilnDB while a cell is
 * painted. A dialog that reads stations reports back through a form message, which refreshes the
 * grid. A delete mode turns on multiple selection and a bottom panel, and the marked rows are then
 * removed by IdNr in one batch.
 */
#include "finish/windows/ZRZielSIStationenAuswertenForm.h"

#include "chipdrivers/OnlineStempel.h"
#include "chipdrivers/windows/OLChipSIStationenAuslesenForm.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "finish/StationsStempel.h"
#include "foundation/controls/VNGridEdits.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Feedback.h"

#include <QLayout>

static const TFormRegistration<TZRZielSIStationenAuswertenForm> Registration;

void TZRZielSIStationenAuswertenForm::BuildCommands(TBuild &menu)
{
  // The grid is read-only, so inserting and posting have no work here; punches are deleted through
  // the separate mode that SetDeleting switches on.
  for (TVNMenuItem *item : {miInsert, miDelete, miPost, miCancel})
    item->hide();
  menu.Item(VN(miStempelLesen), "Lesen", "Stempel einlesen", "", [this] { miStempelLesenClick(); });
  menu.Item(VN(miStempelLoeschen), "LoeschenRem", "Stempel loeschen", "", [this] { SetDeleting(true); });
  menu.Item(VN(miRptZielSIStationen), "SI-Stationen", "Uebersicht SI-Stationen", "", [this] { OpenReport(5090002); });
  menu.Item(VN(miRptZielSIStationenStempel), "Stempels", "Uebersicht Stempel", "", [this] { OpenReport(5090001); });
}

void TZRZielSIStationenAuswertenForm::BuildViews()
{
  setWindowTitle("SI-Stationen auswerten");
  resize(1080, 560);
  HelpContext = 5090;
  gb_NameLayout->hide();
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(WorkDB, Tabelle::SIPunch);
  UseTable(TeilnDB, "Teiln");
  UseTable(KatDB, "Kat");
  UseTable(ClubDB, "Club");
  UseTable(TeamDB, "Team");
  // Columns with these flags have no field in the punch table. Their text comes from the OnGetText
  // handlers set in SetTeilnTexte, so a new one needs a handler there too.
  constexpr int Computed = coReadOnly | coUnbound;
  tvWorkGridDB = AddView({
      .Name = "tvWorkGridDB",
      .Table = &WorkDB,
      .Columns =
          {
              {"IdNr", "Eingabereihenfolge", 120, {}, coReadOnly, 1},
              {"ChipStempelP", "Codenr", 60, {}, coReadOnly},
              {"ModeId", "Funktion", 90, GridText(), coReadOnly},
              {"WKZeit", "Zeit", 75, GridWKZeit(), coReadOnly},
              {"ChipNr", "Chip", 75, {}, coReadOnly},
              {"Name", "Nachname", 130, {}, Computed},
              {"Vorname", "Vorname", 100, {}, Computed},
              {"Club", "Verein", 150, {}, Computed},
              {"Kat", "Kategorie", 80, {}, Computed},
              {"StartNr", "Startnr", 65, {}, Computed},
              {"Start", "Start", 75, {}, Computed},
              {"Ziel", "Ziel", 75, {}, Computed},
              {"Boardnumber", "SI-Station", 80, {}, coReadOnly},
              {"Team", "Mannschaft", 130, {}, Computed | coHidden},
          },
      .NoDataText = "Keine Stempel gefunden",
  });
  tvWorkGridDB->SetReadOnly(true);
  tvWorkGridDB->SetAppending(false);
  tvWorkGridDB->Column("WKZeit")->EditorAs<TVNDXWKZeitEditProperties>()->ShowSIErrText = true;
  // Looks the columns up by name, so the view has to exist by now.
  SetTeilnTexte();
  BuildDeletePanel();
  Connect(tvWorkGridDB, &TGridView::SelectionChanged, this, &TZRZielSIStationenAuswertenForm::UpdateStempelAnz);
}

// Computed for the rows in sight: the memories of all stations are long.
void TZRZielSIStationenAuswertenForm::SetTeilnTexte()
{
  // Places TeilnDB on the runner first, which is why the text functions take no argument and
  // simply read the current record. Without a runner the cell shows the alternative text, which is
  // empty except in the name column.
  const auto show = [this](const char *column, std::function<QString()> text, const QString &otherwise = {}) {
    tvWorkGridDB->Column(column)->OnGetText = [=, this](const TGridRecord &punch) {
      return LocateTeiln(punch) ? text() : otherwise;
    };
  };
  // The returned function outlives this call, so it holds a copy of feld. Stage, format and zero
  // time are read at each painting, not stored, so after a change of settings a repaint is enough.
  const auto zeit = [this](const TEtappeName &feld) {
    return [this, feld] {
      return TWKZeit(ZeitFeld(TeilnDB, feld[FormEtappe]), fld_ZeitFormat->WKZeitFormat(),
                     WKDaten->GetAktNullzeit(FormEtappe), fld_ZeitAbs->WKZeitAbs())
          .RptText();
    };
  };
  show(
      "Name", [this] { return TeilnDB.Str("Name"); }, "--- " + MLTranslate("Chip nicht gefunden"));
  show("Vorname", [this] { return TeilnDB.Str("Vorname"); });
  show("Club", [this] { return GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, false); });
  show("Kat", [this] { return GetKatKurzStr(TeilnDB.Value("KatNr"), KatDB); });
  show("StartNr", [this] { return TeilnDB.Str("StartNr"); });
  show("Start", zeit(Feld::Start));
  show("Ziel", zeit(Feld::Ziel));
  show("Team", [this] { return GetTeilnTeamName(TeilnDB, TeamDB); });
  tvWorkGridDB->Column("ModeId")->OnGetText = [](const TGridRecord &punch) {
    return GetStationModeText(punch.Int("ModeId"));
  };
}

bool TZRZielSIStationenAuswertenForm::LocateTeiln(const TGridRecord &punch)
{
  // An unknown card gives 0, the default of the hash, and counts as having no runner. The current
  // record is compared before searching because the columns of one row ask for the same runner one
  // after the other.
  const int idNr = Inhaber.value(punch.Int("ChipNr"));
  return idNr > 0 && TeilnDB.Active() && (TeilnDB.Int("IdNr") == idNr || TeilnDB.Locate("IdNr", idNr));
}

void TZRZielSIStationenAuswertenForm::OpenDatabase()
{
  StoreStationsZeiten(FormEtappe);
  // Has to be filled before the base class opens the grid's table, since the cell texts look up
  // their runner in it as soon as rows are painted.
  Inhaber = TeilnNachChip(FormEtappe);
  TBaseWorkForm::OpenDatabase();
  UpdateWKZeitSpalte();
  tvWorkGridDB->FocusRow(0);
}

void TZRZielSIStationenAuswertenForm::UpdateForm()
{
  // The configuration comes first because the zero time used further down is taken from it. The
  // card map is rebuilt as well, so a card given to another runner meanwhile shows under the new
  // name.
  RereadWKCfg();
  StoreStationsZeiten(FormEtappe);
  Inhaber = TeilnNachChip(FormEtappe);
  TBaseWorkForm::UpdateForm();
  UpdateWKZeitSpalte(); // with the zero time that holds now
  UpdateStempelAnz();
}

void TZRZielSIStationenAuswertenForm::UpdateWKZeitSpalte()
{
  TBaseWorkForm::UpdateWKZeitSpalte();
  // Start and finish are computed texts that read the format while painting; the repaint brings
  // them in line with the punch time column.
  tvWorkGridDB->viewport()->update();
}

void TZRZielSIStationenAuswertenForm::UpdateMenuExtra()
{
  // The delete command is in this list too, so the mode cannot be entered twice. It is left
  // through btn_Cancel, and SetDeleting then calls UpdateMenu.
  for (QWidget *control :
       std::initializer_list<QWidget *>{fld_MT, miRefresh, miSuchen, miStempelLesen, miStempelLoeschen,
                                        miRptZielSIStationen, miRptZielSIStationenStempel})
    control->setEnabled(!StempelDeleting);
}

// --- reading stations

void TZRZielSIStationenAuswertenForm::miStempelLesenClick()
{
  // The pointer turns null once the closed dialog has deleted itself, so the next click builds a
  // new one. While the dialog is open, the same window is brought to the front.
  if (!SIStationenLeseForm) {
    SIStationenLeseForm = CreateForm<TOLChipSIStationenAuslesenForm>(this);
    SIStationenLeseForm->SetParametersStempel(WorkDB);
  }
  SIStationenLeseForm->show();
  SIStationenLeseForm->activateWindow();
}

void TZRZielSIStationenAuswertenForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg != TFormMsg::StationDialog)
    return TBaseWorkForm::HandleFormMessage(message);
  // Also rebuilds the card map, so punches just read appear with their runners.
  UpdateForm();
  UpdateMenu();
}

// --- deleting punches

void TZRZielSIStationenAuswertenForm::BuildDeletePanel()
{
  TBuild lines = TBuild(BottomPanel).Panel(VN(gb_Fkt), "Stempel loeschen");
  lines.Add<TVNLabel>("lbl_Markieren", "Markieren Sie die Stempel und loeschen Sie sie!");
  TBuild row = lines.Row();
  row.Add<TVNLabel>("lbl_Schnellauswahl", "Schnellauswahl");
  row.Add(VN(btn_AuswStation), "Station", "Alle Stempel der aktuellen Station auswaehlen",
          &TZRZielSIStationenAuswertenForm::btn_AuswStationClick);
  // Asks the map and not TeilnDB, so testing all rows moves no table cursor.
  row.Add(VN(btn_AuswUnbekannt), "Unbekannte", "Stempel von unbekannten Chips auswaehlen",
          [this] { Select([this](const TGridRecord &punch) { return !Inhaber.contains(punch.Int("ChipNr")); }); });
  row.Add(VN(btn_AuswReset), "Zuruecksetzen", "Auswahl zuruecksetzen",
          [this] { Select([](const TGridRecord &) { return false; }); });
  row.Stretch();
  row.Add(VN(btn_StempelLoeschen), "LoeschenRem", "Ausgewaehlte Stempel loeschen",
          &TZRZielSIStationenAuswertenForm::DeleteSelectedStempel);
  row.Add(VN(btn_Cancel), "Fertig!", "", [this] { SetDeleting(false); });
  BottomPanel->layout()->setContentsMargins(6, 6, 6, 6);
}

void TZRZielSIStationenAuswertenForm::SetDeleting(bool on)
{
  // Set before the calls below, because UpdateMenuExtra and UpdateStempelAnz both decide by this
  // flag.
  StempelDeleting = on;
  BottomPanel->setVisible(on);
  tvWorkGridDB->SetMultiSelect(on);
  if (on)
    tvWorkGridDB->SelectNone(); // the row that happens to have the focus is not meant
  UpdateMenu();
  UpdateStempelAnz();
  FocusGrid();
}

void TZRZielSIStationenAuswertenForm::Select(const std::function<bool(const TGridRecord &punch)> &test)
{
  tvWorkGridDB->SelectWhere(test);
  UpdateStempelAnz();
}

void TZRZielSIStationenAuswertenForm::btn_AuswStationClick()
{
  // An empty station number converts to 0; the present selection then stays as it is.
  if (const int station = tvWorkGridDB->Value(tvWorkGridDB->FocusedRow(), "Boardnumber").toInt(); station > 0)
    Select([station](const TGridRecord &punch) { return punch.Int("Boardnumber") == station; });
}

void TZRZielSIStationenAuswertenForm::DeleteSelectedStempel()
{
  // The record numbers are gathered before anything is deleted, because row positions shift with
  // each deletion while an IdNr stays with its punch.
  QVariantList marked;
  for (const int row : tvWorkGridDB->SelectedRows())
    marked += tvWorkGridDB->Value(row, "IdNr");
  if (marked.isEmpty())
    return;
  const TWaitCursor waiting;
  // Runs on failure as well, so the grid shows what is really left in the table. It is declared
  // before punches and therefore runs after that table object is gone.
  const auto showRest = qScopeGuard([this] {
    UpdateForm();
    FocusGrid();
  });
  // A table object of its own, so the deletions do not drag the cursor of the grid's table along.
  TTable punches = WKDaten->CreateWKTable(WorkDB.TableName());
  OpenDBTable(punches);
  RunDBStep(
      [&] {
        TBatch batch(WKDaten->aktWKVerz);
        // A punch that is no longer there, perhaps deleted on another computer, is passed over.
        // Commit is reached only if no deletion has thrown.
        for (const QVariant &idNr : std::as_const(marked))
          if (punches.Locate("IdNr", idNr))
            punches.Delete();
        batch.Commit();
      },
      punches.TableName());
}

void TZRZielSIStationenAuswertenForm::UpdateStempelAnz()
{
  // With 3 of 120 rows marked the caption ends in "3/120". Outside the delete mode the panel is
  // hidden and needs no count.
  if (StempelDeleting)
    gb_Fkt->SetCaption(QString("%1  %2/%3")
                           .arg(MLTranslate("Stempel loeschen"))
                           .arg(tvWorkGridDB->SelectedCount())
                           .arg(tvWorkGridDB->RowCount()));
}
