/*
 * Edits the courses of one stage and, in a second view, the controls they are made of. The control
 * list of a course is not bound to a column: PostenOf reads it from the stored records, or takes
 * aktPostenListe once the course is new or its list was changed. EditPosten fills that list and
 * opens the dialog, and a CourseChanged message then puts the record in edit. EingabePruefen
 * checks the input, and WriteWithPost repeats what another computer can upset before it writes.
 * The hooks for new, checked, saved and deleted records serve both views and branch on IsBahnView.
 */
#include "courses/windows/ZRBahnBahnenForm.h"

#include "courses/Bahnen.h"
#include "courses/windows/OLBahnPostenForm.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/PostenHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/grid/GridPick.h"
#include "scoring/BahnPosten.h"
#include "scoring/ChipSatz.h"

static const TFormRegistration<TZRBahnBahnenForm> Registration;

namespace {
// FirstCodeNr only matters when a number is proposed for a new control. PruefePosten accepts 1 to
// MaxCodeNr, so 5 can still be typed by hand.
constexpr int FirstCodeNr = 31, MaxCodeNr = 9999;

// A cell without a value of its own: the editor shows the text of the column, and the button for the dialog.
class TPostenEditor : public TGridTextEditor
{
public:
  // The value passed in is ignored because the column is unbound. FocusedText must be set before
  // the editor asks for its text, as calling an empty std::function throws.
  QString EditText(const QVariant &) const override { return FocusedText(); }
  std::function<QString()> FocusedText;
};

// The choices depend on the kind of event at the moment the view is built.
TGridEditorFactory CodeCheckCell()
{
  QList<TGridItem> items;
  for (const TCodeCheckTyp &typ : CodeCheckTypen(WKDaten->WKArt == 2))
    items += TGridItem{typ.Typ, typ.Text};
  return GridList(items);
}

// The number that the stored record gives up with its edit.
std::optional<int> AufgegebeneNr(const TTable &table, const char *field)
{
  // A new record gives up no number, nor does an edit that leaves it alone: stored 12 and typed 15
  // answers 12, stored 12 and typed 12 answers nothing.
  if (table.State() != TTableState::Edit || table.OldValue(field).toInt() == table.Int(field))
    return {};
  return table.OldValue(field).toInt();
}
} // namespace

// --- the window

void TZRBahnBahnenForm::BuildCommands(TBuild &menu)
{
  menu.Item(VN(miBahnDuplizieren), "Duplizieren", "Bahn duplizieren", "",
            [this] { RunBahnCommand([this](int bahnNr) { return DupliziereBahn(bahnNr, FormEtappe); }); });
}

void TZRBahnBahnenForm::BuildViews()
{
  setWindowTitle("Bahnen");
  resize(1000, 560);
  HelpContext = 3020;
  GridLayouts.NewGridRelDate = "20190101";
  miFormate->hide();
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(RefBahnenDB, Tabelle::Bahnen);
  UseTable(ChipDB, Tabelle::Chip);
  UseTable(PosbesDB, Tabelle::PosBes);
  // Same table as RefBahnenDB. WorkDB carries the row in edit, while RefBahnenDB reads and writes
  // the control lists without moving the grid.
  UseTable(WorkDB, Tabelle::Bahnen);
  BuildBahnView();
  BuildPostenView();
}

void TZRBahnBahnenForm::BuildBahnView()
{
  const auto postenCell = GridCell<TPostenEditor>([this](TPostenEditor &editor) {
    editor.ReadOnly = true;
    editor.FocusedText = [this] { return PostenListeToText(aktPosten()); };
    editor.OnButtonClick = [this] { EditPosten(); };
  });
  const QList<TGridItem> markierungen{{0, "durchgehend"}, {1, "auffangend"}, {2, "keine"}, {3, "Kartenwechsel"}};
  tvWorkGridDB = AddView({
      .Name = "tvWorkGridDB",
      .Caption = "Bahnen",
      .Table = &WorkDB,
      .Columns =
          {
              {"BahnNr", "Nr", 50, GridInteger(4), coKeep, 1},
              {"Bez", "Bezeichnung", 170, {}, coKeep},
              {"BahnKm", "Laenge", 70, GridFloat(3, 9)},
              {"BahnHm", "Steigung", 70, GridInteger(4)},
              {"StartCodeNr", "Start", 50, GridInteger(1), coHidden},
              {"ZielStr", "Zieleinlauf (m)", 100, {}, coHidden},
              {"ZielTyp", "Markierung", 110, GridList(markierungen), coHidden},
              {"Posten", "Postens", 400, postenCell, coUnbound | coKeep | coNoSort},
              {"CodeCheckTyp", "Code-Kontrolle", 130, CodeCheckCell()},
              {"PNrEnde1", "Teiler", 55, GridInteger(3)},
          },
      .NoDataText = "Keine Bahnen gefunden",
      .DeleteConfirm = "Bahn wirklich loeschen?",
  });
  // Works from the record of the row being drawn, so the row in edit shows its unsaved list and
  // the others their stored one.
  tvWorkGridDB->Column("Posten")->OnGetText = [this](const TGridRecord &bahn) {
    return PostenListeToText(PostenOf(bahn));
  };
}

void TZRBahnBahnenForm::BuildPostenView()
{
  const QList<TGridItem> typen{{0, "Posten"}, {1, "Start"}, {2, "Pflichtstrecke"}};
  TGridColumns columns{
      {"CodeNr", "Nr", 60, {}, coKeep, 1},
      {"PTyp", "Typ", 110, GridList(typen), coHidden},
      {"PBes", "Beschreibung", 240, {}, coKeep},
  };
  // Adds six read-only columns, IOFSymC to IOFSymH, each headed by its letter.
  for (char symbol = 'C'; symbol <= 'H'; ++symbol)
    columns += TGridColumnDef{QString("IOFSym") + symbol, QChar(symbol), 30, {}, coHidden | coReadOnly};
  tvPosten = AddView({
      .Name = "tvPosten",
      .Caption = "Postens",
      .Table = &PosbesDB,
      .Columns = columns,
      .NoDataText = "Keine Posten gefunden",
      .DeleteConfirm = "Posten wirklich loeschen?",
      .HelpContext = 3010,
  });
}

void TZRBahnBahnenForm::OpenDatabase()
{
  // A course can have further records for its controls. Only the one with TbNr 1 is shown, so
  // DoNewRecord must set that value or the new row would fall out of the filter.
  WorkDB.SetFilter("TbNr=1");
  WorkDB.SetFiltered(true);
  TBaseWorkForm::OpenDatabase();
  // Taken when the tables are opened, not again at each save.
  ChipsDa = ChipDB.RecordCount() > 0;
}

void TZRBahnBahnenForm::ShowCodeCheckColumns()
{
  for (const char *name : {"CodeCheckTyp", "PNrEnde1"})
    tvWorkGridDB->Column(name)->SetVisible(!WKDaten->NoCodeChecking);
}

void TZRBahnBahnenForm::RestoreOrgLayout()
{
  TBaseWorkForm::RestoreOrgLayout();
  // The restored layout knows nothing of the event's setting for code checking, so it is applied
  // again. Only the course view has these two columns.
  if (IsBahnView())
    ShowCodeCheckColumns();
}

void TZRBahnBahnenForm::UpdateMenuExtra()
{
  // The command works on stored records, so it is off while there are unsaved changes.
  miBahnDuplizieren->setEnabled(!FGeaendert);
  miBahnDuplizieren->setVisible(IsBahnView());
}

void TZRBahnBahnenForm::RunBahnCommand(const std::function<int(int)> &command)
{
  if (tvWorkGridDB->FocusedRow() < 0)
    return MeldungDlg(this, "Keine Bahnen gefunden", "Legen Sie zuerst mit 'Neu' eine Bahn an.");
  tvWorkGridDB->CancelCell();
  RunDBStep(
      [&] {
        // The order matters: the command writes its records, Refresh brings them into WorkDB, and
        // only then can Locate find the number it answered.
        const int bahnNr = command(WorkDB.Int("BahnNr"));
        WorkDB.Refresh();
        WorkDB.Locate("BahnNr", bahnNr);
      },
      WorkDB.TableName());
}

// --- the controls of a course

QList<int> TZRBahnBahnenForm::PostenOf(const TGridRecord &bahn)
{
  if (!RefBahnenDB.Active())
    return {};
  // A row that is not in edit takes its stored list. A new row is let through without comparing
  // ids.
  if (!WorkDB.IsEditing() || (!bahn.IsNew() && bahn.Id() != WorkDB.RowId()))
    return TChipSatz::ReadZRBahnPostenFromDB(bahn.Int("BahnNr"), RefBahnenDB);
  // The stored records keep the old number until the save. When course 12 is retyped as 15 and its
  // list is untouched, the list must still be read under 12.
  return PostenlisteEdited ? aktPostenListe
                           : TChipSatz::ReadZRBahnPostenFromDB(WorkDB.OldValue("BahnNr").toInt(), RefBahnenDB);
}

void TZRBahnBahnenForm::EditPosten()
{
  tvWorkGridDB->CancelCell();
  if (!FGeaendert)
    FormTables.Refresh();
  if (tvWorkGridDB->FocusedRow() < 0)
    return;
  // With an edited list pending this is the list itself, so a second visit to the dialog goes on
  // from the unsaved state.
  aktPostenListe = aktPosten();
  // The starting list survives a second visit to the dialog. With 31, 32 stored and 40 added on
  // the first visit, it stays 31, 32, so 40 still counts as new at the save. FGeaendert is asked
  // too because PostenlisteEdited stays true after a save until the next edit begins.
  if (!PostenlisteEdited || !FGeaendert)
    FBegonnen = aktPostenListe;
  RunDlg<TOLBahnPostenForm>(this, FormEtappe, aktPostenListe, WorkDB);
  FocusGrid();
}

void TZRBahnBahnenForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg != TFormMsg::CourseChanged)
    return TBaseWorkForm::HandleFormMessage(message);
  // Must come before the flag is set, since starting an edit runs WorkDBBeforeEdit, which resets
  // PostenlisteEdited to false.
  if (!WorkDB.IsEditing())
    WorkDB.Edit();
  PostenlisteEdited = true;
  SetBahnCodes(WorkDB, aktPostenListe);
}

// The course as it is stored now, when another computer has changed its controls since the dialog began with them.
QString TZRBahnBahnenForm::FremdesDaneben() const
{
  // An untouched list follows the stored one anyway, and a new course has no stored list to
  // compare with.
  if (!IsBahnView() || !PostenlisteEdited || WorkDB.State() != TTableState::Edit)
    return {};
  TTable bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[FormEtappe]);
  OpenDBTable(bahnen);
  const QList<int> posten = TChipSatz::ReadZRBahnPostenFromDB(WorkDB.OldValue("BahnNr").toInt(), bahnen);
  // The order of the controls counts: 31, 32 and 32, 31 are different courses. An empty text means
  // that nothing has changed.
  return posten == FBegonnen ? QString() : MLTranslate("Postens") + ": " + PostenListeToText(posten) + "\r\n";
}

// Nobody may have deleted a control since it was added here.
void TZRBahnBahnenForm::PruefeNeuePosten(const QList<int> &posten)
{
  TTable netz = WKDaten->CreateWKTable(Tabelle::PosBes[FormEtappe]);
  OpenDBTable(netz);
  // Only controls missing from the starting list are looked up, so an older gap in the net does
  // not block the save. The search ends at the first unknown number, which gives one message.
  for (const int codeNr : posten)
    if (!FBegonnen.contains(codeNr) && !netz.Locate("CodeNr", codeNr)) {
      AddSpaltenFehler(tvWorkGridDB->Column("Posten"),
                       MLTranslate("Code-Nr. unbekannt") + ": " + QString::number(codeNr));
      break;
    }
  AbortOnFehler();
}

// --- the life of a record

void TZRBahnBahnenForm::DoNewRecord()
{
  if (!IsBahnView()) {
    // The proposed number and text are set after the initialisation, so they replace whatever it
    // puts there.
    const int codeNr = GetNextIdNr(PosbesDB, "CodeNr", FirstCodeNr);
    WKDaten->InitPosbesRec(PosbesDB);
    PosbesDB.Set("CodeNr", codeNr);
    PosbesDB.Set("PBes", MLTranslate("Posten") + ' ' + QString::number(codeNr));
    return;
  }
  // Empty lists with the flag set make PostenOf use the list in memory, and each control added
  // later counts as new.
  aktPostenListe.clear();
  FBegonnen.clear();
  PostenlisteEdited = true;
  const int bahnNr = GetNextIdNr(WorkDB, "BahnNr");
  WKDaten->InitBAhnenRec(WorkDB);
  WorkDB.Set("BahnNr", bahnNr);
  WorkDB.Set("Bez", BahnName(bahnNr));
  WorkDB.Set("TbNr", 1);
  for (const char *field : {"ZielTyp", "ZielStr", "StartCodeNr"})
    WorkDB.Clear(field);
}

void TZRBahnBahnenForm::EingabePruefen()
{
  if (IsBahnView())
    PruefeBahn();
  else
    PruefePosten();
}

void TZRBahnBahnenForm::PruefeBahn()
{
  // Errors are collected and reported together by AbortOnFehler, so the uniqueness tests below run
  // only on filled fields.
  for (const char *name : {"BahnNr", "Bez", "BahnKm"})
    CheckSpalteEingabe(tvWorkGridDB->Column(name));
  AbortOnFehler();

  const bool isNew = WorkDB.State() == TTableState::Insert;
  const std::optional<int> altBahnNr = AufgegebeneNr(WorkDB, "BahnNr");
  if ((isNew || altBahnNr) && !IsFieldValueUnique(WorkDB, "BahnNr")) // else its further records have its number too
    AddSpaltenFehler(tvWorkGridDB->Column("BahnNr"), "Bahn-Nr. schon vorhanden");
  if (!IsFieldValueUnique(WorkDB, "Bez"))
    AddSpaltenFehler(tvWorkGridDB->Column("Bez"), "Bezeichnung schon vorhanden");
  AbortOnFehler();
  PruefeUmnummerieren();

  PruefeTeiler();
  // Reached only when the checks have passed; it informs and does not stop the save.
  if (ChipsDa && !isNew)
    MeldungDlg(this, "Warnung", ChipsEingelesenText());
}

void TZRBahnBahnenForm::PruefeTeiler()
{
  const int typ = WorkDB.Int("CodeCheckTyp");
  // Without a code check a leftover number would have no meaning, so it is emptied.
  if (typ == 0)
    WorkDB.Clear("PNrEnde1");
  if (!IsCodeCheckTypTeiler(typ))
    return;
  TGridColumn *teiler = tvWorkGridDB->Column("PNrEnde1");
  // The mixed types need the number. For the other splitting types it may stay empty and is then
  // not looked up.
  if (IsCodeCheckTypMix(typ))
    CheckSpalteEingabe(teiler);
  // Tested against the list in edit: with 31, 40, 55 the number 40 passes and 41 is refused.
  if (!WorkDB.IsNull("PNrEnde1") && !aktPosten().contains(WorkDB.Int("PNrEnde1")))
    AddSpaltenFehler(teiler, "Der Teiler-Posten muss in der Bahn enthalten sein.");
  AbortOnFehler();
  MeldungDlg(this, "Hinweis",
             IsCodeCheckTypMix(typ) ? "Bitte lesen Sie die Kontext-Hilfe zum Thema Mannschaft mit Aufteilposten."
                                    : "Bitte lesen Sie die Kontext-Hilfe zum Thema Gemischte Code-Kontrolle.");
}

void TZRBahnBahnenForm::PruefePosten()
{
  TGridColumn *nr = tvPosten->Column("CodeNr");
  CheckSpalteEingabe(nr);
  CheckSpalteEingabe(tvPosten->Column("PBes"));
  AbortOnFehler();
  // Uniqueness is asked only within the range, so 10000 brings one message and not two.
  if (!IsInRange(PosbesDB.Int("CodeNr"), 1, MaxCodeNr))
    AddSpaltenFehler(nr, GetRangeText(1, MaxCodeNr));
  else if (!IsFieldValueUnique(PosbesDB, "CodeNr"))
    AddSpaltenFehler(nr, "Code-Nr. schon vorhanden");
  AbortOnFehler();
  PruefeUmnummerieren();
}

// Another number is refused while the stored one is in use.
void TZRBahnBahnenForm::PruefeUmnummerieren()
{
  // Both tables are tested whichever view is active; a table that is not in edit gives up no
  // number and passes.
  if (const std::optional<int> alt = AufgegebeneNr(WorkDB, "BahnNr"); alt && !IsBahnFrei(*alt, FormEtappe))
    AddSpaltenFehler(tvWorkGridDB->Column("BahnNr"), "Bahn wird noch verwendet");
  if (const std::optional<int> alt = AufgegebeneNr(PosbesDB, "CodeNr"); alt && !IsCodeNrFrei(*alt, FormEtappe))
    AddSpaltenFehler(tvPosten->Column("CodeNr"), "Code-Nr. wird noch in einer Bahn verwendet");
  AbortOnFehler();
}

void TZRBahnBahnenForm::WriteWithPost()
{
  PruefeUmnummerieren(); // another computer may have used it since
  if (!IsBahnView()) {
    if (const std::optional<int> alt = AufgegebeneNr(PosbesDB, "CodeNr"))
      FolgeCodeNr(*alt, PosbesDB.Int("CodeNr"), FormEtappe);
    return;
  }
  // Runs on each way out, also when a check below aborts, so RefBahnenDB is not left in edit.
  const auto endEdit = qScopeGuard([this] { RefBahnenDB.Cancel(); });
  RefBahnenDB.Refresh();
  // Read after the refresh, so an untouched list includes changes from another computer, and
  // before the old number is written empty, which would take away its source.
  const QList<int> posten = aktPosten();
  if (PostenlisteEdited)
    PruefeNeuePosten(posten);
  // For a change from 12 to 15, course 12 gets an empty list here and 15 gets the full one below.
  if (const std::optional<int> altBahnNr = AufgegebeneNr(WorkDB, "BahnNr"))
    WriteBahnFortsetzung(*altBahnNr, RefBahnenDB, {});
  // The record and its continuation are written from the same list, so they cannot disagree.
  SetBahnCodes(WorkDB, posten);
  WriteBahnFortsetzung(WorkDB.Int("BahnNr"), RefBahnenDB, posten);
}

void TZRBahnBahnenForm::DoBeforeDelete()
{
  if (IsBahnView() && !IsBahnFrei(WorkDB.Int("BahnNr"), FormEtappe))
    FehlerDlgAbort(this, "Bahn wird noch verwendet");
  if (!IsBahnView() && !IsCodeNrFrei(PosbesDB.Int("CodeNr"), FormEtappe))
    FehlerDlgAbort(this, "Code-Nr. wird noch in einer Bahn verwendet");
}

void TZRBahnBahnenForm::WriteWithDelete()
{
  DoBeforeDelete(); // another computer may have used it since
  // The row being deleted is only the record with TbNr 1; the empty list deals with the further
  // records of the course.
  if (IsBahnView())
    WriteBahnFortsetzung(WorkDB.Int("BahnNr"), RefBahnenDB, {});
  else
    FolgeCodeNr(PosbesDB.Int("CodeNr"), {}, FormEtappe);
}
