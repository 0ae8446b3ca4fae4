#pragma once
// Whole classes, each result worked out by hand.
//
// 300 points lie on the course. The limit is one hour. Each minute left gives a point, from the eleventh on two, once
// 200 points are reached. Each minute too late costs 2 points, from the sixth on 5, and more than ten minutes cost all.

#include "kit/ChipTest.h"

class TVonHandTest : public TChipTest
{
protected:
  struct TVonHand {
    int IdNr;
    QString Ergebnis; // "points+bonus=result place"; "-" for no read-out of his own, and for no place
    int Zeit;
    QList<int> Mitglieder; // of his team, without him
  };

  void SetUp() override
  {
    TChipTest::SetUp();
    Posten(1, {{31, 10}, {32, 10}, {33, 20}, {34, 20}, {35, 30}, {36, 30}, {37, 40}, {38, 40}, {39, 50}, {40, 50}});
    Neu("PosReserv1", {{"CodeNr", 31}, {"ReserveCodeNr", 131}});
    WKDaten->GutZeiten[1] = Zeit("10:00");
    WKDaten->StrafZeiten[1] = Zeit("5:00");
    WKDaten->StrafZeiten[2] = Zeit("10:00");
    WKDaten->MAxTeamStempelDiff = Zeit("2:00");
    FClub = Club("Berg", "", {{"Nat", "AUT"}, {"Region", "Nord"}});
  }

  QList<TVonHand> EinzelKlasse()
  {
    const QString all = "31 32 33 34 35 36 37 38 39 40", most = "33 34 35 36 37 38 39 40";
    const struct {
      QString Start, Ziel, Stempel;
      TWerte Werte;
      QString Ergebnis;
    } runners[] = {
        {"0:00", "50:00", all, {}, "300+10=310 3"},
        {"0:00", "0:49:59,99", all, {}, "300+10=310 2"},
        {"0:00", "45:30", all, {}, "300+18=318 1"},
        {"0:00", "1:00:00", all, {}, "300+0=300 4"},
        {"0:00", "1:00:00,01", all, {}, "300-2=298 7"},
        {"0:00", "1:05:00", all, {}, "300-10=290 9"},
        {"0:00", "1:05:00,01", all, {}, "300-15=285 10"},
        {"0:00", "1:10:00", all, {}, "300-35=265 15"},
        {"0:00", "1:10:00,01", all, {}, "300-300=0 35"},
        {"0:00", "1:10:00,01", all, {{"XtraPunkte1", 15}}, "300-300=15 29"},
        {"0:00", "50:00", "31 33 35 37 39", {}, "150+0=150 23"},
        {"0:00", "50:00", "39 40 37 38 33", {}, "200+10=210 18"},
        {"0:00", "50:00", "39 40 37 38 31", {}, "190+0=190 19"},
        {"0:00", "52:00", "39 40 37 38 131", {}, "190+0=190 20"},
        {"0:00", "55:00", "39 39 40", {}, "100+0=100 26"},
        {"0:00", "55:00", "45 39 40", {}, "100+0=100 26"},
        {"0:00", "56:00", "39 40", {}, "100+0=100 28"},
        {"0:00", "30:00", "", {}, "0+0=0 31"},
        {"0:00", "", all, {{"XtraPunkte1", 20}}, "300+0=20 -"},
        {"0:00", "50:00", all, {{"NCKen1", 2}}, "300+10=310 -"},
        {"0:00", "50:00", all, {{"NCKen1", 4}}, "300+10=310 -"},
        {"0:00", "50:00", all, {{"AKKen1", true}}, "300+10=310 -"},
        {"0:00", "50:00", "no read-out", {}, "- 32"},
        {"0:00", "58:00", "35 36", {{"NCKen1", 3}}, "60+0=60 -"},
        {"0:00", "1:01:00", all, {{"GutZeit1", Zeit("1:00")}, {"Zeit1", Zeit("1:00:00")}}, "300+0=300 4"},
        {"0:00", "1:00:00", all, {{"StrafZeit1", Zeit("1:00")}, {"Zeit1", Zeit("1:01:00")}}, "300-2=298 8"},
        {"10:00", "1:10:00", all, {}, "300+0=300 4"},
        {"0:00", "1:06:00", "31", {}, "10-15=0 34"},
        {"0:00", "50:00", "35", {{"XtraPunkte1", -20}}, "30+0=10 30"},
        {"0:00", "55:00", "35", {{"XtraPunkte1", -50}}, "30+0=0 33"},
        {"0:00", "59:00", "33 34 35 36 37 38", {}, "180+0=180 22"},
        {"0:00", "59:30", most, {}, "280+0=280 13"},
        {"0:00", "59:00", most, {}, "280+1=281 12"},
        {"0:00", "58:59", most, {}, "280+1=281 11"},
        {"0:00", "1:03:10", most, {}, "280-8=272 14"},
        {"0:00", "1:01:00", "31 32 33 34 35 36", {}, "120-2=118 25"},
        {"0:00", "1:00:30", "31 32 33 34 35 36", {}, "120-2=118 24"},
        {"0:00", "40:00", "37 38 39 40", {}, "180+0=180 21"},
        {"0:00", "40:00", "33 37 38 39 40", {}, "200+30=230 17"},
        {"0:00", "30:00", "33 37 38 39 40", {}, "200+50=250 16"},
        {"10:00", "10:00", all, {}, "300+0=300 -"},
        {"10:00", "9:00", all, {}, "300+0=300 -"},
    };
    const int he = NeueKlasse("HE");
    QList<TVonHand> klasse;
    for (const auto &[start, ziel, stempel, werte, ergebnis] : runners) {
      const int idNr = NeuerLaeufer(he, start, ziel, werte);
      if (stempel != "no read-out")
        Auslesen(idNr, stempel, Zeit(start));
      klasse += {idNr, ergebnis, Wert("Teiln", idNr, "Zeit1").toInt()};
    }
    return klasse;
  }

  // A control counts when all members were there within two minutes; one at which they were further apart costs 5
  // points.
  QList<TVonHand> TeamKlasse()
  {
    struct TMitglied {
      QString Start, Ziel, Stempel;
      TWerte Werte;
    };
    const QString all = "31 32 33 34 35 36 37 38 39 40";
    const struct {
      QList<TMitglied> Team; // the first one leads
      QString Ergebnis, Zeit;
    } teams[] = {
        {{{"0:00", "50:00", "39 40"}, {"0:00", "50:30", "39 40"}}, "100+0=100 3", "50:30"},
        {{{"0:00", "55:00", "39@10:00 40@20:00 40@20:10"}, {"0:00", "55:00", "39@12:00 40@0:22:00,01"}},
         "50-5=45 7",
         "55:00"},
        {{{"0:00", "50:00", "39 40 37"}, {"0:00", "50:00", "39 40"}}, "100+0=100 2", "50:00"},
        {{{"0:00", "50:30", "39 40"}, {"0:00", "50:00", "39 40 37"}}, "100+0=100 3", "50:30"},
        {{{"0:00", "50:00", "39 40"}, {"0:00", "50:00", "no read-out"}}, "0+0=0 -", "50:00"},
        {{{"0:00", "50:00", "39 40"}, {"0:00", "50:00", "no read-out"}, {"0:00", "50:00", "39 40"}},
         "0+0=0 -",
         "50:00"},
        {{{"0:00", "45:00", "31@5:00 39"}, {"0:00", "45:00", "131@5:30 39"}, {"0:00", "45:00", "31@6:00 39"}},
         "60+0=60 5",
         "45:00"},
        {{{"0:00", "50:00", "39 40", {{"NCKen1", 2}}}, {"0:00", "50:00", "39 40"}}, "100+0=100 -", "50:00"},
        // his card still has a run of the morning
        {{{"10:00", "50:00", "31@0:05:00 31@0:20:00"}, {"10:00", "50:00", "31@0:20:30"}}, "10+0=10 8", "40:00"},
        {{{"0:00", "50:00", "no read-out"}, {"0:00", "50:00", "39 40"}}, "- -", "50:00"},
        {{{"0:00", "1:00:00", all}, {"1:00", "1:01:00", all}}, "300-2=298 1", "1:01:00"},
        {{{"0:00", "50:00", "39", {{"XtraPunkte1", 7}}}, {"0:00", "50:00", "39", {{"XtraPunkte1", 100}}}},
         "50+0=57 6",
         "50:00"},
    };
    const int katNr = NeueKlasse("Team", {{"TeamStempelDiffStrafe", 5}});
    QList<TVonHand> klasse;
    for (const auto &[team, ergebnis, zeit] : teams) {
      QList<int> members;
      for (const auto &[start, ziel, stempel, werte] : team) {
        members += NeuerLaeufer(katNr, start, ziel, werte);
        if (stempel != "no read-out")
          Auslesen(members.last(), stempel);
      }
      Team("Team", katNr, members);
      klasse += {members.first(), ergebnis, Zeit(zeit), members.mid(1)};
    }
    return klasse;
  }

private:
  int NeueKlasse(const QString &kurz, const TWerte &regel = {})
  {
    const int scoRegel = Neu(
        "ScoRegel1",
        TWerte{{"GutPunkteLimit", 200}, {"Gut1", 1}, {"Gut2", 2}, {"Strafe1", 2}, {"Strafe2", 5}, {"Strafe3", 999}} +
            regel);
    const int bahn = Bahn(kurz, {31, 32, 33, 34, 35, 36, 37, 38, 39, 40});
    return Kat(kurz, {{"BahnNr1", bahn}, {"ZeitLimit1", Zeit("1:00:00")}, {"ScoRegel1", scoRegel}});
  }

  int NeuerLaeufer(int katNr, const QString &start, const QString &ziel, const TWerte &werte)
  {
    const int von = Zeit(start), bis = Zeit(ziel);
    return Teiln(QString("Nr%1 Runner").arg(++FAnzahl), katNr, FClub,
                 TWerte{{"Start1", von}, {"Ziel1", bis}, {"Zeit1", WKZeitSub(bis, von)}} + werte);
  }

  int FClub = 0, FAnzahl = 0;
};
