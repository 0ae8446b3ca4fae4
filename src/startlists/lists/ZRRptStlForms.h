#pragma once
// The start lists of a class, a club, a course, and of single runners.

#include "reports/list/StartplatzWahl.h"
#include "startlists/lists/ZRRptStlBaseForm.h"

class TZRRptStlKategorienForm : public TZRRptStlBaseForm
{
  Q_OBJECT
public:
  using TZRRptStlBaseForm::TZRRptStlBaseForm;

protected:
  void InitReport() override;
  void DoAfterCreate() override { Startplaetze.Fill(FormEtappe); }
  void DoEtappeChange() override;
  TFelder GruppenKopf(const QString &suffix) override;
  QString GruppenText() override { return KatDB.Str("KatTx"); }
  QString LoadExportXMLGroup(int katNr) override;

private:
  void SelectSchnell();

  TStartplatzWahl Startplaetze;
  TVNRadioButton *rb_KatTyp, *rb_KatStartPlatz;
};

class TZRRptStlClubsForm : public TZRRptStlBaseForm
{
  Q_OBJECT
public:
  using TZRRptStlBaseForm::TZRRptStlBaseForm;

protected:
  void InitReport() override;
};

class TZRRptStlBahnenForm : public TZRRptStlBaseForm
{
  Q_OBJECT
public:
  using TZRRptStlBaseForm::TZRRptStlBaseForm;

protected:
  void InitReport() override;
  TFelder GruppenKopf(const QString &suffix) override;
  QString LoadExportXMLGroup(int bahnNr) override;
};

class TZRRptStlTeilnehmerForm : public TZRRptStlBaseForm
{
  Q_OBJECT
public:
  using TZRRptStlBaseForm::TZRRptStlBaseForm;

protected:
  void InitReport() override;
  void LoadRecord(int idNr) override { LoadEinzeln(idNr); }
};
