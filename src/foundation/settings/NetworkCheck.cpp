/*
 * Warns when a folder is shared between computers in a way that hides locks or fresh changes. A
 * network folder is judged by its mount, a local one by the Samba shares that hold it. The advice
 * functions return a text, empty when there is nothing to report, and Warn shows it. AskSambaAhead
 * reads the shares in another thread, and RecentShares collects the answer and keeps it for a
 * while. What CheckNetworkSettings has shown stays in ToldAtStart, so that CheckSharing passes
 * over it once.
 */
#include "foundation/settings/NetworkCheck.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/Paths.h"
#include "platform/tables/FileLocks.h"
#include "platform/windows/Abort.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QFileInfo>
#include <QSet>
#include <QTimer>
#include <future>

namespace {
// Holds advice texts, not folders. CheckSharing takes a text out when it skips it, so opening the
// folder once more does warn.
QSet<QString> ToldAtStart; // the event that is opened next need not repeat it

// Asking Samba takes a tenth of a second or much longer, and events are often opened several in a row.
struct TSambaAnswer {
  static constexpr int KeptMs = 5000;
  QList<TSambaShare> Shares;
  QDeadlineTimer Kept;
};
// Valid from AskSambaAhead until RecentShares takes the answer out.
std::future<TSambaAnswer> AskedAhead;

TSambaAnswer AskSamba()
{
  // Members are filled from left to right, so the time to keep the answer starts after the shares
  // have been read.
  return {ReadSambaShares(), QDeadlineTimer(TSambaAnswer::KeptMs)};
}

bool IsSambaStillAsked()
{
  // A future without a request must not be waited on, hence valid() first. Waiting zero seconds
  // only looks.
  return AskedAhead.valid() && AskedAhead.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

const QList<TSambaShare> &RecentShares()
{
  // A default QDeadlineTimer has already expired, so a first call without a request ahead asks
  // Samba right here and waits.
  static TSambaAnswer answer;
  // get() waits for an answer still on its way and makes the future invalid. An answer that lay
  // here longer than KeptMs is asked for again below.
  if (AskedAhead.valid())
    answer = AskedAhead.get();
  if (answer.Kept.hasExpired())
    answer = AskSamba();
  return answer.Shares;
}

QString AdviceForLocks()
{
  return MLTranslate("Binden Sie die Freigabe mit Sperren ein, nicht ueber den Dateimanager, zum Beispiel so:") +
         "\r\nsudo mount -t cifs //laptop/event /mnt/event -o user=NAME,uid=$USER";
}

QString AdviceFor(const QString &folder)
{
  if (!IsNetworkFolder(folder))
    return AdviceForShares(folder, RecentShares());
  // Links are resolved first, so that the mount is that of the real folder. Locks are tried only
  // when the mount itself gives no reason for advice.
  const QString advice = AdviceForMount(MountOf(QFileInfo(folder).canonicalFilePath()));
  return advice.isEmpty() && !HasSharedLocks(folder) ? AdviceForLocks() : advice;
}

void Warn(const QString &folder, const QString &advice)
{
  MeldungDlg(nullptr, GetAppNameVersion(),
             MLTranslate("In diesem Netzwerk-Ordner sehen die Computer nicht, was die anderen gerade aendern:") +
                 "\r\n" + folder + "\r\n" +
                 MLTranslate("Benutzen Sie ihn nur mit einem Computer, sonst koennen Daten verloren gehen.") +
                 "\r\n\r\n" + advice);
}
} // namespace

QString AdviceForMount(const TMount &mount)
{
  if (mount.HasSharedLocks())
    return {};
  if (mount.UnsafeOption().isEmpty())
    return AdviceForLocks();
  // Both places are filled by one call of arg, so a "%1" or "%2" inside the folder name stays as
  // it is.
  return MLTranslate(
             "Entfernen Sie die Option %1 aus dem mount-Befehl oder der Zeile in /etc/fstab und binden Sie %2 neu ein.")
      .arg(mount.UnsafeOption(), mount.Folder);
}

QString AdviceForShares(const QString &folder, const QList<TSambaShare> &shares)
{
  QStringList advice;
  for (const TSambaShare &share : shares)
    if (const QStringList lines = share.MissingLines({"WKCfg.Dat", TFileLocks::FileName});
        !lines.isEmpty() && share.Holds(folder))
      advice += MLTranslate("Tragen Sie in %1 am Ende des Abschnitts [%2] ein:").arg(share.ConfigFile, share.Section) +
                "\r\n" + lines.join("\r\n");
  advice.removeDuplicates();
  // The restart is added last and once: two shares with missing lines give two paragraphs and one
  // command.
  if (!advice.isEmpty())
    advice += MLTranslate("Starten Sie dann Samba neu:") + " sudo systemctl restart smbd";
  return advice.join("\r\n");
}

void AskSambaAhead()
{
  // Assigning over a request that is still running would wait for its end, as futures of
  // std::async do.
  AskedAhead = std::async(std::launch::async, &AskSamba);
}

void CheckNetworkSettings()
{
  ToldAtStart.clear();
  for (const QString &folder :
       {AppCfg->aktDatenVerz, AppCfg->LAstWKVerz, AppCfg->aktArchivDatenVerz, AppCfg->LAstArchivVerz}) {
    // Only network folders are looked at here. A local one would need the shares and could make
    // the start wait for Samba.
    const QString advice = IsRemoteDrive(folder) && FolderExists(folder) ? AdviceFor(folder) : QString();
    if (advice.isEmpty() || ToldAtStart.contains(advice))
      continue;
    ToldAtStart += advice;
    Warn(folder, advice);
  }
}

void CheckSharing(const QString &folder)
{
  constexpr int AgainMs = 50;
  // Tries again from the event loop instead of blocking. The folder is captured by value because
  // the reference is gone by then; a network folder needs no shares and goes on at once.
  if (IsSambaStillAsked() && !IsNetworkFolder(folder))
    QTimer::singleShot(AgainMs, qApp, Guarded([folder] { CheckSharing(folder); }));
  else if (const QString advice = AdviceFor(folder); !advice.isEmpty() && !ToldAtStart.remove(advice))
    Warn(folder, advice);
}
