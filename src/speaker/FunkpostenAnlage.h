#pragma once
// How the organiser defines the radio controls of a stage. Each of these stores all of its change or throws
// EDatabaseError.

#include "foundation/text/MLTranslate.h"
#include "scoring/Funkposten.h"

// For every class and each place where its course visits the control, in place of what there was.
void ErzeugeFunkposten(int codeNr, int etappe);
void LoescheFunkposten(int codeNr, int etappe);

// A station for start, clear, check or finish. Each kind has ten codes of its own.
struct TSpezialposten {
  int IdNr;
  bool IsCodeFrei; // false: all are taken, so it shares the last one and needs another code
};
TSpezialposten ErzeugeSpezialposten(int opTyp, int etappe);

// What is wrong with a definition, and in which column; an empty text = nothing.
struct TPostenFehler {
  QString Spalte;
  MLText Text;
};
TPostenFehler PruefeFunkposten(const TTable &posten, int etappe);

// In an emit event whose finish is a radio control, the first three finish stations tell which codes end a run.
void StoreEmitZielCodes(int etappe, int context);
