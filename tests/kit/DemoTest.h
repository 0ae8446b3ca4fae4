#pragma once
// A test with a copy of its own of a demo event, open as WKDaten and known to the settings as the last event. It has
// all that TChipTest has for entering and changing records.
//
//     class MeldungenTest : public TDemoTest {};                    // the score event
//     class TeamTest : public TDemoTest { public: TeamTest() : TDemoTest(Rogaine) {} };
//     OpenDemo(Rogaine);                                            // or the other one, in the middle of a test
//
// Score (9 May 2026, zero time 10:00, SportIdent): 60 runners, IdNr 1 to 60, bibs 101 to 160, in the classes 1 H19 (15
// runners), 2 D19 (12), 3 H45 (9), 4 D45 (9), 5 H18 (9), 6 D18 (6). The last third of each class is not read yet (H19:
// IdNr 11 to 15). IdNr 5 gave up; 3, 9, 21, 33, 39, 51 and 57 are late. Courses 1 Lang (controls 31 to 54), 2 Mittel, 3
// Kurz; 137 is the reserve of 37; rules 1 Standard, 2 Jugend.
// Rogaine (12 September 2026, 9:00, 6 hours): 18 teams of two or three, 39 runners, all read, in the classes MO, WO,
// XO, MV, XV (1 to 5; ten more are empty). Team 4 gave up; 3, 9 and 15 are late; team 2 was too far apart at one
// control. Both have the clubs 1 to 8 with addresses. Every seventh runner has a rented card, every fifth has not paid.

#include "foundation/settings/SystemHelpers.h"
#include "kit/ChipTest.h"
#include "platform/files/Zip.h"
#include "platform/tables/Folder.h"

class TDemoTest : public TChipTest
{
public:
  enum TDemo { Score = 1, Rogaine };
  explicit TDemoTest(TDemo demo = Score)
      : FDemo(demo)
  {
  }

protected:
  void SetUp() override { OpenDemo(FDemo); }

  // In EventFolder(), in place of what was there.
  void OpenDemo(TDemo demo)
  {
    DeleteOpenWindows();
    WKDaten.reset();
    CloseDataFolder(EventFolder());
    TZipFile(GetSamplesFolder() + QString("Demo%1.vnb").arg(demo), TZipFile::Read).ExtractAll(EventFolder());
    WKDaten = OpenWKDaten<TTolvaWKDaten>(EventFolder());
    AktWKApp = "Tolva";
    AppCfg->LAstWKVerz = WithSlash(EventFolder());
  }

private:
  const TDemo FDemo;
};
