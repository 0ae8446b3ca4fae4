#include "../imports/ImportTest.h"

#include "archive/ArchivImport.h"
#include "archive/ArchivKopie.h"
#include "archive/LaeuferImport.h"
#include "foundation/messages/Wartebox.h"
#include "imports/ImportLauf.h"
#include "kit/ArchivTest.h"
#include "kit/DemoArchiv.h"
#include "shell/forms/BaseDlgForm.h"

#include <csignal>

// Files into the archive, and what the event takes from it. It has the classes, clubs and runners of the demo event.
class ArchivImportTest : public TImportTest
{
protected:
  void SetUp() override
  {
    TImportTest::SetUp();
    ChooseDemoArchiv(Folder("Archiv"));
    Archiv = OpenLastArchiv();
    int nr = 0;
    for (TWKCursor teiln(*Archiv, "Teiln"); !teiln.Eof(); teiln.Next())
      teiln.Change({{"DBIdNr", "P" + QString::number(++nr)}, {"Num2", nr}, {"Text1", "eigener"}});
  }
  void TearDown() override
  {
    DeleteOpenWindows();
    Archiv.reset();
    TImportTest::TearDown();
  }

  QStringList Exporte()
  {
    return {Export("TOLRptArchivKategorienForm", 8010001), Export("TOLRptArchivClubsForm", 8010002),
            Export("TOLRptArchivTeilnehmerForm", 8010005)};
  }
  QPointer<TBaseReportForm> Laeufer(const QString &datei, const QString &aktion, const QString &ident = "DBIdNr")
  {
    return Import("TOLRptArchivImportTeilnehmerForm", 8100001, datei, {{"Action", aktion}, {"IdentField", ident}});
  }
  QPointer<TBaseReportForm> Vereine(const QString &datei, const QString &aktion)
  {
    return Import("TOLRptArchivImportClubsForm", 8120001, datei, {{"Action", aktion}, {"IdentField", "ClubNr"}});
  }

  std::unique_ptr<TArchivDaten> Archiv;
};

TEST_F(ArchivImportTest, WhatGoesOutComesBackIntoAnEmptyArchive)
{
  TWKCursor(*Archiv, "Club").Change({{"Ort", "Berg; \"am\nSee\""}});
  TWKCursor(*Archiv, "Kat").Change({{"KatLang", "Alle; \"offen\""}, {"Maennlich", QVariant()}});
  TWKCursor(*Archiv, "Teiln").Change({{"Name", "O;'\"Neil\""}, {"Rang", 3}, {"RangPunkte", 12.5}});
  WKDaten.reset(); // the archive needs no open event
  const QStringList vorher = Exporte();
  Archiv.reset();
  AppCfg->LAstArchivVerz = WithSlash(Folder("Leer"));
  TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
  for (const auto &[form, id, datei] : {std::tuple("TOLRptArchivImportKategorienForm", 8110001, vorher[0]),
                                        std::tuple("TOLRptArchivImportClubsForm", 8120001, vorher[1]),
                                        std::tuple("TOLRptArchivImportTeilnehmerForm", 8100001, vorher[2])}) {
    const auto list = Import(form, id, datei, {{"Action", "3"}});
    EXPECT_EQ(ListText(list, {fidImportZeile, fidMeldung}), "") << form;
    EXPECT_TRUE(CloseWindow(list));
  }
  const QStringList nachher = Exporte();
  for (int i = 0; i < vorher.size(); ++i)
    EXPECT_EQ(ReadTextFile(nachher[i]), ReadTextFile(vorher[i]));
}

TEST_F(ArchivImportTest, OurOwnCompetitorListIsValidAndChangesNothing)
{
  const auto list = OpenList("TOLRptArchivTeilnClubsForm", 8010003);
  const QString datei = WriteOutput(list, TOutput::XML, Folder("XML"));
  EXPECT_TRUE(CloseWindow(list));
  EXPECT_EQ(IOFSchemaErrors(datei), "");
  const QString vorher = AlleTabellen(*Archiv);
  for (int mal = 0; mal < 2; ++mal) {
    const auto import = Laeufer(datei, "3");
    EXPECT_EQ(ListText(import, {fidMeldung}), "");
    EXPECT_TRUE(CloseWindow(import));
    EXPECT_EQ(AlleTabellen(*Archiv), vorher);
  }
}

TEST_F(ArchivImportTest, RunnersBringWhatIsMissingAndDeleteNothingUnasked)
{
  const int alle = TWKCursor(*Archiv, "Teiln").RecordCount(), clubs = TWKCursor(*Archiv, "Club").RecordCount();
  for (const char *name : {"Meier", "MEIER"})
    TWKCursor(*Archiv, "Teiln").Add({{"Name", name}, {"Vorname", "Eva"}});
  const QString kopf = "AM0009a;\n";
  const auto zeile = [](const QString &name, const QString &club, const QString &kat) {
    return QString(";;;;%1;Eva;85;f;%2;;%3;;;;;;;;;;;;\n").arg(name, club, kat);
  };
  const QString text = kopf + zeile("meier", "", "") + zeile("Neu", "77;ABK;", "7;K7") + zeile("neu", "x;;", "");
  auto list = Laeufer(Datei("l.csv", text.toUtf8()), "3", "Name");
  EXPECT_EQ(ListText(list, {fidMeldung}), "Name nicht eindeutig\nDer Wert ist nicht lesbar: x\nName nicht eindeutig");
  EXPECT_TRUE(CloseWindow(list));
  EXPECT_EQ(TWKCursor(*Archiv, "Club").RecordCount(), clubs + 1);
  EXPECT_EQ(TabellenText(*Archiv, "Club", {"ClubNr", "Ort", "Abk"}).section("; ", -1), "77,ABK,IMP77");
  EXPECT_EQ(TWKCursor(*Archiv, "Teiln").RecordCount(), alle + 3);

  list = Laeufer(Datei("n.csv", (kopf + zeile("Allein", "5;;Tal", "")).toUtf8()), "0");
  EXPECT_EQ(TabellenText(*Archiv, "Teiln", {"IdNr", "Name", "Maennlich", "Jgg", "ClubNr"}), "1,Allein,false,1985,5");
  EXPECT_EQ(TabellenText(*Archiv, "Club", {"ClubNr"}) + TabellenText(*Archiv, "Kat", {"KatNr"}), "5");
}

TEST_F(ArchivImportTest, ClubsKeepTheirNamesAndHighNumbersStayOut)
{
  const QString vorher = TabellenText(*Archiv, "Club", {"Ort", "Abk"}), erster = vorher.section("; ", 0, 0);
  const QString datei = Datei("c.xml", "<OrganisationList iofVersion=\"3.0\"><Organisation><Id>1</Id><Name>" +
                                           (erster.section(',', 1) + " " + erster.section(',', 0, 0)).toUtf8() +
                                           "</Name></Organisation></OrganisationList>");
  EXPECT_TRUE(CloseWindow(Vereine(datei, "3")));
  EXPECT_EQ(TabellenText(*Archiv, "Club", {"Ort", "Abk"}), vorher);

  const auto list =
      Import("TOLRptArchivImportClubsForm", 8120001, Datei("c.csv", "AM0010;\n;90000;A;Hoch\n;89999;B;Tief\n"),
             {{"Action", "0"}, {"DomaxImpClubNo", "1"}, {"maxImpClubNo", "90000"}});
  EXPECT_EQ(TabellenText(*Archiv, "Club", {"ClubNr", "Ort"}), "89999,Tief");
  EXPECT_TRUE(ListText(list, {fidText, fidAnzahl}, 2).contains("(Clubnummer) 1"));
  EXPECT_TRUE(LogText(list).contains("     1 2 3 4")) << "the clubs that runners have lost";
}

TEST_F(ArchivImportTest, TheClubsOfAnEventAreTakenToo)
{
  const QString vorher = TabellenText(*Archiv, "Club", {"ClubNr", "Abk", "Ort"}),
                datei = Datei("v.csv", "Tolva0004;\n;700;OL;Neudorf\n;1;;Fluss\n;0;;Vakant\n");
  OnNextDialog([&](QWidget &dialog) {
    Control<QLineEdit>(dialog, "fld_Dateiname")->setText(datei);
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  EXPECT_EQ(CreateDlgByName("TOLArchivImportClubsForm", nullptr, "008120001")->ShowModal(), mrOk);
  EXPECT_TRUE(CloseWindow(Vereine(datei, "3")));
  EXPECT_EQ(TabellenText(*Archiv, "Club", {"ClubNr", "Abk", "Ort"}), vorher + "; 700,OL,Neudorf; 701,,Fluss");
}

TEST_F(ArchivImportTest, AllListsAndDialogsOpenWithoutAnEvent)
{
  WKDaten.reset();
  for (const auto &[form, id] : {std::pair("TOLRptArchivKategorienForm", 8010001),
                                 {"TOLRptArchivClubsForm", 8010002},
                                 {"TOLRptArchivTeilnClubsForm", 8010003},
                                 {"TOLRptArchivTeilnKategorienForm", 8010004},
                                 {"TOLRptArchivTeilnehmerForm", 8010005},
                                 {"TOLRptArchivClubAdressenForm", 8010006},
                                 {"TOLRptArchivTeilnehmerzahlenClubForm", 8010007},
                                 {"TOLRptArchivTeilnehmerzahlenKatForm", 8010008}}) {
    const auto list = OpenList(form, id);
    EXPECT_NE(ListText(list, {fidKatLang, fidVerein, fidName}), "") << form;
    EXPECT_TRUE(CloseWindow(list));
  }
  for (const char *form :
       {"TOLArchivImportTeilnehmerForm", "TOLArchivImportKategorienForm", "TOLArchivImportClubsForm"})
    EXPECT_TRUE(std::unique_ptr<QWidget>(CreateFormByName(form, nullptr, {}))) << form;
}

// --- into the event

TEST_F(ArchivImportTest, TheEventTakesClassesAndClubsAndKeepsWhatItNeeds)
{
  Kat("Reserve", {{"KatNr", ReserveKatNr}});
  Club("Zusatz", "", {{"ClubNr", BckChipClubNr}});
  Club("Vakant", "", {{"ClubNr", 0}});
  TWKCursor(*Archiv, "Kat", {{"KatNr", "=", 2}}).DeleteAll();
  TWKCursor(*Archiv, "Club", {{"ClubNr", "=", 3}}).Change({{"Ort", "Neuer Name"}});
  auto list = OpenList("TZRRptArchivKatKopierenForm", 8130001);
  EXPECT_TRUE(LogText(list).contains("     2")) << LogText(list);
  EXPECT_EQ(TabellenText(*WKDaten, "Kat", {"KatNr"}), "1; 3; 4; 5; 6; 11000");
  EXPECT_TRUE(CloseWindow(list));

  TWKCursor("Club").ChangeAll({{"SG1", 20}, {"StBlock1", 7}});
  list = OpenList("TZRRptArchivClubKopierenForm", 8160001);
  EXPECT_EQ(Wert("Club", 3, "Ort"), "Neuer Name");
  EXPECT_TRUE(LogText(list).contains(" -> Neuer Name")) << LogText(list);
  EXPECT_EQ(TabellenText(*WKDaten, "Club", {"ClubNr", "SG1", "StBlock1"}).section("; ", 1, 3), "1,20,7; 2,20,7; 3,0,");
  EXPECT_EQ(TabellenText(*WKDaten, "Club", {"ClubNr"}), "0; 1; 2; 3; 4; 5; 6; 7; 8; 1000000");
  EXPECT_EQ(Anzahl("Adress"), TWKCursor(*Archiv, "Adress").RecordCount());
  Script.Expect("Die Vereine im aktuellen Wettkampf werden jetzt ueberschrieben.", mrNo);
  Click(list->miRefresh);
}

// --- what goes wrong changes nothing

TEST_F(ArchivImportTest, AWrongFileAndAFullDiskLeaveEverythingAsItWas)
{
  const QStringList dateien = Exporte();
  const QString archiv = AlleTabellen(*Archiv), event = AlleTabellen(*WKDaten);
  const std::tuple<const char *, int, QString> laeufe[] = {{"TOLRptArchivImportKategorienForm", 8110001, dateien[0]},
                                                           {"TOLRptArchivImportClubsForm", 8120001, dateien[1]},
                                                           {"TOLRptArchivImportTeilnehmerForm", 8100001, dateien[2]},
                                                           {"TZRRptArchivKatKopierenForm", 8130001, {}},
                                                           {"TZRRptArchivClubKopierenForm", 8160001, {}}};
  for (const auto &[form, id, datei] : laeufe) {
    std::optional<TFullDisk> full;
    QTimer::singleShot(0, [&] { full.emplace(); });
    const auto list = datei.isEmpty() ? OpenList(form, id) : Import(form, id, datei, {{"Action", "0"}});
    full.reset();
    EXPECT_TRUE(LogText(list).contains("Es wurde nichts veraendert")) << form << LogText(list);
    EXPECT_TRUE(CloseWindow(list));
  }
  for (const char *inhalt : {"", "<EntryList/>", "<CompetitorList iofVersion=\"3.0\"><Competitor>"})
    EXPECT_TRUE(CloseWindow(Laeufer(Datei("falsch.xml", inhalt), "0"))) << inhalt;
  EXPECT_EQ(AlleTabellen(*Archiv), archiv);
  EXPECT_EQ(AlleTabellen(*WKDaten), event);
}

namespace {
// Everything is stored, and nothing for good.
template <class T> struct TGetoetet : T {
  using T::T;
  void AfterImport() override { std::raise(SIGKILL); }
};

const TProcessStep ArchivGetoetet("Archiv-Import", [](const QStringList &arguments) {
  struct TZweiter : TAppTest { // with folders of its own
    void TestBody() override {}
  } computer;
  const TTolvaAppCfg cfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  const auto archiv = OpenWKDaten<TArchivDaten>(arguments[1]);
  TImportHandler handler("Import.ini");
  handler.CSVFilename = arguments[3];
  TVNReportWriter writer;
  TImportProtokoll protokoll(writer);
  const std::unique_ptr<TImport> importe[] = {
      std::make_unique<TGetoetet<TArchivKatImport>>(*archiv, handler, protokoll),
      std::make_unique<TGetoetet<TArchivClubImport>>(*archiv, handler, protokoll),
      std::make_unique<TGetoetet<TLaeuferImport>>(*archiv, handler, protokoll),
      std::make_unique<TGetoetet<TKatKopie>>(*archiv, handler, protokoll),
      std::make_unique<TGetoetet<TClubKopie>>(*archiv, handler, protokoll)};
  TWartebox box(nullptr, "");
  return int(RunImport(*importe[arguments[2].toInt()], box));
});
} // namespace

TEST_F(ArchivImportTest, AKilledRunLeavesEverythingAsItWas)
{
  const QStringList dateien = Exporte() + QStringList{"", ""};
  const QString archiv = AlleTabellen(*Archiv), event = AlleTabellen(*WKDaten);
  for (int nr = 0; nr < dateien.size(); ++nr) {
    const auto process =
        TProcessStep::Start("Archiv-Import", {WKDaten->aktWKVerz, Archiv->aktWKVerz, QString::number(nr), dateien[nr]});
    EXPECT_TRUE(process->waitForFinished(-1));
    EXPECT_EQ(process->exitStatus(), QProcess::CrashExit) << nr;
  }
  EXPECT_EQ(AlleTabellen(*Archiv), archiv);
  EXPECT_EQ(AlleTabellen(*WKDaten), event);
}
