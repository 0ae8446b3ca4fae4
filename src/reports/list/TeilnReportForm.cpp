#include "reports/list/TeilnReportForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"

#include <QScopeGuard>

void TTeilnReportForm::InitReport()
{
  UseTable(TeilnDB, "Teiln");
  UseTable(RefTeilnDB, "Teiln");
  UseTable(RefTeamDB, "Team");
  UseTable(KatDB, "Kat");
  UseTable(ClubDB, "Club");
  UseTable(AdressDB, "Adress");
  UseTable(BahnenDB, Tabelle::Bahnen);
  ReportMainTable = &TeilnDB;
  UseEtappe();
  gb_ZeitFormat->show();
}

void TTeilnReportForm::OpenDatabase()
{
  TBaseReportForm::OpenDatabase();
  FGruppen.reset();
}

TTeilnQuelle TTeilnReportForm::Quelle(bool nameIsTeam)
{
  return {TeilnDB,      RefTeilnDB, RefTeamDB,    KatDB,        ClubDB, AdressDB,
          ZeitFormat(), nameIsTeam, NameLayout(), xmlListenTyp, Regeln, XMLWahl};
}

void TTeilnReportForm::ForMitglieder(const std::function<void()> &step)
{
  if (TeilnDB.IsNull("TeamIdNr"))
    return;
  const TFilterScope team(RefTeilnDB, "TeamIdNr=" + TeilnDB.Str("TeamIdNr"));
  for (RefTeilnDB.First(); !RefTeilnDB.Eof(); RefTeilnDB.Next())
    step();
}

int TTeilnReportForm::CountMitglieder()
{
  int count = 0;
  ForMitglieder([&] { ++count; });
  return count;
}

// --- groups

void TTeilnReportForm::UseGruppierung(const TGruppierung &gruppierung, const TAuswahl &auswahl)
{
  FGruppierung = &gruppierung;
  ReportWriter.TeilnReportTyp = gruppierung.Typ;
  UseAuswahl(auswahl);
}

void TTeilnReportForm::ShowBahnHinweis()
{
  TBuild(TopPanel).Add<TVNLabel>("lbl_Hinweis", "Beachte: Dieser Bericht ist nur sinnvoll, falls die Bahnzuordnung an "
                                                "allen Tagen identisch ist!");
  TopPanel->show();
}

bool TTeilnReportForm::HatKat(const std::function<bool(const TTable &)> &test)
{
  TTable kat = WKDaten->CreateWKTable("Kat");
  for (OpenDBTable(kat); !kat.Eof(); kat.Next())
    if (test(kat))
      return true;
  return false;
}

bool TTeilnReportForm::HatKatOhneWertung()
{
  return HatKat([](const TTable &kat) { return !kat.Bool("KatDoResult"); });
}

bool TTeilnReportForm::NimmtTeil()
{
  return TeilnDB.Bool(Feld::MldKen[FormEtappe]) && IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB);
}

TGruppen TTeilnReportForm::Gruppieren(const TGruppierung &gruppierung, const std::function<bool()> &nimmtTeil)
{
  const TTeilnQuelle quelle = Quelle();
  TGruppen gruppen;
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
    if (nimmtTeil())
      gruppen.Add(gruppierung.GruppeOf(quelle, FormEtappe), TeilnDB.Int("IdNr"));
  return gruppen;
}

QList<int> TTeilnReportForm::TeilnDerGruppe()
{
  if (!FGruppen) {
    const auto byNumber = qScopeGuard([this] { TeilnDB.SetIndexName({}); });
    SetSubIndex(TeilnDB);
    FGruppen = Gruppieren(*FGruppierung, [this] { return NimmtTeil(); });
  }
  return (*FGruppen)[AuswahlKey];
}

TFelder TTeilnReportForm::GruppenFelder(const QString &suffix)
{
  return FGruppierung->Kopf(AuswahlKey, Quelle(), BahnenDB, suffix);
}
