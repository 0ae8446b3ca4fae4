#pragma once
// What the organiser corrects by hand. Each of these stores all of its change or throws EDatabaseError.

#include <functional>
#include <optional>

class TScoreAuswertung;
class TTable;
class TZeitAuswertung;

// Counts a control for the entry on which the table stands. False when nothing is to be done: the card was not read or
// is empty, the control is not on the course, or it is punched already.
bool PostenWerten(int codeNr, const TTable &teiln, TScoreAuswertung &auswertung);
// On a course with an order it counts wherever it is missing, and the status follows.
bool PostenAufBahnWerten(int codeNr, TTable &teiln, TZeitAuswertung &auswertung);

// With the run time that follows from them. The finish stands for the card's from now on; without one it stays as it is
// then, since the card may have been read at another computer while a question stood.
void StoreZielUndWertung(int idNr, int etappe, std::optional<int> ziel, int ncKen,
                         const std::function<void(TTable &teiln)> &alsoStore = {});
