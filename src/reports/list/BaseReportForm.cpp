/*
 * Creates a report window, loads its records and writes them as lines into a preview, leaving the
 * particulars to methods that a list supplies. Init builds everything once; DoRefresh then leads
 * through RefreshAuswahl, CreateReport, BuildReport and BuildLines to LoadLines, which calls
 * LoadRecord for each selected key or else LoadReport. A broken step travels up as an abort, and
 * RunBusy turns it into the answer false. FBusy counts nested work and keeps the window disabled,
 * while FLinesInUse keeps a second build from starting amid the first.
 */
#include "reports/list/BaseReportForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/settings/FormIni.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/QuietMessages.h"

#include <QLayout>
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <QShortcut>

namespace {
constexpr int ReportHelpContext = 10100, LongReport = 10000, MomentMs = 400, LongestLog = 50000;
}

TBaseReportForm::TBaseReportForm(QWidget *owner)
    : TReportFrameForm(owner)
{
}

TBaseReportForm::~TBaseReportForm() = default;

// --- creating

void TBaseReportForm::Init()
{
  RunCreation("Bericht konnte nicht vollstaendig erzeugt werden", [this] {
    HelpContext = ReportHelpContext;
    RereadWKCfg();
    BuildFrame();
    InitReport();
    ReportWriter.IsSpecialFormat |= IsSpecialFormat;
    LabelLayout.IsSpecialFormat |= IsSpecialFormat;
    BuildListControls();
    ApplyReportIds();
    if (LabelLayout.ReportId <= 0)
      HideLabels();
    ConnectMenu();

    FormIniDateiName = GetIniDateiName();
    GridLayouts.SaveOrg(*spAuswahl->ReportAuswahlGrid, FormIniDateiName);
    ReadSettings();
    InitStatusLine();
    TranslateWindow();
    HideMenuCaptions();
    ReadFormPosition(this, FormIniDateiName);
    SetListTitel();

    DoBeforeLinkDatabase();
    LinkDatabase();
    if (KeepTablesOpen)
      OpenDatabase();
    OpenDatabaseAusw();
    if (spAuswahl->IsDefined())
      SetSelections(TIniFile(FormIniDateiName).ReadString(objectName(), "Selections"));
    // Until here ApplyReportIds leaves out InstallNewDefaults; AfterVisible makes up for it once
    // the window is shown.
    Creating = false;
    DoAfterCreate();
  });
}

void TBaseReportForm::ConnectMenu()
{
  Connect(miRefresh, &QAbstractButton::clicked, this, &TBaseReportForm::miRefreshClick);
  Connect(new QShortcut(Qt::Key_F5, this), &QShortcut::activated, this, [this] {
    if (!miRefresh->isHidden())
      miRefresh->click();
  });
  for (int art = 0; art < AusgabeArten; ++art)
    Connect(MenuItemOf(TAusgabeArt(art)), &QAbstractButton::clicked, this, [this, art] {
      if (!MenuItemOf(TAusgabeArt(art))->SubMenu())
        RunOutput(TAusgabeArt(art), true);
    });
  Connect(fld_ZoomFaktor, &TVNSpinEdit::Changed, this, &TBaseReportForm::fld_ZoomFaktorChange);
  ReportLayouts.OnChanged = [this] { LayoutChanged(); };
}

void TBaseReportForm::UseLogWindow()
{
  IsAppendingReport = true;
  ReportWriter.IsLogWindow = true;
  ReportWriter.LogLinesLimit = LongestLog;
}

TBuild TBaseReportForm::UseStartLeiste(const MLText &anleitung)
{
  FHasStartLeiste = IsWorkReport = true;
  // AfterVisible then shows the instructions in the grid instead of building at once.
  BuildAtOpening = false;
  FAnleitung = anleitung;
  miRefresh->hide();
  BottomPanel->show();
  TBuild row = TBuild(BottomPanel).Row();
  BottomPanel->layout()->setContentsMargins(6, 4, 6, 4);
  return row;
}

void TBaseReportForm::EnableForm(bool enabled)
{
  TReportFrameForm::EnableForm(enabled);
  if (FHasStartLeiste)
    BottomPanel->setEnabled(enabled);
}

void TBaseReportForm::OpenDatabaseAusw()
{
  if (spAuswahl->IsDefined())
    spAuswahl->Open(Daten(), FormEtappe);
}

void TBaseReportForm::AfterVisible()
{
  UpdateWKZeitSpalte();
  ReportLayouts.InstallNewDefaults();
  LabelLayouts.InstallNewDefaults();
  if (BuildAtOpening && CheckReportSize())
    DoRefresh();
  else
    ShowGridInfo(false);
  FocusGrid();
  DoAfterVisible();
}

bool TBaseReportForm::CheckReportSize()
{
  // True means that the build may go ahead. Only a full selection is measured; one that the user
  // has narrowed brings no question.
  if (!ReportMainTable || !spAuswahl->IsDefined() || !tvReportAuswahl->AllSelected)
    return true;
  // A copy is opened and counted, so ReportMainTable itself is not opened for it. 9999 records
  // build unasked, 10000 bring the question, and a yes to narrowing the selection answers false.
  TTable records;
  CopyTableSettings(*ReportMainTable, records);
  try {
    records.Open();
    if (records.RecordCount() < LongReport)
      return true;
  } catch (const EDatabaseError &) { // the build will tell
    return true;
  }
  return !FrageDlg(this, FormCaption,
                   "Dies wird ein sehr langer Bericht.\\\\nWollen Sie zuerst die Auswahl einschraenken?");
}

void TBaseReportForm::DoCloseQuery(bool &canClose)
{
  TReportFrameForm::DoCloseQuery(canClose);
  // Closing is set only when the base class agrees and no work is running. TAutoTakt reads the
  // flag and starts no more turns.
  canClose = Closing = canClose && !IsBusy();
}

// Labels and exports would show the new stage for the lines of the old one.
void TBaseReportForm::DoEtappeChange()
{
  CloseDatabase();
  LinkDatabase();
  if (KeepTablesOpen)
    OpenDatabase();
  OpenDatabaseAusw();
  if (CanRebuildReport())
    DoRefresh();
}

// --- variants and layouts

void TBaseReportForm::UseListen(const TListen &listen)
{
  FListen = listen;
  const int reportId = FormArgument.toInt();
  // There must be at least one entry; the first serves when no id matches. FormArgument may carry
  // an id raised by either offset or by both, so the loop tries it with them taken off. As later
  // matches replace earlier ones, the plain id wins.
  FListe = listen.first();
  for (const int wanted :
       {reportId - ZeitIdOffset - TeamIdOffset, reportId - ZeitIdOffset, reportId - TeamIdOffset, reportId})
    if (const auto liste = std::ranges::find(listen, wanted, &TListe::ReportId); liste != listen.end())
      FListe = *liste;
  FNextListe = FListe.ReportId;
}

void TBaseReportForm::SwitchListe(int reportId)
{
  // Takes effect in ApplyReportIds at the next build, so the lines on show keep the list they were
  // made with.
  FNextListe = reportId;
}

void TBaseReportForm::ApplyReportIds()
{
  if (const auto liste = std::ranges::find(FListen, FNextListe, &TListe::ReportId); liste != FListen.end())
    FListe = *liste;
  FormCaption = MLTranslate(FListe.Caption);
  const auto apply = [this](TLayoutFile &layout, TLayoutLeiste &leiste, int id) {
    const int oldId = layout.ReportId;
    if (id == oldId)
      return false;
    // Must come before SetReportId, while the layout still has the id that its settings belong to.
    layout.SaveGeneralSettings();
    layout.SetReportId(id);
    try {
      leiste.Read();
    } catch (const TAbort &) { // the columns in use are still those of the old one
      // With the old id back in place the next build sees a difference again and repeats the
      // attempt.
      layout.SetReportId(oldId);
      throw;
    }
    if (!Creating)
      leiste.InstallNewDefaults();
    return true;
  };
  const TReportIds ids = ReportIds();
  if (apply(ReportWriter, ReportLayouts, ids.ReportId)) {
    // Setting the value would otherwise run fld_ZoomFaktorChange and recalculate the report in the
    // middle of the switch.
    const QSignalBlocker filling(fld_ZoomFaktor);
    fld_ZoomFaktor->SetValue(ReportWriter.ZoomFaktor);
  }
  if (apply(LabelLayout, LabelLayouts, ids.LabelId))
    DefineAllLabelFields();
}

void TBaseReportForm::DefineAllLabelFields()
{
  LabelLayout.DefListe.clear();
  LabelLayout.InsertCommonFeldDef();
  DefineLabelFields();
}

void TBaseReportForm::LayoutChanged()
{
  fld_ZoomFaktor->SetValue(ReportWriter.ZoomFaktor);
  if (CanRebuildReport())
    DoRefresh();
  else
    RecalcReport();
}

void TBaseReportForm::fld_ZoomFaktorChange()
{
  ReportWriter.ZoomFaktor = fld_ZoomFaktor->Value();
  RecalcReport();
}

void TBaseReportForm::RecalcReport()
{
  UpdateColumnHeaders();
  ReportWriter.CalcSizes();
  ReportWriter.RefreshReport();
}

// --- building

bool TBaseReportForm::RunBusy(const std::function<void()> &steps, bool quietly)
{
  std::optional<TQuietMessages> quiet;
  if (quietly)
    quiet.emplace();
  // Nested calls share one disabled state: only the outermost switches the window off and on.
  if (FBusy++ == 0)
    EnableForm(false);
  const bool isDone = RunGuarded(steps);
  if (--FBusy == 0)
    EnableForm(true);
  if (quiet)
    quiet->Texts.removeDuplicates();
  // A quiet call hands over its texts even when nested: in an automatic turn DoRefresh runs inside
  // the RunBusy of TAutoBericht, which reads them right afterwards. A nested loud call leaves
  // LastMessage alone, and the outermost loud one empties it. Texts "A", "A", "B" become "A B".
  if (FBusy == 0 || quiet)
    LastMessage = quiet ? quiet->Texts.join(' ').simplified() : QString();
  return isDone;
}

void TBaseReportForm::RunWithTables(const std::function<void()> &steps)
{
  // Set up before OpenDatabase, so that tables are closed too when opening fails halfway.
  const auto close = qScopeGuard([this] {
    if (!KeepTablesOpen)
      CloseDatabase();
  });
  OpenDatabase();
  steps();
}

void TBaseReportForm::miRefreshClick()
{
  CheckSliderSizes();
  DoRefresh();
}

bool TBaseReportForm::DoRefresh()
{
  if (FLinesInUse)
    return false;
  return RunBusy(
      [this] {
        RefreshAuswahl();
        // CreateReport answers false for a broken build; Abort carries that on, so that DoRefresh
        // answers false as well.
        if (!CreateReport())
          Abort();
      },
      IsAutoReport);
}

void TBaseReportForm::RefreshAuswahl()
{
  RereadWKCfg();
  FinishEtappe();
  if (spAuswahl->IsDefined())
    spAuswahl->Refresh();
}

bool TBaseReportForm::CreateReport()
{
  if (FLinesInUse)
    return false;
  return RunBusy([this] { BuildReport(); });
}

void TBaseReportForm::BuildReport(const std::function<void()> &withLines)
{
  const bool isDone = BuildLines(withLines);
  // Runs after a broken build too; FLinesInUse is free again by now.
  DoAfterReport();
  CheckEtappenSpalten();
  if (!isDone)
    Abort();
}

bool TBaseReportForm::BuildLines(const std::function<void()> &withLines)
{
  const QScopedValueRollback<bool> inUse(FLinesInUse, true);
  const TWaitCursor waiting;
  // An abort here leaves before ClearReport, so the former lines stay.
  ApplyReportIds();
  if (!IsAppendingReport) {
    SetListTitel();
    UpdateColumnHeaders();
    ShowGridInfo(true);
  }
  ReportGrid->KeepsView = IsAutoReport || withLines;
  ReportWriter.BeginUpdate();
  if (!IsAppendingReport)
    ReportWriter.ClearReport();
  FBuildTime.start();
  // RunGuarded holds back an abort, so that EndUpdate still follows BeginUpdate after a broken
  // load. RunWithTables keeps the tables open until withLines has run.
  const bool isDone = RunGuarded([&] {
    RunWithTables([&] {
      LoadLines();
      if (withLines)
        RunDBStep(withLines);
    });
  });
  FProgress.reset();
  ReportWriter.EndUpdate();
  ReportWriter.RefreshReport();
  return isDone;
}

// A report that did not come to its end says so itself, also on paper.
void TBaseReportForm::LoadLines()
{
  const auto writeIncomplete = [this](const QString &reason) {
    FProgress.reset();
    WriteLeer();
    ReportWriter.WriteLog("*** " + reason + ": " + MLTranslate("Bericht konnte nicht vollstaendig erzeugt werden"));
  };
  try {
    DoBeforeLoad();
    if (spAuswahl->IsDefined())
      LoadSelectedRecords();
    else
      LoadReport();
    DoAfterLoad();
  } catch (const EDatabaseError &error) {
    writeIncomplete(MLTranslate("Datenbank-Fehler"));
    ShowDatabaseError(error);
    // The handler below does not catch what is thrown here, so the line about the incomplete
    // report is written once.
    Abort();
  } catch (const TAbort &) {
    if (!IsAppendingReport) // a protocol has its own words for it
      writeIncomplete(MLTranslate("Abbruch"));
    throw;
  }
}

void TBaseReportForm::LoadSelectedRecords()
{
  const QVariantList keys = spAuswahl->SelectedKeys();
  for (int i = 0; i < keys.size(); ++i) {
    ShowProgress(i, keys.size());
    // Keeps the key whole for a list whose keys are no numbers, for which toInt gives 0.
    AuswahlKey = keys[i];
    LoadRecord(AuswahlKey.toInt());
  }
}

void TBaseReportForm::ShowProgress(int done, int total)
{
  // Short builds show no box: it comes with the first record reached after 400 ms and stays until
  // FProgress is reset.
  if (!CanRebuildReport() || FBuildTime.elapsed() < MomentMs)
    return;
  if (!FProgress) {
    FProgress = std::make_unique<TWartebox>(this, "Aktualisiere...", FormCaption);
    FProgress->OfferCancel();
    FProgress->Show();
  }
  FProgress->pb_Status->setRange(0, total);
  FProgress->pb_Status->setValue(done);
  FProgress->StepStatus(true);
}

void TBaseReportForm::SetListTitel()
{
  // Comes first, since the window title serves as the list title when FListe has none.
  WriteCaption();
  ReportWriter.ListTitel = FListe.Titel.isEmpty() ? windowTitle() : MLTranslate(FListe.Titel);
  UpdateFensterItem();
}

// --- stages

void TBaseReportForm::WriteCaption()
{
  if (IsSpecialFormat)
    setWindowTitle(Titel() + " - " + MLTranslate("Alle Etappen"));
  else
    setWindowTitle(fld_MT->isHidden() ? Titel() : Titel() + " - " + WKDaten->EtappeName[FormEtappe]);
}

void TBaseReportForm::UpdateColumnHeaders()
{
  if (!IsSpecialFormat)
    return;
  for (const TEtappenSpalte &spalte : std::as_const(EtappenSpalten))
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
      // The loop runs to MaxEtappen whatever the event has: with 3 stages, columns 1 to 3 get the
      // caption with their number and the rest an empty one.
      const bool hasCaption = !spalte.Caption.isEmpty() && etappe <= WKDaten->IstEtappenAnz;
      ReportWriter.UpdateRptColumnHeader(
          1, hasCaption ? MLTranslate(spalte.Caption) + ' ' + QString::number(etappe) : QString(), spalte.FeldId,
          etappe);
    }
}

void TBaseReportForm::CheckEtappenSpalten()
{
  if (!IsSpecialFormat || EtappenSpalten.isEmpty() || !WKDaten->IsMTWK())
    return;
  QList<int> layout{ReportWriter.ReportId, ReportWriter.aktLAyoutId};
  bool fits = true;
  for (const TEtappenSpalte &spalte : std::as_const(EtappenSpalten)) {
    const int shown = ReportWriter.GetAnzReihenFelder(1, spalte.FeldId);
    // With 3 stages a field may stand 3 times, MaxEtappen times or, if not required, not at all; 2
    // times does not fit.
    fits &= shown == WKDaten->IstEtappenAnz || shown == MaxEtappen || (shown == 0 && !spalte.IsRequired);
    layout += shown;
  }
  // Warns only when the ids or counts differ from those of the last check: exchange stores the new
  // list and gives back the old one to compare, so an unchanged layout brings no second message at
  // the next build.
  if (std::exchange(FCheckedLayout, layout) != layout && !fits)
    MeldungDlg(this, "Ueberpruefen Sie die Spaltenanzahl",
               "Eine oder mehrere Felder entsprechen nicht der Anzahl Etappen.\\\\n"
               "Sie sollten ggf. ein neues Berichtslayout erzeugen und dieses anpassen.");
}

void TBaseReportForm::ShowGridInfo(bool refreshing)
{
  if (refreshing)
    ReportGrid->SetText(MLTranslate("Aktualisiere..."), fsBold | fsItalic, Qt::darkMagenta);
  else
    ReportGrid->SetText(MLTranslate(FAnleitung), fsBold, Qt::darkGreen);
}

void TBaseReportForm::WriteLeer(int count)
{
  for (int i = 0; i < count; ++i)
    ReportWriter.WriteLeer();
}
