#pragma once

#include "foundation/messages/VNCaptionForm.h"
#include "foundation/text/MLTranslate.h"
#include "platform/windows/Undisturbed.h"

#include <QElapsedTimer>
#include <optional>

class TVNButton;
class TVNProgressbar;

// Tells the user what a long operation is doing. The operation goes on and steps the bar; its window takes no clicks
// and keys as long as the box is there, so that nothing is started in the middle of it.
//
//     TWartebox box(this, "Importiere neue Daten ...", "Import");
//     box.Show();
//     box.InitBar(1, lines.size());
//     for (const QString &line : lines) {
//       ImportLine(line);
//       box.StepStatus(true); // "15/230"
//     }
//
// What shows a text lets pending events run, such as timers and cards that arrive; inside a TBatch they wait.
class TWartebox : public TVNCaptionForm
{
  Q_OBJECT
public:
  TWartebox(QWidget *owner, const MLText &label, const MLText &title = "Bitte warten");
  void Show();
  void OfferCancel(); // a button; after it was pressed the next step aborts, which takes an open batch back
  bool IsCancelled() const { return FIsCancelled; }
  void InitBar(int step, int max);
  void StepStatus(bool showNumber);
  void WriteStatus(const MLText &status); // in the bar
  void WriteLabel(const MLText &label);

  void reject() override; // neither Escape nor the window system takes it away while the work goes on

  TVNProgressbar *const pb_Status; // setRange(0, 0) while nobody knows how long it takes

private:
  void SetLabel(const QString &label);

  TVNLabel *const fld_Label;
  TVNButton *btn_Cancel = nullptr;
  bool FIsCancelled = false;
  int FStep = 0;
  QElapsedTimer FLastShown;
};

// For a scope whose work nothing may come between: the box appears when that takes longer than a moment.
class TLateWartebox
{
public:
  TLateWartebox(QWidget *owner, const MLText &label);
  void Show(int done, int total);

private:
  QWidget *const FOwner;
  const MLText FLabel;
  QElapsedTimer FTime;
  std::optional<TUndisturbed> FUndisturbed;
  std::optional<TWartebox> FBox;
};

// From now on a box tells when a table waits for another computer for more than a second.
void ShowWaitsForOtherComputers();
