#pragma once
// The dialogs before the imports into the archive.

#include "archive/ArchivFenster.h"
#include "archive/ArchivImport.h"
#include "imports/windows/OLImportBaseForm.h"

class TVNIntegerEdit;

class TOLArchivImportTeilnehmerForm : public TArchivFenster<TOLImportBaseForm>
{
  Q_OBJECT
public:
  using TArchivFenster::TArchivFenster;

protected:
  void BuildWahl(TBuild &page) override;
  QString CSVId() const override { return "0009a"; }
};

class TOLArchivImportKategorienForm : public TArchivFenster<TOLImportBaseForm>
{
  Q_OBJECT
public:
  using TArchivFenster::TArchivFenster;

protected:
  void BuildWahl(TBuild &page) override;
  QString CSVId() const override { return "0011_V12"; }
};

class TOLArchivImportClubsForm : public TArchivFenster<TOLImportBaseForm>
{
  Q_OBJECT
public:
  using TArchivFenster::TArchivFenster;

protected:
  void BuildWahl(TBuild &page) override;
  void EingabePruefen() override;
  QString CSVId() const override { return "0010"; }
  bool IstFormat(const QString &layout) const override
  {
    return TArchivFenster::IstFormat(layout) || layout == WettkampfClubs;
  }

private:
  TVNCheckbox *fld_DoMAxImportClubNr;
  TVNIntegerEdit *fld_maxImportClubNr;
};
