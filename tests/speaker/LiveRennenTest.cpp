// A whole class, worked out by hand: every punch comes from another process through the server, and after each of them
// all windows of the speaker say the same.
#include "chipdrivers/net/StempelSender.h"
#include "simulator/SimStation.h"
#include "speaker/Anzeigetafel.h"
#include "speaker/Biografien.h"
#include "speaker/FunkNetz.h"
#include "speaker/Vorwarnung.h"

namespace {

// The forest as a process of its own: it sends one punch to the server on this machine and ends
// with 0 once OnSent has come, or with 1 when 60 seconds pass without it. The arguments are port,
// kind of station, station number, card number, weekday and hundredths of a second since midnight,
// in the order in which Funk lists them. OnFailed does nothing, so a failure shows up as the
// timeout.
const TProcessStep Wald("Wald", [](const QStringList &arguments) {
  const auto zahl = [&](int i) { return arguments[i].toInt(); };
  TStempelSender sender(TStempelArt::Chiffriert);
  bool isDa = false;
  sender.OnSent = [&](const QList<int> &) { isDa = true; };
  sender.OnFailed = [](const QList<int> &) {};
  sender.OnStatus = [](TStempelSender::TStatus) {};
  sender.OnOpen = [] {};
  sender.SetZiel({"127.0.0.1", zahl(0), "geheim"});
  sender.Send(1, {"Wald", quint8(zahl(1)), quint16(zahl(2)), zahl(3), zahl(4), zahl(5)});
  return int(!RunUntil([&] { return isDa; }, 60'000));
});

// Runs one and the same race as stage 1 or as stage 2, depending on the parameter. In stage 2 all
// numbered runners bring the same hour along, so totals grow by an hour while the places stay as
// they are.
class LiveRennenTest : public TWKTest, public testing::WithParamInterface<int>
{
protected:
  // Start numbers, which also serve as record ids in Teiln: SetUp enters these runners first and
  // in this order. A name put in the middle would shift the numbers in the expected rankings.
  enum { Anna = 1, Berta, Clara, Dora, Emil, Fritz, Gerda, Hans, Ida, Nie, Jana, Karl };
  enum { Ziel = 0 };

  LiveRennenTest()
      : TWKTest(2)
  {
  }

  void SetUp() override
  {
    TWKTest::SetUp();
    WKDaten->aktEtappe = Etappe;
    WKDaten->WriteWKCfg();
    // Control 31 is visited twice, so its code alone does not tell which visit a punch belongs to;
    // SpKat lists it once as PNr 1 and once as PNr 3.
    const int bahn = Bahn("Lang", {31, 32, 31}, Etappe);
    HE = Kat("HE", {{"BahnNr" + QString::number(Etappe), bahn}, {"EtOK1", true}, {"EtOK2", true}});
    for (const int pNr : {1, 3})
      Neu(Tabelle::SpKat[Etappe], {{"KatNr", HE}, {"PNr", pNr}, {"CodeNr", 31}});
    for (int nr = Anna; nr <= Karl; ++nr) {
      TWerte werte{{"StartNr", nr}, {Feld::ChipNr[Etappe], 8000000 + nr}};
      if (Etappe == 2)
        werte += {{"Start1", 0}, {"Ziel1", int(ZeitStunde)}, {"Zeit1", int(ZeitStunde)}};
      // Starts are two minutes apart: Anna at 0:00, Berta at 2:00, Jana at 20:00. The qMin lets
      // Karl start together with Jana, his team mate.
      werte += {{Feld::Start[Etappe], qMin<int>(nr, Jana) * 2 * ZeitMinute - 2 * ZeitMinute}};
      Teiln(QString("Nr%1 X").arg(nr), HE, {}, werte);
    }
    Teiln("Gast X", HE, {}, {{Feld::MldKen[Etappe], false}}); // runs another day
    Aendern("Teiln", Dora, {{Feld::AKKen[Etappe], true}});
    Team("Duo", HE, {Jana, Karl});
    StoreBiografie(Fritz, "Meister", true);
  }

  QDateTime Um(const QString &zeit) const
  {
    // Zeit counts hundredths of a second, hence the factor 10 for milliseconds: "0:10:00" becomes
    // 10:10 on the day of the stage.
    return QDateTime(WKDaten->EtappeNzDatum[Etappe], QTime(10, 0)).addMSecs(10LL * Zeit(zeit));
  }

  // From the forest, until the server has answered that it is stored.
  void Funk(int wer, const QString &zeit, int pNr) const
  {
    const QDateTime um = Um(zeit);
    QStringList arguments;
    // The order must match the indices that Wald reads. Qt numbers Sunday as 7, and the modulo
    // turns it into 0. The card number is built as in SetUp, so the punch finds its runner.
    for (const int zahl : {Port, int(pNr == Ziel ? opFinish : opControl), pNr == Ziel ? 10 : 31, 8000000 + wer,
                           um.date().dayOfWeek() % 7, um.time().msecsSinceStartOfDay() / 10})
      arguments += QString::number(zahl);
    const auto wald = TProcessStep::Start("Wald", arguments);
    ASSERT_TRUE(RunUntil([&] { return wald->state() == QProcess::NotRunning; }, 60'000));
    ASSERT_EQ(wald->exitCode(), 0);
  }

  const int Etappe = GetParam(), Port = FreePort();
  int HE = 0;
};

TEST_P(LiveRennenTest, EveryWindowSaysWhatTheTableSays)
{
  // Each ranking is the one at the control just punched, with times from the runner's own start:
  // Clara starts at 4:00, so her punch at 0:13:00 gives 9:00. Equal times share a place and the
  // next place is skipped, as in 2, 2, 4.
  const struct {
    QString Um;
    int Wer, PNr;
    QString Rangliste; // there, from then on: place, start number, time
  } schritte[] = {
      {"0:10:00", Anna, 1, "1 1 10:00"},
      {"0:12:00", Berta, 1, "1 1 10:00, 1 2 10:00"},
      {"0:13:00", Clara, 1, "1 3 9:00, 2 1 10:00, 2 2 10:00"},
      {"0:14:00", Dora, 1, "1 3 9:00, 2 1 10:00, 2 2 10:00"}, // she does not compete
      {"0:20:00", Emil, 1, "1 3 9:00, 2 1 10:00, 2 2 10:00, 4 5 12:00"},
      {"0:21:00", Fritz, 1, "1 3 9:00, 2 1 10:00, 2 2 10:00, 4 6 11:00, 5 5 12:00"},
      {"0:25:00", Gerda, 1, "1 3 9:00, 2 1 10:00, 2 2 10:00, 4 6 11:00, 5 7 13:00"}, // Emil has given up
      {"0:30:00", Anna, 3, "1 1 30:00"},
      {"0:31:00", Jana, 1, "1 3 9:00, 2 1 10:00, 2 2 10:00, 4 6 11:00, 4 11 11:00, 6 7 13:00"},
      {"0:31:20", Karl, 1, "1 3 9:00, 2 1 10:00, 2 2 10:00, 4 6 11:00, 4 11 11:00, 6 7 13:00"}, // for his team
      {"0:32:00", Clara, 3, "1 3 28:00, 2 1 30:00"},
      {"0:34:00", Berta, 3, "1 3 28:00, 2 1 30:00, 3 2 32:00"},
      {"0:40:00", Anna, Ziel, "1 1 40:00"},
      {"0:42:00", Berta, Ziel, "1 1 40:00, 1 2 40:00"},
      {"0:44:30", Clara, Ziel, "1 1 40:00, 1 2 40:00, 3 3 40:30"},
  };
  const int vorher = Etappe == 2 ? int(ZeitStunde) : 0; // everybody took an hour on the first stage
  const auto server = OpenWindow<TZRSpMonOnlineServerForm>();
  StartEmpfang(server->Empfang, Port, "geheim");

  TLiveZeiten live(Etappe);
  TSpeakerTafel tafel(live);
  tafel.Posten = {{1, 31}, {3, 31}};
  live.MitVorher = Etappe == 2;
  // The windows are loaded at 0:09:00, before the first punch, so that what comes later can count
  // as news.
  tafel.Load(HE, Um("0:09:00"));
  TVorwarnung imWald(live), amZiel(live);
  amZiel.CodeNr = FunkZiel;
  imWald.CodeNr = 31;
  for (TVorwarnung *vorwarnung : {&imWald, &amZiel}) {
    vorwarnung->Kategorien = {HE};
    vorwarnung->Load(Um("0:09:00"));
  }
  TAnzeigetafel anzeige(live);
  anzeige.KatNr = HE;
  anzeige.Punkte();
  const auto list = OpenList("TZRRptErgSpKategorienForm", 6120001);
  if (Etappe == 2)
    Control<QAbstractButton>(*list, "fld_ShowGesamtzeit")->setChecked(true);

  QMap<int, QMap<int, std::pair<QString, QString>>> zwischen; // by start number and control: time and place
  for (const auto &schritt : schritte) {
    SCOPED_TRACE(schritt.Um.toStdString());
    // Emil gives up before Gerda's punch is sent, so her step already expects a ranking without
    // him.
    if (schritt.Wer == Gerda)
      Aendern("Teiln", Emil, {{Feld::NCKen[Etappe], int(ncAufgegeben)}});
    // An ASSERT inside Funk leaves just Funk; this wrapper ends the test as well.
    ASSERT_NO_FATAL_FAILURE(Funk(schritt.Wer, schritt.Um, schritt.PNr));

    // PNr 1 gives 1, PNr 3 gives 2, and the finish, 0, gives 0.
    const int spalte = (schritt.PNr + 1) / 2; // of the board; 0 = the finish
    // All windows share live. The board is refreshed with the first stage included, then the
    // switch goes back because the scoreboard is compared with plain stage times further down.
    live.MitVorher = Etappe == 2;
    tafel.Refresh(Um(schritt.Um), true);
    live.MitVorher = false;
    // The key sorts by place and then by start number: 2 and 1 give 201, 2 and 2 give 202. This
    // holds while ids stay below 100.
    QMap<int, QString> rangliste;
    QStringList neu;
    for (TTafelZeile &zeile : tafel.Zeilen) {
      const TTafelZelle &zelle = spalte == 0 ? zeile.Ziel : zeile.Posten[spalte - 1];
      if (zelle.Platz > 0)
        rangliste[100 * zelle.Platz + zeile.Stand.IdNr] =
            QString("%1 %2 %3").arg(zelle.Platz).arg(zeile.Stand.IdNr).arg(TWKZeit(zelle.Zeit - vorher).RptText());
      if (zeile.Neu.Was != TNeuheit::Keine)
        neu += QString("%1 at %2").arg(zeile.Stand.IdNr).arg(zeile.Neu.Was);
      // Without clearing, the news of this step would be counted again in the next one.
      zeile.Neu.Clear();
    }
    EXPECT_EQ(QStringList(rangliste.values()).join(", "), schritt.Rangliste);
    // Dora has no place but her punch is still expected as news; Karl's is not.
    const bool isNeu = schritt.Wer != Karl && schritt.PNr != Ziel; // a radio finish waits for the official one
    EXPECT_EQ(neu.join(", "), isNeu ? QString("%1 at %2").arg(schritt.Wer).arg(spalte) : "");

    TVorwarnung &vorwarnung = schritt.PNr == Ziel ? amZiel : imWald;
    vorwarnung.MitGesamt = Etappe == 2;
    // True is expected after Dora's and Karl's punches too, although no line is then marked as
    // new.
    EXPECT_TRUE(vorwarnung.Refresh(Um(schritt.Um)));
    // Start + 1 is the first visit to control 31 and Start + 2 the second.
    anzeige.Punkt = spalte == 0 ? int(TAnzeigetafel::Ziel) : TAnzeigetafel::Start + spalte;
    const QStringList zeilen = schritt.Rangliste.split(", ");
    // The prewarning does not share places, so it is compared with the position in the list:
    // Berta's 10:00 is place 1 on the board, but she stands second and the prewarning says 2.
    int position = 0, seine = 0;
    for (const QString &zeile : zeilen) {
      const QStringList werte = zeile.split(' ');
      const int nr = werte[1].toInt();
      ++position;
      if (nr == schritt.Wer)
        seine = position;
      const TAnzeigeBild bild = anzeige.Bild(nr, Um(schritt.Um));
      EXPECT_EQ(bild.Aktuell.Platz + ' ' + bild.Aktuell.StartNr + ' ' + bild.Aktuell.Zeit, zeile);
      EXPECT_EQ(bild.Fuehrender.StartNr, zeilen[0].split(' ')[1]);
      // Written anew at each step for all who are ranked, because a later runner can push earlier
      // ones down. "9:00" is padded to "0:09:00" before Zeit reads it, and the hour is added in
      // stage 2.
      if (schritt.PNr != Ziel)
        zwischen[nr][schritt.PNr] = {TWKZeit(Zeit("0:" + werte[2].rightJustified(5, '0')) + vorher).RptText(),
                                     werte[0]};
    }
    neu.clear();
    for (TVorwarnZeile &zeile : vorwarnung.Zeilen) {
      if (zeile.Neu.Was != TNeuheit::Keine)
        neu += QString("%1 %2").arg(zeile.Stand.IdNr).arg(Etappe == 2 ? zeile.PlatzGes : zeile.Platz);
      zeile.Neu.Clear();
    }
    EXPECT_EQ(neu.join(", "), seine > 0 ? QString("%1 %2").arg(schritt.Wer).arg(seine) : "");

    Click(list->miRefresh);
    // A line holds the number, then the times, then the places, such as "1 10:00 30:00 2 1" for
    // Anna after her second visit in stage 1.
    const QStringList ergebnisse = ListText(list, {fidStartNr, fidStempel, fidZwischenPlatz}).split('\n');
    for (const auto &[nr, zeiten] : zwischen.asKeyValueRange()) {
      QStringList texte{QString::number(nr)}, plaetze;
      for (const auto &[zeit, platz] : zeiten) {
        texte += zeit;
        plaetze += platz;
      }
      // From 0:25:00 on Emil's stored place is out of date, so his line is left out. Comparing the
      // times as text works because they all have the same width.
      if (nr != Emil || schritt.Um < "0:25:00")
        EXPECT_TRUE(ergebnisse.contains((texte + plaetze).join(' '))) << (texte + plaetze).join(' ') << "\n"
                                                                      << ergebnisse.join('\n');
    }
  }
  EXPECT_EQ(amZiel.Rangliste(amZiel.Zeilen[0], false).size(), 4) << "three have finished, and Emil has given up";

  Aendern("Teiln", Nie, {{Feld::NCKen[Etappe], int(ncNichtAngetreten)}});
  Click(list->miRefresh);
  // The line break in front makes sure that 10 is a start number at the beginning of a line.
  EXPECT_TRUE(ListText(list, {fidStartNr}).contains("\n10"));
  Control<QAbstractButton>(*list, "fld_keineNAng")->setChecked(true);
  Click(list->miRefresh);
  EXPECT_EQ(ListText(list, {fidStartNr}).contains("\n10"), Etappe == 2) << "he has run the first stage";
  EXPECT_EQ(ListText(list, {fidKatLang}, TZeile::Kopf), Etappe == 1 ? "HE  (10/11)" : "HE  (11/11)");
  EXPECT_EQ(IOFSchemaErrors(WriteOutput(list, TOutput::XML, Folder("Out"))), "");
  // The answer must be ready before CloseWindow, since closing brings up the question.
  Script.Expect("Wollen Sie wirklich den Online-Monitor schliessen?", mrYes);
  EXPECT_TRUE(CloseWindow(server));
}

INSTANTIATE_TEST_SUITE_P(Etappen, LiveRennenTest, testing::Values(1, 2));

} // namespace
