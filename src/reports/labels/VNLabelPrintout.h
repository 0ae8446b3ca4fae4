#pragma once
// Sends labels to the printer of their layout, as one job; one that the user cancels prints nothing.

#include "foundation/report/VNLabelPrintBase.h"

class TPageDocument;
class TVNPrintBox;

class TVNLabelPrintout : public TVNLabelPrintBase
{
public:
  using TVNLabelPrintBase::TVNLabelPrintBase;
  bool IsRehearsal = false; // the job is made, which loads its fonts, and thrown away

protected:
  void DoPrint() override;
  void NewPage() override;
  TPageCanvas &Canvas() override;

private:
  void PrintJob();

  TPageDocument *FDocument = nullptr; // both while the job is made
  TVNPrintBox *FBox = nullptr;
};
