#pragma once
// Times at the start or the finish of the current stage. The operator types the numbers of the runners whom he sees
// coming, and each next time is theirs; or their cards tell who they were. A window says where the times come from:
//
//     void TMyForm::BuildViews()
//     {
//       TZRZielZeitnahmeBaseForm::BuildViews();
//       setWindowTitle("Zeitnahme (SportIdent)");
//       HelpContext = 5230;
//     }
//
// What arrives is stored at once, whatever the user is doing. When the event cannot be reached it goes into the
// emergency log, and into the event when the user ends that mode.

#include "chipdrivers/windows/ChipStation.h"
#include "chipdrivers/windows/StempelPanels.h"
#include "finish/Zeitnahme.h"
#include "shell/forms/BaseWorkForm.h"

class TStartNrListe;
class TVNIntegerEdit;
class TVNWKZeitEdit;
struct TPostenDaten;

class TZRZielZeitnahmeBaseForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  explicit TZRZielZeitnahmeBaseForm(QWidget *owner);

  TChipStation Station{this, FormEtappe};
  TSenderPanel Sendung{this, TStempelArt::Offen, "Ext"};
  TStartNrListe *fld_AssignStartnr;
  TVNIntegerEdit *fld_StartNr, *fld_AnzZeiten, *fld_AnzStempel, *fld_EmitCodeNr = nullptr;
  TVNWKZeitEdit *fld_Manuellzeit;
  TVNRadioButton *rb_ZTypZiel, *rb_ZTypStart;
  TVNCheckbox *fld_ShowAll, *fld_ScrollAuto;
  TVNButton *btn_StartCS, *btn_StopCS, *btn_StartNotfallModus, *btn_NotfallEnde;

protected:
  void BuildViews() override;
  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void ReadSettings() override;
  void WriteSettings() override;
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void DoBeforeClose() override;
  void DoPost() override;
  bool tvWorkGridDBEditKeyDown(const QKeyEvent &key) override;
  void keyPressEvent(QKeyEvent *event) override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void UpdateWKZeitSpalte() override;
  TGridColumn *FindWKZeitSpalte() override { return tvWorkGridDB->Column("Zeit"); }
  void WriteCaption() override;

  // Which stations may stand at the line, and what is said of another one.
  struct TErlaubt {
    int StartModus, ZielModus;
    MLText Meldung;
  };
  virtual TErlaubt ErlaubteStation() const;
  virtual void BuildGeraet(TBuild &menu); // the settings of the device
  virtual void ConnectStation();          // throws EStationError
  virtual QList<TChipStation *> Stationen() { return {&Station}; }

  TVNRadioButton *rb_emTypEmitag = nullptr; // the device that hears the cards is an ETS or ECB
  QWidget *EingabeZeile;                    // where what is typed stands
  int ZTyp() const { return rb_ZTypStart->isChecked() ? opStart : opFinish; }
  int Nullzeit() const;
  int ZeitOf(const QDateTime &wann) const { return UhrzeitDerEtappe(FormEtappe, wann); } // after the zero time
  void NeueZeit(TNeueZeit neu); // without a number it takes the first one that was typed ahead
  void TakePunch(const TBaseOnlineStempel &stempel);
  void ShowAnzahlen();

private:
  void BuildListe();
  void BuildEingabe();
  void BuildNotfall();
  void SetTeilnTexte();
  void DrawCell(TGridCellLook &cell);
  void ShowTypen();

  void Speichern(const std::function<TZeitFolge()> &schritt); // what arrives
  bool IsInListe() const;
  void FocusZeit(int idNr);
  void Senden(const TZeitFolge &folge);
  void SendeNachgeholte();
  void Gesendet(const QList<int> &idNrs, bool gesendet);
  void WriteLetzteZeit(int zeit);

  void Korrigieren(const std::function<TZeitFolge(int idNr)> &schritt); // the focused record
  int ZielZeile(int schritt, const std::function<bool(const TGridRecord &record)> &passt);
  void Verschieben(int schritt);
  void Tauschen(int schritt);
  void Loeschen();
  void btn_ManuellzeitClick();
  void AddStartNr();
  bool LocateStartNr(int startNr);
  void FocusStartNr();
  bool BeginStartNr(const QKeyEvent &key); // false: it is no digit

  void ReadSIStation();
  void ZeigeStation(const TPostenDaten *daten);
  void SetAngehalten(bool angehalten);
  void Pause(bool on);

  void btn_StartNotfallModusClick();
  void StartNotfall(const QString &grund);
  void btn_NotfallEndeClick();
  void UpdateNotfall();
  void ShowLog(); // the one that is written to now

  std::optional<TZeitLog> FLog;
  TTable TeilnDB, KatDB, ClubDB;
  TVNLabel *lbl_Notfall;
  TVNWKZeitFormatCombo *fld_CalcZeitFormat;
  TVNTextEdit *fld_IstCodeNr = nullptr, *fld_IstMode = nullptr, *fld_IstAuto = nullptr;
  TVNRadioButton *rb_EmitFest = nullptr, *rb_EmitSamlingsbox = nullptr, *rb_emTyp250 = nullptr,
                 *rb_emTypOnline = nullptr;
  TVNSlidePanel *spStartNr;
  TVNSpinEdit *fld_FontSize;
  QList<TVNButton *> FKorrekturen;
  QTimer FBlinkTimer, FNachholen{this};
  int FLetzteKarte = -1; // emit devices tell a card several times
  bool FIsBlinkOn = false;
};
