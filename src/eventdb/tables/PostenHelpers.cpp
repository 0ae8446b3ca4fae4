/*
 * Turns a control's position and code into text and back, names the kinds of punches and groups
 * the kinds of course checks. The finish is a translated word, so writing and parsing have to use
 * the same language.
 */
#include "eventdb/tables/PostenHelpers.h"

#include "foundation/text/Allgemein.h"
#include "foundation/text/MLTranslate.h"

constexpr int ZielCode = 999;

QString GetPostenStr(int pNr, int codeNr)
{
  if (codeNr == ZielCode)
    return MLTranslate("Zielstempel");
  // A code of 0 or less gives an empty text, even with a position.
  if (codeNr <= 0)
    return {};
  const QString code = QString::number(codeNr);
  return pNr > 0 ? QString::number(pNr) + " (" + code + ")" : code;
}

TPostenNr ParsePostenStr(const QString &text)
{
  if (text == MLTranslate("Zielstempel"))
    return {ZielCode, ZielCode};
  if (!text.contains('('))
    return {0, TextToInt(text.trimmed())};
  // "3 (45)" gives position 3 and code 45.
  return {TextToInt(text.section('(', 0, 0).trimmed(), true),
          TextToInt(text.section('(', 1, 1).section(')', 0, 0).trimmed())};
}

QString GetOpTypText(int opTyp)
{
  switch (opTyp) {
  case opStart:
    return MLTranslate("op_Start");
  case opClear:
    return MLTranslate("op_Clear");
  case opCheck:
    return MLTranslate("op_Check");
  case opFinish:
    return MLTranslate("op_Finish");
  // opControl and opOhneChip end here too.
  default:
    return MLTranslate("op_Control");
  }
}

bool IsCodeCheckTypTeiler(int codeCheckTyp)
{
  return codeCheckTyp == 1 || IsCodeCheckTypMix(codeCheckTyp);
}

bool IsCodeCheckTypMix(int codeCheckTyp)
{
  return IsInRange(codeCheckTyp, 10, 12);
}
