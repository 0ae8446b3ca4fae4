/*
 * Runs the repair of one event or archive folder and writes its log as a report. A click on the
 * start button checks the sort order and the folder, raises WKRepairing and calls CreateReport;
 * LoadReport then does the work and DoAfterReport closes the log. Both return at once while
 * WKRepairing is false, so showing the report in any other way repairs nothing. WKRepairOK carries
 * the outcome from LoadReport to the last lines of the log.
 */
#include "reports/editors/OLRptWKReparierenForm.h"

#include "eventdb/event/UrWKDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"
#include "platform/tables/TableError.h"
#include "platform/windows/Feedback.h"
#include "shell/events/WKQuestions.h"
#include "shell/events/WKRepair.h"

#include <QScopedValueRollback>

static const TFormVariant Variants[] = {
    FormVariant<TOLRptWKReparierenForm, TDatenArt::Family>("TZRRptWKReparierenForm"),
    FormVariant<TOLRptWKReparierenForm, TDatenArt::Score>("TTolvaRptWKReparierenForm"),
    FormVariant<TOLRptWKReparierenForm, TDatenArt::Archiv>("TOLRptArchivReparierenForm")};

// WKVerz is a constant copy of the last used folder, so the form keeps to this folder even if the
// settings change while it is open.
TOLRptWKReparierenForm::TOLRptWKReparierenForm(QWidget *owner, TDatenArt art)
    : TBaseReportForm(owner),
      Art(art),
      WKVerz(art.Settings().Last)
{
  // Checked here before there is anything to click, and again at each start, because the folder
  // can go away in between.
  CheckOrdner(owner);
}

// Its share may not be mounted: what a repair would put in its place would be hidden once the share is back.
void TOLRptWKReparierenForm::CheckOrdner(QWidget *owner) const
{
  if (!IsDataFolder(WKVerz))
    FehlerDlgAbort(owner, (Art.IsArchiv() ? MLTranslate("Archiv nicht gefunden") + ':'
                                          : MLTranslate("Wettkampf wurde nicht gefunden:")) +
                              ' ' + WKVerz);
}

void TOLRptWKReparierenForm::InitReport()
{
  UseListen({Art.IsArchiv() ? TListe{8090001, "Archiv reparieren"} : TListe{1160001, "Wettkampf reparieren"}});
  HelpContext = Art.IsArchiv() ? 8090 : 1160;
  UseLogWindow();
  TBuild bottom = UseStartLeiste("Sie koennen versuchen, Ihre Daten selbst zu reparieren.\\\\nKlicken Sie auf Start!");
  bottom.Add(VN(btn_Start), "Start_Action", "", &TOLRptWKReparierenForm::btn_StartClick);
  bottom.Add(VN(fld_LocaleId), "Datenbank-Sortierordnung", "Datenbank-Sortierordnung");
  bottom.Add(VN(Progressbar))->setValue(0);
}

void TOLRptWKReparierenForm::DoAfterCreate()
{
  fld_LocaleId->addItem(MLTranslate("Standard"), 0); // of the languages that need no order of their own
  for (const TTableLocale &locale : TableLocales())
    fld_LocaleId->addItem(locale.Name, locale.Id);
  // findData gives -1 for an order that is not in the list; max turns that into 0, the standard
  // entry.
  fld_LocaleId->setCurrentIndex(std::max(fld_LocaleId->findData(StoredLocaleId()), 0));
}

int TOLRptWKReparierenForm::StoredLocaleId() const
{
  try {
    return ReadTableLocale(WKVerz, "WKCfg");
  } catch (const EDatabaseError &) { // which is why the user is here
    // An unreadable table must not keep the form from opening, so the order of this computer is
    // offered instead.
    return SystemTableLocale();
  }
}

void TOLRptWKReparierenForm::DoAfterVisible()
{
  btn_Start->setFocus();
}

void TOLRptWKReparierenForm::btn_StartClick()
{
  // Messages of an earlier attempt go first, or AbortOnFehler would stop this one because of them.
  ClearFehler();
  if (!IsLocaleAvailable(fld_LocaleId->currentData().toInt()))
    AddFeldFehler(fld_LocaleId, "Diese Datenbank-Sortierordnung ist auf diesem Rechner nicht verfuegbar.");
  AbortOnFehler();
  CheckOrdner(this);
  CheckNotInUse(this, WKVerz);
  // The flag falls back to false however this method is left, by an exception too, so that a later
  // report is not taken for a repair.
  const QScopedValueRollback repairing(WKRepairing, true);
  // An earlier run may have left this true; only the last line of LoadReport sets it again.
  WKRepairOK = false;
  CreateReport();
  FocusGrid();
}

void TOLRptWKReparierenForm::WriteHeading(const QString &heading)
{
  WriteLeer();
  ReportWriter.WriteLog(QChar(1) + heading);
  WriteLeer();
}

void TOLRptWKReparierenForm::LoadReport()
{
  if (!WKRepairing)
    return;
  const TWKKopf kopf = TUrWKDaten::LiesKopf(WKVerz);
  // The name in the head is used only if the head belongs to this kind of data; otherwise the
  // folder itself is the heading.
  WriteHeading(kopf.App == Art.WKapp() ? kopf.Bez : WKVerz);
  ReportWriter.WriteLog(MLTranslate("Datenbank-Sortierordnung") + ": " + fld_LocaleId->currentText());
  ReportWriter.WriteLog(MLTranslate("Daten reparieren Start") + ": " + GetNowText());
  // The repair reports back through these three functions: headings, plain lines, and the table in
  // work with its step. The last one also moves the progress bar and handles waiting messages,
  // since the repair holds this thread until it is done.
  RepairWKFolder(WKVerz, Art, fld_LocaleId->currentData().toInt(),
                 {.Heading = [this](const MLText &heading) { WriteHeading(MLTranslate(heading)); },
                  .Line = [this](const QString &line) { ReportWriter.WriteLog(line); },
                  .Table =
                      [this](const QString &table, int step, int stepCount) {
                        ReportWriter.WriteLog(table);
                        Progressbar->setRange(0, stepCount);
                        Progressbar->setValue(step);
                        Progressbar->SetStatusText(table);
                        ProcessMessages();
                      }});
  // Reached only when the repair returned without an exception.
  WKRepairOK = true;
}

void TOLRptWKReparierenForm::DoAfterReport()
{
  if (!WKRepairing)
    return;
  WriteLeer();
  ReportWriter.WriteLog(MLTranslate("Daten reparieren Ende") + ": " + GetNowText());
  if (!WKRepairOK)
    ReportWriter.WriteLog("*** " + MLTranslate("Daten reparieren abgebrochen"));
  ReportWriter.WriteLog(" ", true);
  Progressbar->SetStatusText({});
  // Not tied to WKRepairOK: an aborted repair may have changed the tables as well.
  RereadWKCfg();
}
