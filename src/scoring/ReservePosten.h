#pragma once

#include <QList>

// A control as planned and the one that stands in for it.
struct TReservePosten {
  int OrgCodeNr = 0;
  int ResCodeNr = 0;
  auto operator<=>(const TReservePosten &) const = default;
};

class TReservePostenListe : public QList<TReservePosten>
{
public:
  void AddObject(int orgCodeNr, int resCodeNr) { append({orgCodeNr, resCodeNr}); }
  void SortList() { std::sort(begin(), end()); }
};
