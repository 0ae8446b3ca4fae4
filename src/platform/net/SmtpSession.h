#pragma once
// A connection to a mail server. With TLS, password and mails go only to a server that has a valid certificate in its
// own name.

#include "platform/net/Mail.h"
#include "platform/net/Transfer.h"

enum class TSmtpSecurity { None, StartTls, Tls };
TSmtpSecurity SmtpSecurity(bool useTls, int port);

struct TSmtpLogin {
  QString Server;
  int Port = 25;
  TSmtpSecurity Security = TSmtpSecurity::None;
  QString User, Password;
};

enum class TSmtpResult { OK, Refused, NoServer, NoTls, Untrusted, Cancelled };

class TSmtpSession
{
public:
  explicit TSmtpSession(const TSmtpLogin &login);

  TSmtpResult Connect(const TTransferWatch &watch); // and logs in
  // Comes to its end, so that it is known whether the server has the mail. Connects again after a failure.
  bool Send(const TMail &mail); // with valid addresses
  void Close() { FTransfer.Close(); }
  QString ErrorText() const { return FTransfer.Refusal.isEmpty() ? FTransfer.ErrorText : FTransfer.Refusal; }

private:
  TTransfer FTransfer;
};
