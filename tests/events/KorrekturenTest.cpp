// Corrections during the day: whatever was done wrong and put right again leaves the results of an event in which
// everything was right from the start.

#include "finish/Korrekturen.h"
#include "chipreading/Zuordnung.h"
#include "entries/Meldungen.h"
#include "kit/DemoTest.h"
#include "kit/ListKit.h"
#include "kit/MeldeKeys.h"
#include "scoring/Korrektur.h"

#include <random>

namespace {

class KorrekturenTest : public TDemoTest
{
protected:
  struct TSchritt {
    std::function<void()> Falsch, Richtig;
    bool IsEinstellung = false;
  };

  // Places, points, times and punches of all classes, and who is missing.
  static QString Listen()
  {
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

  static void Tippen(int idNr, const QString &feld, int wert)
  {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    TEtappenTabellen tabellen(1);
    OpenDBTable(teiln);
    ASSERT_TRUE(teiln.Locate("IdNr", idNr));
    TBatch batch(teiln.Folder());
    teiln.Edit();
    teiln.Set(feld, wert);
    WriteKorrektur(teiln, tabellen);
    teiln.Post();
    batch.Commit();
  }

  TSchritt Zeitfehler(int idNr, const QString &feld, int um)
  {
    const auto vorher = std::make_shared<int>();
    return {[=, this] {
              *vorher = Wert("Teiln", idNr, feld).toInt();
              Tippen(idNr, feld, *vorher + um);
            },
            [=] { Tippen(idNr, feld, *vorher); }};
  }
  TSchritt FalscheZielzeit(int idNr, int um)
  {
    const auto ziel = std::make_shared<int>(), ncKen = std::make_shared<int>();
    return {[=, this] {
              *ziel = Wert("Teiln", idNr, "Ziel1").toInt();
              *ncKen = Wert("Teiln", idNr, "NCKen1").toInt();
              StoreZielUndWertung(idNr, 1, *ziel + um, ncDisqualifiziert);
            },
            [=] { StoreZielUndWertung(idNr, 1, *ziel, *ncKen); }};
  }
  static TSchritt Vertauscht(int a, int b)
  {
    const auto tauschen = [=] {
      TZuordnung zuordnung(1);
      zuordnung.Tauschen(a, b);
      zuordnung.Commit();
    };
    return {tauschen, tauschen};
  }
  static TSchritt FalscherLaeufer(int von, int an)
  {
    const auto gib = [](int a, int b) {
      TZuordnung zuordnung(1);
      zuordnung.Zuordnen(a, b);
      zuordnung.Commit();
    };
    return {[=] { gib(von, an); }, [=] { gib(an, von); }};
  }
  TSchritt FalschePunkte(int codeNr)
  {
    const QVariant punkte = Wert("PosBes1", codeNr, "Score");
    return {[=, this] {
              Aendern("PosBes1", codeNr, {{"Score", 99}});
            },
            [=, this] {
              Aendern("PosBes1", codeNr, {{"Score", punkte}});
            }};
  }
  static TSchritt FalscheNullzeit(int um)
  {
    const auto verschiebe = [](int zeit) {
      WKDaten->EtappeNullZeit[1] += zeit;
      WKDaten->VerschiebeZeiten(1, -zeit);
      WKDaten->WriteWKCfg();
      WKDaten->CheckEtappeStempelZeiten(1);
    };
    return {[=] { verschiebe(um); }, [=] { verschiebe(-um); }, true};
  }
  template <class T> static TSchritt FalscheOption(T TChipOptions::*option, T falsch)
  {
    const T richtig = WKDaten->EtappeChipOptions[1].*option;
    const auto setze = [option](T wert) {
      WKDaten->EtappeChipOptions[1].*option = wert;
      WKDaten->WriteWKCfg();
      WKDaten->CheckEtappeStempelZeiten(1);
    };
    return {[=] { setze(falsch); }, [=] { setze(richtig); }, true};
  }
};

TEST_F(KorrekturenTest, WhatWasPutRightLeavesNoTraceInTheLists)
{
  const QString richtig = Listen();
  const int seed = qEnvironmentVariableIntValue("CORRECTION_SEED");
  std::mt19937 random(seed > 0 ? seed : 7);
  const auto pick = [&](int from, int to) { return int(from + random() % (to - from + 1)); };
  for (int round = 0; round < 25; ++round) {
    QList<TSchritt> schritte;
    QStringList namen;
    const auto add = [&](const QString &name, const TSchritt &schritt) {
      schritte += schritt;
      namen += name;
    };
    const int a = pick(1, 10), b = pick(16, 23), von = pick(28, 33), an = pick(11, 15); // the last one is still out
    for (int count = pick(1, 3); count > 0; --count)
      switch (pick(1, 8)) {
      case 1:
        add(QString("start of %1").arg(a), Zeitfehler(a, "Start1", pick(-90, 90) * ZeitMinute));
        break;
      case 2:
        add(QString("finish of %1").arg(b), FalscheZielzeit(b, pick(1, 60) * ZeitMinute));
        break;
      case 3:
        add(QString("cards of %1 and %2").arg(a).arg(b), Vertauscht(a, b));
        break;
      case 4:
        add("points", FalschePunkte(pick(31, 40)));
        break;
      case 5:
        add("zero time", FalscheNullzeit(pick(-3, 3) * 10 * ZeitMinute));
        break;
      case 6:
        add("duration", FalscheOption(&TChipOptions::WKDauerSI, pick(1, 2) * 12));
        break;
      case 7:
        add("punched start",
            FalscheOption(&TChipOptions::PunchStartzeit, !WKDaten->EtappeChipOptions[1].PunchStartzeit));
        break;
      default:
        if (!namen.join("").contains("to another")) // he has but one card
          add(QString("card of %1 to another, %2").arg(von).arg(an), FalscherLaeufer(von, an));
      }
    SCOPED_TRACE(QString("round %1: %2").arg(round).arg(namen.join("; ")).toStdString());
    // Each is undone before what it was done upon.
    std::ranges::stable_sort(schritte, {}, &TSchritt::IsEinstellung);
    for (const TSchritt &schritt : schritte)
      schritt.Falsch();
    for (auto schritt = schritte.rbegin(); schritt != schritte.rend(); ++schritt)
      schritt->Richtig();
    const QStringList jetzt = Listen().split('\n'), soll = richtig.split('\n');
    ASSERT_EQ(jetzt.size(), soll.size());
    for (int i = 0; i < soll.size(); ++i)
      ASSERT_EQ(jetzt[i], soll[i]);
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
  for (const bool isPunched : {!options.PunchStartzeit, options.PunchStartzeit}) {
    options.PunchStartzeit = isPunched;
    WKDaten->WriteWKCfg();
    WKDaten->CheckEtappeStempelZeiten(1);
    EXPECT_EQ(Wert("Teiln", idNr, "Start1"), start + 10 * ZeitMinute) << isPunched;
  }
  Script.Expect("ohne Startzeit", mrYes);
  tippe(KeineZeit);
  EXPECT_NE(Listen(), richtig);
  tippe(start);
  EXPECT_EQ(Listen(), richtig);
}

// Whether a start punch counts is a matter of the class.
TEST_F(KorrekturenTest, WhoChangesHisClassAfterTheRunHasTheStartThatCountsThere)
{
  const int idNr = 29, gelost = Wert("Teiln", idNr, "Start1").toInt(), gestempelt = gelost + 4 * ZeitMinute;
  {
    TEtappenTabellen tabellen(1);
    TChipSatz satz(TChipSatzCfg(1), idNr);
    ASSERT_TRUE(satz.ReadFromDB(tabellen.ChipDB));
    satz.StartStempel = {3, -1, gestempelt};
    ASSERT_TRUE(satz.WriteToDB(tabellen.ChipDB, false));
  }
  Aendern("Teiln", idNr, {{"OrgStart1", gelost}});
  Aendern("Kat", 3, {{"EmitStartpunchKat1", false}});
  WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
  WKDaten->WriteWKCfg();
  WKDaten->CheckEtappeStempelZeiten(1);
  ASSERT_EQ(Wert("Teiln", idNr, "Start1"), gelost);
  const QString richtig = Listen();
  TMeldeKeys user;
  user.Open();
  for (const auto &[klasse, start] : {std::pair("H19", gestempelt), {"H45", gelost}}) {
    Activate(user.Form);
    user.GoToRow(Wert("Teiln", idNr, "Name").toString());
    user.Store({{"KatNr", klasse}});
    EXPECT_EQ(Wert("Teiln", idNr, "Start1"), start) << klasse;
  }
  EXPECT_EQ(Listen(), richtig);
  MoveKat(3, 1);
  EXPECT_EQ(Wert("Teiln", idNr, "Start1"), gestempelt);
}

} // namespace
