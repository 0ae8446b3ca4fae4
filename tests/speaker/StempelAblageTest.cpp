#include "speaker/StempelAblage.h"
#include "kit/WKTest.h"
#include "platform/files/Paths.h"
#include "simulator/SimStation.h"

namespace {

constexpr int Samstag = 6; // the day of the first stage

// Moves a time to and fro until it is killed.
const TProcessStep Schieben("Schieben", [](const QStringList &arguments) {
  SetUserFoldersRoot(arguments[1]);
  const TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  TStempelAblage ablage(1);
  const TFunkposten hin{3, 31}, her{7, 31};
  const int idNr = arguments[2].toInt();
  puts("ready");
  fflush(stdout);
  while (ablage.Verschieben(idNr, hin, her) || ablage.Verschieben(idNr, her, hin)) {
  }
  return 1;
});

class StempelAblageTest : public TWKTest
{
protected:
  // Control 31 is visited twice, on the way out and on the way home.
  void SetUp() override
  {
    TWKTest::SetUp();
    const int bahn = Bahn("Lang", {40, 41, 31, 42, 43, 44, 31});
    HE = Kat("HE", {{"BahnNr1", bahn}});
    for (const int pNr : {3, 7})
      Neu("SpKat1", {{"KatNr", HE}, {"PNr", pNr}, {"CodeNr", 31}});
    for (const auto &[opTyp, code] : {std::pair<int, int>{opClear, 1}, {opStart, 11}, {opFinish, 21}})
      Neu("SpKat1", {{"KatNr", -1}, {"PNr", opTyp}, {"CodeNr", code}, {"Show", false}});
    Anna = Teiln("Anna Berger", HE, {}, {{"ChipNr1", 101}, {"ChipNrBck1", 901}, {"Start1", Zeit("0:05:00")}});
  }

  // After the zero time; "-" takes a time back.
  static QList<TOnlineStempelRec> Funk(int opTyp, int code, int chip, const QString &zeit)
  {
    return {{"Wald", quint8(opTyp), quint16(code), chip, Samstag,
             zeit == "-" ? KeineZeit : (Zeit(zeit) + 10 * ZeitStunde) % ZeitTag}};
  }

  // "Anna 3(31) 1:00:00, ..." in the order of the key, with "+" for an official finish of that time
  QString Stand()
  {
    TTable punch = WKDaten->CreateWKTable("SpPunch1");
    punch.SetIndexName("TeilnIdNr");
    QStringList texte;
    for (OpenDBTable(punch); !punch.Eof(); punch.Next()) {
      const int zeit = punch.Int("WKZeit"), teiln = punch.Int("TeilnIdNr");
      texte += QString("%1 %2(%3) %4%5")
                   .arg(Wert("Teiln", teiln, "Vorname").toString())
                   .arg(punch.Int("PNr"))
                   .arg(punch.Int("CodeNr"))
                   .arg(zeit == KeineZeit ? "-" : TWKZeit(zeit).RptText())
                   .arg(punch.Int("opTyp") == opFinish && Wert("Teiln", teiln, "Ziel1") == zeit ? "+" : "");
    }
    return texte.join(", ");
  }

  int HE = 0, Anna = 0;
};

TEST_F(StempelAblageTest, APunchIsThatOfTheClockWhateverZeroTimeAnotherComputerHasSet)
{
  const auto andere = OpenWKDaten<TTolvaWKDaten>(EventFolder());
  const auto frueher = [&] {
    andere->EtappeNullZeit[1] -= ZeitStunde;
    andere->BehalteUhrzeiten(1);
    andere->WriteWKCfg();
  };
  TStempelAblage ablage(1);
  frueher();
  ablage.Eintragen(Anna, 31, Zeit("0:20:00"), {});
  frueher();
  ablage.Empfangen(Funk(opControl, 31, 101, "0:40:00"), {});
  EXPECT_EQ(Stand(), "Anna 3(31) 2:20:00, Anna 7(31) 2:40:00");
}

TEST_F(StempelAblageTest, EveryPunchEndsWhereItBelongs)
{
  const struct {
    int opTyp, Code, Chip;
    QString Zeit, Meldung, Stand;
  } faelle[] = {
      {opControl, 31, 101, "0:20:00", "", "Anna 3(31) 20:00"},
      {opControl, 31, 101, "0:20:00,50", "", "Anna 3(31) 20:00"}, // punched twice
      {opControl, 31, 101, "0:20:05", "", "Anna 3(31) 20:05"},    // the same visit
      {opControl, 31, 901, "0:40:00", "", "Anna 3(31) 20:05, Anna 7(31) 40:00"},
      {opControl, 31, 101, "0:20:05", "", "Anna 3(31) 20:05, Anna 7(31) 40:00"}, // sent again
      {opControl, 31, 101, "1:10:00", "", "Anna 3(31) 20:05, Anna 7(31) 1:10:00"},
      {opControl, 31, 101, "-", "", "Anna 3(31) 20:05, Anna 7(31) -"},
      {opControl, 31, 101, "1:11:00", "", "Anna 3(31) 20:05, Anna 7(31) 1:11:00"},
      {opControl, 31, 555, "0:30:00", "Chip nicht gefunden", "Anna 3(31) 20:05, Anna 7(31) 1:11:00"},
      {opFinish, 21, 101, "0:04:00", "Zielzeit frueher als Startzeit", "Anna 3(31) 20:05, Anna 7(31) 1:11:00"},
      {opFinish, 21, 101, "1:15:00", "", "Anna 3(31) 20:05, Anna 7(31) 1:11:00, Anna 999(21) 1:15:00+"},
      {opFinish, 21, 101, "-", "", "Anna 3(31) 20:05, Anna 7(31) 1:11:00, Anna 999(21) -+"},
      {opFinish, 21, 101, "1:16:00", "", "Anna 3(31) 20:05, Anna 7(31) 1:11:00, Anna 999(21) 1:16:00+"},
  };
  TStempelAblage ablage(1);
  for (const auto &fall : faelle) {
    const TAblage stempel = ablage.Empfangen(Funk(fall.opTyp, fall.Code, fall.Chip, fall.Zeit), {.Ziel = true}).first();
    EXPECT_EQ(stempel.Meldung, fall.Meldung) << fall.Zeit;
    EXPECT_EQ(Stand(), fall.Stand) << fall.Zeit;
  }
  EXPECT_EQ(Wert("Teiln", Anna, "Zeit1"), Zeit("1:11:00"));
}

TEST_F(StempelAblageTest, AVisitThatArrivesLateStandsBeforeTheLaterOnes)
{
  TStempelAblage ablage(1);
  for (const auto &[zeit, stand] : {std::pair<QString, QString>{"0:40:00", "Anna 3(31) 40:00"},
                                    {"0:20:00", "Anna 3(31) 20:00, Anna 7(31) 40:00"},
                                    {"-", "Anna 3(31) 20:00, Anna 7(31) -"},
                                    {"0:10:00", "Anna 3(31) 10:00, Anna 7(31) 20:00"},
                                    {"0:20:00", "Anna 3(31) 10:00, Anna 7(31) 20:00"}}) {
    ablage.Empfangen(Funk(opControl, 31, 101, zeit), {});
    EXPECT_EQ(Stand(), stand) << zeit;
  }
}

TEST_F(StempelAblageTest, WhoIsMovedToAnotherClassTakesHisTimesAlong)
{
  const int da = Kat("DA", {{"BahnNr1", Bahn("Kurz", {31, 45})}});
  for (const auto &[pNr, code] : {std::pair<int, int>{1, 31}, {2, 45}})
    Neu("SpKat1", {{"KatNr", da}, {"PNr", pNr}, {"CodeNr", code}});
  TStempelAblage ablage(1);
  ablage.Empfangen(Funk(opControl, 31, 101, "0:20:00"), {});
  Aendern("Teiln", Anna, {{"KatNr", da}});
  ablage.Empfangen(Funk(opControl, 45, 101, "0:30:00"), {});
  EXPECT_EQ(Stand(), "Anna 1(31) 20:00, Anna 2(45) 30:00");
  Aendern("Teiln", Anna, {{"KatNr", HE}});
  ablage.Empfangen(Funk(opControl, 31, 101, "0:50:00"), {});
  EXPECT_EQ(Stand(), "Anna 3(31) 20:00, Anna 7(31) 50:00, Anna 2(45) 30:00");
}

TEST_F(StempelAblageTest, AFinishThatIsSentAgainFillsAGapButUndoesNoCorrection)
{
  TStempelAblage ablage(1);
  const auto zielNach = [&](const QString &funk, int ziel) {
    Aendern("Teiln", Anna, {{"Ziel1", ziel}});
    ablage.Empfangen(Funk(opFinish, 21, 101, funk), {.Ziel = true});
    return Wert("Teiln", Anna, "Ziel1").toInt();
  };
  EXPECT_EQ(zielNach("1:15:00", KeineZeit), Zeit("1:15:00"));
  EXPECT_EQ(zielNach("1:15:00", Zeit("1:14:00")), Zeit("1:14:00"));
  EXPECT_EQ(zielNach("1:15:00", KeineZeit), Zeit("1:15:00"));
  EXPECT_EQ(zielNach("-", Zeit("1:14:00")), KeineZeit);
  EXPECT_EQ(zielNach("-", Zeit("1:14:00")), Zeit("1:14:00"));
}

TEST_F(StempelAblageTest, WhatIsNoRadioControlIsStoredAndStaysHere)
{
  TStempelAblage ablage(1);
  const int da = Kat("DA");
  const int berta = Teiln("Berta Egger", da, {}, {{"ChipNr1", 102}, {"Num2", 777}});
  const TAblage clear = ablage.Empfangen(Funk(opClear, 1, 101, "0:01:00"), {}).first(),
                abseits = ablage.Empfangen(Funk(opControl, 55, 101, "0:30:00"), {}).first(),
                ohne = ablage.Empfangen(Funk(opControl, 31, 102, "0:30:00"), {}).first();
  EXPECT_EQ(clear.Meldung, "");
  EXPECT_EQ(abseits.Meldung, "Die Codenr. ist nicht als Funkposten definiert.");
  EXPECT_EQ(ohne.Meldung, "Keine Funkposten definiert fuer diese Kategorie");
  for (const TAblage &stempel : {clear, abseits, ohne})
    EXPECT_FALSE(stempel.IsFuerEmpfaenger());
  EXPECT_EQ(Stand(), "Anna 0(55) 30:00, Anna 0(1) 1:00, Berta 0(31) 30:00");

  EXPECT_EQ(ablage.Empfangen(Funk(opFinish, 21, 777, "1:00:00"), {}).first().TeilnIdNr, 0);
  WKDaten->ChipSystem = 0; // emit runners may have a second card in a free field
  WKDaten->WriteWKCfg();
  EXPECT_EQ(ablage.Empfangen(Funk(opFinish, 21, 777, "1:00:00"), {.Ziel = true}).first().TeilnIdNr, berta);
  EXPECT_EQ(ablage.Empfangen(Funk(opFinish, 21, 777, "1:00:00"), {.Ziel = true}).first().Meldung, "");
  EXPECT_EQ(ablage.Empfangen(Funk(opFinish, 21, 777, "1:01:00"), {.Ziel = true}).first().Meldung,
            "Der Wettkaempfer hat bereits eine Zielzeit. Diese wird nicht ueberschrieben.");
  EXPECT_EQ(Wert("Teiln", berta, "Ziel1"), Zeit("1:00:00"));
}

TEST_F(StempelAblageTest, TypedTimesAreCorrectedAndDeletedFromTheLastOne)
{
  TStempelAblage ablage(1);
  const auto tippe = [&](int code, const QString &zeit) {
    const TAblage stempel =
        ablage.Eintragen(Anna, code, zeit.isEmpty() ? KeineZeit : Zeit(zeit), OffizielleFunkzeiten(1));
    return stempel.AltZeit == KeineZeit ? stempel.Meldung : "alt " + TWKZeit(stempel.AltZeit).RptText();
  };
  EXPECT_EQ(tippe(31, "0:20:00"), "");
  EXPECT_EQ(tippe(31, "0:25:00"), "");
  EXPECT_EQ(tippe(31, "0:25:04"), "alt 25:00");
  EXPECT_EQ(tippe(31, "0:27:00"), "alt 25:04");
  EXPECT_EQ(Stand(), "Anna 3(31) 20:00, Anna 7(31) 27:00");
  EXPECT_EQ(tippe(31, ""), "alt 27:00");
  EXPECT_EQ(tippe(31, ""), "alt 20:00");
  EXPECT_EQ(tippe(31, ""), "Kein Funkstempel mehr zu loeschen");
  EXPECT_EQ(tippe(42, "0:20:00"), "Die Codenr. ist nicht als Funkposten definiert.");
  EXPECT_EQ(Stand(), "");

  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  options.PunchZielzeit = true;
  WKDaten->WriteWKCfg();
  EXPECT_EQ(tippe(21, "1:00:00"), "");
  EXPECT_EQ(Wert("Teiln", Anna, "Ziel1"), KeineZeit) << "the finish is no radio control";
  options.ZielpostenTyp = 1;
  WKDaten->WriteWKCfg();
  EXPECT_EQ(tippe(21, "1:01:00"), ""); // there was no official time
  EXPECT_EQ(Wert("Teiln", Anna, "Zeit1"), Zeit("0:56:00"));
  EXPECT_EQ(tippe(21, "0:04:00"), "Zielzeit frueher als Startzeit");
  EXPECT_EQ(tippe(21, ""), "alt 1:01:00");
  EXPECT_EQ(Wert("Teiln", Anna, "Ziel1"), KeineZeit);
  EXPECT_EQ(Stand(), "");
}

TEST_F(StempelAblageTest, CardsFillGapsAndTheSpeakerMovesTimes)
{
  TStempelAblage ablage(1);
  const TFunkposten hin{3, 31}, her{7, 31};
  ablage.Empfangen(Funk(opControl, 31, 101, "0:40:00"), {});
  EXPECT_EQ(ablage.Ergaenzen(Anna, opControl, hin, Zeit("0:20:00"), 101).Folge, TAblage::Unveraendert);
  EXPECT_TRUE(ablage.Verschieben(Anna, hin, her));
  EXPECT_FALSE(ablage.Verschieben(Anna, hin, her)) << "there is no time to move";
  EXPECT_EQ(Stand(), "Anna 3(31) -, Anna 7(31) 40:00");
  EXPECT_TRUE(ablage.Ergaenzen(Anna, opControl, hin, Zeit("0:20:00"), 101).IsFuerEmpfaenger());
  EXPECT_TRUE(ablage.Loeschen(Anna, her));
  EXPECT_FALSE(ablage.Loeschen(Anna, her));

  Neu("SpPunch1", {{"TeilnIdNr", Anna}, {"opTyp", 9}, {"PNr", 999}, {"CodeNr", 999}, {"WKZeit", Zeit("1:00:00")}});
  const TAblage ziel = ablage.Ergaenzen(Anna, opFinish, {0, 21}, Zeit("1:00:02"), 101, {.Ziel = true});
  EXPECT_EQ(Stand(), "Anna 3(31) 20:00, Anna 999(21) 1:00:02+");
  ablage.SetGesendet(ziel.IdNr, Zeit("1:00:00"));
  EXPECT_EQ(Wert("SpPunch1", ziel.IdNr, "TransOK"), false) << "it was sent with another time";
  ablage.SetGesendet(ziel.IdNr, Zeit("1:00:02"));
  EXPECT_EQ(Wert("SpPunch1", ziel.IdNr, "TransOK"), true);
  Aendern("SpPunch1", ziel.IdNr, {{"WKZeit", KeineZeit}});
  ablage.Ergaenzen(Anna, opFinish, {0, 21}, Zeit("1:00:07"), 101, {.Ziel = true});
  EXPECT_EQ(Wert("Teiln", Anna, "Ziel1"), Zeit("1:00:02")) << "he had one";
}

TEST_F(StempelAblageTest, AMoveThatIsKilledLeavesTheTimeInOneOfItsPlaces)
{
  TStempelAblage(1).Eintragen(Anna, 31, Zeit("0:40:00"), {});
  for (int i = 0; i < 8; ++i) {
    const auto process = TProcessStep::Start("Schieben", {EventFolder(), Folder("Settings"), QString::number(Anna)});
    ASSERT_TRUE(RunUntil([&] { return process->canReadLine(); }, 60'000));
    RunUntil([] { return false; }, 10 + 7 * i);
    process->kill();
    process->waitForFinished(-1);
    EXPECT_EQ(Stand().count("40:00"), 1) << Stand();
  }
}

} // namespace
