#include "chipdrivers/windows/OLChipSIStationenAuslesenForm.h"

#include "chipdrivers/SIStationTables.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNListbox.h"
#include "platform/windows/Feedback.h"

static const TFormRegistration<TOLChipSIStationenAuslesenForm> Registration;

void TOLChipSIStationenAuslesenForm::BuildControls(TBuild &page)
{
  constexpr QSize ListSize(480, 200);
  setWindowTitle("SI-Stationen auslesen");
  setAttribute(Qt::WA_DeleteOnClose);
  HelpContext = 5091;
  SetFormEtappe(WKDaten->aktEtappe);

  TBuild device = page.Panel("gb_CSDevice", "Lesegeraet");
  Station.BuildDeviceChoice(device);
  device.Add<TVNLabel>("lbl_Hinweis", "Legen Sie die eingeschaltete Station mit dem Koppelstab auf die Lesestation.");
  device.Add(VN(btn_ReadStation), "Station lesen", "Der Speicher der Station wird nur gelesen, nicht geloescht",
             &TOLChipSIStationenAuslesenForm::ReadStation);
  device.Beside(VN(pb_Status))->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  page.Panel("gb_Stationen", "Gelesene Stationen").Add(VN(fld_Stationen))->setMinimumSize(ListSize);
}

void TOLChipSIStationenAuslesenForm::DoInit()
{
  if (WKDaten->ChipSystem == 0)
    FehlerDlgAbort(parentWidget(), "Dieser Wettkampf verwendet kein SportIdent.");
  btn_OK->hide();
  Station.Open({.OffersAllDevices = true});
  Station.SITreiber()->AcceptsAnyMode = true;
  SetReading(false);
}

void TOLChipSIStationenAuslesenForm::SetParametersStempel(const TTable &punchDB)
{
  if (!FPunchDB)
    setWindowTitle(windowTitle() + " - " + MLTranslate("Stempels"));
  FPunchDB = &punchDB;
}

void TOLChipSIStationenAuslesenForm::SetReading(bool isReading)
{
  FIsReading = isReading;
  FIsCancelled = false;
  btn_ReadStation->setEnabled(!isReading);
  Station.fld_CSDevice->setEnabled(!isReading);
  ShowCancelAsClose(!isReading);
  pb_Status->setValue(0);
  (isReading ? btn_Cancel : btn_ReadStation)->setFocus();
}

bool TOLChipSIStationenAuslesenForm::ShowProgress(int done, int total)
{
  pb_Status->setRange(0, total);
  pb_Status->setValue(done);
  return !FIsCancelled;
}

void TOLChipSIStationenAuslesenForm::reject()
{
  if (FIsReading)
    FIsCancelled = true;
  else
    TBaseDlgForm::reject();
}

void TOLChipSIStationenAuslesenForm::ReadStation()
{
  SetReading(true);
  const auto ending = qScopeGuard([self = QPointer<TOLChipSIStationenAuslesenForm>(this)] {
    if (self) {
      self->Station.Stop(); // the station is free for other windows
      self->SetReading(false);
    }
  });
  const QPointer<QObject> self(this);
  if (!Station.Start() || !self)
    return;
  const TPunchMemory memory =
      Station.SITreiber()->ReadPunchMemory([this](int done, int total) { return ShowProgress(done, total); });
  const TGespeicherteStempel stempel =
      StorePunchMemory(memory, FPunchDB ? FPunchDB->TableName().last(1).toInt() : FormEtappe);
  const TPostenDaten &station = memory.Station;
  QString text = QTime::currentTime().toString("HH:mm:ss") + "   " +
                 MLTranslate("%1 %2 (Nr. %3): %4 Stempel, davon %5 neu")
                     .arg(GetStationModeText(station.ModeId))
                     .arg(station.CodeNr)
                     .arg(station.Boardnumber)
                     .arg(memory.Punches.size())
                     .arg(stempel.Neu);
  if (stempel.Frueher > 0)
    text += ", " + MLTranslate("%1 von frueheren Wettkaempfen ausgelassen").arg(stempel.Frueher);
  fld_Stationen->addItem(text);
  fld_Stationen->scrollToBottom();
  Beep();
  SendFormMessage(parentWidget(), TFormMsg::StationDialog, 0, this);
}
