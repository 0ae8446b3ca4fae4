/*
 * Receives punches from an emit device and fills in what the device leaves open: a fixed code from
 * the settings if chosen, the operation type looked up from the code, and the time in the event's
 * format. The selected device type steers connecting, the filter for repeated reports and the
 * memory button, and changing it restarts the station. Punches read back from the memory count
 * along the same way as live ones, while a timer watches the driver and reports the total when the
 * reading has ended.
 */
#include "speaker/windows/ZRSpMonOnlineClientEmitForm.h"

#include "chipdrivers/EmitTreiber.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/text/Allgemein.h"

static const TFormRegistration<TZRSpMonOnlineClientEmitForm> Registration;

static constexpr int GleichePassage = 10; // seconds

TZRSpMonOnlineClientEmitForm::TZRSpMonOnlineClientEmitForm(QWidget *owner)
    : TZRSpMonOnlineClientForm(owner)
{
  constexpr int LookMs = 200;
  FSpeicher.setInterval(LookMs);
  Connect(&FSpeicher, &QTimer::timeout, this, [this] {
    if (Treiber<TEmitTreiber>().IsReadingEmitagBAckup())
      return;
    FSpeicher.stop();
    WriteMeldung(MLTranslate("Anzahl Stempel") + ": " + QString::number(FAnzVonMem), false);
    WriteMeldung(MLTranslate("Ende Stempel einlesen von ETS/ECB"), false);
  });
}

void TZRSpMonOnlineClientEmitForm::BuildPosten(TBuild &panel)
{
  TBuild gruppe = panel.Panel("gb_Emit", "Emit");
  TBuild posten = gruppe.Panel("gb_Posten", "Posten");
  posten.Add(VN(rb_EmitFest), "Feste Codenr", "", [this] { fld_EmitCodeNr->setEnabled(true); });
  posten.Beside(VN(fld_EmitCodeNr))->SetMaxLength(5);
  posten.Add(VN(rb_EmitSamlingsbox), "Samlingsbox/Online Posten, ETS/ECB", "",
             [this] { fld_EmitCodeNr->setEnabled(false); });
  TBuild geraet = gruppe.Panel("gb_emTyp", "Emit-Geraet");
  geraet.Add(VN(rb_emTyp250), "RS232 Posten (9p DSub)");
  geraet.Add(VN(rb_emTypEmitag), "ETS/ECB");
  geraet.Add(VN(rb_emTypOnline), "Online Posten (8p rund)");
  gruppe.Add(VN(btn_ETSMemory), "ETS/ECB Speicher", "Stempel von ETS/ECB nochmal einlesen",
             &TZRSpMonOnlineClientEmitForm::btn_ETSMemoryClick);

  rb_EmitSamlingsbox->setChecked(true);
  Optionen.Add(rb_EmitFest, {}, "EmitUseFixedCode", true);
  // An empty field is stored as -1, and a stored number of 0 or less loads as an empty field.
  Optionen.AddNumber(
      {}, "EmitFixedCodeNo", 0,
      [this](int codeNr) { fld_EmitCodeNr->SetValue(codeNr > 0 ? QVariant(codeNr) : QVariant()); },
      [this] { return fld_EmitCodeNr->IsNull() ? -1 : fld_EmitCodeNr->Value().toInt(); });
  Optionen.AddNumber(
      {}, "EmitDevice", em250,
      [this](int typ) {
        (typ == emOnline ? rb_emTypOnline : typ == emText ? rb_emTypEmitag : rb_emTyp250)->setChecked(true);
        btn_ETSMemory->setEnabled(typ == emText);
      },
      [this] { return GeraeteTyp(); });
  for (TVNRadioButton *typ : {rb_emTyp250, rb_emTypEmitag, rb_emTypOnline})
    Connect(typ, &TVNRadioButton::Changed, this, &TZRSpMonOnlineClientEmitForm::GeraetChanged);
}

int TZRSpMonOnlineClientEmitForm::GeraeteTyp() const
{
  return rb_emTypOnline->isChecked() ? emOnline : rb_emTypEmitag->isChecked() ? emText : em250;
}

void TZRSpMonOnlineClientEmitForm::GeraetChanged()
{
  btn_ETSMemory->setEnabled(rb_emTypEmitag->isChecked());
  if (!Creating)
    Station.Start();
}

// Online controls have no known protocol: the driver says so.
void TZRSpMonOnlineClientEmitForm::ConnectStation()
{
  // Stays outside the try block: the EStationError for a wrong chip system must reach the caller
  // and not end in listening.
  auto &treiber = Treiber<TEmitTreiber>();
  treiber.SetLeseGeraet(GeraeteTyp());
  try {
    treiber.ConnectStation();
  } catch (const EStationError &) {
    if (GeraeteTyp() == emOnline)
      throw;
    treiber.Listen();
  }
}

void TZRSpMonOnlineClientEmitForm::TakePunches(const TStempelListe &list)
{
  const int nullzeit = WKDaten->GetAktNullzeit(FormEtappe);
  QList<TOnlineStempelRec> neue;
  for (const auto &stempel : list) {
    TOnlineStempelRec rec;
    stempel->CopyToRec(rec);
    const QDateTime uhrzeit = static_cast<const TEmitOnlineStempel &>(*stempel).Uhrzeit;
    // The new time replaces the old one even when the report is dropped, so the window slides:
    // reports of a card at 0, 8 and 16 seconds give one punch, the first. ETS/ECB stamps bypass
    // this filter.
    if (GeraeteTyp() != emText) {
      const QDateTime letzte = std::exchange(FLetzte[rec.ChipNr], uhrzeit);
      if (letzte.isValid() && qAbs(letzte.secsTo(uhrzeit)) < GleichePassage)
        continue;
    }
    if (rb_EmitFest->isChecked())
      rec.CodeNr = quint16(fld_EmitCodeNr->Value().toInt());
    const TWKZeit zeit(uhrzeit.time(), WKDaten->EtappeChipOptions[FormEtappe].WKCalcZeitFormat, nullzeit);
    rec.CodeZeit = zeit.Wert + nullzeit;
    rec.CodeTag = -1;
    rec.opTyp = quint8(GetOpTypForCode(rec.CodeNr));
    neue += rec;
  }
  // Counts the accepted punches since btn_ETSMemoryClick set it to zero, which is the total the
  // timer reports.
  FAnzVonMem += int(neue.size());
  AddStempel(neue);
}

void TZRSpMonOnlineClientEmitForm::btn_ETSMemoryClick()
{
  FAnzVonMem = 0;
  WriteMeldung(MLTranslate("Beginn Stempel einlesen von ETS/ECB"), false);
  // Asked before the timer starts, because a tick that finds no reading in progress ends the watch
  // and reports the total.
  Treiber<TEmitTreiber>().ReadEmitagBAckup();
  FSpeicher.start();
}
