// What the services have comes into the event and the archive: value by value, and whole or not at all.

#include "entries/WKCursor.h"
#include "eventdb/archive/ArchivDaten.h"
#include "foundation/messages/Wartebox.h"
#include "imports/ImportLauf.h"
#include "online/Downloads.h"
#include "online/WebTest.h"

#include <csignal>

namespace {

// Tests run a download as a user would, by menu command and dialog, and then compare tables as
// text. Import is for downloads that must succeed: it answers the question with yes and wants a
// list whose log has no error. Download is used alone where no list or a complaint is expected.
// Both take the first open form as the result, so a list from before has to be closed with
// CloseLists.
class DownloadTest : public TWebTest
{
protected:
  // Runs the command, presses OK in its dialog, and answers the list that it opens.
  TBaseReportForm *Download(const QString &befehl, const QString &dialog, const TDialogInput &eingabe = {})
  {
    // Set up before Run, which brings up the dialog. Where a name belongs to a button, it is
    // clicked and the text ignored; otherwise the text is typed in.
    OnDialog(dialog, [=](QWidget &form) {
      for (const auto &[name, text] : eingabe)
        if (auto *button = form.findChild<QAbstractButton *>(name))
          Click(button);
        else
          Type(form, name, text);
      TakePicture(form, dialog);
      Press(form, "btn_OK");
    });
    Run(befehl);
    QCoreApplication::processEvents();
    // With no form open value(0) is null, and so is the result; the tests of refused downloads
    // rely on it.
    auto *list = qobject_cast<TBaseReportForm *>(Forms().value(0));
    if (list)
      TakePicture(*list, befehl);
    return list;
  }
  TBaseReportForm *Import(const QString &befehl, const QString &dialog, const TDialogInput &eingabe = {},
                          const QString &frage = "Wissen Sie genau")
  {
    Script.Expect(frage, mrYes);
    TBaseReportForm *list = Download(befehl, dialog, eingabe);
    EXPECT_TRUE(list && !LogText(list).contains("+++ " + MLTranslate("Fehler"))) << (list ? LogText(list) : befehl);
    return list;
  }
  void CloseLists()
  {
    for (TWindowForm *form : Forms())
      EXPECT_TRUE(CloseWindow(QPointer(form)));
  }
  // Gives a table as one string, values joined by commas and rows by "; ", in the order of the
  // cursor. The filter looks at the joined text, so it finds only what stands in the fields asked
  // for: "GBR" works for clubs because Nat is among them.
  static QString Zeilen(const QString &tabelle, const QStringList &felder, const QString &wo = {},
                        const TUrWKDaten &daten = *WKDaten)
  {
    QStringList zeilen;
    for (TWKCursor table(daten, tabelle); !table.Eof(); table.Next()) {
      QStringList werte;
      for (const QString &feld : felder)
        werte += table.Str(feld);
      if (werte.join(',').contains(wo))
        zeilen += werte.join(',');
    }
    return zeilen.join("; ");
  }
};

TEST_F(DownloadTest, ClassesAndEntriesOfEachServiceComeIntoTheEvent)
{
  const struct {
    TDienst Dienst;
    QString Menu, Name;
  } dienste[] = {{TDienst::Eventor, "miEventor", "Eventor"},
                 {TDienst::Oris, "miOris", "Oris"},
                 {TDienst::OlEvents, "miolEvents", "olEvents"}};
  // The three services fill the same event one after the other, so each must replace the classes
  // and entries of the one before; leftovers would show up in the expected rows.
  for (const auto &[dienst, menu, name] : dienste) {
    SCOPED_TRACE(name.toStdString());
    // As long as the event is not tied to one of the service, the command has to ask for that;
    // after Assign the same command imports.
    Script.Expect("Bitte ordnen Sie den richtigen Wettkampf");
    Run(menu + "DownloadKat");
    Assign(dienst);
    auto *list = Import(menu + "DownloadKat", "OL" + name + "DownloadKatForm");
    EXPECT_TRUE(LogText(list).contains(": 4711 Wald-OL")) << LogText(list);
    EXPECT_TRUE(LogText(list).contains("Startgelder"));
    EXPECT_EQ(Zeilen("Kat", {"KatNr", "KatLang"}, "Open"), "1,Men Open; 2,Women Open");
    CloseLists();

    list = Import(menu + "DownloadMld", "ZR" + name + "DownloadMldForm", {{"rb_TeilnNeu", ""}}, "alle Meldungen");
    EXPECT_FALSE(LogText(list).contains("identifizieren")) << "nobody could choose it";
    CloseLists();
    if (dienst != TDienst::OlEvents) {
      EXPECT_EQ(Zeilen("Teiln", {"DBIdNr", "Name", "Vorname", "KatNr", "ClubNr", "ChipNr1"}),
                "1,Wood,George,1,9,794021; 2,Martin,Edgar,1,10,; 3,Lawson,Toni,2,,973078");
      EXPECT_EQ(Zeilen("Club", {"ClubNr", "Ort", "Nat"}, "GBR"), "9,OC Back and Forth,GBR; 10,Bushmen OC,GBR")
          << "2 and 5 are other clubs here";
    }
  }
  EXPECT_EQ(Zeilen("Teiln", {"Name", "Vorname", "EntryIdNr", "StartNr", "Start1"}),
            "Dvořák; \"A\" & B,Žofie,901,12,360000001; Night,Nick,902,,360000001");
  AppCfg->MldCalcStart = true; // chosen for another service
  // Adds and updates in place of starting anew, and takes start times along. The date leaves out
  // what was entered before May, so Night gets 8634000 and the other entry keeps its value.
  Import("miolEventsDownloadMld", "ZRolEventsDownloadMldForm",
         {{"rb_TeilnAddUpdate", ""}, {"fld_AnfDatum", "01.05.2026"}, {"fld_ImportStartzeiten", ""}});
  EXPECT_EQ(Zeilen("Teiln", {"Name", "Start1"}), "Dvořák; \"A\" & B,360000001; Night,8634000")
      << "the first entered in April";
}

TEST_F(DownloadTest, EventorTellsTheFeesOfOneStage)
{
  WKDaten->CheckMultiMtDB(2);
  WKDaten->IstEtappenAnz = 2;
  WKDaten->WriteWKCfg();
  Assign(TDienst::Eventor);
  WriteFileAtomic(JoinPath(Folder("Server"), "ClassList.xml"),
                  "<ClassList xmlns=\"http://www.orienteering.org/datastandard/3.0\" iofVersion=\"3.0\" "
                  "creator=\"Eventor\"><Class><Id>7</Id><Name>H</Name><RaceClass raceNumber=\"1\"><Fee><Amount>12"
                  "</Amount></Fee></RaceClass><Fee type=\"Late\"><Amount>5</Amount></Fee></Class>"
                  "<Class><Id>8</Id><Name>D</Name><Fee><Amount>30</Amount></Fee></Class></ClassList>");
  Import("miEventorDownloadKat", "OLEventorDownloadKatForm");
  // The event has two stages, so the 12 for one race is stored as 24, and the late fee of 5 as 10.
  // The 30 of class 8 is not doubled.
  EXPECT_EQ(Wert("Kat", 7, "Startgeld").toDouble(), 24);
  EXPECT_EQ(Wert("Kat", 7, "Startgeld2").toDouble(), 10);
  EXPECT_EQ(Wert("Kat", 8, "Startgeld").toDouble(), 30) << "the only one that there is";

  CloseLists();

  // Somebody is in class 7, which the service now gives to other runners, and tells only one fee.
  Aendern("Teiln", 1, {{"KatNr", 7}});
  // Values of the old class H. Once the download renames 7 to Offen, sex and age limit must be
  // empty again and the late fee gone, but course 5 is kept.
  Aendern("Kat", 7, {{"Maennlich", false}, {"AlterBis", 12}, {"BahnNr1", 5}});
  WriteFileAtomic(JoinPath(Folder("Server"), "ClassList.xml"),
                  "<ClassList xmlns=\"http://www.orienteering.org/datastandard/3.0\" iofVersion=\"3.0\" "
                  "creator=\"Eventor\"><Class><Id>7</Id><Name>Offen</Name><Fee><Amount>9</Amount></Fee></Class>"
                  "</ClassList>");
  const auto *list = Import("miEventorDownloadKat", "OLEventorDownloadKatForm");
  EXPECT_TRUE(LogText(list).contains("7 H -> Offen")) << LogText(list);
  EXPECT_EQ(
      Zeilen("Kat", {"KatKurz", "KatLang", "Maennlich", "AlterBis", "Startgeld", "StartgeldEt", "Startgeld2"}, "Offen"),
      "Offen,Offen,,,9,,");
  EXPECT_EQ(Wert("Kat", 7, "BahnNr1"), 5) << "the course stays";
}

TEST_F(DownloadTest, ClubsAndRunnersComeIntoTheArchive)
{
  Assign(TDienst::Eventor);
  Assign(TDienst::Oris);
  Script.Expect("zuerst ein lokales Archiv");
  Run("miOrisDownloadArchivClub");
  AppCfg->LAstArchivVerz = Folder("Archive/Verband") + "/";
  TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
  // Opens the archive afresh for each look, so the rows come from what the import stored.
  const auto archiv = [&](const QString &tabelle, const QStringList &felder) {
    const auto daten = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
    return Zeilen(tabelle, felder, {}, *daten);
  };
  Start<TZRMainForm>(); // the menu knows it now
  auto *list = Import("miEventorDownloadArchivClub", "OLEventorDownloadArchivClubsForm");
  EXPECT_TRUE(Text(*list, "fld_ArchivBez").contains("Archive/Verband")) << "which of them loses all that it had";
  EXPECT_EQ(archiv("Club", {"ClubNr", "Ort", "Nat"}),
            "1,Super Fast Orienteers,GBR; 2,Bushmen OC,GBR; 1001,International Orienteering Fed,; "
            "1002,British Orienteering Federatio,GBR");
  CloseLists();
  Import("miEventorDownloadArchivTeiln", "OLEventorDownloadArchivTeilnForm");
  EXPECT_EQ(archiv("Teiln", {"DBIdNr", "Name", "Vorname", "Jgg", "Maennlich", "ClubNr", "ChipNr"}),
            "1,West,Mary,1972,false,3,12345; 2,Howell,Gilbert,1958,true,1,54345; "
            "3,Schneider,Stefanie,1986,false,1,99999; 4,Kennedy,Jason,1966,true,,");
  CloseLists();
  list = Import("miOrisDownloadArchivClub", "OLOrisDownloadArchivClubsForm");
  // The four clubs from Eventor are gone, as this download replaces the whole table; merely adding
  // to it would leave them in the string.
  EXPECT_EQ(archiv("Club", {"ClubNr", "Ort", "Nat", "Region"}), "205,Žabovřesky Brno,CZE,ZBM")
      << "the other one is foreign";
  EXPECT_TRUE(ListText(list, {fidText, fidAnzahl}, 2).contains("nicht importiert) 1")) << ListText(list, {fidText}, 2);
  CloseLists();
  Import("miOrisDownloadArchivTeiln", "OLOrisDownloadArchivTeilnForm");
  EXPECT_EQ(archiv("Teiln", {"DBIdNr", "Name", "Vorname", "Jgg", "Maennlich", "ClubNr", "ChipNr"}),
            "ZBM7951,Dvořáková,Jana,1979,false,205,2079001");
}

TEST_F(DownloadTest, TheRankingOfOrisPutsWomenWhoRunAmongTheMenWhereTheyStandThere)
{
  Assign(TDienst::Oris);
  // H19: Otto, and Ida, who is ranked in both lists, Eva, who is not, and Ada, who never runs among women; D19: Ina.
  const QList<std::tuple<int, QString, bool>> teiln = {{1, "AAA0002", true},
                                                       {2, "aaa0003", false},
                                                       {3, "AAA0004", false},
                                                       {4, "AAA0006", false},
                                                       {16, "AAA0005", false}};
  for (const auto &[idNr, id, maennlich] : teiln)
    Aendern("Teiln", idNr, {{"DBIdNr", id}, {"Maennlich", maennlich}});
  auto *list = Import("miOrisDownloadRank", "ZROrisDownloadRankForm");
  // Rank and points in one string: "12/3456" is place 12 with 3456 points, "/0" is no place and no
  // points.
  const auto rang = [&](int idNr) {
    return Wert("Teiln", idNr, "Rang").toString() + "/" + Wert("Teiln", idNr, "RangPunkte").toString();
  };
  EXPECT_EQ(rang(1), "1/9000");
  EXPECT_EQ(rang(2), "12/3456");
  EXPECT_EQ(rang(3), "/0");
  EXPECT_EQ(rang(4), "30/1200");
  EXPECT_EQ(rang(16), "4/6500");
  // One line for each of the five runners, in the order of their numbers. The three women in H19
  // carry the mark, ranked there or not; the first and the last do not.
  EXPECT_EQ(ListText(list, {fidMeldung}), "OK\nOK *!!! H19\nOK *!!! H19\nOK *!!! H19\nOK");
  CloseLists();
  for (const char *antwort : {"<html>Too many requests</html>", "Poradi Jmeno                Registr   Body\r\n"}) {
    WriteFileAtomic(JoinPath(Folder("Server"), "oris_ranking_F.txt"), antwort);
    Script.Expect("keine Ranglisten von ORIS");
    EXPECT_FALSE(Download("miOrisDownloadRank", "ZROrisDownloadRankForm"))
        << "women without points would be the result";
  }
  WriteFileAtomic(JoinPath(Folder("Server"), "oris_ranking_M.txt"),
                  "Poradi Jmeno                Registr   Body\r\n1     Moser Otto            AAA0002   8800\r\n2     ");
  Trouble("half");
  Script.Expect("endet mitten in einer Zeile");
  EXPECT_FALSE(Download("miOrisDownloadRank", "ZROrisDownloadRankForm")) << "88 points in place of 8800";
}

TEST_F(DownloadTest, TheYouthDrawGivesStartBlocksInEachOfItsFormats)
{
  Assign(TDienst::Oris);
  Aendern("Teiln", 46, {{"DBIdNr", "abc1234"}});
  // Builds one line in fixed columns: the class, the id at offset vorDBIdNr, then eight numbers
  // from column block, counted from 1, each right-aligned in breite characters. Race n has the
  // number n * 10, so reading the column of another race gives another multiple. With 4, 5, 35, 4
  // the id starts at offset 5, and the 10 of race 1 fills columns 35 to 38.
  const auto zeile = [](int katBreite, int vorDBIdNr, int block, int breite, const QString &kat = "H18") {
    QString text = kat.leftJustified(katBreite).leftJustified(vorDBIdNr) + "ABC1234";
    text = text.leftJustified(block - 1);
    for (int rennen = 1; rennen <= 8; ++rennen)
      text += QString::number(rennen * 10).rightJustified(breite);
    return text;
  };
  // Three formats with different columns, each read for another race: 3, 8 and 1 must give the
  // blocks 30, 80 and 10.
  const std::pair<QString, int> dateien[] = {{"kat. x\n" + zeile(4, 5, 35, 4), 3},
                                             {"Kat.   Registrace\n---------------\n" + zeile(7, 7, 42, 4, "H16"), 8},
                                             {zeile(9, 9, 47, 5), 1}};
  for (const auto &[text, rennen] : dateien) {
    const QString datei = JoinPath(Folder("Import"), QString("draw%1.txt").arg(rennen));
    WriteFileAtomic(datei, text.toLatin1());
    auto *list = Import("miOrisImportStlJugend", "ZROrisImportStlJugendForm",
                        {{"fld_WKNrJugend", QString::number(rennen)}, {"fld_Dateiname", datei}});
    EXPECT_EQ(Wert("Teiln", 46, "StBlock1"), rennen * 10) << text << LogText(list);
    // The second file lists the runner under H16. The block is stored all the same, and the list
    // marks the row with ***.
    EXPECT_EQ(ListText(list, {fidMeldung}).contains("***"), rennen == 8) << "another class";
    CloseLists();
  }
  const QString leer = JoinPath(Folder("Import"), "empty.txt");
  WriteFileAtomic(leer, "");
  Script.Expect("Wissen Sie genau", mrYes);
  auto *list = Download("miOrisImportStlJugend", "ZROrisImportStlJugendForm", {{"fld_Dateiname", leer}});
  EXPECT_TRUE(list && LogText(list).contains("Falsches Format"));
}

// An import that is killed behind its first record, or when everything is stored and nothing for good.
template <class T> class TGetoetet : public T
{
public:
  // With "first" or "last" one of the two overrides kills the process; with another text neither
  // does, and the import runs to its end.
  TGetoetet(const TTolvaWKDaten &wk, const TImportHandler &wahl, TImportProtokoll &protokoll, const QString &moment)
      : T(wk, wahl, protokoll, TDienst::Eventor),
        FMoment(moment)
  {
  }
  void ImportSatz(int nr) override
  {
    // The base goes first, so the record has been handled when the process dies. With "first" this
    // happens on the first call, and no second record follows.
    T::ImportSatz(nr);
    Toete("first");
  }
  void AfterImport() override
  {
    // Dying behind the last step of the base checks that what is stored by then does not count
    // until RunImport has finished.
    T::AfterImport();
    Toete("last");
  }

private:
  void Toete(const char *moment) const
  {
    if (FMoment == moment)
      std::raise(SIGKILL);
  }
  const QString FMoment;
};

// Runs in a process of its own, since the kill would otherwise take the test program with it. The
// arguments are the folder of the event, the file to import and the moment.
const TProcessStep Getoetet("Download", [](const QStringList &arguments) {
  struct TZweiter : TAppTest { // with folders of its own
    void TestBody() override {}
  } computer;
  const TTolvaAppCfg cfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  TImportHandler handler("Import.ini");
  handler.ImportTyp = TExportTyp::XML;
  handler.XMLFilename = SourceFolder() + "/tests/imports/iof/" + arguments[1];
  TVNReportWriter writer;
  TImportProtokoll protokoll(writer);
  TWartebox box(nullptr, "");
  TGetoetet<TKatDownload> kat(*WKDaten, handler, protokoll, arguments[2]);
  TGetoetet<TMeldungenDownload> meldungen(*WKDaten, handler, protokoll, arguments[2]);
  // Both imports are built, but only one runs: "ClassList.xml" starts with Class and takes kat,
  // "EntryList1.xml" takes meldungen. The cast gives both branches the common type TImport.
  RunImport(arguments[1].startsWith("Class") ? static_cast<TImport &>(kat) : meldungen, box);
  return std::raise(SIGKILL); // the program had no time to close anything
});

TEST_F(DownloadTest, AKilledDownloadLeavesTheOldDataWholeOrTheNew)
{
  const auto alle = [] {
    return Zeilen("Kat", {"KatNr", "KatLang"}) + Zeilen("Teiln", {"IdNr", "Name", "KatNr"}) +
           Zeilen("Club", {"ClubNr", "Ort"});
  };
  for (const char *datei : {"EntryList1.xml", "ClassList.xml"}) {
    const QString vorher = alle();
    // The order matters: "first" and "last" must leave the tables as they are in vorher, while
    // "after" changes them and so has to come at the end.
    for (const char *moment : {"first", "last", "after"}) {
      SCOPED_TRACE(std::string(datei) + " " + moment);
      const auto process = TProcessStep::Start("Download", {WKDaten->aktWKVerz, datei, moment});
      EXPECT_TRUE(process->waitForFinished(-1));
      EXPECT_EQ(process->exitStatus(), QProcess::CrashExit);
      // Both sides are true for "first" and "last" and false for "after", so an import that stores
      // nothing at all fails here too.
      EXPECT_EQ(alle() == vorher, moment != std::string("after")) << alle();
    }
  }
  EXPECT_EQ(Zeilen("Teiln", {"Name"}), "Wood; Martin; Lawson");
  EXPECT_EQ(Zeilen("Kat", {"KatLang"}, "Open"), "Men Open; Women Open");
}

} // namespace
