#pragma once
// A list with a line for each runner or, in a team event, for each team with its members: what entry lists and start
// lists share, with their labels, CSV and IOF XML.

#include "entries/lists/ZRRptMldBaseForm.h"

class TLaeuferReportForm : public TZRRptMldBaseForm
{
  Q_OBJECT
public:
  using TZRRptMldBaseForm::TZRRptMldBaseForm;

protected:
  enum TArt { mlMitTeams = 1 };                // a team event has a line for each team, and layouts of its own
  static constexpr int TeamLabelIdOffset = 50; // from the label id of a list to that for teams

  void BuildSettings(TBuild &panel) override;
  void WriteCaption() override;
  static TAuswahl EinzelAuswahl(); // the entries with their standing in the rankings
  MLText TeamCaption;              // of a list that has another title for teams, without a stage
  TReportIds ReportIds() const override;
  bool HatTeams() const;                                  // the window can list teams
  virtual bool WithTeams() const { return fld_MitNamen; } // the next build lists teams
  virtual bool IsTeamReport() const;                      // its lines are those of teams
  bool MitNamen() const { return IsTeamReport() && fld_MitNamen->isChecked(); }

  // --- a build; lines are those of the entry on which TeilnDB stands
  void UpdateColumnHeaders() override;
  virtual bool JeTeamEinmal() const { return Ist(mlMitTeams); } // with the names of all; else each member has a line
  bool NimmtTeil() override;
  void DoBeforeLoad() override;
  void LoadRecord(int key) override;            // a group
  void CheckPlatz(int anz, int extraLines = 0); // a group begins on a page with room for its first lines
  void LoadGruppe(int key, const QList<int> &teiln);
  void LoadMeldungen(const QList<int> &teiln); // the numbered lines below a header
  void LoadEinzeln(int idNr);                  // one of a list without groups
  void LoadMeldung(int lfdNr);                 // a runner, or a team with its members
  virtual TZeile TeilnZeile(int lfdNr);        // 0: no running number
  virtual TFelder EtappenFelder(int etappe);
  TWKZeit Startzeit(int etappe); // the earliest of a team

  // --- labels and export
  void DefineLabelFields() override;
  void LoadLabelPrint(int idNr) override;
  virtual TFelder EtappenLabelFelder(int etappe, TTable &bahnen) = 0; // beside its name and the runner's course
  void ReplaceLabelFelder(const TFelder &felder);
  QString GetExportText() override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int idNr) override;
  QString TeilnCSV(int idNr, bool nameIsTeam);
  QString LoadExportXMLLine(int idNr) override { return LoadExportXMLTeiln(idNr, MaxEtappen); }
  QString LoadExportXMLTeiln(int idNr, int bisEtappe); // the last one of a list for all stages

  TVNCheckbox *fld_MitNamen = nullptr;
  int AnzMeldungen = 0; // written in this build

private:
  QList<int> Etappen(bool alle) const;
  QString AKText(bool alleEtappen, const QString &blanks) const;
  void LoadMitglied(const TTable &teiln);

  TGruppen FKatTeiln;
};
