/*
 * Shows a font in controls, with an example text that follows each change. BuildControls fills the
 * controls from FOrgFont, and GetFont puts a font together from them again. ShowExample uses
 * GetFont as well, so the example is drawn with the very font the caller gets.
 */
#include "reports/editors/VNFontForm.h"

namespace {
struct TStyleBox {
  TFontStyle Style;
  const char *Name;
  MLText Caption;
};

const TStyleBox StyleBoxes[] = {{fsBold, "fld_Bold", "Fett"},
                                {fsItalic, "fld_Italic", "Kursiv"},
                                {fsUnderline, "fld_Underline", "Unterstrichen"},
                                {fsStrikeOut, "fld_StrikeOut", "Durchgestrichen"}};
constexpr char ExampleText[] = "AaBbYyZz";
constexpr QSize ExampleSize(340, 80);
} // namespace

TVNFontForm::TVNFontForm(QWidget *owner, const TFont &font)
    : TBaseDlgForm(owner),
      FOrgFont(font)
{
}

void TVNFontForm::BuildControls(TBuild &page)
{
  setWindowTitle("Font");
  const QFont face = ToQFont(FOrgFont); // may load a family, so before the list is made
  TBuild font = page.Panel("gb_Font", "Font");
  font.Add(VN(fld_Name));
  font.Beside(VN(fld_Size));
  font.Beside(VN(fld_Color), "Farbe");
  fld_Name->setFontFilters(QFontComboBox::ScalableFonts);
  fld_Name->setCurrentFont(face);
  // Read back from the box, which may show another family than the one asked for; GetFont compares
  // with this to see whether the user chose a name.
  FOrgFamily = fld_Name->currentText();
  fld_Size->SetFontSize(FOrgFont.Size);
  fld_Color->SetColorValue(FOrgFont.Color);
  // Connected only after the values are set: ShowExample needs fld_Example, which is made further
  // down.
  Connect(fld_Name, &TVNFontCombobox::Changed, this, &TVNFontForm::ShowExample);
  Connect(fld_Size, &TVNCombobox::Changed, this, &TVNFontForm::ShowExample);
  Connect(fld_Color, &TVNColorButton::Changed, this, &TVNFontForm::ShowExample);

  TBuild styles = font.Row();
  for (const TStyleBox &style : StyleBoxes) {
    auto *box = styles.Add<TVNCheckbox>(style.Name, style.Caption);
    box->setChecked(FOrgFont.Style.testFlag(style.Style));
    Connect(box, &TVNCheckbox::Changed, this, &TVNFontForm::ShowExample);
    FStyles.append({style.Style, box});
  }

  page.Panel<TVNWorkPanel>("pn_Example").Add(VN(fld_Example));
  fld_Example->setText(ExampleText);
  fld_Example->setAlignment(Qt::AlignCenter);
  // A fixed size keeps the dialog from growing with the chosen font.
  fld_Example->setFixedSize(ExampleSize);
  ShowExample();
}

// A name that was not touched stays: the layout may go to a computer that has this font.
TFont TVNFontForm::GetFont() const
{
  // Starting from the original keeps whatever has no control here.
  TFont font = FOrgFont;
  if (fld_Name->currentText() != FOrgFamily)
    font.Name = fld_Name->currentText();
  font.Size = fld_Size->FontSize();
  font.Color = fld_Color->ColorValue();
  // Sets or clears each flag, so a style that was switched off goes away too.
  for (const auto &[style, box] : FStyles)
    font.Style.setFlag(style, box->isChecked());
  return font;
}

void TVNFontForm::ShowExample()
{
  const TFont font = GetFont();
  // A QFont has no colour, so the colour goes in through the palette.
  QPalette colors = fld_Example->palette();
  colors.setColor(QPalette::WindowText, font.Color);
  fld_Example->setPalette(colors);
  fld_Example->setFont(ToQFont(font));
}
