// Corrections during the day: whatever was done wrong and put right again leaves the results of an event in which
// everything was right from the start.

#include "chipdrivers/windows/ZRChipCfgForm.h"
#include "chipreading/windows/TolvaZielChipsAuswertenForm.h"
#include "entries/Meldungen.h"
#include "kit/DemoTest.h"
#include "kit/ListKit.h"
#include "kit/MeldeKeys.h"
#include "platform/canvas/Printers.h"

#include <random>

namespace {

class KorrekturenTest : public TDemoTest
{
protected:
  // Falsch makes a mistake and Richtig takes it back, both through the windows as a user would.
  // IsEinstellung marks what is done in the settings dialog; the test sorts these steps to the
  // end.
  struct TSchritt {
    std::function<void()> Falsch, Richtig;
    bool IsEinstellung = false;
  };

  // Places, points, times and punches of all classes, and who is missing.
  static QString Listen()
  {
    // The windows are opened anew in each call, so the text shows the event as it is at that
    // moment.
    QStringList texte;
    for (const auto &[name, reportId] :
         {std::pair{"TTolvaRptErgKategorienForm", 5500004}, {"TTolvaRptErgBahnenForm", 5500013}}) {
      const auto list = OpenList(name, reportId);
      texte += ListText(list, {fidPlatz, fidName, fidZeit, fidScoreErgebnis, fidPunkte, fidScoreStrafe});
      texte += ListText(list, {fidStempel}, 2);
      CloseWindow(list);
    }
    const auto fehlende = OpenList("TZRRptZielReportsPruefenForm");
    texte += ListText(fehlende, {fidName});
    CloseWindow(fehlende);
    return texte.join('\n');
  }

  // --- each correction in the window that is there for it; they stay open, as on the day

  void OpenWindows()
  {
    Meldungen.Open();
    UseFilePrinters(Folder("Out"), {"Test"});
    OnNextDialog([](QWidget &) {}); // printer and paper of the automatic slips
    Zielzeiten = OpenWindow("TZRZielZeitnahmeManuellForm");
    Control<QComboBox>(*Zielzeiten, "fld_SchnellwModus")->setCurrentIndex(0);
    Auswerten = OpenWindow<TTolvaZielChipsAuswertenForm>();
    Netz = qobject_cast<TBaseWorkForm *>(OpenWindow("TTolvaBahnBahnenForm"));
    // Goes to the view with the controls, which TippePunkte expects to be the active one.
    PressKey(Qt::Key_Tab, Qt::ControlModifier);
  }
  static QString Uhrzeit(int zeit)
  {
    // Reckoned from the zero time that holds at the moment of typing, not from that at the start
    // of the test.
    return zeit == KeineZeit ? "" : TWKZeit(zeit, SSMMSS, WKDaten->GetAktNullzeit(1), true).RptText();
  }
  void TippeStart(int idNr, int start)
  {
    Activate(Meldungen.Form);
    Meldungen.GoToRow(Wert("Teiln", idNr, "Name").toString());
    if (start == KeineZeit)
      Script.Expect("ohne Startzeit", mrYes);
    Meldungen.Store({{"Start1", Uhrzeit(start)}});
  }
  void TippeZiel(int idNr, int ziel, int ncKen)
  {
    Activate(Zielzeiten);
    for (const auto &[name, text] :
         {std::pair{"fld_StartNr", Wert("Teiln", idNr, "StartNr").toString()}, {"fld_Ziel", Uhrzeit(ziel)}}) {
      auto *edit = Control<QLineEdit>(*Zielzeiten, name);
      edit->setFocus();
      edit->selectAll();
      TypeText(text);
    }
    auto *wertung = Control<QComboBox>(*Zielzeiten, "fld_NcKen");
    wertung->setCurrentIndex(ncKen);
    QTest::keyClick(wertung, Qt::Key_Return);
  }
  // Who has a read-out of his own gives it back.
  void GibKarte(int von, int an)
  {
    Activate(Auswerten);
    // Other windows may have changed the runners since; the rows and hatKarte are read after it.
    Click(Auswerten->miRefresh);
    TGridView *teilnehmer = Auswerten->WorkGrid->ActiveView();
    const int row = teilnehmer->FindRow("IdNr", von);
    teilnehmer->CentreRow(row);
    ClickCell(teilnehmer, row, "Name");
    const QString startNr = Wert("Teiln", an, "StartNr").toString();
    const bool hatKarte = teilnehmer->Text(teilnehmer->FindRow("IdNr", an), "Ziel#") != "";
    // The second handler is set inside the first, because the conflict comes up after the click on
    // OK in the selection. Exchanging keeps both read-outs, so the same call with the two runners
    // swapped restores the state.
    OnNextDialog([=](QWidget &wahl) {
      if (hatKarte)
        OnNextDialog([](QWidget &konflikt) {
          Control<QAbstractButton>(konflikt, "fld_Tauschen")->click();
          Click(Control<QWidget>(konflikt, "btn_OK"));
        });
      TypeText(startNr);
      Click(Control<QWidget>(wahl, "btn_OK"));
    });
    Click(Control<QWidget>(*Auswerten, "miZuordnen"));
  }
  void TippePunkte(int codeNr, const QString &punkte)
  {
    Activate(Netz);
    TGridView *posten = Netz->WorkGrid->ActiveView();
    const int row = posten->FindRow("CodeNr", codeNr);
    posten->CentreRow(row);
    ClickCell(posten, row, "Score");
    TypeText(punkte);
    PressKey(Qt::Key_Return);
  }
  static void Einstellen(const std::function<void(TZRSICfgForm &)> &schritte)
  {
    OnNextDialog([=](QWidget &dialog) {
      schritte(dynamic_cast<TZRSICfgForm &>(dialog));
      Click(Control<QWidget>(dialog, "btn_OK"));
    });
    WKDaten->EditChipOptions(nullptr, nullptr, 1, true, true);
  }

  // --- what goes wrong

  // What stood there when it was typed over is typed again.
  TSchritt FalscherStart(int idNr, int um) // 0: it is missing
  {
    // Filled when the mistake is made and not when the step is drawn, since an earlier step of the
    // same round may have changed the time by then. Both lambdas share the one value.
    const auto start = std::make_shared<int>();
    return {[=, this] {
              *start = Wert("Teiln", idNr, "Start1").toInt();
              TippeStart(idNr, um == 0 ? KeineZeit : *start + um);
            },
            [=, this] { TippeStart(idNr, *start); }};
  }
  TSchritt FalscheZielzeit(int idNr, int um)
  {
    const auto ziel = std::make_shared<int>(), ncKen = std::make_shared<int>();
    return {[=, this] {
              *ziel = Wert("Teiln", idNr, "Ziel1").toInt();
              *ncKen = Wert("Teiln", idNr, "NCKen1").toInt();
              TippeZiel(idNr, *ziel + um, ncDisqualifiziert);
            },
            [=, this] { TippeZiel(idNr, *ziel, *ncKen); }};
  }
  TSchritt FalscheKarte(int von, int an)
  {
    return {[=, this] { GibKarte(von, an); }, [=, this] { GibKarte(an, von); }};
  }
  TSchritt FalschePunkte(int codeNr)
  {
    // Read at once, while nothing is wrong yet. If the same control is drawn twice in a round,
    // both steps therefore go back to the right points.
    const QString punkte = Wert("PosBes1", codeNr, "Score").toString();
    return {[=, this] { TippePunkte(codeNr, "99"); }, [=, this] { TippePunkte(codeNr, punkte); }};
  }
  TSchritt FalscheNullzeit(int um)
  {
    const auto setze = [this](int nullzeit) {
      // Compared with the zero time of the moment. After two such steps in a round the first
      // undoing already brings the right one back; the second changes nothing and must expect no
      // question. The same holds for a shift of 0.
      if (nullzeit != WKDaten->EtappeNullZeit[1])
        Script.Expect("ihre Uhrzeit behalten", mrYes);
      Einstellen([=](auto &form) { form.fld_Nullzeit->SetWert(nullzeit); });
    };
    const int nullzeit = WKDaten->EtappeNullZeit[1];
    return {[=] { setze(nullzeit + um); }, [=] { setze(nullzeit); }, true};
  }
  static TSchritt FalscheDauer(int dauer)
  {
    const auto setze = [](int wahl) { Einstellen([=](auto &form) { form.fld_WKDauer->setCurrentIndex(wahl); }); };
    return {[=] { setze(dauer); }, [=] { setze(0); }, true};
  }
  static TSchritt GestempelterStart()
  {
    // A click turns the switch over, so making the mistake and undoing it are the same act.
    const auto wechsle = [] { Einstellen([](auto &form) { form.fld_PunchStartzeit->click(); }); };
    return {wechsle, wechsle, true};
  }

  TMeldeKeys Meldungen;
  QPointer<TWindowForm> Zielzeiten;
  QPointer<TTolvaZielChipsAuswertenForm> Auswerten;
  QPointer<TBaseWorkForm> Netz;
};

TEST_F(KorrekturenTest, WhatWasPutRightLeavesNoTraceInTheLists)
{
  const QString richtig = Listen();
  OpenWindows();
  // Unset it gives 0 and so the seed 7, which makes the same rounds in each run; CORRECTION_SEED
  // tries others.
  const int seed = qEnvironmentVariableIntValue("CORRECTION_SEED");
  std::mt19937 random(seed > 0 ? seed : 7);
  // Both ends can come up. The sum is unsigned, so a negative lower end wraps round, and the
  // conversion to int brings it back: pick(-9, 9) draws one of 19 values from -9 to 9.
  const auto pick = [&](int from, int to) { return int(from + random() % (to - from + 1)); };
  for (int round = 0; round < 25; ++round) {
    QList<TSchritt> schritte;
    QStringList namen;
    const auto add = [&](const QString &name, const TSchritt &schritt) {
      schritte += schritt;
      namen += name;
    };
    // The four ranges do not overlap, so these are four different runners, and the steps of a
    // round meet in one of them only through a and b.
    const int a = pick(1, 10), b = pick(16, 23), von = pick(28, 33), an = pick(11, 15); // the last one is still out
    // A draw that would repeat a start or a handed-over card adds nothing, so a round can have
    // fewer steps than drawn, but it has at least one.
    for (int count = pick(1, 3); count > 0; --count)
      switch (pick(1, 8)) {
      case 1:
        if (!namen.join("").contains("start of")) // it may be missing now
          add(QString("start of %1").arg(a), FalscherStart(a, pick(-9, 9) * 10 * ZeitMinute));
        break;
      case 2:
        add(QString("finish of %1").arg(b), FalscheZielzeit(b, pick(1, 60) * ZeitMinute));
        break;
      case 3:
        add(QString("cards of %1 and %2").arg(a).arg(b), FalscheKarte(a, b));
        break;
      case 4:
        add("points", FalschePunkte(pick(31, 40)));
        break;
      case 5:
        add("zero time", FalscheNullzeit(pick(-3, 3) * 10 * ZeitMinute));
        break;
      case 6:
        add("duration", FalscheDauer(pick(1, 2)));
        break;
      case 7:
        add("punched start", GestempelterStart());
        break;
      default:
        if (!namen.join("").contains("to another")) // he has but one card
          add(QString("card of %1 to another, %2").arg(von).arg(an), FalscheKarte(von, an));
      }
    SCOPED_TRACE(QString("round %1: %2").arg(round).arg(namen.join("; ")).toStdString());
    // Each is undone before what it was done upon.
    std::ranges::stable_sort(schritte, {}, &TSchritt::IsEinstellung);
    // The sort has moved the settings behind the rest, and being stable it otherwise keeps the
    // drawn order. So they go wrong last and are put right first, and times, points and cards are
    // typed while the settings are right.
    for (const TSchritt &schritt : schritte)
      schritt.Falsch();
    for (auto schritt = schritte.rbegin(); schritt != schritte.rend(); ++schritt)
      schritt->Richtig();
    const QStringList jetzt = Listen().split('\n'), soll = richtig.split('\n');
    QString anders;
    // Runs to the end of the longer list: value() gives an empty string beyond the end, so missing
    // and additional lines show up as differences.
    for (int i = 0; i < std::max(jetzt.size(), soll.size()); ++i)
      if (jetzt.value(i) != soll.value(i))
        anders += soll.value(i) + " -> " + jetzt.value(i) + '\n';
    // The next round starts from what this one has left, so the first difference ends the test.
    ASSERT_EQ(anders, "");
  }
}

// In the entries window, after the card was read.
TEST_F(KorrekturenTest, AStartCorrectedAmongTheEntriesCountsAndStays)
{
  const int idNr = 1, ziel = Wert("Teiln", idNr, "Ziel1").toInt(), start = Wert("Teiln", idNr, "Start1").toInt();
  const QString richtig = Listen();
  TMeldeKeys user;
  user.Open();
  const QString name = Wert("Teiln", idNr, "Name").toString();
  const auto tippe = [&](int wert) {
    Activate(user.Form);
    user.GoToRow(name);
    user.Store(
        {{"Start1", wert == KeineZeit ? "" : TWKZeit(wert, SSMMSS, WKDaten->GetAktNullzeit(1), true).RptText()}});
  };
  tippe(ziel + ZeitMinute);
  tippe(start + 10 * ZeitMinute);
  EXPECT_EQ(Wert("Teiln", idNr, "Zeit1"), ziel - start - 10 * ZeitMinute);
  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  // The other setting comes first and the original last, so the options are as before when the
  // loop is done. Both values are taken before the first assignment.
  for (const bool isPunched : {!options.PunchStartzeit, options.PunchStartzeit}) {
    options.PunchStartzeit = isPunched;
    WKDaten->WriteWKCfg();
    WKDaten->CheckEtappeStempelZeiten(1);
    EXPECT_EQ(Wert("Teiln", idNr, "Start1"), start + 10 * ZeitMinute) << isPunched;
  }
  Script.Expect("ohne Startzeit", mrYes);
  tippe(KeineZeit);
  // Shows that Listen notices a missing start, without which the last comparison would prove
  // little.
  EXPECT_NE(Listen(), richtig);
  tippe(start);
  EXPECT_EQ(Listen(), richtig);
}

// Whether a start punch counts is a matter of the class.
TEST_F(KorrekturenTest, WhoChangesHisClassAfterTheRunHasTheStartThatCountsThere)
{
  const int idNr = 29, gelost = Wert("Teiln", idNr, "Start1").toInt(), gestempelt = gelost + 4 * ZeitMinute;
  {
    // The tables are let go at the end of this block, before the event works out the times from
    // them.
    TEtappenTabellen tabellen(1);
    TChipSatz satz(TChipSatzCfg(1), idNr);
    ASSERT_TRUE(satz.ReadFromDB(tabellen.ChipDB));
    satz.StartStempel = {3, -1, gestempelt};
    ASSERT_TRUE(satz.WriteToDB(tabellen.ChipDB, false));
  }
  Aendern("Teiln", idNr, {{"OrgStart1", gelost}});
  // Class 3 does not count start punches, although the event does from the next lines on, so the
  // check leaves him his drawn start.
  Aendern("Kat", 3, {{"EmitStartpunchKat1", false}});
  WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
  WKDaten->WriteWKCfg();
  WKDaten->CheckEtappeStempelZeiten(1);
  ASSERT_EQ(Wert("Teiln", idNr, "Start1"), gelost);
  const QString richtig = Listen();
  TMeldeKeys user;
  user.Open();
  // H45 is the class he came from. The start goes from the drawn one to that of the punch, four
  // minutes later, and back again, and the lists must then be as before.
  for (const auto &[klasse, start] : {std::pair("H19", gestempelt), {"H45", gelost}}) {
    Activate(user.Form);
    user.GoToRow(Wert("Teiln", idNr, "Name").toString());
    user.Store({{"KatNr", klasse}});
    EXPECT_EQ(Wert("Teiln", idNr, "Start1"), start) << klasse;
  }
  EXPECT_EQ(Listen(), richtig);
  // This time he changes his class without the entries window, and the punch must count all the
  // same.
  MoveKat(3, 1);
  EXPECT_EQ(Wert("Teiln", idNr, "Start1"), gestempelt);
}

} // namespace
