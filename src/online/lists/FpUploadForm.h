#pragma once

#include "online/lists/Upload.h"
#include "speaker/lists/ZRRptSpFunkpostenForm.h"

// "Funkposten hochladen": where the live results of a class have split times. Always those of all classes.
class TFpUploadForm : public TUpload<TZRRptSpFunkpostenForm>
{
  Q_OBJECT
public:
  TFpUploadForm(QWidget *owner, TDienst dienst)
      : TUpload(owner, dienst, TAufruf::Funkposten)
  {
  }

protected:
  void InitReport() override;
  void DoAfterCreate() override;
  QString GetExportText() override;
};
