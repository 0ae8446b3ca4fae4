#include "Showcase.h"
#include "kit/TestKit.h"

class ControlsTest : public TAppTest
{
};

TEST_F(ControlsTest, Picture)
{
  TShowcase window;
  window.resize(900, 560);
  TakePicture(window, "controls");
  QTest::mouseClick(window.miLayout, Qt::LeftButton);
  TakePicture(window, "controls-menu");
}
