#pragma once
// The entries window: runners, clubs and classes of the event, with what belongs to them, and the archive below. The
// rules are those of src/entries; this class and its base bring them together with the user:
//     StammForm.cpp                    views and panels, the checks of clubs and classes; an archive has them too
//     ZRMldTeilnehmerForm.cpp          controls, views, settings
//     ZRMldTeilnehmerFormSatz.cpp      the life of a record
//     ZRMldTeilnehmerFormBefehle.cpp   commands, and entries from archive and station

#include "chipdrivers/windows/ChipStation.h"
#include "entries/MeldungPruefung.h"
#include "entries/windows/StammForm.h"

#include <QTimer>
#include <optional>

class TArchivPanel;
class TKatZaehler;
class TVNCurrencyEdit;

class TZRMldTeilnehmerForm : public TStammForm
{
  Q_OBJECT
public:
  using TStammForm::TStammForm;

protected:
  // --- what the windows differ in
  virtual bool IsAlleEtappen() const { return false; }
  virtual TGridColumns Spalten() { return TeilnSpalten(Listen, IsAlleEtappen()); }
  virtual bool UseStartgeld2() const { return fld_Startgeld2->isChecked(); }
  int WettkampfJahr() const;                                   // by which ages are counted
  virtual QVariantList ErlaubteKatTypen() const { return {}; } // none = all
  virtual void EingabePruefenExtra() {}
  void TeilnChanged(const QString &field) override;
  void NewTeilnRecord() override;

  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void SaveOrgLayout() override;
  void ReadSettings() override;
  void LinkDatabase() override;
  void DoAfterCreate() override;
  void RestoreLayout() override;
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void DoBeforeClose() override;
  void SaveLayout() override;
  void WriteSettings() override;
  void CloseDatabase() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void WorkGridFocusedViewChanged() override;
  void FocusedRowChanged() override;
  TGridColumn *FindWKZeitSpalte() override { return Spalte(Feld::Start[FormEtappe]); }

  QString NeuerClub() const override;
  int NeueClubNr() override;
  bool tvWorkGridDBEditKeyDown(const QKeyEvent &key) override;
  void DoPost() override;
  void DoCancel() override;
  void PruefeTeiln() override;
  void PruefeStamm() override;
  void WriteWithPost() override;
  void DoBeforeDelete() override;
  void WriteWithDelete() override;
  void WorkDBAfterPost(TTable &table) override;
  void WorkDBAfterCancel(TTable &table) override;

  void UpdateStartgeld();
  void MeldeNurFuerEtappe(); // the new entry, with its fee

  TTable RefKatDB; // the classes that may be chosen
  TArchivPanel *ArchivPanel = nullptr;
  TKatZaehler *KatZaehler;
  TVNMenuPanel *mnpMeldungen;
  TVNMenuItem *miMoveKat;
  TVNGroupbox *gb_LayoutVorlagen;
  TVNCheckbox *fld_MldEOD, *fld_Startgeld2, *fld_MldCalcStart;

private:
  void BuildSettingGroups();
  void BuildViewDetails();
  void BuildBottom();
  void BuildLayoutItems();
  void ShowSondergeldNamen();
  void FrageOhneTeam();
  void FilterTeamListe();
  void UpdateEODAnzeige();
  TStartgeldRegel StartgeldRegel();

  // --- commands
  void miResetToVakantClick();
  void miNextNoChipClick();
  void miMoveKatClick();
  void btn_TeamNeuClick();
  void miInsertMldClick();
  bool BeginArchivMeldung();
  void BeginAndererLaeufer(bool istAnderer);
  int KatNrFuer(const TTable &arTeiln) const;
  void NimmArchivWerteZurueck();
  void InsertArchivTeiln();
  void SucheChipImArchiv(TGridColumn *spalte);
  void OpenStation();
  void fld_MldNameVomChipClick();
  bool WartetMeldungAufChip() const;
  void ReadChips(const TControlCard &card);
  bool WriteChipNr(bool goesThere);
  void SpeichereMitChip();
  void SpeichereWartenden();
  void EndeTippen();
  void FocusSpalteNach(const TGridColumn *spalte); // the next one that can have the focus; after none the first

  TVNCheckbox *fld_SetArchivGemietet, *fld_MldSetBezahlt, *fld_MldUseStgAdd, *fld_MldNameVomChip;
  TVNRadioButton *rb_MldCalcStartVorn;
  TVNCurrencyEdit *fld_StgAdd;
  TVNCombobox *fld_StgAddUnit;

  std::optional<TMeldungPruefung> FPruefung;
  QVariant FBisherKat; // of the entry that is being stored
  struct {
    QVariant Nr;
    QString Text;
  } FArchivClub; // of the entry in edit; it comes into the event with him
  struct TArchivWert {
    QString Feld;
    QVariant Vorher, Gebracht;
  };
  QList<TArchivWert> FArchivWerte;
  bool FIstAnderer = false; // he gets the entry of the one who is stored
  bool InsertingFromArchive = false;
  TChipStation Station{this, FormEtappe};
  QTimer FTippt;                          // runs until nothing has been typed for a second
  bool FWartet = false;                   // the entry, for that, to be stored with the card that came meanwhile
  std::optional<TControlCard> FGesuchter; // the first card that came while its runner was being looked for
  int LetzteChipNr = 0;
  QVariant OrgChipNr; // of the entry in edit, before the station brought another one
};
