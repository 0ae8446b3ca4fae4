#pragma once
// Courses from the text files of course setting programs and from the list of courses as CSV.

#include "imports/BahnSatz.h"

enum TBahnFormat { bfCSV = 0, bfCondes = 1, bfOCAD = 2, bfXML = 3 }; // as the settings file keeps it

// All courses of the text. Throws EImportFehler for a text of another format, and for one that ends in the middle of a
// course. The layout is what a CSV file must begin with.
std::vector<TBahnSatz> ReadBahnText(TBahnFormat format, const QString &text, const QString &layout);
