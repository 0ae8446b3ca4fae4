#pragma once

#include "imports/IOFReader.h"
#include "imports/MeldeSatz.h"

// The runners of an entry list in IOF XML, each with his club; a team gives one for each member.
class TMeldungenXML : public TIOFReader
{
public:
  explicit TMeldungenXML(std::vector<TMeldeSatz> &saetze)
      : TIOFReader({"EntryList"}),
        FSaetze(saetze)
  {
  }

protected:
  bool ReadRecord(const TXMLElement &record) override;

private:
  void ReadPersonEntry(const TXMLElement &entry);
  void ReadTeamEntry(const TXMLElement &entry);
  void ReadClubEntry(const TXMLElement &club); // version 2.0.3
  void ReadEntry(const TXMLElement &entry, const TOLClubExport &club);

  TMeldeSatz ReadMeldung(const TXMLElement &entry) const; // what runners and teams both have
  void ReadLaeufer(const TXMLElement &laeufer, TMeldeSatz &satz) const;
  void ReadChip(const QString &nummer, const QString &system, TMeldeSatz &satz) const;
  void ReadStartgeld(const TXMLElement &entry, TMeldeSatz &satz) const;
  void AddTeam(QList<TMeldeSatz> mitglieder, TMeldeSatz team);

  std::vector<TMeldeSatz> &FSaetze;
};
