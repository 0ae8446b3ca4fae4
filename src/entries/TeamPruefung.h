#pragma once
// The teams of a class should all be of one size.

#include <QList>

struct TTeamGroesse {
  int IdNr;    // of the leader, or of a runner without a team
  int Groesse; // 0 for such a runner
};

QList<TTeamGroesse> GetTeamGroessen(int katNr, int etappe); // of those entered for the stage, by start number
int GetUeblicheGroesse(const QList<TTeamGroesse> &teams);   // the most frequent up to 10; of two the larger
