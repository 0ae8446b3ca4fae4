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
#include "foundation/text/Allgemein.h"

// --- a new record

int TZRMldTeilnehmerForm::NeueClubNr()
{
  const bool archivNummern = ArchivPanel->IsDa() && ArchivPanel->fld_UseArchivClubNr->isChecked();
  return std::max(TStammForm::NeueClubNr(), archivNummern ? ErsteEigeneClubNr : 1);
}

// The second of a pair is typed right after the first; other runners of such an event have no team.
static bool IstPaarKomplett(const QVariant &team)
{
  return !WKDaten->IsTeamWK() && TWKCursor("Teiln", {{"TeamIdNr", "=", team}}).RecordCount() > 1;
}

void TZRMldTeilnehmerForm::NewTeilnRecord()
{
  if (fld_MldCalcStart->isChecked())
    Spalte(Feld::Start[FormEtappe])->SetVisible(true);
  if (!IsSichtbar("TeamIdNr") || IstPaarKomplett(WorkDB.Value("TeamIdNr")))
    WorkDB.Clear("TeamIdNr");
  if (IsSichtbar("StartNr"))
    WorkDB.Set("StartNr", GetNextIdNr(WorkDB, "StartNr"));
  WorkDB.Set("Bezahlt", fld_MldSetBezahlt->isChecked());
  RereadWKCfg();
  Links.Show(true); // the surcharge may have risen meanwhile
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

// A new entry owes the surcharge that is ticked now; one that only changes, what it has owed before.
TStartgeldRegel TZRMldTeilnehmerForm::StartgeldRegel()
{
  TStartgeldRegel regel{.Startgeld2 = UseStartgeld2()};
  if (IsInserting() || FIstAnderer || VarToInt(WorkDB.OldValue("ClubNr")) == VakantClubNr) {
    regel.Zuschlag = fld_MldUseStgAdd->isChecked() ? fld_StgAdd->Value().toDouble() : 0;
    regel.ZuschlagUnit = fld_StgAddUnit->currentIndex();
  } else if (const auto bisher =
                 FindStartgeldRegel(TWKCursor("Teiln", {{"IdNr", "=", WorkDB.OldValue("IdNr")}}), Listen.Kat)) {
    regel.Zuschlag = bisher->Zuschlag;
    regel.ZuschlagUnit = bisher->ZuschlagUnit;
  }
  return regel;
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
    TStammForm::TeilnChanged(field);
  } else if (field == "TeamIdNr") {
    spAdresse->ReloadTeam();
  } else if (field == "Name" && IsVakant(WorkDB) && WorkDB.OldValue("ClubNr") == VakantClubNr &&
             WorkDB.Str("Name").compare(MLTranslate("Vakant"), Qt::CaseInsensitive) != 0) { // somebody gets the place
    WorkDB.Clear("ClubNr");
    WorkDB.Set("Bezahlt", fld_MldSetBezahlt->isChecked());
    TeilnChanged("ClubNr");
  } else if (field.startsWith("MldKen") && IsInserting()) // a part of the stages has its own fee
    UpdateStartgeld();
}

// --- checking

void TZRMldTeilnehmerForm::PruefeStamm()
{
  TStammForm::PruefeStamm();
  if (IsKatView())
    FrageWertung(KlKatDB, *this);
  else
    FrageVakantName(ClClubDB, *this);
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
                                .OrgChipNr = OrgChipNr,
                                .IstAnderer = FIstAnderer};
  FBisherKat = WorkDB.OldValue("KatNr");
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

// --- storing

void TZRMldTeilnehmerForm::WriteWithPost()
{
  if (IsTeilnView())
    FPruefung->PruefeErneut();
  TStammForm::WriteWithPost();
  if (const QVariant katNr = KlKatDB.OldValue("KatNr");
      IsKatView() && !katNr.isNull() && katNr != KlKatDB.Value("KatNr"))
    FolgeKatNr(katNr, KlKatDB.Value("KatNr"));
  if (!IsTeilnView())
    return;
  if (!FArchivClub.Nr.isNull())
    if (const int clubNr = ArchivPanel->TakeClub(FArchivClub.Nr); clubNr >= 0)
      WorkDB.Set("ClubNr", clubNr);
  if (FIstAnderer)
    DeleteVorgaenger(WorkDB);
  FPruefung->Write();
}

void TZRMldTeilnehmerForm::WorkDBAfterPost(TTable &table)
{
  FArchivClub = {};
  FArchivWerte.clear();
  FIstAnderer = false;
  if (!OrgChipNr.isNull() && WorkDB.Value(Feld::ChipNr[FormEtappe]) == OrgChipNr)
    LetzteChipNr = 0; // that card is the next one's, and can be read again
  if (const QVariant bisher = std::exchange(FBisherKat, {}); &table == &WorkDB && !bisher.isNull())
    RunDBStep([&] { CheckStartNachKat(bisher.toInt(), WorkDB.Int("KatNr")); });
  OrgChipNr.clear();
  TStammForm::WorkDBAfterPost(table);
  if (InsertingFromArchive)
    ArchivPanel->tvArchiv->setFocus();
}

void TZRMldTeilnehmerForm::WorkDBAfterCancel(TTable &table)
{
  InsertingFromArchive = false;
  OrgChipNr.clear();
  FArchivClub = {};
  FArchivWerte.clear();
  FIstAnderer = false;
  FilterTeamListe();
  UpdateEODAnzeige();
  TStammForm::WorkDBAfterCancel(table);
}

// --- deleting

void TZRMldTeilnehmerForm::DoBeforeDelete()
{
  if (IsTeilnView())
    RunDBStep([this] { PruefeTeilnLoeschen(WorkDB, *this); });
  else if (ActiveView() == tvClubDB && ClClubDB.Int("ClubNr") == VakantClubNr)
    StopMitFehler("Der Vakant-Verein darf nicht geloescht werden.");
  TStammForm::DoBeforeDelete();
}

void TZRMldTeilnehmerForm::WriteWithDelete()
{
  if (IsTeilnView())
    DeleteTeilnDaten(WorkDB);
  else
    TStammForm::WriteWithDelete();
  if (IsKatView())
    FolgeKatNr(KlKatDB.Value("KatNr"), {});
}
