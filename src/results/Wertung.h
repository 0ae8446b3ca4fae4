#pragma once
// What a result list counts. The windows know neither points nor times; they ask here what an entry has achieved, and
// how lines, labels and exports tell it:
//
//     FormVariant<TMyErgForm, NachPunkten>("TMyErgForm")

#include "reports/list/Zeile.h"
#include "scoring/Rangfolge.h"

#include <QVariant>
#include <memory>

class TChipSatz;
class TTable;
class TVNLabelLayout;
class TVNLabelPrintBase;
struct TTeilnQuelle;

struct TSplit {
  QString Code, Zeit, TeilZeit;
};

struct TTeilnWertung {
  TErgebnis Ergebnis; // as it ranks
  TErgZeiten Zeiten;
  int ScorePunkte = 0, ScoreStrafe = 0, XtraPunkte = 0;
  QString XtraPunkteText;
  bool IsTeam = false, TeamKomplett = true; // complete: every member has a read-out
  QList<TSplit> Splits;                     // the finish is the last; none for who did not start
};

struct TKatInfo {
  bool DoResult = true, EtOK = true;
  int ZeitLimit = KeineZeit;
  int Anzahl = 0; // entered for the stage; a team counts once
  QVariant BahnNr;
  TFelder Felder; // for the lines of its entries: count, and what the result counts of its course
  bool HatPlaetze() const { return DoResult && EtOK; }
};

// Where the punches stand: the line definition, and what each of its rows tells.
struct TSplitLayout {
  int AZNr;
  QList<QString TSplit::*> Zeilen;
};

// The fields of a press text.
struct TPresseFelder {
  QList<int> Kopf, Teiln;
};

class IWertung
{
public:
  virtual ~IWertung() = default;

  // Its tables are open as long as those of the list.
  virtual void Open(int etappe, TWKZeitFormat zeitFormat) = 0;
  virtual void Close() = 0;

  // --- an entry, or its team
  virtual TTeilnWertung Werten(const TTable &teiln, bool mitSplits) = 0; // the one on which the table stands
  virtual TFelder ErgebnisFelder(const TTeilnWertung &wertung, const TKatInfo &kat) const = 0;
  virtual TChipSatz &SatzMitLaufzeiten(TTable &teiln, int idNr) = 0; // empty without a read-out
  virtual TSplitLayout Splits() const = 0;

  // --- classes and courses
  virtual TFelder KatFelder(const TKatInfo &kat) = 0; // for the lines of its entries
  virtual TFelder BahnKopf(const QVariant &bahnNr, const TKatInfo &kat, const QString &anzahlText = {}) = 0;

  // --- labels
  virtual void DefineLabelFields(TVNLabelLayout &layout) const = 0;
  virtual void LoadLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, int platz, const TTeilnQuelle &quelle,
                         bool absolut) = 0;

  // --- exports
  virtual TPresseFelder Presse() const = 0;
  virtual QString CSVLabel(bool mitSplits) const = 0; // behind the columns of the entry
  virtual QString CSVZeile(const TTeilnWertung &wertung, const TKatInfo &kat, const QString &platz) = 0;
  virtual QString XMLScores(const TTeilnWertung &wertung) const = 0;
  virtual QString XMLBahn(int bahnNr, int zeitLimit = KeineZeit) = 0;
};

using TWertungsArt = std::unique_ptr<IWertung> (*)();
std::unique_ptr<IWertung> NachPunkten();
