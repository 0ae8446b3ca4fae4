#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/export/OLExport.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/settings/FormIni.h"
#include "kit/GridKit.h"
#include "kit/ListKit.h"
#include "kit/PdfKit.h"
#include "kit/ServerKit.h"
#include "kit/WKTest.h"
#include "platform/files/IniFile.h"
#include "platform/tables/Folder.h"
#include "reports/list/TeilnReportForm.h"

#include <QTcpServer>
#include <QTcpSocket>

// Entries by group, in layouts of the result lists.
class TProbeListForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::SwitchListe;
  using TTeilnReportForm::TTeilnReportForm;
  using TTeilnReportForm::UseLogWindow;
  static inline const TGruppierung *Gruppierung = nullptr;
  std::function<void(int key)> OnLoadRecord = [](int) {};
  bool AreTablesOpen() const { return TeilnDB.Active(); }

protected:
  void InitReport() override
  {
    TTeilnReportForm::InitReport();
    UseListen({{5500011, "Probe", "", 0, 5500900}, {5500012, "Probe gross", "", 0, 5500901}});
    UseGruppierung(*Gruppierung);
    SetSubIndexes({{"Eingabereihenfolge", ""}, {"Name", "Name"}});
    UseXMLExport("StartList", "ClassStart");
  }
  void LoadRecord(int key) override
  {
    OnLoadRecord(key);
    Kopf().Set(fidBahn, AuswahlKey.toString() + AnzahlText(TeilnDerGruppe().size())).Write(key);
    for (const int idNr : TeilnDerGruppe())
      if (TeilnDB.Locate("IdNr", idNr))
        Zeile(1).Add(TeilnFelder(Quelle(), FormEtappe)).Set(fidZeit, UhrzeitText(ZeitMinute)).Write(idNr);
  }
  void LoadLabelPrint(int idNr) override { LoadLabelTeiln(*LabelPrintout, idNr, FormEtappe, Quelle()); }
  QString LoadExportCSVLabel() override { return "Nr"; }
  QString LoadExportCSVLine(int idNr) override { return QString::number(idNr) + "ä"; }
  QString LoadExportXMLGroup(int katNr) override { return LoadExportXMLV3KatExt(katNr, FormEtappe, KatDB); }
  QString LoadExportXMLLine(int idNr) override { return LoadExportXMLV3TeilnTag(idNr, FormEtappe, Quelle(), BahnenDB); }
};

namespace {

const TProcessStep AddClass("AddClass", [](const QStringList &arguments) {
  TTable kat(arguments[0], "Kat");
  kat.Open();
  kat.Append();
  kat.Set("KatNr", 3);
  kat.Set("KatKurz", "Neu");
  kat.Post();
  return 0;
});

class ListWindowTest : public TWKTest, protected TLoopbackServer
{
protected:
  void SetUp() override
  {
    TWKTest::SetUp();
    const int he = Kat("HE", {{"KatTyp1", 1}}), de = Kat("DE", {{"KatTyp1", 2}});
    const int berg = Club("Berg", "OLV", {{"Nat", "SUI"}}), tal = Club("Tal", "OLG", {{"Nat", "sui"}});
    Teiln("Otto Moser", he, berg);
    Teiln("Karl Adler", he, tal);
    Teiln("Anna Berger", de, berg);
    Teiln("Nicht Gemeldet", de, berg, {{"MldKen1", false}});
    TProbeListForm::Gruppierung = &NachKategorien;
  }
  void Open() { List = OpenWindow<TProbeListForm>(); }
  void Reopen()
  {
    ASSERT_TRUE(CloseWindow(List));
    Open();
  }
  QString Groups() const { return ListText(List, {fidBahn}, TZeile::Kopf); }
  void Press(const char *name) { Click(Control<QWidget>(*List, name)); }
  static void EnterFile(QWidget &dialog, const QString &name)
  {
    Control<TVNTextEdit>(dialog, "fld_Dateiname")->setText(name);
    Click(Control<QWidget>(dialog, "btn_OK"));
  }
  static QString ExportLibrary() { return JoinPath(qApp->applicationDirPath(), "libexport_library.so"); }

  QPointer<TProbeListForm> List;
};

TEST_F(ListWindowTest, AsksBeforeAFileThatWasFilledInIsReplaced)
{
  const QString file = JoinPath(Folder("Out"), "Liste.csv");
  const auto exportiere = [&] {
    OnNextDialog([&](QWidget &dialog) { EnterFile(dialog, file); });
    Press("miExport");
  };
  Open();
  exportiere();
  exportiere(); // as it was written
  WriteFileAtomic(file, "Nr\r\n1;20,00\r\n");
  Script.Expect("gibt es schon", mrNo);
  exportiere();
  EXPECT_TRUE(ReadTextFile(file).contains("20,00"));
}

TEST_F(ListWindowTest, OpensAgainWithSelectionOrderAndFormats)
{
  Open();
  EXPECT_EQ(ListText(List, {fidName, fidZeit}), "Otto Moser 10:01:00\nKarl Adler 10:01:00\nAnna Berger 10:01:00");
  ClickCell(List->tvReportAuswahl, 1, "KatKurz");
  EXPECT_EQ(List->spAuswahl->Caption(), "Auswahl  1/2");
  List->fld_RptSubIndex->setCurrentIndex(1);
  List->fld_NameLayout->SetNameLayout(2);
  List->fld_ZeitAbs->SetWKZeitAbs(false);
  List->fld_ZoomFaktor->SetValue(120);
  List->spAuswahl->SetOpenedSize(300);
  Reopen();
  EXPECT_EQ(ListText(List, {fidName, fidZeit}), "Adler, Karl 1:00\nMoser, Otto 1:00");
  EXPECT_EQ(List->ReportWriter.ZoomFaktor, 120);
  EXPECT_EQ(List->spAuswahl->height(), 300);

  ASSERT_TRUE(CloseWindow(List));
  TIniFile(GetReportIniName("005500011")).WriteInteger("ProbeListForm", "SubIndex", 7);
  Open();
  EXPECT_EQ(List->fld_RptSubIndex->currentIndex(), 0);
}

TEST_F(ListWindowTest, AChoiceHoldsForItsEvent)
{
  Open();
  List->spAuswahl->SetSelections("2");
  Reopen();
  EXPECT_EQ(Groups(), "2  (1)");
  ASSERT_TRUE(CloseWindow(List));
  TTolvaWKDaten().CreateNeuenWK(Folder("Naechster"), 1);
  WKDaten = OpenWKDaten<TTolvaWKDaten>(Folder("Naechster"));
  for (const char *kat : {"HE", "DE"})
    Kat(kat);
  Open();
  EXPECT_EQ(Groups(), "1  (0)\n2  (0)");
}

TEST_F(ListWindowTest, ARefreshBringsWhatAnotherProcessAddedUnlessTheUserChose)
{
  Open();
  ASSERT_TRUE(TProcessStep::Start("AddClass", {EventFolder()})->waitForFinished(-1));
  PressKey(Qt::Key_F5);
  EXPECT_EQ(Groups(), "1  (2)\n2  (1)\n3  (0)");
  SelectAndRefresh(List, "2;77");
  Kat("Noch eine");
  Press("miRefresh");
  EXPECT_EQ(Groups(), "2  (1)");
}

TEST_F(ListWindowTest, SelectsAllNoneAndByClassType)
{
  TTable katTyp = WKDaten->CreateWKTable("KatTyp");
  OpenDBTable(katTyp);
  WKDaten->InitKatTypDB(katTyp);
  Open();
  Press("btn_Alles");
  EXPECT_EQ(List->spAuswahl->fld_Anz->text(), "0/2");
  TVNCheckCombobox *types = List->spAuswahl->fld_KatTyp;
  types->SetChecked(0, false);
  types->SetChecked(2, true);
  emit types->CloseUp();
  EXPECT_EQ(List->spAuswahl->GetSelections(), "2;");
  Press("btn_Alles");
  EXPECT_EQ(List->spAuswahl->fld_Anz->text(), "2/2");
}

TEST_F(ListWindowTest, GroupsByClubNationAndCourse)
{
  Aendern("Kat", 1, {{"BahnNr1", Bahn("Lang", QList<int>(70, 31))}, {"BahnIndividuell1", true}});
  Aendern("Teiln", 1, {{"BahnNr1", Bahn("Kurz", {31})}});
  const std::pair<const TGruppierung *, const char *> cases[] = {{&NachVereinen, "1  (2)\n2  (1)"},
                                                                 {&NachNationen, "SUI  (3)"},
                                                                 {&NachBahnen, "1  (2)\n2  (0)"},
                                                                 {&NachEigenenBahnen, "1  (0)\n2  (1)"}};
  for (const auto &[gruppierung, groups] : cases) {
    TProbeListForm::Gruppierung = gruppierung;
    Open();
    EXPECT_EQ(Groups(), groups);
    CloseWindow(List);
  }
}

TEST_F(ListWindowTest, TheSelectionOfEntriesShowsTextsAndOffersATeamOnce)
{
  Team("Duo", 1, {1, 2});
  TAuswahlPanel panel;
  panel.Define(TeilnAuswahl());
  panel.Open(WKDaten.get(), 1);
  EXPECT_EQ(ShownTexts(panel.tvReportAuswahl, "Name"), "Berger Gemeldet Moser");
  EXPECT_EQ(panel.tvReportAuswahl->Text(2, "ClubNr") + panel.tvReportAuswahl->Text(2, "TeamIdNr"), "Berg, OLVDuo");
}

TEST_F(ListWindowTest, ABuildThatFailsKeepsItsLinesAndSaysSo)
{
  Open();
  List->OnLoadRecord = [this](int katNr) {
    EXPECT_FALSE(List->close());
    EXPECT_FALSE(List->DoRefresh() || List->RunOutput(agPdf));
    if (katNr == 2)
      throw EDatabaseError("kaputt");
  };
  Script.Expect("kaputt");
  EXPECT_FALSE(List->DoRefresh());
  EXPECT_EQ(Groups(), "1  (2)");
  EXPECT_EQ(LogText(List), "*** Datenbank-Fehler: Bericht konnte nicht vollstaendig erzeugt werden");
  EXPECT_FALSE(List->AreTablesOpen());
  EXPECT_TRUE(List->miRefresh->isEnabled());
}

TEST_F(ListWindowTest, ALongBuildCanBeCancelled)
{
  Kat("Dritte");
  Open();
  List->OnLoadRecord = [this](int) {
    if (auto *box = List->findChild<TWartebox *>())
      Click(Control<QWidget>(*box, "btn_Cancel"));
    else
      QTest::qSleep(450);
  };
  EXPECT_FALSE(List->DoRefresh());
  EXPECT_FALSE(Groups().contains("3  (0)"));
  EXPECT_TRUE(LogText(List).startsWith("*** Abbruch"));
  EXPECT_FALSE(List->findChild<TWartebox *>());
}

TEST_F(ListWindowTest, AVeryLongListAsksFirst)
{
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  TBatch batch(EventFolder());
  for (int idNr = teiln.RecordCount() + 1; idNr <= 10000; ++idNr) {
    teiln.Append();
    teiln.Set("IdNr", idNr);
    teiln.Post();
  }
  batch.Commit();
  Script.Expect("sehr langer Bericht", mrYes);
  Open();
  EXPECT_EQ(Groups(), "");
  List->spAuswahl->SetSelections("2");
  Reopen();
  EXPECT_EQ(Groups(), "2  (1)");
}

TEST_F(ListWindowTest, ALogAppendsAndIsNotRunAgainForAnotherLayout)
{
  Open();
  List->UseLogWindow();
  Press("miRefresh");
  Script.Expect("darf nicht geloescht");
  Press("miDeleteLayout");
  EXPECT_EQ(Groups(), "1  (2)\n2  (1)\n1  (2)\n2  (1)");

  const qsizetype lines = List->ReportWriter.ZeilenListe.size();
  for (int i = 0; i < 2000; ++i)
    List->ReportWriter.WriteLog("Zeile");
  EXPECT_EQ(List->ReportWriter.ZeilenListe.size(), lines + 2000) << "the beginning of a day's protocol is lost";
}

TEST_F(ListWindowTest, AddsChoosesDeletesAndResetsLayouts)
{
  Open();
  Press("miAddLayout");
  Reopen();
  auto *names = Control<TVNCombobox>(*List, "fld_LayoutNamen");
  EXPECT_EQ(names->currentText(), "Neues Layout 1");
  Script.Expect("wirklich loeschen", mrNo).Expect("wirklich loeschen", mrYes);
  Press("miDeleteLayout");
  EXPECT_EQ(names->count(), 2);
  Press("miDeleteLayout");
  EXPECT_EQ(names->count(), 1);

  Press("miAddLayout");
  names->setCurrentIndex(0);
  List->ReportWriter.DeleteLayout(1); // as another window would
  Script.Expect("Layout wurde nicht gefunden");
  names->setCurrentIndex(1);
  EXPECT_EQ(List->ReportWriter.aktLAyoutId, 0);

  Press("miAddLabelLayout");
  Script.Expect("Alle Etiketten-Layouts", mrYes).Expect(".bak");
  Press("miResetLabelToDefault");
  EXPECT_EQ(Control<TVNCombobox>(*List, "fld_LabelLayoutNamen")->count(), 1);
}

TEST_F(ListWindowTest, LinesThatAreNotBuiltAgainKeepTheirTextsInAnotherLayout)
{
  Open();
  TVNReportWriter other;
  other.SetReportId(List->ReportWriter.ReportId);
  other.ReadFromFile();
  for (TRptLabelListe &columns : other.RptLabelListe) {
    const TRptLabelListe original = columns;
    columns.Clear();
    for (int i = original.Count() - 1; i >= 0; --i)
      columns.Add(original[i]);
  }
  other.AddNewLayout();
  Press("miAddLayout"); // now its names are known here
  List->UseLogWindow();
  List->ReportWriter.WriteLog("Protokoll");
  const auto texts = [this] { return ListText(List, {fidName, fidZeit}) + Groups() + LogText(List); };
  const QString before = texts();
  for (const int layout : {1, 0}) {
    Control<TVNCombobox>(*List, "fld_LayoutNamen")->setCurrentIndex(layout);
    EXPECT_EQ(List->ReportWriter.aktLAyoutId, layout);
    EXPECT_EQ(texts(), before);
  }
}

TEST_F(ListWindowTest, MendsAndUpdatesTheUsersLayoutFile)
{
  Open();
  const QString file = List->ReportWriter.GetLayoutFileName();
  ASSERT_TRUE(CloseWindow(List));
  TIniFile(file).WriteString("General", "Ver", "V110");
  Script.Expect("Falsche Version des Berichts-Layouts").Expect(".bak");
  Open();
  ASSERT_TRUE(CloseWindow(List));
  TIniFile(file).WriteString("General", "RelDate", "20200101");
  Script.Expect("layout_New1");
  Open();
  EXPECT_EQ(Control<TVNCombobox>(*List, "fld_LayoutNamen")->count(), 2);
  Reopen(); // says nothing more
}

TEST_F(ListWindowTest, AnotherVariantComesWithTheNextBuild)
{
  Open();
  const int labelFields = List->LabelLayout.DefListe.size();
  List->SwitchListe(5500012);
  EXPECT_EQ(List->ReportWriter.ReportId, 5500011);
  Press("miRefresh");
  EXPECT_EQ(List->ReportWriter.ReportId, 5500012);
  EXPECT_EQ(List->LabelLayout.ReportId, 5500901);
  EXPECT_EQ(List->LabelLayout.DefListe.size(), labelFields);
  EXPECT_EQ(List->windowTitle(), "Probe gross");
}

TEST_F(ListWindowTest, PublishesExportsAndPrintsLabelsThroughTheirDialogs)
{
  Open();
  const QString name = JoinPath(Folder("Out"), "liste");
  OnNextDialog([&](QWidget &dialog) {
    TakePicture(dialog, "Publish");
    EnterFile(dialog, "/nirgends/liste");
    EXPECT_TRUE(dialog.isVisible());
    EnterFile(dialog, name + ".htm");
  });
  Press("miPublish");
  EXPECT_TRUE(ReadTextFile(name + ".htm.html").contains("Anna Berger"));
  OnNextDialog([](QWidget &dialog) { EnterFile(dialog, "neu"); });
  Press("miPublish");
  EXPECT_TRUE(QFile::exists(JoinPath(Folder("Out"), "neu.html"))) << "in the folder that the dialog showed";

  OnNextDialog([&](QWidget &dialog) {
    Control<TVNCheckbox>(dialog, "fld_ExportToDLL")->setChecked(true);
    TakePicture(dialog, "Export");
    EnterFile(dialog, name);
    EXPECT_TRUE(dialog.isVisible()) << "there is no such library";
    Control<TVNTextEdit>(dialog, "fld_ExportDLLFilename")->setText(ExportLibrary().chopped(3));
    EnterFile(dialog, name);
  });
  Press("miExport");
  EXPECT_EQ(ReadFileBytes(name + ".csv"), "Nr\r\n1\xE4\r\n2\xE4\r\n3\xE4\r\n");
  EXPECT_TRUE(QFile::exists(name + ".csv.seen"));

  UseFilePrinters(Folder("Jobs"), {"Test"});
  OnNextDialog([&](QWidget &dialog) {
    Control<TVNSpinEdit>(dialog, "fld_AnzSpalten")->SetValue(0);
    Control<TVNSpinEdit>(dialog, "fld_AnzReihen")->SetValue(2);
    Control<TVNSpinEdit>(dialog, "fld_DrLRand")->SetValue(10);
    EXPECT_EQ(Control<QLabel>(dialog, "fld_LabelSize")->text(), "196 x 145 mm_Millimeter");
    TakePicture(dialog, "LabelPrint");
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  Press("miLabel");
  const QString job = QDir(Folder("Jobs")).entryInfoList({"*.pdf"}).value(0).filePath();
  EXPECT_EQ(PdfPages(job).size(), 2);
  EXPECT_NEAR(PdfWord(job, "Otto").left(), 100 + 180, 5);

  OnNextDialog([&](QWidget &dialog) { Control<TVNCheckbox>(dialog, "fld_ExportToWeb")->setChecked(true); });
  EXPECT_FALSE(List->RunOutput(agExport));
  EXPECT_FALSE(List->ReportWriter.ExportToWeb);
  Reopen();
  EXPECT_EQ(List->ReportWriter.CSVFilename, name + ".csv");
}

TEST_F(ListWindowTest, ALayoutFromElsewhereBringsNoLibraryAlong)
{
  Open();
  List->ReportWriter.ExportToDLL = true;
  List->ReportWriter.SaveExportSettings();
  TIniFile layout(List->ReportWriter.GetLayoutFileName());
  layout.WriteString("Files", "ExportDLL", ExportLibrary());
  layout.Save();
  Reopen();
  EXPECT_TRUE(List->ReportWriter.ExportToDLL);
  Script.Expect("keine DLL fuer Exporte ausgewaehlt");
  WriteOutput(List, TOutput::CSV, Folder("Out"));
  EXPECT_EQ(QDir(Folder("Out")).entryList({"*.seen"}), QStringList());

  WKDaten.reset();
  EXPECT_EQ(KatTypAuswahl().SchnellNamen(), QStringList()); // as in a window that outlives its event
}

TEST_F(ListWindowTest, XMLIsValidWithTeamsAndSingleRunnersMixed)
{
  Team("Duo", 1, {1, Teiln("Zweiter Mann", 1, 1)});
  Open();
  const QString file = WriteOutput(List, TOutput::XML, Folder("Out"));
  EXPECT_EQ(IOFSchemaErrors(file), "");
  QString xml = ReadTextFile(file);
  EXPECT_EQ(xml.count("</ClassStart>"), 2);
  EXPECT_EQ(xml.count("<TeamStart>"), 1);
  WriteTextFile(file, xml.replace("ClassStart", "ClassResult"), TEncoding::Utf8);
  EXPECT_NE(IOFSchemaErrors(file), "");
}

TEST_F(ListWindowTest, AFailedOutputSaysSoAndNothingOldGoesOn)
{
  QTcpServer server;
  ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
  int uploads = 0;
  QObject::connect(&server, &QTcpServer::newConnection, [&] {
    ++uploads;
    server.nextPendingConnection()->close();
  });
  Open();
  TVNReportWriter &writer = List->ReportWriter;
  const QString folder = Folder("Out");
  const QList<TOutput> outputs = {TOutput::Pdf, TOutput::HTML, TOutput::Text, TOutput::CSV, TOutput::XML};
  for (const TOutput output : outputs)
    EXPECT_NE(WriteOutput(List, output, folder), "");
  writer.PdfHost.Servername = "127.0.0.1:" + QString::number(server.serverPort());
  writer.PublishHost = writer.ExportHost = writer.PdfHost;
  writer.PdfToWeb = writer.PublishToWeb = writer.ExportToWeb = writer.ExportToDLL = true;
  AppCfg->ExportDLL = ExportLibrary();

  for (const TOutput output : outputs) {
    Script.Expect("Datei konnte nicht").Expect(output < TOutput::CSV ? "nicht gespeichert" : "Laufwerk nicht bereit");
    EXPECT_EQ(WriteOutput(List, output, folder + "/weg"), "");
    const TFullDisk full;
    EXPECT_EQ(WriteOutput(List, output, folder), "");
  }
  for (const TOutput output : {TOutput::Print, TOutput::Labels}) {
    Script.Expect("Fehler beim Zugriff auf den Drucker");
    EXPECT_EQ(WriteOutput(List, output, folder + "/weg"), "");
  }
  EXPECT_TRUE(std::ranges::none_of(List->Ausgabe, &TAusgabe::LastOK));
  EXPECT_EQ(uploads, 0);
  EXPECT_EQ(QDir(folder).entryList({"*.seen"}), QStringList());

  Script.Expect(""); // the server hangs up
  EXPECT_EQ(WriteOutput(List, TOutput::Pdf, folder), "");
  EXPECT_GT(uploads, 0);
}

TEST_F(ListWindowTest, UploadsWhatItJustWroteAndRemembersTheTargetWithoutItsPassword)
{
  const QString server = StartServer({"ftp", Folder("Site")});
  Open();
  QTimer user; // a box that shows the progress comes between the two dialogs
  user.callOnTimeout([&] {
    const QWidget *target = QApplication::activeModalWidget();
    if (!target || !target->findChild<QWidget *>("fld_ServerName"))
      return;
    user.stop();
    Control<QLineEdit>(*target, "fld_ServerName")->setText(server);
    Control<QLineEdit>(*target, "fld_HostDirname")->setText("/");
    Control<QLineEdit>(*target, "fld_UserName")->setText("olv");
    Control<QLineEdit>(*target, "fld_Password")->setText("geheim");
    Click(Control<QWidget>(*target, "btn_OK"));
  });
  user.start(1);
  OnNextDialog([&](QWidget &dialog) {
    Control<TVNCheckbox>(dialog, "fld_PublishToWeb")->setChecked(true);
    Control<TVNCheckbox>(dialog, "fld_SeitenTrennen")->setChecked(true);
    EnterFile(dialog, JoinPath(Folder("Out"), "liste"));
  });
  ASSERT_TRUE(List->RunOutput(agPublish));
  const auto files = [this](const char *folder) { return QDir(Folder(folder)).entryList(QDir::Files).join(' '); };
  EXPECT_EQ(files("Site"), "liste.css liste.html liste_0001.html liste_0002.html");
  EXPECT_FALSE(ReadFileBytes(List->ReportWriter.GetLayoutFileName()).contains("geheim"));

  Teiln("Neu Dabei", 2, 1);
  Reopen();
  List->Ausgabe[agPublish].ShowDialog = false;
  ASSERT_TRUE(List->RunOutput(agPublish));
  EXPECT_TRUE(ReadFileBytes(JoinPath(Folder("Site"), "liste_0002.html")).contains("Neu Dabei"));

  TVNReportWriter &writer = List->ReportWriter;
  writer.PdfHost = writer.ExportHost = writer.PublishHost;
  writer.PdfToWeb = writer.ExportToWeb = true;
  for (const TOutput output : {TOutput::Pdf, TOutput::CSV}) {
    const QString file = WriteOutput(List, output, Folder("Out"));
    EXPECT_EQ(ReadFileBytes(JoinPath(Folder("Site"), QFileInfo(file).fileName())), ReadFileBytes(file));
  }
}

TEST_F(ListWindowTest, AnAutomaticReportAsksOnceAndThenKeepsItsFailuresToItself)
{
  Open();
  List->IsAutoReport = true;
  OnNextDialog([&](QWidget &dialog) { EnterFile(dialog, JoinPath(Folder("Out"), "liste")); });
  EXPECT_TRUE(List->RunOutput(agPdf));
  EXPECT_TRUE(List->RunOutput(agPdf));
  QDir(Folder("Out")).removeRecursively();
  EXPECT_FALSE(List->RunOutput(agPdf));
  EXPECT_TRUE(List->LastMessage.contains("liste.pdf")) << List->LastMessage;

  List->OnLoadRecord = [](int) {
    QTimer::singleShot(0, [] { MeldungDlg(nullptr, "", "anderes Fenster"); });
    QTest::qWait(5);
    throw EDatabaseError("kaputt");
  };
  Script.Expect("anderes Fenster");
  EXPECT_FALSE(List->DoRefresh());
  EXPECT_EQ(List->LastMessage, "kaputt");
}

TEST_F(ListWindowTest, EMailFilesCarryTheNumberOfTheirClub)
{
  TProbeListForm::Gruppierung = &NachVereinen;
  Open();
  for (const TEMailTyp typ : {emHTML, emPdf, emLabelPdf}) {
    OnNextDialog([&](QWidget &dialog) { EnterFile(dialog, JoinPath(Folder(), "m")); });
    ASSERT_TRUE(List->CreateEMailFiles(typ));
    QList<int> clubs;
    for (const TUploadFile &file : List->ReportWriter.UploadFiles + List->LabelLayout.UploadFiles)
      if (file.IdNr != IdNrNone)
        clubs += file.IdNr;
    EXPECT_EQ(clubs, QList<int>({1, 2})) << typ;
  }
  EXPECT_FALSE(List->ReportWriter.HTMLCSSinSeiten);
  OnNextDialog([](QWidget &) {});
  EXPECT_FALSE(List->CreateEMailFiles(emPdf));
}

} // namespace

#include "ListWindowTest.moc"
