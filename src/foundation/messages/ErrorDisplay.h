#pragma once

// From now on, what ends an operation by an exception is shown in a message box. The main window calls it at the start.
void ShowErrorsInDialogs(void (*afterInternalError)() = nullptr);
