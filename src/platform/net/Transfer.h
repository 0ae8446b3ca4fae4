#pragma once
// What all protocols share: a connection whose work runs on a thread of its own, while the caller's windows go on.

#include <QString>
#include <atomic>
#include <curl/curl.h>
#include <functional>

struct TTransferProgress {
  qint64 Sent = 0, ToSend = 0, Received = 0, ToReceive = 0; // a total of 0 is unknown
};

// Called on the caller's thread many times a second, after pending events ran; false cancels the transfer.
using TTransferWatch = std::function<bool(const TTransferProgress &)>;

class TTransfer
{
public:
  TTransfer();
  ~TTransfer();
  Q_DISABLE_COPY(TTransfer)

  template <class T> void Set(CURLoption option, T value) { curl_easy_setopt(FEasy, option, value); }
  void Set(CURLoption option, const QString &text) { Set(option, text.toUtf8().constData()); }
  CURL *Handle() const { return FEasy; }

  // Ends with CURLE_OPERATION_TIMEDOUT when nothing moved for that long, counted from the connection on, and with
  // CURLE_ABORTED_BY_CALLBACK when cancelled.
  // The connection stays for the next run.
  CURLcode Run(int timeoutMs, const TTransferWatch &watch);
  void Close(); // says goodbye to the server; the next run connects again

  int ConnectTimeoutMs = 0; // where connecting may take longer than an answer: a mobile phone needs seconds

  QByteArray Received; // by the last run
  QString ErrorText;   // of the last run, in the library's words
  QString Refusal;     // in the last run, in the words of a mail server: "550 no such user"

private:
  CURLcode Work(int timeoutMs);
  void Await(const std::function<void()> &work, const TTransferWatch &watch);

  CURL *FEasy;
  CURLM *FMulti = nullptr;
  char FError[CURL_ERROR_SIZE] = {};
  qint64 FAnswerLines = 0;
  std::atomic<qint64> FSent = 0, FToSend = 0, FReceived = 0, FToReceive = 0;
  std::atomic<bool> FCancelled = false;
};

// A line break in a name or key would begin a command or header of its own.
inline bool IsOneLine(const QString &text)
{
  return !text.contains('\r') && !text.contains('\n');
}
