#pragma once
// A list that goes to an online service. It keeps what the list has: selection, layouts, printing. Its export writes
// IOF XML into the log folder and sends that.
//
//     class TStlUploadForm : public TUpload<TZRRptStlKategorienForm>
//     ...
//     void TStlUploadForm::InitReport()
//     {
//       TUpload::InitReport();
//       UseListe(4090001, "Startliste hochladen");
//       UseUpload(83350);
//     }

#include "foundation/settings/FormIni.h"
#include "online/WebAbfrage.h"
#include "online/windows/WebAnzeige.h"
#include "reports/list/TeilnReportForm.h"

#include <QScopedValueRollback>

TXMLWahl GetXMLWahl(const TWebDienst &dienst, const TWebWK &wk);

template <class TForm> class TUpload : public TForm
{
public:
  template <class... TArgs> TUpload(QWidget *owner, TDienst dienst, TAufruf aufruf, const TArgs &...args)
      : TForm(owner, args...),
        Dienst(GetWebDienst(dienst)),
        Aufruf(aufruf),
        WK(ReadWebWK(Dienst))
  {
  }

protected:
  // In InitReport, behind that of the list. The settings are the upload's own: a single class that was chosen for the
  // printer must not take the place of all of them at the service.
  void UseUpload(int helpContext)
  {
    this->HelpContext = helpContext;
    this->ReportIniDateiName = GetReportIniName((QString::number(helpContext) + "001").rightJustified(9, '0'));
    this->miExport->setText("Hochladen");
    this->miExport->setToolTip(Dienst.FuerDienst(GetUploadHint(Aufruf)));
    this->miPublish->hide();
    this->HideLabels();
    TBuild oben = TBuild(this->TopPanel).Row();
    BuildWebWK(oben, Dienst);
    BuildServer(oben, Dienst, WK);
    ShowWebWK(*this, Dienst, WK);
    this->TopPanel->show();
    if (Dienst.Dienst == TDienst::Eventor)
      this->xml3EventId = QString::number(WK.IdNr);
    if constexpr (std::derived_from<TForm, TTeilnReportForm>)
      this->XMLWahl = GetXMLWahl(Dienst, WK);
  }

  void ExportReport() override
  {
    TVNReportWriter &writer = this->ReportWriter;
    TWebAbfrage abfrage(this, Dienst, WK);
    writer.ExportTyp = TExportTyp::XML3;
    writer.XMLFilename = abfrage.NeueDatei("_Up.xml");
    writer.XMLExportUtf8 = true; // as the request says
    writer.ExportToWeb = writer.ExportToDLL = false;
    const QScopedValueRollback<bool> ohneDialog(this->Ausgabe[agExport].ShowDialog, false);
    TForm::ExportReport();
    Sende(abfrage);
  }
  virtual void Sende(TWebAbfrage &abfrage) { abfrage.Post(Aufruf, this->LastExportDateiName); }

  const TWebDienst &Dienst;
  const TAufruf Aufruf;
  const TWebWK WK;
};
