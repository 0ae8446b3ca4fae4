#pragma once

#include "foundation/messages/VNMessageDlgForm.h"

// The folder of the open event is gone: the user ends the program at once, or stays.
class TVNNetzwerkFehlerForm : public TVNMessageDlgForm
{
  Q_OBJECT
public:
  explicit TVNNetzwerkFehlerForm(QWidget *owner);

private:
  void AddOption(const QString &caption, const QList<MLText> &lines);
};

// Shows the dialog when the folder of the last event cannot be found.
void CheckNetzwerkFehler();
