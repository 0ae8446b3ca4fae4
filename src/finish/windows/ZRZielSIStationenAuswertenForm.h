#pragma once

#include "shell/forms/BaseWorkForm.h"

class TOLChipSIStationenAuslesenForm;

// "SI-Stationen auswerten": the punches from the memories of the stations, each with the runner of its card.
class TZRZielSIStationenAuswertenForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

  TVNMenuItem *miStempelLoeschen, *miStempelLesen, *miRptZielSIStationen, *miRptZielSIStationenStempel;
  TVNGroupbox *gb_Fkt;
  TVNButton *btn_AuswStation, *btn_AuswUnbekannt, *btn_AuswReset, *btn_StempelLoeschen, *btn_Cancel;
  QPointer<TOLChipSIStationenAuslesenForm> SIStationenLeseForm; // deletes itself when it is closed

protected:
  void BuildViews() override;
  void BuildCommands(TBuild &menu) override;
  void DoAfterCreate() override { CheckEtappeFeld(); }
  void OpenDatabase() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  TGridColumn *FindWKZeitSpalte() override { return tvWorkGridDB->Column("WKZeit"); }
  void UpdateWKZeitSpalte() override;
  void HandleFormMessage(TFormMessage &message) override;

private:
  void BuildDeletePanel();
  void SetTeilnTexte();
  bool LocateTeiln(const TGridRecord &punch); // leaves TeilnDB on the runner of the card
  void SetDeleting(bool on);
  void Select(const std::function<bool(const TGridRecord &punch)> &test);
  void btn_AuswStationClick();
  void DeleteSelectedStempel();
  void UpdateStempelAnz();
  void miStempelLesenClick();

  TTable TeilnDB, KatDB, ClubDB, TeamDB;
  QHash<int, int> Inhaber; // the entry of each card
  bool StempelDeleting = false;
};
