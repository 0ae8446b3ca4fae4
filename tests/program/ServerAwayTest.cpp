// The event lies on a server, which goes away while people work.

#include "entries/windows/TolvaMldForms.h"
#include "finish/windows/ZRZielZeitnahmeForms.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/ListKit.h"
#include "kit/MeldeKeys.h"
#include "kit/WKTest.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "simulator/SimStation.h"

#include <dlfcn.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

// --- a folder that does not answer

namespace {

// The system would hold up each call on the folder until the server is back. Those of other threads wait here, too;
// those of the program itself are noted, and go on.
struct TServerFolder {
  std::string Name, Mounts; // the folder, and a table in which it is mounted from a server
  std::atomic<bool> IsAway = false;
  QStringList Hung;

  void Touch(const char *path, const char *call)
  {
    if (!IsAway || !path || !std::string_view(path).starts_with(Name))
      return;
    if (syscall(SYS_gettid) == getpid())
      Hung += QString("%1 %2").arg(call, path);
    else
      while (IsAway)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  void Touch(int file, const char *call)
  {
    if (!IsAway)
      return;
    std::string path(PATH_MAX, '\0'); // not on the stack: that of a process which Qt starts has 4 kB
    syscall(SYS_readlink, ("/proc/self/fd/" + std::to_string(file)).c_str(), path.data(), path.size());
    Touch(path.c_str(), call);
  }
} Server;

const char *Redirected(const char *path)
{
  return !Server.Mounts.empty() && std::string_view(path) == "/proc/self/mounts" ? Server.Mounts.c_str() : path;
}

} // namespace

// Stands before the call of the system library, for the program and for Qt.
#define WATCH(name, place, parameters, ...)                                                                            \
  extern "C" long Watched_##name parameters asm(#name);                                                                \
  long Watched_##name parameters                                                                                       \
  {                                                                                                                    \
    static const auto call = reinterpret_cast<decltype(&Watched_##name)>(dlsym(RTLD_NEXT, #name));                     \
    Server.Touch(place, #name);                                                                                        \
    return call(__VA_ARGS__);                                                                                          \
  }
WATCH(open, path, (const char *path, int flags, int mode), Redirected(path), flags, mode)
WATCH(open64, path, (const char *path, int flags, int mode), Redirected(path), flags, mode)
WATCH(opendir, path, (const char *path), path)
WATCH(access, path, (const char *path, int mode), path, mode)
WATCH(realpath, path, (const char *path, char *result), path, result)
WATCH(stat, path, (const char *path, void *result), path, result)
WATCH(statx, path, (int folder, const char *path, int flags, unsigned mask, void *result), folder, path, flags, mask,
      result)
WATCH(fcntl, file, (int file, int command, void *argument), file, command, argument)
WATCH(close, file, (int file), file)
WATCH(pread, file, (int file, void *data, size_t size, off_t place), file, data, size, place)
WATCH(pwrite, file, (int file, const void *data, size_t size, off_t place), file, data, size, place)
#undef WATCH

namespace {

class ServerAwayTest : public TWKTest
{
protected:
  void SetUp() override
  {
    Server.Name = EventFolder().toStdString();
    const QString mounts = Folder() + "/mounts";
    WriteFileAtomic(mounts, QFile::encodeName("server:/event " + EventFolder() + " nfs4 rw 0 0"));
    Server.Mounts = mounts.toStdString();
    TWKTest::SetUp();
  }
  void TearDown() override
  {
    Return();
    TWKTest::TearDown();
    Server.Mounts.clear();
  }

  void GoAway()
  {
    Server.IsAway = true;
    ASSERT_TRUE(RunUntil([&] { return !IsReachable(EventFolder()); })); // an answer counts for a moment
    Server.Hung.clear();
  }
  void Return()
  {
    Server.IsAway = false;
    ASSERT_TRUE(RunUntil([&] { return IsReachable(EventFolder()); }));
  }

  const TSimStation Station;
};

TEST_F(ServerAwayTest, NoWindowStandsStillAndNothingIsLost)
{
  const int anna = Teiln("Anna Berger", Kat("HE"), Club("Berg"),
                         {{"StartNr", 1}, {"Start1", Zeit("0:05:00")}, {"IstStartgeld", 10}});
  TMeldeKeys meldungen;
  meldungen.Open();
  meldungen.GoTo("Vorname");
  TypeText("Eva");
  Script.Expect("Lesestationen sind hier nicht erlaubt.");
  const auto zeitnahme = OpenWindow<TZRZielZeitnahmePCUhrForm>();
  const auto liste = OpenList("TTolvaRptErgKategorienForm");
  Control<QAbstractButton>(*liste, "fld_AutoDrucken")->setChecked(false);
  Control<QAbstractButton>(*liste, "btn_AutoStart")->click();

  GoAway();
  QTest::keyClick(zeitnahme, Qt::Key_Space);
  EXPECT_TRUE(zeitnahme->btn_NotfallEnde->isVisible());
  for (QTimer *timer : liste->findChildren<QTimer *>("ErgAutoTimer"))
    if (timer->isActive())
      QMetaObject::invokeMethod(timer, "timeout");
  EXPECT_TRUE(liste->stf_Hint->text().contains("Laufwerk nicht bereit")) << liste->stf_Hint->text();
  EXPECT_TRUE(CloseWindow(liste));
  Script.Expect("Laufwerk nicht bereit", mrOk);
  Click(meldungen.Form->miPost);
  EXPECT_EQ(Server.Hung.join('\n'), "");

  Return();
  Click(meldungen.Form->miPost);
  EXPECT_EQ(Wert("Teiln", anna, "Vorname").toString(), "Eva");
  Click(zeitnahme->btn_NotfallEnde);
  EXPECT_EQ(Anzahl("FinishLog1"), 1);
  Script.Expect("wirklich die Zeitnahme beenden", mrYes);
  EXPECT_TRUE(CloseWindow(zeitnahme));
  EXPECT_TRUE(CloseWindow(meldungen.Form));

  GoAway();
  WKDaten.reset();
  CloseDataFolder({});
  EXPECT_EQ(Server.Hung.join('\n'), "");
}

} // namespace
