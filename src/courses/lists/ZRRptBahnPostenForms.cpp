#include "courses/lists/ZRRptBahnPostenForms.h"

static const TFormRegistration<TZRRptBahnPostenForm, TZRRptBahnPostenTzForm, TZRRptBahnPostenKatForm,
                               TTolvaRptBahnPostenForm, TTolvaRptBahnPostenTzForm, TTolvaRptBahnPostenKatForm>
    Registration;

// --- controls

void TZRRptBahnPostenForm::UsePosten(const TListe &liste)
{
  TAuswahl auswahl{"PosBes#", "CodeNr"};
  auswahl.Columns = {
      {"CodeNr", "Nr", 60, {}, coNone, 1}, {"PTyp", "Typ", 60, {}, coHidden}, {"PBes", "Beschreibung", 260}};
  if (MitPunkten())
    auswahl.Columns += TGridColumns{{"Score", "Punkte", 70}};
  auswahl.Accept = [](const TTable &posten, TAuswahlDaten &) { return posten.Int("PTyp") == 0; };
  UseBahnListe(liste, auswahl);
}

void TZRRptBahnPostenForm::LoadRecord(int codeNr)
{
  if (!PosbesDB.Locate("CodeNr", codeNr) || PosbesDB.Int("PTyp") != 0)
    return;
  ++Anz;
  TZeile zeile = Zeile(1);
  zeile.Set(fidNr, codeNr).Set(fidBeschreibung, PosbesDB.Str("PBes"));
  if (MitPunkten())
    zeile.Set(fidPunkte, PosbesDB.Str("Score"));
  LoadPostenLine(zeile, codeNr);
}

// --- their runners

void TZRRptBahnPostenTzForm::DoBeforeLoad()
{
  TZRRptBahnPostenForm::DoBeforeLoad();
  FZahlen = ZaehlePostenTeilnehmer(FormEtappe);
}

// Where everybody takes the controls in the order he likes, none is the first one.
void TZRRptBahnPostenTzForm::UpdateColumnHeaders()
{
  TZRRptBahnPostenForm::UpdateColumnHeaders();
  if (MitPunkten())
    ReportWriter.UpdateRptColumnHeader(1, {}, fidAnzahl2);
}

void TZRRptBahnPostenTzForm::LoadPostenLine(TZeile &zeile, int codeNr)
{
  const TPostenZahl zahl = FZahlen.value(codeNr);
  if (!MitPunkten())
    zeile.Set(fidAnzahl2, zahl.AlsErster);
  zeile.Set(fidAnzahl, zahl.Gesamt).Write(codeNr);
}

// --- their courses and classes

void TZRRptBahnPostenKatForm::InitReport()
{
  UsePosten({3020003, "Bahnen/Kategorien pro Posten"});
  ColorRecords = true;
}

void TZRRptBahnPostenKatForm::DoBeforeLoad()
{
  TZRRptBahnPostenForm::DoBeforeLoad();
  FBahnen.clear();
  for (BahnenDB.First(); !BahnenDB.Eof(); BahnenDB.Next())
    if (const int bahnNr = BahnenDB.Int("BahnNr"); BahnenDB.Int("TbNr") == 1)
      FBahnen += TBahn{bahnNr, PostenOf(bahnNr), BahnMitPunkten(bahnNr)};
}

void TZRRptBahnPostenKatForm::LoadPostenLine(TZeile &zeile, int codeNr)
{
  ReportWriter.WriteCondFF(10);
  zeile.Write(codeNr);
  for (const TBahn &bahn : std::as_const(FBahnen))
    if (bahn.Posten.contains(codeNr)) {
      Zeile(2).Add(bahn.Felder).Write();
      LoadBahnKatLines(3, bahn.BahnNr);
    }
  WriteLeer();
}
