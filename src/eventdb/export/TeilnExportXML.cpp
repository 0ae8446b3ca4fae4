// Entries, starts and results in IOF XML 2.0.3, which other programs of the sport still ask for.

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/OLExport.h"
#include "eventdb/export/TeilnExport.h"
#include "eventdb/tables/Felder.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/LocaleFormats.h"

#include <cmath>

namespace {

// AKKen is checked first and overrides the code stored with the time. ncOK becomes "OK" only once
// the stage has a time text; until then the runner is "Inactive".
QString StatusWort(const TZRTeilnExport &teiln, int etappe)
{
  static const QHash<int, QString> words = {{ncNichtAngetreten, "DidNotStart"},  {ncAufgegeben, "DidNotFinish"},
                                            {ncFehlstempel, "MisPunch"},         {ncDisqualifiziert, "Disqualified"},
                                            {ncZeitUeberschritten, "OverTime"},  {ncSweResOK, "OverTime"},
                                            {ncAusserKonkurrenz, "NotCompeting"}};
  const TErgZeiten &erg = teiln.ErgZeiten[etappe];
  const int ncKen = erg.AKKen ? ncAusserKonkurrenz : erg.ErgZeit.ncKen;
  if (ncKen == ncOK)
    return teiln.Zeit[etappe].isEmpty() ? "Inactive" : "OK";
  // A code without an entry in the table goes out as its plain number, so a new status needs its
  // word added above.
  return words.value(ncKen, QString::number(ncKen));
}

// Writes one entry; the tables stand on it.
class TTeilnXML
{
public:
  TTeilnXML(const TZRTeilnExport &teiln, const TTeilnQuelle &quelle, int etappe)
      : Teiln(teiln),
        Quelle(quelle),
        Etappe(etappe)
  {
  }

  void AddPerson()
  {
    Xml.Element("Person", {{"sex", Teiln.Sex}}, [&] {
      Xml.Element("PersonName", [&] {
        Xml.Tag("Family", Teiln.NachName);
        Xml.Tag("Given", Teiln.Vorname);
      });
      Xml.Tag("PersonId", Teiln.DBIdNr);
      Xml.Element("BirthDate", [&] { Xml.Tag("Date", Teiln.Jgg); });
      // For start and result lists GetXMLAdressNr yields a null number, so the address of the
      // entry is passed on only for the other list types.
      Xml.Add(LoadExportXMLAdressTele(GetXMLAdressNr(Quelle), Quelle.Adress));
    });
  }
  void AddPersonUndClub()
  {
    AddPerson();
    // The club number comes from the current row of Quelle.Teiln and not from the record, so that
    // table must not be moved between loading the record and this call.
    Xml.Add(LoadExportXMLClub(Quelle.Teiln.Value("ClubNr"), Quelle.Club, Quelle.Adress, Quelle.XMLListenTyp));
  }
  void AddChip(const QString &chipNr)
  {
    Xml.Element("CCard", [&] {
      Xml.Tag("CCardId", chipNr);
      Xml.Add(XMLEmptyTagAttr("PunchingUnitType", "value", WKDaten->GetCSXMLStr()));
    });
  }
  void AddStartNr()
  {
    Xml.Tag("StartNumber", Teiln.StartNr);
    Xml.Tag("BibNumber", Teiln.XStartNr[Etappe]);
  }
  // Setting the lowest bit turns a format of value 4 into 5 and leaves 5 as it is.
  void AddUhrzeit(const QString &element, int wert, int etappe)
  {
    // Times of the clock always show hours: each even format has its odd counterpart.
    const TWKZeit zeit(wert, TWKZeitFormat(Quelle.ZeitFormat | 1), WKDaten->EtappeNullZeit[etappe], true);
    Xml.Element(element, [&] { Xml.Tag("Clock", zeit.RptText()); });
  }
  void AddStart(int etappe)
  {
    AddStartNr();
    AddChip(Teiln.ChipNr[etappe]);
    AddUhrzeit("StartTime", Teiln.ErgZeiten[etappe].Start, etappe);
  }
  // The caller supplies platz: the day export passes the placeholder XMLPosition, the export of
  // all stages passes the rank itself or an empty text.
  void AddResult(int etappe, const QString &platz)
  {
    AddStart(etappe);
    AddUhrzeit("FinishTime", Teiln.ErgZeiten[etappe].Ziel, etappe);
    Xml.Tag("Time", Teiln.Zeit[etappe]);
    Xml.Tag("ResultPosition", platz);
    Xml.Add(XMLEmptyTagAttr("CompetitorStatus", "value", StatusWort(Teiln, etappe)));
  }
  void AddEntry(const QString &chipNr)
  {
    Xml.Element("Entry", [&] {
      AddPerson();
      AddChip(chipNr);
      Xml.Element("EntryClass", {{"sequence", "1"}}, [&] {
        Xml.Tag("ClassId", Teiln.KatNr);
        Xml.Tag("ClassShortName", Teiln.KatKurz);
      });
      // This is the day on which the export runs, so the same entry exported on two days differs
      // here.
      Xml.Element("EntryDate", [&] { Xml.Tag("Date", QDate::currentDate().toString(LocaleFormats().ShortDate)); });
    });
  }

  TXMLText Xml;
  // Both references must outlive the writer; the two load functions below keep the record as a
  // local for that reason.
  const TZRTeilnExport &Teiln;
  const TTeilnQuelle &Quelle;
  const int Etappe;
};

} // namespace

// Returns the length in metres, so 4.35 km gives 4350. Rounding matters because a product that
// falls just short of 4350 would lose a metre if cut off. A course that is not found still gets
// the element, with 0.
QString LoadExportXMLBahnLaenge(const QVariant &bahnNr, TTable &bahnen)
{
  const bool hasBahn = bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1});
  return XMLTag("CourseLength", QString::number(hasBahn ? std::lrint(bahnen.Float("BahnKm") * 1000) : 0));
}

QString LoadExportXMLTeilnTag(int idNr, int etappe, const TTeilnQuelle &quelle)
{
  // Stage 0 or below means stage 1; the arrays of the record are indexed with this value, and only
  // this one stage is loaded.
  etappe = qMax(1, etappe);
  const TZRTeilnExport record = LoadTeilnExport(idNr, quelle, {etappe, etappe, false, AppCfg->ExcelFormat});
  if (!record.TeilnOK)
    return {};
  const QString &listenTyp = quelle.XMLListenTyp;
  TTeilnXML teiln(record, quelle, etappe);
  TXMLText &xml = teiln.Xml;
  if (listenTyp == "EntryList") {
    teiln.AddEntry(record.ChipNr[etappe]);
  } else if (listenTyp == "StartList") {
    xml.Element("PersonStart", [&] {
      teiln.AddPersonUndClub();
      xml.Element("Start", [&] { teiln.AddStart(etappe); });
    });
  } else if (listenTyp == "ResultList") {
    // Only the start tags of PersonResult and Result are written in this branch, so the returned
    // text ends inside Result. Whoever assembles the list has to add what follows and both end
    // tags.
    xml.Add(XMLStartTag("PersonResult"));
    teiln.AddPersonUndClub();
    xml.Add(XMLStartTag("Result"));
    // The rank depends on the other entries, so a placeholder stands here. SetXMLPlatzhalter
    // searches for "Position>" before it, which also matches the end of "ResultPosition>".
    teiln.AddResult(etappe, XMLPosition);
  } else {
    teiln.AddPerson();
  }
  return xml.Text();
}

// Loads stages 1 up to the larger of etappe and the number of stages, because both the loop and
// the single stage index the record: with 2 stages and etappe 3 it loads 1 to 3.
QString LoadExportXMLTeilnGesamt(int idNr, int etappe, const TTeilnQuelle &quelle, TTable *platzMem)
{
  etappe = qMax(1, etappe);
  const int etappenAnz = WKDaten->IstEtappenAnz;
  const TZRTeilnExport record =
      LoadTeilnExport(idNr, quelle, {1, qMax(etappe, etappenAnz), false, AppCfg->ExcelFormat});
  if (!record.TeilnOK)
    return {};
  // Without a table of ranks, or without a row for this entry, platz stays null and the ranks go
  // out empty. Locate also moves platzMem to the row that is read below.
  const TTable *platz = platzMem && platzMem->Locate("IdNr", idNr) ? platzMem : nullptr;
  const QString &listenTyp = quelle.XMLListenTyp;
  TTeilnXML teiln(record, quelle, etappe);
  TXMLText &xml = teiln.Xml;
  // Repeats the element once per stage and puts the stage number first, so that content only adds
  // what belongs to stage i.
  const auto addEtappen = [&](const QString &element, const std::function<void(int)> &content) {
    for (int i = 1; i <= etappenAnz; ++i)
      xml.Element(element, [&] {
        xml.Tag("EventRaceId", QString::number(i));
        content(i);
      });
  };
  if (listenTyp == "EntryList") {
    const QString chipNr = record.ChipNr[etappe];
    // If the chosen stage has no card, the first card number found for the entry is used instead.
    teiln.AddEntry(chipNr.isEmpty() ? TZRWKDaten::GetFirstChipNr(quelle.Teiln).toString() : chipNr);
  } else if (listenTyp == "StartList") {
    xml.Element("PersonStart", [&] {
      teiln.AddPersonUndClub();
      addEtappen("RaceStart", [&](int i) { xml.Element("Start", [&] { teiln.AddStart(i); }); });
    });
  } else if (listenTyp == "ResultList") {
    xml.Element("PersonResult", [&] {
      teiln.AddPersonUndClub();
      xml.Element("Result", [&] {
        teiln.AddStartNr();
        xml.Tag("OverallResult", {});
      });
      addEtappen("RaceResult", [&](int i) {
        xml.Element("Result", [&] { teiln.AddResult(i, platz ? platz->Str(Feld::Pl[i]) : QString()); });
      });
    });
  } else {
    teiln.AddPerson();
  }
  return xml.Text();
}
