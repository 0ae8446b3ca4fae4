// Every list and variant, found by the shipped layouts, on events of every kind. With TEST_PICTURES its window and its
// pages can be looked at; TEST_LISTS=55000 narrows it to the layouts whose names hold that text, TEST_DEUTSCH=1 shows
// them in German.

#include "entries/WKCursor.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/MLTranslator.h"
#include "kit/DemoArchiv.h"
#include "kit/DemoTest.h"
#include "kit/ListKit.h"
#include "kit/PdfKit.h"
#include "platform/canvas/PageDocument.h"
#include "platform/files/IniFile.h"
#include "platform/windows/ScreenRoom.h"
#include "simulator/SimStation.h"

namespace {

// One pair of layout file and form: a file whose Forms entry names three forms yields three of
// these.
struct TShipped {
  QString Name; // of the file, without its extension
  QString Form;
  // Reads the nine characters after the first one, so a base name that ends in 005500003 after its
  // first letter gives 5500003. toInt answers 0 if they are not all digits.
  int ReportId() const { return Name.mid(1, 9).toInt(); }
};

class AllListsTest : public TDemoTest
{
protected:
  void SetUp() override
  {
    TDemoTest::SetUp();
    ChooseDemoArchiv(Folder("Archiv"));
  }

  static QList<TShipped> ShippedLayouts()
  {
    // The split at the blanks makes one entry for each form. An empty Forms value still yields one
    // entry, with an empty form name, so the file is not passed over silently.
    QList<TShipped> layouts;
    for (const QFileInfo &file : QDir(AppCfg->GetAppDefaultVerz()).entryInfoList({"*.vnrpt"}))
      for (const QString &form : TIniFile(file.filePath()).ReadString("General", "Forms").split(' '))
        layouts += {file.baseName(), form};
    return layouts;
  }

  void AddStages()
  {
    // Stages 2 and 3 follow on the days after stage 1 and share its zero time: with stage 1 on a
    // Saturday they fall on Sunday and Monday. The number of stages is raised only after both are
    // filled in, and then the whole is stored.
    for (const int etappe : {2, 3}) {
      WKDaten->CheckMultiMtDB(etappe);
      WKDaten->EtappeNzDatum[etappe] = WKDaten->EtappeNzDatum[1].addDays(etappe - 1);
      WKDaten->EtappeNullZeit[etappe] = WKDaten->EtappeNullZeit[1];
    }
    WKDaten->IstEtappenAnz = 3;
    WKDaten->WriteWKCfg();
  }

  // Some lists begin with a dialog; it is cancelled.
  QPointer<TBaseReportForm> OpenWithoutAnswers(const TShipped &layout)
  {
    // OpenList does not return while a modal dialog is up, so the timer has to close it from
    // within the dialog's own event loop. It is a local object and stops when this method returns.
    QTimer watch;
    QObject::connect(&watch, &QTimer::timeout, [] {
      auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
      // The qualified call runs QDialog's own done and goes round an override in the form, so that
      // nothing the form does on closing can keep the dialog open.
      if (dialog && !dialog->inherits("TWartebox"))
        dialog->QDialog::done(0);
    });
    watch.start(1);
    // The question is expected only while stage 1 does not use start punches yet, so the script
    // depends on the event that is open.
    if (layout.Form == "TTolvaZielChipsLesenIdForm" && !WKDaten->EtappeChipOptions[1].PunchStartzeit)
      Script.Expect(MLTranslate("Chips einlesen - Registration"), mrNo); // it offers to use start punches
    ExpectImport(Script, layout.Form);
    ExpectLesestation(Script, layout.Form);
    return OpenList(layout.Form, layout.ReportId());
  }

  // Those that the open event leads to; the others are variants for other events.
  void CheckLists(const QList<TShipped> &layouts, const QString &event)
  {
    for (const TShipped &layout : layouts) {
      SCOPED_TRACE(qPrintable(layout.Name + ' ' + layout.Form + " in " + event));
      const auto list = OpenWithoutAnswers(layout);
      ASSERT_TRUE(list);
      // The form is asked for by report id, but which layout it loads depends on the event. If it
      // took another one, the list is only closed again and the pair stays out of Reached, so that
      // a later event can still lead to it.
      if (QFileInfo(list->ReportWriter.GetLayoutFileName()).baseName() == layout.Name) {
        CheckList(list, layout.Name + '_' + event);
        Reached += layout.Name + layout.Form;
      }
      ExpectClosing(Script, layout.Form);
      EXPECT_TRUE(CloseWindow(list));
    }
  }

  void CheckCaptions(const TVNReportWriter &writer)
  {
    // The page is there only to measure on: its canvas gives the width of a text in the default
    // font of the list.
    TPageDocument page({});
    page.NewPage();
    page.Canvas().SetFont(writer.DefaultFont);
    const int gap = GetTextMetricsInfo(writer.DefaultFont, 254).AvgCharWidth;
    // The sum less the current language gives the other one: 2 + 3 - 3 = 2. The current language
    // comes last, so the translator is left as the rest of the test needs it.
    for (const int language : {Deutsch + English - Language, Language}) {
      Translator.SetLanguage(language);
      for (const TRptLabelListe &columns : writer.RptLabelListe)
        for (const TRptLabel &column : columns) {
          const bool isPrinted = columns.HeaderAusgeben && column.ShowField && !column.IsSerie();
          // A caption needs its own width and that of one average character. With a text of 180
          // and a gap of 20 a column of 200 is just wide enough, and one of 199 fails.
          if (const double needed = page.Canvas().TextWidth(column.GetDisplayText()) + gap;
              isPrinted && needed > column.Breite)
            ADD_FAILURE() << "the caption " << column.GetDisplayText() << " needs a width of " << std::ceil(needed);
        }
    }
  }

  // Entry and start lists and results have room for the long names that people and regions really have. Where teams
  // have a column, a name goes on below, word by word.
  static void CheckNames(const TVNReportWriter &writer)
  {
    // The division drops the last four digits of the report id: 5500003 gives 550 and 4090001
    // gives 409, which are in the list and so are checked.
    const bool hasRunners = QList{201, 409, 502, 503, 504, 508, 510, 550}.contains(writer.ReportId / 10'000);
    for (const TRptLabelListe &columns : writer.RptLabelListe) {
      // An empty line of columns is not searched; -1 stands for no team column, as a negative
      // index does below.
      const int team = columns.IsEmpty() ? -1 : columns.GetRptColumnIndex(fidMannschaft);
      const QString name = "Sebastian Zimmermann-Kohlhaase";
      // Beside a visible team column only what follows the first name must fit, here
      // Zimmermann-Kohlhaase, because the name is broken between words. Without one the whole name
      // has to stand in one line.
      for (const auto &[feldId, text] :
           {std::pair(fidName, team >= 0 && columns[team].ShowField ? name.section(' ', 1) : name),
            std::pair(fidRegion, QString("Mecklenburg-Vorpommern"))}) {
        // The index is raised to 0 when the field has no column, so the access stays in range. The
        // column found then may be a different one, which the comparison of FeldId below sorts
        // out.
        const TRptLabel column =
            columns.IsEmpty() ? TRptLabel() : columns[std::max(0, columns.GetRptColumnIndex(feldId))];
        if (!hasRunners || column.FeldId != feldId || !column.ShowField)
          continue;
        // The text is measured in the font of the column if it has its own, while the gap comes
        // from the default font.
        EXPECT_LE(GetTextWidth(column.Font.value_or(writer.DefaultFont), text, 254) +
                      GetTextMetricsInfo(writer.DefaultFont, 254).AvgCharWidth,
                  column.Breite)
            << text << " is cut";
      }
    }
  }

  void CheckList(TBaseReportForm *list, const QString &name)
  {
    const TVNReportWriter &writer = list->ReportWriter;
    for (int aznr = 0; aznr < int(writer.RptLabelListe.size()); ++aznr)
      for (const int feldId : writer.RptLabelListe[aznr].FehlendeFelder())
        ADD_FAILURE() << "field " << feldId << " has no column in line " << (aznr ? std::to_string(aznr) : "H");
    CheckCaptions(writer);
    CheckNames(writer);
    const QSize least = list->minimumSizeHint();
    // boundedTo takes the smaller value in each direction, so the size equals itself only if both
    // width and height fit into the room.
    EXPECT_EQ(least, least.boundedTo(RoomForWindows(*list->screen()).size())) << "too large for a laptop";
    TakePicture(*list, name);

    const QString folder = Folder(name);
    // Else no job goes to the printer. Where cards are read, the slips wait in a queue.
    const bool hasLabels = !writer.IsLogWindow && writer.CountzTypRecords(ztList + 1) > 0;
    const bool isEmptyLog = writer.IsLogWindow && writer.ZeilenListe.empty(); // publishes no file
    // An export item that bears the caption for uploading is left out, so neither CSV nor XML is
    // asked of it.
    const bool hasExport = !list->miExport->isHidden() && list->miExport->text() != MLTranslate("Hochladen");
    // Each output is paired with whether the list offers it, judged by its menu item and by what
    // the writer allows. Only what a user could choose is written.
    const std::pair<TOutput, bool> outputs[] = {
        {TOutput::Print, !list->miDrucker->isHidden()},
        {TOutput::Pdf, !list->miPdf->isHidden()},
        {TOutput::Labels, !list->miLabel->isHidden() && hasLabels},
        {TOutput::LabelPdf, !list->miLabelPdf->isHidden() && hasLabels},
        {TOutput::HTML, !list->miPublish->isHidden() && writer.AllowHTML && !isEmptyLog},
        {TOutput::Text, !list->miPublish->isHidden() && !isEmptyLog},
        {TOutput::CSV, hasExport},
        {TOutput::XML, hasExport && writer.AllowXML3},
    };
    for (const auto &[output, isOffered] : outputs) {
      if (!isOffered)
        continue;
      const QString file = WriteOutput(list, output, folder);
      // QFileInfo gives size 0 for a file that does not exist, so an output that was never written
      // fails here as well as an empty one.
      EXPECT_GT(QFileInfo(file).size(), 0) << "output " << int(output);
      if (output == TOutput::XML) {
        EXPECT_EQ(IOFSchemaErrors(file), "");
      }
      if (output == TOutput::Pdf || output == TOutput::LabelPdf)
        TakePdfPictures(file, name + (output == TOutput::Pdf ? "_page" : "_labels"));
    }
  }

  static constexpr int Deutsch = 2, English = 3;
  const int Language = qEnvironmentVariableIsSet("TEST_DEUTSCH") ? Deutsch : English;
  TSimStation Station; // for the windows that start one
  TMLTranslator Translator{nullptr};
  // Layout name and form joined, for the lists that have been checked with their own layout. It is
  // kept across the events of a test.
  QSet<QString> Reached;
};

TEST_F(AllListsTest, EveryListHasItsColumnsAndWritesAllItsOutputs)
{
  Translator.SetLanguage(Language);
  QList<TShipped> layouts = ShippedLayouts();
  // Without the variable the text is empty, and as each name contains an empty text, nothing is
  // removed.
  layouts.removeIf([](const TShipped &layout) { return !layout.Name.contains(qEnvironmentVariable("TEST_LISTS")); });
  // A filter that matches no layout would otherwise pass without having opened anything.
  ASSERT_FALSE(layouts.isEmpty());
  CheckLists(layouts, "Score");
  OpenDemo(Rogaine);
  CheckLists(layouts, "Rogaine");

  // The two rounds above open the full set, since a list may look different in each event. The
  // rounds with stages take only what is left, and what remains after them is reported as a layout
  // that no event leads to.
  const auto isReached = [this](const TShipped &layout) { return Reached.contains(layout.Name + layout.Form); };
  for (const TDemo demo : {Score, Rogaine}) {
    layouts.removeIf(isReached);
    OpenDemo(demo);
    AddStages();
    CheckLists(layouts, "Stages");
  }
  layouts.removeIf(isReached);
  for (const TShipped &layout : layouts)
    ADD_FAILURE() << layout.Form << " never uses " << layout.Name;
}

// Places are those of a build, and whatever else is told of an entry is read anew.
TEST_F(AllListsTest, LabelsAndExportsSayWhatTheScreenSaysAfterARefresh)
{
  constexpr std::pair<const char *, int> forms[] = {
      {"TTolvaRptErgKategorienForm", 5500003},       {"TTolvaRptErgKatSiegerForm", 5500006},
      {"TTolvaRptErgBahnenForm", 5500014},           {"TTolvaRptErgClubsForm", 5500021},
      {"TTolvaRptErgNationenForm", 5500024},         {"TTolvaRptErgTeilnehmerForm", 5500031},
      {"TTolvaRptErgClubsPresseForm", 5500026},      {"TTolvaRptStlKategorienForm", 4090001},
      {"TTolvaRptStlStartzeitenForm", 4090005},      {"TZRRptMldMeldungenKategorienForm", 2010004},
      {"TZRRptMldMeldungenTeilnehmerForm", 2010005}, {"TZRRptMldStartgeldClubsForm", 2010010}};
  QList<QPointer<TBaseReportForm>> lists;
  for (const auto &[form, reportId] : forms)
    lists += OpenList(form, reportId);
  // The runners that are changed below come from the first list, so that list has to stay the
  // first of the forms.
  QList<int> erste; // of the class H19
  for (const TReportZeile &line : std::as_const(lists[0]->ReportWriter.ZeilenListe))
    if (line.IsList() && line.IdNr > 0)
      erste += line.IdNr;

  const auto put = [this](TBaseReportForm *list, TOutput output) {
    // The time of creation differs between two runs of the same export and would spoil the
    // comparison.
    static const QRegularExpression zeitpunkt("createTime=\"[^\"]*\"");
    const QString file = WriteOutput(list, output, Folder("Out"));
    return output == TOutput::LabelPdf ? PdfPages(file).join('\n') : ReadTextFile(file).remove(zeitpunkt);
  };
  bool istDisqualifiziert = false;
  for (TBaseReportForm *list : std::as_const(lists))
    for (const auto &[output, item] : {std::pair(TOutput::CSV, list->miExport), std::pair(TOutput::XML, list->miExport),
                                       std::pair(TOutput::LabelPdf, list->miLabelPdf)}) {
      if (item->isHidden() || (output == TOutput::XML && !list->ReportWriter.AllowXML3))
        continue;
      SCOPED_TRACE(qPrintable(list->windowTitle() + ' ' + QString::number(int(output))));
      // The value flips in each pass: the first one disqualifies the first runner and moves the
      // second to class 3 and club 2, the next one puts both back. Thus there is a real change
      // each time and not the same value stored twice.
      istDisqualifiziert = !istDisqualifiziert; // at another computer
      Aendern("Teiln", erste[0], {{"NCKen1", int(istDisqualifiziert ? ncDisqualifiziert : ncOK)}});
      Aendern("Teiln", erste[1], {{"KatNr", istDisqualifiziert ? 3 : 1}, {"ClubNr", istDisqualifiziert ? 2 : 1}});
      // One runner is deleted in each pass, from the end, so that the first two stay for the
      // changes above. For n passes the class needs at least n + 1 runners, as the last pass still
      // reads the second one.
      TWKCursor("Teiln", {{"IdNr", "=", erste.takeLast()}}).DeleteAll();
      // The output is written before the screen is read, with the changes already stored. The
      // refresh that follows may alter neither of them.
      const QString text = put(list, output), screen = ListText(list, {fidPlatz, fidName, fidScoreErgebnis});
      Click(list->miRefresh);
      EXPECT_EQ(ListText(list, {fidPlatz, fidName, fidScoreErgebnis}), screen);
      EXPECT_EQ(put(list, output), text);
      // Two empty texts would be equal too, so the comparison alone is not enough.
      EXPECT_FALSE(text.isEmpty() || text.contains("???"));
    }
}

TEST_F(AllListsTest, EveryRegisteredListIsNamedByALayout)
{
  // The counterpart to the end of the first test: there a layout lacks a list that uses it, here a
  // list lacks a layout. Only names that begin with TOLRpt, TZRRpt or TTolvaRpt are asked for one.
  const QList<TShipped> layouts = ShippedLayouts();
  for (const QString &form : RegisteredForms().filter(QRegularExpression("^T(OL|ZR|Tolva)Rpt")))
    EXPECT_NE(std::ranges::find(layouts, form, &TShipped::Form), layouts.end()) << form << " is not in layouts/";
}

} // namespace
