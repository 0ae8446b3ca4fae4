/*
 * Writes small translation files and checks what MLTranslate returns while a TMLTranslator exists,
 * since that object supplies the texts for the global function. SetLanguage takes the column
 * number counted from 1, so 2 is Deutsch and 3 is English here. Further tests cover overrides from
 * an ini file, unusable files and the texts of a window.
 */
#include "foundation/text/MLTranslator.h"
#include "foundation/text/MLTranslate.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QMenu>

namespace {
class MLTranslatorTest : public TAppTest
{
protected:
  QString MLFile(const QString &text, TEncoding encoding = TEncoding::Utf8) const
  {
    // The name is fixed, so each call replaces the file of the one before.
    const QString fileName = JoinPath(Folder(), "Test.MLF");
    WriteTextFile(fileName, text, encoding);
    return fileName;
  }
  QString CfgFile() const { return JoinPath(Folder(), "MLTranslator.ini"); }

  // The first line names the languages. Below it are a line without columns, a key repeated in
  // other case, a text with a line break mark and a row that lacks English.
  const QString Texts = "Native¦Deutsch¦English¦\r\n"
                        "a comment\r\n"
                        "Oeffnen¦Öffnen¦Open¦\r\n"
                        "OEFFNEN¦Zweites¦Second¦\r\n"
                        "Zwei\\\\nZeilen¦Zwei\\\\nZeilen¦Two\\\\nlines¦\r\n"
                        "Verein¦Verein¦Club¦\r\n"
                        "Nur Deutsch¦Ja¦\r\n";
};
} // namespace

TEST_F(MLTranslatorTest, TranslatesByTheNativeText)
{
  EXPECT_EQ(MLTranslate(" Zwei\\\\nZeilen "), " Zwei\\\\nZeilen "); // nothing changes without a translator
  for (const TEncoding encoding : {TEncoding::Utf8, TEncoding::Ansi}) {
    TMLTranslator translator(nullptr, {}, MLFile(Texts, encoding));
    EXPECT_EQ(translator.LanguageList, QStringList({"Native", "Deutsch", "English"}));
    // Before the first SetLanguage the native wording comes back, but already trimmed and with its
    // mark turned into a real line break.
    EXPECT_EQ(MLTranslate(" Zwei\\\\nZeilen "), "Zwei\r\nZeilen");
    translator.SetLanguage(2);
    EXPECT_EQ(MLTranslate("oeffnen "), "Öffnen");
    translator.SetLanguage(3);
    EXPECT_EQ(MLTranslate("Oeffnen"), "Open"); // the first of two lines holds
    EXPECT_EQ(MLTranslate("Zwei\\\\nZeilen"), "Two\r\nlines");
    // Without an English column the native text is returned, not the German "Ja".
    EXPECT_EQ(MLTranslate("Nur Deutsch"), "Nur Deutsch");
  }
}

TEST_F(MLTranslatorTest, OverridesReplaceSingleTranslations)
{
  // Overrides are stored before the translator is built and the language chosen. They also supply
  // a translation that the file lacks, as for "Nur Deutsch".
  TMLTranslatorCfg(CfgFile()).SaveTranslation("Verein", "Society");
  TMLTranslatorCfg(CfgFile()).SaveTranslation("Nur Deutsch", "German only");
  TMLTranslator translator(nullptr, CfgFile(), MLFile(Texts));
  translator.SetLanguage(3);
  EXPECT_EQ(MLTranslate("Verein") + MLTranslate("Nur Deutsch") + MLTranslate("Oeffnen"), "SocietyGerman onlyOpen");

  translator.AllowMLTranslatorCfg = false;
  // The language stays the same, but the call is needed: the changed switch is followed by a new
  // SetLanguage before the result is checked.
  translator.SetLanguage(3);
  EXPECT_EQ(MLTranslate("Verein"), "Club");

  translator.AllowMLTranslatorCfg = true;
  // Saving an empty text withdraws the override, and the "Club" of the file holds again.
  TMLTranslatorCfg(CfgFile()).SaveTranslation("Verein", "");
  translator.SetLanguage(3);
  EXPECT_EQ(MLTranslate("Verein"), "Club");
}

TEST_F(MLTranslatorTest, WorksWithoutAUsableFileAndNamesIt)
{
  TMLTranslator translator(nullptr, {}, JoinPath(Folder(), "none.MLF"));
  // Without a file there are still three languages to choose from, and texts come back in their
  // native form.
  EXPECT_EQ(translator.LanguageList.size(), 3);
  EXPECT_EQ(translator.Language(), 3);
  translator.SetLanguage(2);
  EXPECT_TRUE(translator.MissingFile().endsWith("none.MLF"));
  EXPECT_EQ(MLTranslate("Oeffnen"), "Oeffnen");

  // Too few columns, a great many or none at all make the header unusable, and the built-in list
  // takes its place.
  for (const char *header : {"Native¦", "a¦a¦a¦a¦a¦a¦a¦a¦a¦a¦a¦a¦a¦a¦a¦a¦a¦", ""}) {
    const TMLTranslator other(nullptr, {}, MLFile(header));
    EXPECT_EQ(other.LanguageList, QStringList({"Native", "Deutsch", "English"})) << header;
  }
}

TEST_F(MLTranslatorTest, SwitchesTheMainWindowButNoDialogAndNoInput)
{
  QWidget window;
  window.setObjectName("WKMainForm");
  window.setWindowTitle("Verein");
  // The object name decides: the label without one keeps its text in both languages.
  const auto add = [&](auto *widget, const char *name) {
    widget->setObjectName(name);
    return widget;
  };
  auto *label = add(new QLabel("Oeffnen", &window), "lbl_Open");
  label->setToolTip("\tVerein");
  auto *nameless = new QLabel("Oeffnen", &window);
  // The content of the edit field is input and must stay, while its placeholder is translated.
  auto *edit = add(new QLineEdit("Verein", &window), "fld_Name");
  edit->setPlaceholderText("Verein");
  auto *menu = add(new QMenu("Verein", &window), "sm_Club");
  auto *action = add(menu->addAction("Oeffnen"), "mi_Open");
  auto *dialog = add(new QDialog(&window), "Dlg");
  dialog->setWindowTitle("Verein");

  const auto texts = [&] {
    return QStringList{window.windowTitle(),    label->text(),  label->toolTip(),
                       nameless->text(),        edit->text(),   menu->title(),
                       edit->placeholderText(), action->text(), dialog->windowTitle()}
        .join('|');
  };
  TMLTranslator translator(&window, {}, MLFile(Texts));
  // Has to run before the first SetLanguage. Going from English to German needs the native
  // "Oeffnen", which can no longer be read from a label that shows "Open".
  translator.SaveOwnerNative();
  translator.SetLanguage(3);
  EXPECT_EQ(texts(), "Club|Open|Club|Oeffnen|Verein|Club|Club|Open|Verein");
  translator.SetLanguage(2);
  EXPECT_EQ(texts(), "Verein|Öffnen|Verein|Oeffnen|Verein|Verein|Verein|Öffnen|Verein");
  EXPECT_EQ(translator.FindOwnerNative(label, "text"), "Oeffnen");
  // Translates the dialog once, to German. The later SetLanguage does not reach it, although it is
  // a child of the window.
  MLTranslateForm(dialog);
  translator.SetLanguage(3);
  EXPECT_EQ(dialog->windowTitle(), "Verein"); // until it is next created
}
