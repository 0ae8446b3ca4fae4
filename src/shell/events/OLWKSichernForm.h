#pragma once

#include "shell/events/DatenArt.h"
#include "shell/forms/BaseDlgForm.h"

// Saves the open event or archive as one file.
class TOLWKSichernForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  explicit TOLWKSichernForm(QWidget *owner, TDatenArt art = TDatenArt::Score); // all kinds of events are saved alike

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  void btn_AutoBackupClick();
  void FrageNachAnderer(const QString &name);

  const TDatenArt Art;
  TVNTextEdit *fld_Dateiname;
};

void AddArchivBez(TBuild &page, bool mitOrdner = false); // the name of the current archive
// The field for the name of a backup file, with the button that opens the chooser.
TVNTextEdit *AddBackupFileField(TBuild &group, const QString &newName = {}); // no name: for reading
void OfferBackupFile(TVNTextEdit *field, const QString &name);
QString BackupFileOf(const TVNTextEdit *field); // a name alone lies in the folder that was offered
QString AutoBackupVerz();                       // created when missing
