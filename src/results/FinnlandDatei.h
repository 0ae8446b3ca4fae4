#pragma once
// The result file of the Finnish federation: a line of fixed width for each entry.

#include "foundation/text/WKZeit.h"

struct TFinnlandSatz {
  QString DBIdNr;
  QString Name; // surname first
  QString Verein, Kategorie;
  TWKZeit Ergebnis; // as it ranks
};
QString FinnlandZeile(const TFinnlandSatz &satz); // without a line end
