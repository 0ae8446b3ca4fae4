#pragma once
// A test with all online services on loopback (servers.py services). Every request that is not exactly as a service
// wants it fails the test, and so does a password or key that is found anywhere but in the secrets. The event is 4711
// in each of them.
//
//     Assign(TDienst::Oris);                     // writes the link
//     Trouble("status 500 full");                // the next request; see servers.py
//     OnDialog("OLOrisCfgForm", [](QWidget &dialog) { ... });

#include "kit/ListKit.h"
#include "kit/MainTest.h"
#include "kit/ServerKit.h"
#include "online/WebWK.h"
#include "platform/files/IniFile.h"
#include "shell/main/ZRMainForm.h"

#include <QDirIterator>

inline constexpr char Key[] = "k3y-Tannenzapfen";

inline void Assign(TDienst dienst, TWebWK wk = {}, const QString &key = Key)
{
  wk.IdNr = 4711;
  wk.Bez = "Wald-OL";
  wk.NzDatum = QDate(2026, 5, 9).startOfDay();
  wk.Key = key;
  wk.SportId = 1;
  CreateWebWK(GetWebDienst(dienst));
  WriteWebWK(GetWebDienst(dienst), wk);
}

inline void AssignToAll()
{
  for (const TDienst dienst :
       {TDienst::Eventor, TDienst::Oris, TDienst::OlEvents, TDienst::SICenter, TDienst::OResults})
    Assign(dienst);
}

class TWebTest : public TMainTest, protected TLoopbackServer
{
protected:
  void SetUp() override
  {
    qputenv("TZ", "Europe/Vienna"); // has summer time
    tzset();
    TMainTest::SetUp();
    const QString certificate = MakeCertificate(Folder("Server"), "127.0.0.1"),
                  trusted = JoinPath(Folder("Server"), "trusted.pem");
    OtherName = MakeCertificate(Folder("Server"), "somebody.example");
    Stranger = MakeCertificate(Folder("Server/Stranger"), "127.0.0.1");
    WriteFileAtomic(trusted, ReadFileBytes(certificate) + ReadFileBytes(OtherName));
    qputenv("SSL_CERT_FILE", trusted.toUtf8());
    const QString answers =
        Folder("Server") + ':' + SourceFolder() + "/tests/online/answers:" + SourceFolder() + "/tests/imports/iof";
    const QString host = StartServer({"services", Folder("Server"), answers, certificate});
    SetHosts(host);
    Start<TZRMainForm>();
    for (const TEventorInstall nr : {eviIOF, eviSWE, eviAUS}) {
      AppCfg->EvUsername[nr] = "anna";
      AppCfg->EvPassword[nr] = Key;
    }
    AppCfg->WriteAppCfgEventor();
  }
  void TearDown() override
  {
    HttpTimeoutMs = 180'000;
    EXPECT_EQ(ServerFile("faults"), "");
    qunsetenv("SSL_CERT_FILE");
    Quit();
    EXPECT_EQ(FilesWith(Key), QStringList{"Secrets"});
    TMainTest::TearDown();
  }

  QStringList FilesWith(const QByteArray &text) const
  {
    QStringList files;
    for (QDirIterator file(Folder(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); file.hasNext();)
      if (const QString name = file.next(); !name.startsWith(Folder("Server")) && ReadFileBytes(name).contains(text))
        files += file.fileName();
    return files;
  }

  static void SetHosts(const QString &host)
  {
    TIniFile ini(AppCfg->GetIniDateiName());
    for (const char *key : {"EventorIOFHost", "EventorSverigeHost", "EventorAustraliaHost", "EventorSverigeTestHost",
                            "OrisHost", "OlEventsHost", "SICenterHost", "SICenterTestHost", "OResultsHost"})
      ini.WriteString("Web", key, "https://" + host + "/"); // as somebody copies it
    ini.Save();
  }
  QString ServerFile(const QString &name) const
  {
    const QString file = JoinPath(Folder("Server"), name);
    return QFile::exists(file) ? QString::fromUtf8(ReadFileBytes(file)) : QString();
  }
  void Trouble(const QByteArray &what) const
  {
    WaitUntilTroubleIsTaken();
    WriteFileAtomic(JoinPath(Folder("Server"), "trouble"), what);
  }
  bool IsTroubleTaken() const { return !QFile::exists(JoinPath(Folder("Server"), "trouble")); }
  // A slow server may get to a request when the program has given it up. The next one must not have its trouble.
  void WaitUntilTroubleIsTaken() const
  {
    for (int tries = 0; tries < 6000 && !IsTroubleTaken(); ++tries)
      QThread::msleep(10);
  }

  // When it opens; a box that shows progress may come first.
  static void OnDialog(const QString &name, const std::function<void(QWidget &dialog)> &steps)
  {
    OnNextDialog(steps, name);
  }
  static void Press(const QWidget &dialog, const QString &button) { Click(Control<QWidget>(dialog, button)); }
  static void Type(const QWidget &dialog, const QString &edit, const QString &text)
  {
    Control<QLineEdit>(dialog, edit)->setFocus();
    PressKey(Qt::Key_A, Qt::ControlModifier);
    TypeText(text);
  }
  static QString Text(const QWidget &dialog, const QString &edit) { return Control<QLineEdit>(dialog, edit)->text(); }
  static QString Marks(const QWidget &dialog)
  {
    QStringList marks;
    for (const auto *mark : dialog.findChildren<TVNFehlerHintPanel *>())
      if (mark->isVisible())
        marks += mark->text();
    return marks.join('|');
  }

  // Opens the list and sends it; answers what the service got, in one line.
  QString Upload(const QString &befehl, const std::function<void(TBaseReportForm &list)> &vorher = {})
  {
    Run(befehl);
    auto *list = qobject_cast<TBaseReportForm *>(Forms().value(0));
    if (!list)
      throw std::logic_error("no list");
    if (vorher)
      vorher(*list);
    TakePicture(*list, befehl);
    Script.Expect("Alles ist hochgeladen");
    Click(list->miExport);
    EXPECT_EQ(Script.Failures(), QStringList());
    EXPECT_TRUE(CloseWindow(QPointer(list)));
    const QStringList dateien = QDir(Folder("Server/uploads")).entryList(QDir::Files, QDir::Name);
    const QString datei = JoinPath(Folder("Server/uploads"), dateien.value(dateien.size() - 1));
    const QString xml = ReadTextFile(datei);
    EXPECT_EQ(xml.contains("iofVersion") ? IOFSchemaErrors(datei) : "", "");
    return QString(xml).remove("\r\n");
  }
  // The element of the runner with this name, be it the first or the last.
  static QString Von(const QString &xml, const QString &name, const QString &element)
  {
    for (const QString &teil : xml.split('<' + element + '>'))
      if (teil.contains('>' + name + "</Family>") || teil.contains('>' + name + "</Given>"))
        return teil.section("</" + element + '>', 0, 0);
    return {};
  }
  static QString Werte(const QString &text, const QString &element)
  {
    QStringList werte;
    for (const auto &fund : QRegularExpression("<" + element + "(?: [^>]*)?>([^<]*)<").globalMatch(text))
      werte += fund.captured(1);
    return werte.join(' ');
  }

  QString OtherName, Stranger; // certificates: for another name, and from somebody whom nobody trusts
};
