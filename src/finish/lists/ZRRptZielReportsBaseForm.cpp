#include "finish/lists/ZRRptZielReportsBaseForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"
#include "scoring/ChipSatz.h"

static const TFormRegistration<TZRRptZielReportsProtokollForm, TZRRptZielReportsNCForm> Registration;

void TZRRptZielReportsBaseForm::InitReport()
{
  TZielReportForm::InitReport();
  HelpContext = 5060;
  TAuswahl auswahl = ZielAuswahl();
  auswahl.Filter = (NurGemeldete ? "MldKen#=true AND KatNr<>" : "KatNr<>") + QString::number(ReserveKatNr);
  auswahl.Columns.insert(auswahl.Columns.size() - 2, {"StartPl", "Startplatz", 75});
  auswahl.Texte["StartPl"] = [](const TGridRecord &teiln, TAuswahlDaten &daten) {
    TTable &kat = daten.Table("Kat");
    return kat.Locate("KatNr", teiln.Value("KatNr")) ? VarToIntStrZero(kat.Value(Feld::StartPlatz[daten.Etappe]), false)
                                                     : QString();
  };
  UseAuswahl(auswahl);
  tvReportAuswahl->Column("StartPl")->SetField("KatNr");
  Startplaetze.Build(spAuswahl);
}

void TZRRptZielReportsBaseForm::DoAfterCreate()
{
  spAuswahl->SetSelections({}); // a choice from another day must not hide anybody
  Startplaetze.Fill(FormEtappe);
}

void TZRRptZielReportsBaseForm::DoEtappeChange()
{
  Startplaetze.Fill(FormEtappe);
  TZielReportForm::DoEtappeChange();
}

// Who was entered since the last build is nobody whom the user has left out.
void TZRRptZielReportsBaseForm::SelectNeue()
{
  const QSet<int> bisher = std::exchange(Angeboten, {});
  for (int row = 0; row < tvReportAuswahl->RowCount(); ++row)
    Angeboten += tvReportAuswahl->Value(row, "IdNr").toInt();
  if (bisher.isEmpty() || bisher.contains(Angeboten))
    return;
  QSet<int> gewaehlt;
  for (const QVariant &key : spAuswahl->SelectedKeys())
    gewaehlt += key.toInt();
  tvReportAuswahl->SelectWhere([&](const TGridRecord &teiln) {
    const int idNr = teiln.Int("IdNr");
    return bisher.contains(idNr) ? gewaehlt.contains(idNr) : Startplaetze.IsGewaehlt(teiln);
  });
}

void TZRRptZielReportsBaseForm::DoBeforeLoad()
{
  ZielFehler = false;
  SelectNeue();
}

TZeile TZRRptZielReportsBaseForm::TeilnZeile()
{
  TZeile zeile = PersonZeile();
  zeile.Add(BahnFelder(GetTeilnBahnNr(TeilnDB, KatDB, FormEtappe), BahnenDB));
  if (KatDB.Locate("KatNr", TeilnDB.Value("KatNr")))
    zeile.Set(fidStartPlatz, VarToIntStrZero(KatDB.Value(Feld::StartPlatz[FormEtappe]), false));
  if (IsChipDa(TeilnDB.Int("IdNr"), ChipDB))
    zeile.Set(fidLesezeit, LongTimeText(ChipDB.DateTime("ChipLesezeit").time()));
  return zeile;
}

void TZRRptZielReportsBaseForm::DoAfterLoad()
{
  WriteLeer();
  if (!Startplaetze.IsAlle())
    ReportWriter.WriteLog(Fett + MLTranslate("Ausgewaehlte Startplaetze") + ":  " + Startplaetze.Text());
  ReportWriter.WriteLog(MLTranslate("Anzahl ausgewaehlte Teilnehmer") + ":  " + spAuswahl->fld_Anz->text());
  WriteLeer();
}

// --- the finish protocol

void TZRRptZielReportsProtokollForm::InitReport()
{
  TZRRptZielReportsBaseForm::InitReport();
  UseListen({{5060001, "Zielprotokoll"}});
}

void TZRRptZielReportsProtokollForm::LoadRecord(int idNr)
{
  if (TeilnDB.Locate("IdNr", idNr) && !TWKZeit(ZeitOf(Feld::Ziel), NCKen()).IsNull())
    TeilnZeile().Write(idNr);
}

// --- runners without a valid result

void TZRRptZielReportsNCForm::InitReport()
{
  TZRRptZielReportsBaseForm::InitReport();
  UseListen({{5060004, "Teilnehmer ohne Wertung"}});
}

void TZRRptZielReportsNCForm::LoadRecord(int idNr)
{
  if (!TeilnDB.Locate("IdNr", idNr) || !TeilnDB.Bool(Feld::MldKen[FormEtappe]))
    return;
  const int ncKen = GetTeilnNCKen(TeilnDB, FormEtappe, RefTeilnDB, RefTeamDB);
  if (ncKen == ncOK)
    return;
  ZielFehler = true;
  TeilnZeile().Set(fidZeit, ZeitOderWertung(ZeitOf(Feld::Zeit), ncKen)).Write(idNr);
}

void TZRRptZielReportsNCForm::DoAfterLoad()
{
  WriteLeer();
  if (!ZielFehler)
    ReportWriter.WriteLog(MLTranslate("+++ keine Teilnehmer ohne Wertung gefunden"));
  TZRRptZielReportsBaseForm::DoAfterLoad();
}
