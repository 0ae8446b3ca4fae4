/*
 * Asks CUPS for a printer's address, bins and options by its name, and hands it finished PDF
 * documents to print.
 */
#pragma once
// The system's print service.

#include "platform/canvas/Printers.h"

QString SpoolPort(const QString &printerName);
QList<TPrinterBin> SpoolBins(const QString &printerName);
QList<TPrinterOption> SpoolOptions(const QString &printerName);
void SpoolDocument(const TPrinterInfo &printer, const QList<TPrinterOption> &options, const QString &jobTitle,
                   const QByteArray &pdf); // throws EPrinterError
