/*
 * Shows the runners who have just punched at a chosen control or at the finish, with a quick
 * ranking of the focused runner's class below. Laden passes the user's settings to Vorwarnung and
 * loads everything, while Schritt only brings in changes; both end in ShowZeilen, which matches
 * the grid with Vorwarnung->Zeilen. Grid rows and entries are linked by IdNr through FIndexOf, so
 * sorting the grid does no harm, but the map must be rebuilt whenever the entries change. Cell
 * texts and colours are taken from the entries at the time of drawing. Tables in Live are shared,
 * and many helpers read or move their current record.
 */
#include "speaker/windows/ZRSpPrewarnForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/IniFile.h"
#include "shell/forms/ColumnChooser.h"

#include <QLayout>

static const TFormRegistration<TZRSpPrewarnForm> Registration;
// Each item of the class list carries its KatNr under this role, as the caption holds only the
// short name.
static constexpr int KatNrRole = Qt::UserRole + 10;

// --- controls

void TZRSpPrewarnForm::BuildIntervalle(TBuild &panel)
{
  TBuild update = panel.Panel("gb_Update", "Aktualisierung");
  fld_UpdateIntervall = AddDauer(update, "fld_UpdateIntervall", "Intervall", "Format: SS:MM:SS", "UpdateInt", 500);
  fld_WatchTime = AddDauer(update, "fld_WatchTime", "Zeitraum", "Format: SS:MM:SS", "WatchTime", 15 * ZeitMinute);
  update.Add(VN(fld_AutoScroll), "Automatisch rollen");
  Optionen.Add(fld_AutoScroll, "Prewarn", "Scroll", true);
}

void TZRSpPrewarnForm::BuildLive()
{
  setWindowTitle("Vorwarnung");
  resize(1200, 680);
  HelpContext = 6020;
  // Must exist before the class list is filled and before any cell is drawn, since both use it
  // without a check.
  Vorwarnung.emplace(*Live);
  // The overall columns start hidden, and without an overall result the user is not offered them
  // at all.
  const int gesamt = coHidden | (HatGesamt() ? coNone : coNotOffered);
  // IdNr is the punch, TeilnIdNr the runner, who may appear with several punches. ShowZeilen
  // appends rows by position: these ten columns, then those of PersonSpalten. A column inserted
  // here needs a matching place there.
  TGridColumns columns{{"IdNr", "", 60, {}, coHidden | coNotOffered},
                       {"TeilnIdNr", "", 60, {}, coHidden | coNotOffered},
                       {"PNr", "Nr", 40, GridInteger(), coKeep},
                       {"Ziel", "Stempel", 80, GridWKZeit(), coKeep, 1},
                       {"Zeit", "Zeit", 75, GridWKZeit(), coKeep},
                       {"Pl", "Platz", 50, GridInteger(), coKeep},
                       {"Diff", "Time_Behind", 75, GridWKZeit(), coHidden},
                       {"ZeitGes", "GesZeit", 80, GridWKZeit(), gesamt},
                       {"PlGes", "GesPlatz", 60, GridInteger(), gesamt},
                       {"DiffGes", "Ovl_Time_Behind", 75, GridWKZeit(), gesamt}};
  columns += PersonSpalten();
  columns += TGridColumnDef{"Start", "Start", 75, GridWKZeit(), coHidden};
  tvWorkGridDB = AddView({.Name = "tvPrewarn", .Columns = columns, .NoDataText = "Keine Stempel im Zeitraum"});
  tvWorkGridDB->SetReadOnly(true);
  // The cells hold plain numbers for sorting, while the text shown is made from the entry. Sorting
  // by text would put place 10 before place 2.
  const auto textOf = [this](const char *spalte, const std::function<QString(const TVorwarnZeile &)> &text) {
    TGridColumn *column = tvWorkGridDB->Column(spalte);
    column->SetSortsByText(false);
    column->OnGetText = [=, this](const TGridRecord &record) {
      const TVorwarnZeile *zeile = ZeileOf(record);
      return zeile ? text(*zeile) : QString();
    };
  };
  textOf("PNr", [this](const TVorwarnZeile &z) {
    // At the finish there is no control number to show. Elsewhere a question mark tells that the
    // control is not on the runner's course.
    return Vorwarnung->IsZiel() ? QString() : z.PNr > 0 ? QString::number(z.PNr) : "?";
  });
  textOf("Ziel", [this](const TVorwarnZeile &z) { return UhrText(z.Stempel); });
  textOf("Start", [this](const TVorwarnZeile &z) { return UhrText(z.Stand.Start); });
  textOf("Zeit", [this](const TVorwarnZeile &z) {
    if (!Vorwarnung->IsZiel())
      return ZeitText(z.Zeit);
    // At the finish a runner out of competition gets a word in place of the time.
    return z.Stand.ncKen == ncAusserKonkurrenz ? MLTranslate("AK_notclass") : ZeitText(z.Zeit, z.Stand.ncKen);
  });
  textOf("Diff", [this](const TVorwarnZeile &z) { return DiffText(z.Diff); });
  textOf("ZeitGes", [this](const TVorwarnZeile &z) { return ZeitText(z.ZeitGes); });
  textOf("DiffGes", [this](const TVorwarnZeile &z) { return DiffText(z.DiffGes); });
  tvWorkGridDB->OnDrawCell = [this](TGridCellLook &cell) { DrawCell(cell); };
  Connect(tvWorkGridDB, &TGridView::CellDoubleClicked, this, [this](int row, TGridColumn *) { ToggleMarkierung(row); });
  Connect(tvWorkGridDB, &TGridView::FocusedRowChanged, this, [this] {
    const int row = tvWorkGridDB->FocusedRow();
    // Compares the punch and not the row number, because rows move when others are deleted or
    // sorted. The ranking is rebuilt only if another punch has the focus or none has.
    if (!Creating && (row < 0 || tvWorkGridDB->Value(row, "IdNr").toInt() != FQRIdNr))
      ShowSchnellRangliste();
  });

  TBuild top = TBuild(TopPanel).Row();
  top.Container()->layout()->setContentsMargins(6, 4, 6, 4);
  top.Add(VN(fld_Posten), "Posten", "", [this] {
    if (!Creating)
      UpdateForm();
  });
  top.Stretch();
  // The list must be filled before the saved control is restored below, or its code could not be
  // found. A code that no longer exists falls back to index 0, the finish.
  FillPostenListe();
  Optionen.AddNumber(
      "Prewarn", "PrewarnControl", -1,
      [this](int code) { fld_Posten->setCurrentIndex(qMax(0, fld_Posten->findData(code))); },
      [this] { return fld_Posten->currentData().toInt(); });

  TBuild left(tbWorkLeft);
  TBuild kategorien = left.Panel(VN(gb_AuswKat), "Kategorien");
  kategorien.Add(VN(fld_AuswKat));
  kategorien.Add<TVNButton>("btn_AuswKatSelect", "Alles markieren/loeschen", "", [this] {
    // Taken before the loop, because each tick runs UpdateKatListe and changes the set. If all are
    // ticked they are cleared, otherwise all get ticked.
    const bool isAlle = Vorwarnung->Kategorien.size() == fld_AuswKat->count();
    for (int row = 0; row < fld_AuswKat->count(); ++row)
      fld_AuswKat->SetChecked(row, !isAlle);
  });
  Connect(fld_AuswKat, &TVNAdvancedListbox::ItemChecked, this, &TZRSpPrewarnForm::UpdateKatListe);
  FillKatListe();
  BuildQuickResult(left);
}

void TZRSpPrewarnForm::BuildQuickResult(TBuild &panel)
{
  TBuild qr = panel.Panel("gb_QuickResult", "Schnell-Rangliste");
  const auto zeigen = [this] {
    if (!Creating)
      ShowSchnellRangliste();
  };
  qr.Add(VN(fld_ShowQuickResult), "Anzeigen", "", zeigen);
  qr.Add(VN(fld_AutoQuickResult), "Letzten Stempel automatisch");
  qr.Add(VN(fld_ShowGesamtErg), "Gesamt-Ergebnis", "", zeigen);
  qr.Add(VN(fld_maxQuickResult), "Nur die ersten", "", zeigen);
  TVNMenuItem *btn_QRGridColumns;
  TVNSubMenu *smQRGridColumns;
  auto *chooser = new TColumnChooser(qr.SubMenu(VN(btn_QRGridColumns), VN(smQRGridColumns), "Spalten")
                                         .Panel("gb_QRGridColumns", "Spalten")
                                         .Add<TVNAdvancedListbox>("fld_QRGridColumns")); // owned by the list
  // Filled at each click, so the chooser shows the columns as they are at that moment.
  Connect(btn_QRGridColumns, &QAbstractButton::clicked, this, [this, chooser] { chooser->Fill(tvQR); });
  fld_ShowGesamtErg->setVisible(HatGesamt());
  Optionen.Add(fld_ShowQuickResult, {}, "ShowQuickResult", false);
  Optionen.Add(fld_AutoQuickResult, {}, "AutoQuickResult", false);
  Optionen.Add(fld_maxQuickResult, {}, "MaxQR", 10);
  if (HatGesamt())
    Optionen.Add(fld_ShowGesamtErg, {}, "QROverall", false);

  TBuild(spWorkBottom->Content()).Add(VN(QRGrid));
  QRGrid->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  tvQR = QRGrid->AddView("tvQR");
  // ShowSchnellRangliste fills these columns by position, so the order here and in its AppendRow
  // must stay the same.
  tvQR->AddColumns({{"IdNr", "", 60, {}, coHidden | coNotOffered},
                    {"Pl", "Platz", 50, GridInteger(), coKeep},
                    {"Zeit", "Zeit", 90, {}, coKeep},
                    {"Diff", "Time_Behind", 75},
                    {"StartNr", "Stnr", 50, GridInteger()},
                    {"XStartNr", "XStNr", 60, {}, coHidden},
                    {"Name", "Name", 220, {}, coKeep},
                    {"Club", "Verein", 200},
                    {"Team", "Mannschaft", 150, {}, coHidden}});
  // Both hold finished text and not numbers, so they need to be aligned by hand.
  for (const char *zeit : {"Zeit", "Diff"})
    tvQR->Column(zeit)->SetAlignment(Qt::AlignRight);
  tvQR->SetReadOnly(true);
  tvQR->SetNoDataText("Klicken Sie oben auf den Teilnehmer, um seine Schnell-Rangliste anzuzeigen!");
  tvQR->OnDrawCell = [this](TGridCellLook &cell) {
    // In a team the marked row is that of the leader, whose number ShowSchnellRangliste puts into
    // FQRTeilnIdNr.
    if (cell.Record.Int("IdNr") == FQRTeilnIdNr)
      cell.Fill = Gewaehlt;
  };
}

void TZRSpPrewarnForm::Zoomen(int prozent)
{
  TLiveForm::Zoomen(prozent);
  tvQR->SetZoom(prozent);
}

void TZRSpPrewarnForm::OptimizeGrid()
{
  TLiveForm::OptimizeGrid();
  tvQR->FitColumns();
}

void TZRSpPrewarnForm::SaveOrgLayout()
{
  TLiveForm::SaveOrgLayout();
  // The ranking has a grid of its own that the base class does not handle here, so its layout is
  // saved and restored beside that of the main grid.
  FQRLayouts.SaveOrg(*QRGrid, FormIniDateiName);
}

void TZRSpPrewarnForm::RestoreLayout()
{
  TLiveForm::RestoreLayout();
  FQRLayouts.Restore(*QRGrid, FormIniDateiName, *this);
}

void TZRSpPrewarnForm::SaveLayout()
{
  TLiveForm::SaveLayout();
  if (SAveLayout)
    FQRLayouts.Save(*QRGrid, FormIniDateiName, *this);
}

void TZRSpPrewarnForm::FillPostenListe()
{
  // Clearing and refilling changes the current entry, and each change would otherwise call
  // UpdateForm.
  const QSignalBlocker filling(fld_Posten);
  // The user's choice is kept across the refill. The first time nothing is selected yet, and the
  // finish is taken.
  const int code = fld_Posten->currentIndex() < 0 ? int(FunkZiel) : fld_Posten->currentData().toInt();
  // A control used by several classes has a record for each of them; the set leaves one entry per
  // code. The finish is left out because it is put at the top separately.
  QSet<int> codes;
  for (Live->SpKatDB.First(); !Live->SpKatDB.Eof(); Live->SpKatDB.Next())
    if (Live->SpKatDB.Int("KatNr") > 0 && Live->SpKatDB.Int("CodeNr") != FunkZiel)
      codes += Live->SpKatDB.Int("CodeNr");
  QList<int> sortiert = codes.values();
  std::ranges::sort(sortiert);
  fld_Posten->clear();
  fld_Posten->addItem(MLTranslate("Ziel"), int(FunkZiel));
  for (const int codeNr : std::as_const(sortiert))
    fld_Posten->addItem(QString::number(codeNr), codeNr);
  // If the chosen control has gone from the table, the selection falls back to the finish.
  fld_Posten->setCurrentIndex(qMax(0, fld_Posten->findData(code)));
}

void TZRSpPrewarnForm::WriteCaption()
{
  setWindowTitle(FormCaption + " - " + fld_Posten->currentText());
  UpdateFensterItem();
}

// --- classes

// A new class is watched when all others are.
void TZRSpPrewarnForm::FillKatListe()
{
  // Number and short name are compared together, so a renamed or reordered class also leads to a
  // new list. If nothing differs, the ticks and the list stay untouched.
  QList<std::pair<int, QString>> alte, neue;
  for (int row = 0; row < fld_AuswKat->count(); ++row)
    alte.emplaceBack(fld_AuswKat->item(row)->data(KatNrRole).toInt(), fld_AuswKat->Caption(row));
  Live->KatDB.SetIndexName("KatKurz");
  for (Live->KatDB.First(); !Live->KatDB.Eof(); Live->KatDB.Next())
    if (Live->KatDB.Int("KatNr") != ReserveKatNr)
      neue.emplaceBack(Live->KatDB.Int("KatNr"), Live->KatDB.Str("KatKurz"));
  if (alte == neue)
    return;
  // A copy, since UpdateKatListe rebuilds the original from the new ticks at the end.
  const QSet<int> gewaehlte = Vorwarnung->Kategorien;
  {
    const QSignalBlocker filling(fld_AuswKat);
    fld_AuswKat->clear();
    // With 12 of 12 classes ticked, a 13th is ticked as well; with 11 of 12 ticked it is not. On
    // the first call both counts are 0, so every class starts ticked.
    for (const auto &[katNr, kurz] : std::as_const(neue))
      fld_AuswKat->AddCheckItem(kurz, gewaehlte.size() == alte.size() || gewaehlte.contains(katNr))
          ->setData(KatNrRole, katNr);
  }
  // The signals were blocked, so the set and the caption have to be brought up to date by hand.
  UpdateKatListe();
}

// The ticks are what counts: the set in Vorwarnung is emptied and rebuilt from them at each
// change. The caption then shows, for example, 3/12.
void TZRSpPrewarnForm::UpdateKatListe()
{
  Vorwarnung->Kategorien.clear();
  for (int row = 0; row < fld_AuswKat->count(); ++row)
    if (fld_AuswKat->IsChecked(row))
      Vorwarnung->Kategorien += fld_AuswKat->item(row)->data(KatNrRole).toInt();
  gb_AuswKat->SetCaption(QString(MLTranslate("Kategorien") +
                                 QString("  %1/%2").arg(Vorwarnung->Kategorien.size()).arg(fld_AuswKat->count())));
}

// Few classes are kept for the next time; else all are watched again.
QString TZRSpPrewarnForm::GetKatAuswahl() const
{
  constexpr int wenige = 10;
  QString text;
  // Three of 12 classes give a text such as "4;7;9;", in no fixed order. All of 5 classes give an
  // empty text, and so does no class at all, which ReadSettings takes as no restriction.
  if (Vorwarnung->Kategorien.size() <= wenige && Vorwarnung->Kategorien.size() < fld_AuswKat->count())
    for (const int katNr : Vorwarnung->Kategorien)
      text += QString::number(katNr) + ';';
  return text;
}

void TZRSpPrewarnForm::ReadSettings()
{
  TLiveForm::ReadSettings();
  const TIniFile ini(FormIniDateiName);
  // Skipping empty parts drops the piece after the last semicolon, so a saved empty text gives an
  // empty list and the ticks stay as they are.
  const QStringList gewaehlte = ini.ReadString(metaObject()->className(), "Selections").split(';', Qt::SkipEmptyParts);
  const bool isHier = ini.ReadString(metaObject()->className(), "SelectionsEvent") == WKDaten->aktWKVerz;
  if (!gewaehlte.isEmpty() && isHier) // another event has other classes
    for (int row = 0; row < fld_AuswKat->count(); ++row)
      fld_AuswKat->SetChecked(row, gewaehlte.contains(fld_AuswKat->item(row)->data(KatNrRole).toString()));
}

void TZRSpPrewarnForm::WriteSettings()
{
  TLiveForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  ini.WriteString(metaObject()->className(), "Selections", GetKatAuswahl());
  ini.WriteString(metaObject()->className(), "SelectionsEvent", WKDaten->aktWKVerz);
  ini.Save();
}

// --- rows

QList<QWidget *> TZRSpPrewarnForm::PflichtFelder()
{
  return {fld_UpdateIntervall, fld_WatchTime};
}

void TZRSpPrewarnForm::Laden(const QDateTime &jetzt)
{
  // The order matters: both lists are filled from the fresh tables, and the settings read from
  // them must be in Vorwarnung before Load uses them.
  Live->Refresh();
  FillPostenListe();
  FillKatListe();
  Vorwarnung->CodeNr = fld_Posten->currentData().toInt();
  Vorwarnung->Zeitraum = Dauer(fld_WatchTime);
  // An empty field means 0 here.
  Vorwarnung->MaxPlatz = fld_maxHighlight->IsNull() ? 0 : fld_maxHighlight->Value().toInt();
  Vorwarnung->MitGesamt = ZeigtGesamt();
  Vorwarnung->Load(jetzt);
  // ShowZeilen adds a runner to this set only when it appends the row, so clearing it requires
  // that the rows are made anew as well.
  FVIPs.clear();
  FuelleNeu([this] { ShowZeilen(); }); // names may have been corrected
  ShowSchnellRangliste();
}

void TZRSpPrewarnForm::Schritt(const QDateTime &jetzt)
{
  // The totals are part of what Load is told to work out, so a change needs a full load and not
  // just a step.
  if (Vorwarnung->MitGesamt != ZeigtGesamt()) { // the user has shown or hidden the totals
    Laden(jetzt);
    return;
  }
  Vorwarnung->Lebensdauer = Dauer(fld_ClearHighlight);
  const bool hasNeue = Vorwarnung->Refresh(jetzt);
  ShowZeilen();
  const int row = tvWorkGridDB->FocusedRow();
  // The ranking is rebuilt only if the class of the focused runner has changed; this spares the
  // work at each step and leaves the user's place in the list alone.
  if (const TVorwarnZeile *zeile = row < 0 ? nullptr : ZeileOf(tvWorkGridDB->Record(row));
      zeile && fld_ShowQuickResult->isChecked() && Vorwarnung->GeaenderteKats.contains(zeile->Stand.KatNr))
    ShowSchnellRangliste();
  if (!hasNeue)
    return;
  // The newest punch is the last entry, but in a sorted grid it can stand in any row, so it is
  // searched for.
  const int neueste = tvWorkGridDB->FindRow("IdNr", Vorwarnung->Zeilen.last().IdNr);
  // Moving the focus makes the ranking follow through the FocusedRowChanged handler. Otherwise the
  // grid just scrolls until the newest row is the lowest visible one: row 40 with 15 visible rows
  // gives top row 26. With few rows the result would be negative and becomes 0.
  if (fld_ShowQuickResult->isChecked() && fld_AutoQuickResult->isChecked())
    tvWorkGridDB->FocusRow(neueste);
  else if (fld_AutoScroll->isChecked())
    tvWorkGridDB->SetTopRow(qMax(0, neueste + 1 - tvWorkGridDB->VisibleRowCount()));
}

// Rows that stay keep their place under the user's eyes.
void TZRSpPrewarnForm::ShowZeilen()
{
  const int top = tvWorkGridDB->TopRow();
  {
    // The inner block ends the grid update before the scroll position is restored below.
    const TGridUpdate update(tvWorkGridDB);
    FIndexOf.clear();
    for (qsizetype i = 0; i < Vorwarnung->Zeilen.size(); ++i)
      FIndexOf[Vorwarnung->Zeilen[i].IdNr] = i;
    QSet<int> da;
    // Goes backwards so that a deletion does not shift the rows still to be checked. A row stays
    // only if its punch is still listed and the runner's class is unchanged; after a change of
    // class it is deleted here and appended again below.
    for (int row = tvWorkGridDB->RowCount() - 1; row >= 0; --row)
      if (const int idNr = tvWorkGridDB->Value(row, "IdNr").toInt();
          FIndexOf.contains(idNr) && Vorwarnung->Zeilen[FIndexOf[idNr]].Stand.KatNr == FKatOf.value(idNr))
        da += idNr;
      else
        tvWorkGridDB->DeleteRow(row);
    for (const TVorwarnZeile &zeile : std::as_const(Vorwarnung->Zeilen))
      if (!da.contains(zeile.IdNr) && Live->TeilnDB.Locate("IdNr", zeile.Stand.IdNr)) {
        QVariantList person = Person();
        person[psName] = GetLayoutName(Live->TeilnDB, fld_NameLayout->NameLayout()); // alone, also out of a team
        // The empty places stand for the eight columns from PNr to DiffGes, which are filled in
        // the next loop.
        tvWorkGridDB->AppendRow(QVariantList{zeile.IdNr, zeile.Stand.IdNr, {}, {}, {}, {}, {}, {}, {}, {}} + person);
        FKatOf[zeile.IdNr] = zeile.Stand.KatNr;
        if (IsVIP(zeile.Stand.IdNr))
          FVIPs += zeile.Stand.IdNr;
      }
    // Old and new rows alike get the current values, since places and gaps shift with each punch.
    // Places of 0 or less become empty cells; PNr keeps its value, as its name does not begin with
    // "Pl".
    for (int row = 0; row < tvWorkGridDB->RowCount(); ++row)
      if (const TVorwarnZeile *z = ZeileOf(tvWorkGridDB->Record(row)))
        for (const auto &[spalte, wert] :
             std::initializer_list<std::pair<const char *, int>>{{"PNr", z->PNr},
                                                                 {"Ziel", z->Stempel},
                                                                 {"Zeit", z->Zeit},
                                                                 {"Pl", z->Platz},
                                                                 {"Diff", z->Diff},
                                                                 {"ZeitGes", z->ZeitGes},
                                                                 {"PlGes", z->PlatzGes},
                                                                 {"DiffGes", z->DiffGes},
                                                                 {"Start", z->Stand.Start}})
          SetZelle(row, spalte, QString(spalte).startsWith("Pl") && wert <= 0 ? QVariant() : QVariant(wert));
  }
  tvWorkGridDB->SetTopRow(top);
  tvWorkGridDB->viewport()->update();
}

// Finds the entry of a grid row, or null. The pointer leads into Vorwarnung->Zeilen, so it must
// not be kept beyond the next load or refresh.
const TVorwarnZeile *TZRSpPrewarnForm::ZeileOf(const TGridRecord &record) const
{
  // A pass that could not read a table leaves fewer rows than are shown.
  const qsizetype index = FIndexOf.value(record.Int("IdNr"), -1);
  return index >= 0 && index < Vorwarnung->Zeilen.size() ? &Vorwarnung->Zeilen[index] : nullptr;
}

void TZRSpPrewarnForm::DrawCell(TGridCellLook &cell)
{
  const TVorwarnZeile *zeile = ZeileOf(cell.Record);
  if (!zeile)
    return;
  const QString spalte = cell.Column.Name();
  // Bit 1 stands for news in the stage result, bit 2 for news in the overall result. The lower
  // limit keeps a negative value out of the bit tests, where -1 would count as both.
  const int neu = qMax(0, zeile->Neu.Was);
  const bool isHier = spalte == "Zeit" || spalte == "Pl", isGesamt = spalte == "ZeitGes" || spalte == "PlGes";
  // Focused and selected cells do not get the VIP colour. News of either kind colours the name,
  // while time and place are coloured only if there is a place. An unofficial time is marked at
  // the finish only.
  Faerben(cell, {{FVIPs.contains(zeile->Stand.IdNr) && !cell.Focused && !cell.Selected, Gewaehlt},
                 {zeile->Neu.Was != TNeuheit::Keine && spalte == "Name", Neu},
                 {(neu & 1) && zeile->Platz > 0 && isHier, Neu},
                 {(neu & 2) && zeile->PlatzGes > 0 && isGesamt, Neu},
                 {Vorwarnung->IsZiel() && !zeile->Stand.IsOffiziell && spalte == "Zeit", Inoffiziell},
                 {zeile->Platz == 1 && isHier, {}, Fuehrend, true},
                 {zeile->PlatzGes == 1 && isGesamt, {}, Fuehrend, true}});
}

void TZRSpPrewarnForm::ClearMarkierungen()
{
  for (TVorwarnZeile &zeile : Vorwarnung->Zeilen)
    zeile.Neu.Clear();
  // The colours are worked out while drawing, so clearing the data alone would not change the
  // screen.
  tvWorkGridDB->viewport()->update();
}

void TZRSpPrewarnForm::ToggleMarkierung(int row)
{
  // Without a row, or for a row without an entry, the double click has no effect.
  const qsizetype index = row < 0 ? -1 : FIndexOf.value(tvWorkGridDB->Value(row, "IdNr").toInt(), -1);
  if (index < 0 || index >= Vorwarnung->Zeilen.size())
    return;
  TNeuheit &neu = Vorwarnung->Zeilen[index].Neu;
  // A mark set by hand looks like news in the stage result, because it uses bit 1. It gets the
  // current time as its starting point; any existing mark is removed, whichever kind it was.
  if (neu.Was == TNeuheit::Keine)
    neu.Set(1, QDateTime::currentDateTime());
  else
    neu.Clear();
  tvWorkGridDB->viewport()->update();
}

// --- the class of the runner in use

void TZRSpPrewarnForm::ShowSchnellRangliste()
{
  spWorkBottom->setVisible(fld_ShowQuickResult->isChecked());
  const int row = tvWorkGridDB->FocusedRow();
  const TVorwarnZeile *zeile = row < 0 ? nullptr : ZeileOf(tvWorkGridDB->Record(row));
  QString caption = MLTranslate("Schnell-Rangliste");
  const TGridUpdate update(tvQR);
  tvQR->ClearRows();
  tvQR->Column("Zeit")->SetCaption(zeile ? PostenText(*zeile) : MLTranslate("Zeit"));
  // Remembered even when the ranking is hidden, because the focus handler compares FQRIdNr with
  // the row in use.
  FQRTeilnIdNr = zeile ? zeile->Stand.IdNr : -1;
  FQRIdNr = zeile ? zeile->IdNr : -1;
  const bool isAbseits = zeile && !Vorwarnung->IsZiel() && zeile->PNr <= 0;
  tvQR->SetNoDataText(isAbseits ? "Dieser Posten ist nicht auf der Bahn dieses Teilnehmers."
                                : "Klicken Sie oben auf den Teilnehmer, um seine Schnell-Rangliste anzuzeigen!");
  if (fld_ShowQuickResult->isChecked() && zeile && !isAbseits && Live->TeilnDB.Locate("IdNr", FQRTeilnIdNr)) {
    // Needs TeilnDB on the runner, which the condition above has just ensured. From here on the
    // number is that of the team leader, under whom a team stands in the ranking.
    FQRTeilnIdNr = GetTeamLeaderIdNr(Live->TeilnDB, Live->TeamDB);
    const QList<TLivePlatz> liste = Vorwarnung->Rangliste(*zeile, HatGesamt() && fld_ShowGesamtErg->isChecked());
    // An empty or non-positive limit means 10.
    const int anz = fld_maxQuickResult->Value().toInt() > 0 ? fld_maxQuickResult->Value().toInt() : 10;
    for (qsizetype i = 0; i < liste.size(); ++i) {
      const TLivePlatz &platz = liste[i];
      // The runner in question is shown even beyond the limit: with a limit of 10 and the runner
      // in 34th position, that row follows directly after the tenth. Locate is needed as well,
      // since Person reads the current record.
      if ((i >= anz && platz.IdNr != FQRTeilnIdNr) || !Live->TeilnDB.Locate("IdNr", platz.IdNr))
        continue;
      const QVariantList person = Person();
      tvQR->AppendRow({platz.IdNr, platz.Platz > 0 ? QVariant(platz.Platz) : QVariant(),
                       ZeitText(platz.Zeit, platz.ncKen), DiffText(platz.Diff), person[psStartNr],
                       person[psStartNr + 1], person[psName], person[psClub], person[psTeam]});
    }
    // If the runner is not in the ranking, the first row gets the focus.
    tvQR->FocusRow(qMax(0, tvQR->FindRow("IdNr", FQRTeilnIdNr)));
    // The count uses the full ranking, not just the rows shown. KatStand runs through TeilnDB, so
    // nothing after it may rely on the current runner.
    caption += " - " + GetKatKurzStr(zeile->Stand.KatNr, Live->KatDB) + KatStand(zeile->Stand.KatNr, liste.size());
  }
  spWorkBottom->SetCaption(caption);
}

QString TZRSpPrewarnForm::PostenText(const TVorwarnZeile &zeile) const
{
  return Vorwarnung->IsZiel() ? MLTranslate("Ziel") : Vorwarnung->PostenOf(zeile).Bezeichnung();
}

// The zero time of the stage and the user's setting in fld_ZeitAbs decide how the stored time
// appears.
QString TZRSpPrewarnForm::UhrText(int zeit) const
{
  return TWKZeit(zeit, ZeitFormat(), WKDaten->GetAktNullzeit(FormEtappe), fld_ZeitAbs->WKZeitAbs()).RptText();
}

// How many of the class are done there, or will not come, of all that were entered: " (34/52)"
QString TZRSpPrewarnForm::KatStand(int katNr, qsizetype gewertet)
{
  int alle = 0;
  TTable &teiln = Live->TeilnDB;
  // Limits TeilnDB to the class for the length of this method.
  const TFilterScope kat(teiln, "KatNr=" + QString::number(katNr));
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    // A vacant entry counts only if it has a real finish time; values from ZeitMarken upwards are
    // marks and not times.
    if (!Live->IsKatTeiln() || (IsVakant(teiln) && ZeitFeld(teiln, Feld::Ziel[FormEtappe]) >= ZeitMarken))
      continue;
    ++alle;
    // At a control, those who did not start are added to the ranked ones: 30 ranked and 4 not
    // started out of 52 give (34/52). At the finish the number from the ranking is left as it is.
    gewertet += !Vorwarnung->IsZiel() && teiln.Int(Feld::NCKen[FormEtappe]) == ncNichtAngetreten;
  }
  return QString(" (%1/%2)").arg(gewertet).arg(alle);
}
