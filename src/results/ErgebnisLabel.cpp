/*
 * Gathers the fields that labels of different results share and puts a list of fields on a label
 * in place of older values.
 */
#include "results/ErgebnisLabel.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"

TFelder AllgemeineLabelFelder(const TTeilnQuelle &quelle)
{
  TFelder felder{
      {fidWettkampf, WKDaten->Bez}, {fidDatum, VarToDateStr(QDate::currentDate())}, {fidUhrzeit, LongTimeText()}};
  const QVariant adressNr = quelle.Teiln.Value("AdressIdNr");
  if (!adressNr.isNull() && quelle.Adress.Locate("IdNr", adressNr))
    felder += TFelder{{fidAdrOrt, quelle.Adress.Str("Ort")}, {fidWohnort, quelle.Adress.Str("Ort")}};
  return felder;
}

void ReplaceLabelFelder(TVNLabelPrintBase &label, const TFelder &felder)
{
  // Deleting goes by FeldId without the index, so it must be finished before writing starts;
  // otherwise the deletion for a later stage could take away the value just written for an earlier
  // one.
  for (const TFeldWert &feld : felder)
    label.DeleteFields(feld.FeldId);
  for (const TFeldWert &feld : felder)
    label.WriteFeld(feld.Text, feld.FeldId, feld.Index);
}
