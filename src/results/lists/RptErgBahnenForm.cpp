#include "results/lists/RptErgBahnenForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/XMLText.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgBahnenForm, NachPunkten>("TTolvaRptErgBahnenForm"),
    FormVariant<TRptErgBahnenForm, NachZeit>("TZRRptErgBahnenForm"),
    FormVariant<TRptErgBahnenForm, NachZeit, AlleEtappen>("TZRRptErgBahnenMTForm"),
};

static const TListen BahnenListen = {
    {5500013, "Ergebnis nach Bahnen", "Ergebnis", elMitTeams},
    {5500011, "Vorlaeufiges Ergebnis nach Bahnen", "Vorlaeufiges Ergebnis", elVorlaeufig},
    {5500012, "Vorlaeufiges Ergebnis nach Bahnen", "Vorlaeufiges Ergebnis", elVorlaeufig | elZweiZeilen},
    {5500014, "Zwischenzeiten nach Bahnen", "Zwischenzeiten Ergebnis", elMitTeams | elSplits},
    {5500015, "Zwischenzeiten nach Bahnen", "Zwischenzeiten Ergebnis", elSplits | elPostenPlaetze},
    {5500019, "Funkzeiten nach Bahnen", "", elSplits | elFunkzeiten},
};

void TRptErgBahnenForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen(BahnenListen);
  UseGruppierung(*Wertung->Eigenheiten().Bahnen);
  UseXMLResultList();
  if (IsSpecialFormat)
    ShowBahnHinweis();
}

void TRptErgBahnenForm::BuildSettings(TBuild &panel)
{
  TRptErgBaseForm::BuildSettings(panel);
  AddWieviele(panel, "pro Bahn");
  IsAushang = true;
  AddZweiZeilen(panel, 5500011, 5500012);
  AddPostenPlaetze(panel, 5500014, 5500015);
  Automatik.Build(panel);
}

void TRptErgBahnenForm::LoadRecord(int bahnNr)
{
  const QList<int> teiln = TeilnDerGruppe();
  const TRangfolge rang = Rangieren(ErgebnisseOf(teiln), Wieviele.Wahl());
  if (rang.MitErgebnis == 0)
    return;
  const TKatInfo kat = KatDerBahn(teiln);
  if (!BeginSplits(teiln, Ist(elFunkzeiten) ? ErsteKat(bahnNr) : kat.KatNr, bahnNr))
    return;
  CheckKatPageBreak(bahnNr);
  BahnKopf(bahnNr, rang, kat).Set(fidZeit, StandText()).Write(bahnNr);
  LoadPlatzListe(rang, kat.EtOK);
}

// Its radio controls are those of the course.
int TRptErgBahnenForm::ErsteKat(int bahnNr)
{
  return KatDB.Locate(Feld::BahnNr[FormEtappe], bahnNr) ? KatDB.Int("KatNr") : -1;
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
