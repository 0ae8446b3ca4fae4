/*
 * Turns a label field into one line of a layout file and back, and gives the texts shown for it.
 * Both directions keep one order: name, fixed text, five numbers and last the font, which takes
 * all that is left.
 */
#include "foundation/report/LabelFeld.h"
#include "foundation/report/IniFields.h"

QString TLabelFeld::GetFixedText() const
{
  return FixedText.isEmpty() && Feldname != "Text" ? MLTranslate(Feldname) : FixedText;
}

QString TLabelFeld::GetDescription() const
{
  if (FeldId == fidText)
    return MLTranslate("Text");
  return Feldname.isEmpty() ? QString::number(FeldId) : MLTranslate(Feldname);
}

QString TLabelFeld::WritetoIniString() const
{
  // A comma or a leading quote in an unquoted name would mislead TakeTextField, so such a name is
  // quoted.
  const bool isPlain = !Feldname.contains(',') && !Feldname.startsWith('"');
  return QString("%1,%2,%3,%4,%5,%6,%7,%8")
      .arg(isPlain ? Feldname : QuoteIniField(Feldname), QuoteIniField(FeldId == fidText ? FixedText : QString()),
           QString::number(FeldId), QString::number(XPos), QString::number(YPos), QString::number(Breite),
           QString::number(Format), Font ? FontToStr(*Font) : QString());
}

bool TLabelFeld::ReadFromIniString(const QString &text)
{
  QString value = text;
  Feldname = TakeTextField(value);
  FixedText = TakeQuotedField(value);
  int format = 0;
  if (!TakeNumbers(value, {&FeldId, &XPos, &YPos, &Breite, &format}))
    return false;
  Format = quint8(format);
  // Without this a field read a second time would keep its old font when the line has none.
  Font.reset();
  if (!value.trimmed().isEmpty())
    StrToFont(value, Font.emplace());
  return true;
}
