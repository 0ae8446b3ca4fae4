#include "ImportTest.h"

#include "eventdb/export/ArchivExport.h"
#include "eventdb/export/TeilnExport.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/MLTranslator.h"
#include "imports/ImportLauf.h"
#include "imports/MeldungenImport.h"
#include "kit/DialogKit.h"
#include "shell/forms/BaseDlgForm.h"

#include <csignal>

// What can happen to any import, and to its file on the way.
class LaufTest : public TImportTest
{
protected:
  // The list of entries as a spreadsheet would write it.
  QString Speichern(const QString &datei, QChar delimiter, TEncoding encoding)
  {
    QStringList lines;
    for (const QString &line : SplitCSVLines(ReadTextFile(datei))) {
      QStringList cells;
      for (int position = 1; position <= line.size();) {
        const QString cell = GetCSVField(line, position, ';', '"');
        cells +=
            cell.contains(delimiter) || cell.contains('"') ? '"' + QString(cell).replace("\"", "\"\"") + '"' : cell;
      }
      lines += cells.join(delimiter);
    }
    const QString name = JoinPath(Folder("Import"), "tabelle.csv");
    WriteTextFile(name, lines.join("\n"), encoding);
    return name;
  }
  static QList<std::pair<QString, QString>> Wahl(const char *aktion, const char *ident)
  {
    return {{"Action", aktion}, {"IdentField", ident}, {"ClubNew", "0"}, {"UseArchive", "0"}};
  }
  QPointer<TBaseReportForm> Alles(const QString &datei)
  {
    return Import("TZRRptMldImportForm", 2010015, datei, Wahl("0", "StartNr"), "Meldungen: 60");
  }
};

TEST_F(LaufTest, AnySpreadsheetGivesTheSame)
{
  Aendern("Teiln", 1, {{"Name", "Mo;s,er \"M\""}, {"Text1", "a\tb"}});
  const QString datei = Export("TZRRptMldMeldungenKategorienForm", 2010004);
  const auto vorher = Inhalt();
  const struct {
    QChar Delimiter;
    quint8 Index;
    TEncoding Encoding;
  } cases[] = {{';', 1, TEncoding::Utf8},    {',', 2, TEncoding::Utf8Bom}, {'\t', 0, TEncoding::Utf16LE},
               {';', 1, TEncoding::Utf16BE}, {',', 2, TEncoding::Ansi},    {'\t', 0, TEncoding::Ansi}};
  for (const auto &[delimiter, index, encoding] : cases) {
    AppCfg->CSVDelimiter = 1;
    const QString tabelle = Speichern(datei, delimiter, encoding);
    AppCfg->CSVDelimiter = index;
    Aendern("Teiln", 2, {{"Name", "verschrieben"}});
    const auto list = Import("TZRRptMldImportForm", 2010015, tabelle, Wahl("3", "StartNr"));
    EXPECT_EQ(ListText(list, {fidMeldung}), "") << index << int(encoding);
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Unterschied(vorher), "") << index << int(encoding);
  }
}

TEST_F(LaufTest, AFileThatIsCutOffChangesNobody)
{
  const QByteArray ganz = ReadTextFile(Export("TZRRptMldMeldungenKategorienForm", 2010004)).toUtf8();
  const auto vorher = Inhalt();
  for (const auto &[form, id] : {std::pair("TZRRptMldImportForm", 2010015), {"TZRRptImportTeilnehmerForm", 7040001}}) {
    const auto list = Import(form, id, Datei("halb.csv", ganz.chopped(60)), Wahl("3", "StartNr"));
    EXPECT_TRUE(LogText(list).contains("Die Datei endet mitten in einer Zeile.")) << LogText(list);
    EXPECT_TRUE(CloseWindow(list));
    EXPECT_EQ(Unterschied(vorher), "");
  }
}

TEST_F(LaufTest, CancelAndAFullDiskTakeEverythingBack)
{
  const QString datei = Export("TZRRptMldMeldungenKategorienForm", 2010004);
  const auto vorher = Inhalt();
  auto cancel = PressCancel();
  auto list = Alles(datei);
  cancel.reset();
  EXPECT_TRUE(LogText(list).contains("Es wurde nichts veraendert")) << LogText(list);
  EXPECT_TRUE(CloseWindow(list));
  EXPECT_EQ(Unterschied(vorher), "");

  std::optional<TFullDisk> full;
  QTimer::singleShot(0, [&] { full.emplace(); });
  list = Alles(datei);
  full.reset();
  EXPECT_TRUE(LogText(list).contains("Es wurde nichts veraendert")) << LogText(list);
  EXPECT_EQ(Unterschied(vorher), "");
}

namespace {
const TProcessStep Getoetet("Import", [](const QStringList &arguments) {
  struct TZweiter : TAppTest { // with folders of its own
    void TestBody() override {}
  } computer;
  struct TGetoetet : TMeldungenImport {
    using TMeldungenImport::TMeldungenImport;
    void AfterImport() override { std::raise(SIGKILL); } // everything is stored, and nothing for good
  };
  const TTolvaAppCfg cfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  TImportHandler handler("Import.ini");
  handler.CSVFilename = arguments[1];
  TVNReportWriter writer;
  TImportProtokoll protokoll(writer);
  TGetoetet import(*WKDaten, handler, protokoll);
  TWartebox box(nullptr, "");
  return int(RunImport(import, box));
});
} // namespace

TEST_F(LaufTest, AKilledImportLeavesTheOldData)
{
  const QString datei = Export("TZRRptMldMeldungenKategorienForm", 2010004);
  const auto vorher = Inhalt();
  const auto process = TProcessStep::Start("Import", {WKDaten->aktWKVerz, datei});
  EXPECT_TRUE(process->waitForFinished(-1));
  EXPECT_EQ(process->exitStatus(), QProcess::CrashExit);
  EXPECT_EQ(Unterschied(vorher), "");
}

namespace {
constexpr int Karten = 60;

// Another laptop stores a read-out every few milliseconds, until it is told to stop.
const TProcessStep Ziel("Ziel", [](const QStringList &arguments) {
  TTable chips(arguments[0], "Chip1");
  chips.Open();
  for (int nr = 1; nr <= Karten; ++nr) {
    chips.Append();
    chips.Set("IdNr", 1000 + nr);
    chips.Post();
    if (nr == 1) {
      puts("da");
      fflush(stdout);
    }
    QThread::msleep(5);
  }
  return int(getchar() < 0);
});
} // namespace

TEST_F(LaufTest, CardNumbersComeInWhileAnotherLaptopReadsCards)
{
  Aendern("Teiln", 1, {{"IOFIdNr", "I1"}});
  Aendern("Teiln", 2, {{"IOFIdNr", "I2"}});
  const int vorher = Anzahl("Chip1");
  const auto ziel = TProcessStep::Start("Ziel", {WKDaten->aktWKVerz});
  ASSERT_TRUE(ziel->waitForReadyRead(-1));

  Script.Expect("Wissen Sie genau", Ja).Expect("exclusiver Zugriff");
  const auto refused = OpenList("TZRRptImportKategorienForm", 7020001);
  EXPECT_TRUE(!refused || !refused->isVisible());
  const auto list =
      Import("TZRRptMldImportChipnrForm", 2220001,
             Datei("c.csv", "Tolva0031_V12;\n;I1;;Moser;Emil;111;222\n;i2;;;;333;\n;I9;;;;444;\n;;;;;5;6\n"),
             {{"IdentField", "IOFIdNr"}});
  EXPECT_EQ(ListText(list, {fidMeldung}), "Kein Zusatz-Chip angegeben\n* IOF-Id fehlt");
  ziel->write("\n");
  EXPECT_TRUE(ziel->waitForFinished(-1));
  EXPECT_EQ(ziel->exitCode(), 0);
  EXPECT_EQ(Anzahl("Chip1"), vorher + Karten);
  EXPECT_EQ(Wert("Teiln", 1, "ChipNr1").toString() + Wert("Teiln", 1, "ChipNrBck1").toString(), "111222");
  EXPECT_EQ(Wert("Teiln", 2, "ChipNr1"), 333);

  AppCfg->AppId = 0; // as the main window that has this import
  const auto meldungen = OpenList("TZRRptMldMeldungenTeilnehmerForm", 2010005);
  const QString datei = JoinPath(Folder("Import"), "chips.csv");
  meldungen->ReportWriter.CSVFilename = datei;
  meldungen->Ausgabe[agExport].ShowDialog = false;
  Click(meldungen->miExport);
  EXPECT_FALSE(QFile::exists(datei)) << "it opens a menu";
  Click(Control<QWidget>(*meldungen, "miExportBckChips"));
  EXPECT_TRUE(ReadTextFile(datei).contains(
      QRegularExpression("^Tolva0031_V12;.*\r\n;I1;.*;111;222;\r\n", QRegularExpression::DotMatchesEverythingOption)))
      << ReadTextFile(datei).left(400);
  EXPECT_TRUE(CloseWindow(meldungen));
}

TEST_F(LaufTest, RankingsReachThoseWhoAreHere)
{
  Aendern("Teiln", 1, {{"IOFIdNr", "I1"}, {"DBIdNr", "D1"}});
  auto list = Import("TZRRptMldImportRanglisteForm", 2060001,
                     Datei("r.csv", "IOF ID,First,Last,x,Pos,Points\nI1,Emil,Moser,AUT,12345,98.5\nI7,A,B,C,1,2\n"));
  EXPECT_EQ(ListText(list, {fidMeldung}), "OK");
  EXPECT_EQ(Wert("Teiln", 1, "RangIOF"), 12345);
  EXPECT_EQ(Wert("Teiln", 1, "RangPunkteIOF"), 98.5);
  EXPECT_TRUE(CloseWindow(list));
  list =
      Import("TZRRptMldImportRanglisteForm", 2060001,
             Datei("r.xml", "<RankList><Name>x</Name><Competitor><Person><PersonName><Family>M</Family><Given>E</Given>"
                            "</PersonName><PersonId>D1</PersonId></Person><Rank><Name>Cup</Name><RankPosition>7"
                            "</RankPosition><RankValue>55</RankValue></Rank><Rank><Name>Swedish Vacancy List</Name>"
                            "<RankPosition>1</RankPosition></Rank></Competitor></RankList>"));
  EXPECT_EQ(Wert("Teiln", 1, "Rang").toString() + Wert("Teiln", 1, "RangPunkte").toString(), "755");
}

TEST_F(LaufTest, ReadsTheFinnishFile)
{
  const auto list =
      Import("TZRRptMldImportFinForm", 2180001,
             Datei("f.csv", "Kopf\n===\nH19,F1,Berg Mann Olli,OK Testi,4712,85,0,\n"
                            "D19,F2,Aino,OK Testi,0,90,0,7.5\nX,F3,A,B,1,2,0,\n===\nH19,F9,Ende,x,1,1,0,\n"),
             Wahl("3", "DBIdNr"));
  EXPECT_TRUE(ListText(list, {fidMeldung}).startsWith("Kategorie unbekannt")) << ListText(list, {fidMeldung});
  EXPECT_EQ(Anzahl("Teiln"), 62);
  EXPECT_EQ(Wert("Teiln", 61, "Name").toString() + Wert("Teiln", 61, "ChipNr1").toString(), "Berg Mann4712");
  EXPECT_TRUE(Wert("Teiln", 62, "MietChip").toBool());
  EXPECT_EQ(Wert("Teiln", 61, "ClubNr"), Wert("Teiln", 62, "ClubNr"));
}

TEST_F(LaufTest, TheDialogTakesOnlyAFileOfItsKindAndItsChoicesReachTheImport)
{
  const QString datei = Export("TZRRptMldMeldungenKategorienForm", 2010004);
  const QString fremd = Datei("fremd.csv", "Tolva0003_V12;\n;1;H21\n");
  ASSERT_TRUE(QFile::copy(datei, JoinPath(AppCfg->aktDatenVerz, "Liste.csv"))); // in the folder that is offered
  const auto vorher = Inhalt();
  OnNextDialog([&](QWidget &dialog) {
    const auto fehler = [&](const QString &name) {
      auto *feld = Control<QLineEdit>(dialog, "fld_Dateiname");
      feld->setFocus();
      feld->selectAll();
      PressKey(Qt::Key_Delete);
      TypeText(name);
      Click(Control<QWidget>(dialog, "btn_OK"));
      QString text;
      for (const auto *mark : dialog.findChildren<TVNFehlerHintPanel *>())
        text += mark->isVisible() ? mark->text() : QString();
      return text;
    };
    EXPECT_EQ(fehler(""), "Eingabe fehlt");
    EXPECT_EQ(fehler(Folder("Import")), "Geben Sie bitte einen Dateinamen an!");
    EXPECT_EQ(fehler("/gibt/es/nicht.csv"), "Ordner nicht gefunden");
    EXPECT_EQ(fehler(fremd + "x"), "Datei nicht gefunden");
    Script.Expect("Falsches Format der Import-Datei");
    EXPECT_EQ(fehler(fremd), "");
    for (const char *wahl : {"rb_TeilnAddUpdate", "rb_IdentStartNr", "rb_ClubUse"})
      Click(Control<QWidget>(dialog, wahl));
    EXPECT_EQ(fehler("\"Liste.csv\""), "");
  });
  ASSERT_EQ(CreateDlgByName("TZRMldImportForm", nullptr, "002010015")->ShowModal(), mrOk);
  Script.Expect("Wissen Sie genau", Ja);
  const auto list = OpenList("TZRRptMldImportForm", 2010015);
  EXPECT_TRUE(
      LogText(list).contains("Teilnehmers: Hinzufuegen und aendern\nTeilnehmer identifizieren mit: Startnummer"))
      << LogText(list);
  EXPECT_EQ(Unterschied(vorher), "");
}

TEST_F(LaufTest, AHeaderInAnotherLanguageHasItsColumnsInTheirPlaces)
{
  TMLTranslator translator(nullptr);
  const auto headers = [&](int language) {
    translator.SetLanguage(language);
    return QStringList{LoadExportCSVLabelTeilnTag(), LoadExportCSVLabelTeilnGesamt(), LoadExportCSVLabelKat(),
                       LoadExportCSVLabelBahn(),     LoadExportCSVLabelClub(true),    LoadExportCSVLabelArTeiln(),
                       LoadExportCSVLabelArKat()};
  };
  ASSERT_NE(headers(1), headers(3));
  for (const int von : {1, 2, 3})
    for (const int nach : {1, 2, 3}) {
      const QStringList datei = headers(von), unsere = headers(nach);
      for (int i = 0; i < datei.size(); ++i)
        try {
          CheckSpalten("X;" + datei[i], unsere[i]);
        } catch (const EImportFehler &fehler) {
          ADD_FAILURE() << von << "->" << nach << " " << i << " " << QString(fehler.Meldung) << "\n"
                        << datei[i] << "\n"
                        << unsere[i];
        }
    }
}
