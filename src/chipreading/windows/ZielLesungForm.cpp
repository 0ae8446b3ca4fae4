#include "chipreading/windows/ZielLesungForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/event/Zeitlimit.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Waiting.h"
#include "results/ScoreFelder.h"
#include "scoring/ScoreAuswertung.h"

using namespace std::chrono_literals;

namespace {

QString TextOf(const TFelder &felder, int feldId)
{
  const auto feld = std::ranges::find(felder, feldId, &TFeldWert::FeldId);
  return feld == felder.end() ? QString() : feld->Text;
}

} // namespace

void TZielLesungForm::InitReport()
{
  TEtappenLog::InitReport();
  UseEtappenLog();
  UseTable(PosbesDB, Tabelle::PosBes);
  Leser.emplace(FormEtappe);
}

TFelder TZielLesungForm::ErgebnisFelder(bool hasErgebnis, const TAuswertung &auswertung)
{
  if (!KatDB.Locate("KatNr", TeilnDB.Value("KatNr")))
    return {};
  auto *score = dynamic_cast<const TScoreAuswertung *>(&auswertung);
  const QVariant bahnNr = GetTeilnBahnNr(TeilnDB, KatDB, FormEtappe);
  TFelder felder{{fidZeitlimit, ZeitlimitText(KatDB, FormEtappe, ZeitFormat())}};
  for (TFeldWert feld : BahnFelder(bahnNr, BahnenDB)) {
    if (score && feld.FeldId == fidBahnPosten)
      feld.Text += QString(" (%1)").arg(GetBahnScoreMax(bahnNr.toInt(), BahnenDB, PosbesDB));
    felder += feld;
  }
  if (!hasErgebnis)
    return felder;
  if (score)
    felder += ScoreFelder(LetzteWertung(*score), true, ZeitFormat());
  else
    felder += ZeitFelder(auswertung);
  const TErgZeiten &zeiten = auswertung.ErgZeiten;
  return felder + TFelder{{fidStartzeit, UhrzeitText(zeiten.Start)}, {fidZielzeit, UhrzeitText(zeiten.Ziel)}};
}

TFelder TZielLesungForm::ZeitFelder(const TAuswertung &auswertung) const
{
  const TWKZeit &zeit = auswertung.ErgZeiten.ErgZeit;
  const QString text = TWKZeit(zeit.Wert, ZeitFormat()).RptText();
  return ZeitgutFelder(auswertung.ErgZeiten, ZeitFormat()) +
         TFelder{{fidScoreErgebnis, zeit.ncKen == ncOK ? text : zeit.RptNCText()}, {fidZeit, text}};
}

TFelder TZielLesungForm::EntryFelder(const TLesung &lesung, const TAuswertung *auswertung)
{
  if (lesung.IdNr <= 0) // in the emergency mode each look at the event can take the system ten seconds
    return {};
  const TThrowDBErrors throwing;
  const TWaitLimit limit(200ms);
  TFelder felder;
  try {
    std::unique_ptr<TAuswertung> eigene;
    if (!auswertung)
      auswertung = (eigene = AuswertungDesWettkampfs(FormEtappe, ZeitFormat())).get();
    if (TeilnDB.Locate("IdNr", lesung.IdNr)) {
      if (eigene && lesung.HasErgebnis)
        eigene->Evaluate(TeilnDB, true);
      felder = TeilnFelder(Quelle(), FormEtappe) + PersonFelder(TeilnDB, FormEtappe);
      felder += ErgebnisFelder(lesung.HasErgebnis, *auswertung);
    }
  } catch (const EDatabaseError &) { // the card is stored; its line does with less
  }
  return felder;
}

static TFelder ZeileOf(const TChipAnzeige &anzeige, const QDateTime &leseZeit, const TFelder &felder)
{
  QStringList bemerkung{anzeige.Bemerkung, anzeige.IsLeihchip ? MLTranslate("Leihchip") : QString()};
  bemerkung.removeAll(QString());
  return felder +
         TFelder{{fidLesezeit, leseZeit.toString("HH:mm:ss")},
                 {fidChipNr, QString::number(anzeige.ChipNr)},
                 {fidName, anzeige.Name},
                 {fidStartNr, anzeige.StartNr},
                 {fidKatKurz, anzeige.Kat},
                 {fidScoreErgebnis, anzeige.Ergebnis},
                 {fidText, (anzeige.Farbe == TChipAnzeige::Rot ? Auffaellig : QString()) + bemerkung.join("; ")}};
}

TZielLesungForm::TZeilenFelder TZielLesungForm::FelderOf(const TLesung &lesung, const TAuswertung *auswertung)
{
  const TFelder felder = EntryFelder(lesung, auswertung);
  TChipAnzeige anzeige;
  anzeige.ChipNr = lesung.ChipNr;
  anzeige.Name = TextOf(felder, fidName);
  anzeige.StartNr = TextOf(felder, fidStartNr);
  anzeige.Kat = TextOf(felder, fidKatKurz);
  anzeige.Ergebnis = TextOf(felder, fidScoreErgebnis);
  anzeige.Bemerkung = lesung.Bemerkung();
  anzeige.IsLeihchip = lesung.IsLeihchip;
  anzeige.Farbe = lesung.IsRot()                         ? TChipAnzeige::Rot
                  : lesung.Ablage == TLesung::NotfallLog ? TChipAnzeige::Notfall
                                                         : TChipAnzeige::Gruen;
  return {anzeige, felder};
}

TChipAnzeige TZielLesungForm::WriteLesung(const TLesung &lesung, const TLesung *frage)
{
  const auto [anzeige, felder] = FelderOf(lesung);
  if (!frage || !BeantworteZeilen(*frage, lesung.IdNr, ZeileOf(anzeige, {}, felder)))
    WriteAnzeige(anzeige, lesung.LeseZeit, felder, lesung.IdNr);
  return anzeige;
}

// The card may have been put in again before somebody answered.
bool TZielLesungForm::BeantworteZeilen(const TLesung &frage, int idNr, const TFelder &felder)
{
  bool isGefunden = false;
  const auto text = [&](const TReportZeile &zeile, int feldId) {
    return ReportWriter.GetRptColumnText(1, zeile.Zeilentext, feldId);
  };
  for (qsizetype nr = 0; nr < ReportWriter.ZeilenListe.size(); ++nr) {
    const TReportZeile &zeile = ReportWriter.ZeilenListe[nr];
    if (!zeile.IsList() || zeile.IdNr != frage.IdNr || text(zeile, fidChipNr) != QString::number(frage.ChipNr))
      continue;
    const QString leseZeit = text(zeile, fidLesezeit);
    isGefunden |= leseZeit == frage.LeseZeit.toString("HH:mm:ss"); // those before are of another question
    if (isGefunden)
      Zeile(1).Add(felder).Set(fidLesezeit, leseZeit).Replace(nr, idNr);
  }
  if (isGefunden)
    ReportGrid->SetRowCount(int(ReportWriter.ZeilenListe.size()));
  return isGefunden;
}

void TZielLesungForm::WriteAnzeige(const TChipAnzeige &anzeige, const QDateTime &leseZeit, const TFelder &felder,
                                   int idNr)
{
  Zeile(1).Add(ZeileOf(anzeige, leseZeit, felder)).Write(idNr);
  ReportGrid->ScrollToEnd();
}

void TZielLesungForm::WriteGespeicherte()
{
  const auto auswertung = AuswertungDesWettkampfs(FormEtappe, ZeitFormat());
  std::vector<std::tuple<QDate, QTime, int>> gelesen; // in the order of reading; with the entry
  TTable &chip = auswertung->Tabellen.ChipDB;
  for (chip.First(); !chip.Eof(); chip.Next())
    if (chip.Int("TbNr") == 1) {
      const TMoment leseZeit = chip.Moment("ChipLesezeit");
      gelesen.emplace_back(leseZeit.Date, leseZeit.Time, chip.Int("IdNr"));
    }
  std::ranges::sort(gelesen);
  TLateWartebox box(this, "Aktualisiere...");
  int done = 0;
  for (const auto &[date, time, idNr] : gelesen) {
    box.Show(++done, int(gelesen.size()));
    if (!TeilnDB.Locate("IdNr", idNr))
      continue;
    if (const auto lesung = GespeicherteLesung(TeilnDB, *auswertung)) {
      const auto [anzeige, felder] = FelderOf(*lesung, auswertung.get());
      Zeile(1).Add(ZeileOf(anzeige, lesung->LeseZeit, felder)).Write(lesung->IdNr);
    }
  }
  ReportGrid->ScrollToEnd();
}

namespace {

struct TKartenZeile {
  int Nr; // of the line
  int IdNr;
  QString ChipNr, LeseZeit;
};

// Who has the reading of each line now; -1: nobody. Its card may have been read for several runners, so the time
// decides. A reading that the event had already, or that a longer one has replaced, is where others of that entry and
// card are.
QList<int> FindAuslesungen(TTable &chip, const QList<TKartenZeile> &zeilen)
{
  struct TAuslesung {
    int IdNr;
    QString LeseZeit;
    bool HatZeile = false;
  };
  QHash<QString, QList<TAuslesung>> karten;
  for (chip.First(); !chip.Eof(); chip.Next())
    if (chip.Int("TbNr") == 1)
      karten[chip.Str("ChipNr")] += {chip.Int("IdNr"), chip.Moment("ChipLesezeit").Time.toString("HH:mm:ss")};

  QList<int> gefunden(zeilen.size(), -1);
  QHash<std::pair<int, QString>, int> gewandert;
  for (qsizetype i = 0; i < zeilen.size(); ++i) {
    const auto &[nr, idNr, chipNr, leseZeit] = zeilen[i];
    for (TAuslesung &auslesung : karten[chipNr])
      if (auslesung.LeseZeit == leseZeit && (gefunden[i] < 0 || auslesung.IdNr == idNr)) {
        auslesung.HatZeile = true;
        gefunden[i] = gewandert[{idNr, chipNr}] = auslesung.IdNr;
      }
  }
  for (qsizetype i = 0; i < zeilen.size(); ++i) {
    const auto &[nr, idNr, chipNr, leseZeit] = zeilen[i];
    if (gefunden[i] < 0)
      gefunden[i] = gewandert.value({idNr, chipNr}, -1);
    if (gefunden[i] < 0)
      for (const TAuslesung &auslesung : std::as_const(karten[chipNr])) // read at another computer
        if (auslesung.IdNr == idNr || (gefunden[i] < 0 && !auslesung.HatZeile))
          gefunden[i] = auslesung.IdNr;
  }
  return gefunden;
}

} // namespace

// The card may have another runner by now. A line whose card the event does not have stays, but tells no result of a
// run that was deleted, perhaps at another computer.
void TZielLesungForm::UpdateZeilen()
{
  QList<TKartenZeile> karten;
  for (int nr = 0; nr < ReportWriter.ZeilenListe.size(); ++nr)
    if (const TReportZeile &zeile = ReportWriter.ZeilenListe[nr]; zeile.IsList() && zeile.IdNr > 0)
      karten += {nr, zeile.IdNr, ReportWriter.GetRptColumnText(1, zeile.Zeilentext, fidChipNr),
                 ReportWriter.GetRptColumnText(1, zeile.Zeilentext, fidLesezeit)};
  const auto auswertung = AuswertungDesWettkampfs(FormEtappe, ZeitFormat());
  TTable &chip = auswertung->Tabellen.ChipDB;
  const QList<int> auslesungen = FindAuslesungen(chip, karten);
  TLateWartebox box(this, "Aktualisiere...");
  for (int i = int(karten.size()); --i >= 0;) { // from the end: a longer name may need another line
    box.Show(int(karten.size()) - i, int(karten.size()));
    const auto &[nr, idNr, chipNr, leseZeit] = karten[i];
    if (auslesungen[i] < 0 && !chip.Locate("IdNr", idNr)) // a second card has no read-out of its own
      Zeile(1)
          .Set(fidLesezeit, leseZeit)
          .Set(fidChipNr, chipNr)
          .Set(fidText, MLTranslate("Die Auslesung wurde geloescht"))
          .Replace(nr, idNr);
    if (auslesungen[i] < 0 || !TeilnDB.Locate("IdNr", auslesungen[i]))
      continue;
    const auto lesung = GespeicherteLesung(TeilnDB, *auswertung);
    if (!lesung)
      continue;
    const auto [anzeige, felder] = FelderOf(*lesung, auswertung.get());
    Zeile(1).Add(ZeileOf(anzeige, {}, felder)).Set(fidLesezeit, leseZeit).Replace(nr, lesung->IdNr);
  }
  ReportGrid->SetRowCount(int(ReportWriter.ZeilenListe.size()));
}
