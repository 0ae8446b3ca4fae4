// An export library for tests: it leaves an empty file "<export file>.seen".

#include <fstream>
#include <string>

extern "C" void ExecuteExportFile(const char *fileName)
{
  std::ofstream(std::string(fileName) + ".seen");
}
