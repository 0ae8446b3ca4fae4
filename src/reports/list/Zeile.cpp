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

static bool IsShown(const TVNReportWriter &writer, int aznr, int feldId)
{
  const TRptLabelListe &columns = writer.RptLabelListe[aznr];
  const int column = columns.GetRptColumnIndex(feldId);
  return column >= 0 && columns[column].ShowField;
}

bool TZeile::IsShown(int feldId) const
{
  return ::IsShown(FWriter, FAZNr, feldId);
}

// Takes off what would be cut: whole names of a team ("Eulen: Anna Berger / Otto Moser"), else words.
static QString TakeRest(const TVNReportWriter &writer, int aznr, TRptZeile &cells, int feldId)
{
  const QString und = " / ", all = writer.GetRptColumnText(aznr, cells, feldId);
  if (all.isEmpty() || !IsShown(writer, aznr, feldId))
    return {};
  const TRptLabelListe &columns = writer.RptLabelListe[aznr];
  const TRptLabel &column = columns[columns.GetRptColumnIndex(feldId)];
  constexpr int Tenths = 254; // of a millimetre in an inch
  const double room = column.Breite - GetTextMetricsInfo(writer.DefaultFont, Tenths).AvgCharWidth;
  QString text = all;
  TFont font = column.Font.value_or(writer.DefaultFont);
  font.Style |= ExtractStyleCodes(text);
  const QString codes = all.chopped(text.size());
  const auto fits = [&](qsizetype length) { return GetTextWidth(font, text.first(length), Tenths) <= room; };
  if (fits(text.size()))
    return {};
  qsizetype from = -1;
  for (const QString &gap : {und, QString(": "), QString(" ")}) {
    for (qsizetype at = text.lastIndexOf(gap, from); at > 0; at = text.lastIndexOf(gap, at - 1))
      if (const qsizetype end = at + gap.size() - 1; fits(end)) {
        writer.WriteRptColumn(aznr, cells, codes + text.first(end), feldId);
        return codes + text.sliced(end + 1);
      }
    from = text.indexOf(und) - 1; // not even the first name fits
  }
  qsizetype end = text.size() - 1; // nor the first word
  while (end > 0 && !fits(end))
    --end;
  constexpr int Least = 8; // letters; a column that the user has made narrow stays one line
  if (end < Least)
    return {};
  if (const qsizetype hyphen = text.lastIndexOf('-', end - 1); hyphen > 0)
    end = hyphen + 1;
  writer.WriteRptColumn(aznr, cells, codes + text.first(end), feldId);
  return codes + text.sliced(end);
}

void TZeile::Write(int idNr) const
{
  if (FAZNr == Kopf)
    return FWriter.WriteHeader(FCells, idNr);
  TRptZeile cells = FCells;
  TZeile rest(FWriter, FAZNr);
  bool hasRest = false;
  for (const int feldId : {fidMannschaft, fidName, fidVerein, fidKatLang, fidBahn})
    if (const QString text = TakeRest(FWriter, FAZNr, cells, feldId); !text.isEmpty()) {
      rest.Set(feldId, text);
      hasRest = true;
    }
  FWriter.WriteList(FAZNr, cells, idNr);
  if (hasRest)
    rest.Write();
}

void TZeile::WriteOnline(int idNr) const
{
  FWriter.WriteLogFormat(FCells, true, idNr);
}
