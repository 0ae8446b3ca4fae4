// A scoreboard library for tests: it writes each call into the file that SCOREBOARD_LOG names. It lacks some functions,
// and one of them throws. Built with NUR_LAEUFER it has two only.

#include <cstdlib>
#include <fstream>
#include <stdexcept>

template <class... T> static void Log(const char *name, T... values)
{
  std::ofstream file(std::getenv("SCOREBOARD_LOG"), std::ios::app);
  file << name;
  ((file << '|' << values), ...);
  file << '\n';
}

using TText = const char *;
extern "C" {
void ShowRunner(TText startNr, TText name, TText club, TText nat)
{
  Log("ShowRunner", startNr, name, club, nat);
}
void ShowRunnerTime(TText time, TText difference)
{
  Log("ShowRunnerTime", time, difference);
}
#ifndef NUR_LAEUFER
void InitDevice()
{
  Log("InitDevice");
}
void CloseDevice()
{
  Log("CloseDevice");
}
void DrawDisplay(int mode)
{
  Log("DrawDisplay", mode);
}
void ClearDisplay(int mode)
{
  Log("ClearDisplay", mode);
}
void ShowDescription(TText kat, TText second, TText point, int mode)
{
  Log("ShowDescription", kat, second, point, mode);
}
void ShowRunnerPlace(TText place)
{
  Log("ShowRunnerPlace", place);
}
void ShowLeadingRunner(TText place, TText startNr, TText time, TText difference, TText name, TText, TText)
{
  Log("ShowLeadingRunner", place, startNr, time, difference, name);
}
void ClearList(int mode)
{
  Log("ClearList", mode);
  throw std::runtime_error("the board is off");
}
void ShowList(TText fileName, int mode)
{
  Log("ShowList", std::string(fileName).substr(std::string(fileName).rfind('/')), mode);
}
#endif
}
