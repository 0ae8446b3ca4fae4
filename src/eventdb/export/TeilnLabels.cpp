// What labels show of entries and courses.

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/TeilnExport.h"
#include "eventdb/tables/Felder.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"

namespace {

// Decides which call of WriteArt writes a field. JeEtappe is not passed to WriteArt; such fields
// need the stage and are written by the methods that take one.
enum TFeldArt {
  JeMeldung,  // of the entry; for a team once
  JePerson,   // of each member of a team
  NurEinzeln, // of entries without a team only
  JeEtappe    // depends on the stage, see below
};

// A field that its value alone does not make has none; it is written by name below.
struct TTeilnLabel {
  MLText Name;
  int FeldId;
  TFeldArt Art;
  // Points to the text in the record. If it is null and the field is not JeEtappe, WriteArt asks
  // PersonText for the text.
  QString TZRTeilnExport::*Wert = nullptr;
};

using TSatz = TZRTeilnExport;

// Serves both to define the fields of a layout and to fill them. A new row without a Wert also
// needs a case in PersonText, because the default there returns the sex.
const TTeilnLabel TeilnLabels[] = {
    {"Name", fidName, JePerson},
    {"Stnr", fidStartNr, JeMeldung, &TSatz::StartNr},
    {"XStnr", fidXStartNr, JeEtappe},
    {"Nachname", fidNachname, JePerson, &TSatz::NachName},
    {"Vorname", fidVorname, JePerson, &TSatz::Vorname},
    {"Kategorie (kurz)", fidKatKurz, JeMeldung, &TSatz::KatKurz},
    {"Kategorie (lang)", fidKatLang, JeMeldung, &TSatz::KatLang},
    {"MeldeKat. (kurz)", fidMldKatKurz, JeMeldung, &TSatz::MldKatKurz},
    {"MeldeKat. (lang)", fidMldKatLang, JeMeldung, &TSatz::MldKatLang},
    {"Geburtsdatum", fidGebDatum, JePerson},
    {"Jg", fidJg, JePerson, &TSatz::Jgg},
    {"Geschlecht", fidGeschlecht, JePerson},
    {"Datenbank Id", fidDBIdNr, JePerson, &TSatz::DBIdNr},
    {"IOF Id", fidIOFIdNr, JePerson, &TSatz::IOFIdNr},
    {"Chipnr", fidChipNr, JeEtappe},
    {"2 Chipnr", fidChipNr2, JeEtappe},
    {"Rang", fidRang, NurEinzeln, &TSatz::Rang},
    {"Ranglistenpunkte", fidRangPunkte, NurEinzeln, &TSatz::RangPunkte},
    {"IOF Rang", fidRangIOF, NurEinzeln, &TSatz::RangIOF},
    {"IOF Ranglistenpunkte", fidRangPunkteIOF, NurEinzeln, &TSatz::RangPunkteIOF},
    {"Mannschaft", fidMannschaft, JeMeldung, &TSatz::TeamName},
    {"Text1", fidText1, JeMeldung, &TSatz::Text1},
    {"Text2", fidText2, JeMeldung, &TSatz::Text2},
    {"Text3", fidText3, JeMeldung, &TSatz::Text3},
    {"Num1", fidNum1, JeMeldung, &TSatz::Num1},
    {"Num2", fidNum2, JeMeldung, &TSatz::Num2},
    {"Num3", fidNum3, JeMeldung, &TSatz::Num3},
    {"Etappe", fidEtappe, JeEtappe},
};

class TTeilnLabelWriter
{
public:
  TTeilnLabelWriter(TVNLabelPrintBase &label, const TZRTeilnExport &teiln, const TTeilnQuelle &quelle, int index)
      : Label(label),
        Teiln(teiln),
        Quelle(quelle),
        Index(index)
  {
  }

  void Write(const QString &text, int feldId) { Label.WriteFeld(text, feldId, Index); }
  void WriteArt(TFeldArt art)
  {
    // Goes through the whole table on each call, so the three kinds can be written separately and
    // with different writers: the team's for JeMeldung, a member's for JePerson.
    for (const TTeilnLabel &feld : TeilnLabels)
      if (feld.Art == art)
        Write(feld.Wert ? Teiln.*feld.Wert : PersonText(feld.FeldId), feld.FeldId);
  }
  // The number is a parameter because the caller may replace a missing one by the entry's first
  // card; the second card always comes from the record.
  void WriteChips(int etappe, const QString &chipNr)
  {
    Write(chipNr, fidChipNr);
    Write(Teiln.ChipNrBck[etappe], fidChipNr2);
  }
  void WriteErgebnis(int etappe)
  {
    const QString &gutZeit = Teiln.GutZeit[etappe], &strafZeit = Teiln.StrafZeit[etappe];
    Write(Teiln.Start[etappe], fidStartzeit);
    Write(Teiln.Ziel[etappe], fidZielzeit);
    Write(ErgText(etappe), fidZeit);
    Write(Teiln.ncKommentar[etappe], fidKommentar);
    // The sign is added only to an existing text: 1:00 becomes -1:00, while an empty credit stays
    // empty and does not print a lone minus.
    Write(gutZeit.isEmpty() ? gutZeit : "-" + gutZeit, fidGutschrift);
    Write(strafZeit.isEmpty() ? strafZeit : "+" + strafZeit, fidZuschlag);
  }
  // Here the stage takes the place of the writer's Index, so the fields of stage 2 have index 2.
  void WriteAlleEtappen(int etappenAnz)
  {
    for (int etappe = 1; etappe <= etappenAnz; ++etappe) {
      Label.WriteFeld(Teiln.Start[etappe], fidEtappeStartzeit, etappe);
      Label.WriteFeld(Teiln.Ziel[etappe], fidEtappeZielzeit, etappe);
      Label.WriteFeld(ErgText(etappe), fidEtappeZeit, etappe);
      Label.WriteFeld(Teiln.XStartNr[etappe], fidXStartNr, etappe);
    }
  }

private:
  QString PersonText(int feldId) const
  {
    switch (feldId) {
    case fidName:
      return GetLayoutName(Teiln.NachName, Teiln.Vorname, Quelle.NameLayout);
    case fidGebDatum:
      return VarToDateStr(Teiln.GebDatum);
    // Reached for the sex, the remaining field of a person without a Wert.
    default:
      return MLTranslate(Teiln.Maennlich ? "M_Male" : "W_Female");
    }
  }
  // The time, or what the status says.
  QString ErgText(int etappe) const
  {
    const TWKZeit &zeit = Teiln.ErgZeiten[etappe].ErgZeit;
    // Built anew from value and code in the time format of the source. Only the words for a status
    // are translated, a time is left as it is.
    const QString text = TWKZeit(zeit.Wert, zeit.ncKen, Quelle.ZeitFormat).RptText();
    return zeit.ncKen != ncOK ? MLTranslate(text) : text;
  }

  TVNLabelPrintBase &Label;
  const TZRTeilnExport &Teiln;
  const TTeilnQuelle &Quelle;
  // 0 for the entry or the team itself, from 1 upwards for the members of a team.
  const int Index;
};

} // namespace

void DefineTeilnLabelFields(TVNLabelLayout &layout, bool alleEtappen)
{
  for (const TTeilnLabel &feld : TeilnLabels)
    layout.InsertFeldDef(feld.Name, feld.FeldId);
  // A layout has either the start times of the stages or the single one, matching what
  // LoadLabelTeiln fills in for the same choice.
  if (alleEtappen)
    layout.InsertFeldDef("Etappe Startzeit", fidEtappeStartzeit);
  else
    layout.InsertFeldDef("Startzeit", fidStartzeit);
}

// Returns false before anything is written if the entry cannot be loaded.
bool LoadLabelTeiln(TVNLabelPrintBase &label, int idNr, int etappe, const TTeilnQuelle &quelle,
                    const TTeilnLabelArt &art)
{
  etappe = qMax(1, etappe);
  // With etappe 2 of 5 stages, AlleEtappen together with FillAlle gives 5. AlleEtappen alone gives
  // 2, so stages 1 and 2 are filled. Without AlleEtappen only stage 2 is loaded.
  const int etappenAnz = art.AlleEtappen && art.FillAlle ? WKDaten->IstEtappenAnz : etappe;
  const TZRTeilnExport record =
      LoadTeilnExport(idNr, quelle, {art.AlleEtappen ? 1 : etappe, qMax(etappe, etappenAnz), art.Absolut});
  if (!record.TeilnOK)
    return false;

  TTeilnLabelWriter teiln(label, record, quelle, 0);
  teiln.WriteArt(JeMeldung);
  // A team shows the result of the one stage even if all stages are asked for; the branch returns
  // before the fields for single entries are written.
  if (WKDaten->IsTeamWK() && IsTeamLeader(quelle.Teiln, quelle.Team)) {
    teiln.WriteErgebnis(etappe);
    const TTeilnQuelle members = quelle.OfMembers();
    // Keeps the member table restricted to this team until the block is left, so it must live as
    // long as the loop.
    const TFilterScope filter(members.Teiln, "TeamIdNr=" + quelle.Teiln.Str("TeamIdNr"));
    int index = 0;
    for (members.Teiln.First(); !members.Teiln.Eof(); members.Teiln.Next()) {
      const TZRTeilnExport person = LoadTeilnExport(members.Teiln.Int("IdNr"), members, {etappe, etappe});
      // Counts up before use, as index 0 already holds the fields of the team.
      TTeilnLabelWriter member(label, person, members, ++index);
      member.WriteArt(JePerson);
      member.WriteChips(etappe, person.ChipNr[etappe]);
    }
    return true;
  }

  const QString &chipNr = record.ChipNr[etappe];
  teiln.WriteArt(JePerson);
  teiln.WriteArt(NurEinzeln);
  if (art.AlleEtappen) {
    teiln.WriteAlleEtappen(etappenAnz);
    // With all stages on one label, a card missing at this stage is replaced by the first one of
    // the entry; a label for one stage leaves it empty.
    teiln.WriteChips(etappe, chipNr.isEmpty() ? TZRWKDaten::GetFirstChipNr(quelle.Teiln).toString() : chipNr);
  } else {
    teiln.Write(record.XStartNr[etappe], fidXStartNr);
    teiln.WriteErgebnis(etappe);
    teiln.WriteChips(etappe, chipNr);
  }
  return true;
}

bool LoadLabelBahn(TVNLabelPrintBase &label, int bahnNr, TTable &bahnen, int index)
{
  // Also moves the table to the course, which the reads of name and length below rely on. An
  // unknown course writes nothing.
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return false;
  label.WriteFeld(VarToIntStrZero(bahnNr, false), fidBahnNr, index);
  label.WriteFeld(bahnen.Str("Bez"), fidBahn, index);
  // Read into a variable first: GetBahnPostenStr takes the table as changeable, and the order of
  // evaluation within one expression would not be fixed.
  const QString laenge = GetBahnLaengeStr(bahnen);
  label.WriteFeld(laenge + " " + GetBahnPostenStr(bahnNr, bahnen), fidBahnLaenge, index);
  return true;
}

// Describes the current row. A length of 4.5 and a climb of 120 give two parts with their units,
// joined by two blanks; a null length or a climb of 0 drops its part, so the text can be empty.
QString GetBahnLaengeStr(const TTable &bahnen)
{
  QStringList parts;
  if (!bahnen.IsNull("BahnKm"))
    parts += VarToFloatStr(bahnen.Value("BahnKm"), 1) + " " + MLTranslate("km_Kilometer");
  if (bahnen.Int("BahnHm") != 0)
    parts += bahnen.Str("BahnHm") + " " + MLTranslate("Hm_Climbmeter");
  return parts.join("  ");
}

QString GetBahnPostenStr(int bahnNr, TTable &refBahnen)
{
  const TZRWKDaten::TPostenAnz anz = TZRWKDaten::GetPostenAnz(bahnNr, refBahnen);
  // 12 controls with an Aufteilung of 3 give "12/3" before the unit; with 0 it is just "12".
  const QString aufteilung = anz.Aufteilung > 0 ? "/" + QString::number(anz.Aufteilung) : QString();
  return QString::number(anz.Posten) + aufteilung + " " + MLTranslate("P_Controls");
}
