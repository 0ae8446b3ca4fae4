#pragma once

#include "foundation/report/FeldKatalog.h"
#include "foundation/text/MLTranslate.h"
#include "platform/canvas/Font.h"

#include <QList>
#include <optional>

const int LabelBreiteGanz = 1000; // as wide as the label

// A text on a label, in whole millimetres from the label's corner.
struct TLabelFeld {
  MLText Feldname;   // as the list offers it
  QString FixedText; // only of fidText
  int XPos = -1;
  int YPos = -1; // the baseline of the text
  int Breite = -1;
  quint8 Format = 0; // TTextFormat
  int FeldId = fidText;
  std::optional<TFont> Font; // none: the layout's default font

  bool IsFixed() const { return FeldId == fidText || FeldId == fidLinie; } // the same on every label
  // A text without one of its own shows its name, translated: so shipped layouts have captions in each language.
  QString GetFixedText() const;
  QString GetDescription() const;
  QString WritetoIniString() const;
  bool ReadFromIniString(const QString &text); // false at a number that is none
};

using TLabelFeldListe = QList<TLabelFeld>;
