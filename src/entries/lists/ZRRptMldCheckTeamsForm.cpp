/*
 * Prints for each class the usual team size and the number of teams, then the teams of another
 * size. The sizes come from GetTeamGroessen, which reads through cursors of its own; the tables of
 * the form only supply the texts of class and team.
 */
#include "entries/lists/ZRRptMldCheckTeamsForm.h"

#include "entries/TeamPruefung.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TZRRptMldCheckTeamsForm> Registration;

static constexpr int MaxAufteilung = 5; // runners who can share out the controls of a course

static QString Angabe(const MLText &text, qsizetype zahl)
{
  return MLTranslate(text) + ": " + QString::number(zahl);
}

void TZRRptMldCheckTeamsForm::InitReport()
{
  TTeilnReportForm::InitReport();
  HelpContext = 2210;
  UseListen({{2210001, "Mannschaften pruefen"}});
  UseAuswahl(KatTypAuswahl());
  miFormate->hide();
  fld_MT->hide();
}

void TZRRptMldCheckTeamsForm::LoadRecord(int katNr)
{
  if (!KatDB.Locate("KatNr", katNr))
    return;
  QList<TTeamGroesse> teams = GetTeamGroessen(katNr, FormEtappe);
  const int ueblich = GetUeblicheGroesse(teams);
  ReportWriter.WriteCondFF(4);
  Kopf().Add(KatFelder(KatDB)).Write(katNr);
  // Has to be taken before the teams of the usual size are removed from the list.
  const QString anzahl = Angabe("Anzahl Mannschaften", teams.size());
  Zeile(2)
      .Set(fidText, (ueblich > 0 ? Angabe("Teilnehmer pro Mannschaft", ueblich) + "  //  " : QString()) + anzahl)
      .Write();
  // A usual size of 5 passes without the note, 6 brings it.
  if (WKDaten->IsTeamAuftWK() && ueblich > MaxAufteilung)
    Zeile(2).Set(fidText, "  *** " + Angabe("Aufteilung: max. Anzahl pro Mannschaft", MaxAufteilung)).Write();

  // Sizes 3, 3, 2 and 0 have 3 as the usual one, so lines follow for 2 and 0. The order by start
  // number is kept.
  teams.removeIf([=](const TTeamGroesse &team) { return team.Groesse == ueblich; });
  if (!teams.isEmpty())
    WriteLeer();
  for (const auto &[idNr, groesse] : std::as_const(teams))
    if (TeilnDB.Locate("IdNr", idNr))
      Zeile(1).Add(TeilnFelder(Quelle(true), FormEtappe)).Set(fidAnzahl2, VarToIntStrZero(groesse, false)).Write(idNr);
  WriteLeer();
}
