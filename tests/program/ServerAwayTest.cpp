// The event lies on a server, which goes away while people work.

#include "entries/windows/TolvaMldForms.h"
#include "finish/windows/ZRZielZeitnahmeForms.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/ListKit.h"
#include "kit/MeldeKeys.h"
#include "kit/ServerFolder.h"
#include "kit/WKTest.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "simulator/SimStation.h"

namespace {

class ServerAwayTest : public TWKTest
{
protected:
  void SetUp() override
  {
    Server.Mount(EventFolder(), "nfs4", Folder() + "/mounts");
    TWKTest::SetUp();
  }
  void TearDown() override
  {
    Return();
    TWKTest::TearDown();
    Server.Mounts.clear();
  }

  void GoAway()
  {
    Server.IsAway = true;
    ASSERT_TRUE(RunUntil([&] { return !IsReachable(EventFolder()); })); // an answer counts for a moment
    Server.Hung.clear();
  }
  void Return()
  {
    Server.IsAway = false;
    ASSERT_TRUE(RunUntil([&] { return IsReachable(EventFolder()); }));
  }

  const TSimStation Station;
};

TEST_F(ServerAwayTest, NoWindowStandsStillAndNothingIsLost)
{
  const int anna = Teiln("Anna Berger", Kat("HE"), Club("Berg"),
                         {{"StartNr", 1}, {"Start1", Zeit("0:05:00")}, {"IstStartgeld", 10}});
  TMeldeKeys meldungen;
  meldungen.Open();
  meldungen.GoTo("Vorname");
  TypeText("Eva");
  Script.Expect("Lesestationen sind hier nicht erlaubt.");
  const auto zeitnahme = OpenWindow<TZRZielZeitnahmePCUhrForm>();
  const auto liste = OpenList("TTolvaRptErgKategorienForm");
  Control<QAbstractButton>(*liste, "fld_AutoDrucken")->setChecked(false);
  Control<QAbstractButton>(*liste, "btn_AutoStart")->click();

  GoAway();
  QTest::keyClick(zeitnahme, Qt::Key_Space);
  EXPECT_TRUE(zeitnahme->btn_NotfallEnde->isVisible());
  for (QTimer *timer : liste->findChildren<QTimer *>("ErgAutoTimer"))
    if (timer->isActive())
      QMetaObject::invokeMethod(timer, "timeout");
  EXPECT_TRUE(liste->stf_Hint->text().contains("Laufwerk nicht bereit")) << liste->stf_Hint->text();
  EXPECT_TRUE(CloseWindow(liste));
  Script.Expect("Laufwerk nicht bereit", mrOk);
  Click(meldungen.Form->miPost);
  EXPECT_EQ(Server.Hung.join('\n'), "");

  Return();
  Click(meldungen.Form->miPost);
  EXPECT_EQ(Wert("Teiln", anna, "Vorname").toString(), "Eva");
  Click(zeitnahme->btn_NotfallEnde);
  EXPECT_EQ(Anzahl("FinishLog1"), 1);
  Script.Expect("wirklich die Zeitnahme beenden", mrYes);
  EXPECT_TRUE(CloseWindow(zeitnahme));
  EXPECT_TRUE(CloseWindow(meldungen.Form));

  GoAway();
  WKDaten.reset();
  CloseDataFolder({});
  EXPECT_EQ(Server.Hung.join('\n'), "");
}

TEST_F(ServerAwayTest, ABoxTellsThatASlowServerIsBeingRead)
{
  struct TWatch : QObject {
    QString Text;
    bool eventFilter(QObject *object, QEvent *event) override
    {
      if (event->type() == QEvent::Show && object->objectName() == "Wartebox")
        Text = object->findChild<QLabel *>("fld_Label")->text();
      return false;
    }
  } watch;
  WKDaten.reset();
  CloseDataFolder({});
  qApp->installEventFilter(&watch);
  Server.CallTime = std::chrono::milliseconds(5);
  WKDaten = OpenWKDaten<TTolvaWKDaten>(EventFolder());
  Server.CallTime = {};
  EXPECT_TRUE(watch.Text.startsWith("Die Daten werden gelesen:")) << watch.Text;
}

} // namespace
