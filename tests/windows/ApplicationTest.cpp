#include "kit/TestKit.h"

namespace {

TEST(ApplicationTest, TellsThatTheDisplayCannotBeOpened)
{
  auto environment = QProcessEnvironment::systemEnvironment();
  environment.insert("QT_QPA_PLATFORM", "xcb");
  environment.insert("DISPLAY", ":987");
  QProcess program;
  program.setProcessEnvironment(environment);
  program.start(QCoreApplication::applicationFilePath(), {"--gtest_list_tests"});
  ASSERT_TRUE(program.waitForFinished());
  EXPECT_EQ(program.exitStatus(), QProcess::NormalExit);
  EXPECT_EQ(program.exitCode(), 1);
  const QString message = program.readAllStandardError();
  EXPECT_TRUE(message.startsWith("No display: ") && message.contains(":987") && message.count('\n') == 1) << message;
}

} // namespace
