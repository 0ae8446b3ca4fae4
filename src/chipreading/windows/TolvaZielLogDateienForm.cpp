#include "chipreading/windows/TolvaZielLogDateienForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"

static const TFormRegistration<TTolvaZielLogDateienForm> Registration({"TZRZielLogDateienForm"});

TTolvaZielLogDateienForm::TTolvaZielLogDateienForm(QWidget *owner)
    : TZielNachlesenForm(owner),
      Log(this, {.Notfall = [this](TTable &log) { WKDaten->CheckNotfallChipLogDB(FormEtappe, log); },
                 .Eigene = [this](TTable &log) { WKDaten->CheckChipLogDB(FormEtappe, log); },
                 .Feld = "ChipVersion",
                 .OnChanged = [this] { NeuLaden(); }})
{
}

void TTolvaZielLogDateienForm::InitReport()
{
  TZielNachlesenForm::InitReport();
  UseListen({{5080001, "Log-Dateien einlesen"}});
  HelpContext = 5080;
}

TNachleseTexte TTolvaZielLogDateienForm::Texte() const
{
  return {"Falls noetig, waehlen Sie die gewuenschten Chips aus der Log-Datei.\\\\nKlicken Sie dann auf Start!",
          "Log-Datei einlesen Beginn",
          "Log-Datei einlesen Ende",
          "Log-Datei einlesen wurde abgebrochen",
          "Log-Datei wurde eingelesen",
          "Log-Datei wird eingelesen..."};
}

// The emergency log, when it has something for this event.
void TTolvaZielLogDateienForm::DoAfterVisible()
{
  TZielNachlesenForm::DoAfterVisible();
  Log.Use(spAuswahl->SelectedKeys().isEmpty() ? TLogDateiWahl::laEigene : TLogDateiWahl::laNotfall);
}

// All events of this computer share the emergency log, also two on one day.
bool TTolvaZielLogDateienForm::IsVorgewaehlt(const TKarte &karte) const
{
  return !Log.IsNotfall() || FDauer->Umfasst(karte.LeseZeit);
}

QList<TKarte> TTolvaZielLogDateienForm::LadeKarten()
{
  FDauer.emplace(FormEtappe);
  TTable log;
  Log.Bind(log);
  OpenDBTable(log);
  return ReadKartenLog(log);
}
