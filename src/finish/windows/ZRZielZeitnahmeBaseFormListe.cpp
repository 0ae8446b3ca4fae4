// The list of times: what it shows, the numbers typed ahead, and corrections.
#include "finish/windows/ZRZielZeitnahmeBaseForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "finish/windows/StartNrListe.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/grid/GridPick.h"
#include "platform/windows/Feedback.h"

#include <QShortcut>

// --- the window

void TZRZielZeitnahmeBaseForm::BuildListe()
{
  constexpr int Computed = coReadOnly | coUnbound, Hidden = Computed | coHidden;
  // Only ZTyp and StartNr can be edited. This matters beyond the display: tvWorkGridDBEditKeyDown
  // sends a digit typed on a coReadOnly column to fld_StartNr, but leaves it to the cell
  // elsewhere. The unbound columns have no field of their own and get their text in SetTeilnTexte.
  tvWorkGridDB = AddView({
      .Name = "tvFinishLog",
      .Table = &WorkDB,
      .Columns =
          {
              {"IdNr", "Eingabereihenfolge", 120, {}, coReadOnly, 1},
              {"SentOK", "Gesendet", 60, {}, Computed},
              {"Zeit", "Zeit", 75, GridWKZeit(), coReadOnly},
              {"ZTyp", "Typ", 50, GridList({{int(opStart), "Start"}, {int(opFinish), "Ziel"}}), coKeep},
              {"StartNr", "Stnr", 50, GridInteger(), coKeep},
              {"CodeNr", "Code-Nr.", 80, {}, coReadOnly},
              {"Stempel", "Stempel", 75, {}, Computed},
              {"ChipNr", "Chipnr", 70, {}, coReadOnly},
              {"Name", "Name", 150, {}, Computed},
              {"Start", "Start", 75, {}, Computed},
              {"Ziel", "Ziel", 75, {}, Computed},
              {"FCode", "Fehlertext", 170, GridText(), coReadOnly},
              {"XStartNr", "XStNr", 60, {}, Hidden},
              {"Club", "Verein", 150, {}, Hidden},
              {"Kat", "Kategorie", 80, {}, Hidden},
              {"Num1", "Num1", 60, {}, Hidden},
              {"Num2", "Num2", 60, {}, Hidden},
              {"Num3", "Num3", 60, {}, Hidden},
              {"Text1", "Text1", 80, {}, Hidden},
              {"Text2", "Text2", 80, {}, Hidden},
              {"Text3", "Text3", 80, {}, Hidden},
          },
      .NoDataText = "Keine Zeiten aufgezeichnet",
  });
  tvWorkGridDB->SetAppending(false);
  tvWorkGridDB->OnDrawCell = [this](TGridCellLook &cell) { DrawCell(cell); };
  SetTeilnTexte();
}

void TZRZielZeitnahmeBaseForm::SetTeilnTexte()
{
  // Puts TeilnDB on the runner of the drawn row before text() runs, so the lambdas below may
  // simply read its current record. The text stays empty while the log or the table is closed and
  // for a row without a known runner. Drawing therefore moves TeilnDB; code that needs a certain
  // runner must locate him itself.
  const auto show = [this](const char *column, std::function<QString()> text) {
    tvWorkGridDB->Column(column)->OnGetText = [=, this](const TGridRecord &record) {
      return FLog && TeilnDB.Active() && FLog->LocateTeiln(record, TeilnDB) ? text() : QString();
    };
  };
  // Reads format and zero time at each call, so a changed setting shows at the next drawing
  // without building the columns again.
  const auto zeitText = [this](int zeit) {
    return TWKZeit(zeit, fld_ZeitFormat->WKZeitFormat(), Nullzeit(), fld_ZeitAbs->WKZeitAbs()).RptText();
  };
  show("Name",
       [this] { return GetLayoutName(TeilnDB.Str("Name"), TeilnDB.Str("Vorname"), fld_NameLayout->currentIndex()); });
  // zeitText is captured by copy because the grid calls this long after SetTeilnTexte has
  // returned.
  show("Start", [=, this] { return zeitText(ZeitFeld(TeilnDB, Feld::Start[FormEtappe])); });
  show("Ziel", [=, this] { return zeitText(ZeitFeld(TeilnDB, Feld::Ziel[FormEtappe])); });
  show("XStartNr", [this] { return GetNLStartNrStr(TeilnDB, FormEtappe); });
  show("Club", [this] { return GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true); });
  show("Kat", [this] { return GetKatKurzStr(TeilnDB.Value("KatNr"), KatDB); });
  for (const char *field : {"Num1", "Num2", "Num3", "Text1", "Text2", "Text3"})
    show(field, [this, field] { return TeilnDB.Str(field); });
  tvWorkGridDB->Column("Stempel")->OnGetText = [=, this](const TGridRecord &record) {
    return FLog ? zeitText(FLog->Stempelzeit(record.Value("ChipStempelTag"), record.Value("ChipStempel"))) : QString();
  };
  tvWorkGridDB->Column("FCode")->OnGetText = [](const TGridRecord &record) {
    return TOLWKDaten::GetZeitnahmeFehlerText(record.Int("FCode"));
  };
  tvWorkGridDB->Column("SentOK")->OnGetText = [this](const TGridRecord &record) {
    // ChipCnt holds flag bits here, and & binds tighter than ||. With no host and no zrGesendet
    // the cell stays empty. With a host, a record that can be sent shows "Nein" until the flag is
    // set. A record once sent keeps its "OK" when the host is removed.
    const bool isUsed = !Sendung.Host().isEmpty() || record.Int("ChipCnt") & zrGesendet;
    if (!isUsed || !FLog || !TeilnDB.Active() || !FLog->IsSendbar(record, TeilnDB))
      return QString();
    return MLTranslate(record.Int("ChipCnt") & zrGesendet ? "OK" : "Nein");
  };
}

void TZRZielZeitnahmeBaseForm::DrawCell(TGridCellLook &cell)
{
  const QColor sent = 0xDDFFDD;
  const QString column = cell.Column.Name();
  const bool isStart = cell.Record.Int("ZTyp") == opStart;
  // An error wins over the type: a faulty start time is red, not green.
  if (cell.Record.Int("FCode") > 0)
    cell.TextColor = Qt::red;
  else if (isStart)
    cell.TextColor = Qt::darkGreen;
  // A selected cell still gets the text colour above, but keeps the fill of the selection.
  if (!FLog || !TeilnDB.Active() || cell.Selected)
    return;
  // A start record marks Zeit and Start, a finish record Zeit and Ziel, so the fill stands beside
  // the time that it is compared with. LocateTeiln has to come first, since HatZeit looks at the
  // record that TeilnDB stands on.
  if (column == "Zeit" || column == (isStart ? "Start" : "Ziel")) {
    if (FLog->LocateTeiln(cell.Record, TeilnDB) && !FLog->HatZeit(cell.Record, TeilnDB))
      cell.Fill = TGridView::Style().ErrorFill;
  } else if (column == "SentOK" && !cell.Text.isEmpty()) {
    cell.Fill = cell.Record.Int("ChipCnt") & zrGesendet ? sent : TGridView::Style().ErrorFill;
  }
}

void TZRZielZeitnahmeBaseForm::BuildEingabe()
{
  TBuild bottom = TBuild(BottomPanel).Column();
  TBuild eingabe = bottom.Row();
  EingabeZeile = eingabe.Container();
  // Nine digits give at most 999999999, which fits into an int, so the toInt() calls on this field
  // cannot overflow.
  eingabe.Add(VN(fld_StartNr), "Startnummer", "Startnummer in Liste <Eingabe>\\\\nStartnummer mit Zeit <Tab>")
      ->SetMaxLength(9);
  eingabe.Add(VN(fld_Manuellzeit), "Zeit")->SetMaxLength(11);
  eingabe.Add<TVNButton>("btn_Manuellzeit", "Zeit speichern", "Zeit links manuell einfuegen",
                         &TZRZielZeitnahmeBaseForm::btn_ManuellzeitClick);
  eingabe.Stretch();
  for (QWidget *field : std::initializer_list<QWidget *>{fld_StartNr, fld_Manuellzeit})
    field->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
  // Enter has two meanings: without a time the number joins the list for later times, with a time
  // both are stored together as one record.
  Connect(fld_StartNr, &QLineEdit::returnPressed, this,
          [this] { fld_Manuellzeit->IsNull() ? AddStartNr() : btn_ManuellzeitClick(); });
  Connect(fld_Manuellzeit, &QLineEdit::returnPressed, this, &TZRZielZeitnahmeBaseForm::btn_ManuellzeitClick);

  struct TKorrektur {
    const char *Name;
    MLText Caption, Hint;
    QKeySequence Key;
    std::function<void()> Run;
  };
  // Button and shortcut of a correction share one Run. The lambdas capture only this, so they
  // don't depend on the array, which ends with this function. Sending again changes nothing in the
  // log: it hands Korrigieren a TZeitFolge that names the focused record as assigned, and Senden
  // does the rest.
  const TKorrektur korrekturen[] = {
      {"btn_ZeitUp", "Nach oben", "Teilnehmer der vorherigen Zeit zuordnen", Qt::CTRL | Qt::Key_Up,
       [this] { Verschieben(-1); }},
      {"btn_ZeitDown", "Nach unten", "Teilnehmer der naechsten Zeit zuordnen", Qt::CTRL | Qt::Key_Down,
       [this] { Verschieben(1); }},
      {"btn_ZeitUpTausch", "Tausch oben", "Zeit mit vorherigem Teilnehmer tauschen", Qt::CTRL | Qt::SHIFT | Qt::Key_Up,
       [this] { Tauschen(-1); }},
      {"btn_ZeitDownTausch", "Tausch unten", "Zeit mit naechstem Teilnehmer tauschen",
       Qt::CTRL | Qt::SHIFT | Qt::Key_Down, [this] { Tauschen(1); }},
      {"btn_CancelTime", "Loesen", "Zuordnung der Zeit loeschen", Qt::CTRL | Qt::Key_Backspace,
       [this] { Korrigieren([this](int idNr) { return FLog->Loesen(idNr); }); }},
      {"btn_InsertTime", "Duplizieren", "Zeit duplizieren", Qt::CTRL | Qt::Key_D,
       [this] {
         if (tvWorkGridDB->FocusedRow() < 0 || ZeitFeld(WorkDB, "Zeit") >= KeineZeit)
           return Beep();
         // Copies time and type but not the runner, so the new record takes the first number typed
         // ahead, if there is one.
         NeueZeit({.Zeit = WorkDB.Int("Zeit"), .ZTyp = WorkDB.Int("ZTyp"), .Flags = zrGetippt});
       }},
      {"btn_DeleteTime", "LoeschenDel", "Zeit loeschen", Qt::CTRL | Qt::Key_Delete, [this] { Loeschen(); }},
      {"btn_ResendTime",
       "Senden",
       "Markierte Zeit erneut senden",
       {},
       [this] { Korrigieren([](int idNr) { return TZeitFolge{.IdNr = idNr, .Zugeordnet = {idNr}}; }); }},
      {"btn_First", "Anfang", "Zum ersten Eintrag", Qt::CTRL | Qt::Key_Home, [this] { tvWorkGridDB->FocusRow(0); }},
      {"btn_Last", "Ende", "Zum letzten Eintrag", Qt::CTRL | Qt::Key_End,
       [this] { tvWorkGridDB->FocusRow(tvWorkGridDB->RowCount() - 1); }},
  };
  TBuild row = bottom.Row();
  for (const TKorrektur &korrektur : korrekturen) {
    auto *button = row.Add<TVNButton>(korrektur.Name, korrektur.Caption, korrektur.Hint, korrektur.Run);
    button->setFocusPolicy(Qt::NoFocus); // the row stays, whatever arrives until the mouse is released
    // Not the button's own shortcut, which clicks a tenth of a second later, perhaps on the next time.
    if (!korrektur.Key.isEmpty())
      Connect(new QShortcut(korrektur.Key, this), &QShortcut::activated, button, &QAbstractButton::click);
    FKorrekturen += button;
  }
  row.Stretch();
  BottomPanel->show();

  TBuild right = TBuild(WorkPanel->parentWidget()).Panel(VN(spStartNr), "Startnummern");
  right.Add(VN(fld_AssignStartnr), "",
            "Startnummern fuer die naechsten Zeiten\\\\nStartnummern verschieben mit Drag+Drop\\\\n"
            "Startnummer loeschen <Rechtsklick>");
  right.Add<TVNButton>("btn_ClearAssignStartNr", "Liste leeren", "Gesamte Liste loeschen",
                       [this] { fld_AssignStartnr->Clear(); });
  spStartNr->SetPlacement(TVNSlidePanel::Right);
  spStartNr->SetSizeLimits(110);
  spStartNr->SetOpenedSize(130);
  // Both conditions are tested at each call, so the end of a drag does not lift the pause while
  // btn_StartCS is shown.
  fld_AssignStartnr->OnDrag = [this] { Pause(!btn_StartCS->isHidden() || fld_AssignStartnr->IsDragging()); };
}

// --- typed ahead

void TZRZielZeitnahmeBaseForm::FocusStartNr()
{
  fld_StartNr->setFocus();
  // With all selected, the next digit replaces the old number. BeginStartNr depends on this.
  fld_StartNr->selectAll();
}

// He may have entered at another computer just now.
bool TZRZielZeitnahmeBaseForm::LocateStartNr(int startNr)
{
  // The loaded records are tried first, and the table is read again only for a number that is
  // missing there. On success TeilnDB stands on the runner.
  if (TeilnDB.Locate("StartNr", startNr))
    return true;
  try {
    TeilnDB.Refresh();
  } catch (const EDatabaseError &) { // the event is out of reach
  }
  // After a failed refresh this searches what is already loaded, so the number counts as unknown
  // instead of ending in a database error.
  return TeilnDB.Locate("StartNr", startNr);
}

void TZRZielZeitnahmeBaseForm::AddStartNr()
{
  ClearFehler();
  if (fld_StartNr->IsNull())
    return Beep();
  const int startNr = fld_StartNr->Value().toInt();
  TTable &log = FLog->Log();
  if (!LocateStartNr(startNr))
    AddFeldFehler(fld_StartNr, "Startnummer unbekannt");
  else if (fld_AssignStartnr->Contains(startNr))
    AddFeldFehler(fld_StartNr, "Diese Startnummer steht schon in der Liste!");
  FocusStartNr(); // the next one replaces a wrong one
  AbortOnFehler();
  // Looks for a time of the chosen type only: number 17 with a start time gives no warning while
  // finish times are taken. Locate must succeed first, because ZeitFeld reads the record it found.
  // An existing time is no error; the number is added all the same, marked in the list.
  const bool hatZeit = log.Locate("StartNr;ZTyp", QVariantList{startNr, ZTyp()}) && ZeitFeld(log, "Zeit") < KeineZeit;
  if (hatZeit)
    Beep(TBeep::Warning);
  spStartNr->SetOpened(true);
  fld_AssignStartnr->Add(startNr, hatZeit);
  fld_StartNr->SetValue(QVariant());
}

void TZRZielZeitnahmeBaseForm::btn_ManuellzeitClick()
{
  ClearFehler();
  // Input that is no time ends here with both fields as typed.
  if (!fld_Manuellzeit->CheckInput())
    return;
  CheckFeldEingabe(fld_Manuellzeit);
  AbortOnFehler();
  const int zeit = fld_Manuellzeit->Wert();
  TNeueZeit neu{.Zeit = zeit, .ZTyp = ZTyp(), .Flags = zrGetippt};
  // Without a number StartNr stays unset, and NeueZeit takes the first one of the list.
  if (!fld_StartNr->IsNull())
    neu.StartNr = fld_StartNr->Value().toInt(); // wherever he stands in the list
  NeueZeit(neu);
  // Cleared only after NeueZeit has returned: if it throws, time and number are still there for
  // another try. The time has to go too, or Enter after the next number would store a time instead
  // of adding to the list.
  fld_Manuellzeit->SetWert(KeineZeit);
  fld_StartNr->SetValue(QVariant());
  FocusStartNr();
}

// --- corrections

void TZRZielZeitnahmeBaseForm::Korrigieren(const std::function<TZeitFolge(int idNr)> &schritt)
{
  if (tvWorkGridDB->FocusedRow() < 0)
    return Beep();
  RunDBStep([&] {
    // A step answers with IdNr 0 when the focused record does not suit it; then there is a beep
    // and nothing is sent. Otherwise the focus follows the IdNr returned, which need not be the
    // record it started from.
    const TZeitFolge folge = schritt(WorkDB.Int("IdNr"));
    if (folge.IdNr == 0)
      return Beep();
    FocusZeit(folge.IdNr);
    Senden(folge);
  });
  // Zeit is read-only, which is what makes tvWorkGridDBEditKeyDown pass a digit on to
  // BeginStartNr.
  tvWorkGridDB->FocusColumn("Zeit"); // a number typed now is the next one, not another one for this time
  tvWorkGridDB->setFocus();
}

// From the list back to the numbers: by typing the next one, with Escape, or when a number was put right.
bool TZRZielZeitnahmeBaseForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  // Taken before the base class handles the key, since that may end the change. Only a change that
  // ended with this key moves the focus to the number field.
  const bool wasGeaendert = FGeaendert;
  if (TBaseWorkForm::tvWorkGridDBEditKeyDown(key)) {
    if (wasGeaendert && !FGeaendert)
      FocusStartNr();
    return true;
  }
  const TGridColumn *column = tvWorkGridDB->FocusedColumn();
  // While a cell is edited or a change is open, digits and Escape belong to the record.
  if (FGeaendert || tvWorkGridDB->CellEdit())
    return false;
  if (key.key() == Qt::Key_Escape) {
    FocusStartNr();
    return true;
  }
  return column && column->HasOption(coReadOnly) && BeginStartNr(key);
}

bool TZRZielZeitnahmeBaseForm::BeginStartNr(const QKeyEvent &key)
{
  const QString text = key.text();
  // Keys such as arrows and function keys have no text, and fail here like letters do.
  if (text.size() != 1 || !text[0].isDigit())
    return false;
  FocusStartNr();
  // insert() replaces the selection made by FocusStartNr: with 12 in the field, the key 7 gives 7,
  // not 127.
  fld_StartNr->insert(text);
  return true;
}

// What no control takes, as behind a click on a button.
void TZRZielZeitnahmeBaseForm::keyPressEvent(QKeyEvent *event)
{
  if (FGeaendert || !BeginStartNr(*event))
    TBaseWorkForm::keyPressEvent(event);
}

// The next row in the order of the times, whichever way they are sorted.
int TZRZielZeitnahmeBaseForm::ZielZeile(int schritt, const std::function<bool(const TGridRecord &record)> &passt)
{
  // Null when the list is not sorted at all, which is refused like a sort by another column,
  // because "previous" and "next" would have no meaning in time.
  const TGridColumn *sorted = tvWorkGridDB->SortedColumns().value(0);
  if (!sorted || (sorted->Name() != "IdNr" && sorted->Name() != "Zeit")) {
    Beep();
    FehlerDlgAbort(this, "Fuer diese Funktion muessen die Zeiten in der Eingabereihenfolge oder nach Uhrzeit sortiert "
                         "sein.");
  }
  // schritt counts in time, step in rows. Sorted descending as 10:05, 10:03, 10:01 with the focus
  // on 10:03, schritt -1 becomes step 1 and reaches 10:01, the earlier time.
  const int zTyp = WorkDB.Int("ZTyp"), step = sorted->Sort() == TGridSort::Descending ? -schritt : schritt;
  // Passes over records of the other type and those that passt refuses, up to the edge of the
  // list.
  for (int row = tvWorkGridDB->FocusedRow() + step; row >= 0 && row < tvWorkGridDB->RowCount(); row += step)
    if (const TGridRecord record = tvWorkGridDB->Record(row); record.Int("ZTyp") == zTyp && passt(record))
      return tvWorkGridDB->Value(row, "IdNr").toInt();
  Beep();
  // Leaves by an exception, so the calling step changes nothing and no value has to be returned.
  Abort();
}

void TZRZielZeitnahmeBaseForm::Verschieben(int schritt)
{
  Korrigieren([&](int idNr) {
    if (!HatPerson(tvWorkGridDB->Record(tvWorkGridDB->FocusedRow())))
      return TZeitFolge();
    // Looks for the nearest record without a person, so nobody is displaced. With 17 in row 5, 18
    // in row 4 and row 3 free, moving up in ascending order puts 17 into row 3, past 18.
    return FLog->Verschieben(idNr, ZielZeile(schritt, [](const TGridRecord &record) { return !HatPerson(record); }));
  });
}

void TZRZielZeitnahmeBaseForm::Tauschen(int schritt)
{
  Korrigieren([&](int idNr) {
    if (!HatPerson(tvWorkGridDB->Record(tvWorkGridDB->FocusedRow())) || ZeitFeld(WorkDB, "Zeit") >= KeineZeit)
      return TZeitFolge();
    // Unlike in Verschieben the other record may have a person or none; it only needs a time. A
    // null Zeit is sorted out before Int() reads it.
    return FLog->Tauschen(idNr, ZielZeile(schritt, [](const TGridRecord &record) {
                            return !record.Value("Zeit").isNull() && record.Int("Zeit") < KeineZeit;
                          }));
  });
}

void TZRZielZeitnahmeBaseForm::Loeschen()
{
  const int row = tvWorkGridDB->FocusedRow();
  // A record with both person and time is refused; its assignment must be removed first. One with
  // only a time or only a person can be deleted.
  if (row < 0 || (HatPerson(tvWorkGridDB->Record(row)) && ZeitFeld(WorkDB, "Zeit") < KeineZeit))
    return Beep();
  // Read before the question: times go on arriving while it is open and may move the focus, but
  // the record he was asked about must be the one deleted.
  const int idNr = WorkDB.Int("IdNr");
  if (!FrageNeinDlg(this, FormCaption, "Wollen Sie wirklich diese Zeit loeschen?"))
    return;
  RunDBStep([&] { FLog->Loeschen(idNr); });
  tvWorkGridDB->setFocus();
}

// The rules change the record, and what was typed stays when they cannot.
void TZRZielZeitnahmeBaseForm::DoPost()
{
  // Brings the text of an open cell into WorkDB, so that the values read next include it.
  tvWorkGridDB->StoreCell();
  // These have to be read before Cancel, which throws the typed values away.
  const int idNr = WorkDB.Int("IdNr"), zTyp = WorkDB.Int("ZTyp");
  const QVariant startNr = WorkDB.Value("StartNr");
  RunDBStep([&] {
    // Aendern writes the change by its own rules, and the edit in WorkDB is then dropped rather
    // than posted as well. If Aendern throws, Cancel is not reached.
    const TZeitFolge folge = FLog->Aendern(idNr, startNr, zTyp);
    WorkDB.Cancel();
    Senden(folge);
  });
}
