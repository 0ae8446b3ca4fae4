#pragma once
// What a result list counts. The windows know neither points nor times; they ask here what an entry has achieved, and
// how lines, labels and exports tell it:
//
//     FormVariant<TMyErgForm, NachPunkten>("TMyErgForm")
//     FormVariant<TMyErgForm, NachZeit, AlleEtappen>("TMyErgMTForm")

#include "eventdb/event/ZRWKDaten.h"
#include "foundation/exchange/ExportTyp.h"
#include "reports/list/Gruppierung.h"
#include "scoring/Rangfolge.h"

#include <QVariant>
#include <memory>

class TTable;
class TVNLabelLayout;
class TVNLabelPrintBase;
struct TTeilnQuelle;

enum TErgUmfang { DieseEtappe, AlleEtappen }; // all: from the first to that of the list

// What a list asks for.
struct TErgAuftrag {
  int Etappe = 1;
  TWKZeitFormat ZeitFormat = SSMMSS;
  bool Vorlaeufig = false;   // who has not finished the stage is still expected
  bool NachBahnen = false;   // else by class
  bool AKDazwischen = false; // who does not compete stands among the others by his time
  bool MitMtPunkten = false; // over all stages points rank, not the sum of times
  bool MitSplits = false;
  bool MitPostenPlaetzen = false; // with the places at each control
  bool NachFunk = false;          // at the radio controls only
  bool MitLaufzeiten = false;     // also of classes without a ranking
};

// Rows of split times: codes, times, legs. Each goes on below when the list has fewer columns.
struct TSplitZelle {
  QString Text{}, Platz{}, Rueckstand{};
};
using TSplitZeile = QList<TSplitZelle>;
using TSplitBlock = QList<TSplitZeile>;

struct TTeilnWertung {
  TErgebnis Ergebnis; // as it ranks
  TErgZeiten Zeiten;
  int ScorePunkte = 0, ScoreStrafe = 0, XtraPunkte = 0;
  QString XtraPunkteText;
  bool IsTeam = false, TeamKomplett = true; // complete: every member has a read-out
  TSplitBlock Splits;                       // the finish is the last; none for who did not start
  // By time:
  QList<TErgZeiten> Etappen; // from the first to that of the list
  TWKZeit Gesamt;            // of them all
  QVariant BahnNr;           // that he runs
  bool KannSiegen = true;    // else he has a place, but nothing valid
};

// What an entry has reached in a list.
struct TPlatz {
  TPlatz(int platz = 0, int rueckstand = KeineZeit)
      : Platz(platz),
        Rueckstand(platz > 0 ? rueckstand : KeineZeit)
  {
  }
  int Platz; // 0 = none
  int Rueckstand;
};

struct TKatInfo {
  TKatInfo() = default;
  TKatInfo(const TTable &kat, int etappe); // of the class on which the table stands

  int KatNr = -1;
  bool DoResult = true, EtOK = true;
  int ZeitLimit = KeineZeit;
  QVariant BahnNr;
  bool BahnIndividuell = false;
  int Anzahl = 0;  // entered for the stage; a team counts once
  int Etappen = 0; // of a total: how many count
  TFelder Felder;  // for the lines of its entries: count, and what the result counts of its course
  bool HatPlaetze() const { return DoResult && EtOK; }
};

// The fields of a press text.
struct TPresseFelder {
  QList<int> Kopf, Teiln;
};

// Where lists of one kind do otherwise than those of another, whatever an entry has achieved.
struct TErgEigenheiten {
  TErgRegeln Regeln = TErgRegeln::DesWettkampfs;
  int LayoutOffset = 0;                     // from the id of a list to that of its layouts, labels too
  const TGruppierung *Bahnen = &NachBahnen; // the course of an entry
  TAuswahl (*Clubs)() = AlleClubsAuswahl;
  bool MitNichtAngetretenen = false; // in extracts by nation and for the press
  bool MitLaufzeiten = false;        // the user can ask for those of classes without a ranking
  bool MitPostenPlaetzen = false;    // split times have an extended format
  bool NurNachname = false;          // as surname of a team's member, not his full name
  bool MitXML2 = false;              // IOF XML 2.0.3 is offered too
  int RollTakt = 3000;               // ms for each line
};

class IWertung
{
public:
  virtual ~IWertung() = default;
  virtual TErgEigenheiten Eigenheiten() const { return {}; }

  // Its tables are open as long as those of the list.
  virtual void Open(const TErgAuftrag &auftrag) = 0;
  virtual void Close() = 0;

  // --- an entry, or its team
  virtual TTeilnWertung Werten(const TTable &teiln) = 0; // the one on which the table stands
  virtual TFelder ErgebnisFelder(const TTeilnWertung &wertung, const TKatInfo &kat, const TPlatz &platz) = 0;
  virtual TFelder PunkteFelder(const TTeilnWertung & /*wertung*/) { return {}; } // of a line of their own

  // --- split times
  virtual int SplitsAZNr() const = 0; // their line definition; 1: they begin in the line of the entry
  // All who are ranked together, and the course that they have in common, if any. Answers what stands above them.
  virtual TSplitBlock BeginGruppe(const QList<int> & /*teiln*/, int /*katNr*/, const QVariant & /*bahnNr*/)
  {
    return {};
  }
  virtual TSplitBlock Splits(const TTeilnWertung &wertung, const TPlatz & /*platz*/) { return wertung.Splits; }
  virtual TSplitBlock SplitsOfMitglied(int /*idNr*/) { return {}; }
  virtual QStringList TeamFehler(const TTable & /*teiln*/) { return {}; } // of a team that shares out its controls

  // --- classes and courses
  virtual TKatInfo Kat(const TTable &kat) = 0;
  virtual TFelder BahnKopf(const QVariant &bahnNr, const TKatInfo &kat, const QString &anzahlText = {}) = 0;
  // What a header says behind the count: that the class is annulled, or a part of the course.
  virtual QString Vermerk(const TKatInfo &kat, const QVariant &bahnNr) = 0;

  // --- labels
  virtual void DefineLabelFields(TVNLabelLayout &layout, bool mitMtPunkten) const = 0;
  virtual void LoadLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, const TPlatz &platz,
                         const TTeilnQuelle &quelle, bool absolut) = 0;

  // --- exports
  virtual TPresseFelder Presse() const = 0;
  virtual QString CSVLabel() const = 0; // behind the columns of the entry
  virtual QString CSVZeile(const TTeilnWertung &wertung, const TKatInfo &kat, const QString &platz,
                           const TTeilnQuelle &quelle) = 0;
  virtual QString XMLTeiln(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle,
                           TExportTyp typ) = 0;
  virtual QString XMLBahn(int bahnNr, int zeitLimit = KeineZeit) = 0;
};

using TWertungsArt = std::unique_ptr<IWertung> (*)(TErgUmfang umfang);
std::unique_ptr<IWertung> NachPunkten(TErgUmfang umfang);
std::unique_ptr<IWertung> NachZeit(TErgUmfang umfang);
std::unique_ptr<IWertung> NachJagdstart(TErgUmfang umfang); // the last stage, as they crossed the line
