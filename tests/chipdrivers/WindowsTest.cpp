// A window with a station, the dialog that reads controls, and the settings.
#include "DriverTest.h"
#include "chipdrivers/windows/OLChipSIStationenAuslesenForm.h"
#include "chipdrivers/windows/ZRChipCfgForm.h"
#include "foundation/controls/VNListbox.h"
#include "foundation/text/MLTranslator.h"
#include "kit/DemoTest.h"
#include "kit/WindowKit.h"
#include "scoring/ScoreAuswertung.h"

namespace {

// A small window that owns a TChipStation and notes each card's number. A card runs through OnCard
// first and is acknowledged afterwards, so whatever OnCard does happens while the station still
// waits for its signal.
class TReadingForm : public TFormMessageReceiver<QWidget>, public TFormCore
{
public:
  explicit TReadingForm(TChipStationCfg cfg = {.TakesEveryCard = true, .StartsByItself = true})
      : TFormCore(this)
  {
    TBuild page(this);
    TBuild menu = page.Panel<TVNMenuBar>("mnWorkMenue");
    Station.BuildMenu(menu);
    page.Stretch();
    page.Panel<TVNStatusLine>("StatusLine").Add(VN(stf_Hint));
    cfg.OnCard = [this](const TControlCard &card) {
      Cards += card.ChipNr();
      if (OnCard)
        std::exchange(OnCard, {})();
      Station.SetSignal(card);
    };
    // Comes last, since opening can already report into the menu and the hint, and cfg must have
    // its OnCard by then.
    Station.Open(cfg);
  }

  // Adds 1 for a StationDialog message and 0 for others.
  void HandleFormMessage(TFormMessage &message) override { StationsRead += message.Msg == TFormMsg::StationDialog; }

  TChipStation Station{this, FormEtappe};
  TVNLabel *stf_Hint;
  QList<int> Cards;
  std::function<void()> OnCard;
  int StationsRead = 0;
};

class ChipStationTest : public TWKTest
{
};

TEST_F(ChipStationTest, ReadingGoesOnAfterTheCableWasPulled)
{
  TReadingForm form;
  std::optional<TSimStation> plugged;
  // The function runs while the message is on screen. Plugging in a station there must be enough
  // to make the window ready, with no further click.
  Script.Expect("Kein Chip-Geraet angeschlossen", mrOk, [&] { // it stands there until then
    plugged.emplace();
    EXPECT_TRUE(RunUntil([&] { return form.Station.IsReady(); }));
  });
  form.Station.AfterVisible();
  ASSERT_TRUE(form.Station.IsReady());
  TSimStation &station = *plugged;
  EXPECT_TRUE(station.Read("8000001 31@10:05:00"));

  // Clears the beeps of the card just read, so that the error beep checked below comes from the
  // pulled cable.
  TakeBeeps();
  station.Unplug();
  ASSERT_SOON(form.stf_Hint->text().contains("Kabel"));
  EXPECT_EQ(form.Station.CSLed->LedStatus(), ChipLSClosed);
  EXPECT_TRUE(TakeBeeps().contains(TBeep::Error));
  station.Plug();
  ASSERT_SOON(form.Station.IsReady());
  EXPECT_EQ(form.Station.DeviceName(), station.PortName());
  EXPECT_EQ(form.stf_Hint->text(), "");
  EXPECT_TRUE(station.Read("8000002 31@10:05:00"));
  EXPECT_EQ(form.Cards, (QList<int>{8000001, 8000002}));
}

TEST_F(ChipStationTest, NoOtherPortStandsInForAPulledCable)
{
  WKDaten->ChipSystem = 0;
  TSimStation reader(TSimStation::Emit250), modem(TSimStation::Emit250);
  modem.Unplug();
  TReadingForm form;
  ASSERT_TRUE(form.Station.Start());
  // A second port appears while the reader is in use. Starting again must stay with the reader.
  modem.Plug();
  ASSERT_TRUE(form.Station.Start());
  reader.Unplug();
  // With the reader gone the list can only show the other port, but it must not be opened in its
  // place: the window stays not ready until the reader is back.
  ASSERT_SOON(form.Station.DeviceName() == modem.PortName());
  EXPECT_FALSE(form.Station.IsReady());
  reader.Plug();
  ASSERT_SOON(form.Station.IsReady());
  EXPECT_EQ(form.Station.DeviceName(), reader.PortName());
}

TEST_F(ChipStationTest, TheChosenStationIsFoundAgainUnderAnotherName)
{
  TSimStation first, second;
  // The device list is sorted by name, so the station with the greater port name is entry 1, the
  // one chosen below.
  TSimStation *last = first.PortName() < second.PortName() ? &second : &first;
  {
    TReadingForm form;
    // Qt emits activated only for a choice by the user, not for setCurrentIndex(), so the signal
    // is sent by hand.
    emit form.Station.fld_CSDevice->activated(1);
    EXPECT_TRUE(form.Station.IsReady());
    form.Station.Close();
  }
  // Plugging in again gives the station a new port name. A fresh window must recognise the station
  // itself, not the old name.
  last->Plug();
  EXPECT_EQ(TReadingForm().Station.DeviceName(), last->PortName());
}

TEST_F(ChipStationTest, AStationThatAnotherWindowHoldsSaysSoAndIsPassedOver)
{
  TSimStation station;
  TReadingForm holder;
  ASSERT_TRUE(holder.Station.Start());
  TReadingForm form(TChipStationCfg{});
  EXPECT_TRUE(form.Station.fld_CSDevice->currentText().endsWith("(belegt)"));
  Script.Expect("Ein anderes Fenster");
  EXPECT_FALSE(form.Station.Start());
  // The failed attempt of the second window must not disturb the first, which goes on reading.
  EXPECT_TRUE(station.Read("8000001"));

  TSimStation other;
  EXPECT_TRUE(form.Station.Start());
  EXPECT_EQ(form.Station.DeviceName(), other.PortName());
}

TEST_F(ChipStationTest, APortThatTheUserMayNotOpenSaysWhatToDo)
{
  TSimStation station;
  QFile::setPermissions(station.PortLocation(), {});
  // Root can open a port whatever its permissions say, so the guard has to stay alive until the
  // end of the test.
  const TReadOnlyFolder notAsRoot(Folder("Any"));
  TReadingForm form;
  EXPECT_TRUE(form.Station.fld_CSDevice->currentText().endsWith("(keine Berechtigung)"));
  Script.Expect("dialout");
  EXPECT_FALSE(form.Station.Start());
}

TEST_F(ChipStationTest, CardsThatComeWhileOneIsHandledWaitTheirTurn)
{
  // Both settings queue the two waiting cards. With TakesEveryCard all three are handled in turn;
  // without it only the newest waiting one is, so 8000002 is skipped.
  for (const bool every : {true, false}) {
    TSimStation station;
    TReadingForm form(TChipStationCfg{.TakesEveryCard = every});
    ASSERT_TRUE(form.Station.Start());
    form.OnCard = [&] {
      for (const int count : {1, 2}) {
        station.Insert(QString::number(8000001 + count));
        // Runs the event loop inside the card handler, so the driver can queue the next card while
        // the first is still being handled.
        ASSERT_SOON(form.Station.Treiber().ControlcardListe.size() == count);
      }
    };
    station.Insert("8000001");
    ASSERT_SOON(station.IsAcknowledged());
    EXPECT_EQ(form.Cards, every ? (QList<int>{8000001, 8000002, 8000003}) : (QList<int>{8000001, 8000003}));
  }
}

TEST_F(ChipStationTest, AWindowMayGoWhileItsStationIsWaitedFor)
{
  TSimStation station;
  auto form = std::make_unique<TReadingForm>();
  // Deletes the window while its own Start() is waiting for the answer. Start() must leave by
  // TAbort and not touch the destroyed members on its way out.
  station.OnRequest = [&](const QByteArray &) {
    form.reset();
    return true;
  };
  EXPECT_THROW(form->Station.Start(), TAbort);
}

TEST_F(ChipStationTest, AControlReadTwiceHasEachPunchOnceAndACancelStoresNothing)
{
  TSimStation station;
  QStringList cards;
  // The minutes run from 10 to 49, so they have two digits without padding and each card has a
  // time of its own.
  for (int i = 0; i < 40; ++i)
    cards += QString("%1 31@10:%2:00").arg(8000001 + i).arg(10 + i);
  station.PutControl(31, cards, 10);
  TReadingForm owner(TChipStationCfg{});
  // A QPointer turns null if the dialog is deleted when it closes, so the test never holds a
  // dangling pointer.
  const QPointer dialog = CreateForm<TOLChipSIStationenAuslesenForm>(&owner);
  const TTable punchDB = WKDaten->CreateWKTable("SIPunch1");
  dialog->SetParametersStempel(punchDB);
  dialog->show();

  // Closing the dialog at a request of the reading counts as a cancel. False lets the station
  // answer all the same, so data still arrives after the cancel and must not be stored.
  station.OnRequest = [&](const QByteArray &request) {
    if (request.startsWith("\x02\x81"))
      dialog->close();
    return false;
  };
  dialog->btn_ReadStation->click();
  // One sum for three checks: no station row, no punch row and no message to the owner.
  EXPECT_EQ(Anzahl("SIStation1") + Anzahl("SIPunch1") + owner.StationsRead, 0);
  station.OnRequest = {};
  dialog->btn_ReadStation->click();
  // The second full reading returns the 40 known punches and one new one.
  station.PutControl(31, cards << "204711 31@13:00:00", 10);
  dialog->btn_ReadStation->click();

  // Each of the two completed readings adds a station row and a message, but the punches total 41
  // and not 81, because known ones are not stored again.
  EXPECT_EQ(std::tuple(Anzahl("SIStation1"), Anzahl("SIPunch1"), owner.StationsRead), std::tuple(2, 41, 2));
  EXPECT_TRUE(dialog->fld_Stationen->item(1)->text().endsWith("31 (Nr. 500031): 41 Stempel, davon 1 neu"));
  const TWerte last{{"ChipNr", 204711},      {"ChipStempel", Clock(13, 0)}, {"ChipStempelTag", 6}, {"ChipStempelP", 31},
                    {"Boardnumber", 500031}, {"WKZeit", KeineZeit},         {"ModeId", 10}};
  for (const auto &[field, value] : last)
    EXPECT_EQ(Wert("SIPunch1", 41, field), value) << field;
  TakePicture(*dialog, "stationen-auslesen");
  EXPECT_TRUE(CloseWindow(dialog));
  // The dialog must have released the port, or the owner could not start here.
  ASSERT_TRUE(owner.Station.Start());
  EXPECT_TRUE(station.Read("8000001"));
}

// --- settings

class ChipCfgTest : public TWKTest
{
protected:
  // The steps are registered first, because EditChipOptions() opens the dialog and they have to
  // run inside it. The cast to a reference throws if another dialog appears.
  template <class TForm> static void Edit(const std::function<void(TForm &)> &steps, bool allowNullzeit = true)
  {
    OnNextDialog([steps](QWidget &dialog) { steps(dynamic_cast<TForm &>(dialog)); });
    WKDaten->EditChipOptions(nullptr, nullptr, 1, allowNullzeit, true);
  }
  // A dialog that refuses its input stays open, so visibility tells whether OK was accepted.
  static bool OK(QWidget &dialog) // true when that ended it
  {
    Control<QAbstractButton>(dialog, "btn_OK")->click();
    return !dialog.isVisible();
  }
  // Reads the settings back from the database first, so that a change left only in memory is not
  // mistaken for a stored one.
  static TChipOptions Stored()
  {
    WKDaten->ReadWKCfg();
    return WKDaten->EtappeChipOptions[1];
  }
};

TEST_F(ChipCfgTest, AChangedZeroTimeOrStartMovesTheTimesOfCardsReadBefore)
{
  const int he = Kat("HE"), de = Kat("DE");
  const int anna = Teiln("Anna Berger", de, {}, {{"Start1", 0}});
  Edit<TZRSICfgForm>([](auto &form) {
    form.fld_PunchStartzeit->setChecked(true);
    form.fld_PunchZielzeit->setChecked(true);
    form.fld_StPAlleKat->setChecked(false);
    // Entry 0 is HE and entry 1 is DE, as the stored flags below show. Anna runs in DE, so her
    // start punch is not to count yet.
    form.fld_StPKat->SetChecked(0, true);
    form.fld_StPKat->SetChecked(1, false);
    EXPECT_TRUE(OK(form));
  });
  EXPECT_EQ(std::pair(Wert("Kat", he, "EmitStartpunchKat1"), Wert("Kat", de, "EmitStartpunchKat1")),
            std::pair(QVariant(true), QVariant(false)));

  TRig<TSITreiber> rig;
  rig.Start();
  rig.Station.Insert("8000001 start@10:02:00 31@10:05:00 finish@10:40:00");
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  TScoreAuswertung auswertung(1);
  rig.Next().ReadInto(auswertung.Satz);
  auswertung.StoreSatz(teiln);
  const auto zeiten = [&] {
    return std::pair(Wert("Teiln", anna, "Start1").toInt(), Wert("Teiln", anna, "Ziel1").toInt());
  };
  // The zero time is 10:00, so the finish at 10:40 gives 0:40:00. The start punch at 10:02 is
  // ignored for DE and the start stays 0.
  EXPECT_EQ(zeiten(), std::pair(0, Zeit("0:40:00")));

  Edit<TZRSICfgForm>([](auto &form) {
    form.fld_StPAlleKat->setChecked(true);
    EXPECT_TRUE(OK(form));
  });
  // Now the start punch counts for all categories, and the card stored earlier is evaluated anew:
  // 10:02 becomes 0:02:00.
  EXPECT_EQ(zeiten(), std::pair(Zeit("0:02:00"), Zeit("0:40:00")));

  const int getippt = Teiln("Otto Moser", he, {}, {{"Start1", Zeit("0:30:00")}, {"OrgStart1", Zeit("0:30:00")}});
  // Yes keeps the times of day. With the zero time moved from 10:00 to 9:30, each stored time
  // grows by 30 minutes: 0:02 to 0:32, 0:40 to 1:10, and the typed start from 0:30 to 1:00.
  Script.Expect("ihre Uhrzeit behalten", mrYes);
  Edit<TZRSICfgForm>([](auto &form) {
    form.fld_Nullzeit->SetWert(Clock(9, 30));
    EXPECT_TRUE(OK(form));
  });
  EXPECT_EQ(zeiten(), std::pair(Zeit("0:32:00"), Zeit("1:10:00")));
  EXPECT_EQ(Wert("Teiln", getippt, "Start1"), Zeit("1:00:00"));
  EXPECT_EQ(Wert("Teiln", getippt, "OrgStart1"), Zeit("1:00:00"));
  TScoreAuswertung later(1);
  ASSERT_TRUE(later.Evaluate(teiln));
  // The punches follow as well: 10:05 less 9:30 is 0:35:00.
  EXPECT_EQ(later.Satz.Stempel[0].CodeZeit, Zeit("0:35:00"));

  Script.Expect("Von frueheren Tagen"); // the event was copied with its runs
  Edit<TZRSICfgForm>([](auto &form) {
    form.fld_nzDatum->SetDate(QDate::currentDate().addDays(2));
    EXPECT_TRUE(OK(form));
  });
}

TEST_F(ChipCfgTest, ATimeLimitThatReachesTheDurationIsPointedOut)
{
  Kat("6h", {{"ZeitLimit1", 6 * ZeitStunde}});
  Kat("24h", {{"ZeitLimit1", 24 * ZeitStunde}});
  // Stored as not yet confirmed, so that the test can see that a refused OK leaves it so and an
  // accepted one sets it.
  WKDaten->EtappeChipOptions[1].ChipOptionsOK = false;
  WKDaten->WriteWKCfg();
  Script.Expect("Zeitlimit von 24h erreicht", mrNo).Expect("Funkposten");
  Edit<TZRSICfgForm>(
      [](auto &form) {
        EXPECT_FALSE(form.fld_nzDatum->isEnabled());
        form.fld_PunchZielzeit->setChecked(true);
        form.fld_ZielpostenTyp->setCurrentIndex(1);
        form.fld_WKDauer->setCurrentIndex(1);
        // The answer No returns to the dialog, and nothing may have been written. Only the longer
        // duration, stored as 24, is accepted.
        EXPECT_FALSE(OK(form));
        EXPECT_FALSE(Stored().ChipOptionsOK);
        form.fld_WKDauer->setCurrentIndex(2);
        EXPECT_TRUE(OK(form));
      },
      false);
  EXPECT_EQ(std::tuple(Stored().ChipOptionsOK, Stored().WKDauerSI, Stored().ZielpostenTyp), std::tuple(true, 24, 1));
}

TEST_F(ChipCfgTest, EmitNeedsAFinishCodeAndTheStationFollowsTheDeviceType)
{
  WKDaten->ChipSystem = 0;
  WKDaten->WriteWKCfg();
  TSimStation station(TSimStation::EmitMTR);
  TReadingForm window;
  OnNextDialog([](QWidget &dialog) {
    auto &form = dynamic_cast<TZREmitCfgForm &>(dialog);
    form.fld_PunchZielzeit->setChecked(true);
    form.fld_LeseGeraet->setCurrentIndex(emMTR);
    // One dialog, three tries: no code and 251 are refused and leave it open, 175 is accepted and
    // ends it. The first code field stays empty, so the second alone is enough.
    for (const QVariant &code : {QVariant(), QVariant(251), QVariant(175)}) {
      form.fld_ZielCodeNr1->SetValue({});
      form.fld_ZielCodeNr2->SetValue(code);
      EXPECT_EQ(OK(form), code == 175);
    }
  });
  window.Station.EditSettings();
  EXPECT_TRUE(Stored().EmitZielCodesDa() && Stored().IsEmitZielCode(175));
  // The window was opened before the device type changed and is not restarted here. Reading the
  // card shows that its station has switched to the new type by itself.
  station.Read("214807 31@10:05:00");
  ASSERT_SOON(window.Cards == QList{214807});
}

// --- on the demo event

class StationDemoTest : public TDemoTest
{
};

TEST_F(StationDemoTest, TheDialogsFitInBothLanguages)
{
  TMLTranslator translator(nullptr);
  for (const int language : {2, 3}) {
    translator.SetLanguage(language);
    for (const QString name : {"TZRMTSICfgForm", "TZRMTEmitCfgForm"}) {
      const auto dialog = CreateDlgByName(name, nullptr, 1);
      TakePicture(*dialog, name + QString::number(language));
      // The limits hold for both languages, since longer texts can widen a dialog.
      EXPECT_TRUE(dialog->width() < 1000 && dialog->height() < 600) << name;
      EXPECT_EQ(Control<QComboBox>(*dialog, "fld_ZielpostenTyp")->itemText(1),
                language == 2 ? "Online-Stempel" : "Online punch");
    }
  }
}

TEST_F(StationDemoTest, TheCommandPlaysTheRunnersWhoAreStillOut)
{
  QProcess command;
  command.start(QCoreApplication::applicationDirPath() + "/../../simulate-station", {EventFolder()});
  // The command runs as a process of its own, so its station has to appear in the device list
  // before the window is built.
  ASSERT_SOON(!ListSerialDevices().isEmpty());
  TReadingForm form;
  ASSERT_TRUE(form.Station.Start());
  // Each empty line sends in the next runner who is still out, here 11 and 12. The word is passed
  // over, and a number is taken as the chip to play.
  command.write("\n\nnonsense\n7654321\n");
  // The end of its input lets the command finish.
  command.closeWriteChannel();
  ASSERT_SOON(command.state() == QProcess::NotRunning);
  EXPECT_EQ(form.Cards,
            (QList<int>{Wert("Teiln", 11, "ChipNr1").toInt(), Wert("Teiln", 12, "ChipNr1").toInt(), 7654321}));
  const QByteArray printed = command.readAll();
  EXPECT_EQ(printed.count("punches: acknowledged"), 3) << printed.constData();
  // The leading blank keeps counts such as "10 punches" from matching. Even the chip that was
  // typed in must bring punches.
  EXPECT_FALSE(printed.contains(" 0 punches"));
}

} // namespace
