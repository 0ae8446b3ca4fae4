#pragma once
// A small event at whose finish cards are read: a course of the controls 31 to 36, worth 1 to 6 points, on 2 May 2026
// from 10:00, with punched start and finish. Cards are written as for the simulated station (SimCard.h).

#include "chipreading/KartenLeser.h"
#include "chipreading/Zuordnung.h"
#include "kit/ChipTest.h"
#include "scoring/ScoreAuswertung.h"
#include "simulator/SimCard.h"

// As a station delivers it, without one.
inline TKarte SIKarte(const QString &line)
{
  const TSimCard sim(line);
  const auto stempel = [](int code, const QDateTime &time) {
    return time.isValid() ? TStempelRec{code, time.date().dayOfWeek() % 7, time.time().msecsSinceStartOfDay() / 10}
                          : TStempelRec();
  };
  TSIControlCard card;
  card.ChipNr = card.SNrKarte = sim.Number;
  card.SCVersion = 8;
  card.StartStempel = stempel(1, sim.Start);
  card.ZielStempel = stempel(2, sim.Finish);
  for (const TSimCard::TPunch &punch : sim.Punches)
    card.Posten[++card.PostenZeiger] = stempel(punch.Code, punch.Time);
  return {.Card = {card}, .LeseZeit = QDateTime::currentDateTime()};
}

// From 10:00 to 11:00, a control every minute from 10:30 on, each at the minute of its code.
inline QString Lauf(int chipNr, const QList<int> &codes)
{
  QString line = QString::number(chipNr) + " start@10:00:00";
  for (const int code : codes)
    line += QString(" %1@10:%1:00").arg(code);
  return line + " finish@11:00:00";
}

class TZielTest : public TChipTest
{
protected:
  void SetUp() override
  {
    TChipTest::SetUp();
    WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
    WKDaten->WriteWKCfg();
    Posten(1, {{31, 1}, {32, 2}, {33, 3}, {34, 4}, {35, 5}, {36, 6}});
    Offen = Kat("Offen", {{"BahnNr1", Bahn("Alle", {31, 32, 33, 34, 35, 36})},
                          {"ZeitLimit1", 2 * ZeitStunde},
                          {"ScoRegel1", Neu("ScoRegel1", {{"Name", "Standard"}})},
                          {"EmitStartpunchKat1", true},
                          {"Startgeld", 12}});
  }

  int Laeufer(const QString &name, int startNr, const QVariant &chipNr, const TWerte &werte = {})
  {
    return Teiln(name, Offen, {}, TWerte{{"StartNr", startNr}, {"ChipNr1", chipNr}} + werte);
  }

  // -1 without a read-out.
  static int Punkte(int idNr)
  {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    OpenDBTable(teiln);
    TScoreAuswertung auswertung(1);
    return teiln.Locate("IdNr", idNr) && auswertung.Evaluate(teiln) ? auswertung.Satz.ScorePunkte : -1;
  }

  // All entries and read-outs, to see that nothing has changed.
  static QString Stand()
  {
    QString text;
    for (const char *name : {"Teiln", "Chip1"}) {
      TTable table = WKDaten->CreateWKTable(name);
      for (OpenDBTable(table); !table.Eof(); table.Next())
        for (int field = 0; field < table.FieldCount(); ++field)
          text += table.Str(field) + ";";
    }
    return text;
  }

  int Offen = 0;
};
