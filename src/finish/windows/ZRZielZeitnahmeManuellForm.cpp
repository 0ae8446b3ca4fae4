#include "finish/windows/ZRZielZeitnahmeManuellForm.h"

#include "chipreading/windows/ChipFragen.h"
#include "entries/Meldungen.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "finish/Korrekturen.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "platform/windows/Feedback.h"
#include "results/ScoreLabel.h"
#include "scoring/Korrektur.h"
#include "scoring/ScoreAuswertung.h"

#include <QKeyEvent>
#include <QLayout>

static const TFormRegistration<TZRZielZeitnahmeManuellForm> Registration;

// --- the window

void TZRZielZeitnahmeManuellForm::InitReport()
{
  TZeitEingabeForm::InitReport();
  HelpContext = 5210;
  UseListen({{5210001, "Zielzeiten eingeben", "", 0, 5500900}});
  gb_Settings->SetCaption(MLText("Zielzeiten"));
}

void TZRZielZeitnahmeManuellForm::BuildEingabe(TBuild &row)
{
  AddStartNrUndZeit(row, "Zielzeit");
  row.Add(VN(fld_NcKen), "Wertung");
  row.Add<TVNLabel>("lbl_Tasten", "mit + und - waehlen");
  fld_NcKen->addItem(MLTranslate("OK"));
  for (int ncKen = ncNichtAngetreten; ncKen <= ncUser3; ++ncKen)
    fld_NcKen->addItem(TWKZeit(KeineZeit, ncKen).RptNCText());
  fld_NcKen->setCurrentIndex(ncOK);
}

void TZRZielZeitnahmeManuellForm::BuildSettings(TBuild &panel)
{
  Schnellw.BuildModus(panel);
  Schnellw.OnLoadLabelPrint = [this](TVNLabelPrintBase &label, int idNr) { LoadSchnellwLabel(label, idNr); };
  Optionen.Add(Schnellw.fld_SchnellwModus, "Modes", "PrintMode", int(swAutomatisch));
}

void TZRZielZeitnahmeManuellForm::DoAfterVisible()
{
  TZeitEingabeForm::DoAfterVisible();
  Schnellw.Start();
}

void TZRZielZeitnahmeManuellForm::DoCloseQuery(bool &canClose)
{
  TZeitEingabeForm::DoCloseQuery(canClose);
  canClose = Closing = canClose && Schnellw.CloseQuery();
}

void TZRZielZeitnahmeManuellForm::DoEtappeChange()
{
  TZeitEingabeForm::DoEtappeChange();
  SetListTitel();
  ReportWriter.ClearReport();
  WriteAbsatz("***** " + MLTranslate("Warnung") + ": " + MLTranslate("Etappe wurde geaendert") + ' ' +
              MLTranslate("Etappe") + ' ' + strEt);
  ReportWriter.RefreshReport();
}

// --- keys

std::function<void()> TZRZielZeitnahmeManuellForm::ActionOfKey(const QObject *field, int key)
{
  if (field != fld_StartNr && (key == Qt::Key_Plus || key == Qt::Key_Minus))
    return [this, key] { StepWertung(key == Qt::Key_Plus ? 1 : -1); };
  return TZeitEingabeForm::ActionOfKey(field, key);
}

// As any other key it replaces the selected text, which is the time of the runner before.
void TZRZielZeitnahmeManuellForm::StepWertung(int step)
{
  if (fld_Ziel->hasSelectedText())
    fld_Ziel->clear();
  fld_NcKen->setCurrentIndex(std::clamp(fld_NcKen->currentIndex() + step, 0, fld_NcKen->count() - 1));
}

// --- storing

void TZRZielZeitnahmeManuellForm::StoreEingabe()
{
  EingabePruefen();
  const int idNr = TeilnDB.Int("IdNr"), altZiel = ZeitOf(Feld::Ziel);
  const TWKZeit altZeit(ZeitOf(Feld::Zeit), NCKen(), ZeitFormat());
  const std::optional<int> ziel = NeueZielzeit();
  const int ncKen = fld_NcKen->currentIndex();
  const TTeamFolge folge = FrageNachTeam(this, TeilnDB, ncKen, FormEtappe);
  StoreZielUndWertung(idNr, FormEtappe, ziel, ncKen, [&](TTable &teiln) { FolgeTeam(folge, teiln); });
  fld_NcKen->setCurrentIndex(ncOK); // the next runner is not disqualified by an Enter too many
  WriteEingabeLog(idNr, altZiel, altZeit);
  Schnellw.AddSchnellwListe(idNr, FormEtappe);
}

void TZRZielZeitnahmeManuellForm::EingabePruefen()
{
  if (ZeitOf(Feld::Start) == KeineZeit && fld_NcKen->currentIndex() != ncNichtAngetreten)
    AddFeldFehler(fld_StartNr, "Keine Startzeit eingetragen fuer diese Startnummer");
  else if (!fld_Ziel->IsNull() && IsZielVorStart(TeilnDB, fld_Ziel->Wert(), FormEtappe))
    AddFeldFehler(fld_Ziel, "Zielzeit frueher als Startzeit");
  AbortOnFehler();
}

// A status without a time leaves the finish time as it is; the user is asked before one is lost.
std::optional<int> TZRZielZeitnahmeManuellForm::NeueZielzeit()
{
  const int ncKen = fld_NcKen->currentIndex(), altZiel = ZeitOf(Feld::Ziel);
  const bool wasDa = NCKen() != ncNichtAngetreten && (altZiel != KeineZeit || NCKen() != ncOK);
  const bool deletes =
      (ncKen == ncNichtAngetreten && wasDa) || (ncKen == ncOK && fld_Ziel->IsNull() && altZiel != KeineZeit);
  if (!deletes)
    return fld_Ziel->IsNull() ? std::nullopt : std::optional(fld_Ziel->Wert());
  if (!FrageDlg(this, windowTitle(),
                "Dieser Teilnehmer hat bereits eine gueltige Zielzeit.\\\\nSoll sie geloescht werden?"))
    Abort();
  return KeineZeit;
}

void TZRZielZeitnahmeManuellForm::WriteEingabeLog(int idNr, int altZiel, const TWKZeit &altZeit)
{
  if (TeilnDB.Locate("IdNr", idNr))
    PersonZeile().WriteOnline(idNr);
  if (altZiel != KeineZeit || altZeit.ncKen != ncOK)
    WriteAlteZeit("*** alte Zielzeit:", {{fidZielzeit, UhrzeitText(altZiel)}, {fidZeit, altZeit.RptText()}});
}

// --- labels: those of the preliminary result, without a place

void TZRZielZeitnahmeManuellForm::DefineLabelFields()
{
  LabelLayout.InsertFeldDef("Gesamtzeit", fidGesamtzeit);
  DefineScoreLabelFields(LabelLayout);
}

void TZRZielZeitnahmeManuellForm::LoadSchnellwLabel(TVNLabelPrintBase &label, int idNr)
{
  if (!TeilnDB.Locate("IdNr", idNr))
    return;
  TScoreAuswertung auswertung(FormEtappe, ZeitFormat());
  LoadScoreLabel(label, Werten(auswertung, TeilnDB, false), 0, Quelle(true), auswertung.Tabellen,
                 fld_ZeitAbs->WKZeitAbs());
  const TErgZeiten gesamt =
      WKDaten->CalcGesamtErgZeiten(FormEtappe, KatDB, TeilnDB, RefTeilnDB, RefTeamDB, ZeitFormat());
  label.WriteFeld(ZeitOderWertung(gesamt.ErgZeit.Wert, gesamt.ErgZeit.ncKen), fidGesamtzeit);
  if (WKDaten->IsMTWK())
    label.WriteFeld(WKDaten->EtappeName[FormEtappe], fidEtappe);
}
