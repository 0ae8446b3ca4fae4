#include "kit/TestKit.h"

int main(int argc, char **argv)
{
  return RunTests(argc, argv);
}
