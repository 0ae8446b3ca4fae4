/*
 * Uploads two files to a loopback FTP server and compares what arrives in the Site folder. Upload
 * runs the real function under a guard, so an error shows as a message and a false result. The
 * messages and answers a case expects must be queued in Script before the call, in the order in
 * which they will come. The last case needs no server and checks the dialog that offers a
 * remembered password.
 */
#include "TransferTest.h"

#include "shell/transfer/VNWebServerDefForm.h"
#include "shell/transfer/VNWebUploadBox.h"

#include <QScopedValueRollback>
#include <QTcpServer>

class UploadTest : public TTransferTest
{
protected:
  bool Upload()
  {
    return RunGuarded([this] { UploadFiles(nullptr, Files, Target); });
  }
  int TakePasswords() // that the server got since the last call; it tells before it answers
  {
    Server.waitForReadyRead(1);
    return Server.readAll().count("password");
  }
  QByteArray Uploaded(const QString &name) const
  {
    const QString file = JoinPath(Folder("Site"), name);
    // The word tells a file that never arrived from one that arrived empty.
    return QFile::exists(file) ? ReadFileBytes(file) : "missing";
  }

  // The length is given because the literal holds a zero byte, at which it would otherwise end.
  // Line ends and zeros, 400000 bytes in all, would show a transfer that treats the file as text.
  // Declared before Files, which writes it.
  const QByteArray Binary = QByteArray("\r\n\0\n", 4).repeated(100000);
  QStringList Files{LocalFile("index.html", "<p>"), LocalFile("Läufer #1.pdf", Binary)};
  TWebServer Target = [] {
    TWebServer target;
    target.HostDirname = "/";
    target.Username = "olv";
    target.PAssword = "geheim";
    return target;
  }();
};

TEST_F(UploadTest, CreatesTheFolderOnRequestAndSendsEveryByteInOneSession)
{
  Target.Servername = StartServer({"ftp", Folder("Site")});
  Target.HostDirname = "/ol/2026 Mai";
  Script.Expect("jetzt angelegt", mrNo).Expect("Ziel-Verzeichnis nicht gefunden");
  EXPECT_FALSE(Upload());
  Script.Expect("jetzt angelegt", mrYes);
  EXPECT_TRUE(Upload());
  EXPECT_EQ(Uploaded("ol/2026 Mai/index.html"), "<p>");
  EXPECT_TRUE(Uploaded("ol/2026 Mai/Läufer #1.pdf") == Binary);

  // Drops the logins of the uploads before, so that the count below covers one upload: two files,
  // one password.
  TakePasswords();
  Target.HostDirname = "ol";
  EXPECT_TRUE(Upload());
  EXPECT_EQ(Uploaded("ol/index.html"), "<p>");
  EXPECT_EQ(TakePasswords(), 1);
}

TEST_F(UploadTest, SaysWhatIsWrong)
{
  Target.Servername = StartServer({"ftp", Folder("Site")});
  const auto fails = [this](const QString &message, const std::function<void()> &change) {
    // Puts the target back after each failure, so that every change starts from a working one.
    const QScopedValueRollback sound(Target);
    change();
    Script.Expect(message);
    EXPECT_FALSE(Upload()) << message;
  };
  fails("Zugang zum Web-Server verweigert", [this] { Target.PAssword = "falsch"; });
  // The line break would smuggle a second command to the server, so the password is refused like a
  // wrong one.
  fails("Zugang zum Web-Server verweigert", [this] { Target.PAssword = "geheim\r\nMKD x"; });
  fails("keine sichere Verbindung", [this] { Target.UseSSL = true; });
  WriteFileAtomic(JoinPath(Folder("Site"), "file"), "");
  // Queued before the message that fails adds, since the question comes first. A file has the name
  // of the wanted folder, so it cannot be created.
  Script.Expect("jetzt angelegt", mrYes);
  fails("konnte nicht angelegt werden", [this] { Target.HostDirname = "/file"; });
  fails("Web-Server nicht gefunden", [this] { StopServer(); });
  EXPECT_EQ(Uploaded("index.html"), "missing");
}

TEST_F(UploadTest, AsksAfterAFileThatFailed)
{
  Target.Servername = StartServer({"ftp", Folder("Site")});
  // Makes a folder with the name of the first file, so that this file cannot be stored. After a No
  // the second file is not sent; after a Yes it is, and the upload counts as done.
  Folder("Site/index.html");
  Script.Expect("Weiter mit der naechsten", mrNo);
  EXPECT_FALSE(Upload());
  EXPECT_EQ(Uploaded("Läufer #1.pdf"), "missing");
  Script.Expect("Weiter mit der naechsten", mrYes);
  EXPECT_TRUE(Upload());
  EXPECT_TRUE(Uploaded("Läufer #1.pdf") == Binary);
}

TEST_F(UploadTest, AnUnknownCertificateGetsThePasswordOnlyAfterAYesThatHoldsForItAlone)
{
  Target.Servername = StartServer({"ftp", Folder("Site"), NewCertificate(), QString::number(FreePort())});
  Target.UseSSL = true;
  Script.Expect("somebody.example", mrNo);
  EXPECT_FALSE(Upload());
  EXPECT_EQ(TakePasswords(), 0);

  Script.Expect("nicht vertrauenswuerdig", mrYes);
  EXPECT_TRUE(Upload());
  EXPECT_TRUE(Uploaded("Läufer #1.pdf") == Binary); // the server takes nothing without TLS
  // Nothing is queued in Script: the Yes still holds for this certificate.
  EXPECT_TRUE(Upload());

  const QString address = Target.Servername;
  // The same address with another certificate. The port was fixed at the start to make this
  // possible, and the question has to come again.
  EXPECT_EQ(StartServer({"ftp", Folder("Site"), NewCertificate(), address.section(':', 1)}), address);
  Script.Expect("nicht vertrauenswuerdig", mrNo);
  EXPECT_FALSE(Upload());
}

TEST_F(UploadTest, AServerThatSaysNothingIsGivenUpOrCancelled)
{
  QTcpServer mute;
  ASSERT_TRUE(mute.listen(QHostAddress::LocalHost));
  Target.Servername = QString("127.0.0.1:%1").arg(mute.serverPort());
  Script.Expect("Web-Server nicht gefunden");
  EXPECT_FALSE(Upload());

  // Connected only now, as the first upload had to give up by itself; the second is cancelled as
  // soon as its connection arrives.
  QObject::connect(&mute, &QTcpServer::newConnection,
                   [] { Click(Control<QWidget>(*QApplication::activeModalWidget(), "btn_Cancel")); });
  Script.Expect("Hochladen wurde abgebrochen");
  EXPECT_FALSE(Upload());
}

TEST_F(UploadTest, TheLastPasswordIsOfferedForItsOwnServerAndUserOnly)
{
  Target.Servername = "olv.example";
  Target.UseSSL = true;
  OnNextDialog([](QWidget &dialog) { Click(Control<QWidget>(dialog, "btn_OK")); });
  ASSERT_EQ(RunDlg<TVNWebServerDefForm>(nullptr, Files, Target), mrOk);

  // An empty server or user fits the remembered one, and case does not matter in the server name.
  // Another server or another user gets neither the password nor the tick for SSL.
  for (const auto &[server, user, password] : QList<std::array<QString, 3>>{
           {"", "", "geheim"}, {"OLV.example", "olv", "geheim"}, {"other.example", "", ""}, {"", "anna", ""}}) {
    TWebServer target;
    target.Servername = server;
    target.Username = user;
    const auto dialog = CreateDlg<TVNWebServerDefForm>(nullptr, Files, target);
    EXPECT_EQ(Control<QLineEdit>(*dialog, "fld_Password")->text(), password) << server << user;
    EXPECT_EQ(Control<QAbstractButton>(*dialog, "fld_UseSSL")->isChecked(), !password.isEmpty());
  }
}
