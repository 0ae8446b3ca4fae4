/*
 * Builds a score event in a temporary folder and opens it as the global WKDaten, on which the
 * benchmarks then work. The constructor creates the folder, opens the event and writes courses and
 * runners in one batch; the destructor closes it. AddRadioControls and MakeRace change the event
 * that is open, so a TScoreEvent must be alive when they are called. MakeRace replaces course
 * codes, times and punches that the constructor wrote.
 */
#pragma once
// An open score event in which everybody has run: 60 classes, 100 controls, 30 punches each. Every read-out is there.

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "scoring/ScoreAuswertung.h"

#include <QTemporaryDir>

// Owns the folder and the settings, but the event itself is in the global WKDaten. Two objects at
// a time would therefore take it from each other.
class TScoreEvent
{
public:
  static constexpr int Klassen = 60, Posten = 100, JeBahn = 60, JeLaeufer = 30, Clubs = 200, ErsteChipNr = 2000000;

  // With a teamSize of 1 there are no teams: no Team records are written and TeamIdNr stays empty.
  explicit TScoreEvent(int runners, int teamSize = 1)
  {
    SetUserFoldersRoot(FRoot.path());
    // Held by pointer because the root of the user folders must be set first; a plain member would
    // be built before this body runs.
    FAppCfg = std::make_unique<TTolvaAppCfg>();
    const QString folder = FRoot.filePath("Event");
    TTolvaWKDaten().CreateNeuenWK(folder, 1);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
    WKDaten->EtappeNzDatum[1] = QDate(2026, 5, 2);
    WKDaten->EtappeNullZeit[1] = 10 * ZeitStunde;
    if (teamSize > 1)
      WKDaten->MAxTeamStempelDiff = 2 * ZeitMinute;
    TBatch batch(folder);
    AddCourses();
    AddRunners(runners, teamSize);
    batch.Commit();
  }
  // This body runs before the members are destroyed, so the event is closed while settings and
  // folder are still there. FAppCfg goes next, and FRoot with its directory last.
  ~TScoreEvent() { WKDaten.reset(); }

  // Needs an open WKDaten and an open table. InitRec comes before the given values, so that these
  // win where both set a field.
  static void Append(TTable &table, const TDefaults &values)
  {
    table.Append();
    WKDaten->InitRec(table);
    for (const auto &[field, value] : values)
      table.Set(field, value);
    table.Post();
  }

private:
  static void AddCourses()
  {
    TTable posBes = WKDaten->CreateWKTable("PosBes1"), reserve = WKDaten->CreateWKTable("PosReserv1"),
           regeln = WKDaten->CreateWKTable("ScoRegel1"), bahnen = WKDaten->CreateWKTable("Bahnen1"),
           kat = WKDaten->CreateWKTable("Kat"), club = WKDaten->CreateWKTable("Club");
    const TOpenDBTables open(posBes, reserve, regeln, bahnen, kat, club);
    // The codes run from 31 to 130 and the points from 10 to 50: i = 7 is code 38 with 30 points.
    for (int i = 0; i < Posten; ++i)
      Append(posBes, {{"CodeNr", 31 + i}, {"Score", 10 * (1 + i % 5)}});
    for (int i = 0; i < 10; ++i)
      Append(reserve, {{"IdNr", i + 1}, {"CodeNr", 31 + i}, {"ReserveCodeNr", 201 + i}});
    for (int nr = 1; nr <= Clubs; ++nr)
      Append(club, {{"ClubNr", nr}, {"Ort", "Verein " + QString::number(nr)}});
    Append(regeln, {{"IdNr", 1}, {"Gut1", 1}, {"Strafe1", 2}});
    for (int nr = 1; nr <= Klassen; ++nr) {
      TDefaults bahn{{"BahnNr", nr}, {"TbNr", 1}};
      // A course has 60 successive codes of the 100, starting one further on for each class. Class
      // 1 begins with 33; class 50 ends with 31 + 110 % 100 = 41. As JeBahn is less than Posten,
      // no code comes twice in a course.
      for (int i = 1; i <= JeBahn; ++i)
        bahn += {"CodeNr" + QString::number(i), 31 + (nr + i) % Posten};
      Append(bahnen, bahn);
      Append(kat, {{"KatNr", nr},
                   {"KatLang", "Klasse " + QString::number(nr)},
                   {"BahnNr1", nr},
                   {"ScoRegel1", 1},
                   {"ZeitLimit1", ZeitStunde}});
    }
  }

  static void AddRunners(int runners, int teamSize)
  {
    TTable teiln = WKDaten->CreateWKTable("Teiln"), team = WKDaten->CreateWKTable("Team"),
           chip = WKDaten->CreateWKTable("Chip1");
    const TOpenDBTables open(teiln, team, chip);
    for (int idNr = 1; idNr <= runners; ++idNr) {
      // A team is a block of successive numbers led by its first. With teamSize 3 the runners 4, 5
      // and 6 all get leader 4, and so the same class, 4 % 60 + 1 = 5. With teamSize 1 everybody
      // is his own leader.
      const int leader = idNr - (idNr - 1) % teamSize, katNr = leader % Klassen + 1;
      // Runner 1205 gets 50 minutes plus 5 * 100, the same as runner 5.
      const int zeit = 50 * ZeitMinute + idNr % 1200 * 100;
      Append(teiln, {{"IdNr", idNr},
                     {"Name", "Läufer " + QString::number(idNr)},
                     {"Vorname", "Anna"},
                     {"Jgg", 1950 + idNr % 60},
                     {"Maennlich", false},
                     {"StartNr", idNr},
                     {"KatNr", katNr},
                     {"ClubNr", idNr % Clubs + 1},
                     {"ChipNr1", ErsteChipNr + idNr},
                     {"TeamIdNr", teamSize > 1 ? QVariant(leader) : QVariant()},
                     {"Start1", 0},
                     {"Ziel1", zeit},
                     {"Zeit1", zeit}});
      if (teamSize > 1 && idNr == leader)
        Append(team, {{"IdNr", leader}, {"LeaderIdNr", leader}, {"KatNr", katNr}});
      TChipSatz satz(TChipSatzCfg(1), idNr);
      satz.ChipVersion = 8;
      satz.ProdDatum = {QDate(2020, 1 + idNr % 12, 1), QTime(0, 0)};
      satz.LeseZeit = {QDate(2026, 5, 2), QTime(11, 0).addSecs(idNr)};
      satz.ChipNr = ErsteChipNr + idNr;
      // The codes go up in steps of two from the leader's number, so a whole team has the same
      // punches. Runner 4 in class 5 has 35, 37 and so on to 93, while his course has 37 to 96:
      // all but the first count as on the course. Runner 64 is in the same class but starts at 95
      // and goes on from 31 after 129, so many of his punches are not on it.
      for (int i = 0; i < JeLaeufer; ++i)
        satz.Stempel.Add(0, 31 + (leader + 2 * i) % Posten, (i + 1) * ZeitMinute);
      satz.WriteToDB(chip, false);
    }
  }

  const QTemporaryDir FRoot;
  std::unique_ptr<TTolvaAppCfg> FAppCfg;
};

// The code number of a class's first control is that for 1, and so on.
inline int CodeAt(int katNr, int pNr)
{
  // The same formula as in AddCourses, where the course has the number of its class; change both
  // together. It does not hold after MakeRace, which gives all courses the codes 31 to 60.
  return 31 + (katNr + pNr) % TScoreEvent::Posten;
}

// So many first controls of each class send by radio, and the first of them are shown. Each runner was there at the
// time that `zeit` tells, or not yet: KeineZeit.
inline void AddRadioControls(int count, int shown, const std::function<int(const TTable &teiln, int pNr)> &zeit)
{
  TTable spKat = WKDaten->CreateWKTable("SpKat1"), punch = WKDaten->CreateWKTable("SpPunch1"),
         teiln = WKDaten->CreateWKTable("Teiln");
  const TOpenDBTables open(spKat, punch, teiln);
  TBatch batch(WKDaten->aktWKVerz);
  // Runs on over all classes to keep IdNr unique: with a count of 5, the first control of class 2
  // gets 6.
  int nr = 0;
  for (int kat = 1; kat <= TScoreEvent::Klassen; ++kat)
    for (int i = 1; i <= count; ++i)
      TScoreEvent::Append(
          spKat, {{"IdNr", ++nr}, {"KatNr", kat}, {"PNr", i}, {"CodeNr", CodeAt(kat, i)}, {"Show", i <= shown}});
  for (; !teiln.Eof(); teiln.Next())
    for (int i = 1; i <= count; ++i)
      if (const int um = zeit(teiln, i); um != KeineZeit)
        TScoreEvent::Append(punch, {{"TeilnIdNr", teiln.Int("IdNr")},
                                    {"PNr", i},
                                    {"CodeNr", CodeAt(teiln.Int("KatNr"), i)},
                                    {"opTyp", 0},
                                    {"WKZeit", um},
                                    {"ChipNr", teiln.Int("ChipNr1")}});
  batch.Commit();
}

// Makes of the event a race of so many stages: everybody was at all 30 controls of his class, each in his own time.
inline void MakeRace(int stages)
{
  const QString folder = WKDaten->aktWKVerz;
  for (int stage = 2; stage <= stages; ++stage)
    WKDaten->CheckMultiMtDB(stage);
  WKDaten->IstEtappenAnz = stages;
  WKDaten->WriteWKCfg();
  TBatch batch(folder);
  TTable teiln(folder, "Teiln"), kat(folder, "Kat"), chip(folder, "Chip1"), bahnen(folder, "Bahnen1");
  const TOpenDBTables open(teiln, kat, chip, bahnen);
  for (bahnen.First(); !bahnen.Eof(); bahnen.Next()) {
    bahnen.Edit();
    // AddCourses filled 60 of these fields. Those past 30 have to be emptied, or the old controls
    // would stay on the course.
    for (int i = 1; i <= 64; ++i)
      bahnen.Set("CodeNr" + QString::number(i), i <= TScoreEvent::JeLaeufer ? QVariant(30 + i) : QVariant());
    bahnen.Post();
  }
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    const int idNr = teiln.Int("IdNr");
    teiln.Edit();
    for (int stage = 1; stage <= stages; ++stage) {
      // The factor changes with the stage, so the order of the runners does too. Runner 200 gets
      // 50 minutes plus 200 * 100 in stage 1 (1400 % 1200), and plus 400 * 100 in stage 2 (1600 %
      // 1200).
      const int zeit = 50 * ZeitMinute + idNr * (stage + 6) % 1200 * 100;
      teiln.Set(Feld::Start[stage], 0);
      teiln.Set(Feld::Ziel[stage], zeit);
      teiln.Set(Feld::Zeit[stage], zeit);
    }
    teiln.Post();
    TChipSatz satz(TChipSatzCfg(1), idNr);
    // The stored card is read first and then loses just its punches, so that its number and
    // read-out time need not be made up again.
    satz.ReadFromDB(chip);
    satz.Stempel.clear();
    // Codes 31 to 60 in the order of the course. Runner 7 is at the tenth control after 10 minutes
    // plus 70 % 59 * 100 = 1100.
    for (int i = 1; i <= TScoreEvent::JeLaeufer; ++i)
      satz.Stempel.Add(0, 30 + i, i * ZeitMinute + idNr * i % 59 * 100);
    satz.WriteToDB(chip, false);
  }
  batch.Commit();
}
