#pragma once

#include "archive/ArchivFenster.h"
#include "imports/lists/OLRptImportBaseForm.h"

// The imports into the archive; the table in the source file has a row for each.
class TOLRptArchivImportForm : public TArchivFenster<TOLRptImportBaseForm>
{
  Q_OBJECT
public:
  TOLRptArchivImportForm(QWidget *owner, int reportId)
      : TArchivFenster(owner),
        FReportId(reportId)
  {
  }

protected:
  void InitReport() override;
  std::unique_ptr<TImport> CreateImport(TImportProtokoll &protokoll) override;

private:
  const int FReportId;
};

// Classes or clubs from the archive into the event. The menu asks before the first run.
class TZRRptArchivKopierenForm : public TOLRptImportBaseForm
{
  Q_OBJECT
public:
  TZRRptArchivKopierenForm(QWidget *owner, int reportId);

protected:
  void InitReport() override;
  std::unique_ptr<TImport> CreateImport(TImportProtokoll &protokoll) override;
  bool Frage() override;
  void WriteEinstellungen(const TImport &import, TImportProtokoll &protokoll) override;

private:
  bool IsKat() const;

  const int FReportId;
  const std::unique_ptr<TArchivDaten> Archiv;
  bool FGefragt = true;
};
