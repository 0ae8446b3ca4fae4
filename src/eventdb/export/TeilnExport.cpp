/*
 * Gathers an entry of the event into a record of texts and turns it into a CSV line, with the
 * matching headers and those for classes and courses. LoadTeilnExport puts the entry table on its
 * row, copies what belongs to the person and lets LoadEtappe fill the stages asked for.
 * TeilnCSVLine adds club and address from that same row and hands all of it to TeilnColumns.
 * Tables of member pointers fix the columns there, for the header, writing and reading alike. Zero
 * times, results and the current stage come from the shared WKDaten.
 */
#include "eventdb/export/TeilnExport.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"

#include <span>

// --- the record

namespace {

// Empty for 0 and for Null.
QString NrText(const TTable &table, const TFieldRef &field)
{
  return VarToIntStrZero(table.Value(field), false);
}

QString BoolText(bool value)
{
  return value ? "X" : "0";
}

// Expects the entry table to stand on the entry already. LoadTeilnExport has seen to that.
void LoadEtappe(TZRTeilnExport &t, int etappe, const TTeilnQuelle &quelle, const TTeilnExportZeiten &zeiten)
{
  const TTable &teiln = quelle.Teiln;
  const auto text = [&](const TWKZeit &zeit) { return zeiten.Excel ? zeit.RptExcelText() : zeit.RptText(); };
  // Start and finish need the zero time of their stage, so that they can be shown by the clock or
  // relative to it. Durations have no such reference and go through dauer.
  const auto uhrzeit = [&](int wert) {
    return text(TWKZeit(wert, quelle.ZeitFormat, WKDaten->EtappeNullZeit[etappe], zeiten.Absolut));
  };
  const auto dauer = [&](int wert) { return text(TWKZeit(wert, quelle.ZeitFormat)); };

  // Calculated once for the stage, and all the time texts below come from it. RefTeiln is passed
  // along so that members of a team can be looked up without the entry table losing its row.
  const TErgZeiten erg =
      WKDaten->CalcErgZeiten(quelle.NameIsTeam, teiln, quelle.RefTeiln, quelle.Team, etappe, quelle.Regeln);
  t.ChipNr[etappe] = NrText(teiln, Feld::ChipNr[etappe]);
  t.ChipNrBck[etappe] = NrText(teiln, Feld::ChipNrBck[etappe]);
  t.StBlock[etappe] = teiln.Str(Feld::StBlock[etappe]); // 0 is one, too
  t.MldKen[etappe] = BoolText(teiln.Bool(Feld::MldKen[etappe]));
  t.XStartNr[etappe] = GetNLStartNrStr(teiln, etappe);
  t.AKKen[etappe] = BoolText(erg.AKKen);
  t.Start[etappe] = uhrzeit(erg.Start);
  t.Ziel[etappe] = uhrzeit(erg.Ziel);
  t.Zeit[etappe] = dauer(erg.ErgZeit.Wert);
  t.GutZeit[etappe] = dauer(erg.Gutzeit);
  t.StrafZeit[etappe] = dauer(erg.Strafzeit);
  t.NCKen[etappe] = QString::number(erg.ErgZeit.ncKen);
  t.ncKommentar[etappe] = erg.ncKommentar;
  // The values themselves are kept beside their texts, so that nobody has to read a number back
  // out of a formatted time.
  t.ErgZeiten[etappe] = erg;
}

} // namespace

TZRTeilnExport LoadTeilnExport(int idNr, const TTeilnQuelle &quelle, const TTeilnExportZeiten &zeiten)
{
  TZRTeilnExport t;
  TTable &teiln = quelle.Teiln;
  // When the table already stands on the entry, as when a list is gone through, the search is
  // saved. The test for Null comes first so that an empty IdNr is not compared as a number.
  t.TeilnOK = (!teiln.IsNull("IdNr") && teiln.Int("IdNr") == idNr) || teiln.Locate("IdNr", idNr);
  if (!t.TeilnOK)
    return t;

  t.ClubNr = teiln.Str("ClubNr");
  t.KatNr = NrText(teiln, "KatNr");
  t.StartNr = NrText(teiln, "StartNr");
  t.EntryIdNr = NrText(teiln, "EntryIdNr");
  t.DBIdNr = teiln.Str("DBIdNr");
  t.IOFIdNr = teiln.Str("IOFIdNr");
  // For a team the names of its members all go into NachName. The condition for Vorname below must
  // stay the same, or a single first name would stand beside the names of the team.
  t.NachName = quelle.NameIsTeam && !teiln.IsNull("TeamIdNr")
                   ? GetTeamNamesStr(teiln, quelle.RefTeiln, quelle.NameLayout)
                   : teiln.Str("Name");
  t.Vorname = quelle.NameIsTeam && !teiln.IsNull("TeamIdNr") ? QString() : teiln.Str("Vorname");
  t.Jgg = VarToJgStrEx(teiln.Value("Jgg"), false);
  t.XMLJgg = VarToInt(teiln.Value("Jgg"));
  t.GebDatum = teiln.Date("GebDatum");
  t.GebDatumText = DateToDotStr(t.GebDatum);
  // A Null counts as male, so Sex is M or F and never empty for an entry that was found.
  t.Maennlich = teiln.IsNull("Maennlich") || teiln.Bool("Maennlich");
  t.Sex = t.Maennlich ? "M" : "F";
  t.Nat = teiln.Str("Nat");

  t.Num1 = teiln.Str("Num1");
  t.Num2 = teiln.Str("Num2");
  t.Num3 = teiln.Str("Num3");
  t.Text1 = teiln.Str("Text1");
  t.Text2 = teiln.Str("Text2");
  t.Text3 = teiln.Str("Text3");
  t.MietChip = BoolText(teiln.Bool("MietChip"));
  t.Bezahlt = BoolText(teiln.Bool("Bezahlt"));
  t.IstStartgeld = VarToCurrStrEx(teiln.Value("IstStartgeld"), true, false);
  t.Rang = teiln.Str("Rang");
  t.RangPunkte = VarToFloatStr(teiln.Value("RangPunkte"), 3);
  t.RangIOF = teiln.Str("RangIOF");
  t.RangPunkteIOF = VarToFloatStr(teiln.Value("RangPunkteIOF"), 3);
  t.TeamIdNr = teiln.Str("TeamIdNr");
  t.TeamName = GetTeilnTeamName(teiln, quelle.Team);

  t.MldKatNr = teiln.Str("MldKatNr");
  t.MldKatKurz = GetKatKurzStr(teiln.Value("MldKatNr"), quelle.Kat);
  t.MldKatLang = GetKatLangStr(teiln.Value("MldKatNr"), quelle.Kat);
  t.KatKurz = GetKatKurzStr(teiln.Value("KatNr"), quelle.Kat);
  t.KatLang = GetKatLangStr(teiln.Value("KatNr"), quelle.Kat);

  // Both ends are included. Stages outside keep null texts: with 2 to 2 only index 2 is filled.
  for (int etappe = zeiten.VonEtappe; etappe <= zeiten.BisEtappe; ++etappe)
    LoadEtappe(t, etappe, quelle, zeiten);
  return t;
}

// --- CSV files

namespace {

struct TSpalte {
  MLText Label;
  QString TZRTeilnExport::*Wert;
  // Chooses between TextColumn and PlainColumn when the tables are gone through.
  bool IsText = false;
};

struct TEtappenSpalte {
  MLText Label;
  // Points to the whole array of a member. The stage is applied only in Add, so one table serves
  // every stage.
  TZRTeilnExport::TJeEtappe<QString> TZRTeilnExport::*Wert;
  bool IsText = false;
};

using T = TZRTeilnExport;

const TSpalte Nummern[] = {{"Melde Id", &T::EntryIdNr}, {"Stnr", &T::StartNr}};
const TEtappenSpalte XStartNr[] = {{"XStnr", &T::XStartNr}};
// Chip, Block and Meldung are tables of their own because each is repeated as a group over the
// stages, with the columns of the person between them.
const TEtappenSpalte Chip[] = {{"Chipnr", &T::ChipNr}};
const TSpalte Person[] = {
    {"Datenbank Id", &T::DBIdNr, true},
    {"IOF Id", &T::IOFIdNr, true},
    {"Nachname", &T::NachName, true},
    {"Vorname", &T::Vorname, true},
    {"Geburtsdatum", &T::GebDatumText},
    {"Jg", &T::Jgg},
    {"G_Sex", &T::Sex},
};
const TEtappenSpalte Block[] = {{"Block", &T::StBlock}};
// Used only in the layout with all stages.
const TEtappenSpalte Meldung[] = {{"MTMld", &T::MldKen}};
const TEtappenSpalte Ergebnis[] = {
    {"AK_notclass", &T::AKKen},
    {"Start", &T::Start},
    {"Ziel", &T::Ziel},
    {"Zeit", &T::Zeit},
    {"Wertung", &T::NCKen},
    {"Gutschrift -", &T::GutZeit},
    {"Zuschlag +", &T::StrafZeit},
    {"Kommentar", &T::ncKommentar, true},
};
const TSpalte Kategorie[] = {
    {"Katnr", &T::KatNr},
    {"Kurz", &T::KatKurz, true},
    {"Lang", &T::KatLang, true},
    {"MeldeKat. Nr", &T::MldKatNr},
    {"MeldeKat. (kurz)", &T::MldKatKurz, true},
    {"MeldeKat. (lang)", &T::MldKatLang, true},
    {"Rang", &T::Rang},
    {"Ranglistenpunkte", &T::RangPunkte},
};
const struct {
  QString Label;
  QString TZRTeilnExport::*Wert;
  bool IsText = false;
} FreieFelder[] = {
    {"Num1", &T::Num1},         {"Num2", &T::Num2},         {"Num3", &T::Num3},
    {"Text1", &T::Text1, true}, {"Text2", &T::Text2, true}, {"Text3", &T::Text3, true},
};
const TSpalte Rest[] = {
    {"Gemietet", &T::MietChip},  {"Startgeld", &T::IstStartgeld, true}, {"Bezahlt", &T::Bezahlt},
    {"Team Idnr", &T::TeamIdNr}, {"Team Name", &T::TeamName, true},     {"Person Nat", &T::Nat, true},
};

void Add(TCSVColumns &csv, TZRTeilnExport &teiln, std::span<const TSpalte> spalten)
{
  for (const TSpalte &spalte : spalten)
    spalte.IsText ? csv.TextColumn(spalte.Label, teiln.*spalte.Wert)
                  : csv.PlainColumn(spalte.Label, teiln.*spalte.Wert);
}

void Add(TCSVColumns &csv, TZRTeilnExport &teiln, std::span<const TEtappenSpalte> spalten, int etappe,
         const QString &suffix = {})
{
  for (const TEtappenSpalte &spalte : spalten) {
    // A reference into the record, because a file being read stores its cell there.
    QString &wert = (teiln.*spalte.Wert)[etappe];
    spalte.IsText ? csv.TextColumn(spalte.Label, wert, suffix) : csv.PlainColumn(spalte.Label, wert, suffix);
  }
}

// The stage is the outer loop, so all columns of stage 1 come before those of stage 2, with the
// stage as suffix. It covers MaxEtappen stages whatever was loaded, which keeps lines and header
// equally long.
void AddAlleEtappen(TCSVColumns &csv, TZRTeilnExport &teiln, std::span<const TEtappenSpalte> spalten)
{
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    Add(csv, teiln, spalten, etappe, QString::number(etappe));
}

QString TeilnCSVLabel(bool alleEtappen)
{
  TCSVColumns csv;
  TTeilnSatz satz;
  // The record is empty and only labels are produced. The stage 1 serves as a valid index and does
  // not show in them.
  TeilnColumns(csv, satz, 1, alleEtappen);
  return csv.Line;
}

QString TeilnCSVLine(int idNr, int etappe, bool alleEtappen, const TTeilnQuelle &quelle)
{
  // The arrays start at 1, so a stage of 0 or below becomes the first.
  etappe = qMax(1, etappe);
  TTeilnSatz satz;
  // Assigns only the base part of the record; club and address follow below. For stage 3 the
  // layout with all stages loads 1 to 3, the other one 3 alone.
  static_cast<TZRTeilnExport &>(satz) =
      LoadTeilnExport(idNr, quelle, {alleEtappen ? 1 : etappe, etappe, false, AppCfg->ExcelFormat});
  // Stands for the whole line: an entry that is not found gets no blank cells.
  if (!satz.TeilnOK)
    return "???";
  // Both numbers are read from the row that LoadTeilnExport found, so this has to follow it and
  // the test above.
  satz.Club.LoadRecord(quelle.Teiln.Value("ClubNr"), quelle.Club);
  satz.Adresse.LoadRecord(quelle.Teiln.Value("AdressIdNr"), quelle.Adress);
  TCSVColumns csv(TCSVColumns::Write);
  // There is one bib text, even for all stages: an import stores it in the current one.
  const bool alle = alleEtappen && etappe == MaxEtappen;
  // The current stage is used only when every stage was loaded, so that its bib is sure to be
  // there. With all stages up to 2 the bib is that of stage 2, as the current one might lie behind
  // it and be null.
  TeilnColumns(csv, satz, alle ? WKDaten->aktEtappe : etappe, alleEtappen);
  return csv.Line;
}

} // namespace

void TeilnColumns(TCSVColumns &csv, TTeilnSatz &teiln, int etappe, bool alleEtappen)
{
  Add(csv, teiln, Nummern);
  // With alleEtappen this is the only use of the stage; the other columns go through all of them.
  Add(csv, teiln, XStartNr, etappe);
  if (alleEtappen) {
    AddAlleEtappen(csv, teiln, Chip);
    Add(csv, teiln, Person);
    AddAlleEtappen(csv, teiln, Block);
    AddAlleEtappen(csv, teiln, Meldung);
    AddAlleEtappen(csv, teiln, Ergebnis);
  } else {
    // Without a suffix, as there is just one stage and the labels need no telling apart.
    Add(csv, teiln, Chip, etappe);
    Add(csv, teiln, Person);
    Add(csv, teiln, Block, etappe);
    Add(csv, teiln, Ergebnis, etappe);
  }
  // Always the six cells of the short form, without the addresses of the club.
  ClubColumns(csv, teiln.Club, false);
  Add(csv, teiln, Kategorie);
  for (const auto &feld : FreieFelder) // the user may name them as he likes; in a file they have their own names
    csv.Cell(feld.Label, teiln.*feld.Wert, feld.IsText);
  AdressColumns(csv, teiln.Adresse);
  Add(csv, teiln, Rest);
}

QString LoadExportCSVLabelTeilnTag()
{
  return TeilnCSVLabel(false);
}

QString LoadExportCSVTeilnTag(int idNr, int etappe, const TTeilnQuelle &quelle)
{
  return TeilnCSVLine(idNr, etappe, false, quelle);
}

QString LoadExportCSVLabelTeilnGesamt()
{
  return TeilnCSVLabel(true);
}

QString LoadExportCSVTeilnGesamt(int idNr, int etappe, const TTeilnQuelle &quelle)
{
  // Here the stage is the last one loaded and not the only one. The cells of later stages stay
  // empty.
  return TeilnCSVLine(idNr, etappe, true, quelle);
}

QString LoadExportCSVLabelKat()
{
  TCSVColumns csv;
  TOLKatExport kat;
  // The open event decides on the layout: one with several stages gets a limit for each stage, any
  // other a single one.
  KatColumns(csv, kat, WKDaten->IsMTWK());
  // KatColumns puts a delimiter behind each cell, and the last one is cut off here.
  return QString(csv.Line).chopped(1); // nothing comes behind the last column
}

QString LoadExportCSVLabelBahn()
{
  TCSVLine line;
  for (const MLText &label : QList<MLText>{"Bahnnummer", "Bahn", "km_Kilometer", "Hm_Climbmeter", "Start", "Ziel",
                                           "Code-Kontrolle", "Teiler"})
    line.Label(label);
  // The labels are the first letter of the translated word and a number, in German P1, P2 and so
  // on up to 3 * PostenJeSatz. They go in by Value because they are translated already.
  for (int i = 1; i <= 3 * PostenJeSatz; ++i)
    line.Value(MLTranslate("Posten").left(1) + QString::number(i));
  return line;
}
