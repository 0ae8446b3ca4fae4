/*
 * Writes a report as plain text with columns padded to a fixed width or, for list lines, set off
 * by tabs. The constructor finds the widest line definition, which the title block is then fitted
 * to. Print has GetContent build the whole text, title, captions and lines, and then encodes and
 * saves it in one go. Captions and report lines share GetCell and JoinCells, so they line up under
 * the same rules.
 */
#include "reports/output/VNReportTxt.h"
#include "foundation/text/Allgemein.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"
#include "reports/output/OutputFiles.h"
#include "reports/output/VNFilePrintBox.h"

#include <QFile>
#include <QRegularExpression>

TVNReportTxt::TVNReportTxt(TVNReportWriter &writer, const QString &wkStr, const QString &leftStr,
                           const QString &rightStr, bool printExtraLine)
    : ReportWriter(writer),
      WKStr(wkStr),
      L2LeftStr(leftStr),
      L2RightStr(rightStr),
      PrintExtraLine2(printExtraLine)
{
  for (TRptLabelListe &columns : writer.RptLabelListe)
    ZeilenBreite = std::max(ZeilenBreite, columns.GetSpaltenAnz(writer.DefaultFont));
}

bool TVNReportTxt::Print()
{
  const TWaitCursor wait;
  return RunGuarded([this] {
    ReportWriter.UploadFiles.clear();
    const QString &name = ReportWriter.TXTFilename;
    // NewOnly fails on a file that exists, which therefore keeps its content.
    if (ReportWriter.PublishUniqueFileNames)
      QFile(name).open(QIODevice::WriteOnly | QIODevice::NewOnly); // an empty one where none was
    TFileStatus status(ReportWriter.ReportForm, MLTranslate(ReportWriter.ListTitel));
    status.ShowFile(name);
    SaveOutputFile(ReportWriter, {GetOutputName(name, ReportWriter.PublishUniqueFileNames)},
                   EncodePlainFile(ReportWriter, GetContent()));
  });
}

QString TVNReportTxt::GetContent() const
{
  // A report without lines gives an empty text, without even the title block.
  if (ReportWriter.ZeilenListe.isEmpty())
    return {};
  QStringList lines = GetTitleBlock();
  for (int aznr = 1; aznr <= 5; ++aznr)
    if (ReportWriter.RptLabelListe[aznr].HeaderAusgeben)
      lines += GetCaptions(aznr);
  lines += QString();
  // Leaves out the types from ztFF to ztResetPageNo, both included; the test relies on the order
  // of the enumeration.
  for (const TReportZeile &line : ReportWriter.ZeilenListe)
    if (line.zTyp < ztFF || line.zTyp > ztResetPageNo)
      lines += GetLine(line);
  return lines.join("\r\n") + "\r\n";
}

QStringList TVNReportTxt::GetTitleBlock() const
{
  // Fills the middle with spaces: at a width of 80, texts of 20 and 16 characters get 44 between
  // them. Texts that are too long keep one space and make the line longer than the width.
  const auto spread = [&](const QString &left, const QString &right) {
    return left + QString(std::max(1, int(ZeilenBreite - left.size() - right.size())), ' ') + right;
  };
  const QString banner = MLTranslate(BannerText);
  // Half of the rest on either side, rounded down: a banner of 25 in 80 gets 27 dashes twice, and
  // leftJustified below adds the 80th character.
  const QString dashes(std::max(1, int(ZeilenBreite - banner.size()) / 2), '-');
  QStringList lines = {QString(ZeilenBreite, '-'), spread(WKStr, GetNowText())};
  if (PrintExtraLine2)
    lines += spread(L2LeftStr, L2RightStr);
  lines += MLTranslate(ReportWriter.ListTitel);
  lines += (dashes + banner + dashes).leftJustified(ZeilenBreite, '-');
  lines += QString();
  return lines;
}

// The texts stand on the line in the order of their columns there.
static QString JoinCells(QList<std::pair<int, QString>> cells)
{
  // Stable, so that columns with the same position keep the order of the definition.
  std::stable_sort(cells.begin(), cells.end(), [](const auto &a, const auto &b) { return a.first < b.first; });
  QString line;
  for (const auto &cell : cells)
    line += cell.second + ' ';
  return line;
}

QString TVNReportTxt::GetCaptions(int aznr) const
{
  QList<std::pair<int, QString>> cells;
  // The temporary line carries only the type of the definition, so that GetCell chooses between
  // tab and padding for a caption as it does for a record.
  for (const TRptLabel &column : ReportWriter.RptLabelListe[aznr])
    if (column.ShowField)
      cells.append({column.XPos, GetCell({ztList + aznr}, column, column.Caption.trimmed())});
  return JoinCells(cells);
}

QString TVNReportTxt::GetCell(const TReportZeile &line, const TRptLabel &column, const QString &text) const
{
  // The tab stands before the text, and JoinCells adds a space after it: two cells become tab, A,
  // space, tab, B, space.
  return line.IsList() && ReportWriter.TxtInsertTabs ? '\t' + text : PadText(text, column.AnzSpalten, column.Format);
}

QString TVNReportTxt::GetLine(const TReportZeile &line) const
{
  if (line.zTyp == ztLeer)
    return {};
  if (line.zTyp == ztStrich)
    return QString(60, '-') + ' ';
  // The style codes are taken out of copies, so the report's own lines keep them for other
  // outputs.
  QString log = line.Text();
  ExtractStyleCodes(log);
  if (line.zTyp == ztLog)
    return log.trimmed() + ' ';
  static const QRegularExpression breaks("[\\t\\r\\n]+"); // an imported text may have them
  const TRptLabelListe &columns = ReportWriter.LabelListeOf(line);
  QList<std::pair<int, QString>> cells;
  // Hidden columns are skipped only when the cell is added, as the index must keep text and column
  // together. A run of breaks becomes a single space, so a text with a line break in it stays on
  // one line.
  for (int i = 0; i < std::min(columns.Count(), int(line.Zeilentext.size())); ++i) {
    QString text = line.Zeilentext[i];
    ExtractStyleCodes(text);
    if (columns[i].ShowField)
      cells.append({columns[i].XPos, GetCell(line, columns[i], text.trimmed().replace(breaks, " "))});
  }
  return JoinCells(cells);
}
