/*
 * Compares the runners of an event with those of an archive and writes the ticked ones there.
 * MatchClubs fills the club grid first; the user may correct it, and Clubs() reads the pairs back
 * from it for comparing and writing. MatchTeilnehmer then fills the runner grid, whose hidden
 * columns hold the state of each pair, and Paar() turns a row back into a TLaeuferPaar. So the two
 * grids themselves store the pairs, and Zuordnen and LoescheZuordnung change them by changing
 * cells. UpdateStatistik counts anew from the rows.
 */
#include "archive/windows/ZRArchivWKUpdateForm.h"

#include "entries/ArchivMeldung.h"
#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "entries/windows/ArchivAnsicht.h"
#include "entries/windows/ArchivPanel.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/FieldText.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridPick.h"
#include "platform/windows/Feedback.h"

#include <QKeyEvent>
#include <QLayout>

static const TFormRegistration<TZRArchivWKUpdateForm> Registration;

namespace {

constexpr QColor AndererWert(0xFF, 0xDD, 0xDD), NichtImArchiv(0xFF, 0xDD, 0xFF), Meldung(0xD2, 0xE9, 0xFF);

// What both sides show of a runner; the archive's columns begin with "Ar".
const TGridColumns LaeuferSpalten{{"Name", "Nachname", 130, {}, coReadOnly},
                                  {"Vorname", "Vorname", 90, {}, coReadOnly},
                                  {"Club", "Verein", 130, {}, coReadOnly},
                                  {"DBIdNr", "DB Id", 60, {}, coReadOnly},
                                  {"IOFIdNr", "IOF Id", 60, {}, coReadOnly},
                                  {"Chip", "Chip", 65, {}, coReadOnly},
                                  {"Jgg", "Jgg", 45, {}, coReadOnly},
                                  {"Geschlecht", "Geschlecht", 45, {}, coReadOnly},
                                  {"Adresse", "Adresse", 160, {}, coReadOnly | coHidden}};
const TGridColumns VereinSpalten{{"ClubNr", "Nr", 60, {}, coReadOnly},
                                 {"Ort", "Ort", 180, {}, coReadOnly},
                                 {"Abk", "Abk", 90, {}, coReadOnly},
                                 {"Nat", "Nat", 50, {}, coReadOnly},
                                 {"ClubOrt", "Club_Location", 120, {}, coReadOnly | coHidden},
                                 {"Region", "Region", 100, {}, coReadOnly | coHidden}};

// Gives each column twice, first under its own name in the given band, then with "Ar" before it in
// the next band. LaeuferSpalten and band 1 give Name to Adresse in band 1 and ArName to ArAdresse
// in band 2. The loop works on copies, so the shared lists stay as they are.
TGridColumns AufBeidenSeiten(const TGridColumns &spalten, int band)
{
  TGridColumns beide;
  for (const QString prefix : {"", "Ar"}) {
    for (TGridColumnDef spalte : spalten) {
      spalte.Name = prefix + spalte.Name;
      spalte.Band = band;
      beide += spalte;
    }
    ++band;
  }
  return beide;
}

// The values stand in the order of LaeuferSpalten, because rows are filled by position; a new
// column has to be added in both places. The chip is handed in, since the event side takes it from
// TEigeneChips and the archive side from the field that GetArchivChipFeld() names.
QVariantList LaeuferWerte(const TTable &teiln, const QVariant &chip, TTable &club, TTable &adress)
{
  return {teiln.Value("Name"),
          teiln.Value("Vorname"),
          GetClubStr(teiln.Value("ClubNr"), club, false),
          teiln.Value("DBIdNr"),
          teiln.Value("IOFIdNr"),
          chip,
          teiln.Value("Jgg"),
          VarToSexStr(teiln.Value("Maennlich")),
          GetAdressStr(teiln.Value("AdressIdNr"), adress, false)};
}

// Texts are the same whatever their case.
template <class TRow> bool IstAnders(const TRow &wert, const QString &name)
{
  // Both values are compared as text, so a null and an empty text are equal, as are "MEIER" and
  // "Meier". The row is any callable that gives the value for a column name, and the column needs
  // a partner with "Ar" before its name.
  return wert(name).toString().compare(wert("Ar" + name).toString(), Qt::CaseInsensitive) != 0;
}

// In a paired row the event side is coloured cell by cell. IdNr is left out because it has no
// archive column, and Club goes by ClubOK instead of the text, so a paired club that is merely
// spelled differently is no difference.
void DrawLaeufer(TGridCellLook &cell)
{
  const int stand = cell.Record.Int("Stand");
  const QString name = cell.Column.Name();
  const auto wert = [&](const QString &spalte) { return cell.Record.Value(spalte); };
  // The archive side is coloured as a whole when there is no pair: one colour for Neu, the other
  // for the remaining states.
  if (cell.Column.Band() == 2 && stand != TLaeuferPaar::Geaendert)
    cell.Fill = stand == TLaeuferPaar::Neu ? NichtImArchiv : Meldung;
  else if (cell.Column.Band() == 1 && stand == TLaeuferPaar::Geaendert && name != "IdNr" &&
           (name == "Club" ? !cell.Record.Bool("ClubOK") : IstAnders(wert, name)))
    cell.Fill = AndererWert;
  if (cell.Fill.isValid())
    cell.TextColor = Qt::black;
}

// A club without an archive number colours the whole archive side; with one, each event cell that
// differs is coloured, the club number included.
void DrawVerein(TGridCellLook &cell)
{
  const bool hatArchivClub = !cell.Record.Value("ArClubNr").isNull();
  const auto wert = [&](const QString &spalte) { return cell.Record.Value(spalte); };
  if (cell.Column.Band() == 1 && !hatArchivClub)
    cell.Fill = NichtImArchiv;
  else if (cell.Column.Band() == 0 && hatArchivClub && IstAnders(wert, cell.Column.Name()))
    cell.Fill = AndererWert;
  if (cell.Fill.isValid())
    cell.TextColor = Qt::black;
}

// The result is also used as a test: the tick handler and UpdateStatistik take a text that is not
// empty as a row without a settled partner, which must not be ticked.
MLText StandText(TLaeuferPaar::TStand stand)
{
  return stand == TLaeuferPaar::NichtEindeutig ? "--- Keine eindeutige Zuordnung moeglich"
         : stand == TLaeuferPaar::OhneClub     ? "--- Verein nicht im Archiv"
                                               : "";
}

} // namespace

// --- controls

void TZRArchivWKUpdateForm::BuildCommands(TBuild &menu)
{
  menu.Item(VN(miNoAssignVomArchiv), "LoeschenDel", "Zuordnung loeschen", "key_Del",
            &TZRArchivWKUpdateForm::LoescheZuordnung);
}

void TZRArchivWKUpdateForm::BuildViews()
{
  setWindowTitle("Archiv aktualisieren vom Wettkampf");
  HelpContext = 8150;
  resize(1300, 690);
  for (QWidget *part : std::initializer_list<QWidget *>{miRefresh, miInsert, miDelete, miPost, miCancel, mpSuchen})
    part->hide();

  tvTeiln = AddView({.Name = "tvTeiln", .Caption = "Teilnehmers", .NoDataText = "Keine Unterschiede gefunden"});
  tvTeiln->SetBands({"", "Wettkampf", "Archiv"});
  // MatchTeilnehmer appends its rows by position: these six values, then the event's nine, then
  // the archive's nine. The order here and there has to stay the same.
  tvTeiln->AddColumns({{"DoUpdate", "Ausgewaehlt", 80, GridCheck(), coKeep},
                       {"Stand", "", 0, {}, coHidden | coNotOffered},
                       {"ArIdNr", "", 0, {}, coHidden | coNotOffered},
                       {"ClubOK", "", 0, {}, coHidden | coNotOffered},
                       {"ClubNr", "", 0, {}, coHidden | coNotOffered},
                       {"IdNr", "Eingabereihenfolge", 120, {}, coReadOnly, 1, 1}});
  tvTeiln->AddColumns(AufBeidenSeiten(LaeuferSpalten, 1));
  tvTeiln->OnDrawCell = DrawLaeufer;
  Connect(tvTeiln, &TGridView::ValueChanged, this, [this] {
    const int row = tvTeiln->FocusedRow();
    // A row with a message has no settled archive runner, so its tick is taken back at once.
    // SchnellAuswahl keeps to the same rule by itself.
    if (!StandText(Paar(row).Stand).isEmpty() && tvTeiln->Value(row, "DoUpdate").toBool()) {
      tvTeiln->SetValue(row, "DoUpdate", false);
      Beep();
    }
    UpdateStatistik();
  });

  tvClubAssign =
      AddView({.Name = "tvClubAssign", .Caption = "Zuordnung Vereine", .NoDataText = "Keine Vereine gefunden"});
  tvClubAssign->SetBands({"Wettkampf", "Archiv"});
  tvClubAssign->AddColumns(AufBeidenSeiten(VereinSpalten, 0));
  tvClubAssign->OnDrawCell = DrawVerein;
  for (const QString prefix : {"", "Ar"}) {
    tvClubAssign->Column(prefix + "Ort")->SortPartner = tvClubAssign->Column(prefix + "Abk");
    tvTeiln->Column(prefix + "Name")->SortPartner = tvTeiln->Column(prefix + "Vorname");
  }
  for (TGridView *view : {tvTeiln, tvClubAssign}) {
    view->SetAppending(false);
    Connect(view, &TGridView::BandResized, this, &TZRArchivWKUpdateForm::SpiegleBaender);
    Connect(view, &TGridView::ColumnResized, this, &TZRArchivWKUpdateForm::SpiegleBaender);
    Connect(view, &TGridView::ColumnMoved, this, &TZRArchivWKUpdateForm::SpiegleBaender);
  }

  Connect(fld_WorkGridColumns, &TVNAdvancedListbox::ItemChecked, this, &TZRArchivWKUpdateForm::SpiegleBaender);

  BuildSchritte();
  fld_ShowBottomSlider->show();
  spWorkBottom->SetSizeLimits(180);
  spWorkBottom->show();
  TBuild(spWorkBottom).Tight().Add(VN(ArchivPanel))->UseZuordnung();
  Connect(ArchivPanel, &TArchivPanel::TeilnChosen, this, &TZRArchivWKUpdateForm::Zuordnen);
  Connect(ArchivPanel, &TArchivPanel::Hint, this, [this](const QString &text) { WriteHint(text); });
}

void TZRArchivWKUpdateForm::BuildSchritte()
{
  TBuild schritte =
      TBuild(BottomPanel).Panel("gb_Schritte", "Fuehren Sie diese drei Schritte der Reihe nach durch!").Row();
  BuildIdent(schritte.Panel("gb_Ident", "Teilnehmer identifizieren mit"));
  BuildStatistik(schritte.Panel("gb_Statistik", "Unterschiede"));
  BuildSchnellauswahl(schritte.Panel("gb_Auswahl", "Schnellauswahl"));
  BuildSpalten(schritte.Panel("gb_Spalten", "Diese Spalten aktualisieren"));
  schritte.Stretch();
  BottomPanel->layout()->setContentsMargins(6, 4, 6, 4);
  BottomPanel->show();
}

void TZRArchivWKUpdateForm::BuildIdent(TBuild box)
{
  // No member is kept for this button: MatchTeilnehmer takes it as chosen when none of the other
  // three is, and then leaves ident.Feld at its default.
  box.Add<TVNRadioButton>("rb_IdentDBIdNr", "Datenbank Id")->setChecked(true);
  box.Beside(VN(rb_IdentChip), "Chip");
  box.Add(VN(rb_IdentIOFIdNr), "IOF Id");
  box.Beside(VN(rb_IdentName), "Name");
  box.Add(VN(fld_IdentJgg), "Jahrgang");
  box.Beside(VN(fld_IdentClub), "Verein");
  // Year and club can be set only while Name is chosen. They are disabled by hand at first,
  // because toggled comes only with a change.
  for (QWidget *feld : {fld_IdentJgg, fld_IdentClub}) {
    feld->setEnabled(false);
    Connect(rb_IdentName, &QAbstractButton::toggled, feld, [feld](bool on) { feld->setEnabled(on); });
  }
  box.Add(VN(btn_Suchen), "Unterschiede", "Teilnehmer des Wettkampfs mit dem Archiv vergleichen", [this] {
    MatchTeilnehmer();
    UpdateStatistik();
  });
}

// What is counted, in this order.
static const QList<MLText> Zahlen{
    "Gesamt",     "Ausgewaehlt", "Nicht im Archiv", "Nicht eindeutig im Archiv", "Chip", "IOF Id", "Name", "Jahrgang",
    "Geschlecht", "Verein",      "Adresse"};

void TZRArchivWKUpdateForm::BuildStatistik(TBuild box)
{
  constexpr int jeSpalte = 4;
  TBuild row = box.Row();
  // Eleven numbers in columns of four give 0 to 3, 4 to 7 and 8 to 10. FZahlen grows in the order
  // of Zahlen, and UpdateStatistik relies on that to write each count into its label.
  for (int i = 0; i < Zahlen.size(); i += jeSpalte) {
    TBuild spalte = row.Column();
    for (int nr = i; nr < std::min(i + jeSpalte, int(Zahlen.size())); ++nr)
      FZahlen += spalte.Add<TVNLabel>(qPrintable("lbl_Anzahl" + QString::number(nr)));
  }
}

void TZRArchivWKUpdateForm::BuildSchnellauswahl(TBuild box)
{
  box.Add<TVNRadioButton>("rb_SelectAll", "Alle")->setChecked(true);
  box.Beside(VN(rb_SelectNone), "Keine");
  box.Add(VN(rb_SelectUpdates), "Nur Aenderungen");
  box.Add(VN(rb_SelectNew), "Nur Neue");
  box.Add(VN(btn_QuickSelect), "Auswaehlen", "", &TZRArchivWKUpdateForm::SchnellAuswahl);
}

struct TSpaltenWahl {
  const char *Name;
  MLText Caption;
  TArchivSpalte Spalte;
};
static const TSpaltenWahl SpaltenWahl[] = {
    {"fld_DoGeschlecht", "Geschlecht", asGeschlecht},
    {"fld_DoChip", "Chip", asChip},
    {"fld_DoName", "Name", asName},
    {"fld_DoJgg", "Jahrgang", asJahrgang},
    {"fld_DoClub", "Verein", asVerein},
    {"fld_DoAdresse", "Adresse", asAdresse},
    {"fld_DoIOFIdNr", "IOF Id", asIOFId},
};

void TZRArchivWKUpdateForm::BuildSpalten(TBuild box)
{
  constexpr int jeZeile = 3;
  for (const auto &[name, caption, spalte] : SpaltenWahl) {
    // FSpalten still lacks the current box here, so its size is that box's position: 0, 3 and 6
    // begin a new line, and the seven boxes stand as 3, 3 and 1.
    auto *feld =
        FSpalten.size() % jeZeile == 0 ? box.Add<TVNCheckbox>(name, caption) : box.Beside<TVNCheckbox>(name, caption);
    feld->setChecked(spalte == asChip);
    FSpalten.emplaceBack(feld, spalte);
  }
  box.Add(VN(btn_UpdateArchiv), "Archiv aktualisieren", "Ausgewaehlte Teilnehmer im Archiv aktualisieren",
          &TZRArchivWKUpdateForm::UpdateArchiv);
}

// The runner grid has an untitled band before the two sides, so they are 1 and 2 there, but 0 and
// 1 in the club grid.
void TZRArchivWKUpdateForm::SpiegleBaender()
{
  tvTeiln->CopyBandLayout(1, 2);
  tvClubAssign->CopyBandLayout(0, 1);
}

// --- opening and closing

void TZRArchivWKUpdateForm::SaveOrgLayout()
{
  TBaseWorkForm::SaveOrgLayout();
  ArchivPanel->SaveOrgLayout(FormIniDateiName);
}

void TZRArchivWKUpdateForm::ReadSettings()
{
  TBaseWorkForm::ReadSettings();
  ArchivPanel->Ansicht->fld_ArchivQuickLoad->setChecked(
      TIniFile(FormIniDateiName).ReadBool(objectName(), "ArchiveQuickLoad", false));
}

void TZRArchivWKUpdateForm::LinkDatabase()
{
  TBaseWorkForm::LinkDatabase();
  ArchivPanel->Link(true);
  spWorkBottom->SetCaption(ArchivPanel->Titel());
  if (!ArchivPanel->IsDa())
    Abort();
}

void TZRArchivWKUpdateForm::RestoreLayout()
{
  TBaseWorkForm::RestoreLayout();
  ArchivPanel->RestoreLayout();
  // Runs last, because restoring the layout may have left the two sides with different columns or
  // widths.
  SpiegleBaender();
}

// MatchClubs reads the archive through the panel, so the panel is opened first. The runner grid is
// still empty here, which makes each count 0; the first comparison waits for btn_Suchen, so that
// the user can look through the club pairs before it.
void TZRArchivWKUpdateForm::DoAfterVisible()
{
  ArchivPanel->Open();
  MatchClubs();
  UpdateStatistik();
  MeldungDlg(this, "Zuordnung Vereine", "Bitte ueberpruefen Sie die Vereinszuordnungen!");
}

void TZRArchivWKUpdateForm::SaveLayout()
{
  TBaseWorkForm::SaveLayout();
  ArchivPanel->SaveLayout();
}

void TZRArchivWKUpdateForm::WriteSettings()
{
  TBaseWorkForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  ini.WriteBool(objectName(), "ArchiveQuickLoad", ArchivPanel->Ansicht->fld_ArchivQuickLoad->isChecked());
  ini.Save();
}

void TZRArchivWKUpdateForm::CloseDatabase()
{
  TBaseWorkForm::CloseDatabase();
  ArchivPanel->Close();
}

// --- following the user

void TZRArchivWKUpdateForm::UpdateMenuExtra()
{
  BottomPanel->setVisible(!IsClubView()); // the steps are for runners, and a small screen has no room for both
  ArchivPanel->UpdateMenu(true);
}

void TZRArchivWKUpdateForm::WorkGridFocusedViewChanged()
{
  ArchivPanel->ShowClubs(IsClubView());
  WorkGridColCustomizeBandIndex = IsClubView() ? 0 : 1;
  miNoAssignVomArchiv->setToolTip(
      MLTranslate(IsClubView() ? "Zuordnung des Vereins loeschen" : "Zuordnung des Teilnehmers loeschen"));
  TBaseWorkForm::WorkGridFocusedViewChanged();
}

bool TZRArchivWKUpdateForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  if (key.key() != Qt::Key_Delete || key.modifiers())
    return TBaseWorkForm::tvWorkGridDBEditKeyDown(key);
  LoescheZuordnung();
  return true;
}

// --- clubs

void TZRArchivWKUpdateForm::SetArchivClub(int row, const TTable *arClub)
{
  // Without a club the cells get null values, and a null ArClubNr is what DrawVerein, Clubs and
  // Zuordnen take as no pair.
  for (const TGridColumnDef &spalte : VereinSpalten)
    tvClubAssign->SetValue(row, "Ar" + spalte.Name, arClub ? arClub->Value(spalte.Name) : QVariant());
}

void TZRArchivWKUpdateForm::MatchClubs()
{
  {
    const TWaitCursor waiting;
    RunDBStep([this] {
      const TClubPaare paare = FindeArchivClubs(ArchivPanel->Daten());
      TWKCursor club("Club"), arClub(ArchivPanel->Daten(), "Club");
      const TGridUpdate update(tvClubAssign);
      tvClubAssign->ClearRows();
      for (; !club.Eof(); club.Next()) {
        if (club.Int("ClubNr") == VakantClubNr)
          continue;
        QVariantList werte;
        for (const TGridColumnDef &spalte : VereinSpalten)
          werte += club.Value(spalte.Name);
        // A club without an entry is looked up as -1. If nothing is found, the row is still added,
        // with an empty archive side that the user can fill.
        const bool gefunden = arClub.Locate("ClubNr", paare.value(club.Int("ClubNr"), -1));
        SetArchivClub(tvClubAssign->AppendRow(werte), gefunden ? &arClub : nullptr);
      }
    });
  }
  WorkTabs->setCurrentIndex(int(WorkGrid->Views().indexOf(tvClubAssign)));
  tvClubAssign->FocusRow(0);
}

// Read from the grid at each call, so pairs that the user has just set or cleared count at once.
// If event club 3 is paired with 17 and club 5 with none, the map holds 3 only. Two event clubs
// may share one archive club, since the event number is the key.
TClubPaare TZRArchivWKUpdateForm::Clubs() const
{
  TClubPaare paare;
  for (int row = 0; row < tvClubAssign->RowCount(); ++row)
    if (const QVariant arClubNr = tvClubAssign->Value(row, "ArClubNr"); !arClubNr.isNull())
      paare[tvClubAssign->Value(row, "ClubNr").toInt()] = arClubNr.toInt();
  return paare;
}

// --- runners

void TZRArchivWKUpdateForm::SetArchivTeiln(int row, const TTable *arTeiln, const MLText &text)
{
  TWKCursor club(ArchivPanel->Daten(), "Club"), adress(ArchivPanel->Daten(), "Adress");
  // The list starts with one null for each column, so without a runner and a text the archive
  // cells are cleared. A text goes into the first of them, ArName.
  QVariantList werte(LaeuferSpalten.size());
  if (arTeiln)
    werte = LaeuferWerte(*arTeiln, arTeiln->Value(GetArchivChipFeld()), club, adress);
  else if (!text.isEmpty())
    werte.first() = MLTranslate(text);
  for (int i = 0; i < LaeuferSpalten.size(); ++i)
    tvTeiln->SetValue(row, "Ar" + LaeuferSpalten[i].Name, werte[i]);
}

// Rebuilds the runner grid from nothing, so ticks and pairs that the user made by hand are lost.
// VergleicheLaeufer gets the club pairs as they stand now; after a change to those the comparison
// has to run again for ClubOK to follow.
void TZRArchivWKUpdateForm::MatchTeilnehmer()
{
  const TWaitCursor waiting;
  TLaeuferIdent ident{.MitJahrgang = fld_IdentJgg->isChecked(), .MitVerein = fld_IdentClub->isChecked()};
  if (rb_IdentChip->isChecked())
    ident.Feld = GetArchivChipFeld();
  else if (rb_IdentIOFIdNr->isChecked())
    ident.Feld = "IOFIdNr";
  else if (rb_IdentName->isChecked())
    ident.Feld = "Name";
  RunDBStep([&] {
    const TArchivDaten &archiv = ArchivPanel->Daten();
    TWKCursor teiln("Teiln"), club("Club"), adress("Adress"), arTeiln(archiv, "Teiln"), arClub(archiv, "Club"),
        arAdress(archiv, "Adress");
    const TEigeneChips chips(archiv);
    const TGridUpdate update(tvTeiln);
    tvTeiln->ClearRows();
    for (const TLaeuferPaar &paar : VergleicheLaeufer(archiv, Clubs(), ident)) {
      teiln.Locate("IdNr", paar.IdNr);
      QVariantList werte{false, int(paar.Stand), paar.ArIdNr, paar.ClubOK, teiln.Value("ClubNr"), paar.IdNr};
      werte += LaeuferWerte(teiln, chips.Von(teiln), club, adress);
      // The archive's nine values are added only for a pair. A message takes the next place
      // instead, which is ArName, and a runner in state Neu ends with the event's values, so his
      // archive cells get none.
      if (paar.Stand == TLaeuferPaar::Geaendert && arTeiln.Locate("IdNr", paar.ArIdNr))
        werte += LaeuferWerte(arTeiln, arTeiln.Value(GetArchivChipFeld()), arClub, arAdress);
      else if (const MLText text = StandText(paar.Stand); !text.isEmpty())
        werte += MLTranslate(text);
      tvTeiln->AppendRow(werte);
    }
  });
  tvTeiln->FocusRow(0);
}

// Reads back what MatchTeilnehmer, Zuordnen and LoescheZuordnung put into the row. Stand is kept
// in its cell as a number and cast back, so only values of TStand may be written there.
TLaeuferPaar TZRArchivWKUpdateForm::Paar(int row) const
{
  const auto wert = [&](const QString &spalte) { return tvTeiln->Value(row, spalte); };
  return {.IdNr = wert("IdNr").toInt(),
          .Stand = TLaeuferPaar::TStand(wert("Stand").toInt()),
          .ArIdNr = wert("ArIdNr").toInt(),
          .ClubOK = wert("ClubOK").toBool(),
          .Name = LaeuferName(wert("Name"), wert("Vorname")),
          .ArName = LaeuferName(wert("ArName"), wert("ArVorname"))};
}

// --- pairs that the user makes

void TZRArchivWKUpdateForm::Zuordnen()
{
  TGridView *view = ActiveView();
  const int row = view->FocusedRow();
  const TTable &quelle = IsClubView() ? ArchivPanel->FocusedClub() : ArchivPanel->Teiln();
  if (row < 0 || !quelle.Active() || quelle.RecordCount() == 0)
    return Beep();
  const QStringList namen = IsClubView() ? QStringList{"ClubNr", "Ort", "Abk"} : QStringList{"Name", "Vorname"};
  QStringList wer;
  for (const QString &name : namen)
    wer += view->Text(row, name);
  // Only an existing pair needs the question; a row marked as new or ambiguous is paired without
  // one.
  const bool istZugeordnet =
      IsClubView() ? !view->Value(row, "ArClubNr").isNull() : Paar(row).Stand == TLaeuferPaar::Geaendert;
  if (istZugeordnet && !FrageNeinDlg(this, wer.join(' ').trimmed(), "Soll die bestehende Zuordnung geaendert werden?"))
    return;
  RunDBStep([&] {
    if (IsClubView())
      return SetArchivClub(row, &quelle);
    SetArchivTeiln(row, &quelle);
    // The user's choice settles an ambiguous row as well: as Geaendert it no longer counts as one
    // with a message and can be ticked, compared and written.
    tvTeiln->SetValue(row, "Stand", int(TLaeuferPaar::Geaendert));
    tvTeiln->SetValue(row, "ArIdNr", quelle.Int("IdNr"));
    tvTeiln->SetValue(row, "ClubOK", IstGleicherClub(tvTeiln->Value(row, "ClubNr"), quelle.Value("ClubNr"), Clubs()));
  });
  UpdateStatistik();
}

void TZRArchivWKUpdateForm::LoescheZuordnung()
{
  const int row = ActiveView()->FocusedRow();
  if (row < 0)
    return Beep();
  if (IsClubView())
    return SetArchivClub(row, nullptr);
  RunDBStep([&] { SetArchivTeiln(row, nullptr); });
  // Without a partner the runner counts as Neu, so a tick that is still set hands him to
  // AktualisiereArchiv in that state.
  tvTeiln->SetValue(row, "Stand", int(TLaeuferPaar::Neu));
  tvTeiln->SetValue(row, "ArIdNr", 0);
  UpdateStatistik();
}

// --- choosing and writing

void TZRArchivWKUpdateForm::SchnellAuswahl()
{
  const TWaitCursor waiting;
  // Alle makes both true, Keine neither, Nur Aenderungen only geaenderte and Nur Neue only neue.
  // Rows with a message fit neither test below, so even Alle leaves them unticked.
  const bool neue = !rb_SelectNone->isChecked() && !rb_SelectUpdates->isChecked(),
             geaenderte = !rb_SelectNone->isChecked() && !rb_SelectNew->isChecked();
  {
    const TGridUpdate update(tvTeiln);
    for (int row = 0; row < tvTeiln->RowCount(); ++row) {
      const TLaeuferPaar::TStand stand = Paar(row).Stand;
      tvTeiln->SetValue(row, "DoUpdate",
                        (stand == TLaeuferPaar::Neu && neue) || (stand == TLaeuferPaar::Geaendert && geaenderte));
    }
  }
  UpdateStatistik();
}

void TZRArchivWKUpdateForm::UpdateStatistik()
{
  // The first four counts have fixed places; from 4 on, spalten has to keep the order of the
  // captions in Zahlen. Chip is i = 0 and lands in 4, Adresse is i = 6 and lands in 10.
  QList<int> anzahl(Zahlen.size());
  const QStringList spalten{"Chip", "IOFIdNr", "Name", "Jgg", "Geschlecht", "Club", "Adresse"};
  for (int row = 0; row < tvTeiln->RowCount(); ++row) {
    const TLaeuferPaar paar = Paar(row);
    const auto wert = [&](const QString &spalte) { return tvTeiln->Value(row, spalte); };
    ++anzahl[0];
    anzahl[1] += wert("DoUpdate").toBool();
    anzahl[2] += paar.Stand == TLaeuferPaar::Neu;
    anzahl[3] += !StandText(paar.Stand).isEmpty();
    // Only paired rows are compared, so a new runner adds nothing to the differences. The two name
    // columns count as one: a runner whose first and last name both differ adds 1.
    for (int i = 0; i < spalten.size() && paar.Stand == TLaeuferPaar::Geaendert; ++i)
      anzahl[4 + i] += spalten[i] == "Club"   ? !paar.ClubOK
                       : spalten[i] == "Name" ? IstAnders(wert, "Name") || IstAnders(wert, "Vorname")
                                              : IstAnders(wert, spalten[i]);
  }
  for (int i = 0; i < Zahlen.size(); ++i)
    FZahlen[i]->setText(MLTranslate(Zahlen[i]) + ": " + QString::number(anzahl[i]));
}

void TZRArchivWKUpdateForm::UpdateArchiv()
{
  QList<TLaeuferPaar> paare;
  for (int row = 0; row < tvTeiln->RowCount(); ++row)
    if (tvTeiln->Value(row, "DoUpdate").toBool())
      paare += Paar(row);
  int spalten = 0;
  for (const auto &[feld, spalte] : FSpalten)
    spalten |= feld->isChecked() ? spalte : 0;
  {
    const TWaitCursor waiting;
    RunDBStep([&] { AktualisiereArchiv(ArchivPanel->Daten(), paare, Clubs(), spalten); });
  }
  // The panel is refreshed and the runners compared again, now against the updated archive. The
  // rebuilt rows start without ticks, so a second press writes nobody until the user chooses
  // again.
  ArchivPanel->Refresh();
  MatchTeilnehmer();
  UpdateStatistik();
}
