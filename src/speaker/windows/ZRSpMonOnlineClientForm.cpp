/*
 * Runs a radio control with its station: PrepareClient hands the station callbacks for connecting,
 * punches, errors and changes, and these lead to the virtual ConnectStation and TakePunches, which
 * a derived form can replace. Connecting decides whether the station's own mode is known or
 * whether it is only listened to, and keeps this in FModeId. Each punch then gets its operation
 * type from that mode, from the fixed function or from its code, before it goes to AddStempel.
 */
#include "speaker/windows/ZRSpMonOnlineClientForm.h"

#include "chipdrivers/SITreiber.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNCustomEdit.h"
#include "foundation/messages/MessageDlg.h"

static const TFormRegistration<TZRSpMonOnlineClientForm> Registration;

namespace {
int OpTypOfMode(int modeId)
{
  static const QHash<int, int> opTypen{
      {simStart, opStart},    {simBeaconStart, opStart},   {simZiel, opFinish},  {simBeaconZiel, opFinish},
      {simLoeschen, opClear}, {simLoeschenStart, opClear}, {simPruefen, opCheck}};
  // A mode that is not in the table counts as an ordinary control.
  return opTypen.value(modeId, opControl);
}
} // namespace

void TZRSpMonOnlineClientForm::InitReport()
{
  TOLSpMonOnlineClientBaseForm::InitReport();
  UseListen({{6040001, "Online-Monitor Client"}});
  HelpContext = 6040;
}

void TZRSpMonOnlineClientForm::BuildCommands(TBuild &menu)
{
  Station.BuildMenu(menu);
  TOLSpMonOnlineClientBaseForm::BuildCommands(menu);
}

void TZRSpMonOnlineClientForm::BuildSettings(TBuild &panel)
{
  TOLSpMonOnlineClientBaseForm::BuildSettings(panel);
  BuildPosten(panel);
  TBuild geraet = panel.Panel("gb_CSDevice", "Geraet");
  Station.BuildBaudChoice(geraet);
}

void TZRSpMonOnlineClientForm::BuildPosten(TBuild &panel)
{
  TBuild modus = panel.Panel("gb_ReceiveMode", "Empfangsmodus");
  modus.Add(VN(fld_FixReceiveMode), "Empfangsmodus fixieren",
            "Nur zuhoeren und die Station nicht auslesen, zum Beispiel bei einem Funkempfaenger", [this] {
              if (!Creating)
                Station.Start();
            });
  Funktion.Build(modus, Optionen);

  TBuild row = CounterRow();
  row.Add(VN(fld_IstCodeNr), "Station", "Code-Nr.");
  row.Add(VN(fld_IstMode), "", "Funktion");
  row.Add(VN(fld_IstAuto), "", "Status Autosend");
  SetAnzeige(fld_IstCodeNr);
  SetAnzeige(fld_IstMode, 20);
  SetAnzeige(fld_IstAuto, 12);
}

void TZRSpMonOnlineClientForm::PrepareClient()
{
  Station.Open({.OnPunches = [this](const TStempelListe &list) { TakePunches(list); },
                .Connect = [this] { ConnectStation(); },
                .OnError = [this](const QString &text) { WriteMeldung(text.simplified(), true); },
                .OnChanged = [this] { SetListTitel(); },
                .OffersAllDevices = true,
                .StartsByItself = true});
  // There is no SI driver when the event uses another chip system, hence the test. Fractions are
  // requested only if the stage calculates with them.
  if (TSITreiber *treiber = Station.SITreiber())
    treiber->ReadSIACMsPunches = IsWKZeitFormatFraction(WKDaten->EtappeChipOptions[FormEtappe].WKCalcZeitFormat);
  Station.AfterVisible();
}

void TZRSpMonOnlineClientForm::WriteCaption()
{
  TOLSpMonOnlineClientBaseForm::WriteCaption();
  if (!Station.DeviceName().isEmpty())
    setWindowTitle(windowTitle() + " - " + Station.DeviceName());
}

void TZRSpMonOnlineClientForm::DoBeforeClose()
{
  Station.Close();
  TOLSpMonOnlineClientBaseForm::DoBeforeClose();
}

// --- the station

// One that does not answer may still send, such as a radio receiver.
void TZRSpMonOnlineClientForm::ConnectStation()
{
  // Called for its exception alone: with the wrong chip system it ends here, before the station is
  // asked anything.
  Treiber<TSITreiber>();
  // A fixed receive mode and a station that does not answer both give no data, and so mode -1.
  const auto daten = fld_FixReceiveMode->isChecked() ? std::nullopt : ReadStationDaten();
  const int modeId = daten ? daten->ModeId : -1;
  // Cleared before the checks below can throw, so a refused station leaves neither an old mode nor
  // old texts behind.
  FModeId = -1;
  ZeigeStation(nullptr);
  if (modeId == simAuslesen)
    throw EStationError(MLTranslate("Lesestationen sind hier nicht erlaubt."));
  if (modeId == simSIACWartung || modeId == simSIACRadio)
    throw EStationError(MLTranslate("SIAC-Wartungs-Stationen sind hier nicht erlaubt."));
  // Only here does the station's mode decide the function of the punches. The dongle is left out
  // even with autosend on; it is listened to, and FModeId stays -1.
  if (daten && daten->CPCAutoSend && modeId != simSRRDongle) {
    FModeId = modeId;
    return ZeigeStation(&*daten);
  }
  Station.Treiber().Listen();
  fld_IstMode->setText(MLTranslate("Nur Empfang moeglich"));
  if (daten && modeId != simSRRDongle)
    FehlerDlg(this, "Diese Station ist nicht im Autosend-Modus.");
}

std::optional<TPostenDaten> TZRSpMonOnlineClientForm::ReadStationDaten()
{
  try {
    TPostenDaten daten;
    Station.Treiber().ConnectStation();
    Station.SITreiber()->ReadPostenDaten(daten);
    return daten;
  } catch (const EStationError &) {
    // Silence is not passed on as an error, since the caller can still listen.
    return {};
  }
}

void TZRSpMonOnlineClientForm::ZeigeStation(const TPostenDaten *daten)
{
  fld_IstCodeNr->setText(daten && daten->CodeNr > 0 ? QString::number(daten->CodeNr) : QString());
  fld_IstMode->setText(daten ? GetStationModeText(daten->ModeId) : QString());
  // Can be a constant, because ConnectStation passes data only for a station in autosend mode.
  fld_IstAuto->setText(daten ? MLTranslate("AS_On") : QString());
}

int TZRSpMonOnlineClientForm::GetOpTyp(int codeNr)
{
  // The known mode wins over the code: with simZiel each punch becomes opFinish. At -1 the fixed
  // function comes first, and without one the code decides.
  return FModeId >= 0 ? OpTypOfMode(FModeId) : Funktion.Feste(codeNr).value_or(GetOpTypForCode(codeNr));
}

void TZRSpMonOnlineClientForm::TakePunches(const TStempelListe &list)
{
  QList<TOnlineStempelRec> neue;
  for (const auto &stempel : list) {
    TOnlineStempelRec rec;
    stempel->CopyToRec(rec);
    // Compares only with the punch directly before, also across calls: A, A, B, A passes on A, B,
    // A. It must come before opTyp is changed below, so that both sides are as the driver
    // delivered them.
    if (std::exchange(FLetzter, rec) == rec) // a station may repeat what was not heard
      continue;
    if (rec.opTyp == opOhneChip) {
      WriteStempelLog(rec, MLTranslate("Zeiten vom Zeitgeber werden hier nicht verarbeitet!"));
      continue;
    }
    rec.opTyp = quint8(GetOpTyp(rec.CodeNr));
    neue += rec;
  }
  AddStempel(neue);
}
