/*
 * Turns the class result list into an upload: the constructor fixes the request to results and
 * passes on service and scope, by default DieseEtappe, and the overrides adapt single steps of
 * menu, panel, settings and export.
 */
#pragma once

#include "online/lists/AutoUpload.h"
#include "results/lists/ZRRptErgKategorienForm.h"

// "Ergebnis hochladen": by class, with the split times.
class TErgUploadForm : public TAutoUpload<TZRRptErgKategorienForm>
{
  Q_OBJECT
public:
  TErgUploadForm(QWidget *owner, TDienst dienst, TErgUmfang umfang = DieseEtappe)
      : TAutoUpload(owner, dienst, TAufruf::Ergebnis, umfang)
  {
  }

protected:
  void InitReport() override;
  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void ReadSettings() override;
  void WriteCaption() override { TWindowForm::WriteCaption(); } // without the stage
  void ExportReport() override;

private:
  bool IstEventor() const { return Dienst.Dienst == TDienst::Eventor; }
};
