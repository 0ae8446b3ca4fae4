#pragma once
// The family layer of an open event: stages and their settings, start-list and evaluation settings.

#include "eventdb/event/ChipOptions.h"
#include "eventdb/event/MtpCfg.h"
#include "eventdb/event/OLWKDaten.h"

#include <QDate>

class TChipSatz;
struct TEtappenTabellen;
class TVNLabelLayout;
class TVNSpinEdit;
class TVoidedLegsList;

inline const QString AktWKDBVersion = QStringLiteral("V120AS");

// Which rules a result follows: those of the event's kind, or those of a race, in which time alone ranks.
enum class TErgRegeln { DesWettkampfs, NachZeit };

class TZRWKDaten : public TOLWKDaten
{
public:
  TZRWKDaten()
      : TOLWKDaten(AktWKDBVersion)
  {
  }

  int aktEtappe = 1;
  int LastWorkFormEtappe = 1; // the stage last chosen in a window
  int IstEtappenAnz = 1;
  TArray1<QString, MaxEtappen> EtappeName;
  TArray1<QDate, MaxEtappen> EtappeNzDatum;
  TArray1<int, MaxEtappen> EtappeNullZeit; // after midnight
  TArray1<TChipOptions, MaxEtappen> EtappeChipOptions;
  int StlDefStartInt = 0;
  int StlSortOrder = 0, StlSortItem = 0;
  bool StlOrgZeitBlock = false;
  int StlOrgZeitBlockAnz = 0, StlOrgZeitBlockLaenge = 0;
  bool MitJagdstart = false;
  int StlNQStartZ1 = 0; // those outside the chasing start: 0 after a gap, else at a fixed time
  TMtpCfg MtpCfg;
  int MAxTeamStempelDiff = KeineZeit;
  bool HiddenCodeMode = false;
  bool NoCodeChecking = false;

  // Creates a new event with all tables; an event that is there already is replaced. Called on an object without an
  // open folder: TTolvaWKDaten().CreateNeuenWK(folder, 1).
  void CreateNeuenWK(const QString &folder, int etappenAnz) const;
  void CheckMultiMtDB(int etappe) const; // creates the missing tables of one more stage

  bool IsMTWK() const { return IstEtappenAnz > 1; }
  bool IsTeamWK() const { return WKArt != 0; }
  bool IsScoreWK() const { return App == "Tolva"; } // made by this product, whatever window has it open
  bool IsTeamAuftWK() const;                        // teams that share out the controls of a course
  // A window's field for the stage: limits and value, in an event with several stages.
  void CheckEtappeFeld(TVNSpinEdit &field, int etappe) const;
  int GetAktNullzeit(int etappe) const { return EtappeNullZeit[etappe]; }
  // The event for IOF XML 3.0; with a stage: with its race. The id is that of the receiver.
  QString LoadExportXMLV3WK(int etappe = 0, const QString &id = {}) const;
  QStringList GetKatTypList() const;                                // position k has class type k + 1
  virtual bool InitKatTypDB(TTable &katTyp) const;                  // the default class types
  virtual void DefineBahnLabelFields(TVNLabelLayout &layout) const; // what labels can show of a course
  virtual QString GetWKArtText(int wkArt) const;
  virtual QString GetWKArtTextKurz(int wkArt) const;

  static QVariant GetFirstChipNr(const TTable &teiln);
  struct TPostenAnz {
    int Posten = 0;     // up to the divider, or all
    int Aufteilung = 0; // behind the divider
  };
  static TPostenAnz GetPostenAnz(int bahnNr, TTable &bahnen);
  static void WKListeOhneMT(TTable &list);                      // leaves the events of one stage
  static QList<int> ReadBahnPosten(int bahnNr, TTable &bahnen); // the control codes in course order

  // --- times and results of entries: "teiln" stands on the entry, "refTeiln" is a second cursor for the others of its
  // team. A list calls them for each of its lines:
  //     const TErgZeiten erg = WKDaten->CalcErgZeiten(true, TeilnDB, RefTeilnDB, RefTeamDB, FormEtappe);
  // With nameIsTeam an entry of a team has the team's result.
  TErgZeiten CalcErgZeiten(bool nameIsTeam, const TTable &teiln, TTable &refTeiln, TTable &team, int etappe,
                           TErgRegeln regeln = TErgRegeln::DesWettkampfs) const;
  static int CalcTeamStartzeit(const TTable &teiln, TTable &refTeiln, int etappe); // the earliest of the team
  // The sum over the stages that count for the class, on which its table stands. The status says what is missing: 20
  // for a stage without a valid result, 20 + k when k stages have none at all.
  TErgZeiten CalcGesamtErgZeiten(int etappenAnz, const TTable &kat, const TTable &teiln, TTable &refTeiln, TTable &team,
                                 TWKZeitFormat zeitFormat) const;
  static TWKZeit GesamtErgZeit(const QList<TErgZeiten> &etappen, const TTable &kat); // from the first one on
  // The start behind the last one of the class, or in front of the first.
  static int CalcNextFreeStart(int etappe, int katNr, TTable &teiln, TTable &kat, bool vorn);
  // With which all of the class start by its plan; KeineZeit when each has a start of his own.
  static int CalcMassenstart(int etappe, int katNr, TTable &kat);
  // With which a late entry starts, also at the zero time where nothing is planned. KeineZeit when each has a start of
  // his own, or when nobody has this one, as after it was put off by hand.
  static int GetMassenstart(int etappe, int katNr, TTable &teiln, TTable &kat);
  // All stored times of a stage count from its zero time. With another one they keep their time of day when they are
  // moved by the difference.
  void VerschiebeZeiten(int etappe, int um) const;
  // The same for the zero time that is about to be stored, from the one that is stored now: another computer may have
  // been quicker.
  void BehalteUhrzeiten(int etappe) const;
  bool IsJagdstartEtappe(int etappe) const;                 // the last one, when the event has a chasing start
  bool IsJagdstart(const TTable &gruppe, int etappe) const; // whether the class or course takes part in it
  // The first start of a class or course may also be its place in time blocks, or the gap behind a chasing start.
  bool IsErsterStartUhrzeit(const TTable &gruppe, int etappe) const;
  static int MitGutStrafzeit(int zeit, const TTable &teiln, int etappe); // less the entry's credit, plus its penalty

  // --- what evaluates read-outs (src/scoring)
  // The run time: from start to finish, without voided legs, with credit and penalty. An entry in edit gets it, 0 for a
  // negative one. The read-out object and the stage's tables are shared by all entries of a list.
  static int CalcLaufZeit(TTable &teiln, TEtappenTabellen &tabellen, TChipSatz &satz,
                          const TVoidedLegsList &voidedLegs);
  // The entry in edit gets start and finish as they were punched.
  static void SetStartZielOfChip(TTable &teiln, TEtappenTabellen &tabellen, TChipSatz &satz);
  // After a change of the chip-system settings: corrects start, finish and run times that no longer follow from
  // punches.
  void CheckEtappeStempelZeiten(int etappe);
  void CheckStempelZeiten(int etappe, const QList<int> &idNummern) const; // of these entries, in one change

  // --- cards without an entry of their own (src/scoring)
  // Fills the gaps of a read-out from the runner's other card and stores it with his new status; the entry that the
  // other card had becomes that of an additional chip. Without a gap filled it answers false and stores nothing unless
  // it must.
  static bool DoMergeChips(bool mustStore, TChipSatz &satz, const TChipSatz &bckSatz, int etappe, TTable &teiln,
                           TTable &chip, TTable &club);
  static void InitBckChipTeiln(TTable &teiln, const QVariant &startNr, const QString &name, const QString &vorname,
                               int etappe);                 // the record in edit
  void CreateReserveTeiln(TTable &teiln, int etappe) const; // a new entry for an unknown chip

  // --- places, written into a table of the list (PlatzMemDef): for the stages up to this one in each class or each
  // course, and over all of them. Entries without a valid result get Null. The cursors of the list stay where they are;
  // its condition for records (OnFilterRecord) holds. These rank by time; a product with rules of its own
  // hides them. They are not virtual, since every event object would then need the library that evaluates read-outs.
  void RechneTagesErgebnisse(TTable &kat, const TTable &teiln, int etappe, TTable &platzMem) const;
  void RechneTagesErgebnisseBahnen(TTable &bahnen, TTable &kat, const TTable &teiln, int etappe,
                                   TTable &platzMem) const;
  static TTableDef PlatzMemDef(); // IdNr, Pl1 .. Pl6, Diff1 .. Diff6 behind the best of the class

  // --- chip-system settings, asked for when a window needs them
  void EditChipOptions(QWidget *owner, QWidget *item, int etappe, bool allowNullzeit, bool allowCheckFp);
  void CheckChipOptions(QWidget *item, int etappe, bool allowCheckFp);
  void CheckChipOptionsStartStempel(const QString &caption, int etappe);
  QList<int> GetZeitlimits(int etappe) const; // of all classes
  // The event lasts at least as long as the longest time limit: else the cards of its late finishers would tell far too
  // short a time. After limits have changed the duration follows, also down, unless the organiser had chosen a longer
  // one. Answers what he is to be told, if it has changed.
  QString FolgeZeitlimits(int etappe, const QList<int> &vorher = {});

  QList<TWKTable> Tables() const override { return WKTables(); }
  void InitTeilnRec(TTable &table) const { InitRec(table, "Teiln"); }
  void InitTeamRec(TTable &table) const { InitRec(table, "Team"); }
  void InitBAhnenRec(TTable &table) const { InitRec(table, "Bahnen"); }
  void InitSpKatRec(TTable &table) const { InitRec(table, "SpKat"); }
  void InitSpPunchRec(TTable &table) const { InitRec(table, "SpPunch"); }

protected:
  // What the kind of event makes of the result of a race. isTeam: it is that of the whole team.
  virtual void AnpassenErgZeiten(TErgZeiten & /*erg*/, bool /*isTeam*/, const TTable & /*teiln*/, TTable & /*refTeiln*/,
                                 TTable & /*team*/, int /*etappe*/) const
  {
  }
  virtual QString WKApp() const { return "ZR"; }
  void InitWKDBList() override;
  QList<TCfgField> CfgFields() override;
  void AfterReadWKCfg() override;
  void AfterWriteWKCfg(const QStringList &fields) override;
  QList<TUpdateStep> UpdateSteps() override;
  [[noreturn]] void RefuseDBVersion() const override;
  void AfterDBUpdate(const QString &oldVersion) override;
};
