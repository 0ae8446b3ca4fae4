#pragma once
// The classes and clubs of the archive: the lists of entries with fewer columns.

#include "archive/ArchivFenster.h"
#include "entries/lists/ZRRptMldClubAdressenForm.h"
#include "entries/lists/ZRRptMldClubsForm.h"
#include "entries/lists/ZRRptMldKategorienForm.h"

class TOLRptArchivKategorienForm : public TArchivFenster<TZRRptMldKategorienForm>
{
  Q_OBJECT
public:
  using TArchivFenster::TArchivFenster;

protected:
  void InitReport() override;
  TFelder MeldeFelder(bool) override { return {}; }
  void DefineLabelFields() override;
  QString LoadExportCSVLabel() override;
  void Columns(TCSVColumns &csv, TOLKatExport &kat) const override { ArKatColumns(csv, kat); }
};

class TOLRptArchivClubsForm : public TArchivFenster<TZRRptMldClubsForm>
{
  Q_OBJECT
public:
  using TArchivFenster::TArchivFenster;

protected:
  void InitReport() override;
};

class TOLRptArchivClubAdressenForm : public TArchivFenster<TZRRptMldClubAdressenForm>
{
  Q_OBJECT
public:
  using TArchivFenster::TArchivFenster;

protected:
  void InitReport() override;
};
