#pragma once
// Reads published results back: whatever the file, a runner is a line such as "1 Otto Moser OLV Berg 58:20 140" below
// the line of his class.

#include "foundation/exchange/CSVLine.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/WKZeit.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QXmlStreamReader>

inline QString HTMLText(const QString &fileName)
{
  static const QRegularExpression tag("<[^>]*>|&nbsp;");
  return ReadTextFile(fileName).replace(tag, " ");
}

inline QString CSVText(const QString &fileName)
{
  QStringList labels, lines;
  for (const QString &line : ReadCSVLines(fileName)) {
    QStringList cells;
    for (int position = 1; position <= line.size();)
      cells += GetCSVField(line, position, ';', '"');
    if (labels.isEmpty()) {
      labels = cells;
      continue;
    }
    const auto cell = [&](const char *label) { return cells.value(labels.indexOf(label)); };
    if (!lines.contains(cell("Lang")))
      lines += cell("Lang");
    QStringList words;
    for (const char *label : {"Platz", "Vorname", "Nachname", "Abk", "Ort", "Zeit"})
      words += cell(label);
    const int ncKen = cell("Wertung").toInt();
    lines += (words + QStringList(ncKen > 0 ? TWKZeit(0, ncKen).RptText() : cell("Score Ergebnis"))).join(' ');
  }
  return lines.join('\n');
}

inline QString XMLText(const QString &fileName)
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
      lines += texts["Name"].last();
      texts.clear();
    } else if (xml.isEndElement() && (name == "PersonResult" || name == "TeamResult")) {
      QStringList names;
      for (int i = 0; i < texts["Family"].size(); ++i)
        names += texts["Given"][i] + " " + texts["Family"][i];
      const QString zeit = TWKZeit(first("Time").toInt() * 100).RptText(),
                    ergebnis = first("Status") == "DidNotFinish" ? "Aufg" : first("Score");
      lines += QStringList{first("Position"), names.join(" / "), first("ShortName"), zeit, ergebnis}.join(' ');
      texts.clear();
    }
  }
  return lines.join('\n');
}
