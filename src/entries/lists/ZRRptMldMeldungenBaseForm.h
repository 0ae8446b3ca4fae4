#pragma once
// What the entry lists and the fee lists share: the lines of runners and teams, their labels and their export.

#include "entries/lists/ZRRptMldBaseForm.h"

class TZRRptMldMeldungenBaseForm : public TZRRptMldBaseForm
{
  Q_OBJECT
public:
  using TZRRptMldBaseForm::TZRRptMldBaseForm;

protected:
  enum TArt { mlMitTeams = 1 }; // a team event has a line for each team, and layouts of its own
  static constexpr int TeilnLabelId = 2010900, TeamLabelId = 2010950;

  void InitReport() override;
  void UseGruppen(const TGruppierung &gruppierung, const TSubIndex &ownOrder);
  void BuildSettings(TBuild &panel) override;
  TReportIds ReportIds() const override;
  bool HatTeams() const;     // the window can list teams
  bool IsTeamReport() const; // its lines are those of teams
  bool NurGemietet() const { return fld_Rented && fld_Rented->isChecked(); }
  bool MitNamen() const { return IsTeamReport() && fld_MitNamen->isChecked(); }

  // --- a build; lines are those of the entry on which TeilnDB stands
  QString Titel() const override;
  void UpdateColumnHeaders() override;
  bool NimmtTeil() override;
  void DoBeforeLoad() override;
  void LoadRecord(int key) override; // a group
  void DoAfterLoad() override;
  void LoadGruppe(int key, const QList<int> &teiln);
  void LoadMeldung(int lfdNr);          // a runner, or a team with its members
  virtual TZeile TeilnZeile(int lfdNr); // 0: no running number

  // --- labels and export
  void DefineLabelFields() override;
  void LoadLabelPrint(int idNr) override;
  void ReplaceLabelFelder(const TFelder &felder);
  QString GetExportText() override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int idNr) override;
  QString LoadExportXMLLine(int idNr) override;

  TVNCheckbox *fld_Rented = nullptr, *fld_MitNamen = nullptr;

private:
  bool IsEinzelOrLeader();
  QList<int> Etappen(bool alle) const;
  QString AKText(bool alleEtappen, const QString &blanks) const;
  QString GetMietChipText() const;
  TFelder GeldFelder() const;
  TFelder LaeuferFelder() const;
  TFelder EtappenFelder(bool alleEtappen);
  void LoadMitglied(const TTable &teiln);
  void LoadLabelBahn(int etappe);

  TGruppen FKatTeiln;
  int FAnzMeldungen = 0;
};
