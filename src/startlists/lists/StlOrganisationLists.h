#pragma once
// The plan of the start on paper: an overview, and a check of what needs a second look. Both ask the plan as it is
// stored, so a refresh shows it as it is now.

#include "reports/list/BaseReportForm.h"
#include "startlists/Startplan.h"

class TStlReportForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  virtual const TPlanArt &Art() const { return PlanKategorien; }
  bool IstBahn() const { return Art().IstBahn; }
  void UsePlan(const TListe &liste); // for InitReport
  void WriteKopf(const MLText &text) { Kopf().Set(fidText, MLTranslate(text)).Write(); }
  void WriteTyp(); // with or without time blocks
  // A section: its heading, what it finds and counts, and what it says when that is nothing.
  void Abschnitt(const MLText &titel, const MLText &nichts, const std::function<void()> &suche);

  TTable KatDB, BahnenDB, PosbesDB;
  int FGefunden = 0;
};

class TZRRptStlOrganisationKatForm : public TStlReportForm
{
  Q_OBJECT
public:
  using TStlReportForm::TStlReportForm;

protected:
  void InitReport() override { UsePlan({4010001, "Startlisten-Organisation Kategorien"}); }
  void LoadReport() override;
  virtual TZeile GruppeZeile(const TStartplan &plan, const TPlanGruppe &gruppe);
};

// With the points of its course and its time limit.
class TTolvaRptStlOrganisationKatForm : public TZRRptStlOrganisationKatForm
{
  Q_OBJECT
public:
  using TZRRptStlOrganisationKatForm::TZRRptStlOrganisationKatForm;

protected:
  TZeile GruppeZeile(const TStartplan &plan, const TPlanGruppe &gruppe) override;
};

class TZRRptStlOrganisationBahnForm : public TZRRptStlOrganisationKatForm
{
  Q_OBJECT
public:
  using TZRRptStlOrganisationKatForm::TZRRptStlOrganisationKatForm;

protected:
  const TPlanArt &Art() const override { return PlanBahnen; }
  void InitReport() override { UsePlan({4030001, "Startlisten-Organisation Bahnen"}); }
};

class TZRRptStlOrganisationKatPruefenForm : public TStlReportForm
{
  Q_OBJECT
public:
  using TStlReportForm::TStlReportForm;

protected:
  void InitReport() override { UsePlan({4010002, "Startlisten-Organisation pruefen"}); }
  void LoadReport() override;
  void WriteName(const QString &name);
  void WriteSpalten(const QString &links, const QString &start, const QString &namen, const QString &bahn = {});

private:
  void PruefeVollstaendig(const TStartplan &plan);
  void PruefeVakant();
  void PruefeMassenstarts(const TStartplan &plan);
  void PruefeBoxen(const TStartplan &plan);
  void WriteKollisionen(const MLText &ort, const QList<TStartplan::TKollision> &kollisionen);
  bool FindBahn(const TPlanGruppe &gruppe); // the one that all of its runners have; BahnenDB stands on it
  void PruefeErstePosten(const TStartplan &plan);
  void PruefeGleicheBahn(const TStartplan &plan);
  void PruefeStartplaetze(const TStartplan &plan);
};

class TZRRptStlOrganisationBahnPruefenForm : public TZRRptStlOrganisationKatPruefenForm
{
  Q_OBJECT
public:
  using TZRRptStlOrganisationKatPruefenForm::TZRRptStlOrganisationKatPruefenForm;

protected:
  const TPlanArt &Art() const override { return PlanBahnen; }
  void InitReport() override { UsePlan({4030002, "Startlisten-Organisation pruefen"}); }
};
