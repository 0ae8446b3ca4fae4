#pragma once
// One read-out of one runner at one stage, and what its evaluation finds.
//
//     TEtappenTabellen tabellen(etappe);
//     TChipSatz satz(TChipSatzCfg(etappe), teiln.Int("IdNr"));
//     if (satz.ReadFromDB(tabellen.ChipDB)) { // or ReadFromSIKarte, ReadFromECard
//       satz.CalcSollPosten(teiln, tabellen); // the controls that he had to visit
//       satz.SetStartZiel(start, ziel);       // places the punches on the right day
//       satz.CheckCode();                     // satz.IsFehlstempel: one is missing
//       satz.CalcErgStempel();                // run times and split times
//     }
//
// Times count from the stage's zero time. CalcErgStempel leaves what a list shows: the record must be read again before
// another check, and whoever stores it does so before.
// A score event evaluates its entries with TScoreAuswertung.

#include "eventdb/event/ChipOptions.h"
#include "eventdb/tables/PostenHelpers.h"
#include "platform/tables/Moment.h"
#include "scoring/ControlCard.h"
#include "scoring/ReservePosten.h"
#include "scoring/TeilnStempel.h"

#include <QDate>

class TVoidedLegsList;
struct TEtappenTabellen;

inline constexpr int FehlenderPosten = 360000100; // the run time at a control that was not punched
inline constexpr int EmitChip = 1;                // as ChipVersion
inline constexpr int EmitLastCode = 250;          // punched when an emit card is read
inline constexpr int EmitBestaetigung = 99;       // confirms the punch before it
inline constexpr int FreiePNr = 201;              // as PNr: the first control of the free part

// What a read-out must know of its stage.
struct TChipSatzCfg {
  TChipSatzCfg() = default;
  // From the open event.
  explicit TChipSatzCfg(int etappe, TWKZeitFormat rptZeitFormat = SSMMSS, bool rptZeitAbsolut = false);

  TWKZeitFormat RptZeitFormat = SSMMSS;
  bool RptZeitAbsolut = false; // texts show times of the clock
  TWKZeitFormat CalcZeitFormat = SSMMSS;
  QDate NzDatum;
  int Nullzeit = 0;
  TChipOptions ChipOptions;
  bool HiddenCodeMode = false; // a control that has reserve controls counts only by one of them
  int MAxTeamStempelDiff = KeineZeit;
};

// What the runner had to visit.
struct TChipSoll {
  QString BahnBez;
  double BahnKm = 0;
  int BahnHm = 0;
  int CCTyp = 0;                     // 0 in order, 1 a part in order and a part free, 10 to 12 courses of teams
  QList<int> Sollposten;             // in order
  QList<int> ScoreSollposten;        // the free part
  TReservePostenListe ReservePosten; // of the stage, sorted
};

struct TStartZiel {
  int Start = KeineZeit, Ziel = KeineZeit;
};

class TChipSatz : public TChipSatzCfg, public TChipSoll
{
public:
  explicit TChipSatz(const TChipSatzCfg &cfg, int idNr = -1);
  virtual ~TChipSatz() = default;

  int IdNr;            // the entry; -1 = a card that has none yet
  int ChipVersion = 5; // 1 emit, 5 card 5, 6 and higher the later SportIdent cards
  TMoment ProdDatum;
  int StartNr = 0, LNr = 0; // as stored on the card
  int ChipNr = 0;
  TMoment LeseZeit, ManuellZeit; // read; changed by hand
  int WorkCount = 0;             // how often it was stored
  TStempelRec ClearStempel, CHeckStempel, StartStempel, LastPostenStempel, ZielStempel;
  TTeilnStempelList Stempel;         // in the order of the card; after CalcErgStempel in that of the course
  TTeilnStempelList Stempel99;       // emit: confirmed by a punch of code 99
  TTeilnStempelList FehlendeStempel; // missing controls; after CalcErgStempel the punches off the course
  TTeilnStempelList TeilZeiten;      // split times, the last one to the finish; PNr 1 = voided
  int STart = KeineZeit, Ziel = KeineZeit;
  int StartFaktor = 0; // card 5: half days taken off STart
  bool IsFehlstempel = false;
  bool ExcelFormat = false;
  bool UseStartStempelKat = false; // the class starts by the punch: TChipOptions::StartpunchValid
  int AndererBis = 0; // emit: so long, by the card's clock, another runner had it, and it was not set to zero since
  bool SIACTooLarge64 = false, SIAC64Only = false, SIACMulti = false, SIACMultiFixed = false;

  virtual void Clear();                // all but settings, IdNr, LNr and ExcelFormat
  void Clear(const TChipSatzCfg &cfg); // for another stage
  void Clone(const TChipSatz &satz);   // takes the read-out without entry and evaluation
  // Takes the times of missing controls from another card of the runner. The text tells which ones, empty = none.
  QString Merge(const TChipSatz &satz);

  bool IsEmit() const { return ChipVersion == EmitChip; }
  bool IsChip5() const { return !IsEmit() && ChipVersion < 6; }
  bool IsSIACChip() const { return ChipNr >= 8000000 && ChipNr <= 8999999; }
  bool IsMixedCC() const { return IsCodeCheckTypTeiler(CCTyp); }
  bool IsTeamCC() const { return IsCodeCheckTypMix(CCTyp); }

  int GetCodeNrIndex(int codeNr) const; // of its first punch, -1 = none
  bool HasPNr(int pNr) const;
  bool IsGestempelt(int orgCodeNr) const;            // the control was visited, whatever the check made of the punch
  bool IsZeitCode(int codeNr) const;                 // punched by emit units that only tell the time
  bool IsPosten(const TTeilnStempel &stempel) const; // no such code, nor one that confirms the punch before it
  bool IsErgEmpty() const;                           // neither a time nor a missing control
  void RemoveInvalidCodes();
  bool HatZiel() const { return ChipOptions.PunchZielzeit && ZielStempel.CodeZeit < KeineZeit; } // that can count
  // A typed start stands in place of the punched one, without the code of a station. Emit cards and card 5 tell no code
  // of it either, but never a day.
  bool HatStartCode() const { return ChipVersion >= 6; }
  void TippeStart(int zeit) { StartStempel = {0, HatStartCode() ? -1 : 0, zeit}; }
  bool IsStartGetippt() const { return StartStempel.CodeNr == 0 && (HatStartCode() || StartStempel.CodeTag == 0); }

  // --- storing (ChipSatzDB.cpp), in the chip table of a stage or a log of read-outs
  bool ReadFromDB(TTable &table); // the read-out of IdNr, in a log that of its number; false when there is none
  // False: the message was shown and nothing is stored, neither the read-out nor what alsoStore posts with it.
  bool WriteToDB(TTable &table, bool isLogDB) const;
  // The same without a message: throws EDatabaseError.
  void WriteToDBOrThrow(TTable &table, bool isLogDB, const std::function<void()> &alsoStore = {}) const;

  // All punches, on the card's clock as they are stored.
  QList<TStempelRec> KartenStempel() const;
  void SetKartenStempel(const QList<TStempelRec> &karte); // of a read-out as it was just read

  // --- cards and their clocks (ChipSatzKarte.cpp)
  void ReadFromSIKarte(const TSIControlCard &karte);
  void ReadFromECard(const TEmitControlCard &karte);
  // A SIAC may repeat punches until it is full; without allowFull they are taken out.
  void CheckSIACStatus(bool allowFull);
  bool CheckEmitZielStempel(); // emit: takes the finish from the last punch at a finish control; false = nothing new
  void CheckEmit99(bool doDelete); // emit: collects the punches that code 99 confirms, and drops the code on demand
  void SetStartZiel(int start, int ziel);
  TStartZiel GetIstStartZiel();                // as run, with punched start and finish
  int AmZielTag(int start, int ziel) const;    // a typed clock time may be one of the next day
  int MitPartner(int partner, int zeit) const; // his time at a control where his partner was, too
  // Which punches are not of this run (ChipSatzLauf.cpp): the card was not cleared, or its clock stands still. They
  // score, since the clock of a station may be wrong, until the user takes them away.
  QList<bool> Ausserhalb(TStartZiel lauf) const;
  bool IsVoll() const;                 // emit: what was punched last may be missing, and no time is sure
  QList<int> Zwischenlesungen() const; // emit: the readings before its last control, by its clock
  // When the card was last punched, as UTC; invalid when nothing tells. A card 5 does not know the half of the day:
  // only when the computer goes by the time of the stations is it the last one before the reading.
  QDateTime LetzterStempel(bool isUhrRichtig = false) const;
  bool IsVorWettkampf(bool isUhrRichtig = false) const; // the run was over before the event began
  bool IsZielVonAnderemTag() const;                     // than the last control
  int adjustPunch(int codeZeit) const;
  int adjustCheckPunch(int codeZeit) const;

  int GetWKZeit(int absZeit) const; // card 5
  int GetAbsStempelZeit(int relZeit) const;
  static int CalcWKZeitsc6(int nullzeitTag, int nullzeit, int absTag, int absZeit, int wkDauerSI);
  int GetWKZeitsc6(int absTag, int absZeit) const; // later SportIdent cards: day of the week and time of the clock
  struct TTagZeit {
    int Tag, Zeit;
  };
  TTagZeit GetAbsStempelZeitsc6(int relZeit) const;
  int GetWKZeitEmit(int absZeit) const;
  int GetAbsStempelZeitEmit(int relZeit) const;

  // --- expected controls (ChipSatzSoll.cpp). A missing class or course gives none, and nothing is missing then.
  virtual void CalcSollPosten(const TTable &teiln, TEtappenTabellen &tabellen); // of the entry on which teiln stands
  void BerechneSollPosten(int bahnNr, TEtappenTabellen &tabellen);
  void AddReservePosten(TEtappenTabellen &tabellen);

  // The controls of a course, at most 192.
  static QList<int> ReadZRBahnPostenFromDB(int bahnNr, TTable &bahnen);
  static void WriteZRBahnPostenToDB(int bahnNr, TTable &bahnen, const QList<int> &posten);
  // Of the course part on which the table stands, at most 64.
  static QList<int> ReadKTBahnPostenFromDB(const TTable &bahnTeil);
  static void WriteKTBahnPostenToDB(TTable &bahnTeil, const QList<int> &posten);

  bool IsReservePosten(int orgCodeNr, int reserveCodeNr) const;
  // A code may stand for several of these controls, as when two stations were set out the wrong way round and each is
  // the reserve of the other. It counts for one of them: the answer is the control of each punched code, or nothing
  // when every code stands for one control only.
  using TZuteilung = QHash<int, int>;
  TZuteilung TeileCodesZu(const QList<int> &posten, const TTeilnStempelList &stempel) const;
  // Those that count for a control; see HiddenCodeMode.
  QVarLengthArray<int, 8> GueltigeCodes(int orgCodeNr, const TZuteilung &zuteilung = {}) const;
  int GetOriginalCode(int resCodeNr) const;                     // the code itself when it is no reserve control
  int FindNextReserveCode(int orgCodeNr, int &lastIndex) const; // -1 = no more; begin with index -1

  // --- course check (ChipSatzCheck.cpp)
  virtual bool CheckCode();            // true when nothing is missing
  bool CheckCodeOffen();               // in any order
  bool CheckCodeNachTyp();             // as the kind of course has it
  bool IsFehlAufg() const;             // so much is missing that he gave up
  int StatusNachCheck() const;         // the TNCKen that follows from the check
  virtual void InsertFehlendeCodes();  // lists the missing controls in FehlendeStempel
  virtual void IncludeFehlendeCodes(); // puts them among the punches, without a time
  void RemoveFehlendeCodes();          // undoes both

  // --- results (ChipSatzErg.cpp)
  virtual void CalcErgStempel();
  virtual void RechneLaufzeiten();
  int GetLaufZeit(int absZeit) const;
  int GetVoidedTime(const TVoidedLegsList &voidedLegs, int katNr); // marks the legs in TeilZeiten

  // --- texts (ChipSatzTexte.cpp); empty behind the end of a list
  QString CodeNrStr(int index) const;
  QString CodeNrStrPNr(int index) const; // "3(45)"
  QString FehlCodeNrStr(int index) const;
  QString StempelZeitStr(int codeZeit) const;
  QString CodeZeitStr(int index) const;
  QString FehlZeitStr(int index) const;
  QString CodeZeitStrXMLV3(int index) const;
  QString TeilZeitStr(int index) const;
  virtual QString LoadExportCSV() const;
  QString LoadExportXML() const; // split times of IOF XML 2.0.3
  QString LoadExportXMLV3() const;

protected:
  virtual QString MergeStempel(const TChipSatz &satz); // what was filled
  virtual bool IsVerpasst(const TTeilnStempel &stempel) const { return stempel.CodeZeit == FehlenderPosten; }
  void ClearSollPosten();
  bool Matches(int orgCodeNr, int codeNr) const; // the control or its reserve control
  void RoundStartZiel();
  void CalcLaufzeiten(); // of all punches and the finish, from STart
  void rechneTeilzeiten();
  QString ZeitStr(int zeit, bool absolut) const;
  static QString CSVFields(const QStringList &fields); // each one followed by the delimiter

private:
  bool ReadSaetze(TTable &table);
  void WriteSaetze(TTable &table, bool isLogDB) const;
  void WriteStempel(TTable &table, const QList<TTeilnStempel> &stempel) const;

  int NullzeitTag() const;                                          // day of the week, 0 = Sunday
  int Spanne(const TStempelRec &von, const TStempelRec &bis) const; // on the card's clock, which begins anew
  int EmitLeseZeit() const;
  int EmitTageVorher() const;
  bool FindEmitZiel();
  bool IsZielOhneUhr() const;
  TStempelRec FromKarte(TStempelRec stempel) const; // from the card's clock to the time of the event
  TStempelRec ToKarte(TStempelRec stempel) const;
  TStempelRec ToKarte(const TTeilnStempel &stempel) const
  {
    return ToKarte(TStempelRec{stempel.CodeNr, IsEmit() ? 0 : stempel.Tag, stempel.CodeZeit});
  }
  void AddStempel(const TStempelRec &karte);
  void SpecialsFromKarte();
  void AdjustPunches();
  void AdjustLongRun();
  int AmTagVon(int start, int punch) const;
  int NachMitternacht(int ziel) const;
  int LaufBisLetztenPosten(int start) const;
  static int NachUhr5(int vorher, int zeit);
  int InHalbemTag(int start, int getipptesZiel) const;
  int BehindStart(int codeZeit) const;
  int CountVomLetztenLauf(TStartZiel lauf) const;
  int StehendeUhr() const;

  bool CheckCodeScore();
  void PlaceRepeated(int code, int k);
  void AddFehlendeCodes(const QList<int> &posten);
  void SortByCourse();
  void SortFreeCourse();

  int FZielFaktor = 0;         // half days taken off Ziel
  bool FHasLaufzeiten = false; // the times count from the start
};

// Does the stage's chip table hold a read-out of the entry?
bool IsChipDa(int idNr, TTable &chip);
// He is back, whatever is known of his card.
bool HatZielOderWertung(const TTable &teiln, int etappe);
