#include "reports/list/Zeile.h"

TZeile::TZeile(TVNReportWriter &writer, int aznr)
    : FWriter(writer),
      FAZNr(aznr),
      FCells(writer.InitRptZeile(aznr))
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
