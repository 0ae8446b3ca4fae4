#include "archive/ArchivAbgleich.h"

#include "entries/ArchivMeldung.h"
#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/Allgemein.h"
#include "imports/TeilnSuche.h"
#include "platform/tables/Folder.h"

namespace {

bool IstGleich(const QString &a, const QString &b)
{
  return a.compare(b, Qt::CaseInsensitive) == 0;
}

QString LaeuferName(const TTable &teiln)
{
  return LaeuferName(teiln.Value("Name"), teiln.Value("Vorname"));
}

bool IstAndererJahrgang(int jgg, int anderer)
{
  return jgg > 0 && anderer > 0 && jgg != anderer;
}

bool HatGleicheAdresse(const TTable &teiln, TTable &adress, const TTable &arTeiln, TTable &arAdress)
{
  const QVariant nr = teiln.Value("AdressIdNr"), arNr = arTeiln.Value("AdressIdNr");
  if (nr.isNull() || arNr.isNull())
    return nr.isNull() == arNr.isNull();
  return IstGleich(GetAdressStr(nr, adress, false), GetAdressStr(arNr, arAdress, false));
}

// Finds the runners of the archive that an entry may mean.
class TLaeuferSuche
{
public:
  TLaeuferSuche(TTable &arTeiln, const TLaeuferIdent &ident, const TEigeneChips &chips)
      : FArTeiln(arTeiln),
        FIdent(ident),
        FChips(chips),
        FNachNamen(arTeiln, {"Name", "Vorname"}),
        FNachIdent(arTeiln, {ident.Feld})
  {
  }

  // None: he is new. Several, or whom year and club have ruled out: nobody can tell.
  std::pair<QList<int>, bool> Finde(const TTable &teiln, int arClub)
  {
    const QStringList name{teiln.Str("Name"), teiln.Str("Vorname")};
    const QString wert = FIdent.Feld == "Name"              ? "-"
                         : FIdent.Feld.startsWith("ChipNr") ? FChips.Von(teiln).toString()
                                                            : teiln.Str(FIdent.Feld);
    const bool ohneWert = wert.isEmpty(); // then his name, year and club tell who he is
    const bool nachNamen = ohneWert || FIdent.Feld == "Name";
    QList<int> alle = nachNamen ? FNachNamen.Alle(name) : FNachIdent.Alle({wert});
    const bool istNeu = alle.isEmpty();
    const bool mitJahrgang = nachNamen && (ohneWert || FIdent.MitJahrgang);
    if (mitJahrgang)
      Behalte(alle, [&] { return FArTeiln.Int("Jgg") == teiln.Int("Jgg"); });
    if (nachNamen && (ohneWert || FIdent.MitVerein))
      Behalte(alle, [&] { return VarToInt(FArTeiln.Value("ClubNr")) == arClub; });
    if (mitJahrgang && alle.size() == 1 && FArTeiln.Locate("IdNr", alle.first()) &&
        IstAndererJahrgang(FArTeiln.Int("Jgg"), teiln.Int("Jgg")))
      alle.clear();
    return {alle, istNeu};
  }

private:
  void Behalte(QList<int> &alle, const std::function<bool()> &test)
  {
    if (alle.size() > 1)
      alle.removeIf([&](int idNr) { return !FArTeiln.Locate("IdNr", idNr) || !test(); });
  }

  TTable &FArTeiln;
  const TLaeuferIdent FIdent;
  const TEigeneChips &FChips;
  const TTeilnSuche FNachNamen, FNachIdent;
};

// The entries that mean the same runner of the archive. One person can have several, as for a second run.
struct TEintraege {
  QSet<QString> Namen;
  QSet<int> Jahrgaenge, Clubs; // that are known

  void Merke(const TTable &teiln)
  {
    Namen += LaeuferName(teiln).toCaseFolded();
    if (teiln.Int("Jgg") > 0)
      Jahrgaenge += teiln.Int("Jgg");
    if (teiln.Int("ClubNr") > 0)
      Clubs += teiln.Int("ClubNr");
  }
  bool SindVerschiedene() const { return Namen.size() > 1 || Jahrgaenge.size() > 1 || Clubs.size() > 1; }
};

} // namespace

QString LaeuferName(const QVariant &name, const QVariant &vorname)
{
  return name.toString() + '\n' + vorname.toString();
}

// --- clubs

TClubPaare FindeArchivClubs(const TArchivDaten &archiv)
{
  TWKCursor club("Club"), arClub(archiv, "Club");
  const auto text = [](const TTable &table) { return FormatClubAbkOrt(table.Str("Ort"), table.Str("Abk")); };
  TClubPaare paare;
  for (club.First(); !club.Eof(); club.Next())
    if (!IsVakant(club) && ((arClub.Locate("ClubNr", club.Value("ClubNr")) && IstGleich(text(club), text(arClub))) ||
                            LocateClub(club.Str("Ort"), club.Str("Abk"), arClub)))
      paare[club.Int("ClubNr")] = arClub.Int("ClubNr");
  return paare;
}

bool IstGleicherClub(const QVariant &clubNr, const QVariant &arClubNr, const TClubPaare &clubs)
{
  const int club = VarToInt(clubNr), arClub = VarToInt(arClubNr);
  return club < 0 ? arClub <= 0 : arClub == clubs.value(club, -1);
}

// --- cards

TEigeneChips::TEigeneChips(const TArchivDaten &archiv)
{
  const auto merkeBesitzer = [this](const TTable &teiln, int chipNr) {
    if (chipNr > 0)
      FBesitzer.insert(chipNr, LaeuferName(teiln).toCaseFolded());
  };
  for (TWKCursor arTeiln(archiv, "Teiln"); !arTeiln.Eof(); arTeiln.Next())
    merkeBesitzer(arTeiln, arTeiln.Int(GetArchivChipFeld()));
  FImArchiv = FBesitzer;
  FMitEigenem = {FBesitzer.cbegin(), FBesitzer.cend()};
  TWKCursor teiln("Teiln", {{"KatNr", "<>", ReserveKatNr}});
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    const auto ersetzte = TErsetzterChip::Alle(WKDaten->aktWKVerz, etappe);
    for (auto ersetzt = ersetzte.begin(); ersetzt != ersetzte.end(); ++ersetzt) {
      FVomZiel += {ersetzt.key(), ersetzt->Anderer};
      if (teiln.Locate("IdNr", ersetzt.key()))
        merkeBesitzer(teiln, ersetzt->Eigener);
    }
  }
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
      if (const int chipNr = teiln.Int(Feld::ChipNr[etappe]); !FVomZiel.contains({teiln.Int("IdNr"), chipNr}))
        merkeBesitzer(teiln, chipNr);
}

QVariant TEigeneChips::Von(const TTable &teiln) const
{
  const QVariant chipNr = teiln.Bool("MietChip") ? QVariant() : TZRWKDaten::GetFirstChipNr(teiln);
  const QString name = LaeuferName(teiln).toCaseFolded();
  const int nr = chipNr.toInt();
  if (FMitEigenem.contains(name) && FImArchiv.contains(nr) && !FImArchiv.contains(nr, name))
    return {}; // borrowed; in a family several may have none but this
  if (!FVomZiel.contains({teiln.Int("IdNr"), nr}))
    return chipNr;
  const QStringList besitzer = FBesitzer.values(nr);
  return besitzer.count(name) == besitzer.size() ? chipNr : QVariant();
}

// --- runners

QList<TLaeuferPaar> VergleicheLaeufer(const TArchivDaten &archiv, const TClubPaare &clubs, const TLaeuferIdent &ident)
{
  TWKCursor teiln("Teiln"), adress("Adress"), arTeiln(archiv, "Teiln"), arAdress(archiv, "Adress");
  const TEigeneChips chips(archiv);
  TLaeuferSuche suche(arTeiln, ident, chips);
  const auto istGleich = [&](bool gleicherClub) {
    return IstGleich(teiln.Str("Name"), arTeiln.Str("Name")) &&
           IstGleich(teiln.Str("Vorname"), arTeiln.Str("Vorname")) && gleicherClub &&
           chips.Von(teiln) == arTeiln.Value(GetArchivChipFeld()) && teiln.Int("Jgg") == arTeiln.Int("Jgg") &&
           teiln.Bool("Maennlich") == arTeiln.Bool("Maennlich") && HatGleicheAdresse(teiln, adress, arTeiln, arAdress);
  };
  const auto jeder = [&](const std::function<void(int club, int arClub)> &vergleiche) {
    for (teiln.First(); !teiln.Eof(); teiln.Next()) {
      const int club = VarToInt(teiln.Value("ClubNr")), arClub = clubs.value(club, -1);
      if (teiln.Int("KatNr") != ReserveKatNr && club != VakantClubNr && (club < ErsteEigeneClubNr || arClub >= 0))
        vergleiche(club, arClub);
    }
  };
  QHash<int, TEintraege> eintraege; // by the archive's runner
  jeder([&](int, int arClub) {
    if (const QList<int> alle = suche.Finde(teiln, arClub).first; alle.size() == 1)
      eintraege[alle.first()].Merke(teiln);
  });
  QList<TLaeuferPaar> paare;
  jeder([&](int club, int arClub) {
    const auto [alle, istNeu] = suche.Finde(teiln, arClub);
    TLaeuferPaar paar{.IdNr = teiln.Int("IdNr"), .Name = LaeuferName(teiln)};
    const bool istEiner = alle.size() == 1 && arTeiln.Locate("IdNr", alle.first());
    const bool istAnderer = istEiner && eintraege[alle.first()].SindVerschiedene() &&
                            (!IstGleich(LaeuferName(teiln), LaeuferName(arTeiln)) ||
                             IstAndererJahrgang(teiln.Int("Jgg"), arTeiln.Int("Jgg")) ||
                             !IstGleicherClub(teiln.Value("ClubNr"), arTeiln.Value("ClubNr"), clubs));
    if (!istNeu && (!istEiner || istAnderer))
      paar.Stand = TLaeuferPaar::NichtEindeutig;
    else if (!istNeu) {
      paar.ClubOK = IstGleicherClub(teiln.Value("ClubNr"), arTeiln.Value("ClubNr"), clubs);
      if (istGleich(paar.ClubOK))
        return;
      paar.Stand = TLaeuferPaar::Geaendert;
      paar.ArIdNr = alle.first();
      paar.ArName = LaeuferName(arTeiln);
    }
    if (paar.Stand != TLaeuferPaar::NichtEindeutig && club >= 0 && arClub < 0)
      paar = {.IdNr = paar.IdNr, .Stand = TLaeuferPaar::OhneClub, .Name = paar.Name};
    paare += paar;
  });
  return paare;
}

// --- writing

namespace {

class TArchivSchreiber
{
public:
  TArchivSchreiber(const TArchivDaten &archiv, const TClubPaare &clubs, int spalten)
      : FArchiv(archiv),
        FClubs(clubs),
        FSpalten(spalten),
        FChips(archiv),
        FTeiln("Teiln"),
        FAdress("Adress"),
        FArTeiln(archiv, "Teiln")
  {
  }

  void Schreibe(const TLaeuferPaar &paar)
  {
    if (!FTeiln.Locate("IdNr", paar.IdNr) || LaeuferName(FTeiln) != paar.Name)
      return;
    const int club = VarToInt(FTeiln.Value("ClubNr"));
    FArClub = club > 0 ? FClubs.value(club, -1) : -1;
    if (paar.Stand == TLaeuferPaar::Neu) {
      if ((club < 0 || FArClub > 0) && !IstSchonNeu())
        FArTeiln.Add(Werte(~0) + GetWerte(FTeiln, {"DBIdNr"}));
    } else if (paar.Stand == TLaeuferPaar::Geaendert && FArTeiln.Locate("IdNr", paar.ArIdNr) &&
               LaeuferName(FArTeiln) == paar.ArName)
      FArTeiln.Change(Werte(FSpalten));
  }

private:
  // Who has several entries, as for a second run, is one runner.
  bool IstSchonNeu()
  {
    QStringList wer{QString::number(FArClub)};
    for (const char *feld : {"DBIdNr", "Name", "Vorname", "Jgg"})
      wer += FTeiln.Str(feld).toCaseFolded();
    return std::exchange(FNeue[wer], true);
  }
  // What the event does not know stays as it is.
  TDefaults Werte(int spalten)
  {
    TDefaults werte;
    const auto add = [&](int spalte, const QString &feld, const QVariant &wert) {
      if (spalten & spalte && !wert.isNull())
        werte.emplaceBack(feld, wert);
    };
    add(asName, "Name", FTeiln.Value("Name"));
    add(asName, "Vorname", FTeiln.Str("Vorname"));
    add(asGeschlecht, "Maennlich", FTeiln.Bool("Maennlich"));
    add(asJahrgang, "Jgg", FTeiln.Value("Jgg"));
    add(asChip, GetArchivChipFeld(), FChips.Von(FTeiln));
    add(asIOFId, "IOFIdNr", FTeiln.Value("IOFIdNr"));
    add(asVerein, "ClubNr", FArClub > 0 ? QVariant(FArClub) : QVariant());
    if (spalten & asAdresse && !FTeiln.IsNull("AdressIdNr") && FAdress.Locate("IdNr", FTeiln.Value("AdressIdNr")))
      werte.emplaceBack("AdressIdNr", Adresse(spalten));
    return werte;
  }

  int Adresse(int spalten)
  {
    QStringList felder;
    for (const TFieldDef &feld : FAdress.Def().Fields)
      if (feld.Name != "IdNr")
        felder += feld.Name;
    const bool istNeu = spalten == ~0;
    return StoreAdresse(FArchiv, istNeu ? QVariant() : FArTeiln.Value("AdressIdNr"), GetWerte(FAdress, felder));
  }

  const TArchivDaten &FArchiv;
  const TClubPaare &FClubs;
  const int FSpalten;
  const TEigeneChips FChips;
  TWKCursor FTeiln, FAdress, FArTeiln;
  int FArClub = -1;
  QHash<QStringList, bool> FNeue;
};

} // namespace

void AktualisiereArchiv(const TArchivDaten &archiv, const QList<TLaeuferPaar> &paare, const TClubPaare &clubs,
                        int spalten)
{
  TBatch batch(archiv.aktWKVerz);
  TArchivSchreiber schreiber(archiv, clubs, spalten);
  for (const TLaeuferPaar &paar : paare)
    schreiber.Schreibe(paar);
  batch.Commit();
}
