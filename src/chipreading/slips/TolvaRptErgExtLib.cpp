#include "chipreading/slips/TolvaRptErgExtLib.h"

#include "chipreading/slips/VNEmitLabel.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "foundation/text/Allgemein.h"
#include "reports/list/ReportIds.h"
#include "results/ScoreLabel.h"
#include "scoring/ZeitAuswertung.h"
#include "shell/forms/FormCore.h"

#include <span>

namespace {
constexpr std::array StempelSerien{fidSlipPosten, fidSlipPunkte, fidSlipLaufzeit, fidSlipTeilzeit, fidSlipSumme};
constexpr std::array BesteSerien{fidBestePlatz, fidBesteName, fidBesteErgebnis, fidBesteZeit};
constexpr QChar Bold(1);

using TStempelZeile = std::array<QString, StempelSerien.size()>;

TStempelZeile ZielZeile(const TChipSatz &satz)
{
  return {MLTranslate("Ziel"),
          {},
          satz.StempelZeitStr(satz.Ziel < KeineZeit ? satz.Ziel : FehlenderPosten),
          satz.TeilZeitStr(satz.Stempel.size())};
}

QList<TStempelZeile> WeitereZeilen(const TChipSatz &satz)
{
  QList<TStempelZeile> zeilen;
  for (int i = 0; i < satz.FehlendeStempel.size(); ++i)
    zeilen += TStempelZeile{'*' + satz.FehlCodeNrStr(i), {}, satz.FehlZeitStr(i)};
  return zeilen;
}

// The controls in the order of the course, the finish, then the others.
QList<TStempelZeile> BahnZeilen(const TChipSatz &satz)
{
  QList<TStempelZeile> zeilen;
  for (int i = 0; i < satz.Stempel.size(); ++i)
    zeilen += TStempelZeile{satz.CodeNrStrPNr(i), {}, satz.CodeZeitStr(i), satz.TeilZeitStr(i)};
  return zeilen << ZielZeile(satz) << WeitereZeilen(satz);
}

// The scoring punches, the finish, then the others.
QList<TStempelZeile> StempelZeilen(TScoreChipSatz satz)
{
  satz.CalcErgStempel();
  QList<TStempelZeile> zeilen;
  int summe = 0;
  for (int i = 0; i < satz.Stempel.size(); ++i) {
    const TTeilnStempel &stempel = satz.Stempel[i];
    const int code = satz.HiddenCodeMode ? satz.GetOriginalCode(stempel.CodeNr) : stempel.CodeNr;
    summe += stempel.PNr;
    zeilen += TStempelZeile{QString::number(code), QString::number(stempel.PNr), satz.CodeZeitStr(i),
                            satz.TeilZeitStr(i), QString::number(summe)};
  }
  return zeilen << ZielZeile(satz) << WeitereZeilen(satz);
}

// A layout may leave out any of the series; of those that it has, the shortest counts, so that no row is half lost.
int CountCells(const TVNLabelPrintBase &label, std::span<const TFeldId> serien, QSize emitPicture = {})
{
  std::optional<int> cells;
  for (const int feldId : serien)
    if (label.GetSerienFeldCount(feldId) > 0)
      cells = qMin(cells.value_or(INT_MAX), label.GetSerienFeldCount(feldId, emitPicture));
  return cells.value_or(0);
}

void WriteStempel(TVNLabelPrintBase &label, const QList<TStempelZeile> &zeilen)
{
  for (int i = 0; i < zeilen.size(); ++i)
    for (std::size_t k = 0; k < StempelSerien.size(); ++k)
      label.WriteFeld(zeilen[i][k], StempelSerien[k], i + 1);
}
} // namespace

int AbschnittLabel(bool extended)
{
  return (extended ? AbschnittExtLabelId : AbschnittLabelId) + (WKDaten->IsScoreWK() ? 0 : ZeitIdOffset);
}

TTolvaRptErgExtLib::TTolvaRptErgExtLib(int etappe, const TAbschnittFormat &format)
    : FFormat(format),
      FAuswertung(AuswertungDesWettkampfs(etappe, format.ZeitFormat)),
      FScore(dynamic_cast<TScoreAuswertung *>(FAuswertung.get())),
      FZeitWertung(FScore ? nullptr : NachZeit(DieseEtappe))
{
  if (FZeitWertung)
    FZeitWertung->Open({.Etappe = etappe, .ZeitFormat = format.ZeitFormat});
  TFormTables tables;
  tables.Add(TeilnDB, "Teiln");
  tables.Add(RefTeilnDB, "Teiln");
  tables.Add(ClubDB, "Club");
  tables.Add(AdressDB, "Adress");
  tables.Link(WKDaten.get(), etappe);
  tables.Open();
}

void TTolvaRptErgExtLib::DefineErgLabelFields(TVNLabelLayout &layout, bool extended)
{
  if (WKDaten->IsScoreWK())
    DefineScoreLabelFields(layout);
  else
    NachZeit(DieseEtappe)->DefineLabelFields(layout, false);
  layout.AllowEmitLabel = WKDaten->ChipSystem == 0;
  QList<int> feldIds{fidAnzahl, fidLesezeit};
  feldIds += QList<int>(StempelSerien.begin(), StempelSerien.end());
  if (extended)
    feldIds += QList<int>(BesteSerien.begin(), BesteSerien.end());
  for (const int feldId : feldIds)
    layout.InsertFeldDef(FindFeldInfo(feldId)->Caption, feldId);
}

TTeilnQuelle TTolvaRptErgExtLib::Quelle()
{
  TEtappenTabellen &tabellen = FAuswertung->Tabellen;
  return {TeilnDB, RefTeilnDB,        tabellen.TeamDB, tabellen.KatDB, ClubDB, AdressDB, FFormat.ZeitFormat,
          true,    FFormat.NameLayout};
}

TTeilnWertung TTolvaRptErgExtLib::Werten()
{
  if (FScore)
    return ::Werten(*FScore, TeilnDB, false);
  const TTeilnWertung wertung = FZeitWertung->Werten(TeilnDB);
  if (FAuswertung->Evaluate(TeilnDB, true))
    static_cast<TZeitAuswertung &>(*FAuswertung).CalcZwischenzeiten(TeilnDB);
  return wertung;
}

void TTolvaRptErgExtLib::WriteAbschnitt(TVNLabelPrintBase &label, int idNr)
{
  if (!TeilnDB.Locate("IdNr", idNr))
    return;
  label.WriteNewLabel();
  LoadErgLabelPrint(label, idNr);
}

void TTolvaRptErgExtLib::LoadErgLabelPrint(TVNLabelPrintBase &label, int idNr)
{
  if (!TeilnDB.Locate("IdNr", idNr))
    return;
  if (TeilnDB.Locate("IdNr", GetTeamLeaderIdNr(TeilnDB, FAuswertung->Tabellen.TeamDB)))
    idNr = TeilnDB.Int("IdNr");
  const TKatRang &rang = RangOf(TeilnDB.Value("KatNr"));
  const auto eigene = std::ranges::find(rang.Zeilen, idNr, &TRangZeile::IdNr);
  TeilnDB.Locate("IdNr", idNr);
  const TTeilnWertung wertung = Werten();
  const TFelder beste = BesteFelder(rang, wertung, CountCells(label, BesteSerien));
  TeilnDB.Locate("IdNr", idNr);

  const int platz = eigene == rang.Zeilen.end() ? 0 : eigene->Platz;
  const auto loadKopf = [&] {
    if (FScore)
      LoadScoreLabel(label, wertung, platz, Quelle(), FAuswertung->Tabellen, FFormat.ZeitAbs);
    else
      FZeitWertung->LoadLabel(label, wertung, platz, Quelle(), FFormat.ZeitAbs);
    if (wertung.IsTeam && label.GetSerienFeldCount(fidName) == 1) {
      label.DeleteFields(fidName);
      label.WriteFeld(NamenOfTeam(), fidName);
    }
    if (platz > 0)
      label.WriteFeld(QString::number(rang.Platzierte), fidAnzahl);
    label.WriteFeld(FAuswertung->ChipSatz().LeseZeit.Time.toString("HH:mm:ss"), fidLesezeit);
    for (const TFeldWert &feld : beste)
      label.WriteFeld(feld.Text, feld.FeldId, feld.Index);
  };
  loadKopf();

  const QList<TStempelZeile> zeilen = FScore ? StempelZeilen(FScore->Satz) : BahnZeilen(FAuswertung->ChipSatz());
  const int cells = CountCells(label, StempelSerien),
            firstCells = CountCells(label, StempelSerien, LoadEmitLabel(label));
  WriteStempel(label, zeilen.mid(0, firstCells));
  for (int first = firstCells; cells > 0 && first < zeilen.size(); first += cells) {
    label.WriteNewLabel();
    loadKopf();
    WriteStempel(label, zeilen.mid(first, cells));
  }
}

// The size of the picture; none for other cards.
QSize TTolvaRptErgExtLib::LoadEmitLabel(TVNLabelPrintBase &label)
{
  if (!FAuswertung->ChipSatz().IsEmit())
    return {};
  TVNEmitLabel picture;
  if (FScore) {
    TScoreChipSatz satz = FScore->Satz;
    satz.IncludeFehlendeCodes();
    picture.Update(satz);
  } else {
    picture.Update(FAuswertung->ChipSatz()); // has the missing ones, in the order of the course
  }
  label.WriteEmit(picture.PrintToLabel());
  return picture.Size();
}

// All members in the room of one name: from three on by their surnames.
QString TTolvaRptErgExtLib::NamenOfTeam()
{
  QStringList namen, nachnamen;
  const TFilterScope team(RefTeilnDB, "TeamIdNr=" + TeilnDB.Str("TeamIdNr"));
  for (RefTeilnDB.First(); !RefTeilnDB.Eof(); RefTeilnDB.Next()) {
    nachnamen += RefTeilnDB.Str("Name");
    namen += GetLayoutName(nachnamen.last(), RefTeilnDB.Str("Vorname"), FFormat.NameLayout);
  }
  return (namen.size() > 2 ? nachnamen : namen).join(" / ");
}

// --- the class

// Empty for a class that is annulled or not ranked, and for cards that belong to nobody yet.
const TTolvaRptErgExtLib::TKatRang &TTolvaRptErgExtLib::RangOf(const QVariant &katNr)
{
  if (const auto known = FRaenge.constFind(katNr.toInt()); known != FRaenge.constEnd())
    return *known;
  TEtappenTabellen &tabellen = FAuswertung->Tabellen;
  TKatRang rang;
  if (tabellen.KatDB.Locate("KatNr", katNr) && tabellen.KatDB.Bool("KatDoResult") &&
      tabellen.KatDB.Bool(Feld::EtOK[tabellen.Etappe])) {
    const TFilterScope kat(RefTeilnDB, "KatNr=" + katNr.toString());
    for (RefTeilnDB.First(); !RefTeilnDB.Eof(); RefTeilnDB.Next())
      if (ZaehltInKat(RefTeilnDB, tabellen.TeamDB))
        rang.Ergebnisse += FScore ? FScore->Ergebnis(RefTeilnDB) : FZeitWertung->Werten(RefTeilnDB).Ergebnis;
  }
  rang.Zeilen = Rangieren(rang.Ergebnisse).Zeilen;
  rang.Platzierte = int(std::ranges::count_if(rang.Zeilen, [](const TRangZeile &zeile) { return zeile.Platz > 0; }));
  return FRaenge[katNr.toInt()] = rang;
}

// The runner is always among them, in bold: when he is not one of the best, the last row is his. Only he can be without
// a place, and then shows what the head of the slip does.
TFelder TTolvaRptErgExtLib::BesteFelder(const TKatRang &rang, const TTeilnWertung &eigener, int cells)
{
  const int idNr = eigener.Ergebnis.IdNr;
  QList<TRangZeile> zeilen = rang.Zeilen.mid(0, qMin(cells, rang.Platzierte));
  const auto eigene = std::ranges::find(rang.Zeilen, idNr, &TRangZeile::IdNr);
  if (cells > 0 && eigene != rang.Zeilen.end() && eigene - rang.Zeilen.begin() >= zeilen.size())
    zeilen = zeilen.mid(0, cells - 1) << *eigene;

  TFelder felder;
  for (int i = 0; i < zeilen.size() && TeilnDB.Locate("IdNr", zeilen[i].IdNr); ++i) {
    const bool isEigene = zeilen[i].IdNr == idNr;
    const TErgebnis &ergebnis = rang.Ergebnisse[zeilen[i].Index];
    const TWKZeit zeit = isEigene ? eigener.Zeiten.ErgZeit : TWKZeit(ergebnis.Zeit, ergebnis.ncKen);
    const QString mannschaft = GetTeilnTeamName(TeilnDB, FAuswertung->Tabellen.TeamDB);
    const QString texte[] = {zeilen[i].Platz > 0                ? QString::number(zeilen[i].Platz)
                             : isEigene && eigener.Zeiten.AKKen ? MLTranslate("AK_notclass")
                                                                : QString(),
                             TeilnDB.IsNull("TeamIdNr")
                                 ? GetLayoutName(TeilnDB.Str("Name"), TeilnDB.Str("Vorname"), FFormat.NameLayout)
                             : mannschaft.isEmpty() ? NamenOfTeam()
                                                    : mannschaft,
                             !FScore              ? QString()
                             : zeit.ncKen == ncOK ? QString::number(ergebnis.Punkte)
                                                  : zeit.RptNCText(),
                             TWKZeit(zeit.Wert, FScore ? ncOK : zeit.ncKen, FFormat.ZeitFormat).RptText()};
    for (std::size_t k = 0; k < BesteSerien.size(); ++k)
      felder += {BesteSerien[k], isEigene ? Bold + texte[k] : texte[k], i + 1};
  }
  return felder;
}
