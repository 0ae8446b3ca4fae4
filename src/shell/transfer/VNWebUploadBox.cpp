/*
 * Sends a list of files to a web server by FTP and shows how far it has come. UploadFiles creates
 * the box and starts UploadAll, which connects, sends one file after the other and closes the
 * connection at the end. The session reports to ShowProgress, whose answer tells it whether to go
 * on; after each longer step AbortIfCancelled turns a cancel into the end of the upload. Questions
 * about the certificate, a missing folder or a failed file are asked in between.
 */
#include "shell/transfer/VNWebUploadBox.h"

#include "foundation/settings/FormIni.h"
#include "platform/files/IniFile.h"
#include "platform/net/FtpSession.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/QuietMessages.h"

#include <QScopeGuard>

namespace {
constexpr int TargetSettings = 10150; // the settings file of the dialog that asks for the target
// The section of that settings file in which the accepted key of each server is kept under the
// server's name.
constexpr char AcceptedKeys[] = "Certificates";
} // namespace

TVNWebUploadBox::TVNWebUploadBox(QWidget *owner, const QStringList &files, bool isUpload, const TWebServer &target)
    : TBaseDlgForm(owner),
      UPloadFiles(files),
      Isupload(isUpload),
      WebServer(target)
{
  setWindowModality(Qt::WindowModal); // the list must not change or close while its files are sent
}

void TVNWebUploadBox::BuildControls(TBuild &page)
{
  setWindowTitle(Isupload ? "Hochladen laeuft ..." : "Herunterladen laeuft ...");
  page.Add(VN(fld_HostDirname));
  page.Add(VN(pb_Status), "URL");
  page.Add(VN(pb_FileStatus), "Datei");
  pb_FileStatus->setMinimumWidth(380);
  pb_FileStatus->SetEllipsis(ekPath);
  fld_HostDirname->SetEllipsis(ekPath);
}

void TVNWebUploadBox::DoInit()
{
  btn_OK->hide();
  btn_Cancel->setText(MLTranslate("Abbruch"));
  const QString folder = WebServer.HostDirname;
  // Puts exactly one slash between server and folder when the folder comes without one; an empty
  // folder shows as "/".
  fld_HostDirname->setText(WebServer.Servername + (folder.startsWith('/') ? folder : '/' + folder));
}

// UploadAll follows in the same call, so the messages are processed here to get the box painted
// before the connection is made.
void TVNWebUploadBox::Show()
{
  show();
  ProcessMessages();
}

void TVNWebUploadBox::UploadAll()
{
  // Two steps more than files, for connecting and closing. With 3 files the range is 0 to 5:
  // connecting is 1, the files are 2 to 4, and closing is 5.
  pb_Status->setRange(0, UPloadFiles.size() + 2);
  pb_Status->setValue(1);
  TFtpSession ftp(
      {WebServer.Servername, WebServer.HostDirname, WebServer.Username, WebServer.PAssword, WebServer.UseSSL},
      [this](const TTransferProgress &progress) { return ShowProgress(progress); });
  // Declared after the session, so it runs while the session still exists, also when DoConnect or
  // a file ends the upload early. Close runs in RunGuarded because an exception that leaves a
  // scope guard ends the program.
  const auto disconnect = qScopeGuard([&] {
    pb_Status->setValue(pb_Status->value() + 1);
    pb_FileStatus->SetStatusText(MLTranslate("+++ Verbindung schliessen"));
    RunGuarded([&] { ftp.Close(); });
  });
  DoConnect(ftp);
  for (int i = 1; i <= UPloadFiles.size(); ++i) {
    pb_Status->setValue(i + 1);
    pb_Status->SetStatusText(QString("%1/%2").arg(i).arg(UPloadFiles.size()));
    UploadFile(ftp, UPloadFiles[i - 1]);
  }
}

// Returns just when the session is in the target folder; each other outcome ends in an abort.
void TVNWebUploadBox::DoConnect(TFtpSession &ftp)
{
  pb_FileStatus->SetStatusText(MLTranslate("+++ Verbindung herstellen"));
  TFtpResult result = ftp.EnterFolder();
  // The second attempt is made once, after the certificate was accepted. If it fails, its own
  // result is handled below.
  if (result == TFtpResult::Untrusted && TrustServer(ftp))
    result = ftp.EnterFolder();
  // Comes before the result is judged, so that a cancel is not reported as a connection error.
  AbortIfCancelled();
  // A missing folder is created for an upload alone, and not without asking. If the user says no,
  // the result stays NoFolder and is reported below.
  if (result == TFtpResult::NoFolder && Isupload &&
      FrageDlg(this, "Ziel-Verzeichnis nicht gefunden", "Soll das Zielverzeichnis jetzt angelegt werden?")) {
    result = ftp.EnterFolder(true);
    AbortIfCancelled();
    if (result != TFtpResult::OK)
      FehlerDlgAbort(this, "Ziel-Verzeichnis konnte nicht angelegt werden");
  }
  if (result != TFtpResult::OK)
    AbortConnecting(result, ftp.ErrorText());
}

// Many hosts of club pages have a certificate of their own making, or one in the name of their provider.
bool TVNWebUploadBox::TrustServer(TFtpSession &ftp)
{
  const TServerCertificate shown = ftp.ReadCertificate();
  // Without a key there is nothing to ask about; the result stays Untrusted and gets the general
  // message in AbortConnecting.
  if (shown.Key.isEmpty())
    return false;
  TIniFile ini(GetFormIniName(TargetSettings));
  // The question is asked once for a server and its key. When the server shows another key, the
  // stored one no longer fits and the user must decide again.
  if (ini.ReadString(AcceptedKeys, WebServer.Servername) != shown.Key) {
    const QString question =
        MLTranslate("Das Zertifikat des Servers %1 ist nicht vertrauenswuerdig.\\\\nAusgestellt fuer: %2\\\\n"
                    "Fingerabdruck (SHA-256): %3\\\\nDiesem Zertifikat trotzdem vertrauen und das Passwort senden?")
            .arg(WebServer.Servername, shown.Name, shown.Fingerprint);
    if (!FrageNeinDlg(this, "Sichere Verbindung (SSL/TLS)", question))
      Abort();
    ini.WriteString(AcceptedKeys, WebServer.Servername, shown.Key);
  }
  // Needed for a key accepted earlier as well, since the session knows nothing of the ini file. It
  // must happen before the next EnterFolder.
  ftp.Trust(shown.Key);
  return true;
}

void TVNWebUploadBox::AbortConnecting(TFtpResult result, const QString &detail)
{
  // The cases have no break: FehlerDlgAbort does not return, or the next message would follow.
  switch (result) {
  case TFtpResult::Refused:
    FehlerDlgAbort(this, MLTranslate("Zugang zum Web-Server verweigert") + "\r\n" +
                             MLTranslate("Bitte pruefen Sie Benutzername und Passwort."));
  case TFtpResult::NoFolder:
    FehlerDlgAbort(this, "Ziel-Verzeichnis nicht gefunden");
  case TFtpResult::NoServer:
    FehlerDlgAbort(this, MLTranslate("Web-Server nicht gefunden") + "\r\n" + detail);
  case TFtpResult::NoTls:
    FehlerDlgAbort(this, MLTranslate("Der Server bietet keine sichere Verbindung an.") + "\r\n" + detail);
  default:
    FehlerDlgAbort(this, MLTranslate("Verbindung ins Internet konnte nicht hergestellt werden") + "\r\n" + detail);
  }
}

void TVNWebUploadBox::UploadFile(TFtpSession &ftp, const QString &fileName)
{
  pb_FileStatus->SetStatusText(fileName);
  const bool isUploaded = ftp.Upload(fileName);
  // Checked before the failure, so that a user who has cancelled is not asked whether to go on
  // with the next file.
  AbortIfCancelled();
  // Yes leaves this file out and goes on with the next; no ends the whole upload.
  if (!isUploaded &&
      !FrageDlg(this, windowTitle(),
                "Die aktuelle Datei konnte nicht hochgeladen werden.\\\\nWeiter mit der naechsten Datei?"))
    Abort();
}

bool TVNWebUploadBox::ShowProgress(const TTransferProgress &progress)
{
  pb_FileStatus->setRange(0, int(progress.ToSend));
  pb_FileStatus->setValue(int(progress.Sent));
  // False makes the session stop the transfer; the message about it comes later, from
  // AbortIfCancelled.
  return !IsAborted;
}

void TVNWebUploadBox::AbortIfCancelled()
{
  if (!IsAborted)
    return;
  MeldungDlg(this, windowTitle(), "Hochladen wurde abgebrochen");
  Abort();
}

void UploadFiles(QWidget *owner, const QStringList &files, const TWebServer &target)
{
  const auto box = CreateDlg<TVNWebUploadBox>(owner, files, true, target);
  // With quiet messages the box stays hidden, but the upload runs through it all the same.
  if (!TQuietMessages::Current)
    box->Show();
  // A normal return means that the list was worked through, not that each file arrived: the user
  // may have chosen to leave some out.
  box->UploadAll();
}
