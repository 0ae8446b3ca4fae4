#pragma once
// "Zwischenergebnis nach Kategorien": each class ranked at the finish or at one of its radio controls, with the times
// and places at up to ten of them. The live uploads of the online services derive from it.

#include "results/lists/RptErgBaseForm.h"
#include "speaker/SpResult.h"

class TZRRptErgSpKategorienForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  explicit TZRRptErgSpKategorienForm(QWidget *owner)
      : TRptErgBaseForm(owner, NachZeit)
  {
  }

protected:
  virtual bool UseKatInAuswahl(const TTable & /*kat*/) { return true; } // is the class offered?
  // The total from the first stage to this one, of the entry on which TeilnDB stands.
  virtual TWKZeit RechneSpTagesErgebnisse(int etappe);
  bool HatEigeneAuswahl = false; // its classes are not those that the event folder names for all computers

  void InitReport() override;
  TReportIds ReportIds() const override;
  void BuildSettings(TBuild &panel) override;
  void SetSelections(const QString &) override;
  QString GetSelections() const override;
  QString Titel() const override { return MLTranslate("Zwischenergebnis"); }
  void DoBeforeLoad() override;
  void LoadRecord(int katNr) override;
  void DoAfterLoad() override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int idNr) override;
  QString LoadExportXMLGroup(int katNr) override;
  QString LoadExportXMLLine(int idNr) override;

private:
  struct TStand { // of a runner
    TWKZeit Ergebnis;
    int Platz = 0;
    QList<TFunkposten> Posten; // that the line shows
    QList<int> Zeiten, Plaetze;
  };

  void BuildPostenWahl();
  void FillAuswahl(TTable &list, TAuswahlDaten &daten);
  void ShowPostenWahl(int katNr);
  void btn_SaveFunkPostenClick();
  TStand StandOf(int idNr, const TKatPosten &kat);
  void Rangieren(const QList<int> &teiln, int nr); // 0 = the finish
  TFelder PostenFelder(const TStand &stand, const TKatPosten &kat) const;
  bool MitGesamt() const { return fld_ShowGesamtzeit && fld_ShowGesamtzeit->isChecked(); }
  QString ExportZeit(TWKZeit zeit) const;
  QString XMLSplits(const TStand &stand) const;
  QString XMLGesamt(int idNr, const QString &splits);

  TTable SpKatDB, SpPunchDB;
  QHash<int, TKatPosten> FKategorien;
  QHash<int, TStand> FStand; // of the last build

  TVNCheckbox *fld_ShowGesamtzeit = nullptr;
  TVNGroupbox *ControlsPanel;
  TVNAdvancedListbox *fld_FunkPosten;
  TVNCombobox *fld_SortIndex;
  TVNButton *btn_SaveFunkPosten, *btn_CancelFunkPosten;
  int aktAuswKatNr = 0; // whose controls are being chosen; 0 = none
  bool FPostenGeaendert = false;
};
