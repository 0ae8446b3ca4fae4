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

void TZeile::Write(int idNr) const
{
  if (FAZNr == Kopf)
    FWriter.WriteHeader(FCells, idNr);
  else
    FWriter.WriteList(FAZNr, FCells, idNr);
}

void TZeile::WriteOnline(int idNr) const
{
  FWriter.WriteLogFormat(FCells, true, idNr);
}
