#include "imports/KatXML.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"

// A class may be for both.
static QString KatGeschlecht(const QString &sex)
{
  return sex == "M" || sex == "F" ? sex : sex == "K" ? "F" : "B";
}

bool TKatXML::ReadRecord(const TXMLElement &record)
{
  if (!IsTag(record.Name, "Class"))
    return false;
  TOLKatExport kat = IsIOFV3 ? ReadV3(record) : ReadV2(record);
  kat.KatOK = true;
  FSaetze.push_back(kat);
  return true;
}

TOLKatExport TKatXML::ReadV3(const TXMLElement &record) const
{
  TOLKatExport kat;
  kat.KatNr = Nummer(record.Text("Id"));
  kat.KatLang = record.Text("Name");
  kat.KatKurz = record.Text("ShortName");
  if (Von() == TCreator::Meldedienst && kat.KatLang.contains('('))
    kat.KatLang = kat.KatLang.section('(', 0, 0).trimmed();
  kat.AlterVon = record.Text("@minAge");
  kat.AlterBis = record.Text("@maxAge");
  kat.Geschlecht = KatGeschlecht(record.Text("@sex"));
  const QString mode = record.Text("@resultListMode");
  kat.KatDoResult = mode.isNull() || IsTag(mode, "Default") ? "X" : "0";
  kat.KatTyp = record.Text("ClassType/Name");

  kat.KatAnzTeiln[1] = record.Text("@maxNumberOfCompetitors");
  bool jeEtappe = false;
  for (const TXMLElement *race : record.All("RaceClass")) {
    const int nr = TextToInt(race->Text("@raceNumber")), etappe = IsInRange(nr, 1, MaxEtappen) ? nr : 1;
    if (const QString anzahl = race->Text("@maxNumberOfCompetitors"); !anzahl.isNull()) {
      kat.KatAnzTeiln[etappe] = anzahl;
      jeEtappe = jeEtappe || etappe > 1;
    }
  }
  for (int etappe = 2; etappe <= MaxEtappen && !jeEtappe; ++etappe)
    kat.KatAnzTeiln[etappe] = kat.KatAnzTeiln[1];
  ReadFees(record, kat);
  if (!WKDaten->IsMTWK() && kat.Startgeld.isEmpty()) // of the only stage
    kat.Startgeld = std::exchange(kat.StartgeldEt, {});
  return kat;
}

// The first fee is that of a class and the second one that of late entries, unless the file says which is which.
static void TakeFee(TOLKatExport &kat, const QString &betrag, bool late)
{
  if (!late && kat.Startgeld.isEmpty())
    kat.Startgeld = betrag;
  else if (kat.Startgeld2.isEmpty())
    kat.Startgeld2 = betrag;
}

void TKatXML::ReadFees(const TXMLElement &record, TOLKatExport &kat) const
{
  for (const char *name : {"Fee", "TeamFee"})
    for (const TXMLElement *fee : record.All(name))
      TakeFee(kat, fee->Text("Amount"), IsTag(fee->Text("@type"), "Late"));
  for (const TXMLElement *race : record.All("RaceClass"))
    for (const TXMLElement *fee : race->All("Fee")) {
      const QString typ = fee->Text("@type"), betrag = fee->Text("Amount");
      if (!typ.isEmpty() && !IsTag(typ, "Normal"))
        continue;
      if (kat.StartgeldEt.isEmpty())
        kat.StartgeldEt = betrag;
      if (Von() == TCreator::Eventor && TextToInt(race->Text("@raceNumber")) <= 1)
        TakeFee(kat, betrag, false);
    }
}

TOLKatExport TKatXML::ReadV2(const TXMLElement &record)
{
  TOLKatExport kat;
  kat.KatNr = Nummer(record.Text("ClassId"));
  kat.KatLang = record.Text("Name");
  kat.KatKurz = record.Text("ClassShortName");
  kat.AlterVon = record.Text("@lowAge");
  kat.AlterBis = record.Text("@highAge");
  kat.Geschlecht = KatGeschlecht(record.Text("@sex"));
  const QString times = record.Text("@timePresentation");
  kat.KatDoResult = times.isNull() || IsTag(times, "Y") ? "X" : "0";
  for (const TXMLElement *fee : record.All("EntryFee"))
    TakeFee(kat, fee->Text("Amount"), false);
  return kat;
}
