#pragma once
// The lists of courses.

#include "courses/Bahnen.h"
#include "courses/lists/BahnReportForm.h"

// With their classes and controls.
class TZRRptBahnBahnenForm : public TBahnReportForm
{
  Q_OBJECT
public:
  using TBahnReportForm::TBahnReportForm;

protected:
  void InitReport() override;
  void UseBahnen(const TListe &liste);
  void DoBeforeLoad() override { Anz = 0; }
  void LoadRecord(int bahnNr) override;
  void DoAfterLoad() override { LoadAnzahl("Anzahl Bahnen gesamt:", Anz); }
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int bahnNr) override;

  int Anz = 0;

private:
  QString PostenText(const QString &entry);
};

// With the number of their runners.
class TZRRptBahnBahnenTzForm : public TZRRptBahnBahnenForm
{
  Q_OBJECT
public:
  using TZRRptBahnBahnenForm::TZRRptBahnBahnenForm;

protected:
  void InitReport() override { UseBahnen({3020007, "Teilnehmerzahlen pro Bahn"}); }
  void BuildSettings(TBuild &panel) override;
  void DoBeforeLoad() override;
  void LoadRecord(int bahnNr) override;

private:
  TVNCheckbox *fld_KatEinzeln;
  QHash<int, QList<TKatZahl>> FZahlen;
};

class TTolvaRptBahnBahnenForm : public TZRRptBahnBahnenForm
{
  Q_OBJECT
public:
  using TZRRptBahnBahnenForm::TZRRptBahnBahnenForm;
  bool MitPunkten() const override { return true; }
};

class TTolvaRptBahnBahnenTzForm : public TZRRptBahnBahnenTzForm
{
  Q_OBJECT
public:
  using TZRRptBahnBahnenTzForm::TZRRptBahnBahnenTzForm;
  bool MitPunkten() const override { return true; }
};
