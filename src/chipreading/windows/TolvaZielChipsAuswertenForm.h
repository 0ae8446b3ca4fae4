#pragma once
// "Chips auswerten": the entries of the stage beside the punches and the result of the current one. A change on either
// side is a change of that entry: Enter stores all of it, Escape takes all of it back.

#include "chipreading/windows/ChipFragen.h"
#include "shell/forms/BaseWorkForm.h"

#include <QTimer>

class TAuslesungPanel;
class TAuswertung;

class TTolvaZielChipsAuswertenForm : public TBaseWorkForm, private TTableLink
{
  Q_OBJECT
public:
  explicit TTolvaZielChipsAuswertenForm(QWidget *owner);
  ~TTolvaZielChipsAuswertenForm() override;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void OpenDatabase() override;
  void CloseDatabase() override;
  void RestoreLayout() override;
  void SaveLayout() override;
  void UpdateWKZeitSpalte() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void HandleFormMessage(TFormMessage &message) override;
  void changeEvent(QEvent *event) override;

  void DoInsert() override; // a punch
  void DoDelete() override; // the read-out, or in the list of punches one of them
  void DoPost() override;
  void DoCancel() override;
  void EingabePruefen() override;
  void AfterPruefen() override;
  void WriteWithPost() override;
  void WorkDBAfterPost(TTable &table) override;
  void WorkDBAfterCancel(TTable &table) override;

private:
  void BuildTeilnView();
  void BuildAuslesung();
  void RecordsChanged() override { FShowTimer.start(); }
  void ShowAuslesung();
  QString ErgebnisText(bool isRead) const;
  bool IsAtLeader(const TGridRecord &record, const TGridColumn &column);
  void DrawCell(TGridCellLook &cell);
  bool tvStempelKeyDown(const QKeyEvent &key);
  void BeginStempelEdit();
  bool IsInStempel() const;
  int IdNr() const { return WorkDB.Int("IdNr"); }

  void miZuordnenClick();
  void miSchnellwertungClick();

  TTable RefTeilnDB, KatDB, ClubDB, TeamDB, ChipDB;
  std::unique_ptr<TAuswertung> FAuswertung; // while the tables are open
  TAuslesungPanel *spAuslesung = nullptr;
  TVNMenuItem *miZuordnen, *miPostenWerten, *miSchnellwertung, *miCodeKontrolle = nullptr;
  QTimer FShowTimer;
  bool FIsRead = false;
  TTeamFolge FTeamFolge = TTeamFolge::Keine;
  TKennung FGezeigt; // of the read-out that is shown
};
