#pragma once

#include "shell/events/DatenArt.h"
#include "shell/forms/BaseDlgForm.h"

class TUnpackedBackup;

// Restores a backup over the open event or archive, or as a new one. After OK the settings name the folder that the
// main window is to open.
class TOLWKWiederherstellenForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TOLWKWiederherstellenForm(QWidget *owner, TDatenArt art);
  ~TOLWKWiederherstellenForm() override;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  void CheckRestoreFile();
  QString FreierOrdner() const;
  void ShowZiel();
  bool IsNewEvent() const { return fld_CreateNewRestoreEvent->isChecked(); }
  void CheckFile();
  void CheckNewFolder();
  void ConfirmOverwriting();

  const TDatenArt Art;
  std::unique_ptr<TUnpackedBackup> Backup; // null unless the file is a backup of this kind
  QString RestoreVerz, UnpackError;

  TVNTextEdit *fld_Dateiname, *fld_WKBez, *fld_aktWKVerz;
  TVNCheckbox *fld_CreateNewRestoreEvent;
  TVNLabel *lbl_RestoreWarnung;
};
