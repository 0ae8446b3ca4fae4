#pragma once
// The open score event. Windows reach it as WKDaten:
//
//     if (WKDaten->IsRogaineWK()) ...
//     for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe) ...

#include "eventdb/event/ZRWKDaten.h"

class TTolvaWKDaten : public TZRWKDaten
{
public:
  int ZeitrasterUnit = ZeitMinute;         // of bonus and penalty steps
  TArray1<int, 5> GutZeiten{KeineZeit};    // ends of the bonus steps
  TArray1<int, 30> StrafZeiten{KeineZeit}; // ends of the penalty steps
  bool TeamEinzelStempel = false;

  bool IsRogaineWK() const { return WKArt == 2; }
  QString GetWKArtText(int wkArt) const override;
  QString GetWKArtTextKurz(int wkArt) const override;
  void DefineBahnLabelFields(TVNLabelLayout &layout) const override;
  bool InitKatTypDB(TTable &katTyp) const override;

  // --- what counts points (src/scoring)
  // The course as element of an IOF XML 3.0 file, with the time limit as its length and the most points as its climb;
  // stage -1 and KeineZeit leave out what they stand for. Empty when there is no such course.
  QString LoadExportXMLV3Bahn(int bahnNr, int etappe, TTable &posbes, TTable &bahnen, int zeitlimit) const;

  // Does the team of the entry fit the ages and gender of its class? Empty, or a text that says what does not fit. The
  // members are read through a second entry table, which is filtered for it.
  static QString CheckTeamKatRegeln(const TTable &teiln, TTable &mitglieder, TTable &kat, QDate datum);
  static int CalcAlterJahre(QDate geburt, QDate datum);
  static bool IsGeschlechtLeer(const TTable &kat) { return kat.IsNull("Maennlich"); }

  QList<TWKTable> Tables() const override;
  void InitScoRegelRec(TTable &table) const { InitRec(table, "ScoRegel"); }

protected:
  // The whole time counts, and an entry or team has the extra points of the organiser.
  void AnpassenErgZeiten(TErgZeiten &erg, bool isTeam, const TTable &teiln, TTable &refTeiln, TTable &team,
                         int etappe) const override;
  QString WKApp() const override { return "Tolva"; }
  QList<TCfgField> CfgFields() override;
  void AfterReadWKCfg() override;
};

// The open event; null while none is open.
extern std::unique_ptr<TTolvaWKDaten> WKDaten;
