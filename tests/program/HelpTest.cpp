/*
 * Presses F1 in a window and checks which heading of the handbook it leads to. A handler for file
 * URLs stands in for the browser: it reads the page it is given, follows the url in it and keeps
 * the heading whose id is the fragment.
 */
#include "kit/MainTest.h"
#include "platform/files/TextFile.h"

#include <QDesktopServices>

namespace {

class TBrowser : public QObject
{
  Q_OBJECT
public:
  TBrowser()
  {
    qputenv("BROWSER", "this");
    QDesktopServices::setUrlHandler("file", this, "Open");
  }
  ~TBrowser() override { QDesktopServices::unsetUrlHandler("file"); }
  QString Heading; // where the file that it was given leads

public slots:
  void Open(const QUrl &url)
  {
    const QString signpost = ReadTextFile(url.toLocalFile());
    const QUrl topic = url.resolved(QRegularExpression("url=([^\"]+)").match(signpost).captured(1));
    const QRegularExpression heading("<h\\d>.*id=\"" + topic.fragment() + "\".*");
    Heading = heading.match(ReadTextFile(topic.toLocalFile())).captured().remove(QRegularExpression("<.*?>"));
  }
};

using HelpTest = TMainTest;

TEST_F(HelpTest, F1OpensTheTopicOfTheWindowInTheUsersLanguage)
{
  TBrowser browser;
  const auto helpOf = [&](QWidget *window) {
    Activate(window);
    QTest::keyClick(window, Qt::Key_F1);
    // Empties the heading, so that a key press without effect cannot pass with the previous
    // answer.
    return std::exchange(browser.Heading, {});
  };
  Start();
  EXPECT_EQ(helpOf(Main.get()), "Ihr erster Wettkampf");
  Quit();
  OpenDemo(Score);
  AppCfg->Sprache = English;
  Start();
  Run("miBahnRegeln");
  EXPECT_EQ(helpOf(Forms().first()), "Rules");
}

} // namespace

#include "HelpTest.moc"
