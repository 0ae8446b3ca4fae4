#include "courses/Bahnen.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/PostenHelpers.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"
#include "scoring/BahnPosten.h"
#include "scoring/ChipSatz.h"

namespace {
constexpr int MaxStartCode = 9;

struct TOffeneTabelle : TTable {
  explicit TOffeneTabelle(const QString &name)
      : TTable(WKDaten->aktWKVerz, name)
  {
    OpenDBTable(*this);
  }
};

bool IsUsedIn(const QString &tableName, const QString &field, int value)
{
  return TOffeneTabelle(tableName).Locate(field, value);
}
} // namespace

// --- what is in use

bool IsBahnFrei(int bahnNr, int etappe)
{
  return !IsUsedIn("Kat", Feld::BahnNr[etappe], bahnNr) && !IsUsedIn("Teiln", Feld::BahnNr[etappe], bahnNr);
}

bool IsCodeNrFrei(int codeNr, int etappe)
{
  const bool isStart = codeNr <= MaxStartCode && IsUsedIn(Tabelle::Bahnen[etappe], "StartCodeNr", codeNr);
  return !isStart && !CodesAllerBahnen(etappe).contains(codeNr);
}

QSet<int> CodesAllerBahnen(int etappe)
{
  QSet<int> codes;
  TOffeneTabelle saetze(Tabelle::Bahnen[etappe]);
  for (saetze.First(); !saetze.Eof(); saetze.Next())
    for (const int code : TChipSatz::ReadKTBahnPostenFromDB(saetze))
      codes += code;
  return codes;
}

bool IsRegelFrei(int regelNr, int etappe)
{
  return !IsUsedIn("Kat", Feld::ScoRegel[etappe], regelNr);
}

bool SindKategorienVollstaendig(int etappe)
{
  TOffeneTabelle kat("Kat");
  for (kat.First(); !kat.Eof(); kat.Next())
    if (kat.Int("KatNr") != ReserveKatNr && (kat.IsNull(Feld::BahnNr[etappe]) || kat.IsNull(Feld::ScoRegel[etappe]) ||
                                             ZeitFeld(kat, Feld::ZeitLimit[etappe]) >= KeineZeit))
      return false;
  return true;
}

// --- whole courses

int DupliziereBahn(int bahnNr, int etappe)
{
  TOffeneTabelle vorlage(Tabelle::Bahnen[etappe]), kopie(Tabelle::Bahnen[etappe]);
  TBatch batch(kopie.Folder());
  const QList<int> posten = TChipSatz::ReadZRBahnPostenFromDB(bahnNr, vorlage);
  if (!vorlage.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    throw EDatabaseError(MLTranslate("Datenbank inkonsistent"));
  const int neueNr = NextNumber(kopie.Folder(), kopie.TableName(), "BahnNr", 1);
  QString name = BahnName(neueNr);
  for (int i = 2; kopie.Locate("Bez", name, loCaseInsensitive); ++i)
    name = BahnName(neueNr) + QString(" (%1)").arg(i);
  kopie.Append();
  WKDaten->InitBAhnenRec(kopie);
  kopie.Set("BahnNr", neueNr);
  kopie.Set("Bez", name);
  for (const char *field : {"TbNr", "ZielTyp", "ZielStr", "StartCodeNr", "BahnKm", "BahnHm", "CodeCheckTyp", "PNrAnf1",
                            "PNrAnf2", "PNrAnf3", "PNrEnde1", "PNrEnde2", "PNrEnde3"})
    kopie.Set(field, vorlage.Value(field));
  kopie.Post();
  TChipSatz::WriteZRBahnPostenToDB(neueNr, kopie, posten);
  batch.Commit();
  return neueNr;
}

bool SetzeAllePostenEin(int bahnNr, int etappe)
{
  TOffeneTabelle netz(Tabelle::PosBes[etappe]), bahnen(Tabelle::Bahnen[etappe]);
  QList<int> posten;
  for (netz.First(); !netz.Eof(); netz.Next())
    posten += netz.Int("CodeNr");
  TChipSatz::WriteZRBahnPostenToDB(bahnNr, bahnen, posten);
  return posten.size() <= MaxPostenInBahn;
}

void FolgeCodeNr(int alt, std::optional<int> neu, int etappe)
{
  TOffeneTabelle ersatz(Tabelle::PosReserv[etappe]);
  while (!neu && ersatz.Locate("CodeNr", alt))
    ersatz.Delete();
  for (const char *field : {"CodeNr", "ReserveCodeNr"}) // it may be the reserve of another one, too
    while (neu && ersatz.Locate(field, alt)) {
      ersatz.Edit();
      ersatz.Set(field, *neu);
      ersatz.Post();
    }
}

// --- texts

MLText ChipsEingelesenText()
{
  return "Es wurden bereits Chips eingelesen.\\\\nWiederholen Sie daher die Code-Kontrolle in der Chip-Auswertung!";
}

QString BahnName(int bahnNr)
{
  return MLTranslate("Bahn") + ' ' + QString::number(bahnNr);
}

QString PostenListeToText(const QList<int> &posten)
{
  QString text = QString("[%1] ").arg(posten.size());
  for (const int code : posten)
    text += QString::number(code) + ' ';
  return text;
}

static std::optional<int> TeilerOf(const TTable &bahn)
{
  if (!IsCodeCheckTypTeiler(bahn.Int("CodeCheckTyp")))
    return {};
  return VarToInt(bahn.Value("PNrEnde1"));
}

int AnzNummeriertePosten(const TTable &bahn, const QList<int> &posten)
{
  const std::optional<int> teiler = TeilerOf(bahn);
  return static_cast<int>(teiler ? posten.lastIndexOf(*teiler) + 1 : posten.size());
}

QStringList PostenFolge(const TTable &bahn, const QList<int> &posten)
{
  const std::optional<int> teiler = TeilerOf(bahn);
  const QString ziel = MLTranslate("Z_Finishcourse");
  QStringList folge{MLTranslate("S_Startcourse") + bahn.Str("StartCodeNr")};
  for (const int code : posten) {
    folge += QString::number(code);
    if (code == teiler)
      folge += {ziel, "###"};
  }
  if (!teiler || !posten.contains(*teiler))
    folge += ziel;
  return folge;
}

QList<TCodeCheckTyp> CodeCheckTypen(bool teams)
{
  using TTypen = QList<TCodeCheckTyp>;
  return teams ? TTypen{{10, "CCTypeTeam_German"}, {11, "CCTypeTeam_Harris"}, {12, "CCTypeTeam_Open"}}
               : TTypen{{0, "Normal"}, {1, "Gemischt"}};
}

QString CodeCheckText(int typ)
{
  const QList<TCodeCheckTyp> typen = CodeCheckTypen(IsCodeCheckTypMix(typ));
  const auto found = std::ranges::find(typen, typ, &TCodeCheckTyp::Typ);
  return MLTranslate((found == typen.end() ? typen.first() : *found).Text);
}

// --- runners

QHash<int, QList<TKatZahl>> ZaehleBahnTeilnehmer(int etappe)
{
  QHash<int, QList<int>> eigeneBahnen; // by class: the course that each runner has for himself, -1 for none
  TOffeneTabelle teiln("Teiln"), kat("Kat");
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (!WKDaten->IsMTWK() || teiln.Bool(Feld::MldKen[etappe]))
      eigeneBahnen[VarToInt(teiln.Value("KatNr"))] += VarToInt(teiln.Value(Feld::BahnNr[etappe]));

  QHash<int, QList<TKatZahl>> zahlen;
  for (kat.First(); !kat.Eof(); kat.Next()) {
    const QList<int> bahnen = eigeneBahnen.value(kat.Int("KatNr"));
    if (kat.Bool(Feld::BahnIndividuell[etappe]))
      for (const int bahnNr : QSet<int>(bahnen.begin(), bahnen.end()))
        zahlen[bahnNr] += TKatZahl{kat.Str("KatLang"), static_cast<int>(bahnen.count(bahnNr))};
    else
      zahlen[VarToInt(kat.Value(Feld::BahnNr[etappe]))] +=
          TKatZahl{kat.Str("KatLang"), static_cast<int>(bahnen.size())};
  }
  return zahlen;
}

int Summe(const QList<TKatZahl> &kategorien)
{
  int summe = 0;
  for (const TKatZahl &kat : kategorien)
    summe += kat.Anzahl;
  return summe;
}

QHash<int, TPostenZahl> ZaehlePostenTeilnehmer(int etappe)
{
  const QHash<int, QList<TKatZahl>> jeBahn = ZaehleBahnTeilnehmer(etappe);
  TOffeneTabelle bahnen(Tabelle::Bahnen[etappe]), saetze(Tabelle::Bahnen[etappe]);
  const TFilterScope hauptSaetze(bahnen, "TbNr=1");
  QHash<int, TPostenZahl> zahlen;
  for (bahnen.First(); !bahnen.Eof(); bahnen.Next()) {
    const int anzahl = Summe(jeBahn.value(bahnen.Int("BahnNr"))), start = bahnen.Int("StartCodeNr");
    const QList<int> posten = TChipSatz::ReadZRBahnPostenFromDB(bahnen.Int("BahnNr"), saetze);
    if (posten.isEmpty())
      continue;
    zahlen[start].Gesamt += anzahl;
    for (const int code : posten)
      if (code != start)
        zahlen[code].Gesamt += anzahl;
    if (posten.first() != start)
      zahlen[posten.first()].AlsErster += anzahl;
  }
  return zahlen;
}

bool HatIndividuelleBahn(const TTable &teiln, TTable &kat, int etappe)
{
  return teiln.Bool(Feld::MldKen[etappe]) && teiln.Int("KatNr") != ReserveKatNr &&
         kat.Locate("KatNr", teiln.Value("KatNr")) && kat.Bool(Feld::BahnIndividuell[etappe]);
}
