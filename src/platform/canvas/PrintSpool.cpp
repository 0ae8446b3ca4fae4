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

  void ForEachValue(const char *option, const std::function<void(const char *key, const char *name)> &step) const
  {
    cups_dinfo_t *info = FDest ? cupsCopyDestInfo(CUPS_HTTP_DEFAULT, FDest) : nullptr;
    if (!info)
      return;
    ipp_attribute_t *values = cupsFindDestSupported(CUPS_HTTP_DEFAULT, FDest, info, option);
    for (int i = 0; i < ippGetCount(values); ++i) {
      const char *key = ippGetString(values, i, nullptr);
      step(key, cupsLocalizeDestValue(CUPS_HTTP_DEFAULT, FDest, info, option, key));
    }
    cupsFreeDestInfo(info);
  }

private:
  cups_dest_t *const FDest;
};

} // namespace

QString SpoolPort(const QString &printerName)
{
  return TDestination(printerName).Option("device-uri");
}

// Bins that every printer calls the same have the number that they always had; others get one made of their name.
static int GetBinNumber(const QByteArray &key)
{
  static const QHash<QByteArray, int> known = {{"top", 1},    {"bottom", 2},   {"middle", 3}, {"manual", 4},
                                               {"envelope", 5}, {"auto", BinAutomatic}};
  return known.value(key, 0x10000 + qChecksum(key));
}

QList<TPrinterBin> SpoolBins(const QString &printerName)
{
  QList<TPrinterBin> bins;
  TDestination dest(printerName);
  dest.ForEachValue(CUPS_MEDIA_SOURCE, [&](const char *key, const char *name) {
    bins.append({GetBinNumber(key), QString::fromUtf8(name ? name : key), key});
  });
  return bins;
}

void SpoolDocument(const TPrinterInfo &printer, const QString &paperKey, const QString &jobTitle, const QByteArray &pdf)
{
  QTemporaryFile file;
  if (!file.open() || file.write(pdf) != pdf.size() || !file.flush())
    throw EPrinterError(file.errorString());
  QByteArray media = paperKey.toUtf8();
  for (const TPrinterBin &bin : SpoolBins(printer.Name))
    if (bin.Number == printer.Bin)
      media += ',' + bin.Key;
  cups_option_t *options = nullptr;
  const int count = cupsAddOption("media", media.constData(), 0, &options);
  const int job =
      cupsPrintFile2(CUPS_HTTP_DEFAULT, printer.Name.toUtf8().constData(), file.fileName().toLocal8Bit().constData(),
                     jobTitle.toUtf8().constData(), count, options);
  const QString reason = QString::fromUtf8(cupsLastErrorString());
  cupsFreeOptions(count, options);
  if (job == 0)
    throw EPrinterError(reason);
}
