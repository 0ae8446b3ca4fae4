// A race worked out by hand, as the speaker sees it: after each punch the board, the prewarning and the scoreboard say
// the same.
#include "kit/ChipTest.h"
#include "speaker/Anzeigetafel.h"
#include "speaker/Vorwarnung.h"

namespace {

// Checks the speaker's windows against a race worked out by hand, with punches put straight into
// the store instead of sent through a server. Laeufer enters a runner and Funk stores a punch; the
// windows read both through a TLiveZeiten they share, once Load or Refresh is called. The present
// time is handed in through Um, so minutes of the race pass without waiting. Text turns a row of
// the board into one string that can be compared.
class LiveTest : public TChipTest
{
protected:
  LiveTest()
      : TChipTest(2)
  {
  }

  void SetUp() override
  {
    TChipTest::SetUp();
    WKDaten->aktEtappe = 1;
    HE = Kat("HE", {{"BahnNr1", Bahn("Lang", {31, 32, 31})}, {"EtOK1", true}, {"EtOK2", true}});
    // Both stages get the two visits to control 31, because the last test runs in stage 2.
    for (const int etappe : {1, 2})
      for (const int pNr : {1, 3})
        Neu("SpKat" + QString::number(etappe), {{"KatNr", HE}, {"PNr", pNr}, {"CodeNr", 31}});
  }

  int Laeufer(const QString &name, const QString &start, const TWerte &werte = {})
  {
    // Start number and card follow from the number of records: the third runner gets 3 and card
    // 103. Funk works out the card from the id, so id and number must agree, which they do as long
    // as no runner is deleted.
    const int nr = Anzahl("Teiln") + 1;
    return Teiln(name + " X", HE, {},
                 TWerte{{"StartNr", nr}, {"ChipNr1", 100 + nr}, {"ChipNr2", 100 + nr}, {"Start1", Zeit(start)}} +
                     werte);
  }
  QDateTime Um(const QString &zeit, int etappe = 1) const // a moment after the zero time
  {
    // Zeit gives hundredths of a second, so ten times that is milliseconds. The zero time is taken
    // as 10:00 on the day of the stage.
    return QDateTime(WKDaten->EtappeNzDatum[etappe], QTime(10, 0)).addMSecs(10LL * Zeit(zeit));
  }
  // Stores a punch as if it had come by radio, at control 31 or, with opFinish, at the finish. The
  // PNr is not given, so whether it is the first or the second visit must come from the punches
  // themselves.
  void Funk(int teiln, const QString &zeit, int opTyp = opControl, int etappe = 1)
  {
    const QDateTime um = Um(zeit, etappe);
    const TOnlineStempelRec rec{"Wald",
                                quint8(opTyp),
                                quint16(opTyp == opFinish ? 999 : 31),
                                100 + teiln,
                                um.date().dayOfWeek() % 7,
                                um.time().msecsSinceStartOfDay() / 10};
    TStempelAblage(etappe).Empfangen({rec}, {});
  }

  static QString Zelle(const TTafelZelle &zelle)
  {
    const QString zeit = TWKZeit(zelle.Zeit).RptText();
    // A running time is looked at first and gets no place. A time without a place ends in "-", and
    // where there is no time at all the "-" stands alone.
    return zelle.IsLaufend ? '~' + zeit : zelle.Platz > 0 ? QString::number(zelle.Platz) + ')' + zeit : zeit + '-';
  }
  // "31 31 finish", with "~" for a running time, and a star behind what is new
  static QString Text(const TSpeakerTafel &tafel, int idNr)
  {
    // Reads two entries of Posten, so the board must have been set up with both visits to control
    // 31. A runner who is not OK shows the reason in place of the finish.
    for (const TTafelZeile &zeile : tafel.Zeilen)
      if (zeile.Stand.IdNr == idNr) {
        QStringList texte{Zelle(zeile.Posten[0]), Zelle(zeile.Posten[1]),
                          zeile.Stand.ncKen == ncOK ? Zelle(zeile.Ziel)
                                                    : TWKZeit(KeineZeit, zeile.Stand.ncKen).RptText()};
        // Puts the star on the right cell: 1 gives index 0, 2 gives index 1, and 0 wraps round to
        // index 2, the finish.
        if (zeile.Neu.Was != TNeuheit::Keine)
          texte[(zeile.Neu.Was + 2) % 3] += '*';
        return texte.join(' ');
      }
    return "nobody";
  }

  int HE = 0;
};

TEST_F(LiveTest, TheBoardSaysWhatTheRaceWorkedOutByHandSays)
{
  // Ziel1 counts from the zero time and Zeit1 from the runner's start. Eva is back at 0:07:00
  // though she starts at 0:08:00.
  const int anna = Laeufer("Anna", "0:00:00"), berta = Laeufer("Berta", "0:02:00"), clara = Laeufer("Clara", "0:04:00"),
            dora = Laeufer("Dora", "0:06:00", {{"AKKen1", true}}), nie = Laeufer("Nie", "0:08:00"),
            zuFrueh = Laeufer("Eva", "0:08:00", {{"Ziel1", Zeit("0:07:00")}, {"Zeit1", 0}});
  TLiveZeiten live(1);
  TSpeakerTafel tafel(live);
  tafel.Posten = {{1, 31}, {3, 31}};
  tafel.Load(HE, Um("0:09:00"));
  // A running time stands at the next control and at the finish; the second visit stays empty
  // until the first is done.
  EXPECT_EQ(Text(tafel, anna), "~9:00 - ~9:00");

  // The texts hold for the moment of the punch. Anna's star from 0:10:00 is still there at 0:13:00
  // and gone at 0:14:00. Her radio finish at 0:40:00 gets no star.
  const struct {
    int Wer;
    QString Zeit;
    int opTyp;
    QString Anna, Berta, Clara;
  } schritte[] = {
      {anna, "0:10:00", opControl, "1)10:00* ~10:00 ~10:00", "~8:00 - ~8:00", "~6:00 - ~6:00"},
      {berta, "0:12:00", opControl, "1)10:00* ~12:00 ~12:00", "1)10:00* ~10:00 ~10:00", "~8:00 - ~8:00"},
      {clara, "0:13:00", opControl, "2)10:00* ~13:00 ~13:00", "2)10:00* ~11:00 ~11:00", "1)9:00* ~9:00 ~9:00"},
      {dora, "0:14:00", opControl, "2)10:00 ~14:00 ~14:00", "2)10:00* ~12:00 ~12:00", "1)9:00* ~10:00 ~10:00"},
      {anna, "0:30:00", opControl, "2)10:00 1)30:00* ~30:00", "2)10:00 ~28:00 ~28:00", "1)9:00 ~26:00 ~26:00"},
      {anna, "0:40:00", opFinish, "2)10:00 1)30:00 1)40:00", "2)10:00 ~38:00 ~38:00", "1)9:00 ~36:00 ~36:00"},
  };
  for (const auto &schritt : schritte) {
    Funk(schritt.Wer, schritt.Zeit, schritt.opTyp);
    tafel.Refresh(Um(schritt.Zeit), true);
    EXPECT_EQ(Text(tafel, anna), schritt.Anna) << schritt.Zeit;
    EXPECT_EQ(Text(tafel, berta), schritt.Berta) << schritt.Zeit;
    EXPECT_EQ(Text(tafel, clara), schritt.Clara) << schritt.Zeit;
  }
  EXPECT_FALSE(Text(tafel, dora).contains(')')) << "she does not compete: " << Text(tafel, dora);
  // The clock stands at 0:40:00 and Nie starts at 0:08:00, which makes 32:00.
  EXPECT_EQ(Text(tafel, nie), "~32:00 - ~32:00");
  EXPECT_EQ(Text(tafel, zuFrueh), "- - ZeitUeb") << "back before her start";

  // An official time that differs is new, and one who gives up has no place.
  Aendern("Teiln", anna, {{"Ziel1", Zeit("0:40:03")}, {"Zeit1", Zeit("0:40:03")}});
  // Berta keeps her time of 10:00 at the first control but loses the place there.
  Aendern("Teiln", berta, {{"NCKen1", int(ncAufgegeben)}});
  tafel.Refresh(Um("0:41:00"), true);
  EXPECT_EQ(Text(tafel, anna), "2)10:00 1)30:00 1)40:03*");
  EXPECT_TRUE(Text(tafel, berta).startsWith("10:00- -")) << Text(tafel, berta);
  tafel.Refresh(Um("0:44:01"), true);
  EXPECT_EQ(Text(tafel, anna), "2)10:00 1)30:00 1)40:03") << "it is no longer new";

  // With an official time alone it is new, and not again when the radio follows.
  Aendern("Teiln", clara, {{"Ziel1", Zeit("0:45:00")}, {"Zeit1", Zeit("0:41:00")}});
  tafel.Refresh(Um("0:45:01"), true);
  EXPECT_EQ(Text(tafel, clara), "1)9:00 - 2)41:00*");
  // This refresh comes late enough for Clara's star to run out. A star after the radio punch could
  // then come from that punch alone.
  tafel.Refresh(Um("0:49:00"), true);
  Funk(clara, "0:45:02", opFinish);
  tafel.Refresh(Um("0:49:01"), true);
  EXPECT_EQ(Text(tafel, clara), "1)9:00 - 2)41:00");
}

TEST_F(LiveTest, WhoChangesTheClassChangesTheBoard)
{
  // Anna needs 10:00 to the control and Berta, who starts at 0:02:00, needs 11:00.
  const int anna = Laeufer("Anna", "0:00:00"), berta = Laeufer("Berta", "0:02:00"), da = Kat("DA");
  Funk(anna, "0:10:00");
  Funk(berta, "0:13:00");
  TLiveZeiten live(1);
  TSpeakerTafel tafel(live);
  tafel.Posten = {{1, 31}, {3, 31}};
  tafel.Load(HE, Um("0:14:00"));
  EXPECT_TRUE(Text(tafel, berta).startsWith("2)11:00 ")) << Text(tafel, berta);
  TVorwarnung vorwarnung(live);
  // Both classes are watched, so Anna's change to DA does not take her out of this window. Berta
  // punched last and stays the last line; her place goes from 2 to 1 because places count within a
  // class.
  vorwarnung.Kategorien = {HE, da};
  vorwarnung.CodeNr = 31;
  vorwarnung.Load(Um("0:14:00"));
  EXPECT_EQ(vorwarnung.Zeilen.last().Platz, 2);
  Aendern("Teiln", anna, {{"KatNr", da}});
  vorwarnung.Refresh(Um("0:14:05"));
  EXPECT_EQ(vorwarnung.Zeilen.last().Platz, 1);
  // Clara is entered after the board was loaded, so Refresh has to find new runners as well as
  // those who left. She starts at 0:04:00 and has been out for 10:10 at 0:14:10.
  const int clara = Laeufer("Clara", "0:04:00");
  tafel.Refresh(Um("0:14:10"), false);
  EXPECT_EQ(Text(tafel, anna), "nobody");
  EXPECT_TRUE(Text(tafel, berta).startsWith("1)11:00 ")) << Text(tafel, berta);
  EXPECT_EQ(Text(tafel, clara), "~10:10 - ~10:10");
  // Back in her old class, Anna has her time and first place again without a new punch.
  Aendern("Teiln", anna, {{"KatNr", HE}});
  tafel.Refresh(Um("0:14:20"), false);
  EXPECT_TRUE(Text(tafel, anna).startsWith("1)10:00 ")) << Text(tafel, anna);
}

TEST_F(LiveTest, ThePrewarningAndTheScoreboardAgree)
{
  const int anna = Laeufer("Anna", "0:00:00"), berta = Laeufer("Berta", "0:02:00"), clara = Laeufer("Clara", "0:04:00");
  TLiveZeiten live(1);
  TVorwarnung vorwarnung(live);
  vorwarnung.Kategorien = {HE};
  vorwarnung.CodeNr = 31;
  vorwarnung.Load(Um("0:09:00"));
  // One entry per line of the window: first name, PNr, place, and a star for news at a control.
  const auto text = [&] {
    QStringList texte;
    for (const TVorwarnZeile &zeile : std::as_const(vorwarnung.Zeilen))
      texte += QString("%1:%2 %3%4")
                   .arg(Wert("Teiln", zeile.Stand.IdNr, "Vorname").toString())
                   .arg(zeile.PNr)
                   .arg(zeile.Platz)
                   .arg(zeile.Neu.Was > 0 ? "*" : "");
    return texte.join(", ");
  };
  Funk(anna, "0:10:00");
  Funk(berta, "0:12:00");
  EXPECT_TRUE(vorwarnung.Refresh(Um("0:12:01")));
  // Both needed 10:00, which would be a shared place on the board.
  EXPECT_EQ(text(), "Anna:1 1*, Berta:1 2*") << "nobody shares a place";
  Funk(clara, "0:13:00");
  EXPECT_TRUE(vorwarnung.Refresh(Um("0:13:01")));
  EXPECT_EQ(text(), "Anna:1 2*, Berta:1 3*, Clara:1 1*");
  Aendern("Teiln", clara, {{"Ziel1", Zeit("0:25:00")}, {"Zeit1", Zeit("0:21:00")}});
  // At 0:25:30 Anna's punch is 15:30 old and Berta's 13:30. Anna's line goes, but she still counts
  // in the ranking, so Berta stays third.
  EXPECT_FALSE(vorwarnung.Refresh(Um("0:25:30")));
  EXPECT_EQ(text(), "Berta:1 3, Clara:1 1")
      << "Anna passed more than 15 minutes ago, and Clara's finish is no news here";
  // Takes Clara's finish back, so that she is out in the forest again for the scoreboard.
  Aendern("Teiln", clara, {{"Ziel1", KeineZeit}, {"Zeit1", KeineZeit}});

  TAnzeigetafel anzeige(live);
  anzeige.KatNr = HE;
  EXPECT_EQ(anzeige.Punkte().join(", "), "Ziel, Start, 1 (31), 3 (31)");
  anzeige.Punkt = TAnzeigetafel::ErsterPosten + 1; // the second visit
  // Place, time, difference, then the start numbers of the next runner and of the leader; a field
  // with nothing to say stays empty.
  const auto bild = [&](int idNr, const QString &zeit) {
    const TAnzeigeBild b = anzeige.Bild(idNr, Um(zeit));
    return QStringList{b.Aktuell.Platz, b.Aktuell.Zeit, b.Aktuell.Diff, b.Naechster.StartNr, b.Fuehrender.StartNr}.join(
        '|');
  };
  // Nobody has reached the second visit yet, so there is just Berta's running time, 28:00 less her
  // start at 2:00.
  EXPECT_EQ(bild(berta, "0:28:00"), "|26:00|||");
  Funk(anna, "0:30:00");
  // The scoreboard is not refreshed itself here; it sees the new punch through live.
  live.Refresh();
  // Berta has run 29:00 and Anna's time is 30:00, so she is a minute ahead of the mark while still
  // running.
  EXPECT_EQ(bild(berta, "0:31:00"), "|29:00|-1:00|1|1");
  Funk(berta, "0:31:30");
  live.Refresh();
  // With 29:30 Berta leads, so the difference is 0:00 and the leader is she herself. Anna is then
  // 30 seconds behind.
  EXPECT_EQ(bild(berta, "0:31:31"), "1|29:30|0:00||2");
  EXPECT_EQ(bild(anna, "0:31:31"), "2|30:00|+0:30||2");

  // At the finish an official time is enough, and goes when it was a mistake.
  vorwarnung.CodeNr = FunkZiel;
  Aendern("Teiln", anna, {{"Ziel1", Zeit("0:40:00")}, {"Zeit1", Zeit("0:40:00")}});
  // The window now watches the finish instead of control 31, so it is loaded afresh.
  vorwarnung.Load(Um("0:40:30"));
  EXPECT_EQ(text(), "Anna:999 1");
  EXPECT_FALSE(vorwarnung.Zeilen[0].Stand.IsOffiziell) << "her card was not read";
  // A second window on the same live, loaded after the first has already taken in Anna's finish.
  // It is refreshed first once the time is withdrawn, so it must notice that without help from the
  // other.
  TVorwarnung andere(live);
  andere.Kategorien = {HE};
  andere.Load(Um("0:40:31"));
  Aendern("Teiln", anna, {{"Ziel1", KeineZeit}, {"Zeit1", KeineZeit}});
  andere.Refresh(Um("0:40:35"));
  EXPECT_TRUE(andere.Zeilen.isEmpty()) << "the window that has stored him may be closed";
  vorwarnung.Refresh(Um("0:40:35"));
  EXPECT_EQ(text(), "");

  Aendern("Teiln", anna, {{"Ziel1", Zeit("0:40:00")}, {"Zeit1", Zeit("0:40:00")}});
  vorwarnung.Refresh(Um("0:40:36"));
  Aendern("Teiln", anna, {{"Ziel1", KeineZeit}, {"Zeit1", KeineZeit}}); // when all these windows are closed
  // No window is refreshed after the time is taken back, so live alone has to drop the finish it
  // had taken in before.
  live.Refresh();
  // Locate has to come first, because Stand speaks of the record on which TeilnDB stands.
  EXPECT_TRUE(live.TeilnDB.Locate("IdNr", anna));
  EXPECT_EQ(live.Stand().Zeit, KeineZeit) << "she is still out";
}

TEST_F(LiveTest, TheSecondStageCountsWithTheFirst)
{
  // Everybody starts the first stage at the zero time, so finish and running time are the same
  // value there.
  const auto laeufer = [&](const QString &name, const QString &erste, const QString &start) {
    return Laeufer(name, "0:00:00", {{"Ziel1", Zeit(erste)}, {"Zeit1", Zeit(erste)}, {"Start2", Zeit(start)}});
  };
  const int anna = laeufer("Anna", "0:50:00", "0:00:00"), berta = laeufer("Berta", "0:40:00", "0:01:00");
  // Has no result from the first stage. In the second he needs 10:00 to the control, as Anna does,
  // so just the missing total can cost him his place.
  const int ohne = Laeufer("Ohne", "0:00:00", {{"Start2", Zeit("0:02:00")}});
  TLiveZeiten live(2);
  TSpeakerTafel tafel(live);
  tafel.Posten = {{1, 31}, {3, 31}};
  Funk(anna, "0:10:00", opControl, 2);
  Funk(berta, "0:12:00", opControl, 2);
  Funk(ohne, "0:12:00", opControl, 2);
  tafel.Load(HE, Um("0:13:00", 2));
  EXPECT_TRUE(Text(tafel, anna).startsWith("1)10:00 ")) << Text(tafel, anna);
  // With the first stage added Anna has 50:00 + 10:00 = 1:00:00 and Berta 40:00 + 11:00 = 51:00,
  // which turns the order round. The board is loaded again after the switch.
  live.MitVorher = true;
  tafel.Load(HE, Um("0:13:00", 2));
  EXPECT_TRUE(Text(tafel, anna).startsWith("2)1:00:00 ")) << Text(tafel, anna);
  EXPECT_TRUE(Text(tafel, berta).startsWith("1)51:00 ")) << Text(tafel, berta);
  EXPECT_TRUE(Text(tafel, ohne).startsWith("- ")) << "he has no total: " << Text(tafel, ohne);
}

} // namespace
