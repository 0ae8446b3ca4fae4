#include "platform/net/Transfer.h"

#include "platform/windows/Feedback.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QScopeGuard>
#include <QThread>
#include <future>

namespace {
constexpr int PollMs = 10;
constexpr qsizetype MaxAnswer = qsizetype(1) << 30;

CURL *NewHandle()
{
  static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
  CURL *handle = started == CURLE_OK ? curl_easy_init() : nullptr;
  if (!handle)
    throw std::bad_alloc();
  return handle;
}
} // namespace

TTransfer::TTransfer()
    : FEasy(NewHandle())
{
  Set(CURLOPT_ERRORBUFFER, FError);
  Set(CURLOPT_NOSIGNAL, 1L);
  Set(CURLOPT_QUICK_EXIT, 1L); // a cancelled transfer does not wait for a name server
  Set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
  Set(CURLOPT_NOPROGRESS, 0L);
  if (const QString authorities = qEnvironmentVariable("SSL_CERT_FILE"); !authorities.isEmpty())
    Set(CURLOPT_CAINFO, authorities);
  for (const CURLoption data : {CURLOPT_WRITEDATA, CURLOPT_HEADERDATA, CURLOPT_XFERINFODATA})
    Set(data, this);

  const curl_write_callback onData = [](char *bytes, size_t, size_t count, void *self) -> size_t {
    QByteArray &received = static_cast<TTransfer *>(self)->Received;
    received.append(bytes, count);
    return received.size() > MaxAnswer ? 0 : count;
  };
  const curl_write_callback onLine = [](char *line, size_t, size_t count, void *self) {
    auto &transfer = *static_cast<TTransfer *>(self);
    ++transfer.FAnswerLines;
    if (count > 0 && (*line == '4' || *line == '5'))
      transfer.Refusal = QString::fromUtf8(line, count).trimmed();
    return count;
  };
  const curl_xferinfo_callback onProgress = [](void *self, curl_off_t toReceive, curl_off_t received, curl_off_t toSend,
                                               curl_off_t sent) {
    auto &transfer = *static_cast<TTransfer *>(self);
    transfer.FToReceive = toReceive;
    transfer.FReceived = received;
    transfer.FToSend = toSend;
    transfer.FSent = sent;
    return int(transfer.FCancelled);
  };
  Set(CURLOPT_WRITEFUNCTION, onData);
  Set(CURLOPT_HEADERFUNCTION, onLine);
  Set(CURLOPT_XFERINFOFUNCTION, onProgress);
}

TTransfer::~TTransfer()
{
  curl_easy_cleanup(FEasy);
  curl_multi_cleanup(FMulti);
}

CURLcode TTransfer::Run(int timeoutMs, const TTransferWatch &watch)
{
  Received.clear();
  Refusal.clear();
  FError[0] = 0;
  FSent = FToSend = FReceived = FToReceive = 0;
  FCancelled = false;
  Set(CURLOPT_SERVER_RESPONSE_TIMEOUT, long(timeoutMs + 999) / 1000); // where the library waits by itself
  CURLcode result = CURLE_OK;
  Await([&] { result = Work(timeoutMs); }, watch);
  ErrorText = result == CURLE_OK ? QString() : QString::fromUtf8(FError[0] ? FError : curl_easy_strerror(result));
  return result;
}

void TTransfer::Close()
{
  if (FMulti)
    Await([this] { curl_multi_cleanup(std::exchange(FMulti, nullptr)); }, {});
}

void TTransfer::Await(const std::function<void()> &work, const TTransferWatch &watch)
{
  auto worker = std::async(std::launch::async, work);
  const bool hasWindows = !qApp || qApp->thread() == QThread::currentThread();
  const auto cancel = qScopeGuard([this] { FCancelled = true; }); // a watch that throws does not wait for the end
  while (worker.wait_for(std::chrono::milliseconds(PollMs)) != std::future_status::ready) {
    if (hasWindows)
      ProcessMessages();
    if (watch && !watch({FSent, FToSend, FReceived, FToReceive}))
      FCancelled = true;
  }
  worker.get();
}

CURLcode TTransfer::Work(int timeoutMs)
{
  if (!FMulti)
    FMulti = curl_multi_init();
  if (curl_multi_add_handle(FMulti, FEasy) != CURLM_OK)
    return CURLE_FAILED_INIT;
  const auto remove = qScopeGuard([this] { curl_multi_remove_handle(FMulti, FEasy); });
  QElapsedTimer silence;
  const auto isConnected = [this] {
    curl_off_t time = 0;
    return curl_easy_getinfo(FEasy, CURLINFO_PRETRANSFER_TIME_T, &time) == CURLE_OK && time > 0;
  };
  for (qint64 moved = -1; !FCancelled; curl_multi_poll(FMulti, nullptr, 0, PollMs, nullptr)) {
    int count = 0;
    if (curl_multi_perform(FMulti, &count) != CURLM_OK)
      return CURLE_FAILED_INIT;
    if (const CURLMsg *done = curl_multi_info_read(FMulti, &count))
      return done->data.result;
    const bool connected = isConnected();
    if (const qint64 now = FSent + FReceived + FAnswerLines + connected; std::exchange(moved, now) != now)
      silence.start();
    else if (silence.hasExpired(connected ? timeoutMs : std::max(timeoutMs, ConnectTimeoutMs)))
      return CURLE_OPERATION_TIMEDOUT;
  }
  return CURLE_ABORTED_BY_CALLBACK;
}
