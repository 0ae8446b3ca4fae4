// What the user does in the window: drawing, separating clubs and giving out start numbers.
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "shell/forms/VNNummernForm.h"
#include "startlists/windows/StlErstellenForm.h"

#include <QRandomGenerator>

// --- drawing

// Only what is shown counts.
TLosRegeln TZRStlErstellenKatForm::PruefeRegeln()
{
  // The list positions go straight into TLosRegeln, so the entries of the combo boxes must stand
  // in the order of its constants. Position 1 of the sort order is passed on as true.
  const TLosRegeln regeln{fld_StlSortItem->currentIndex(), fld_StlSortOrder->currentIndex() == 1,
                          fld_StlVakant->currentIndex()};
  // With time blocks in the plan, or presorting by start block, the choices stand as they are. The
  // checks below concern the other presortings, where drawing vacant places is refused and
  // separating clubs needs a yes.
  if (FFeld->Plan.Zeitbloecke || regeln.Vorsortierung == TLosRegeln::Startblock)
    return regeln;
  if (regeln.Vakant == TLosRegeln::Auslosen) {
    FehlerDlg(this, "Losen von Vakantplaetzen ist nur moeglich mit Vorsortierung nach Startbloecken");
    Abort();
  }
  // A no takes the tick out of the box itself. LoseAus reads the box again for the draw and for
  // the message, so PruefeRegeln has to run before both.
  if (fld_ClubTrennenAuto->isChecked() &&
      !FrageDlg(this, "Verein trennen",
                "Es wird nach einer Rangliste vorsortiert.\\\\nSollen hier wirklich Vereine getrennt werden?"))
    fld_ClubTrennenAuto->setChecked(false);
  return regeln;
}

// Number 0 means all classes or courses, a positive number a single one. The questions all come
// before RunDBStep, so whoever backs out has changed nothing in the database.
void TZRStlErstellenKatForm::LoseAus(int nr)
{
  const TLosRegeln regeln = PruefeRegeln();
  if (TStartfeld(Art(), FormEtappe).IstAusgelost(nr) &&
      !FrageNeinDlg(this, miStlZeiten->text(), "Die Startliste wurde bereits ausgelost.\\\\nTrotzdem weitermachen?"))
    return;
  FrageKatPlan(nr);
  QRandomGenerator zufall = QRandomGenerator::securelySeeded();
  TStartErgebnis ergebnis;
  RunDBStep([&] {
    ergebnis = LoseStartzeiten(Auftrag(nr), regeln,
                               {fld_ClubTrennenAuto->isChecked(), fld_ClubTrennenVorwaerts->isChecked()}, zufall);
  });
  ShowErgebnis(ergebnis, nr);
  // ShowErgebnis has told of the finish times by now, so neither the pair counts nor the check
  // report follow.
  if (ergebnis.HatZielzeiten)
    return;
  if (fld_ClubTrennenAuto->isChecked())
    ShowTrennung(ergebnis.Trennung);
  if (nr == 0)
    ShowPruefBericht();
}

// By course a class can lose what was planned for it, also when nobody has been drawn yet.
void TZRStlErstellenKatForm::FrageKatPlan(int nr)
{
  // Nothing is asked when no class is affected. Abort leaves the calling command as well, so its
  // RunDBStep is not reached after a no.
  const QStringList kats = KatsMitPlan(Auftrag(nr)).values();
  if (!kats.isEmpty() &&
      !FrageNeinDlg(this, miStlZeiten->text(),
                    MLTranslate("Diese Kategorien starten dann nach dem Plan ihrer Bahn und verlieren ihren eigenen:"
                                "\\\\n%1\\\\nTrotzdem weitermachen?")
                        .arg(kats.join(", "))))
    Abort();
}

void TZRStlErstellenKatForm::VerschiebeKat()
{
  FrageKatPlan(Gruppe());
  TStartErgebnis ergebnis;
  RunDBStep([&] { ergebnis = VerschiebeStartzeiten(Auftrag(Gruppe())); });
  ShowErgebnis(ergebnis, Gruppe());
}

void TZRStlErstellenKatForm::Trenne(int nr)
{
  FrageKatPlan(nr);
  TStartErgebnis ergebnis;
  RunDBStep([&] { ergebnis = TrenneVereine(Auftrag(nr), fld_ClubTrennenVorwaerts->isChecked()); });
  ShowErgebnis(ergebnis, nr);
  // With finish times the user has just had that message instead, and the pair counts would say
  // nothing.
  if (!ergebnis.HatZielzeiten)
    ShowTrennung(ergebnis.Trennung);
}

void TZRStlErstellenKatForm::Fertig(int nr)
{
  // The mark is only ever added here: after a command for class 12, a later Fertig(0) leaves it
  // set. Callers pass 0 when they show the check report themselves or when nothing new needs
  // checking.
  FMitBericht |= nr > 0;
  RefreshBoxen(0);
  if (!IstStarterAnsicht())
    return;
  Starter->View->FocusRow(0);
  StarterRowChanged();
}

void TZRStlErstellenKatForm::ShowErgebnis(const TStartErgebnis &ergebnis, int nr)
{
  // Finish times count as "no class changed", so the closing reminder is not set for them. The
  // window is refreshed before the messages appear.
  Fertig(ergebnis.HatZielzeiten ? 0 : nr);
  if (ergebnis.HatZielzeiten)
    return MeldungDlg(this, windowTitle(), "Einige Teilnehmer haben bereits Zielzeiten.");
  if (!ergebnis.OhneStart.isEmpty())
    MeldungDlg(this, windowTitle(),
               MLTranslate("Es konnte keine Startzeit berechnet werden.") + "\r\n" + ergebnis.OhneStart.join(", "));
  if (nr > 0)
    ShowVakant(ergebnis, nr);
}

// Only a class that had some already: their start numbers need a look.
void TZRStlErstellenKatForm::ShowVakant(const TStartErgebnis &ergebnis, int nr)
{
  // Silent when nothing was deleted and either nothing was added or all places of the class are
  // new. With 5 vacant places of which 2 are new, 3 were there before and the message comes; with
  // 5 of 5 new it does not.
  const auto &[neu, geloescht] = ergebnis.Vakant;
  if (IstBahn() || (geloescht == 0 && (neu == 0 || neu == GruppeOf(nr)->Vakant.toInt())))
    return;
  MeldungDlg(this, windowTitle(),
             MLTranslate("Kategorie") + ' ' + GetKatLangStr(nr, KatDB) + "\r\n" +
                 MLTranslate(neu > 0 ? MLText("Vakantplaetze wurden hinzugefuegt.")
                                     : MLText("Vakantplaetze wurden geloescht.")) +
                 ' ' + QString::number(neu + geloescht) + "\r\n" +
                 MLTranslate("Bitte ueberpruefen Sie die Vakantplaetze auf ihre Startnummern."));
}

void TZRStlErstellenKatForm::ShowTrennung(const TTrennung &trennung)
{
  MeldungDlg(this, "Verein trennen",
             MLTranslate("Paare wurden getrennt.") + ' ' + QString::number(trennung.Getrennt) + "\r\n" +
                 MLTranslate("Paare konnten nicht getrennt werden.") + ' ' + QString::number(trennung.Geblieben));
}

// --- start numbers

void TZRStlErstellenKatForm::NummeriereAlle()
{
  // StlStartNrKat remembers which way of numbering ran last: true after this command, false after
  // NummeriereClubs. Each of the two asks before it replaces the work of the other.
  if (!WKDaten->StlStartNrKat &&
      !FrageDlg(this, "Startnummern vergeben",
                "Die Startnummern wurden zuletzt vereinsweise vergeben.\\\\nSind Sie sicher, dass Sie das aendern "
                "wollen?"))
    return;
  const auto wahl = AskStartNrWahl(this, {.Nr = WKDaten->StlStartNr1, .Aufsteigend = FNrWahl.Aufsteigend});
  if (!wahl)
    return;
  FNrWahl = *wahl;
  RunDBStep([&] { NummeriereStarter(Auftrag(0), wahl->Nr, wahl->Aufsteigend); });
  // Remembered after the step has returned, so a cancelled dialog leaves the old way and the old
  // first number in place.
  WKDaten->StlStartNrKat = true;
  WKDaten->StlStartNr1 = wahl->Nr;
  Fertig(0);
  ShowPruefBericht();
}

void TZRStlErstellenKatForm::NummeriereClubs()
{
  // A stored first number of 0 asks nothing, even if StlStartNrKat is set.
  if (WKDaten->StlStartNrKat && WKDaten->StlStartNr1 > 0 &&
      !FrageDlg(this, "Startnummern vergeben",
                JeArt("Die Startnummern wurden zuletzt kategorienweise vergeben.\\\\nSind Sie sicher, dass Sie das "
                      "aendern wollen?",
                      "Die Startnummern wurden zuletzt nach Bahnen vergeben.\\\\nSind Sie sicher, dass Sie das aendern "
                      "wollen?")))
    return;
  // At least 1 is proposed, because 0 or less coming back from the dialog ends the command.
  const int nr = AskStartNr(this, miStlStartNrClub, std::max(1, WKDaten->StlStartNr1));
  if (nr <= 0)
    return;
  RunDBStep([&] { NummeriereVereine(nr); });
  WKDaten->StlStartNrKat = false;
  WKDaten->StlStartNr1 = nr;
  Fertig(0);
  ShowPruefBericht();
}

// The order into which the runners of a mass start were dragged is only in the grid.
void TZRStlErstellenKatForm::NummeriereKat()
{
  const TPlanGruppe *gruppe = GruppeOf(Gruppe());
  if (!gruppe)
    return;
  const int nr = gruppe->Nr, bisher = GetErsteStartNr(Auftrag(nr));
  TStartNrWahl wahl{.Nr = bisher, .Aufsteigend = FNrWahl.Aufsteigend};
  int naechste = 0;
  if (gruppe->IstMassenstart()) {
    wahl = {.Nr = AskStartNr(this, miStlStartNrKat, std::max(1, bisher))};
    if (wahl.Nr <= 0)
      return;
    // Rows without a runner carry the id 0. They are taken out so that NummeriereFolge receives
    // runners alone, in the order of the grid.
    QList<int> folge = Starter->IdNrs();
    folge.removeAll(0);
    RunDBStep([&] { naechste = NummeriereFolge(Auftrag(nr), wahl.Nr, folge); });
  } else {
    const auto neu = AskStartNrWahl(this, wahl);
    if (!neu)
      return;
    wahl = *neu;
    RunDBStep([&] { naechste = NummeriereStarter(Auftrag(nr), wahl.Nr, wahl.Aufsteigend); });
  }
  FNrWahl = wahl;
  Fertig(nr);
  // The first number and the value returned by the numbering bound the check for duplicates. If
  // they are unique, no report opens now; Fertig has already marked it for later, as nr stands for
  // a single class or course.
  if (SindNummernEindeutig(wahl.Nr, naechste))
    return;
  FehlerDlg(this, "Es wurden Startnummern doppelt vergeben.\\\\nBitte ueberpruefen!");
  ShowPruefBericht();
}

// Free slots count among the first ones.
void TZRStlErstellenKatForm::VergebeXStartNr()
{
  const auto wahl = AskXStartNrWahl(this, FXNrWahl);
  if (!wahl)
    return;
  FXNrWahl = *wahl;
  QList<int> folge = Starter->IdNrs();
  // Descending turns the list round, not the counting: the last row gets wahl->Nr, the one above
  // it the next higher number. "The first ones" are then counted from the bottom of the grid.
  if (!wahl->Aufsteigend)
    std::ranges::reverse(folge);
  QHash<int, std::optional<int>> nummern;
  // The position i moves on for free slots too, the number nr for runners alone. With ids 5, 0, 7,
  // 8, first number 100 and the first 2 wanted, 5 gets 100, the free slot uses up the second
  // place, and 7 and 8 get no number.
  for (int i = 0, nr = wahl->Nr; i < folge.size(); ++i)
    if (folge[i] > 0) {
      const bool istDabei = wahl->NurDieErsten < 0 || i < wahl->NurDieErsten;
      // Runners beyond the limit are still entered, with an empty value, so that SetzeXStartNr
      // hears of them as well.
      nummern.insert(folge[i], istDabei ? std::optional(nr) : std::nullopt);
      ++nr;
    }
  RunDBStep([&] { SetzeXStartNr(FormEtappe, wahl->Text, nummern); });
  Fertig(Gruppe());
}

void TZRStlErstellenKatForm::LoescheXStartNr()
{
  // Taking the numbers away is the same call as giving them out, with an empty text and no number
  // for each id in the grid.
  QHash<int, std::optional<int>> nummern;
  for (const int idNr : Starter->IdNrs())
    nummern.insert(idNr, std::nullopt);
  RunDBStep([&] { SetzeXStartNr(FormEtappe, {}, nummern); });
  Fertig(Gruppe());
}
