/*
 * Prints the stored start plan as an overview and checks it for gaps and clashes, by class or by
 * course. Art() decides which of the two a form works on. Each LoadReport builds a fresh plan
 * without chasing starts and hands it to its helpers. The checks run as sections through
 * Abschnitt, which judges by FGefunden whether anything was found, so whatever writes a row has to
 * count there. KatDB and BahnenDB are shared and moved by the helpers, so a record must be located
 * right before it is read.
 */
#include "startlists/lists/StlOrganisationLists.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/event/Zeitlimit.h"
#include "eventdb/export/TeilnExport.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"
#include "scoring/ScoreChipSatz.h"

static const TFormRegistration<TZRRptStlOrganisationKatForm> KatListe;
static const TFormRegistration<TTolvaRptStlOrganisationKatForm> ScoreKatListe;
static const TFormRegistration<TZRRptStlOrganisationBahnForm> BahnListe;
static const TFormRegistration<TZRRptStlOrganisationKatPruefenForm> KatPruefung;
static const TFormRegistration<TZRRptStlOrganisationBahnPruefenForm> BahnPruefung;

namespace {
constexpr int ScoreAppId = 3;
} // namespace

void TStlReportForm::UsePlan(const TListe &liste)
{
  HelpContext = IstBahn() ? 4030 : 4010;
  UseListen({liste});
  UseAufruferEtappe();
  UseTable(KatDB, "Kat");
  UseTable(BahnenDB, Tabelle::Bahnen);
  UseTable(PosbesDB, Tabelle::PosBes);
  gb_ZeitFormat->show();
}

void TStlReportForm::WriteTyp()
{
  const MLText typ = WKDaten->StlOrgZeitBlock ? "Zeitbloecke verwenden" : "Keine Zeitbloecke verwenden";
  Kopf().Set(fidText, MLTranslate("Typ der Startlisten-Organisation") + ": " + MLTranslate(typ)).Write();
}

// FGefunden is cleared before suche runs and read after it, so nichts is written only if no row
// was counted. The whole form has one counter, so sections cannot be nested. A suche that writes
// column headings with WriteSpalten has to set it back to 0 itself, or the heading would count as
// a find.
void TStlReportForm::Abschnitt(const MLText &titel, const MLText &nichts, const std::function<void()> &suche)
{
  WriteKopf(titel);
  WriteLeer();
  FGefunden = 0;
  suche();
  if (FGefunden == 0)
    WriteKopf(nichts);
  WriteLeer(2);
}

// Chasing starts are computed, not planned; they have lists of their own.
static TStartplan OhneJagdstart(const TPlanArt &art, int etappe)
{
  TStartplan plan(art, etappe);
  plan.Gruppen.removeIf([](const TPlanGruppe &gruppe) { return gruppe.IstJagdstart; });
  return plan;
}

// --- overview

void TZRRptStlOrganisationKatForm::LoadReport()
{
  const TStartplan plan = OhneJagdstart(Art(), FormEtappe);
  // Only this copy loses the groups with no first start. The plan stays whole for LetzterStart.
  QList<TPlanGruppe> gruppen = plan.Gruppen;
  gruppen.removeIf([](const TPlanGruppe &gruppe) { return gruppe.StartZ1 >= KeineZeit; });
  // Within a box the offset counts before the first start: offset 0 at 10:20 comes before offset 1
  // at 10:01. The group number at the end settles ties, so the order is the same at each refresh.
  std::ranges::sort(gruppen, {}, [](const TPlanGruppe &g) {
    return std::tuple(g.Box, g.Versatz(), g.StartZ1, g.StartInt, g.Startplatz, g.Nr);
  });
  WriteLeer();
  if (gruppen.isEmpty())
    WriteKopf("*** keine Angaben zur Startlisten-Organisation gefunden");
  else
    WriteTyp();
  for (int i = 0; i < gruppen.size(); ++i) {
    // A blank line goes before the first group and at each change of box. This works only because
    // the box is the first key of the sort.
    if (i == 0 || gruppen[i].Box != gruppen[i - 1].Box)
      WriteLeer();
    GruppeZeile(plan, gruppen[i]).Write();
  }
  WriteLeer();
}

TZeile TZRRptStlOrganisationKatForm::GruppeZeile(const TStartplan &plan, const TPlanGruppe &gruppe)
{
  TZeile zeile = Zeile(1);
  zeile.Set(fidStartbox, VarToIntStrZero(gruppe.Box, false))
      .Set(fidStartzeit, UhrzeitText(gruppe.StartZ1))
      .Set(fidLetzteStartzeit, UhrzeitText(plan.LetzterStart(gruppe)))
      .Set(fidStartintervall, ZeitText(gruppe.StartInt))
      .Set(fidAnzahl, gruppe.Anz);
  // By course the group number is already the course number. By class it is the key of KatDB, and
  // the course comes from the class record for this stage.
  QVariant bahnNr = gruppe.Nr;
  if (!IstBahn() && KatDB.Locate("KatNr", gruppe.Nr)) {
    bahnNr = KatDB.Value(Feld::BahnNr[FormEtappe]);
    zeile.Set(fidKatLang, KatDB.Str("KatLang"))
        .Set(fidKatKurz, gruppe.Name)
        .Set(fidStartPlatz, VarToIntStrZero(gruppe.Startplatz, false))
        .Set(fidVakantplaetze, gruppe.Vakant.toString());
  }
  // A class with no course set keeps its row, just without the course fields.
  if (!bahnNr.isNull() && BahnenDB.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    zeile.Set(fidBahn, BahnenDB.Str("Bez"))
        .Set(fidBahnLaenge, GetBahnLaengeStr(BahnenDB))
        .Set(fidCodeNr, VarToIntStrZero(BahnenDB.Value("CodeNr1"), false));
  return zeile;
}

TZeile TTolvaRptStlOrganisationKatForm::GruppeZeile(const TStartplan &plan, const TPlanGruppe &gruppe)
{
  TZeile zeile = TZRRptStlOrganisationKatForm::GruppeZeile(plan, gruppe);
  // The course number and the time limit below are read from the class record, so KatDB has to
  // stand on it. If there is none, the row of the base is returned as it is.
  if (!KatDB.Locate("KatNr", gruppe.Nr))
    return zeile;
  // Only the controls are taken over, as the base has already set the name and length of the
  // course.
  for (const TFeldWert &feld : ScoreBahnFelder(KatDB.Value(Feld::BahnNr[FormEtappe]), BahnenDB, PosbesDB))
    if (feld.FeldId == fidBahnPosten)
      zeile.Set(fidBahnPosten, feld.Text);
  return zeile.Set(fidZeitlimit, ZeitlimitText(KatDB, FormEtappe, ZeitFormat()));
}

// --- check

void TZRRptStlOrganisationKatPruefenForm::LoadReport()
{
  const TStartplan plan = OhneJagdstart(Art(), FormEtappe);
  WriteLeer();
  WriteTyp();
  WriteLeer(2);
  PruefeVollstaendig(plan);
  if (IstBahn())
    PruefeVakant();
  PruefeMassenstarts(plan);
  // With no planned group the remaining checks have nothing to compare. The empty search leaves
  // the count at 0, so Abschnitt writes its second text, and the report ends here.
  if (std::ranges::none_of(plan.Gruppen, &TPlanGruppe::IstGeplant)) {
    Abschnitt("Ueberschneidung von Startzeiten",
              IstBahn() ? MLText("+++ keine Bahnen mit Startzeiten gefunden")
                        : MLText("+++ keine Kategorien mit Startzeiten gefunden"),
              [] {});
    return;
  }
  PruefeBoxen(plan);
  if (AppCfg->AppId != ScoreAppId) // there everybody chooses his first control
    PruefeErstePosten(plan);
  if (IstBahn())
    return;
  PruefeGleicheBahn(plan);
  PruefeStartplaetze(plan);
}

void TZRRptStlOrganisationKatPruefenForm::WriteName(const QString &name)
{
  // The count tells Abschnitt that the section is not empty.
  ++FGefunden;
  Zeile(1).Set(IstBahn() ? fidBahn : fidKatLang, name).Write();
}

void TZRRptStlOrganisationKatPruefenForm::WriteSpalten(const QString &links, const QString &start, const QString &namen,
                                                       const QString &bahn)
{
  // Counts each call, headings too. The names go to the course column in a report by course, else
  // to the class column. An empty bahn is not written, as it would wipe the names in a report by
  // course.
  ++FGefunden;
  TZeile zeile = Zeile(2).Set(fidStartbox, links).Set(fidStartzeit, start);
  zeile.Set(IstBahn() ? fidBahn : fidKatLang, namen);
  if (!bahn.isEmpty())
    zeile.Set(fidBahn, bahn);
  zeile.Write();
}

void TZRRptStlOrganisationKatPruefenForm::PruefeVollstaendig(const TStartplan &plan)
{
  Abschnitt(IstBahn() ? MLText("Bahnen mit unvollstaendigen Angaben")
                      : MLText("Kategorien mit unvollstaendigen Angaben"),
            "+++ keine Fehler", [&] {
              // These are the groups that the overview leaves out. For a class gruppe.Name is the
              // short name, so the long one is looked up.
              for (const TPlanGruppe &gruppe : plan.Gruppen)
                if (gruppe.StartZ1 >= KeineZeit)
                  WriteName(IstBahn() ? gruppe.Name : GetKatLangStr(gruppe.Nr, KatDB));
            });
}

void TZRRptStlOrganisationKatPruefenForm::PruefeVakant()
{
  Abschnitt("Kategorien mit fehlerhaften oder fehlenden Vakantplaetzen", "+++ keine Fehler", [&] {
    const QHash<int, int> vakante = ZaehleVakantplaetze();
    // A class is listed when its number is null or differs from the count. One that the count does
    // not know gives 0 from value(): a stored 0 then passes, a stored 2 is reported. The reserve
    // class is left out.
    for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
      if (const int katNr = KatDB.Int("KatNr");
          katNr != ReserveKatNr && (KatDB.IsNull("Vakant") || KatDB.Int("Vakant") != vakante.value(katNr)))
        WriteName(KatDB.Str("KatLang"));
    // The hint follows only a find. WriteKopf does not count, so it leaves the result of the
    // section alone.
    if (FGefunden > 0)
      WriteKopf("Zur Behandlung von Vakantplaetzen lesen Sie bitte die Kontext-Hilfe!");
  });
}

void TZRRptStlOrganisationKatPruefenForm::PruefeMassenstarts(const TStartplan &plan)
{
  Abschnitt(IstBahn() ? MLText("Bahnen mit Startintervall 0 (Massenstart)")
                      : MLText("Kategorien mit Startintervall 0 (Massenstart)"),
            "+++ keine gefunden", [&] {
              for (const TPlanGruppe &gruppe : plan.Gruppen)
                if (gruppe.IstMassenstart())
                  WriteName(IstBahn() ? gruppe.Name : GetKatLangStr(gruppe.Nr, KatDB));
            });
}

void TZRRptStlOrganisationKatPruefenForm::PruefeBoxen(const TStartplan &plan)
{
  Abschnitt("Ueberschneidung von Startzeiten", "+++ keine Fehler",
            [&] { WriteKollisionen("Box", plan.Kollisionen()); });
}

void TZRRptStlOrganisationKatPruefenForm::WriteKollisionen(const MLText &ort,
                                                           const QList<TStartplan::TKollision> &kollisionen)
{
  // The heading uses WriteSpalten to stand in the same columns as the rows. That counts it, hence
  // the reset before the first row.
  WriteSpalten(MLTranslate(ort), MLTranslate("Start"),
               MLTranslate(IstBahn() ? MLText("Bahnen") : MLText("Kategorien")));
  WriteLeer();
  FGefunden = 0;
  for (const TStartplan::TKollision &each : kollisionen)
    WriteSpalten(QString::number(each.Ort), UhrzeitText(each.Start), each.Namen.join("  "));
}

// False for an empty group, for a class whose runners have individual courses, and for a course
// that is not set or has no record. BahnenDB may be read only after true, as otherwise it can
// still stand on the course of another group.
bool TZRRptStlOrganisationKatPruefenForm::FindBahn(const TPlanGruppe &gruppe)
{
  if (gruppe.IstLeer())
    return false;
  QVariant bahnNr = gruppe.Nr;
  if (!IstBahn()) {
    if (!KatDB.Locate("KatNr", gruppe.Nr) || KatDB.Bool(Feld::BahnIndividuell[FormEtappe]))
      return false;
    bahnNr = KatDB.Value(Feld::BahnNr[FormEtappe]);
  }
  return !bahnNr.isNull() && BahnenDB.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1});
}

void TZRRptStlOrganisationKatPruefenForm::PruefeErstePosten(const TStartplan &plan)
{
  // Here the first control takes the place of the box: the function names it for each group, or
  // gives 0 when FindBahn has no course.
  const auto postenOf = [&](const TPlanGruppe &gruppe) { return FindBahn(gruppe) ? BahnenDB.Int("CodeNr1") : 0; };
  Abschnitt(IstBahn() ? MLText("Bahnen mit gleichem 1. Posten") : MLText("Kategorien mit gleichem 1. Posten"),
            "+++ keine gefunden", [&] { WriteKollisionen("Posten", plan.Kollisionen(postenOf)); });
}

void TZRRptStlOrganisationKatPruefenForm::PruefeGleicheBahn(const TStartplan &plan)
{
  // The same search with the course number as the place, which brings together classes that share
  // a course.
  const auto bahnOf = [&](const TPlanGruppe &gruppe) { return FindBahn(gruppe) ? BahnenDB.Int("BahnNr") : 0; };
  Abschnitt("Kategorien mit gleicher Bahn", "+++ keine gefunden", [&] {
    WriteSpalten({}, MLTranslate("Start"), MLTranslate("Kategorien"), MLTranslate("Bahn"));
    WriteLeer();
    FGefunden = 0;
    for (const TStartplan::TKollision &each : plan.Kollisionen(bahnOf)) {
      // While the collisions were gathered, bahnOf moved BahnenDB from group to group, so the
      // course of this row must be located again before its name is read.
      BahnenDB.Locate("BahnNr;TbNr", QVariantList{each.Ort, 1});
      WriteSpalten({}, UhrzeitText(each.Start), each.Namen.join("  "), BahnenDB.Str("Bez"));
    }
  });
}

void TZRRptStlOrganisationKatPruefenForm::PruefeStartplaetze(const TStartplan &plan)
{
  const auto hatPlatz = [](const TPlanGruppe &gruppe) { return gruppe.Startplatz > 0; };
  Abschnitt("Kategorien ohne Startplatz", "+++ keine gefunden", [&] {
    // A missing place matters only when places are in use. With places 1, 2 and 0 the third class
    // is listed; with 0 for all of them the section finds nothing.
    if (std::ranges::any_of(plan.Gruppen, hatPlatz))
      for (const TPlanGruppe &gruppe : plan.Gruppen)
        if (!hatPlatz(gruppe))
          WriteName(GetKatLangStr(gruppe.Nr, KatDB));
  });
  Abschnitt("Startboxen mit mehreren Startplaetzen", "+++ keine gefunden", [&] {
    WriteSpalten({}, MLTranslate("Box"), MLTranslate("Startplaetze"));
    WriteLeer();
    FGefunden = 0;
    const QMap<int, QList<int>> boxen = plan.Startplaetze();
    // One place per box is normal, so only more are listed: box 2 with places 1 and 3 gives 1,3.
    // The box number stands in the column for start times, under the heading written above.
    for (auto box = boxen.cbegin(); box != boxen.cend(); ++box)
      if (box->size() > 1) {
        QStringList plaetze;
        for (const int platz : *box)
          plaetze += QString::number(platz);
        WriteSpalten({}, QString::number(box.key()), plaetze.join(','));
      }
  });
}
