// Entries, starts and results in IOF XML 3.0. The order of the elements is that of the standard.

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/OLExport.h"
#include "eventdb/export/TeilnExport.h"
#include "eventdb/tables/Felder.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"

#include <QRegularExpression>

namespace {

// Writes one entry; its record is that of the table's current entry.
class TTeilnXMLV3
{
public:
  TTeilnXMLV3(TXMLText &xml, const TZRTeilnExport &teiln, const TTeilnQuelle &quelle)
      : Xml(xml),
        Teiln(teiln),
        Quelle(quelle)
  {
  }

  // A vacant place has neither person nor club in a start list: the reading program would enter them.
  bool IsVakanterStart() const
  {
    // Club number 0 marks the vacant place. In entry and result lists the same entry keeps its
    // person and club.
    return Quelle.XMLListenTyp == "StartList" && VarToInt(Quelle.Teiln.Value("ClubNr")) == 0;
  }
  void AddPerson()
  {
    if (!IsVakanterStart())
      Xml.Add(LoadExportXMLV3Person(Teiln, GetXMLAdressNr(Quelle), Quelle.Adress));
  }
  void AddClub()
  {
    if (!IsVakanterStart())
      Xml.Add(LoadExportXMLV3Club(Quelle.Teiln.Value("ClubNr"), Quelle.Club, Quelle.Adress, Quelle.XMLListenTyp,
                                  !Quelle.XML.OhneClubId));
  }
  void AddKat() { Xml.Add(LoadExportXMLV3Kat(Quelle.Teiln.Value("KatNr"), Quelle.Kat)); }
  void AddEntryId() { Xml.TagIfSet("EntryId", Teiln.EntryIdNr); }
  void AddBib(int etappe)
  {
    // The number of the stage wins over the general one. With StartNr 12 and no number for the
    // stage, 12 is written, unless NurEigeneStartNr is set; then there is no BibNumber.
    const QString &xStartNr = Teiln.XStartNr[etappe];
    Xml.TagIfSet("BibNumber", xStartNr.isEmpty() && !Quelle.XML.NurEigeneStartNr ? Teiln.StartNr : xStartNr);
  }
  // Lists with several stages pass false for all but one of them, so that the fee is not repeated
  // in each.
  void AddChipUndStartgeld(int etappe, bool mitStartgeld = true)
  {
    Xml.TagIfSet("ControlCard", Teiln.ChipNr[etappe]);
    if (mitStartgeld)
      AddStartgeld();
  }
  void AddStartgeld()
  {
    // Without an amount the whole AssignedFee is left out, not written with an empty Amount.
    const QString betrag = FloatToXML(Quelle.Teiln.Value("IstStartgeld"));
    if (betrag.isEmpty())
      return;
    Xml.Element("AssignedFee", [&] {
      Xml.Element("Fee", {{"type", "Normal"}}, [&] {
        Xml.Tag("Name", "Actual");
        Xml.Tag("Amount", betrag);
      });
    });
  }

  TXMLAttributes RaceNumber(int etappe) const
  {
    // With AlsErsteEtappe a single stage is presented as an event of its own: stage 3 goes out as
    // race 1, while its data are still read from stage 3.
    return {{"raceNumber", QString::number(Quelle.XML.AlsErsteEtappe ? 1 : etappe)}};
  }
  // NurEtappe 0 asks for all stages.
  bool IsGefragt(int etappe) const { return Quelle.XML.NurEtappe == 0 || Quelle.XML.NurEtappe == etappe; }
  // Joins the time with the date of its stage, and writes nothing for a null time. The parameter
  // minuten shifts only the written value: with StartMinuten 5 a start at 10:00:00 goes out as
  // 10:05:00. Finish times are not shifted.
  void AddUhrzeit(const QString &name, int wert, int etappe, int minuten = 0)
  {
    const TWKZeit zeit(wert, Quelle.ZeitFormat, WKDaten->EtappeNullZeit[etappe], true);
    if (!zeit.IsNull())
      Xml.TagIfSet(name, DateTimeToXML(zeit.GetDateTime(WKDaten->EtappeNzDatum[etappe]).addSecs(minuten * 60)));
  }
  void AddStart(int etappe) { AddUhrzeit("StartTime", Teiln.ErgZeiten[etappe].Start, etappe, Quelle.XML.StartMinuten); }
  void AddStartUndZiel(int etappe)
  {
    AddStart(etappe);
    AddUhrzeit("FinishTime", Teiln.ErgZeiten[etappe].Ziel, etappe);
  }
  void AddZeit(int etappe)
  {
    Xml.TagIfSet("Time", WKZeitToSecText(Teiln.ErgZeiten[etappe].ErgZeit.Wert, Quelle.ZeitFormat));
  }
  void AddStatus(int etappe, bool istGemeldet = true)
  {
    const TErgZeiten &erg = Teiln.ErgZeiten[etappe];
    // Being out of competition or not entered for the stage replaces the stored code before the
    // test for "Inactive", so such a runner is never reported as inactive, even without a time.
    const int ncKen = erg.AKKen || !istGemeldet ? ncAusserKonkurrenz : erg.ErgZeit.ncKen;
    const bool isLeer = ncKen == ncOK && erg.ErgZeit.Wert == KeineZeit;
    Xml.Tag("Status", isLeer ? "Inactive" : XMLResultStatus(ncKen));
  }
  // A course of its own; that of its class stands with the class.
  void AddBahn(int etappe, TTable &bahnen)
  {
    // The course is written only if the class has individual courses at this stage and one is
    // assigned to the entry.
    const QVariant bahnNr = GetTeilnBahnNr(Quelle.Teiln, Quelle.Kat, etappe);
    if (!bahnNr.isNull() && Quelle.Kat.Bool(Feld::BahnIndividuell[etappe]))
      Xml.Add(LoadExportXMLV3Bahn(bahnNr.toInt(), 0, bahnen));
  }

  // Shared and not owned: AddMembers creates a writer for each member on the text of the team, so
  // their elements land inside the team element that is open at that moment.
  TXMLText &Xml;
  const TZRTeilnExport &Teiln;
  const TTeilnQuelle &Quelle;
};

using TMemberContent = std::function<void(TTeilnXMLV3 &)>;

// Walks through the members on the table that OfMembers supplies. Callers go on reading
// team.Quelle.Teiln afterwards, for the class and the fee, so that table has to stay on the team's
// row.
void AddMembers(TTeilnXMLV3 &team, int etappe, const QString &element, const TMemberContent &content)
{
  const TTeilnQuelle quelle = team.Quelle.OfMembers();
  // The variable is not read again, but it has to keep its name: the filter belongs to its
  // lifetime and must last until the loop ends.
  const TFilterScope members(quelle.Teiln, "TeamIdNr=" + team.Quelle.Teiln.Str("TeamIdNr"));
  for (quelle.Teiln.First(); !quelle.Teiln.Eof(); quelle.Teiln.Next()) {
    // Record and writer live for one pass only, so content must not keep a reference to the
    // member.
    const TZRTeilnExport record = LoadTeilnExport(quelle.Teiln.Int("IdNr"), quelle, {etappe, etappe});
    TTeilnXMLV3 member(team.Xml, record, quelle);
    team.Xml.Element(element, [&] { content(member); });
  }
}

// Returns the stages in ascending order: an entry marked for stages 1 and 3 gives {1, 3}, and one
// without a mark gives an empty list.
QList<int> GemeldeteEtappen(const TTable &teiln)
{
  QList<int> etappen;
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
    if (teiln.Bool(Feld::MldKen[etappe]))
      etappen += etappe;
  return etappen;
}

// An entry for all stages names its races only when it leaves out some, and one card.
void AddRennen(TTeilnXMLV3 &teiln, const QString &name, const QList<int> &etappen)
{
  // Of 3 stages, {1, 3} writes two elements and {1, 2, 3} none. An empty list writes nothing
  // either.
  if (etappen.size() < WKDaten->IstEtappenAnz)
    for (const int etappe : etappen)
      teiln.Xml.Tag(name, QString::number(etappe));
}

// The first card of the entry stands in for a missing one only in the export of all stages; for a
// single stage the element is left out.
void AddChip(TTeilnXMLV3 &teiln, int etappe, bool alleEtappen)
{
  const QString chipNr = teiln.Teiln.ChipNr[etappe];
  teiln.Xml.TagIfSet("ControlCard", alleEtappen && chipNr.isEmpty()
                                        ? TZRWKDaten::GetFirstChipNr(teiln.Quelle.Teiln).toString()
                                        : chipNr);
}

void AddTeamEntry(TTeilnXMLV3 &team, int etappe, bool alleEtappen)
{
  const QList<int> etappen = GemeldeteEtappen(team.Quelle.Teiln);
  bool alleGleich = true; // the file has no races of members
  team.Xml.Element("TeamEntry", [&] {
    team.Xml.TagIfSet("Id", team.Teiln.EntryIdNr);
    team.Xml.Tag("Name", team.Teiln.TeamName);
    team.AddClub();
    AddMembers(team, etappe, "TeamEntryPerson", [&](TTeilnXMLV3 &member) {
      member.AddPerson();
      if (member.Teiln.ClubNr != team.Teiln.ClubNr) // else a reader takes that of the team
        member.AddClub();
      AddChip(member, etappe, alleEtappen);
      member.AddStartgeld();
      alleGleich = alleGleich && GemeldeteEtappen(member.Quelle.Teiln) == etappen;
    });
    team.AddKat();
    // Can be decided only after AddMembers has compared each member. If the team is entered for
    // {1, 2} and one member for {1}, no Race is written, as it would be wrong for that member.
    if (alleEtappen && alleGleich)
      AddRennen(team, "Race", etappen);
    team.AddStartgeld();
  });
}

void AddPersonEntry(TTeilnXMLV3 &teiln, int etappe, bool alleEtappen)
{
  teiln.Xml.Element("PersonEntry", [&] {
    teiln.Xml.TagIfSet("Id", teiln.Teiln.EntryIdNr);
    teiln.AddPerson();
    teiln.AddClub();
    AddChip(teiln, etappe, alleEtappen);
    teiln.AddKat();
    if (alleEtappen)
      AddRennen(teiln, "RaceNumber", GemeldeteEtappen(teiln.Quelle.Teiln));
    teiln.AddStartgeld();
  });
}

void AddEntry(TTeilnXMLV3 &teiln, int etappe, bool alleEtappen)
{
  IsTeamLeader(teiln.Quelle.Teiln, teiln.Quelle.Team) ? AddTeamEntry(teiln, etappe, alleEtappen)
                                                      : AddPersonEntry(teiln, etappe, alleEtappen);
}

// Writes the frame that start and result lists of teams share. The callback member adds only what
// follows the id and person of each member; the fee of the team comes after all members.
void AddTeamListe(TTeilnXMLV3 &team, int etappe, const QString &element, const QString &memberElement,
                  const TMemberContent &member)
{
  team.Xml.Element(element, [&] {
    team.AddEntryId();
    team.Xml.Tag("Name", team.Teiln.TeamName);
    team.AddClub();
    if (!team.Quelle.XML.NurEigeneStartNr || !team.Teiln.XStartNr[etappe].isEmpty())
      team.Xml.TagIfSet("BibNumber", team.Teiln.StartNr);
    AddMembers(team, etappe, memberElement, [&](TTeilnXMLV3 &teiln) {
      teiln.AddEntryId();
      teiln.AddPerson();
      member(teiln);
    });
    team.AddStartgeld();
  });
}

void AddTeamStart(TTeilnXMLV3 &team, int etappe)
{
  AddTeamListe(team, etappe, "TeamStart", "TeamMemberStart", [&](TTeilnXMLV3 &member) {
    member.Xml.Element("Start", [&] {
      // The start time is that of the team's record, the same for each member, while card and fee
      // come from the member.
      team.AddStart(etappe);
      member.AddChipUndStartgeld(etappe);
    });
  });
}

// Times and status are taken from the team and repeated in each member's result; only split times,
// card and fee are the member's own.
void AddTeamResult(TTeilnXMLV3 &team, int etappe)
{
  TXMLText &xml = team.Xml;
  AddTeamListe(team, etappe, "TeamResult", "TeamMemberResult", [&](TTeilnXMLV3 &member) {
    xml.Element("Result", [&] {
      team.AddStartUndZiel(etappe);
      team.AddStatus(etappe);
      xml.Element("OverallResult", [&] {
        team.AddZeit(etappe);
        xml.Add(XMLTimeBehind);
        xml.Tag("Position", XMLPosition);
        team.AddStatus(etappe);
        xml.AddInline(XMLScore);
      });
      // The placeholder carries the member's IdNr, so that the split times of each member can be
      // filled in separately.
      xml.AddInline(XMLSplitTimeOf(member.Quelle.Teiln.Int("IdNr")));
      member.AddChipUndStartgeld(etappe);
    });
  });
}

void AddPersonListe(TTeilnXMLV3 &teiln, const QString &element, const TXMLText::TContent &content)
{
  teiln.Xml.Element(element, [&] {
    teiln.AddEntryId();
    teiln.AddPerson();
    teiln.AddClub();
    content();
  });
}

void AddPersonStart(TTeilnXMLV3 &teiln, int etappe, TTable &bahnen)
{
  AddPersonListe(teiln, "PersonStart", [&] {
    teiln.Xml.Element("Start", teiln.RaceNumber(etappe), [&] {
      teiln.AddBib(etappe);
      teiln.AddStart(etappe);
      teiln.AddBahn(etappe, bahnen);
      teiln.AddChipUndStartgeld(etappe);
    });
  });
}

void AddPersonResult(TTeilnXMLV3 &teiln, int etappe, TTable &bahnen)
{
  TXMLText &xml = teiln.Xml;
  AddPersonListe(teiln, "PersonResult", [&] {
    xml.Element("Result", teiln.RaceNumber(etappe), [&] {
      teiln.AddBib(etappe);
      teiln.AddStartUndZiel(etappe);
      teiln.AddZeit(etappe);
      // Time behind, position and score depend on other entries, so placeholders stand here until
      // SetXMLPlatzhalter is called with their values.
      xml.Add(XMLTimeBehind);
      xml.Tag("Position", XMLPosition);
      teiln.AddStatus(etappe);
      xml.AddInline(XMLScore);
      teiln.AddBahn(etappe, bahnen);
      xml.AddInline(XMLSplitTime);
      teiln.AddChipUndStartgeld(etappe);
    });
  });
}

// --- all stages

void AddGesamtStart(TTeilnXMLV3 &teiln)
{
  const QList<int> etappen = GemeldeteEtappen(teiln.Quelle.Teiln);
  // An entry without any stage is left out altogether, since its PersonStart would have no Start.
  if (etappen.isEmpty())
    return;
  AddPersonListe(teiln, "PersonStart", [&] {
    for (const int etappe : etappen)
      teiln.Xml.Element("Start", {{"raceNumber", QString::number(etappe)}}, [&] {
        teiln.AddBib(etappe);
        teiln.AddStart(etappe);
        // The fee goes with the first stage entered: for {2, 3} it stands at stage 2.
        teiln.AddChipUndStartgeld(etappe, etappe == etappen.first());
      });
  });
}

void AddGesamtResult(TTeilnXMLV3 &teiln, int etappenAnz, TTable *platzMem)
{
  TXMLText &xml = teiln.Xml;
  const TTable *platz = platzMem && platzMem->Locate("IdNr", teiln.Quelle.Teiln.Value("IdNr")) ? platzMem : nullptr;
  AddPersonListe(teiln, "PersonResult", [&] {
    // Runs over the stages up to etappenAnz, not just those entered; a stage without entry gets a
    // result too, with the status for out of competition.
    for (int etappe = 1; etappe <= etappenAnz; ++etappe)
      if (teiln.IsGefragt(etappe))
        xml.Element("Result", {{"raceNumber", QString::number(etappe)}}, [&] {
          teiln.AddBib(etappe);
          teiln.AddStartUndZiel(etappe);
          teiln.AddZeit(etappe);
          // The leader's difference of 0 is passed on, a negative one is not. Without a row in
          // platzMem the value is KeineZeit.
          if (const int diff = platz ? ZeitFeld(*platz, Feld::Diff[etappe]) : KeineZeit; diff >= 0)
            xml.TagIfSet("TimeBehind", WKZeitToSecText(diff, teiln.Quelle.ZeitFormat));
          xml.TagIfSet("Position", platz ? platz->Str(Feld::Pl[etappe]) : QString());
          teiln.AddStatus(etappe, teiln.Quelle.Teiln.Bool(Feld::MldKen[etappe]));
          // The overall result and the split times stand once per person, in the Result of stage
          // etappenAnz.
          if (etappe == etappenAnz) {
            xml.Tag("OverallResult", {});
            xml.AddInline(XMLSplitTime);
          }
          teiln.AddChipUndStartgeld(etappe, etappe == 1);
        });
  });
}

} // namespace

QString LoadExportXMLV3TeilnTag(int idNr, int etappe, const TTeilnQuelle &quelle, TTable &bahnen)
{
  etappe = qMax(1, etappe);
  const TZRTeilnExport record = LoadTeilnExport(idNr, quelle, {etappe, etappe});
  if (!record.TeilnOK)
    return {};
  const QString &listenTyp = quelle.XMLListenTyp;
  // Looks at the current rows of the tables, which must be those of idNr by now.
  const bool isTeam = IsTeamLeader(quelle.Teiln, quelle.Team);
  TXMLText xml;
  TTeilnXMLV3 teiln(xml, record, quelle);
  // Any other list type leaves the text empty, unlike the 2.0.3 export, which then writes the
  // person.
  if (listenTyp == "EntryList")
    AddEntry(teiln, etappe, false);
  else if (listenTyp == "StartList")
    isTeam ? AddTeamStart(teiln, etappe) : AddPersonStart(teiln, etappe, bahnen);
  else if (listenTyp == "ResultList")
    isTeam ? AddTeamResult(teiln, etappe) : AddPersonResult(teiln, etappe, bahnen);
  return xml.Text();
}

QString LoadExportXMLV3TeilnGesamt(int idNr, int etappe, const TTeilnQuelle &quelle, TTable *platzMem)
{
  etappe = qMax(1, etappe);
  const TZRTeilnExport record = LoadTeilnExport(idNr, quelle, {1, qMax(etappe, WKDaten->IstEtappenAnz)});
  if (!record.TeilnOK)
    return {};
  const QString &listenTyp = quelle.XMLListenTyp;
  TXMLText xml;
  TTeilnXMLV3 teiln(xml, record, quelle);
  if (listenTyp == "EntryList")
    AddEntry(teiln, etappe, true);
  else if (listenTyp == "StartList")
    AddGesamtStart(teiln);
  else if (listenTyp == "ResultList")
    AddGesamtResult(teiln, etappe, platzMem);
  return xml.Text();
}

// Fills one kind of placeholder in the finished text. An empty text takes away the whole line with
// its line break, so that no blank lines or empty elements stay behind.
void SetXMLPlatzhalter(QString &xml, const QString &platzhalter, const QString &text)
{
  static const QRegularExpression ofMember(QRegularExpression::escape(XMLSplitTime) + "<\\d+>");
  // Cuts off the member numbers first, so a text for XMLSplitTime itself fills those of all
  // members still open, for example one ending in <17>. Split times of single members must
  // therefore be set before this call.
  if (platzhalter == XMLSplitTime)
    xml.replace(ofMember, XMLSplitTime);
  if (platzhalter == XMLPosition) { // the only one that a name could look like, so it is found with its element
    if (text.isEmpty())
      xml.remove(XMLTag("Position", XMLPosition) + "\r\n");
    xml.replace("Position>" + XMLPosition + "</", "Position>" + text + "</");
    return;
  }
  if (text.isEmpty())
    xml.remove(platzhalter + "\r\n");
  // After a removal this still clears placeholders that have no line break directly behind them.
  xml.replace(platzhalter, text);
}

// Puts teams first in entry lists and persons first in all others, keeping the order within each
// group: person A, team B, person C becomes B, A, C for entries and A, C, B for starts. The test
// reads the first characters, so an entry must begin directly with its tag.
QStringList InXMLV3Order(QStringList entries, const QString &xmlListenTyp)
{
  const bool isTeamFirst = xmlListenTyp == "EntryList";
  std::stable_partition(entries.begin(), entries.end(),
                        [&](const QString &entry) { return entry.startsWith("<Team") == isTeamFirst; });
  return entries;
}

QVariant GetXMLAdressNr(const TTeilnQuelle &quelle)
{
  // Start and result lists are made public, so they get a null number in place of the person's
  // address. Both XML versions ask here.
  const bool isPublished = quelle.XMLListenTyp == "StartList" || quelle.XMLListenTyp == "ResultList";
  return isPublished ? QVariant() : quelle.Teiln.Value("AdressIdNr");
}
