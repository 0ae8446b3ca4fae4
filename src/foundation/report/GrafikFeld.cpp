/*
 * Turns a picture entry into one line of a layout file, such as "a.png",10,20,30,1, and reads it
 * back field by field in the same order.
 */
#include "foundation/report/GrafikFeld.h"
#include "foundation/report/IniFields.h"

QString TGrafikFeld::WritetoIniString() const
{
  return QString("%1,%2,%3,%4,%5,")
      .arg(QuoteIniField(Dateiname), QString::number(XPos), QString::number(YPos), QString::number(Breite),
           IsEmitLabel ? "1" : "0");
}

bool TGrafikFeld::ReadFromIniString(const QString &text)
{
  QString value = text;
  Dateiname = TakeTextField(value);
  if (!TakeNumbers(value, {&XPos, &YPos, &Breite}))
    return false;
  IsEmitLabel = TakeToken(value) == "1";
  return true;
}
