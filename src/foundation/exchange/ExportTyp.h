#pragma once

#include <QtGlobal>

// Kinds of files to import and export: prtxt is the text for the press, XML is IOF 2.0.3 and XML3 is IOF 3.0.
enum class TExportTyp : quint8 { CSV, XML, prtxt, XML3 };
