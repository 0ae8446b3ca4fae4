#include "imports/StammAnlage.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "foundation/text/Allgemein.h"
#include "imports/ImportFelder.h"

bool LocateClubSatz(TTable &clubs, const TOLClubExport &club)
{
  return LocateClub(club.Ort, club.Abk, clubs) ||
         LocateClub(KuerzeText(clubs, "Ort", club.Ort), KuerzeText(clubs, "Abk", club.Abk), clubs);
}

bool HeisstKat(const TTable &kat, const QString &kurz, const QString &lang)
{
  const auto heisst = [&](const QString &name) {
    return MeintDasselbe(kat.Str("KatKurz"), KuerzeText(kat, "KatKurz", name)) ||
           MeintDasselbe(kat.Str("KatLang"), name);
  };
  return (kurz + lang).isEmpty() || heisst(kurz.isEmpty() ? lang : kurz) || (!lang.isEmpty() && heisst(lang));
}

bool HeisstClub(const TTable &clubs, const TOLClubExport &club)
{
  const QString ort = clubs.Str("Ort"), abk = clubs.Str("Abk");
  const QStringList gemeint{ort, abk, FormatClubAbkOrt(ort, abk), FormatClubOrtAbk(ort, abk)};
  return club.Ort.isEmpty() || std::ranges::any_of(gemeint, [&](const QString &name) {
           return MeintDasselbe(name, club.Ort) || MeintDasselbe(name, KuerzeText(clubs, "Ort", club.Ort));
         });
}

QString TNummernVergleich::Kat(const TTable &kat, const QString &kurz, const QString &lang)
{
  if (HeisstKat(kat, kurz, lang) || FKats.contains(kat.Int("KatNr")))
    return {};
  FKats += kat.Int("KatNr");
  return kat.Str("KatKurz");
}

QString TNummernVergleich::Club(const TTable &clubs, const TOLClubExport &club)
{
  if (HeisstClub(clubs, club) || FClubs.contains(clubs.Int("ClubNr")))
    return {};
  FClubs += clubs.Int("ClubNr");
  return FormatClubOrtAbk(clubs.Str("Ort"), clubs.Str("Abk"));
}

int KatNrOderNeu(TWKCursor &kat, int nr, const QString &kurz, const QString &lang, TImportZahlen &zahlen,
                 QStringList &umbenannt, TNummernVergleich &vergleich)
{
  vergleich.Anderer.clear();
  if (kat.Locate("KatNr", nr)) {
    vergleich.Anderer = vergleich.Kat(kat, kurz, lang);
    ++zahlen.Geaendert;
    return nr;
  }
  QString katKurz = KuerzeText(kat, "KatKurz", kurz);
  if (katKurz.isEmpty() || kat.Locate("KatKurz", katKurz, loCaseInsensitive)) {
    katKurz = "IMP" + QString::number(nr);
    umbenannt += QString::number(nr) + " " + katKurz;
  }
  ++zahlen.Neu;
  return kat.Add({{"KatNr", nr}, {"KatKurz", katKurz}, {"KatLang", lang.isEmpty() ? katKurz : lang}});
}

QVariant ClubNrOderNeu(TWKCursor &clubs, const TOLClubExport &club, TImportZahlen &zahlen, QStringList &umbenannt,
                       TNummernVergleich &vergleich)
{
  const int nr = TextToInt(club.ClubNr);
  vergleich.Anderer.clear();
  if (nr < 0 || clubs.Locate("ClubNr", nr)) {
    if (nr >= 0)
      vergleich.Anderer = vergleich.Club(clubs, club);
    ++zahlen.Geaendert;
    return nr < 0 ? QVariant() : nr;
  }
  QString ort = KuerzeText(clubs, "Ort", club.Ort), abk = KuerzeText(clubs, "Abk", club.Abk);
  if (ort.isEmpty() || (nr != VakantClubNr && ort == MLTranslate("Vakant")) || LocateClub(ort, abk, clubs)) {
    ort = ort.isEmpty() ? abk : ort;
    abk = "IMP" + QString::number(nr);
    ort = ort.isEmpty() ? abk : ort;
    umbenannt += QString::number(nr) + " " + FormatClubOrtAbk(ort, abk);
  }
  ++zahlen.Neu;
  return clubs.Add({{"ClubNr", nr},
                    {"Ort", ort},
                    {"Abk", abk},
                    {"Nat", club.Nat},
                    {"ClubOrt", club.ClubOrt},
                    {"Region", club.Region}});
}
