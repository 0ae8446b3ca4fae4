// A race of three stages, worked out by hand, in every list by time and its exports.

#include "Abgleich.h"
#include "eventdb/tables/PostenHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/DialogKit.h"
#include "kit/RennenTest.h"

#include <random>

namespace {

// Laeufer holds the results worked out by hand, by entry id, and List the report that is open now.
// Open changes the report, CheckEtappe and CheckGesamt compare its lines with Laeufer, and
// CheckExporte compares the written files with those lines. So an export is only as right as the
// lines, and both checks are needed to tie it to the expected results.
class ZeitlistenTest : public TRennen<>
{
protected:
  void SetUp() override
  {
    TRennen::SetUp();
    for (const TLaeufer &laeufer : OpenRennen())
      Laeufer[laeufer.IdNr] = laeufer;
  }

  // The stage is stored before the report is made, so that it opens with this stage. The default
  // is the last one, which the lists over all stages use.
  void Open(const QString &form, int reportId, int etappe = 3)
  {
    if (List)
      CloseWindow(List);
    WKDaten->aktEtappe = etappe;
    WKDaten->WriteWKCfg();
    List = OpenList("TZRRptErg" + form + "Form", reportId);
  }
  void Choose(const char *name, bool checked = true)
  {
    Control<QAbstractButton>(*List, name)->setChecked(checked);
    Click(List->miRefresh);
  }
  QString Text(const QList<int> &feldIds, int aznr = 1) const
  {
    return ListText(List, feldIds, aznr).replace('\n', ", ");
  }
  // First names in the order of the list. Only lines of type ztList + 1 with an entry id count;
  // heads and the further lines of an entry are passed over, as in the checks below.
  QStringList Vornamen() const
  {
    QStringList namen;
    for (const TReportZeile &line : List->ReportWriter.ZeilenListe)
      if (line.zTyp == ztList + 1 && line.IdNr >= 0)
        namen += Laeufer.value(line.IdNr).Vorname();
    return namen;
  }

  static QString StatusText(int ncKen) { return ncKen == ncOK ? QString() : TWKZeit(KeineZeit, ncKen).RptNCText(); }

  // "place time" of a result as a list has it.
  static QString Soll(const TLaeufer &laeufer, const TZeitPlatz &lauf)
  {
    // A status goes before all else, then the unranked class, whose times are hidden behind
    // "Beg_Res_OK". So Ivan, out of competition with 39:00, gives "AK_notclass 39:00", while Ben
    // of the class "Start" gives an empty place and "Beg_Res_OK". In that class the AKKen mark has
    // no effect on the place.
    const bool ohneWertung = laeufer.Kat == "Start";
    const QString zeit = lauf.NCKen != ncOK                    ? StatusText(lauf.NCKen)
                         : ohneWertung && !lauf.Zeit.isEmpty() ? "Beg_Res_OK"
                                                               : lauf.Zeit;
    return (lauf.AKKen && !ohneWertung ? "AK_notclass" : lauf.Platz) + ' ' + zeit;
  }

  // The lines tell what was worked out; CSV and XML tell the same as the lines.
  void CheckEtappe(int etappe)
  {
    for (const TReportZeile &line : List->ReportWriter.ZeilenListe)
      if (line.zTyp == ztList + 1 && line.IdNr >= 0) {
        // Laeufe counts from 0 and the stages from 1.
        const TLaeufer laeufer = Laeufer.value(line.IdNr);
        EXPECT_EQ(Cell(line, fidPlatz) + ' ' + Cell(line, fidZeit), Soll(laeufer, laeufer.Laeufe[etappe - 1]))
            << qPrintable(laeufer.Name);
      }
  }
  void CheckGesamt()
  {
    for (const TReportZeile &line : List->ReportWriter.ZeilenListe)
      if (line.zTyp == ztList + 1 && line.IdNr >= 0) {
        const TLaeufer laeufer = Laeufer.value(line.IdNr);
        SCOPED_TRACE(qPrintable(laeufer.Name));
        // The columns of the single stages are told apart by their index, which counts from 1 like
        // the stages.
        for (int etappe = 1; etappe <= Etappen; ++etappe)
          EXPECT_EQ(Cell(line, fidEtappePlatz, etappe) + ' ' + Cell(line, fidEtappeZeit, etappe),
                    Soll(laeufer, laeufer.Laeufe[etappe - 1]));
        // An unranked class has neither place nor total over all stages, so just the blank between
        // the two is left. For the others a status takes the room of the total time.
        const bool ohneWertung = laeufer.Kat == "Start";
        EXPECT_EQ(Cell(line, fidPlatz) + ' ' + Cell(line, fidGesamtzeit),
                  ohneWertung ? " "
                              : laeufer.Gesamt.Platz + ' ' +
                                    (laeufer.Gesamt.NCKen ? StatusText(laeufer.Gesamt.NCKen) : laeufer.Gesamt.Zeit));
      }
  }
  void CheckExporte()
  {
    // Decides which columns are compared: the total and "Gesamt" for a list over all stages, the
    // time and "Zeit" for a single one.
    const bool istGesamt = List->ReportWriter.IsSpecialFormat;
    const QStringList csv = SplitCSVLines(ReadTextFile(WriteOutput(List, TOutput::CSV, Folder("Out"))));
    const QStringList header = csv.value(0).split(';');
    QMap<QString, QMap<QString, QString>> xml;
    // Not every list can be written as XML; without it the map stays empty and the loop below
    // checks the CSV alone.
    if (List->ReportWriter.AllowXML3) {
      const QString file = WriteOutput(List, TOutput::XML, Folder("Out"));
      EXPECT_EQ(IOFSchemaErrors(file), "");
      xml = ReadXMLErgebnisse(file);
    }
    int row = 0;
    for (const TReportZeile &line : List->ReportWriter.ZeilenListe) {
      if (line.zTyp != ztList + 1 || line.IdNr < 0)
        continue;
      const TLaeufer laeufer = Laeufer.value(line.IdNr);
      SCOPED_TRACE(qPrintable(laeufer.Name));
      // Row 0 is the header, so the counter goes up before it is used. It counts the entries in
      // the same order as the list, which ties line n of the list to row n of the file.
      const QStringList cells = csv.value(++row).split(';');
      const QString platz = Cell(line, fidPlatz), zeit = Cell(line, istGesamt ? fidGesamtzeit : fidZeit);
      // Stage columns may have the same caption, so the last one is taken. A caption that is not
      // found gives -1 and with it an empty cell, which only agrees with an empty place.
      EXPECT_EQ(cells.value(int(header.lastIndexOf("Platz"))), platz);
      // Only a real time has a colon. A status such as "Fehlst" or points such as "287,35" fail
      // this test and are not compared as times.
      const bool hatZeit = zeit.contains(':');
      if (hatZeit) {
        EXPECT_EQ(cells.value(int(header.lastIndexOf(istGesamt ? "Gesamt" : "Zeit"))), zeit);
      }
      if (xml.isEmpty())
        continue;
      const QString vorname = laeufer.Vorname(); // over all stages a team is one person with several surnames
      // Entries without a first name of their own in the file, such as teams, are looked up under
      // the empty name.
      const QMap<QString, QString> ergebnis = xml.value(xml.contains(vorname) ? vorname : QString());
      // An empty place and "AK_notclass" both become 0, as does a position that the file does not
      // have.
      EXPECT_EQ(ergebnis["Position"].toInt(), platz.toInt());
      EXPECT_EQ(ergebnis["TimeBehind"].toInt(), Sekunden(Cell(line, fidDifferenz).remove('+')));
      if (hatZeit) {
        EXPECT_EQ(ergebnis["Time"].toInt(), Sekunden(zeit));
      }
      // Over all stages only those with a place are bound to a status, which must be OK. For one
      // stage every line is checked: "AK_notclass" goes before the rest, and "Beg_Res_OK" counts
      // as a finished run without a status.
      if (istGesamt) {
        EXPECT_TRUE(platz.isEmpty() || ergebnis["Status"] == "OK");
      } else {
        EXPECT_EQ(ergebnis["Status"], platz == "AK_notclass"
                                          ? "NotCompeting"
                                          : XMLStatusOf(hatZeit || zeit == "Beg_Res_OK" ? QString() : zeit));
      }
    }
    // Finds surplus rows, which the loop above would never look at.
    EXPECT_EQ(csv.size(), row + 1);
  }
  QString Cell(const TReportZeile &line, int feldId, int index = 0) const
  {
    return List->ReportWriter.GetRptColumnText(1, line.Zeilentext, feldId, index);
  }

  QMap<int, TLaeufer> Laeufer;
  QPointer<TBaseReportForm> List;
};

TEST_F(ZeitlistenTest, EveryListOfAStageAndItsExportsTellWhatWasWorkedOut)
{
  const struct {
    QString Form;
    QList<int> ReportIds;
    int Teiln; // how many lines in the first stage
  } cases[] = {
      {"Kategorien", {5500001, 5500002, 5500003, 5500004, 5500005}, 16},
      {"KatSieger", {5500006}, 5},
      {"Clubs", {5500021, 5500022}, 16},
      {"Teilnehmer", {5500031, 5500032}, 16},
  };
  // The number of lines is only fixed for the first stage; in the later ones fewer may be listed,
  // and there the results alone are checked.
  for (int etappe = 1; etappe <= Etappen; ++etappe)
    for (const auto &[form, reportIds, teiln] : cases)
      for (const int reportId : reportIds) {
        SCOPED_TRACE(testing::Message() << reportId << " stage " << etappe);
        Open(form, reportId, etappe);
        CheckEtappe(etappe);
        CheckExporte();
        if (etappe == 1)
          EXPECT_EQ(Vornamen().size(), teiln);
      }
}

// Here the order of the names is checked too, since it shows by what a list sorts: by class and
// place, by club, or by name. Among the winners the class "Start" is missing, as it has no places.
TEST_F(ZeitlistenTest, EveryListOfAllStagesAndItsExportsTellWhatWasWorkedOut)
{
  const struct {
    QString Form;
    QList<int> ReportIds;
    QString Vornamen;
  } cases[] = {
      {"KategorienMT", {5500003, 5500001}, "Otto Anna Eva Ivan Jana Lena Paul Mia Nora Rosa Max Karl Udo Tim Ben Zoe"},
      {"KatSiegerMT", {5500006}, "Otto Mia Max Udo"},
      {"ClubsMT", {5500021}, "Anna Eva Lena Paul Nora Karl Tim Zoe Otto Ivan Jana Mia Rosa Max Udo Ben"},
      {"TeilnehmerMT", {5500031}, "Karl Max Nora Anna Tim Jana Ivan Eva Lena Mia Otto Ben Zoe Paul Rosa Udo"},
  };
  for (const auto &[form, reportIds, vornamen] : cases)
    for (const int reportId : reportIds) {
      SCOPED_TRACE(reportId);
      Open(form, reportId);
      EXPECT_EQ(Vornamen().join(' '), vornamen);
      CheckGesamt();
      CheckExporte();
    }
}

// Whatever has happened in the wood, the places are right, and all lists and exports tell the same.
TEST_F(ZeitlistenTest, AllListsAgree)
{
  // Reads one column of the list that is open at the moment of the call, by entry id. The results
  // must be kept in variables, since the next Open closes that list.
  const auto plaetze = [this](int feldId = fidPlatz, int index = 0) {
    QMap<int, QString> texte;
    for (const TReportZeile &line : List->ReportWriter.ZeilenListe)
      if (line.zTyp == ztList + 1 && line.IdNr >= 0)
        texte[line.IdNr] = Cell(line, feldId, index);
    return texte;
  };
  // Compares only entries that both lists have, so a list may leave some out without failing here.
  const auto check = [&](const QMap<int, QString> &soll, const QMap<int, QString> &ist) {
    for (const auto &[idNr, platz] : ist.asKeyValueRange())
      if (soll.contains(idNr))
        EXPECT_EQ(platz, soll[idNr]) << qPrintable(Laeufer[idNr].Name) << ' ' << List->ReportWriter.ReportId;
  };
  // The standard fixes the numbers that mt19937 gives for a seed, so a failing seed can be run
  // again with the same data. The order of the calls to random() is part of that: another call in
  // between changes all that follows.
  for (int seed = 1; seed <= 3; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    const auto einer = [&random](int von) { return random() % von == 0; };
    // Class numbers and stages are used as indexes from 1 on, so row and column 0 stay unused.
    bool zaehlt[6][Etappen + 1];
    for (int katNr = 1; katNr <= 5; ++katNr)
      for (int etappe = 1; etappe <= Etappen; ++etappe)
        Aendern("Kat", katNr, {{Feld::EtOK[etappe], zaehlt[katNr][etappe] = !einer(5)}});
    QMap<int, QMap<int, int>> gueltig[Etappen + 1]; // of each class: the valid times by entry; 0 = all stages
    for (const TLaeufer &laeufer : std::as_const(Laeufer)) {
      const int idNr = laeufer.IdNr, katNr = Wert("Teiln", idNr, "KatNr").toInt();
      int summe = 0, fehlen = 0, gezaehlt = 0;
      for (int etappe = 1; etappe <= Etappen; ++etappe) {
        // Only four times are possible, from 240000 to 258000 in steps of 6000, so that equal
        // times, and with them shared places, come up often. A status of 0 can also be drawn,
        // which leaves the run valid.
        const int zeit = einer(6) ? KeineZeit : 240000 + int(random() % 4) * 6000,
                  ncKen = einer(4) ? int(random() % 6) : 0;
        const bool istAK = laeufer.Kat != "Start" && einer(6);
        Aendern("Teiln", idNr,
                {{Feld::Start[etappe], 0},
                 {Feld::Ziel[etappe], zeit},
                 {Feld::Zeit[etappe], zeit},
                 {Feld::NCKen[etappe], ncKen},
                 {Feld::AKKen[etappe], istAK},
                 {Feld::MldKen[etappe], !einer(8)}});
        // The run is stored in any case, but in an annulled stage it neither adds to the total nor
        // counts as missing.
        if (!zaehlt[katNr][etappe])
          continue;
        ++gezaehlt;
        if (zeit == KeineZeit || ncKen != ncOK || istAK)
          ++fehlen;
        else
          summe += gueltig[etappe][katNr][idNr] = zeit;
      }
      // A total needs a valid run in each stage that counts. With stage 2 annulled, 240000 and
      // 246000 make 486000. If no stage counts there is no total; without the second condition
      // everyone would have 0 and share the first place.
      if (fehlen == 0 && gezaehlt > 0)
        gueltig[0][katNr][idNr] = summe;
    }
    // The place is one more than the number of strictly faster times, so 240000, 240000 and 246000
    // give 1, 1 and 3. Who has no valid time is expected at 0, which is what an empty place or
    // "AK_notclass" turns into. Classes 4 and 5 are left out here and only compared between the
    // lists.
    const auto checkPlaetze = [&](int etappe) { // of the classes without teams
      for (const auto &[idNr, platz] : plaetze().asKeyValueRange())
        if (const int katNr = Wert("Teiln", idNr, "KatNr").toInt(); katNr <= 3) {
          const QMap<int, int> zeiten = gueltig[etappe][katNr];
          const auto schneller = std::ranges::count_if(zeiten, [&](int zeit) { return zeit < zeiten.value(idNr); });
          EXPECT_EQ(platz.toInt(), zeiten.contains(idNr) ? schneller + 1 : 0) << qPrintable(Laeufer[idNr].Name);
        }
    };
    // Places on a course are counted across classes and differ from those in a class, so each kind
    // has its own reference. The lists of single stages come first, because the lists over all
    // stages are then held against them.
    QMap<int, QString> jeEtappe[Etappen + 1], jeBahn[Etappen + 1];
    for (int etappe = 1; etappe <= Etappen; ++etappe) {
      Open("Bahnen", 5500013, etappe);
      CheckExporte();
      jeBahn[etappe] = plaetze();
      Open("Kategorien", 5500003, etappe);
      CheckExporte();
      checkPlaetze(etappe);
      jeEtappe[etappe] = plaetze();
      for (const auto &[form, reportId] : {std::pair("Clubs", 5500021), {"Teilnehmer", 5500031}}) {
        Open(form, reportId, etappe);
        CheckExporte();
        check(jeEtappe[etappe], plaetze());
      }
    }
    Open("BahnenMT", 5500013);
    CheckExporte();
    for (int etappe = 1; etappe <= Etappen; ++etappe)
      check(jeBahn[etappe], plaetze(fidEtappePlatz, etappe));
    Open("KategorienMT", 5500003);
    CheckExporte();
    // Index 0 holds the totals.
    checkPlaetze(0);
    for (int etappe = 1; etappe <= Etappen; ++etappe)
      check(jeEtappe[etappe], plaetze(fidEtappePlatz, etappe));
    const QMap<int, QString> gesamt = plaetze();
    for (const auto &[form, reportId] : {std::pair("ClubsMT", 5500021), {"TeilnehmerMT", 5500031}}) {
      Open(form, reportId);
      CheckExporte();
      check(gesamt, plaetze());
    }
    // Stops after the first seed that fails, so that its messages are not buried under those of
    // the next ones.
    if (HasFailure())
      break;
  }
}

TEST_F(ZeitlistenTest, OnACourseAllWhoRunItAreRankedTogether)
{
  Open("Bahnen", 5500013, 1);
  EXPECT_EQ(Text({fidBahn}, TZeile::Kopf), "Lang  (11), Kurz  (5)"); // each on his own course
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidZeit}),
            "1 Anna 40:00, 1 Otto 40:00, 3 Lena 41:00, 4 Eva 42:00, 5 Jana 44:00, 5 Nora 44:00, 7 Mia 45:00, "
            "8 Rosa 50:00, 8 Karl 50:00, AK_notclass Ivan 39:00, Paul N Ang, "
            "1 Tim 41:00, 2 Udo 42:00, 3 Max 48:00, Ben Beg_Res_OK, Zoe Beg_Res_OK"); // their class is not ranked
  CheckExporte();

  Aendern("Kat", 3, {{"EtOK2", false}}); // as it is for the women; the others are ranked without them
  Open("Bahnen", 5500013, 2);
  // Picks the first course alone. Jana and Nora have a status, Karl and Mia only a time without a
  // place, since their classes are annulled in this stage.
  SelectAndRefresh(List, "1");
  EXPECT_EQ(Text({fidBahn}, TZeile::Kopf), "Lang  (9)");
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidZeit}),
            "1 Ivan 49:00, 2 Otto 50:00, 3 Eva 51:00, 4 Anna 52:00, Jana Fehlst, Nora Aufg, Karl 51:00, Mia 1:00:00, "
            "Paul N Ang");
}

TEST_F(ZeitlistenTest, ExtractsHoldTheBestOfTheOthersAndNonStarters)
{
  // The heads tell the size of the whole class, not of the club's share, and so are the same in
  // both clubs. Otto belongs to the second club but stands in the first one's extract as well,
  // because he shares the lead of the class; Jana and Ivan of his club are not there.
  Open("Clubs", 5500023, 1);
  EXPECT_EQ(Text({fidKatLang}, 2), "Herren Elite  (7), DE  (3), H60  (2), Paare  (2), Start  (2), "
                                   "Herren Elite  (7), DE  (3), H60  (2), Paare  (2), Start  (2)");
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidDifferenz}).section(", ", 0, 5),
            "1 Anna 0:00, 1 Otto 0:00, 3 Lena +1:00, 4 Eva +2:00, Paul, 1 Nora 0:00");

  // Anna and Nora start for AUT, yet appear for GER as the best of their classes. Paul, who did
  // not start, is listed for his nation until the option leaves such entries out.
  Open("Nationen", 5500027, 1);
  SelectAndRefresh(List, "GER");
  EXPECT_EQ(Text({fidVorname}).section(", ", 0, 4), "Anna, Otto, Jana, Ivan, Nora");
  SelectAndRefresh(List, "AUT");
  EXPECT_TRUE(Text({fidVorname}).contains("Paul"));
  Choose("fld_keineNAng");
  EXPECT_FALSE(Text({fidVorname}).contains("Paul"));
}

TEST_F(ZeitlistenTest, AllStagesByCourseAndForThePress)
{
  // Only the chip number of the third stage is taken away; the list must still tell a number for
  // this entry.
  Aendern("Teiln", 2, {{"ChipNr3", {}}});
  Open("BahnenMT", 5500013);
  EXPECT_EQ(Text({fidChipNr}).section(", ", 0, 1), "2000002, 2000001");
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidGesamtzeit}).section(", ", 0, 6),
            "1 Otto 2:01:00, 2 Anna 2:02:00, 2 Eva 2:02:00, 4 Karl 2:33:00, "
            "Mia 1:20:00, Nora 1:21:00, Rosa 1:30:00"); // two stages do not compare with three
  CheckExporte();
  Open("BahnenSiegerMT", 5500016);
  EXPECT_EQ(Text({fidVorname}), "Otto, Udo");
  Open("ClubsPresseMT", 5500026);
  const QString presse = WriteOutput(List, TOutput::CSV, Folder("Out"));
  EXPECT_TRUE(ReadTextFile(presse).contains("DE (3)")) << ReadTextFile(presse).toStdString();
  Choose("fld_ShowMtP");
  // Written once more after the option has changed. The text is then read through the path of the
  // first export, so both have to go to the same file.
  WriteOutput(List, TOutput::CSV, Folder("Out"));
  const QString punkte = ReadTextFile(presse);
  EXPECT_TRUE(punkte.contains("1) Mia Lang SC Tal 1075,00, 2) Nora Auf OLV Berg 1060,43")) << punkte.toStdString();
  EXPECT_FALSE(punkte.contains("1200,00")) << punkte.toStdString(); // Zoe, whose class is not ranked
}

TEST_F(ZeitlistenTest, OnlyWhoHasAPlaceIsPlaced)
{
  Open("Kategorien", 5500003, 1);
  SelectAndRefresh(List, "1");
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidDifferenz}),
            "1 Anna 0:00, 1 Otto 0:00, 3 Lena +1:00, 4 Eva +2:00, 5 Jana +4:00, AK_notclass Ivan, Paul");
  // With 39:00 Ivan is faster than Anna and Otto with 40:00, so he moves to the top, but still
  // takes no place from them.
  Choose("fld_AKAmEnde", false); // he stands among the others by his time
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidDifferenz}),
            "AK_notclass Ivan, 1 Anna 0:00, 1 Otto 0:00, 3 Lena +1:00, 4 Eva +2:00, 5 Jana +4:00, Paul");
  EXPECT_EQ(ListShape(List), "_?H_111111_1____");

  Open("Kategorien", 5500003, 2); // annulled for the women
  SelectAndRefresh(List, "2");
  EXPECT_EQ(Text({fidKatLang}, TZeile::Kopf), "DE  (2)  Anulliert");
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidDifferenz}), "Mia, Nora");
  Open("KategorienMT", 5500003);
  SelectAndRefresh(List, "2");
  EXPECT_EQ(Text({fidKatLang}, TZeile::Kopf), "DE  (3)  Anulliert E_Stage2");

  Open("Kategorien", 5500003, 1);
  SelectAndRefresh(List, "1");
  // Start 50:00 and finish 45:00 would give a time below zero. Such an entry gets no place but the
  // status of an exceeded time, in the list and in the XML alike.
  Teiln("Kurt Spaet", 1, {}, {{"Start1", Zeit("50:00")}, {"Ziel1", Zeit("45:00")}, {"Zeit1", 0}}); // typed too late
  Click(List->miRefresh);
  EXPECT_TRUE(Text({fidPlatz, fidVorname, fidZeit}).contains(", Kurt ZeitUeb"))
      << Text({fidPlatz, fidVorname, fidZeit});
  EXPECT_TRUE(ReadTextFile(WriteOutput(List, TOutput::XML, Folder("Out"))).contains("<Status>OverTime<"));
  // The places are 1, 1 and 3, so three entries fill them. Ivan comes on top of that without a
  // place, and stands first because the option switched off above still holds.
  Choose("fld_AnzTypZahl");
  EXPECT_EQ(Text({fidVorname}), "Ivan, Anna, Otto, Lena"); // the first three places
}

TEST_F(ZeitlistenTest, IndividualCoursesCanBeSeparated)
{
  Open("Kategorien", 5500001, 1);
  SelectAndRefresh(List, "3");
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidBahn}), "1 Max Kurz, 2 Karl Lang");
  // Each course of the class becomes a group with its own count and its own places, so Karl,
  // second before, is now first on his course.
  Choose("fld_BahnTrennen");
  EXPECT_EQ(Text({fidKatLang}, TZeile::Kopf), "H60 - Kurz  (1/1), H60 - Lang  (1/1)");
  EXPECT_EQ(Text({fidPlatz, fidVorname}), "1 Max, 1 Karl");
  // Without a course Max falls into a group that has the plain name of the class and comes last.
  Aendern("Teiln", 12, {{"BahnNr1", {}}}); // nobody is lost
  Click(List->miRefresh);
  EXPECT_EQ(Text({fidKatLang}, TZeile::Kopf), "H60 - Lang  (1/1), H60  (1/1)");

  Neu("VoidLeg1", {{"CodeNr1", 32}, {"CodeNr2", 33}}); // on Karl's course
  Open("Kategorien", 5500003, 1);
  SelectAndRefresh(List, "3");
  EXPECT_EQ(Text({fidKatLang}, TZeile::Kopf), "H60  (2)  Ann. Teilstr.: 32-33");
}

TEST_F(ZeitlistenTest, UnrankedClassesTellTheirTimesWhenAsked)
{
  Open("Kategorien", 5500003, 1);
  SelectAndRefresh(List, "5");
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidZeit}), "Ben Beg_Res_OK, Zoe Beg_Res_OK");
  Choose("fld_BeginnerShowTime");
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidZeit}), "Ben 29:00, Zoe 30:00");

  Teiln("Ida Nie", 5, 1, {{"NCKen1", int(ncNichtAngetreten)}});
  // lastKey is still Ben's id, although Ida was entered after him: Laeufer was filled in SetUp and
  // does not know her.
  Aendern("Teiln", Laeufer.lastKey(), {{"MldKen3", false}, {"Zeit3", KeineZeit}}); // Ben went home
  Open("KategorienMT", 5500003);
  SelectAndRefresh(List, "5");
  EXPECT_EQ(Text({fidVorname}), "Ben, Zoe, Ida");
  Open("Kategorien", 5500003, 1);
  SelectAndRefresh(List, "5");
  Choose("fld_keineNAng");
  EXPECT_EQ(Text({fidVorname}), "Ben, Zoe");
}

TEST_F(ZeitlistenTest, ThePointsOfAllStagesRankWhenTheUserWantsIt)
{
  Open("KategorienMT", 5500003);
  SelectAndRefresh(List, "1");
  // Points turn the order round: by time Otto leads with 2:01:00 before Eva with 2:02:00, by
  // points Eva is ahead with 287,35 to 287,25. As points have no colon, CheckExporte leaves the
  // time columns alone here.
  Control<QComboBox>(*List, "fld_MtpCalcMethod")->setCurrentIndex(mtpProzent);
  Control<TVNSpinEdit>(*List, "fld_MtpCalcetAnz")->SetValue(3);
  EXPECT_EQ(WKDaten->MtpCfg.CalcMethod, mtpProzent); // stored at once
  Choose("fld_ShowMtP");
  EXPECT_EQ(ListShape(List).left(9), "_?H_?11?1");
  EXPECT_EQ(Text({fidPlatz, fidVorname, fidGesamtzeit}),
            "1 Eva, 287,35, 2 Otto, 287,25, 3 Anna, 286,74, 4 Ivan, 200,00, 5 Lena, 179,64, 6 Jana, 165,00");
  CheckExporte();
  const QString file = Folder("Out") + "/fin.txt"; // it has room for times only
  // The answer has to be prepared before the click, since the click opens the dialog and waits for
  // it. Otto's 2:01:00 must come out as 020100, though the list shows points.
  ConfirmNextDialog({{"fld_Dateiname", file}});
  Control<QAbstractButton>(*List, "miExportFin")->click();
  EXPECT_TRUE(ReadTextFile(file).contains("HE        020100")) << ReadTextFile(file).toStdString();

  TWerte fehlstempel;
  for (const QString etappe : {"1", "2", "3"})
    fehlstempel += {"NCKen" + etappe, int(ncFehlstempel)};
  // A class of its own with one entry, so that nobody else could be its winner: with a mispunch in
  // all three stages Fritz must not get into the list.
  Teiln("Fritz Fehl", Kat("Neu"), {}, fehlstempel);
  Open("KatSiegerMT", 5500006);
  Choose("fld_ShowMtP");
  EXPECT_TRUE(Vornamen().contains("Eva"));
  EXPECT_FALSE(Text({fidVorname}).contains("Fritz")); // the best of his class has nothing valid
}

TEST_F(ZeitlistenTest, SplitTimesHaveTheirPlaces)
{
  Open("Kategorien", 5500005, 2);
  SelectAndRefresh(List, "1");
  // The lines are codes, times and legs. An octal escape ends after three digits, so "\00112:15"
  // is the character 1 followed by 12:15; written as "\112:15" it would be another character
  // altogether.
  EXPECT_EQ(Text({fidStempel}).section(", ", 0, 2), "1(31) 2(32) 3(33) Z_Finishpunch, "
                                                    "\00112:15 \00124:30 \00136:45 \00149:00, " // the best
                                                    "\1\00212:15 \1\00212:15 \1\00212:15 \1\00212:15");
  // The marks are taken out so that only the places are left. Jana has one at the first control,
  // fifth in time and in leg, and none from the missed control on.
  const QString plaetze = Text({fidVorname, fidZwischenPlatz}).remove('\1').remove('\2');
  EXPECT_EQ(plaetze, ", Ivan (1) (1) (1) (1), (1) (1) (1) (1), Otto (2) (2) (2) (2), (2) (2) (2) (2), "
                     "Eva (3) (3) (3) (3), (3) (3) (3) (3), Anna (4) (4) (4) (4), (4) (4) (4) (4), "
                     "Jana (5), (5), Paul"); // she missed the second control
  EXPECT_EQ(ReadTextFile(WriteOutput(List, TOutput::XML, Folder("Out"))).count("\"Missing\""), 1); // Paul has no card

  Open("Bahnen", 5500015, 1); // the beginners are faster, but not ranked
  SelectAndRefresh(List, "2");
  EXPECT_EQ(Text({fidVorname, fidZwischenPlatz}).remove('\1').remove('\2').section(", ", 1, 4),
            "Tim (1) (1) (1), (1) (1) (1), Udo (2) (2) (2), (2) (2) (2)");
}

TEST_F(ZeitlistenTest, RadioTimesCountForWhoIsStillOnHisWay)
{
  // Only these two classes get a radio control, at control 32, so the other classes must be
  // missing from the list.
  for (const int katNr : {1, 5})
    Neu("SpKat1", {{"KatNr", katNr}, {"PNr", 2}, {"CodeNr", 32}, {"Text", "Wald"}});
  const int unterwegs = Teiln("Hans Weg", 1, {}, {{"Start1", 0}}),
            gast = Teiln("Gerd Gast", 1, {}, {{"Start1", 0}, {"AKKen1", true}});
  const std::pair<QString, QString> stempel[] = {
      {"Anna", "21:00"}, {"Otto", "20:00"}, {"Ivan", "19:00"}, {"Zoe", "18:00"}};
  // Stores a punch as it comes in by radio, apart from the card that is read out at the finish.
  const auto punch = [this](int idNr, const QString &zeit) {
    Neu("SpPunch1",
        {{"TeilnIdNr", idNr}, {"opTyp", int(opControl)}, {"PNr", 2}, {"CodeNr", 32}, {"WKZeit", Zeit(zeit)}});
  };
  for (const auto &[vorname, zeit] : stempel)
    for (const TLaeufer &laeufer : Laeufer)
      if (laeufer.Vorname() == vorname)
        punch(laeufer.IdNr, zeit);
  punch(unterwegs, "20:30");
  punch(gast, "10:00");
  punch(Teiln("Uwe Frueh", 1, {}, {{"Start1", Zeit("30:00")}}), "25:00"); // before his start
  Open("Kategorien", 5500010, 1);
  EXPECT_EQ(Text({fidKatLang}, TZeile::Kopf), "Herren Elite  (7), Start  (2)"); // the others have no radio control
  // Anna is third at the radio control with 21:00, behind Otto with 20:00 and Hans with 20:30, who
  // is still out and has no line of his own. Ivan with 19:00 and Gerd with 10:00 are out of
  // competition, and Uwe's punch lies before his start, so none of them takes a place from her.
  EXPECT_EQ(
      Text({fidPlatz, fidVorname, fidZeit, fidStempel, fidZwischenPlatz}),
      "Wald, 1 Anna 40:00 21:00 (3), 1 Otto 40:00 20:00 (1), 3 Lena 41:00, 4 Eva 42:00, 5 Jana 44:00, "
      "AK_notclass Ivan 19:00, Paul N Ang, Wald, Ben Beg_Res_OK, Zoe Beg_Res_OK 18:00"); // their class has no places
}

TEST_F(ZeitlistenTest, InATeamEventEachMemberHasHisSplitTimes)
{
  WKDaten->WKArt = 1;
  WKDaten->WriteWKCfg();
  Open("Kategorien", 5500004, 1);
  SelectAndRefresh(List, "4");
  // In the list with split times the line of the team is the second kind, in the plain list below
  // the first; hence the different last argument.
  EXPECT_EQ(Text({fidPlatz, fidMannschaft, fidZeit}, 2), "1 Die Zwei 41:00, 2 42:00");
  EXPECT_EQ(Text({fidVorname}), "Tim, , , Tom, Udo, , "); // codes, times and legs; Tom had no card
  Open("Kategorien", 5500003, 1);
  SelectAndRefresh(List, "4");
  EXPECT_EQ(Text({fidPlatz, fidMannschaft, fidZeit}), "1 Die Zwei 41:00, 2 42:00");
  EXPECT_EQ(Text({fidName, fidNachname}, 4), "Tim Duo Duo, Tom Duo Duo");
}

TEST_F(ZeitlistenTest, TheFinnishFileIsWrittenAsAWholeOrNotAtAll)
{
  Open("Kategorien", 5500003, 1);
  // Two classes are chosen, and both must be in the one file, in the order of the list.
  SelectAndRefresh(List, "1;2");
  const QString file = Folder("Out") + "/fin.txt";
  ConfirmNextDialog({{"fld_Dateiname", file}});
  Control<QAbstractButton>(*List, "miExportFin")->click();
  {
    // The disk is full only within this block. The message has to be expected before the click
    // that brings it up, and the file read afterwards must still hold the whole first export.
    const TFullDisk full;
    Script.Expect("Laufwerk nicht bereit", mrOk); // one message, and what was there stays
    ConfirmNextDialog({});
    Control<QAbstractButton>(*List, "miExportFin")->click();
  }
  // Times are written as six digits, 40:00 as 004000. Ivan has HYL in place of his 39:00, and
  // Paul, who did not start, EIL.
  EXPECT_EQ(ReadTextFile(file), "000000Berger Anna            AUT     HE        004000\r\n"
                                "000000Moser Otto             GER     HE        004000\r\n"
                                "000000Kurz Lena              AUT     HE        004100\r\n"
                                "000000Huber Eva              AUT     HE        004200\r\n"
                                "000000Fehl Jana              GER     HE        004400\r\n"
                                "000000Gast Ivan              GER     HE        HYL   \r\n"
                                "000000Nie Paul               AUT     HE        EIL   \r\n"
                                "000000Auf Nora               AUT     DE        004400\r\n"
                                "000000Lang Mia               GER     DE        004500\r\n"
                                "000000Pause Rosa             GER     DE        005000\r\n");
}

TEST_F(ZeitlistenTest, WhatIsNotThereTakesNoRoom)
{
  Aendern("Kat", 1, {{"BahnNr1", {}}}); // a class without a course
  for (const int reportId : {5500004, 5500005}) {
    Open("Kategorien", reportId, 1);
    SelectAndRefresh(List, "1");
    // Those with a card keep their three lines even without a course to compare with; Paul has no
    // card and takes a single line.
    EXPECT_EQ(Text({fidVorname}), "Anna, , , Otto, , , Lena, , , Eva, , , Jana, , , Ivan, , , Paul") << reportId;
    CheckExporte();
  }
  TRptLabelListe &columns = List->ReportWriter.RptLabelListe[1];
  // The &= hides the punch columns and leaves those hidden that were so before. The reference
  // belongs to the report opened last and would not outlive another Open; the refresh keeps it,
  // and then one line for each entry is left.
  for (int i = 0; i < columns.Count(); ++i) // a layout without columns for punches
    columns.Edit(i).ShowField &= columns[i].FeldId != fidStempel;
  Click(List->miRefresh);
  EXPECT_EQ(Text({fidVorname}), "Anna, Otto, Lena, Eva, Jana, Ivan, Paul");
}

} // namespace
