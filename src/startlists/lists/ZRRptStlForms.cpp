#include "startlists/lists/ZRRptStlForms.h"

#include "courses/Startorte.h"
#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/event/Zeitlimit.h"
#include "eventdb/export/OLExport.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/text/FieldText.h"

#include <QLayout>

static const TFormVariant Listen[] = {
    FormVariant<TZRRptStlKategorienForm, slFamilie>("TZRRptStlKategorienForm"),
    FormVariant<TZRRptStlKategorienForm, slMitPunkten>("TTolvaRptStlKategorienForm"),
    FormVariant<TZRRptStlKategorienForm, slAlleEtappen>("TZRRptStlKategorienMTForm"),
    FormVariant<TZRRptStlClubsForm, slFamilie>("TZRRptStlClubsForm"),
    FormVariant<TZRRptStlClubsForm, slMitPunkten>("TTolvaRptStlClubsForm"),
    FormVariant<TZRRptStlClubsForm, slAlleEtappen>("TZRRptStlClubsMTForm"),
    FormVariant<TZRRptStlBahnenForm, slFamilie>("TZRRptStlBahnenForm"),
    FormVariant<TZRRptStlBahnenForm, slMitPunkten>("TTolvaRptStlBahnenForm"),
    FormVariant<TZRRptStlBahnenForm, slAlleEtappen>("TZRRptStlBahnenMTForm"),
    FormVariant<TZRRptStlTeilnehmerForm, slFamilie>("TZRRptStlTeilnehmerForm"),
    FormVariant<TZRRptStlTeilnehmerForm, slMitPunkten>("TTolvaRptStlTeilnehmerForm"),
    FormVariant<TZRRptStlTeilnehmerForm, slAlleEtappen>("TZRRptStlTeilnehmerMTForm"),
};

// --- by class

void TZRRptStlKategorienForm::InitReport()
{
  TZRRptStlBaseForm::InitReport();
  UseListe(4090001, "Startliste nach Kategorien");
  TAuswahl auswahl = KatTypAuswahl();
  auswahl.Columns += TGridColumns{{"StartZ1#", "Start", 75, GridWKZeit()}, {"StartPlatz#", "Startplatz", 75}};
  auswahl.ZeitSpalte = "StartZ1#";
  UseGruppierung(NachKategorien, auswahl);
  UseOrdnungen({"Verein", "ClubNr"}, true);
  UseStartXML();

  TBuild menu(spAuswahl->AuswahlMenu);
  menu.Add(VN(rb_KatTyp), "Cat_type", "", &TZRRptStlKategorienForm::SelectSchnell);
  auto *rows = static_cast<QGridLayout *>(menu.Container()->layout());
  rows->addWidget(spAuswahl->fld_KatTyp, rows->rowCount(), 0, 1, 2); // below its button
  menu.Add(VN(rb_KatStartPlatz), "Startplatz", "", &TZRRptStlKategorienForm::SelectSchnell);
  Startplaetze.Build(spAuswahl, {});
  rb_KatTyp->setChecked(true);
}

// One of the two lists holds at a time.
void TZRRptStlKategorienForm::SelectSchnell()
{
  spAuswahl->fld_KatTyp->setEnabled(rb_KatTyp->isChecked());
  if (Startplaetze.fld_KatStartplatz)
    Startplaetze.fld_KatStartplatz->setEnabled(rb_KatStartPlatz->isChecked());
  if (Creating)
    return;
  if (rb_KatTyp->isChecked())
    spAuswahl->SelectSchnell();
  else
    Startplaetze.Select();
}

void TZRRptStlKategorienForm::DoEtappeChange()
{
  Startplaetze.Fill(FormEtappe);
  TZRRptStlBaseForm::DoEtappeChange();
}

TFelder TZRRptStlKategorienForm::GruppenKopf(const QString &suffix)
{
  TFelder felder =
      TZRRptStlBaseForm::GruppenKopf(suffix) + BahnFelderOf(KatDB.Value(Feld::BahnNr[FormEtappe]), MitPunkten());
  if (!KatDB.IsNull(Feld::StartPlatz[FormEtappe]))
    felder += {fidStartPlatz,
               MLTranslate("Startplatz") + ' ' + VarToIntStrZero(KatDB.Value(Feld::StartPlatz[FormEtappe]), false)};
  felder +=
      {{fidStartbox, QString::number(GetStartbox(KatDB, BahnenDB, FormEtappe))}, {fidStartzeit, ErsterStart(KatDB)}};
  if (MitPunkten())
    felder += {fidZeitlimit, ZeitlimitText(KatDB, FormEtappe, ZeitFormat())};
  return felder;
}

QString TZRRptStlKategorienForm::LoadExportXMLGroup(int katNr)
{
  if (ReportWriter.ExportTyp == TExportTyp::XML)
    return LoadExportXMLKat(katNr, KatDB, xmlListenTyp);
  TXMLText xml;
  xml.Add(LoadExportXMLV3KatExt(katNr, ListenEtappe(), KatDB));
  if (IsSpecialFormat || !KatDB.Locate("KatNr", katNr))
    return xml.Text();
  if (!KatDB.Bool(Feld::BahnIndividuell[FormEtappe]) && !KatDB.IsNull(Feld::BahnNr[FormEtappe]))
    xml.Add(LoadExportXMLV3Bahn(KatDB.Int(Feld::BahnNr[FormEtappe]), 0, BahnenDB));
  xml.TagIfSet("StartName", KatDB.Str(Feld::StartPlatz[FormEtappe]));
  return xml.Text();
}

// --- by club

void TZRRptStlClubsForm::InitReport()
{
  TZRRptStlBaseForm::InitReport();
  UseListe(4090002, "Startliste nach Vereinen", slPunkteInZeilen);
  UseGruppierung(NachVereinen);
  UseOrdnungen({"Kategorie", "KatNr"}, false);
  UseEMails(4090202);
}

// --- by course

void TZRRptStlBahnenForm::InitReport()
{
  TZRRptStlBaseForm::InitReport();
  UseListe(4090003, "Startliste nach Bahnen", slNurMitStart);
  TAuswahl auswahl = BahnAuswahl();
  auswahl.Columns += TGridColumns{
      {"BahnKm", "Laenge (km)", 90}, {"StartZ1#", "Start", 75, GridWKZeit()}, {"Startbox#", "Startbox", 75}};
  auswahl.ZeitSpalte = "StartZ1#";
  UseGruppierung(NachEigenenBahnen, auswahl);
  UseOrdnungen({"Verein", "ClubNr"}, true);
  UseStartXML();
  if (IsSpecialFormat)
    ShowBahnHinweis();
}

TFelder TZRRptStlBahnenForm::GruppenKopf(const QString &suffix)
{
  TFelder felder = TZRRptStlBaseForm::GruppenKopf(suffix) + TFelder{{fidBahnPosten, PostenText(AuswahlKey)}};
  const TWKCursor eigene("Kat", {{Feld::BahnNr[FormEtappe], "=", AuswahlKey}, {Feld::Startbox[FormEtappe], ">", 0}});
  if (eigene.IsEmpty() && BahnenDB.Locate("BahnNr;TbNr", QVariantList{AuswahlKey, 1})) // else planned by class
    felder += {{fidStartbox, BahnenDB.Str(Feld::Startbox[FormEtappe])}, {fidStartzeit, ErsterStart(BahnenDB)}};
  return felder;
}

QString TZRRptStlBahnenForm::LoadExportXMLGroup(int bahnNr)
{
  if (ReportWriter.ExportTyp == TExportTyp::XML)
    return LoadExportXMLBahn(bahnNr, BahnenDB, xmlListenTyp);
  TXMLText xml;
  xml.Add(LoadExportXMLV3BahnAsKat(bahnNr, BahnenDB));
  if (!IsSpecialFormat)
    xml.Add(LoadExportXMLV3Bahn(bahnNr, 0, BahnenDB));
  return xml.Text();
}

// --- one by one

void TZRRptStlTeilnehmerForm::InitReport()
{
  TZRRptStlBaseForm::InitReport();
  UseListe(4090004, "Startliste - Teilnehmer einzeln", slPunkteInZeilen);
  TeamCaption = "Startliste - Mannschaften einzeln";
  UseAuswahl(EinzelAuswahl());
}
