#include "courses/lists/ZRRptBahnKategorienForms.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/Zeitlimit.h"
#include "foundation/controls/VNGridEdits.h"

static const TFormRegistration<TZRRptBahnKategorienForm, TTolvaRptBahnKategorienForm> Registration;

void TZRRptBahnKategorienForm::InitReport()
{
  UseBahnListe({3070001, "Zuordnung Kategorie - Bahn"}, Auswahl());
  UseTable(KatTypDB, "KatTyp");
}

TAuswahl TZRRptBahnKategorienForm::Auswahl() const
{
  TAuswahl auswahl = KatTypAuswahl();
  const TGridColumnDef katTyp = auswahl.Columns.takeLast();
  auswahl.Column("KatLang").Width = 180;
  auswahl.Columns += TGridColumns{{"BahnNr#", "Bahnnr", 65}, {"Bahn", "Bahn", 140}, katTyp};
  auswahl.Texte["Bahn"] = NameOf("BahnNr#", "Bahnen#", "BahnNr", "Bez");
  return auswahl;
}

void TZRRptBahnKategorienForm::LoadRecord(int katNr)
{
  if (KatDB.Locate("KatNr", katNr))
    Zeile(1).Add(LoadRptKatLine()).Write(katNr);
}

TFelder TZRRptBahnKategorienForm::LoadRptKatLine()
{
  return KatFelder(KatDB) + BahnMitPunkten(KatDB.Value(Feld::BahnNr[FormEtappe])) +
         TFelder{{fidKatTyp, GetKatTypName(KatDB.Value("KatTyp1"), KatTypDB)}};
}

// --- of a score event

void TTolvaRptBahnKategorienForm::InitReport()
{
  TZRRptBahnKategorienForm::InitReport();
  UseTable(RegelDB, Tabelle::ScoRegel);
  miFormate->show();
  gb_ZeitFormat->show();
  gb_NameLayout->hide();
  fld_ZeitAbs->hide();
}

void TTolvaRptBahnKategorienForm::ReadSettings()
{
  TZRRptBahnKategorienForm::ReadSettings();
  fld_ZeitAbs->SetWKZeitAbs(false); // a limit is a duration
}

TAuswahl TTolvaRptBahnKategorienForm::Auswahl() const
{
  TAuswahl auswahl = TZRRptBahnKategorienForm::Auswahl();
  auswahl.Columns +=
      TGridColumns{{"ZeitLimit#", "Zeitlimit", 75, GridZeitlimit()}, {"ScoRegel#", "Regel", 140, GridText()}};
  auswahl.Texte["ScoRegel#"] = NameOf("ScoRegel#", "ScoRegel#", "IdNr", "Name");
  auswahl.ZeitSpalte = "ZeitLimit#";
  return auswahl;
}

TFelder TTolvaRptBahnKategorienForm::LoadRptKatLine()
{
  TFelder felder = TZRRptBahnKategorienForm::LoadRptKatLine();
  felder += TFeldWert{fidZeitlimit, ZeitlimitText(KatDB, FormEtappe, ZeitFormat())};
  if (const int regelNr = KatDB.Int(Feld::ScoRegel[FormEtappe]); regelNr > 0)
    felder += TFeldWert{fidRegel, RegelDB.Locate("IdNr", regelNr) ? RegelDB.Str("Name") : "???"};
  return felder;
}
