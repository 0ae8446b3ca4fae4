/*
 * Edits the times, intervals and start boxes of a chasing start in a grid over the classes or the
 * courses, and opens reports that show, check and calculate it. Most methods branch on IstBahn,
 * because the two tables have different columns and different required entries. Whether the
 * runners who did not qualify start after a gap or at a fixed time is kept in WKDaten; it decides
 * the format of their time column and what must be filled in. EingabePruefen and WriteWithPost
 * belong together: what the one lets pass as empty, the other fills or clears.
 */
#include "startlists/windows/StlJagdstartForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/Choice.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/messages/MessageDlg.h"

static const TFormVariant Jagdstarts[] = {
    FormVariant<TStlJagdstartForm, &JagdKategorien>("TZRStlJagdstartForm"),
    FormVariant<TStlJagdstartForm, &JagdBahnen>("TZRStlJagdstartBahnenForm"),
};

void TStlJagdstartForm::BuildCommands(TBuild &menu)
{
  // The rows are existing classes or courses; here their values are edited, but none are added or
  // removed. SetAppending(false) in BuildViews keeps to the same rule.
  miInsert->hide();
  miDelete->hide();
  const auto open = [this](int nr) { return [this, nr] { OpenReport(FArt.ReportId(nr)); }; };
  menu.Item(VN(miRptUebersicht), "Uebersicht", "Uebersicht Jagdstart-Organisation", "", open(1));
  menu.Item(VN(miStlJsPruefen), "Pruefen", "Jagdstart-Organisation pruefen", "", open(2));
  // Calculating also runs through OpenReport, like the overview and the check; only the number
  // handed to ReportId differs.
  menu.Item(VN(miStlJsBerechnen), "Berechnen", "Startzeiten fuer den Jagdstart berechnen", "", open(3));
}

void TStlJagdstartForm::BuildSettings(TBuild &panel)
{
  gb_Settings->SetCaption("Jagdstart");
  TBuild notstart = panel.Panel("gb_NQStartZ1", "Notstart");
  notstart.Add(VN(fld_NQLuecke), "Luecke", "1. Startzeit fuer nicht qualifizierte (Notstart): Luecke/Feste Zeit",
               [this] { SetNotstart(false); });
  notstart.Add(VN(fld_NQFixed), "Feste Zeit", "1. Startzeit fuer nicht qualifizierte (Notstart): Luecke/Feste Zeit",
               [this] { SetNotstart(true); });
  // Both buttons must exist before one of them is checked.
  ShowNotstart();
  spWorkLeft->show();
}

void TStlJagdstartForm::BuildViews()
{
  setWindowTitle(FArt.Organisation);
  resize(1000, 600);
  HelpContext = FArt.HelpContext;
  // Set before the columns are built, since names ending in # stand for the field of this stage:
  // StartZ1# belongs to Feld::StartZ1[FormEtappe].
  SetFormEtappe(WKDaten->IstEtappenAnz);
  if (IstBahn())
    UseTable(WorkDB, Tabelle::Bahnen);
  else
    UseTable(WorkDB, "Kat");
  WorkDB.SetFilter(IstBahn() ? "TbNr=1" : "KatNr<>" + QString::number(ReserveKatNr));
  WorkDB.SetFiltered(true);
  TGridColumns columns =
      IstBahn() ? TGridColumns{{"BahnNr", "Nr", 60, {}, coNoFocus, 1}, {"Bez", "Bezeichnung", 220, {}, coNoFocus}}
                : TGridColumns{{"KatNr", "Nr", 60, {}, coNoFocus, 1},
                               {"KatKurz", "Kurz", 90, {}, coNoFocus},
                               {"KatLang", "Lang", 180, {}, coNoFocus}};
  columns += TGridColumns{{"JagdStartZ1", "1. Startzeit", 90, GridWKZeit(), coKeep},
                          {"JagdStartZL", "Laenge", 90, GridWKZeit(), coKeep},
                          {"StartZ1#", "Notstart", 90, GridWKZeit(), coKeep},
                          {"StartInt#", "Startintervall", 100, GridWKZeit(), coKeep},
                          {"Startbox#", "Startbox", 75, GridInteger(3), coKeep}};
  if (!IstBahn())
    columns += TGridColumnDef{"StartPlatz#", "Startplatz", 80, GridInteger(3)};
  tvWorkGridDB =
      AddView({.Name = "tvWorkGridDB",
               .Table = &WorkDB,
               .Columns = columns,
               .NoDataText = IstBahn() ? MLText("Keine Bahnen gefunden") : MLText("Keine Kategorien gefunden")});
  tvWorkGridDB->SetAppending(false);
  if (!IstBahn())
    return;
  TBuild(TopPanel).Add<TVNLabel>(
      "lbl_Hinweis", "Beachte: Der Jagdstart ist nur sinnvoll, falls die Bahnzuordnung an allen Tagen identisch ist!");
  TopPanel->show();
}

void TStlJagdstartForm::UpdateForm()
{
  TBaseWorkForm::UpdateForm();
  // Must come before UpdateWKZeitSpalte, which reads the format of StartZ1# from the button set
  // here.
  ShowNotstart(); // another computer may have changed it
  UpdateWKZeitSpalte();
  CheckBahnen();
}

void TStlJagdstartForm::CheckBahnen()
{
  if (!IstBahn())
    return;
  const MLText fehlt = FehlendeBahnen(FormEtappe);
  if (!fehlt.isEmpty())
    MeldungDlg(this, windowTitle(), fehlt);
}

void TStlJagdstartForm::UpdateMenuExtra()
{
  for (QWidget *item : {miRptUebersicht, miStlJsPruefen, miStlJsBerechnen})
    item->setEnabled(!FGeaendert);
}

void TStlJagdstartForm::ShowNotstart()
{
  (WKDaten->StlNQStartZ1 > 0 ? fld_NQFixed : fld_NQLuecke)->setChecked(true);
}

// Checking a button from ShowNotstart changes nothing, because the wanted state then equals the
// stored one; so a value read from elsewhere is not written back. Just the sign of StlNQStartZ1 is
// used here: 1 is stored for a fixed time, 0 for a gap.
void TStlJagdstartForm::SetNotstart(bool istFest)
{
  if (Creating || istFest == (WKDaten->StlNQStartZ1 > 0))
    return;
  WKDaten->StlNQStartZ1 = istFest;
  WKDaten->WriteWKCfg(HelpContext);
  UpdateWKZeitSpalte();
}

void TStlJagdstartForm::UpdateWKZeitSpalte()
{
  const std::pair<QString, bool> spalten[] = {{"JagdStartZ1", true}, // a time of the clock, if the user wants those
                                              {"JagdStartZL", false},
                                              {"StartZ1#", fld_NQFixed->isChecked()},
                                              {"StartInt#", false}};
  // A fixed emergency start is a time of day and is counted from the zero time of the stage; a gap
  // is a length and is counted from 0. Switching the button therefore changes how the same stored
  // number is shown, and the grid is repainted at the end.
  for (const auto &[name, istUhrzeit] : spalten) {
    auto *zeit = tvWorkGridDB->Column(name)->EditorAs<TVNDXWKZeitEditProperties>();
    zeit->SetFormat(fld_ZeitFormat->WKZeitFormat(), istUhrzeit && fld_ZeitAbs->WKZeitAbs(),
                    istUhrzeit ? WKDaten->GetAktNullzeit(FormEtappe) : 0);
    zeit->NegativErlaubt = false;
  }
  tvWorkGridDB->viewport()->update();
}

void TStlJagdstartForm::EingabePruefen()
{
  const QString notstart = Feld::StartZ1[FormEtappe], intervall = Feld::StartInt[FormEtappe];
  const bool istOhnePlan = IstLeer("JagdStartZ1") && IstLeer("JagdStartZL");
  // A class with all four times empty has no chasing start and needs no start box either;
  // WriteWithPost then clears the box.
  if (!IstBahn() && istOhnePlan && IstLeer(notstart) && IstLeer(intervall))
    return;
  QStringList pflicht; // as they stand: the first that is missing is typed next
  // One filled time makes all four and the start box required for a class. A course always needs
  // its box. If just JagdStartZ1 is typed there, JagdStartZL is missing too, and StartZ1# as well
  // when the time is fixed. Its interval is not asked for, as WriteWithPost supplies it.
  if (!IstBahn() || !istOhnePlan)
    pflicht += {"JagdStartZ1", "JagdStartZL"};
  if (!IstBahn())
    pflicht += {"StartZ1#", "StartInt#"};
  else if (!istOhnePlan && WKDaten->StlNQStartZ1 > 0)
    pflicht += "StartZ1#";
  pflicht += "Startbox#";
  for (const QString &name : std::as_const(pflicht))
    if (TGridColumn *column = tvWorkGridDB->Column(name);
        column->EditorAs<TVNDXWKZeitEditProperties>() ? IstLeer(column->Field()) : WorkDB.IsNull(column->Field()))
      AddSpaltenFehler(column, "Eingabe fehlt");
}

// A class without a chasing start has no place at its start; a course that was edited gets the usual minute.
void TStlJagdstartForm::WriteWithPost()
{
  const QString notstart = Feld::StartZ1[FormEtappe], intervall = Feld::StartInt[FormEtappe];
  if (IstBahn()) {
    for (const QString &field : {notstart, intervall})
      if (IstLeer(field) && (field == intervall || WKDaten->StlNQStartZ1 <= 0))
        WorkDB.Set(field, ZeitMinute);
  } else if (IstLeer("JagdStartZ1") && IstLeer("JagdStartZL") && IstLeer(notstart) && IstLeer(intervall)) {
    WorkDB.Clear(Feld::Startbox[FormEtappe]);
    WorkDB.Clear(Feld::StartPlatz[FormEtappe]);
  }
}
