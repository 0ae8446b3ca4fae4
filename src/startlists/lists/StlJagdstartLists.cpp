/*
 * Builds three lists for the chasing start, each by class or by course: what is planned, what is
 * missing, and the run that computes the starts. The TJagdArt given to the form decides between
 * the two kinds, and UseJagd sets up what all three share, above all the last stage. The computing
 * form works from its button: check the settings, ask about finish times, then refresh, which sets
 * the starts group by group. IsAbgebrochen carries the answer from the click into the refresh, and
 * FPunkte the points from its start to each group.
 */
#include "startlists/lists/StlJagdstartLists.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"

// Each of the three form types stands here twice, once per TJagdArt, so the form name selects both
// the type and whether it works by class or by course.
static const TFormVariant JagdListen[] = {
    FormVariant<TRptStlJagdstartForm, &JagdKategorien>("TZRRptStlJagdstartForm"),
    FormVariant<TRptStlJagdstartForm, &JagdBahnen>("TZRRptStlJagdstartBahnenForm"),
    FormVariant<TRptStlJagdstartPruefenForm, &JagdKategorien>("TZRRptStlJagdstartPruefenForm"),
    FormVariant<TRptStlJagdstartPruefenForm, &JagdBahnen>("TZRRptStlJagdstartBahnenPruefenForm"),
    FormVariant<TRptStlJagdstartBerechnenForm, &JagdKategorien>("TZRRptStlJagdstartBerechnenForm"),
    FormVariant<TRptStlJagdstartBerechnenForm, &JagdBahnen>("TZRRptStlJagdstartBahnenBerechnenForm"),
};

// --- classes and courses

static TAuswahl MitJagdplan(TAuswahl auswahl)
{
  auswahl.Columns += TGridColumns{{"JagdStartZ1", "1. Startzeit", 90, GridWKZeit()}, {"Startbox#", "Startbox", 70}};
  auswahl.ZeitSpalte = "JagdStartZ1";
  return auswahl;
}

static TAuswahl JagdKatAuswahl()
{
  TAuswahl auswahl = MitJagdplan(KatTypAuswahl());
  auswahl.Columns += TGridColumns{{"StartPlatz#", "StartPlatz", 75}, {"BahnNr#", "Bahn", 140}};
  auswahl.Texte["BahnNr#"] = [](const TGridRecord &kat, TAuswahlDaten &daten) -> QString {
    const QVariant bahnNr = kat.Value(Feld::BahnNr[daten.Etappe]);
    if (bahnNr.toInt() <= 0)
      return {};
    TTable &bahnen = daten.Table("Bahnen#");
    return bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}) ? bahnen.Str("Bez") : "???";
  };
  return auswahl;
}

// The choice is passed as a function, so InitReport builds it when a form is set up, not while the
// global objects of the program are still being created.
const TJagdArt JagdKategorien{PlanKategorien, NachKategorien, 4120, "Jagdstart-Organisation Kategorien",
                              JagdKatAuswahl};
const TJagdArt JagdBahnen{PlanBahnen, NachEigenenBahnen, 4130, "Jagdstart-Organisation Bahnen",
                          [] { return MitJagdplan(BahnAuswahl()); }};

void TStlJagdReportForm::UseJagd(int nr, const MLText &titel)
{
  // The base is set up first, then the stage is moved to the last one. With three stages the lists
  // show stage 3, and the points of the computation come from stage 2.
  TTeilnReportForm::InitReport();
  HelpContext = Art.HelpContext;
  UseListen({{Art.ReportId(nr), titel}});
  SetFormEtappe(WKDaten->IstEtappenAnz);
  CheckEtappeFeld();
  fld_MT->setEnabled(false);
}

// --- overview

void TRptStlJagdstartForm::InitReport()
{
  UseJagd(1, Art.Organisation);
  UseGruppierung(Art.Gruppierung, Art.Auswahl());
  UseTable(KatTypDB, "KatTyp");
}

void TRptStlJagdstartForm::LoadRecord(int nr)
{
  // Puts the class or course table on the record that the lines below read, GruppeZeile included.
  // A group with no record gives no row.
  if (!LocateGruppe(nr))
    return;
  const TTable &gruppe = Gruppen();
  // The Notstart is written as a time of day when StlNQStartZ1 is above 0, otherwise with ZeitText
  // like the interval.
  const int notstart = ZeitFeld(gruppe, Feld::StartZ1[FormEtappe]);
  TZeile zeile = GruppeZeile()
                     .Set(fidAnzahl, int(TeilnDerGruppe().size()))
                     .Set(fidStartbox, VarToIntStrZero(gruppe.Value(Feld::Startbox[FormEtappe]), false))
                     .Set(fidErsteStartzeit, UhrzeitText(ZeitFeld(gruppe, "JagdStartZ1")))
                     .Set(fidLaenge, ZeitText(ZeitFeld(gruppe, "JagdStartZL")))
                     .Set(fidStartzeit, WKDaten->StlNQStartZ1 > 0 ? UhrzeitText(notstart) : ZeitText(notstart))
                     .Set(fidStartintervall, ZeitText(ZeitFeld(gruppe, Feld::StartInt[FormEtappe])));
  // A course row already has its course fields from GruppeZeile, so only a class adds them here.
  if (!IstBahn())
    zeile.Set(fidKatTyp, GetKatTypName(KatDB.Value("KatTyp1"), KatTypDB))
        .Set(fidStartPlatz, VarToIntStrZero(KatDB.Value(Feld::StartPlatz[FormEtappe]), false))
        .Add(BahnFelder(KatDB.Value(Feld::BahnNr[FormEtappe]), BahnenDB));
  zeile.Write(nr);
}

// --- check

void TRptStlJagdstartPruefenForm::InitReport()
{
  UseJagd(2, "Jagdstart-Organisation pruefen");
  // LoadReport walks the groups with a cursor of its own, so the report needs no main table.
  ReportMainTable = nullptr;
}

void TRptStlJagdstartPruefenForm::LoadReport()
{
  WriteLeer();
  Kopf()
      .Set(fidText, MLTranslate(IstBahn() ? MLText("Bahnen mit unvollstaendigen Angaben")
                                          : MLText("Kategorien mit unvollstaendigen Angaben")))
      .Write();
  WriteLeer();
  int anzahl = 0;
  for (TWKCursor gruppe = Art.Plan.Open(FormEtappe); !gruppe.Eof(); gruppe.Next()) {
    const TJagdplan plan = JagdplanOf(gruppe, FormEtappe);
    // Two cases are listed: a group with no plan, by its name alone, and a planned one whose
    // Notstart is wrong, with the reason behind the name. The others are passed over uncounted, so
    // anzahl stays 0 when there is nothing to report.
    if (plan.IstGeplant() && !plan.IstNotstartFalsch())
      continue;
    const QString name = gruppe.Str(IstBahn() ? "Bez" : "KatLang"),
                  fehler = plan.IstGeplant() ? ": " + MLTranslate("der Notstart fehlt oder ist vor dem Jagdstart") : "";
    Zeile(1).Set(IstBahn() ? fidBahn : fidKatLang, name + fehler).Write();
    ++anzahl;
  }
  if (anzahl == 0)
    Kopf().Set(fidText, MLTranslate("+++ keine Fehler")).Write();
  WriteLeer(2);
}

// --- computation

void TRptStlJagdstartBerechnenForm::InitReport()
{
  UseJagd(3, "Startzeiten fuer den Jagdstart berechnen");
  UseGruppierung(Art.Gruppierung, Art.Auswahl());
  UseLogWindow();
  TBuild buttons = UseStartLeiste(
      IstBahn()
          ? MLText("Falls noetig, waehlen Sie die gewuenschten Bahnen aus der Liste.\\\\nKlicken Sie dann auf Start!")
          : MLText("Falls noetig, waehlen Sie die gewuenschten Kategorien aus der Liste.\\\\nKlicken Sie dann auf "
                   "Start!"));
  buttons.Add(VN(btn_Start), "Start_Action", "Startzeiten fuer den Jagdstart berechnen",
              &TRptStlJagdstartBerechnenForm::btn_StartClick);
  buttons.Stretch();
}

void TRptStlJagdstartBerechnenForm::BuildSettings(TBuild &panel)
{
  if (!IstBahn())
    Punkte.BuildFuerJagdstart(panel, Optionen);
}

void TRptStlJagdstartBerechnenForm::DoAfterCreate()
{
  if (!IstBahn())
    Punkte.ShowCfg(FormEtappe - 1);
}

bool TRptStlJagdstartBerechnenForm::NimmtTeil()
{
  return IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB);
}

void TRptStlJagdstartBerechnenForm::btn_StartClick()
{
  // The settings are read again and checked before the question, so wrong input is dealt with
  // before a run. A no to the question does not end the click: the refresh still runs and writes
  // the abort into the log.
  ClearFehler();
  RereadWKCfg();
  Punkte.ShowCfg(FormEtappe - 1); // as another window or computer has left it
  if (Punkte.IsAngewendet()) {
    CheckFeldEingabe(Punkte.fld_MtpCalcMethod);
    // The best time is checked only while its field is enabled, as nobody can fill in a disabled
    // one.
    if (Punkte.fld_MtpJsBestzeit->isEnabled())
      CheckFeldEingabe(Punkte.fld_MtpJsBestzeit);
  }
  AbortOnFehler();
  IsAbgebrochen = !FrageZielzeiten();
  DoRefresh();
}

bool TRptStlJagdstartBerechnenForm::FrageZielzeiten()
{
  TWKCursor teiln("Teiln");
  // Stops at the first runner with a finish time in this stage. If the cursor gets to the end,
  // nobody has one, and the result is true without a dialog.
  while (!teiln.Eof() && ZeitFeld(teiln, Feld::Ziel[FormEtappe]) == KeineZeit)
    teiln.Next();
  return teiln.Eof() || FrageDlg(this, "Berechnung der Jagdstart-Startzeiten",
                                 "Einige Teilnehmer haben bereits Zielzeiten in der letzten Etappe.\\\\n"
                                 "Es koennen aber alle Kategorien ohne Zielzeiten bearbeitet werden.\\\\nWeiter?");
}

void TRptStlJagdstartBerechnenForm::DoBeforeLoad()
{
  WriteLeer();
  ReportWriter.WriteLog(QChar(1) + MLTranslate("Startzeiten fuer den Jagdstart berechnen") + "  " + LongTimeText());
  ReportWriter.WriteLog(" ");
  WriteLeer();
  // Points of an earlier run must not be used again, so they are dropped even when this run is
  // aborted or works without points. New ones are computed once here, from the stage before, and
  // serve every group of the run.
  FPunkte.reset();
  if (Punkte.IsAngewendet() && !IsAbgebrochen)
    FPunkte = MtPunkte(WKDaten->MtpCfg, LoadMtErgebnisse(FormEtappe - 1), FormEtappe - 1);
}

void TRptStlJagdstartBerechnenForm::LoadSelectedRecords()
{
  // Without the call of the base no group is worked on, so the stored starts stay as they are.
  if (IsAbgebrochen)
    ReportWriter.WriteLog(MLTranslate("+++ Aktion abgebrochen"));
  else
    TStlJagdReportForm::LoadSelectedRecords();
}

void TRptStlJagdstartBerechnenForm::LoadRecord(int nr)
{
  // Indexed by TJagdStand, so the order of the texts has to follow that of its values. jsNiemand
  // has no text and must leave before the lookup.
  const MLText texte[] = {"OK", "+++ Fehler: keine Angaben zum Jagdstart",
                          "+++ Fehler: Teilnehmer dieser Kategorie haben bereits Zielzeiten",
                          "+++ Fehler: der Notstart fehlt oder ist vor dem Jagdstart"};
  // This call sets the starts, the row is only the protocol of it. It comes before LocateGruppe,
  // so the work does not depend on whether a row can be written.
  const TJagdStand stand = SetzeJagdstart(Art.Plan, nr, TeilnDerGruppe(), FPunkte ? &*FPunkte : nullptr);
  if (stand == jsNiemand || !LocateGruppe(nr))
    return;
  TZeile zeile = GruppeZeile().Set(fidText, MLTranslate(texte[stand]));
  if (FPunkte && stand == jsOK)
    zeile.Set(fidZeit, VarToFloatStr(FPunkte->SekundenJePunkt.value(nr), 4));
  zeile.Write(nr);
}
