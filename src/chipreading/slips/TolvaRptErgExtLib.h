#pragma once
// The slip that a runner takes home: his result, his place so far, his punches and, in the extended format, the best of
// his class.
//
//     TTolvaRptErgExtLib slips(etappe, format); // a new one for each job: it keeps courses, rules and places
//     slips.WriteAbschnitt(output, idNr);

#include "eventdb/export/TeilnExport.h"
#include "reports/list/Zeile.h"
#include "results/Wertung.h"
#include "scoring/ScoreAuswertung.h"

inline constexpr int AbschnittLabelId = 5500902, AbschnittExtLabelId = 5500903;
int AbschnittLabel(bool extended); // of the open event: by time others

struct TAbschnittFormat {
  TWKZeitFormat ZeitFormat = SSMMSS;
  bool ZeitAbs = true; // of start and finish
  int NameLayout = 0;
};

class TTolvaRptErgExtLib
{
public:
  TTolvaRptErgExtLib(int etappe, const TAbschnittFormat &format); // opens tables of its own

  static void DefineErgLabelFields(TVNLabelLayout &layout, bool extended);
  // Fills the label that was begun, and further ones with the punches that find no cell. The slip of a team member is
  // that of the team.
  void LoadErgLabelPrint(TVNLabelPrintBase &label, int idNr);
  void WriteAbschnitt(TVNLabelPrintBase &label, int idNr); // on a new label; nothing for an entry that is gone

private:
  struct TKatRang {
    QList<TErgebnis> Ergebnisse;
    QList<TRangZeile> Zeilen;
    int Platzierte = 0;
  };
  const TKatRang &RangOf(const QVariant &katNr);
  TTeilnWertung Werten(); // of the entry on which TeilnDB stands, whose read-out is then evaluated
  TFelder BesteFelder(const TKatRang &rang, const TTeilnWertung &eigener, int cells);
  QString NamenOfTeam();
  QSize LoadEmitLabel(TVNLabelPrintBase &label);
  TTeilnQuelle Quelle();

  const TAbschnittFormat FFormat;
  const std::unique_ptr<TAuswertung> FAuswertung;
  TScoreAuswertung *const FScore;               // the same, where points count
  const std::unique_ptr<IWertung> FZeitWertung; // where time alone does
  TTable TeilnDB, RefTeilnDB, ClubDB, AdressDB;
  QHash<int, TKatRang> FRaenge; // by class
};
