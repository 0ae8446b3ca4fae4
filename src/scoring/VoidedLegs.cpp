#include "scoring/VoidedLegs.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/text/MLTranslate.h"

bool TVoidedLeg::AppliesTo(int katNr) const
{
  const auto end = std::find_if(KatNr.begin(), KatNr.end(), [](int nr) { return nr <= 0; });
  return AllVoided || std::find(KatNr.begin(), end, katNr) != end;
}

bool TVoidedLeg::operator<(const TVoidedLeg &other) const
{
  const auto rank = [](const TVoidedLeg &leg) {
    return std::tuple(leg.CodeNr1 != VoidedStart, leg.CodeNr2 == VoidedZiel, leg.CodeNr1, leg.CodeNr2, !leg.AllVoided,
                      leg.IdNr);
  };
  return rank(*this) < rank(other);
}

int TVoidedLegsList::AddObject(const TVoidedLeg &leg)
{
  append(leg);
  return int(size()) - 1;
}

void TVoidedLegsList::SortList()
{
  std::sort(begin(), end());
}

void TVoidedLegsList::ReadfromDB(int etappe)
{
  clear();
  TTable table = WKDaten->CreateWKTable(Tabelle::VoidLeg[etappe]);
  OpenDBTable(table);
  for (; !table.Eof(); table.Next()) {
    TVoidedLeg leg{table.Int("IdNr"), table.Int("CodeNr1"), table.Int("CodeNr2"), table.Bool("AllVoided"),
                   ZeitFeld(table, "VoidedLimit")};
    for (int i = 1; i <= 5; ++i)
      leg.KatNr[i] = table.Int("KatNr" + QString::number(i));
    AddObject(leg);
  }
  SortList();
}

QString TVoidedLegsList::GetVoidedKatStr(int katNr, const QList<int> &sollPosten) const
{
  if (katNr <= 0)
    return {};
  QStringList legs;
  for (const TVoidedLeg &leg : *this) {
    if (!leg.AppliesTo(katNr))
      continue;
    QString limit = TWKZeit(leg.VoidedLimit, MMMSS).RptText();
    if (!limit.isEmpty())
      limit = "(" + limit + ")";
    const QString from = QString::number(leg.CodeNr1), to = QString::number(leg.CodeNr2);
    if (leg.CodeNr2 == VoidedZiel) {
      if (!sollPosten.isEmpty() && sollPosten.last() == leg.CodeNr1)
        legs += from + "-" + MLTranslate("Z_Finishpunch") + limit;
    } else if (leg.CodeNr1 == VoidedStart) {
      if (!sollPosten.isEmpty() && sollPosten.first() == leg.CodeNr2)
        legs += MLTranslate("S_Startpunch") + "-" + to + limit;
    } else {
      const int pair[] = {leg.CodeNr1, leg.CodeNr2};
      if (std::search(sollPosten.begin(), sollPosten.end(), std::begin(pair), std::end(pair)) != sollPosten.end())
        legs += from + "-" + to + limit;
    }
  }
  return legs.isEmpty() ? QString() : MLTranslate("Ann. Teilstr.") + ": " + legs.join(", ");
}

bool HasVoidedLegs(int etappe)
{
  TTable table = WKDaten->CreateWKTable(Tabelle::VoidLeg[etappe]);
  OpenDBTable(table);
  return table.RecordCount() > 0;
}
