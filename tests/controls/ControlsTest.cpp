#include "Showcase.h"
#include "foundation/controls/Style.h"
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

TEST_F(ControlsTest, Scratch)
{
  EnsureHouseStyle();
  QWidget window;
  auto *layout = new QVBoxLayout(&window);
  layout->addWidget(new QLabel("eins\r\nzwei"));
  auto *label = new TVNLabel;
  label->setText("eins\r\nzwei");
  layout->addWidget(label);
  auto *button = new TVNButton;
  button->setText("eins\r\nzwei");
  layout->addWidget(button);
  for (int size : {40, 24}) {
    for (bool bold : {false, true}) {
      auto *text = new QLabel("Einstellungen der Kategorien 0123456789");
      QFont font = GetAppFont(bold);
      font.setPixelSize(size);
      text->setFont(font);
      layout->addWidget(text);
    }
  }
  qDebug() << GetAppFont() << QFontInfo(GetAppFont(true)).family() << QFontInfo(GetAppFont(true)).bold() << QFontDatabase::styles("Tahoma");
  TakePicture(window, "scratch");
}
