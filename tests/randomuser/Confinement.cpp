#include "randomuser/Confinement.h"

#include "foundation/settings/SystemHelpers.h"
#include "platform/files/Paths.h"

#include <QDesktopServices>
#include <QDir>
#include <QUrl>
#include <fcntl.h>
#include <linux/filter.h>
#include <linux/landlock.h>
#include <linux/seccomp.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <system_error>
#include <unistd.h>

class TNoBrowser : public QObject
{
  Q_OBJECT
public:
  Q_INVOKABLE void Open(const QUrl &) {}
};

namespace {
constexpr quint64 Truncate = 1 << 14; // newer than the headers of some systems
constexpr quint64 List = LANDLOCK_ACCESS_FS_READ_DIR, Write = LANDLOCK_ACCESS_FS_WRITE_FILE | Truncate;
constexpr quint64 ChangeFiles = Write | LANDLOCK_ACCESS_FS_MAKE_REG | LANDLOCK_ACCESS_FS_REMOVE_FILE;
constexpr quint64 Everything = List | ChangeFiles | LANDLOCK_ACCESS_FS_MAKE_DIR | LANDLOCK_ACCESS_FS_REMOVE_DIR |
                               LANDLOCK_ACCESS_FS_MAKE_SYM | LANDLOCK_ACCESS_FS_REFER;

int Checked(long result)
{
  if (result < 0)
    throw std::system_error(errno, std::generic_category(), "cannot confine the process");
  return int(result);
}

void ConfineFiles(const QString &folder)
{
  const std::pair<QString, quint64> allowed[] = {
      {folder, Everything},
      {"/dev/null", Write},
      {"/dev/ptmx", Write},
      {"/dev/pts", Write},
      {"/var/lock", ChangeFiles},
      {"/usr", List},
      {"/etc", List},
      {"/proc", List},
      {ProgramDataFolder(), List},
      {GetSamplesFolder(), List},
  };
  const landlock_ruleset_attr handled{Everything};
  const int rules = Checked(syscall(SYS_landlock_create_ruleset, &handled, sizeof(handled), 0));
  for (const auto &[path, access] : allowed) {
    const landlock_path_beneath_attr rule{access, open(QFile::encodeName(path).constData(), O_PATH)};
    if (rule.parent_fd < 0)
      continue;
    Checked(syscall(SYS_landlock_add_rule, rules, LANDLOCK_RULE_PATH_BENEATH, &rule, 0));
    close(rule.parent_fd);
  }
  Checked(syscall(SYS_landlock_restrict_self, rules, 0));
  close(rules);
}

void RefuseSockets()
{
  sock_filter filter[] = {
      BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
      BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_socket, 0, 1),
      BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ERRNO | ENETDOWN),
      BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW),
  };
  const sock_fprog program{std::size(filter), filter};
  Checked(prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program));
}
} // namespace

bool CanConfine()
{
  constexpr int KnowsTruncate = 3;
  return syscall(SYS_landlock_create_ruleset, nullptr, 0, LANDLOCK_CREATE_RULESET_VERSION) >= KnowsTruncate;
}

void ConfineTo(const QString &folder)
{
  Checked(prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0));
  ConfineFiles(folder);
  RefuseSockets();
  QDir::setCurrent(folder);
  for (const char *name : {"HOME", "TMPDIR", "XDG_RUNTIME_DIR"})
    qputenv(name, QFile::encodeName(folder));
  static auto *const browser = new TNoBrowser; // Qt wants it to outlive the application
  for (const char *scheme : {"file", "http", "https", "mailto"})
    QDesktopServices::setUrlHandler(scheme, browser, "Open");
}

#include "Confinement.moc"
