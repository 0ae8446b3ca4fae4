#pragma once
// Controls and punches as texts, and what the kinds of course checks have in common.

#include <QString>

struct TPostenNr {
  int PNr = 0; // position in the course, 0 = not given
  int CodeNr = -1;
};

QString GetPostenStr(int pNr, int codeNr); // "3 (45)", or "45" without a position; 999 is the finish punch
TPostenNr ParsePostenStr(const QString &text);

enum TOpTyp { opControl = 0, opStart = 1, opClear = 2, opCheck = 3, opFinish = 9, opOhneChip = 255 };
QString GetOpTypText(int opTyp); // what a punch is for

bool IsCodeCheckTypTeiler(int codeCheckTyp); // uses the course's divider control
bool IsCodeCheckTypMix(int codeCheckTyp);    // part of the controls in any order
