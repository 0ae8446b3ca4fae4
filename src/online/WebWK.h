#pragma once
// The event as an online service knows it, and the services themselves as rows of a table. The link of an event lies in
// a table of its folder, one for each service; its key or token lies with the secrets of this computer.
//
//     const TWebDienst &dienst = GetWebDienst(TDienst::Oris);
//     TWebWK wk = ReadWebWK(dienst);
//     if (wk.IstZugeordnet()) ...

#include "eventdb/tables/WKTables.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/WKZeit.h"
#include "shell/transfer/VNHttp.h"

enum class TDienst { Eventor, Oris, OlEvents, SICenter, OResults };

struct TWebWK {
  int IdNr = -1; // in the service; 0 and below: none
  QString Bez, Typ;
  QDateTime NzDatum;
  qint32 Nullzeit = KeineZeit;
  std::array<int, MaxEtappen + 1> RaceIdNr{}; // by stage

  int ClubId = -1; // who organises it
  QString Club, ClubKurz, Ort;
  int SportId = -1;
  QString Sport;

  int Installation = eviSWE; // of Eventor
  bool IstTest = false;      // on the test system of the service
  QString Key;               // token or API key; in no table

  bool IstZugeordnet() const { return IdNr > 0; }
};

struct TWebDienst {
  TDienst Dienst;
  const char *Gruppe; // of its commands in the menus
  QString Name;
  QString Tabelle, Prefix; // the latter of its files in the log folder
  THttpKind Kind;
  QString Host, TestHost;   // keys of GetWebHost
  const char *KeyFeld = ""; // in which an older version kept the key; empty: there is none
  MLText Unbekannt = {};    // it does not know the user or the key, and answers a download or an upload by one of these
  QList<int> GetUnbekannt = {}, PostUnbekannt = {};

  // A text about Eventor, translated and for this service.
  QString FuerDienst(const MLText &text) const { return MLTranslate(text).replace("Eventor", MLTranslate(Name)); }
  QString HostOf(const TWebWK &wk) const;
  bool HatKey() const { return *KeyFeld; }
};

const TWebDienst &GetWebDienst(TDienst dienst);
QString GetInstallationName(int installation);

// Of the open event. An event that does not use the service is linked to nothing.
TWebWK ReadWebWK(const TWebDienst &dienst);
void WriteWebWK(const TWebDienst &dienst, TWebWK wk);
void CreateWebWK(const TWebDienst &dienst); // the event uses the service from now on; nothing happens when it does
