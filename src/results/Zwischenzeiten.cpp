#include "results/Zwischenzeiten.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "scoring/Funkposten.h"
#include "scoring/PostenPlaetze.h"
#include "scoring/ZeitAuswertung.h"

namespace {
const QString Fett = "\1", Kursiv = "\2", FettKursiv = Fett + Kursiv, Gestrichen = "\4"; // in front of a cell

class TZellen
{
public:
  explicit TZellen(const TZeitAuswertung &auswertung)
      : FFormat(auswertung.Satz.RptZeitFormat)
  {
  }
  TSplitZelle operator()(QString text, const TPostenPlatz &platz) const
  {
    if (platz.Platz == 0)
      return {std::move(text)};
    return {std::move(text), '(' + QString::number(platz.Platz) + ')', TWKZeit(platz.Diff, FFormat).RptDiffText()};
  }

private:
  TWKZeitFormat FFormat;
};

TSplitZelle InStil(const QString &stil, TSplitZelle zelle)
{
  for (QString *text : {&zelle.Text, &zelle.Platz, &zelle.Rueckstand})
    if (!text->isEmpty())
      text->prepend(stil);
  return zelle;
}

// --- at the controls

class TPostenzeiten : public IZwischenzeiten
{
public:
  TPostenzeiten(TZeitAuswertung &auswertung, bool mitPlaetzen)
      : FAuswertung(auswertung),
        FTeiln(WKDaten->aktWKVerz, "Teiln"),
        FZellen(auswertung),
        FMitPlaetzen(mitPlaetzen)
  {
    OpenDBTable(FTeiln);
  }

  // Only where all visit the same controls in the same order their codes stand above them, and their times compare.
  TSplitBlock BeginGruppe(const QList<int> &teiln, int, const QVariant &bahnNr) override
  {
    FGruppe.clear();
    TTable &bahnen = FAuswertung.Tabellen.BahnenDB;
    FHatBahn = bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}) && bahnen.Int("CodeCheckTyp") == 0;
    if (!FHatBahn)
      return {};
    QList<TPostenZeiten> stempel, strecken;
    for (const int idNr : teiln) {
      const TLaeufer &laeufer = FGruppe[idNr] = Lesen(idNr);
      stempel += StempelZeiten(laeufer.Satz, laeufer.AKKen);
      strecken += TeilZeiten(laeufer.Satz, laeufer.AKKen);
    }
    const QList<QList<TPostenPlatz>> anPosten = PostenPlaetze(stempel), aufStrecken = PostenPlaetze(strecken);
    for (qsizetype i = 0; i < teiln.size(); ++i) {
      FGruppe[teiln[i]].Posten = anPosten[i];
      FGruppe[teiln[i]].Strecken = aufStrecken[i];
    }
    return {Codes(bahnNr.toInt())};
  }

  TSplitBlock Of(int idNr, const TPlatz &platz) override
  {
    const auto bekannt = FGruppe.constFind(idNr);
    const TLaeufer allein = bekannt == FGruppe.cend() ? Lesen(idNr) : TLaeufer();
    const TLaeufer &laeufer = bekannt == FGruppe.cend() ? allein : *bekannt;
    const TChipSatz &satz = laeufer.Satz;
    if (!laeufer.HatChip)
      return {};
    const int ziel = int(satz.Stempel.size());
    TSplitZeile codes, zeiten, strecken;
    for (TSplitZeile *zeile : {&codes, &zeiten, &strecken})
      zeile->reserve(ziel + 2 + satz.FehlendeStempel.size());
    for (int i = 0; i < ziel; ++i) {
      codes += TSplitZelle{FHatBahn ? QString() : satz.CodeNrStrPNr(i)};
      zeiten += Zelle(satz.CodeZeitStr(i), laeufer.Posten.value(i), Fett);
    }
    codes += TSplitZelle{MLTranslate("Z_Finishpunch")};
    zeiten += Zelle(satz.StempelZeitStr(satz.Ziel), {platz.Platz, platz.Rueckstand}, Fett);
    for (int i = 0; i <= ziel; ++i) {
      const bool istAnnulliert = i < satz.TeilZeiten.size() && satz.TeilZeiten[i].PNr == 1;
      strecken += Zelle(satz.TeilZeitStr(i), laeufer.Strecken.value(i), FettKursiv);
      if (istAnnulliert)
        strecken.last() = InStil(Gestrichen + Kursiv, strecken.last());
    }
    for (int i = 0; i < satz.FehlendeStempel.size(); ++i) { // those off the course
      const QString code = Kursiv + '*' + satz.FehlCodeNrStr(i);
      if (i == 0)
        for (TSplitZeile *zeile : {&codes, &zeiten, &strecken})
          *zeile += TSplitZelle();
      codes += TSplitZelle{code};
      zeiten += TSplitZelle{Kursiv + satz.FehlZeitStr(i)};
      strecken += TSplitZelle{FHatBahn ? code : QString()};
    }
    return FHatBahn ? TSplitBlock{zeiten, strecken} : TSplitBlock{codes, zeiten, strecken};
  }

private:
  struct TLaeufer {
    TChipSatz Satz{TChipSatzCfg()};
    bool HatChip = false, AKKen = false;
    QList<TPostenPlatz> Posten, Strecken;
  };

  TLaeufer Lesen(int idNr)
  {
    if (!FTeiln.Locate("IdNr", idNr))
      return {};
    FAuswertung.Satz.Clear();
    const bool hatChip = FAuswertung.Evaluate(FTeiln, true);
    FAuswertung.CalcZwischenzeiten(FTeiln);
    return {FAuswertung.Satz, hatChip, FAuswertung.ErgZeiten.AKKen};
  }

  TSplitZelle Zelle(QString text, const TPostenPlatz &platz, const QString &bester) const
  {
    TSplitZelle zelle = FMitPlaetzen ? FZellen(std::move(text), platz) : TSplitZelle{std::move(text)};
    if (FHatBahn && platz.Platz == 1)
      return InStil(bester, std::move(zelle));
    return zelle;
  }

  TSplitZeile Codes(int bahnNr)
  {
    TTable &posbes = FAuswertung.Tabellen.PosbesDB;
    TSplitZeile zeile;
    for (const int code : TZRWKDaten::ReadBahnPosten(bahnNr, FAuswertung.Tabellen.BahnenDB)) {
      const QString beschreibung =
          WKDaten->NoCodeChecking && posbes.Locate("CodeNr", code) ? posbes.Str("PBes") : QString();
      zeile += TSplitZelle{!WKDaten->NoCodeChecking ? QString("%1(%2)").arg(zeile.size() + 1).arg(code)
                           : beschreibung.isEmpty() ? QString::number(code)
                                                    : beschreibung};
    }
    zeile += TSplitZelle{MLTranslate("Z_Finishpunch")};
    return zeile;
  }

  TZeitAuswertung &FAuswertung;
  TTable FTeiln;
  const TZellen FZellen;
  const bool FMitPlaetzen;
  bool FHatBahn = false;
  QHash<int, TLaeufer> FGruppe;
};

// --- by radio

class TFunkzeiten : public IZwischenzeiten
{
public:
  explicit TFunkzeiten(TZeitAuswertung &auswertung)
      : FTeiln(WKDaten->aktWKVerz, "Teiln"),
        FFunkposten(WKDaten->aktWKVerz, Tabelle::SpKat[auswertung.Tabellen.Etappe]),
        FStempel(WKDaten->aktWKVerz, Tabelle::SpPunch[auswertung.Tabellen.Etappe]),
        FAuswertung(auswertung),
        FZellen(auswertung)
  {
    for (TTable *table : {&FTeiln, &FFunkposten, &FStempel})
      OpenDBTable(*table);
  }

  // The names of the radio controls. Who is still on his way has places too.
  TSplitBlock BeginGruppe(const QList<int> &teiln, int katNr, const QVariant &) override
  {
    constexpr int MaxFunkposten = 10;
    FGruppe.clear();
    FPosten = GetFunkposten(katNr, FFunkposten);
    FPosten.resize(qMin(FPosten.size(), MaxFunkposten));
    if (FPosten.isEmpty())
      return {};
    QList<TPostenZeiten> zeiten;
    for (const int idNr : teiln)
      zeiten += Lesen(idNr);
    const QList<QList<TPostenPlatz>> plaetze = PostenPlaetze(zeiten);
    for (qsizetype i = 0; i < teiln.size(); ++i)
      FGruppe[teiln[i]] = Zeile(zeiten[i], plaetze[i]);
    TSplitZeile namen;
    for (const TFunkposten &posten : std::as_const(FPosten))
      namen += TSplitZelle{posten.Text.isEmpty() ? posten.Bezeichnung() : posten.Text};
    return {namen};
  }

  TSplitBlock Of(int idNr, const TPlatz &) override
  {
    const auto bekannt = FGruppe.constFind(idNr);
    return {bekannt != FGruppe.constEnd() ? *bekannt : Zeile(Lesen(idNr), {})};
  }

private:
  TPostenZeiten Lesen(int idNr)
  {
    TPostenZeiten zeiten;
    const bool isDa = FTeiln.Locate("IdNr", idNr);
    const TErgebnis ergebnis = isDa ? FAuswertung.Ergebnis(FTeiln) : TErgebnis();
    for (const TFunkposten &posten : std::as_const(FPosten)) {
      const int zeit = WKZeitSub(GetFunkzeit(idNr, posten, FStempel), FAuswertung.ErgZeiten.Start);
      zeiten.Zeiten += zeit < 0 ? int(KeineZeit) : zeit; // before his start
    }
    zeiten.Gewertet = ergebnis.ncKen == ncOK && !FAuswertung.ErgZeiten.AKKen ? FPosten.size() : 0;
    return zeiten;
  }

  TSplitZeile Zeile(const TPostenZeiten &zeiten, const QList<TPostenPlatz> &plaetze) const
  {
    TSplitZeile zeile;
    for (qsizetype i = 0; i < zeiten.Zeiten.size(); ++i)
      zeile += FZellen(TWKZeit(zeiten.Zeiten[i], FAuswertung.Satz.RptZeitFormat).RptText(), plaetze.value(i));
    return zeile;
  }

  TTable FTeiln, FFunkposten, FStempel;
  TZeitAuswertung &FAuswertung;
  const TZellen FZellen;
  QList<TFunkposten> FPosten;
  QHash<int, TSplitZeile> FGruppe;
};

} // namespace

std::unique_ptr<IZwischenzeiten> Postenzeiten(TZeitAuswertung &auswertung, bool mitPlaetzen)
{
  return std::make_unique<TPostenzeiten>(auswertung, mitPlaetzen);
}

std::unique_ptr<IZwischenzeiten> Funkzeiten(TZeitAuswertung &auswertung)
{
  return std::make_unique<TFunkzeiten>(auswertung);
}
