/*
 * Opens the elite window by its menu command, clicks its two buttons in turn and compares the
 * class of the window opened last.
 */
#include "kit/MainTest.h"

namespace {

class EliteWindowTest : public TMainTest
{
};

TEST_F(EliteWindowTest, ItsButtonsOpenItsTwoLists)
{
  Start();
  Run("miMldElite");
  TWindowForm *elite = Forms().first();
  for (const auto &[button, list] :
       {std::pair{"miRptUebersicht", "TZRRptMldEliteForm"}, {"miEliteVerteilen", "TZRRptMldEliteVerteilenForm"}}) {
    Click(Control<QWidget>(*elite, button));
    EXPECT_STREQ(Forms().last()->metaObject()->className(), list);
  }
}

} // namespace
