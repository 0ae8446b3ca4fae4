#pragma once

class TWKMainForm;

// From the first line of main to the end of the program: refuses a second start, opens the main window and runs until
// it closes. What keeps the program from running is told in a message.
int RunProgram(int argc, char **argv);

// The event loop of the program. It ends with the main window, whatever other windows or dialogs there are. Qt's own
// rule would not do: a tooltip that appears at that moment is enough to make it go on for ever, without a window.
int RunUntilClosed(const TWKMainForm &mainForm);
