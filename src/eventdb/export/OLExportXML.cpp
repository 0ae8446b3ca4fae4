// Addresses, clubs and classes as elements of IOF XML.

#include "eventdb/event/OLLookups.h"
#include "eventdb/export/OLExport.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"

namespace {

// The texts of the three addresses of the club on which the table stands.
void AddClubAdressen(TXMLText &xml, const TTable &club, TTable &adress, QString (*load)(const QVariant &, TTable &))
{
  // The club table must already stand on its row, which LoadRecord of the club has seen to. Each
  // load moves only the cursor of the address table, so the next number still comes from the same
  // club.
  for (const QString field : {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"})
    xml.Add(load(club.Value(field), adress));
}

// Shared by classes and courses: a course goes out as a class with its own number and name.
QString KatXML(const QString &katNr, const QString &name, const QString &xmlListenTyp)
{
  TXMLText xml;
  // Compares the exact text, so any other list type, even an empty one, gets the number.
  if (xmlListenTyp != "StartList" && xmlListenTyp != "ResultList")
    xml.Tag("ClassId", katNr);
  xml.Tag("ClassShortName", name);
  return xml.Text();
}

} // namespace

// --- version 3.0

QString LoadExportXMLV3Adress(const QVariant &adressNr, TTable &adress)
{
  TOLAdressExport a;
  a.LoadRecord(adressNr, adress);
  // Tests the texts instead of AdressOK. That covers a missing row, whose texts are null, and also
  // a row with nothing but a telephone number, which would give an empty element.
  if ((a.NachName + a.Vorname + a.Strasse + a.PLZ + a.Ort).isEmpty())
    return {};
  TXMLText xml;
  xml.Element("Address", [&] {
    // Trimming removes the space left over when one name is missing: " Anna" becomes "Anna", and
    // two empty names leave nothing to write.
    xml.TagIfSet("CareOf", (a.NachName + " " + a.Vorname).trimmed());
    xml.TagIfSet("Street", a.Strasse);
    xml.TagIfSet("ZipCode", a.PLZ);
    xml.TagIfSet("City", a.Ort);
  });
  return xml.Text();
}

QString LoadExportXMLV3Contact(const QVariant &adressNr, TTable &adress)
{
  // Needs no test for a missing address: its four texts are null, so no element is written and the
  // result is empty. The elements stand side by side without one around them, for the caller to
  // place.
  TOLAdressExport a;
  a.LoadRecord(adressNr, adress);
  TXMLText xml;
  xml.TagIfSet("Contact", a.Tel, {{"type", "PhoneNumber"}});
  xml.TagIfSet("Contact", a.Mobil, {{"type", "MobilePhoneNumber"}});
  xml.TagIfSet("Contact", a.Fax, {{"type", "FaxNumber"}});
  xml.TagIfSet("Contact", a.EMail, {{"type", "EmailAddress"}});
  return xml.Text();
}

QString LoadExportXMLV3Club(const QVariant &clubNr, TTable &club, TTable &adress, const QString &xmlListenTyp,
                            bool mitId)
{
  TOLClubExport c;
  // Loaded without the address table, because the addresses are fetched below as finished elements
  // from the row on which this leaves the club table.
  c.LoadRecord(clubNr, club);
  if (!c.ClubOK)
    return {};
  TXMLText xml;
  xml.Element("Organisation", [&] {
    const QString name = FormatClubAbkOrt(c.Ort, c.Abk);
    if (mitId)
      xml.Tag("Id", c.ClubNr);
    xml.Tag("Name", name);
    xml.Tag("ShortName", name);
    xml.TagIfSet("Country", c.Nat, {{"code", c.Nat}});
    if (xmlListenTyp == "EntryList" || xmlListenTyp == "CompetitorList") {
      // Two passes over the same three addresses, since all Address elements have to come before
      // the first Contact. A single pass would alternate them.
      AddClubAdressen(xml, club, adress, LoadExportXMLV3Adress);
      AddClubAdressen(xml, club, adress, LoadExportXMLV3Contact);
    }
  });
  return xml.Text();
}

QString LoadExportXMLV3Kat(const QVariant &katNr, TTable &kat)
{
  TOLKatExport k;
  k.LoadRecord(katNr, kat);
  if (!k.KatOK)
    return {};
  TXMLText xml;
  xml.Element("Class", {{"sex", k.Geschlecht}}, [&] {
    xml.Tag("Id", k.KatNr);
    // Version 3.0 gets the short name, while LoadExportXMLKat passes the long one.
    xml.Tag("Name", k.KatKurz);
  });
  return xml.Text();
}

// --- version 2.0.3

QString LoadExportXMLAdressTele(const QVariant &adressNr, TTable &adress)
{
  TOLAdressExport a;
  a.LoadRecord(adressNr, adress);
  // Here the row alone decides: an existing address gives both elements even if its texts are
  // empty, as they are attributes.
  if (!a.AdressOK)
    return {};
  TXMLText xml;
  xml.Tag("Address", {}, {{"street", a.Strasse}, {"city", a.Ort}, {"zipCode", a.PLZ}});
  xml.Tag("Tele", {},
          {{"phoneNumber", a.Tel}, {"faxNumber", a.Fax}, {"mobilePhoneNumber", a.Mobil}, {"mailAddress", a.EMail}});
  return xml.Text();
}

QString LoadExportXMLAdress(const QVariant &adressNr, TTable &adress)
{
  TOLAdressExport a;
  a.LoadRecord(adressNr, adress);
  if (!a.AdressOK)
    return {};
  TXMLText xml;
  xml.Element("Contact", [&] {
    xml.Element("Person", [&] {
      xml.Element("PersonName", [&] {
        xml.Tag("Family", a.NachName);
        xml.Tag("Given", a.Vorname);
      });
      xml.Tag("PersonId", "0");
      // Finds the same row a second time. The result cannot be empty here, as the address was
      // found above.
      xml.Add(LoadExportXMLAdressTele(adressNr, adress));
    });
    xml.Add(XMLEmptyTagAttr("ContactType", "value", "entry"));
  });
  return xml.Text();
}

QString LoadExportXMLClub(const QVariant &clubNr, TTable &club, TTable &adress, const QString &xmlListenTyp)
{
  TOLClubExport c;
  c.LoadRecord(clubNr, club);
  if (!c.ClubOK)
    return {};
  TXMLText xml;
  xml.Element("Club", [&] {
    xml.Tag("ClubId", c.ClubNr);
    xml.Tag("ShortName", FormatClubAbkOrt(c.Ort, c.Abk));
    xml.AddInline(XMLCountry(c.Nat));
    // Narrower than in version 3.0, where competitor lists have the addresses too. Each address
    // becomes a Contact with a person of its own.
    if (xmlListenTyp == "EntryList")
      AddClubAdressen(xml, club, adress, LoadExportXMLAdress);
  });
  return xml.Text();
}

QString LoadExportXMLKat(const QVariant &katNr, TTable &kat, const QString &xmlListenTyp)
{
  TOLKatExport k;
  k.LoadRecord(katNr, kat);
  return k.KatOK ? KatXML(k.KatNr, k.KatLang, xmlListenTyp) : QString();
}

QString LoadExportXMLBahn(const QVariant &bahnNr, TTable &bahnen, const QString &xmlListenTyp)
{
  // Searches by both fields, so among rows with the same BahnNr the one with TbNr 1 supplies the
  // name.
  return bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1})
             ? KatXML(bahnen.Str("BahnNr"), bahnen.Str("Bez"), xmlListenTyp)
             : QString();
}
