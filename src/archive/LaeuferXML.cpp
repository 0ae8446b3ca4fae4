#include "archive/LaeuferXML.h"

bool TLaeuferXML::ReadRecord(const TXMLElement &record)
{
  if (!IsTag(record.Name, "Competitor"))
    return false;
  TArTeilnSatz satz;
  if (const TXMLElement *person = record.First("Person")) {
    TTeilnSatz gelesen;
    ReadPerson(*person, gelesen);
    satz.NachName = gelesen.NachName;
    satz.Vorname = gelesen.Vorname;
    satz.Sex = gelesen.Sex;
    satz.Jgg = gelesen.Jgg;
    satz.DBIdNr = gelesen.DBIdNr;
    satz.IOFIdNr = gelesen.IOFIdNr;
    satz.Adresse = gelesen.Adresse;
  }
  if (const TXMLElement *club = record.First(IsIOFV3 ? "Organisation" : "Club"))
    satz.Club = ReadClub(*club);
  IsIOFV3 ? ReadV3(record, satz) : ReadV2(record, satz);
  satz.TeilnOK = true;
  FSaetze.push_back(satz);
  return true;
}

void TLaeuferXML::ReadV3(const TXMLElement &record, TArTeilnSatz &satz)
{
  if (const TXMLElement *kat = record.First("Class")) {
    satz.KatNr = Nummer(kat->Text("Id"));
    satz.KatLang = kat->Text("Name");
    satz.KatKurz = kat->Text("ShortName");
    if (satz.KatKurz.isEmpty())
      satz.KatKurz = satz.KatLang;
  }
  for (const TXMLElement *card : record.All("ControlCard"))
    (IsTag(card->Text("@punchingSystem"), "Emit") ? satz.ChipNrEmit : satz.ChipNr) = card->Content;
  for (const TXMLElement *score : record.All("Score"))
    (IsTag(score->Text("@type"), "RankingPosition") ? satz.Rang : satz.RangPunkte) = score->Content;
}

void TLaeuferXML::ReadV2(const TXMLElement &record, TArTeilnSatz &satz)
{
  if (satz.Club.ClubNr.isNull())
    satz.Club.ClubNr = Nummer(record.Text("ClubId"));
  satz.KatNr = Nummer(record.Text("PreSelectedClass/ClassId"));
  for (const TXMLElement *card : record.All("CCard"))
    if (const QString system = card->Text("PunchingUnitType/@value"); IsTag(system, "SI") || IsTag(system, "Emit"))
      (IsTag(system, "SI") ? satz.ChipNr : satz.ChipNrEmit) = card->Text("CCardId");
  satz.Rang = record.Text("Rank/RankPosition");
  satz.RangPunkte = record.Text("Rank/RankValue");
}
