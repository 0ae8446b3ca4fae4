#include "imports/ImportAdresse.h"

#include "foundation/text/Allgemein.h"
#include "imports/ImportFelder.h"

static constexpr TImportFeld<TOLAdressExport> AdressImportFelder[] = {
    {"Name", &TOLAdressExport::NachName},   {"Vorname", &TOLAdressExport::Vorname},
    {"Strasse", &TOLAdressExport::Strasse}, {"Zus", &TOLAdressExport::Zus},
    {"PLZ", &TOLAdressExport::PLZ},         {"Ort", &TOLAdressExport::Ort},
    {"Tel", &TOLAdressExport::Tel},         {"Mobil", &TOLAdressExport::Mobil},
    {"Fax", &TOLAdressExport::Fax},         {"EMail", &TOLAdressExport::EMail},
};

QVariant SpeichereAdresse(TWKCursor &adressen, const QVariant &idNr, const TOLAdressExport &adresse,
                          TImportZahlen &zahlen)
{
  if (adresse.IsEmpty())
    return idNr;
  if (!idNr.isNull() && adressen.Locate("IdNr", idNr)) {
    TOLAdressExport neu = adresse;
    if (neu.Vorname.isNull() && neu.NachName == GetLayoutName(adressen, 1)) // XML has both names in one line
      neu.NachName = {};
    adressen.Edit();
    SpeichereFelder(adressen, neu, AdressImportFelder);
    PostWennAnders(adressen);
    ++zahlen.Geaendert;
    return idNr;
  }
  TDefaults werte;
  for (const auto &[feld, wert, art] : AdressImportFelder)
    werte.emplaceBack(feld, adresse.*wert);
  ++zahlen.Neu;
  return adressen.Add(werte);
}

void SpeichereClubAdressen(TWKCursor &clubs, TWKCursor &adressen, const TOLClubExport &club, bool istXML,
                           TImportZahlen &zahlen)
{
  QStringList felder{"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"};
  if (istXML)
    std::ranges::stable_partition(felder, [&](const QString &feld) { return !clubs.IsNull(feld); });
  for (size_t i = 0; i < club.Adressen.size(); ++i) {
    const QString &feld = felder[qsizetype(i)];
    clubs.Set(feld, SpeichereAdresse(adressen, clubs.Value(feld), club.Adressen[i], zahlen));
  }
}
