#include "chipreading/windows/TolvaZielChipReaderServerForm.h"

#include "eventdb/event/TolvaWKDaten.h"

static const TFormRegistration<TTolvaZielChipReaderServerForm> Registration({"TZRZielChipReaderServerForm"});

TTolvaZielChipReaderServerForm::TTolvaZielChipReaderServerForm(QWidget *owner)
    : TTolvaZielChipsLesenForm(owner)
{
  Server.OnLine = [this](const QString &text, bool isError) { WriteMeldung(text, isError); };
  Server.OnKarte = [this](const TKarte &karte) {
    // The clock of a reading device may run from the zero time, which the client's event need not share.
    const TLesung lesung = Leser->Lesen(karte.HatGeraeteZeit() ? TKarte::JustRead(karte.Card, FormEtappe) : karte);
    return TReaderAntwort{0, lesung.IsSicher(), Melden(lesung)};
  };
}

TListe TTolvaZielChipReaderServerForm::Art() const
{
  return {5040001, MLText("Chip Reader Server")};
}

// A server needs no station of its own.
void TTolvaZielChipReaderServerForm::StartStation()
{
  if (Station.DeviceName().isEmpty())
    WKDaten->CheckChipOptions(Station.miCSCfg, FormEtappe, true);
  else
    Station.AfterVisible();
}

void TTolvaZielChipReaderServerForm::BuildNetzwerk(TBuild &panel)
{
  TBuild netzwerk = panel.Panel("gb_Netzwerk", "Chip Reader Server");
  BuildPortPasswort(netzwerk, "ChipReaderServer");
}

void TTolvaZielChipReaderServerForm::StartNetzwerk()
{
  const int port = fld_Port->Value();
  if (const QString error = Server.Start(port, fld_Passwort->text(), WKDaten->ChipSystem == 0); !error.isEmpty())
    WriteMeldung(error, true);
  else
    WriteMeldung(MLTranslate("Server %1 wartet an Port %2").arg(OwnAddresses()).arg(port), false);
}

void TTolvaZielChipReaderServerForm::DoBeforeClose()
{
  Server.Stop();
  TTolvaZielChipsLesenForm::DoBeforeClose();
}
