#include "shell/forms/FormHelp.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"

#include <QDesktopServices>

bool IsHelpInstalled()
{
  return FolderExists(JoinPath(ProgramDataFolder(), "Help"));
}

void ShowHelpTopic(QWidget *form, int helpContext)
{
  if (helpContext <= 0)
    return;
  QUrl topic = QUrl::fromLocalFile(AppCfg ? AppCfg->HelpFile : QString());
  topic.setFragment(QString::number(helpContext));
  if (!QFile::exists(topic.toLocalFile()) || !QDesktopServices::openUrl(topic))
    FehlerDlg(form, MLTranslate("Hilfe-Datei wurde nicht gefunden") + ".\n" +
                        MLTranslate("Bitte reparieren Sie Ihre Installation mit dem Setup-Programm."));
}
