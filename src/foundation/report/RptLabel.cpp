/*
 * Turns a column into one line of the ini file and back, and works out its captions.
 * SplitSerienText separates the number of a series column from its caption; from then on
 * GetListCaption builds the text from root and number, so that only the root needs a translation.
 */
#include "foundation/report/RptLabel.h"
#include "foundation/report/IniFields.h"

// A translation comes trimmed; the blank between "Posten " and its number stays.
static QString GetListCaption(const TRptLabel &label)
{
  if (!label.IsSerie())
    return MLTranslate(label.OrgText);
  const QString blank = label.OrgTextRoot.endsWith(' ') ? " " : "";
  return MLTranslate(label.OrgTextRoot.trimmed()) + blank + QString::number(label.SerienIndex);
}

QString TRptLabel::GetDescription() const
{
  if (FeldId == fidText)
    return MLTranslate("Text");
  if (FeldId == fidLeereSpalte)
    return MLTranslate("Leere Spalte");
  // The list's caption comes before the user's here, the reverse of GetDisplayText; a column with
  // neither shows its field number.
  for (const QString &text : {GetListCaption(*this), LabelText})
    if (!text.isEmpty())
      return text;
  return QString::number(FeldId);
}

QString TRptLabel::GetDisplayText() const
{
  return LabelText.isEmpty() ? GetListCaption(*this) : LabelText;
}

bool TRptLabel::IsDefaultDisplaytext() const
{
  return !GetDescription().compare(GetDisplayText(), Qt::CaseInsensitive);
}

void TRptLabel::SplitSerienText()
{
  const QString text = OrgText.isEmpty() ? GetDescription() : OrgText;
  // For "P 12" the loop stops at 2, which gives the root "P " and the number 12. Without digits at
  // the end SerienIndex becomes -1.
  int digits = text.size();
  while (digits > 0 && text[digits - 1] >= '0' && text[digits - 1] <= '9')
    --digits;
  if (digits > 0)
    OrgTextRoot = text.left(digits);
  bool isNumber = false;
  const int index = text.mid(digits).toInt(&isNumber);
  SerienIndex = isNumber ? index : -1;
}

QString TRptLabel::WritetoIniString() const
{
  // One call with all texts replaces them in a single pass, so a "%3" inside a caption stays as
  // typed.
  return QString("%1,%2,%3,%4,%5,%6,%7,%8")
      .arg(QuoteIniField(OrgText), QuoteIniField(LabelText), QString::number(FeldId), ShowField ? "1" : "0",
           QString::number(XPos), QString::number(Breite), QString::number(Format),
           Font ? FontToStr(*Font) : QString());
}

bool TRptLabel::ReadFromIniString(const QString &text)
{
  QString value = text;
  OrgText = TakeQuotedField(value);
  LabelText = TakeQuotedField(value);
  int format = Format;
  if (!TakeNumbers(value, {&FeldId}))
    return false;
  ShowField = TakeToken(value) == "1";
  if (!TakeNumbers(value, {&XPos, &Breite, &format}))
    return false;
  constexpr int Widest = 10'000; // a metre: outputs make room for every column
  XPos = std::clamp(XPos, -1, Widest);
  Breite = std::clamp(Breite, -1, Widest);
  Format = quint8(format);
  // A label that is read again must not keep its former font.
  Font.reset();
  if (!value.trimmed().isEmpty())
    StrToFont(value, Font.emplace());
  return true;
}
