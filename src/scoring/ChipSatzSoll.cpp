// The controls that a runner has to visit, from the course tables, and the controls that stand in for them.
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"
#include "scoring/BahnPosten.h"
#include "scoring/ChipSatz.h"
#include "scoring/EtappenTabellen.h"

void TChipSatz::CalcSollPosten(const TTable &teiln, TEtappenTabellen &tabellen)
{
  RunDBStep([&] {
    ClearSollPosten();
    if (const QVariant bahnNr = GetTeilnBahnNr(teiln, tabellen.KatDB, tabellen.Etappe); !bahnNr.isNull())
      BerechneSollPosten(bahnNr.toInt(), tabellen);
    AddReservePosten(tabellen);
  });
}

void TChipSatz::ClearSollPosten()
{
  static_cast<TChipSoll &>(*this) = {};
}

void TChipSatz::BerechneSollPosten(int bahnNr, TEtappenTabellen &tabellen)
{
  ClearSollPosten();
  TTable &bahnen = tabellen.BahnenDB;
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return;
  BahnBez = bahnen.Str("Bez");
  BahnKm = bahnen.Float("BahnKm");
  BahnHm = bahnen.Int("BahnHm");
  CCTyp = bahnen.Int("CodeCheckTyp");
  const int teiler = VarToInt(bahnen.Value("PNrEnde1"));
  Sollposten = ReadZRBahnPostenFromDB(bahnNr, bahnen);
  if (!IsMixedCC())
    return;
  const int ordered = teiler > 0 ? int(Sollposten.lastIndexOf(teiler)) + 1 : 0;
  ScoreSollposten = Sollposten.mid(ordered);
  Sollposten.resize(ordered);
}

void TChipSatz::AddReservePosten(TEtappenTabellen &tabellen)
{
  ReservePosten.clear();
  TTable &table = tabellen.PosReservDB;
  for (table.First(); !table.Eof(); table.Next())
    if (!table.IsNull("CodeNr") && !table.IsNull("ReserveCodeNr"))
      ReservePosten.AddObject(table.Int("CodeNr"), table.Int("ReserveCodeNr"));
  ReservePosten.SortList();
}

// --- the control list of a course

QList<int> TChipSatz::ReadZRBahnPostenFromDB(int bahnNr, TTable &bahnen)
{
  return TZRWKDaten::ReadBahnPosten(bahnNr, bahnen);
}

void TChipSatz::WriteZRBahnPostenToDB(int bahnNr, TTable &bahnen, const QList<int> &posten)
{
  TBatch batch(bahnen.Folder());
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1})) {
    DatenbankFehlerDlg(nullptr, "Datenbank inkonsistent", bahnen.TableName());
    Abort();
  }
  WriteKTBahnPostenToDB(bahnen, posten);
  WriteBahnFortsetzung(bahnNr, bahnen, posten);
  batch.Commit();
}

QList<int> TChipSatz::ReadKTBahnPostenFromDB(const TTable &bahnTeil)
{
  QList<int> posten;
  const int first = bahnTeil.FieldIndex("CodeNr1");
  for (int i = 0; i < PostenJeSatz && !bahnTeil.IsNull(first + i); ++i)
    posten += bahnTeil.Int(first + i);
  return posten;
}

void TChipSatz::WriteKTBahnPostenToDB(TTable &bahnTeil, const QList<int> &posten)
{
  bahnTeil.Edit();
  SetBahnCodes(bahnTeil, posten);
  bahnTeil.Post();
}

// --- reserve controls

bool TChipSatz::IsReservePosten(int orgCodeNr, int reserveCodeNr) const
{
  return std::binary_search(ReservePosten.begin(), ReservePosten.end(), TReservePosten{orgCodeNr, reserveCodeNr});
}

int TChipSatz::GetOriginalCode(int resCodeNr) const
{
  for (const TReservePosten &paar : ReservePosten)
    if (paar.ResCodeNr == resCodeNr)
      return paar.OrgCodeNr;
  return resCodeNr;
}

int TChipSatz::FindNextReserveCode(int orgCodeNr, int &lastIndex) const
{
  const auto next =
      lastIndex >= 0 ? ReservePosten.begin() + lastIndex + 1
                     : std::lower_bound(ReservePosten.begin(), ReservePosten.end(), TReservePosten{orgCodeNr, INT_MIN});
  if (next == ReservePosten.end() || next->OrgCodeNr != orgCodeNr)
    return -1;
  lastIndex = int(next - ReservePosten.begin());
  return next->ResCodeNr;
}
