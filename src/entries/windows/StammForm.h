#pragma once
// Runners, clubs and classes in one grid, with panels for what belongs to them: the base of the entries window and of
// the editor of an archive. The tables are those of Daten(), under the names of an event.

#include "entries/Rueckfragen.h"
#include "entries/windows/MeldeSpalten.h"
#include "eventdb/tables/WKTables.h"
#include "shell/forms/BaseWorkForm.h"

class TClubPanel;
class TDetailPanel;
class TKatTypPanel;
class TTeilnPanel;

class TStammForm : public TBaseWorkForm, protected IRueckfragen
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;
  bool HasEingaben() const override;

protected:
  // --- for BuildCommands and BuildViews of the windows
  static TBuild AddItemGroup(TBuild &menu, TVNMenuPanel *&panel, const char *name); // shown and enabled together
  void BuildDetailItems(TBuild &menu, const MLText &caption, const MLText &hint);   // of the runner's panel
  void BuildPanels();
  void BuildTeilnView(const TGridColumns &spalten);
  void BuildStammViews(const TGridColumns &clubs, int clubHelp, const TGridColumns &klassen, int katHelp);

  // --- what the windows differ in
  virtual QString NeuerClub() const; // as the grid shows it: the club that comes with the runner in edit
  virtual int NeueClubNr();
  virtual void NewTeilnRecord() {}
  virtual void TeilnChanged(const QString &field); // by the user, in the grid
  virtual void PruefeTeiln() = 0;
  virtual void PruefeStamm(); // a class or a club
  virtual void FocusedRowChanged();

  void LinkDatabase() override;
  void RestoreLayout() override;
  void RestoreOrgLayout() override;
  void CheckSliderSizes() override;
  void SaveLayout() override;
  void CloseDatabase() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void WorkGridFocusedViewChanged() override;
  void FocusNextPart() override;
  bool tvWorkGridDBEditKeyDown(const QKeyEvent &key) override;
  void keyPressEvent(QKeyEvent *event) override;

  void DoBeforeInsert() override;
  void DoNewRecord() override;
  void EingabePruefen() override;
  QString FremdesDaneben() const override;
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
  bool IsKatView() const { return ActiveView() == tvKatDB; }
  bool IsInserting() const { return WorkDB.State() == TTableState::Insert; }
  bool IsInEdit(const TGridRecord &teiln) const;
  void ShowSpalte(const QString &field); // of the active view, and focuses it

  QList<TDetailPanel *> Panels() const;
  void ShowPanel(TDetailPanel *panel, bool show, const QString &field = {});
  void ReloadPanels();
  void PruefePanels();
  void PruefeLoeschen();

  TMeldeListen Listen;
  TTable RefTeilnDB, ClClubDB, KlKatDB, AdressDB;
  TGridView *tvClubDB = nullptr, *tvKatDB = nullptr;
  TClubPanel *spClub;
  TTeilnPanel *spAdresse;
  TKatTypPanel *spKatTyp;
  TVNMenuPanel *mnpMldDetails, *mnpClubAdressen;
  TVNMenuItem *miClubEdit, *miMldDetails, *miClubAdressen;
  TVNMenuItem *miNaechster = nullptr; // what F12 presses

private:
  QString UnbekannterVerein() const; // as typed into the cell, which refuses it
  void BeginNeuerVerein();
  void miClubEditClick();

  TDefaults FNeu; // what the next new record takes over from the focused one
  TGridView *FLastView = nullptr;
};
