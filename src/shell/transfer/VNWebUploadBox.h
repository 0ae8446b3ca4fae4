#pragma once
// Puts files on a web server by FTP and shows how far it is:
//
//     if (RunDlg<TVNWebServerDefForm>(this, files, server) == mrOk)
//       UploadFiles(this, files, server);

#include "foundation/settings/WebServer.h"
#include "shell/forms/BaseDlgForm.h"

class TFtpSession;
enum class TFtpResult;
struct TTransferProgress;

class TVNWebUploadBox : public TBaseDlgForm
{
  Q_OBJECT
public:
  TVNWebUploadBox(QWidget *owner, const QStringList &files, bool isUpload, const TWebServer &target);
  void Show();
  void UploadAll(); // a failure or the user's cancel shows its message and aborts

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoOK() override {}
  void reject() override { IsAborted = true; }

private:
  void DoConnect(TFtpSession &ftp);
  bool TrustServer(TFtpSession &ftp);
  [[noreturn]] void AbortConnecting(TFtpResult result, const QString &detail);
  void UploadFile(TFtpSession &ftp, const QString &fileName);
  bool ShowProgress(const TTransferProgress &progress);
  void AbortIfCancelled();

  const QStringList UPloadFiles;
  const bool Isupload;
  const TWebServer WebServer;
  bool IsAborted = false;

  TVNLabel *fld_HostDirname;
  TVNProgressbar *pb_Status, *pb_FileStatus;
};

// The box from its first to its last moment.
void UploadFiles(QWidget *owner, const QStringList &files, const TWebServer &target);
