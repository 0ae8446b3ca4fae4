// The organiser looks for updates: a real server with TLS, the real installer and openssl. Only the question for the
// password and apt-get are stand-ins; tests/package/update has the real one.

#include "foundation/controls/VNListbox.h"
#include "kit/MainTest.h"
#include "kit/ServerKit.h"
#include "online/Updates.h"
#include "platform/files/IniFile.h"
#include "platform/grid/Grid.h"
#include "shell/settings/ProgramInfo.h"
#include "shell/transfer/VNHttp.h"

#include <QClipboard>
#include <QScopedValueRollback>
#include <QTcpServer>

namespace {

// Takes the update command through its whole way: fetching the information, comparing dates in the
// dialog, downloading, checking the signature and installing. SetUp makes a signing key, puts
// small scripts in place of pkexec and apt-get, starts the server and publishes a release. Update
// then runs the command with the messages that must come and the steps for its dialog. Downloaded
// and Installed tell from the files left behind how far it got. Tests change the server, the
// release or the scripts between two calls of Update.
const QString Package = "tolvaro_12.2.deb", Later = "1.1.2099";

class WebUpdateTest : public TMainTest, protected TLoopbackServer
{
protected:
  void SetUp() override
  {
    TMainTest::SetUp();
    Start();
    AppCfg->AppInstallVerz = WithSlash(Folder("Program"));
    QFile::copy(SourceFolder() + "/setup/RUDurezed", GetInstallerFile());
    OpenSsl({"genpkey", "-algorithm", "ed25519", "-out", File("Maker", "key")});
    // The public half goes where the program looks for the maker's key, so whatever Release signs
    // with the private half counts as genuine.
    OpenSsl({"pkey", "-in", File("Maker", "key"), "-pubout", "-out", GetMakerKeyFile()});
    // Runs its arguments without asking for a password and passes on their exit code. The quotes
    // keep a path with blanks in one piece.
    Tool("pkexec", "exec \"$@\"");
    // The package is the third argument of the installer's call; its copy is what Installed looks
    // for.
    Tool("apt-get", "cp \"$3\" " + File("Installed", "package"));
    // Tools comes first so that the scripts win over the real programs. The rest of the path is
    // still needed for sh, cp and openssl.
    qputenv("PATH", Folder("Tools").toUtf8() + ':' + SystemPath);

    Certificate = MakeCertificate(Folder("Maker"), "127.0.0.1");
    qputenv("SSL_CERT_FILE", Certificate.toUtf8());
    Serve({Certificate, "0", Folder("Server")});
    Release(Later);
  }
  void TearDown() override
  {
    qputenv("PATH", SystemPath);
    qunsetenv("SSL_CERT_FILE");
    TMainTest::TearDown();
  }

  QString File(const QString &folder, const QString &name) const { return JoinPath(Folder(folder), name); }
  static void OpenSsl(const QStringList &arguments) { EXPECT_EQ(QProcess::execute("openssl", arguments), 0); }
  void Tool(const QString &name, const QString &commands) const
  {
    WriteFileAtomic(File("Tools", name), "#!/bin/sh\n" + commands.toUtf8() + "\n");
    QFile::setPermissions(File("Tools", name), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
  }
  void Serve(const QStringList &arguments)
  {
    TIniFile(AppCfg->GetIniDateiName()).WriteString("Web", "UpdateHost", StartServer(QStringList{"http"} + arguments));
  }
  void Info(const QString &text) const
  {
    WriteFileAtomic(File("Server/lizenzen", "tolvaro12update.vnwu"), text.toUtf8());
  }
  void Release(const QString &date, const QString &address = "/" + Package) const
  {
    const QString package = File("Server", Package);
    WriteFileAtomic(package, "new version");
    // Has to follow the writing of the package, since the signature covers its bytes. Ed25519
    // signs the message itself and not a digest, hence -rawin.
    OpenSsl({"pkeyutl", "-sign", "-inkey", File("Maker", "key"), "-rawin", "-in", package, "-out", package + ".sig"});
    WriteFileAtomic(File("Server", "Handbuch.pdf"), "%PDF");
    // The first handbook has a full address on another host, yet it is expected to arrive from the
    // test's server, so only the path in it counts. The second one has no version, which leaves an
    // empty cell in the list.
    Info("[setup]\ndate=" + date + "\nversion=12.2\nurl=" + address +
         "\nsize=14 MB\n[help1]\ndate=1.6.2024\nversion=12.1\npdf=https://host.example/Handbuch.pdf\npdfsize=1 MB\n"
         "[help2]\ndate=1.6.2024\npdf=/Handbook.pdf\n");
  }

  // Runs the command and, when its dialog opens, the steps and OK. These messages must come.
  using TSteps = std::function<void(QWidget &dialog, TGridView *list)>;
  void Update(const QStringList &messages, const TSteps &steps = {})
  {
    for (const QString &message : messages)
      Script.Expect(message);
    // Run does not return while the dialog is open, so the steps have to come from a timer inside
    // the dialog's own event loop. Other windows, such as a progress box, are passed over until
    // the right one is active.
    QTimer watch;
    QObject::connect(&watch, &QTimer::timeout, [&] {
      const QPointer dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
      if (!dialog || dialog->objectName() != "VNWebUpdateForm")
        return;
      // Stopped before the steps, because they process events themselves and the timer would start
      // them a second time.
      watch.stop();
      dialog->setProperty(ExpectedDialog, true);
      Activate(dialog);
      if (steps)
        steps(*dialog, Control<TGrid>(*dialog, "fld_WU")->ActiveView());
      Click(Control<QWidget>(*dialog, "btn_OK"));
      // After a failure or with nothing selected the dialog stays open, and Run would never
      // return. The pointer is null if the click has already deleted the dialog.
      if (dialog && dialog->isVisible())
        dialog->QDialog::done(0);
    });
    watch.start(1);
    Run("miHilfeUpdate");
    EXPECT_EQ(Script.Failures(), QStringList()) << messages.join('|');
    Script.Clear();
  }

  QStringList Downloaded() const { return QDir(AppCfg->GetAppSettingsSubVerz("Backup")).entryList(QDir::Files); }
  QString Installed() const { return QFile::exists(File("Installed", "package")) ? "new" : "old"; }

  // A slow computer gets its answer, too; a test of a server that gives none takes the real patience.
  const int RealPatience = UpdateInfoTimeoutMs;
  // Has to stand below RealPatience: members are initialised in the order of their declaration,
  // and that one must read the value before it is raised to a minute. The old value returns when
  // the test object is destroyed.
  const QScopedValueRollback<int> Patience{UpdateInfoTimeoutMs, 60'000};
  const QByteArray SystemPath = qgetenv("PATH");
  QString Certificate;
};

TEST_F(WebUpdateTest, ANewerVersionIsInstalledWithOneClick)
{
  Update({"läuft ab dem nächsten Start"}, [](QWidget &dialog, TGridView *list) {
    EXPECT_EQ(ShownTexts(list, "Status"), "Veraltet Veraltet Veraltet");
    EXPECT_EQ(ShownTexts(list, "Version"), "12.2 12.1 ");
    EXPECT_TRUE(list->Value(0, "Sel").toBool() && list->Value(1, "Sel").toBool());
    EXPECT_FALSE(list->Value(2, "Sel").toBool()) << "the handbook of another language";
    TakePicture(dialog, "Updates");
  });
  EXPECT_EQ(Installed(), "new");
  EXPECT_EQ(ReadFileBytes(File("Installed", "package")), "new version");
  EXPECT_EQ(Downloaded(), QStringList({"Handbuch.pdf", Package, Package + ".sig"}));

  Update({"Keine Updates ausgewählt"}, [this](QWidget &dialog, TGridView *list) {
    // The running program is still the old one after the installation, so its row is ticked again
    // and has to be cleared by hand.
    ClickCell(list, 0, "Sel");
    EXPECT_EQ(list->Text(1, "Status"), "OK") << "its date in the folder is the installed one";
    // Another folder without the handbook makes its row outdated again, but does not tick it, or
    // the message about an empty selection would not come.
    Control<QLineEdit>(dialog, "fld_SetupVerz")->setText(Folder("Other"));
    EXPECT_EQ(list->Text(1, "Status"), "Veraltet");
  });
}

TEST_F(WebUpdateTest, TheSameDateAndAnOlderOneAreUpToDate)
{
  for (const QString &date : {QString(ProgramDate), QString("1.1.2020")}) {
    Release(date);
    Update({"Fertig!"}, [&](QWidget &, TGridView *list) {
      EXPECT_EQ(list->Text(0, "Status"), "OK") << date;
      EXPECT_FALSE(list->Value(0, "Sel").toBool()) << date;
    });
    EXPECT_EQ(Downloaded(), QStringList("Handbuch.pdf"));
    // Otherwise the handbook would be up to date in the second round and there would be nothing to
    // download.
    QFile::remove(AppCfg->GetAppSettingsSubVerz("Backup") + "Handbuch.pdf");
  }
  EXPECT_EQ(Installed(), "old");
}

TEST_F(WebUpdateTest, AServerThatDoesNotAnswerAsItShould)
{
  const QString noConnection = "Verbindung zu Brenvold online konnte nicht hergestellt werden.";
  const auto folder = [] { return QDir(AppCfg->GetAppSettingsSubVerz("Cfg")).entryList({"*pdate*"}, QDir::Files); };
  for (const char *damaged :
       {"<html>Willkommen im Hotel</html>", "[setup]\ndate=\nurl=/x.deb", "[setup]\ndate=1.1.2"}) {
    Info(damaged);
    Update({"keine gültigen Update-Informationen"});
  }
  QFile::remove(File("Server/lizenzen", "tolvaro12update.vnwu"));
  Update({"404: Abfrage unbekannt"});
  Serve({Certificate, "60"}); // says nothing
  {
    // The fixture allows a minute for slow computers. Here the program's own limit is what is
    // tested, so it is put back for this block.
    const QScopedValueRollback patience(UpdateInfoTimeoutMs, RealPatience);
    QElapsedTimer time;
    time.start();
    Update({noConnection});
    EXPECT_LT(time.elapsed(), 20'000) << "the patience of other requests";
  }
  // Same address but a certificate that is not in SSL_CERT_FILE, which must end like no connection
  // at all.
  Serve({MakeCertificate(Folder("Stranger"), "127.0.0.1"), "0", Folder("Server")});
  Update({noConnection});
  StopServer();
  Update({noConnection});
  TIniFile(AppCfg->GetIniDateiName()).WriteString("Web", "UpdateHost", "");
  Update({"keine Adresse eingestellt"});
  EXPECT_EQ(folder(), QStringList());
}

TEST_F(WebUpdateTest, ADownloadThatFailsInstallsNothing)
{
  const auto onlyProgram = [](QWidget &, TGridView *list) { ClickCell(list, 1, "Sel"); };
  const QString failed = "Die Datei konnte nicht heruntergeladen werden: ";
  Release(Later, "/missing.deb");
  Update({"404: Abfrage unbekannt", failed + "/missing.deb"}, onlyProgram);
  // The stalled download ends only by this limit, so it is cut to 300 ms.
  const QScopedValueRollback patience(HttpTimeoutMs, 300);
  for (const QString half : {"cut", "stalled"}) { // the server hangs up in the middle, or sends nothing more
    QFile::copy(File("Server", Package), File("Server", half));
    QFile::copy(File("Server", Package + ".sig"), File("Server", half + ".sig"));
    Release(Later, "/" + half);
    Update({"Verbindung zu Brenvold online", failed + "/" + half}, onlyProgram);
  }
  EXPECT_EQ(Downloaded(), QStringList());
  EXPECT_EQ(Installed(), "old");
}

TEST_F(WebUpdateTest, WhatKeepsAVersionFromBeingInstalledIsTold)
{
  const auto onlyProgram = [](QWidget &, TGridView *list) { ClickCell(list, 1, "Sel"); };
  // The signature still belongs to the former content, so the check fails and neither file may
  // remain.
  WriteFileAtomic(File("Server", Package), "bad version");
  Update({"nicht vom Hersteller"}, onlyProgram);
  EXPECT_EQ(Downloaded(), QStringList());
  Release(Later);
  Tool("apt-get", "echo 'E: Packages were downgraded'; exit 100");
  Update({"Allgemeiner Fehler, Code: 100\r\nE: Packages were downgraded"}, onlyProgram);
  Tool("pkexec", "exit 126");
  Update({"Versuchen Sie es nochmal mit Administratorrechten."}, onlyProgram);
  // The files of a genuine package stay after a failed installation, unlike those with a wrong
  // signature.
  EXPECT_EQ(Downloaded(), QStringList({Package, Package + ".sig"}));

  qputenv("PATH", Folder("Empty").toUtf8());
  Update({"Auf diesem Computer fehlt das Paket pkexec."}, onlyProgram);
  // Back before the next step, which has to find sh and the scripts again.
  qputenv("PATH", Folder("Tools").toUtf8() + ':' + SystemPath);
  Tool("sudo", "exec \"$@\"");
  Tool("apt-get", "cp \"$3\" " + File("Installed", "package"));
  EXPECT_EQ(Installed(), "old");
  // Without pkexec the program leaves a command on the clipboard for the user. It is run in a
  // shell as he would do it, and only then is the package installed.
  EXPECT_EQ(QProcess::execute("sh", {"-c", QGuiApplication::clipboard()->text()}), 0);
  EXPECT_EQ(Installed(), "new");

  QFile::remove(GetMakerKeyFile());
  Update({"Schlüssel des Herstellers"}, onlyProgram);
}

TEST_F(WebUpdateTest, OnlyTheCommandAsksTheServer)
{
  QTcpServer server;
  ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
  TIniFile(AppCfg->GetIniDateiName())
      .WriteString("Web", "UpdateHost", "127.0.0.1:" + QString::number(server.serverPort()));
  Start();
  OnNextDialog([](QWidget &dialog) {
    Control<TVNListbox>(dialog, "fld_Language")->setCurrentRow(1);
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  Run("miCfgLanguage");
  EXPECT_EQ(AppCfg->Sprache, English);
  // Lets pending events run, so that a request made by the start or by the change of language
  // would have arrived.
  QTest::qWait(50);
  EXPECT_FALSE(server.hasPendingConnections());
  // This server accepts connections but never answers, so the command ends only when its time is
  // up.
  const QScopedValueRollback patience(UpdateInfoTimeoutMs, RealPatience);
  Update({"Brenvold online could not be reached."});
  EXPECT_TRUE(server.hasPendingConnections());
}
} // namespace
