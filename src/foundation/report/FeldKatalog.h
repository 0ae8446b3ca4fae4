#pragma once
// The numbers by which lists, labels and layouts know their fields, and what a column of each looks like at first.
// Layout files store these numbers, so none may ever change. A number says what kind of thing a field is, not whose:
// fidNum1 belongs to an entry in one list and to a club in another.

#include "foundation/text/MLTranslate.h"

enum TFeldId {
  fidText = 0, // free text
  fidName = 1,
  fidVerein = 2, // with its abbreviation
  fidKatLang = 3,
  fidStartzeit = 4,
  fidStartNr = 5,
  fidClubNr = 6,
  fidStrasse = 7,
  fidAdrOrt = 8,
  fidKatNr = 9,
  fidBahnNr = 10,
  fidLinie = 11,            // 11 and 12: on labels only
  fidWettkampf = 12,        // name of the event
  fidSondergeldBetrag = 13, // amount of a special fee
  fidSondergeldText = 14,
  fidKatKurz = 15,
  fidZeit = 16,
  fidStartgeld = 17,
  fidSumme = 18, // a sum: of fees, runners, punches
  fidPLZ = 19,
  fidZeile2 = 20,
  fidZielzeit = 21,
  fidStempelCode = 22,
  fidStempel = 23, // a series: codes and times of punches
  fidChipNr = 25,
  fidPlatz = 26,
  fidBahn = 27,
  fidGesamtzeit = 28, // over several stages
  fidEtappe = 29,
  fidTel = 32,
  fidFax = 33,
  fidEMail = 34,
  fidKatText = 35,
  fidEtappeStartzeit = 36,
  fidEtappeZielzeit = 37,
  fidEtappeZeit = 38,
  fidEtappePlatz = 39,
  fidNum1 = 40, // 40 to 45: of an entry or of a club
  fidNum2 = 41,
  fidNum3 = 42,
  fidText1 = 43,
  fidText2 = 44,
  fidText3 = 45,
  fidNat = 46,
  fidDBIdNr = 47,
  fidJg = 48,
  fidStartgeld2 = 49,
  fidStartPlatz = 51,
  fidGeschlecht = 52,
  fidAlterVon = 53,
  fidKatTyp = 54,
  fidGebDatum = 55,
  fidLeereSpalte = 56,
  fidClubName = 57, // without its abbreviation
  fidClubAbk = 58,
  fidAdressTyp = 59,
  fidAnzahl = 60, // any count
  fidNr = 61,     // running number; of a fee, a rule, a control
  fidGemietet = 62,
  fidBezahlt = 63, // a mark or an amount
  fidStartblock = 64,
  fidStartbox = 66,
  fidWohnort = 67,
  fidBahnLaenge = 68,
  fidBeschreibung = 71,
  fidCodeNr = 72, // a further control, or a series of them
  fidOffenerBetrag = 73,
  fidStartintervall = 74,
  fidVakantplaetze = 75,
  fidLesezeit = 76,
  fidCheckStempel = 77,
  fidStartStempel = 78,
  fidZielStempel = 79,
  fidManuellZeit = 80,
  fidAnzahl2 = 81, // a second count in the line
  fidLaenge = 90,  // how long something lasts
  fidStartgeldEt = 92,
  fidGemeldet = 93,
  fidErsteStartzeit = 94,
  fidSIStation = 98, // its serial number
  fidSoftware = 100,
  fidErsatzKatKurz = 104,
  fidErsatzKatLang = 105,
  fidErsatzKatNr = 106,
  fidFunktion = 107, // of a station
  fidHardware = 112,
  fidClearStempel = 117,
  fidZeitlimit = 118,
  fidZwischenPlatz = 119,
  fidZwischenRueckstand = 120,
  fidProdDatum = 121,
  fidDifferenz = 122, // of times: behind the first, between punches
  fidCodeKontrolle = 123,
  fidTeiler = 124,
  fidPunkte = 125,
  fidRegel = 126,
  fidScoreErgebnis = 127,
  fidScoreGutschrift = 128,
  fidScoreStrafe = 129,
  fidVorname = 130,
  fidNachname = 131,
  fidXtraPunkte = 133,
  fidXtraPunkteText = 134,
  fidOpTyp = 135,     // what a punch is for
  fidPostenPNr = 137, // the place of a control on its course
  fidRangIOF = 138,
  fidRangPunkteIOF = 139,
  fidKatPlatz = 140, // a series: class and place in it
  fidClubOrt = 141,
  fidRegion = 142,
  fidMobil = 143,
  fidAdrNachname = 144,
  fidAdrName = 145,
  fidAdrVorname = 146,
  fidMldKatKurz = 147,
  fidMldKatLang = 148,
  fidMaxTeiln = 149,
  fidRang = 150,
  fidRangPunkte = 151,
  fidChipNrEmit = 152,
  fidBahnPosten = 153,
  fidGutschrift = 154,
  fidZuschlag = 155,
  fidKommentar = 156,
  fidStartCode = 157,
  fidXStartNr = 159, // the start number with its letters
  fidEhrungZeit = 160,
  fidPreise = 161,
  fidTyp = 162, // start or finish
  fidDatum = 180,
  fidUhrzeit = 181,
  fidAlterBis = 182,
  fidWertung = 183,
  fidVIP = 190,
  fidMannschaft = 191,
  fidIOFIdNr = 192,
  fidImportZeile = 193, // a line of an imported file
  fidMeldung = 194,     // what there is to say of it
  fidLetzteStartzeit = 195,
  fidChipNr2 = 198,
  fidGutAlle = 199,
  fidGutAb = 200,
  fidDiffStrafe = 201,
  fidSlipPosten = 210, // 210 to 214: series of slips
  fidSlipPunkte = 211,
  fidSlipLaufzeit = 212,
  fidSlipTeilzeit = 213,
  fidSlipSumme = 214,
  fidBestePlatz = 220, // 220 to 223: the best of the class on a slip
  fidBesteName = 221,
  fidBesteErgebnis = 222,
  fidBesteZeit = 223,
};

struct TFeldInfo {
  enum TAlign { Left, Centre, Right };
  int FeldId;
  MLText Caption;
  int Zeichen; // of its longest usual text
  TAlign Align;
  MLText ShortCaption; // above a column that is too narrow for the other one
};

const TFeldInfo *FindFeldInfo(int feldId); // null for an unknown number
