#include "shell/forms/FormHelp.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/TextFile.h"

#include <QDesktopServices>
#include <QFile>
#include <QFileInfo>
#include <QStandardPaths>
#include <QUrl>

bool IsHelpInstalled()
{
  return FolderExists(JoinPath(QFileInfo(ProgramDataFolder()).path(), "Help"));
}

// An anchor would get lost on the way to the browser, so each topic has a small file that leads to it.
static QString HelpTopicFile(int helpContext)
{
  const QString contents = AppCfg ? AppCfg->HelpFile : QString();
  const QString topic = JoinPath(QFileInfo(contents).path(), QString::number(helpContext) + ".html");
  return QFile::exists(topic) ? topic : contents;
}

// xdg-open always starts, and says nothing when the desktop knows no program for a page.
static bool HasBrowser()
{
  if (!qEnvironmentVariableIsEmpty("BROWSER") || !QStandardPaths::findExecutable("x-www-browser").isEmpty())
    return true;
  const QStringList lists =
      QStandardPaths::locateAll(QStandardPaths::ApplicationsLocation, "mimeinfo.cache", QStandardPaths::LocateFile);
  return std::ranges::any_of(lists,
                             [](const QString &list) { return ReadTextFile(list).contains("x-scheme-handler/http="); });
}

void ShowHelpTopic(QWidget *form, int helpContext)
{
  if (helpContext <= 0)
    return;
  const QString topic = HelpTopicFile(helpContext);
  if (!QFile::exists(topic))
    FehlerDlg(form, MLTranslate("Hilfe-Datei wurde nicht gefunden") + ".\n" +
                        MLTranslate("Bitte reparieren Sie Ihre Installation mit dem Setup-Programm."));
  else if (!HasBrowser() || !QDesktopServices::openUrl(QUrl::fromLocalFile(topic)))
    FehlerDlg(form,
              MLTranslate("Fuer die Hilfe wird ein Web-Browser gebraucht. Sie steht in dieser Datei:") + "\n" + topic);
}
