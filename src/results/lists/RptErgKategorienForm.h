/*
 * Keeps the state by which the list by class tells changed classes from unchanged ones. It is
 * filled anew during each build, and HatNeues gives the outcome afterwards.
 */
#pragma once

#include "reports/list/GeaenderteKategorien.h"
#include "results/lists/RptErgBaseForm.h"

// "Ergebnis nach Kategorien": preliminary, official, or with split times.
class TRptErgKategorienForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  using TRptErgBaseForm::TRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoBeforeLoad() override;
  void LoadRecord(int katNr) override;
  virtual void LoadKat(int katNr); // KatDB stands on it
  void LoadGruppe(int katNr, const TRangfolge &rang, const QString &suffix = {});
  void DoAfterLoad() override;
  // Without the limit to changed classes a build counts as news even if it is empty.
  bool HatNeues() const override { return !IsAutoGeaendert() || AnzRptKat > 0; }
  void PrintReportPdf() override;
  void PublishReport() override;
  QString GetExportText() override;
  QString LoadExportXMLGroup(int katNr) override;

private:
  TRangfolge OhneWertung(int katNr);
  // The pointer is tested because the checkbox is not made for each kind of list.
  bool IsAutoGeaendert() const { return IsAutoReport && fld_AutoGeaendert && fld_AutoGeaendert->isChecked(); }
  QString Gezeigt(qsizetype first) const;
  void MitAllenKat(const std::function<void()> &write);
  void ReadKatAutoListe();
  void btn_resetDrAutoClick();

  TVNCheckbox *fld_AutoGeaendert = nullptr;
  // Holds the text last seen of each class, against which LoadRecord compares.
  TGeaenderteKategorien KatAutoListe;
  QList<TReportZeile> FAlleKat; // with the lines of those that have not changed
  int AnzRptKat = 0;
};
