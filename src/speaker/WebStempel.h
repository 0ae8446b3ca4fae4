#pragma once
// The web services that collect punches in the forest: what is asked of each, what its answer says, and how far it has
// been taken.
//
//     for (int nr = 0; nr < quelle->AnzahlAbfragen(); ++nr) {
//       THttpCall call = quelle->Abfrage(nr);
//       ...
//       AddStempel(quelle->Lesen(nr, answer, faults)); // what cannot be read stands in the faults
//       quelle->Weiter(nr);                            // it is in the log: the next answer begins behind it
//     }

#include "chipdrivers/OnlineStempel.h"
#include "shell/transfer/VNHttp.h"

enum TStempelDienst { wdROC, wdSICenter, wdEmit };
inline constexpr int WebDienste = 3;

// As the user sets it. "SpClientIP.ini" in the event's folder keeps it for each service and stage, but for the key,
// which stands with the secrets.
struct TWebStempelCfg {
  QString URL, Request; // the host, and the path on it
  int WettkampfId = 0, LastId = 0;
  QString ApiKey;
  QDate Datum; // punches from then on
  QTime Zeit;
  QStringList Geraete;
  bool NurDiesenTag = true;

  QDateTime Beginn() const { return {Datum, Zeit}; }
};

struct TWebDienstInfo {
  MLText Name;
  const char *Prefix, *HostKey;
  QString Request;
  const char *IdKey; // of the event, in the settings; null: it has none
  bool HasLastId, HasApiKey, HasGeraete;
};
const TWebDienstInfo &GetWebDienst(int dienst);

TWebStempelCfg ReadWebStempelCfg(int dienst, int etappe);
void WriteWebStempelCfg(int dienst, int etappe, const TWebStempelCfg &cfg);

class TWebQuelle
{
public:
  static std::unique_ptr<TWebQuelle> Create(int dienst, const TWebStempelCfg &cfg);
  virtual ~TWebQuelle() = default;

  virtual int AnzahlAbfragen() const { return 1; } // in each turn
  virtual QString Geraet(int /*nr*/) const { return {}; }
  virtual THttpCall Abfrage(int nr) const = 0;
  virtual QList<TOnlineStempelRec> Lesen(int nr, const QString &antwort, QStringList &fehler) = 0;
  virtual void Weiter(int nr) = 0;

  TWebStempelCfg Cfg;

protected:
  explicit TWebQuelle(const TWebStempelCfg &cfg)
      : Cfg(cfg)
  {
  }
  bool IsGewaehlt(const QDateTime &zeit) const;
};
