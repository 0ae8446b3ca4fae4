#include "imports/IOFReader.h"

#include "foundation/exchange/IOFXml.h"
#include "foundation/text/Allgemein.h"
#include "shell/transfer/WebHosts.h"

#include <QRegularExpression>

namespace {

struct TPfad {
  const char *Pfad;
  QString TOLAdressExport::*Wert;
};

constexpr TPfad AdresseV3[] = {{"CareOf", &TOLAdressExport::NachName},
                               {"Street", &TOLAdressExport::Strasse},
                               {"ZipCode", &TOLAdressExport::PLZ},
                               {"City", &TOLAdressExport::Ort}};
constexpr TPfad AdresseV2[] = {{"@careOf", &TOLAdressExport::NachName},
                               {"@street", &TOLAdressExport::Strasse},
                               {"@zipCode", &TOLAdressExport::PLZ},
                               {"@city", &TOLAdressExport::Ort}};
constexpr TPfad TeleV2[] = {{"@mailAddress", &TOLAdressExport::EMail},
                            {"@faxNumber", &TOLAdressExport::Fax},
                            {"@phoneNumber", &TOLAdressExport::Tel},
                            {"@mobilePhoneNumber", &TOLAdressExport::Mobil}};
constexpr TPfad ContactV3[] = {{"EmailAddress", &TOLAdressExport::EMail},
                               {"FaxNumber", &TOLAdressExport::Fax},
                               {"PhoneNumber", &TOLAdressExport::Tel},
                               {"MobilePhoneNumber", &TOLAdressExport::Mobil}};

template <int N> void ReadAdresse(const TXMLElement &element, TOLAdressExport &adresse, const TPfad (&pfade)[N])
{
  for (const auto &[pfad, wert] : pfade)
    if (const QString text = element.Text(pfad); (adresse.*wert).isEmpty() && !text.isNull())
      adresse.*wert = text;
}

void ReadContact(const TXMLElement &contact, TOLAdressExport &adresse)
{
  const QString typ = contact.Text("@type");
  for (const auto &[name, wert] : ContactV3)
    if (typ.compare(QLatin1StringView(name), Qt::CaseInsensitive) == 0 && (adresse.*wert).isEmpty())
      adresse.*wert = contact.Content;
}

// In the standard all contacts of a club stand behind all its addresses. Where there are as many of a type as
// addresses, each belongs to one; answers which, or -1.
qsizetype AdresseOfContact(const TXMLElement &club, const TXMLElement &contact)
{
  auto gleiche = club.All("Contact");
  gleiche.removeIf([typ = contact.Text("@type")](const TXMLElement *andere) {
    return andere->Text("@type").compare(typ, Qt::CaseInsensitive) != 0;
  });
  return gleiche.size() == club.All("Address").size() ? gleiche.indexOf(&contact) : -1;
}

// The addresses of a club as they come; a fourth one is dropped.
class TAdressen
{
public:
  explicit TAdressen(TOLClubExport &club)
      : FClub(club)
  {
  }
  TOLAdressExport &Neue()
  {
    ++FAnzahl;
    return Aktuelle();
  }
  TOLAdressExport &Aktuelle()
  {
    FAnzahl = qMax(FAnzahl, 1);
    return Nr(FAnzahl - 1);
  }
  TOLAdressExport &Nr(qsizetype nr) // from 0
  {
    return nr < qsizetype(FClub.Adressen.size()) ? FClub.Adressen[size_t(nr)] : FVerworfen;
  }

private:
  TOLClubExport &FClub;
  TOLAdressExport FVerworfen;
  int FAnzahl = 0;
};

// The service writes the person of an address into its first line.
void MendOris(TOLClubExport &club)
{
  auto &[erste, zweite, dritte] = club.Adressen;
  if (zweite.NachName.isEmpty() || !erste.NachName.contains(zweite.Vorname) ||
      !erste.NachName.contains(zweite.NachName))
    return;
  erste.NachName = std::exchange(zweite.NachName, {});
  erste.Vorname = std::exchange(zweite.Vorname, {});
}

} // namespace

TCreator TIOFReader::Von() const
{
  if (FVon)
    return *FVon;
  const std::pair<QString, TCreator> bekannte[] = {
      {"Eventor", TCreator::Eventor},
      {"ORIS", TCreator::Oris},
      {GetWebHost("OlEventsHost"), TCreator::OlEvents},
      {GetWebHost("EntryServiceHost"), TCreator::Meldedienst},
  };
  FVon = TCreator::Andere;
  for (const auto &[name, von] : bekannte)
    if (!name.isEmpty() && IsTag(Creator, name))
      FVon = von;
  return *FVon;
}

QString TIOFReader::Nummer(const QString &id)
{
  return TextToInt(id) > 0 ? id : QString();
}

QString TIOFReader::Land(const TXMLElement &element, const char *name)
{
  const TXMLElement *land = element.First(name);
  const QString code = land ? "" + land->Attributes.FirstValue() : QString();
  return code == "other" ? "" : code;
}

QString TIOFReader::Geschlecht(const QString &sex)
{
  return sex == "F" || sex == "K" ? "F" : "M";
}

TOLClubExport TIOFReader::ReadClub(const TXMLElement &element) const
{
  TOLClubExport club = IsIOFV3 ? ReadClubV3(element) : ReadClubV2(element);
  club.ClubOK = true;
  for (TOLAdressExport &adresse : club.Adressen)
    adresse.AdressOK = !adresse.IsEmpty();
  return club;
}

void TIOFReader::ReadAdresseV3(const TXMLElement &person, TOLAdressExport &adresse)
{
  for (const TXMLElement *element : person.All("Address"))
    ReadAdresse(*element, adresse, AdresseV3);
  for (const TXMLElement *contact : person.All("Contact"))
    ReadContact(*contact, adresse);
}

void TIOFReader::ReadAdresseV2(const TXMLElement &person, TOLAdressExport &adresse)
{
  for (const TXMLElement *element : person.All("Address"))
    ReadAdresse(*element, adresse, AdresseV2);
  for (const TXMLElement *tele : person.All("Tele"))
    ReadAdresse(*tele, adresse, TeleV2);
}

TOLClubExport TIOFReader::ReadClubV3(const TXMLElement &element) const
{
  TOLClubExport club;
  QString id = element.Text("Id");
  if (Von() == TCreator::Meldedienst)
    id.remove(QRegularExpression("^\\D+"));
  club.ClubNr = Nummer(id);
  for (const char *name : {"Name", "ShortName", "MediaName"})
    if (const QString text = element.Text(name); club.Ort.isEmpty() && !text.isNull())
      club.Ort = text;
  club.Nat = Land(element, "Country");
  club.Region = element.Text("ParentOrganisationId");
  TAdressen adressen(club);
  for (const TXMLElement *teil : element.All("Address|Contact|Role"))
    if (IsTag(teil->Name, "Address")) {
      ReadAdresse(*teil, adressen.Neue(), AdresseV3);
    } else if (IsTag(teil->Name, "Contact")) {
      const qsizetype nr = AdresseOfContact(element, *teil);
      ReadContact(*teil, nr < 0 ? adressen.Aktuelle() : adressen.Nr(nr));
    } else {
      for (const TXMLElement *person : teil->All("Person")) {
        TOLAdressExport &adresse = adressen.Neue();
        adresse.NachName = person->Text("Name/Family");
        adresse.Vorname = person->Text("Name/Given");
        ReadAdresseV3(*person, adresse);
      }
    }
  if (Von() == TCreator::Oris) {
    MendOris(club);
    club.Region = element.Text("Extensions/Abbreviation");
  }
  return club;
}

TOLClubExport TIOFReader::ReadClubV2(const TXMLElement &element)
{
  TOLClubExport club;
  club.ClubNr = Nummer(element.Text("ClubId"));
  club.Ort = element.Text("Name|ShortName");
  club.Nat = Land(element, "CountryId");
  club.Region = element.Text("OrganisationId");
  TAdressen adressen(club);
  for (const TXMLElement *teil : element.All("Address|Tele|Contact"))
    if (IsTag(teil->Name, "Address")) {
      ReadAdresse(*teil, adressen.Neue(), AdresseV2);
    } else if (IsTag(teil->Name, "Tele")) {
      ReadAdresse(*teil, adressen.Aktuelle(), TeleV2);
    } else {
      TOLAdressExport &adresse = adressen.Neue();
      adresse.NachName = teil->Joined("Person/PersonName/Family");
      adresse.Vorname = teil->Joined("Person/PersonName/Given");
      for (const TXMLElement *person : teil->All("Person"))
        ReadAdresseV2(*person, adresse);
    }
  return club;
}

void TIOFReader::ReadPerson(const TXMLElement &person, TTeilnSatz &satz) const
{
  if (const QString sex = person.Text("@sex"); !sex.isNull())
    satz.Sex = Geschlecht(sex);
  satz.NachName = person.Joined(IsIOFV3 ? "Name/Family" : "PersonName/Family");
  satz.Vorname = person.Joined(IsIOFV3 ? "Name/Given" : "PersonName/Given");
  for (const TXMLElement *id : person.All("Id"))
    (IsTag(id->Text("@type"), "IOF") ? satz.IOFIdNr : satz.DBIdNr) = id->Content;
  if (!IsIOFV3)
    satz.DBIdNr = person.Text("PersonId");

  // Who is known by his year alone is born on the first of January.
  const QString geboren = IsIOFV3 ? person.Text("BirthDate") : person.Text("BirthDate/Date");
  if (const int jahr = geboren.left(4).toInt(); jahr > 0) {
    satz.Jgg = QString::number(jahr);
    if (const QDate datum = XMLToDate(geboren); datum.isValid() && datum.dayOfYear() > 1)
      satz.GebDatumText = DateToDotStr(datum);
  }
  satz.Nat = Land(person, "Nationality");
  IsIOFV3 ? ReadAdresseV3(person, satz.Adresse) : ReadAdresseV2(person, satz.Adresse);
  satz.Adresse.AdressOK = !satz.Adresse.IsEmpty();
  if (satz.Adresse.AdressOK) {
    satz.Adresse.NachName = satz.NachName;
    satz.Adresse.Vorname = satz.Vorname;
  }
}
