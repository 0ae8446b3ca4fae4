#pragma once
// What the readers of IOF XML share. Some programs and services write it in ways of their own; they are told by the
// attribute "creator".

#include "eventdb/export/TeilnExport.h"
#include "foundation/exchange/XMLRecords.h"

enum class TCreator {
  Andere,
  Eventor,
  Oris,
  OlEvents, // this one and the next are named in the section "Web" of the main ini file, and unknown until then
  Meldedienst,
};

class TIOFReader : public TXMLRecords
{
public:
  using TXMLRecords::TXMLRecords;

protected:
  TCreator Von() const;

  static QString Nummer(const QString &id); // null for a text: it means nothing here
  static QString Land(const TXMLElement &element, const char *name);
  static QString Geschlecht(const QString &sex); // of a person: M or F

  // A club with up to three addresses, from "Organisation" or "Club".
  TOLClubExport ReadClub(const TXMLElement &element) const;
  // Names, ids, date of birth, nation and address.
  void ReadPerson(const TXMLElement &person, TTeilnSatz &satz) const;

private:
  static void ReadAdresseV3(const TXMLElement &person, TOLAdressExport &adresse); // "Address" and "Contact" in it
  static void ReadAdresseV2(const TXMLElement &person, TOLAdressExport &adresse); // "Address" and "Tele"
  TOLClubExport ReadClubV3(const TXMLElement &element) const;
  static TOLClubExport ReadClubV2(const TXMLElement &element);

  mutable std::optional<TCreator> FVon;
};
