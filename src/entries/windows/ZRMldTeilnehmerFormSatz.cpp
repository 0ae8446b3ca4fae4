// The life of a record in the entries window: begun, changed, checked, stored, deleted.
#include "entries/windows/ZRMldTeilnehmerForm.h"

#include "entries/Meldungen.h"
#include "entries/StammPruefung.h"
#include "entries/WKCursor.h"
#include "entries/windows/ArchivPanel.h"
#include "entries/windows/ClubPanel.h"
#include "entries/windows/TeilnPanel.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"

// --- a new record

void TZRMldTeilnehmerForm::DoBeforeInsert()
{
  constexpr int ErsteEigeneClubNr = 90001; // the numbers below are left to the archive
  const auto wieDerLetzte = [this](const QStringList &fields) {
    return ActiveTable()->RecordCount() > 0 ? GetWerte(*ActiveTable(), fields) : TDefaults();
  };
  if (IsTeilnView())
    FNeu = wieDerLetzte({"KatNr", "TeamIdNr", "ClubNr", "Maennlich"});
  else if (ActiveView() == tvKatDB)
    FNeu = wieDerLetzte({"KatKurz", "KatLang", "Startgeld", "StartgeldEt", "Startgeld2", "Maennlich", "KatTyp1"}) +
           TDefaults{{"KatNr", GetNextKatNr(KlKatDB)}};
  else {
    const bool archivNummern = ArchivPanel->IsDa() && ArchivPanel->fld_UseArchivClubNr->isChecked();
    FNeu = {{"ClubNr", std::max(GetNextClubNr(ClClubDB), archivNummern ? ErsteEigeneClubNr : 1)}};
  }
}

void TZRMldTeilnehmerForm::DoNewRecord()
{
  WKDaten->InitRec(*ActiveTable());
  SetWerte(*ActiveTable(), FNeu);
  if (IsTeilnView())
    NewTeilnRecord();
  ReloadPanels();
}

void TZRMldTeilnehmerForm::NewTeilnRecord()
{
  if (fld_MldCalcStart->isChecked())
    Spalte(Feld::Start[FormEtappe])->SetVisible(true);
  if (!IsSichtbar("TeamIdNr"))
    WorkDB.Clear("TeamIdNr");
  if (IsSichtbar("StartNr"))
    WorkDB.Set("StartNr", GetNextIdNr(WorkDB, "StartNr"));
  WorkDB.Set("Bezahlt", fld_MldSetBezahlt->isChecked());
  UpdateStartgeld();
  UpdateEODAnzeige();
}

void TZRMldTeilnehmerForm::MeldeNurFuerEtappe()
{
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    WorkDB.Set(Feld::MldKen[etappe], etappe == FormEtappe);
  UpdateStartgeld();
}

// --- changing

TStartgeldRegel TZRMldTeilnehmerForm::StartgeldRegel() const
{
  return {UseStartgeld2(), fld_MldUseStgAdd->isChecked() ? fld_StgAdd->Value().toDouble() : 0,
          fld_StgAddUnit->currentIndex()};
}

void TZRMldTeilnehmerForm::UpdateStartgeld()
{
  if (const double startgeld = CalcStartgeld(StartgeldRegel(), WorkDB, Listen.Kat); startgeld >= 0)
    WorkDB.Set("IstStartgeld", startgeld);
}

void TZRMldTeilnehmerForm::TeilnChanged(const QString &field)
{
  if (field == "KatNr") {
    UpdateStartgeld();
    UpdateEODAnzeige();
  } else if (field == "ClubNr") {
    FArchivClub = {};
    spClub->Reload();
  } else if (field == "TeamIdNr")
    spAdresse->ReloadTeam();
}

// --- checking

void TZRMldTeilnehmerForm::EingabePruefen()
{
  RunDBStep([this] {
    RefTeilnDB.Refresh(); // what the other computers have entered counts too
    if (IsTeilnView())
      return PruefeTeiln();
    if (ActiveView() == tvKatDB)
      PruefeKat(KlKatDB, *this);
    else
      PruefeClub(ClClubDB, *this);
    PruefePanels();
  });
}

void TZRMldTeilnehmerForm::PruefeTeiln()
{
  const TMeldeOptionen optionen{.Etappe = FormEtappe,
                                .AlleEtappen = IsAlleEtappen(),
                                .Tagesmeldung = fld_MldEOD->isChecked(),
                                .CalcStart = fld_MldCalcStart->isChecked(),
                                .CalcStartVorn = rb_MldCalcStartVorn->isChecked(),
                                .Startgeld = StartgeldRegel(),
                                .LetzteChipNr = LetzteChipNr,
                                .OrgChipNr = OrgChipNr};
  FPruefung.emplace(WorkDB, RefKatDB, optionen, static_cast<IRueckfragen &>(*this));
  FPruefung->PruefeEingabe([this] { EingabePruefenExtra(); });
  PruefePanels();
  FrageOhneTeam();
  FPruefung->PruefeAufnahme();
  if (!WorkDB.Bool("MietChip") && ArchivPanel->IsLeihchip(FPruefung->NeuerChip()))
    WorkDB.Set("MietChip", FrageDlg(this, "Dieser Chip ist im Archiv als Leihchip definiert.",
                                    "Soll der Chip auch im Wettkampf als gemietet markiert werden?"));
}

// Where only teams start, he would be ranked alone.
void TZRMldTeilnehmerForm::FrageOhneTeam()
{
  const bool isNeu = WorkDB.State() == TTableState::Insert || !WorkDB.OldValue("TeamIdNr").isNull();
  if (!WKDaten->IsTeamWK() || !isNeu || !WorkDB.IsNull("TeamIdNr") || !spAdresse->NeuesTeam().isEmpty() ||
      IsVakant(WorkDB) ||
      FrageNeinDlg(this, "Keine Mannschaft eingetragen", "Soll der Teilnehmer ohne Mannschaft gespeichert werden?"))
    return;
  MarkFeld("TeamIdNr", "Eingabe fehlt");
  AbortOnFehler();
}

void TZRMldTeilnehmerForm::PruefePanels()
{
  for (TDetailPanel *panel : Panels())
    for (const TFeldFehler &fehler : panel->Pruefen()) {
      panel->SetOpened(true);
      AddFeldFehler(fehler.Control, fehler.Text);
    }
  AbortOnFehler();
}

bool TZRMldTeilnehmerForm::IsSichtbar(const QString &field) const
{
  const TGridColumn *spalte = FindSpalte(*ActiveView(), field);
  return spalte && spalte->Visible();
}

void TZRMldTeilnehmerForm::MarkFeld(const QString &field, const MLText &text)
{
  TGridColumn *spalte = FindSpalte(*ActiveView(), field);
  spalte->SetVisible(true); // else the record would be refused for no reason that he can see
  AddSpaltenFehler(spalte, text);
}

void TZRMldTeilnehmerForm::StopMitFehler(const MLText &text)
{
  FehlerDlgAbort(this, text);
}

void TZRMldTeilnehmerForm::StopBeiFeld(const QString &field)
{
  ShowSpalte(field);
  Abort();
}

bool TZRMldTeilnehmerForm::Frage(TVNMsgDlgTyp kind, const MLText &caption, const MLText &text)
{
  const int answer = ShowMessageDlg(this, kind, caption.isEmpty() ? windowTitle() : caption, text);
  return answer == mrYes || answer == mrOk;
}

// --- storing

// While the user thought about a question, another computer may have taken a number: so these checks come again.
void TZRMldTeilnehmerForm::WriteWithPost()
{
  if (IsTeilnView())
    FPruefung->PruefeStartNr();
  PruefePanels();
  for (TDetailPanel *panel : Panels())
    panel->Write();
  if (!IsTeilnView())
    return;
  if (!FArchivClub.Nr.isNull())
    if (const int clubNr = ArchivPanel->TakeClub(FArchivClub.Nr); clubNr >= 0)
      WorkDB.Set("ClubNr", clubNr);
  FPruefung->Write();
}

void TZRMldTeilnehmerForm::WorkDBAfterPost(TTable &table)
{
  OrgChipNr.clear();
  FArchivClub = {};
  ReloadPanels();
  TBaseWorkForm::WorkDBAfterPost(table);
  if (InsertingFromArchive)
    ArchivPanel->tvArchiv->setFocus();
}

void TZRMldTeilnehmerForm::WorkDBAfterCancel(TTable &table)
{
  InsertingFromArchive = false;
  OrgChipNr.clear();
  FArchivClub = {};
  ReloadPanels();
  FilterTeamListe();
  UpdateEODAnzeige();
  TBaseWorkForm::WorkDBAfterCancel(table);
}

// --- deleting

void TZRMldTeilnehmerForm::DoBeforeDelete()
{
  RunDBStep([this] {
    RefTeilnDB.Refresh();
    if (IsTeilnView())
      PruefeTeilnLoeschen(WorkDB, *this);
    else if (ActiveView() == tvKatDB)
      PruefeKatLoeschen(KlKatDB, *this);
    else
      PruefeClubLoeschen(ClClubDB, *this);
  });
}

void TZRMldTeilnehmerForm::WriteWithDelete()
{
  if (IsTeilnView())
    DeleteTeilnDaten(WorkDB);
  else if (ActiveView() == tvClubDB)
    for (const char *field : {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"})
      DeleteAdresse(ClClubDB.Value(field));
}
