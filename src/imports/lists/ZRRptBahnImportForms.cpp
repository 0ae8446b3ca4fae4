/*
 * Registers the two course lists and creates their import, which differs between them only in
 * MitPunkten().
 */
#include "imports/lists/ZRRptBahnImportForms.h"

#include "imports/BahnImport.h"

static const TFormRegistration<TZRRptBahnImportForm, TTolvaRptBahnImportForm> BahnImportListen;

std::unique_ptr<TImport> TZRRptBahnImportForm::CreateImport(TImportProtokoll &protokoll)
{
  return std::make_unique<TBahnImport>(*Daten(), *ImportHandler, protokoll, MitPunkten());
}
