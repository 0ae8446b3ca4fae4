/*
 * Mails each club its file from a report to the addresses the user ticks, and logs the run as a
 * report of its own. SetQuellReport collects the files in Post, and FillAdressListe offers up to
 * three addresses for each entry. btn_SendenClick checks and stores the input and then starts the
 * report run: DoBeforeLoad connects, LoadRecord sends one mail per selected row, DoAfterReport
 * closes and sums up. Cancelling only sets EMailsAborted, which is looked at while connecting and
 * before each mail.
 */
#include "reports/editors/OLRptSendEMailsForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/UrWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/FileError.h"
#include "platform/net/SmtpSession.h"

#include <QFileInfo>
#include <QLayout>
#include <QScopedValueRollback>

static const TFormRegistration<TOLRptSendEMailsForm> Registration;

namespace {
// AdressenJeClub matches the club fields AdressIdNr1 to AdressIdNr3 and is also the factor in the
// row numbers, so filling and sending must use the same value.
constexpr int AdressenJeClub = 3, MostNamed = 10, SettingsWidth = 300;
constexpr int ProviderPort = 587; // where providers take the mail of their customers, with TLS only
constexpr QChar Bold(1);

MLText ConnectFehler(TSmtpResult result)
{
  switch (result) {
  case TSmtpResult::Refused:
    return "Der Mail-Server hat die Anmeldung abgelehnt.";
  case TSmtpResult::NoTls:
    return "Der Server bietet keine sichere Verbindung an.";
  case TSmtpResult::Untrusted:
    return "Das Zertifikat des Servers ist nicht vertrauenswuerdig.";
  // Also catches results without a case of their own; ConnectSMTP adds the error text of the
  // session to these.
  default:
    return "Mail-Server nicht gefunden";
  }
}
} // namespace

TOLRptSendEMailsForm::TOLRptSendEMailsForm(QWidget *owner)
    : TBaseReportForm(owner)
{
}

// Defaulted here, where TSmtpSession is a complete type, as the pointer SMTP needs for deleting
// it.
TOLRptSendEMailsForm::~TOLRptSendEMailsForm() = default;

// --- creating

void TOLRptSendEMailsForm::InitReport()
{
  UseListen({{10300001, "EMails verschicken"}});
  HelpContext = 10300;
  UseLogWindow();
  // Opening the form must not start a run, since a run sends mail.
  BuildAtOpening = false;
  // Without a source report Post stays empty, and so does the address list.
  if (const auto *quelle = qobject_cast<TBaseReportForm *>(FormArgument.value<QObject *>()))
    SetQuellReport(*quelle);
  FormArgument.clear();
  UseAuswahl(AdressAuswahl());
  miRefresh->hide();

  TBuild bottom = TBuild(BottomPanel).Row();
  bottom.Container()->layout()->setContentsMargins(6, 6, 6, 6);
  bottom.Add(VN(btn_Senden), "Senden", "EMails versenden", &TOLRptSendEMailsForm::btn_SendenClick);
  bottom.Add(VN(btn_Cancel), "Abbrechen", "", [this] {
    // A mail that is just being sent is finished first. The button is disabled at once to show
    // that the click was taken.
    EMailsAborted = true;
    btn_Cancel->setEnabled(false);
  });
  bottom.Add(VN(Progressbar))->setValue(0);
  BottomPanel->show();
  ReportStatusLine->show();
}

void TOLRptSendEMailsForm::SetQuellReport(const TBaseReportForm &quelle)
{
  const TVNReportWriter &report = quelle.ReportWriter;
  QuellTitel = quelle.windowTitle();
  setWindowIcon(quelle.windowIcon());
  // The files come from the label layout if it lists files to upload, otherwise from the report
  // itself.
  Post = quelle.LabelLayout.UploadFiles.isEmpty() ? CollectClubPost(report, report)
                                                  : CollectClubPost(report, quelle.LabelLayout);
  QuellLayout.IsSpecialFormat = report.IsSpecialFormat;
  QuellLayout.SetReportId(report.ReportId);
  // Read for the subject and text stored with this report, which DoAfterCreate shows and
  // StoreInput writes back.
  QuellLayout.ReadFromFile({}, 0);
}

void TOLRptSendEMailsForm::BuildSettings(TBuild &)
{
  TBuild settings(pnSettings);
  TBuild text = settings.Panel("gb_EMailText", "EMail-Text");
  text.Add(VN(fld_EMailAbsender), "Absender");
  text.Add(VN(fld_EMailBetreff), "Betreff");
  text.Add(VN(fld_EMailText))->setMinimumHeight(170);
  // Lets the Tab key move on to the next field instead of putting a tab into the mail.
  fld_EMailText->setTabChangesFocus(true);
  TBuild login = settings.Panel("gb_Login", "Login-Information");
  login.Add(VN(fld_SMTPServername), "Mail Server (SMTP)");
  login.Add(VN(fld_SMTPPort), "Port")->SetMaxLength(4);
  login.Add(VN(fld_UseSSL), "Sichere Verbindung (SSL/TLS)");
  login.Add(VN(fld_SMTPUsername), "Benutzername");
  login.Add(VN(fld_SMTPPassword), "Passwort");
  spReportLeft->SetSizeLimits(SettingsWidth);
}

void TOLRptSendEMailsForm::DoAfterCreate()
{
  fld_ShowLeftSlider->hide();
  fld_EMailAbsender->setText(AppCfg->LAstSMTPAbsender);
  fld_SMTPServername->setText(AppCfg->LastSMTPServername);
  // An empty server name means that nothing was ever stored. Only then are port 587 and TLS
  // proposed; later a stored port 25 without TLS comes back as it was.
  const bool isErstesMal = AppCfg->LastSMTPServername.isEmpty();
  fld_SMTPPort->SetValue(isErstesMal ? ProviderPort : AppCfg->LastSMTPPort);
  fld_UseSSL->setChecked(isErstesMal || AppCfg->LastSMTPUseSSL);
  fld_SMTPUsername->setText(AppCfg->LAstSMTPUsername);
  fld_SMTPPassword->setText(AppCfg->LastSMTPPassword);
  fld_EMailBetreff->setText(QuellLayout.EMailBetreff);
  fld_EMailText->SetText(QuellLayout.EMailtext.join('\n'));
  EnableForm(true);
}

void TOLRptSendEMailsForm::DoAfterVisible()
{
  spReportLeft->SetOpened(true);
  spAuswahl->SetOpened(true);
  ReportGrid->SetText(
      MLTranslate("Ueberpruefen Sie die Einstellungen und Ihre Auswahl.\\\\nKlicken Sie dann auf Senden!"), fsBold,
      Qt::darkGreen);
  fld_EMailAbsender->setFocus();
}

void TOLRptSendEMailsForm::WriteCaption()
{
  setWindowTitle(QuellTitel.isEmpty() ? FormCaption : QuellTitel + " - " + FormCaption);
}

void TOLRptSendEMailsForm::EnableForm(bool enabled)
{
  TBaseReportForm::EnableForm(enabled);
  btn_Senden->setEnabled(enabled);
  // Cancelling is possible only while the form is locked by a sending run, not by other work that
  // locks it.
  btn_Cancel->setEnabled(!enabled && EMailsSending);
}

// --- the addresses

TAuswahl TOLRptSendEMailsForm::AdressAuswahl()
{
  // RowNr is the key of the selection, so it is what SelectedKeys holds and what LoadRecord gets.
  TAuswahl auswahl{{}, "RowNr"};
  auswahl.Columns = {{"ClubNr", "Clubnr", 60},
                     {"OrtAbk", "Verein", 140},
                     {"EMail", "EMail", 150},
                     {"Name", "Nachname", 90},
                     {"Vorname", "Vorname", 80}};
  auswahl.MemDef = {"EMailMem", {{"RowNr"}, {"IdNr"}, {"ClubNr"}}, {{"", "RowNr", true}}};
  for (const char *field : {"OrtAbk", "EMail", "Name", "Vorname"})
    auswahl.MemDef.Fields += {field, TFieldType::Text, 255};
  auswahl.Fill = [this](TTable &list, TAuswahlDaten &daten) { FillAdressListe(list, daten); };
  auswahl.NameCols = {{"Name", "Vorname"}};
  auswahl.NoDataText = "Keine EMail-Adressen gefunden";
  return auswahl;
}

// A row is a club and a slot, since two clubs can share an address.
void TOLRptSendEMailsForm::FillAdressListe(TTable &list, TAuswahlDaten &daten) const
{
  TTable &club = daten.Table("Club"), &adress = daten.Table("Adress");
  // The number combines the place in Post with the slot: row 7 is Post[2], slot 1, hence field
  // AdressIdNr2. LoadRecord divides by the same 3 to get back to Post[2]. Skipped slots leave
  // gaps, so the numbers must not be taken for positions in the list.
  for (int rowNr = 0; rowNr < Post.size() * AdressenJeClub; ++rowNr) {
    const int clubNr = Post[rowNr / AdressenJeClub].ClubNr;
    // A club that is not found gives 0, which the next test skips like an empty slot.
    const int idNr =
        club.Locate("ClubNr", clubNr) ? club.Int(QString("AdressIdNr%1").arg(rowNr % AdressenJeClub + 1)) : 0;
    if (idNr <= 0 || !adress.Locate("IdNr", idNr) || adress.Str("EMail").trimmed().isEmpty())
      continue;
    list.Append();
    list.Set("RowNr", rowNr);
    list.Set("ClubNr", clubNr);
    list.Set("OrtAbk", GetClubStr(clubNr, club, true));
    for (const char *field : {"IdNr", "Name", "Vorname", "EMail"})
      list.Set(field, adress.Value(field));
    list.Post();
  }
}

// --- sending

void TOLRptSendEMailsForm::EingabePruefen()
{
  if (spAuswahl->SelectedKeys().isEmpty())
    FehlerDlgAbort(this, "Keine Adresse ausgewaehlt");
  // Opened before the checks, so that the marked fields can be seen.
  spReportLeft->SetOpened(true);
  for (QWidget *field :
       std::initializer_list<QWidget *>{fld_EMailAbsender, fld_EMailBetreff, fld_EMailText, fld_SMTPServername,
                                        fld_SMTPPort, fld_SMTPUsername, fld_SMTPPassword})
    CheckFeldEingabe(field);
  // Ends here if a field is empty; only a sender that was filled in is tested for its form.
  AbortOnFehler();
  if (!TMailbox::FromText(fld_EMailAbsender->text()).IsValid())
    AddFeldFehler(fld_EMailAbsender, "Ungueltige EMail-Adresse");
  AbortOnFehler();
}

// Has to run before the report starts, because ConnectSMTP takes the login from AppCfg and
// DoBeforeLoad logs the text from QuellLayout, not from the fields.
void TOLRptSendEMailsForm::StoreInput()
{
  AppCfg->LAstSMTPAbsender = fld_EMailAbsender->text();
  AppCfg->LastSMTPServername = fld_SMTPServername->text().trimmed();
  AppCfg->LastSMTPPort = fld_SMTPPort->Value().toInt();
  AppCfg->LastSMTPUseSSL = fld_UseSSL->isChecked();
  AppCfg->LAstSMTPUsername = fld_SMTPUsername->text();
  AppCfg->LastSMTPPassword = fld_SMTPPassword->text();
  AppCfg->WriteAppCfg();
  QuellLayout.EMailBetreff = fld_EMailBetreff->text();
  QuellLayout.EMailtext = fld_EMailText->Text().split('\n');
  QuellLayout.SaveEMailSettings();
}

void TOLRptSendEMailsForm::btn_SendenClick()
{
  ClearFehler();
  EingabePruefen();
  StoreInput();
  // Must be set before DoRefresh, since EnableForm uses it to unlock the cancel button. It is
  // reset on leaving, also when the run aborts.
  const QScopedValueRollback sending(EMailsSending, true);
  EMailsAborted = false;
  // Cleared before the run, so that a run which ends before DoBeforeLoad leaves AnzGesamt at 0 and
  // ShowOutcome does not show old figures.
  AnzGesamt = AnzVerschickt = 0;
  NichtVerschickt.clear();
  DoRefresh();
}

void TOLRptSendEMailsForm::WriteAbsatz(const QStringList &lines)
{
  for (const QString &line : lines)
    ReportWriter.WriteLog(line.isEmpty() ? " " : line);
  ReportWriter.WriteLog(" ", true);
}

void TOLRptSendEMailsForm::DoBeforeLoad()
{
  AnzGesamt = spAuswahl->SelectedKeys().size();
  // One step for the start, one per address and one for the end. With 5 addresses the range is 0
  // to 7: the bar begins at 1, stands at 6 after the last mail and reaches 7 in ShowOutcome.
  Progressbar->setRange(0, AnzGesamt + 2);
  Progressbar->setValue(1);
  WriteLeer();
  WriteAbsatz({" ", MLTranslate("EMails verschicken Beginn") + ": " + GetNowText()});
  WriteAbsatz({Bold + MLTranslate("Absender"), fld_EMailAbsender->text()});
  WriteAbsatz({Bold + MLTranslate("Betreff"), fld_EMailBetreff->text()});
  WriteAbsatz(QStringList{Bold + MLTranslate("Text")} + QuellLayout.EMailtext);
  if (const QStringList clubs = OhneAdresse(); !clubs.isEmpty())
    WriteAbsatz(QStringList{Bold + MLTranslate("Vereine ohne EMail-Adresse")} + clubs);
  // Connects after the heading is logged, so a failed login is recorded below the sender, subject
  // and text it belongs to.
  ConnectSMTP();
  WriteHint("Verschicke EMails ...");
}

// Names the clubs that have a file but no row in the address list, so that the log shows who gets
// nothing.
QStringList TOLRptSendEMailsForm::OhneAdresse()
{
  QStringList clubs;
  TTable club = Daten()->CreateWKTable("Club");
  OpenDBTable(club);
  for (const TClubPost &post : std::as_const(Post))
    if (!spAuswahl->AuswDB.Locate("ClubNr", post.ClubNr))
      clubs += GetClubStr(post.ClubNr, club, true);
  return clubs;
}

void TOLRptSendEMailsForm::ConnectSMTP()
{
  WriteHint("+++ Verbindung herstellen");
  SMTP = std::make_unique<TSmtpSession>(TSmtpLogin{AppCfg->LastSMTPServername, AppCfg->LastSMTPPort,
                                                   SmtpSecurity(AppCfg->LastSMTPUseSSL, AppCfg->LastSMTPPort),
                                                   AppCfg->LAstSMTPUsername, AppCfg->LastSMTPPassword});
  // The callback returns false once the user cancels, which ends the attempt to connect.
  const TSmtpResult result = SMTP->Connect([this](const TTransferProgress &) { return !EMailsAborted; });
  // Asked before the result, so that cancelling is not reported as a server that was not found.
  if (EMailsAborted)
    Abort();
  if (result == TSmtpResult::OK)
    return;
  const QString fehler = MLTranslate(ConnectFehler(result));
  WriteAbsatz({"*** " + fehler});
  // A refused login is a matter of user name and password, so that advice replaces the text of the
  // session.
  const bool isRefused = result == TSmtpResult::Refused;
  FehlerDlgAbort(this,
                 fehler + "\r\n" +
                     (isRefused ? MLTranslate("Bitte pruefen Sie Benutzername und Passwort.") : SMTP->ErrorText()));
}

void TOLRptSendEMailsForm::LoadRecord(int rowNr)
{
  // Stops between two mails; those already sent stay counted, and DoAfterReport still sums up.
  if (EMailsAborted)
    Abort();
  TTable &adresse = spAuswahl->AuswDB;
  if (!adresse.Locate("RowNr", rowNr))
    return;
  const TClubPost &post = Post[rowNr / AdressenJeClub];
  const QString empfaenger = adresse.Str("OrtAbk") + ": " + adresse.Str("EMail");
  // Counted before sending, so a mail that fails moves the bar as well.
  Progressbar->setValue(Progressbar->value() + 1);
  Zeile(1)
      .Set(fidClubNr, post.ClubNr)
      .Set(fidVerein, adresse.Str("OrtAbk"))
      .Set(fidAdrVorname, adresse.Str("Vorname"))
      .Set(fidAdrNachname, adresse.Str("Name"))
      .Set(fidEMail, adresse.Str("EMail"))
      .Set(fidText, QFileInfo(post.FileName).fileName())
      .WriteOnline(adresse.Int("IdNr"));
  // A failure is noted and the run goes on with the next address. Each mail tried lands in exactly
  // one of AnzVerschickt and NichtVerschickt, which ShowOutcome adds up.
  if (const QString fehler = SendEMail(adresse, post); fehler.isEmpty())
    ++AnzVerschickt;
  else {
    NichtVerschickt += empfaenger;
    ReportWriter.WriteLog("*** " + MLTranslate("EMail konnte nicht versandt werden") + ": " + fehler, true);
  }
}

// Returns an empty text on success and the reason otherwise. A file that cannot be read becomes
// such a reason too, so it costs one mail and not the whole run.
QString TOLRptSendEMailsForm::SendEMail(const TTable &adresse, const TClubPost &post)
{
  const TMailbox to{GetLayoutName(adresse, NameLayout()), adresse.Str("EMail").trimmed()};
  Progressbar->SetStatusText(to.Name + " <" + to.Address + '>');
  // Both tests come before packing, so no file is read for a mail that cannot go out.
  if (post.FileName.isEmpty())
    return MLTranslate("Datei nicht gefunden");
  if (!to.IsValid())
    return MLTranslate("Ungueltige EMail-Adresse");
  try {
    const TClubPost packed = PackForMail(post);
    const bool isSent = SMTP->Send({TMailbox::FromText(fld_EMailAbsender->text()), to, fld_EMailBetreff->text(),
                                    fld_EMailText->Text(), QFileInfo(packed.FileName).fileName(), packed.Content});
    return isSent ? QString() : SMTP->ErrorText();
  } catch (const EFileError &error) {
    return error.Message;
  }
}

void TOLRptSendEMailsForm::DoAfterReport()
{
  btn_Cancel->setEnabled(false);
  if (SMTP) {
    WriteHint("+++ Verbindung schliessen");
    // Takes the session out of the member before closing it, so SMTP is null from then on and the
    // session is deleted at the end of the statement.
    std::exchange(SMTP, nullptr)->Close();
  }
  WriteAbsatz({" ", MLTranslate("EMails verschicken Ende") + ": " + GetNowText()});
  Progressbar->SetStatusText({});
  WriteHint({});
  ShowOutcome();
}

void TOLRptSendEMailsForm::ShowOutcome()
{
  // Fewer mails tried than selected means that the run stopped early: with 5 selected, 2 sent and
  // 1 failed, 3 is below 5. The dialog appears only if the user cancelled; a failed connection has
  // already shown its own.
  if (AnzGesamt == 0 || AnzVerschickt + NichtVerschickt.size() < AnzGesamt) {
    WriteAbsatz({"*** " + MLTranslate("EMails verschicken wurde abgebrochen")});
    if (EMailsAborted)
      MeldungDlg(this, windowTitle(), "EMails verschicken wurde abgebrochen");
    return;
  }
  Progressbar->setValue(Progressbar->maximum());
  const MLText reminder = "Vergessen Sie nicht, das Protokoll ueber diese Aktion zu drucken!";
  if (NichtVerschickt.isEmpty())
    return MeldungDlg(this, "EMails wurden verschickt", reminder);
  QStringList lines{
      MLTranslate("%1 von %2 EMails konnten nicht versandt werden:").arg(NichtVerschickt.size()).arg(AnzGesamt)};
  // The log names every address that failed, while the dialog stops at ten: with 12 failures it
  // shows ten and "...".
  WriteAbsatz(QStringList{"*** " + lines[0]} + NichtVerschickt);
  lines += NichtVerschickt.mid(0, MostNamed);
  if (NichtVerschickt.size() > MostNamed)
    lines += "...";
  FehlerDlgCaption(this, windowTitle(), lines.join("\r\n") + "\r\n\r\n" + MLTranslate(reminder));
}
