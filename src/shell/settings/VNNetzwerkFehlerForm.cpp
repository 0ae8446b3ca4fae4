/*
 * Checks whether the folder of the last event can still be reached and, if not, puts the choice
 * between ending and staying before the user. CheckNetzwerkFehler decides and shows the dialog;
 * the constructor fills it, with one explained option for each button. Staying simply returns to
 * the caller.
 */
#include "shell/settings/VNNetzwerkFehlerForm.h"

#include "foundation/controls/Buttons.h"
#include "foundation/controls/Panels.h"
#include "foundation/controls/Style.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/SingleInstance.h"
#include "platform/windows/Feedback.h"

#include <QBoxLayout>

TVNNetzwerkFehlerForm::TVNNetzwerkFehlerForm(QWidget *owner)
    : TVNMessageDlgForm(owner)
{
  SetMessage(TVNMsgDlgTyp::mdtFehler, "Netzwerk-Verbindung unterbrochen",
             MLTranslate("Die Netzwerk-Verbindung ist unterbrochen.") + "\n" +
                 MLTranslate("Zur Fehlerbehebung haben Sie zwei Moeglichkeiten:"));
  btn_Cancel->setText(MLTranslate("Programm abbrechen"));
  btn_Cancel->show();
  btn_OK->setText(MLTranslate("Im Programm bleiben"));
  // The headings are read from the buttons, so the captions must be set before this. Heading and
  // button then match in each language.
  AddOption(btn_OK->text() + " " + MLTranslate("(empfohlen)"),
            {"Beheben Sie den Fehler im Netzwerk.", "Chips einlesen geht inzwischen weiter, solange es offen bleibt."});
  AddOption(btn_Cancel->text(), {"Dieser Wettkampf laesst sich erst wieder oeffnen, wenn das Netzwerk geht.",
                                 "Bis dahin koennen Sie Chips in einem anderen Wettkampf einlesen, der auf diesem "
                                 "Computer liegt."});
  // Only the button, not Escape. Nothing is saved: closing the tables would wait for the network.
  connect(btn_Cancel, &QAbstractButton::clicked, this, [] { EndProcess(4); });
}

void TVNNetzwerkFehlerForm::AddOption(const QString &caption, const QList<MLText> &lines)
{
  const auto addLine = [this](const QString &text) {
    auto *label = new TVNLabel(this);
    label->setText(text);
    MsgPanel->addWidget(label);
    return label;
  };
  // An option is a gap, its heading in the font of GetAppFont(true), and one label that holds its
  // explanations, each translated by itself and put on its own line.
  MsgPanel->addSpacing(8);
  addLine(caption)->setFont(GetAppFont(true));
  QStringList text;
  for (const MLText &line : lines)
    text += MLTranslate(line);
  addLine(text.join('\n'));
}

void CheckNetzwerkFehler()
{
  // Without settings or without a last event there is nothing to miss. No earlier answer is
  // remembered: a later call shows the dialog again while the folder is still gone.
  if (!AppCfg || AppCfg->LAstWKVerz.isEmpty() || FolderExists(AppCfg->LAstWKVerz))
    return;
  Beep(TBeep::Error);
  TVNNetzwerkFehlerForm(MainForm()).ShowModal();
}
