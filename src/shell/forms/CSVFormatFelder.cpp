/*
 * Fills a dialog group with the delimiter controls for CSV files, starting from the values in
 * AppCfg. Build must run first, as the other methods work on the controls it sets up. Store writes
 * the choice back to AppCfg, while Delimiter and Text answer from the controls as they stand,
 * stored or not.
 */
#include "shell/forms/CSVFormatFelder.h"

#include "foundation/controls/VNCustomEdit.h"
#include "foundation/settings/AppCfg.h"

// The index of "Anderes" in the list that Build fills, the one choice that enables the field for
// an own character.
constexpr int OwnDelimiter = 4;

void TCSVFormatFelder::Build(TBuild &group)
{
  group.Add(VN(fld_CSVDelimiter), "Trennzeichen");
  group.Beside(VN(fld_CSVDelimiterChar));
  group.Add(VN(fld_CSVStringDelimiter), "Text-Begrenzungszeichen");
  fld_CSVDelimiterChar->SetMaxLength(1);
  fld_CSVDelimiterChar->setFixedWidth(40);

  for (const MLText &name : QList<MLText>{"Tab", "Semikolon", "Komma", "Leerzeichen", "Anderes"})
    fld_CSVDelimiter->addItem(MLTranslate(name));
  // A stored number beyond the list, say 7, becomes 4, so that the box does not stand without a
  // choice.
  fld_CSVDelimiter->setCurrentIndex(std::min<int>(AppCfg->CSVDelimiter, OwnDelimiter));
  fld_CSVDelimiterChar->setText(AppCfg->CSVDelimiterChar);
  fld_CSVStringDelimiter->addItems({"\"", "'", MLTranslate("Keins")});
  fld_CSVStringDelimiter->setCurrentIndex(AppCfg->CSVStringDelimiter);
  Connect(fld_CSVDelimiter, &TVNCombobox::Changed, fld_CSVDelimiter, [this] { UpdateChar(); });
  UpdateChar();
}

void TCSVFormatFelder::SetEnabled(bool enabled)
{
  fld_CSVDelimiter->setEnabled(enabled);
  fld_CSVStringDelimiter->setEnabled(enabled);
  UpdateChar();
}

void TCSVFormatFelder::UpdateChar()
{
  fld_CSVDelimiterChar->setEnabled(fld_CSVDelimiter->isEnabled() && fld_CSVDelimiter->currentIndex() == OwnDelimiter);
}

void TCSVFormatFelder::Store() const
{
  AppCfg->CSVDelimiter = quint8(fld_CSVDelimiter->currentIndex());
  AppCfg->CSVStringDelimiter = quint8(fld_CSVStringDelimiter->currentIndex());
  // front() needs a text, so the caller makes sure of one before Store. With another choice the
  // stored character stays as it was.
  if (fld_CSVDelimiterChar->isEnabled())
    AppCfg->CSVDelimiterChar = fld_CSVDelimiterChar->text().front();
}

QChar TCSVFormatFelder::Delimiter() const
{
  return GetCSVDelimiter(fld_CSVDelimiter->currentIndex(),
                         fld_CSVDelimiterChar->text().isEmpty() ? QChar() : fld_CSVDelimiterChar->text().front());
}

QString TCSVFormatFelder::Text() const
{
  return fld_CSVDelimiter->currentText() + " / " + fld_CSVStringDelimiter->currentText();
}
