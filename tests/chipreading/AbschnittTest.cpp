#include "chipreading/slips/Schnellwertung.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/MLTranslator.h"
#include "kit/DemoTest.h"
#include "kit/ListKit.h"
#include "kit/PdfKit.h"
#include "kit/RennenTest.h"
#include "reports/labels/VNLabelPrintPDF.h"

namespace {

enum TPapier { A4, A5, Bon };

class AbschnittTest : public TRennen<TDemoTest>
{
protected:
  AbschnittTest() { Translator.SetLanguage(Deutsch); }

  // The lines of each page, with single blanks.
  QList<QStringList> Abschnitt(int idNr, TPapier papier, bool extended = false, const QString &picture = {})
  {
    TVNLabelLayout layout;
    layout.SetReportId(AbschnittLabel(extended));
    TLayoutLeiste(layout).ReadFile();
    EXPECT_TRUE(layout.ReadFromFile({}, papier));
    layout.PdfFileNAme = JoinPath(Folder("Out"), "slip.pdf");
    layout.SavePdfSettings();
    TVNLabelPrintPDF output("Schnellwertung", layout);
    output.ShowBox = false;
    TTolvaRptErgExtLib(Etappe, {}).WriteAbschnitt(output, idNr);
    EXPECT_TRUE(output.Print());
    if (!picture.isEmpty())
      TakePdfPictures(layout.PdfFileNAme, QString("%1_%2").arg(picture).arg(papier));
    HasPicture = RunTool("pdfimages", {"-list", layout.PdfFileNAme}).contains("image ");
    QList<QStringList> pages;
    for (const QString &page : PdfPages(layout.PdfFileNAme)) {
      QStringList &lines = pages.emplace_back();
      for (const QString &line : page.split('\n', Qt::SkipEmptyParts))
        lines += line.simplified();
    }
    return pages;
  }

  static QString Lines(const QStringList &page, const QString &behind, int count = -1)
  {
    const auto line = std::ranges::find_if(page, [&](const QString &text) { return text.startsWith(behind); });
    return page.mid(line - page.begin() + 1, count).join('|');
  }

  // Alone on a course of the controls from 201 on, each worth 10; he runs from 10:05 to 11:50.
  int Laeufer(int posten, const QString &stempel)
  {
    QList<int> codes;
    for (int code = 201; code <= 200 + posten; ++code) {
      Posten(1, {{code, 10}});
      codes += code;
    }
    const int kat = Kat("Offen", {{"BahnNr1", Bahn("Weit", codes)}, {"ZeitLimit1", 2 * ZeitStunde}});
    const int idNr = Teiln("Jiří Dvořák", kat, 1,
                           {{"Start1", Zeit("0:05:00")}, {"Ziel1", Zeit("1:50:00")}, {"Zeit1", Zeit("1:45:00")}});
    Auslesen(idNr, stempel, Zeit("0:05:00"));
    return idNr;
  }

  static QString Codes(int count)
  {
    QStringList codes;
    for (int i = 1; i <= count; ++i)
      codes += QString::number(200 + i);
    return codes.join(' ');
  }

  static constexpr int Deutsch = 2, English = 3;
  TMLTranslator Translator{nullptr};
  bool HasPicture = false;
  int Etappe = 1;
};

TEST_F(AbschnittTest, ShowsTheScoringPunchesThenTheFinishThenTheOthers)
{
  const int idNr = Laeufer(5, "203 77 201@0:15:00 203 202@1:15:30");
  Aendern("Teiln", idNr,
          {{"XtraPunkte1", 5}, {"XtraPunkteText1", "Quiz: alle Fragen am Posten 45 richtig beantwortet, im Regen"}});
  for (const TPapier papier : {A4, A5})
    EXPECT_EQ(Abschnitt(idNr, papier, false, "three").size(), 1);
  const QStringList bon = Abschnitt(idNr, Bon, false, "three").value(0);
  EXPECT_EQ(Lines(bon, "Ergebnis", 4), "35 1:45:00 1 1|Postenpunkte 30 Start 10:05:00|Strafpunkte 0 Ziel 11:50:00|"
                                       "Zusatzpunkte +5 Zeitlimit 2:00:00");
  EXPECT_LE(PdfWord(JoinPath(Folder("Out"), "slip.pdf"), "Regen").right(), 770); // where the slip ends
  EXPECT_EQ(Lines(bon, "Posten "), "203 10 1:00 1:00 10|201 10 10:00 9:00 20|202 10 1:10:30 1:00:30 30|"
                                   "Ziel 1:45:00 34:30|*77 2:00|*203 11:00");
  EXPECT_FALSE(HasPicture);

  Translator.SetLanguage(English);
  EXPECT_EQ(Lines(Abschnitt(idNr, Bon, false, "english").value(0), "Quiz", 1),
            "Control Points Run time Leg time Total");
}

TEST_F(AbschnittTest, PunchesWithoutACellContinueOnFurtherLabels)
{
  const int idNr = Laeufer(100, Codes(100));
  for (const TPapier papier : {A4, A5, Bon})
    for (const bool extended : {false, true}) {
      QStringList codes;
      for (const QStringList &page : Abschnitt(idNr, papier, extended, extended ? "hundred_ext" : "hundred")) {
        EXPECT_TRUE(page.join(' ').contains("Dvořák"));
        for (const QString &word :
             Lines(page, papier == Bon ? "Posten " : "Zusatzpunkte").split(QRegularExpression("[ |]")))
          if (word == QString::number(201 + codes.size()))
            codes += word;
      }
      EXPECT_EQ(codes.join(' '), Codes(100)) << papier << extended;
    }
}

TEST_F(AbschnittTest, TheRunnerIsAlwaysAmongTheBestOfHisClass)
{
  const int kat = Kat("Offen", {{"BahnNr1", 1}});
  QList<int> ids;
  for (int i = 1; i <= 8; ++i) { // the same points; the time decides
    ids += Teiln(QString("Anna Nr%1").arg(i), kat, 1, {{"Start1", 0}, {"Ziel1", i * 6000}, {"Zeit1", i * 6000}});
    Auslesen(ids.last(), "99");
    Aendern("Teiln", ids.last(), {{"XtraPunkte1", 7}});
  }
  Aendern("Teiln", ids[1], {{"NCKen1", ncDisqualifiziert}});
  Teiln("Noch Unterwegs", kat);
  const auto slip = [&](int i) {
    const QStringList page = Abschnitt(ids[i], Bon, true).value(0);
    return Lines(page, "Ergebnis", 1) + '|' + page.filter(QRegularExpression("Nr\\d .*:")).join('|').remove("Anna ");
  };
  const QString beste = "|1 Nr1 7 1:00|2 Nr3 7 3:00|3 Nr4 7 4:00|4 Nr5 7 5:00|";
  EXPECT_EQ(slip(2), "7 3:00 2 7" + beste + "5 Nr6 7 6:00");
  EXPECT_EQ(slip(7), "7 8:00 7 7" + beste + "7 Nr8 7 8:00");
  EXPECT_EQ(slip(1), "Disqu 2:00" + beste + "Nr2 Disqu 2:00");
  Aendern("Teiln", ids[1], {{"NCKen1", ncOK}, {"AKKen1", true}});
  EXPECT_EQ(slip(1), "7 2:00 AK" + beste + "AK Nr2 7 2:00");
  Aendern("Teiln", ids[0], {{"MldKen1", false}}); // the list of the class still ranks her
  EXPECT_TRUE(slip(2).startsWith("7 3:00 2 7")) << slip(2);
  for (const bool isAnnulled : {true, false}) {
    Aendern("Kat", kat, {{"EtOK1", !isAnnulled}, {"KatDoResult", isAnnulled}});
    EXPECT_EQ(slip(2), "7 3:00|");
  }
}

TEST_F(AbschnittTest, EveryMemberGetsTheSlipOfTheTeam)
{
  OpenDemo(Rogaine);
  for (const TPapier papier : {A4, A5})
    EXPECT_EQ(Abschnitt(1, papier, true, "team").size(), 1);
  const QStringList leader = Abschnitt(1, Bon, true, "team").value(0);
  EXPECT_EQ(Abschnitt(2, Bon, true).value(0), leader);
  EXPECT_TRUE(leader[1].contains(Wert("Teiln", 1, "Name").toString() + " / "));
  EXPECT_TRUE(leader[1].contains(Wert("Teiln", 2, "Name").toString()));
  EXPECT_TRUE(leader.contains("Mannschaft komplett ausgelesen"));
  Aendern("Teiln", Teiln("Noch Unterwegs", 1), {{"TeamIdNr", Wert("Teiln", 1, "TeamIdNr")}});
  EXPECT_TRUE(Abschnitt(1, Bon).value(0).contains("!!! Mannschaft nicht komplett !!!"));
}

TEST_F(AbschnittTest, ThePictureOfAnEmitCardCoversNoPunch)
{
  WKDaten->ChipSystem = 0;
  const int idNr = Laeufer(45, "");
  TScoreAuswertung auswertung(1);
  TChipSatz &satz = auswertung.Satz;
  satz.IdNr = idNr;
  satz.ChipVersion = EmitChip;
  satz.ChipNr = 123456;
  satz.LeseZeit = QDateTime(QDate(2026, 5, 9), QTime(11, 52));
  satz.Stempel = Stempel(Codes(29) + " 77 250@1:52:00", Zeit("0:05:00"));
  satz.LastPostenStempel = {EmitLastCode, 0, Zeit("1:47:00")};
  ASSERT_TRUE(satz.WriteToDB(auswertung.Tabellen.ChipDB, false));
  Abschnitt(idNr, A4, false, "emit");
  const QList<QStringList> pages = Abschnitt(idNr, Bon, false, "emit");
  EXPECT_TRUE(HasPicture);
  ASSERT_EQ(pages.size(), 2); // another card has room on one
  EXPECT_TRUE(pages[1].last().startsWith("*77"));
}

TEST_F(AbschnittTest, WhereTimeRanksItTellsTheLegsInTheOrderOfTheCourse)
{
  const QList<TLaeufer> rennen = OpenZeitlauf();
  Etappe = 2;
  const auto slip = [&](const QString &vorname, TPapier papier = Bon) {
    const int idNr = std::ranges::find(rennen, vorname, &TLaeufer::Vorname)->IdNr;
    return Abschnitt(idNr, papier, true, "zeit_" + vorname).value(0);
  };
  EXPECT_EQ(Lines(slip("Anna"), "Zeit "),
            "52:00 4 4|Start 10:00:00 Ziel 10:52:00|Chipnr 2000001|1 Ivan Gast 49:00|2 Otto Moser 50:00|3 Eva Huber "
            "51:00|4 Anna Berger 52:00|Posten Laufzeit Teilzeit|1(31) 13:00 13:00|2(32) 26:00 13:00|3(33) 39:00 13:00|"
            "Ziel 52:00 13:00");
  EXPECT_TRUE(Lines(slip("Jana"), "Zeit ").startsWith("Fehlst|Start "));
  EXPECT_EQ(Lines(slip("Tim"), "OLV ", 3), "Die Zwei Tag 2|Zeit Platz von|50:00 2 2"); // the last one counts
  for (const TPapier papier : {A4, A5}) {
    const QString text = slip("Anna", papier).join('|');
    EXPECT_TRUE(text.startsWith("Drei Tage Tag 2 ") && text.contains("6,5 km 180 Hm 3 P")) << text;
  }
}

// --- the queue

class TZielForm : public TBaseReportForm
{
public:
  using TBaseReportForm::TBaseReportForm;
  TSchnellwertung Schnellw{*this};

protected:
  void InitReport() override
  {
    UseListen({{5500011, "Ziel"}});
    UseLogWindow();
  }
  void BuildSettings(TBuild &panel) override
  {
    Schnellw.BuildModus(panel);
    Schnellw.KeepModusInAppCfg();
    Schnellw.BuildFormat(Optionen);
  }
  TReportIds ReportIds() const override { return {Liste().ReportId, Schnellw.LabelId()}; }
  void DefineLabelFields() override { Schnellw.DefineLabelFields(); }
  void PrintLabels() override { Schnellw.PrintLabels(); }
  void DoAfterVisible() override { Schnellw.Start(); }
  void DoCloseQuery(bool &canClose) override
  {
    TBaseReportForm::DoCloseQuery(canClose);
    canClose = Closing = canClose && Schnellw.CloseQuery();
  }
};

class SchnellwertungTest : public TDemoTest
{
protected:
  void SetUp() override
  {
    TDemoTest::SetUp();
    UseFilePrinters(Folder("Jobs"), {"Bon"});
  }
  static void ConfirmPrinter()
  {
    OnNextDialog([](QWidget &dialog) { Click(Control<QWidget>(dialog, "btn_OK")); });
  }
  // The pages of each job.
  QString Jobs() const
  {
    QStringList pages;
    for (const QFileInfo &job : QDir(Folder("Jobs")).entryInfoList({"*.pdf"}))
      pages += QString::number(PdfPages(job.filePath()).size());
    return pages.join(' ');
  }
};

TEST_F(SchnellwertungTest, TheQueueHoldsEachRunnerOnceUntilHisSlipIsPrinted)
{
  const auto form = OpenWindow<TZielForm>();
  EXPECT_FALSE(form->miLabel->isEnabled());
  for (const int idNr : {1, 2, 1, 999})
    form->Schnellw.AddSchnellwListe(idNr, 1);
  EXPECT_EQ(form->miLabel->text(), "Schnellwertung [3]");
  TakePicture(*form, "queue");

  UseFilePrinters(Folder("Jobs"));
  ConfirmPrinter();
  Script.Expect("mindestens einen Drucker");
  Click(form->miLabel);
  EXPECT_EQ(form->Schnellw.Anzahl(), 3);

  UseFilePrinters(Folder("Jobs"), {"Bon"});
  ConfirmPrinter();
  Click(form->miLabel);
  EXPECT_EQ(form->miLabel->text(), "Schnellwertung [0]");
  form->Schnellw.AddSchnellwListe(3, 1);
  Script.Expect("Jetzt drucken?", mrYes);
  EXPECT_TRUE(CloseWindow(form)); // without the dialog
  EXPECT_EQ(Jobs(), "2 1");
}

TEST_F(SchnellwertungTest, AutomaticSlipsWaitForThePrinterWithoutABox)
{
  auto form = OpenWindow<TZielForm>();
  form->Schnellw.fld_SplitExt->setChecked(true);
  ConfirmPrinter();
  form->Schnellw.fld_SchnellwModus->setCurrentIndex(swAutomatisch);
  EXPECT_EQ(form->Schnellw.fld_SchnellwModus->currentText(), "Automatisch [1]");

  UseFilePrinters(Folder("Jobs"));
  form->Schnellw.AddSchnellwListe(1, 1);
  EXPECT_TRUE(QTest::qWaitFor([&] { return LogText(form).contains("mindestens einen Drucker"); }, 60'000));
  UseFilePrinters(Folder("Jobs"), {"Bon"});
  form->Schnellw.AddSchnellwListe(2, 1);
  EXPECT_TRUE(QTest::qWaitFor([&] { return form->Schnellw.Anzahl() == 0; }, 30000));
  EXPECT_EQ(Jobs(), "1 1");
  EXPECT_TRUE(CloseWindow(form));

  ConfirmPrinter(); // mode and format are kept
  form = OpenWindow<TZielForm>();
  EXPECT_EQ(form->LabelLayout.ReportId, AbschnittExtLabelId);
  form->Schnellw.fld_SchnellwModus->setCurrentIndex(swKeine);
  form->Schnellw.AddSchnellwListe(1, 1);
  EXPECT_EQ(form->Schnellw.Anzahl(), 0);

  Control<QComboBox>(*form, "fld_LabelLayoutNamen")->setCurrentIndex(Bon); // a single slip looks the same
  ConfirmPrinter();
  PrintAbschnitt(nullptr, 1, 1, {});
  const QString single = PdfPages(JoinPath(Folder("Jobs"), "Bon_3.pdf")).value(0).simplified();
  EXPECT_TRUE(single.contains("Posten Punkte"));
  EXPECT_TRUE(single.contains(Wert("Teiln", 2, "Name").toString()));
}

} // namespace
