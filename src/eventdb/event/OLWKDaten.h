#pragma once
// The orienteering layer of an open event: fees, start-list defaults, logs and the reserved records.

#include "eventdb/event/UrWKDaten.h"

inline constexpr int ReserveKatNr = 11000;    // the class of entries made for unknown chips
inline constexpr int BckChipClubNr = 1000000; // the club that marks the pseudo entry of an additional chip

class TOLWKDaten : public TUrWKDaten
{
public:
  int ChipSystem = 0; // 0 emit, any other SportIdent
  double MIetChipPreis = 0;
  TArray1<QString, 5> SondergeldName;
  TArray1<double, 5> SondergeldPreis;
  int StlDefVakant = 0, StlDefVakantUnit = 0;
  int StlStartNr1 = 0;
  int StlVakant = 0;
  bool StlStartNrKat = false;
  QString InsCodeList;
  int LastInscode = 0;
  double StgAdd = 0; // surcharge of late entries
  int StgAddUnit = 0;
  QDateTime MldLateDatum;

  MLText GetIncompleteDataText() const override;
  QString GetCSXMLStr() const { return ChipSystem == 0 ? "Emit" : "SI"; }
  static QString GetZeitnahmeFehlerText(int code);

  // --- logs: bind the table to the log of the stage and make sure that it is there in the current layout
  void CheckChipLogDB(int etappe, TTable &table) const;
  void CheckPunchLogDB(int etappe, TTable &table) const;
  // The emergency logs lie outside the event's folders, so that nothing is lost when no event can be written.
  void CheckNotfallChipLogDB(int etappe, TTable &table) const;
  void CheckNotfallFinishLogDB(int etappe, TTable &table) const;

  // --- reserved records
  void CheckBckClub(TTable &club) const;
  void CheckReserveKat(TTable &kat) const;

  void WriteInsCodes();
  void ReadInsCodes();

  // Copies the club on which the archive's table stands, with its addresses, into the event.
  bool InsertClubFromArchiv(bool useArchivClubNr, TTable &club, bool silent, TTable &arAdress, TTable &arClub,
                            TTable &adress) const;

  // --- what a new record begins with; the table stands on the record just appended
  void InitAdressRec(TTable &table) const { InitRec(table, "Adress"); }
  void InitClubRec(TTable &table) const { InitRec(table, "Club"); }
  void InitKatRec(TTable &table) const { InitRec(table, "Kat"); }
  void InitPunchLogRec(TTable &table) const { InitRec(table, "PunchLog"); }
  void InitPosbesRec(TTable &table) const { InitRec(table, "PosBes"); }
  void InitSpMemoRec(TTable &table) const { InitRec(table, "SpMemo"); }
  void InitFinishLogRec(TTable &table) const { InitRec(table, "FinishLog"); }
  void InitVoidLegRec(TTable &table) const { InitRec(table, "VoidLeg"); }

protected:
  using TUrWKDaten::TUrWKDaten;

private:
  void CheckLogDB(const QString &folder, const QString &name, TTable &table) const;
  void UpdateLogDB(const QString &folder, const QString &name) const;
};
