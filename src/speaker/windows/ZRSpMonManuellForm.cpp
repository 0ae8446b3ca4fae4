/*
 * Files split times typed by hand as punches of a runner. The base form leads the entry, and this
 * class adds the code number and its own steps for keys, checks, storing and the log. With
 * automatic time, a timer writes the clock into the locked time field each second, and Enter in
 * the start number saves at once.
 */
#include "speaker/windows/ZRSpMonManuellForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "finish/Zeitnahme.h"
#include "speaker/StempelAblage.h"

static const TFormRegistration<TZRSpMonManuellForm> Registration;

void TZRSpMonManuellForm::InitReport()
{
  TZeitEingabeForm::InitReport();
  HelpContext = 6110;
  UseListen({{6110001, "Zwischenzeiten manuell eingeben"}});
  gb_Settings->SetCaption(MLText("Zeiten"));
  fld_Etappe->setEnabled(false);
  FuerTeamleiter = true; // who stands on the speaker's board for the team
}

void TZRSpMonManuellForm::BuildEingabe(TBuild &row)
{
  row.Add(VN(fld_CodeNr), "Codenr.")->SetMaxLength(4);
  AddStartNrUndZeit(row, "Zeit");
}

void TZRSpMonManuellForm::BuildSettings(TBuild &panel)
{
  panel.Add(VN(fld_AutoZeit), "Zeiten automatisch", "", &TZRSpMonManuellForm::fld_AutoZeitClick);
  ZielzeitTimer.setInterval(1000);
  Connect(&ZielzeitTimer, &QTimer::timeout, this, &TZRSpMonManuellForm::ShowJetzt);
}

void TZRSpMonManuellForm::DoAfterVisible()
{
  TZeitEingabeForm::DoAfterVisible();
  FocusFeld(fld_CodeNr);
}

// --- the time of the clock

void TZRSpMonManuellForm::fld_AutoZeitClick()
{
  const bool isAuto = fld_AutoZeit->isChecked();
  fld_Ziel->setEnabled(!isAuto);
  if (isAuto) {
    ZielzeitTimer.start();
    ShowJetzt();
  } else {
    ZielzeitTimer.stop();
    // The last clock time is removed, so that it is not saved as if it had been typed.
    fld_Ziel->SetWert(KeineZeit);
  }
}

void TZRSpMonManuellForm::ShowJetzt()
{
  // For a stage with a duration the date counts too; otherwise the time of day is enough, taken
  // relative to the zero time.
  const bool hatTage = WKDaten->EtappeChipOptions[FormEtappe].WKDauerSI > 0;
  fld_Ziel->SetWert(hatTage ? UhrzeitDerEtappe(FormEtappe, QDateTime::currentDateTime())
                            : TWKZeit(QTime::currentTime(), ZeitFormat(), WKDaten->GetAktNullzeit(FormEtappe)).Wert);
}

// --- an entry

// The code stays for the next runner.
std::function<void()> TZRSpMonManuellForm::ActionOfKey(const QObject *field, int key)
{
  if (field == fld_CodeNr && IsEnter(key))
    return [this] { FocusFeld(fld_StartNr); };
  if (field == fld_StartNr && IsEnter(key) && fld_AutoZeit->isChecked())
    return [this] {
      // The shown time can be almost a second old, so the clock is read again at the key press.
      ShowJetzt();
      SaveEingabe();
    };
  return TZeitEingabeForm::ActionOfKey(field, key);
}

void TZRSpMonManuellForm::CheckFelder()
{
  CheckFeldEingabe(fld_CodeNr);
  TZeitEingabeForm::CheckFelder();
}

void TZRSpMonManuellForm::StoreEingabe()
{
  // An empty field is passed on as KeineZeit, not refused here.
  const int zeit = fld_Ziel->IsNull() ? KeineZeit : fld_Ziel->Wert();
  const TAblage stempel =
      TStempelAblage(FormEtappe)
          .Eintragen(TeilnDB.Int("IdNr"), fld_CodeNr->Value().toInt(), zeit, OffizielleFunkzeiten(FormEtappe));
  // The message goes to the field to be corrected: the time if nothing was there or a finish was
  // rejected, otherwise the code number.
  if (stempel.Folge == TAblage::NichtsDa || (stempel.Folge == TAblage::Abgelehnt && stempel.opTyp == opFinish))
    AddFeldFehler(fld_Ziel, stempel.Meldung);
  else if (stempel.Folge == TAblage::Abgelehnt) {
    fld_CodeNr->selectAll(); // the next digit begins another one
    AddFeldFehler(fld_CodeNr, stempel.Meldung);
  }
  AbortOnFehler();
  OpenDatabase(); // an official time may have changed
  WriteEingabeLog(stempel);
}

void TZRSpMonManuellForm::WriteEingabeLog(const TAblage &stempel)
{
  const auto zeiten = [this](int zeit) {
    // Gives the time of day and the time since the start: a punch at 10:12:30 after a start at
    // 10:00:00 gives 12:30.
    return TFelder{{fidStempel, UhrzeitText(zeit)}, {fidZeit, ZeitText(WKZeitSub(zeit, ZeitOf(Feld::Start)))}};
  };
  if (TeilnDB.Locate("IdNr", stempel.TeilnIdNr))
    PersonZeile()
        .Add(zeiten(stempel.WKZeit))
        .Set(fidCodeNr,
             stempel.opTyp == opControl ? GetPostenStr(stempel.PNr, stempel.CodeNr) : GetOpTypText(stempel.opTyp))
        .WriteOnline(stempel.TeilnIdNr);
  // Values from ZeitMarken upwards are not logged as an old time.
  if (stempel.AltZeit < ZeitMarken)
    WriteAlteZeit("*** alte Zwischenzeit:", zeiten(stempel.AltZeit));
}
