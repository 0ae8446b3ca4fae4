#include "platform/net/FtpSession.h"

#include "platform/files/Paths.h"

#include <QCryptographicHash>
#include <QFile>
#include <QSslCertificate>
#include <QSslKey>
#include <QUrl>

namespace {
constexpr int AnswerTimeout = 6000;
constexpr int UploadTimeout = 30000; // a slow line is still sending when the last byte has left the program

void AcceptOnly(TTransfer &transfer, const QString &key)
{
  transfer.Set(CURLOPT_SSL_VERIFYPEER, 0L);
  transfer.Set(CURLOPT_SSL_VERIFYHOST, 0L);
  transfer.Set(CURLOPT_PINNEDPUBLICKEY, "sha256//" + key);
}

QSslCertificate ShownCertificate(const TTransfer &transfer)
{
  const QByteArray field = "Cert:";
  curl_certinfo *chain = nullptr;
  if (curl_easy_getinfo(transfer.Handle(), CURLINFO_CERTINFO, &chain) == CURLE_OK && chain->num_of_certs > 0)
    for (const curl_slist *line = chain->certinfo[0]; line; line = line->next)
      if (const QByteArray text = line->data; text.startsWith(field))
        return QSslCertificate(text.mid(field.size()));
  return QSslCertificate();
}

TFtpResult FtpResultOf(CURLcode code)
{
  switch (code) {
  case CURLE_OK:
    return TFtpResult::OK;
  case CURLE_LOGIN_DENIED:
  case CURLE_WEIRD_SERVER_REPLY:
  case CURLE_FTP_WEIRD_PASS_REPLY:
    return TFtpResult::Refused;
  case CURLE_REMOTE_ACCESS_DENIED:
    return TFtpResult::NoFolder;
  case CURLE_USE_SSL_FAILED:
  case CURLE_SSL_CONNECT_ERROR:
    return TFtpResult::NoTls;
  case CURLE_PEER_FAILED_VERIFICATION:
  case CURLE_SSL_PINNEDPUBKEYNOTMATCH:
    return TFtpResult::Untrusted;
  case CURLE_ABORTED_BY_CALLBACK:
    return TFtpResult::Cancelled;
  default:
    return TFtpResult::NoServer;
  }
}
} // namespace

TFtpSession::TFtpSession(const TFtpLogin &login, TTransferWatch watch)
    : FLogin(login),
      FWatch(std::move(watch))
{
  Prepare(FTransfer);
  // With TLS 1.3 the library hangs up on a data connection without reading what the server sent after the handshake,
  // and the end of the file is lost, at times without an error. So it is used only where there is no other way.
  FTransfer.Set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2) | long(CURL_SSLVERSION_MAX_TLSv1_2));
  FTransfer.Set(CURLOPT_USERNAME, login.User);
  FTransfer.Set(CURLOPT_PASSWORD, login.Password);
  const curl_read_callback read = [](char *bytes, size_t size, size_t count, void *file) -> size_t {
    const qint64 got = static_cast<QFile *>(file)->read(bytes, size * count);
    return got < 0 ? CURL_READFUNC_ABORT : got;
  };
  FTransfer.Set(CURLOPT_READFUNCTION, read);
}

// The slash behind the server only separates, so a folder that begins with one counts from the server's root.
QString TFtpSession::Address(const QString &name) const
{
  const QString server = WithoutSlash(QString(FLogin.Server).remove("ftp://", Qt::CaseInsensitive));
  const QString path = WithSlash(QString(FLogin.Folder).replace('\\', '/')) + name;
  return "ftp://" + server + '/' + QString::fromLatin1(QUrl::toPercentEncoding(path, "/"));
}

void TFtpSession::Prepare(TTransfer &transfer) const
{
  transfer.Set(CURLOPT_URL, Address());
  transfer.Set(CURLOPT_NOBODY, 1L);
  transfer.Set(CURLOPT_USE_SSL, long(FLogin.UseTls ? CURLUSESSL_ALL : CURLUSESSL_NONE));
  transfer.Set(CURLOPT_FTPSSLAUTH, long(CURLFTPAUTH_TLS));
}

TFtpResult TFtpSession::EnterFolder(bool create)
{
  if (!IsOneLine(FLogin.User + FLogin.Password))
    return TFtpResult::Refused;
  FTransfer.Set(CURLOPT_UPLOAD, 0L);
  Prepare(FTransfer);
  FTransfer.Set(CURLOPT_FTP_CREATE_MISSING_DIRS, long(create));
  const CURLcode code = FTransfer.Run(AnswerTimeout, FWatch);
  if (code != CURLE_SSL_CONNECT_ERROR)
    return FtpResultOf(code);
  FTransfer.Set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_3));
  return FtpResultOf(FTransfer.Run(AnswerTimeout, FWatch));
}

bool TFtpSession::Upload(const QString &fileName)
{
  QFile file(fileName);
  if (IsForeignLink(fileName) || !file.open(QFile::ReadOnly))
    return false;
  FTransfer.Set(CURLOPT_URL, Address(FolderNameOf(fileName)));
  FTransfer.Set(CURLOPT_NOBODY, 0L);
  FTransfer.Set(CURLOPT_UPLOAD, 1L);
  FTransfer.Set(CURLOPT_READDATA, &file);
  FTransfer.Set(CURLOPT_INFILESIZE_LARGE, curl_off_t(file.size()));
  return FTransfer.Run(UploadTimeout, FWatch) == CURLE_OK;
}

TServerCertificate TFtpSession::ReadCertificate()
{
  TTransfer look;
  Prepare(look);
  AcceptOnly(look, "nobody"); // ends the connection as soon as the certificate is there
  look.Set(CURLOPT_CERTINFO, 1L);
  look.Run(AnswerTimeout, FWatch);
  const QSslCertificate shown = ShownCertificate(look);
  if (shown.isNull())
    return {};
  const auto sha256 = QCryptographicHash::Sha256;
  return {shown.subjectDisplayName(), QString::fromLatin1(shown.digest(sha256).toHex(' ').toUpper()),
          QString::fromLatin1(QCryptographicHash::hash(shown.publicKey().toDer(), sha256).toBase64())};
}

void TFtpSession::Trust(const QString &key)
{
  AcceptOnly(FTransfer, key);
}
