#pragma once
// "Chips einlesen": the station at the finish. A card is stored, then acknowledged, then shown; slips and questions
// follow when the queue lets them. With a server set, the cards go there in place of the open event.

#include "chipdrivers/windows/ChipStation.h"
#include "chipreading/Zuordnung.h"
#include "chipreading/net/ReaderClient.h"
#include "chipreading/slips/Schnellwertung.h"
#include "chipreading/windows/LetzterChipPanel.h"
#include "chipreading/windows/ZielLesungForm.h"
#include "foundation/controls/VNCustomEdit.h"
#include "foundation/controls/VNPasswordEdit.h"

class TTolvaZielChipsLesenForm : public TZielLesungForm
{
  Q_OBJECT
public:
  explicit TTolvaZielChipsLesenForm(QWidget *owner);

  TChipStation Station{this, FormEtappe};
  TSchnellwertung Schnellw{*this};
  TLetzterChipPanel *pn_LetzterChip;
  TVNLabel *lbl_Notfall;
  TVNButton *btn_NotfallEnde;

protected:
  virtual TListe Art() const;
  virtual std::optional<TLesung> Frage(const TLesung &lesung);
  virtual void StartStation() { Station.AfterVisible(); }

  // --- the network: here the settings of a client
  virtual void BuildNetzwerk(TBuild &panel);
  virtual void StartNetzwerk(); // also again, with other settings
  void BuildPortPasswort(TBuild &panel, const char *secretName);
  TVNSpinEdit *fld_Port = nullptr;
  TVNPasswordEdit *fld_Passwort = nullptr;

  TChipAnzeige Melden(const TLesung &lesung, const TLesung *frage = nullptr); // line, panel, beep, slip and question

  void InitReport() override;
  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void DoAfterCreate() override;
  void LoadReport() override;
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void DoBeforeClose() override;
  void WriteCaption() override;
  TReportIds ReportIds() const override { return {Liste().ReportId, Schnellw.LabelId()}; }
  void DefineLabelFields() override { Schnellw.DefineLabelFields(); }
  void PrintLabels() override { Schnellw.PrintLabels(); }

private:
  class TTippen;

  void TakeCard(const TControlCard &card);
  void Senden(const QList<TKarte> &karten);
  void InNotfallLog(const TKarte &karte, const QString &grund);
  void Zeige(const TChipAnzeige &anzeige);
  void ZeigeStation();
  void AskNext();
  void WarneVorVergangenem();
  void NetzwerkChanged();

  void Verbunden();
  void FrageNachFrueheren();

  void BuildNotfall();
  void UpdateNotfall();
  void EndeNotfall();
  void btn_NotfallEndeClick();

  TVNTextEdit *fld_Server = nullptr;
  QString FSecretName;
  QStringList FNetzwerk; // the settings in use
  std::unique_ptr<TReaderClient> FClient;
  bool FIsNotfallDesServers = false; // the emergency mode began because he failed
  QList<TKarte> FFruehere;           // in the emergency log, from before; they may belong to another event
  QList<TLesung> FFragen;            // the first one may be open
  bool FIsAsking = false, FIsBlinkOn = false, FIsGefuellt = false;
  bool FIsVorWettkampfGefragt = false; // once: the answer holds for the others
  QTimer FFragenTimer, FBlinkTimer;
  TTippen *FTippen; // in another window
};

// "Chips einlesen - Registration": who has no entry gets one when his card is read.
class TTolvaZielChipsLesenIdForm : public TTolvaZielChipsLesenForm
{
  Q_OBJECT
public:
  using TTolvaZielChipsLesenForm::TTolvaZielChipsLesenForm;

protected:
  TListe Art() const override;
  std::optional<TLesung> Frage(const TLesung &lesung) override;
  void StartStation() override;
  void BuildNetzwerk(TBuild &) override {}
  void StartNetzwerk() override {}

private:
  int FLastKatNr = 0;
};
