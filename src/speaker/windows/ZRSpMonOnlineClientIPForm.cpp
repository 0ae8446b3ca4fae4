/*
 * Polls a web service for punches in turns. Starting checks the fields, saves them as the
 * configuration and creates FQuelle, whose existence means that polling runs. A turn sends each
 * request of the source, reads the downloaded answer, drops punches already known to FGedaechtnis,
 * stores the rest and only then advances the position in the service. The end of a turn starts the
 * single-shot timer for the next one, and stopping drops the source between two turns.
 */
#include "speaker/windows/ZRSpMonOnlineClientIPForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/Style.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNDateEdit.h"
#include "foundation/controls/VNMemoEdit.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNPasswordEdit.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"
#include "shell/transfer/WebHosts.h"

#include <QFile>
#include <QLayout>

static const TFormRegistration<TZRSpMonOnlineClientIPForm> Registration;

// The interval is in hundredths of a second, so 10'000 is 100 seconds or 1:40; the other value is
// in plain seconds.
static constexpr int StdIntervall = 10'000, OhneStempelSecs = 15 * 60;

TZRSpMonOnlineClientIPForm::TZRSpMonOnlineClientIPForm(QWidget *owner)
    : TOLSpMonOnlineClientBaseForm(owner)
{
  // Fires once for each start, and Abfragen starts it again at its end, so a slow request cannot
  // pile up further turns.
  FNaechste.setSingleShot(true);
  Connect(&FNaechste, &QTimer::timeout, this, [this] { Abfragen(); });
}

// --- the window

void TZRSpMonOnlineClientIPForm::InitReport()
{
  TOLSpMonOnlineClientBaseForm::InitReport();
  UseListen({{6130001, "Online-Monitor Client Web"}});
  HelpContext = 6130;

  TBuild row = CounterRow();
  row.Add(VN(btn_StartWeb), "Starten", "Automatische Abfragen starten", &TZRSpMonOnlineClientIPForm::btn_StartWebClick);
  row.Add(VN(btn_StopWeb), "Anhalten", "Automatische Abfragen anhalten", &TZRSpMonOnlineClientIPForm::btn_StopWebClick);
  btn_StopWeb->hide();
  row.Add(VN(Progressbar))->setFixedWidth(260);
}

void TZRSpMonOnlineClientIPForm::BuildSettings(TBuild &panel)
{
  TBuild web = panel.Panel("gb_Web", "Web Server");
  web.Add(VN(fld_IPName), "", "Web Server");
  // Added in the order of the service numbers, because Dienst() takes the index of the chosen item
  // as the service number.
  for (int dienst = 0; dienst < WebDienste; ++dienst)
    fld_IPName->addItem(MLTranslate(GetWebDienst(dienst).Name));
  web.Add(VN(fld_AutoInterval), "Intervall [MMM:SS]");
  fld_AutoInterval->SetWKZeitFormat(MMMSS);
  for (int dienst = 0; dienst < WebDienste; ++dienst)
    BuildDienst(web, dienst);
  web.Add(VN(fld_ThisDayOnly), "Nur diesen Tag");
  TOLSpMonOnlineClientBaseForm::BuildSettings(panel);

  Optionen.Add(fld_IPName, "ZRSpMonOnlineClientIPForm_OnlineWeb", "Server", 0);
  Optionen.Add(fld_AutoInterval, "ZRSpMonOnlineClientIPForm_OnlineWeb", "AutoInterval", StdIntervall);
  Optionen.Add(fld_ThisDayOnly, "ZRSpMonOnlineClientIPForm_OnlineWeb", "ThisDayOnly", true);
  Connect(fld_IPName, &QComboBox::currentIndexChanged, this, [this] { DienstChanged(); });
}

void TZRSpMonOnlineClientIPForm::BuildDienst(TBuild &panel, int dienst)
{
  // The click handlers below keep a reference to this entry, so it has to outlive the form's
  // fields.
  const TWebDienstInfo &info = GetWebDienst(dienst);
  TDienst &felder = Dienste[size_t(dienst)];
  TBuild gruppe = panel.Panel(felder.Gruppe, "gb_Dienst", info.Name);
  gruppe.Add(felder.fld_ServerURL, "fld_ServerURL", "URL", "Name des Servers");
  gruppe.Add(felder.fld_Request, "fld_Request", "Abfrage", "Pfad auf dem Server");
  const auto standard = [](TVNTextEdit *field, const std::function<QString()> &value) {
    constexpr int Letters = 26;
    field->SetRightButton("btn_Restart", "Standardwert einsetzen");
    field->setMinimumWidth(field->fontMetrics().averageCharWidth() * Letters);
    Connect(field, &TVNCustomEdit::RightButtonClick, field, [field, value] { field->setText(value()); });
  };
  // The value is fetched at the click and not when the field is built.
  standard(felder.fld_ServerURL, [&info] { return GetWebHost(info.HostKey); });
  standard(felder.fld_Request, [&info] { return info.Request; });
  // Fields for things the service lacks are not created and stay null; ShowDienst, CfgOf and
  // EingabePruefen test for that before using them.
  if (info.IdKey)
    gruppe.Add(felder.fld_EventId, "fld_EventId", "Wettkampf-Id");
  if (info.HasApiKey)
    gruppe.Add(felder.fld_ApiKey, "fld_ApiKey", "API-Key");
  if (info.HasGeraete)
    gruppe.Add(felder.fld_EmitUnits, "fld_EmitUnits", "Geraete-Ids", "Jede auf einer eigenen Zeile");
  gruppe.Add(felder.fld_AnfDatum, "fld_AnfDatum", "Stempel ab");
  gruppe.Add(felder.fld_AnfZeit, "fld_AnfZeit", "Uhrzeit");
  // Absolute with zero time 0, so the field holds a time of day and not a time since the zero time
  // of the stage.
  felder.fld_AnfZeit->SetWKZeitAbs(true);
  felder.fld_AnfZeit->SetWKNullzeit(0);
  if (info.HasLastId)
    gruppe.Add(felder.fld_LastId, "fld_LastId", "Letzte Stempel-Id");
}

void TZRSpMonOnlineClientIPForm::PrepareClient()
{
  for (int dienst = 0; dienst < WebDienste; ++dienst)
    ShowDienst(dienst);
  // Punches stored earlier are remembered first, so that a service which delivers them again after
  // a restart does not add them twice.
  for (const TLogStempel &stempel : GespeicherteStempel())
    FGedaechtnis.Merken(stempel.Rec);
  DienstChanged();
}

void TZRSpMonOnlineClientIPForm::ShowDienst(int dienst)
{
  const TWebStempelCfg cfg = ReadWebStempelCfg(dienst, FormEtappe);
  const TDienst &felder = Dienste[size_t(dienst)];
  // A configuration without server, date or time shows the standard host and the date and zero
  // time of the stage instead.
  felder.fld_ServerURL->setText(cfg.URL.isEmpty() ? GetWebHost(GetWebDienst(dienst).HostKey) : cfg.URL);
  felder.fld_Request->setText(cfg.Request);
  felder.fld_AnfDatum->SetDate(cfg.Datum.isValid() ? cfg.Datum : WKDaten->EtappeNzDatum[FormEtappe]);
  // Milliseconds become hundredths: 10:00:00 is 36,000,000 ms and gives 3,600,000. CfgOf turns
  // this back.
  felder.fld_AnfZeit->SetWert(cfg.Zeit.isValid() ? cfg.Zeit.msecsSinceStartOfDay() / 10
                                                 : WKDaten->GetAktNullzeit(FormEtappe));
  if (felder.fld_EventId)
    felder.fld_EventId->SetValue(cfg.WettkampfId);
  if (felder.fld_LastId)
    felder.fld_LastId->SetValue(cfg.LastId);
  if (felder.fld_ApiKey)
    felder.fld_ApiKey->setText(cfg.ApiKey);
  if (felder.fld_EmitUnits)
    felder.fld_EmitUnits->SetText(cfg.Geraete.join('\n'));
}

TWebStempelCfg TZRSpMonOnlineClientIPForm::CfgOf(const TDienst &felder) const
{
  // Line breaks, blanks, commas and semicolons all separate device ids: "12, 34;56" gives three.
  static const QRegularExpression blanks("[\\s,;]+");
  const auto number = [](const TVNIntegerEdit *field) { return field ? field->Value().toInt() : 0; };
  // The remainder is taken before the multiplication by 10, which keeps the time within one day,
  // as QTime requires: 25:00:00 is 9,000,000 hundredths, leaves 360,000 and becomes 1:00:00.
  // Fields that the service does not have yield 0 or an empty value.
  return {.URL = felder.fld_ServerURL->text().trimmed(),
          .Request = felder.fld_Request->text().trimmed(),
          .WettkampfId = number(felder.fld_EventId),
          .LastId = number(felder.fld_LastId),
          .ApiKey = felder.fld_ApiKey ? felder.fld_ApiKey->text().trimmed() : QString(),
          .Datum = felder.fld_AnfDatum->Date(),
          .Zeit = QTime::fromMSecsSinceStartOfDay(felder.fld_AnfZeit->Wert() % ZeitTag * 10),
          .Geraete =
              felder.fld_EmitUnits ? felder.fld_EmitUnits->Text().split(blanks, Qt::SkipEmptyParts) : QStringList(),
          .NurDiesenTag = fld_ThisDayOnly->isChecked()};
}

int TZRSpMonOnlineClientIPForm::Dienst() const
{
  // A combobox without a choice has index -1, which would not do as an index into Dienste.
  return std::max(0, fld_IPName->currentIndex());
}

void TZRSpMonOnlineClientIPForm::DienstChanged()
{
  for (int dienst = 0; dienst < WebDienste; ++dienst)
    Dienste[size_t(dienst)].Gruppe->setVisible(dienst == Dienst());
  if (!Creating)
    SetListTitel();
}

void TZRSpMonOnlineClientIPForm::WriteCaption()
{
  TOLSpMonOnlineClientBaseForm::WriteCaption();
  setWindowTitle(windowTitle() + " - " + MLTranslate(GetWebDienst(Dienst()).Name));
}

// --- start and stop

void TZRSpMonOnlineClientIPForm::EingabePruefen()
{
  const TDienst &felder = Dienste[size_t(Dienst())];
  ClearFehler();
  CheckFeldEingabe(fld_AutoInterval);
  for (QWidget *field : std::initializer_list<QWidget *>{felder.fld_ServerURL, felder.fld_Request, felder.fld_EventId,
                                                         felder.fld_ApiKey, felder.fld_EmitUnits, felder.fld_AnfDatum,
                                                         felder.fld_AnfZeit, felder.fld_LastId})
    if (field)
      CheckFeldEingabe(field);
  if (felder.fld_EventId && felder.fld_EventId->Value() == 0)
    AddFeldFehler(felder.fld_EventId, "Eingabe fehlt");
  // The placeholder has to stand as a path part of its own, with a slash on both sides.
  if (Dienst() == wdSICenter && !felder.fld_Request->text().contains("/<#EventId>/"))
    AddFeldFehler(felder.fld_Request, "Abfrage Formatfehler");
  // Comes before the questions below, so that the user is asked about deviations only when the
  // entries themselves are valid.
  AbortOnFehler();

  const TWebDienstInfo &info = GetWebDienst(Dienst());
  FrageNachAbweichung(felder.fld_ServerURL->text(), GetWebHost(info.HostKey),
                      "Die Server-URL entspricht nicht der Standard-Vorgabe.\\\\nSind Sie sicher, dass Sie das aendern "
                      "wollen?");
  FrageNachAbweichung(felder.fld_Request->text(), info.Request,
                      "Die Abfrage entspricht nicht der Standard-Vorgabe.\\\\nSind Sie sicher, dass Sie das aendern "
                      "wollen?");
}

void TZRSpMonOnlineClientIPForm::FrageNachAbweichung(const QString &value, const QString &standard, const MLText &frage)
{
  // Blanks at the ends and upper or lower case do not count as a deviation, and without a standard
  // value there is no question. Declining ends the whole start.
  if (!standard.isEmpty() && value.trimmed().compare(standard, Qt::CaseInsensitive) != 0 &&
      !FrageNeinDlg(this, FormCaption, frage))
    Abort();
}

void TZRSpMonOnlineClientIPForm::btn_StartWebClick()
{
  // Has to come first: entries that are refused must neither be saved nor lead to a source.
  EingabePruefen();
  const TWebStempelCfg cfg = CfgOf(Dienste[size_t(Dienst())]);
  WriteWebStempelCfg(Dienst(), FormEtappe, cfg);
  FQuelle = TWebQuelle::Create(Dienst(), cfg);
  // Each device begins a new quiet period with this start.
  FOhneStempel.clear();
  ShowLaeuft();
  Abfragen();
}

void TZRSpMonOnlineClientIPForm::btn_StopWebClick()
{
  FNaechste.stop();
  // Dropping the source is what marks polling as stopped, so it must precede ShowLaeuft.
  FQuelle.reset();
  Progressbar->setValue(0);
  Progressbar->SetStatusText({});
  ShowLaeuft();
}

void TZRSpMonOnlineClientIPForm::EnableForm(bool enabled)
{
  TOLSpMonOnlineClientBaseForm::EnableForm(enabled);
  // The base class sets the state of the form as a whole; this locks the settings again if polling
  // runs.
  ShowLaeuft();
}

// The settings are closed meanwhile, and it stops between two requests.
void TZRSpMonOnlineClientIPForm::ShowLaeuft()
{
  const bool laeuft = bool(FQuelle);
  btn_StartWeb->setVisible(!laeuft);
  btn_StopWeb->setVisible(laeuft);
  // A turn works with FQuelle throughout, and the stop button would delete it, so the button is
  // locked until the turn is over.
  btn_StopWeb->setEnabled(!FIsAbfrage);
  for (QWidget *part : std::initializer_list<QWidget *>{fld_IPName, fld_AutoInterval, fld_ThisDayOnly,
                                                        Dienste[size_t(Dienst())].Gruppe})
    part->setEnabled(!laeuft);
}

void TZRSpMonOnlineClientIPForm::DoBeforeClose()
{
  FNaechste.stop();
  FQuelle.reset();
  TOLSpMonOnlineClientBaseForm::DoBeforeClose();
}

// --- a turn

void TZRSpMonOnlineClientIPForm::Abfragen()
{
  // The order matters: without a source the flag is not touched and cannot remain set. A call
  // during a running turn finds it set and returns.
  if (!FQuelle || std::exchange(FIsAbfrage, true))
    return;
  ShowLaeuft();
  int anzahl = 0;
  FHatFehler = false;
  for (int nr = 0; nr < FQuelle->AnzahlAbfragen(); ++nr) // also when one device does not answer
    RunGuarded([&] { anzahl += AbfrageEins(nr); });
  FIsAbfrage = false;
  // After a fault the bar is left as the request left it, so that the fault stays visible until a
  // turn succeeds.
  if (!FHatFehler) {
    Progressbar->setValue(0); // an empty answer is no fault
    Progressbar->SetProgressColor(VNColor::Progress);
  }
  Progressbar->SetStatusText(anzahl == 0 ? MLTranslate("Keine Stempel eingefuegt")
                                         : MLTranslate("Anzahl eingefuegte Stempel") + ": " + QString::number(anzahl));
  ShowLaeuft();
  // Hundredths become milliseconds: 10,000 gives 100,000 ms. The pause counts from the end of the
  // turn, and an interval of 0 is raised to 10 ms.
  FNaechste.start(std::max(1, fld_AutoInterval->Wert()) * 10);
}

int TZRSpMonOnlineClientIPForm::AbfrageEins(int nr)
{
  const QString geraet = FQuelle->Geraet(nr), zusatz = geraet.isEmpty() ? QString() : " (" + geraet + ')';
  THttpCall call = FQuelle->Abfrage(nr);
  call.Progressbar = Progressbar;
  call.DownFilename = JoinPath(WKDaten->GetAktLogVerz(), GetWebDienst(Dienst()).Prefix + GetTimeStamp() + "_Down.csv");
  const int result = DoRequest(this, call);
  // Refers into the hash, so nothing may be inserted into FOhneStempel before this method ends. A
  // new device gets an invalid time, which MeldeKeine takes as the start of its quiet period.
  QDateTime &ohneSeit = FOhneStempel[geraet];
  // An empty answer is normal and not a fault: there is nothing to read, and the position stays
  // where it is.
  if (result == hrEmpty) {
    MeldeKeine(zusatz, ohneSeit);
    return 0;
  }
  // Negative results have a text of their own and are shown without the sign; for the others the
  // text comes from the call.
  if (result != hrOK) {
    const QString grund = result < 0 ? MLTranslate("HTTP Abfrage konnte nicht ausgefuehrt werden") + ' ' +
                                           QString::number(-result) + ": " + GetHttpFehlerText(result)
                                     : MLTranslate("Verbindung konnte nicht hergestellt werden.") + ' ' + call.Text;
    FHatFehler = true;
    WriteMeldung(call.Servername + ": " + grund.simplified() + zusatz, true);
    return 0;
  }
  QStringList fehler;
  const QString antwort = ReadTextFile(call.DownFilename);
  // The download is needed only until it is read; removing it keeps the log directory from filling
  // up with each turn.
  QFile::remove(call.DownFilename);
  QList<TOnlineStempelRec> neue;
  for (TOnlineStempelRec rec : FQuelle->Lesen(nr, antwort, fehler)) {
    rec.opTyp = quint8(GetOpTypForCode(rec.CodeNr));
    // Merken tells whether the punch is new and remembers it in the same step, so doubles within
    // one answer are dropped too.
    if (FGedaechtnis.Merken(rec))
      neue += rec;
  }
  for (const QString &text : std::as_const(fehler))
    WriteMeldung(text, true);
  if (AddStempel(neue)) { // else the service is asked again from here on after a restart
    FQuelle->Weiter(nr);
    WriteWebStempelCfg(Dienst(), FormEtappe, FQuelle->Cfg);
    // Start reads the configuration from the fields, so without this a stop and start would go
    // back to the old id.
    if (TVNIntegerEdit *lastId = Dienste[size_t(Dienst())].fld_LastId)
      lastId->SetValue(FQuelle->Cfg.LastId);
  }
  // An answer with nothing but known punches counts as none. New punches clear the time, and the
  // quiet period begins anew with the next answer that brings none.
  neue.isEmpty() ? MeldeKeine(zusatz, ohneSeit) : void(ohneSeit = {});
  return int(neue.size());
}

// At most every quarter of an hour.
void TZRSpMonOnlineClientIPForm::MeldeKeine(const QString &geraet, QDateTime &seit)
{
  const QDateTime jetzt = QDateTime::currentDateTime();
  // The first empty answer only starts the clock. If it comes at 10:00, the message is written
  // from 10:15 on, and the next one a quarter of an hour after that.
  if (!seit.isValid())
    seit = jetzt;
  if (seit.secsTo(jetzt) < OhneStempelSecs)
    return;
  WriteMeldung(MLTranslate("Keine Stempel eingefuegt") + geraet, false);
  seit = jetzt;
}
