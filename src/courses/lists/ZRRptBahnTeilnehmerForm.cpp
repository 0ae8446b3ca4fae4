#include "courses/lists/ZRRptBahnTeilnehmerForm.h"

#include "courses/Bahnen.h"
#include "eventdb/event/OLLookups.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TZRRptBahnTeilnehmerForm> Registration;

void TZRRptBahnTeilnehmerForm::InitReport()
{
  UseBahnListe({3090001, "Zuordnung Teilnehmer - Bahn"}, Auswahl());
  UseTable(TeilnDB, "Teiln");
  UseTable(ClubDB, "Club");
  GridLayouts.NewGridRelDate = "20230101";
  miFormate->show();
  miAuswahlGridColumns->show();
}

TAuswahl TZRRptBahnTeilnehmerForm::Auswahl()
{
  TAuswahl auswahl = TeilnAuswahl();
  auswahl.Columns = {
      {"IdNr", "Eingabereihenfolge", 120},
      {"StartNr", "Startnr", 70, {}, coNone, 1},
      {"ChipNr#", "Chipnr", 80},
      {"Name", "Nachname", 130},
      {"Vorname", "Vorname", 110},
      {"KatNr", "Kategorie", 90},
      {"ClubNr", "Verein", 180},
      {"BahnNr#", "Bahnnr", 65},
      {"Bahn", "Bahn", 140},
      {"Rang", "Rang", 60},
      {"RangPunkte", "Ranglistenpunkte", 110},
      {"RangIOF", "IOF Rang", 70},
      {"RangPunkteIOF", "IOF Ranglistenpunkte", 130},
  };
  for (const char *name : {"Num1", "Num2", "Num3", "Text1", "Text2", "Text3"})
    auswahl.Columns += TGridColumnDef{name};
  auswahl.Texte.remove("TeamIdNr");
  auswahl.Texte["Bahn"] = NameOf("BahnNr#", "Bahnen#", "BahnNr", "Bez");
  auswahl.ZeitSpalte.clear();
  auswahl.Accept = [](const TTable &teiln, TAuswahlDaten &daten) {
    return HatIndividuelleBahn(teiln, daten.Table("Kat"), daten.Etappe);
  };
  return auswahl;
}

void TZRRptBahnTeilnehmerForm::LoadRecord(int idNr)
{
  if (!TeilnDB.Locate("IdNr", idNr) || !TeilnDB.Bool(Feld::MldKen[FormEtappe]))
    return;
  TZeile zeile = Zeile(1);
  zeile.Add({
      {fidKatLang, GetKatLangStr(TeilnDB.Value("KatNr"), KatDB)},
      {fidKatKurz, GetKatKurzStr(TeilnDB.Value("KatNr"), KatDB)},
      {fidVerein, GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true)},
      {fidName, GetLayoutName(TeilnDB, NameLayout())},
      {fidRangPunkte, VarToFloatStr(TeilnDB.Value("RangPunkte"), 3)},
      {fidRangPunkteIOF, VarToFloatStr(TeilnDB.Value("RangPunkteIOF"), 3)},
      {fidChipNr, VarToIntStrZero(TeilnDB.Value(Feld::ChipNr[FormEtappe]), false)},
  });
  constexpr std::pair<int, const char *> AsStored[] = {
      {fidNachname, "Name"},   {fidVorname, "Vorname"}, {fidStartNr, "StartNr"}, {fidRang, "Rang"},
      {fidRangIOF, "RangIOF"}, {fidText1, "Text1"},     {fidText2, "Text2"},     {fidText3, "Text3"},
      {fidNum1, "Num1"},       {fidNum2, "Num2"},       {fidNum3, "Num3"},
  };
  for (const auto &[feldId, field] : AsStored)
    zeile.Set(feldId, TeilnDB.Str(field));
  zeile.Add(BahnMitPunkten(TeilnDB.Value(Feld::BahnNr[FormEtappe]))).Write(idNr);
}
