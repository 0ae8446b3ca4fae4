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

// Takes off the names of a team (GetTeamNamesStr) those that would be cut.
static QString TakeWeitereNamen(const TVNReportWriter &writer, int aznr, TRptZeile &cells)
{
  const QString und = " / ", all = writer.GetRptColumnText(aznr, cells, fidName);
  if (!all.contains(und))
    return {};
  QString names = all;
  const TRptLabelListe &columns = writer.RptLabelListe[aznr];
  const TRptLabel &column = columns[columns.GetRptColumnIndex(fidName)];
  constexpr int Tenths = 254; // of a millimetre in an inch
  const double room = column.Breite - GetTextMetricsInfo(writer.DefaultFont, Tenths).AvgCharWidth;
  TFont font = column.Font.value_or(writer.DefaultFont);
  font.Style |= ExtractStyleCodes(names);
  qsizetype end = names.size(), previous;
  while (column.ShowField && GetTextWidth(font, names.first(end), Tenths) > room &&
         (previous = names.lastIndexOf(und, end - und.size())) > 0)
    end = previous + und.size() - 1;
  if (end == names.size())
    return {};
  const QString codes = all.chopped(names.size());
  writer.WriteRptColumn(aznr, cells, codes + names.first(end), fidName);
  return codes + names.sliced(end + 1);
}

void TZeile::Write(int idNr) const
{
  if (FAZNr == Kopf)
    return FWriter.WriteHeader(FCells, idNr);
  TRptZeile cells = FCells;
  const QString weitere = TakeWeitereNamen(FWriter, FAZNr, cells);
  FWriter.WriteList(FAZNr, cells, idNr);
  if (!weitere.isEmpty())
    TZeile(FWriter, FAZNr).Set(fidName, weitere).Write();
}

void TZeile::WriteOnline(int idNr) const
{
  FWriter.WriteLogFormat(FCells, true, idNr);
}
