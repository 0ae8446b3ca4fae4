#pragma once
// The chasing start is planned, checked and computed by class or by course. Whatever is told of either stands here; the
// windows and lists exist once.

#include "reports/list/Gruppierung.h"
#include "startlists/Startplan.h"

struct TJagdArt {
  const TPlanArt &Plan;
  const TGruppierung &Gruppierung; // of the entries
  int HelpContext;                 // the ids of its lists begin with it: 4120001
  MLText Organisation;             // the caption of the window and of the overview
  TAuswahl (*Auswahl)();           // with what is planned for the start

  int ReportId(int nr) const { return HelpContext * 1000 + nr; }
};
extern const TJagdArt JagdKategorien, JagdBahnen;
