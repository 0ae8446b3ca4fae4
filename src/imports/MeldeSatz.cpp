#include "imports/MeldeSatz.h"

#include "foundation/text/Allgemein.h"
#include "imports/ImportFelder.h"

#include <QRegularExpression>

using enum TImportArt;

namespace {

using T = TMeldeSatz;
constexpr TImportFeld<TMeldeSatz> MeldeFelder[] = {
    {"StartNr", &T::StartNr, Zahl},
    {"EntryIdNr", &T::EntryIdNr, Zahl},
    {"DBIdNr", &T::DBIdNr},
    {"IOFIdNr", &T::IOFIdNr},
    {"Name", &T::NachName},
    {"Vorname", &T::Vorname},
    {"Nat", &T::Nat},
    {"Rang", &T::Rang, Zahl},
    {"RangPunkte", &T::RangPunkte, Kommazahl},
    {"Num1", &T::Num1, Zahl},
    {"Num2", &T::Num2, Zahl},
    {"Num3", &T::Num3, Zahl},
    {"Text1", &T::Text1},
    {"Text2", &T::Text2},
    {"Text3", &T::Text3},
    {"MietChip", &T::MietChip, Ja},
    {"Bezahlt", &T::Bezahlt, Ja},
    {"IstStartgeld", &T::IstStartgeld, Betrag},
};

// A spreadsheet may have made "03/25/85" of "25.3.1985". Which number is the day only the whole file can tell, by one
// above 12; else the lines are refused.
void WandleDaten(std::vector<TMeldeSatz> &liste)
{
  static const QRegularExpression schraeg("^(\\d{1,2})/(\\d{1,2})/(\\d{2}|\\d{4})$");
  bool istTag[3] = {};
  for (const TMeldeSatz &satz : liste)
    if (const auto teile = schraeg.match(satz.GebDatumText); teile.hasMatch())
      for (const int i : {1, 2})
        istTag[i] = istTag[i] || teile.captured(i).toInt() > 12;
  if (istTag[1] != istTag[2])
    for (TMeldeSatz &satz : liste)
      satz.GebDatumText.replace(schraeg, istTag[1] ? "\\1.\\2.\\3" : "\\2.\\1.\\3");
}

// What the organiser gives out has no value in the table of a club, and stays.
void LassOrganisation(TMeldeSatz &satz)
{
  QList<QString *> werte{&satz.StartNr, &satz.EntryIdNr, &satz.DBIdNr, &satz.IOFIdNr, &satz.Rang, &satz.RangPunkte};
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    werte += {&satz.XStartNr[etappe], &satz.StBlock[etappe]};
  for (QString *wert : werte)
    if (wert->isEmpty())
      *wert = {};
}

// The other cells that empty a field.
QList<QString *> LeerendeZellen(TMeldeSatz &satz)
{
  TOLAdressExport &adresse = satz.Adresse;
  QList<QString *> werte{&satz.Jgg,      &satz.GebDatumText, &satz.Nat,         &satz.Num1,       &satz.Num2,
                         &satz.Num3,     &satz.Text1,        &satz.Text2,       &satz.Text3,      &satz.MietChip,
                         &satz.Bezahlt,  &satz.Club.ClubNr,  &satz.Club.Ort,    &adresse.Strasse, &adresse.Zus,
                         &adresse.PLZ,   &adresse.Ort,       &adresse.NachName, &adresse.Vorname, &adresse.Tel,
                         &adresse.Mobil, &adresse.Fax,       &adresse.EMail};
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    werte += {&satz.ChipNr[etappe], &satz.AKKen[etappe], &satz.MldKen[etappe]};
  return werte;
}

// A column that is empty in the whole table says nothing. In one with values an empty cell means none, and so it does
// in our own list, which has a status for everybody.
void LassLeereSpalten(std::vector<TMeldeSatz> &liste)
{
  QList<bool> istGefuellt;
  for (TMeldeSatz &satz : liste) {
    if (std::ranges::any_of(satz.NCKen, [](const QString &status) { return !status.isEmpty(); }))
      return;
    const QList<QString *> werte = LeerendeZellen(satz);
    istGefuellt.resize(werte.size());
    for (qsizetype i = 0; i < werte.size(); ++i)
      istGefuellt[i] |= !werte[i]->isEmpty();
  }
  for (TMeldeSatz &satz : liste) {
    const QList<QString *> werte = LeerendeZellen(satz);
    for (qsizetype i = 0; i < werte.size(); ++i)
      if (!istGefuellt[i])
        *werte[i] = {};
  }
}

} // namespace

void DeuteListe(std::vector<TMeldeSatz> &liste)
{
  WandleDaten(liste);
  LassLeereSpalten(liste);
  std::ranges::for_each(liste, LassOrganisation);
}

QStringList KuerzeMeldung(TMeldeSatz &satz, const TTable &teiln, const TTable &teams)
{
  QStringList unlesbar = KuerzeFelder(teiln, satz, MeldeFelder);
  for (QString *nummer : {&satz.Jgg, &satz.KatNr, &satz.MldKatNr, &satz.Club.ClubNr, &satz.TeamIdNr})
    LiesWert(*nummer, Zahl, unlesbar);
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    for (QString *nummer : {&satz.ChipNr[etappe], &satz.StBlock[etappe]})
      LiesWert(*nummer, Zahl, unlesbar);
    for (QString *ja : {&satz.AKKen[etappe], &satz.MldKen[etappe]})
      LiesWert(*ja, Ja, unlesbar);
  }
  satz.TeamName = KuerzeText(teams, "Name", satz.TeamName);
  return unlesbar;
}

void SpeicherePerson(TTable &teiln, const TMeldeSatz &satz)
{
  SpeichereFelder<TMeldeSatz>(teiln, satz, MeldeFelder);
  if (!satz.Jgg.isNull())
    teiln.Set("Jgg", TextToInt(satz.Jgg) < 0 ? QVariant() : ExpandYear(TextToInt(satz.Jgg)));
  if (!satz.GebDatumText.isNull())
    teiln.Set("GebDatum", satz.GebDatumText.isEmpty() ? QVariant() : DotStrToDate(satz.GebDatumText));
  if (!satz.Sex.isEmpty())
    teiln.Set("Maennlich", IsMaennlich(satz.Sex));
}
