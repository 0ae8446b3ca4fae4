#include "eventdb/archive/ArchivListe.h"

#include "foundation/messages/MessageDlg.h"
#include "platform/grid/GridView.h"

bool CheckArchivSchnellOeffnen(QWidget *owner, int teilnAnz, bool schnell)
{
  constexpr int large = 20000;
  if (schnell == (teilnAnz >= large))
    return true;
  return !FrageDlg(owner, MLTranslate("Anzahl Teilnehmer im Archiv") + ": " + QString::number(teilnAnz),
                   schnell ? "Es wird empfohlen, fuer dieses Archiv die Option Schnell oeffnen zu deaktivieren.\\\\n"
                             "Option anpassen?"
                           : "Es wird empfohlen, fuer dieses Archiv die Option Schnell oeffnen zu aktivieren.\\\\n"
                             "Option anpassen?");
}

void SetArchivTeilnSortIndex(TGridView &view)
{
  static const QHash<QString, QString> indexes{{"Name", "Name"},     {"Vorname", "Name"},  {"KatNr", "KatNr"},
                                               {"ClubNr", "ClubNr"}, {"ChipNr", "ChipNr"}, {"ChipNrEmit", "ChipNrEmit"},
                                               {"DBIdNr", "DBIdNr"}, {"IdNr", ""}};
  const TGridColumn *column = view.SortedColumns().value(0);
  if (!column || !indexes.contains(column->Field()))
    return;
  const QString index = indexes.value(column->Field());
  view.ClearSorting();
  if (index == "Name") {
    view.SortBy("Name");
    view.SortBy("Vorname", TGridSort::Ascending, true);
  } else
    view.SortBy(column);
  view.Table()->SetIndexName(index);
}

namespace {

// Goes to the first runner of the class or club whose name is nearest to the text.
void FindByName(const QString &text, TTable &arTeiln, TTable &names, const QString &nameIndex, const QString &keyField)
{
  const QString formerIndex = names.IndexName();
  names.SetIndexName(nameIndex);
  names.FindNearest(text);
  arTeiln.Locate(keyField, names.Value(keyField));
  names.SetIndexName(formerIndex);
}

} // namespace

void ArchivTeilnFindNearest(const QString &text, TTable &arTeiln, TTable &arKat, TTable &arClub)
{
  const QString index = arTeiln.IndexName();
  if (index == "Name" || index == "DBIdNr")
    arTeiln.FindNearest(text);
  else if (index == "KatNr")
    FindByName(text, arTeiln, arKat, "KatKurz", "KatNr");
  else if (index == "ClubNr")
    FindByName(text, arTeiln, arClub, "OrtAbk", "ClubNr");
  else if (index.isEmpty() || index == "ChipNr" || index == "ChipNrEmit") {
    bool isNumber = false;
    if (const int number = text.toInt(&isNumber); isNumber)
      arTeiln.FindNearest(number);
  }
}
