#pragma once

#include "eventdb/event/UrWKDaten.h"

// The chip-system settings of one stage.
struct TChipOptions {
  bool IsNoCodeChecking = false;
  int WKDauerSI = 0; // 0, 12 or 24 hours and more: how often the clocks of the cards begin again
  bool PunchStartzeit = false;
  bool PunchZielzeit = false;
  int StartpostenTyp = 0; // 0 start station, 1 radio control
  int ZielpostenTyp = 0;  // 0 finish station, 1 radio control
  TWKZeitFormat WKCalcZeitFormat = SSMMSS;
  bool StPAlleKat = false;    // a punched start counts for all classes
  bool ChipOptionsOK = false; // the organiser has confirmed these settings
  TArray1<int, 3> EmitZielCodeNr{-1};

  static constexpr int DauerStufe = 12;
  static QList<MLText> Dauern();       // what the steps of WKDauerSI mean
  static int DauerFuer(int zeitLimit); // the least WKDauerSI for a class with this limit
  bool IsEmitZielCode(int code) const;
  bool IsEmitRadioCode(int code) const;
  bool IsEmitZielZeitCode(int code) const; // in an emit event also the general code 248
  bool EmitZielCodesDa() const;
  // Does the punched start of the runner on whom the entry table stands count?
  bool StartpunchValid(int etappe, const TTable &teiln, TTable &kat) const;

private:
  bool HasEmitCode(int code, int zielpostenTyp) const;
};
