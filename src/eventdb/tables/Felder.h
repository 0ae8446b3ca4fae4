#pragma once
// The fields and tables that exist once per stage, and helpers for functions that lists call thousands of times.
//
//     teiln.Int(Feld::Start[etappe]);                // "Start2"
//     WKDaten->CreateWKTable(Tabelle::Chip[etappe]); // "Chip2"
//     UseTable(ChipDB, Tabelle::Chip);               // in a window: follows its stage

#include "eventdb/tables/WKTables.h"
#include "foundation/text/WKZeit.h"
#include "platform/tables/Table.h"

#include <array>

// An array counted from 1, as stages, fees and finish codes are.
template <class T, int N> class TArray1
{
public:
  TArray1() = default;
  explicit TArray1(const T &value) { F.fill(value); }
  T &operator[](int number) { return F.at(number - 1); }
  const T &operator[](int number) const { return F.at(number - 1); }
  auto begin() { return F.begin(); }
  auto end() { return F.end(); }
  auto begin() const { return F.begin(); }
  auto end() const { return F.end(); }

private:
  std::array<T, N> F{};
};

// A name that ends with the number of a stage. The compiler puts the names together, so using one costs nothing.
class TEtappeName
{
public:
  consteval explicit TEtappeName(std::string_view name)
      : FLength(static_cast<int>(name.size()))
  {
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
      std::copy(name.begin(), name.end(), FNamen[etappe - 1].begin());
      FNamen[etappe - 1].at(FLength) = u'0' + etappe;
    }
  }
  QString operator[](int etappe) const { return Text(etappe, FLength + 1); }
  QString OhneEtappe() const { return Text(1, FLength); }

private:
  QString Text(int etappe, int length) const
  {
    return QString::fromRawData(reinterpret_cast<const QChar *>(FNamen.at(etappe - 1).data()), length);
  }
  std::array<std::array<char16_t, 20>, MaxEtappen> FNamen{};
  int FLength;
};

namespace Feld {
// of an entry; a class has BahnNr too, a club StBlock
inline constexpr TEtappeName ChipNr("ChipNr"), ChipNrBck("ChipNrBck"), BahnNr("BahnNr"), MldKen("MldKen"),
    StBlock("StBlock"), NLText("NLText"), NLStartNr("NLStartNr"), AKKen("AKKen"), NCKen("NCKen"), OrgStart("OrgStart"),
    Start("Start"), Ziel("Ziel"), Zeit("Zeit"), GutZeit("GutZeit"), StrafZeit("StrafZeit"), NCKommentar("NCKommentar"),
    MergeText("MergeText"), XtraPunkte("XtraPunkte"), XtraPunkteText("XtraPunkteText");
// of a class; a course has the first three too
inline constexpr TEtappeName StartZ1("StartZ1"), StartInt("StartInt"), Startbox("Startbox"), EtOK("EtOK"),
    StartPlatz("StartPlatz"), KatAnzTeiln("KatAnzTeiln"), PreisAnz("PreisAnz"), EhrungZeit("EhrungZeit"),
    BahnIndividuell("BahnIndividuell"), EmitStartpunchKat("EmitStartpunchKat"), ScoRegel("ScoRegel"),
    ZeitLimit("ZeitLimit");
// of a table of places
inline constexpr TEtappeName Pl("Pl"), Diff("Diff");
} // namespace Feld

namespace Tabelle {
inline constexpr TEtappeName Chip("Chip"), SIStation("SIStation"), SIPunch("SIPunch"), Bahnen("Bahnen"),
    PosBes("PosBes"), PosReserv("PosReserv"), ScoRegel("ScoRegel"), VoidLeg("VoidLeg"), SpKat("SpKat"),
    SpPunch("SpPunch"), FinishLog("FinishLog");
} // namespace Tabelle

// An empty time field holds no time.
inline int ZeitFeld(const TTable &table, const TFieldRef &field)
{
  return table.IsNull(field) ? KeineZeit : table.Int(field);
}

// A table filtered for a scope. Afterwards it has its own filter again, and then also its place in that list, so that
// scopes may nest within a loop.
class TFilterScope
{
public:
  TFilterScope(TTable &table, const QString &filter)
      : FTable(table),
        FFilter(table.Filter()),
        FWasFiltered(table.Filtered()),
        FRowId(FWasFiltered && !FFilter.isEmpty() ? table.RowId() : 0)
  {
    table.SetFilter(filter);
    table.SetFiltered(true);
  }
  ~TFilterScope()
  {
    FTable.SetFilter(FFilter);
    FTable.SetFiltered(FWasFiltered);
    try {
      if (FRowId != 0 && !FTable.IsEditing())
        FTable.GotoRowId(FRowId);
    } catch (const EDatabaseError &) { // it was closed meanwhile
    }
  }
  Q_DISABLE_COPY(TFilterScope)

private:
  TTable &FTable;
  const QString FFilter;
  const bool FWasFiltered;
  const qint64 FRowId;
};
