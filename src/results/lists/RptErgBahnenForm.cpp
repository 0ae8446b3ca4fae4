#include "results/lists/RptErgBahnenForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/XMLText.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgBahnenForm, NachPunkten>("TTolvaRptErgBahnenForm"),
};

static const TListen BahnenListen = {
    {5500013, "Ergebnis nach Bahnen", "Ergebnis", elMitTeams},
    {5500011, "Vorlaeufiges Ergebnis nach Bahnen", "Vorlaeufiges Ergebnis", elVorlaeufig},
    {5500012, "Vorlaeufiges Ergebnis nach Bahnen", "Vorlaeufiges Ergebnis", elVorlaeufig | elZweiZeilen},
    {5500014, "Zwischenzeiten nach Bahnen", "Zwischenzeiten Ergebnis", elSplits},
};

void TRptErgBahnenForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen(BahnenListen);
  UseGruppierung(NachBahnen);
  UseXMLResultList();
}

void TRptErgBahnenForm::BuildSettings(TBuild &panel)
{
  TRptErgBaseForm::BuildSettings(panel);
  AddWieviele(panel, "pro Bahn");
  AddZweiZeilen(panel, 5500011, 5500012);
  Automatik.Build(panel);
}

void TRptErgBahnenForm::LoadRecord(int bahnNr)
{
  const QList<int> teiln = TeilnDerGruppe();
  const TRangfolge rang = Rangieren(ErgebnisseOf(teiln), Wieviele.Wahl());
  if (rang.MitErgebnis == 0)
    return;
  const TKatInfo kat = KatDerBahn(teiln);
  CheckKatPageBreak(bahnNr);
  BahnKopf(bahnNr, rang, kat).Set(fidZeit, StandText()).Write(bahnNr);
  WriteLeer();
  LoadPlatzListe(rang, kat.EtOK);
}

QString TRptErgBahnenForm::LoadExportXMLGroup(int bahnNr)
{
  if (ReportWriter.ExportTyp == TExportTyp::XML)
    return LoadExportXMLBahn(bahnNr, BahnenDB, xmlListenTyp);
  TXMLText xml;
  xml.Add(LoadExportXMLV3BahnAsKat(bahnNr, BahnenDB));
  if (!IsSpecialFormat)
    xml.Add(Wertung->XMLBahn(bahnNr));
  return xml.Text();
}
