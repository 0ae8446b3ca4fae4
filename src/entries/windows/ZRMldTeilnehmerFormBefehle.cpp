// The commands of the entries window, and entries that are not typed.
#include "entries/windows/ZRMldTeilnehmerForm.h"

#include "chipdrivers/SITreiber.h"
#include "entries/ArchivMeldung.h"
#include "entries/Meldungen.h"
#include "entries/StammPruefung.h"
#include "entries/WKCursor.h"
#include "entries/windows/ArchivPanel.h"
#include "entries/windows/ClubPanel.h"
#include "entries/windows/OLMoveKatForm.h"
#include "entries/windows/SettingBox.h"
#include "entries/windows/TeilnPanel.h"
#include "eventdb/event/Besitz.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/text/Allgemein.h"
#include "platform/windows/Feedback.h"

#include <QApplication>

// --- commands

void TZRMldTeilnehmerForm::miResetToVakantClick()
{
  if (tvWorkGridDB->FocusedRow() < 0)
    return Beep();
  const int idNr = WorkDB.Int("IdNr");
  const TDefaults gezeigt = GetWerte(WorkDB, {"Name", "Vorname"});
  bool erlaubt = CanResetToVakant(WorkDB);
  if (erlaubt) {
    if (!FrageDlg(this, windowTitle(), "Der Teilnehmer wird auf einen Vakantplatz zurueckgesetzt."))
      return;
    RunDBStep([&] { PruefeTeilnLoeschen(TWKCursor("Teiln", {{"IdNr", "=", idNr}}), *this); });
    try {
      CheckVakantClub();
    } catch (const EDatabaseError &) {
      FehlerDlgAbort(this, "Der Verein fuer die Vakantplaetze konnte nicht automatisch erzeugt werden.");
    }
    RunDBStep([&] { erlaubt = ResetToVakant(idNr, gezeigt); });
    UpdateForm();
  }
  if (!erlaubt)
    FehlerDlg(this, "Dieser Teilnehmer kann nicht mehr auf einen Vakantplatz zurueckgesetzt werden.");
}

void TZRMldTeilnehmerForm::miNextNoChipClick()
{
  const QString chip = Feld::ChipNr[FormEtappe];
  for (int row = tvWorkGridDB->FocusedRow() + 1; row < tvWorkGridDB->RowCount(); ++row)
    if (tvWorkGridDB->Value(row, Spalte(chip)).isNull()) {
      tvWorkGridDB->FocusRow(row);
      ShowSpalte(chip);
      tvWorkGridDB->ShowFocusedCell();
      return FocusGrid();
    }
  MeldungDlg(this, "Naechster Teilnehmer ohne Chip", "Kein weiterer Teilnehmer ohne Chip gefunden");
}

void TZRMldTeilnehmerForm::miMoveKatClick()
{
  const auto dialog = CreateDlg<TOLMoveKatForm>(this);
  CopyFormIcon(miMoveKat, &*dialog);
  if (dialog->ShowModal() != mrOk)
    return;
  const MLText caption = "Kategorien zusammenlegen";
  int anz = 0;
  RunDBStep([&] { anz = TWKCursor("Teiln", {{"KatNr", "=", dialog->KatNrVon}}).RecordCount(); });
  if (anz == 0)
    return MeldungDlg(this, caption, "Keine Teilnehmer gefunden");
  if (!FrageNeinDlg(this, caption,
                    MLTranslate("Die ganze Kategorie %1 in die Kategorie %2 verschieben?\\\\nTeilnehmer: %3")
                        .arg(GetKatKurzStr(dialog->KatNrVon, Listen.Kat), GetKatKurzStr(dialog->KatNrNAch, Listen.Kat))
                        .arg(anz)))
    return;
  bool hatStarts = false;
  QList<TNeuerStart> starts;
  RunDBStep([&] { starts = GetNeueStarts(dialog->KatNrVon, dialog->KatNrNAch, false); });
  if (!FrageNeueStarts(starts, caption, *this))
    starts.clear();
  RunDBStep([&] {
    const TWaitCursor waiting;
    for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
      hatStarts |=
          !TWKCursor("Teiln", {{"KatNr", "=", dialog->KatNrVon}, {Feld::Start[etappe], "<", KeineZeit}}).IsEmpty();
    anz = MoveKat(dialog->KatNrVon, dialog->KatNrNAch, starts);
    UpdateForm();
  });
  MeldungDlg(this, caption,
             MLTranslate("Anzahl Teilnehmer, die verschoben wurden:") + " " + QString::number(anz) +
                 (hatStarts ? "\r\n" + MLTranslate("Pruefen Sie die Startliste.") : QString()));
}

void TZRMldTeilnehmerForm::btn_TeamNeuClick()
{
  tvWorkGridDB->StoreCell();
  if (WorkDB.IsNull("Name"))
    return FehlerDlg(this, "Fuer eine neue Mannschaft muss der Teilnehmer erst einen Namen haben!");
  ShowSpalte("TeamIdNr");
  spAdresse->BeginNeuesTeam();
}

// --- from the archive

void TZRMldTeilnehmerForm::miInsertMldClick()
{
  if (!IsTeilnView() || !ArchivPanel->HasTeiln())
    return Beep();
  tvWorkGridDB->StoreCell();
  if (!BeginArchivMeldung())
    return;
  InsertingFromArchive = IsInserting();
  InsertArchivTeiln();
  FocusGrid();
  if (IsInserting() && ArchivPanel->fld_MldQuickEnter->isChecked() && WorkDB.IsNull("TeamIdNr"))
    return miPostClick(); // else he may belong to the next team
  FocusSpalteNach(nullptr);
}

void TZRMldTeilnehmerForm::FocusSpalteNach(const TGridColumn *spalte)
{
  QList<TGridColumn *> spalten = tvWorkGridDB->VisibleColumns();
  spalten.removeIf([](const TGridColumn *each) { return each->HasOption(coNoFocus); });
  tvWorkGridDB->FocusColumn(spalten.value(spalten.indexOf(spalte) + 1, spalten.first()));
}

// Puts the entry that the runner shall fill into edit: a new one, a vacant place, or one that the user gives up.
bool TZRMldTeilnehmerForm::BeginArchivMeldung()
{
  const MLText caption = "Teilnehmer aus dem Archiv einfuegen";
  if (IsInserting() || IsVakant(WorkDB))
    WorkDB.Edit();
  else if (!WorkDB.IsEditing() && FrageDlg(this, caption, "Beginne mit der Neueingabe von Teilnehmern?"))
    DoInsert();
  else if (WorkDB.RecordCount() > 0 &&
           FrageDlg(this, caption, "Soll der aktuelle Teilnehmer wirklich ueberschrieben werden?")) {
    if (IstAndererLaeufer(ArchivPanel->Teiln(), WorkDB))
      RunDBStep([this] { PruefeTeilnLoeschen(WorkDB, *this); });
    WorkDB.Edit();
  } else
    return false;
  return true;
}

// The user may also choose one after the other. What the first one has brought goes with him; what was read or typed
// since then stays.
void TZRMldTeilnehmerForm::NimmArchivWerteZurueck()
{
  for (const auto &[feld, vorher, gebracht] : std::exchange(FArchivWerte, {}))
    if (WorkDB.Value(feld) == gebracht)
      WorkDB.Set(feld, vorher);
  UpdateEODAnzeige();
}

void TZRMldTeilnehmerForm::BeginAndererLaeufer(bool istAnderer)
{
  if (istAnderer)
    LeereFuerAnderen(WorkDB);
  if (istAnderer || FIstAnderer)
    spAdresse->Reload();
  FIstAnderer = istAnderer;
}

int TZRMldTeilnehmerForm::WettkampfJahr() const
{
  const QDate datum = WKDaten->EtappeNzDatum[FormEtappe];
  return (datum.isValid() ? datum : QDate::currentDate()).year();
}

int TZRMldTeilnehmerForm::KatNrFuer(const TTable &arTeiln) const
{
  TWKCursor kat("Kat");
  const QVariantList typen = ErlaubteKatTypen();
  kat.OnFilterRecord = [&](TTable &record) { return typen.contains(record.Int("KatTyp1")); };
  kat.SetFiltered(!typen.isEmpty());
  return GetKatNrFuer(WorkDB.Value("KatNr"), arTeiln.Value("Jgg"), arTeiln.Value("Maennlich"), kat, WettkampfJahr());
}

void TZRMldTeilnehmerForm::InsertArchivTeiln()
{
  const TTable &arTeiln = ArchivPanel->Teiln();
  const auto nimmChip = [&] {
    CopyArchivChip(arTeiln, WorkDB, fld_MldEOD->isChecked() ? FormEtappe : 0, fld_SetArchivGemietet->isChecked());
  };
  if (arTeiln.Bool("MietChip"))
    return nimmChip();
  NimmArchivWerteZurueck();
  const TDefaults vorher = GetWerte(WorkDB, GetTeilnFelder(bsPerson | bsErgebnis | bsTeam | bsKat));
  const bool warVakant = VarToInt(WorkDB.OldValue("ClubNr")) == VakantClubNr, hatTeam = !WorkDB.IsNull("TeamIdNr");
  if (!IsInserting() && !warVakant)
    RunDBStep([&] { BeginAndererLaeufer(IstAndererLaeufer(arTeiln, WorkDB)); });
  CopyArchivTeiln(arTeiln, WorkDB);
  if (LetzteChipNr <= 0 || WorkDB.Int(Feld::ChipNr[FormEtappe]) != LetzteChipNr) // else he has just brought it
    nimmChip();

  const int katNr = warVakant || hatTeam ? -1 : KatNrFuer(arTeiln);
  if (katNr > 0) {
    WorkDB.Set("KatNr", katNr);
    TeilnChanged("KatNr");
  } else if (warVakant || FIstAnderer)
    UpdateStartgeld();
  if (warVakant)
    WorkDB.Set("Bezahlt", fld_MldSetBezahlt->isChecked());

  const TTable *club = ArchivPanel->Club();
  const int clubNr = club ? FindArchivClub(*club) : -1;
  WorkDB.Set("ClubNr", clubNr >= 0 ? QVariant(clubNr) : QVariant());
  TeilnChanged("ClubNr");
  if (club && clubNr < 0)
    FArchivClub = {club->Value("ClubNr"), FormatClubOrtAbk(club->Str("Ort"), club->Str("Abk"))};

  spAdresse->TakeAdresse(ArchivPanel->Adresse());
  for (const auto &[feld, wert] : vorher)
    if (const QVariant gebracht = WorkDB.Value(feld); gebracht != wert)
      FArchivWerte += {feld, wert, gebracht};
}

// The user has left this column. A card number is enough for a new entry or a vacant place.
void TZRMldTeilnehmerForm::SucheChipImArchiv(TGridColumn *spalte)
{
  if (!spalte || !spalte->Field().startsWith("ChipNr") || !WorkDB.IsEditing() || !ArchivPanel->IsOffen() ||
      !ArchivPanel->fld_MldArchivChipNr->isChecked() || !(IsInserting() ? WorkDB.IsNull("Name") : IsVakant(WorkDB)))
    return;
  QVariant chipNr = WorkDB.Value(spalte->Field());
  if (chipNr.isNull())
    chipNr = WorkDB.Value(Feld::ChipNr[fld_MldEOD->isChecked() ? FormEtappe : 1]);
  if (chipNr.isNull())
    return;
  const int besitzer = ArchivPanel->LocateChip(chipNr);
  if (besitzer == 1) {
    ClearFehler();
    return InsertArchivTeiln();
  }
  tvWorkGridDB->AddNote(spalte, MLTranslate(besitzer == 0 ? MLText("Chip nicht gefunden im Archiv")
                                                          : MLText("Mehrere im Archiv haben diesen Chip")));
  Beep(TBeep::Error);
}

// --- from the station

void TZRMldTeilnehmerForm::OpenStation()
{
  Station.Open(
      {.OnCard = [this](const TControlCard &card) { ReadChips(card); }, .OnSettings = [this] { UpdateForm(); }});
  constexpr int TippPauseMs = 1000;
  FTippt.setSingleShot(true);
  FTippt.setInterval(TippPauseMs);
  Connect(&FTippt, &QTimer::timeout, this, &TZRMldTeilnehmerForm::SpeichereWartenden);
  for (const TDetailPanel *panel : Panels())
    Connect(panel, &TDetailPanel::Typed, this, [this] { FTippt.start(); });
  for (const TVNTextEdit *suche : {miSuchen, ArchivPanel->miArchivSuchen})
    Connect(suche, &TVNTextEdit::Changed, this, [this] { FTippt.start(); });
  if (!Station.SITreiber())
    return ForceSetting(fld_MldNameVomChip, false);
  Connect(fld_MldNameVomChip, &TVNCheckbox::Changed, this, &TZRMldTeilnehmerForm::fld_MldNameVomChipClick);
  fld_MldNameVomChipClick();
}

void TZRMldTeilnehmerForm::fld_MldNameVomChipClick()
{
  Station.SITreiber()->SICard6BlockListe = fld_MldNameVomChip->isChecked() ? "0" : "";
}

// Not the current one, while he is looking for somebody else.
bool TZRMldTeilnehmerForm::WartetMeldungAufChip() const
{
  if (!IsTeilnView() || QApplication::activeModalWidget())
    return false;
  if (ArchivPanel->isAncestorOf(QApplication::focusWidget()))
    return WorkDB.IsEditing() || IsVakant(WorkDB);
  if (!miSuchen->hasFocus())
    return true;
  const QString gesucht = miSuchen->text();
  const TGridColumn *spalte = tvWorkGridDB->SortedColumns().value(0);
  return spalte && !gesucht.isEmpty() &&
         tvWorkGridDB->Text(tvWorkGridDB->FocusedRow(), spalte).startsWith(gesucht, Qt::CaseInsensitive);
}

void TZRMldTeilnehmerForm::ReadChips(const TControlCard &card)
{
  if (card.Emit() && card.ChipNr() == LetzteChipNr) // it still lies on the reader
    return;
  if (miSuchen->hasFocus() && FTippt.isActive()) { // its runner is not found yet
    if (!FGesuchter)
      QTimer::singleShot(FTippt.remainingTime() + 1, this,
                         Guarded([this] { ReadChips(*std::exchange(FGesuchter, {})); }));
    if (!FGesuchter || FGesuchter->ChipNr() == card.ChipNr())
      FGesuchter = card;
    return;
  }
  if (!WartetMeldungAufChip()) {
    Beep(TBeep::Error);
    return WriteHint("Chip nicht uebernommen: Waehlen Sie zuerst den Teilnehmer.");
  }
  SpeichereWartenden();
  const bool tipptChipNr = tvWorkGridDB->CellEdit() && tvWorkGridDB->FocusedColumn()->Field().startsWith("ChipNr"),
             tippt = FTippt.isActive() && !tipptChipNr;
  if (!tippt)
    tvWorkGridDB->StoreCell();
  WorkDB.Edit();
  // A new entry has no card that it could lose, unless one was read for it: then this is that of the next in the queue.
  const QString chip = Feld::ChipNr[FormEtappe];
  const QVariant bisher = WorkDB.Value(chip);
  const bool istSeine = !IsInserting() || ((tippt || !WorkDB.IsNull("Name")) && bisher.toInt() == LetzteChipNr);
  LetzteChipNr = card.ChipNr();
  const bool vollstaendig = WriteChipNr(!tippt);
  if (OrgChipNr.isNull() && istSeine && WorkDB.Value(chip) != bisher)
    OrgChipNr = bisher;
  Station.SetSignal(card);
  if (tippt) { // he goes on where he is, and the entry is not stored with half of his name
    FWartet = vollstaendig;
    return FTippt.start();
  }
  FocusGrid();
  if (IsVakant(WorkDB) && ArchivPanel->IsOffen() && ArchivPanel->fld_MldArchivChipNr->isChecked()) {
    if (!fld_MldNameVomChip->isChecked())
      return FocusSpalteNach(tvWorkGridDB->FocusedColumn()); // which looks him up in the archive
    WorkDB.Set("Name", card.SI()->Nachname);
    WorkDB.Set("Vorname", card.SI()->Vorname);
  } else if (vollstaendig && WorkDB.IsNull("Name")) { // at the desk the card comes first
    FocusSpalteNach(tvWorkGridDB->FocusedColumn());
  } else if (vollstaendig)
    SpeichereMitChip();
}

// And goes on to the next one. With his card this runner may get another place in a sorted list, or leave a filtered
// one.
void TZRMldTeilnehmerForm::SpeichereMitChip()
{
  const qint64 naechster = tvWorkGridDB->RowId(tvWorkGridDB->FocusedRow() + 1);
  miPostClick();
  if (!IsInserting())
    tvWorkGridDB->FocusRow(tvWorkGridDB->RowOf(naechster));
  if (const QString chip = Feld::ChipNr[FormEtappe]; WorkDB.IsNull(chip))
    ShowSpalte(chip);
}

void TZRMldTeilnehmerForm::SpeichereWartenden()
{
  if (FWartet && QApplication::activeModalWidget())
    return FTippt.start();
  if (!std::exchange(FWartet, false))
    return;
  tvWorkGridDB->StoreCell();
  if (!WorkDB.IsNull("Name"))
    SpeichereMitChip();
}

void TZRMldTeilnehmerForm::EndeTippen()
{
  FTippt.stop();
  FWartet = false;
}

bool TZRMldTeilnehmerForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  if (key.key() == Qt::Key_Escape)
    EndeTippen();
  else if (IsTypedText(key) || FTippt.isActive()) // also to correct it
    FTippt.start();
  return TStammForm::tvWorkGridDBEditKeyDown(key);
}

void TZRMldTeilnehmerForm::DoPost()
{
  EndeTippen();
  TStammForm::DoPost();
}

void TZRMldTeilnehmerForm::DoCancel()
{
  EndeTippen();
  LetzteChipNr = 0; // its card can be read again
  TStammForm::DoCancel();
}

// Where the second card is shown, the entry is complete only with both, and neither is replaced.
bool TZRMldTeilnehmerForm::WriteChipNr(bool goesThere)
{
  const QString erster = Feld::ChipNr[FormEtappe], zweiter = Feld::ChipNrBck[FormEtappe];
  const bool mitZweitem = IsSichtbar(zweiter);
  const QString field = mitZweitem && !WorkDB.IsNull(erster) ? zweiter : erster;
  if (mitZweitem && !WorkDB.IsNull(field)) {
    MeldungDlg(this, windowTitle(), "Vorhandene Chipnummern koennen nicht von der Lesestation ueberschrieben werden.");
    return false;
  }
  if (goesThere)
    ShowSpalte(field);
  else
    Spalte(field)->SetVisible(true);
  WorkDB.Set(field, LetzteChipNr);
  return !mitZweitem || !WorkDB.IsNull(zweiter);
}
