#pragma once
// A test with read-outs. Punches are a text: a code, and behind "@" its time after the zero time; without one each
// punch is a minute later.
//
//     Auslesen(anna, "31 32 33@0:25:00", Zeit("0:40:00"));

#include "kit/WKTest.h"
#include "scoring/ChipSatz.h"

class TChipTest : public TWKTest
{
protected:
  using TWKTest::TWKTest;

  static TTeilnStempelList Stempel(const QString &text, int start = 0)
  {
    TTeilnStempelList list;
    for (const QString &punch : text.split(' ', Qt::SkipEmptyParts)) {
      const int at = punch.indexOf('@');
      start = at < 0 ? start + ZeitMinute : Zeit(punch.mid(at + 1));
      list.Add(0, punch.left(at).toInt(), start);
    }
    return list;
  }

  // Stores the read-out of the entry as the finish does.
  static void Auslesen(int idNr, const QString &stempel, int start = 0, int etappe = 1)
  {
    TChipSatz satz(TChipSatzCfg(etappe), idNr);
    satz.ChipVersion = 8;
    satz.ChipNr = 2000000 + idNr;
    satz.LeseZeit = QDateTime(QDate(2026, 5, 2), QTime(12, 0));
    satz.Stempel = Stempel(stempel, start);
    TTable chip = WKDaten->CreateWKTable("Chip" + QString::number(etappe));
    OpenDBTable(chip);
    EXPECT_TRUE(satz.WriteToDB(chip, false));
  }
};
