/*
 * Sets up a spin box for decimals to hold whole numbers, and adapts its surrounding text and its
 * width.
 */
#include "foundation/controls/VNSpinEdit.h"

#include "foundation/text/LocaleFormats.h"

TVNSpinEdit::TVNSpinEdit(QWidget *parent)
    : TVNInput<QDoubleSpinBox>(parent)
{
  setLocale(LocaleFormats().Locale);
  setDecimals(0);
  setRange(0, 100);
  setAlignment(Qt::AlignRight);
  connect(this, &QDoubleSpinBox::valueChanged, this, &TVNSpinEdit::Changed);
}

void TVNSpinEdit::SetPrefix(const QString &prefix, bool behind)
{
  setPrefix(behind || prefix.isEmpty() ? QString() : prefix + ' ');
  setSuffix(!behind || prefix.isEmpty() ? QString() : ' ' + prefix);
}

bool TVNSpinEdit::CheckInput()
{
  // Takes over text that is still being typed; the spin box corrects unusable input itself, so
  // there is no failure to report.
  interpretText();
  return true;
}

QSize TVNSpinEdit::sizeHint() const
{
  const QSize size = TVNInput::sizeHint();
  // Buttons side by side need more width: a height of 24 adds 28.
  return buttonSymbols() == PlusMinus ? size + QSize(size.height() + 4, 0) : size;
}
