/*
 * Ranks all runners of a course in one list and exports each course as if it were a class.
 * LoadRecord takes the participants of the group, ranks them and writes a header and the lines,
 * with the class data for the course coming from KatDerBahn.
 */
#include "results/lists/TolvaRptErgBahnenForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/XMLText.h"

static const TFormRegistration<TTolvaRptErgBahnenForm> Registration;

static const TListen BahnenListen = {
    {5500013, "Ergebnis nach Bahnen", "Ergebnis", elMitTeams},
    {5500011, "Vorlaeufiges Ergebnis nach Bahnen", "Vorlaeufiges Ergebnis", elVorlaeufig},
    {5500012, "Vorlaeufiges Ergebnis nach Bahnen", "Vorlaeufiges Ergebnis", elVorlaeufig | elZweiZeilen},
    {5500014, "Zwischenzeiten nach Bahnen", "Zwischenzeiten Ergebnis", elSplits},
};

void TTolvaRptErgBahnenForm::InitReport()
{
  TTolvaRptErgBaseForm::InitReport();
  UseErgListen(BahnenListen);
  UseGruppierung(NachBahnen);
  UseXMLResultList();
}

void TTolvaRptErgBahnenForm::BuildSettings(TBuild &panel)
{
  TTolvaRptErgBaseForm::BuildSettings(panel);
  AddWieviele(panel, "pro Bahn");
  // Both ids have to be entries of BahnenListen, as the checkbox switches between them.
  AddZweiZeilen(panel, 5500011, 5500012);
  Automatik.Build(panel);
}

void TTolvaRptErgBahnenForm::LoadRecord(int bahnNr)
{
  const QList<int> teiln = TeilnDerGruppe();
  const TRangfolge rang = Rangieren(ErgebnisseOf(teiln), Wieviele.Wahl());
  // A course without results gets no header either.
  if (rang.MitErgebnis == 0)
    return;
  const TKatInfo kat = KatDerBahn(teiln);
  CheckKatPageBreak(bahnNr);
  BahnKopf(bahnNr, rang, kat).Set(fidZeit, StandText()).Write(bahnNr);
  WriteLeer();
  // If EtOK is not set the runners are still listed, but without places.
  LoadPlatzListe(rang, kat.EtOK);
}

QString TTolvaRptErgBahnenForm::LoadExportXMLGroup(int bahnNr)
{
  TXMLText xml;
  xml.Add(LoadExportXMLV3BahnAsKat(bahnNr, BahnenDB));
  xml.Add(Wertung->XMLBahn(bahnNr));
  return xml.Text();
}
