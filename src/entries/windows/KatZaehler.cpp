/*
 * Shows the short name of a class, its number of runners including the new one, and its limit for
 * the stage, all read-only and coloured by how full the class is. ShowKat counts anew on each call
 * and chooses the look; Clear empties the fields and goes back to the plain look.
 */
#include "entries/windows/KatZaehler.h"

#include "entries/Meldungen.h"
#include "eventdb/tables/Felder.h"
#include "foundation/controls/Build.h"
#include "foundation/controls/VNCustomEdit.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "platform/windows/Feedback.h"

TKatZaehler::TKatZaehler(QWidget *parent)
    : TVNMenuPanel(parent)
{
  setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
  TBuild row = TBuild(this).Row();
  row.Add(VN(fld_EODKat), "Kategorie")->setFixedWidth(100);
  row.Add(VN(fld_EODAnz), "Anzahl")->setFixedWidth(50);
  row.Add(VN(fld_EODKatAnzTeiln), "Max. Teilnehmer")->setFixedWidth(50);
  for (TVNTextEdit *field : {fld_EODKat, fld_EODAnz, fld_EODKatAnzTeiln}) {
    field->setReadOnly(true);
    field->setAlignment(Qt::AlignCenter);
  }
  Clear();
}

void TKatZaehler::ShowKat(const TTable &kat, int etappe)
{
  const QVariant max = kat.Value(Feld::KatAnzTeiln[etappe]);
  // The new entry is added to those counted: with 19 runners the field shows 20, and the fullness
  // is judged for 20 as well.
  const int anz = CountKatTeiln(kat.Int("KatNr"), etappe) + 1;
  fld_EODKat->setText(kat.Str("KatKurz"));
  fld_EODAnz->setText(QString::number(anz));
  fld_EODKatAnzTeiln->setText(VarToIntStrEx(max, false, false, false));
  switch (GetKatFuellung(anz, VarToInt(max))) {
  case TKatFuellung::OhneLimit:
    return SetLook(Qt::white, Qt::black, false);
  case TKatFuellung::Frei:
    return SetLook(VNColor::Rgb(0xDDFFDD), Qt::black, false);
  case TKatFuellung::Knapp:
    return SetLook(VNColor::Rgb(0xFFDD80), Qt::black, true);
  case TKatFuellung::Zuviel:
    // Sounds on each call while the class is too full, so ShowKat is not suited to mere redrawing.
    Beep(TBeep::Error);
    return SetLook(VNColor::Error, Qt::red, true);
  }
}

void TKatZaehler::Clear()
{
  for (TVNTextEdit *field : {fld_EODKat, fld_EODAnz, fld_EODKatAnzTeiln})
    field->clear();
  SetLook(Qt::white, Qt::black, false);
}

void TKatZaehler::SetLook(const QColor &fill, const QColor &text, bool bold)
{
  // The fill goes to all three fields, the text colour and the bold font only to the number of
  // runners.
  for (TVNTextEdit *field : {fld_EODKat, fld_EODAnz, fld_EODKatAnzTeiln})
    field->SetReadOnlyColor(fill, 255);
  fld_EODAnz->SetFontColor(text);
  fld_EODAnz->setFont(GetAppFont(bold));
}
