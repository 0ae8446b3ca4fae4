#include "startlists/Zeitbloecke.h"

#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "platform/tables/Folder.h"

#include <QRandomGenerator>

namespace {
const QList<TFilterTerm> Clubs{{"ClubNr", "<>", BckChipClubNr}};
} // namespace

int EtappenMitBloecken()
{
  return WKDaten->IsMTWK() ? WKDaten->IstEtappenAnz - WKDaten->MitJagdstart : 1;
}

QHash<int, int> ZaehleClubTeilnehmer()
{
  QHash<int, int> anz;
  for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next())
    if (!teiln.IsNull("ClubNr"))
      ++anz[teiln.Int("ClubNr")];
  return anz;
}

void VerteileBloecke(int etappe, int anz, bool ueberschreiben)
{
  TBatch batch(WKDaten->aktWKVerz);
  for (TWKCursor club("Club", Clubs); !club.Eof(); club.Next())
    if (ueberschreiben || club.Int(Feld::StBlock[etappe]) <= 0)
      club.Change({{Feld::StBlock[etappe], QRandomGenerator::system()->bounded(1, anz + 1)}});
  batch.Commit();
}

void DupliziereBloecke()
{
  TBatch batch(WKDaten->aktWKVerz);
  for (TWKCursor club("Club", Clubs); !club.Eof(); club.Next()) {
    TDefaults bloecke;
    for (int etappe = 2; etappe <= WKDaten->IstEtappenAnz; ++etappe)
      bloecke += {Feld::StBlock[etappe], club.Value(Feld::StBlock[1])};
    club.Change(bloecke);
  }
  batch.Commit();
}
