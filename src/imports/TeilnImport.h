#pragma once
// What all imports of entries share: finding the runner, his team and his address, and writing what the file says. Each
// of them knows how it finds class and club, and what else its lines bring.

#include "entries/Meldungen.h"
#include "eventdb/event/Merkzettel.h"
#include "eventdb/export/TeilnExport.h"
#include "imports/Ersetztes.h"
#include "imports/Import.h"
#include "imports/StammAnlage.h"
#include "imports/TeilnSuche.h"

struct TMeldeSatz : TTeilnSatz {
  QString BahnNr, BahnBez;
  QDateTime MeldeZeit;
  QString PartnerDBIdNr; // with whom the runner is one team
  int TeamPlatz = 0;     // of a member in the file
  int TeamEintrag = 0;   // which team of its XML file; the members of one share it
};

class TTeilnImport : public TSatzImport<TMeldeSatz>
{
public:
  TTeilnImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll);
  MLText Name() const override { return "Teilnehmers"; }
  MLText FehlerTitel() const override { return "Fehler und weitere Informationen"; }
  TImportVerlust Verlust() const override;
  bool LoeschtDaten() const override;
  void DeleteOldData() override;
  void BeforeImport() override;
  void AfterImport() override;
  void WriteWarnings() override;

protected:
  struct TKlassen {
    int KatNr = -1;
    QVariant MldKatNr;
  };
  virtual TKlassen FindeKat(const TMeldeSatz &satz) = 0;
  virtual QVariant FindeClub(const TMeldeSatz &satz) = 0; // Null for none
  virtual void Pruefe(const TMeldeSatz & /*satz*/) {}     // before anything of the entry is stored
  virtual void SpeichereWeitere(TWKCursor & /*teiln*/, const TMeldeSatz & /*satz*/) {} // into the entry in edit
  virtual void AfterSatz(TWKCursor & /*teiln*/, const TMeldeSatz & /*satz*/) {}        // it is stored
  virtual bool LoeschtKats() const { return false; }

  void Columns(TCSVColumns &csv, TMeldeSatz &satz) const override;
  void Import(TMeldeSatz &satz) override;
  void SpeichereBahn(TWKCursor &teiln, const TMeldeSatz &satz); // where the class lets each runner have his own
  void JoinTeam(TWKCursor &teiln, int teamIdNr);                // stores it; who leaves another team leaves it in order
  int NeuesTeam(int idNr, int katNr, const QString &name);
  // Has the organiser given him the team that he has, or taken him out of one? A list leaves him there.
  bool IstUmgesetzt(const TTable &teiln);
  QStringList Umgesetzte; // who would have another team by the list

  const int Etappe;      // the current one
  const bool EineEtappe; // the file has the columns of one stage
  TImportZahlen Clubs, Kats, Teams, Adressen;
  TNummernVergleich Vergleich;
  QStringList UmbenannteClubs, UmbenannteKats;
  TErsetztes Ersetztes;

private:
  struct TTeam {
    int IdNr = 0; // 0: none
    bool IstNeu = false;
  };
  struct TGemeint {          // what a line means here
    std::optional<int> IdNr; // of the entry, when it is there already
    TKlassen Klassen;        // a member has the class of his team
    int KatDerListe = 0;
    QVariant ClubNr;
    TTeam Team;
    bool WechseltTeam = false; // by the line
    bool BleibtImTeam = false; // all the same
  };
  TGemeint FindeGemeintes(TMeldeSatz &satz);
  void BehalteTeam(const TMeldeSatz &satz, TGemeint &gemeint);
  bool OrdnetTeams(const TMeldeSatz &satz) const { return !IsXML() && TextToInt(satz.TeamIdNr) > 0; }
  void Beginne(TWKCursor &teiln, TMeldeSatz &satz, TGemeint &gemeint);
  void SpeicherePerson(TWKCursor &teiln, const TMeldeSatz &satz, const QVariant &clubNr) const;
  void MerkeGespeichertes(const TWKCursor &teiln, const TMeldeSatz &satz, const TGemeint &gemeint);
  QStringList Kuerze(TMeldeSatz &satz);
  TTeam FindeTeam(const TMeldeSatz &satz, int katNr);
  bool LocateTeam(TWKCursor &teams, const TMeldeSatz &satz, int katNr);
  bool LocateTeamName(TWKCursor &teams, const TMeldeSatz &satz, int katNr);
  enum TPassung { Fremd, Frei, Seines };
  TPassung Passt(int teamIdNr, const TMeldeSatz &satz);
  bool IstVonAnderemClub(int teamIdNr, const TMeldeSatz &satz);
  bool HatNurDieNr(const TTable &teams, const QString &name);
  QSet<int> ClubsDerDatei();
  QSet<int> KatsDerDatei();
  bool IstGenannt(const TTable &teiln) const; // in the file
  std::optional<int> FindeTeiln(const TMeldeSatz &satz, const TTeam &team);
  std::optional<int> FindeMitglied(const TMeldeSatz &satz, int teamIdNr);
  bool IstDerselbe(const TWKCursor &teiln, const TMeldeSatz &satz) const;
  bool IstAusAnderemClub(const TMeldeSatz &satz, int idNr);
  bool BeginntNurGleich(const TMeldeSatz &satz, const QVariant &clubNr);
  std::optional<int> Ungelesen(const QList<int> &idNr) const; // the first that this run has not met yet
  bool IstGemeldetIn(const TWKCursor &teams, int katNr) const;
  void PruefeTeamKat(const TWKCursor &teiln, int katNr);
  bool BleibtKat(const TWKCursor &teiln, const TKlassen &klassen) const;
  void SpeichereKat(TWKCursor &teiln, TMeldeSatz &satz, const TGemeint &gemeint) const;
  void SpeichereTeam(TWKCursor &teiln, int teamIdNr, const TMeldeSatz &satz) const;
  void AfterJoin(const TWKCursor &teiln);
  void FolgeStart(TWKCursor &teiln, int alteKat);
  void MerkeStartNr(const TWKCursor &teiln); // of an entry in edit
  void SpeichereEtappen(TWKCursor &teiln, const TMeldeSatz &satz);
  bool Fehlt(const TWKCursor &teiln, int etappe);
  void SpeichereChipNr(TWKCursor &teiln, int etappe, const QString &ausDatei);
  void SpeichereChips(const TWKCursor &teiln);
  int ErsteIdNr(); // above those of all read-outs

  std::optional<TMerkReihe> FListenChips, FDienstChips, FTeams;
  QSet<QStringList> FClubNamen; // of the file
  QSet<int> FGenannteClubs;
  QHash<int, std::pair<int, int>> FGenannteImClub; // of a club's runners: in the file, and all
  std::optional<TTeilnSuche> FSuche, FMitglieder, FNamenImTeam, FNamen;
  std::optional<QHash<QString, QList<int>>> FTeamNamen;
  QHash<int, int> FZeilenJeTeam, FNeueTeams; // by the team's number here, and in the file
  QHash<int, int> FTeamEintraege;            // the teams that this run has met, with their entry in the XML file
  int FErsteIdNr = 0;
  QHash<int, int> FNeueStartNr; // under the old ones
  QStringList FDoppelteStartNr, FDoppelteChips, FDoppelteDBIdNr, FDoppelteNamen, FUebrigeMitglieder, FAlteStarts;
  QMap<int, QMap<int, int>> FNeueMitglieder; // by team and club; two schools may each have a "Team 1"
  QStringList FTeamsMehrererClubs;
  QSet<int> FGelesen, FGeleseneTeams;
  std::map<std::pair<int, int>, QList<TNeuerStart>> FKatWechsel; // from one class to another
};
