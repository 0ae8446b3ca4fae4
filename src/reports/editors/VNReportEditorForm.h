#pragma once

#include "foundation/controls/Choice.h"
#include "foundation/controls/VNListbox.h"
#include "foundation/report/VNReportWriter.h"
#include "reports/editors/LayoutEditorForm.h"
#include "reports/editors/VNReportLineEditor.h"

#include <QBoxLayout>

// Edits the current report layout of a list; its FormArgument is the TVNReportWriter *. Printer, default font and
// pictures change in the writer at once, the columns when they are saved.
class TVNReportEditorForm : public TLayoutEditorForm
{
  Q_OBJECT
public:
  using TLayoutEditorForm::TLayoutEditorForm;
  QMap<int, TVNReportLineEditor *> ReportLines; // by line definition; those that have columns

protected:
  TVNReportWriter &Layout() const override { return *FormArgument.value<TVNReportWriter *>(); }
  std::optional<TPdfPage> ShownPage() const override { return GetPrinterPage(Layout()); }
  void BuildMenus(TBuild &page) override;
  void BuildArea() override;
  void TranslateTexts() override;
  void LoadLayout() override;
  void SaveLayout() override;
  void UpdateMenu() override; // and the lines

private:
  void BuildColumnMenu();
  void BuildColumnsMenu();
  void AddLineEditor(int aznr);
  int DruckBreite() const;
  void ConfirmSerien(const QStringList &captions, const MLText &one, const MLText &several);
  void ShowColumnMenu(const QPoint &globalPos);
  void ShowColumnsMenu(const QPoint &globalPos);
  const TLineColumn &LastClicked() const;
  template <class TChange> void ChangeSelected(const TChange &change);

  void miReportGrafikClick();
  void miSelectDefaultFontClick();
  void miTextClick();
  void miFontClick();
  void miAdjustColWidthsClick();
  void miCloneColumnsClick();
  void miSeitenBreiteClick();

  TVNReportLineEditor *ActiveLine = nullptr;
  QBoxLayout *FLines;
  TVNMenuItem *miDrucker, *miReportGrafik, *miText, *miSetStandardText, *miAdjustColWidths, *miCloneColumns;
  TVNCheckbox *miSeitenbreiteFont;
  TVNSubMenu *smReportLine, *smReportLineColumns;
  TVNGroupbox *gb_ReportLineColumns;
  TVNAdvancedListbox *fld_ReportLineColumns;
};
