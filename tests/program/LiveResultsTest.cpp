#include "kit/MainTest.h"
#include "reports/list/BaseReportForm.h"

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

TEST_F(LiveResultsTest, EachDisplayComesBackToItsScreenWithItsClasses)
{
  Start();
  const auto displays = [this] {
    QStringList texts;
    for (TWindowForm *form : Forms()) {
      auto *list = qobject_cast<TBaseReportForm *>(form);
      texts += QString("%1: %2").arg(list->x()).arg(list->spAuswahl->SelectedKeys().value(0).toInt());
    }
    return texts.join(", ");
  };
  for (int katNr = 1; katNr <= 2; ++katNr) {
    Run("miErgLiveAdd");
    auto *list = qobject_cast<TBaseReportForm *>(Forms().last());
    list->resize(700, 300);
    list->move(10 * katNr, 20);
    list->tvReportAuswahl->SelectWhere([=](const TGridRecord &kat) { return kat.Int("KatNr") == katNr; });
  }
  const QString before = displays();
  EXPECT_TRUE(before.contains("10: 1") && before.contains("20: 2")) << before;
  Run("miErgLiveClose");
  EXPECT_EQ(displays(), "");
  Run("miErgLiveShow");
  EXPECT_EQ(displays(), before);
}

} // namespace
