#include "reports/list/FeldSaetze.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/export/TeilnExport.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "scoring/ScoreChipSatz.h"

TFelder KatFelder(const TTable &kat, const QString &suffix)
{
  return {
      {fidKatNr, kat.Str("KatNr")},
      {fidKatKurz, kat.Str("KatKurz") + suffix},
      {fidKatLang, kat.Str("KatLang") + suffix},
  };
}

TFelder ClubFelder(const TTable &club, const QString &suffix)
{
  return {
      {fidClubNr, club.Str("ClubNr")}, {fidVerein, FormatClubAbkOrt(club.Str("Ort"), club.Str("Abk")) + suffix},
      {fidNat, club.Str("Nat")},       {fidClubOrt, club.Str("ClubOrt")},
      {fidRegion, club.Str("Region")},
  };
}

TFelder ClubDetailFelder(const TTable &club)
{
  return {
      {fidClubName, club.Str("Ort")}, {fidClubAbk, club.Str("Abk")}, {fidNum1, club.Str("Num1")},
      {fidNum2, club.Str("Num2")},    {fidText1, club.Str("Text1")}, {fidText2, club.Str("Text2")},
  };
}

TFelder BahnFelder(const QVariant &bahnNr, TTable &bahnen, const QString &suffix)
{
  if (bahnNr.isNull())
    return {};
  const QString posten = GetBahnPostenStr(bahnNr.toInt(), bahnen); // first: it walks through the parts of the course
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return {};
  return {
      {fidBahnNr, bahnen.Str("BahnNr")},
      {fidBahn, bahnen.Str("Bez") + suffix},
      {fidBahnLaenge, GetBahnLaengeStr(bahnen)},
      {fidBahnPosten, posten},
  };
}

TFelder ScoreBahnFelder(const QVariant &bahnNr, TTable &bahnen, TTable &posbes)
{
  TFelder felder = BahnFelder(bahnNr, bahnen);
  for (TFeldWert &feld : felder)
    if (feld.FeldId == fidBahnPosten)
      feld.Text += " (" + QString::number(GetBahnScoreMax(bahnNr.toInt(), bahnen, posbes)) + ')';
  return felder;
}

TFelder AdressFelder(const QVariant &adressNr, TTable &adress, int nameLayout)
{
  if (adressNr.toInt() <= 0 || !adress.Locate("IdNr", adressNr))
    return {};
  return {
      {fidAdrName, GetLayoutName(adress, nameLayout)},
      {fidAdrNachname, adress.Str("Name")},
      {fidAdrVorname, adress.Str("Vorname")},
      {fidStrasse, adress.Str("Strasse")},
      {fidZeile2, adress.Str("Zus")},
      {fidPLZ, adress.Str("PLZ")},
      {fidAdrOrt, adress.Str("Ort")},
      {fidTel, adress.Str("Tel")},
      {fidFax, adress.Str("Fax")},
      {fidMobil, adress.Str("Mobil")},
      {fidEMail, adress.Str("EMail")},
  };
}

TFelder TeilnFelder(const TTeilnQuelle &quelle, int etappe)
{
  const TTable &teiln = quelle.Teiln;
  const QVariant katNr = teiln.Value("KatNr"), clubNr = teiln.Value("ClubNr");
  const QString verein = GetClubStr(clubNr, quelle.Club, true);
  const bool hasClub = !clubNr.isNull() && quelle.Club.Value("ClubNr") == clubNr;
  return {
      {fidName, quelle.NameIsTeam ? GetTeamNamesStr(teiln, quelle.RefTeiln, quelle.NameLayout)
                                  : GetLayoutName(teiln, quelle.NameLayout)},
      {fidKatLang, GetKatLangStr(katNr, quelle.Kat)},
      {fidKatKurz, GetKatKurzStr(katNr, quelle.Kat)},
      {fidVerein, verein},
      {fidRegion, hasClub ? quelle.Club.Str("Region") : QString()},
      {fidNat, hasClub ? GetTeilnNat(teiln, quelle.Club) : teiln.Str("Nat")},
      {fidMannschaft, GetTeilnTeamName(teiln, quelle.Team)},
      {fidStartNr, teiln.Str("StartNr")},
      {fidXStartNr, GetNLStartNrStr(teiln, etappe)},
      {fidNum1, teiln.Str("Num1")},
      {fidNum2, teiln.Str("Num2")},
      {fidNum3, teiln.Str("Num3")},
      {fidText1, teiln.Str("Text1")},
      {fidText2, teiln.Str("Text2")},
      {fidText3, teiln.Str("Text3")},
  };
}

TFelder PersonFelder(const TTable &teiln, int etappe)
{
  return {
      {fidNachname, teiln.Str("Name")},
      {fidVorname, teiln.Str("Vorname")},
      {fidJg, VarToJgStr(teiln.Value("Jgg"))},
      {fidGebDatum, VarToDateStr(teiln.Value("GebDatum"))},
      {fidGeschlecht, VarToSexStr(teiln.Value("Maennlich"))},
      {fidChipNr, VarToIntStrZero(teiln.Value(Feld::ChipNr[etappe]), false)},
      {fidDBIdNr, teiln.Str("DBIdNr")},
      {fidIOFIdNr, teiln.Str("IOFIdNr")},
  };
}

TFelder MitgliedFelder(const TTable &teiln, int etappe, int nameLayout)
{
  const QString name = GetLayoutName(teiln, nameLayout);
  return PersonFelder(teiln, etappe) + TFelder{{fidName, name}, {fidNachname, name}};
}

void MannschaftZuerst(TZeile &zeile)
{
  if (const QString team = zeile.Text(fidMannschaft); !team.isEmpty() && !zeile.IsShown(fidMannschaft))
    zeile.Set(fidName, team + ": " + zeile.Text(fidName));
}
