#pragma once

#include "shell/forms/BaseDlgForm.h"

// What the dialogs of all outputs into files share: the file, its time stamp and its upload.
class TOutputFileForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  // Cancelling switches the upload off.
  TOutputFileForm(QWidget *owner, bool &uniqueFileNames, bool &toWeb);
  virtual void SetSendEMail(); // every group gets a file of its own, which is not uploaded

protected:
  TBuild BuildFile(TBuild &page, const char *uniqueName, const char *toWebName); // the names of the two check boxes
  void ShowFile(const QString &fileName, const QString &extension);
  void CheckDateiname();
  QString Ordner() const; // of the file
  void reject() override;

  TVNTextEdit *fld_Dateiname;
  TVNCheckbox *FUniqueBox;
  bool IsSendEMail = false;

private:
  bool &FUniqueFileNames, &FToWeb;
  TVNCheckbox *FToWebBox;
  QString aktExt;
  QString FShownDatei; // a name without a folder goes beside it
};
