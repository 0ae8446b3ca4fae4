#include "courses/lists/ZRRptBahnPosReservForm.h"

#include "eventdb/tables/DBTable.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TZRRptBahnPosReservForm> Registration;

void TZRRptBahnPosReservForm::InitReport()
{
  TAuswahl auswahl{"PosReserv#", "IdNr"};
  auswahl.Columns = {{"IdNr", "Eingabereihenfolge", 130, {}, coNone, 1},
                     {"CodeNr", "Original-Codenr", 130},
                     {"ReserveCodeNr", "Ersatz-Codenr", 130}};
  UseBahnListe({5110001, "Ersatzposten"}, auswahl);
  UseTable(PosReservDB, Tabelle::PosReserv);
}

QStringList TZRRptBahnPosReservForm::Bemerkungen()
{
  QStringList texts;
  if (!IsFieldValueUnique(PosReservDB, "CodeNr"))
    texts += "*** " + MLTranslate("Der Posten hat mehrere verschiedene Ersatz-Codenummern.");
  if (!IsFieldValueUnique(PosReservDB, "ReserveCodeNr"))
    texts += "*** " + MLTranslate("Die Ersatz-Codenummer ist mehreren verschiedenen Posten zugeordnet.");
  if (PosbesDB.Locate("CodeNr", PosReservDB.Value("ReserveCodeNr")))
    texts += "*** " + MLTranslate("Die Ersatz-Codenummer ist im Postennetz definiert.");
  return texts.isEmpty() ? QStringList{MLTranslate("OK")} : texts;
}

void TZRRptBahnPosReservForm::LoadRecord(int idNr)
{
  if (!PosReservDB.Locate("IdNr", idNr))
    return;
  const QStringList texts = Bemerkungen();
  if (texts.size() > 1)
    ReportWriter.WriteCondFF(static_cast<int>(texts.size()));
  TFelder codes{{fidNr, VarToIntStrZero(PosReservDB.Value("CodeNr"), false)},
                {fidCodeNr, VarToIntStrZero(PosReservDB.Value("ReserveCodeNr"), false)}};
  for (const QString &text : texts)
    Zeile(1).Add(std::exchange(codes, {})).Set(fidText, text).Write(idNr);
}
