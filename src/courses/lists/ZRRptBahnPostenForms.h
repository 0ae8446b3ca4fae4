#pragma once
// The lists of controls.

#include "courses/Bahnen.h"
#include "courses/lists/BahnReportForm.h"

class TZRRptBahnPostenForm : public TBahnReportForm
{
  Q_OBJECT
public:
  using TBahnReportForm::TBahnReportForm;

protected:
  void InitReport() override { UsePosten({3020002, "Postens"}); }
  void UsePosten(const TListe &liste);
  void DoBeforeLoad() override { Anz = 0; }
  void LoadRecord(int codeNr) override;
  void DoAfterLoad() override { LoadAnzahl("Anzahl Posten gesamt:", Anz); }
  virtual void LoadPostenLine(TZeile &zeile, int codeNr) { zeile.Write(codeNr); }

private:
  int Anz = 0;
};

// With the number of runners who pass them.
class TZRRptBahnPostenTzForm : public TZRRptBahnPostenForm
{
  Q_OBJECT
public:
  using TZRRptBahnPostenForm::TZRRptBahnPostenForm;

protected:
  void InitReport() override { UsePosten({3020008, "Teilnehmer pro Posten"}); }
  void UpdateColumnHeaders() override;
  void DoBeforeLoad() override;
  void LoadPostenLine(TZeile &zeile, int codeNr) override;

private:
  QHash<int, TPostenZahl> FZahlen;
};

// With their courses, and the classes of those.
class TZRRptBahnPostenKatForm : public TZRRptBahnPostenForm
{
  Q_OBJECT
public:
  using TZRRptBahnPostenForm::TZRRptBahnPostenForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadPostenLine(TZeile &zeile, int codeNr) override;

private:
  struct TBahn {
    int BahnNr;
    QList<int> Posten;
    TFelder Felder;
  };
  QList<TBahn> FBahnen;
};

class TTolvaRptBahnPostenForm : public TZRRptBahnPostenForm
{
  Q_OBJECT
public:
  using TZRRptBahnPostenForm::TZRRptBahnPostenForm;
  bool MitPunkten() const override { return true; }
};

class TTolvaRptBahnPostenTzForm : public TZRRptBahnPostenTzForm
{
  Q_OBJECT
public:
  using TZRRptBahnPostenTzForm::TZRRptBahnPostenTzForm;
  bool MitPunkten() const override { return true; }
};

class TTolvaRptBahnPostenKatForm : public TZRRptBahnPostenKatForm
{
  Q_OBJECT
public:
  using TZRRptBahnPostenKatForm::TZRRptBahnPostenKatForm;
  bool MitPunkten() const override { return true; }
};
