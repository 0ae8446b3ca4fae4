#pragma once

#include "finish/Preise.h"
#include "reports/list/TeilnReportForm.h"

class TVNWKZeitEdit;

// "Siegerehrung": the prize winners of each class, whether it is ready for them, and who is still out. Ranks by time.
class TZRRptZielPreiseForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::TTeilnReportForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoAfterCreate() override;
  void EnableForm(bool enabled) override;
  void SetListTitel() override;
  void DoBeforeLoad() override;
  void LoadRecord(int katNr) override;
  void DoAfterLoad() override;

  struct TKlasse {
    int KatNr, Preise;
    bool DoResult, EtOK;
    int Gemeldet = 0, Fertig = 0;
    TBewerber Bewerber;
  };

  // --- the ranking; TeilnDB stands on the entry, KatDB on its class
  virtual void AddBewerber(TKlasse &klasse);
  virtual TPreisListe Verteilen(const TKlasse &klasse) const { return PreiseNachZeit(klasse.Bewerber, klasse.Preise); }
  virtual TFelder KopfFelder();
  virtual TFelder ErgebnisFelder(const TKlasse &klasse, const TPreisZeile &zeile);
  bool HatGestartet(const TErgZeiten &zeiten);

  TVNGroupbox *gb_Beginner = nullptr;
  TVNCheckbox *fld_ShowGesamtzeit = nullptr;

private:
  void BuildEhrungzeit();
  void BuildSchnellauswahl();
  void SelectNachfolgende();
  void btn_SetEhrungzeitClick();
  TErgZeiten NachZeit();     // points decide no prize here
  bool ZaehltBisher() const; // the total is asked for, and one of the stages before counts for the class
  int ZeitBisher();
  void LoadKatHeader(const TKlasse &klasse, bool bereit);
  void LoadTeilnLine(const TKlasse &klasse, const TPreisZeile &zeile);

  TTable KatTypDB;
  TVNCheckbox *fld_FinishedOnly = nullptr, *fld_BeginnerShowTime = nullptr;
  TVNButton *btn_SetEhrungzeit = nullptr;
  TVNWKZeitEdit *fld_SetEhrungzeit = nullptr;
  int aktReportZiel = KeineZeit; // when the build began
  QSet<int> NotFinishedListe;    // the classes held back
};
