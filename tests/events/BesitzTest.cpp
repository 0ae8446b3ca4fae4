// Who gets what: each command that gives something to somebody else is run in a demo event, and all tables of the event
// are compared before and after. The table tells everything that changes.

#include "chipreading/Zuordnung.h"
#include "chipreading/windows/ChipFragen.h"
#include "entries/EliteVerteilung.h"
#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "eventdb/event/Merkzettel.h"
#include "kit/DemoArchiv.h"
#include "kit/DemoTest.h"
#include "kit/MeldeKeys.h"
#include "scoring/Korrektur.h"

namespace {

// TMeldeKeys is a base, so tests type into the entry window without naming an object. Expected
// texts hold the complete difference between two snapshots, so a side effect in whatever table of
// the event makes the case fail.
class BesitzTest : public TDemoTest, public TMeldeKeys
{
protected:
  using TSaetze = QMap<QString, QMap<QString, QString>>; // each record with its fields that are not empty

  // The key is the table with its first field, such as "Teiln 11". QMap sorts these keys as text,
  // which fixes the order of lines in the expected texts: "Teiln 10" comes before "Teiln 9".
  static TSaetze AlleSaetze()
  {
    TSaetze saetze;
    for (const QString &name : TableNames(WKDaten->aktWKVerz))
      for (TWKCursor table(name); !table.Eof(); table.Next()) {
        // In this table the first field alone does not tell the records apart, so Art is added, as
        // in "Merk 11/2". Records with the same key would fall together into one.
        auto &satz = saetze[name + " " + table.Str(0) + (name == MerkTabelle ? "/" + table.Str("Art") : QString())];
        qint64 stempel = 0; // there are many
        // KeineZeit counts as empty, but a zero is a value: a field that goes from empty to 0 is
        // reported, as in "Vakant >0". Of ChipManzeit only its presence is kept, so that expected
        // texts need not know its value.
        for (const TFieldDef &feld : table.Def().Fields)
          if (const QString wert = table.Str(feld.Name); feld.Name.startsWith("ChipStempel"))
            stempel += table.Int(feld.Name);
          else if (!wert.isEmpty() && wert != QString::number(KeineZeit))
            satz[feld.Name] += feld.Name == "ChipManzeit" ? "now" : wert;
        if (stempel != 0)
          satz["Stempel"] = QString::number(stempel);
      }
    return saetze;
  }

  // "Teiln 5: Name Berg>Vakant, Jgg 1990>" and "-Chip1 5" for each record that is another one or gone.
  static QString WasAendert(const std::function<void()> &befehl)
  {
    const TSaetze vorher = AlleSaetze();
    befehl();
    TSaetze nachher = AlleSaetze();
    QStringList zeilen;
    for (const auto &[satz, alt] : vorher.asKeyValueRange()) {
      // A record that is gone is named by its key only; its fields are not listed.
      if (!nachher.contains(satz)) {
        zeilen += "-" + satz;
        continue;
      }
      // Both take() calls remove what has been compared. What is left in neu was empty before, and
      // what is left in nachher is a new record.
      QMap<QString, QString> neu = nachher.take(satz);
      QStringList felder;
      for (const auto &[feld, wert] : alt.asKeyValueRange())
        if (const QString jetzt = neu.take(feld); jetzt != wert)
          felder += feld + " " + wert + ">" + jetzt;
      // Fields that were empty before follow after those that had a value, so a line is sorted by
      // field name in two runs: "Zeit1 1882300>1888300, NCKommentar1 >Zaun".
      for (const auto &[feld, wert] : neu.asKeyValueRange())
        felder += feld + " >" + wert;
      if (!felder.isEmpty())
        zeilen += satz + ": " + felder.join(", ");
    }
    // New records stand at the end, after all changed and deleted ones, and without their fields.
    for (const auto &[satz, felder] : nachher.asKeyValueRange())
      zeilen += "+" + satz;
    return zeilen.join('\n');
  }

  // An entry that has all that a place, a person and a card can have.
  void Belade(int idNr)
  {
    WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
    WKDaten->WriteWKCfg();
    Auslesen(idNr, "31 32");
    // Changes the card record that belongs to the entry, so it has to come after Auslesen. The
    // card gets the number that the entry has.
    Aendern("Chip1", idNr,
            {{"ChipNr", Wert("Teiln", idNr, "ChipNr1")}, {"ChipStartP", 1}, {"ChipStart", 11 * ZeitStunde}});
    Neu("SpPunch1", {{"TeilnIdNr", idNr}, {"CodeNr", 33}});
    Neu("SpMemo", {{"IdNr", idNr}, {"Text", "Gewinnt immer"}});
    Merke(mkZiel, 1, idNr, {{.Zeit = ZeitStunde}});
    // Starts at 2, so that one more vacant place shows as "Vakant 2>3".
    Aendern("Kat", 1, {{"Vakant", 2}});
    // WasAendert only sees differences, so a field that is to be watched needs a value here;
    // clearing an empty one would go unnoticed. Start1 and OrgStart1 differ, so that "Start1
    // 360000>6000" tells that the original start has come back.
    Aendern("Teiln", idNr,
            {{"Start1", ZeitStunde},
             {"OrgStart1", ZeitMinute},
             {"StBlock1", 2},
             {"NLText1", "A"},
             {"BahnNr1", 2},
             {"MldKatNr", 3},
             {"AKKen1", true},
             {"EntryIdNr", 7},
             {"ChipNrBck1", 99},
             {"AdressIdNr", Neu("Adress", {{"Tel", "0815"}})},
             {"GutZeit1", ZeitMinute},
             {"StrafZeit1", ZeitMinute},
             {"XtraPunkte1", 10},
             {"XtraPunkteText1", "Quiz"},
             {"NCKommentar1", "Brille"},
             {"MergeText1", "Eingefuegt"}});
  }

  // The entry in edit, as windows have it.
  static void ImSatz(int idNr, const std::function<void(TTable &)> &aendern)
  {
    // The callback gets the record in edit and leaves the Post to this method. It may write other
    // records meanwhile, such as those of the team, and the batch is committed when all of it is
    // done.
    TWKCursor teiln("Teiln");
    ASSERT_TRUE(teiln.Locate("IdNr", idNr));
    TBatch batch(WKDaten->aktWKVerz);
    teiln.Edit();
    aendern(teiln);
    teiln.Post();
    batch.Commit();
  }

  // One case of a table. Befehl is only the label in the trace, Aendert the full text expected
  // from WasAendert. Vorher is for what a single case needs in addition.
  struct TFall {
    const char *Befehl;
    TDemo Demo;
    std::function<void()> Ausfuehren;
    QString Aendert;
    std::function<void()> Vorher = {};
  };
  // The demo is opened anew for each case, so cases do not depend on each other or on their order.
  // Both preparations run before the first snapshot and so do not appear in the expected text.
  void Pruefe(const QList<TFall> &faelle, const std::function<void()> &vorbereiten)
  {
    for (const TFall &fall : faelle) {
      SCOPED_TRACE(fall.Befehl);
      OpenDemo(fall.Demo);
      vorbereiten();
      if (fall.Vorher)
        fall.Vorher();
      EXPECT_EQ(WasAendert(fall.Ausfuehren), fall.Aendert);
    }
  }
};

// Whoever takes over the lead gets the status, comment, penalty and extra points, and the one who
// goes loses them. If somebody else leaves, the leader's record stays as it is.
TEST_F(BesitzTest, ATeamKeepsWhatItsLeaderHoldsForIt)
{
  const auto vorbereiten = [this] { // team 5 is 9, who leads, 10 and 11
    for (const int idNr : {9, 10, 11})
      Aendern("Teiln", idNr, {{"EntryIdNr", 77}});
    // An id other than the 77 of team 5, so that the last case can show that he keeps his own when
    // he joins.
    Aendern("Teiln", 12, {{"EntryIdNr", 8}});
    Aendern("Teiln", 9,
            {{"NCKen1", ncDisqualifiziert},
             {"NCKommentar1", "Zaun"},
             {"StrafZeit1", ZeitMinute},
             {"XtraPunkte1", 50},
             {"XtraPunkteText1", "Quiz"}});
  };
  // The record no longer knows its team when LeaveTeam is called, so the old number is passed
  // along.
  const auto verlassen = [](TTable &teiln) {
    teiln.Clear("TeamIdNr");
    LeaveTeam(teiln, 5);
  };
  // The minute of penalty counts for the new leader at once: 1882300 + 6000 = 1888300. In NCKen1,
  // 4 is ncDisqualifiziert, and further down 2 is ncAufgegeben.
  const QString uebergabe = "Team 5: LeaderIdNr 9>10\n"
                            "Teiln 10: NCKen1 0>4, Zeit1 1882300>1888300, NCKommentar1 >Zaun, StrafZeit1 >6000, "
                            "XtraPunkte1 >50, XtraPunkteText1 >Quiz\n";
  // In each case where 9 goes, the same handover is expected; only what becomes of his own record
  // differs. When he alone gives up, he keeps his new status 2 and a note is added. When he is
  // deleted, his card record goes as well.
  Pruefe({{"the leader leaves", Rogaine, [&] { ImSatz(9, verlassen); },
           uebergabe + "Teiln 9: EntryIdNr 77>, NCKen1 4>0, NCKommentar1 Zaun>, StrafZeit1 6000>, TeamIdNr 5>, "
                       "XtraPunkte1 50>, XtraPunkteText1 Quiz>"},
          {"he alone gives up", Rogaine,
           [&] {
             ImSatz(9, [](TTable &teiln) {
               teiln.Set("NCKen1", ncAufgegeben);
               FolgeTeam(TTeamFolge::OhneIhn, teiln);
             });
           },
           uebergabe + "Teiln 9: EntryIdNr 77>, NCKen1 4>2, NCKommentar1 Zaun>, StrafZeit1 6000>, TeamIdNr 5>, "
                       "XtraPunkte1 50>, XtraPunkteText1 Quiz>\n+Merk 9/6"},
          {"he is deleted", Rogaine,
           [] {
             TWKCursor teiln("Teiln", {{"IdNr", "=", 9}});
             DeleteTeilnDaten(teiln);
             teiln.Delete();
           },
           "-Chip1 9\n" + uebergabe + "-Teiln 9"},
          {"another one leaves", Rogaine, [&] { ImSatz(10, verlassen); }, "Teiln 10: EntryIdNr 77>, TeamIdNr 5>"},
          {"another one comes with an online id of his own", Rogaine,
           [&] {
             ImSatz(12, [](TTable &teiln) {
               teiln.Set("TeamIdNr", 5);
               LeaveTeam(teiln, 6);
               JoinTeam(teiln, 1);
             });
           },
           "Team 6: LeaderIdNr 12>13\nTeiln 12: TeamIdNr 6>5"}},
         vorbereiten);
}

TEST_F(BesitzTest, AnotherClassChangesNothingElse)
{
  // For the elite case KatAnzTeiln1 is set to one less than class 3 has entries, and exactly one
  // is moved. RangPunkte are the entry numbers, so there are no ties: it is 36, the highest number
  // in the class.
  const auto vorbereiten = [this] {
    Aendern("Kat", 1, {{"Vakant", 1}});
    Aendern("Kat", 3, {{"KatAnzTeiln1", TWKCursor("Teiln", {{"KatNr", "=", 3}}).RecordCount() - 1}, {"Num3", 1}});
    for (TWKCursor teiln("Teiln", {{"KatNr", "=", 3}}); !teiln.Eof(); teiln.Next())
      teiln.Change({{"RangPunkte", teiln.Int("IdNr")}});
  };
  // The lines count up by number while WasAendert sorts by text. Both orders agree only as long as
  // von and bis have the same number of digits.
  const auto wechsel = [](const QString &tabelle, int von, int bis, const QString &kat) {
    QStringList zeilen;
    for (int nr = von; nr <= bis; ++nr)
      zeilen += QString("%1 %2: KatNr %3").arg(tabelle).arg(nr).arg(kat);
    return zeilen.join('\n');
  };
  const auto elite = [] {
    TWKCursor kat("Kat");
    kat.Locate("KatNr", 3);
    VerteileElite(kat, true);
  };
  // When teams are merged, the team records and their members change class alike. The vacant
  // places of class 2 go from empty to 0, which is a difference here.
  Pruefe({{"classes are merged", Score, [] { MoveKat(4, 3); }, wechsel("Teiln", 37, 45, "4>3")},
          {"teams, too", Rogaine, [] { MoveKat(2, 1); },
           "Kat 2: Vakant >0\n" + wechsel("Team", 6, 8, "2>1") + '\n' + wechsel("Teiln", 12, 17, "2>1")},
          {"the elite is distributed", Score, elite, "Teiln 36: KatNr 3>1"}},
         vorbereiten);
}

TEST_F(BesitzTest, AVacantPlaceKeepsOnlyWhatIsItsOwn)
{
  const auto vorbereiten = [this] { Belade(11); }; // who is still out
  // The placeholders are what differs between a single runner and a team, each at its sorted
  // position: the vacant places of the class, the leader, the start, the team number and the
  // record of the mate who takes over.
  const QString daten = "-Adress 9\n-Chip1 11\n%1-Merk 11/2\n-SpMemo 11\n-SpPunch1 1\n%2"
                        "Teiln 11: AKKen1 true>false, AdressIdNr 9>, Bezahlt true>false, ChipNr1 2011886>, "
                        "ChipNrBck1 99>, ClubNr 8>0, EntryIdNr 7>, GebDatum 1995-01-29>, GutZeit1 6000>, IstStartgeld "
                        "12>, Jgg 1995>, MergeText1 Eingefuegt>, "
                        "NCKommentar1 Brille>, Name König>Vakant, %3StrafZeit1 6000>, %4Vorname Georg>, "
                        "XtraPunkte1 10>, XtraPunkteText1 Quiz>\n%5+Club 0";
  // A single runner leaves a vacant place with its original start, and the class counts one more.
  // In a team no place becomes vacant: start and team number are cleared, and 12 leads on with the
  // credit, penalty and points. In the last case the name passed is Berg while entry 11 is König,
  // so the answer is false and nothing is touched.
  Pruefe(
      {{"Vakant", Score, [] { EXPECT_TRUE(ResetToVakant(11)); },
        daten.arg("Kat 1: Vakant 2>3\n", "", "Start1 360000>6000, ", "", "")},
       {"of a team that goes on", Score, [] { EXPECT_TRUE(ResetToVakant(11)); },
        daten.arg("", "Team 1: LeaderIdNr 11>12\n", "OrgStart1 6000>, StBlock1 2>, Start1 360000>, ", "TeamIdNr 1>, ",
                  "Teiln 12: GutZeit1 >6000, NCKommentar1 >Brille, StrafZeit1 >6000, XtraPunkte1 >10, "
                  "XtraPunkteText1 >Quiz\n"),
        [this] {
          Team("Rot", 1, {11, 12});
        }},
       {"somebody else has his number now", Score,
        [] {
          EXPECT_FALSE(ResetToVakant(11, {{"Name", "Berg"}}));
        },
        ""}},
      vorbereiten);
}

TEST_F(BesitzTest, WhoIsTakenFromTheArchiveGetsThePlaceAndNothingElse)
{
  AppCfg->MldAutoArchiv = true;
  const auto vorbereiten = [this] {
    ChooseDemoArchiv(Folder("Archiv"));
    const auto archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
    const auto aendern = [&](int idNr, const TDefaults &werte) {
      TWKCursor(*archiv, "Teiln", {{"IdNr", "=", idNr}}).ChangeAll(werte);
    };
    // The new name is what NimmAusArchiv looks for later. Card 4711 and address 1 are what he
    // brings along.
    aendern(1, {{"Name", "Lind"}, {"ChipNr", 4711}, {"AdressIdNr", 1}}); // somebody else
    aendern(2, {{"Name", "Leihchip"}, {"ChipNr", 777}, {"MietChip", true}});
    for (const int idNr : {9, 10, 11}) {
      // The archive has a rank but no card for these three. So "the same one" gains Rang 5, and
      // his card in the event has to stay.
      aendern(idNr, {{"Rang", 5}, {"ChipNr", {}}});
      Belade(idNr);
    }
    // Opened last, when archive and entries are prepared, so that the window starts with the final
    // data.
    Open();
  };
  // Returns a command that Pruefe runs later, so the arguments are captured by value. An empty
  // name takes the same person again, and frage is one more question that must come up.
  const auto nimm = [this](int idNr, const QString &name, const char *frage = nullptr) {
    return [=, this] {
      const QString bisher = Wert("Teiln", idNr, "Name").toString();
      GoToRow(bisher);
      // The answers are set up before the dialogs can appear.
      Script.Expect("Beginne", mrNo).Expect("ueberschrieben", mrYes);
      if (frage)
        Script.Expect(frage, mrYes);
      NimmAusArchiv(name.isEmpty() ? bisher : name);
      // Lind comes without a date of birth, so in a team event it is typed in. That is why
      // 1998-05-01 is expected there, while the single event expects the field empty.
      if (WKDaten->IsTeamWK() && Cell("GebDatum").isEmpty()) // where the youngest and the oldest count
        Fill({{"GebDatum", "1.5.1998"}});
      Enter();
    };
  };
  // Belade runs for 9, 10 and 11 in this order. The new addresses therefore have the same numbers
  // as the entries, and the punches are 1 to 3: entry 11 has punch 11 - 8 = 3. The next address is
  // 12, which is the one from the archive.
  const auto gehtMitIhm = [](int idNr) {
    return QString("-Adress %1\n-Chip1 %1\n-Merk %1/2\n-SpMemo %1\n-SpPunch1 %2\nTeiln %1: AKKen1 true>false, "
                   "AdressIdNr %1>12, ")
        .arg(idNr)
        .arg(idNr - 8);
  };
  // The number is put into karte before the text is joined to others. Its %1 would otherwise be
  // replaced by the entry number in leihchip.
  const QString karte = "ChipNr2 >%1, ChipNr3 >%1, ChipNr4 >%1, ChipNr5 >%1, ChipNr6 >%1",
                bringtMit = ", ArchivIdNr >1, " + karte.arg(4711) + "\n+Adress 12",
                leihchip = "Chip1 %1: ChipNr %2>777\nTeiln %1: ChipNr1 %2>777, MietChip false>true, " + karte.arg(777);
  // A member loses credit, penalty, comment and extra points with the change, but in the leader's
  // case they are not in the list: he holds them for the team, and they stay with the place. The
  // online id also stays in a team and is cleared only for a single runner. A hired card changes
  // the card alone, not the person.
  Pruefe({{"somebody else", Score, nimm(11, "Lind", "Stempeldaten"),
           gehtMitIhm(11) +
               "Bezahlt true>false, ChipNr1 2011886>4711, ChipNrBck1 99>, ClubNr 8>2, EntryIdNr 7>, GebDatum "
               "1995-01-29>, GutZeit1 6000>, Jgg 1995>1998, MergeText1 Eingefuegt>, NCKommentar1 Brille>, Name "
               "König>Lind, Start1 360000>6000, StrafZeit1 6000>, Vorname Georg>Emil, XtraPunkte1 10>, "
               "XtraPunkteText1 Quiz>" +
               bringtMit},
          {"in a team", Rogaine, nimm(10, "Lind", "Stempeldaten"),
           gehtMitIhm(10) +
               "ChipNr1 2010855>4711, ChipNrBck1 99>, ClubNr 6>2, GebDatum 1999-07-10>1998-05-01, GutZeit1 6000>, "
               "Jgg 1999>1992, MergeText1 Eingefuegt>, NCKommentar1 Brille>, Name Ott>Lind, Start1 360000>6000, "
               "StrafZeit1 6000>, Vorname Henrik>Karl, XtraPunkte1 10>, XtraPunkteText1 Quiz>, Zeit1 1882300>, Ziel1 "
               "1882300>" +
               bringtMit},
          {"the leader of a team", Rogaine, nimm(9, "Lind", "Stempeldaten"),
           gehtMitIhm(9) +
               "Bezahlt true>false, ChipNr1 2009994>4711, ChipNrBck1 99>, ClubNr 6>2, GebDatum 1993-07-29>1998-05-01, "
               "Jgg 1993>1992, MergeText1 Eingefuegt>, Name Fuchs>Lind, Start1 360000>6000, Vorname Oskar>Karl, Zeit1 "
               "1882100>, Ziel1 1882100>" +
               bringtMit},
          {"the same one", Score, nimm(11, ""), "Teiln 11: ArchivIdNr >11, Rang >5"},
          {"the same one of a team", Rogaine, nimm(10, ""), "Teiln 10: ArchivIdNr >10, Rang >5"},
          {"a hired card", Score, nimm(11, "Leihchip", "Die Chipnummer"), leihchip.arg(11).arg(2011886)},
          {"a hired card in a team", Rogaine, nimm(10, "Leihchip", "Die Chipnummer"), leihchip.arg(10).arg(2010855)}},
         vorbereiten);
}

TEST_F(BesitzTest, ACardTakesAlongWhatItHasBrought)
{
  // A card that waits for its runner, with the punches of a third one.
  const auto neueKarte = [](TZuordnung &zuordnung, int wie) {
    // A copy, so the record that was read out stays as it is. The shifted times keep the punches
    // of the new card different from those they were taken from.
    TChipSatz satz = *zuordnung.Auslesung(wie);
    satz.ChipNr = 4711;
    for (TTeilnStempel &stempel : satz.Stempel)
      stempel.CodeZeit += 100; // a second
    return zuordnung.NeueReserve(satz);
  };
  // All steps of a case work on one TZuordnung and are stored by a single commit, so a card can be
  // moved several times before anything is written. The steps are copied into the command, as it
  // runs after this function has returned.
  const auto mit = [](const std::function<void(TZuordnung &)> &schritte) {
    return [schritte] {
      TZuordnung zuordnung(1);
      schritte(zuordnung);
      zuordnung.Commit();
    };
  };
  // The correction is the list of punches without its first one. It is stored before the first
  // snapshot, so a command that lost it would add a difference to the expected text.
  const auto vorbereiten = [] { // a correction by hand stays
    TEtappenTabellen tabellen(1);
    ImSatz(1, [&](TTable &teiln) {
      TChipSatz satz(TChipSatzCfg(1), 1);
      satz.ReadFromDB(tabellen.ChipDB);
      satz.Stempel.removeFirst();
      WriteKorrektur(teiln, tabellen, &satz.Stempel);
    });
  };
  // The time is the finish minus the runner's own start. Entry 11 gets 383600 - 246000 = 137600
  // from the new card, and in the last case 349600 - 246000 = 103600 from the other.
  const QString gemischt = "Chip1 1: ChipCnt 2>1\n+Club 1000000\n+Kat 11000", // stored once more, as it was
      gegeben = "Teiln 11: ChipNr1 2011886>4711, Zeit1 >137600, Ziel1 >383600";
  // Merging can be undone: if the merged card is deleted or given away, entry 1 has its own card
  // as before, except for ChipCnt. In the last case the cards change places. The first one goes to
  // 11 with its number, times and note, and 4711 stays with entry 1, whose start of 6000 gives
  // 383600 - 6000 = 377600.
  Pruefe({{"merged by mistake and deleted", Score, mit([&](TZuordnung &z) {
             const int karte = neueKarte(z, 2);
             z.Mischen(karte, 1);
             z.Loeschen(karte);
           }),
           gemischt},
          {"in a team", Rogaine, mit([&](TZuordnung &z) {
             const int karte = neueKarte(z, 9);
             z.Mischen(karte, 1);
             z.Loeschen(karte);
           }),
           gemischt},
          {"merged by mistake and given to its runner", Score, mit([&](TZuordnung &z) {
             const int karte = neueKarte(z, 2);
             z.Mischen(karte, 1);
             z.Zuordnen(karte, 11);
           }),
           "Chip1 1: ChipCnt 2>1\n" + gegeben + "\n+Chip1 11\n+Club 1000000\n+Kat 11000\n+Merk 11/3"},
          {"given to one who is still out, then to its runner", Score, mit([&](TZuordnung &z) {
             z.Zuordnen(neueKarte(z, 2), 12);
             z.Zuordnen(12, 11);
           }),
           gegeben + "\n+Chip1 11\n+Kat 11000\n+Merk 11/3"},
          {"the second card was hers, the first was not", Score, mit([&](TZuordnung &z) {
             z.Mischen(neueKarte(z, 2), 1);
             z.Zuordnen(1, 11);
           }),
           "Chip1 1: ChipCheck 3600000>3624000, ChipClear 3582000>3606000, ChipCnt 2>1, ChipLesezeit "
           "2026-05-09T10:59:16.000>2026-05-09T11:04:56.000, ChipManzeit now>, ChipNr 2001248>4711, ChipZiel "
           "3949600>3983600, Stempel 15915695703>16628554507\n-Merk 1/1\n"
           "Teiln 1: ChipNr1 2001248>4711, Zeit1 343600>377600, Ziel1 349600>383600\n"
           "Teiln 11: ChipNr1 2011886>2001248, Zeit1 >103600, Ziel1 >349600\n"
           "+Chip1 11\n+Club 1000000\n+Kat 11000\n+Merk 1/3\n+Merk 11/1\n+Merk 11/3"}},
         vorbereiten);
}

} // namespace
