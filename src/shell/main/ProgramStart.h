#pragma once

// From the first line of main to the end of the program: refuses a second start, opens the main window and runs until
// it closes. What keeps the program from running is told in a message.
int RunProgram(int argc, char **argv);
