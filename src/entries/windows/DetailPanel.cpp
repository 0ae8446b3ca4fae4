#include "entries/windows/DetailPanel.h"

#include "entries/Meldungen.h"
#include "platform/tables/Table.h"

#include <QLayout>
#include <QScopedValueRollback>

void TFeldGruppe::Show(const TTable &table, bool found)
{
  for (const auto &[edit, field] : std::as_const(FEdits)) {
    edit->SetMaxLength(table.FieldDef(field).Size);
    edit->setText(found ? table.Str(field) : QString());
    edit->setCursorPosition(0);
  }
  Geaendert = false;
}

bool TFeldGruppe::IsLeer() const
{
  return std::ranges::all_of(FEdits, [](const auto &each) { return each.first->text().trimmed().isEmpty(); });
}

TDefaults TFeldGruppe::Werte() const
{
  TDefaults werte;
  for (const auto &[edit, field] : FEdits)
    werte += {field, edit->text().trimmed()};
  return werte;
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
  Connect(edit, &TVNCustomEdit::Changed, this, [this, &geaendert] {
    if (FFilling)
      return;
    BeginEdit();
    geaendert = true;
  });
  Connect(edit, &QLineEdit::returnPressed, this, &TDetailPanel::EnterPressed);
}

void TDetailPanel::BeginEdit()
{
  try {
    Satz->Edit();
  } catch (...) {
    Reload();
    throw;
  }
  FGeaendert = true;
}

void TDetailPanel::Reload()
{
  const QScopedValueRollback filling(FFilling, true);
  FGeaendert = false;
  if (!isHidden() && Satz->Active())
    Fill();
}

bool TDetailPanel::HasSatz() const
{
  return Satz->IsEditing() || Satz->RecordCount() > 0;
}

void TDetailPanel::WriteAdresse(const TFeldGruppe &gruppe, TTable &owner, const QString &linkField,
                                const TDefaults &more) const
{
  if (gruppe.Geaendert && gruppe.IsLeer()) {
    DeleteAdresse(*Daten, owner.Value(linkField));
    owner.Clear(linkField);
  } else if (gruppe.Geaendert)
    owner.Set(linkField, StoreAdresse(*Daten, owner.Value(linkField), gruppe.Werte() + more));
}
