/*
 * Gives windows their common course: creation with error handling, tables bound to an event and a
 * stage, settings linked to controls, and guarded saving. A change of stage closes the tables,
 * binds them to their new names and opens them again, in that order.
 */
#include "shell/forms/FormCore.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/Menus.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "platform/grid/GridView.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

void LinkEtappenSpalten(TGridView &view, int etappe)
{
  // Only a copy of the name is changed, so the column keeps its '#' and can be linked again later:
  // with stage 2, "Start#" shows the field "Start2".
  for (TGridColumn *column : view.Columns())
    if (QString name = column->Name(); name.contains('#'))
      column->SetField(name.replace('#', QString::number(etappe)));
}

// --- TFormTables

void TFormTables::Link(const TUrWKDaten *daten, int etappe) const
{
  for (const TUsed &used : FTables) {
    // The number is added to the stored name each time, not to the table's present one, so "Chip"
    // becomes "Chip2" and later "Chip3", not "Chip23".
    used.Table->SetTableName(used.JeEtappe ? used.Name + QString::number(etappe) : used.Name);
    if (daten)
      daten->LinkDB(*used.Table);
  }
}

void TFormTables::Open() const
{
  for (const TUsed &used : FTables)
    OpenDBTable(*used.Table);
}

void TFormTables::Refresh() const
{
  // Each table has its own try, so one that fails does not keep the rest from being refreshed.
  for (const TUsed &used : FTables)
    try {
      used.Table->Refresh();
    } catch (const EDatabaseError &) {
    }
}

void TFormTables::Close() const
{
  for (const TUsed &used : FTables)
    CloseDBTable(*used.Table);
}

// --- TFormCore

TFormCore::TFormCore(QWidget *form)
    : TFeldPruefung(form),
      FWindow(form)
{
}

QString TFormCore::GetIniDateiName() const
{
  const QString name = GetFormIniName(HelpContext);
  return IsSpecialFormat ? InsertIniNameSuffix(name, AppCfg->GetSpecialIniText()) : name;
}

TUrWKDaten *TFormCore::Daten() const
{
  // May be null, so the callers here test it before use.
  return WKDaten.get();
}

void TFormCore::SetFormEtappe(int etappe)
{
  FormEtappe = etappe;
  strEt = QString::number(etappe);
}

void TFormCore::ChangeEtappe(int etappe)
{
  SetFormEtappe(etappe);
  DoEtappeChange();
}

void TFormCore::DoEtappeChange()
{
  CloseDatabase();
  LinkDatabase();
  OpenDatabase();
}

void TFormCore::StoreLinks()
{
  if (Links.IsEmpty() || !Daten())
    return;
  Links.Store();
  Daten()->WriteWKCfg(HelpContext, FormEtappe);
  // Showing also renews what counts as unchanged, so a second call does not store the same input
  // again.
  Links.Show();
}

void TFormCore::RereadWKCfg()
{
  const TThrowDBErrors quiet; // whoever needs the tables says what is wrong with them
  try {
    if (Daten())
      Daten()->ReadWKCfg();
  } catch (const TAbort &) {
  } catch (const EDatabaseError &) {
  }
}

void TFormCore::RunCreation(const MLText &errorText, const std::function<void()> &steps)
{
  const TWaitCursor waiting;
  HideSubMenus();
  // TClubDlg gets the name "ClubDlg"; a name set before stays. TGridLayouts uses it as a section
  // of the settings file.
  if (FWindow->objectName().isEmpty())
    FWindow->setObjectName(QString(FWindow->metaObject()->className()).mid(1));
  try {
    steps();
  } catch (const std::exception &e) {
    // The window may be only half built here, so the message belongs to its parent.
    FehlerDlgAbort(FWindow->parentWidget(), MLTranslate(errorText) + "\r\n" + QString::fromUtf8(e.what()));
  }
}

void TFormCore::RunCreation(const std::function<void()> &steps)
{
  RunCreation("Diese Funktion kann nicht aufgerufen werden, weil die dafuer benoetigten Daten nicht vorhanden oder "
              "fehlerhaft sind.",
              steps);
}

void TFormCore::TranslateWindow()
{
  MLTranslateForm(FWindow);
  TranslateTexts();
}

void TFormCore::RunSaving(const std::function<void()> &step)
{
  RunGuarded([&] {
    // Only EUserError ends here, in the log; other exceptions go on to RunGuarded.
    try {
      step();
    } catch (const EUserError &error) {
      qWarning("%s", error.what());
    }
  });
}
