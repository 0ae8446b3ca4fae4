/*
 * Receives punches over TCP, gives each an operation type and a weekday, and adds those not yet
 * known. The receiver calls back into Take, which filters through FGedaechtnis; that memory is
 * filled from the stored punches before the receiver starts. The receiver's settings are read and
 * written along with those of the form.
 */
#include "speaker/windows/ZRSpMonOnlineClientTCPForm.h"

#include "foundation/text/Allgemein.h"

static const TFormRegistration<TZRSpMonOnlineClientTCPForm> Registration;

static constexpr int Port = 8000;

TZRSpMonOnlineClientTCPForm::TZRSpMonOnlineClientTCPForm(QWidget *owner)
    : TOLSpMonOnlineClientBaseForm(owner)
{
  Empfang.Empfaenger.OnLine = [this](const QString &text, bool isError) { WriteMeldung(text, isError); };
  Empfang.Empfaenger.OnStempel = [this](const QList<TOnlineStempelRec> &stempel) {
    Take(stempel);
    // Reports all received punches, including doubles that Take drops.
    return stempel.size();
  };
  // A port to which this form itself sends is refused, as it would receive its own punches again.
  Empfang.IsPortFrei = [this](int port) { return !Sendung.GehtAn(port); };
}

void TZRSpMonOnlineClientTCPForm::InitReport()
{
  TOLSpMonOnlineClientBaseForm::InitReport();
  UseListen({{6140001, "Online-Monitor Client TCP"}});
  HelpContext = 6140;
}

void TZRSpMonOnlineClientTCPForm::BuildSettings(TBuild &panel)
{
  TBuild receiver = panel.Panel("gb_Receiver", "TCP-Empfaenger");
  Empfang.Build(receiver);
  TOLSpMonOnlineClientBaseForm::BuildSettings(panel);
  TBuild modus = panel.Panel("gb_ReceiveMode", "Aufzeichnung");
  Funktion.Build(modus, Optionen);
}

void TZRSpMonOnlineClientTCPForm::ReadSettings()
{
  TOLSpMonOnlineClientBaseForm::ReadSettings();
  Empfang.Read(FormIniDateiName, "TCPClient", Port);
}

void TZRSpMonOnlineClientTCPForm::WriteSettings()
{
  TOLSpMonOnlineClientBaseForm::WriteSettings();
  Empfang.Write(FormIniDateiName);
}

void TZRSpMonOnlineClientTCPForm::PrepareClient()
{
  for (const TLogStempel &stempel : GespeicherteStempel())
    FGedaechtnis.Merken(stempel.Rec);
  Empfang.Start();
}

void TZRSpMonOnlineClientTCPForm::DoBeforeClose()
{
  Empfang.Empfaenger.Stop();
  TOLSpMonOnlineClientBaseForm::DoBeforeClose();
}

// The bytes of the day hold other numbers here. A time that is still to come is one of yesterday.
static int TagDesEmpfangs(int uhrzeit)
{
  constexpr int Ungenau = ZeitStunde; // of two clocks
  const QDateTime jetzt = QDateTime::currentDateTime();
  // Values from this mark on are not taken as times of day and get no weekday.
  if (uhrzeit >= ZeitMarken)
    return -1;
  // The hour allows for clocks that run ahead. At 0:30 the limit is 180,000 + 360,000 = 540,000,
  // so 23:50 with 8,580,000 belongs to yesterday.
  const bool isGestern = uhrzeit > jetzt.time().msecsSinceStartOfDay() / 10 + Ungenau;
  // Qt counts Monday as 1 to Sunday as 7; the remainder makes Sunday 0.
  return jetzt.date().addDays(isGestern ? -1 : 0).dayOfWeek() % 7;
}

void TZRSpMonOnlineClientTCPForm::Take(const QList<TOnlineStempelRec> &stempel)
{
  QList<TOnlineStempelRec> neue;
  for (TOnlineStempelRec rec : stempel) {
    rec.opTyp = quint8(Funktion.Feste(rec.CodeNr).value_or(GetOpTypForCode(rec.CodeNr)));
    rec.CodeTag = TagDesEmpfangs(rec.CodeZeit);
    if (FGedaechtnis.Merken(rec))
      neue += rec;
  }
  AddStempel(neue);
}
