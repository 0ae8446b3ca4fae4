#pragma once
// On the day of the event: how full the class of the new entry is, with him.

#include "foundation/controls/Panels.h"

class TTable;
class TVNTextEdit;

class TKatZaehler : public TVNMenuPanel
{
  Q_OBJECT
public:
  explicit TKatZaehler(QWidget *parent);
  void ShowKat(const TTable &kat, int etappe);
  void Clear();

private:
  void SetLook(const QColor &fill, const QColor &text, bool bold);

  TVNTextEdit *fld_EODKat, *fld_EODAnz, *fld_EODKatAnzTeiln;
};
