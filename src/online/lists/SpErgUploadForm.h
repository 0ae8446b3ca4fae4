#pragma once

#include "online/lists/AutoUpload.h"
#include "speaker/lists/ZRRptErgSpKategorienForm.h"

// "Live-Ergebnisse hochladen": who stands where at the radio controls.
class TSpErgUploadForm : public TAutoUpload<TZRRptErgSpKategorienForm>
{
  Q_OBJECT
public:
  TSpErgUploadForm(QWidget *owner, TDienst dienst)
      : TAutoUpload(owner, dienst, TAufruf::Ergebnis)
  {
  }

protected:
  void InitReport() override;
  QString Titel() const override { return FormCaption; }
  void WriteCaption() override { TWindowForm::WriteCaption(); } // without the stage
};
