#pragma once
// One connection to an FTP server, passive and binary. With TLS, commands and data are protected and the server must
// prove who it is before it gets the password.

#include "platform/net/Transfer.h"

struct TFtpLogin {
  QString Server; // "host" or "host:port"
  QString Folder, User, Password;
  bool UseTls = false;
};

struct TServerCertificate {
  QString Name, Fingerprint; // for the user
  QString Key;               // for Trust; empty when the server showed no certificate
};

enum class TFtpResult { OK, Refused, NoFolder, NoServer, NoTls, Untrusted, Cancelled };

class TFtpSession
{
public:
  TFtpSession(const TFtpLogin &login, TTransferWatch watch);

  TFtpResult EnterFolder(bool create = false); // connects and logs in when needed
  bool Upload(const QString &fileName);        // into the folder, under its name
  void Close() { FTransfer.Close(); }
  QString ErrorText() const { return FTransfer.ErrorText; }

  // For a server that is Untrusted: what it shows, and the user's word that the holder of this key is the right one.
  TServerCertificate ReadCertificate();
  void Trust(const QString &key);

private:
  QString Address(const QString &name = {}) const;
  void Prepare(TTransfer &transfer) const;

  const TFtpLogin FLogin;
  const TTransferWatch FWatch;
  TTransfer FTransfer;
};
