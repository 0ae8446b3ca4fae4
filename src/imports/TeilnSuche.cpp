#include "imports/TeilnSuche.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "imports/Import.h"
#include "imports/ImportFelder.h"

const TTeilnIdent &FindeIdent(const QString &name)
{
  static const TTeilnIdent idents[] = {
      {"StartNr", {"StartNr"}, "Startnummer fehlt", "Startnummer unbekannt", "Startnummer nicht eindeutig"},
      {"EntryIdNr", {"EntryIdNr"}, "Melde Id fehlt", "Melde Id unbekannt", "Melde Id nicht eindeutig"},
      {"ChipNr", {"ChipNr#"}, "Chipnummer fehlt", "Chip nicht gefunden", "Chipnummer nicht eindeutig"},
      {"ChipNrEmit", {"ChipNrEmit"}, "Chipnummer fehlt", "Chip nicht gefunden", "Chipnummer nicht eindeutig"},
      {"DBIdNr", {"DBIdNr"}, "Datenbank Id fehlt", "Datenbank Id nicht gefunden", "Datenbank Id nicht eindeutig"},
      {"IOFIdNr", {"IOFIdNr"}, "IOF-Id fehlt", "IOF-Id nicht gefunden", "IOF-Id nicht eindeutig"},
      {"Name", {"Name", "Vorname"}, "Name fehlt", "Name nicht gefunden", "Name nicht eindeutig"},
  };
  const auto ident = std::ranges::find(idents, name, &TTeilnIdent::Name);
  return ident == std::end(idents) ? idents[0] : *ident;
}

QString NummerText(const QString &text)
{
  return VarToIntStrZero(TextToInt(text), false);
}

TTeilnSuche::TTeilnSuche(TTable &teiln, const QStringList &felder)
    : FFelder(felder)
{
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    Merke(teiln);
}

TTeilnSuche::TTeilnSuche(TTable &teiln, const TTeilnIdent &ident, int etappe)
    : TTeilnSuche(teiln,
                  QStringList(ident.Felder).replaceInStrings("#", etappe > 0 ? QString::number(etappe) : QString()))
{
  FIdent = &ident;
}

QString TTeilnSuche::Schluessel(const QStringList &werte)
{
  const QString schluessel = NachAnsi(werte.join('\n')).toCaseFolded();
  return schluessel.trimmed().isEmpty() ? QString() : schluessel;
}

QList<int> TTeilnSuche::Alle(const QStringList &werte) const
{
  return FTeiln.value(Schluessel(werte));
}

std::optional<int> TTeilnSuche::Finde(const QStringList &werte) const
{
  if (Schluessel(werte).isEmpty())
    throw EImportFehler{FIdent->Fehlt};
  const QList<int> alle = Alle(werte);
  if (alle.size() > 1)
    throw EImportFehler{FIdent->NichtEindeutig};
  return alle.isEmpty() ? std::nullopt : std::optional(alle.first());
}

int ReadGebJahr(const QString &jgg, const QString &gebDatum)
{
  const QDate datum = DotStrToDate(gebDatum);
  return datum.isValid() ? datum.year() : TextToInt(jgg) > 0 ? ExpandYear(TextToInt(jgg)) : 0;
}

std::optional<int> TTeilnSuche::FindePerson(TTable &teiln, const QStringList &werte, const TPersonSatz &person,
                                            const QSet<int> &gelesen) const
{
  const bool istMehrfach = IstMehrfach(werte), nachNamen = FFelder.contains("Name");
  const auto heisstSo = [&] {
    return MeintDasselbe(teiln.Str("Name"), person.NachName) && MeintDasselbe(teiln.Str("Vorname"), person.Vorname);
  };
  QList<int> alle = Alle(werte);
  if (alle.size() > 1 && !nachNamen) // as the members of a team may have it
    alle.removeIf([&](int nr) { return !teiln.Locate("IdNr", nr) || !heisstSo(); });
  const std::optional<int> idNr = alle.size() == 1 ? std::optional(alle.first()) : Finde(werte);
  if (!idNr || !teiln.Locate("IdNr", *idNr))
    return idNr;
  const int jahr = teiln.Int("Jgg");
  const bool istAndererJahrgang = jahr > 0 && person.GebJahr > 0 && jahr != person.GebJahr;
  // A table that was dragged down has counted it up.
  const bool istFremdeId = FFelder.first().endsWith("IdNr") && !FFelder.contains("EntryIdNr") && istAndererJahrgang &&
                           !MeintDasselbe(teiln.Str("Name"), person.NachName) &&
                           !MeintDasselbe(teiln.Str("Vorname"), person.Vorname);
  if (gelesen.contains(*idNr) || (nachNamen && istAndererJahrgang) || istFremdeId ||
      (istMehrfach && !nachNamen && !heisstSo()))
    throw EImportFehler{FIdent->NichtEindeutig};
  return idNr;
}

QString TTeilnSuche::Schluessel(const TTable &teiln) const
{
  QStringList werte;
  for (const QString &feld : FFelder)
    werte += teiln.Str(feld);
  return IsZusatzChip(teiln) ? QString() : Schluessel(werte);
}

bool TTeilnSuche::IstGenannt(const TTable &teiln) const
{
  const QString schluessel = Schluessel(teiln);
  return !schluessel.isEmpty() && FZeilen.contains(schluessel);
}

void TTeilnSuche::Merke(const TTable &teiln)
{
  const int idNr = teiln.Int("IdNr");
  const QString neu = Schluessel(teiln), alt = FSchluessel.value(idNr);
  if (neu == alt)
    return;
  FTeiln[alt].removeOne(idNr);
  FSchluessel[idNr] = neu;
  if (QList<int> &gleiche = FTeiln[neu]; !neu.isEmpty())
    gleiche.insert(std::ranges::lower_bound(gleiche, idNr), idNr);
}
