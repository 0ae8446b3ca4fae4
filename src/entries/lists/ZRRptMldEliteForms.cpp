/*
 * Checks whether classes are ready for the elite distribution, and then runs or reports it. A
 * class names its replacement class in Num3, and its limit is the number of entrants of stage 1.
 * The second form builds on the first: its buttons call Run, which notes in IsAction whether to
 * distribute or just to report, and starts a refresh. DoBeforeLoad then decides whether the load
 * may go on, and LoadRecord takes one class at a time, gets its ranked places and writes a line
 * for each runner found.
 */
#include "entries/lists/ZRRptMldEliteForms.h"

#include "entries/EliteVerteilung.h"
#include "entries/Meldungen.h"
#include "entries/lists/RangFelder.h"
#include "eventdb/event/OLLookups.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/grid/GridView.h"

static const TFormRegistration<TZRRptMldEliteForm, TZRRptMldEliteVerteilenForm> Registration;

static TAuswahl EliteAuswahl()
{
  TAuswahl auswahl = KatTypAuswahl();
  // The new column goes in front of the last one, so the list from KatTypAuswahl must not be
  // empty: the position would be -1.
  auswahl.Columns.insert(auswahl.Columns.size() - 1, TGridColumnDef{"Num3", "Ersatzkategorie", 120});
  // The cell holds just a class number; this turns it into the short name by a lookup in the class
  // table.
  auswahl.Texte["Num3"] = [](const TGridRecord &kat, TAuswahlDaten &daten) {
    return GetKatKurzStr(kat.Value("Num3"), daten.Table("Kat"));
  };
  return auswahl;
}

// --- the check list

void TZRRptMldEliteForm::InitReport()
{
  TTeilnReportForm::InitReport();
  HelpContext = 2170;
  UseListen({{2170001, "Elite-Meldungen verteilen - Uebersicht"}});
  UseTable(EliteKatDB, "Kat");
  UseTable(KatTypDB, "KatTyp");
  UseAuswahl(EliteAuswahl());
  TBuild(spAuswahl->AuswahlMenu).Add(VN(cb_RelevantKat), "Nur die relevanten Kategorien");
  Connect(cb_RelevantKat, &TVNCheckbox::Changed, this, &TZRRptMldEliteForm::cb_RelevantKatClick);
  gb_ZeitFormat->hide();
  fld_MT->hide();
}

// While the box is checked, the classes with a Num3 are selected and the choice by class type is
// locked, so the two cannot compete. Unchecking hands the selection back to SelectSchnell.
void TZRRptMldEliteForm::cb_RelevantKatClick()
{
  spAuswahl->fld_KatTyp->setEnabled(!cb_RelevantKat->isChecked());
  if (cb_RelevantKat->isChecked())
    spAuswahl->SelectWhere([](const TGridRecord &kat) { return !kat.Value("Num3").isNull(); });
  else
    spAuswahl->SelectSchnell();
}

TFelder TZRRptMldEliteForm::EliteFelder()
{
  // A Num3 of 0 or less counts as no replacement class and becomes a null value, which gives an
  // empty number field.
  const QVariant ersatz = EliteKatDB.Int("Num3") > 0 ? EliteKatDB.Value("Num3") : QVariant();
  return KatFelder(EliteKatDB) + TFelder{{fidKatTyp, GetKatTypName(EliteKatDB.Value("KatTyp1"), KatTypDB)},
                                         {fidMaxTeiln, VarToIntStrZero(EliteKatDB.Value(Feld::KatAnzTeiln[1]), false)},
                                         {fidErsatzKatNr, ersatz.toString()},
                                         {fidErsatzKatKurz, GetKatKurzStr(ersatz, KatDB)},
                                         {fidErsatzKatLang, GetKatLangStr(ersatz, KatDB)}};
}

void TZRRptMldEliteForm::LoadRecord(int katNr)
{
  if (!EliteKatDB.Locate("KatNr", katNr))
    return;
  // Both the replacement class and the limit have to be there. Just a null limit counts as
  // missing, a stored 0 does not.
  const bool isComplete = HatErsatzKat(EliteKatDB) && !EliteKatDB.IsNull(Feld::KatAnzTeiln[1]);
  TZeile zeile = Zeile(1).Add(EliteFelder());
  zeile.Set(fidKatNr, VarToIntStrZero(katNr, false)).Set(fidAnzahl, CountElite(EliteKatDB).Text());
  zeile.Set(fidText, isComplete ? MLTranslate("OK") : "*** " + MLTranslate("Eingabe fehlt")).Write(katNr);
}

// --- the distribution

void TZRRptMldEliteVerteilenForm::InitReport()
{
  TZRRptMldEliteForm::InitReport();
  UseListen({{2170002, "Elite-Meldungen verteilen"}});
  UseLogWindow();
  TBuild buttons =
      UseStartLeiste("Falls noetig, aendern Sie die Auswahl der Kategorien.\\\\nKlicken Sie dann auf Start!");
  buttons.Add(VN(btn_Start), "Start_Action", "Meldungen verteilen fuer die ausgewaehlten Kategorien",
              [this] { Run(true); });
  buttons.Add<TVNButton>("btn_Report", "Bericht", "Bericht anzeigen ueber den aktuellen Stand", [this] { Run(false); });
  buttons.Stretch();
}

void TZRRptMldEliteVerteilenForm::BuildSettings(TBuild &panel)
{
  gb_Settings->SetCaption("Verteilen");
  TBuild sort = panel.Panel("gb_Sort", "Sortierung Ranglistenpunkte");
  sort.Add(VN(rb_PunkteAb), "absteigend");
  sort.Add(VN(rb_PunkteAuf), "aufsteigend");
  Optionen.AddChoice({rb_PunkteAuf, rb_PunkteAb}, "MldEliteS", "Sorting", 1);
}

void TZRRptMldEliteVerteilenForm::Run(bool isAction)
{
  // Has to be set before the refresh, because DoBeforeLoad and LoadRecord read it.
  IsAction = isAction;
  DoRefresh();
}

void TZRRptMldEliteVerteilenForm::DoBeforeLoad()
{
  WriteLeer();
  const QString titel = IsAction ? ReportWriter.ListTitel : MLTranslate("Bericht ueber den Ist-Zustand");
  ReportWriter.WriteLog('\1' + titel + "  " + LongTimeText());
  ReportWriter.WriteLog(" ");
  if (!MayRun()) {
    ReportWriter.WriteLog(MLTranslate("+++ Aktion abgebrochen"), true);
    Abort();
  }
}

// Finish times rule the run out. Start times leave the decision to the user, who is not asked at
// all when nobody has one.
bool TZRRptMldEliteVerteilenForm::MayRun()
{
  if (HatJemandZeit(Feld::Ziel)) {
    FehlerDlg(this, "Es sind bereits Zielzeiten vorhanden.\\\\nEs ist keine Verteilung mehr moeglich.");
    return false;
  }
  return !HatJemandZeit(Feld::Start) ||
         FrageNeinDlg(this, ReportWriter.ListTitel,
                      "Die Startliste wurde bereits ausgelost.\\\\nTrotzdem weitermachen?");
}

// Looks at the stage of the form and stops at the first runner with a time. It moves the cursor of
// TeilnDB, so callers must not count on their row afterwards.
bool TZRRptMldEliteVerteilenForm::HatJemandZeit(const TEtappeName &feld)
{
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
    if (ZeitFeld(TeilnDB, feld[FormEtappe]) != KeineZeit)
      return true;
  return false;
}

void TZRRptMldEliteVerteilenForm::LoadRecord(int katNr)
{
  if (!EliteKatDB.Locate("KatNr", katNr))
    return;
  ReportWriter.WriteCondFF(10);
  WriteLeer();
  Kopf().Add(EliteFelder()).Write();
  if (IsAction && !HatErsatzKat(EliteKatDB))
    return ReportWriter.WriteLog("*** " + MLTranslate("Keine Ersatzkategorie definiert"));

  const QList<TElitePlatz> plaetze = IsAction ? Verteilen() : RangiereElite(EliteKatDB, rb_PunkteAuf->isChecked());
  bool isUeberLimit = false;
  for (const TElitePlatz &platz : plaetze) {
    // std::exchange stores the new flag and returns the old one, so the test holds where the flag
    // changes. Flags of false, false, true put the blank line before the third runner. It stands
    // left of the && so that the flag is kept up to date in a report too.
    if (std::exchange(isUeberLimit, platz.IsUeberLimit) != platz.IsUeberLimit && IsAction)
      WriteLeer();
    if (TeilnDB.Locate("IdNr", platz.IdNr))
      LoadTeiln(platz);
  }
  if (!plaetze.isEmpty())
    WriteLeer();
}

QList<TElitePlatz> TZRRptMldEliteVerteilenForm::Verteilen()
{
  try {
    return VerteileElite(EliteKatDB, rb_PunkteAuf->isChecked());
  } catch (const EDatabaseError &error) {
    // simplified() folds line breaks into blanks, which keeps the message on one log line. The
    // exception then goes on, so a failed distribution is not taken for an empty one.
    ReportWriter.WriteLog("*** " + error.Message.simplified());
    throw;
  }
}

// A star marks who is in another class than his place gives him.
void TZRRptMldEliteVerteilenForm::LoadTeiln(const TElitePlatz &platz)
{
  // Without a replacement class nobody counts as being in it. That happens in a report, as a
  // distribution has already left such a class.
  const bool isInErsatz = !EliteKatDB.IsNull("Num3") && TeilnDB.Int("KatNr") == EliteKatDB.Int("Num3");
  TZeile zeile = Zeile(1).Add(TeilnFelder(Quelle(), FormEtappe)).Add(PersonFelder(TeilnDB, FormEtappe));
  zeile.Add(RangFelder(TeilnDB, KatDB));
  // A runner over the limit who is already in the replacement class compares true with true and
  // gets no star; one over the limit but still in the first class gets "* " before his place.
  zeile.Set(fidNr, (isInErsatz != platz.IsUeberLimit ? "* " : "") + QString::number(platz.Platz)).Write(platz.IdNr);
}
