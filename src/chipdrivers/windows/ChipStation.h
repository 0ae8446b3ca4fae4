#pragma once
// The station of a window: its driver, the menu "Chip-System", the light in the status line, starting, errors, and
// devices that come and go. The window only says what to do with a card:
//
//     TChipStation Station{this, FormEtappe}; // a member
//
//     void TMyForm::BuildCommands(TBuild &menu) { Station.BuildMenu(menu); }
//     void TMyForm::DoAfterCreate() { Station.Open({.OnCard = [this](const TControlCard &card) { Store(card); }}); }
//     void TMyForm::DoAfterVisible() { Station.AfterVisible(); }
//     void TMyForm::DoBeforeClose() { Station.Close(); }
//
//     void TMyForm::Store(const TControlCard &card)
//     {
//       ...
//       Station.SetSignal(card); // the runner may go
//     }
//
// OnCard is never entered twice: cards that arrive while it runs wait for it. So a window that must go on reading asks
// its questions later, not in there. What the user started fails with a message box; what happens by itself, such as a
// card pulled out early or a cable pulled, stands in the status line, with a beep.

#include "chipdrivers/BaseChipTreiber.h"
#include "foundation/controls/Build.h"
#include "platform/windows/FormMessages.h"

class TSITreiber;
class TVNCheckbox;
class TVNCombobox;

using TStempelListe = TBAseOnlineStempelList::TList;

struct TChipStationCfg {
  std::function<void(const TControlCard &card)> OnCard;
  std::function<void(const TStempelListe &punches)> OnPunches; // in place of cards: of a control, in their order
  // The same, one after the other: each stays in the queue until this returns, and comes again when it fails.
  std::function<void(const TBaseOnlineStempel &punch)> OnPunch;
  std::function<void()> OnQueue;                    // how many wait has changed
  std::function<void()> Connect;                    // in place of the driver's ConnectStation; throws EStationError
  std::function<void(const QString &text)> OnError; // beside the status line
  std::function<void()> OnChanged;                  // started, lost, or another device: for the caption
  std::function<void()> OnSettings;                 // the settings of the chip system may have changed
  bool IsZeitnahme = false;                         // an emit device beside the station of the chip system
  bool TakesEveryCard = false;                      // else only the last of those that wait
  bool OffersAllDevices = false;                    // else of SportIdent only the USB stations
  bool StartsByItself = false;                      // when the window is visible, and when a device comes
};

class TChipStation : public TFormMessageReceiver<QObject>
{
public:
  TChipStation(QWidget *window, const int &etappe); // the window's stage, whichever that is at the time

  void BuildMenu(TBuild &menu);
  void BuildBaudChoice(TBuild &panel);   // for devices whose rate cannot be found out
  void BuildDeviceChoice(TBuild &panel); // only that, for a dialog

  void Open(const TChipStationCfg &cfg); // with the driver for the event's chip system; starts nothing
  void AfterVisible();                   // has the settings confirmed when they never were, and StartsByItself
  void Close();                          // remembers the device

  bool Start(); // false after a message
  void Stop();
  void EditSettings();
  void Pause(bool on); // for OnPunch: what arrives waits
  struct TWartende {
    int Zeiten = 0, Stempel = 0; // of a beam, and of cards
  };
  TWartende Wartende() const;
  void SetSignal(const TControlCard &card) { FTreiber->SetSignal(card); }

  TBaseChipTreiber &Treiber() const { return *FTreiber; }
  TSITreiber *SITreiber() const; // null in an emit event
  bool IsReady() const { return FTreiber && FTreiber->IsPortOpen() && !FTreiber->IsWaiting(); }
  QString DeviceName() const { return FTreiber ? FTreiber->aktDeviceName : QString(); }

  bool CSActive = false; // it was started, and is started again when it comes back
  TVNMenuItem *miChipSystem = nullptr, *miCSCfg = nullptr, *miCSRestart = nullptr;
  TVNSubMenu *smChipSystem = nullptr;
  TVNCombobox *fld_CSDevice = nullptr, *fld_CSBaud = nullptr;
  TVNCheckbox *fld_CSUseBaudManuell = nullptr;
  TVNCSLed *CSLed = nullptr;

protected:
  void HandleFormMessage(TFormMessage &message) override;

private:
  void BuildLed();
  void UpdateChipDevices();
  void ChooseDevice(int index);
  void WatchDevices();
  bool StartDevice(); // the current one, free or not
  QString TryStart(); // what went wrong; empty = nothing
  void TakeCards();
  void TakePunches();
  void TakeEachPunch();
  void ShowBaud();
  void BaudChanged();
  void ShowError(const QString &text);
  void WriteHint(const QString &text);

  QWidget *const FWindow;
  const int &FEtappe;
  TChipStationCfg FCfg;
  std::unique_ptr<TBaseChipTreiber> FTreiber;
  QTimer FWatch;
  QList<TSerialDevice> FSeenDevices;
  QPointer<QLabel> FHint;
  QString FHintText;
  int FTriesLeft = 0;
  bool FIsTakingCards = false, FIsStopped = false, FIsPaused = false;
};
