#include "reports/list/Zeile.h"

// Only as far as columns are shown. Most lines set no hidden ones behind them, and a list can have 100,000 lines.
static TRptZeile LeereZeile(const TVNReportWriter &writer, int aznr)
{
  if (aznr == TZeile::Kopf)
    return writer.InitRptZeile(aznr);
  const TRptLabelListe &columns = writer.RptLabelListe[aznr];
  int shown = columns.Count();
  while (shown > 0 && !columns[shown - 1].ShowField)
    --shown;
  return TRptZeile(shown);
}

TZeile::TZeile(TVNReportWriter &writer, int aznr)
    : FWriter(writer),
      FAZNr(aznr),
      FCells(LeereZeile(writer, aznr))
{
}

TZeile &TZeile::Set(int feldId, const QString &text, int index)
{
  FWriter.WriteRptColumn(FAZNr, FCells, text, feldId, index);
  return *this;
}

TZeile &TZeile::Add(const TFelder &felder)
{
  for (const TFeldWert &feld : felder)
    Set(feld.FeldId, feld.Text, feld.Index);
  return *this;
}

QString TZeile::Text(int feldId, int index) const
{
  return FWriter.GetRptColumnText(FAZNr, FCells, feldId, index);
}

bool TZeile::IsShown(int feldId) const
{
  const TRptLabelListe &columns = FWriter.RptLabelListe[FAZNr];
  const int column = columns.GetRptColumnIndex(feldId);
  return column >= 0 && columns[column].ShowField;
}

// --- names that have no room

// Between the names of a team ("Eulen: Anna Berger / Otto Moser"), else between words, else within one.
static qsizetype FindBreak(const QString &text, qsizetype fitting)
{
  constexpr std::pair<const char *, int> gaps[] = {{" / ", 2}, {": ", 1}, {" ", 0}, {"-", 1}};
  qsizetype last = fitting;
  for (const auto &[gap, kept] : gaps) {
    if (const qsizetype at = text.lastIndexOf(gap, last - kept); at > 0)
      return at + kept;
    if (const qsizetype stroke = text.indexOf(" / "); stroke > 0) // no line begins with one
      last = std::min(last, stroke - 1);
  }
  return fitting;
}

// Takes off what would be cut.
static QString TakeRest(const TVNReportWriter &writer, const TRptLabel &column, QString &cell)
{
  constexpr int Tenths = 254; // of a millimetre in an inch
  constexpr int Least = 8;    // letters; a column that the user has made narrower stays one line
  QString text = cell;
  TFont font = column.Font.value_or(writer.DefaultFont);
  font.Style |= ExtractStyleCodes(text);
  const double room = column.Breite - GetTextMetricsInfo(writer.DefaultFont, Tenths).AvgCharWidth;
  const qsizetype fitting = CountFitting(font, text, room, Tenths);
  if (fitting == text.size() || fitting < Least)
    return {};
  const QString codes = cell.chopped(text.size());
  const qsizetype end = FindBreak(text, fitting);
  cell = codes + text.first(end);
  return codes + text.sliced(end).trimmed();
}

static bool IsName(int feldId)
{
  constexpr int Namen[] = {fidMannschaft, fidName, fidVerein, fidClubName, fidKatLang, fidBahn};
  return std::ranges::find(Namen, feldId) != std::end(Namen);
}

TRptZeile TZeile::TakeRests(TRptZeile &cells) const
{
  const TRptLabelListe &columns = FWriter.RptLabelListe[FAZNr];
  TRptZeile rests;
  for (int i = 0; i < cells.size(); ++i) {
    if (cells.at(i).isEmpty() || !IsName(columns[i].FeldId) || !columns[i].ShowField)
      continue;
    QString cell = cells.at(i);
    if (const QString rest = TakeRest(FWriter, columns[i], cell); !rest.isEmpty()) {
      cells[i] = cell;
      rests.resize(cells.size());
      rests[i] = rest;
    }
  }
  return rests;
}

void TZeile::Write(int idNr) const
{
  if (FAZNr == Kopf)
    return FWriter.WriteHeader(FCells, idNr);
  TRptZeile cells = FCells;
  do {
    TRptZeile rests = TakeRests(cells);
    FWriter.WriteList(FAZNr, cells, std::exchange(idNr, IdNrRest));
    cells = std::move(rests);
  } while (!cells.isEmpty());
}

void TZeile::Replace(qsizetype line, int idNr) const
{
  QList<TReportZeile> &lines = FWriter.ZeilenListe;
  const auto isRest = [&] { return line < lines.size() && lines[line].IdNr == IdNrRest; };
  TRptZeile cells = FCells;
  do {
    TRptZeile rests = TakeRests(cells);
    if (idNr == IdNrRest && !isRest())
      lines.insert(line, TReportZeile());
    lines[line++] = {ztList + FAZNr, std::exchange(idNr, IdNrRest), cells};
    cells = std::move(rests);
  } while (!cells.isEmpty());
  while (isRest())
    lines.removeAt(line);
}

void TZeile::WriteOnline(int idNr) const
{
  FWriter.WriteLogFormat(FCells, true, idNr);
}
