#pragma once
// Paper and margins of a layout's PDF. The editors show the printer's page, so the PDF takes that one over.

#include "foundation/report/LayoutFile.h"

#include <QMargins>
#include <optional>

class TVNLabelLayout;
class TVNReportWriter;

inline constexpr int PdfSizes[] = {psA4, psA5, psA3, psLetter, psLegal}; // as the dialogs offer them

struct TPdfPage {
  int Size = psA4;
  TPrinterOrientation Orientation = poPortrait;
  QMargins Margins = {70, 70, 70, 70}; // tenths of a millimetre
  bool operator==(const TPdfPage &) const = default;
};

TPdfPage GetPdfPage(const TLayoutFile &layout);
void SetPdfPage(TLayoutFile &layout, const TPdfPage &page);

// None for a paper that PDFs do not offer.
std::optional<TPdfPage> GetPrinterPage(const TVNLabelLayout &layout);
std::optional<TPdfPage> GetPrinterPage(const TVNReportWriter &writer);
