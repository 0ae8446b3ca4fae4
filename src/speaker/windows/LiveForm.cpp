/*
 * Keeps a live view up to date by a timer. UpdateForm loads everything anew with Laden, and a tick
 * of the timer calls Schritt; both go through Run, which pauses the timer, shows database errors
 * as a hint and starts the timer again. The rest builds the settings and gives the views helpers
 * to refill, change and colour the grid without losing the user's position.
 */
#include "speaker/windows/LiveForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Feedback.h"

// --- controls

void TLiveForm::BuildCommands(TBuild &menu)
{
  for (QWidget *item : std::initializer_list<QWidget *>{miInsert, miDelete, miPost, miCancel})
    item->hide();
  miRefresh->setText("Neu laden");
  miRefresh->setToolTip("Anzeige komplett neu laden");
  menu.Item(VN(miClearMarkierungen), "Markierungen", "Alle farbigen Markierungen aufheben", "",
            [this] { ClearMarkierungen(); });
  menu.Add(VN(fld_FontSize), "", "Zoom in %", [this] {
    // The zoom may be set before the grid exists.
    if (tvWorkGridDB)
      Zoomen(fld_FontSize->Value());
  });
}

void TLiveForm::BuildSettings(TBuild &panel)
{
  gb_Settings->SetCaption(MLText("Ansicht"));
  BuildIntervalle(panel);
  TBuild farben = panel.Panel(VN(gb_Highlight), "Farbige Markierungen");
  farben.Add(VN(fld_maxHighlight), "Nur die ersten",
             "Es werden nur alle neuen Zeiten bis zu diesem Platz farbig markiert");
  fld_ClearHighlight = AddDauer(farben, "fld_ClearHighlight", "Loeschen nach",
                                "Nach dieser Zeit werden die Markierungen automatisch geloescht [SS:MM:SS]",
                                "ClearHighlight", 3 * ZeitMinute);
  panel.Add(VN(btn_OKView), "Uebernehmen", "", &TLiveForm::btn_OKViewClick);
  // An empty field and 0 stand for each other: 0 is shown as empty, and an empty field is stored
  // as 0.
  Optionen.AddNumber(
      Abschnitt(), "MaxHighlight", 999,
      [this](int platz) { fld_maxHighlight->SetValue(platz > 0 ? QVariant(platz) : QVariant()); },
      [this] { return fld_maxHighlight->Value().toInt(); });
  Optionen.Add(fld_FontSize, {}, "Zoom", 100);
  spWorkLeft->show();
}

TVNWKZeitEdit *TLiveForm::AddDauer(TBuild &panel, const char *name, const MLText &caption, const MLText &hint,
                                   const char *key, int fallback)
{
  auto *field = panel.Add<TVNWKZeitEdit>(name, caption, hint);
  field->SetWKZeitFormat(SSMMSS);
  Optionen.AddNumber(
      Abschnitt(), key, fallback,
      [=, this](int wert) {
        field->SetWert(wert < ZeitMarken ? wert : fallback);
        // Enters the value in FDauern at once, so that Dauer has something to return when the
        // field is emptied later.
        Dauer(field);
      },
      [=, this] { return Dauer(field); });
  return field;
}

// Returns the last duration that was entered: while the field is empty, for instance during
// typing, the earlier value stays in force.
int TLiveForm::Dauer(const TVNWKZeitEdit *field)
{
  int &dauer = FDauern[field];
  if (!field->IsNull())
    dauer = field->Wert();
  return dauer;
}

void TLiveForm::BuildViews()
{
  SetFormEtappe(WKDaten->aktEtappe);
  fld_FontSize->SetRange(50, 200);
  fld_FontSize->SetTyping(false);
  Live.emplace(FormEtappe);
  BuildLive();
  mpSuchen->hide();
  TopPanel->show();
  Connect(&UpdateTimer, &QTimer::timeout, this, &TLiveForm::UpdateTimerTimer);
}

void TLiveForm::ReadSettings()
{
  TBaseWorkForm::ReadSettings();
  Optionen.Read(TIniFile(FormIniDateiName), metaObject()->className());
}

void TLiveForm::WriteSettings()
{
  TBaseWorkForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  Optionen.Write(ini, metaObject()->className());
  ini.Save();
}

// --- a pass

void TLiveForm::DoAfterVisible()
{
  TBaseWorkForm::DoAfterVisible();
  UpdateForm();
}

void TLiveForm::DoBeforeClose()
{
  // The pause comes first, so that no tick starts a pass on tables that are being closed.
  Pause();
  Live->Close();
  TBaseWorkForm::DoBeforeClose();
}

void TLiveForm::Weiter()
{
  if (Intervall() > 0)
    UpdateTimer.start(10 * Intervall());
}

// The next pass tries again: nobody has the time for a message.
void TLiveForm::Run(const std::function<void()> &step)
{
  Pause();
  // The guard starts the timer however the step ends, even by an exception that is not caught
  // here. The interval thus counts from the end of a pass, and slow passes do not pile up.
  const auto weiter = qScopeGuard([this] { Weiter(); });
  const TThrowDBErrors throwing;
  try {
    step();
    WriteHint(Hinweis);
  } catch (const EDatabaseError &error) {
    WriteHint(error.Message.simplified());
  }
  WriteGeaendert(LongTimeText());
}

void TLiveForm::UpdateForm()
{
  if (Creating || Closing)
    return;
  const TWaitCursor waiting;
  TBaseWorkForm::UpdateForm();
  Run([this] { Laden(QDateTime::currentDateTime()); });
  WriteCaption();
}

void TLiveForm::UpdateTimerTimer()
{
  Run([this] { Schritt(QDateTime::currentDateTime()); });
}

void TLiveForm::btn_OKViewClick()
{
  ClearFehler();
  for (QWidget *field : PflichtFelder() + QList<QWidget *>{fld_ClearHighlight})
    CheckFeldEingabe(field);
  // Stands after the loop so that all fields are checked first; intervals and view change only
  // when the input is valid.
  TFeldPruefung::AbortOnFehler();
  RundeIntervalle();
  UpdateForm();
}

// --- cells

void TLiveForm::FuelleNeu(const std::function<void()> &fuellen)
{
  // The focused row is remembered by its IdNr, since the refill may move it.
  const int row = tvWorkGridDB->FocusedRow(), top = tvWorkGridDB->TopRow();
  const QVariant idNr = row < 0 ? QVariant() : tvWorkGridDB->Value(row, "IdNr");
  {
    const TGridUpdate update(tvWorkGridDB);
    tvWorkGridDB->ClearRows();
    fuellen();
  }
  const int neu = tvWorkGridDB->FindRow("IdNr", idNr);
  // If the record is gone, the focus stays at the same height: from row 5 with four rows left it
  // goes to row 3.
  tvWorkGridDB->FocusRow(neu >= 0 ? neu : qMin(row, tvWorkGridDB->RowCount() - 1));
  tvWorkGridDB->SetTopRow(top);
}

void TLiveForm::SetZelle(int row, const QString &spalte, const QVariant &wert)
{
  // Equal values are not written again, so a pass touches only the cells that changed.
  if (tvWorkGridDB->Value(row, spalte) != wert)
    tvWorkGridDB->SetValue(row, spalte, wert);
}

bool TLiveForm::IsVIP(int idNr)
{
  return Live->SpMemoDB.Locate("IdNr", idNr) && Live->SpMemoDB.Bool("SpVIP");
}

void TLiveForm::Faerben(TGridCellLook &cell, std::initializer_list<TFarbe> farben)
{
  // Goes through all colours that apply: a later one replaces the fill or text colour of an
  // earlier one, while bold stays once it is set.
  for (const TFarbe &farbe : farben) {
    if (!farbe.Gilt)
      continue;
    if (farbe.Fill.isValid()) {
      cell.Fill = farbe.Fill;
      cell.Selected = false; // the newest row is often the one in use: it shows that it is new
    }
    if (farbe.Text.isValid())
      cell.TextColor = farbe.Text;
    cell.Bold |= farbe.IsFett;
  }
}
