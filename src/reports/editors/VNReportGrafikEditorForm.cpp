/*
 * Edits the pictures of a report on a sheet with the selected printer's size and margins, with the
 * page head drawn over them. Pictures are loaded from the writer and put back when the form
 * closes; the caller then asks Geaendert whether anything was altered.
 */
#include "reports/editors/VNReportGrafikEditorForm.h"

#include "reports/output/VNReportPrint.h"

namespace {

// Shows where a picture would cover the date or the page number.
class TSeitenKopf : public TVNReportPrintBase
{
public:
  // Measuring happens once here, so Draw can be called at each repaint.
  TSeitenKopf(TVNReportWriter &writer, const TReportSheet &sheet)
      : TVNReportPrintBase(writer, MLTranslate("Wettkampf"), {}, {}, false)
  {
    Measure(sheet);
  }
  void Draw(TPageCanvas &canvas) const { DrawHead(canvas, 1); }

private:
  void DoPrint() override {}
};

} // namespace

TVNReportGrafikEditorForm::TVNReportGrafikEditorForm(QWidget *owner, TVNReportWriter &writer)
    : TItemEditorForm(owner),
      FWriter(writer)
{
}

void TVNReportGrafikEditorForm::BuildMenus(TBuild &page)
{
  setWindowTitle("Berichts-Layout Editor - Grafik");
  HelpContext = 10180;
  TBuild menu = page.Panel<TVNMenuBar>("mnBearbeiten");
  BuildLayoutItems(menu);
  BuildClose(menu);
  // There is no separate saving or choice of layout here, since closing hands the pictures to the
  // writer.
  miPost->hide();
  fld_LayoutName->setEnabled(false);

  TBuild pictures = page.Panel<TVNMenuBar>("mnFelder");
  BuildItemCommands(pictures, {MLText("Grafik duplizieren"), MLText("Grafik loeschen"), MLText("Grafiken ausrichten")});
  BuildZoom(pictures);
}

void TVNReportGrafikEditorForm::LoadLayout()
{
  const TReportSheet sheet = GetPrinterSheet(FWriter, FWriter.SelectPrinter());
  Items.SizeMM = sheet.SheetMM;
  Items.Load({}, FWriter.GrafikListe);
  // The sheet's margins are in tenths: 100 becomes 10 mm.
  LabelFieldsEditor->MarginsMM = QMarginsF(sheet.LRand, sheet.ORand, sheet.RRand, sheet.URand) / 10;
  // std::function needs a closure that can be copied, hence the shared pointer, which keeps the
  // head alive as long as the callback.
  LabelFieldsEditor->OnPaintPage = [kopf = std::make_shared<TSeitenKopf>(FWriter, sheet)](TPageCanvas &canvas) {
    kopf->Draw(canvas);
  };
}

void TVNReportGrafikEditorForm::SaveLayout()
{
  FWriter.GrafikListe = Items.GrafikListe();
  for (TGrafikFeld &picture : FWriter.GrafikListe)
    picture.IsEmitLabel = false;
}

bool TVNReportGrafikEditorForm::CanClose()
{
  // Closing is never refused, and changes are taken over without a question.
  if (Geaendert())
    SaveLayout();
  return true;
}
