#pragma once

#include "foundation/MLTranslate.h"
#include "foundation/VNCaptionForm.h"

class TVNProgressbar;

// Tells the user what a long operation is doing. It is not modal: the operation goes on and steps the bar.
//
//     TWartebox box(this, "Importiere neue Daten ...", "Import");
//     box.Show();
//     box.InitBar(1, lines.size());
//     for (const QString &line : lines) {
//       ImportLine(line);
//       box.StepStatus(true); // "15/230"
//     }
//
// What shows a text lets pending events run: the window that works must refuse to be closed or started again meanwhile.
class TWartebox : public TVNCaptionForm
{
  Q_OBJECT
public:
  TWartebox(QWidget *owner, const MLText &label, const MLText &title = "Bitte warten");
  void Show();
  void InitBar(int step, int max);
  void StepStatus(bool showNumber);
  void WriteStatus(const MLText &status); // in the bar
  void ResetStatus();
  void WriteLabel(const MLText &label);

private:
  TVNLabel *fld_Label;
  TVNProgressbar *pb_Status;
  int FStep = 0;
};
