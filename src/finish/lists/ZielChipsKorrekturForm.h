#pragma once
// The lists that correct read-outs. The report is the protocol of all runs.

#include "finish/lists/ZielChipsForm.h"

class TZielChipsKorrekturForm : public TZielChipsForm
{
  Q_OBJECT
public:
  using TZielChipsForm::TZielChipsForm;

protected:
  void UseKorrektur(const TListe &liste, const TAuswahl &auswahl, const MLText &hint); // for InitReport
  void DoAfterCreate() override { spAuswahl->SetSelections({}); }
  void DoBeforeLoad() override;
  void LoadSelectedRecords() override;
  void DoAfterReport() override;

  virtual QString Beginn() const = 0;
  virtual bool Korrigiere() = 0; // the entry on which TeilnDB stands; false: nothing has changed
  bool IsAbgebrochen = false;    // the user has given up this run

private:
  void KorrigiereAlle();
  void KorrigiereEinige(QList<int> &teiln);

  TVNProgressbar *Progressbar;
  QList<int> FKorrigiert; // in this run
};

// Counts a control that failed or was stolen for all who lack it.
class TRptZielChipsPostenWertenForm : public TZielChipsKorrekturForm
{
  Q_OBJECT
public:
  using TZielChipsKorrekturForm::TZielChipsKorrekturForm;

protected:
  void InitReport() override;
  bool CreateReport() override;
  void DoBeforeLoad() override;
  QString Beginn() const override;
  bool Korrigiere() override;

private:
  int InsCodeNr = -1;
};

// Checks all read-outs again, after a course was corrected.
class TZRRptZielChipsCodeKontrolleForm : public TZielChipsKorrekturForm
{
  Q_OBJECT
public:
  explicit TZRRptZielChipsCodeKontrolleForm(QWidget *owner)
      : TZielChipsKorrekturForm(owner, OhnePunkte)
  {
  }

protected:
  void InitReport() override;
  QString Beginn() const override;
  bool Korrigiere() override;
};
