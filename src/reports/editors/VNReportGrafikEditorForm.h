#pragma once

#include "foundation/report/VNReportWriter.h"
#include "reports/editors/ItemEditorForm.h"

// Places the pictures that stand on every page of a report. Closing hands them to the writer; the report editor saves
// them with its layout.
class TVNReportGrafikEditorForm : public TItemEditorForm
{
  Q_OBJECT
public:
  TVNReportGrafikEditorForm(QWidget *owner, TVNReportWriter &writer);

protected:
  TVNReportWriter &Layout() const override { return FWriter; }
  std::optional<TPdfPage> ShownPage() const override { return GetPrinterPage(Layout()); }
  void BuildMenus(TBuild &page) override;
  void LoadLayout() override;
  void SaveLayout() override;
  void ResetLayout() override {} // the writer still has what it had
  bool CanClose() override;

private:
  TVNReportWriter &FWriter;
};
