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
#include "scoring/ScoreAuswertung.h"

#include <QKeyEvent>
#include <QLayout>

static const TFormRegistration<TZRZielZeitnahmeManuellForm> Registration;
static constexpr int GesamtzeitFeld = 28;

// --- the window

void TZRZielZeitnahmeManuellForm::InitReport()
{
  TZielReportForm::InitReport();
  HelpContext = 5210;
  UseListen({{5210001, "Zielzeiten eingeben", "", 0, 5500900}});
  UseLogWindow();
  IsWorkReport = KeepTablesOpen = true;
  gb_Settings->SetCaption(MLText("Zielzeiten"));

  TBuild row = TBuild(BottomPanel).Row();
  row.Container()->layout()->setContentsMargins(6, 6, 6, 6);
  row.Add(VN(fld_StartNr), "Startnummer")->SetMaxLength(9);
  row.Add(VN(fld_Ziel), "Zielzeit")->SetMaxLength(11);
  row.Add(VN(fld_NcKen), "Wertung");
  row.Add<TVNLabel>("lbl_Tasten", "mit + und - waehlen");
  row.Stretch();
  fld_NcKen->addItem(MLTranslate("OK"));
  for (int ncKen = ncNichtAngetreten; ncKen <= ncUser3; ++ncKen)
    fld_NcKen->addItem(TWKZeit(KeineZeit, ncKen).RptNCText());
  fld_NcKen->setCurrentIndex(ncOK);
  for (QWidget *field : std::initializer_list<QWidget *>{fld_StartNr, fld_Ziel, fld_NcKen})
    field->installEventFilter(this);
  BottomPanel->show();
  ReportStatusLine->show();
}

void TZRZielZeitnahmeManuellForm::BuildSettings(TBuild &panel)
{
  Schnellw.BuildModus(panel);
  Schnellw.OnLoadLabelPrint = [this](TVNLabelPrintBase &label, int idNr) { LoadSchnellwLabel(label, idNr); };
  Optionen.Add(Schnellw.fld_SchnellwModus, "Modes", "PrintMode", int(swAutomatisch));
}

void TZRZielZeitnahmeManuellForm::DoAfterVisible()
{
  ReportWriter.WriteLog(" ", true);
  WriteHint("Benutzen Sie den num. Tastenblock und <Enter>");
  Schnellw.Start();
  FocusGrid();
}

void TZRZielZeitnahmeManuellForm::DoCloseQuery(bool &canClose)
{
  TZielReportForm::DoCloseQuery(canClose);
  canClose = Closing = canClose && Schnellw.CloseQuery();
}

void TZRZielZeitnahmeManuellForm::DoEtappeChange()
{
  TZielReportForm::DoEtappeChange();
  SetListTitel();
  ReportWriter.ClearReport();
  WriteAbsatz("***** " + MLTranslate("Warnung") + ": " + MLTranslate("Etappe wurde geaendert") + ' ' +
              MLTranslate("Etappe") + ' ' + strEt);
  ReportWriter.RefreshReport();
}

void TZRZielZeitnahmeManuellForm::UpdateWKZeitSpalte()
{
  fld_Ziel->SetWKZeitFormat(ZeitFormat());
  fld_Ziel->SetWKZeitAbs(fld_ZeitAbs->WKZeitAbs());
  fld_Ziel->SetWKNullzeit(WKDaten->GetAktNullzeit(FormEtappe));
}

void TZRZielZeitnahmeManuellForm::FocusGrid()
{
  fld_StartNr->setFocus();
  fld_StartNr->selectAll();
}

// --- keys

bool TZRZielZeitnahmeManuellForm::eventFilter(QObject *watched, QEvent *event)
{
  if (event->type() == QEvent::KeyPress)
    if (const auto action = ActionOfKey(watched, static_cast<QKeyEvent *>(event)->key())) {
      RunGuarded(action);
      return true;
    }
  return TZielReportForm::eventFilter(watched, event);
}

std::function<void()> TZRZielZeitnahmeManuellForm::ActionOfKey(const QObject *field, int key)
{
  const bool isEnter = key == Qt::Key_Enter || key == Qt::Key_Return;
  if (field == fld_StartNr && isEnter)
    return [this] {
      fld_Ziel->setFocus();
      fld_Ziel->selectAll();
    };
  if (field != fld_Ziel && field != fld_NcKen)
    return {};
  if (isEnter)
    return [this] { SaveEingabe(); };
  if (key == Qt::Key_Plus || key == Qt::Key_Minus)
    return [this, key] { StepWertung(key == Qt::Key_Plus ? 1 : -1); };
  return {};
}

// As any other key it replaces the selected text, which is the time of the runner before.
void TZRZielZeitnahmeManuellForm::StepWertung(int step)
{
  if (fld_Ziel->hasSelectedText())
    fld_Ziel->clear();
  fld_NcKen->setCurrentIndex(std::clamp(fld_NcKen->currentIndex() + step, 0, fld_NcKen->count() - 1));
}

// --- storing

void TZRZielZeitnahmeManuellForm::SaveEingabe()
{
  ClearFehler();
  if (!fld_Ziel->CheckInput())
    return;
  FocusGrid();
  RunDBStep([this] {
    OpenDatabase(); // with what other computers have changed
    LocateStartNr();
    EingabePruefen();
    const int idNr = TeilnDB.Int("IdNr"), altZiel = ZeitOf(Feld::Ziel);
    const TWKZeit altZeit(ZeitOf(Feld::Zeit), NCKen(), ZeitFormat());
    const int ziel = NeueZielzeit(), ncKen = fld_NcKen->currentIndex();
    const TTeamFolge folge = FrageNachTeam(this, TeilnDB, ncKen, FormEtappe);
    StoreZielUndWertung(idNr, FormEtappe, ziel, ncKen, [&](TTable &teiln) { FolgeTeam(folge, teiln, FormEtappe); });
    WriteEingabeLog(idNr, altZiel, altZeit);
    Schnellw.AddSchnellwListe(idNr, FormEtappe);
  });
}

void TZRZielZeitnahmeManuellForm::LocateStartNr()
{
  CheckFeldEingabe(fld_StartNr);
  AbortOnFehler();
  QList<int> found;
  bool isTeam = false;
  const TFilterScope startNr(RefTeilnDB, "StartNr=" + QString::number(fld_StartNr->Value().toInt()));
  for (RefTeilnDB.First(); !RefTeilnDB.Eof(); RefTeilnDB.Next())
    if (!IsZusatzChip(RefTeilnDB)) { // an additional card has the number of its runner
      found += RefTeilnDB.Int("IdNr");
      isTeam |= !RefTeilnDB.IsNull("TeamIdNr");
    }
  if (found.size() > 1 && isTeam)
    AddFeldFehler(fld_StartNr, "Mehrfache Startnummer eines Teams");
  else if (found.size() > 1)
    AddFeldFehler(fld_StartNr, "Mehrere Teilnehmer haben diese Startnummer");
  else if (found.isEmpty() || !TeilnDB.Locate("IdNr", found.first()))
    AddFeldFehler(fld_StartNr, "Startnummer unbekannt");
  AbortOnFehler();
}

void TZRZielZeitnahmeManuellForm::EingabePruefen()
{
  const int start = ZeitOf(Feld::Start);
  if (start == KeineZeit && fld_NcKen->currentIndex() != ncNichtAngetreten)
    AddFeldFehler(fld_StartNr, "Keine Startzeit eingetragen fuer diese Startnummer");
  else if (!fld_Ziel->IsNull() && fld_Ziel->Wert() <= start)
    AddFeldFehler(fld_Ziel, "Zielzeit frueher als Startzeit");
  AbortOnFehler();
}

// A status without a time leaves the finish time as it is; the user is asked before one is lost.
int TZRZielZeitnahmeManuellForm::NeueZielzeit()
{
  const int ncKen = fld_NcKen->currentIndex(), altZiel = ZeitOf(Feld::Ziel);
  const bool wasDa = NCKen() != ncNichtAngetreten && (altZiel != KeineZeit || NCKen() != ncOK);
  const bool deletes =
      (ncKen == ncNichtAngetreten && wasDa) || (ncKen == ncOK && fld_Ziel->IsNull() && altZiel != KeineZeit);
  if (!deletes)
    return fld_Ziel->IsNull() ? altZiel : fld_Ziel->Wert();
  if (!FrageDlg(this, windowTitle(),
                "Dieser Teilnehmer hat bereits eine gueltige Zielzeit.\\\\nSoll sie geloescht werden?"))
    Abort();
  return KeineZeit;
}

void TZRZielZeitnahmeManuellForm::WriteEingabeLog(int idNr, int altZiel, const TWKZeit &altZeit)
{
  if (TeilnDB.Locate("IdNr", idNr))
    PersonZeile().WriteOnline(idNr);
  if (altZiel == KeineZeit && altZeit.ncKen == ncOK)
    return;
  const QString text = MLTranslate("*** alte Zielzeit:");
  TZeile zeile = Zeile(1).Set(fidName, text).Set(fidNachname, text);
  zeile.Set(fidZielzeit, UhrzeitText(altZiel)).Set(fidZeit, altZeit.RptText()).WriteOnline();
  Beep();
}

// --- labels: those of the preliminary result, without a place

void TZRZielZeitnahmeManuellForm::DefineLabelFields()
{
  LabelLayout.InsertFeldDef("Gesamtzeit", GesamtzeitFeld);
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
  label.WriteFeld(ZeitOderWertung(gesamt.ErgZeit.Wert, gesamt.ErgZeit.ncKen), GesamtzeitFeld);
  if (WKDaten->IsMTWK())
    label.WriteFeld(WKDaten->EtappeName[FormEtappe], fidEtappe);
}
