#pragma once
// What all imports of entries share: for each line his entry, or a new one, and in it what the line says. Each of them
// knows how it finds class and club, and what else its lines bring.

#include "entries/Meldungen.h"
#include "imports/StammAnlage.h"
#include "imports/TeamZuordnung.h"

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

  const int Etappe;      // the current one
  const bool EineEtappe; // the file has the columns of one stage
  std::optional<TTeilnZuordnung> Laeufer;
  std::optional<TTeamZuordnung> Teams;
  TImportZahlen Kats, Adressen;
  TNummernVergleich Vergleich;
  TErsetztes Ersetztes;
  QStringList UmbenannteClubs, UmbenannteKats;
  QStringList Umgesetzte; // who would have another team by the list

private:
  struct TGemeint {          // what a line means here
    std::optional<int> IdNr; // of the entry, when it is there already
    TKlassen Klassen;        // a member has the class of his team
    int KatDerListe = 0;
    QVariant ClubNr;
    TGemeintesTeam Team;
  };
  bool SindAlleNeu() const { return Wahl.ImportAction == iaNeuErzeugen || Wahl.ImportAction == iaAlleNeu; }
  bool IstIrgendeinVakanter(const TMeldeSatz &satz) const;
  TGemeint FindeGemeintes(TMeldeSatz &satz);
  std::optional<int> FindeTeiln(const TMeldeSatz &satz, int teamIdNr);
  void BehalteTeam(TMeldeSatz &satz, TGemeint &gemeint);
  void Beginne(TWKCursor &teiln, TMeldeSatz &satz, TGemeint &gemeint);
  int ErsteIdNr(); // above those of all read-outs

  bool BleibtKat(const TWKCursor &teiln, const TKlassen &klassen) const;
  void SpeichereKat(TWKCursor &teiln, TMeldeSatz &satz, const TGemeint &gemeint) const;
  void FolgeStart(TWKCursor &teiln, int alteKat);
  void SpeichereEtappen(TWKCursor &teiln, const TMeldeSatz &satz);
  std::optional<int> LetzteChipNr(int etappe, int idNr);
  void SpeichereChipNr(TWKCursor &teiln, int etappe, const QString &ausDatei);
  void SpeichereTeam(TWKCursor &teiln, int teamIdNr, const TMeldeSatz &satz);
  void MerkeStartNr(const TWKCursor &teiln); // of an entry in edit
  void MerkeGespeichertes(const TWKCursor &teiln, const TMeldeSatz &satz, const TGemeint &gemeint);
  void SpeichereChips(const TWKCursor &teiln);

  void WriteDoppelte();
  void WriteTeams();

  std::optional<TMerkReihe> FListenChips, FDienstChips;
  int FErsteIdNr = 0;
  QHash<int, int> FNeueStartNr;                                  // under the old ones
  std::map<std::pair<int, int>, QList<TNeuerStart>> FKatWechsel; // from one class to another
  QMap<int, QMap<int, int>> FNeueMitglieder;                     // by team and club
};
