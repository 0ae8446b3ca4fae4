#include "platform/canvas/PrintSpool.h"

#include <QTemporaryFile>
#include <cups/cups.h>

namespace {

// One printer as the print service knows it.
class TDestination
{
public:
  explicit TDestination(const QString &name)
      : FDest(cupsGetNamedDest(CUPS_HTTP_DEFAULT, name.toUtf8().constData(), nullptr))
  {
  }
  ~TDestination() { cupsFreeDests(FDest ? 1 : 0, FDest); }
  Q_DISABLE_COPY(TDestination)

  QString Option(const char *option) const
  {
    return FDest ? QString::fromUtf8(cupsGetOption(option, FDest->num_options, FDest->options)) : QString();
  }

private:
  cups_dest_t *const FDest;
};

} // namespace

QString SpoolPort(const QString &printerName)
{
  return TDestination(printerName).Option("device-uri");
}

QList<TPrinterBin> SpoolBins(const QString &)
{
  return {};
}

void SpoolDocument(const TPrinterInfo &printer, const QString &paperKey, const QString &jobTitle, const QByteArray &pdf)
{
  QTemporaryFile file;
  if (!file.open() || file.write(pdf) != pdf.size() || !file.flush())
    throw EPrinterError(file.errorString());
  cups_option_t *options = nullptr;
  const int count = cupsAddOption("media", paperKey.toUtf8().constData(), 0, &options);
  const int job =
      cupsPrintFile2(CUPS_HTTP_DEFAULT, printer.Name.toUtf8().constData(), file.fileName().toLocal8Bit().constData(),
                     jobTitle.toUtf8().constData(), count, options);
  const QString reason = QString::fromUtf8(cupsLastErrorString());
  cupsFreeOptions(count, options);
  if (job == 0)
    throw EPrinterError(reason);
}
