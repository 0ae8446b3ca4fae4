#include "platform/files/SingleInstance.h"
#include "shell/main/ProgramStart.h"

// Everything is stored at the end. A thread that still waits, say for an answer of Samba, must not hold the process:
// the next start would be refused.
int main(int argc, char **argv)
{
  EndProcess(RunProgram(argc, argv));
}
