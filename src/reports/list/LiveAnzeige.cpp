/*
 * Drives a list window as an unattended display that rolls and is rebuilt at an interval. Takt
 * gives the beat: when the interval is over the list is rebuilt at the same place, and at the
 * bottom it is rebuilt and rolls anew. Both ways, like Refresh, go through Rebuild, which asks for
 * classes when none is selected and otherwise starts the next interval. Build must run first, as
 * it creates the controls and connects the settings. The window is shared with Form, whose grid,
 * selection and zoom are changed directly.
 */
#include "reports/list/LiveAnzeige.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/windows/Feedback.h"

#include <QScopedValueRollback>

namespace {
constexpr char LiveSection[] = "Live", AllClasses[] = "All";
constexpr int DefaultRefresh = 3000, DefaultScrollSpeed = 600, SlowestScrollSpeed = 1200, FastestScrollSpeed = 5;
constexpr int FewClasses = 6, TopLinePoints = 16, LeastZoom = 20;
} // namespace

TLiveAnzeige::TLiveAnzeige(TBaseReportForm &form)
    : Form(form),
      Takt(form)
{
  Takt.OnDue = [this] { RebuildInPlace(); };
  Takt.OnBottom = [this] {
    // Rebuild returns false after asking for a selection; rolling must not start then.
    if (Rebuild())
      Takt.StartRolling();
  };
}

// --- settings

void TLiveAnzeige::Build(TBuild &panel)
{
  TBuild group = panel.Panel("gb_LiveCfg", "Live-Einstellungen");
  group.Add<TVNLabel>("lbl_LiveIntervall", "Aktualisierungs-Intervall");
  group.Add(VN(fld_LiveIntervall), "", "Format: SS:MM:SS");
  group.Add<TVNLabel>("lbl_ScrollSpeed", "Scroll-Geschwindigkeit");
  group.Add(VN(fld_ScrollSpeed))->setRange(0, SlowestScrollSpeed);
  group.Add(VN(btn_SaveLiveCfg), "Uebernehmen", "", [this] { btn_SaveLiveCfgClick(); });
  // The getters give the checked values in force and not the contents of the edit fields, so
  // unconfirmed input is not saved.
  Form.Optionen.AddNumber(
      LiveSection, "Interval", DefaultRefresh, [this](int wert) { SetInterval(wert); }, [this] { return FInterval; });
  Form.Optionen.AddNumber(
      LiveSection, "ScrollSpeed", DefaultScrollSpeed, [this](int ms) { SetScrollSpeed(ms); },
      [this] { return FScrollSpeed; });

  TBuild(Form.TopPanel).Add(VN(lbl_TopHeader))->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
  lbl_TopHeader->setWordWrap(true);
  lbl_TopHeader->setFont(ToQFont({"ARIAL", TopLinePoints, fsBold}));
  Form.TopPanel->show();
  Form.stf_Hint->SetEllipsis(ekEnd);
  Form.fld_ZoomFaktor->hide();
  // The stage follows the event, see Rebuild, so the user cannot choose it here.
  Form.fld_Etappe->setEnabled(false);
  Form.BuildAtOpening = false;
  Form.ReportGrid->installEventFilter(this);
}

void TLiveAnzeige::SetInterval(int interval)
{
  // A value outside 1 to ZeitMarken, such as 0 from a damaged setting, becomes the default. The
  // field is set as well, so it shows what is in force.
  FInterval = interval < 1 || interval > ZeitMarken ? DefaultRefresh : interval;
  fld_LiveIntervall->SetWert(FInterval);
}

void TLiveAnzeige::SetScrollSpeed(int ms)
{
  FScrollSpeed = ms < 1 ? DefaultScrollSpeed : ms;
  // FScrollSpeed is a delay in ms, but the slider shows speed, so it runs the other way: 200 ms
  // puts it at 1200 - 200 = 1000, further right than 600 ms.
  fld_ScrollSpeed->setValue(SlowestScrollSpeed - FScrollSpeed);
  Takt.SetRollTick(FScrollSpeed);
}

void TLiveAnzeige::btn_SaveLiveCfgClick()
{
  Form.ClearFehler();
  btn_SaveLiveCfg->setFocus();
  Form.CheckEditFelder();
  Form.CheckFeldEingabe(fld_LiveIntervall);
  Form.AbortOnFehler();
  SetInterval(fld_LiveIntervall->Wert());
  // With the slider at its end the delay would be 1200 - 1200 = 0, which SetScrollSpeed takes for
  // unset and turns into 600. The lower limit of 5 keeps the fastest setting fast.
  SetScrollSpeed(std::max(SlowestScrollSpeed - fld_ScrollSpeed->value(), FastestScrollSpeed));
  Form.WriteSettings();
  if (Takt.IsRunning()) // else the display still waits for its classes
    Takt.StartInterval(FInterval);
}

QString TLiveAnzeige::GetSelections() const
{
  const QVariantList keys = Form.spAuswahl->SelectedKeys();
  // A full selection is kept as one word, so it also covers classes that are added later.
  // Otherwise the numbers are joined, as in "3;7;".
  if (keys.size() == Form.tvReportAuswahl->RowCount())
    return AllClasses;
  QString text;
  for (const QVariant &key : keys)
    text += key.toString() + ';';
  return text;
}

void TLiveAnzeige::SetSelections(const QString &text)
{
  const bool isAll = text.compare(AllClasses, Qt::CaseInsensitive) == 0;
  const QStringList keys = text.split(';', Qt::SkipEmptyParts);
  Form.tvReportAuswahl->SelectWhere([&](const TGridRecord &kat) { return isAll || keys.contains(kat.Str("KatNr")); });
  // Class numbers repeat between events, so a long list that mostly misses is taken as foreign and
  // dropped. Of 8 stored classes 4 found are too few, 5 are enough; with up to 6 stored the test
  // is not made. "All" counts as a single key and so passes.
  const bool isOfAnotherEvent = keys.size() > FewClasses && Form.spAuswahl->SelectedKeys().size() <= keys.size() / 2;
  if (isOfAnotherEvent)
    Form.tvReportAuswahl->SelectWhere([](const TGridRecord &) { return false; });
}

// --- the window

void TLiveAnzeige::Show()
{
  // These boxes decide what ShowMenus(false) leaves visible, so they are cleared before Refresh
  // calls it.
  for (TVNCheckbox *box :
       {Form.fld_ShowReportMenue, Form.fld_ShowLayoutMenue, Form.fld_ShowLeftSlider, Form.fld_ShowBottomSlider})
    box->setChecked(false);
  Refresh();
}

void TLiveAnzeige::Closed()
{
  Takt.Stop();
  // The main window may already be gone when the program ends.
  if (MainForm())
    PostFormMessage(MainForm(), TFormMsg::LiveWindowGone);
}

void TLiveAnzeige::ShowMenus(bool all)
{
  Form.mnReportMenue->setVisible(all || Form.fld_ShowReportMenue->isChecked());
  Form.spReportLeft->setVisible(all || Form.fld_ShowLeftSlider->isChecked());
  Form.spAuswahl->setVisible(all || Form.fld_ShowBottomSlider->isChecked());
}

void TLiveAnzeige::AskForSelection()
{
  // Stopped first, so that no beat rebuilds or rolls the list while the user chooses. Refresh
  // starts it again.
  Takt.Stop();
  lbl_TopHeader->clear();
  Form.ReportWriter.ClearReport();
  Form.ShowGridInfo(false);
  Form.ReportGrid->KeepsView = false;
  Form.ReportGrid->BeginUpdate(false); // puts the text in front
  ShowMenus(true);
  Form.spAuswahl->SetOpened(true);
  Beep(TBeep::Warning);
}

void TLiveAnzeige::ShowTopLine()
{
  QStringList names;
  for (const int row : Form.tvReportAuswahl->SelectedRows())
    names += Form.tvReportAuswahl->Value(row, "KatKurz").toString();
  lbl_TopHeader->setText(LongTimeText() + ":  " + names.join("  "));
}

bool TLiveAnzeige::eventFilter(QObject *, QEvent *event)
{
  // Fitting the zoom recalculates the report, which must not happen in the middle of a build;
  // Rebuild fits it itself at the end. RunGuarded is there because an exception must not leave a
  // Qt event handler.
  if (event->type() == QEvent::Resize && !Form.IsBusy())
    RunGuarded([this] { FitZoom(); });
  return false;
}

void TLiveAnzeige::FitZoom()
{
  TVNReportWriter &writer = Form.ReportWriter;
  const TVNReportGrid &grid = *Form.ReportGrid;
  if (grid.LineWidth() <= 0)
    return;
  const int zoom = std::max(writer.ZoomFaktor * grid.ViewWidth() / grid.LineWidth(), LeastZoom);
  if (zoom - writer.ZoomFaktor == 0 || zoom - writer.ZoomFaktor == 1) // else it would swing with the rounding
    return;
  writer.ZoomFaktor = zoom;
  // Widths do not shrink quite in step with the zoom, so the result is measured and lowered by one
  // until the lines fit or the limit is reached.
  do
    Form.RecalcReport();
  while (grid.LineWidth() > grid.ViewWidth() && --writer.ZoomFaktor > LeastZoom);
}

// --- following the results

void TLiveAnzeige::Refresh()
{
  ShowMenus(false);
  if (Rebuild())
    Takt.StartRolling();
}

// False while there is nothing to show. A failure is shown and tried again.
bool TLiveAnzeige::Rebuild()
{
  // After a failure an empty selection may come from the failure itself, so the build is tried
  // again instead of asking the user.
  if (Form.spAuswahl->SelectedKeys().isEmpty() && !FHasFailed) {
    AskForSelection();
    return false;
  }
  // Holds for this build only and is put back on each way out, also by an exception.
  const QScopedValueRollback<bool> unattended(Form.IsAutoReport, true);
  if (Form.FormEtappe != WKDaten->aktEtappe) // the event has gone on to its next day
    Form.RunBusy([this] { Form.fld_Etappe->SetValue(WKDaten->aktEtappe); }, true);
  FHasFailed = !Form.DoRefresh();
  Form.stf_Hint->setText(Form.LastMessage);
  Form.ReportStatusLine->setVisible(FHasFailed);
  // After a failure the top line keeps the time of the last good build, while the status line
  // shows the message.
  if (!FHasFailed)
    ShowTopLine();
  FitZoom();
  // Started after the build and also after a failure, so a slow build does not eat up the interval
  // and the next try is sure to come.
  Takt.StartInterval(FInterval);
  return true;
}

// The first entry on the screen stays where it is, however many have come in above it.
void TLiveAnzeige::RebuildInPlace()
{
  TVNReportGrid &grid = *Form.ReportGrid;
  const QList<TReportZeile> &lines = Form.ReportWriter.ZeilenListe;
  int row = grid.RowAt(grid.ScrollPos());
  // Lines without an entry, such as headers, have a negative IdNr and cannot be found again, so
  // the next entry line serves as anchor.
  while (row < lines.size() && lines[row].IdNr < 0)
    ++row;
  // A copy, because the rebuild replaces the lines to which the reference leads. At the very top
  // no line is held, so new entries there come into view.
  const TReportZeile anchor = grid.ScrollPos() > 0 ? lines.value(row) : TReportZeile();
  // The distance of the anchor from the upper edge: a line at 520 with the view at 500 gives 20.
  // If it stands at 700 afterwards, the view goes to 680 and the line appears unmoved.
  const int offset = grid.RowTop(row) - grid.ScrollPos();
  if (!Rebuild() || anchor.IdNr < 0)
    return;
  for (row = 0; row < lines.size(); ++row)
    if (lines[row].zTyp == anchor.zTyp && lines[row].IdNr == anchor.IdNr)
      grid.SetScrollPos(grid.RowTop(row) - offset);
}
