#include "chipreading/windows/TolvaZielChipsLesenForm.h"

#include "chipreading/windows/ChipFragen.h"
#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/Style.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/Secrets.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/BaseWorkForm.h"

#include <QApplication>

static const TFormRegistration<TTolvaZielChipsLesenForm> Registration({"TZRZielChipsLesenForm"});
static const TFormRegistration<TTolvaZielChipsLesenIdForm> IdRegistration({"TZRZielChipsLesenIdForm"});

namespace {
constexpr int BlinkMs = 600, FrageMs = 20;
}

// Who types in another window would answer a question that opens now with the rest of it, and Enter.
class TTolvaZielChipsLesenForm::TTippen : public QObject
{
public:
  explicit TTippen(QWidget *form)
      : QObject(form),
        FForm(form)
  {
    qApp->installEventFilter(this);
  }
  bool IsImGang() const
  {
    constexpr int PauseMs = 3000;
    const auto *form = qobject_cast<const TBaseWorkForm *>(QApplication::activeWindow());
    return (form && form->HasEingaben()) || (FLetzteTaste.isValid() && !FLetzteTaste.hasExpired(PauseMs));
  }
  void BeginFrage()
  {
    if (qobject_cast<const TBaseWorkForm *>(QApplication::activeWindow()))
      FFrage.start();
  }
  void EndeFrage() { FFrage.invalidate(); }

private:
  bool eventFilter(QObject *, QEvent *event) override
  {
    const bool isTaste = event->type() == QEvent::KeyPress;
    constexpr int BlickMs = 1000; // until he sees that the question has taken his keys
    if ((isTaste || event->type() == QEvent::ShortcutOverride) && FFrage.isValid() && !FFrage.hasExpired(BlickMs)) {
      event->accept(); // else Escape is a shortcut
      if (isTaste)
        Beep(TBeep::Error);
      return true;
    }
    if (!isTaste)
      return false;
    const QWidget *window = QApplication::activeWindow();
    while (window && window != FForm) // the questions are its own
      window = window->parentWidget();
    if (!window)
      FLetzteTaste.start();
    return false;
  }

  const QWidget *FForm;
  QElapsedTimer FLetzteTaste, FFrage;
};

TTolvaZielChipsLesenForm::TTolvaZielChipsLesenForm(QWidget *owner)
    : TZielLesungForm(owner),
      FTippen(new TTippen(this))
{
  FFragenTimer.setSingleShot(true);
  FFragenTimer.setInterval(FrageMs);
  Connect(&FFragenTimer, &QTimer::timeout, this, &TTolvaZielChipsLesenForm::AskNext);
  Connect(&FBlinkTimer, &QTimer::timeout, this, [this] {
    FIsBlinkOn = !FIsBlinkOn;
    SetLabelColors(lbl_Notfall, FIsBlinkOn ? QColor(Qt::red) : VNColor::Error, FIsBlinkOn ? Qt::white : Qt::black);
  });
}

// --- begin and end

TListe TTolvaZielChipsLesenForm::Art() const
{
  return {5020001, MLText("Chips einlesen")};
}

void TTolvaZielChipsLesenForm::InitReport()
{
  TZielLesungForm::InitReport();
  UseListen({Art()});
  HelpContext = Art().ReportId / 1000;
  BuildNotfall();
  TBuild(BottomPanel).Add(VN(pn_LetzterChip));
  BottomPanel->show();
}

void TTolvaZielChipsLesenForm::BuildCommands(TBuild &menu)
{
  Station.BuildMenu(menu);
}

void TTolvaZielChipsLesenForm::BuildSettings(TBuild &panel)
{
  Schnellw.BuildModus(panel);
  Schnellw.KeepModusInAppCfg();
  Schnellw.BuildFormat(Optionen);
  BuildNetzwerk(panel);
}

void TTolvaZielChipsLesenForm::DoAfterCreate()
{
  Station.Open({.OnCard = [this](const TControlCard &card) { TakeCard(card); },
                .OnError =
                    [this](const QString &text) {
                      WriteZeile(text.simplified(), true);
                      ZeigeStation();
                    },
                .OnChanged =
                    [this] {
                      SetListTitel();
                      ZeigeStation();
                    },
                .OnSettings = [this] { DoRefresh(); },
                .TakesEveryCard = true,
                .OffersAllDevices = true,
                .StartsByItself = true});
  Leser->Vorbereiten();
}

// Runners are not called back because the window was closed. The cards of a client are not in this event.
void TTolvaZielChipsLesenForm::LoadReport()
{
  if (Leser->IsNotfall() || (fld_Server && !fld_Server->IsNull()))
    return;
  const TThrowDBErrors throwing;
  try {
    HoleVorWettkampf(FormEtappe);
    if (FIsGefuellt)
      return UpdateZeilen();
    WriteGespeicherte();
    FIsGefuellt = true;
    WarneVorVergangenem();
    if (const int anzahl = Leser->NurImNotfallLog(); anzahl > 0)
      WriteZeile(MLTranslate("Nur in der Notfall-Log-Datei, bitte mit Log-Dateien einlesen holen") + ": " +
                     QString::number(anzahl),
                 true);
  } catch (const EDatabaseError &error) { // cards are read all the same
    WriteZeile(QString::fromUtf8(error.what()).simplified(), true);
  }
}

// The program opens the last event by itself, and a copy has the date of last year. A demo event, which has its cards,
// is over for long.
void TTolvaZielChipsLesenForm::WarneVorVergangenem()
{
  constexpr int Lange = 60;
  const QDateTime jetzt = QDateTime::currentDateTime();
  const TWettkampfDauer dauer(FormEtappe);
  const bool hatChips = !TWKCursor(Tabelle::Chip[FormEtappe]).IsEmpty();
  if (!dauer.Umfasst(jetzt) && (!hatChips || dauer.Ende.daysTo(jetzt) < Lange))
    WriteZeile(MLTranslate("Dieser Wettkampf war am %1. Ist es der richtige?")
                   .arg(WKDaten->EtappeNzDatum[FormEtappe].toString("dd.MM.yyyy")),
               true);
}

// Who does not look at the small light must not go on by the last runner's green.
void TTolvaZielChipsLesenForm::ZeigeStation()
{
  if (Station.CSActive && !Station.Treiber().IsPortOpen())
    pn_LetzterChip->ZeigeStoerung("Die Verbindung ist unterbrochen. Pruefen Sie das Kabel.");
  else
    pn_LetzterChip->EndeStoerung();
}

// The printer comes last: cards are read while its dialog is open.
void TTolvaZielChipsLesenForm::DoAfterVisible()
{
  if (fld_Server)
    FFruehere = Leser->NichtZugestellt();
  NetzwerkChanged();
  RunGuarded([this] { StartStation(); });
  Schnellw.Start();
}

void TTolvaZielChipsLesenForm::WriteCaption()
{
  QStringList parts{FormCaption, fld_Server && !fld_Server->IsNull() ? QString() : WKDaten->Bez, Station.DeviceName(),
                    WKDaten->IsMTWK() ? WKDaten->EtappeName[FormEtappe] : QString()};
  parts.removeAll(QString());
  setWindowTitle(parts.join(" - "));
}

void TTolvaZielChipsLesenForm::DoCloseQuery(bool &canClose)
{
  TZielLesungForm::DoCloseQuery(canClose);
  if (canClose && FClient && FClient->IsWaiting()) // what the server has not answered is in the emergency log then
    FClient->Close();
  if (canClose && !Leser->NotfallKarten().isEmpty())
    canClose = FrageNeinDlg(this, FormCaption,
                            FClient ? MLText("Es gibt Chips, die nur in der Notfall-Log-Datei stehen.\\\\n"
                                             "Oeffnen Sie dieses Fenster innerhalb eines Tages wieder: Dann werden Sie "
                                             "gefragt, ob sie an den Server gehen sollen.\\\\n"
                                             "Trotzdem schliessen?")
                                    : MLText("Es gibt Chips, die nur in der Notfall-Log-Datei stehen.\\\\n"
                                             "Lesen Sie diese spaeter mit Log-Dateien einlesen ein.\\\\n"
                                             "Trotzdem schliessen?"));
  canClose = Closing = canClose && Schnellw.CloseQuery();
}

void TTolvaZielChipsLesenForm::DoBeforeClose()
{
  FFragenTimer.stop();
  FClient.reset();
  Station.Close();
  Leser.emplace(FormEtappe); // its tables close now, not when the window is deleted
}

// --- a card

void TTolvaZielChipsLesenForm::TakeCard(const TControlCard &card)
{
  const TKarte karte = TKarte::JustRead(card, FormEtappe);
  if (FClient)
    return Senden({karte});
  const TLesung lesung = Leser->Lesen(karte);
  if (lesung.IsSicher())
    Station.SetSignal(card);
  Melden(lesung);
}

TChipAnzeige TTolvaZielChipsLesenForm::Melden(const TLesung &lesung, const TLesung *frage)
{
  UpdateNotfall();
  const TChipAnzeige anzeige = WriteLesung(lesung, frage);
  Zeige(anzeige);
  // Cards that come back from the emergency log bring no slips: their runners have gone.
  if (lesung.WantsSlip() && !(lesung.Karte && lesung.Karte->IsFromLog))
    Schnellw.AddSchnellwListe(lesung.IdNr, FormEtappe);
  const auto isSame = [&](const TLesung &frage) { return frage.IdNr == lesung.IdNr && frage.ChipNr == lesung.ChipNr; };
  const bool isGefragt = lesung.Frage == TLesung::VorWettkampf && std::exchange(FIsVorWettkampfGefragt, true);
  if (lesung.Frage != TLesung::KeineFrage && !isGefragt && std::ranges::none_of(FFragen, isSame))
    FFragen += lesung;
  if (!FFragen.isEmpty())
    FFragenTimer.start();
  return anzeige;
}

void TTolvaZielChipsLesenForm::Zeige(const TChipAnzeige &anzeige)
{
  pn_LetzterChip->Zeige(anzeige);
  if (anzeige.Farbe == TChipAnzeige::Rot)
    Beep(TBeep::Error);
}

// --- questions: asked by a timer, so that the station goes on while one is open

void TTolvaZielChipsLesenForm::AskNext()
{
  const bool hatFruehere = FClient && FClient->IsConnected() && !FFruehere.isEmpty();
  if (FIsAsking || (FFragen.isEmpty() && !hatFruehere) || Leser->IsNotfall())
    return;
  if (QApplication::activeModalWidget() || FTippen->IsImGang() || Station.Treiber().IsWaiting())
    return FFragenTimer.start();
  FTippen->BeginFrage();
  const auto endeFrage = qScopeGuard([tippen = QPointer(FTippen)] {
    if (tippen)
      tippen->EndeFrage();
  });
  if (hatFruehere)
    return FrageNachFrueheren();
  FIsAsking = true;
  const QPointer<QWidget> self(this);
  std::optional<TLesung> antwort;
  const TLesung frage = FFragen.first();
  const bool isVorWettkampf = frage.Frage == TLesung::VorWettkampf;
  bool zaehlt = true;
  const bool isDone = RunGuarded([&] {
    zaehlt = !isVorWettkampf || FrageObZaehlt(this, FormEtappe, frage);
    if (self && zaehlt)
      antwort = Frage(frage);
  });
  if (!self)
    return;
  FIsAsking = false;
  if (isVorWettkampf && zaehlt && !antwort) // the next one asks again
    FIsVorWettkampfGefragt = false;
  if (!isDone) { // the others would fail as well: all wait until a card is stored again
    FFragenTimer.stop();
    return FFragen.move(0, FFragen.size() - 1);
  }
  FFragen.removeFirst();
  FFragenTimer.start();
  if (antwort)
    Melden(*antwort, &frage);
  if (antwort && isVorWettkampf)
    DoRefresh(); // the others who have come meanwhile get theirs, too
}

std::optional<TLesung> TTolvaZielChipsLesenForm::Frage(const TLesung &lesung)
{
  return FrageNachLaeufer(this, FormEtappe, lesung);
}

// --- the emergency mode

void TTolvaZielChipsLesenForm::BuildNotfall()
{
  TBuild row = TBuild(TopPanel).Row();
  row.Add(VN(lbl_Notfall));
  row.Add(VN(btn_NotfallEnde), "Notfall-Modus beenden", "Die Chips aus der Notfall-Log-Datei in den Wettkampf einlesen",
          &TTolvaZielChipsLesenForm::btn_NotfallEndeClick);
  SetLargeFont(lbl_Notfall, 18);
  SetLabelColors(lbl_Notfall, VNColor::Error);
  lbl_Notfall->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
}

void TTolvaZielChipsLesenForm::UpdateNotfall()
{
  const QString aktiv = MLTranslate("Notfall-Modus aktiv");
  TopPanel->setVisible(Leser->IsNotfall());
  if (!Leser->IsNotfall())
    return FBlinkTimer.stop();
  lbl_Notfall->setText(QString("%1 [%2]").arg(aktiv).arg(Leser->NotfallKarten().size()));
  if (FBlinkTimer.isActive())
    return;
  FBlinkTimer.start(BlinkMs);
  WriteZeile(aktiv + ": " + Leser->NotfallGrund.simplified(), true);
  Beep(TBeep::Warning);
}

// The open event may be any, when the cards go to a server.
void TTolvaZielChipsLesenForm::btn_NotfallEndeClick()
{
  if (FIsNotfallDesServers && !FClient)
    return MeldungDlg(this, FormCaption,
                      "Diese Chips gehoeren auf den Server. Geben Sie ihn und sein Passwort wieder ein.\\\\n"
                      "Gibt es ihn nicht mehr, schliessen Sie dieses Fenster. Die Chips bleiben in der "
                      "Notfall-Log-Datei.");
  FocusGrid(); // the button goes, and would leave the keys to a setting
  EndeNotfall();
}

// A card that fails again starts the mode anew, and the others follow it.
void TTolvaZielChipsLesenForm::EndeNotfall()
{
  const TWaitCursor waiting;
  QList<TKarte> karten = Leser->EndeNotfall();
  FIsNotfallDesServers = false;
  UpdateNotfall();
  WriteZeile(MLTranslate("Notfall-Modus beenden"));
  if (FClient) {
    // The window may have been open since the evening before. A night event goes on behind midnight.
    const QDateTime jetzt = QDateTime::currentDateTime(),
                    heute = qMin(jetzt.date().startOfDay(), jetzt.addSecs(-6 * 3600));
    QList<TKarte> heutige;
    for (const TKarte &karte : std::exchange(karten, {}))
      (karte.LeseZeit < heute ? FFruehere : heutige) += karte;
    Senden(heutige);
    FClient->Open();
  }
  while (!karten.isEmpty())
    for (const TLesung &lesung : Leser->LesenAusNotfall(karten))
      Melden(lesung);
  FFragenTimer.start();
}

// --- the network

void TTolvaZielChipsLesenForm::BuildNetzwerk(TBuild &panel)
{
  TBuild netzwerk = panel.Panel("gb_Netzwerk", "Chip Reader Server");
  netzwerk.Add(VN(fld_Server), "Server",
               "Nur wenn die Chips an einen anderen Computer gehen: sein Name oder seine Adresse");
  Optionen.Add(fld_Server, "Network", "Server", QString());
  Connect(fld_Server, &QLineEdit::editingFinished, this, &TTolvaZielChipsLesenForm::NetzwerkChanged);
  BuildPortPasswort(netzwerk, "ChipReaderClient");
}

void TTolvaZielChipsLesenForm::BuildPortPasswort(TBuild &panel, const char *secretName)
{
  FSecretName = secretName;
  panel.Add(VN(fld_Port), "Port");
  fld_Port->SetRange(1, USHRT_MAX);
  Optionen.Add(fld_Port, "Network", "Port", ReaderPort);
  panel.Add(VN(fld_Passwort), "Passwort", "Dasselbe auf dem Server und auf seinen Clients");
  fld_Passwort->setText(ReadSecret(AppCfg->AppSettingsVerz, FSecretName));
  Connect(fld_Port, &QAbstractSpinBox::editingFinished, this, &TTolvaZielChipsLesenForm::NetzwerkChanged);
  Connect(fld_Passwort, &QLineEdit::editingFinished, this, &TTolvaZielChipsLesenForm::NetzwerkChanged);
}

// What is being typed does not count yet. The settings are kept at once: after a crash the cards must not go elsewhere.
void TTolvaZielChipsLesenForm::NetzwerkChanged()
{
  if (!fld_Port || Creating || Closing)
    return;
  const QStringList settings{fld_Server ? fld_Server->text() : QString(), fld_Port->text(), fld_Passwort->text()};
  const QStringList before = std::exchange(FNetzwerk, settings);
  if (settings == before)
    return;
  StartNetzwerk();
  if (!before.isEmpty())
    RunSaving([this] {
      WriteSecret(AppCfg->AppSettingsVerz, FSecretName, fld_Passwort->text());
      WriteSettings();
    });
}

void TTolvaZielChipsLesenForm::StartNetzwerk()
{
  if (FClient)
    FClient->Close();
  FClient.reset();
  const QString server = fld_Server->text().trimmed();
  if (server.isEmpty())
    return;
  if (fld_Passwort->IsNull())
    return WriteMeldung(MLTranslate("Ohne Passwort bleiben die Chips auf diesem Computer"), true);
  FClient = std::make_unique<TReaderClient>(server, fld_Port->Value(), fld_Passwort->text(), WKDaten->ChipSystem == 0);
  FClient->OnLine = [this](const QString &text, bool isError) { WriteMeldung(text, isError); };
  FClient->OnFailed = [this](const TKarte &karte, const QString &grund) { InNotfallLog(karte, grund); };
  FClient->OnConnected = [this] { Verbunden(); };
  FClient->OnStored = [this](const TKarte &karte, const TChipAnzeige &anzeige) {
    if (karte.IsFromLog)
      Leser->Zugestellt({karte});
    else
      Station.SetSignal(karte.Card);
    WriteAnzeige(anzeige, karte.LeseZeit);
    Zeige(anzeige);
  };
  FClient->Open();
}

void TTolvaZielChipsLesenForm::Verbunden()
{
  if (FIsNotfallDesServers)
    EndeNotfall();
  FFragenTimer.start();
}

// Once, for each day. They may be those of a rehearsal, whose runners are in the forest now.
void TTolvaZielChipsLesenForm::FrageNachFrueheren()
{
  const QDate tag = FFruehere.first().LeseZeit.date();
  QList<TKarte> karten;
  for (const TKarte &karte : std::exchange(FFruehere, {}))
    (karte.LeseZeit.date() == tag ? karten : FFruehere) += karte;
  QStringList zeiten;
  for (const TKarte &karte : {karten.first(), karten.last()})
    zeiten += karte.LeseZeit.toString("HH:mm");
  zeiten.removeDuplicates();
  const QPointer<QWidget> self(this);
  const bool sollSenden =
      FrageNeinDlg(this, FormCaption,
                   MLTranslate("Auf diesem Laptop sind noch Chips, die an keinen Server gegangen sind: %1 (%2)\\\\n"
                               "Sollen sie jetzt in den Wettkampf auf dem Server?")
                       .arg(karten.size())
                       .arg(tag.toString("dd.MM. ") + zeiten.join(" - ")));
  if (!self)
    return;
  if (sollSenden && FClient)
    Senden(karten);
  FFragenTimer.start();
}

void TTolvaZielChipsLesenForm::Senden(const QList<TKarte> &karten)
{
  for (const QString &hinweis : Leser->Protokollieren(karten))
    WriteZeile(hinweis, true);
  for (const TKarte &karte : karten)
    if (Leser->IsNotfall())
      InNotfallLog(karte, Leser->NotfallGrund);
    else
      FClient->Send(karte);
}

void TTolvaZielChipsLesenForm::InNotfallLog(const TKarte &karte, const QString &grund)
{
  Leser->NotfallGrund = grund;
  FIsNotfallDesServers |= !Leser->IsNotfall();
  const TLesung lesung = Leser->InNotfallLog(karte);
  if (lesung.IsSicher() && !karte.IsFromLog)
    Station.SetSignal(karte.Card);
  Melden(lesung);
}

// --- with registration

TListe TTolvaZielChipsLesenIdForm::Art() const
{
  return {5030001, MLText("Chips einlesen - Registration")};
}

void TTolvaZielChipsLesenIdForm::StartStation()
{
  WKDaten->CheckChipOptionsStartStempel(FormCaption, FormEtappe);
  TTolvaZielChipsLesenForm::StartStation();
}

std::optional<TLesung> TTolvaZielChipsLesenIdForm::Frage(const TLesung &lesung)
{
  if (lesung.LaeuferIdNr > 0) {
    bool istAnderer = false;
    const auto antwort = FrageNachLaeufer(this, FormEtappe, lesung, &istAnderer);
    if (!istAnderer)
      return antwort;
  }
  TAnmeldung anmeldung;
  anmeldung.KatNr = FLastKatNr;
  if (const TSIControlCard *card = lesung.Karte->Card.SI()) {
    anmeldung.Name = card->Nachname;
    anmeldung.Vorname = card->Vorname;
  }
  const auto antwort = FrageNachAnmeldung(this, FormEtappe, lesung, anmeldung);
  if (antwort)
    FLastKatNr = anmeldung.KatNr;
  return antwort;
}
