#pragma once
// The lists of the chasing start: what is planned, what is missing, and the window that computes the starts. All show
// the last stage.

#include "reports/list/TeilnReportForm.h"
#include "results/lists/MtPunkteOptionen.h"
#include "scoring/MtPunkte.h"
#include "startlists/Jagdstart.h"
#include "startlists/lists/JagdArt.h"

class TStlJagdReportForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  TStlJagdReportForm(QWidget *owner, const TJagdArt *art)
      : TTeilnReportForm(owner),
        Art(*art)
  {
  }

protected:
  void UseJagd(int nr, const MLText &titel); // for InitReport
  bool IstBahn() const { return Art.Plan.IstBahn; }
  TTable &Gruppen() { return IstBahn() ? BahnenDB : KatDB; }
  bool LocateGruppe(int nr) { return Gruppen().Locate(Art.Plan.Nr, nr); } // a course by its first record
  TZeile GruppeZeile()
  {
    return Zeile(1).Add(IstBahn() ? BahnFelder(BahnenDB.Value("BahnNr"), BahnenDB) : KatFelder(KatDB));
  }

  const TJagdArt &Art;
};

// What is planned for each class or course, and how many start.
class TRptStlJagdstartForm : public TStlJagdReportForm
{
  Q_OBJECT
public:
  using TStlJagdReportForm::TStlJagdReportForm;

protected:
  void InitReport() override;
  void LoadRecord(int nr) override;

private:
  TTable KatTypDB;
};

// For which of them nothing is planned.
class TRptStlJagdstartPruefenForm : public TStlJagdReportForm
{
  Q_OBJECT
public:
  using TStlJagdReportForm::TStlJagdReportForm;

protected:
  void InitReport() override;
  void LoadReport() override;
};

// Computes the starts. The report is the protocol of all runs.
class TRptStlJagdstartBerechnenForm : public TStlJagdReportForm
{
  Q_OBJECT
public:
  using TStlJagdReportForm::TStlJagdReportForm;

  QPushButton *btn_Start;
  TMtPunkteOptionen Punkte; // by class only

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoAfterCreate() override;
  bool NimmtTeil() override; // also who is not entered: he loses his start
  void DoBeforeLoad() override;
  void LoadSelectedRecords() override;
  void LoadRecord(int nr) override;
  void DoAfterLoad() override { ReportWriter.WriteLog(" ", true); }

private:
  void btn_StartClick();
  bool FrageZielzeiten(); // somebody is back already: go on with the others?

  bool IsAbgebrochen = false;
  std::optional<TMtPunkteListe> FPunkte; // for one run
};
