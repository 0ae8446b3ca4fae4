#pragma once
// The columns of radio controls, in the window that defines them and in the selection of their lists.

#include "platform/grid/GridColumn.h"

class TTable;

TGridColumns FunkpostenSpalten();
inline const QStringList FunkpostenTexte{"KatNr", "KatKurz", "KatLang", "Bahn"}; // the columns that show another text
QString FunkpostenText(const TGridRecord &posten, const QString &spalte, TTable &kat, TTable &bahnen, int etappe);
