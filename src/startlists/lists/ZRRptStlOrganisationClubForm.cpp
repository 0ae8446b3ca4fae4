#include "startlists/lists/ZRRptStlOrganisationClubForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "startlists/Zeitbloecke.h"

static const TFormRegistration<TZRRptStlOrganisationClubForm> Registration;

void TZRRptStlOrganisationClubForm::InitReport()
{
  HelpContext = 4060;
  UseListen({{4060001, "Startlisten-Organisation Vereine"}});
  IsSpecialFormat = WKDaten->IsMTWK();
  EtappenSpalten = {{fidStartblock, "Block"}};
  TAuswahl auswahl = ClubAuswahl();
  auswahl.Columns += TGridColumns{{"StBlock1", "Zeitblock", 80}};
  UseAuswahl(auswahl);
  UseTable(ClubDB, "Club");
}

void TZRRptStlOrganisationClubForm::DoBeforeLoad()
{
  FAnz = ZaehleClubTeilnehmer();
  FBlock.clear();
}

void TZRRptStlOrganisationClubForm::LoadRecord(int clubNr)
{
  if (!ClubDB.Locate("ClubNr", clubNr))
    return;
  const int anz = FAnz.value(clubNr);
  TZeile zeile = Zeile(1)
                     .Set(fidClubNr, clubNr)
                     .Set(fidClubName, ClubDB.Str("Ort"))
                     .Set(fidClubAbk, ClubDB.Str("Abk"))
                     .Set(fidNat, ClubDB.Str("Nat"))
                     .Set(fidClubOrt, ClubDB.Str("ClubOrt"))
                     .Set(fidRegion, ClubDB.Str("Region"))
                     .Set(fidAnzahl, anz);
  for (int etappe = 1; etappe <= EtappenMitBloecken(); ++etappe)
    if (const int block = ClubDB.Int(Feld::StBlock[etappe]); block > 0) {
      zeile.Set(fidStartblock, block, IsSpecialFormat ? etappe : 0);
      FBlock[{etappe, block}] += anz;
    }
  zeile.Write(clubNr);
}

void TZRRptStlOrganisationClubForm::DoAfterLoad()
{
  constexpr QChar Fett(1);
  const int etappen = IsSpecialFormat ? WKDaten->IstEtappenAnz : 1;
  const auto zeile = [&](const QString &text, const std::function<QString(int etappe)> &wert) {
    TZeile line = Zeile(1).Set(fidClubName, text);
    for (int etappe = 1; etappe <= etappen; ++etappe)
      line.Set(fidStartblock, wert(etappe), IsSpecialFormat ? etappe : 0);
    line.Write();
  };
  WriteLeer(2);
  Zeile(1).Set(fidClubName, Fett + MLTranslate("Zusammenfassung")).Write();
  zeile(MLTranslate("Zeitblock"), [&](int etappe) {
    return IsSpecialFormat ? MLTranslate("E_Stage") + ' ' + QString::number(etappe) : MLTranslate("Anzahl");
  });
  WriteLeer();
  for (int block = 1; block <= WKDaten->StlOrgZeitBlockAnz; ++block)
    zeile(MLTranslate("Block") + ' ' + QString::number(block), [&](int etappe) {
      return QString::number(FBlock.value({etappe, block}));
    });
}
