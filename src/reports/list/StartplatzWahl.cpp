#include "reports/list/StartplatzWahl.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/FieldText.h"

void TStartplatzWahl::Build(TAuswahlPanel *auswahl, const MLText &caption)
{
  FAuswahl = auswahl;
  TBuild(auswahl->AuswahlMenu).Add(VN(fld_KatStartplatz), caption, "Schnellauswahl Startplaetze");
  Connect(fld_KatStartplatz, &TVNCombobox::CloseUp, auswahl, [this] { Select(); });
}

void TStartplatzWahl::Fill(int etappe)
{
  FStartplaetze.clear();
  TTable kat = WKDaten->CreateWKTable("Kat");
  for (OpenDBTable(kat); !kat.Eof(); kat.Next())
    if (const QString platz = VarToIntStrZero(kat.Value(Feld::StartPlatz[etappe]), false); !platz.isEmpty())
      FStartplaetze[kat.Int("KatNr")] = platz;
  QStringList plaetze = FStartplaetze.values();
  plaetze.removeDuplicates();
  plaetze.sort();
  fld_KatStartplatz->ClearCheckItems();
  for (const QString &platz : std::as_const(plaetze))
    fld_KatStartplatz->AddCheckItem(platz, false);
}

bool TStartplatzWahl::IsGewaehlt(const TGridRecord &row) const
{
  const int item = fld_KatStartplatz->findText(FStartplaetze.value(row.Int("KatNr")));
  return IsAlle() || (item > 0 && fld_KatStartplatz->IsChecked(item));
}

void TStartplatzWahl::Select()
{
  fld_KatStartplatz->CheckAlleIfNone();
  FAuswahl->SelectWhere([this](const TGridRecord &row) { return IsGewaehlt(row); });
}
