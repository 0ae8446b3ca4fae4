#pragma once
// Checks the draw of a stage by class or by course: who has no start or number, who starts at the wrong time, which
// numbers are wrong, and where club mates follow each other.

#include "startlists/Startfeld.h"
#include "startlists/lists/StlOrganisationLists.h"

class TZRRptStlErstellenKatPruefenForm : public TStlReportForm
{
  Q_OBJECT
public:
  using TStlReportForm::TStlReportForm;

protected:
  void InitReport() override;
  void LoadReport() override;

private:
  enum { StarterZeile = 1, PruefZeile, GruppeZeile };
  TZeile Spalten(int aznr); // their captions
  TZeile Starter(int aznr, int idNr, int schluessel = 0);
  void WriteStarter(int idNr, int schluessel);
  void WriteGruppe(const TPlanGruppe &gruppe);

  void PruefeVollstaendig(const TStartfeld &feld);
  void PruefeUeberschneidung(const TStartfeld &feld);
  void PruefePlan(const TStartfeld &feld);
  void PruefeNummern(const TStartfeld &feld);
  void PruefeFolge(const TStartfeld &feld, int TStarter::*nummer, bool alleOderKeiner);
  void PruefeVereine(const TStartfeld &feld);

  TTable TeilnDB, RefTeilnDB, TeamDB, ClubDB;
};

class TZRRptStlErstellenBahnPruefenForm : public TZRRptStlErstellenKatPruefenForm
{
  Q_OBJECT
public:
  using TZRRptStlErstellenKatPruefenForm::TZRRptStlErstellenKatPruefenForm;

protected:
  const TPlanArt &Art() const override { return PlanBahnen; }
};
