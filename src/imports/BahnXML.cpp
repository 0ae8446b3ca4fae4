#include "imports/BahnXML.h"

#include "foundation/text/Allgemein.h"

namespace {

// Programs count their courses from 0.
int BahnNrOf(const QString &id)
{
  bool isNumber = false;
  const int nr = id.toInt(&isNumber);
  return isNumber ? nr + 1 : -1;
}

// Forks of one family may share their names.
QString MitFamilie(const QString &name, const QString &familie)
{
  return familie.isEmpty() || name.contains(familie) ? name : familie + "_" + name;
}

void AddKopf(TBahnSatz &satz, const char *feld, const QVariant &wert)
{
  if (!wert.isNull())
    satz.Kopf += {feld, wert};
}

void SetZeile(TBahnSatz &satz)
{
  satz.Zeile = satz.BahnNr > 0 ? QString::number(satz.BahnNr) + "; " + satz.Bez : satz.Bez;
}

} // namespace

bool TBahnXML::ReadRecord(const TXMLElement &record)
{
  if (!IsTag(record.Name, IsIOFV3 ? "RaceCourseData" : "Course") || (IsIOFV3 && std::exchange(FHatRace, true)))
    return false;
  IsIOFV3 ? ReadRace(record) : ReadV2(record);
  return true;
}

void TBahnXML::AddErsatz(const QString &code, const QString &ersatz)
{
  const TErsatzPosten paar{TextToInt(code), TextToInt(ersatz)};
  if (paar.CodeNr > 0 && paar.ReserveCodeNr > 0 && paar.CodeNr != paar.ReserveCodeNr && !FDaten.Ersatz.contains(paar))
    FDaten.Ersatz += paar;
}

void TBahnXML::ReadRace(const TXMLElement &race)
{
  for (const TXMLElement *control : race.All("Control"))
    if (const QString typ = control->Text("@type"); typ.isEmpty() || typ == "Control")
      for (const TXMLElement *unit : control->All("PunchingUnitId"))
        AddErsatz(control->Text("Id"), unit->Content);
  for (const TXMLElement *course : race.All("Course"))
    ReadV3(*course);
  const auto zuordnung = [](const TXMLElement &element) {
    return TBahnZuordnung{MitFamilie(element.Text("CourseName"), element.Text("CourseFamily")),
                          Nummer(element.Text("ClassId")), element.Text("ClassName"), element.Text("BibNumber")};
  };
  for (const TXMLElement *klasse : race.All("ClassCourseAssignment"))
    FDaten.Kategorien += zuordnung(*klasse);
  for (const TXMLElement *person : race.All("PersonCourseAssignment"))
    FDaten.Teilnehmer += zuordnung(*person);
}

// Controls of a free order stand behind the others, and the divider is the last control before them.
void TBahnXML::ReadV3(const TXMLElement &course)
{
  TBahnSatz satz, frei;
  satz.BahnNr = BahnNrOf(course.Text("Id"));
  satz.Bez = MitFamilie(course.Text("Name"), course.Text("CourseFamily"));
  SetZeile(satz);
  AddKopf(satz, "BahnKm", MeterAlsKm(course.Text("Length")));
  AddKopf(satz, "BahnHm", GanzeZahl(course.Text("Climb")));
  for (const TXMLElement *posten : course.All("CourseControl")) {
    const QString typ = posten->Text("@type"), order = posten->Text("@randomOrder");
    const auto codes = posten->All("Control");
    if (typ == "Start") {
      AddKopf(satz, "StartCodeNr", Ziffern(posten->Text("Control")));
    } else if (typ == "Finish") {
      AddKopf(satz, "ZielStr", GanzeZahl(posten->Text("LegLength")));
    } else if ((typ.isEmpty() || typ == "Control") && !codes.isEmpty()) {
      (order == "true" || order == "1" ? frei : satz).AddPosten(codes.first()->Content, posten->Text("Score"));
      for (const TXMLElement *ersatz : codes.mid(1))
        AddErsatz(codes.first()->Content, ersatz->Content);
    }
  }
  if (!frei.Posten.isEmpty()) {
    satz.CodeCheckTyp = 1;
    if (!satz.Posten.isEmpty())
      satz.Teiler = satz.Posten.last().CodeNr;
  }
  satz.Posten += frei.Posten;
  if (satz.Fehler.isEmpty())
    satz.Fehler = frei.Fehler;
  FDaten.Bahnen.push_back(satz);
}

// The controls of all variations are one course.
void TBahnXML::ReadV2(const TXMLElement &course)
{
  TBahnSatz satz;
  satz.BahnNr = BahnNrOf(course.Text("CourseId"));
  satz.Bez = course.Text("CourseName");
  SetZeile(satz);
  AddKopf(satz, "BahnKm", MeterAlsKm(course.Text("CourseVariation/CourseLength")));
  AddKopf(satz, "BahnHm", GanzeZahl(course.Text("CourseVariation/CourseClimb")));
  AddKopf(satz, "StartCodeNr", Ziffern(course.Text("CourseVariation/StartPointCode")));
  AddKopf(satz, "ZielStr", GanzeZahl(course.Text("CourseVariation/DistanceToFinish")));
  for (const TXMLElement *posten : course.All("CourseVariation/CourseControl")) {
    const QString code = posten->Text("ControlCode");
    satz.AddPosten(code.isNull() ? posten->Text("Control/ControlCode") : code, posten->Text("ScoreOPoints"));
  }
  FDaten.Bahnen.push_back(satz);
  for (const TXMLElement *klasse : course.All("ClassShortName|ClassId")) {
    const bool istNr = IsTag(klasse->Name, "ClassId");
    FDaten.Kategorien += {satz.Bez, istNr ? klasse->Content : QString(), istNr ? QString() : klasse->Content, {}};
  }
}
