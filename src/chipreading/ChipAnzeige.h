#pragma once

#include <QString>

// What is shown of a card, also on the computer that read it for another one.
struct TChipAnzeige {
  enum TFarbe : quint8 { Gruen, Rot, Notfall };

  int ChipNr = 0;
  QString Name, StartNr, Kat, Ergebnis, Bemerkung;
  TFarbe Farbe = Gruen;
  bool IsLeihchip = false;
};
