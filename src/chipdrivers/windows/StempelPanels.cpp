#include "chipdrivers/windows/StempelPanels.h"

#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNPasswordEdit.h"
#include "foundation/controls/VNSpinEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/IniFile.h"
#include "platform/files/Secrets.h"
#include "platform/windows/Feedback.h"

#include <QLineEdit>

static const char PasswortName[] = "PunchKey"; // one for all windows of this computer

TNetzPanel::TNetzPanel(QWidget *window, TStempelArt art, const char *suffix)
    : FWindow(window),
      FArt(art),
      FSuffix(suffix)
{
}

void TNetzPanel::BuildPort(TBuild &panel)
{
  panel.Add(VN(fld_Port), "Port");
  fld_Port->SetRange(1, USHRT_MAX);
  if (FArt != TStempelArt::Chiffriert)
    return;
  panel.Add(VN(fld_Passwort), "Passwort", "Dasselbe auf dem Server und auf seinen Clients");
  fld_Passwort->setText(ReadSecret(AppCfg->AppSettingsVerz, PasswortName));
}

void TNetzPanel::BuildStatus(TBuild &panel)
{
  panel.Add(VN(fld_ServerStatus), "", "Status der Transfer-Verbindung");
  fld_ServerStatus->SetEllipsis(ekEnd);
}

void TNetzPanel::SetNames(const QList<QWidget *> &controls) const
{
  for (QWidget *control : controls)
    control->setObjectName(control->objectName() + FSuffix);
}

QString TNetzPanel::Passwort() const
{
  return fld_Passwort ? fld_Passwort->text() : QString();
}

// The window goes on without it.
void TNetzPanel::SavePasswort() const
{
  if (fld_Passwort && Passwort() != ReadSecret(AppCfg->AppSettingsVerz, PasswortName))
    RunGuarded([this] { WriteSecret(AppCfg->AppSettingsVerz, PasswortName, Passwort()); });
}

void TNetzPanel::ShowText(const QString &text, bool isGood)
{
  fld_ServerStatus->setText(QTime::currentTime().toString("HH:mm:ss") + ' ' + text);
  fld_ServerStatus->setToolTip(fld_ServerStatus->text());
  QPalette colours = fld_ServerStatus->palette();
  colours.setColor(QPalette::WindowText, isGood ? QColor(0, 128, 0) : QColor(Qt::red));
  fld_ServerStatus->setPalette(colours);
}

// --- sender

TSenderPanel::TSenderPanel(QWidget *window, TStempelArt art, const char *suffix)
    : TNetzPanel(window, art, suffix),
      Sender(art)
{
  Sender.OnStatus = [this](TStempelSender::TStatus status) { ShowStatus(status); };
}

void TSenderPanel::Build(TBuild &panel, const MLText &keiner)
{
  FKeiner = MLTranslate(keiner);
  panel.Add(VN(fld_Servername), "", "Empfaenger auswaehlen");
  fld_Servername->setEditable(true);
  panel.Beside(VN(btn_UpdateServerListe), "", "Serverliste aktualisieren", [this] {
    FillListe(BekannteComputer());
    fld_Servername->showPopup();
  });
  BuildPort(panel);
  BuildStatus(panel);
  panel.Add(VN(btn_Connect), "Verbinden", "Manuell verbinden zum Empfaenger", [this] { btn_ConnectClick(); });
  panel.Beside(VN(btn_DisConnect), "Verbindung trennen", "Verbindung manuell abbrechen", [this] { Sender.Close(); });
  SetNames({fld_Servername, btn_UpdateServerListe, fld_Port, fld_ServerStatus, btn_Connect, btn_DisConnect});

  Connect(fld_Servername, &QComboBox::activated, this, [this] { Apply(); });
  Connect(fld_Servername->lineEdit(), &QLineEdit::editingFinished, this, [this] { Apply(); });
  Connect(fld_Port, &QAbstractSpinBox::editingFinished, this, [this] { Apply(); });
  if (fld_Passwort)
    Connect(fld_Passwort, &QLineEdit::editingFinished, this, [this] { Apply(); });
}

// --- its settings

void TSenderPanel::Read(const QString &iniDateiName)
{
  FIniDateiName = iniDateiName;
  const TIniFile ini(iniDateiName);
  fld_Port->SetValue(ini.ReadInteger("Server", "Port", StempelPort));
  QStringList names;
  for (int i = 0; i < ini.ReadInteger("ServerList", "Count", 0); ++i)
    names += ini.ReadString("ServerList", "Item" + QString::number(i));
  fld_Servername->setCurrentText(ini.ReadString("Server", "Name"));
  FillListe(names);
}

void TSenderPanel::Write(const QString &iniDateiName) const
{
  TIniFile ini(iniDateiName);
  ini.WriteString("Server", "Name", Host());
  ini.WriteInteger("Server", "Port", fld_Port->Value());
  const int count = fld_Servername->count() - 1;
  ini.WriteInteger("ServerList", "Count", count);
  for (int i = 0; i < count; ++i)
    ini.WriteString("ServerList", "Item" + QString::number(i), fld_Servername->itemText(i + 1));
  ini.Save();
}

QString TSenderPanel::Host() const
{
  const QString name = fld_Servername->currentText().trimmed();
  return name == FKeiner ? QString() : name;
}

void TSenderPanel::FillListe(const QStringList &names)
{
  const QString host = Host();
  QStringList items = QStringList{host} + names;
  items.removeAll(QString());
  items.removeDuplicates();
  fld_Servername->clear();
  fld_Servername->addItems(QStringList{FKeiner} + items);
  fld_Servername->setCurrentIndex(host.isEmpty() ? 0 : 1);
}

// After a crash the punches must not go elsewhere.
void TSenderPanel::Apply()
{
  const TStempelZiel ziel{Host(), fld_Port->Value(), Passwort()};
  if (ziel == Sender.Ziel() || FIniDateiName.isEmpty())
    return;
  Sender.SetZiel(ziel);
  SavePasswort();
  RunGuarded([this] { Write(FIniDateiName); });
  if (!IsPortFrei || IsPortFrei())
    Sender.Open();
  else
    ShowText(MLTranslate("Die beiden Winsock-Ports muessen unterschiedlich sein!"), false);
}

bool TSenderPanel::GehtAn(int port) const
{
  return port == fld_Port->Value() && IsDieserComputer(Host());
}

// --- the connection

void TSenderPanel::Start()
{
  Apply();
}

void TSenderPanel::btn_ConnectClick()
{
  if (Host().isEmpty())
    return FehlerDlg(FWindow, "Bitte definieren Sie den Empfaenger fuer den Transfer!");
  if (IsPortFrei && !IsPortFrei())
    return FehlerDlg(FWindow, "Die beiden Winsock-Ports muessen unterschiedlich sein!");
  FIsTest = true;
  Sender.Close();
  Apply();
  Sender.Open();
}

void TSenderPanel::ShowStatus(TStempelSender::TStatus status)
{
  const QString host = Sender.Ziel().Host;
  const QString texts[] = {MLTranslate("Verbindung aktiv") + ' ' + host,
                           MLTranslate("Verbindung unterbrochen") + ' ' + host,
                           host + ": " + MLTranslate("Empfaenger/Port nicht gefunden."),
                           host + ": " + MLTranslate("Das Passwort stimmt nicht")};
  ShowText(texts[status], status == TStempelSender::Verbunden);
  if (status != TStempelSender::Unterbrochen && std::exchange(FIsTest, false) && status != TStempelSender::Verbunden)
    QTimer::singleShot(1, this, Guarded([this, status] { // the sender is at work
                         if (status == TStempelSender::Abgewiesen)
                           return FehlerDlg(FWindow, "Das Passwort stimmt nicht");
                         NetzwerkFehlerDlg(FWindow,
                                           "Empfaenger/Port nicht gefunden.\\\\nUeberpruefen Sie, ob der passende "
                                           "Empfaenger-Prozess auf dem richtigen PC und Port aktiviert ist!");
                       }));
}

// --- receiver

TEmpfaengerPanel::TEmpfaengerPanel(QWidget *window, TStempelArt art, const TEmpfaengerTexte &texte, const char *suffix)
    : TNetzPanel(window, art, suffix),
      Empfaenger(art),
      FTexte(texte)
{
}

void TEmpfaengerPanel::Build(TBuild &panel)
{
  BuildPort(panel);
  BuildStatus(panel);
  panel.Add(VN(btn_Connect), "Starten", "", [this] { btn_ConnectClick(); });
  panel.Beside(VN(btn_DisConnect), "Anhalten", "", [this] { Stop(); });
  SetNames({fld_Port, fld_ServerStatus, btn_Connect, btn_DisConnect});
  Connect(fld_Port, &QAbstractSpinBox::editingFinished, this, [this] { SettingsChanged(); });
  if (fld_Passwort)
    Connect(fld_Passwort, &QLineEdit::editingFinished, this, [this] { SettingsChanged(); });
}

// Who has stopped it starts it himself.
void TEmpfaengerPanel::SettingsChanged()
{
  if (Empfaenger.isListening() && (Empfaenger.serverPort() != fld_Port->Value() || FAktPasswort != Passwort()))
    btn_ConnectClick();
}

void TEmpfaengerPanel::Read(const QString &iniDateiName, const QString &section, int port)
{
  FSection = section;
  FIniDateiName = iniDateiName;
  fld_Port->SetValue(TIniFile(iniDateiName).ReadInteger(section, "Port", port));
}

void TEmpfaengerPanel::Write(const QString &iniDateiName) const
{
  TIniFile ini(iniDateiName);
  ini.WriteInteger(FSection, "Port", fld_Port->Value());
  ini.Save();
}

void TEmpfaengerPanel::Start()
{
  if (const MLText error = TryStart(); !error.isEmpty())
    Empfaenger.OnLine(MLTranslate(error), true);
}

void TEmpfaengerPanel::btn_ConnectClick()
{
  if (const MLText error = TryStart(); !error.isEmpty())
    FehlerDlg(FWindow, error);
}

MLText TEmpfaengerPanel::TryStart()
{
  if (IsPortFrei && !IsPortFrei(fld_Port->Value()))
    return "Die beiden Winsock-Ports muessen unterschiedlich sein!";
  SavePasswort();
  FAktPasswort = Passwort();
  const QString error = Empfaenger.Start(fld_Port->Value(), Passwort());
  ShowStatus(error.isEmpty());
  if (!error.isEmpty()) {
    Beep(TBeep::Warning);
    return FTexte.Fehler;
  }
  Empfaenger.OnLine(MLTranslate("Server %1 wartet an Port %2").arg(OwnAddresses()).arg(fld_Port->Value()), false);
  if (fld_Passwort && fld_Passwort->IsNull())
    Empfaenger.OnLine(MLTranslate("Ohne Passwort kann jeder, der dieses Programm hat, Stempel senden"), true);
  return {};
}

void TEmpfaengerPanel::Stop()
{
  Empfaenger.Stop();
  ShowStatus(false);
}

void TEmpfaengerPanel::ShowStatus(bool isStarted)
{
  ShowText(MLTranslate(isStarted ? FTexte.Gestartet : FTexte.Angehalten), isStarted);
}
