#pragma once
// Points over several stages: what each stage is worth by the event's method, which of them are struck, and the total.
//
//     const TMtPunkteListe punkte = MtPunkte(WKDaten->MtpCfg, LoadMtErgebnisse(etappe), etappe);
//     ergebnisse += punkte.Laeufer[idNr].Ergebnis(); // ranks as any other result: see Rangieren

#include "eventdb/event/MtpCfg.h"
#include "eventdb/tables/Felder.h"
#include "scoring/Rangfolge.h"

#include <QHash>

// What an entry has achieved in each stage.
struct TMtErgebnis {
  struct TEtappe {
    int Zeit = KeineZeit;
    int ncKen = ncOK;   // ncAusserKonkurrenz for who has a time and does not compete
    bool Zaehlt = true; // the stage counts for his class
    int BahnNr = 0;     // that he ran; 0 = none
  };
  int IdNr = 0;
  int KatNr = 0;
  TArray1<TEtappe, MaxEtappen> Etappen;
};

struct TMtPunkte {
  struct TEtappe {
    double Wert = -1; // below 0 = none
    bool IsGestrichen = false;
  };
  int IdNr = 0;
  TArray1<TEtappe, MaxEtappen> Etappen;
  double GesamtPunkte = -1;
  int ncKen = ncOK;           // why he has no place
  bool HatGueltige = true;    // a valid result in one stage that counts; who has none neither wins nor leads
  TErgebnis Ergebnis() const; // the total in ten-thousandths
};

struct TMtPunkteListe {
  QHash<int, TMtPunkte> Laeufer;      // by entry; who has no points at all is missing
  QHash<int, double> SekundenJePunkt; // by class; not of mtpBrasilianisch and mtpWalisisch
};

// Of all classes together, since some methods compare them.
TMtPunkteListe MtPunkte(const TMtpCfg &cfg, const QList<TMtErgebnis> &ergebnisse, int etappen);

double MtpRunden(const TMtpCfg &cfg, double punkte); // to the decimals of the settings
double MtpRunden(const TMtpCfg &cfg, double wert, int dez);
QString MtpText(const TMtpCfg &cfg, double punkte); // empty below 0

// The results of all who are ranked in their classes, in the stages up to this one. From the open event.
QList<TMtErgebnis> LoadMtErgebnisse(int etappen);
