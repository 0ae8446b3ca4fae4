/*
 * Lists the radio controls of a stage, one line for each chosen record of SpKatDB. The selection
 * works out its text columns with FunkpostenText, and LoadRecord finds the control again by IdNr
 * before LoadFunkpostenLine fills the line from the table's current record.
 */
#include "speaker/lists/ZRRptSpFunkpostenForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"
#include "eventdb/tables/PostenHelpers.h"
#include "reports/list/FeldSaetze.h"
#include "speaker/lists/FunkpostenSpalten.h"

static const TFormRegistration<TZRRptSpFunkpostenForm> Registration;

static TAuswahl FunkpostenAuswahl()
{
  TAuswahl auswahl{"SpKat#", "IdNr", FunkpostenSpalten()};
  for (const QString &spalte : FunkpostenTexte)
    auswahl.Texte[spalte] = [spalte](const TGridRecord &posten, TAuswahlDaten &daten) {
      return FunkpostenText(posten, spalte, daten.Table("Kat"), daten.Table("Bahnen#"), daten.Etappe);
    };
  auswahl.NameCols = {{"KatNr", "PNr"}};
  auswahl.NoDataText = "Keine Funkposten definiert";
  return auswahl;
}

void TZRRptSpFunkpostenForm::InitReport()
{
  HelpContext = 6030;
  UseListen({{6030001, "Funkpostens"}});
  UseTable(SpKatDB, Tabelle::SpKat);
  UseTable(BahnenDB, Tabelle::Bahnen);
  UseTable(KatDB, "Kat");
  UseEtappe();
  UseAuswahl(FunkpostenAuswahl());
}

void TZRRptSpFunkpostenForm::LoadRecord(int idNr)
{
  if (!SpKatDB.Locate("IdNr", idNr))
    return;
  TZeile zeile = Zeile(1);
  LoadFunkpostenLine(zeile);
  zeile.Write(idNr);
}

void TZRRptSpFunkpostenForm::LoadFunkpostenLine(TZeile &zeile)
{
  const int katNr = SpKatDB.Int("KatNr"), pNr = SpKatDB.Int("PNr");
  zeile.Set(fidPostenPNr, pNr).Set(fidCodeNr, SpKatDB.Int("CodeNr")).Set(fidText, SpKatDB.Str("Text"));
  // Without a class the control belongs to a purpose, whose text takes the place of the class
  // name. KatNr 0 leaves the number empty, -1 is shown as it is, and a negative PNr has no purpose
  // text.
  if (katNr <= 0) {
    const QString funktion = pNr < 0 ? QString() : GetOpTypText(pNr);
    zeile.Set(fidKatNr, katNr == 0 ? QString() : QString::number(katNr));
    zeile.Set(fidKatKurz, funktion).Set(fidKatLang, funktion);
  } else if (KatDB.Locate("KatNr", katNr))
    zeile.Add(KatFelder(KatDB)).Add(BahnFelder(KatDB.Value(Feld::BahnNr[FormEtappe]), BahnenDB));
}
