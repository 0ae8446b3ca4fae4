#pragma once
// Writes labels as PDF: sheets of labels in one file, or separate files with one label each. For e-mails every group
// gets a file of its own, with whole sheets.

#include "foundation/report/VNLabelPrintBase.h"

class TFileStatus;
class TPageDocument;

class TVNLabelPrintPDF : public TVNLabelPrintBase
{
public:
  TVNLabelPrintPDF(const MLText &title, TVNLabelLayout &labelLayout);
  ~TVNLabelPrintPDF() override;

  bool IsSendEMail = false;

protected:
  void DoPrint() override;
  bool BeginsPage() const override;
  void NewPage() override;
  TPageCanvas &Canvas() override;

private:
  std::unique_ptr<TPageDocument> FDocument;
  std::unique_ptr<TFileStatus> FStatus;
  QString FMainName;
  TUploadFile FFile;
  void NewDocument();
  void Save();
};
