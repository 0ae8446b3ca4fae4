/*
 * Sends report lists to clubs by e-mail through a mail server on the loopback address and checks
 * what each address received. A test with the form needs its clubs before OpenList, which selects
 * them, and the port before FillIn, which enters it. The runner that is added for a club bears the
 * club's number in his name, so the numbers that RunnersIn finds in a received file tell whose
 * results it holds.
 */
#include "entries/WKCursor.h"
#include "kit/ListKit.h"
#include "kit/MainTest.h"
#include "kit/PdfKit.h"
#include "kit/ServerKit.h"
#include "platform/net/SmtpSession.h"
#include "reports/editors/OLRptSendEMailsForm.h"

#include <QTcpServer>

namespace {

class SendEMailsTest : public TMainTest, protected TLoopbackServer
{
protected:
  // The first club added gets 101, the next 102, and so on. Addresses such as a101 and a102 in the
  // tests repeat these numbers, so an address tells which runner to expect.
  static constexpr int FirstClub = 101;
  ~SendEMailsTest() override { qunsetenv("SSL_CERT_FILE"); }

  // Beside those of the demo; each has one runner, who has given up.
  void AddClub(const QStringList &eMails, bool hasRunner = true, const QString &name = "Wart")
  {
    const int clubNr = FirstClub + FClubs.size();
    TWerte werte{{"ClubNr", clubNr}};
    for (int slot = 0; slot < eMails.size(); ++slot)
      werte += TWerte{{QString("AdressIdNr%1").arg(slot + 1),
                       Neu("Adress", {{"Name", name}, {"Vorname", "Eva"}, {"EMail", eMails[slot]}})}};
    Club(QString("Ort%1").arg(clubNr), "OL", werte);
    if (hasRunner)
      Teiln(QString("Otto Laeufer%1").arg(clubNr), 1, clubNr, {{"NCKen1", ncAufgegeben}});
    FClubs += QString::number(clubNr);
  }

  void Serve(const QString &security, const QString &certificateName = "localhost")
  {
    // OpenSSL reads its trusted certificates from SSL_CERT_FILE, so the server counts as genuine
    // as long as its certificate bears the name localhost, which FillIn enters. Port is taken anew
    // from each start, so the form has to be filled in afterwards.
    const QString certificate = MakeCertificate(Folder("Server"), certificateName);
    qputenv("SSL_CERT_FILE", certificate.toUtf8());
    Port = StartServer({"smtp", Folder("Post"), security, certificate}).section(':', 1).toInt();
  }

  void OpenList(const QString &command = "miRptErgClubsOffz")
  {
    Start();
    Run(command);
    List = qobject_cast<TBaseReportForm *>(Forms().last());
    SelectAndRefresh(List, FClubs.join(';'));
  }
  void OpenMail(const char *item = "miSendEMailsPDF")
  {
    OnNextDialog([this](QWidget &dialog) {
      Control<TVNTextEdit>(dialog, "fld_Dateiname")->setText(JoinPath(Folder(), "Läufe"));
      Click(Control<QWidget>(dialog, "btn_OK"));
    });
    Control<QAbstractButton>(*List, item)->clicked();
    Mail = qobject_cast<TOLRptSendEMailsForm *>(Forms().last());
    ASSERT_TRUE(Mail);
  }
  void FillIn()
  {
    Mail->fld_EMailAbsender->setText("OLV \"Süd\", Wien <olv@example.org>");
    Mail->fld_EMailBetreff->setText(Betreff);
    // A line with a lone dot ends a message in SMTP, so this text arrives whole only if the dot is
    // escaped on the way.
    Mail->fld_EMailText->SetText("Grüße\n.\n\nOLV");
    Mail->fld_SMTPServername->setText("localhost");
    Mail->fld_SMTPPort->SetValue(Port);
    Mail->fld_UseSSL->setChecked(true);
    Mail->fld_SMTPUsername->setText("olv");
    Mail->fld_SMTPPassword->setText("geheim");
  }

  QStringList Mails(const QString &address = "*") const { return QDir(Folder("Post")).entryList({address + " *"}); }
  QString Received(const QString &address, const QString &mask) const
  {
    EXPECT_EQ(Mails(address).size(), 1) << address;
    return QDir(JoinPath(Folder("Post"), Mails(address).value(0))).entryInfoList({mask}).value(0).filePath();
  }
  // Keeps order and repeats: a text with Laeufer101 and Laeufer102 gives "101 102", so a runner of
  // another club shows up as an extra number.
  static QString RunnersIn(const QString &text)
  {
    QStringList numbers;
    for (const auto &match : QRegularExpression(R"(Laeufer(\d+))").globalMatch(text))
      numbers += match.captured(1);
    return numbers.join(' ');
  }
  // Asking removes the file, so the next call tells only about the time since this one.
  bool SawPassword() const { return QFile::remove(JoinPath(Folder("Post"), "password")); }

  // Once encoded, this is too long for a single encoded word of a mail header, which may have 75
  // characters at most, so it has to be split and joined again.
  const QString Betreff = "Ergebnisse vom Frühlingslauf über Stock und Stein – schön, daß ihr da wart";
  int Port = 0;
  QPointer<TBaseReportForm> List;
  QPointer<TOLRptSendEMailsForm> Mail;

private:
  QStringList FClubs;
};

TEST_F(SendEMailsTest, EachClubGetsItsOwnFileAndFailuresAreNamed)
{
  AddClub({"a101@example.org", "", "b101@example.org"}, true, "Müller, Dr.");
  AddClub({});
  AddClub({"a103@example.org"}, false);
  AddClub({"nobody@example.org"});
  AddClub({"full@example.org"});
  // Taken as it is, the line break would end the SMTP command and name a second recipient.
  AddClub({"a@example.org>\r\nRCPT TO:<b@example.org"});
  for (int clubNr = 107; clubNr <= 118; ++clubNr)
    AddClub({QString("a%1@example.org").arg(clubNr)}, true, "Wart, \"Sport\"");
  Serve("starttls");
  OpenList();
  OpenMail();
  EXPECT_EQ(Mail->windowTitle(), List->windowTitle() + " - E-Mails verschicken");
  EXPECT_TRUE(Mail->fld_UseSSL->isChecked()); // at the first time
  FillIn();
  TakePicture(*Mail, "EMailsBefore");

  // The second form makes files for clubs 118 and 117 under the same names. The first must still
  // send its own after the second form and the list are closed.
  const QPointer<TOLRptSendEMailsForm> first = Mail;
  SelectAndRefresh(List, "118;117");
  OpenMail(); // other files under the same names
  ASSERT_TRUE(CloseWindow(Mail) && CloseWindow(List));
  Mail = first;
  // 17 addresses have a file: two of club 101, one each of 104 to 106 and twelve of 107 to 118.
  // Those of 104 to 106 fail, so 14 mails arrive.
  Script.Expect("3 von 17");
  Click(Mail->btn_Senden);
  TakePicture(*Mail, "EMailsAfter");
  EXPECT_TRUE(Script.Shown().last().contains("OL Ort104: nobody@example.org")) << Script.Shown().last();
  EXPECT_TRUE(Script.Shown().last().contains("OL Ort105: full@example.org"));
  EXPECT_EQ(LogText(Mail).count("*** "), 4);
  EXPECT_TRUE(LogText(Mail).contains("552 mailbox full"));

  EXPECT_EQ(Mails().size(), 14);
  for (const QString &mail : Mails()) {
    const QString address = mail.section(' ', 0, 0);
    EXPECT_EQ(RunnersIn(PdfPages(Received(address, "Läufe_*.pdf")).join(' ')), address.mid(1, 3));
  }
  EXPECT_EQ(QString::fromUtf8(ReadFileBytes(Received("b101@example.org", "text"))),
            "OLV \"Süd\", Wien|olv@example.org\nEva Müller, Dr.|b101@example.org\n" + Betreff +
                "\nGrüße\r\n.\r\n\r\nOLV");
  EXPECT_TRUE(ReadFileBytes(Received("a107@example.org", "text")).contains("\nEva Wart, \"Sport\"|a107@"));

  OpenList(); // in a new run of the program
  OpenMail();
  EXPECT_EQ(Mail->fld_EMailBetreff->text() + Mail->fld_EMailText->Text(), Betreff + "Grüße\n.\n\nOLV");
  EXPECT_EQ(Mail->fld_SMTPPassword->text(), "geheim");
  // The password comes back in the next form but must not stand readable in the settings file.
  EXPECT_FALSE(ReadFileBytes(AppCfg->GetIniDateiName()).contains("geheim"));
}

TEST_F(SendEMailsTest, EachClubGetsItsPartOfTheStartList)
{
  for (int clubNr = FirstClub; clubNr < FirstClub + 4; ++clubNr) {
    // The fourth club, 104, has no address; the log has to name it, and three mails go out.
    AddClub(clubNr == FirstClub + 3 ? QStringList() : QStringList(QString("a%1@example.org").arg(clubNr)), false);
    Teiln(QString("Otto Laeufer%1").arg(clubNr), 1, clubNr, {{"Start1", ZeitMinute}});
  }
  Serve("starttls");
  OpenList("miRptStlClubs");
  OpenMail();
  FillIn();
  Script.Expect("Protokoll");
  Click(Mail->btn_Senden);
  EXPECT_TRUE(LogText(Mail).contains("Ort104")) << LogText(Mail);
  EXPECT_EQ(Mails().size(), 3);
  for (const QString &mail : Mails())
    EXPECT_EQ(RunnersIn(PdfPages(Received(mail.section(' ', 0, 0), "Läufe_*.pdf")).join(' ')), mail.mid(1, 3));
}

TEST_F(SendEMailsTest, PagesGoZippedLabelsAsTheyAreAndAClubWithoutAFileGetsNothing)
{
  for (const char *address : {"a101@example.org", "a102@example.org", "a103@example.org"})
    AddClub({address});
  Serve("plain");
  OpenList();
  TRptLabelListe &kopf = List->ReportWriter.HeaderLabelListe;
  for (int i = 0; i < kopf.Count(); ++i) // a layout need not have the club's number
    if (kopf[i].FeldId == fidClubNr)
      kopf.Edit(i).FeldId = fidText;
  OpenMail("miSendEMailsHTML");
  FillIn();
  Mail->fld_UseSSL->setChecked(false);
  Mail->spAuswahl->SetSelections("3");
  Script.Expect("Protokoll");
  Click(Mail->btn_Senden);
  TZipFile(Received("a102@example.org", "Läufe_0002.zip"), TZipFile::Read).ExtractAll(Folder("Gelesen"));
  EXPECT_EQ(RunnersIn(ReadFileBytes(JoinPath(Folder("Gelesen"), "Läufe_0002.html"))), "102");
  EXPECT_EQ(Mails().size(), 1);

  TWKCursor("Teiln", {{"Name", "=", "Laeufer102"}}).ChangeAll({{"ClubNr", {}}}); // so his club has no label
  OpenMail("miSendEMailsLabelsPDF");
  Script.Expect("Protokoll");
  Click(Mail->btn_Senden);
  EXPECT_EQ(Mails("a102@example.org").size(), 1) << "only the pages of before";
  EXPECT_EQ(RunnersIn(PdfPages(Received("a103@example.org", "*.pdf")).join(' ')), "103");
  // One is left from the HTML round, to a102; the other two are the labels for a101 and a103.
  EXPECT_EQ(Mails().size(), 3);
}

TEST_F(SendEMailsTest, EntriesAndBillsHoldNothingOfOtherClubsAlsoOverSeveralPages)
{
  for (const char *address : {"a101@example.org", "a102@example.org"})
    AddClub({address});
  // Seventy entries push club 101 over more than one page, so a wrong split of the pages would
  // show up in the file of 102.
  for (int runner = 0; runner < 70; ++runner)
    Teiln("Anna Viele", 1, FirstClub);
  Serve("starttls");
  for (const char *command : {"miMldRptMeldungenClubs", "miMldRptStartgeldClubs"}) {
    OpenList(command);
    OpenMail();
    FillIn();
    Script.Expect("Protokoll");
    Click(Mail->btn_Senden);
    const QStringList first = PdfPages(Received("a101@example.org", "*.pdf"));
    const QString last = PdfPages(Received("a102@example.org", "*.pdf")).join(' ');
    EXPECT_GT(first.size(), 1);
    EXPECT_EQ(RunnersIn(first.join(' ')) + ", " + RunnersIn(last), "101, 102") << command;
    EXPECT_FALSE(last.contains("Viele") || last.contains("Zusammenfassung")) << command;
    // Received wants just one mail for an address, so those of the first command go before the
    // second.
    QDir(Folder("Post")).removeRecursively();
    Folder("Post");
  }
}

TEST_F(SendEMailsTest, NothingGoesToAServerThatIsNotTheRightOne)
{
  AddClub({"a101@example.org"});
  OpenList();
  OpenMail();
  const auto isRefused = [this](const QString &message, const QString &password = "geheim") {
    FillIn();
    Mail->fld_SMTPPassword->setText(password);
    Script.Expect(message);
    Click(Mail->btn_Senden);
    // The right password must not reach any of these servers; only the wrong one, sent to the
    // genuine server, is seen there.
    EXPECT_EQ(SawPassword(), password != "geheim") << message;
    return Mails().isEmpty();
  };
  Serve("starttls", "somebody.example");
  EXPECT_TRUE(isRefused("Zertifikat"));
  Serve("starttls");
  EXPECT_TRUE(isRefused("Mail-Server hat die Anmeldung abgelehnt", "falsch"));
  qunsetenv("SSL_CERT_FILE");
  EXPECT_TRUE(isRefused("Zertifikat"));
  Serve("plain");
  EXPECT_TRUE(isRefused("keine sichere Verbindung"));
  StopServer();
  EXPECT_TRUE(isRefused("Mail-Server nicht gefunden"));
  EXPECT_EQ(LogText(Mail).count("abgebrochen"), 5);
}

TEST_F(SendEMailsTest, ChecksItsInputAndCanBeCancelled)
{
  for (const char *address : {"a101@example.org", "a102@example.org", "a103@example.org"})
    AddClub({address});
  Serve("starttls");
  OpenList();
  OpenMail();
  Click(Mail->btn_Senden);
  FillIn();
  Mail->fld_EMailAbsender->setText("olv.example.org");
  Click(Mail->btn_Senden);
  Mail->tvReportAuswahl->SelectNone();
  Script.Expect("Keine Adresse");
  Click(Mail->btn_Senden);
  EXPECT_EQ(LogText(Mail), "");

  FillIn();
  Mail->tvReportAuswahl->SelectAll();
  const auto cancel = QObject::connect(Mail->Progressbar, &QProgressBar::valueChanged, [this](int value) {
    EXPECT_FALSE(Mail->btn_Senden->isEnabled() || Mail->close());
    // Two mails are out when the value reaches 3, so the cancel keeps the third from going.
    if (value == 3)
      Mail->btn_Cancel->click();
  });
  Script.Expect("abgebrochen");
  Click(Mail->btn_Senden);
  QObject::disconnect(cancel);
  EXPECT_EQ(Mails().size(), 2);
  EXPECT_EQ(Mail->Progressbar->maximum(), 5);

  // Accepts connections but never greets, so the client waits. The cancel comes on connecting and
  // has to end that wait.
  QTcpServer silent;
  for (Port = 9999; Port > 9900 && !silent.listen(QHostAddress::LocalHost, Port);)
    --Port;
  QObject::connect(&silent, &QTcpServer::newConnection, Mail->btn_Cancel, &QAbstractButton::click);
  FillIn();
  Script.Expect("abgebrochen");
  Click(Mail->btn_Senden);
  EXPECT_TRUE(Mail->btn_Senden->isEnabled() && !Mail->btn_Cancel->isEnabled());
}

TEST_F(SendEMailsTest, Port465SpeaksTlsFromTheStart)
{
  Serve("tls");
  // The kind of security is chosen by 465, while the connection goes to Port, where the test
  // server listens.
  TSmtpSession smtp({"localhost", Port, SmtpSecurity(true, 465), "olv", "geheim"});
  ASSERT_EQ(smtp.Connect({}), TSmtpResult::OK);
  // The length is given because the bytes hold a zero. Repeated, they make 2,000,000 bytes of
  // lines that begin with a dot.
  const QByteArray large = QByteArray("\r\n.\0", 4).repeated(500000);
  ASSERT_TRUE(smtp.Send({{{}, "olv@example.org"}, {{}, "a@example.org"}, "Liste", "Text", "a.pdf", large}));
  // Comparing with == in place of EXPECT_EQ keeps a failure from printing both contents.
  EXPECT_TRUE(ReadFileBytes(Received("a@example.org", "a.pdf")) == large);
}

} // namespace
