#include "kit/MainTest.h"

namespace {

class LiveResultsTest : public TMainTest
{
};

TEST_F(LiveResultsTest, TheMainWindowNoticesWhenTheLastDisplayIsClosed)
{
  Start();
  Run("miErgLiveAdd");
  Run("miErgLiveAdd");
  ASSERT_EQ(Forms().size(), 2);
  for (TWindowForm *form : Forms()) {
    EXPECT_TRUE(Item("miErgLiveShow")->isHidden());
    form->close();
    QCoreApplication::processEvents();
  }
  EXPECT_FALSE(Item("miErgLiveShow")->isHidden());
}

} // namespace
