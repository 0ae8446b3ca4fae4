/*
 * Talks to CUPS: looks up a printer by its name, asks for its address, bins and options, and hands
 * over jobs. Queries go through a short-lived TDestination, which owns what CUPS allocated; the
 * answers are copied into Qt types, so they outlive it. A printer that is not found gives empty
 * answers, while a job that fails throws.
 */
#include "platform/canvas/PrintSpool.h"

#include <QHash>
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
  ~TDestination()
  {
    cupsFreeDestInfo(FInfo);
    cupsFreeDests(FDest ? 1 : 0, FDest);
  }
  Q_DISABLE_COPY(TDestination)

  QString Option(const char *option) const
  {
    return FDest ? QString::fromUtf8(cupsGetOption(option, FDest->num_options, FDest->options)) : QString();
  }

  // The choices that the printer offers for an option; Value is its own.
  TPrinterOption Supported(const char *key)
  {
    // The information is fetched with the first question and kept for later ones to the same
    // object. A printer that was not found is not asked.
    if (FDest && !FInfo)
      FInfo = cupsCopyDestInfo(CUPS_HTTP_DEFAULT, FDest);
    if (!FInfo)
      return {};
    TPrinterOption option;
    option.Key = key;
    option.Name = QString::fromUtf8(cupsLocalizeDestOption(CUPS_HTTP_DEFAULT, FDest, FInfo, key));
    ipp_attribute_t *values = cupsFindDestSupported(CUPS_HTTP_DEFAULT, FDest, FInfo, key);
    // A missing attribute has a count of 0, so an option that the printer lacks ends up without
    // choices.
    for (int i = 0; i < ippGetCount(values); ++i) {
      const QByteArray value = ValueText(values, i);
      const char *name = cupsLocalizeDestValue(CUPS_HTTP_DEFAULT, FDest, FInfo, key, value.constData());
      option.Choices.append({value, QString::fromUtf8(name ? name : value.constData())});
    }
    if (ipp_attribute_t *standard = cupsFindDestDefault(CUPS_HTTP_DEFAULT, FDest, FInfo, key))
      option.Value = ValueText(standard, 0);
    return option;
  }

private:
  static QByteArray ValueText(ipp_attribute_t *values, int index)
  {
    // Some values are numbers and have no string: a print quality of 4 becomes the text "4".
    const char *text = ippGetString(values, index, nullptr);
    return text ? QByteArray(text) : QByteArray::number(ippGetInteger(values, index));
  }

  cups_dest_t *const FDest;
  cups_dinfo_t *FInfo = nullptr;
};

} // namespace

QString SpoolPort(const QString &printerName)
{
  return TDestination(printerName).Option("device-uri");
}

// Bins that every printer calls the same have the number that they always had; others get one made of their name.
static int GetBinNumber(const QByteArray &key)
{
  static const QHash<QByteArray, int> known = {{"top", 1},    {"bottom", 2},   {"middle", 3},
                                               {"manual", 4}, {"envelope", 5}, {"auto", BinAutomatic}};
  // The checksum has 16 bits, so the made numbers lie between 0x10000 and 0x1ffff, and the same
  // key gives the same number each time.
  return known.value(key, 0x10000 + qChecksum(key));
}

QList<TPrinterBin> SpoolBins(const QString &printerName)
{
  QList<TPrinterBin> bins;
  for (const TPrinterOption::TChoice &choice : TDestination(printerName).Supported(CUPS_MEDIA_SOURCE).Choices)
    bins.append({GetBinNumber(choice.Key), choice.Name, choice.Key});
  return bins;
}

QList<TPrinterOption> SpoolOptions(const QString &printerName)
{
  QList<TPrinterOption> options;
  // One object serves all the questions, so that the printer's information need not be fetched for
  // each.
  TDestination printer(printerName);
  for (const char *key : {CUPS_SIDES, CUPS_PRINT_COLOR_MODE, CUPS_PRINT_QUALITY, CUPS_MEDIA_TYPE})
    if (const TPrinterOption option = printer.Supported(key); option.Choices.size() > 1)
      options.append(option);
  return options;
}

void SpoolDocument(const TPrinterInfo &printer, const QList<TPrinterOption> &options, const QString &jobTitle,
                   const QByteArray &pdf)
{
  QTemporaryFile file;
  // CUPS opens the file by its name, so nothing may remain in Qt's buffer. The file is removed
  // when this function ends, after cupsPrintFile2 has read it.
  if (!file.open() || file.write(pdf) != pdf.size() || !file.flush())
    throw EPrinterError(file.errorString());
  cups_option_t *job = nullptr;
  int count = cupsAddOption("media", printer.Media.constData(), 0, &job);
  for (const TPrinterOption &option : options)
    count = cupsAddOption(option.Key.constData(), option.Value.constData(), count, &job);
  const int id = cupsPrintFile2(CUPS_HTTP_DEFAULT, printer.Name.toUtf8().constData(),
                                file.fileName().toLocal8Bit().constData(), jobTitle.toUtf8().constData(), count, job);
  // The message is copied and the options are freed before the throw, so both ways out release
  // them.
  const QString reason = QString::fromUtf8(cupsLastErrorString());
  cupsFreeOptions(count, job);
  if (id == 0)
    throw EPrinterError(reason);
}
