#pragma once
// A column of a report line as the layout describes it: which field it shows, where, and how it looks.

#include "foundation/report/FeldKatalog.h"
#include "foundation/text/MLTranslate.h"
#include "platform/canvas/Font.h"

#include <optional>

struct TRptLabel {
  MLText OrgText;     // the caption that the list gave the column
  MLText OrgTextRoot; // series column: the caption without its number
  QString LabelText;  // the user's own caption; empty: the list's
  QString Caption;    // what stands above the column; a list may change it for one report
  bool ShowField = true;
  int XPos = -1, Breite = -1;     // in tenths of a millimetre from the start of the line
  int rgXPos = -1, rgBreite = -1; // in the preview, in pixels
  quint8 Format = 0;              // TTextFormat
  int FeldId = -1;
  int SerienIndex = -1;      // the number within a series of like fields, from 1
  std::optional<TFont> Font; // none: the report's default font
  int AnzSpalten = 0;        // width in average characters

  bool IsSerie() const { return SerienIndex > 0; }
  QString GetDescription() const; // what the layout editor calls it
  QString GetDisplayText() const; // the user's caption, else the list's
  bool IsDefaultDisplaytext() const;
  void SplitSerienText(); // "P 12" becomes "P " and 12

  QString WritetoIniString() const;
  bool ReadFromIniString(const QString &text); // false at a number that is none; what stands before it is read
};
