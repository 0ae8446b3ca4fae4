#pragma once
// From lines to pages. Knows heights, no device: the same report has the same pages on every printer and as PDF. All
// lengths are in tenths of a millimetre, from the upper margin of the page downward.

#include "foundation/report/VNReportWriter.h"

enum class TPageLineKind {
  Report,    // Line is the index in the report
  SubHeader, // the same, repeated at the top of a further page of the group
  Continued, // a repeated group header with "(Forts.)"
  Captions,  // Line is the number of the line definition
};

struct TPageLine {
  TPageLineKind Kind;
  int Line;
  int Top, Height;
};

struct TReportPage {
  int Number = 1;            // as printed
  bool IsTrennseite = false; // a group begins here because each one begins a page
  int IdNr = IdNrNone;       // of the group that begins it
  QList<TPageLine> Lines;
};

struct TPagingSetup {
  int DruckHoehe = 0; // height between the margins
  int DefLineH = 0;   // of the default font
  int HeadH = 0;      // of the page header; without one there are no captions either
  bool DoPrintHeader = true;
  bool SeitenTrennen = false; // every group begins a page
};

// Heights, captions and sub-headers come from the writer's line definitions (SetPrinterLineHeight).
QList<TReportPage> PageReport(const TVNReportWriter &writer, const TPagingSetup &setup);
