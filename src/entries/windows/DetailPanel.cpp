/*
 * Ties groups of edits to records outside the grid's table, and typing in them to the grid's
 * record. Reload fills the edits while FFilling is set, which lets Watch tell loading from typing;
 * real typing goes through BeginEdit, which puts the grid's record into edit and marks the panel
 * as changed. Each edit remembers the text it was shown with, and from this the groups derive
 * which fields were touched and which of them have changed in the table since.
 */
#include "entries/windows/DetailPanel.h"

#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "platform/tables/Table.h"

#include <QLayout>
#include <QScopedValueRollback>

void TFeldGruppe::SetTexte(const TTable &table, bool found)
{
  for (const TFeld &feld : std::as_const(FEdits)) {
    // The limit is set before the text because the edit may still carry that of an earlier table.
    // The cursor goes to the start so that a long text shows its beginning.
    feld.Edit->SetMaxLength(table.FieldDef(feld.Name).Size);
    feld.Edit->setText(found ? table.Str(feld.Name) : QString());
    feld.Edit->setCursorPosition(0);
  }
}

void TFeldGruppe::Show(const TTable &table, bool found)
{
  SetTexte(table, found);
  // Taken back from the edit and not from the table, so a text that the edit has cut or altered
  // does not count as typed.
  for (TFeld &feld : FEdits)
    feld.Gezeigt = feld.Edit->text();
  // Reset only after the texts are set: outside of Reload, a change signal from them would have
  // set it.
  Geaendert = false;
}

void TFeldGruppe::Take(const TTable &table)
{
  SetTexte(table, true);
  // No text equals a missing one, so each field now counts as changed, even an empty one, and
  // GeaenderteWerte returns them all.
  for (TFeld &feld : FEdits)
    feld.Gezeigt.reset();
  Geaendert = true;
}

bool TFeldGruppe::IsLeer() const
{
  return std::ranges::all_of(FEdits, [](const TFeld &feld) { return feld.Edit->text().trimmed().isEmpty(); });
}

bool TFeldGruppe::WirdLeer(const TTable &table) const
{
  // An edit that is empty and untouched while the table has a text there means that another
  // computer has filled the field since. Such a record does not become empty.
  return IsLeer() && std::ranges::all_of(FEdits, [&](const TFeld &feld) {
           return feld.IsGeaendert() || table.Str(feld.Name).trimmed().isEmpty();
         });
}

TDefaults TFeldGruppe::Werte() const
{
  TDefaults werte;
  for (const TFeld &feld : FEdits)
    werte += {feld.Name, feld.Edit->text().trimmed()};
  return werte;
}

TDefaults TFeldGruppe::GeaenderteWerte() const
{
  TDefaults werte;
  for (const TFeld &feld : FEdits)
    if (feld.IsGeaendert())
      werte += {feld.Name, feld.Edit->text().trimmed()};
  return werte;
}

QString TFeldGruppe::FremdeWerte(const TUrWKDaten &daten) const
{
  TWKCursor jetzt(daten, FTabelle);
  // The first field of the table serves as its key.
  if (const QVariant nr = FNr(); nr.isNull() || !jetzt.Locate(jetzt.FieldDef(0).Name, nr))
    return {};
  QString zeilen;
  // Compares three texts. Shown "Bern", typed "Basel" and now stored "Thun" gives a line; if
  // "Bern" or "Basel" is stored, there is no conflict. Fields filled by Take have no shown text
  // and are passed over.
  for (const TFeld &feld : FEdits)
    if (const QString wert = jetzt.Str(feld.Name);
        feld.Gezeigt && feld.IsGeaendert() && wert != feld.Gezeigt && wert != feld.Edit->text().trimmed())
      zeilen += LabelOf(feld.Edit)->text() + ": " + wert + "\r\n";
  return zeilen;
}

TDetailPanel::TDetailPanel(QWidget *parent)
    : TVNSlidePanel(parent)
{
  constexpr int Width = 270;
  SetPlacement(Right);
  SetSizeLimits(Width);
  hide();
}

TBuild TDetailPanel::BuildPage()
{
  auto *box = TBuild(this).Tight().Add<TVNScrollbox>("");
  box->setFocusPolicy(Qt::NoFocus);
  box->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  return TBuild(box);
}

TVNTextEdit *TDetailPanel::AddEdit(TBuild &box, TFeldGruppe &gruppe, const QString &name, const QString &field,
                                   const MLText &caption)
{
  auto *edit = box.Add<TVNTextEdit>(qPrintable(name), caption);
  gruppe.Add(edit, field);
  if (!FGruppen.contains(&gruppe))
    FGruppen += &gruppe;
  Watch(edit, gruppe.Geaendert);
  return edit;
}

void TDetailPanel::AddAdresse(TBuild &box, TFeldGruppe &gruppe, const QString &suffix)
{
  AddEdit(box, gruppe, "fld_EMail" + suffix, "EMail", "EMail");
  AddEdit(box, gruppe, "fld_Strasse" + suffix, "Strasse", "Strasse");
  AddEdit(box, gruppe, "fld_Zus" + suffix, "Zus", "Address_Line2");
  AddEdit(box, gruppe, "fld_PLZ" + suffix, "PLZ", "PLZ");
  AddEdit(box, gruppe, "fld_AdrOrt" + suffix, "Ort", "Ort");
  AddEdit(box, gruppe, "fld_Tel" + suffix, "Tel", "Tel");
  AddEdit(box, gruppe, "fld_Mobil" + suffix, "Mobil", "Mobil");
  AddEdit(box, gruppe, "fld_Fax" + suffix, "Fax", "Fax");
}

void TDetailPanel::Watch(TVNCustomEdit *edit, bool &geaendert)
{
  // The flag is captured by reference, so it must live as long as the connection. It is set after
  // BeginEdit, which may throw, so a refused edit leaves it alone.
  Connect(edit, &TVNCustomEdit::Changed, this, [this, &geaendert] {
    if (FFilling)
      return;
    BeginEdit();
    geaendert = true;
    emit Typed();
  });
  Connect(edit, &QLineEdit::returnPressed, this, &TDetailPanel::EnterPressed);
}

void TDetailPanel::BeginEdit()
{
  try {
    Satz->Edit();
  } catch (...) {
    // Puts the stored texts back in place of what was typed; the exception still reaches the
    // caller, and FGeaendert stays false.
    Reload();
    throw;
  }
  FGeaendert = true;
}

void TDetailPanel::Reload()
{
  // The rollback also ends the filling when Fill throws. A hidden panel forgets its change but is
  // not filled, so it needs another Reload once it is visible.
  const QScopedValueRollback filling(FFilling, true);
  FGeaendert = false;
  if (!isHidden() && Satz->Active())
    Fill();
}

QString TDetailPanel::FremdeWerte() const
{
  QString zeilen;
  for (const TFeldGruppe *gruppe : FGruppen)
    if (FGeaendert && gruppe->Geaendert)
      zeilen += gruppe->FremdeWerte(*Daten);
  return zeilen;
}

bool TDetailPanel::HasSatz() const
{
  return Satz->IsEditing() || Satz->RecordCount() > 0;
}

void TDetailPanel::WriteAdresse(const TFeldGruppe &gruppe, TTable &owner, const QString &linkField,
                                const TDefaults &more) const
{
  if (!gruppe.Geaendert)
    return;
  TWKCursor adress(*Daten, "Adress");
  const QVariant idNr = owner.Value(linkField);
  // A link whose address is gone counts as no address: all values are then written instead of only
  // the touched ones.
  const bool vorhanden = !idNr.isNull() && adress.Locate("IdNr", idNr);
  // An existing address is judged by its row as it is now, so it survives when another computer
  // has filled a field that was not touched here.
  if (vorhanden ? gruppe.WirdLeer(adress) : gruppe.IsLeer()) {
    DeleteAdresse(*Daten, idNr);
    owner.Clear(linkField);
  } else
    owner.Set(linkField, StoreAdresse(*Daten, idNr, (vorhanden ? gruppe.GeaenderteWerte() : gruppe.Werte()) + more));
}
