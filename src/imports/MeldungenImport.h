#pragma once
// Entries from a CSV file or an IOF XML entry list: into classes of the event and clubs that it may not have yet.

#include "imports/ClubZuordnung.h"
#include "imports/TeilnImport.h"

class TMeldungenImport : public TTeilnImport
{
public:
  TMeldungenImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll,
                   bool clubsNachText1 = false);
  std::unique_ptr<TXMLImport> CreateXMLImport() override;
  void AfterImport() override;
  void WriteSummary() override;
  void WriteWarnings() override;

protected:
  TKlassen FindeKat(const TMeldeSatz &satz) override;
  QVariant FindeClub(const TMeldeSatz &satz) override
  {
    return FClubs.Finde(satz.Club, Vergleich.IstClubUmbenannt(*this, Saetze, satz));
  }
  void SpeichereWeitere(TWKCursor &teiln, const TMeldeSatz &satz) override;
  void AfterSatz(TWKCursor &teiln, const TMeldeSatz &satz) override;
  virtual bool BerechnetStart() const; // of late entries

private:
  void SpeichereStartgeld(TWKCursor &teiln, const TMeldeSatz &satz);
  void NenneAndereStartgelder();
  bool WarRechtzeitig(const TTable &teiln, const TMeldeSatz &satz);
  void SpeichereStart(TWKCursor &teiln, const TMeldeSatz &satz);
  void VerbindePartner(int idNr, const QString &partnerDBIdNr, const TTeilnSuche &personen);

  struct TAnderesStartgeld {
    double Soll, Ist;
    QString Name;
  };
  TClubZuordnung FClubs;
  QMap<int, QList<TAnderesStartgeld>> FAndereStartgelder; // by team; 0: runners without one
  QList<std::pair<int, QString>> FPartner;                // entries of this run, and whom their file names
  QSet<QString> FUnbekannteKats;
};
