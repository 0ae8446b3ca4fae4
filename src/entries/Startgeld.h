#pragma once
// What an entry owes.

#include <optional>

class TTable;

struct TStartgeldRegel {
  bool Startgeld2 = false; // the second fee of the class
  double Zuschlag = 0;     // for late entries
  int ZuschlagUnit = 0;    // 1 an amount, else per cent of the fee
};

// The fee of the entry on which the table stands; 0 without a known class.
double CalcStartgeld(const TStartgeldRegel &regel, const TTable &teiln, TTable &kat);
// By which rule the entry owes the fee of its class, with or without the surcharge; none for any other amount: a typed
// one, that of a whole team, or nothing because another member pays.
std::optional<TStartgeldRegel> FindStartgeldRegel(const TTable &teiln, TTable &kat);
// What the runners of a club have paid themselves.
double CalcBezEinzeln(int clubNr, TTable &teiln);
