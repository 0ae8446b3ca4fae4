#include "imports/windows/ZRImportStammForms.h"

#include "eventdb/event/TolvaWKDaten.h"

static const TFormRegistration<TZRImportKategorienForm> KategorienRegistration;
static const TFormRegistration<TZRMldImportKategorienForm> MldKategorienRegistration;
static const TFormRegistration<TZRImportClubsForm> ClubsRegistration;

void TZRImportKategorienForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Kategorien importieren");
  HelpContext = 7020;
  Wahl(page, "gb_Kat", "Kategorien", "Action",
       {{"rb_KatAddUpdate", "Hinzufuegen und aendern", "3"},
        {"rb_KatNeu", "Loeschen und neu erzeugen", "0"},
        {"rb_KatUpdate", "Nur vorhandene aendern", "1"}},
       "0");
  Wahl(page, "gb_KatIdent", "Kategorien identifizieren mit", "IdentField",
       {{"rb_IdentKatNr", "Kategorien-Nr.", "KatNr"}, {"rb_IdentKatKurz", "Kurzbezeichnung", "KatKurz"}}, "KatNr");
}

QString TZRImportKategorienForm::CSVId() const
{
  return WKDaten->IsMTWK() ? "0008_V12" : "0003_V12";
}

void TZRMldImportKategorienForm::BuildWahl(TBuild &page)
{
  TZRImportKategorienForm::BuildWahl(page);
  HelpContext = 2190;
}

void TZRImportClubsForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Vereine importieren");
  HelpContext = 7030;
  Wahl(page, "gb_Club", "Vereine", "Action",
       {{"rb_ClubAddUpdate", "Hinzufuegen und aendern", "3"},
        {"rb_ClubNeu", "Loeschen und neu erzeugen", "0"},
        {"rb_ClubUpdate", "Nur vorhandene aendern", "1"}},
       "0");
  Wahl(page, "gb_ClubIdent", "Vereine identifizieren mit", "IdentField",
       {{"rb_IdentClubNr", "Club-Nr.", "ClubNr"}, {"rb_IdentOrtAbk", "Ort+Abk", "OrtAbk"}}, "ClubNr");
}
