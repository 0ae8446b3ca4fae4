#include "chipreading/windows/TolvaZielBackupCSForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/messages/Wartebox.h"

#include <QScopeGuard>

static const TFormRegistration<TTolvaZielBackupCSForm> Registration({"TZRZielBackupCSForm"});

void TTolvaZielBackupCSForm::InitReport()
{
  TZielNachlesenForm::InitReport();
  UseListen({{5100001, "Lesegeraet-Backup einlesen"}});
  HelpContext = 5100;
}

TZielNachlesenForm::TTexte TTolvaZielBackupCSForm::Texte() const
{
  return {"Lesen Sie den Speicher des Lesegeraets aus und waehlen Sie die Chips.\\\\nKlicken Sie dann auf Start!",
          "Backup einlesen Beginn",
          "Backup einlesen Ende",
          "Backup einlesen wurde abgebrochen",
          "Backup wurde eingelesen",
          "Backup wird eingelesen..."};
}

QString TTolvaZielBackupCSForm::Herkunft() const
{
  return MLTranslate("Lesegeraet") + ": " + FGeraet;
}

void TTolvaZielBackupCSForm::BuildHerkunft(TBuild &row)
{
  Station.BuildDeviceChoice(row);
  row.Add(VN(btn_StationAuslesen), "Speicher auslesen", "", &TTolvaZielBackupCSForm::btn_StationAuslesenClick);
  row.Stretch();
}

void TTolvaZielBackupCSForm::DoAfterCreate()
{
  TChipStationCfg cfg;
  cfg.OffersAllDevices = true;
  cfg.OnError = [this](const QString &text) { FWarnung = text; };
  Station.Open(cfg);
}

void TTolvaZielBackupCSForm::DoBeforeClose()
{
  Station.Close();
  TZielNachlesenForm::DoBeforeClose();
}

TCardMemory TTolvaZielBackupCSForm::ReadMemory()
{
  WKDaten->CheckChipOptions(nullptr, FormEtappe, true);
  const auto stop = qScopeGuard([this] { Station.Stop(); }); // so that the finish can have it back
  if (!Station.Start())
    Abort();
  TWartebox box(this, "Speicher auslesen", FormCaption);
  box.OfferCancel();
  box.Show();
  return Station.Treiber().ReadCardMemory([&box](int done, int total) {
    box.pb_Status->setRange(0, total);
    box.pb_Status->setValue(done);
    return !box.IsCancelled();
  });
}

void TTolvaZielBackupCSForm::btn_StationAuslesenClick()
{
  TCardMemory memory;
  FWarnung.clear();
  if (!RunBusy([&] { memory = ReadMemory(); }))
    return;
  FGeraet = Station.DeviceName();
  FSpeicher.clear();
  for (const TControlCard &card : std::as_const(memory.Cards))
    FSpeicher += TKarte::JustRead(card, FormEtappe);
  const bool hatAlte = DatiereAlteLaeufe(FSpeicher, FormEtappe);
  NeuLaden();
  if (memory.Incomplete > 0)
    MeldungDlg(this, FormCaption,
               MLTranslate("Unvollstaendige Chips im Speicher") + ": " + QString::number(memory.Incomplete));
  else if (FSpeicher.isEmpty())
    MeldungDlg(this, FormCaption, "Keine Chips");
  if (hatAlte)
    MeldungDlg(this, FormCaption,
               "Im Speicher stehen auch Chips frueherer Wochen, vielleicht noch unter den ersten ausgewaehlten.\\\\n"
               "Springt dort die Zielzeit weit zurueck, nehmen Sie davor alle aus der Auswahl, die nicht von diesem "
               "Wettkampf sind.");
  if (!FWarnung.isEmpty())
    MeldungDlg(this, FormCaption, FWarnung);
}
