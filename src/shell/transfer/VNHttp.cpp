/*
 * Carries out a THttpCall: checks its files, builds the request for its kind of service, sends it
 * and turns the answer into a result code, a text and perhaps a file. DoRequest does this with a
 * progress display, SendSilently without one; both share Send, which turns exceptions into
 * results. The call is input and output at once: its Text brings JSON and returns the error, and
 * its DownFilename may change. CheckHttpResult then tells the user what the code means.
 */
#include "shell/transfer/VNHttp.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/FileError.h"
#include "platform/files/Paths.h"
#include "platform/net/Http.h"
#include "shell/transfer/HttpProgress.h"

#include <QFileInfo>
#include <system_error>

namespace {
constexpr int ConnectTimeout = 20000;

// Finds what can be known to fail before a connection is made: the file to send for a POST, the
// target folder for a GET. An empty answer means that the request may start.
QString MissingFileText(const THttpCall &call)
{
  if (!call.DoGet && !call.UpFilename.isEmpty() && !QFileInfo::exists(call.UpFilename))
    return MLTranslate("Datei konnte nicht geoeffnet werden:") + " " + call.UpFilename;
  if (const QString folder = QFileInfo(call.DownFilename).path();
      call.DoGet && !call.DownFilename.isEmpty() && !FolderExists(folder))
    return MLTranslate("Ordner nicht gefunden") + ": " + folder;
  return {};
}

QList<std::pair<QString, QString>> HeadersOf(const THttpCall &call)
{
  const std::pair<QString, QString> bearer{"Authorization", "Bearer " + call.Key};
  switch (call.Kind) {
  case hkSICenterPunches:
    return {{"apikey", call.Key}, {"Accept", "text/csv"}};
  case hkSICenter:
    return {bearer, {"Content-Type", "application/xml;charset=UTF-8"}, {"X-Content-Format", "iofxml30"}};
  case hkOlEvents:
    return {bearer};
  case hkOResults:
    return {{"Accept", call.DoGet ? "text/csv" : "text/xml"}};
  case hkOResultsPunches:
    if (!call.DoGet)
      return {{"Content-Type", "application/json;charset=UTF-8"}};
    // Fetching punches uses the same user and key headers as the kinds that have no case of their
    // own.
    [[fallthrough]];
  default:
    return {{"Username", call.User}, {"Password", call.Key}};
  }
}

THttpRequest RequestOf(const THttpCall &call, const QString &json)
{
  THttpRequest request{.Address = (call.UseHttps ? "https://" : "http://") +
                                  JoinPath(call.Host, call.Path), // the path may come from elsewhere, the host may not
                       .UserAgent = call.UserAgent,
                       .Headers = HeadersOf(call),
                       .IsPost = !call.DoGet,
                       .FollowRedirects = call.DoGet && call.Key.trimmed().isEmpty(), // a key is for this host alone
                       .TimeoutMs = call.IsUpdateInfo ? UpdateInfoTimeoutMs : HttpTimeoutMs,
                       .ConnectTimeoutMs = call.IsUpdateInfo ? UpdateInfoTimeoutMs : ConnectTimeout};
  // A GET has no body, so an UpFilename is not read for it.
  if (call.DoGet)
    return request;
  const QByteArray file = call.UpFilename.isEmpty() ? QByteArray() : ReadFileBytes(call.UpFilename);
  // This kind sends its key as a form field beside the file, which is why HeadersOf gives it no
  // key. The others send the plain bytes of the file, or for hkOResultsPunches the JSON.
  if (call.Kind == hkOResults)
    request.Form = {{"apiKey", call.Key.toUtf8()}, {"file", file, FolderNameOf(call.UpFilename)}};
  else
    request.Body = call.Kind == hkOResultsPunches ? json.toUtf8() : file;
  return request;
}

bool SaveAnswer(THttpCall &call, const THttpAnswer &answer)
{
  if (call.DownFilename.isEmpty())
    return true;
  // The error page of a GET goes beside the wanted file, "list.csv" to "list.Error.html", so a
  // good older file is not overwritten. The caller sees the new name in the call. For a POST the
  // answer keeps the given name, whatever its status.
  if (const QFileInfo file(call.DownFilename); call.DoGet && !IsHttpStatusOK(answer.Status))
    call.DownFilename = JoinPath(file.path(), file.completeBaseName() + ".Error.html");
  try {
    WriteFileAtomic(call.DownFilename, answer.Body);
    return true;
  } catch (const EFileError &error) {
    call.Text = error.Message;
    return false;
  }
}

// The order of the checks decides the result: no status at all, then an empty answer, then a
// failed save, and last the status itself.
int TakeAnswer(THttpCall &call, const THttpAnswer &answer)
{
  call.Text = answer.ErrorText;
  call.IsOpenEnded = answer.IsOpenEnded;
  if (answer.Status == 0)
    return hrFailed;
  const bool isOK = IsHttpStatusOK(answer.Status);
  // Tested before saving, so that an empty answer does not replace an existing file.
  if (call.DoGet && isOK && answer.Body.isEmpty())
    return hrEmpty;
  if (!SaveAnswer(call, answer))
    return hrNotSaved;
  // For these two statuses the service explains the refusal in a header, which takes the place of
  // the general text.
  if (call.Kind == hkEventor && (answer.Status == 400 || answer.Status == 422))
    call.Text = answer.Headers.value("error-message");
  // 201 gives 0 and 404 gives -404, so a refused request can be told from the positive results,
  // which are failures without such a status.
  return isOK ? hrOK : -answer.Status;
}

int Send(THttpCall &call, const QString &json, const TTransferWatch &watch)
{
  if (call.Host.isEmpty()) {
    call.Text = MLTranslate("Fuer diesen Dienst ist keine Adresse eingestellt.");
    return hrNoSetup;
  }
  try {
    // The connection, if the caller gave one, is passed on for reuse. RequestOf is inside the try
    // as well, so a failure while it reads the file becomes a result too.
    return TakeAnswer(call, SendHttp(RequestOf(call, json), watch, call.Connection));
  } catch (const std::system_error &) {
    return hrNoThread;
  } catch (const std::exception &error) {
    call.Text = QString::fromUtf8(error.what());
    return hrNoSetup;
  }
}
} // namespace

int DoRequest(QWidget *form, THttpCall &call)
{
  // Takes the JSON out and puts the result of the file check in its place. From here on a text in
  // the call means an error.
  const QString json = std::exchange(call.Text, MissingFileText(call));
  if (!call.Text.isEmpty())
    return hrNotSent;
  // Lives until the end of the function: a window whose closing was held back is closed after the
  // result has been shown.
  THttpProgress progress(form, call);
  const int result = Send(call, json, [&](const TTransferProgress &now) { return progress.Show(now); });
  call.IsCancelled = progress.IsCancelled();
  // A cancel that came too late to stop the request leaves its result and text alone.
  if (result == hrFailed && call.IsCancelled)
    call.Text = MLTranslate("Die Abfrage wurde abgebrochen.");
  progress.ShowResult(result);
  return result;
}

int SendSilently(THttpCall &call, const std::atomic<bool> &isCancelled)
{
  // The files are not checked beforehand here. The flag is read at each progress report, so
  // another thread can set it to stop the request.
  return Send(call, std::exchange(call.Text, {}), [&](const TTransferProgress &) { return !isCancelled; });
}

void CheckHttpResult(QWidget *form, int result, const QString &detail, const MLText &message)
{
  // A missing file is reported without an abort; the caller that must not go on has to test the
  // result itself.
  if (result == hrNotSent && !detail.isEmpty())
    FehlerDlg(form, detail);
  if (result > hrOK)
    FehlerDlgAbort(form, MLTranslate(message) + "\r\n" + detail);
  if (result < hrNotSent)
    HttpFehlerAbort(form, result);
}

void HttpFehlerAbort(QWidget *form, int status)
{
  FehlerDlgAbort(form, MLTranslate("HTTP Abfrage konnte nicht ausgefuehrt werden") + "\r\n" +
                           QString::number(qAbs(status)) + ": " + GetHttpFehlerText(status));
}

QString GetHttpFehlerText(int status)
{
  static const struct {
    int First, Last;
    MLText Text;
  } Texts[] = {{300, 302, "HTTP Gesuchte Information/Datei nicht gefunden"},
               {400, 400, "HTTP Syntaxfehler in der Abfrage"},
               {403, 403, "HTTP Unzureichende Benutzerrechte fuer die Abfrage"},
               {404, 404, "HTTP Abfrage unbekannt"},
               {422, 422, "HTTP Nicht verarbeitbare Entitaet"},
               {500, 500, "HTTP Interner Server-Fehler"}};
  // The sign does not matter: -301 and 301 both fall into 300 to 302. A status outside the table,
  // such as 502, gets the text below.
  for (const auto &[first, last, text] : Texts)
    if (first <= qAbs(status) && qAbs(status) <= last)
      return MLTranslate(text);
  return MLTranslate("HTTP Kein Fehlertext vorhanden");
}

bool IsHttpStatusOK(int status)
{
  // Other 2xx statuses, such as 206 for a part of a file, count as errors.
  return status == 200 || status == 201 || status == 202 || status == 204;
}

QString AddUrlParam(const QString &query, const QString &parameter)
{
  // "" and "a=1" give "?a=1"; adding "b=2" gives "?a=1&b=2".
  return query + (query.isEmpty() ? '?' : '&') + parameter;
}

QString ExtractUrlFileName(const QString &address)
{
  // "/packages/tolvaro.deb" gives "tolvaro.deb"; an address that ends in "/" gives an empty name.
  return address.section('/', -1);
}
