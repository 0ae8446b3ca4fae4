#include "scoreresults/TolvaRptErgBahnenForm.h"

#include "eventdb/event/TeilnHelpers.h"

static const TFormRegistration<TTolvaRptErgBahnenForm> Registration;

static const TListen Listen = {
    {5500013, "Ergebnis nach Bahnen", "Ergebnis", elMitTeams},
    {5500011, "Vorlaeufiges Ergebnis nach Bahnen", "Vorlaeufiges Ergebnis", elVorlaeufig},
    {5500012, "Vorlaeufiges Ergebnis nach Bahnen", "Vorlaeufiges Ergebnis", elVorlaeufig | elZweiZeilen},
    {5500014, "Zwischenzeiten nach Bahnen", "Zwischenzeiten Ergebnis", elSplits},
};

void TTolvaRptErgBahnenForm::InitReport()
{
  TTolvaRptErgBaseForm::InitReport();
  UseErgListen(Listen);
  UseGruppierung(NachBahnen);
}

void TTolvaRptErgBahnenForm::BuildSettings(TBuild &panel)
{
  TTolvaRptErgBaseForm::BuildSettings(panel);
  AddWieviele(panel, "pro Bahn");
  AddZweiZeilen(panel, 5500011, 5500012);
}

bool TTolvaRptErgBahnenForm::NimmtTeil()
{
  const bool hasStart = ZeitFeld(TeilnDB, Feld::Start[FormEtappe]) != KeineZeit;
  return (hasStart || TeilnDB.Bool(Feld::MldKen[FormEtappe])) && IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB);
}

void TTolvaRptErgBahnenForm::LoadRecord(int bahnNr)
{
  const QList<int> teiln = TeilnDerGruppe();
  const TRangfolge rang = Rangieren(ErgebnisseOf(teiln), Wieviele.Wahl());
  if (rang.MitErgebnis == 0)
    return;
  const TKatInfo kat = KatOf(teiln.last()); // speaks for the whole course
  CheckKatPageBreak(bahnNr);
  TZeile kopf = Kopf().Add(GruppenFelder(AnzahlText(rang, kat.EtOK)));
  kopf.Set(fidBahnPosten, PostenText(bahnNr)).Set(fidZeitlimit, ZeitText(kat.ZeitLimit)).Set(fidZeit, StandText());
  kopf.Write(bahnNr);
  WriteLeer();
  LoadPlatzListe(rang, kat.EtOK);
}
