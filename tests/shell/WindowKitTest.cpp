#include "kit/WindowKit.h"

#include <gtest/gtest-spi.h>

namespace {
class WindowKitTest : public TAppTest
{
};

TEST_F(WindowKitTest, ADialogThatNobodyExpectedFailsTheTestByItsName)
{
  QDialog dialog;
  dialog.setWindowTitle("Stray");
  EXPECT_NONFATAL_FAILURE(dialog.exec(), "unexpected dialog: QDialog \"Stray\"");
}
} // namespace
