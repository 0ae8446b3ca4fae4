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
  QString TZRTeilnExport::*Wert = nullptr;
};

using TSatz = TZRTeilnExport;

constexpr int NameFeld = 1, GebDatumFeld = 55, GeschlechtFeld = 52, ChipFeld = 25, ChipBckFeld = 198,
              XStartNrFeld = 159;

const TTeilnLabel TeilnLabels[] = {
    {"Name", NameFeld, JePerson},
    {"Stnr", 5, JeMeldung, &TSatz::StartNr},
    {"XStnr", XStartNrFeld, JeEtappe},
    {"Nachname", 131, JePerson, &TSatz::NachName},
    {"Vorname", 130, JePerson, &TSatz::Vorname},
    {"Kategorie (kurz)", 15, JeMeldung, &TSatz::KatKurz},
    {"Kategorie (lang)", 3, JeMeldung, &TSatz::KatLang},
    {"MeldeKat. (kurz)", 147, JeMeldung, &TSatz::MldKatKurz},
    {"MeldeKat. (lang)", 148, JeMeldung, &TSatz::MldKatLang},
    {"Geburtsdatum", GebDatumFeld, JePerson},
    {"Jg", 48, JePerson, &TSatz::Jgg},
    {"Geschlecht", GeschlechtFeld, JePerson},
    {"Datenbank Id", 47, JePerson, &TSatz::DBIdNr},
    {"IOF Id", 192, JePerson, &TSatz::IOFIdNr},
    {"Chipnr", ChipFeld, JeEtappe},
    {"2 Chipnr", ChipBckFeld, JeEtappe},
    {"Rang", 150, NurEinzeln, &TSatz::Rang},
    {"Ranglistenpunkte", 151, NurEinzeln, &TSatz::RangPunkte},
    {"IOF Rang", 138, NurEinzeln, &TSatz::RangIOF},
    {"IOF Ranglistenpunkte", 139, NurEinzeln, &TSatz::RangPunkteIOF},
    {"Mannschaft", 191, JeMeldung, &TSatz::TeamName},
    {"Text1", 43, JeMeldung, &TSatz::Text1},
    {"Text2", 44, JeMeldung, &TSatz::Text2},
    {"Text3", 45, JeMeldung, &TSatz::Text3},
    {"Num1", 40, JeMeldung, &TSatz::Num1},
    {"Num2", 41, JeMeldung, &TSatz::Num2},
    {"Num3", 42, JeMeldung, &TSatz::Num3},
    {"Etappe", 29, JeEtappe},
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
    for (const TTeilnLabel &feld : TeilnLabels)
      if (feld.Art == art)
        Write(feld.Wert ? Teiln.*feld.Wert : PersonText(feld.FeldId), feld.FeldId);
  }
  void WriteChips(int etappe, const QString &chipNr)
  {
    Write(chipNr, ChipFeld);
    Write(Teiln.ChipNrBck[etappe], ChipBckFeld);
  }
  void WriteErgebnis(int etappe)
  {
    const QString &gutZeit = Teiln.GutZeit[etappe], &strafZeit = Teiln.StrafZeit[etappe];
    Write(Teiln.Start[etappe], 4);
    Write(Teiln.Ziel[etappe], 21);
    Write(ErgText(etappe), 16);
    Write(Teiln.ncKommentar[etappe], 156);
    Write(gutZeit.isEmpty() ? gutZeit : "-" + gutZeit, 154);
    Write(strafZeit.isEmpty() ? strafZeit : "+" + strafZeit, 155);
  }
  void WriteAlleEtappen(int etappenAnz)
  {
    for (int etappe = 1; etappe <= etappenAnz; ++etappe) {
      Label.WriteFeld(Teiln.Start[etappe], 36, etappe);
      Label.WriteFeld(Teiln.Ziel[etappe], 37, etappe);
      Label.WriteFeld(ErgText(etappe), 38, etappe);
      Label.WriteFeld(Teiln.XStartNr[etappe], XStartNrFeld, etappe);
    }
  }

private:
  QString PersonText(int feldId) const
  {
    switch (feldId) {
    case NameFeld:
      return GetLayoutName(Teiln.NachName, Teiln.Vorname, Quelle.NameLayout);
    case GebDatumFeld:
      return VarToDateStr(Teiln.GebDatum);
    default:
      return MLTranslate(Teiln.Maennlich ? "M_Male" : "W_Female");
    }
  }
  // The time, or what the status says.
  QString ErgText(int etappe) const
  {
    const TWKZeit &zeit = Teiln.ErgZeiten[etappe].ErgZeit;
    const QString text = TWKZeit(zeit.Wert, zeit.ncKen, Quelle.ZeitFormat).RptText();
    return zeit.ncKen != ncOK ? MLTranslate(text) : text;
  }

  TVNLabelPrintBase &Label;
  const TZRTeilnExport &Teiln;
  const TTeilnQuelle &Quelle;
  const int Index;
};

} // namespace

void DefineTeilnLabelFields(TVNLabelLayout &layout, bool alleEtappen)
{
  for (const TTeilnLabel &feld : TeilnLabels)
    layout.InsertFeldDef(feld.Name, feld.FeldId);
  if (alleEtappen)
    layout.InsertFeldDef("Etappe Startzeit", 36);
  else
    layout.InsertFeldDef("Startzeit", 4);
}

bool LoadLabelTeiln(TVNLabelPrintBase &label, int idNr, int etappe, const TTeilnQuelle &quelle,
                    const TTeilnLabelArt &art)
{
  etappe = qMax(1, etappe);
  const int etappenAnz = art.AlleEtappen && art.FillAlle ? WKDaten->IstEtappenAnz : etappe;
  const TZRTeilnExport record =
      LoadTeilnExport(idNr, quelle, {art.AlleEtappen ? 1 : etappe, qMax(etappe, etappenAnz), art.Absolut});
  if (!record.TeilnOK)
    return false;

  TTeilnLabelWriter teiln(label, record, quelle, 0);
  teiln.WriteArt(JeMeldung);
  if (WKDaten->IsTeamWK() && IsTeamLeader(quelle.Teiln, quelle.Team)) {
    teiln.WriteErgebnis(etappe);
    const TTeilnQuelle members = quelle.OfMembers();
    const TFilterScope filter(members.Teiln, "TeamIdNr=" + quelle.Teiln.Str("TeamIdNr"));
    int index = 0;
    for (members.Teiln.First(); !members.Teiln.Eof(); members.Teiln.Next()) {
      const TZRTeilnExport person = LoadTeilnExport(members.Teiln.Int("IdNr"), members, {etappe, etappe});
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
    teiln.WriteChips(etappe, chipNr.isEmpty() ? TZRWKDaten::GetFirstChipNr(quelle.Teiln).toString() : chipNr);
  } else {
    teiln.Write(record.XStartNr[etappe], XStartNrFeld);
    teiln.WriteErgebnis(etappe);
    teiln.WriteChips(etappe, chipNr);
  }
  return true;
}

bool LoadLabelBahn(TVNLabelPrintBase &label, int bahnNr, TTable &bahnen, int index)
{
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return false;
  label.WriteFeld(VarToIntStrZero(bahnNr, false), 10, index);
  label.WriteFeld(bahnen.Str("Bez"), 27, index);
  const QString laenge = GetBahnLaengeStr(bahnen);
  label.WriteFeld(laenge + " " + GetBahnPostenStr(bahnNr, bahnen), 68, index);
  return true;
}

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
  const QString aufteilung = anz.Aufteilung > 0 ? "/" + QString::number(anz.Aufteilung) : QString();
  return QString::number(anz.Posten) + aufteilung + " " + MLTranslate("P_Controls");
}
