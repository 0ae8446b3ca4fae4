#pragma once
// How points over several stages are counted; the settings of the open event (WKDaten->MtpCfg).

#include "foundation/text/WKZeit.h"

enum TMtpMethode { mtpStandard, mtp1000Punkte, mtpProzent, mtpDaenisch, mtpBrasilianisch, mtpWalisisch };

struct TMtpCfg {
  int CalcMethod = mtpStandard;
  int CalcEtAnz = 1; // so many stages count, the best of each runner
  int CAlcDez = 2;   // decimals
  bool CAlcRounded = true;
  bool CAlcWelshBahnen = true; // compares with all who run the same course; not stored
  int ProzentMax = 100;        // what the best one gets
  // The chasing start: gaps by points, and the winner's time that makes seconds of them.
  bool JsUsePoints = false, JsBestZeitFix = false;
  int JsBestZeit = KeineZeit;
};
