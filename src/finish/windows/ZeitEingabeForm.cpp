#include "finish/windows/ZeitEingabeForm.h"

#include "entries/Meldungen.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

#include <QKeyEvent>
#include <QLayout>

void TZeitEingabeForm::InitReport()
{
  TEtappenLog::InitReport();
  UseEtappenLog();
  fld_Etappe->setEnabled(true);
  TBuild row = TBuild(BottomPanel).Row();
  row.Container()->layout()->setContentsMargins(6, 6, 6, 6);
  BuildEingabe(row);
  row.Stretch();
  for (QWidget *field : BottomPanel->findChildren<QWidget *>(QRegularExpression("^fld_")))
    field->installEventFilter(this);
  BottomPanel->show();
}

void TZeitEingabeForm::AddStartNrUndZeit(TBuild &row, const MLText &zeitCaption)
{
  row.Add(VN(fld_StartNr), "Startnummer")->SetMaxLength(9);
  row.Add(VN(fld_Ziel), zeitCaption)->SetMaxLength(11);
}

void TZeitEingabeForm::DoAfterVisible()
{
  ReportWriter.WriteLog(" ", true);
  WriteHint("Benutzen Sie den num. Tastenblock und <Enter>");
  FocusGrid();
}

void TZeitEingabeForm::UpdateWKZeitSpalte()
{
  fld_Ziel->SetWKZeitFormat(ZeitFormat());
  fld_Ziel->SetWKZeitAbs(fld_ZeitAbs->WKZeitAbs());
  fld_Ziel->SetWKNullzeit(WKDaten->GetAktNullzeit(FormEtappe));
}

void TZeitEingabeForm::FocusFeld(QLineEdit *field)
{
  field->setFocus();
  field->selectAll();
}

// --- keys

bool TZeitEingabeForm::eventFilter(QObject *watched, QEvent *event)
{
  if (event->type() == QEvent::KeyPress) {
    const auto *press = static_cast<QKeyEvent *>(event);
    if (const auto action = ActionOfKey(watched, press->key())) {
      RunGuarded(action);
      return true;
    }
    // The last entry makes room for the next one: a field that is full refuses it, and would store the last one again.
    auto *field = qobject_cast<QLineEdit *>(watched);
    if (field && field->selectedText() == field->text() && press->text() >= "0" && press->text() <= "9")
      field->clear();
  }
  return TZielReportForm::eventFilter(watched, event);
}

std::function<void()> TZeitEingabeForm::ActionOfKey(const QObject *field, int key)
{
  if (!IsEnter(key))
    return {};
  if (field == fld_StartNr)
    return [this] { FocusFeld(fld_Ziel); };
  return [this] { SaveEingabe(); };
}

// --- storing

void TZeitEingabeForm::SaveEingabe()
{
  ClearFehler();
  if (!fld_Ziel->CheckInput())
    return;
  FocusGrid();
  FolgeNullzeit();
  RunDBStep([this] {
    OpenDatabase(); // with what other computers have changed
    CheckFelder();
    AbortOnFehler();
    LocateStartNr();
    StoreEingabe();
  });
}

// The typed time of day stays when another computer has changed the zero time.
void TZeitEingabeForm::FolgeNullzeit()
{
  RereadWKCfg();
  const int um = fld_Ziel->WKNullzeit() - WKDaten->GetAktNullzeit(FormEtappe), zeit = fld_Ziel->Wert();
  if (um == 0)
    return;
  UpdateWKZeitSpalte();
  if (fld_Ziel->WKZeitAbs() && zeit < ZeitMarken)
    fld_Ziel->SetWert(zeit + um);
}

void TZeitEingabeForm::LocateStartNr()
{
  QList<int> found;
  QSet<int> leiter;
  bool isTeam = false;
  const TFilterScope startNr(RefTeilnDB, "StartNr=" + QString::number(fld_StartNr->Value().toInt()));
  for (RefTeilnDB.First(); !RefTeilnDB.Eof(); RefTeilnDB.Next())
    if (!IsZusatzChip(RefTeilnDB)) { // an additional card has the number of its runner
      found += RefTeilnDB.Int("IdNr");
      isTeam |= !RefTeilnDB.IsNull("TeamIdNr");
      leiter += GetTeamLeaderIdNr(RefTeilnDB, RefTeamDB);
    }
  if (FuerTeamleiter && found.size() > 1 && leiter.size() == 1)
    found = leiter.values();
  if (found.size() > 1 && isTeam)
    AddFeldFehler(fld_StartNr, "Mehrfache Startnummer eines Teams");
  else if (found.size() > 1)
    AddFeldFehler(fld_StartNr, "Mehrere Teilnehmer haben diese Startnummer");
  else if (found.isEmpty() || !TeilnDB.Locate("IdNr", found.first()))
    AddFeldFehler(fld_StartNr, "Startnummer unbekannt");
  AbortOnFehler();
}

void TZeitEingabeForm::WriteAlteZeit(const MLText &text, const TFelder &zeiten)
{
  const QString zeile = MLTranslate(text);
  Zeile(1).Set(fidName, zeile).Set(fidNachname, zeile).Add(zeiten).WriteOnline();
  Beep();
}
