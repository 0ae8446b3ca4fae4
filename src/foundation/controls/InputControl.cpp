#include "foundation/controls/InputControl.h"

#include "foundation/MLTranslate.h"

bool ShowControlFehler(QWidget *control, const QString &text)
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

bool CheckActiveInput()
{
  auto *input = dynamic_cast<IVNInputControl *>(QApplication::focusWidget());
  return !input || input->CheckInput();
}
