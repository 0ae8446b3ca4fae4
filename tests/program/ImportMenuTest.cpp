/*
 * Runs imports from the menu: files are written to a folder, their names typed into the dialog,
 * and then the protocol list and the stored data are checked. Expected questions are put into the
 * script before the command runs, since the dialog holds up the program until it is done.
 */
#include "foundation/controls/VNCustomEdit.h"
#include "kit/ListKit.h"
#include "kit/MainTest.h"

// From the menu through the dialog to the protocol, as the organiser does it.
class ImportMenuTest : public TMainTest
{
protected:
  QString Datei(const QString &name, const QByteArray &inhalt)
  {
    const QString datei = JoinPath(Folder("Import"), name);
    WriteFileAtomic(datei, inhalt);
    return datei;
  }

  // Types each name and presses OK; answers what the dialog says against it.
  QStringList Versuche(const QString &command, const QStringList &dateien, const char *format)
  {
    // The handler is set before Run, which opens the dialog, and fills the list while Run waits.
    // One text is added per file name, with several visible marks joined by a bar; an empty text
    // means that the dialog had no objection.
    QStringList fehler;
    OnNextDialog([&](QWidget &dialog) {
      auto *name = Control<TVNTextEdit>(dialog, "fld_Dateiname");
      for (const QString &datei : dateien) {
        name->setText(datei);
        Click(Control<QWidget>(dialog, format)); // keeps the name
        Click(Control<QWidget>(dialog, "btn_OK"));
        QStringList marken;
        for (const auto *mark : dialog.findChildren<TVNFehlerHintPanel *>())
          if (mark->isVisible())
            marken += mark->text();
        fehler += marken.join('|');
      }
    });
    Run(command);
    return fehler;
  }
};

TEST_F(ImportMenuTest, TheDialogTakesOnlyAFileOfItsKindAndTheListShowsWhatBecameOfIt)
{
  const QString andere = Datei("andere.csv", "Tolva0004;Club-Nr.\n"),
                richtig = Datei("kat.csv", "\"Tolva0003_V12\";Katnr;\n;70;H70;Herren 70\n;;;\n");
  Start();
  Script.Expect("Falsches Format der Import-Datei");
  Script.Expect("Wissen Sie genau", mrYes);
  const QStringList fehler = Versuche(
      "miMldImportKategorien", {"", Folder("Import"), "/gibt/es/nicht.csv", andere, '"' + richtig + '"'}, "rb_CSV");
  // The file of the wrong kind is the fourth name and leaves no mark: it is refused by the message
  // that the script expects. The fifth, in quotation marks, is taken, and the protocol shows it
  // without them.
  EXPECT_EQ(fehler.mid(0, 4),
            QStringList({"Eingabe fehlt", "Geben Sie bitte einen Dateinamen an!", "Ordner nicht gefunden", ""}));
  ASSERT_EQ(Forms().size(), 1);
  const auto *list = qobject_cast<TBaseReportForm *>(Forms().first());
  ASSERT_TRUE(list);
  EXPECT_EQ(ListText(list, {fidMeldung}), MLTranslate("Kategoriennummer fehlt"));
  EXPECT_TRUE(LogText(list).contains(richtig)) << LogText(list);
  EXPECT_EQ(Wert("Kat", 70, "KatKurz"), "H70");

  Script.Expect("Wissen Sie genau", mrNo); // another run asks again, and another layout does not
  Click(list->miRefresh);
  EXPECT_EQ(Wert("Kat", 70, "KatKurz"), "H70");
}

TEST_F(ImportMenuTest, CoursesComeFromTheTextFileOfTheCourseSetter)
{
  const QString datei = Datei("bahnen.txt", ";Neue Bahn;;5.3;120;S1;0.2;31;0.2;32;0.15;F1\r\n");
  Start();
  for (const bool loeschen : {false, true}) {
    Script.Expect("Alle vorhandenen Zuordnungen", loeschen ? mrYes : mrNo);
    if (loeschen)
      Script.Expect("Wissen Sie genau", mrYes);
    EXPECT_EQ(Versuche("miBahnImport", {datei}, "rb_OCAD"), QStringList{""});
    // Answered with no, the import opens no list, so the count is 0; answered with yes, it is 1.
    EXPECT_EQ(Forms().size(), loeschen);
  }
  // value answers null for an empty list, which the next line reports.
  const auto *list = qobject_cast<TBaseReportForm *>(Forms().value(0));
  ASSERT_TRUE(list);
  EXPECT_TRUE(LogText(list).contains(datei)) << LogText(list);
  EXPECT_EQ(Wert("Bahnen1", 9001, "Bez"), "Neue Bahn");
  // The old courses are gone and only the imported one is left.
  EXPECT_EQ(Anzahl("Bahnen1"), 1);
}
