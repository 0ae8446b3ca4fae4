#pragma once
// What the entry lists and the fee lists share: fees, and cards that are rented.

#include "entries/lists/LaeuferReportForm.h"

class TZRRptMldMeldungenBaseForm : public TLaeuferReportForm
{
  Q_OBJECT
public:
  using TLaeuferReportForm::TLaeuferReportForm;

protected:
  static constexpr int TeilnLabelId = 2010900;

  void InitReport() override;
  void UseGruppen(const TGruppierung &gruppierung, const TSubIndex &ownOrder);
  void BuildSettings(TBuild &panel) override;
  bool NurGemietet() const { return fld_Rented && fld_Rented->isChecked(); }

  QString Titel() const override;
  bool WithTeams() const override { return TLaeuferReportForm::WithTeams() && !NurGemietet(); }
  bool JeTeamEinmal() const override { return TLaeuferReportForm::JeTeamEinmal() && !NurGemietet(); }
  bool NimmtTeil() override; // chips are rented by runners, not by teams
  void DoAfterLoad() override;
  TZeile TeilnZeile(int lfdNr) override;
  TFelder EtappenFelder(int etappe) override;

  void DefineLabelFields() override;
  void LoadLabelPrint(int idNr) override;
  TFelder EtappenLabelFelder(int etappe, TTable &bahnen) override;
  QString LoadExportCSVLine(int idNr) override;
  QString LoadExportXMLLine(int idNr) override { return LoadExportXMLTeiln(idNr, FormEtappe); }

  TVNCheckbox *fld_Rented = nullptr;

private:
  void ForPartner(const std::function<void()> &step); // the others on the line of a team; RefTeilnDB stands on each
  TFelder GeldFelder();
  QString GetMietChipText();
};
