// What stands around the entries in IOF XML 3.0: the event, persons, courses and classes.

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/OLExport.h"
#include "eventdb/export/TeilnExport.h"
#include "eventdb/tables/Felder.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/text/FieldText.h"

#include <cmath>

QString LoadExportXMLV3Person(const TZRTeilnExport &teiln, const QVariant &adressNr, TTable &adress)
{
  // Of many only the year is known.
  const QDate geboren = teiln.GebDatum.isValid() ? teiln.GebDatum
                        : teiln.XMLJgg > 0       ? QDate(teiln.XMLJgg, 1, 1)
                                                 : QDate();
  TXMLText xml;
  xml.Element("Person", {{"sex", teiln.Sex}}, [&] {
    xml.TagIfSet("Id", teiln.DBIdNr);
    xml.TagIfSet("Id", teiln.IOFIdNr, {{"type", "IOF"}});
    xml.Element("Name", [&] {
      xml.Tag("Family", teiln.NachName);
      xml.Tag("Given", teiln.Vorname);
    });
    xml.TagIfSet("BirthDate", DateToXML(geboren));
    xml.TagIfSet("Nationality", teiln.Nat, {{"code", teiln.Nat}});
    xml.Add(LoadExportXMLV3Adress(adressNr, adress));
    xml.Add(LoadExportXMLV3Contact(adressNr, adress));
  });
  return xml.Text();
}

QString LoadExportXMLV3Bahn(int bahnNr, int etappe, TTable &bahnen)
{
  const TZRWKDaten::TPostenAnz posten = TZRWKDaten::GetPostenAnz(bahnNr, bahnen);
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return {};
  const QString meter =
      bahnen.IsNull("BahnKm") ? QString() : QString::number(std::lrint(bahnen.Float("BahnKm") * 1000));
  return XMLBahn(bahnen, etappe, meter, bahnen.Str("BahnHm"), posten.Posten + posten.Aufteilung);
}

QString XMLBahn(const TTable &bahnen, int etappe, const QString &laenge, const QString &steigung, int posten)
{
  TXMLAttributes attributes;
  if (etappe > 0)
    attributes += {"raceNumber", QString::number(etappe)};
  TXMLText xml;
  xml.Element("Course", attributes, [&] {
    xml.Tag("Id", bahnen.Str("BahnNr"));
    xml.Tag("Name", bahnen.Str("Bez"));
    xml.TagIfSet("Length", laenge);
    xml.TagIfSet("Climb", steigung);
    xml.Tag("NumberOfControls", QString::number(posten));
  });
  return xml.Text();
}

QString LoadExportXMLV3BahnAsKat(int bahnNr, TTable &bahnen)
{
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return {};
  TXMLText xml;
  xml.Element("Class", [&] {
    xml.Tag("Id", QString::number(bahnNr));
    xml.Tag("Name", bahnen.Str("Bez"));
  });
  return xml.Text();
}

QString LoadExportXMLV3KatExt(int katNr, int etappe, TTable &kat)
{
  TOLKatExport k;
  k.LoadRecord(katNr, kat);
  if (!k.KatOK)
    return {};
  TXMLAttributes attributes{{"resultListMode", XMLResultListMode(k.KatDoResult == "X")}};
  const auto addIfSet = [&](const QString &name, const QString &value) {
    if (!value.isEmpty())
      attributes += {name, value};
  };
  addIfSet("maxNumberOfCompetitors", etappe > 0 ? kat.Str(Feld::KatAnzTeiln[etappe]) : QString());
  attributes += {"sex", k.Geschlecht};
  addIfSet("maxAge", k.AlterBis);
  addIfSet("minAge", k.AlterVon);

  TXMLText xml;
  const auto addFee = [&](const QString &name, const QString &field) {
    const QString betrag = FloatToXML(kat.Value(field));
    if (betrag.isEmpty())
      return;
    xml.Element("Fee", [&] {
      xml.Tag("Name", name);
      xml.Tag("Amount", betrag);
    });
  };
  xml.Element("Class", attributes, [&] {
    xml.Tag("Id", k.KatNr);
    xml.Tag("Name", k.KatLang);
    xml.Tag("ShortName", k.KatKurz);
    addFee("Default", "Startgeld");
    addFee("Startfee 2", "Startgeld2");
    if (WKDaten->IsMTWK())
      addFee("Fee per stage", "StartgeldEt");
    for (int i = 1; etappe <= 0 && i <= WKDaten->IstEtappenAnz; ++i)
      if (!kat.IsNull(Feld::KatAnzTeiln[i]))
        xml.Tag("RaceClass", {},
                {{"raceNumber", QString::number(i)}, {"maxNumberOfCompetitors", kat.Str(Feld::KatAnzTeiln[i])}});
  });
  return xml.Text();
}
