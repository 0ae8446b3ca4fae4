#pragma once
// How many runners each club or class has entered.

#include "entries/lists/ZRRptMldBaseForm.h"

class TZRRptMldTeilnehmerzahlenForm : public TZRRptMldBaseForm
{
  Q_OBJECT
public:
  using TZRRptMldBaseForm::TZRRptMldBaseForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int key) override;
  virtual TFelder Gruppe() { return GruppenFelder(); }
  void LoadGruppe(const TFelder &gruppe, const QList<int> &teiln, int key);
  void LoadSummen(int nameFeld, const MLText &anzahlText, int vorhanden);

private:
  TFelder AnzahlFelder(const QList<int> &teiln);

  QList<int> FAlleTeiln;
  int FGruppenAnz = 0;
};

class TZRRptMldTeilnehmerzahlenClubForm : public TZRRptMldTeilnehmerzahlenForm
{
  Q_OBJECT
public:
  using TZRRptMldTeilnehmerzahlenForm::TZRRptMldTeilnehmerzahlenForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void DoAfterLoad() override;
};

class TZRRptMldTeilnehmerzahlenKatForm : public TZRRptMldTeilnehmerzahlenForm
{
  Q_OBJECT
public:
  using TZRRptMldTeilnehmerzahlenForm::TZRRptMldTeilnehmerzahlenForm;

protected:
  void InitReport() override;
  TFelder Gruppe() override;
  void DoAfterLoad() override;
};

// --- for all stages

class TZRRptMldTeilnehmerzahlenClubMTForm : public TZRRptMldTeilnehmerzahlenClubForm
{
  Q_OBJECT
public:
  explicit TZRRptMldTeilnehmerzahlenClubMTForm(QWidget *owner)
      : TZRRptMldTeilnehmerzahlenClubForm(owner)
  {
    IsSpecialFormat = true;
  }
};

class TZRRptMldTeilnehmerzahlenKatMTForm : public TZRRptMldTeilnehmerzahlenKatForm
{
  Q_OBJECT
public:
  explicit TZRRptMldTeilnehmerzahlenKatMTForm(QWidget *owner)
      : TZRRptMldTeilnehmerzahlenKatForm(owner)
  {
    IsSpecialFormat = true;
  }
};
