#pragma once
// The steps from an entry and its read-out to a result, and back into the tables. What a result is, its kind tells:
// TScoreAuswertung counts points, TZeitAuswertung times.

#include "scoring/ChipSatz.h"
#include "scoring/EtappenTabellen.h"
#include "scoring/Rangfolge.h"

enum class TErgRegeln;

// Who is ranked in his class, whether entered for the stage or not: a single runner or the leader of a team, but no
// vacant place and no additional chip.
bool ZaehltInKat(const TTable &teiln, TTable &team);

class TAuswertung
{
public:
  virtual ~TAuswertung() = default;
  Q_DISABLE_COPY(TAuswertung)

  TChipSatz &ChipSatz() { return FSatz; }
  virtual std::unique_ptr<TChipSatz> NeuerSatz(int idNr) const = 0; // an empty read-out of the same kind
  TErgZeiten ErgZeiten;                                             // a team's as a whole
  TEtappenTabellen Tabellen;

  // The entry on which teiln stands; false: it has no read-out. withMember: when the entry of a team has none, that of
  // the first member who has one stands in.
  bool Evaluate(const TTable &teiln, bool withMember = false);
  // Of the entry that was evaluated last: its own, though a team starts together and ends with its last member.
  TStartZiel Lauf(const TTable &teiln) const;
  // Stores the read-out as that of the entry, in one step with its start, finish and run time, and evaluates it. Throws
  // EDatabaseError without a message, and nothing has changed.
  void StoreSatz(TTable &teiln);
  virtual void ForgetCourses() = 0; // for a window that keeps it while they may change

protected:
  TAuswertung(int etappe, TChipSatz &satz, TErgRegeln regeln)
      : Tabellen(etappe),
        FSatz(satz),
        FRegeln(regeln)
  {
  }
  void CalcErgZeiten(const TTable &teiln);
  virtual void CalcSoll(const TTable &teiln) = 0;  // the controls that the entry had to visit
  virtual void Werten(const TTable & /*teiln*/) {} // behind the check of the course
  TErgebnis Rangwert(const TTable &teiln, int punkte = 0, bool istKomplett = true) const; // from ErgZeiten

private:
  void WriteZeiten(TTable &teiln);
  void Auswerten(const TTable &teiln);
  bool ReadMember(int teamIdNr);

  TChipSatz &FSatz;
  const TErgRegeln FRegeln;
};

// Points in an event of this product, time alone in one of its family.
std::unique_ptr<TAuswertung> AuswertungDesWettkampfs(int etappe, TWKZeitFormat rptZeitFormat = SSMMSS);
