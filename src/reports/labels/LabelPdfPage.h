#pragma once
// The size of a label follows from its page. The editor shows the printer's, so the PDF takes that one over.

#include "foundation/report/VNLabelLayout.h"

#include <QMargins>
#include <optional>

struct TLabelPdfPage {
  int Size = psA4;
  TPrinterOrientation Orientation = poPortrait;
  QMargins Margins = {70, 70, 70, 70}; // tenths of a millimetre
  bool operator==(const TLabelPdfPage &) const = default;
};

TLabelPdfPage GetPdfPage(const TVNLabelLayout &layout);
void SetPdfPage(TVNLabelLayout &layout, const TLabelPdfPage &page);
std::optional<TLabelPdfPage> GetPrinterPage(const TVNLabelLayout &layout); // none for a paper that PDFs do not offer
bool HasOwnPdfPage(const TVNLabelLayout &layout);                          // one that the user chose for the PDF
