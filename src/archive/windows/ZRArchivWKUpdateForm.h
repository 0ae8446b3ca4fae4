#pragma once
// "Archiv aktualisieren vom Wettkampf": first the clubs of event and archive are paired, then the runners, and what is
// ticked goes into the archive. The rules are those of ArchivAbgleich.h; the archive itself lies below, for pairs that
// only the user knows.

#include "archive/ArchivAbgleich.h"
#include "shell/forms/BaseWorkForm.h"

class TArchivPanel;

class TZRArchivWKUpdateForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void SaveOrgLayout() override;
  void ReadSettings() override;
  void LinkDatabase() override;
  void RestoreLayout() override;
  void DoAfterVisible() override;
  void SaveLayout() override;
  void WriteSettings() override;
  void CloseDatabase() override;
  void UpdateMenuExtra() override;
  void WorkGridFocusedViewChanged() override;
  bool tvWorkGridDBEditKeyDown(const QKeyEvent &key) override;

private:
  void BuildSchritte();
  void BuildIdent(TBuild box);
  void BuildStatistik(TBuild box);
  void BuildSchnellauswahl(TBuild box);
  void BuildSpalten(TBuild box);
  void SpiegleBaender();

  bool IsClubView() const { return ActiveView() == tvClubAssign; }
  void MatchClubs();
  void MatchTeilnehmer();
  void SetArchivClub(int row, const TTable *arClub);                            // null: none
  void SetArchivTeiln(int row, const TTable *arTeiln, const MLText &text = {}); // or why there is none
  TClubPaare Clubs() const;
  TLaeuferPaar Paar(int row) const;
  void Zuordnen();
  void LoescheZuordnung();

  void SchnellAuswahl();
  void UpdateStatistik();
  void UpdateArchiv();

  TArchivPanel *ArchivPanel;
  TGridView *tvTeiln, *tvClubAssign;
  TVNMenuItem *miNoAssignVomArchiv;
  TVNButton *btn_Suchen, *btn_QuickSelect, *btn_UpdateArchiv;
  TVNRadioButton *rb_IdentChip, *rb_IdentIOFIdNr, *rb_IdentName;
  TVNCheckbox *fld_IdentJgg, *fld_IdentClub;
  TVNRadioButton *rb_SelectNone, *rb_SelectUpdates, *rb_SelectNew;
  QList<std::pair<TVNCheckbox *, TArchivSpalte>> FSpalten;
  QList<TVNLabel *> FZahlen; // in the order of the table in the source file
};
