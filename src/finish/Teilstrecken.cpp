#include "finish/Teilstrecken.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"
#include "scoring/VoidedLegs.h"

#include <QSet>

static void LoescheLegs(TTable &legs, int codeNr)
{
  for (legs.First(); !legs.Eof();)
    if (legs.Int("CodeNr1") == codeNr || legs.Int("CodeNr2") == codeNr)
      legs.Delete();
    else
      legs.Next();
}

void ErzeugeTeilstrecken(int codeNr, int etappe)
{
  const TThrowDBErrors throwing;
  TBatch batch(WKDaten->aktWKVerz);
  TTable legs = WKDaten->CreateWKTable(Tabelle::VoidLeg[etappe]), kat = WKDaten->CreateWKTable("Kat"),
         bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[etappe]);
  const TOpenDBTables open(legs, kat, bahnen);
  LoescheLegs(legs, codeNr);
  QSet<std::pair<int, int>> erzeugt; // several courses may share a leg
  const auto add = [&](int von, int nach) {
    if (erzeugt.contains({von, nach}))
      return;
    erzeugt += {von, nach};
    legs.Append();
    WKDaten->InitVoidLegRec(legs);
    legs.Set("CodeNr1", von);
    legs.Set("CodeNr2", nach);
    SetNewIdNr(legs);
    legs.Post();
  };
  for (; !kat.Eof(); kat.Next()) {
    if (kat.Int("KatNr") == ReserveKatNr || kat.IsNull(Feld::BahnNr[etappe]))
      continue;
    const QList<int> posten = TZRWKDaten::ReadBahnPosten(kat.Int(Feld::BahnNr[etappe]), bahnen);
    for (qsizetype i = 0; i < posten.size(); ++i) {
      if (posten[i] != codeNr)
        continue;
      const bool isErster = i == 0, isLetzter = i == posten.size() - 1;
      if (!isLetzter || isErster)
        add(isErster ? VoidedStart : posten[i - 1], codeNr);
      if (!isErster)
        add(codeNr, isLetzter ? VoidedZiel : posten[i + 1]);
    }
  }
  batch.Commit();
}

void LoescheTeilstrecken(int codeNr, int etappe)
{
  const TThrowDBErrors throwing;
  TBatch batch(WKDaten->aktWKVerz);
  TTable legs = WKDaten->CreateWKTable(Tabelle::VoidLeg[etappe]);
  OpenDBTable(legs);
  LoescheLegs(legs, codeNr);
  batch.Commit();
}
