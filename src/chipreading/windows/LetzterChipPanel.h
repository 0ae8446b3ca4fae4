#pragma once

#include "chipreading/ChipAnzeige.h"
#include "foundation/controls/Panels.h"
#include "foundation/text/MLTranslate.h"

// The last card, to be seen from the queue: whose it is, and a band that says whether he may go.
class TLetzterChipPanel : public TVNPanel
{
  Q_OBJECT
public:
  explicit TLetzterChipPanel(QWidget *parent = nullptr);
  void Zeige(const TChipAnzeige &anzeige);
  void ZeigeStoerung(const MLText &text); // nobody may go by the last card while it lasts
  void EndeStoerung();
  TChipAnzeige Anzeige; // the last one

  TVNLabel *fld_LesChipNr, *fld_LesName, *fld_LesStartnr, *fld_LesKat, *fld_LesUrteil, *fld_LesLeihchip;

protected:
  void resizeEvent(QResizeEvent *event) override;

private:
  void ShowKarte(const QColor &farbe, const TChipAnzeige *anzeige);
  void FitTexts(); // long ones become smaller
  bool FIsStoerung = false;
};

void SetLabelColors(QLabel *label, const QColor &fill, const QColor &text = Qt::black);
void SetLargeFont(QLabel *label, int points);
