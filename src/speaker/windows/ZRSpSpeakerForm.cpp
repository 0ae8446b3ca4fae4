/*
 * Shows one class as a live grid and lets the speaker correct its split times. Laden reads
 * everything anew and builds the rows; Schritt refreshes Tafel and then writes the values into the
 * existing rows, or refills the grid if the entries differ. Grid rows and Tafel->Zeilen are in
 * different orders, so both are tied together by IdNr through FIndexOf, which has to be filled
 * before ShowZeilen or ZeileOf is used. Texts and colours come from Tafel while painting, the
 * cells hold the values to sort by. A correction is a mode: BeginKorrektur starts it, CellClicked
 * uses the next click, EndKorrektur leaves it.
 */
#include "speaker/windows/ZRSpSpeakerForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/controls/VNMemoEdit.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/windows/Feedback.h"
#include "speaker/StempelAblage.h"

#include <QKeyEvent>
#include <QLayout>

static const TFormRegistration<TZRSpSpeakerForm> Registration;

// --- controls

void TZRSpSpeakerForm::BuildCommands(TBuild &menu)
{
  TLiveForm::BuildCommands(menu);
  menu.Item(VN(miDeletePunch), "Loeschen", "Unplausible Zwischenzeit loeschen", "",
            [this] { BeginKorrektur(Loeschen); });
  menu.Item(VN(miMovePunch), "Verschieben_Time", "Falsch zugeordnete Zwischenzeit nach hinten schieben", "",
            [this] { BeginKorrektur(Verschieben); });
}

void TZRSpSpeakerForm::BuildIntervalle(TBuild &panel)
{
  TBuild intervalle = panel.Panel("gb_Intervalle", "Aktualisierungs-Intervalle");
  // Durations are in hundredths of a second: 300 is 3 s for the finish and 900 is 9 s for the
  // split times, so by default the controls are read with every third pass.
  fld_ZielIntervall = AddDauer(intervalle, "fld_ZielIntervall", "Zielzeiten", "Format: SS:MM:SS", "FinishInt", 300);
  fld_ZwiIntervall = AddDauer(intervalle, "fld_ZwiIntervall", "Zwischenzeiten", "Format: SS:MM:SS", "PunchInt", 900);
  panel.Add(VN(fld_ShowSpMemo), "Biografien anzeigen", "", &TZRSpSpeakerForm::ShowBiografie);
  Optionen.Add(fld_ShowSpMemo, {}, "ShowBio", false);
}

void TZRSpSpeakerForm::BuildLive()
{
  setWindowTitle("Speaker Unterstuetzung");
  resize(1300, 680);
  HelpContext = 6010;
  // Tafel has to exist before the columns get their handlers and before any class is loaded, since
  // all of these reach into it.
  Tafel.emplace(*Live);
  // The order of the first five columns, followed by those of PersonSpalten, is the order in which
  // FuelleZeilen appends its values. Whoever inserts a column here must change the list there too.
  TGridColumns columns{{"IdNr", "", 60, {}, coHidden | coNotOffered},
                       {"Sel", "X", 30, GridCheck(), coKeep},
                       {"Pl", "Platz", 50, GridInteger(), coReadOnly | coKeep},
                       {"Zeit", "Zeit", 80, GridWKZeit(), coReadOnly | coKeep, 1},
                       {"Diff", "Time_Behind", 75, GridWKZeit(), coReadOnly}};
  for (TGridColumnDef spalte : PersonSpalten()) {
    spalte.Options |= coReadOnly | (spalte.Name == "Kat" ? coHidden : coNone);
    columns += spalte;
  }
  for (const auto &[name, caption] : {std::pair<QString, MLText>{"Start", "Start"}, {"Ziel", "Ziel"}})
    columns += TGridColumnDef{name, caption, 75, GridWKZeit(), coReadOnly | coHidden};
  // All pairs are created once and stay hidden until LoadFunkposten gives them a caption. The
  // number at the end of the name is read back as a single digit in DrawCell and CellClicked, so
  // MaxPosten must not exceed 9.
  for (int nr = 1; nr <= MaxPosten; ++nr)
    for (const QString &art : {QString("ZwZeit"), QString("ZwDiff")})
      columns += TGridColumnDef{art + QString::number(nr), "", 95, GridWKZeit(), coReadOnly | coHidden | coNotOffered};
  tvWorkGridDB = AddView({.Name = "tvKat", .Columns = columns, .NoDataText = "Keine Teilnehmer in dieser Kategorie"});

  // Gives a column a text made from the board row instead of the cell value. The handler outlives
  // this call, so name and function are captured as copies. A record without a matching board row
  // shows an empty text.
  const auto textOf = [this](const QString &spalte, const std::function<QString(const TTafelZeile &)> &text) {
    tvWorkGridDB->Column(spalte)->OnGetText = [=, this](const TGridRecord &record) {
      const TTafelZeile *zeile = ZeileOf(record);
      return zeile ? text(*zeile) : QString();
    };
  };
  textOf("Zeit", [this](const TTafelZeile &z) {
    return z.Stand.ncKen == ncAusserKonkurrenz ? MLTranslate("AK_notclass") : ZeitText(z.Ziel.Zeit, z.Stand.ncKen);
  });
  textOf("Diff", [this](const TTafelZeile &z) { return DiffText(z.Ziel.Diff); });
  for (int nr = 1; nr <= MaxPosten; ++nr) {
    // value() yields an empty cell if the row has fewer controls than there are columns. A place
    // is added in brackets only if there is one, as in "0:12:34 (3)".
    textOf("ZwZeit" + QString::number(nr), [this, nr](const TTafelZeile &z) {
      const TTafelZelle zelle = z.Posten.value(nr - 1);
      return ZeitText(zelle.Zeit) + (zelle.Platz > 0 ? QString(" (%1)").arg(zelle.Platz) : QString());
    });
    textOf("ZwDiff" + QString::number(nr),
           [this, nr](const TTafelZeile &z) { return DiffText(z.Posten.value(nr - 1).Diff); });
    tvWorkGridDB->Column("ZwZeit" + QString::number(nr))->LongestText = "0:00:00 (00)";
  }
  // Sorting goes by the stored number. The text would not do, because ShowZeilen stores special
  // values for entries without a valid result to give them their order.
  for (const char *spalte : {"Zeit", "Diff"})
    tvWorkGridDB->Column(spalte)->SetSortsByText(false);
  tvWorkGridDB->Column("Zeit")->LongestText = "0:00:00"; // times grow with the race
  tvWorkGridDB->OnDrawCell = [this](TGridCellLook &cell) { DrawCell(cell); };
  Connect(tvWorkGridDB, &TGridView::CellClicked, this, &TZRSpSpeakerForm::CellClicked);
  Connect(tvWorkGridDB, &TGridView::CellDoubleClicked, this, [this](int row, TGridColumn *) { ToggleMarkierung(row); });
  Connect(tvWorkGridDB, &TGridView::FocusedRowChanged, this, &TZRSpSpeakerForm::ShowBiografie);
  BuildTop();
  BuildBiografie();
}

void TZRSpSpeakerForm::BuildTop()
{
  TBuild top = TBuild(TopPanel).Row();
  FWahl = top.Container();
  FWahl->layout()->setContentsMargins(6, 4, 6, 4);
  // Filling the list and restoring the stored class can change the selection while the form is
  // still being created, and an empty list has index -1; neither may start an update.
  top.Add(VN(fld_AuswKat), "Kategorie", "", [this] {
    if (Creating || fld_AuswKat->currentIndex() < 0)
      return;
    tvWorkGridDB->FocusRow(0); // another class is read from the top
    UpdateForm();
    OptimizeGrid();
  });
  top.Add(VN(fld_SuchStartNr), "Startnummer", "Schnellsuche: Startnummer <Enter>");
  fld_SuchStartNr->setMaximumWidth(80);
  fld_SuchStartNr->installEventFilter(this);
  top.Add(VN(fld_ShowSel), "Nur markierte Teilnehmer zeigen", "", [this] {
    tvWorkGridDB->SetFilter(fld_ShowSel->isChecked()
                                ? QList<TGridFilterTerm>{{tvWorkGridDB->Column("Sel"), TGridOperator::Equal, {true}}}
                                : QList<TGridFilterTerm>{});
  });
  top.Add(VN(fld_ShowGesamtzeit), "Gesamtzeit", "", [this] { UpdateForm(); });
  fld_ShowGesamtzeit->setVisible(WKDaten->IsMTWK());
  top.Stretch();

  TBuild posten = TBuild(tbWorkLeft).Panel("gb_FunkPosten", "Funkpostens");
  posten.Add(VN(fld_FunkPosten));
  posten.Add(VN(btn_OKFunkPosten), "Uebernehmen", "", [this] {
    // Saved first, so that the update reads the new selection. Hinweis is written by
    // LoadFunkposten, therefore the message comes last.
    RunDBStep([this] { SaveFunkpostenShow(); });
    UpdateForm();
    OptimizeGrid();
    if (!Hinweis.isEmpty())
      MeldungDlg(this, "Funkpostens", Hinweis);
  });

  TBuild korrektur = TBuild(TopPanel).Row(); // in the place of the other one, so that the rows stay where they are
  FFrage = korrektur.Container();
  FFrage->layout()->setContentsMargins(6, 4, 6, 4);
  FFrage->hide();
  korrektur.Add(VN(lbl_Korrektur), " ");
  korrektur.Add(VN(btn_CancelKorrektur), "Abbrechen", "", &TZRSpSpeakerForm::EndKorrektur);
  korrektur.Stretch();
  FillKatCombo(*fld_AuswKat, Live->KatDB);
  Optionen.Add(fld_AuswKat, {}, "SpeakerClass", QString());
}

void TZRSpSpeakerForm::BuildBiografie()
{
  BioCaption = MLTranslate("Biografie");
  TBuild bio(spWorkBottom->Content());
  TBuild row = bio.Row();
  row.Add(VN(fld_StartNr), "Startnummer");
  row.Add(VN(fld_Name), "Name");
  row.Add(VN(fld_Club), "Verein");
  bio.Add(VN(fld_MemoText));
  for (TVNTextEdit *field : {fld_StartNr, fld_Name, fld_Club})
    field->setReadOnly(true);
  fld_MemoText->setReadOnly(true);
}

// There is never room enough: no column is wider than what stands in it.
void TZRSpSpeakerForm::Zoomen(int prozent)
{
  TLiveForm::Zoomen(prozent);
  OptimizeGrid();
}

void TZRSpSpeakerForm::DoAfterVisible()
{
  UpdateWKZeitSpalte();
  TLiveForm::DoAfterVisible();
  OptimizeGrid();
}

void TZRSpSpeakerForm::UpdateWKZeitSpalte()
{
  for (const char *spalte : {"Start", "Ziel"})
    SetWKZeitSpalteFormat(tvWorkGridDB->Column(spalte));
}

void TZRSpSpeakerForm::WriteCaption()
{
  setWindowTitle(FormCaption + " - " + fld_AuswKat->currentText());
  UpdateFensterItem();
}

// --- the radio controls of the class

void TZRSpSpeakerForm::LoadFunkposten()
{
  // The list offers all controls of the class except the finish, but just the first five checked
  // ones go to the board. Their position there is the number of the column pair: Posten[0] belongs
  // to ZwZeit1 and ZwDiff1.
  Tafel->Posten.clear();
  fld_FunkPosten->clear();
  bool isZuViel = false;
  for (const TFunkposten &posten : GetFunkposten(KatNr(), Live->SpKatDB)) {
    if (posten.IsZiel())
      continue;
    fld_FunkPosten->AddCheckItem(posten.Bezeichnung(), posten.Show);
    // Has to stand before the append. With five checked controls the size is 4 when the fifth
    // arrives and nothing is reported; a sixth finds 5 and sets the flag.
    isZuViel |= posten.Show && Tafel->Posten.size() == MaxPosten;
    if (posten.Show && Tafel->Posten.size() < MaxPosten)
      Tafel->Posten += posten;
  }
  // Runs over all pairs and not just the used ones, so that columns left from a class with more
  // controls are hidden again.
  for (int nr = 1; nr <= MaxPosten; ++nr) {
    const bool isDa = nr <= Tafel->Posten.size();
    const QString text = isDa ? Tafel->Posten[nr - 1].Bezeichnung() : QString();
    for (const auto &[art, vorne] :
         {std::pair<QString, QString>{"ZwZeit", ""}, {"ZwDiff", MLTranslate("Time_Behind_Short") + ' '}}) {
      TGridColumn *spalte = tvWorkGridDB->Column(art + QString::number(nr));
      spalte->SetCaption(vorne + text);
      spalte->SetVisible(isDa);
    }
  }
  Hinweis = isZuViel ? "Es koennen nur max. 5 Funkposten angezeigt werden." : "";
}

void TZRSpSpeakerForm::SaveFunkpostenShow()
{
  const TThrowDBErrors throwing;
  TTable &spKat = Live->SpKatDB;
  for (int row = 0; row < fld_FunkPosten->count(); ++row) {
    // The list keeps nothing but the caption, so the numbers of the control are parsed back from
    // it. The text that LoadFunkposten puts there must stay readable for ParsePostenStr.
    const TPostenNr posten = ParsePostenStr(fld_FunkPosten->Caption(row));
    if (!spKat.Locate("KatNr;PNr;CodeNr", QVariantList{KatNr(), posten.PNr, posten.CodeNr}))
      continue;
    spKat.Edit();
    spKat.Set("Show", fld_FunkPosten->IsChecked(row));
    spKat.Post();
  }
}

// --- rows

QList<QWidget *> TZRSpSpeakerForm::PflichtFelder()
{
  return {fld_ZielIntervall, fld_ZwiIntervall, fld_maxHighlight};
}

int TZRSpSpeakerForm::Intervall()
{
  const int ziel = Dauer(fld_ZielIntervall);
  // An empty or zero interval falls back to 3 s. RundeIntervalle divides by this result, so it
  // must never be 0.
  return ziel > 0 ? ziel : 300;
}

// Split times come with every n-th pass.
void TZRSpSpeakerForm::RundeIntervalle()
{
  // Rounds up to whole passes: with 300 and 1000 this is 1299 / 300 = 4, so the split interval
  // becomes 1200. At least one pass is kept, even for an interval of 0.
  const int ziel = Intervall(), passes = (fld_ZwiIntervall->Wert() + ziel - 1) / ziel;
  fld_ZielIntervall->SetWert(ziel);
  fld_ZwiIntervall->SetWert(qMax(1, passes) * ziel);
}

void TZRSpSpeakerForm::Laden(const QDateTime &jetzt)
{
  Live->Refresh();
  FillKatCombo(*fld_AuswKat, Live->KatDB);
  // The rows are refilled without marks below, so a filter on marked entries would leave the grid
  // empty.
  fld_ShowSel->setChecked(false);
  Live->MitVorher = fld_ShowGesamtzeit->isChecked();
  Tafel->MaxPlatz = fld_maxHighlight->IsNull() ? 0 : fld_maxHighlight->Value().toInt();
  // The controls must be known before Tafel loads its rows, as the cells of a row are numbered
  // like Tafel->Posten. The settings above are likewise made before the load.
  LoadFunkposten();
  Tafel->Load(KatNr(), jetzt);
  FPostenUm = jetzt;
  FuelleZeilen({});
}

void TZRSpSpeakerForm::FuelleZeilen(const QSet<int> &markierte)
{
  // Index and VIPs are rebuilt along with the rows, and HatAndere is reset because the grid then
  // matches Tafel again.
  FIndexOf.clear();
  FVIPs.clear();
  Tafel->HatAndere = false;
  FuelleNeu([&] {
    for (qsizetype i = 0; i < Tafel->Zeilen.size(); ++i) {
      const int idNr = Tafel->Zeilen[i].Stand.IdNr;
      // Person() takes no argument and depends on the record found here, so the Locate must stay
      // directly before the row is appended.
      Live->TeilnDB.Locate("IdNr", idNr);
      tvWorkGridDB->AppendRow(QVariantList{idNr, markierte.contains(idNr), {}, {}, {}} + Person());
      FIndexOf[idNr] = i;
      if (IsVIP(idNr))
        FVIPs += idNr;
    }
    ShowZeilen();
  });
}

void TZRSpSpeakerForm::Schritt(const QDateTime &jetzt)
{
  // The interval is in hundredths of a second, the difference in milliseconds: 900 means that 9000
  // ms must have passed since the last pass with controls.
  const bool mitPosten = FPostenUm.msecsTo(jetzt) >= 10LL * Dauer(fld_ZwiIntervall);
  if (mitPosten)
    FPostenUm = jetzt;
  Tafel->Lebensdauer = Dauer(fld_ClearHighlight);
  Tafel->Refresh(jetzt, mitPosten);
  if (Tafel->HatAndere) {
    // The check marks live in the grid alone. They are collected by IdNr before the refill deletes
    // the rows, and FuelleZeilen sets them again for entries that are still there.
    QSet<int> markierte;
    for (int row = 0; row < tvWorkGridDB->RowCount(); ++row)
      if (tvWorkGridDB->Value(row, "Sel").toBool())
        markierte += tvWorkGridDB->Value(row, "IdNr").toInt();
    return FuelleZeilen(markierte);
  }
  // New values can re-sort the rows and move the view. The inner block ends the grid update before
  // the scroll position is set back.
  const int top = tvWorkGridDB->TopRow();
  {
    const TGridUpdate update(tvWorkGridDB);
    ShowZeilen();
  }
  tvWorkGridDB->SetTopRow(top);
}

// Only what has changed: sorting and painting follow from that.
void TZRSpSpeakerForm::ShowZeilen()
{
  for (int row = 0; row < tvWorkGridDB->RowCount(); ++row) {
    // An IdNr missing in FIndexOf would yield 0 and thus the data of another entry. That is why
    // Schritt refills the grid before coming here when the entries differ.
    const TTafelZeile &zeile = Tafel->Zeilen[FIndexOf.value(tvWorkGridDB->Value(row, "IdNr").toInt())];
    // Who has no valid result stands behind the others, who has not started at the end.
    const int ncKen = zeile.Stand.ncKen;
    SetZelle(row, "Pl", zeile.Ziel.Platz > 0 ? QVariant(zeile.Ziel.Platz) : QVariant());
    // The number serves sorting, the visible text comes from OnGetText. A code of 2 gives
    // KeineZeit + 2, which is behind every real time; not having started adds another 100 and so
    // lands behind the other codes.
    SetZelle(row, "Zeit", ncKen == ncOK ? zeile.Ziel.Zeit : KeineZeit + ncKen + (ncKen == ncNichtAngetreten ? 100 : 0));
    SetZelle(row, "Diff", zeile.Ziel.Diff);
    SetZelle(row, "Start", zeile.Stand.Start);
    SetZelle(row, "Ziel", zeile.Stand.Ziel);
    for (int i = 0; i < zeile.Posten.size(); ++i) {
      SetZelle(row, "ZwZeit" + QString::number(i + 1), zeile.Posten[i].Zeit);
      SetZelle(row, "ZwDiff" + QString::number(i + 1), zeile.Posten[i].Diff);
    }
  }
  // Marks and running times change colours without changing a cell value, so the view is repainted
  // in any case.
  tvWorkGridDB->viewport()->update();
}

TTafelZeile *TZRSpSpeakerForm::ZeileOf(const TGridRecord &record)
{
  const int idNr = record.Int("IdNr");
  // An unknown IdNr gets the size of the list as its index, which fails the first test below, so
  // the list is not read past its end. Comparing the IdNr as well catches an index that has come
  // to point at another entry.
  const qsizetype index = FIndexOf.value(idNr, Tafel->Zeilen.size());
  const bool isDa = index < Tafel->Zeilen.size() && Tafel->Zeilen[index].Stand.IdNr == idNr; // else it goes soon
  return isDa ? &Tafel->Zeilen[index] : nullptr;
}

void TZRSpSpeakerForm::DrawCell(TGridCellLook &cell)
{
  const TTafelZeile *zeile = ZeileOf(cell.Record);
  const QString spalte = cell.Column.Name();
  if (!zeile || spalte == "Sel")
    return;
  // Neu.Was is Keine, Ziel or the number of a control, which is why it can be compared directly
  // with the column number nr.
  const TNeuheit &neu = zeile->Neu;
  // Columns other than ZwZeit get 0. value(-1) then returns an empty cell, and the conditions with
  // nr > 0 do not apply.
  const int nr = spalte.startsWith("ZwZeit") ? spalte.last(1).toInt() : 0;
  const TTafelZelle posten = zeile->Posten.value(nr - 1);
  const bool isZeit = spalte == "Zeit", isPlatz = spalte == "Pl", isGefragt = zeile->Stand.IdNr == FKorrekturIdNr;
  Faerben(cell, {{FVIPs.contains(zeile->Stand.IdNr) && !cell.Focused && !cell.Selected, Gewaehlt},
                 {cell.Column.Sort() != TGridSort::None, {221, 255, 221}},
                 {neu.Was != TNeuheit::Keine && spalte == "Name", Neu},
                 {neu.Was == TNeuheit::Ziel && zeile->Ziel.Platz > 0 && (isZeit || isPlatz), Neu},
                 {nr > 0 && neu.Was == nr, Neu},
                 {!zeile->Stand.IsOffiziell && (isZeit || spalte == "Ziel"), Inoffiziell},
                 {isZeit && zeile->Ziel.Zeit < 0, {}, Qt::red},
                 {isZeit && zeile->Ziel.IsLaufend && zeile->Ziel.Zeit >= 0, {}, Laufend},
                 {zeile->Ziel.Platz == 1 && (isZeit || isPlatz), {}, Fuehrend, true},
                 {nr > 0 && posten.Platz == 1, {}, Fuehrend, true},
                 {nr > 0 && posten.IsLaufend, {}, Laufend},
                 {isGefragt && nr > 0 && (nr == FVon || nr == FNach), Gewaehlt}});
}

// --- marks

void TZRSpSpeakerForm::ClearMarkierungen()
{
  for (TTafelZeile &zeile : Tafel->Zeilen)
    zeile.Neu.Clear();
  tvWorkGridDB->viewport()->update();
}

void TZRSpSpeakerForm::ToggleMarkierung(int row)
{
  if (TTafelZeile *zeile = row < 0 ? nullptr : ZeileOf(tvWorkGridDB->Record(row))) {
    // A mark set by hand uses the same field as the news from Tafel, so it is painted alike, and a
    // double click can also remove a mark that Tafel has set.
    if (zeile->Neu.Was == TNeuheit::Keine)
      zeile->Neu.Set(TNeuheit::Ziel, QDateTime::currentDateTime(), true);
    else
      zeile->Neu.Clear();
    tvWorkGridDB->viewport()->update();
  }
}

void TZRSpSpeakerForm::SucheStartNr()
{
  // Selected at once, so that after an unknown number the next input simply replaces it. The field
  // is cleared only after a hit.
  fld_SuchStartNr->selectAll();
  const int startNr = fld_SuchStartNr->Value().toInt();
  if (startNr <= 0)
    return;
  const int row = tvWorkGridDB->FindRow("StartNr", startNr);
  if (row < 0) {
    FehlerDlg(this, "Startnummer unbekannt");
    return;
  }
  tvWorkGridDB->FocusRow(row);
  if (TTafelZeile *zeile = ZeileOf(tvWorkGridDB->Record(row)))
    zeile->Neu.Set(TNeuheit::Ziel, QDateTime::currentDateTime(), true);
  fld_SuchStartNr->clear();
  FocusGrid();
}

bool TZRSpSpeakerForm::eventFilter(QObject *watched, QEvent *event)
{
  if (watched == fld_SuchStartNr && event->type() == QEvent::KeyPress)
    if (const int key = static_cast<QKeyEvent *>(event)->key(); key == Qt::Key_Return || key == Qt::Key_Enter) {
      // Enter is consumed here whether or not the number is found, so it does not reach the field
      // or the form as well.
      RunGuarded([this] { SucheStartNr(); });
      return true;
    }
  return TLiveForm::eventFilter(watched, event);
}

void TZRSpSpeakerForm::ShowBiografie()
{
  if (Creating)
    return;
  const bool isShown = fld_ShowSpMemo->isChecked();
  spWorkBottom->setVisible(isShown);
  const int row = tvWorkGridDB->FocusedRow();
  if (!isShown || !Live->SpMemoDB.Active())
    return;
  TTable &memo = Live->SpMemoDB;
  // Without a focused row or a memo record, number, name and club are emptied too, so that nothing
  // of the previous entry remains. The text and the VIP flag below are read from the record
  // located here.
  const bool isDa = row >= 0 && memo.Locate("IdNr", tvWorkGridDB->Value(row, "IdNr"));
  const auto text = [&](const QString &spalte) { return isDa ? tvWorkGridDB->Text(row, spalte) : QString(); };
  fld_StartNr->setText(text("StartNr"));
  fld_Name->setText(text("Name"));
  fld_Club->setText(text("Club"));
  fld_MemoText->SetText(isDa ? memo.Str("Text") : QString());
  spWorkBottom->SetCaption(QString(
      BioCaption + (isDa ? " - " + text("Name") + (memo.Bool("SpVIP") ? " - " + MLTranslate("VIP") : "") : "")));
}

// --- corrections

void TZRSpSpeakerForm::UpdateMenuExtra()
{
  TLiveForm::UpdateMenuExtra();
  // While a correction waits for its click, no second one can be started from the menu and the
  // choice of controls is locked, so the column numbers keep their meaning.
  mnWorkMenue->setEnabled(FKorrektur == Keine);
  spWorkLeft->setEnabled(FKorrektur == Keine);
}

void TZRSpSpeakerForm::BeginKorrektur(TKorrektur korrektur)
{
  Pause();
  // Set before UpdateMenu, because UpdateMenuExtra locks menu and panel according to this value.
  FKorrektur = korrektur;
  lbl_Korrektur->setText(MLTranslate(korrektur == Loeschen
                                         ? "Klicken Sie auf die Zwischenzeit, die geloescht werden soll!"
                                         : "Klicken Sie auf die Zwischenzeit, die verschoben werden soll!"));
  FWahl->hide();
  FFrage->show();
  UpdateMenu();
  FocusGrid();
}

void TZRSpSpeakerForm::EndKorrektur()
{
  FKorrektur = Keine;
  // Zeroing the cell numbers also removes their highlight, since DrawCell compares with them. The
  // closing UpdateForm brings the changed punches onto the board.
  FKorrekturIdNr = FVon = FNach = 0;
  FFrage->hide();
  FWahl->show();
  UpdateMenu();
  UpdateForm();
}

bool TZRSpSpeakerForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  if (FKorrektur == Loeschen && key.key() == Qt::Key_Escape) {
    EndKorrektur();
    return true;
  }
  return TLiveForm::tvWorkGridDBEditKeyDown(key);
}

// The next click decides, whatever it hits.
void TZRSpSpeakerForm::CellClicked(int row, TGridColumn *column)
{
  if (FKorrektur == Keine)
    return;
  // The guard ends the mode on every way out, be it a wrong click, a refused question, a finished
  // correction or an exception, but not before the question has been answered.
  const auto ending = qScopeGuard([this] { EndKorrektur(); });
  const TTafelZeile *zeile = row < 0 ? nullptr : ZeileOf(tvWorkGridDB->Record(row));
  const int nr = zeile && column && column->Name().startsWith("ZwZeit") ? column->Name().last(1).toInt() : 0;
  const TTafelZelle zelle = zeile ? zeile->Posten.value(nr - 1) : TTafelZelle();
  // Values from ZeitMarken upwards are markers and not times, and a running time has no punch yet.
  // Neither can be deleted or moved, nor can a click outside the split time columns.
  if (nr == 0 || zelle.Zeit >= ZeitMarken || zelle.IsLaufend) {
    Beep();
    return;
  }
  // A copy, because the pointer leads into Tafel->Zeilen and would dangle if the rows were rebuilt
  // while the question is open.
  const TTafelZeile gewaehlt = *zeile;
  if (FKorrektur == Loeschen)
    LoescheStempel(gewaehlt, nr);
  else
    VerschiebeStempel(gewaehlt, nr);
}

bool TZRSpSpeakerForm::Frage(const TTafelZeile &zeile, int nr, const MLText &frage, const QString &ziel)
{
  // Tells DrawCell which cell to highlight, and the repaint is requested before the dialog opens.
  // For a move the caller must have set FNach already, so that the target is highlighted as well.
  FKorrekturIdNr = zeile.Stand.IdNr;
  FVon = nr;
  tvWorkGridDB->viewport()->update();
  const int row = tvWorkGridDB->FindRow("IdNr", zeile.Stand.IdNr);
  return FrageDlg(this, frage,
                  tvWorkGridDB->Text(row, "StartNr") + "  " + tvWorkGridDB->Text(row, "Name") + "\r\n" +
                      Tafel->Posten[nr - 1].Bezeichnung() + "  " + ZeitText(zeile.Posten[nr - 1].Zeit) + ziel);
}

void TZRSpSpeakerForm::LoescheStempel(const TTafelZeile &zeile, int nr)
{
  if (Frage(zeile, nr, "Diese Zwischenzeit loeschen?"))
    RunDBStep([&] {
      // The control is looked up with nr - 1, as column numbers begin at 1 and the list at 0. A
      // beep reports that nothing was deleted.
      if (!TStempelAblage(FormEtappe).Loeschen(zeile.Stand.IdNr, Tafel->Posten[nr - 1]))
        Beep();
    });
}

void TZRSpSpeakerForm::VerschiebeStempel(const TTafelZeile &zeile, int nr)
{
  const QList<TFunkposten> &posten = Tafel->Posten;
  // Looks for the next control on the board with the same code. With codes 31, 45, 31 a punch from
  // the first column skips 45 and goes to the third; from the second column the search ends at 4,
  // beyond the list, and is refused.
  int nach = nr + 1;
  while (nach <= posten.size() && posten[nach - 1].CodeNr != posten[nr - 1].CodeNr)
    ++nach;
  // The target must hold no time, otherwise the move would meet a punch that is already there. The
  // size is tested first, as the index would be invalid without a hit.
  if (nach > posten.size() || zeile.Posten[nach - 1].Zeit < ZeitMarken) {
    Beep();
    return;
  }
  // Set before the question, so that source and target are highlighted together while the user
  // decides.
  FNach = nach;
  if (Frage(zeile, nr, "Diese Zwischenzeit verschieben?", " --> " + posten[nach - 1].Bezeichnung()))
    RunDBStep([&] {
      if (!TStempelAblage(FormEtappe).Verschieben(zeile.Stand.IdNr, posten[nr - 1], posten[nach - 1]))
        Beep();
    });
}
