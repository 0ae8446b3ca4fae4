#include "reports/list/PresseText.h"

QString PresseText(const TVNReportWriter &writer, const TPresseTextOf &heading, const TPresseTextOf &runner)
{
  QString text;
  QStringList runners;
  const auto flush = [&] {
    if (!text.isEmpty())
      text += std::exchange(runners, {}).join(", ").trimmed() + "\r\n";
  };
  for (const TReportZeile &line : writer.ZeilenListe)
    if (line.zTyp == ztHeader && line.IdNr >= 0) {
      flush();
      text += heading(line) + "\r\n";
    } else if (line.zTyp == ztList + 1 && line.IdNr >= 0)
      runners += runner(line);
  flush();
  return text;
}

QString PresseAnzahl(const QString &headerText)
{
  const qsizetype open = headerText.lastIndexOf("  ("), close = headerText.indexOf(')', open);
  return open < 0 || close < 0 ? QString() : headerText.mid(open + 1, close - open);
}
