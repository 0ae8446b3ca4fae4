/*
 * Sends one HTTP request through libcurl and turns the outcome into a THttpAnswer. SendHttp builds
 * the header list and the form, sets the options on the caller's connection or on one of its own,
 * runs the transfer and then reads status, headers and body from it. libcurl keeps only pointers
 * to the list, the form and the body, so all three must live until the run is over. A failed run
 * gives an answer with Status 0 and the error text alone.
 */
#include "platform/net/Http.h"

#include "platform/files/TextFile.h"

#include <memory>
#include <stdexcept>

namespace {
using THeaderList = std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>;
using TForm = std::unique_ptr<curl_mime, decltype(&curl_mime_free)>;

THeaderList MakeHeaders(const THttpRequest &request)
{
  THeaderList list(nullptr, curl_slist_free_all);
  const auto add = [&](const QString &line) {
    // A line break would begin another header, so the request is given up before anything is sent.
    if (!IsOneLine(line))
      throw std::invalid_argument("line break in a header");
    list.reset(curl_slist_append(list.release(), line.toUtf8().constData()));
  };
  // "Name;" is a header without a value, "Name:" takes away one of the library's own.
  bool hasType = !request.Form.isEmpty();
  for (const auto &[name, value] : request.Headers) {
    // A blank value needs the "Name;" form, since "Name: " would remove the header. Trimming also
    // makes a lone line break blank; such a value takes the other branch, where add throws.
    add(value.trimmed().isEmpty() && IsOneLine(value) ? name + ';' : name + ": " + value);
    hasType = hasType || name == "Content-Type";
  }
  // Otherwise the library may announce a large body with "Expect: 100-continue" and wait for the
  // server's consent.
  add("Expect:");
  // For a plain body libcurl would claim a URL-encoded form. A real form keeps the library's type,
  // which names the boundary.
  if (!hasType)
    add("Content-Type:");
  return list;
}

TForm MakeForm(const TTransfer &transfer, const QList<THttpFormPart> &parts)
{
  TForm form(curl_mime_init(transfer.Handle()), curl_mime_free);
  for (const THttpFormPart &part : parts) {
    curl_mimepart *added = curl_mime_addpart(form.get());
    curl_mime_name(added, part.Name.toUtf8().constData());
    // The size is passed along, so content with zero bytes in it is taken whole.
    curl_mime_data(added, part.Content.constData(), part.Content.size());
    if (!part.FileName.isEmpty())
      curl_mime_filename(added, part.FileName.toUtf8().constData());
  }
  return form;
}

THttpAnswer AnswerOf(const TTransfer &transfer)
{
  long status = 0, version = 0;
  curl_easy_getinfo(transfer.Handle(), CURLINFO_RESPONSE_CODE, &status);
  curl_easy_getinfo(transfer.Handle(), CURLINFO_HTTP_VERSION, &version);
  THttpAnswer answer{int(status), transfer.Received};
  // The -1 picks the last request of a redirect chain, so headers of earlier stops stay out. Of
  // headers with the same name the last one remains.
  for (curl_header *header = nullptr; (header = curl_easy_nextheader(transfer.Handle(), CURLH_HEADER, -1, header));)
    answer.Headers.insert(QString::fromUtf8(header->name).toLower(), DecodeText(header->value));
  // HTTP/2 and later mark the end of an answer themselves; older versions need a length or chunks
  // for that.
  answer.IsOpenEnded = version < CURL_HTTP_VERSION_2_0 && !answer.Headers.contains("content-length") &&
                       !answer.Headers.contains("transfer-encoding");
  return answer;
}
} // namespace

THttpAnswer SendHttp(const THttpRequest &request, const TTransferWatch &watch, TTransfer *connection)
{
  const THeaderList headers = MakeHeaders(request);
  // Declared before the form, so that the form is freed before the handle it was made with.
  std::optional<TTransfer> own;
  TTransfer &transfer = connection ? *connection : own.emplace();
  const TForm form = MakeForm(transfer, request.Form);
  transfer.Set(CURLOPT_URL, request.Address);
  transfer.Set(CURLOPT_USERAGENT, request.UserAgent);
  transfer.Set(CURLOPT_HTTPHEADER, headers.get());
  transfer.Set(CURLOPT_ACCEPT_ENCODING, "");
  transfer.Set(CURLOPT_FOLLOWLOCATION, long(request.FollowRedirects));
  transfer.Set(CURLOPT_MAXREDIRS, 5L);
  // A request that begins with https: cannot be redirected to plain http.
  transfer.Set(CURLOPT_PROTOCOLS_STR, request.Address.startsWith("https:") ? "https" : "http,https");
  if (!request.Form.isEmpty())
    transfer.Set(CURLOPT_MIMEPOST, form.get());
  else if (request.IsPost) {
    transfer.Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.Body.size()));
    transfer.Set(CURLOPT_POSTFIELDS, request.Body.constData());
  }
  transfer.ConnectTimeoutMs = request.ConnectTimeoutMs;
  if (transfer.Run(request.TimeoutMs, watch) != CURLE_OK)
    return {.ErrorText = transfer.ErrorText};
  return AnswerOf(transfer);
}
