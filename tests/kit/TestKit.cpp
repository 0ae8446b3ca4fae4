#include "kit/TestKit.h"

#include "foundation/text/MLTranslator.h"
#include "platform/files/Paths.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Application.h"
#include "shell/transfer/WebHosts.h"

#include <QDialog>
#include <QTimer>
#include <csignal>
#include <linux/capability.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {
QMap<QString, int (*)(const QStringList &)> &Steps()
{
  static QMap<QString, int (*)(const QStringList &)> steps;
  return steps;
}
constexpr char StepArgument[] = "--step";

QByteArray RuntimeFolderBefore;

__user_cap_header_struct RightsOfThisThread()
{
  return {_LINUX_CAPABILITY_VERSION_3, 0};
}

rlim_t SetFileSizeLimit(rlim_t most)
{
  rlimit limit;
  getrlimit(RLIMIT_FSIZE, &limit);
  const rlim_t before = std::exchange(limit.rlim_cur, most);
  setrlimit(RLIMIT_FSIZE, &limit);
  return before;
}

// Tables wait for the disk at every post. In memory most tests are ten times as fast.
void KeepFilesInMemory()
{
  const QStorageInfo memory("/dev/shm");
  if (qEnvironmentVariableIsEmpty("TMPDIR") && memory.isValid() && memory.bytesAvailable() > 500'000'000)
    qputenv("TMPDIR", "/dev/shm");
}

// Cancels a dialog that would wait for a person for ever. Ticks are counted, not seconds: a busy machine makes fewer.
void WatchForForgottenDialogs()
{
  constexpr int TickMs = 100, Patience = 30;
  auto *timer = new QTimer(qApp);
  QObject::connect(timer, &QTimer::timeout, [last = QPointer<QDialog>(), ticks = 0]() mutable {
    auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
    const bool waits = dialog && dialog->windowModality() == Qt::ApplicationModal && // not a box that shows progress
                       !dialog->property(ExpectedDialog).toBool();
    ticks = waits && dialog == last ? ticks + 1 : 0;
    last = dialog;
    if (ticks < Patience)
      return;
    ADD_FAILURE() << "unexpected dialog: " << dialog->metaObject()->className() << " \"" << dialog->windowTitle()
                  << '"';
    dialog->QDialog::done(0);
  });
  timer->start(TickMs);
}
} // namespace

void SeeStationsOf(const QString &folder)
{
  QFile::setPermissions(folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner); // else Qt takes a common one
  qputenv("XDG_RUNTIME_DIR", QFile::encodeName(folder));
}

TAppTest::TAppTest()
{
  RuntimeFolderBefore = qgetenv("XDG_RUNTIME_DIR");
  SetUserFoldersRoot(FRoot.path());
  SeeStationsOf(FRoot.path());
  qputenv("TOLVARO_NO_REAL_PORTS", "1"); // and no real one
  SetErrorDisplay([](const QString &message) { ADD_FAILURE() << "internal error: " << message.toStdString(); });
  TakeBeeps();
}

TAppTest::~TAppTest()
{
  SetUserFoldersRoot({});
  qputenv("XDG_RUNTIME_DIR", RuntimeFolderBefore);
}

void DeleteOpenWindows()
{
  QList<QPointer<QWidget>> windows;
  for (QWidget *window : QApplication::topLevelWidgets())
    if (window->testAttribute(Qt::WA_DeleteOnClose))
      windows += window;
  for (const QPointer<QWidget> &window : windows)
    const std::unique_ptr<QWidget> gone(window.data());
}

void TAppTest::TearDown()
{
  DeleteOpenWindows();
  for (QTimer *timer : qApp->findChildren<QTimer *>(TestTimerName, Qt::FindDirectChildrenOnly)) {
    EXPECT_FALSE(timer->isActive()) << "a dialog that was waited for did not come";
    const std::unique_ptr<QTimer> gone(timer);
  }
  HideWaitCursor();
  for (const QString &failure : Script.Failures())
    ADD_FAILURE() << failure.toStdString();
}

QString TAppTest::Folder(const QString &name) const
{
  QDir(FRoot.path()).mkpath(name.isEmpty() ? "." : name);
  return JoinPath(FRoot.path(), name);
}

QString SourceFolder()
{
  return SOURCE_FOLDER;
}

void TakePicture(QWidget &widget, const QString &name)
{
  widget.show();
  QTest::qWait(20);
  const QString folder = qEnvironmentVariable("TEST_PICTURES");
  if (folder.isEmpty() || !QDir().mkpath(folder))
    return;
  constexpr int Native = 1, Deutsch = 2;
  std::optional<TMLTranslator> translator;
  if (!TMLTranslator::Current()) {
    translator.emplace(&widget).SaveOwnerNative();
    translator->SetLanguage(Deutsch);
    QTest::qWait(20);
  }
  widget.grab().save(JoinPath(folder, name + ".png"));
  if (translator)
    translator->SetLanguage(Native);
}

TProcessStep::TProcessStep(const char *name, int (*step)(const QStringList &arguments))
{
  Steps().insert(name, step);
}

std::unique_ptr<QProcess> TProcessStep::Start(const char *name, const QStringList &arguments)
{
  struct TStepProcess : QTemporaryDir,
                        QProcess // one that is killed leaves its folders in there
  {
  };
  auto process = std::make_unique<TStepProcess>();
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  environment.insert("TMPDIR", process->path());
  process->setProcessEnvironment(environment);
  process->setProcessChannelMode(QProcess::ForwardedErrorChannel);
  process->start(QCoreApplication::applicationFilePath(), QStringList{StepArgument, name} + arguments);
  return process;
}

TFullDisk::TFullDisk()
{
  std::signal(SIGXFSZ, SIG_IGN); // the write fails instead
  FLimit = SetFileSizeLimit(0);
}

TFullDisk::~TFullDisk()
{
  SetFileSizeLimit(FLimit);
}

TReadOnlyFolder::TReadOnlyFolder(const QString &folder)
    : FFolder(folder)
{
  QFile::setPermissions(FFolder, QFile::ReadOwner | QFile::ExeOwner);
  auto header = RightsOfThisThread();
  static_assert(sizeof(FRights) == 2 * sizeof(__user_cap_data_struct));
  syscall(SYS_capget, &header, FRights.data());
  auto rights = FRights;
  rights[0] &= ~(1U << CAP_DAC_OVERRIDE);
  syscall(SYS_capset, &header, rights.data());
}

TReadOnlyFolder::~TReadOnlyFolder()
{
  auto header = RightsOfThisThread();
  syscall(SYS_capset, &header, FRights.data());
  QFile::setPermissions(FFolder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

int RunTests(int argc, char **argv)
{
  testing::InitGoogleTest(&argc, argv);
  KnowsWebHosts = false;
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
    qputenv("QT_QPA_PLATFORM", "offscreen");
  qputenv("CANBERRA_DRIVER", "null"); // no sounds
  KeepFilesInMemory();
  if (qEnvironmentVariableIsEmpty("XDG_RUNTIME_DIR")) // Qt would use the same folder, and say so in each process
    qputenv("XDG_RUNTIME_DIR", QFile::encodeName(QDir::tempPath() + "/runtime-" + QString::number(getuid())));
  TApplication application(argc, argv);
  static const QtMessageHandler print =
      qInstallMessageHandler([](QtMsgType type, const QMessageLogContext &context, const QString &text) {
        if (!text.startsWith("This plugin does not support")) // what a screen that is none cannot do
          print(type, context, text);
      });
  application.setApplicationName("Tolvaro");
  QLocale::setDefault(QLocale("de_DE")); // the same on every computer
  const QStringList arguments = application.arguments();
  if (arguments.value(1) == StepArgument)
    return Steps().value(arguments.value(2))(arguments.mid(3));
  WatchForForgottenDialogs();
  return RUN_ALL_TESTS();
}
