#pragma once
// What all result lists share: each entry is evaluated once in a build, and written as the list's kind wants it: as a
// line, as two, as a team with its members, or with its split times. What counts, points or times, is its Wertung.

#include "reports/list/AutoBericht.h"
#include "reports/list/TeilnReportForm.h"
#include "results/Wertung.h"
#include "results/lists/MtPunkteOptionen.h"
#include "results/lists/WievieleOptionen.h"

#include <span>

enum TErgArt { // of a TListe
  elVorlaeufig = 1,
  elZweiZeilen = 2,
  elMitTeams = 4, // a team event has a variant of its own, where a layout for it is shipped
  elSplits = 8,
  elErweitert = 16,      // class by class, with the best of the others
  elPresse = 32,         // the same for all selected groups together
  elRegionen = 64,       // in place of nations
  elPostenPlaetze = 128, // with elSplits: also the places at each control
  elFunkzeiten = 256,    // with elSplits: at the radio controls only
  elSieger = 512,        // of the classes that are ranked
};

class TRptErgBaseForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  explicit TRptErgBaseForm(QWidget *owner, TWertungsArt wertung = NachPunkten, TErgUmfang umfang = DieseEtappe);

protected:
  static constexpr int KeinPlatz = 0;
  enum { azTeiln = 1, azZweite = 2, azKat = 2, azKatText = 3, azMitglied = 4 }; // line definitions

  void InitReport() override;
  void ReadSettings() override;
  void UseErgListen(const TListen &listen);
  TReportIds ReportIds() const override;
  void SetListTitel() override;
  void UpdateColumnHeaders() override;
  void DoBeforeLoad() override;
  void OpenDatabase() override;
  void CloseDatabase() override;
  virtual TErgAuftrag ErgAuftrag() const;
  void miRefreshClick() override;
  bool NimmtTeil() override; // entered or not, but no vacant place and no additional chip
  bool NimmtAnBahnTeil();    // the same, but entered or with a start time

  // --- for BuildSettings, in this order
  void BuildSettings(TBuild &panel) override; // the members of teams
  bool HatMtPunkte() const;                   // the user can choose them
  void AddWieviele(TBuild &panel, const MLText &proGruppe = {});
  void AddZweiZeilen(TBuild &panel, int reportId, int zweiZeilenId);
  void AddPostenPlaetze(TBuild &panel, int reportId, int mitPlaetzenId);
  void UseUmschalter(TVNCheckbox *box, TErgArt art, int ohneId, int mitId); // ticked: the list of this kind
  void AddErsteDerAnderen(TBuild &group);                                   // fld_ExtAnzKat
  void AddAuszug(TBuild &panel); // the same in a group of its own, with the options of a press list

  // --- results
  const TTeilnWertung &WertungOf(int idNr); // evaluated when it is first asked for; TeilnDB may move
  QList<TErgebnis> ErgebnisseOf(const QList<int> &teiln);
  TKatInfo KatInfo(const QVariant &katNr);
  TKatInfo KatOf(int idNr);
  // The class of the last of them that is not annulled speaks for a whole course, as with its time limit.
  TKatInfo KatDerBahn(const QList<int> &teiln);
  QList<int> KatTeiln(int katNr) const { return FKatTeiln.value(katNr); }
  // All who have a result, non-starters too. Nobody has a place in a class that is annulled or not ranked.
  TRangfolge KatRangfolge(int katNr);
  int KatPlatz(int idNr);
  QList<int> MitErgebnis(const QList<int> &teiln); // those who have a time or a status

  // --- headers
  // "  (12/15)" while preliminary, else "  (12)" and what there is to say about the class on its course.
  QString AnzahlText(const TRangfolge &rang, const TKatInfo &kat, const QVariant &bahnNr) const;
  QString AnzahlText(const TRangfolge &rang, const TKatInfo &kat); // on the course of the last one if each has his own
  QString StandText() const;
  TZeile KatZeile(int aznr, int katNr, const QString &anzahlText);
  TZeile BahnKopf(int bahnNr, const TRangfolge &rang, const TKatInfo &kat);
  void CheckKatPageBreak(int bahnNr, bool mitKatText = false); // a header stays with its first lines

  // --- split times (RptErgBaseFormSplits.cpp)
  // Before the header of a group: all who are ranked in it, and the course that they have in common, if any. False: the
  // list has nothing to tell of it.
  bool BeginSplits(const QList<int> &teiln, int katNr, const QVariant &bahnNr);

  // --- lines
  void LoadPlatzListe(const TRangfolge &rang, bool mitPlaetzen);      // behind the header
  void LoadTeiln(int idNr, TPlatz platz, const TFelder &eigene = {}); // all lines of an entry or team
  // The first of the winners has these fields too; the others have neither them nor those named.
  void LoadSieger(const QList<int> &teiln, const QList<int> &nurBeimErsten, const TFelder &felder = {});
  virtual TZeile TeilnZeile(int aznr, int idNr, const TPlatz &platz); // TeilnDB stands on it
  virtual bool NenntMannschaft() const;                               // before its members, when it has no column

  // --- class by class, our own entries with the best of the others (RptErgBaseFormAuszug.cpp)
  void LoadAuszug(const QList<int> &eigene, int gruppeNr, bool mitNichtAngetretenen); // the pages of the current group
  void LoadPresse();                                                                  // of all selected groups

  // --- labels and exports (RptErgBaseFormExport.cpp)
  void UseXMLResultList();
  int ListenEtappe() const { return IsSpecialFormat ? 0 : FormEtappe; } // 0 = all
  void DefineLabelFields() override;
  void LoadLabelPrint(int idNr) override;
  QString GetExportText() override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int idNr) override;
  QString LoadExportXMLLine(int idNr) override;

  bool IsAushang = false;        // "Nur die ersten" ends with the event; for a screen it stays
  TAutoBericht Automatik{*this}; // of the lists that build its controls
  TVNIntegerEdit *fld_ExtAnzKat = nullptr;
  QString ZeitStr; // when the build began
  bool IsTeamReport = false;
  bool MitNamen() const { return fld_MitNamen && fld_MitNamen->isChecked(); }
  TWievieleOptionen Wieviele;
  TMtPunkteOptionen MtPunkte;
  QHash<int, TPlatz> ReportMem; // the places of the entries written, for labels and exports
  const std::unique_ptr<IWertung> Wertung;

private:
  // On a course the sum of two stages does not win against that of three: of whose class fewer count has no place.
  void VergleicheEtappen(QList<TErgebnis> &ergebnisse);
  void LoadTeilnMitSplits(int idNr, const TPlatz &platz);
  void LoadMitgliederMitSplits();
  using TSplitTeil = std::span<const TSplitZelle>;               // what fits into one line
  QList<TSplitTeil> SplitZeilen(const TSplitBlock &block) const; // which lives on
  void AddSplits(TZeile &zeile, TSplitTeil zellen) const;
  TZeile SplitZeile(int aznr, TSplitTeil zellen);
  int SplitRows(qsizetype punches) const;
  void LoadKatAuszug(int aznr, int katNr, const QList<TRangZeile> &zeilen);
  QList<TRangZeile> KatAuszug(int katNr, const QSet<int> &eigene, const TRangOptionen &wer);
  QString PlatzText(int idNr, int platz);
  QString Wohnort();

  TVNCheckbox *fld_MitNamen = nullptr, *fld_BeginnerShowTime = nullptr;
  QHash<int, TTeilnWertung> FWertungen;
  QHash<int, TKatInfo> FKatInfos;
  QHash<int, QList<int>> FKatTeiln;
  QHash<int, int> KatAnzListe, FKatPlaetze;
  QHash<int, TRangfolge> FKatRangfolgen;
  int RptAnzStempelSpalten = 0;
  TSplitBlock FSplitKopf; // of the group being written
};
