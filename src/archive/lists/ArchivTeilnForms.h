#pragma once
// The runners of the archive: by club, by class, or one by one with their addresses; and how many there are.

#include "archive/ArchivFenster.h"
#include "eventdb/export/ArchivExport.h"
#include "reports/list/BaseReportForm.h"
#include "reports/list/Gruppierung.h"

enum class TArchivGruppe { Club, Kat };

// The tables, and the runners of the row in LoadRecord.
class TArchivReportForm : public TArchivFenster<TBaseReportForm>
{
  Q_OBJECT
public:
  using TArchivFenster::TArchivFenster;

protected:
  void InitReport() override;
  void OpenDatabase() override;

  void UseGruppe(TArchivGruppe gruppe);
  const QList<int> &TeilnDerGruppe(const QVariant &key);
  TFelder GruppenFelder(int key, const QString &suffix = {}); // none when there is no such club or class

  TTable TeilnDB, KatDB, ClubDB, AdressDB;
  bool IsNachClub = false;

private:
  QHash<int, QList<int>> FGruppen;
};

class TOLRptArchivTeilnBaseForm : public TArchivReportForm
{
  Q_OBJECT
public:
  using TArchivReportForm::TArchivReportForm;

protected:
  void InitReport() override;
  virtual TZeile TeilnZeile(int lfdNr);

  void DefineLabelFields() override;
  void LoadLabelPrint(int idNr) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int idNr) override;
  QString LoadExportXMLLine(int idNr) override;

private:
  TArchivTabellen Tabellen() { return {TeilnDB, AdressDB, ClubDB, KatDB}; }
};

class TOLRptArchivTeilnGruppenForm : public TOLRptArchivTeilnBaseForm
{
  Q_OBJECT
public:
  TOLRptArchivTeilnGruppenForm(QWidget *owner, TArchivGruppe gruppe)
      : TOLRptArchivTeilnBaseForm(owner),
        FGruppe(gruppe)
  {
  }

protected:
  void InitReport() override;
  void LoadRecord(int key) override;

private:
  const TArchivGruppe FGruppe;
};

class TOLRptArchivTeilnehmerForm : public TOLRptArchivTeilnBaseForm
{
  Q_OBJECT
public:
  using TOLRptArchivTeilnBaseForm::TOLRptArchivTeilnBaseForm;

protected:
  void InitReport() override;
  TZeile TeilnZeile(int lfdNr) override;
  void LoadRecord(int idNr) override;
};

class TOLRptArchivTeilnehmerzahlenForm : public TArchivReportForm
{
  Q_OBJECT
public:
  TOLRptArchivTeilnehmerzahlenForm(QWidget *owner, TArchivGruppe gruppe)
      : TArchivReportForm(owner),
        FGruppe(gruppe)
  {
  }

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int key) override;
  void DoAfterLoad() override;

private:
  void Zaehle(const TFelder &gruppe, int anz, int key);

  const TArchivGruppe FGruppe;
  int FGesamt = 0, FGruppenAnz = 0;
};
