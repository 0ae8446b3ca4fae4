/*
 * Lets callers treat a plain QWidget as an input control by casting it to IVNInputControl at run
 * time. A null pointer or a foreign class fails the cast and gets the neutral answer.
 */
#include "foundation/controls/InputControl.h"

#include "foundation/controls/VNCustomEdit.h"
#include "platform/grid/GridCellEdit.h"

namespace {
constexpr char DiscardsInputProperty[] = "DiscardsInput";
} // namespace

bool ShowControlFehler(QWidget *control, const MLText &text)
{
  auto *input = dynamic_cast<IVNInputControl *>(control);
  if (input)
    input->ShowFehler(MLTranslate(text));
  return input;
}

void HideControlFehler(QWidget *control)
{
  if (auto *input = dynamic_cast<IVNInputControl *>(control))
    input->HideFehler();
}

bool IsControlFormatFehler(const QWidget *control)
{
  const auto *input = dynamic_cast<const IVNInputControl *>(control);
  return input && input->IsFormatFehler();
}

bool IsControlNull(const QWidget *control)
{
  const auto *input = dynamic_cast<const IVNInputControl *>(control);
  return input && input->IsNull();
}

// The order matters: a control marked by SetDiscardsInput passes before any text is checked, and a
// returning edit refuses before the focus is looked at. With no focus widget both casts give null
// and the answer is true.
bool CheckActiveInput(const QWidget *asking)
{
  if (DiscardsInput(asking))
    return true;
  if (TVNCustomEdit::Returning())
    return false;
  if (auto *cell = qobject_cast<TGridCellEdit *>(QApplication::focusWidget()))
    return cell->CheckInput();
  auto *input = dynamic_cast<IVNInputControl *>(QApplication::focusWidget());
  return !input || input->CheckInput();
}

void SetDiscardsInput(QWidget *control)
{
  control->setProperty(DiscardsInputProperty, true);
}

bool DiscardsInput(const QWidget *control)
{
  return control && control->property(DiscardsInputProperty).toBool();
}
