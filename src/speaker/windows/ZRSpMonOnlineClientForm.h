#pragma once
// "Online-Monitor Client": the laptop at a radio control, with its station.

#include "chipdrivers/windows/ChipStation.h"
#include "speaker/windows/FunkFunktion.h"
#include "speaker/windows/OLSpMonOnlineClientBaseForm.h"

class TVNTextEdit;
struct TPostenDaten;

class TZRSpMonOnlineClientForm : public TOLSpMonOnlineClientBaseForm
{
  Q_OBJECT
public:
  using TOLSpMonOnlineClientBaseForm::TOLSpMonOnlineClientBaseForm;

  TChipStation Station{this, FormEtappe};
  TFunkFunktion Funktion;
  TVNCheckbox *fld_FixReceiveMode = nullptr;
  TVNTextEdit *fld_IstCodeNr = nullptr, *fld_IstMode = nullptr, *fld_IstAuto = nullptr;

protected:
  virtual void BuildPosten(TBuild &panel);             // the settings of its control
  virtual void ConnectStation();                       // throws EStationError
  template <class TTreiber> TTreiber &Treiber() const; // the same when the event has the other chip system
  virtual void TakePunches(const TStempelListe &list); // of the driver

  void InitReport() override;
  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void PrepareClient() override;
  void WriteCaption() override;
  void DoBeforeClose() override;

private:
  int GetOpTyp(int codeNr);
  std::optional<TPostenDaten> ReadStationDaten();
  void ZeigeStation(const TPostenDaten *daten);

  int FModeId = -1; // of the station; -1 = unknown, it is only listened to
  TOnlineStempelRec FLetzter;
};

template <class TTreiber> TTreiber &TZRSpMonOnlineClientForm::Treiber() const
{
  if (auto *treiber = dynamic_cast<TTreiber *>(&Station.Treiber()))
    return *treiber;
  throw EStationError(MLTranslate("Der Wettkampf hat ein anderes Chip-System"));
}
