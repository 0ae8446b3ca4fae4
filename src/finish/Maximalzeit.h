#pragma once
// Who has run for too long: competitors and teams (their leaders) with a valid time above the maximum.

#include <QList>

QList<int> FindUeberMaximalzeit(int etappe, int maximalzeit);
// All or nothing, and only those for whom it still holds. Answers how many.
int StoreUeberMaximalzeit(int etappe, int maximalzeit, const QList<int> &teiln);
