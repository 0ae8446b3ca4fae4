#include "shell/forms/FormHelp.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"

#include <QDesktopServices>
#include <QFile>
#include <QFileInfo>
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

void ShowHelpTopic(QWidget *form, int helpContext)
{
  if (helpContext <= 0)
    return;
  const QString topic = HelpTopicFile(helpContext);
  if (!QFile::exists(topic))
    FehlerDlg(form, MLTranslate("Hilfe-Datei wurde nicht gefunden") + ".\n" +
                        MLTranslate("Bitte reparieren Sie Ihre Installation mit dem Setup-Programm."));
  else if (!QDesktopServices::openUrl(QUrl::fromLocalFile(topic)))
    FehlerDlg(form,
              MLTranslate("Fuer die Hilfe wird ein Web-Browser gebraucht. Sie steht in dieser Datei:") + "\n" + topic);
}
