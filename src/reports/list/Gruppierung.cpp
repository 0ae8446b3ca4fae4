/*
 * Defines, for each way of grouping a list of entries, how the key of an entry is found and how
 * the header fields come from that key. GruppeOf works from the record on which the entry table
 * stands, while Kopf gets only the key and looks up its record again. Both may move the class,
 * club or course table, so a caller must not count on their earlier position.
 */
#include "reports/list/Gruppierung.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/export/TeilnExport.h"
#include "reports/list/FeldSaetze.h"

namespace {
// A nation or region belongs to the club, so the club of the entry is located first. Without one
// the result is Null, which means no group.
QVariant ClubWert(const TTeilnQuelle &quelle, const char *field)
{
  return quelle.Club.Locate("ClubNr", quelle.Teiln.Value("ClubNr")) ? quelle.Club.Str(field).trimmed() : QVariant();
}

TFelder BahnKopf(const QVariant &bahnNr, const TTeilnQuelle &, TTable &bahnen, const QString &suffix)
{
  return BahnFelder(bahnNr, bahnen, suffix);
}

// The key is itself the text to show, so no table is searched and each key gets a header. The
// field id is a template argument because Kopf is a plain function pointer and cannot carry it.
template <int FeldId> TFelder TextKopf(const QVariant &text, const TTeilnQuelle &, TTable &, const QString &suffix)
{
  return {{FeldId, text.toString() + suffix}};
}
} // namespace

const TGruppierung NachKategorien{
    rtKat, KatTypAuswahl, [](const TTeilnQuelle &quelle, int) { return quelle.Teiln.Value("KatNr"); },
    [](const QVariant &katNr, const TTeilnQuelle &quelle, TTable &, const QString &suffix) {
      return quelle.Kat.Locate("KatNr", katNr) ? KatFelder(quelle.Kat, suffix) : TFelder();
    }};

const TGruppierung NachVereinen{
    rtClub, ClubAuswahl, [](const TTeilnQuelle &quelle, int) { return quelle.Teiln.Value("ClubNr"); },
    [](const QVariant &clubNr, const TTeilnQuelle &quelle, TTable &, const QString &suffix) {
      return quelle.Club.Locate("ClubNr", clubNr) ? ClubFelder(quelle.Club, suffix) : TFelder();
    }};

const TGruppierung NachBahnen{rtBahn, BahnAuswahl,
                              [](const TTeilnQuelle &quelle, int etappe) {
                                // The class table may still stand on the class of another entry,
                                // so it is located before its course for this stage is read.
                                const bool hasKat = quelle.Kat.Locate("KatNr", quelle.Teiln.Value("KatNr"));
                                return hasKat ? quelle.Kat.Value(Feld::BahnNr[etappe]) : QVariant();
                              },
                              BahnKopf};

const TGruppierung NachEigenenBahnen{
    rtBahn, BahnAuswahl,
    [](const TTeilnQuelle &quelle, int etappe) { return GetTeilnBahnNr(quelle.Teiln, quelle.Kat, etappe); }, BahnKopf};

const TGruppierung NachNationen{
    rtNation, NationAuswahl, [](const TTeilnQuelle &quelle, int) { return ClubWert(quelle, "Nat"); }, TextKopf<fidNat>};

const TGruppierung NachRegionen{rtRegion, RegionAuswahl,
                                [](const TTeilnQuelle &quelle, int) { return ClubWert(quelle, "Region"); },
                                TextKopf<fidRegion>};
