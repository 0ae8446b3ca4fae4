/*
 * Defines the columns of the grids for entries, classes, clubs and the archive, and adapts the
 * entry grid to a stage and a kind of entry. Three of the archive's lists are picked by name from
 * those of the event, so changes to a column there carry over; ArchivSpalten has a list of its
 * own. SetSpaltenEtappe and SetMeldeLayout work on a view that already has its columns and find
 * them by name or field. The names are therefore shared keys and must be changed in all these
 * places together.
 */
#include "entries/windows/MeldeSpalten.h"

#include "entries/Meldungen.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNGridEdits.h"
#include "platform/grid/GridPick.h"
#include "platform/grid/GridView.h"

namespace {

constexpr int MaxNr = 999999, ChipDigits = 9;

TGridEditorFactory Geschlecht(bool mitGemischt)
{
  // The stored value is a boolean. Mixed stands for the null value and is offered for classes, not
  // for runners.
  QList<TGridItem> items{TGridItem{true, "M_Male"}, TGridItem{false, "W_Female"}};
  if (mitGemischt)
    items += TGridItem{{}, "M_Mixed"};
  return GridList(items);
}

TGridEditorFactory BetragEdit(int decimals = 2)
{
  return GridCell<TGridFloatEditor>([decimals](auto &editor) {
    editor.Decimals = decimals;
    editor.RestoreOnError = true;
  });
}

TGridEditorFactory Zahl()
{
  return GridCell<TGridIntegerEditor>([](auto &editor) { editor.NegativErlaubt = true; });
}

TGridColumns FreieSpalten()
{
  return {{"Num1", "Num1", 55, Zahl()}, {"Num2", "Num2", 55, Zahl()}, {"Num3", "Num3", 55, Zahl()},
          {"Text1", "Text1", 80},       {"Text2", "Text2", 80},       {"Text3", "Text3", 80}};
}

// The column of stage 1 for each stage, with the number in place of "%1".
TGridColumns JeEtappe(const TGridColumnDef &spalte, const QString &caption)
{
  // The name must end in the single digit 1, which is replaced: "ChipNr1" gives "ChipNr1",
  // "ChipNr2" and so on. Columns exist up to MaxEtappen whatever the event has; with three stages
  // those from the fourth on are merely hidden. The flag is added to the options, so those of the
  // given column remain.
  TGridColumns spalten;
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    spalten += spalte;
    spalten.last().Name = spalte.Name.chopped(1) + QString::number(etappe);
    spalten.last().Caption = caption.arg(etappe);
    spalten.last().Options |= etappe > WKDaten->IstEtappenAnz ? coHidden : coNone;
  }
  return spalten;
}

TGridColumns MitAllenEtappen(const TGridColumns &einzeln)
{
  TGridColumns spalten;
  for (const TGridColumnDef &spalte : einzeln) {
    // Stands apart from the choice below: the MldKen columns are put in front of the fee, and the
    // fee column itself is then added by the last branch.
    if (spalte.Name == "IstStartgeld")
      spalten += JeEtappe({"MldKen1", "", 65}, MLTranslate("MTMld") + " %1");
    // Handled separately because its stage number belongs in the middle of the caption, not at the
    // end.
    if (spalte.Name == "NLText1")
      spalten += JeEtappe(spalte, MLTranslate("XStnr") + " %1 " + MLTranslate("Text"));
    else if (QStringList{"Start1", "ChipNr1", "ChipNrBck1", "StBlock1", "AKKen1", "NLStartNr1"}.contains(spalte.Name))
      spalten += JeEtappe(spalte, MLTranslate(spalte.Caption) + " %1");
    else
      spalten += spalte;
  }
  return spalten;
}

} // namespace

TGridColumns TeilnSpalten(TMeldeListen &listen, bool alleEtappen)
{
  const TGridColumns katListe{
      {"KatNr", "Nr", 50}, {"KatKurz", "Kategorie", 110, {}, coNone, 1}, {"KatTyp1", "Cat_type", 0, {}, coHidden}};
  const TGridColumns clubListe{{"ClubNr", "Nr", 55}, {"Abk", "Abk", 70}, {"Ort", "Verein", 220, {}, coNone, 1}};
  const TGridColumns teamListe{
      {"IdNr", "Team-Id", 60}, {"Name", "Name", 200, {}, coNone, 1}, {"KatNr", "Kategorie", 0, {}, coHidden}};
  const TGridColumns bahnListe{{"BahnNr", "Nr", 50}, {"Bez", "Bahn", 160, {}, coNone, 1}};
  // One editor for both the class and the class entered for, so the two offer the same list.
  const TGridEditorFactory kat = GridLookup(&listen.Kat, "KatNr", "KatKurz", katListe);
  const TGridColumns vorn{
      {"IdNr", "Eingabereihenfolge", 110, {}, coNoFocus},
      {"StartNr", "Startnr", 55, GridInteger(1, MaxNr)},
      {"Start1", "Start", 62, GridWKZeit()},
      {"ChipNr1", "Chipnr", 70, GridInteger(ChipDigits)},
      {"ChipNrBck1", "2 Chipnr", 95, GridInteger(ChipDigits)},
      {"Name", "Nachname", 110, {}, coKeep, 1},
      {"Vorname", "Vorname", 85, {}, coKeep, 2},
      {"Jgg", "Jgg", 42, GridInteger(4)},
      {"Maennlich", "Geschlecht", 68, Geschlecht(false)},
      {"KatNr", "Kategorie", 80, kat, coFilter},
      {"MldKatNr", "Melde-Kategorie", 70, kat},
      {"ClubNr", "Verein", 140, GridLookup(&listen.Club, "ClubNr", "Ort", clubListe), coFilter},
      {"MietChip", "Gemietet", 60},
      {"Bezahlt", "Bezahlt", 52},
      {"IstStartgeld", "Startgeld", 62, BetragEdit()},
      {"TeamIdNr", "Mannschaft", 120, GridLookup(&listen.Team, "IdNr", "Name", teamListe)},
      {"BahnNr1", "Bahn", 80, GridLookup(&listen.Bahnen, "BahnNr", "Bez", bahnListe)},
      {"DBIdNr", "Db Id", 70},
      {"IOFIdNr", "IOF Id", 60},
      {"AdressIdNr", "Adresse", 160, GridText(), coReadOnly},
      {"Rang", "Rang", 50},
      {"RangPunkte", "Ranglistenpunkte", 100, BetragEdit(3)},
      {"RangIOF", "IOF Rang", 65},
      {"RangPunkteIOF", "IOF Ranglistenpunkte", 120, BetragEdit(3)},
      {"StBlock1", "Block", 55, GridInteger(4)},
      {"AKKen1", "AK_notclass", 45},
  };
  const TGridColumns hinten{
      {"Nat", "Nat", 45, {}, coHidden},
      {"NLText1", "XStnr Text", 80},
      {"NLStartNr1", "XStnr", 60},
      {"EntryIdNr", "Melde Id", 65, {}, coHidden},
  };
  const TGridColumns spalten = vorn + FreieSpalten() + hinten;
  return alleEtappen ? MitAllenEtappen(spalten) : spalten;
}

TGridColumns KatSpalten(TMeldeListen &listen, bool alleEtappen)
{
  const TGridColumns typListe{{"IdNr", "Nr", 40, {}, coNone, 1}, {"Name", "Bezeichnung", 160}};
  // Wider with all stages because the caption then gets the stage and its number in front.
  const TGridColumnDef limit{"KatAnzTeiln1", "Max. Teilnehmer", alleEtappen ? 120 : 100, GridInteger(1, MaxNr)};
  TGridColumns spalten{
      {"KatNr", "Nr", 50, GridInteger(1, MaxNr), coKeep, 1},
      {"KatKurz", "Kurz", 70, {}, coKeep},
      {"KatLang", "Lang", 140, {}, coKeep},
      {"Startgeld", "Startgeld", 65, BetragEdit()},
      {"KatDoResult", "Class_Classified", 60},
      {"Maennlich", "Geschlecht", 68, Geschlecht(true)},
      {"AlterVon", "Alter von", 62, GridInteger(2)},
      {"AlterBis", "Alter bis", 62, GridInteger(2)},
  };
  if (alleEtappen) {
    spalten += TGridColumnDef{"StartgeldEt", "Startgeld/Etappe", 100, BetragEdit()};
    spalten += JeEtappe(limit, MLTranslate("E_Stage") + "%1 " + MLTranslate(limit.Caption));
  } else
    spalten += limit;
  const TGridColumns hinten{
      {"KatTx", "Text", 70},
      {"Startgeld2", "Start_Fee2", 72, BetragEdit()},
      {"KatTyp1", "Cat_type", 90, GridLookup(&listen.KatTyp, "IdNr", "Name", typListe)},
  };
  return spalten + hinten;
}

TGridColumns ClubSpalten()
{
  // BezEinzeln is unbound, so its value does not come from a field of the club table. The SGAnz
  // columns have no caption here.
  return {
      {"ClubNr", "Nr", 55, GridInteger(7), coKeep},
      {"Ort", "Ort", 160, {}, coKeep, 1},
      {"Abk", "Abk", 70, {}, coNone, 2},
      {"Nat", "Nat", 55, {}, coFilter},
      {"ClubOrt", "Club_Location", 100},
      {"Region", "Region", 80, {}, coFilter},
      {"SG1", "Bezahlt", 65, BetragEdit()},
      {"BezEinzeln", "Bez.-Einzeln", 95, BetragEdit(), coUnbound | coNoFocus},
      {"SGAnz1", "", 85},
      {"SGAnz2", "", 85},
      {"SGAnz3", "", 85},
      {"SGAnz4", "", 85},
      {"SGAnz5", "", 85},
      {"AdressIdNr1", "Club_Address1", 160, GridText(), coReadOnly},
      {"AdressIdNr2", "Club_Address2", 160, GridText(), coReadOnly},
      {"AdressIdNr3", "Club_Address3", 160, GridText(), coReadOnly},
      {"Num1", "Club_Num1", 55, Zahl()},
      {"Num2", "Club_Num2", 55, Zahl()},
      {"Text1", "Club_Text1", 80},
      {"Text2", "Club_Text2", 80},
  };
}

TGridColumns ArchivSpalten()
{
  // Club, class and address are text columns here, without the lookups of ArchivTeilnSpalten,
  // which is why this list needs no TMeldeListen.
  const TGridColumns vorn{
      {"IdNr", "Eingabereihenfolge", 110},
      {"ClubNr", "Verein", 160, GridText()},
      {"KatNr", "Kategorie", 70, GridText()},
      {"ChipNr", "Chipnr SI", 70},
      {"ChipNrEmit", "Chipnr Emit", 95},
      {"Name", "Nachname", 120, {}, coKeep, 1},
      {"Vorname", "Vorname", 95, {}, coKeep, 2},
      {"Jgg", "Jgg", 45},
      {"Maennlich", "Geschlecht", 68, Geschlecht(false)},
      {"DBIdNr", "DB Id", 70},
      {"IOFIdNr", "IOF Id", 60},
      {"AdressIdNr", "Adresse", 160, GridText()},
      {"Rang", "Rang", 50},
      {"RangPunkte", "Ranglistenpunkte", 100, BetragEdit(3)},
  };
  const TGridColumnDef gemietet{"MietChip", "Gemietet", 60};
  return vorn + FreieSpalten() + TGridColumns{gemietet};
}

// Those with these names, in this order.
static TGridColumns Waehle(const TGridColumns &alle, const QStringList &namen)
{
  TGridColumns spalten;
  // Each name must be present in alle, as the result of the search is dereferenced directly.
  // Whoever renames or removes a column in the event's lists has to adapt the names passed in
  // here.
  for (const QString &name : namen)
    spalten += *std::ranges::find(alle, name, &TGridColumnDef::Name);
  return spalten;
}

TGridColumns ArchivTeilnSpalten(TMeldeListen &listen)
{
  // Without all stages, the list has just the columns of stage 1, whose names are the ones picked.
  TGridColumns spalten = Waehle(TeilnSpalten(listen, false),
                                {"IdNr",   "ChipNr1", "Name",    "Vorname",    "Jgg",   "Maennlich",  "KatNr",
                                 "ClubNr", "DBIdNr",  "IOFIdNr", "AdressIdNr", "Rang",  "RangPunkte", "ChipNrBck1",
                                 "Num1",   "Num2",    "Num3",    "Text1",      "Text2", "Text3",      "MietChip"});
  // Renamed only after the picking, which needs the event's names. Width, editor and options of
  // the two chip columns stay as they are.
  for (TGridColumnDef &spalte : spalten)
    if (spalte.Name == "ChipNr1")
      std::tie(spalte.Name, spalte.Caption) = std::pair("ChipNr", "Chipnr SI");
    else if (spalte.Name == "ChipNrBck1")
      std::tie(spalte.Name, spalte.Caption) = std::pair("ChipNrEmit", "Chipnr Emit");
  return spalten;
}

TGridColumns ArchivKatSpalten(TMeldeListen &listen)
{
  return Waehle(KatSpalten(listen, false), {"KatNr", "KatKurz", "KatLang", "Startgeld", "KatDoResult", "Maennlich",
                                            "AlterVon", "AlterBis", "Startgeld2", "KatTyp1"});
}

TGridColumns ArchivClubSpalten()
{
  return Waehle(ClubSpalten(), {"ClubNr", "Ort", "Abk", "Nat", "ClubOrt", "Region", "AdressIdNr1", "AdressIdNr2",
                                "AdressIdNr3", "Num1", "Num2", "Text1", "Text2"});
}

TGridColumn *FindSpalte(const TGridView &view, const QString &field)
{
  // Searches by the field that a column shows at present, not by its name. The two differ once
  // SetSpaltenEtappe has switched the view to another stage.
  const auto spalte = std::ranges::find(view.Columns(), field, &TGridColumn::Field);
  return spalte == view.Columns().end() ? nullptr : *spalte;
}

void SetSpaltenEtappe(TGridView &view, int etappe)
{
  // The columns keep their names of stage 1 and only change the field they show: for stage 3 the
  // column "ChipNr1" shows the field of ChipNr for stage 3. The call can therefore be repeated for
  // any other stage.
  for (const TEtappeName *feld : {&Feld::Start, &Feld::ChipNr, &Feld::ChipNrBck, &Feld::BahnNr, &Feld::StBlock,
                                  &Feld::AKKen, &Feld::NLText, &Feld::NLStartNr})
    view.Column((*feld)[1])->SetField((*feld)[etappe]);
}

void DrawTeilnCell(TGridCellLook &cell)
{
  constexpr QRgb Fuchsia = 0xFF00FF;
  constexpr QRgb TeamFarben[] = {0x0000FF, 0x008080, 0xFF0000, 0x000000, 0x008000,
                                 0x800000, Fuchsia,  0x800080, 0xB35900, 0x000080};
  // These are column names, so "ChipNr1" also fits when the column shows the chip of another
  // stage.
  static const QStringList ZusatzChipSpalten{"ClubNr", "StartNr", "KatNr", "Name", "Vorname", "ChipNr1"};
  // The colours repeat after ten teams: team 12 gets the one at index 2, red. The test for
  // negative numbers keeps the index within the table.
  if (cell.Column.Name() == "TeamIdNr" && cell.Record.Int("TeamIdNr") >= 0)
    cell.TextColor = TeamFarben[cell.Record.Int("TeamIdNr") % std::size(TeamFarben)];
  else if (IsZusatzChip(cell.Record) && ZusatzChipSpalten.contains(cell.Column.Name()))
    cell.TextColor = Fuchsia;
}

void SetMeldeLayout(TGridView &view, TMeldeLayout layout, int etappe)
{
  // Bit masks of the layouts in which a group of columns is visible; Nie has no bit set and so
  // matches none.
  constexpr int Nie = 0, Spaet = mlNachmeldung | mlTagesmeldung, Immer = mlVoranmeldung | Spaet;
  // The order of the rows is that of the columns from left to right. "Bezahlt", for example, has
  // Spaet: it shows for mlNachmeldung and mlTagesmeldung and is hidden for mlVoranmeldung.
  static const QList<std::pair<QStringList, int>> Reihenfolge{
      // "#" stands for the stages
      {{"IdNr"}, Immer},
      {{"IOFIdNr", "EntryIdNr"}, Nie},
      {{"StartNr"}, Spaet},
      {{"ChipNr#"}, Immer},
      {{"ChipNrBck#"}, Nie},
      {{"Start#"}, Spaet},
      {{"NLText#", "NLStartNr#"}, Nie},
      {{"Name", "Vorname", "Jgg", "Maennlich"}, Immer},
      {{"MietChip"}, Spaet},
      {{"KatNr", "IstStartgeld"}, Immer},
      {{"Bezahlt"}, Spaet},
      {{"BahnNr#", "MldKatNr"}, Nie},
      {{"ClubNr"}, Immer},
      {{"Nat", "Rang", "RangPunkte", "RangIOF", "RangPunkteIOF"}, Nie},
      {{"MldKen#"}, mlNachmeldung},
      {{"AdressIdNr", "DBIdNr", "TeamIdNr", "StBlock#", "AKKen#", "Num1", "Num2", "Num3", "Text1", "Text2", "Text3"},
       Nie},
  };
  const TGridUpdate update(&view);
  int position = 0;
  // A field that the view does not have is skipped without using up a position, so the same list
  // serves views with one column per field and views with one per stage. Hidden columns are moved
  // as well and appear in their proper place when they are made visible later.
  const auto place = [&](const QString &field, bool visible) {
    if (TGridColumn *spalte = FindSpalte(view, field)) {
      spalte->SetVisible(visible);
      view.MoveColumn(spalte->Index(), position++);
    }
  };
  // The layout mlTagesmeldung is about a single stage, so there only the columns of the given
  // stage are shown, even if the view has them for all.
  const bool alleEtappen = WKDaten->IsMTWK() && layout != mlTagesmeldung;
  // With three stages and alleEtappen, "ChipNr#" shows ChipNr1 to ChipNr3 and places the later
  // ones hidden. Otherwise, with stage 2, only ChipNr2 is visible. A view with a single column per
  // field must already have been switched by SetSpaltenEtappe to the same stage: if it still
  // showed ChipNr1, that column would be found for stage 1 and hidden.
  for (const auto &[fields, layouts] : Reihenfolge)
    for (const QString &field : fields)
      if (!field.endsWith('#'))
        place(field, layouts & layout);
      else
        for (int nr = 1; nr <= (alleEtappen ? MaxEtappen : WKDaten->IstEtappenAnz); ++nr)
          place(field.chopped(1) + QString::number(nr),
                (layouts & layout) && (alleEtappen ? nr <= WKDaten->IstEtappenAnz : nr == etappe));
}
