/*
 * Finds out what the maker offers, compares it with what is installed and starts the installer.
 * ReadUpdates makes TUpdate records from INI text, and IsInstalled judges each by its date. To
 * install, WriteInstallerIni names the package in a small ini file, whose path then goes to
 * RunInstaller or into the command line of GetInstallerCommand. RunInstaller needs pkexec, so
 * CanAskForPassword should be asked first.
 */
#include "online/Updates.h"

#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/MLTranslator.h"
#include "platform/files/IniContent.h"
#include "platform/files/Paths.h"
#include "shell/settings/ProgramInfo.h"
#include "shell/transfer/VNHttp.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>

namespace {
constexpr char AskForPassword[] = "pkexec";
constexpr int PasswordCancelled = 126, PasswordRefused = 127;
constexpr int LinesShown = 4;

// Within single quotes a shell takes everything literally except the quote itself, which is
// closed, escaped and opened again: it's becomes 'it'\''s'.
QString InShell(QString text)
{
  return '\'' + text.replace('\'', "'\\''") + '\'';
}
} // namespace

QString TUpdate::FileName() const
{
  return ExtractUrlFileName(Address);
}

QDate TUpdate::InstalledDate(const QString &folder) const
{
  return IsProgram() ? DotStrToDate(ProgramDate) : QFileInfo(JoinPath(folder, FileName())).lastModified().date();
}

bool TUpdate::IsInstalled(const QString &folder) const
{
  // An offer without a valid date counts as installed. An invalid installed date is smaller than
  // any valid one, so a handbook that is not there counts as not installed.
  return !Date.isValid() || InstalledDate(folder) >= Date;
}

QList<TUpdate> ReadUpdates(const QString &info)
{
  const TIniContent ini = TIniContent::Parse(info);
  const auto read = [&](const QString &section, const QString &key) {
    const QString *value = ini.Find(section, key);
    return value ? value->trimmed() : QString();
  };
  const QString product = QCoreApplication::applicationName() + " ";
  QList<TUpdate> updates;
  const auto offer = [&](const QString &section, const QString &key, const QString &size, int language,
                         const QString &name) {
    // Without an address or a date nothing is offered; version and size may be empty.
    if (const QString address = read(section, key), date = read(section, "date"); !address.isEmpty() && !date.isEmpty())
      updates += {language, product + name, read(section, "version"), read(section, size), address, DotStrToDate(date)};
  };
  offer("setup", "url", "size", 0, MLTranslate("wu_Setup"));
  const QStringList languages = TMLTranslator::Current() ? TMLTranslator::Current()->LanguageList : QStringList();
  // The first language of the list has no section here. "help1" belongs to languages[1] and gets
  // Language 2, so a handbook cannot get the 0 that marks the program.
  for (int i = 1; i < languages.size(); ++i)
    offer(QString("help%1").arg(i), "pdf", "pdfsize", i + 1, MLTranslate("wu_PdfHandbook") + " " + languages[i]);
  return updates;
}

QString GetInstallerFile()
{
  // Joined without a separator, so AppInstallVerz has to end with one.
  return AppCfg->AppInstallVerz + "RUDurezed";
}

QString GetMakerKeyFile()
{
  return AppCfg->AppInstallVerz + "maker.pem";
}

QString WriteInstallerIni(const QString &package)
{
  const QString ini = JoinPath(QFileInfo(package).path(), "RUDurezed.ini");
  WriteFileAtomic(ini, "[Setup]\nFile=" + package.toUtf8() + '\n');
  return ini;
}

bool CanAskForPassword()
{
  return !QStandardPaths::findExecutable(AskForPassword).isEmpty();
}

TInstallResult RunInstaller(const QString &ini)
{
  QProcess installer;
  QEventLoop loop;
  // A program that cannot be started gives no finished signal, but its state does go back to
  // NotRunning.
  QObject::connect(&installer, &QProcess::stateChanged, &loop, [&](QProcess::ProcessState state) {
    if (state == QProcess::NotRunning)
      loop.quit();
  });
  installer.setProcessChannelMode(QProcess::MergedChannels);
  installer.start(AskForPassword, {GetInstallerFile(), ini}, QIODevice::ReadOnly);
  // If the start has failed at once, quit has come before exec and has no effect; the loop would
  // then wait without end.
  if (installer.state() != QProcess::NotRunning)
    loop.exec();
  const QStringList lines = QString::fromLocal8Bit(installer.readAll()).split('\n', Qt::SkipEmptyParts);
  // UnknownError is what QProcess reports as long as nothing has gone wrong. After a failed start
  // or a crash the exit code means nothing, so -1 takes its place.
  const int code = installer.error() == QProcess::UnknownError ? installer.exitCode() : -1;
  const bool isRefused = code == PasswordCancelled || code == PasswordRefused;
  // With fewer than 4 lines the position is negative, and mid then gives the whole list.
  return {isRefused ? TInstallResult::NoRights : code, lines.mid(lines.size() - LinesShown).join("\r\n")};
}

QString GetInstallerCommand(const QString &ini)
{
  return "sudo " + InShell(GetInstallerFile()) + " " + InShell(ini);
}
