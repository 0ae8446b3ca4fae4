/*
 * Tests how a card read-out is moved, swapped, merged and deleted between entries, and what the
 * entries hold afterwards. A test enters runners, stores cards written as text and then runs its
 * changes through Mit, which commits them together. The results are read back from the tables:
 * points, times, status and card numbers of stage 1. Many tests go forth and back, because taking
 * a card away must restore what was there before it came. In most of them code 31 gives 1 point,
 * 32 gives 2 and so on, so a sum such as 1 + 3 tells which punches count.
 */
#include "chipreading/ZielTest.h"
#include "entries/WKCursor.h"
#include "eventdb/event/TeilnHelpers.h"
#include "kit/MeldeKeys.h"
#include "scoring/Korrektur.h"

class ZuordnungTest : public TZielTest
{
protected:
  // Stores the card for stage 1. The IdNr of the result tells which entry has taken it, which may
  // be a reserve entry if no runner has that number.
  static TLesung Lesen(const QString &karte) { return SpeichereKarte(SIKarte(karte), 1); }
  // Runs one step in a TZuordnung of its own. Commit is reached only when the step returns, so a
  // step that throws is never committed; the test of the refused Zuordnen relies on this.
  static void Mit(const std::function<void(TZuordnung &)> &step)
  {
    TZuordnung zuordnung(1);
    step(zuordnung);
    zuordnung.Commit();
  }
  // Writes all fields of the rows with this IdNr as "Name=value ", so that two states can be
  // compared whole. A field added to the table later is compared too, without a change here.
  // Without a row the text is empty.
  static QString Satz(const QString &tabelle, int idNr)
  {
    QString text;
    for (TWKCursor satz(tabelle, {{"IdNr", "=", idNr}}); !satz.Eof(); satz.Next())
      for (const TFieldDef &feld : satz.Def().Fields)
        text += feld.Name + "=" + satz.Str(feld.Name) + " ";
    return text;
  }
};

TEST_F(ZuordnungTest, AReadOutTakesItsNumberAndPunchedTimesAlong)
{
  // Her start is also in OrgStart1, so it must outlast the loss of the card, while finish and
  // running time came with the card and must go.
  const int anna = Laeufer("Anna Berger", 1, 8000001, {{"OrgStart1", Zeit("0:02:00")}, {"Start1", Zeit("0:02:00")}});
  const int otto = Laeufer("Otto Moser", 2, 8000002, {{"NCKen1", ncNichtAngetreten}});
  Lesen(Lauf(8000001, {31, 32}));
  Mit([&](TZuordnung &z) { z.Zuordnen(anna, otto); });
  // -1 is what an entry without a read-out has; 0 would be a result.
  EXPECT_EQ(Punkte(anna), -1);
  EXPECT_EQ(Wert("Teiln", anna, "Start1"), Zeit("0:02:00"));
  EXPECT_EQ(Wert("Teiln", anna, "Ziel1"), KeineZeit);
  EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), KeineZeit);
  EXPECT_EQ(Punkte(otto), 3);
  EXPECT_EQ(Wert("Teiln", otto, "ChipNr1"), 8000001);
  EXPECT_EQ(Wert("Teiln", otto, "Zeit1"), Zeit("1:00:00"));
  // He was marked as not started; the card proves that he ran, so the status must change with it.
  EXPECT_EQ(Wert("Teiln", otto, "NCKen1"), ncOK);

  const int reserve = Lesen("8000009 start@10:10:00 36@10:20:00").IdNr;
  // The whole state is kept, as a refused step must leave no trace in any table, not only in the
  // two entries.
  const QString vorher = Stand();
  EXPECT_THROW(Mit([&](TZuordnung &z) { z.Zuordnen(reserve, otto); }), EDatabaseError); // he has one
  EXPECT_EQ(Stand(), vorher);

  // Swapping is allowed where assigning is not, since both sides have a read-out. Otto gets the
  // card with 36 alone, hence 6 points, and the reserve entry gets the 31 and 32 that he had.
  Mit([&](TZuordnung &z) { z.Tauschen(reserve, otto); });
  EXPECT_EQ(Punkte(otto), 6);
  EXPECT_EQ(Wert("Teiln", otto, "Ziel1"), KeineZeit); // that of the other card has gone with it
  EXPECT_EQ(Wert("Teiln", reserve, "ChipNr1"), 8000001);

  // Deleting the reserve entry must remove this row as well. Otherwise the punch would belong to
  // whoever gets the same IdNr next.
  Neu("SpPunch1", {{"TeilnIdNr", reserve}}); // from a radio control; the next entry gets his number
  Mit([&](TZuordnung &z) { z.Loeschen(reserve); });
  EXPECT_EQ(Anzahl("SpPunch1"), 0);
  EXPECT_EQ(Anzahl("Teiln"), 2);
  EXPECT_EQ(Anzahl("Chip1"), 1);
}

TEST_F(ZuordnungTest, WhereTimeRanksTheStatusOfAWrongCardGoesWithIt)
{
  WKDaten->App = "ZR";
  WKDaten->WriteWKCfg();
  // The short course needs 31 and 41. Otto is entered for it and anna is not, so each card fits
  // just one of the two.
  const int kurz = Kat("Kurz", {{"BahnNr1", Bahn("Kurz", {31, 41})}, {"EmitStartpunchKat1", true}});
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, 8000002, {{"KatNr", kurz}});
  // A QPoint serves as a pair here: x is the status of anna, y that of otto.
  const auto status = [&] {
    return QPoint(Wert("Teiln", anna, "NCKen1").toInt(), Wert("Teiln", otto, "NCKen1").toInt());
  };
  const QPoint vertauscht(ncAufgegeben, ncFehlstempel), richtig(ncOK, ncOK);
  Lesen(Lauf(8000001, {31, 41})); // each has the card of the other
  Lesen(Lauf(8000002, {31, 32, 33, 34, 35, 36}));
  EXPECT_EQ(status(), vertauscht);
  // The first swap puts the cards right, the second brings the mistake back. The status must be
  // worked out anew each time, in both directions.
  for (const QPoint &danach : {richtig, vertauscht}) {
    Mit([&](TZuordnung &z) { z.Tauschen(anna, otto); });
    EXPECT_EQ(status(), danach);
  }
  Mit([&](TZuordnung &z) {
    z.Loeschen(anna);
    z.Loeschen(otto);
  });
  // The cards were the wrong way round again before deleting, so both had a bad status. It
  // belonged to the cards and may not stay with runners who have no read-out.
  EXPECT_EQ(status(), richtig); // they are still to come
}

TEST_F(ZuordnungTest, ATypedStartHoldsAgainWhenItsPunchCountsNoMore)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001, {{"IstStartgeld", 12}}), otto = Laeufer("Otto Moser", 2, 8000002);
  TMeldeKeys melden;
  melden.Open();
  melden.GoToRow("Berger");
  // Typed as a time of day. With the zero time at 10:00 it is kept as 0:05:00.
  melden.Store({{"Start1", "10:05:00"}});
  // The second way to set a start, here ten minutes before the zero time. A negative start must
  // come back just like a positive one.
  Mit([&](TZuordnung &z) { StoreTeamStart(z.Teiln(otto), z.Auswertung.Tabellen.RefTeilnDB, 1, -Zeit("0:10:00")); });
  Lesen(Lauf(8000001, {31}));
  Lesen(Lauf(8000002, {31}));
  const auto starts = [&] { return std::pair(Wert("Teiln", anna, "Start1"), Wert("Teiln", otto, "Start1")); };
  // Both cards have a start punch at 10:00, which is 0 after the zero time and hides the typed
  // starts as long as punches count.
  const std::pair<QVariant, QVariant> gestempelt(0, 0), getippt(Zeit("0:05:00"), -Zeit("0:10:00"));
  EXPECT_EQ(starts(), gestempelt);

  for (const bool isPunched : {false, true}) { // unticked, and ticked again
    WKDaten->EtappeChipOptions[1].PunchStartzeit = isPunched;
    WKDaten->WriteWKCfg();
    // The changed option takes effect on the stored read-outs here, without reading a card again.
    // With the punch she ran from 0:00 to 1:00:00; with the typed start of 0:05:00 only 0:55:00
    // are left.
    WKDaten->CheckEtappeStempelZeiten(1);
    EXPECT_EQ(starts(), isPunched ? gestempelt : getippt);
    EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), Zeit(isPunched ? "1:00:00" : "0:55:00"));
  }
  Mit([&](TZuordnung &z) {
    z.Loeschen(anna);
    z.Loeschen(otto);
  });
  // The option is ticked again at this point, so the typed starts return because the punches are
  // gone, not because they are ignored.
  EXPECT_EQ(starts(), getippt);
}

TEST_F(ZuordnungTest, ATypedFinishHoldsAgainWhenTheWrongCardHasGone)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, 8000002);
  Aendern("Teiln", anna, {{"Ziel1", Zeit("0:50:00")}}); // she forgot to punch
  Lesen(Lauf(8000001, {31, 32}));                       // each has the card of the other
  Lesen("8000002 start@10:10:00 33@10:33:00");
  // The punched finish goes before the typed one of 0:50:00, which has to be remembered all the
  // same.
  EXPECT_EQ(Wert("Teiln", anna, "Ziel1"), Zeit("1:00:00"));
  const auto zeiten = [&] { return std::pair(Wert("Teiln", anna, "Zeit1"), Wert("Teiln", otto, "Zeit1")); };
  // The times grow by ten minutes and the zero time moves back by as much, so the times of day
  // stay. The typed finish of 10:50 is now 1:00:00, and the remembered value must have moved too.
  WKDaten->VerschiebeZeiten(1, Zeit("0:10:00"));
  WKDaten->EtappeNullZeit[1] -= Zeit("0:10:00");
  WKDaten->WriteWKCfg();
  // Otto's card starts at 10:10 and has no finish, so with it her typed 10:50 holds: 0:40:00. With
  // the other card it is 10:00 to 11:00, or 1:00:00. The third swap shows that the typed finish
  // was not lost in the second.
  for (const int gelaufen : {Zeit("0:40:00"), Zeit("1:00:00"), Zeit("0:40:00")}) {
    Mit([&](TZuordnung &z) { z.Tauschen(anna, otto); });
    EXPECT_EQ(zeiten().first, gelaufen);
  }
  EXPECT_EQ(zeiten().second, Zeit("1:00:00"));
  Mit([&](TZuordnung &z) {
    z.Loeschen(anna);
    z.Loeschen(otto);
  });
  EXPECT_EQ(Wert("Teiln", anna, "Ziel1"), Zeit("1:00:00")); // 10:50
  // Nobody typed a finish for him, so none may be left over from the card that he had.
  EXPECT_EQ(Wert("Teiln", otto, "Ziel1"), KeineZeit);
}

TEST_F(ZuordnungTest, MergingKeepsADisqualificationAndTheRunnerWhoGaveTheCard)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001, {{"NCKen1", ncDisqualifiziert}});
  const int otto = Laeufer("Otto Moser", 2, 8000002);
  Lesen("8000001 start@10:00:00 31@10:31:00");
  Lesen(Lauf(8000002, {31, 33, 40}));
  // Mischen puts the first entry's card into the second one's and returns what this added. 31 is
  // on both cards and 40 is not reported, so 33 and the finish remain.
  Mit([&](TZuordnung &z) { EXPECT_EQ(z.Mischen(otto, anna).join(' '), "33 Ziel"); });
  // 31 and 33 count: 1 + 3. The finish from the other card gives the time, yet the
  // disqualification must outlast the new evaluation.
  EXPECT_EQ(Punkte(anna), 4);
  EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), Zeit("1:00:00"));
  EXPECT_EQ(Wert("Teiln", anna, "NCKen1"), ncDisqualifiziert);
  EXPECT_EQ(Wert("Teiln", otto, "Name"), "Moser");
  EXPECT_EQ(Punkte(otto), -1);
  // The merged card now belongs to an entry of its own. It was made right after otto and so has
  // the next IdNr, which this line relies on.
  EXPECT_EQ(Wert("Teiln", otto + 1, "ClubNr"), BckChipClubNr);
}

TEST_F(ZuordnungTest, ASIACThatRepeatedItsPunchesIsMendedNotedAndKnownAgain)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001);
  QList<int> codes;
  // Codes 31 to 56 are 26 controls, and each is on the card three times, which makes 78 punches.
  for (int code = 31; code <= 56; ++code)
    codes += {code, code, code};
  EXPECT_TRUE(Lesen(Lauf(8000001, codes)).Bemerkung().contains("SIAC"));
  EXPECT_TRUE(Wert("Teiln", anna, "NCKommentar1").toString().startsWith("*** SIAC"));
  EXPECT_EQ(Anzahl("Chip1"), 1);
  // The stored card was mended and differs from what the chip holds. Read again it must still be
  // found, not stored as a second card.
  EXPECT_EQ(Lesen(Lauf(8000001, codes)).Ablage, TLesung::Gefunden);
}

TEST_F(ZuordnungTest, WhatWasMergedGoesWithItsCardAndNothingElse)
{
  // The second number was there before the merging. It is overwritten by that of the merged card
  // and has to come back.
  const int anna = Laeufer("Anna Berger", 1, 8000001, {{"ChipNrBck1", 8000007}}), bea = Laeufer("Bea Ek", 2, 8000002);
  Lesen("8000001 start@10:00:00 31@10:31:00 32@10:32:00");
  const auto annas = [&] { return Satz("Teiln", anna) + Satz("Chip1", anna); };
  const QString vorher = annas();
  // The two ways to take a merged card away: give it to bea, or delete it. The card is a parameter
  // because it is read anew in each round and gets its IdNr only then.
  const std::function<void(TZuordnung &, int)> schritte[] = {[&](TZuordnung &z, int karte) { z.Zuordnen(karte, bea); },
                                                             [&](TZuordnung &z, int karte) { z.Loeschen(karte); }};
  for (const auto &schritt : schritte) {
    const int karte = Lesen("8000009 start@10:00:00 32@10:32:00 33@10:33:00 34@10:34:00 finish@10:50:00").IdNr;
    // 32 is on both cards at the same time, so only 33, 34 and the finish are new.
    Mit([&](TZuordnung &z) { EXPECT_EQ(z.Mischen(karte, anna).join(' '), "33 34 Ziel"); });
    EXPECT_EQ(Punkte(anna), 1 + 2 + 3 + 4);
    EXPECT_EQ(Wert("Teiln", anna, "ChipNrBck1"), 8000009);
    Mit([&](TZuordnung &z) { schritt(z, karte); });
    // Entry and card record must be the same as before in every field, not just in points and
    // time.
    EXPECT_EQ(annas(), vorher);
    EXPECT_EQ(Anzahl("Teiln"), 2);
    // True only after the first way. Bea then has the whole foreign card, 32 included, which anna
    // had from her own. She is emptied again so that the second round starts from the same state.
    if (Punkte(bea) > 0) {
      EXPECT_EQ(Punkte(bea), 2 + 3 + 4);
      EXPECT_EQ(Wert("Teiln", bea, "Zeit1"), Zeit("0:50:00"));
      Mit([&](TZuordnung &z) { z.Loeschen(bea); });
      EXPECT_EQ(Wert("Teiln", bea, "ChipNr1"), 8000002);
    }
  }

  const int karte = Lesen("8000009 start@10:00:00 32@10:32:00 33@10:33:00 finish@10:50:00").IdNr;
  Mit([&](TZuordnung &z) { z.Mischen(karte, anna); });
  // The merged entry gives away its own card only. Bea gets 31 and 32 without a finish; 32, 33 and
  // the finish stay with anna, as the merged card becomes hers.
  Mit([&](TZuordnung &z) { z.Zuordnen(anna, bea); }); // her first card was the wrong one
  EXPECT_EQ(Punkte(bea), 1 + 2);
  EXPECT_EQ(Wert("Teiln", bea, "Ziel1"), KeineZeit);
  EXPECT_EQ(Punkte(anna), 2 + 3);
  EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), Zeit("0:50:00"));
  // No reserve entry is left, since the second card now belongs to anna herself.
  EXPECT_EQ(Anzahl("Teiln"), 2);
}

TEST_F(ZuordnungTest, AMergedPunchThatIsTakenAwayCanComeBackAlsoToACorrectedReadOut)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001);
  TScoreAuswertung auswertung(1);
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  // Corrects her punches to the given list, evaluates her and returns the punches as text. The
  // correction is posted before Evaluate, and the list is taken from the record evaluated last, so
  // this order matters.
  const auto korrigiere = [&](const QString &stempel) {
    const TTeilnStempelList liste = Stempel(stempel);
    teiln.Edit();
    WriteKorrektur(teiln, auswertung.Tabellen, &liste);
    teiln.Post();
    auswertung.Evaluate(teiln);
    QStringList texte; // what was taken away in brackets
    for (const TTeilnStempel &each : MitEntfernten(auswertung.Satz, teiln, auswertung.Tabellen))
      texte +=
          QString(each.IsFehlend ? "(%1 %2)" : "%1 %2").arg(each.CodeNr).arg(TWKZeit(each.CodeZeit, MMMSS).RptText());
    return texte.join(' ');
  };
  Lesen(Lauf(8000001, {31, 33}));
  EXPECT_EQ(korrigiere("33@0:33:00"), "(31 31:00) 33 33:00");
  const int karte = Lesen(Lauf(8000009, {32, 34})).IdNr;
  Mit([&](TZuordnung &z) { z.Mischen(karte, anna); });
  // Correcting again to 33 alone takes the merged 32 and 34 away too. They must be listed as
  // removed, so that they can be brought back.
  EXPECT_EQ(korrigiere("33@0:33:00"), "(31 31:00) (32 32:00) 33 33:00 (34 34:00)");
  Mit([&](TZuordnung &z) { z.Loeschen(karte); });
  // With the card gone its punches are no longer on offer, while 31 from her own card still is.
  EXPECT_EQ(korrigiere("33@0:33:00"), "(31 31:00) 33 33:00");
}

// Each card that he was entered with is known when it comes again.
TEST_F(ZuordnungTest, WhenOneOfTwoMergedCardsIsDeletedItsNumberStays)
{
  const QString erste = Lauf(8000001, {31}), zweite = Lauf(8000002, {32});
  const int otto = Laeufer("Otto Moser", 1, 8000001, {{"ChipNrBck1", 8000002}});
  // A set, because it does not matter which of the two fields holds which number.
  const auto nummern = [this](int idNr) {
    return QSet{Wert("Teiln", idNr, "ChipNr1").toInt(), Wert("Teiln", idNr, "ChipNrBck1").toInt()};
  };
  // Four cases: either card is read first, and then either the runner's own read-out or the
  // additional one is deleted.
  for (const QStringList &karten : {QStringList{erste, zweite}, {zweite, erste}})
    for (const bool isEigene : {true, false}) {
      for (const QString &karte : karten)
        EXPECT_EQ(Lesen(karte).IdNr, otto);
      // The merged card has an entry in the reserve category, the only one there at this time.
      const int zusatz = TWKCursor("Teiln", {{"KatNr", "=", ReserveKatNr}}).Int("IdNr");
      Mit([&](TZuordnung &z) { z.Loeschen(isEigene ? otto : zusatz); });
      EXPECT_EQ(nummern(otto), QSet({8000001, 8000002}));
      // Removes the read-out that is left, so that the next round starts with none.
      Mit([&](TZuordnung &z) { z.Loeschen(otto); });
    }

  // A card that she was not entered with takes over, and the first one is read again.
  const int anna = Laeufer("Anna Berger", 2, 8000003);
  Lesen(Lauf(8000003, {31}));
  const int fremde = Lesen(Lauf(8000009, {32})).IdNr;
  Mit([&](TZuordnung &z) {
    z.Mischen(fremde, anna);
    z.Loeschen(anna);
  });
  EXPECT_EQ(Wert("Teiln", anna, "ChipNr1"), 8000009);
  // The second round shows that her old number is still known after its card was read, merged and
  // deleted once.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(Wert("Teiln", anna, "ChipNrBck1"), 8000003);
    EXPECT_EQ(Lesen(Lauf(8000003, {31})).IdNr, anna);
    Mit([&](TZuordnung &z) { z.Loeschen(TWKCursor("Teiln", {{"KatNr", "=", ReserveKatNr}}).Int("IdNr")); });
  }
  Mit([&](TZuordnung &z) { z.Loeschen(anna); });
  // The foreign number goes with the last card and her own remains. The 0 stands for the empty
  // field.
  EXPECT_EQ(nummern(anna), QSet({8000003, 0}));
}

// It knows 12 hours only, the other one the day.
TEST_F(ZuordnungTest, InALongEventAnOldCardGivesBackAllThatANewOneHasAdded)
{
  WKDaten->EtappeChipOptions[1].WKDauerSI = 24;
  WKDaten->WriteWKCfg();
  // Start is at 10:00 and finish at 11:30 on the next day, so the running time is 25:30:00. Only
  // 32 at 21:00 is on both cards.
  const QString alt = "start@10:00:00 31@14:00:00 32@21:00:00",
                neu = "start@10:00:00 32@21:00:00 33@23:30:00 2026-05-03 34@8:00:00 finish@11:30:00";
  const auto lesen = [](int chipNr, const QString &stempel) {
    TKarte karte = SIKarte(QString::number(chipNr) + ' ' + stempel);
    karte.LeseZeit = QDateTime(QDate(2026, 5, 3), QTime(12, 0));
    // Turns the card into an old one: times are cut to half a day, so 14:00 becomes 2:00 and 21:00
    // becomes 9:00. KeineZeit has to be left out, as the remainder would make a real time of it.
    if (auto &card = std::get<TSIControlCard>(karte.Card.Card); chipNr < 500'000) {
      card.SCVersion = 5;
      ++card.PostenZeiger;
      for (TStempelRec *zeit : {&card.StartStempel, &card.ZielStempel})
        zeit->CodeZeit = zeit->CodeZeit < KeineZeit ? zeit->CodeZeit % (ZeitTag / 2) : KeineZeit;
      for (TStempelRec &zeit : card.Posten)
        zeit.CodeZeit = zeit.CodeZeit < KeineZeit ? zeit.CodeZeit % (ZeitTag / 2) : KeineZeit;
    }
    return SpeichereKarte(karte, 1).IdNr;
  };
  // Both directions: a new card merged into an old one, then an old one into a new one. The lost
  // half days have to be found again each time.
  for (const auto &[eigene, fremde] : {std::pair(12341, 8000001), {8000002, 12342}}) {
    const int anna = Laeufer("Anna Berger", eigene, eigene), otto = Laeufer("Otto Moser", fremde, {});
    lesen(eigene, alt);
    const QString vorher = Satz("Chip1", anna);
    const int reserve = lesen(fremde, neu);
    Mit([&](TZuordnung &z) { EXPECT_EQ(z.Mischen(reserve, anna).join(' '), "33 34 Ziel"); });
    EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), Zeit("25:30:00"));
    Mit([&](TZuordnung &z) { z.Zuordnen(reserve, otto); });
    // The record of the own card must be as it was before the merging, also where times had to be
    // converted for it.
    EXPECT_EQ(Satz("Chip1", anna), vorher) << eigene;
    EXPECT_EQ(Wert("Teiln", anna, "Ziel1"), KeineZeit);
    EXPECT_EQ(Wert("Teiln", otto, "Zeit1"), Zeit("25:30:00"));
  }
}

TEST_F(ZuordnungTest, WhoHadTheCardOfAnotherOneHasHerOwnNumberBack)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, {});
  const int bea = Laeufer("Bea Ek", 3, 8000003);
  // Otto has no number at all, so "her own number back" means an empty field for him. Anna comes
  // twice to show that the first round left nothing behind.
  for (const int wem : {anna, otto, anna}) {
    const QVariant eigene = Wert("Teiln", wem, "ChipNr1");
    const int karte = Lesen(Lauf(8000009, {31})).IdNr;
    Mit([&](TZuordnung &z) { z.Zuordnen(karte, wem); });
    EXPECT_EQ(Wert("Teiln", wem, "ChipNr1"), 8000009);
    // The wrong card moves on to bea. Its number must go along and not stay behind as a second
    // number either.
    Mit([&](TZuordnung &z) { z.Zuordnen(wem, bea); });
    EXPECT_EQ(Wert("Teiln", wem, "ChipNr1"), eigene);
    EXPECT_TRUE(Wert("Teiln", wem, "ChipNrBck1").isNull());
    Mit([&](TZuordnung &z) { z.Loeschen(bea); });
  }
  EXPECT_EQ(Lesen(Lauf(8000001, {31})).IdNr, anna);
  Mit([&](TZuordnung &z) { z.Zuordnen(anna, otto); });
  const int karte = Lesen(Lauf(8000009, {31})).IdNr;
  Mit([&](TZuordnung &z) { z.Zuordnen(karte, anna); });
  // A number typed while she holds the foreign card is newer than the remembered one, so giving
  // the card away must not overwrite it.
  Aendern("Teiln", anna, {{"ChipNr1", 8000005}}); // typed since
  Mit([&](TZuordnung &z) { z.Zuordnen(anna, bea); });
  EXPECT_EQ(Wert("Teiln", anna, "ChipNr1"), 8000005);
}
