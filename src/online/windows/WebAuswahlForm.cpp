/*
 * Shows the caller's rows in a grid and tells which one was chosen, as an index into the caller's
 * own list. A hidden last column carries that index with each row, so the answer holds however the
 * grid is sorted. TOLEventorWKAssignForm adds start times, which it moves by a difference kept in
 * AppCfg and rewrites when the user changes it.
 */
#include "online/windows/WebAuswahlForm.h"

#include "foundation/settings/AppCfg.h"
#include "foundation/text/LocaleFormats.h"

static constexpr char ZeileSpalte[] = "Zeile";

TWebAuswahlForm::TWebAuswahlForm(QWidget *owner, const TWebAuswahl &auswahl)
    : TBaseDlgForm(owner),
      FAuswahl(auswahl)
{
}

void TWebAuswahlForm::BuildControls(TBuild &page)
{
  setObjectName(FAuswahl.Name);
  setWindowTitle(FAuswahl.Titel);
  HelpContext = FAuswahl.HelpContext;
  AllowResize = true;
  page.Add(VN(fld_Liste));
  fld_Liste->setMinimumSize(640, 300);
  tvListe = fld_Liste->AddView("tv" + FAuswahl.Name);
  // The hidden column comes last, just as DoInit appends the index last. Each of the caller's rows
  // must therefore have exactly one value for each of its columns.
  tvListe->AddColumns(FAuswahl.Spalten + TGridColumns{{ZeileSpalte, "", 0, {}, coHidden | coNotOffered}});
  tvListe->SetReadOnly(true);
  tvListe->SetNoDataText(FAuswahl.OhneZeilen);
  ConfirmByRow(*tvListe);
  TBuild unten = page.Row();
  unten.Stretch();
  unten.Add<TVNButton>("miRestoreGrid", "", "Tabellen-Layout zuruecksetzen",
                       [this] { GridLayouts.RestoreOrg(*tvListe, GetIniDateiName()); });
}

void TWebAuswahlForm::DoInit()
{
  btn_OK->setText(MLTranslate("Auswaehlen"));
  // The original layout has to be noted before the user's own is applied, as miRestoreGrid goes
  // back to it.
  SaveOrgGridLayout(*fld_Liste);
  RestoreGridLayout(*fld_Liste);
  {
    const TGridUpdate filling(tvListe);
    for (int zeile = 0; zeile < FAuswahl.Zeilen.size(); ++zeile)
      tvListe->AppendRow(FAuswahl.Zeilen[zeile] + QVariantList{zeile});
  }
  // Without rows there is nothing that Gewaehlt could name, so OK stays disabled and DoAfterShow
  // gives the focus to Cancel.
  btn_OK->setEnabled(tvListe->RowCount() > 0);
  tvListe->FocusRow(FAuswahl.LetzteZeile ? tvListe->RowCount() - 1 : 0);
}

void TWebAuswahlForm::DoAfterShow()
{
  tvListe->ShowFocusedCell();
  (tvListe->RowCount() > 0 ? static_cast<QWidget *>(tvListe) : btn_Cancel)->setFocus();
}

void TWebAuswahlForm::DoDestroy()
{
  SaveGridLayout(*fld_Liste);
}

int TWebAuswahlForm::Zeile(const TGridView &view, int row)
{
  return view.Value(row, ZeileSpalte).toInt();
}

int TWebAuswahlForm::Gewaehlt() const
{
  return Zeile(*tvListe, tvListe->FocusedRow());
}

// --- the clock of Eventor

TOLEventorWKAssignForm::TOLEventorWKAssignForm(QWidget *owner, const TWebAuswahl &auswahl,
                                               const QList<QDateTime> &beginn)
    : TWebAuswahlForm(owner, auswahl),
      FBeginn(beginn),
      FDifferenz(AppCfg->TimeShiftIso8601HourNZ, AppCfg->TimeShiftIso8601MinNZ)
{
}

void TOLEventorWKAssignForm::BuildControls(TBuild &page)
{
  TBuild row = page.Row();
  FDifferenz.Build(row);
  row.Add<TVNButton>("btn_SetTimeShift", "Aktualisieren", "Die Nullzeiten neu berechnen",
                     [this] { btn_SetTimeShiftClick(); });
  row.Stretch();
  TWebAuswahlForm::BuildControls(page);
}

void TOLEventorWKAssignForm::DoInit()
{
  TWebAuswahlForm::DoInit();
  ShowZeiten();
  // The base focused a row before the shifted dates were there. They can change the order of a
  // sorted list, so the last row is focused anew.
  tvListe->FocusRow(tvListe->RowCount() - 1);
}

void TOLEventorWKAssignForm::btn_SetTimeShiftClick()
{
  ClearFehler();
  if (const MLText fehler = FDifferenz.Fehler(); !fehler.isEmpty())
    AddFeldFehler(FDifferenz.fld_TimeShift, fehler);
  AbortOnFehler();
  // Verschoben reads the difference from AppCfg, so Store comes before ShowZeiten. A faulty entry
  // has already ended the method and changes nothing.
  FDifferenz.Store();
  ShowZeiten();
}

// With 2 hours and 30 minutes, 60 * (120 + 30) = 9000 seconds are added: 22:00 becomes 00:30 of
// the next day. Callers must take date and time from the same result.
QDateTime TOLEventorWKAssignForm::Verschoben(const QDateTime &beginn)
{
  return beginn.addSecs(60 * (60 * AppCfg->TimeShiftIso8601HourNZ + AppCfg->TimeShiftIso8601MinNZ));
}

void TOLEventorWKAssignForm::ShowZeiten()
{
  const TGridUpdate filling(tvListe);
  // FBeginn is in the caller's order, hence the detour over Zeile instead of row. Events without a
  // valid start keep their cells as they are.
  for (int row = 0; row < tvListe->RowCount(); ++row)
    if (const QDateTime beginn = FBeginn[Zeile(*tvListe, row)]; beginn.isValid()) {
      tvListe->SetValue(row, "WKNzDatum", Verschoben(beginn).date());
      tvListe->SetValue(row, "WKNullzeit", LongTimeText(Verschoben(beginn).time()));
    }
}
