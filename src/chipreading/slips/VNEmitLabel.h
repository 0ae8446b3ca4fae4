#pragma once
// The picture of an emit card for a slip: a cell for each punch and each missing control, ten in a row.

#include <QImage>

class TChipSatz;

class TVNEmitLabel
{
public:
  void Update(const TChipSatz &satz); // after IncludeFehlendeCodes
  QSize Size() const { return FPicture.size(); }
  QString PrintToLabel() const; // a new file, which the label output deletes; empty when it cannot be written

private:
  QImage FPicture;
};
