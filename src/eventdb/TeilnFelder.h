#pragma once
// Reading fields of entries in functions that lists call thousands of times.

#include "eventdb/UrWKDaten.h"

// The names of a field that exists once per stage, put together once:
//     static const TEtappeFeld Start("Start");
//     teiln.Int(Start[etappe])
class TEtappeFeld
{
public:
  explicit TEtappeFeld(const QString &name)
  {
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
      FNamen[etappe] = name + QString::number(etappe);
  }
  const QString &operator[](int etappe) const { return FNamen[etappe]; }

private:
  TArray1<QString, MaxEtappen> FNamen;
};

// An empty time field holds no time.
inline int ZeitFeld(const TTable &table, const TFieldRef &field)
{
  return table.IsNull(field) ? KeineZeit : table.Int(field);
}

// A table filtered for a scope. Afterwards the filter is empty, and on or off as before.
class TFilterScope
{
public:
  TFilterScope(TTable &table, const QString &filter)
      : FTable(table),
        FWasFiltered(table.Filtered())
  {
    table.SetFilter(filter);
    table.SetFiltered(true);
  }
  ~TFilterScope()
  {
    FTable.SetFilter({});
    FTable.SetFiltered(FWasFiltered);
  }
  Q_DISABLE_COPY(TFilterScope)

private:
  TTable &FTable;
  const bool FWasFiltered;
};
