#pragma once
// A result as running text for a newspaper: for each group of the report a heading and one paragraph with its runners.

#include "foundation/report/VNReportWriter.h"

using TPresseTextOf = std::function<QString(const TReportZeile &line)>;
QString PresseText(const TVNReportWriter &writer, const TPresseTextOf &heading, const TPresseTextOf &runner);

QString PresseAnzahl(const QString &headerText); // " (12)" of "Herren  (12)"; empty without a count
