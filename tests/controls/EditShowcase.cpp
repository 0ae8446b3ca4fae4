#include "foundation/controls/Build.h"
#include "foundation/controls/VNCheckCombobox.h"
#include "foundation/controls/VNDateEdit.h"
#include "foundation/controls/VNListbox.h"
#include "foundation/controls/VNMemoEdit.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNPasswordEdit.h"
#include "foundation/controls/VNSpinEdit.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/text/LocaleFormats.h"
#include "foundation/text/MLTranslator.h"
#include "kit/TestKit.h"

namespace {

// A window with one of each input control; its picture is to be looked at.
class TEditShowcase : public QWidget
{
public:
  TEditShowcase()
  {
    TBuild page(this);
    TBuild columns = page.Row();
    BuildEdits(columns.Column());
    BuildChoices(columns.Column());
  }
  TVNTextEdit *fld_Text, *fld_Fehler, *fld_Pfad, *fld_Fest;

private:
  void BuildEdits(TBuild column)
  {
    TBuild edits = column.Panel("gb_Eingabe", "Eingabe");
    edits.Add(VN(fld_Text), "Text");
    fld_Text->setText("Orientierungslauf");
    edits.Add(VN(fld_Fehler), "Falsch");
    fld_Fehler->setText("abc");
    edits.Add<TVNIntegerEdit>("fld_Zahl", "Zahl")->SetValue(1234);
    auto *amount = edits.Add<TVNCurrencyEdit>("fld_Betrag", "Betrag");
    amount->SetShowCurrency(true);
    amount->SetValue(12.5);
    edits.Add<TVNWKZeitEdit>("fld_Zeit", "Zeit")->SetWert(394000);
    edits.Add<TVNDateEdit>("fld_Datum", "Datum")->SetDate(QDate(2026, 3, 5));
    auto *spin = edits.Add<TVNSpinEdit>("fld_Etappe", "Etappe");
    spin->SetPrefix("Nr.");
    spin->SetValue(12);
    auto *beside = edits.Beside<TVNSpinEdit>("fld_Anzahl");
    beside->SetButtonsBeside(true);
    beside->SetValue(12);
    edits.Add<TVNPasswordEdit>("fld_Passwort", "Passwort")->setText("geheim");
    edits.Add(VN(fld_Pfad), "Ordner");
    fld_Pfad->setText("/home/user/Dokumente/Wettkaempfe/2026/Herbstlauf im langen Tal");
    fld_Pfad->SetRightButton("Ordner", "Ordner auswaehlen");
    fld_Pfad->ShowTextRight();
    edits.Add(VN(fld_Fest), "Fest");
    fld_Fest->setText("nur Anzeige");
    fld_Fest->setReadOnly(true);
    auto *off = edits.Add<TVNTextEdit>("fld_Aus", "Gesperrt");
    off->setText("gesperrt");
    off->setEnabled(false);
    edits.Add<TVNMemoEdit>("fld_Notiz", "Notiz")->SetText("Mehrere\nZeilen\nText\nmit\nRollbalken");
  }
  void BuildChoices(TBuild column)
  {
    TBuild choices = column.Panel("gb_Auswahl", "Auswahl");
    choices.Add<TVNWKZeitFormatCombo>("fld_Format", "Zeitformat");
    choices.Add<TVNWKZeitAbsCombo>("fld_Abs", "Anzeige");
    choices.Add<TVNNAmeLayoutCombo>("fld_Name", "Namen");
    choices.Add<TVNSortModeCombo>("fld_Sort", "Sortierung");
    choices.Add<TVNFontCombobox>("fld_Schrift", "Schrift");
    choices.Add<TVNFontSizeCombobox>("fld_Groesse", "Groesse")->SetFontSize(11);
    auto *clubs = choices.Add<TVNCheckCombobox>("fld_Vereine", "Vereine");
    clubs->ClearCheckItems();
    for (const char *club : {"Ansbach", "Bremen", "Celle"})
      clubs->AddCheckItem(club, true);
    clubs->SetChecked(0, false);
    auto *list = choices.Add<TVNListbox>("fld_Sprache", "Sprache");
    list->addItems({"Deutsch", "English"});
    list->setCurrentRow(0);
    auto *fields = choices.Add<TVNAdvancedListbox>("fld_Spalten", "Spalten");
    fields->AddCheckItem("Name", true);
    fields->AddCheckItem("Verein", false, "mit Ort");
    fields->AddItem("Markiert", "*");
  }
};

class EditShowcaseTest : public TAppTest, public testing::WithParamInterface<int>
{
};

INSTANTIATE_TEST_SUITE_P(Languages, EditShowcaseTest, testing::Values(2, 3));

TEST_P(EditShowcaseTest, EveryControlHasRoomForItsText)
{
  SetLocaleFormats(GetParam() == 2 ? QLocale(QLocale::German, QLocale::Germany) : QLocale(QLocale::English));
  TMLTranslator translator(nullptr);
  translator.SetLanguage(GetParam());
  TEditShowcase window;
  MLTranslateForm(&window);
  window.show();
  window.activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
  window.fld_Text->setFocus();
  ShowControlFehler(window.fld_Fehler, "Ungueltige Eingabe");
  for (const QWidget *control : window.findChildren<QWidget *>(QRegularExpression("^fld_"))) {
    EXPECT_GE(control->width(), control->minimumSizeHint().width()) << control->objectName().toStdString();
    EXPECT_GE(control->height(), control->minimumSizeHint().height()) << control->objectName().toStdString();
  }
  const std::unique_ptr<QMenu> menu(window.fld_Text->createStandardContextMenu());
  EXPECT_EQ(menu->actions()[0]->text().startsWith("&Rückgängig"), GetParam() == 2);
  EXPECT_GE(window.fontMetrics().lineSpacing(), 13); // lines do not touch each other
  TakePicture(window, QString("Edits%1").arg(GetParam()));
  SetLocaleFormats(QLocale());
}

} // namespace
