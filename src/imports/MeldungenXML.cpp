#include "imports/MeldungenXML.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/text/Allgemein.h"
#include "imports/StammAnlage.h"

#include <span>

static constexpr qsizetype MinTeam = 2;

bool TMeldungenXML::ReadRecord(const TXMLElement &record)
{
  using TRead = void (TMeldungenXML::*)(const TXMLElement &);
  const std::tuple<const char *, bool, TRead> readers[] = {{"PersonEntry", true, &TMeldungenXML::ReadPersonEntry},
                                                           {"TeamEntry", true, &TMeldungenXML::ReadTeamEntry},
                                                           {"ClubEntry", false, &TMeldungenXML::ReadClubEntry}};
  for (const auto &[name, isV3, read] : readers)
    if (isV3 == IsIOFV3 && IsTag(record.Name, name)) {
      (this->*read)(record);
      return true;
    }
  return false;
}

// A card counts when it is of the event's system, or of none that the file names. In an event of several stages it is
// for all of them.
void TMeldungenXML::ReadChip(const QString &nummer, const QString &system, TMeldeSatz &satz) const
{
  const bool isOther = !system.isEmpty() && IsTag(system, "Emit") != (WKDaten->ChipSystem == 0);
  if (isOther || !satz.ChipNr[WKDaten->aktEtappe].isEmpty())
    return;
  if (Von() == TCreator::Oris && IsTag(nummer, "Rent"))
    satz.MietChip = "X";
  if (TextToInt(nummer) <= 0) // not known to the service; one that was typed stays
    return;
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
    satz.ChipNr[etappe] = nummer;
}

TMeldeSatz TMeldungenXML::ReadMeldung(const TXMLElement &entry) const
{
  TMeldeSatz satz;
  satz.TeilnOK = true;
  satz.KatNr = Nummer(entry.Text("Class/Id"));
  satz.KatLang = entry.Text("Class/Name");
  satz.KatKurz = entry.Text("Class/ShortName");
  satz.MeldeZeit = XMLToDateTime(entry.Text("EntryTime"));
  if (const TXMLElement *club = entry.First("Organisation"))
    satz.Club = ReadClub(*club);

  if (const auto races = entry.All("RaceNumber|Race"); !races.isEmpty() && WKDaten->IsMTWK()) {
    std::ranges::fill(satz.MldKen, "0");
    for (const TXMLElement *race : races)
      if (const int etappe = TextToInt(race->Content); IsInRange(etappe, 1, MaxEtappen))
        satz.MldKen[etappe] = "X";
  }
  if (Von() == TCreator::Oris) {
    constexpr int width = 20;
    const QString note = entry.Text("Extensions/Note");
    satz.Text1 = note.isNull() ? note : note.left(width);
    satz.Text2 = note.isNull() ? note : "" + note.mid(width, width);
  } else if (Von() == TCreator::OlEvents) {
    satz.StartNr = entry.Text("Extensions/BibNumber");
    satz.StBlock[WKDaten->aktEtappe] = entry.Text("Extensions/CalculatedBlock");
    satz.Start[1] = entry.Text("Extensions/StartTime"); // for who wants it
  }
  return satz;
}

// A runner or the member of a team.
void TMeldungenXML::ReadLaeufer(const TXMLElement &laeufer, TMeldeSatz &satz) const
{
  if (const TXMLElement *person = laeufer.First("Person"))
    ReadPerson(*person, satz);
  for (const TXMLElement *card : laeufer.All("ControlCard"))
    ReadChip(card->Content, card->Text("@punchingSystem"), satz);
  ReadStartgeld(laeufer, satz);
}

void TMeldungenXML::ReadStartgeld(const TXMLElement &entry, TMeldeSatz &satz) const
{
  const auto betraege = entry.All("AssignedFee/Fee/Amount");
  double summe = 0;
  for (const TXMLElement *betrag : betraege)
    summe += CurrTextToFloat(betrag->Content);
  const double bezahlt = CurrTextToFloat(entry.Text("AssignedFee/PaidAmount"));
  if (summe == 0)
    summe = bezahlt;
  if (const double zuschlag = entry.Text("AssignedFee/Fee/Percentage").toDouble();
      Von() == TCreator::Eventor && zuschlag > 0)
    summe *= 1 + zuschlag / 100;
  if (!betraege.isEmpty() || bezahlt > 0)
    satz.IstStartgeld = QString::number(summe, 'f', 2);
  if (bezahlt > 0) // who has not paid there may have paid here
    satz.Bezahlt = "X";
}

void TMeldungenXML::ReadPersonEntry(const TXMLElement &entry)
{
  TMeldeSatz satz = ReadMeldung(entry);
  satz.EntryIdNr = Nummer(entry.Text("Id"));
  ReadLaeufer(entry, satz);
  for (const TXMLElement *score : entry.All("Score"))
    (IsTag(score->Text("@type"), "RankingPosition") ? satz.Rang : satz.RangPunkte) = score->Content;
  for (const TXMLElement *wunsch : entry.All("StartTimeAllocationRequest"))
    if (Von() == TCreator::Eventor && IsTag(wunsch->Text("@type"), "GroupedWith"))
      satz.PartnerDBIdNr = wunsch->Text("Person/Id");
  FSaetze.push_back(satz);
}

void TMeldungenXML::ReadTeamEntry(const TXMLElement &entry)
{
  TMeldeSatz team = ReadMeldung(entry);
  team.EntryIdNr = team.TeamIdNr = Nummer(entry.Text("Id"));
  team.TeamName = entry.Text("Name");
  QList<TMeldeSatz> mitglieder;
  for (const TXMLElement *member : entry.All("TeamEntryPerson")) {
    TMeldeSatz mitglied = team;
    ReadLaeufer(*member, mitglied);
    if (const TXMLElement *club = member->First("Organisation"))
      mitglied.Club = ReadClub(*club);
    mitglieder += mitglied;
  }
  AddTeam(mitglieder, team);
  TMeldeSatz ganzesTeam;
  ReadStartgeld(entry, ganzesTeam);
  const std::span laeufer(FSaetze.end() - std::max<qsizetype>(mitglieder.size(), MinTeam), FSaetze.end());
  const bool hatBetrag = !ganzesTeam.IstStartgeld.isEmpty() && std::ranges::all_of(laeufer, [](const TMeldeSatz &satz) {
    return satz.IstStartgeld.isEmpty();
  });
  for (TMeldeSatz &satz : laeufer) {
    if (hatBetrag) // it is all that the team owes
      satz.IstStartgeld = &satz == &laeufer.front() ? ganzesTeam.IstStartgeld : "0";
    if (!ganzesTeam.Bezahlt.isNull())
      satz.Bezahlt = ganzesTeam.Bezahlt;
  }
}

// A team has two members at least. Who is not named yet keeps a place.
void TMeldungenXML::AddTeam(QList<TMeldeSatz> mitglieder, TMeldeSatz team)
{
  team.NachName = Unbekannt;
  while (mitglieder.size() < MinTeam)
    mitglieder += team;
  int platz = 0;
  const int eintrag = int(FSaetze.size()) + 1;
  for (TMeldeSatz &mitglied : mitglieder) {
    mitglied.TeamPlatz = ++platz;
    mitglied.TeamEintrag = eintrag;
    if (mitglied.NachName.isEmpty())
      mitglied.NachName = team.NachName;
    FSaetze.push_back(mitglied);
  }
}

void TMeldungenXML::ReadClubEntry(const TXMLElement &element)
{
  const TXMLElement *club = element.First("Club");
  const TOLClubExport gelesen = ReadClub(club ? *club : element);
  for (const TXMLElement *entry : element.All("Entry"))
    ReadEntry(*entry, gelesen);
}

// In version 2.0.3 a card and a rank stand behind their runner, beside the next one.
void TMeldungenXML::ReadEntry(const TXMLElement &entry, const TOLClubExport &club)
{
  TMeldeSatz satz;
  satz.TeilnOK = true;
  satz.Club = club;
  satz.EntryIdNr = Nummer(entry.Text("EntryId"));
  satz.KatNr = Nummer(entry.Text("EntryClass/ClassId"));
  satz.KatKurz = entry.Text("EntryClass/ClassShortName");
  satz.MeldeZeit = XMLToDateTime(entry.Text("EntryDate/Date"));
  if (!satz.MeldeZeit.isValid())
    satz.MeldeZeit = QDateTime(XMLToDate(entry.Text("EntryDate/Date")), QTime(0, 0), Qt::UTC);
  satz.TeamName = entry.Text("TeamName");

  QList<TMeldeSatz> laeufer;
  for (const TXMLElement *teil : entry.All("Person|PersonId|Club|ClubId|CCard|Rank")) {
    if (IsTag(teil->Name, "Person") || IsTag(teil->Name, "PersonId")) {
      laeufer += satz;
      if (IsTag(teil->Name, "PersonId"))
        laeufer.last().DBIdNr = teil->Content;
      else
        ReadPerson(*teil, laeufer.last());
    } else if (laeufer.isEmpty()) {
      continue;
    } else if (IsTag(teil->Name, "Club")) {
      laeufer.last().Club = ReadClub(*teil);
    } else if (IsTag(teil->Name, "CCard")) {
      if (const QString system = teil->Text("PunchingUnitType/@value"); IsTag(system, "SI") || IsTag(system, "Emit"))
        ReadChip(teil->Text("CCardId"), system, laeufer.last());
    } else if (IsTag(teil->Name, "Rank")) {
      laeufer.last().Rang = teil->Text("RankPosition");
      laeufer.last().RangPunkte = teil->Text("RankValue");
    }
  }
  if (!satz.TeamName.isNull())
    AddTeam(laeufer, satz);
  else
    FSaetze.insert(FSaetze.end(), laeufer.begin(), laeufer.end());
}
