#pragma once
// The entries window: runners, clubs and classes in one grid, with panels for what belongs to them, and the archive.
// The rules are those of src/entries; this class brings them together with the user:
//     ZRMldTeilnehmerForm.cpp          controls, views, settings
//     ZRMldTeilnehmerFormSatz.cpp      the life of a record
//     ZRMldTeilnehmerFormBefehle.cpp   commands, and entries from archive and station

#include "chipdrivers/windows/ChipStation.h"
#include "entries/MeldungPruefung.h"
#include "entries/windows/MeldeSpalten.h"
#include "shell/forms/BaseWorkForm.h"

#include <optional>

class TArchivPanel;
class TClubPanel;
class TDetailPanel;
class TKatTypPanel;
class TKatZaehler;
class TTeilnPanel;
class TVNCurrencyEdit;

class TZRMldTeilnehmerForm : public TBaseWorkForm, protected IRueckfragen
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  // --- what the windows differ in
  virtual bool IsAlleEtappen() const { return false; }
  virtual TGridColumns Spalten() { return TeilnSpalten(Listen, IsAlleEtappen()); }
  virtual bool UseStartgeld2() const { return fld_Startgeld2->isChecked(); }
  virtual void EingabePruefenExtra() {}
  virtual void TeilnChanged(const QString &field); // by the user, in the grid
  virtual void NewTeilnRecord();

  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void SaveOrgLayout() override;
  void ReadSettings() override;
  void LinkDatabase() override;
  void DoAfterCreate() override;
  void RestoreLayout() override;
  void RestoreOrgLayout() override;
  void CheckSliderSizes() override;
  void DoAfterVisible() override;
  void DoBeforeClose() override;
  void SaveLayout() override;
  void WriteSettings() override;
  void CloseDatabase() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void WorkGridFocusedViewChanged() override;
  void FocusNextPart() override;
  TGridColumn *FindWKZeitSpalte() override { return Spalte(Feld::Start[FormEtappe]); }
  bool tvWorkGridDBEditKeyDown(const QKeyEvent &key) override;
  void keyPressEvent(QKeyEvent *event) override;

  void DoBeforeInsert() override;
  void DoNewRecord() override;
  void EingabePruefen() override;
  void WriteWithPost() override;
  void DoBeforeDelete() override;
  void WriteWithDelete() override;
  void WorkDBAfterPost(TTable &table) override;
  void WorkDBAfterCancel(TTable &table) override;
  void WorkDBAfterDelete(TTable &) override { ReloadPanels(); }

  bool IsSichtbar(const QString &field) const override;
  void MarkFeld(const QString &field, const MLText &text) override;
  void StopWennMarkiert() override { AbortOnFehler(); }
  void StopMitFehler(const MLText &text) override;
  void StopBeiFeld(const QString &field) override;
  bool Frage(TVNMsgDlgTyp kind, const MLText &caption, const MLText &text) override;

  TGridColumn *Spalte(const QString &field) const { return FindSpalte(*tvWorkGridDB, field); }
  TGridView *Liste(const QString &field) const; // that drops down from its column
  bool IsTeilnView() const { return ActiveView() == tvWorkGridDB; }
  bool IsInserting() const { return WorkDB.State() == TTableState::Insert; }
  void UpdateStartgeld();
  void MeldeNurFuerEtappe(); // the new entry, with its fee

  TMeldeListen Listen;
  TTable RefKatDB; // the classes that may be chosen
  TTable RefTeilnDB;
  TArchivPanel *ArchivPanel = nullptr;
  TKatZaehler *KatZaehler;
  TVNMenuPanel *mnpMeldungen;
  TVNMenuItem *miMoveKat;
  TVNGroupbox *gb_LayoutVorlagen;
  TVNCheckbox *fld_MldEOD, *fld_Startgeld2, *fld_MldCalcStart;

private:
  void BuildSettingGroups();
  void BuildTeilnView();
  void BuildStammViews();
  void BuildPanels();
  void BuildLayoutItems();
  void ShowSondergeldNamen();
  void fld_SortModeTeilnChange();
  QString ClubText(const TGridRecord &teiln) const;
  bool IsInEdit(const TGridRecord &teiln) const;

  // --- panels
  QList<TDetailPanel *> Panels() const;
  void ShowPanel(TDetailPanel *panel, bool show, const QString &field = {});
  void ReloadPanels();
  void FrageOhneTeam();
  void PruefePanels();
  void FocusedRowChanged();
  void FilterTeamListe();
  void UpdateEODAnzeige();
  void ShowSpalte(const QString &field); // of the active view, and focuses it
  QString UnbekannterVerein() const;     // as typed into the cell, which refuses it
  void BeginNeuerVerein();
  void miClubEditClick();

  TStartgeldRegel StartgeldRegel() const;
  void PruefeTeiln();

  // --- commands
  void miResetToVakantClick();
  void miNextNoChipClick();
  void miMoveKatClick();
  void btn_TeamNeuClick();
  void miInsertMldClick();
  bool BeginArchivMeldung();
  void InsertArchivTeiln();
  void SucheChipImArchiv(TGridColumn *spalte);
  void OpenStation();
  void fld_MldNameVomChipClick();
  void ReadChips(const TControlCard &card);
  bool WriteChipNr();
  void FocusSpalteNach(const TGridColumn *spalte); // the next one that can have the focus; after none the first

  TTable ClClubDB, KlKatDB, AdressDB;
  TGridView *tvClubDB = nullptr, *tvKatDB = nullptr;
  TClubPanel *spClub;
  TTeilnPanel *spAdresse;
  TKatTypPanel *spKatTyp;
  TVNMenuPanel *mnpMldDetails, *mnpClubAdressen;
  TVNMenuItem *miNextNoChip, *miClubEdit, *miMldDetails, *miClubAdressen;
  TVNCheckbox *fld_SetArchivGemietet, *fld_MldSetBezahlt, *fld_MldUseStgAdd, *fld_MldNameVomChip;
  TVNRadioButton *rb_MldCalcStartVorn;
  TVNCurrencyEdit *fld_StgAdd;
  TVNCombobox *fld_StgAddUnit;
  TVNSortModeCombo *fld_SortModeTeiln;

  TDefaults FNeu; // what the next new record takes over from the focused one
  std::optional<TMeldungPruefung> FPruefung;
  TStartgeldRegel FZuschlag; // as the event had it when the window opened
  TGridView *FLastView = nullptr;
  struct {
    QVariant Nr;
    QString Text;
  } FArchivClub; // of the entry in edit; it comes into the event with him
  bool InsertingFromArchive = false;
  TChipStation Station{this, FormEtappe};
  int LetzteChipNr = 0;
  QVariant OrgChipNr;
};
