#include "imports/StammAnlage.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "foundation/text/Allgemein.h"
#include "imports/ClubNamen.h"
#include "imports/ImportFelder.h"

// With the abbreviation as a list may have it, and as it is stored.
static QList<std::pair<QString, QString>> Namen(const TTable &clubs, const QString &ort, const QString &abk)
{
  QList<std::pair<QString, QString>> namen{{ort, abk}};
  for (const QString &name : Schreibweisen(clubs, ort))
    if (const std::pair einer(name, KuerzeText(clubs, "Abk", abk)); einer != namen.first())
      namen += einer;
  return namen;
}

bool LocateClubSatz(TTable &clubs, const TOLClubExport &club)
{
  return std::ranges::any_of(Namen(clubs, club.Ort, club.Abk),
                             [&](const auto &name) { return LocateClub(name.first, name.second, clubs); });
}

bool LocateKat(TTable &kat, const QString &katNr, const QString &kurz, const QString &lang,
               const TIstUmbenannt &istUmbenannt)
{
  const auto hatNr = [&, nr = TextToInt(katNr)] { return nr > 0 && kat.Locate("KatNr", nr); };
  const auto hatName = [&](const char *feld, const QString &name) { // several may have one long name
    const QString text = feld == QLatin1StringView("KatLang") ? KuerzeText(kat, feld, name) : name;
    return !text.isEmpty() &&
           ((hatNr() && MeintDasselbe(kat.Str(feld), text)) || kat.Locate(feld, text, loCaseInsensitive));
  };
  const auto hatGekuerzten = [&](const QString &name) {
    return hatName("KatKurz", KuerzeText(kat, "KatKurz", name)) && HeisstKat(kat, name, {});
  };
  return hatName("KatKurz", kurz) || hatName("KatLang", lang) || hatName("KatKurz", lang) || hatName("KatLang", kurz) ||
         hatGekuerzten(kurz) || hatGekuerzten(lang) ||
         (hatNr() && ((kurz + lang).isEmpty() || (istUmbenannt && istUmbenannt())));
}

bool HeisstKat(const TTable &kat, const QString &kurz, const QString &lang)
{
  const QString katKurz = kat.Str("KatKurz"), katLang = kat.Str("KatLang");
  // The short name may be the beginning of the long one, which then tells it from others that begin alike.
  const bool istBeginn = katLang.size() > katKurz.size() && katLang.startsWith(katKurz, Qt::CaseInsensitive);
  const auto heisst = [&](const QString &name) {
    return MeintDasselbe(katKurz, istBeginn ? name : KuerzeText(kat, "KatKurz", name)) ||
           MeintDasselbe(katLang, KuerzeText(kat, "KatLang", name));
  };
  return (kurz + lang).isEmpty() || heisst(kurz.isEmpty() ? lang : kurz) || (!lang.isEmpty() && heisst(lang));
}

bool HeisstClub(const TTable &clubs, const QString &ort, const QString &abk)
{
  const QString clubOrt = clubs.Str("Ort"), clubAbk = clubs.Str("Abk");
  const QStringList namen{clubOrt, clubAbk, FormatClubAbkOrt(clubOrt, clubAbk), FormatClubOrtAbk(clubOrt, clubAbk)};
  const auto heisst = [&](const QString &name) {
    return std::ranges::any_of(namen, [&](const QString &einer) { return MeintDasselbe(einer, name.trimmed()); });
  };
  return (ort + abk).isEmpty() || std::ranges::any_of(Namen(clubs, ort, abk), [&](const auto &name) {
           return heisst(FormatClubAbkOrt(name.first, name.second));
         });
}

bool LocateGemeinten(TTable &clubs, const TOLClubExport &club, const TIstUmbenannt &istUmbenannt)
{
  const auto hatNr = [&, nr = TextToInt(club.ClubNr)] { return nr >= 0 && clubs.Locate("ClubNr", nr); };
  return (hatNr() && HeisstClub(clubs, club.Ort, club.Abk)) ||
         (!(club.Ort + club.Abk).isEmpty() && LocateClubSatz(clubs, club)) ||
         (hatNr() && istUmbenannt && istUmbenannt());
}

bool TGenannte::IstUmbenannt(const QStringList &gemeint, const THeisst &heisst, bool oderNeu)
{
  if (const auto bekannt = FUmbenannt.constFind(gemeint); bekannt != FUmbenannt.cend())
    return *bekannt;
  const TWo wo = FWo.value(gemeint);
  const int nr = TextToInt(gemeint[0]), dort = wo.Laeufer.value(nr);
  bool istUmbenannt = (dort > 0 && 2 * dort >= wo.Zeilen) || (dort > 1 && 2 * dort > FAlle.value(nr)) ||
                      (oderNeu && wo.Laeufer.isEmpty());
  for (auto einer = FWo.keyBegin(); istUmbenannt && einer != FWo.keyEnd(); ++einer)
    istUmbenannt = ((*einer)[1] + (*einer)[2]).isEmpty() || !heisst((*einer)[1], (*einer)[2]);
  return FUmbenannt[gemeint] = istUmbenannt;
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
  if (HeisstClub(clubs, club.Ort, club.Abk) || FClubs.contains(clubs.Int("ClubNr")))
    return {};
  FClubs += clubs.Int("ClubNr");
  return FormatClubOrtAbk(clubs.Str("Ort"), clubs.Str("Abk"));
}

int KatNrOderNeu(TWKCursor &kat, const QString &katNr, const QString &kurz, const QString &lang,
                 const TIstUmbenannt &istUmbenannt, TImportZahlen &zahlen, QStringList &umbenannt)
{
  if (LocateKat(kat, katNr, kurz, lang, istUmbenannt)) {
    ++zahlen.Geaendert;
    return kat.Int("KatNr");
  }
  const int nr = TextToInt(katNr), neu = kat.Locate("KatNr", nr) ? GetNextKatNr(kat) : nr;
  QString katKurz = KuerzeText(kat, "KatKurz", kurz);
  if (katKurz.isEmpty() || kat.Locate("KatKurz", katKurz, loCaseInsensitive)) { // two may begin alike
    katKurz = KuerzeText(kat, "KatKurz", QString("IMP%1 %2").arg(neu).arg(katKurz).trimmed());
    umbenannt += QString::number(neu) + " " + katKurz;
  }
  ++zahlen.Neu;
  const QString katLang = !lang.isEmpty() ? lang : !kurz.isEmpty() ? kurz : katKurz;
  return kat.Add({{"KatNr", neu}, {"KatKurz", katKurz}, {"KatLang", katLang}});
}

QVariant ClubNrOderNeu(TWKCursor &clubs, const TOLClubExport &club, const TIstUmbenannt &istUmbenannt,
                       TImportZahlen &zahlen, QStringList &umbenannt)
{
  const int nr = TextToInt(club.ClubNr);
  const bool hatKeinen = nr <= 0 && (club.Ort + club.Abk).isEmpty(), // the club of vacant places has a name
      istDa = !hatKeinen && LocateGemeinten(clubs, club, istUmbenannt);
  if (istDa || hatKeinen) {
    ++zahlen.Geaendert;
    return istDa ? clubs.Value("ClubNr") : QVariant();
  }
  const int neu = nr < 0 || clubs.Locate("ClubNr", nr) ? GetNextClubNr(clubs) : nr;
  QString ort = KuerzeText(clubs, "Ort", club.Ort), abk = KuerzeText(clubs, "Abk", club.Abk);
  if (ort.isEmpty() || (neu != VakantClubNr && ort == MLTranslate("Vakant"))) {
    ort = ort.isEmpty() ? abk : ort;
    abk = "IMP" + QString::number(neu);
    ort = ort.isEmpty() ? abk : ort;
    umbenannt += QString::number(neu) + " " + FormatClubOrtAbk(ort, abk);
  }
  ++zahlen.Neu;
  return clubs.Add({{"ClubNr", neu},
                    {"Ort", ort},
                    {"Abk", abk},
                    {"Nat", club.Nat},
                    {"ClubOrt", club.ClubOrt},
                    {"Region", club.Region}});
}
