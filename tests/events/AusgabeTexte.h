/*
 * Turns published results back into lists of plain text, so that one expected list can be compared
 * with several output formats. ListenZeilen and AbschnittZeilen take text that is already rendered
 * and pick its parts with patterns. HTMLZeilen only strips the markup and hands the rest to
 * ListenZeilen, while the CSV and XML readers build the same kind of line from named fields. The
 * patterns know a runner by a club that ends in Berg or Tal.
 */
#pragma once
// Reads published results back: whatever the file, a runner is a line such as "1 Otto Moser OLV Berg 58:20 140" below
// the line of his class.

#include "foundation/exchange/CSVLine.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/WKZeit.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QXmlStreamReader>

// Of a page, where a runner has place, name, club, result, perhaps points and penalty, and time.
inline QStringList ListenZeilen(const QString &page)
{
  // A page line "1 Otto Moser OLV Berg 140 10 58:20" gives the groups "1 Otto Moser OLV Berg",
  // "140" and "58:20". The line is put together with the last one before the middle one, and cells
  // in between are dropped.
  static const QRegularExpression klasse(R"(^(\w+) \(\d)"), laeufer(R"(^(.* (?:Berg|Tal)) (\S+)(?: \S+)* (\S+)$)");
  QStringList lines;
  for (const QString &line : page.split('\n'))
    if (const auto header = klasse.match(line.simplified()); header.hasMatch())
      lines += header.captured(1);
    else if (const auto cells = laeufer.match(line.simplified()); cells.hasMatch())
      lines += cells.captured(1) + ' ' + cells.captured(3) + ' ' + cells.captured(2);
  return lines;
}

// Sorted. A slip that looks different stands there whole.
inline QStringList AbschnittZeilen(const QStringList &slips, const QString &parts = R"(\1 \2 \4 \3)")
{
  // The word between name and club is matched but not captured. Groups 5 and 6 are the two numbers
  // that AbschnittPlaetze wants.
  static const QRegularExpression slip(
      R"(^.*?\.\d{4} (.+?) \w+ (\w+ (?:Berg|Tal)) .* bisher von (\S+) (\S+) (\d+) (\d+) .*)");
  QStringList lines;
  for (const QString &text : slips)
    lines += text.simplified().replace(slip, parts);
  lines.sort();
  return lines;
}

inline QStringList AbschnittPlaetze(const QStringList &slips)
{
  return AbschnittZeilen(slips, R"(\1 \5/\6)");
}

inline QStringList HTMLZeilen(const QString &fileName)
{
  // A blank instead of nothing, or the texts of neighbouring cells would grow together.
  static const QRegularExpression tag("<[^>]*>|&nbsp;");
  return ListenZeilen(ReadTextFile(fileName).replace(tag, " "));
}

inline QStringList CSVZeilen(const QString &fileName)
{
  QStringList labels, lines;
  for (const QString &line : SplitCSVLines(ReadTextFile(fileName))) {
    QStringList cells;
    for (int position = 1; position <= line.size();)
      cells += GetCSVField(line, position, ';', '"');
    if (labels.isEmpty()) {
      labels = cells;
      continue;
    }
    // A label that is missing gives index -1, and value() then answers an empty string.
    const auto cell = [&](const char *label) { return cells.value(labels.indexOf(label)); };
    // The class is added when it is first met, so the rows have to come grouped by class.
    if (!lines.contains(cell("Lang")))
      lines += cell("Lang");
    QStringList words;
    for (const char *label : {"Platz", "Vorname", "Nachname", "Abk", "Ort", "Zeit"})
      words += cell(label);
    const int ncKen = cell("Wertung").toInt();
    lines +=
        (words + QStringList(ncKen > 0 ? TWKZeit(0, ncKen).RptText() : cell("Score-Ergebnis"))).join(' ').simplified();
  }
  return lines;
}

inline QStringList XMLZeilen(const QString &fileName)
{
  QXmlStreamReader xml(ReadFileBytes(fileName));
  QHash<QString, QStringList> texts; // by element
  QStringList lines;
  for (QString element; !xml.atEnd(); xml.readNext()) {
    const QString name = xml.name().toString();
    const auto first = [&](const char *key) { return texts[key].value(0); };
    if (xml.isStartElement()) {
      element = name;
    } else if (xml.isCharacters() && !xml.isWhitespace()) {
      texts[element] += xml.text().toString();
    } else if (xml.isEndElement() && name == "Class") {
      // Cleared afterwards, so that the texts of the class do not get into its first runner.
      lines += texts["ShortName"].last();
      texts.clear();
    } else if (xml.isEndElement() && (name == "PersonResult" || name == "TeamResult")) {
      QStringList names;
      for (int i = 0; i < texts["Family"].size(); ++i)
        names += texts["Given"][i] + " " + texts["Family"][i];
      // Seconds become hundredths: 3500 is 350000, which is 58:20.
      const QString zeit = TWKZeit(first("Time").toInt() * 100).RptText(),
                    ergebnis = first("Status") == "DidNotFinish" ? "Aufg" : first("Score");
      lines +=
          QStringList{first("Position"), names.join(" / "), first("ShortName"), zeit, ergebnis}.join(' ').trimmed();
      texts.clear();
    }
  }
  return lines;
}
