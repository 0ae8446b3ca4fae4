#pragma once
// The one way in which the program talks to web services. Its windows stay alive meanwhile.
//
//     THttpCall call{.Servername = "Eventor", .Kind = hkEventor, .Host = host, .Path = "/api/events", .Key = key,
//                    .UseWarteBox = true, .DownFilename = file};
//     CheckHttpResult(this, DoRequest(this, call), call.Text, "Download fehlgeschlagen");

#include "foundation/text/MLTranslate.h"

#include <atomic>

class QWidget;
class TTransfer;
class TVNProgressbar;

// Chooses the headers and the body.
enum THttpKind {
  hkStandard = 0, // user and key as headers
  hkSICenterPunches = 1,
  hkSICenter = 2,
  hkOlEvents = 3,
  hkEventor = 4,
  hkOris = 5,
  hkOResults = 6,
  hkOResultsPunches = 8,
};

// Any other result is minus the HTTP status.
enum THttpResult {
  hrOK = 0,
  hrNotSent = -1, // a file or folder is missing
  hrFailed = 1,   // no connection, time-out, cancelled
  hrNotSaved = 2,
  hrEmpty = 3,
  hrNoSetup = 12,
  hrNoThread = 13,
};

struct THttpCall {
  QString UserAgent;
  QString Servername; // in the progress texts
  MLText Title;       // of the wait box
  bool DoGet = true, UseHttps = true;
  int Kind = hkStandard;
  QString Host, Path, User, Key;
  bool IsUpdateInfo = false; // waits two seconds only
  bool UseWarteBox = false;
  TVNProgressbar *Progressbar = nullptr;
  TTransfer *Connection = nullptr; // stays open for the next call
  QString Text;                    // brings the JSON body, returns what went wrong
  QString UpFilename;              // the body of a POST
  QString DownFilename;            // gets the answer; returns the name of an error page
  bool IsCancelled = false;        // by the user
  bool IsOpenEnded = false;        // the answer may have been cut without a trace
};

// How long a service may keep silent, and one that is only asked for updates. Tests change both.
inline int HttpTimeoutMs = 180'000, UpdateInfoTimeoutMs = 2000;

// The user can cancel in the wait box. A form that is closed meanwhile cancels too, and closes afterwards.
int DoRequest(QWidget *form, THttpCall &call);
// Shows nothing, and may run on any thread, until it is cancelled.
int SendSilently(THttpCall &call, const std::atomic<bool> &isCancelled);

void CheckHttpResult(QWidget *form, int result, const QString &detail, const MLText &message); // aborts unless 0 or -1
[[noreturn]] void HttpFehlerAbort(QWidget *form, int status);
QString GetHttpFehlerText(int status);

bool IsHttpStatusOK(int status);
QString AddUrlParam(const QString &query, const QString &parameter); // escapes nothing
QString ExtractUrlFileName(const QString &address);
