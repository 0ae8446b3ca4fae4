#pragma once
// Compares the lines of a result list, its CSV and its IOF XML with what was worked out by hand.

#include "foundation/exchange/CSVLine.h"
#include "kit/ListKit.h"

#include <QXmlStreamReader>

struct TSoll {
  QString Vorname, Platz, Status; // no status: OK
  int Ergebnis, Punkte, Strafe;
  QString Zeit;
};

inline int Sekunden(const QString &zeit)
{
  int sekunden = 0;
  for (const QString &part : zeit.split(':'))
    sekunden = sekunden * 60 + std::abs(part.toInt());
  return zeit.startsWith('-') ? -sekunden : sekunden;
}

// Position, time, status and scores of each runner in a result list, by his first name; of several results the last,
// which is that of all stages, and for a member that of his team.
inline QMap<QString, QMap<QString, QString>> ReadXMLErgebnisse(const QString &file)
{
  QMap<QString, QMap<QString, QString>> results;
  QString vorname;
  for (QXmlStreamReader xml(ReadTextFile(file)); !xml.atEnd();) {
    if (xml.readNext() != QXmlStreamReader::StartElement)
      continue;
    const QString name = xml.name().toString() + xml.attributes().value("type").toString();
    if (name == "Given")
      vorname = xml.readElementText();
    else if (name == "SplitTime")
      xml.skipCurrentElement();
    else if (name == "Result" || name == "OverallResult")
      results[vorname].clear();
    else if (name == "Position" || name == "Time" || name == "TimeBehind" || name == "Status" ||
             name.startsWith("Score"))
      results[vorname][name] = xml.readElementText();
  }
  return results;
}

inline QString XMLStatusOf(const QString &status)
{
  static const QMap<QString, QString> words{{"", "OK"},
                                            {"Aufg", "DidNotFinish"},
                                            {"N Ang", "DidNotStart"},
                                            {"Fehlst", "MissingPunch"},
                                            {"ZeitUeb", "OverTime"},
                                            {"Disqu", "Disqualified"}};
  return words[status];
}

struct TAbgleich {
  TBaseReportForm *List;
  QMap<int, TSoll> Soll; // by entry
  QString Folder;

  QList<int> CheckAll() // answers the entries in the order of the list
  {
    const int reportId = List->ReportWriter.ReportId;
    SCOPED_TRACE(reportId);
    const QList<int> teiln = CheckLines();
    if (reportId < 5500026 || reportId > 5500028) // the press gets a text
      CheckCSV(teiln);
    if (List->ReportWriter.AllowXML3)
      CheckXML(teiln);
    return teiln;
  }

  QList<int> CheckLines()
  {
    QList<int> teiln;
    for (const TReportZeile &line : List->ReportWriter.ZeilenListe) {
      if (line.zTyp != ztList + 1 || line.IdNr < 0) // the members of a team who had no room in its line
        continue;
      teiln += line.IdNr;
      const TSoll soll = Soll.value(line.IdNr);
      const auto cell = [&](int feldId) { return List->ReportWriter.GetRptColumnText(1, line.Zeilentext, feldId); };
      EXPECT_EQ(QStringList({cell(fidPlatz), cell(fidScoreErgebnis), cell(fidZeit)}).join('|'),
                soll.Platz + '|' + (soll.Status.isEmpty() ? QString::number(soll.Ergebnis) : soll.Status) + '|' +
                    soll.Zeit);
      EXPECT_EQ(cell(fidPunkte).toInt(), soll.Punkte);
      EXPECT_EQ(cell(fidScoreStrafe).toInt(), soll.Strafe);
    }
    return teiln;
  }

  void CheckCSV(const QList<int> &teiln)
  {
    const QStringList lines = SplitCSVLines(ReadTextFile(WriteOutput(List, TOutput::CSV, Folder)));
    ASSERT_EQ(lines.size(), teiln.size() + 1);
    const QStringList header = lines[0].split(';');
    for (int i = 0; i < teiln.size(); ++i) {
      const TSoll soll = Soll.value(teiln[i]);
      const auto cell = [&](const char *label) { return lines[i + 1].split(';').value(header.indexOf(label)); };
      EXPECT_TRUE(lines[i + 1].contains(soll.Vorname));
      EXPECT_EQ(cell("Platz"), soll.Platz);
      EXPECT_EQ(cell("Zeit"), soll.Zeit);
      EXPECT_EQ(QList({cell("Score Ergebnis"), cell("Score_Punkte"), cell("Score Strafe")}).join('|'),
                QString("%1|%2|%3").arg(soll.Ergebnis).arg(soll.Punkte).arg(soll.Strafe));
    }
  }

  void CheckXML(const QList<int> &teiln)
  {
    const QString file = WriteOutput(List, TOutput::XML, Folder);
    EXPECT_EQ(IOFSchemaErrors(file), "");
    const auto results = ReadXMLErgebnisse(file);
    for (const int idNr : teiln) {
      const TSoll soll = Soll.value(idNr);
      const QMap<QString, QString> ist = results.value(soll.Vorname);
      SCOPED_TRACE(qPrintable(soll.Vorname));
      EXPECT_EQ(ist["Position"].toInt(), soll.Platz.toInt());
      EXPECT_EQ(ist["Status"], soll.Platz == "AK_notclass" ? "NotCompeting" : XMLStatusOf(soll.Status));
      EXPECT_EQ(ist["Time"].toInt(), Sekunden(soll.Zeit));
      EXPECT_EQ(QList({ist["ScoreScore"], ist["ScorePoints"], ist["ScorePenalty"]}).join('|'),
                QString("%1|%2|%3").arg(soll.Ergebnis).arg(soll.Punkte).arg(soll.Strafe));
    }
  }
};
