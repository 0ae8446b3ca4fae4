/*
 * Declares the dialogs for categories and clubs, each of which supplies its groups and the layout
 * id expected in the first line of a CSV file.
 */
#pragma once

#include "imports/windows/OLImportBaseForm.h"

class TZRImportKategorienForm : public TOLImportBaseForm
{
  Q_OBJECT
public:
  using TOLImportBaseForm::TOLImportBaseForm;

protected:
  void BuildWahl(TBuild &page) override;
  QString CSVId() const override;
};

// The same from the menu of entries.
class TZRMldImportKategorienForm : public TZRImportKategorienForm
{
  Q_OBJECT
public:
  using TZRImportKategorienForm::TZRImportKategorienForm;

protected:
  void BuildWahl(TBuild &page) override;
};

class TZRImportClubsForm : public TOLImportBaseForm
{
  Q_OBJECT
public:
  using TOLImportBaseForm::TOLImportBaseForm;

protected:
  void BuildWahl(TBuild &page) override;
  // Fixed, while the id for categories depends on the event.
  QString CSVId() const override { return "0004"; }
};
