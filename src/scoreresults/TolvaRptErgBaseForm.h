#pragma once
// What all result lists of a score event share: each entry is evaluated once in a build, and written as the list's
// kind wants it: as a line, as two, as a team with its members, or with its split times.

#include "reports/list/TeilnReportForm.h"
#include "scoreresults/ScoreFelder.h"
#include "scoreresults/WievieleOptionen.h"

enum TErgArt { // of a TListe
  elVorlaeufig = 1,
  elZweiZeilen = 2,
  elMitTeams = 4, // a team event has a variant of its own, where a layout for it is shipped
  elSplits = 8,
};

class TTolvaRptErgBaseForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  explicit TTolvaRptErgBaseForm(QWidget *owner);
  ~TTolvaRptErgBaseForm() override;

protected:
  static constexpr int KeinPlatz = 0;
  enum { azTeiln = 1, azZweite = 2, azSplits = 2, azKatText = 3, azMitglied = 4 }; // line definitions

  void InitReport() override;
  void UseErgListen(const TListen &listen);
  TReportIds ReportIds() const override;
  void SetListTitel() override;
  void UpdateColumnHeaders() override;
  void DoBeforeLoad() override;
  void OpenDatabase() override;
  void CloseDatabase() override;

  // --- for BuildSettings, in this order
  void BuildSettings(TBuild &panel) override; // the members of teams
  void AddWieviele(TBuild &panel, const MLText &proGruppe) { Wieviele.Build(panel, Optionen, "Display", proGruppe); }
  void AddZweiZeilen(TBuild &panel, int reportId, int zweiZeilenId);

  // --- results
  const TTeilnWertung &WertungOf(int idNr); // evaluated when it is first asked for; TeilnDB may move
  QList<TErgebnis> ErgebnisseOf(const QList<int> &teiln);
  struct TKatInfo {
    bool DoResult = true, EtOK = true;
    int ZeitLimit = KeineZeit;
    int Anzahl = 0; // entered for the stage; a team counts once
    TFelder Felder; // for the lines of its entries: count, time limit, course
  };
  TKatInfo KatInfo(const QVariant &katNr);
  TKatInfo KatOf(int idNr);

  // --- headers
  QString AnzahlText(const TRangfolge &rang, bool etOK) const; // "  (12/15)" while preliminary; tells an annulment
  QString PostenText(int bahnNr);                              // "24 P  600 Pkt"
  QString StandText() const;
  void CheckKatPageBreak(int bahnNr, bool mitKatText = false); // a header stays with its first lines

  // --- lines
  void LoadPlatzListe(const TRangfolge &rang, bool mitPlaetzen);
  void LoadTeiln(int idNr, int platz);                      // all lines of an entry or team
  virtual TZeile TeilnZeile(int aznr, int idNr, int platz); // TeilnDB stands on it

  bool IsTeamReport = false;
  bool MitNamen() const { return fld_MitNamen && fld_MitNamen->isChecked(); }
  TWievieleOptionen Wieviele;
  QHash<int, int> ReportMem; // the places of the entries written, for labels and exports; also those not shown
  TTable PosbesDB;
  std::unique_ptr<TScoreAuswertung> Auswertung; // while the tables are open

private:
  void LoadSplits(const QList<TSplit> &splits);
  int SplitRows(int punches) const;

  TVNCheckbox *fld_MitNamen = nullptr;
  QHash<int, TTeilnWertung> FWertungen;
  QHash<int, TKatInfo> FKatInfos;
  std::optional<TGruppen> FKatTeiln;
  QString ZeitStr;
  int RptAnzStempelSpalten = 0;
};
