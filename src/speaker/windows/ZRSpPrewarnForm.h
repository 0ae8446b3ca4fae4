#pragma once
// "Vorwarnung": who has passed a radio control or the finish just now, and below it how his class stands there.

#include "speaker/Vorwarnung.h"
#include "speaker/windows/LiveForm.h"

class TZRSpPrewarnForm : public TLiveForm
{
  Q_OBJECT
public:
  using TLiveForm::TLiveForm;

  TVNCombobox *fld_Posten;
  TVNAdvancedListbox *fld_AuswKat;
  TVNGroupbox *gb_AuswKat;
  TVNCheckbox *fld_AutoScroll, *fld_ShowQuickResult, *fld_AutoQuickResult, *fld_ShowGesamtErg;
  TVNIntegerEdit *fld_maxQuickResult;
  TGridView *tvQR;

protected:
  void BuildIntervalle(TBuild &panel) override;
  void BuildLive() override;
  QList<QWidget *> PflichtFelder() override;
  int Intervall() override { return Dauer(fld_UpdateIntervall); }
  void Laden(const QDateTime &jetzt) override;
  void Schritt(const QDateTime &jetzt) override;
  void ClearMarkierungen() override;
  void Zoomen(int prozent) override;
  void OptimizeGrid() override;
  void SaveOrgLayout() override;
  void RestoreLayout() override;
  void SaveLayout() override;
  void WriteCaption() override;
  void ReadSettings() override;
  void WriteSettings() override;
  const char *Abschnitt() const override { return "Prewarn"; }

private:
  void BuildQuickResult(TBuild &panel);
  void FillPostenListe();
  void FillKatListe();
  void UpdateKatListe();
  QString GetKatAuswahl() const;
  bool HatGesamt() const { return FormEtappe > 1; }
  bool ZeigtGesamt() const { return HatGesamt() && tvWorkGridDB->Column("ZeitGes")->Visible(); }

  void ShowZeilen();
  const TVorwarnZeile *ZeileOf(const TGridRecord &record) const;
  void DrawCell(TGridCellLook &cell);
  void ToggleMarkierung(int row);
  void ShowSchnellRangliste();
  QString PostenText(const TVorwarnZeile &zeile) const;
  QString UhrText(int zeit) const;
  QString KatStand(int katNr, qsizetype gewertet);

  TVNWKZeitEdit *fld_UpdateIntervall, *fld_WatchTime;
  std::optional<TVorwarnung> Vorwarnung;
  QHash<int, qsizetype> FIndexOf; // by punch
  QHash<int, int> FKatOf;         // the class with which a punch is shown
  QSet<int> FVIPs;
  int FQRTeilnIdNr = -1, FQRIdNr = -1; // whose class is shown below, and at which of his punches
  TGrid *QRGrid;
  TGridLayouts FQRLayouts;
};
