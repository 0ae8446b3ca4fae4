#include "scoring/BahnPosten.h"

void SetBahnCodes(TTable &bahn, const QList<int> &posten)
{
  const int first = bahn.FieldIndex("CodeNr1");
  for (int i = 0; i < PostenJeSatz; ++i)
    bahn.Set(first + i, i < posten.size() ? QVariant(posten[i]) : QVariant());
}

void WriteBahnFortsetzung(int bahnNr, TTable &bahnen, const QList<int> &posten)
{
  for (int tbNr = 2; tbNr <= MaxBahnSaetze; ++tbNr) {
    const int first = (tbNr - 1) * PostenJeSatz;
    const bool isThere = bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, tbNr});
    if (first >= posten.size()) {
      if (isThere)
        bahnen.Delete();
      continue;
    }
    if (isThere) {
      bahnen.Edit();
    } else {
      bahnen.Append();
      bahnen.Set("BahnNr", bahnNr);
      bahnen.Set("TbNr", tbNr);
    }
    bahnen.Set("Bez", QString("%1: %2 - %3").arg(bahnNr).arg(first + 1).arg(first + PostenJeSatz));
    SetBahnCodes(bahnen, posten.mid(first));
    bahnen.Post();
  }
}
