/*
 * Drives the editors for reports and labels with mouse and keys as a user would, then compares the
 * saved file, the window and the printed PDF. A fixture writes a layout and Edit opens the editor
 * on it, runs the test's steps inside the modal window and reads the file again. Places are
 * measured as coloured pixels in a picture of the editor and in a picture of the page, both turned
 * into tenths of a millimetre. Handlers for dialogs and expected questions have to be set before
 * the press that brings them up, since that press blocks.
 */
#include "foundation/settings/AppCfg.h"
#include "foundation/text/MLTranslator.h"
#include "kit/GridKit.h"
#include "kit/PdfKit.h"
#include "kit/WindowKit.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"
#include "reports/SampleReport.h"
#include "reports/editors/VNLabelEditorForm.h"
#include "reports/editors/VNReportEditorForm.h"
#include "reports/editors/VNReportGrafikEditorForm.h"
#include "reports/labels/VNLabelPrintPDF.h"
#include "reports/labels/VNLabelPrintPdfForm.h"
#include "reports/output/PdfPage.h"
#include "reports/output/VNReportPrintPDF.h"

namespace {

constexpr int MM = 4;            // pixels of the editors
constexpr double Tolerance = 5;  // tenths of a millimetre
constexpr double PdfMargin = 40; // the same: the printer's border
using TRow = TVNReportLineEditor::TRow;

// The pointer goes through the middle before it reaches the goal, so the widget sees a movement
// under way and not just one jump.
void Drag(QWidget *widget, const QPoint &from, const QPoint &by)
{
  QTest::mousePress(widget, Qt::LeftButton, {}, from);
  QTest::mouseMove(widget, from + by / 2);
  QTest::mouseMove(widget, from + by);
  QTest::mouseRelease(widget, Qt::LeftButton, {}, from + by);
}

void Press(const QWidget &form, const char *name)
{
  auto *control = Control<QWidget>(form, name);
  // Refuses a control that a user could not press. The assertion leaves only this function, so the
  // calling test goes on with its next step.
  ASSERT_TRUE(control->isVisible() && control->isEnabled()) << name;
  Click(control);
}

void EnterText(const QWidget &form, const QString &text)
{
  // Set before the press below, which returns only after the dialog has been answered.
  OnNextDialog([text](QWidget &dialog) {
    TypeText(text);
    TakePicture(dialog, "EditorText");
    PressKey(Qt::Key_Return);
  });
  Press(form, "miText");
}

void ChooseBold(const QWidget &form, const char *item, int size)
{
  OnNextDialog([size](QWidget &dialog) {
    Control<TVNFontSizeCombobox>(dialog, "fld_Size")->SetFontSize(size);
    QTest::keyClick(Control<QWidget>(dialog, "fld_Bold"), Qt::Key_Space);
    TakePicture(dialog, "EditorFont");
    Press(dialog, "btn_OK");
  });
  Press(form, item);
}

bool IsBlack(QRgb color)
{
  // The limit of 140 also takes the darker grey pixels at the smoothed edges of letters, not only
  // pure black.
  return qRed(color) < 140 && qGreen(color) < 140 && qBlue(color) < 140;
}

bool IsLogo(QRgb color)
{
  return qRed(color) > 200 && qGreen(color) < 60 && qBlue(color) < 60;
}

// The smallest rectangle around the matching pixels. The area is cut to the picture first, and
// without a match the result is empty.
QRect InkOf(const QImage &image, const QRect &area, bool (*isInk)(QRgb))
{
  QRect ink;
  for (int y = std::max(0, area.top()); y <= std::min(area.bottom(), image.height() - 1); ++y)
    for (int x = std::max(0, area.left()); x <= std::min(area.right(), image.width() - 1); ++x)
      if (isInk(image.pixel(x, y)))
        ink |= QRect(x, y, 1, 1);
  return ink;
}

// What an editor has painted there, in tenths of a millimetre.
QRectF Painted(QWidget *editor, const QRect &area, bool (*isInk)(QRgb), int zero = 0)
{
  // The ruler's width is taken off first, so that 0 is the edge of the paper. Then 4 pixels are 10
  // tenths: a place at 40 pixels is 100, or 10 mm.
  const QRectF ink = InkOf(editor->grab().toImage(), area, isInk).translated(-zero, 0);
  return {ink.topLeft() * 10 / MM, ink.size() * 10 / MM};
}

QRectF Printed(const QString &pdf, const QRect &area, bool (*isInk)(QRgb))
{
  // At 254 dots per inch a pixel is a tenth of a millimetre, the same unit as in Painted. Only the
  // top 900 pixels are drawn, so what lies below 90 mm is not seen.
  RunTool("pdftoppm", {"-r", "254", "-singlefile", "-H", "900", pdf, pdf});
  return InkOf(QImage(pdf + ".ppm"), area, isInk);
}

void ExpectSamePlace(const QRectF &paper, const QRectF &editor)
{
  // Two empty rectangles would agree with each other, so missing ink has to fail here.
  ASSERT_FALSE(paper.isEmpty() || editor.isEmpty());
  EXPECT_NEAR(paper.left(), editor.left(), Tolerance);
  EXPECT_NEAR(paper.right(), editor.right(), Tolerance);
  EXPECT_NEAR(paper.top(), editor.top(), Tolerance);
  EXPECT_NEAR(paper.bottom(), editor.bottom(), Tolerance);
}

class EditorTest : public TAppTest
{
protected:
  EditorTest()
  {
    UseFilePrinters(Folder("Jobs"), {"Test"});
    // The plain red is what IsLogo looks for. At 120 by 50 pixels a picture 30 mm wide is 12.5 mm
    // high.
    QImage logo(120, 50, QImage::Format_RGB32);
    logo.fill(Qt::red);
    logo.save(Logo);
  }

  // As a list does: the editor runs, then the file is read again.
  template <class TForm, class TLayout> void Edit(TLayout &layout, const std::function<void(TForm &)> &steps)
  {
    OnNextDialog([&](QWidget &dialog) {
      // Lets the window handle its first events before the steps look for places in it.
      QTest::qWait(1);
      steps(static_cast<TForm &>(dialog));
    });
    CreateDlgByName(TForm::staticMetaObject.className(), nullptr, QVariant::fromValue(&layout))->ShowModal();
    ASSERT_TRUE(layout.ReadFromFile({}, layout.aktLAyoutId));
  }

  // 30 mm wide; where the editor shows it.
  QRectF PlaceLogo(TItemEditorForm &form, const QPoint &byMM)
  {
    auto *canvas = form.findChild<TVNLabelFieldsEditor *>();
    Press(form, "miInsertGrafik");
    QTest::mouseClick(canvas, Qt::RightButton, {}, canvas->RectOf(*form.Items.Lead).center());
    auto *name = Control<QLineEdit>(form, "fld_GrafikDateiname");
    name->selectAll();
    QTest::keyClicks(name, Logo);
    TakePicture(form, form.objectName() + "_Bild");
    QTest::keyClick(name, Qt::Key_Return);
    // The drag starts a little inside the picture, not on its corner, so that it moves the picture
    // and does not resize it.
    Drag(canvas, canvas->RectOf(*form.Items.Lead).topLeft() + QPoint(10, 4), byMM * MM);
    QTest::mouseClick(canvas, Qt::LeftButton, {}, canvas->rect().topRight());
    return Painted(canvas, canvas->rect(), IsLogo);
  }

  const TTolvaAppCfg Cfg;
  const QString Logo = Folder() + "/logo.png", Pdf = Folder() + "/out.pdf";
};

// --- reports

class ReportEditorTest : public EditorTest
{
protected:
  ReportEditorTest()
  {
    Writer.SetReportId(4010001);
    Writer.aktLayoutName = "Standard";
    DefineSampleLayout(Writer);
    // The layout is saved and read back before the test, so the editor starts from a file and
    // File() has something to compare.
    Writer.SavePrinterSettings();
    Writer.SaveLAyoutSettings();
    Writer.ReadFromFile();
    FillSampleReport(Writer, 1, 1);
  }
  void Edit(const std::function<void(TVNReportEditorForm &)> &steps) { EditorTest::Edit(Writer, steps); }
  QString File() const { return ReadTextFile(Writer.GetLayoutFileName()); }

  static QRect Cell(const TVNReportLineEditor *line, const QString &name, TRow row = TRow::NameRow)
  {
    for (int i = 0; i < line->Line.Columns.size(); ++i)
      if (line->Line.Columns[i].GetDescription() == name)
        return line->CellRect(i, row);
    // An assertion of the test library cannot leave a function that returns a value, so a missing
    // column is thrown.
    throw std::logic_error("no column " + name.toStdString());
  }
  static void RightClick(TVNReportLineEditor *line, const QString &name)
  {
    QTest::mouseClick(line, Qt::RightButton, {}, Cell(line, name).center());
  }
  static void Move(TVNReportLineEditor *line, const QString &name, const QString &onto)
  {
    Drag(line, Cell(line, name).center(), Cell(line, onto).center() - Cell(line, name).center());
  }
  static void Tick(TVNReportEditorForm &form, const QString &name)
  {
    Press(*form.ReportLines[1], "btnColumns");
    auto *list = Control<QListWidget>(form, "fld_ReportLineColumns");
    const QRect row = list->visualItemRect(list->findItems(name, Qt::MatchExactly).at(0));
    // The click goes 9 pixels from the left edge, onto the tick box and not the text. It turns the
    // tick over, so the same call hides a visible column.
    QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, {row.left() + 9, row.center().y()});
    TakePicture(form, "ReportEditor_Spalten");
    PressKey(Qt::Key_Escape);
  }

  TVNReportWriter Writer;
};

TEST_F(ReportEditorTest, PaperHasColumnsAndLogoWhereTheEditorHadThem)
{
  QMap<QString, QRectF> words;
  QRectF logo;
  Edit([&](TVNReportEditorForm &form) {
    TVNReportLineEditor *line = form.ReportLines[1];
    // Dragging the right edge by 15 mm makes Name 150 tenths wider. With Zeit (180) and Stnr (120)
    // now before it, its right edge comes to 180 + 120 + 480 + 150 = 930.
    Drag(line, Cell(line, "Name").topRight() + QPoint(0, 5), {15 * MM, 0});
    Move(line, "Zeit", "Stnr");
    Tick(form, "Verein");
    RightClick(line, "Name");
    TakePicture(form, "ReportEditor");
    Press(form, "midtRight");
    RightClick(line, "Name");
    ChooseBold(form, "miFont", 14);
    RightClick(line, "P2");
    EnterText(form, "Wende");
    OnNextDialog([&](QWidget &pictures) {
      logo = PlaceLogo(static_cast<TItemEditorForm &>(pictures), {150, 20});
      TakePicture(pictures, "ReportEditor_Seite");
      Press(pictures, "miClose");
    });
    Press(form, "miReportGrafik");
    Press(form, "miPost");
    EXPECT_FALSE(form.Geaendert());
    for (const auto &[word, column] : {std::pair("1:01:07", "Zeit"), {"Łukasz", "Name"}, {"9:01", "P3"}})
      words[word] = Painted(line, Cell(line, column, TRow::DemoRow), IsBlack, RulerSize);
  });

  Writer.PdfFileNAme = Pdf; // the lines were not built again
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Cup", "", "", false).Print());
  TakePdfPictures(Pdf, "ReportEditor_Papier");
  for (const QString &word : words.keys())
    EXPECT_NEAR(PdfWord(Pdf, word).right() - PdfMargin, words[word].right(), Tolerance) << word;
  EXPECT_NEAR(PdfWord(Pdf, "Żółkiewski,").left() - PdfMargin, words["Łukasz"].left(), Tolerance);
  EXPECT_NEAR(words["Łukasz"].right(), 180 + 120 + 480 + 150, 25);
  EXPECT_TRUE(PdfPages(Pdf)[0].simplified().contains("Zeit Stnr Name P1 Wende P3")) << PdfPages(Pdf)[0];
  EXPECT_FALSE(PdfPages(Pdf)[0].contains("Järla"));
  ExpectSamePlace(Printed(Pdf, {0, 0, 2100, 900}, IsLogo), logo);
  EXPECT_NEAR(logo.left(), 1500, Tolerance);
  const TRptLabelListe &columns = Writer.RptLabelListe[1];
  EXPECT_EQ(columns[2].Font, (TFont{"ARIAL", 14, fsBold}));
  EXPECT_EQ(columns[3].XPos, columns[2].XPos + 1); // hidden, between its neighbours
}

TEST_F(ReportEditorTest, LookingResettingAndAnsweringNoLeaveTheFile)
{
  const QString before = File();
  Edit([&](TVNReportEditorForm &form) {
    RightClick(form.ReportLines[1], "Name");
    OnNextDialog([](QWidget &pictures) { Press(pictures, "miClose"); });
    Press(form, "miReportGrafik");
    EXPECT_FALSE(form.Geaendert());

    Move(form.ReportLines[1], "Zeit", "Stnr");
    Press(form, "miCancel");
    // The demo text 1 is that of the start number, so the moved column is back in its place.
    EXPECT_EQ(form.ReportLines[1]->Line.Columns[0].DemoText, "1");

    Tick(form, "Name");
    Script.Expect("Aenderungen speichern?", mrNo);
    EXPECT_TRUE(form.close());
  });
  EXPECT_EQ(File(), before);
}

TEST_F(ReportEditorTest, ASaveThatIsRefusedKeepsTheWindowOpen)
{
  const QString before = File();
  Edit([&](TVNReportEditorForm &form) {
    const auto refuses = [&](const QString &message, int answer) {
      // Closing first asks whether to save, and the yes then meets the message that refuses it.
      // Cancelling afterwards brings the saved layout back, so that each case starts afresh.
      Script.Expect("Aenderungen speichern?", mrYes).Expect(message, answer);
      EXPECT_FALSE(form.close()) << message;
      Press(form, "miCancel");
    };
    Control<QLineEdit>(form, "fld_LayoutName")->clear();
    refuses("Bitte geben Sie eine Bezeichnung ein!", mrOk);
    Tick(form, "P2");
    refuses("Diese Spalte sollte nicht versteckt werden: P2\nTrotzdem", mrNo);
    Move(form.ReportLines[1], "P3", "P2");
    refuses("Diese Spalte ist aus der Reihe: P\nTrotzdem", mrNo);
    Move(form.ReportLines[1], "Zeit", "Stnr");
    // The folder stays locked until the steps end, so the cancel and the check below work while
    // nothing can be written.
    const TReadOnlyFolder locked(QFileInfo(Writer.GetLayoutFileName()).path());
    refuses("", mrOk);
    EXPECT_EQ(form.ReportLines[1]->Line.Columns[0].DemoText, "1");
  });
  EXPECT_EQ(File(), before);
}

TEST_F(ReportEditorTest, WidthsFollowSeriesSelectionAndPageAlsoWithoutAPrinter)
{
  // Without a name in the list there is no printer, and the widths have to come out all the same.
  UseFilePrinters(Folder("Jobs"));
  Edit([&](TVNReportEditorForm &form) {
    TVNReportLineEditor *line = form.ReportLines[1];
    Drag(line, Cell(line, "P1").topRight() + QPoint(0, 5), {-8 * MM, 0});
    RightClick(line, "P1");
    Press(form, "miCloneColumns");
    QTest::mouseClick(line, Qt::LeftButton, {}, Cell(line, "Name").center());
    QTest::mouseClick(line, Qt::LeftButton, Qt::ControlModifier, Cell(line, "Verein").center());
    RightClick(line, "Verein");
    Press(form, "miAdjustColWidths");
    // Name and Verein have been made equally wide, 440 each. With Stnr 120, Zeit 180 and the three
    // P columns at 100 the line is 1480.
    EXPECT_EQ(line->Line.LineWidth(), 120 + 2 * 440 + 180 + 3 * 100);

    RightClick(line, "Name");
    EnterText(form, "NAME");
    RightClick(line, "Name");
    Control<QCheckBox>(form, "miSeitenbreiteFont")->setChecked(true);
    Press(form, "miSeitenBreite");
    Press(*line, "btnColumns");
    // Row 0 is put before row 3, so it ends at index 2. That is why the start number is found
    // there afterwards.
    Control<QListWidget>(form, "fld_ReportLineColumns")->model()->moveRow({}, 0, {}, 3);
    OnNextDialog([](QWidget &printer) {
      Control<QComboBox>(printer, "fld_Orientation")->setCurrentIndex(poLandscape);
      Press(printer, "btn_OK");
    });
    Press(form, "miDrucker");
    Press(form, "miPost");
  });
  EXPECT_EQ(Writer.PdfOrientation, poLandscape);
  const TRptLabelListe &columns = Writer.RptLabelListe[1];
  // The line was fitted before the page was turned, so it keeps the upright width: 2100 less a
  // border of 40 on both sides.
  EXPECT_EQ(columns.GetPrinterGesamtBreite(), 2100 - 2 * 40);
  EXPECT_EQ(columns[0].Font->Size, 12);
  EXPECT_EQ(columns[0].LabelText, "");
  EXPECT_EQ(columns[2].FeldId, fidStartNr);
  EXPECT_EQ(columns[7].Breite, 100); // of the series, hidden
}

// --- labels

class LabelEditorTest : public EditorTest
{
protected:
  LabelEditorTest()
  {
    Layout.SetReportId(2010002);
    Layout.InsertCommonFeldDef();
    Layout.InsertFeldDef("Name", fidName);
    Layout.InsertFeldDef("Verein", fidVerein);
    // The file is written by hand, so the tests know the places: the name at 4,10 and 40 wide, the
    // line at 10,60 and 50 wide. Two columns and four rows on A4 with borders of 4 mm make a label
    // 101 mm wide.
    WriteFileAtomic(Layout.GetLayoutFileName(), R"([LayoutNames]
L0=Adressen
[L0_Printer]
Rows=4
Cols=2
[L0_FieldList]
Field0=Name,"",1,4,10,40,0,
Field1=Linie,"",11,10,60,50,0,
)");
    Layout.ReadFromFile();
  }
  void Edit(const std::function<void(TVNLabelEditorForm &)> &steps)
  {
    EditorTest::Edit<TVNLabelEditorForm>(Layout, [&](TVNLabelEditorForm &form) {
      // The canvas belongs to the window, so it is found again for each one and is meant for use
      // within the steps.
      Canvas = form.findChild<TVNLabelFieldsEditor *>();
      steps(form);
    });
  }
  void ClickAt(int x, int y, Qt::MouseButton button = Qt::LeftButton, Qt::KeyboardModifiers modifiers = {})
  {
    // Millimetres become pixels at the zoom the editor opens with. After zooming in these places
    // no longer fit.
    QTest::mouseClick(Canvas, button, modifiers, QPoint(x, y) * MM);
  }
  static QString Places(const TLabelFeldListe &fields)
  {
    QStringList places;
    for (const TLabelFeld &feld : fields)
      places += QString("%1,%2,%3").arg(feld.XPos).arg(feld.YPos).arg(feld.Breite);
    return places.join(' ');
  }

  TVNLabelLayout Layout;
  TVNLabelFieldsEditor *Canvas = nullptr;
};

TEST_F(LabelEditorTest, PaperHasTheLabelAsItWasDesigned)
{
  Edit([&](TVNLabelEditorForm &form) {
    // A first editor moves the name and answers no, so the places checked below are still those of
    // the file.
    Drag(Canvas, QPoint(20, 8) * MM, QPoint(30, 30) * MM);
    Script.Expect("Aenderungen speichern?", mrNo);
    Press(form, "miClose");
  });
  EXPECT_EQ(Places(Layout.FeldListe), "4,10,40 10,60,50");

  const QRect areas[] = {{0, 0, 101, 25}, {0, 26, 55, 25}, {0, 55, 95, 10}}; // name, text and line, in millimetres
  // The same areas serve both pictures: times 4 for the pixels of the editor, times 10 for tenths
  // on paper.
  const auto scaled = [](const QRect &area, int by) { return QRect(area.topLeft() * by, area.size() * by); };
  QList<QRectF> shown;
  QRectF logo;
  Edit([&](TVNLabelEditorForm &form) {
    // The name goes from 4,10 to 10,18. Its right edge is then at 50, and pulling it by 30 makes
    // the width 40 + 30 = 70.
    Drag(Canvas, QPoint(20, 8) * MM, QPoint(6, 8) * MM);
    Drag(Canvas, QPoint(50, 16) * MM, QPoint(30, 0) * MM);
    EXPECT_EQ(form.Items.Lead->Breite, 70);
    ClickAt(20, 16, Qt::RightButton);
    TakePicture(form, "LabelEditor");
    Press(form, "midtRight");
    ClickAt(20, 16, Qt::RightButton);
    Press(form, "miXAll"); // so that its place depends on the size of the label
    PressKey(Qt::Key_Escape);
    Press(form, "miInsert");
    // The new field is moved 5 to the right by the mouse and 1 more by the arrow key, which gives
    // the 6 in the saved place.
    Drag(Canvas, QPoint(20, 2) * MM, QPoint(5, 36) * MM);
    PressKey(Qt::Key_Right);
    ClickAt(20, 38, Qt::RightButton);
    EnterText(form, "Sieger");
    ClickAt(20, 38, Qt::RightButton);
    ChooseBold(form, "miFont", 24);
    logo = PlaceLogo(form, {60, 5});
    for (const QRect &area : areas)
      shown += Painted(Canvas, scaled(area, MM), IsBlack);
    Script.Expect("Aenderungen speichern?", mrYes);
    Press(form, "miClose");
  });
  // A field over the whole width is stored with X 0 and a width of 1000, not with its size in
  // millimetres.
  EXPECT_EQ(Places(Layout.FeldListe), "0,18,1000 6,40,40 10,60,50");

  Layout.PdfFileNAme = Pdf;
  OnNextDialog([](QWidget &dialog) { Press(dialog, "btn_OK"); }); // without a question about the margins
  ASSERT_EQ(CreateDlg<TVNLabelPrintPdfForm>(nullptr, Layout)->ShowModal(), mrOk);
  Layout.SavePdfSettings();
  TVNLabelPrintPDF output("Test", Layout);
  output.WriteNewLabel();
  output.WriteFeld("Name", fidName);
  ASSERT_TRUE(output.Print());
  TakePdfPictures(Pdf, "LabelEditor_Papier");
  const QPointF corner(PdfMargin, PdfMargin);
  for (int i = 0; i < shown.size(); ++i)
    ExpectSamePlace(Printed(Pdf, scaled(areas[i], 10).translated(corner.toPoint()), IsBlack),
                    shown[i].translated(corner));
  ExpectSamePlace(Printed(Pdf, {0, 0, 2100, 900}, IsLogo), logo.translated(corner));
  // The name is right-aligned over the whole label, so it ends at 101 mm, which is 1010 tenths.
  EXPECT_NEAR(PdfWord(Pdf, "Name").right() - corner.x(), 1010, Tolerance);
  EXPECT_NEAR(PdfWord(Pdf, "Sieger").left() - corner.x(), 60, Tolerance);
}

TEST_F(LabelEditorTest, ThePdfFollowsTheSheetUntilItHasAPageOfItsOwn)
{
  const auto saveWithLeftMargin = [&](int mm) {
    Edit([&](TVNLabelEditorForm &form) {
      OnNextDialog([&](QWidget &sheet) {
        Control<TVNSpinEdit>(sheet, "fld_DrLRand")->SetValue(mm);
        Press(sheet, "btn_OK");
      });
      Press(form, "miLayoutDef");
      Press(form, "miPost");
    });
    return GetPdfPage(Layout).Margins;
  };
  EXPECT_EQ(saveWithLeftMargin(12), QMargins(120, 40, 40, 40));
  EXPECT_EQ(saveWithLeftMargin(15), QMargins(150, 40, 40, 40));
  Layout.PdfORand = 200;
  Layout.SavePdfSettings();
  // The PDF settings were saved with 150 on the left and 200 at the top, so the sheet's new margin
  // of 9 mm no longer reaches the PDF.
  EXPECT_EQ(saveWithLeftMargin(9), QMargins(150, 200, 40, 40));
}

TEST_F(LabelEditorTest, SeveralFieldsAreSelectedMovedAlignedAndDeleted)
{
  Edit([&](TVNLabelEditorForm &form) {
    const auto places = [&] { return Places(form.Items.FeldListe()); };
    ClickAt(20, 8, Qt::RightButton);
    PressKey(Qt::Key_Escape);
    EXPECT_FALSE(form.Geaendert());
    // The drag starts on empty ground and spans a frame around both fields, which selects them.
    Drag(Canvas, QPoint(90, 68) * MM, QPoint(-89, -67) * MM);
    Drag(Canvas, QPoint(20, 8) * MM, QPoint(-10, 2) * MM);
    // The selection moves as one. The name can go only 4 to the left before it meets the edge, so
    // the line also moves by 4, from 10 to 6, and not by 10.
    EXPECT_EQ(places(), "0,12,40 6,62,50");
    Press(form, "miAdjustFields");
    Press(form, "miAFWIdth");
    Press(form, "miDuplicate");
    // Both get the width of the name, and the copies lie 1 mm to the right and below.
    EXPECT_EQ(places(), "0,12,40 6,62,40 1,13,40 7,63,40");
    // The copies are selected after duplicating. This click takes the one at 1,13 out again, so
    // Delete removes only the one at 7,63.
    ClickAt(20, 12, Qt::LeftButton, Qt::ControlModifier);
    PressKey(Qt::Key_Delete);
    EXPECT_EQ(places(), "0,12,40 6,62,40 1,13,40");

    ClickAt(20, 12, Qt::RightButton);
    QTest::keyClicks(Control<QWidget>(form, "fld_DefListe"), "V");
    Press(form, "miXAll");
    Drag(Canvas, QPoint(20, 12) * MM, QPoint(10, 10) * MM);
    // The field on top is the copy at 13, so 10 more gives 23. The sideways part of the drag has
    // no effect on a field that is as wide as the label.
    EXPECT_EQ(form.Items.Lead->WritetoIniString(), R"(Verein,"",2,0,23,1000,0,)");

    for (int i = 0; i < 3; ++i)
      Press(form, "miZoomIn");
    EXPECT_FALSE(Control<QWidget>(form, "miZoomIn")->isEnabled());
    // After three steps of zoom a millimetre has 13 pixels. The drag by 5 mm takes the field from
    // 23 to 28.
    Drag(Canvas, QPoint(20, 22) * 13, QPoint(0, 5) * 13);
    EXPECT_EQ(form.Items.Lead->YPos, 28);
  });
}

TEST_F(LabelEditorTest, FieldsBeyondASmallerLabelAreToldRecalledAndPrinted)
{
  Edit([&](TVNLabelEditorForm &form) {
    OnNextDialog([](QWidget &sheet) {
      Control<TVNSpinEdit>(sheet, "fld_AnzReihen")->SetValue(8);
      Press(sheet, "btn_OK");
    });
    // Eight rows leave labels about 36 mm high, so the line at 60 is outside and is named. The
    // first recall brings back that one field, the second finds none.
    Script.Expect("einige Felder ausserhalb des Etiketts.\r\nLinie")
        .Expect("Anzahl zurueckgeholte Felder: 1")
        .Expect("keine Felder");
    Press(form, "miLayoutDef");
    Press(form, "miRecall");
    Press(form, "miRecall");
    Script.Expect("Aenderungen speichern?", mrYes);
    Press(form, "miDrucker");
  });
  EXPECT_EQ(Places(Layout.FeldListe), "0,1,50 4,10,40");
  // Two columns of eight labels make 16 names on the sheet.
  EXPECT_EQ(PdfPages(QDir(Folder("Jobs")).entryInfoList({"*.pdf"}).at(0).filePath()).join("").count("Name"), 16);
}

TEST_F(LabelEditorTest, ATextAsWideAsTheLabelIsInside)
{
  const auto save = [&](int columns, int width) {
    Layout.AnzSpalten = columns;
    Layout.FeldListe = {{"Name", {}, 0, 10, width, tfLeft, fidName}};
    Layout.SavePrinterSettings();
    Layout.SaveLAyoutSettings();
  };
  Layout.LRandMM = Layout.RRandMM = 5;
  save(4, 50);
  // Four columns share 210 less 10 mm, so a text of 50 is a hair wider than the label that the
  // editor works out. It still has to open without a question.
  Edit([](TVNLabelEditorForm &form) { EXPECT_LT(form.Items.SizeMM.width(), 50); }); // by rounding

  save(3, 70);
  // Three columns on a page without margins are exactly 70 mm wide, so the text just fits on the
  // PDF, though on the sheet the label is narrower.
  Layout.PdfLRand = Layout.PdfRRand = 0;
  Layout.PdfFileNAme = Pdf;
  Layout.SavePdfSettings();
  TVNLabelPrintPDF output("Test", Layout);
  output.WriteNewLabel();
  EXPECT_TRUE(output.Print());
}

TEST_F(LabelEditorTest, ShippedLabelsOpenWithoutAWarning)
{
  const QFileInfoList files = QDir(Cfg.GetAppDefaultVerz()).entryInfoList({"*.vnlbl"});
  ASSERT_FALSE(files.isEmpty());
  for (const QFileInfo &file : files) {
    ASSERT_TRUE(Layout.ReadFromFile(file.filePath()));
    Edit([&](TVNLabelEditorForm &form) {
      EXPECT_FALSE(form.Items.FindOutside()) << file.fileName();
      for (const TLabelItem &item : form.Items.Items) // nothing looks empty, and is tidied up
        EXPECT_FALSE(item.IsGrafik ? item.PictureSize.isEmpty() : item.DisplayText().isEmpty()) << file.fileName();
      if (file.baseName() == "L005500902")
        TakePicture(form, "LabelEditor_Abschnitt");
    });
  }
}

TEST_F(LabelEditorTest, CaptionsOfShippedLabelsFitInEachLanguage)
{
  TMLTranslator translator(nullptr, {}, JoinPath(ProgramDataFolder(), "Tolvaro.MLF"));
  for (const int language : {2, 3}) {
    translator.SetLanguage(language);
    for (const QFileInfo &file : QDir(Cfg.GetAppDefaultVerz()).entryInfoList({"*.vnlbl"}))
      for (int id = 0; id < 3 && Layout.ReadFromFile(file.filePath(), id); ++id)
        for (const TLabelFeld &feld : Layout.FeldListe)
          if (feld.FeldId == fidText) {
            // At 25.4 dots per inch a dot is a millimetre, so the width of the text can be
            // compared with that of the field.
            EXPECT_LE(GetTextWidth(feld.Font.value_or(Layout.DefaultFont), feld.GetFixedText(), 25.4), feld.Breite)
                << file.fileName() << id << feld.GetFixedText();
          }
  }
}

TEST_F(LabelEditorTest, APictureFollowsTheLowerCornerThatIsDragged)
{
  Edit([&](TVNLabelEditorForm &form) {
    PlaceLogo(form, {10, 5});
    const TLabelItem &logo = form.Items.Items.back();
    const QRectF before = form.Items.RectOf(logo);
    QTest::mouseClick(Canvas, Qt::LeftButton, {}, Canvas->RectOf(logo).center());
    // The upper edge stays where it was. By the proportions of the logo, 12 mm more in width are 5
    // mm more in height.
    Drag(Canvas, Canvas->RectOf(logo).bottomRight(), QPoint(12, 5) * MM);
    EXPECT_NEAR(form.Items.RectOf(logo).top(), before.top(), 1);
    EXPECT_EQ(form.Items.RectOf(logo).width(), before.width() + 12);
    Script.Expect("Aenderungen speichern?", mrNo);
    Press(form, "miClose");
  });
}

TEST_F(LabelEditorTest, ALargePictureIsFittedAndAMissingOneKeepsItsNameAndSize)
{
  QImage(3000, 3000, QImage::Format_Mono).save(Logo);
  TLabelItems items;
  items.SizeMM = {70, 36};
  // The Y of a picture is its lower edge: with 30 and a height of 12 it begins at 18 once the file
  // is found.
  items.Load({}, {{"/gone/logo.png", 5, 30, 12}});
  EXPECT_EQ(items.GrafikListe()[0].WritetoIniString(), R"("/gone/logo.png",5,30,12,0,)");
  items.LoadImage(items.Items.front(), Logo); // found again
  EXPECT_EQ(items.RectOf(items.Items.front()), QRectF(5, 18, 12, 12));
  // Now there is a picture already, so this one is placed as a new choice: as large as the label
  // allows, 35 mm within a height of 36.
  items.LoadImage(items.Items.front(), Logo);
  EXPECT_EQ(items.RectOf(items.Items.front()), QRectF(5, 0, 35, 35));
  EXPECT_FALSE(items.FindOutside());
}

} // namespace
