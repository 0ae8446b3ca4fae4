#pragma once
// "Speaker Unterstuetzung": the board of one class, with times and places at the finish and at up to five radio
// controls. Wrong split times can be deleted, or moved to the next visit of the control.

#include "speaker/windows/LiveForm.h"

class TVNMemoEdit;

class TZRSpSpeakerForm : public TLiveForm
{
  Q_OBJECT
public:
  using TLiveForm::TLiveForm;

  TVNCombobox *fld_AuswKat;
  TVNIntegerEdit *fld_SuchStartNr;
  TVNCheckbox *fld_ShowSel, *fld_ShowGesamtzeit, *fld_ShowSpMemo;
  TVNAdvancedListbox *fld_FunkPosten;
  TVNButton *btn_OKFunkPosten, *btn_CancelKorrektur;
  TVNMenuItem *miDeletePunch, *miMovePunch;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildIntervalle(TBuild &panel) override;
  void BuildLive() override;
  QList<QWidget *> PflichtFelder() override;
  int Intervall() override;
  void RundeIntervalle() override;
  void Laden(const QDateTime &jetzt) override;
  void Schritt(const QDateTime &jetzt) override;
  void ClearMarkierungen() override;
  void Zoomen(int prozent) override;
  void DoAfterVisible() override;
  void UpdateWKZeitSpalte() override;
  const char *Abschnitt() const override { return "Speaker"; }
  void UpdateMenuExtra() override;
  void WriteCaption() override;
  bool eventFilter(QObject *watched, QEvent *event) override;
  bool tvWorkGridDBEditKeyDown(const QKeyEvent &key) override;

private:
  static constexpr int MaxPosten = 5;
  enum TKorrektur { Keine, Loeschen, Verschieben };

  void BuildTop();
  void BuildBiografie();
  int KatNr() const { return fld_AuswKat->currentData().toInt(); }
  void LoadFunkposten();
  void SaveFunkpostenShow();
  void FuelleZeilen(const QSet<int> &markierte);
  void ShowZeilen();
  TTafelZeile *ZeileOf(const TGridRecord &record);
  void DrawCell(TGridCellLook &cell);
  void ShowBiografie();
  void SucheStartNr();
  void ToggleMarkierung(int row);

  void BeginKorrektur(TKorrektur korrektur);
  void EndKorrektur();
  void CellClicked(int row, TGridColumn *column);
  void LoescheStempel(const TTafelZeile &zeile, int nr);
  void VerschiebeStempel(const TTafelZeile &zeile, int nr);
  bool Frage(const TTafelZeile &zeile, int nr, const MLText &frage, const QString &ziel = {});

  TVNWKZeitEdit *fld_ZielIntervall, *fld_ZwiIntervall;
  TVNTextEdit *fld_StartNr, *fld_Name, *fld_Club;
  TVNMemoEdit *fld_MemoText;
  TVNLabel *lbl_Korrektur;
  QWidget *FWahl, *FFrage; // above the board: one of them

  std::optional<TSpeakerTafel> Tafel;
  QHash<int, qsizetype> FIndexOf; // by entry
  QSet<int> FVIPs;
  QDateTime FPostenUm; // of the last pass with the controls
  TKorrektur FKorrektur = Keine;
  int FKorrekturIdNr = 0, FVon = 0, FNach = 0; // the cells that a question is about
  QString BioCaption;
};
