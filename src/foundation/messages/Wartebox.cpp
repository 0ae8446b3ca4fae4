/*
 * Shows the progress of work that runs in the same thread as the window. Such work keeps the event
 * loop from running, so the box calls ProcessMessages itself while it is being updated, and this
 * is also how a click on the cancel button gets in. The click only sets a flag, which StepStatus
 * checks in order to abort. TLateWartebox wraps the box so that short work shows none, and
 * ShowWaitsForOtherComputers installs one for waits on a table.
 */
#include "foundation/messages/Wartebox.h"

#include "foundation/controls/Buttons.h"
#include "foundation/controls/Panels.h"
#include "foundation/messages/FormHelpers.h"
#include "platform/tables/Waiting.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/Undisturbed.h"

#include <QHBoxLayout>
#include <QVBoxLayout>

TWartebox::TWartebox(QWidget *owner, const MLText &label, const MLText &title)
    : TVNCaptionForm(OwnerOrActive(owner), Qt::Tool),
      pb_Status(new TVNProgressbar(this)),
      fld_Label(new TVNLabel(this))
{
  setObjectName("Wartebox");
  setWindowModality(Qt::WindowModal);
  TakeInputWhileUndisturbed(*this);
  SetCaption(MLTranslate(title));
  fld_Label->setObjectName("fld_Label");
  fld_Label->setAlignment(Qt::AlignCenter);
  fld_Label->setWordWrap(true);
  fld_Label->setMargin(6);
  pb_Status->setObjectName("pb_Status");
  pb_Status->setFixedHeight(20);
  pb_Status->setValue(0);
  Content()->addWidget(fld_Label, 1);
  auto *bottom = new QHBoxLayout;
  bottom->setContentsMargins(3, 3, 3, 3);
  bottom->addWidget(pb_Status);
  Content()->addLayout(bottom);
  SetLabel(MLTranslate(label));
  CenterFormOnOwner(this);
}

// The box grows with a long text and stays so: it must not jump from step to step.
void TWartebox::SetLabel(const QString &label)
{
  constexpr int Width = 290, Height = 98;
  fld_Label->setText(Breakable(label, *fld_Label, Width - 2 * (fld_Label->margin() + 1)));
  // Before the box is visible its height is at least 98; afterwards at least what it has, so after
  // a label that needed 130 a short one leaves it at 130.
  setFixedSize(Width, std::max({Height, isVisible() ? height() : 0, Content()->heightForWidth(Width)}));
}

void TWartebox::Show()
{
  show();
  raise();
  ProcessMessages();
}

void TWartebox::OfferCancel()
{
  btn_Cancel = new TVNButton(this);
  btn_Cancel->setObjectName("btn_Cancel");
  btn_Cancel->setText(MLTranslate("Abbrechen"));
  connect(btn_Cancel, &QPushButton::clicked, this, &TWartebox::reject);
  Content()->addWidget(btn_Cancel, 0, Qt::AlignHCenter);
  Content()->addSpacing(3);
  btn_Cancel->show();
  // Sets the same text again to have the height computed anew with the button in it.
  SetLabel(fld_Label->text());
}

void TWartebox::reject()
{
  // QDialog::reject is not called here at all, so the window stays while the work goes on.
  if (!btn_Cancel)
    return;
  FIsCancelled = true;
  btn_Cancel->setEnabled(false);
}

void TWartebox::InitBar(int step, int max)
{
  FStep = step;
  pb_Status->setRange(0, max);
  pb_Status->setValue(0);
}

void TWartebox::StepStatus(bool showNumber)
{
  pb_Status->setValue(std::min(pb_Status->value() + FStep, pb_Status->maximum()));
  if (showNumber)
    pb_Status->SetStatusText(QString("%1/%2").arg(pb_Status->value()).arg(pb_Status->maximum()));
  constexpr int Shown = 40; // often enough for the eye; painting each of thousands of steps would take its time
  if ((showNumber || btn_Cancel) && (!FLastShown.isValid() || FLastShown.elapsed() >= Shown)) {
    ProcessMessages();
    FLastShown.start();
  }
  // Asked after ProcessMessages, so a click handled there aborts in this same step.
  if (FIsCancelled)
    Abort();
}

void TWartebox::WriteStatus(const MLText &status)
{
  pb_Status->SetStatusText(MLTranslate(status));
  ProcessMessages();
}

void TWartebox::WriteLabel(const MLText &label)
{
  SetLabel(MLTranslate(label));
  ProcessMessages();
}

TLateWartebox::TLateWartebox(QWidget *owner, const MLText &label)
    : FOwner(owner),
      FLabel(label)
{
  FTime.start();
}

void TLateWartebox::Show(int done, int total)
{
  constexpr int MomentMs = 400, StepMs = 40; // the bar paints at once whatever it is told
  // Until the box exists the time runs from the constructor, after that from the last update, as
  // FTime is started again below.
  if (FTime.elapsed() < (FBox ? StepMs : MomentMs))
    return;
  if (!FBox) {
    // Made before the box and declared before it, so it is also destroyed after it.
    FUndisturbed.emplace();
    FBox.emplace(FOwner, FLabel);
    FBox->Show();
  }
  FBox->pb_Status->setRange(0, total);
  FBox->pb_Status->setValue(done);
  // InitBar was not called for this box, so FStep is 0: the value stays and the text, such as
  // 15/230, is written.
  FBox->StepStatus(true);
  FTime.start();
}

void ShowWaitsForOtherComputers()
{
  SetWaitNotice([]() -> TWaitNotice {
    const auto box = std::make_shared<TWartebox>(nullptr, MLText("Ein anderer Computer speichert gerade ..."));
    box->setWindowModality(Qt::NonModal); // what the user types meanwhile arrives afterwards where it was meant for
    box->setWindowFlag(Qt::WindowDoesNotAcceptFocus);
    box->setAttribute(Qt::WA_ShowWithoutActivating);
    box->InitBar(1, int(std::chrono::milliseconds(LongestWait).count()));
    box->show();
    // The returned function shares ownership, so the box lives at least until the last copy of it
    // is gone. The bar's range is in milliseconds too, so waited needs no scaling.
    return [box](std::chrono::milliseconds waited) { box->pb_Status->setValue(int(waited.count())); };
  });
}
