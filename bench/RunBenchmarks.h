#pragma once
// Programs of benchmarks that need Qt's application; the others say BENCHMARK_MAIN.

#include <QApplication>
#include <benchmark/benchmark.h>

inline int RunBenchmarks(int argc, char **argv)
{
  qputenv("QT_QPA_PLATFORM", "offscreen");
  const QApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
  return 0;
}
