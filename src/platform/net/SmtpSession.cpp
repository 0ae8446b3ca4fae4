/*
 * Keeps one libcurl transfer for logging in to a mail server and for sending mails. The
 * constructor sets what all runs share: address, security, login and the callback that reads a
 * mail. Connect and Send set only their own options on the same transfer, so they can follow each
 * other on one connection. Connect translates libcurl's code into a TSmtpResult, while Send tells
 * only whether the run succeeded.
 */
#include "platform/net/SmtpSession.h"

#include <QBuffer>
#include <QScopeGuard>
#include <QUrl>
#include <stdexcept>

namespace {
constexpr int ImplicitTlsPort = 465;
constexpr int ConnectTimeout = 20000, SendTimeout = 60000; // servers greet late on purpose, and look into each mail

TSmtpResult SmtpResultOf(CURLcode code)
{
  switch (code) {
  case CURLE_OK:
    return TSmtpResult::OK;
  case CURLE_LOGIN_DENIED:
  case CURLE_REMOTE_ACCESS_DENIED:
  case CURLE_WEIRD_SERVER_REPLY:
    return TSmtpResult::Refused;
  case CURLE_USE_SSL_FAILED:
  case CURLE_SSL_CONNECT_ERROR:
    return TSmtpResult::NoTls;
  case CURLE_PEER_FAILED_VERIFICATION:
    return TSmtpResult::Untrusted;
  case CURLE_ABORTED_BY_CALLBACK:
    return TSmtpResult::Cancelled;
  // Codes not listed above, a timeout's among them, count as an unreachable server.
  default:
    return TSmtpResult::NoServer;
  }
}
} // namespace

// With TLS, port 465 is encrypted from the first byte; another port such as 587 starts plain and
// switches over. Without TLS the port does not matter.
TSmtpSecurity SmtpSecurity(bool useTls, int port)
{
  return !useTls ? TSmtpSecurity::None : port == ImplicitTlsPort ? TSmtpSecurity::Tls : TSmtpSecurity::StartTls;
}

TSmtpSession::TSmtpSession(const TSmtpLogin &login)
{
  QUrl url;
  url.setScheme(login.Security == TSmtpSecurity::Tls ? "smtps" : "smtp");
  url.setHost(login.Server);
  url.setPort(login.Port);
  FTransfer.Set(CURLOPT_URL, url.toString(QUrl::FullyEncoded));
  // CURLUSESSL_ALL lets the run fail, before the password is sent, if the server offers no
  // encryption.
  FTransfer.Set(CURLOPT_USE_SSL, long(login.Security == TSmtpSecurity::None ? CURLUSESSL_NONE : CURLUSESSL_ALL));
  FTransfer.Set(CURLOPT_USERNAME, login.User);
  FTransfer.Set(CURLOPT_PASSWORD, login.Password);
  const curl_read_callback read = [](char *bytes, size_t size, size_t count, void *mail) -> size_t {
    // Gives 0 at the end of the buffer, which tells libcurl that the mail is complete.
    return static_cast<QBuffer *>(mail)->read(bytes, size * count);
  };
  FTransfer.Set(CURLOPT_READFUNCTION, read);
}

TSmtpResult TSmtpSession::Connect(const TTransferWatch &watch)
{
  // Undoes the upload setting of an earlier Send. The run then logs in and sends just a NOOP,
  // which has no effect on the server.
  FTransfer.Set(CURLOPT_UPLOAD, 0L);
  FTransfer.Set(CURLOPT_CUSTOMREQUEST, "NOOP");
  return SmtpResultOf(FTransfer.Run(ConnectTimeout, watch));
}

bool TSmtpSession::Send(const TMail &mail)
{
  if (!mail.From.IsValid() || !mail.To.IsValid())
    throw std::invalid_argument("no e-mail address");
  QBuffer content;
  content.setData(EncodeMail(mail));
  content.open(QIODevice::ReadOnly);
  curl_slist *recipients = curl_slist_append(nullptr, mail.To.Address.toUtf8().constData());
  // libcurl keeps the pointer to the list, not a copy. It is taken out of the transfer before the
  // list is freed, also when something throws.
  const auto release = qScopeGuard([&] {
    FTransfer.Set(CURLOPT_MAIL_RCPT, static_cast<curl_slist *>(nullptr));
    curl_slist_free_all(recipients);
  });
  FTransfer.Set(CURLOPT_MAIL_FROM, mail.From.Address);
  FTransfer.Set(CURLOPT_MAIL_RCPT, recipients);
  FTransfer.Set(CURLOPT_UPLOAD, 1L);
  // The callback reads from this local buffer, which therefore has to outlive the run.
  FTransfer.Set(CURLOPT_READDATA, &content);
  FTransfer.Set(CURLOPT_INFILESIZE_LARGE, curl_off_t(content.size()));
  return FTransfer.Run(SendTimeout, {}) == CURLE_OK;
}
