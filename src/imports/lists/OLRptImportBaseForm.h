#pragma once
// The list that runs an import and is its protocol. It only says which import it is:
//
//     void TRptOrtImportForm::InitReport() { UseImport(7020001, "Orte importieren", 7020); }
//     std::unique_ptr<TImport> TRptOrtImportForm::CreateImport(TImportProtokoll &protokoll)
//     {
//       return std::make_unique<TOrtImport>(*Daten(), ImportHandler, protokoll);
//     }
//
// Each run begins with the question; another layout or zoom only shows the lines again.

#include "foundation/exchange/ImportHandler.h"
#include "imports/ImportProtokoll.h"
#include "reports/list/BaseReportForm.h"

class TImport;

class TOLRptImportBaseForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;
  ~TOLRptImportBaseForm() override;

protected:
  void UseImport(int reportId, const MLText &caption, int helpContext);
  virtual std::unique_ptr<TImport> CreateImport(TImportProtokoll &protokoll) = 0;
  bool NeedsExclusive = true; // nobody else may have a table open
  virtual bool Frage();       // before each run
  virtual void WriteEinstellungen(const TImport &import, TImportProtokoll &protokoll);

  void DoAfterVisible() override;
  void miRefreshClick() override;
  void LoadReport() override;

  std::optional<TImportHandler> ImportHandler;

private:
  bool Start();
  bool IsFrei();
};
