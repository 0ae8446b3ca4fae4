/*
 * Dialogs for importing categories and clubs, with ready groups from the base class and "delete
 * and create anew" as the standard.
 */
#include "imports/windows/ZRImportStammForms.h"

#include "eventdb/event/TolvaWKDaten.h"

static const TFormRegistration<TZRImportKategorienForm> KategorienRegistration;
static const TFormRegistration<TZRMldImportKategorienForm> MldKategorienRegistration;
static const TFormRegistration<TZRImportClubsForm> ClubsRegistration;

void TZRImportKategorienForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Kategorien importieren");
  HelpContext = 7020;
  BuildKatWahl(page, "0");
}

QString TZRImportKategorienForm::CSVId() const
{
  // The open event decides which layout the CSV file must name.
  return WKDaten->IsMTWK() ? "0008_V12" : "0003_V12";
}

void TZRMldImportKategorienForm::BuildWahl(TBuild &page)
{
  TZRImportKategorienForm::BuildWahl(page);
  // Set after the call, which has just put in 7020.
  HelpContext = 2190;
}

void TZRImportClubsForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Vereine importieren");
  HelpContext = 7030;
  BuildClubWahl(page, "0");
}
