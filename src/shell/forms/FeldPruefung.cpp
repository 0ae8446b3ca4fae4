/*
 * Marks faulty input at its control and counts the marks, so that a check can go through several
 * fields before AbortOnFehler ends the operation. ClearFehler resets marks, count and first field
 * together for a new round.
 */
#include "shell/forms/FeldPruefung.h"

#include "foundation/controls/InputControl.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

void TFeldPruefung::ClearFehler()
{
  DlgFehlerAnz = 0;
  FirstFehlerFeld = nullptr;
  for (QWidget *control : FForm->findChildren<QWidget *>())
    HideControlFehler(control);
}

void TFeldPruefung::AddFeldFehler(QWidget *control, const MLText &text)
{
  if (!ShowControlFehler(control, text))
    return;
  DlgFehlerAnz++;
  if (!FirstFehlerFeld)
    FirstFehlerFeld = control;
}

void TFeldPruefung::CheckFeldEingabe(QWidget *control)
{
  if (IsControlNull(control))
    AddFeldFehler(control, "Eingabe fehlt");
}

void TFeldPruefung::CheckEditFelder() const
{
  const auto controls = FForm->findChildren<QWidget *>();
  if (std::any_of(controls.begin(), controls.end(), IsControlFormatFehler))
    Abort();
}

void TFeldPruefung::AbortOnFehler() const
{
  if (DlgFehlerAnz == 0)
    return;
  // The pointer is null when that control was deleted meanwhile; the operation aborts all the
  // same.
  if (FirstFehlerFeld)
    FirstFehlerFeld->setFocus();
  Beep(TBeep::Error);
  Abort();
}
