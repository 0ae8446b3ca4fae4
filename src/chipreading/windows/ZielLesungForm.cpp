#include "chipreading/windows/ZielLesungForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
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
  TFelder felder{{fidZeitlimit, ZeitText(ZeitFeld(KatDB, Feld::ZeitLimit[FormEtappe]))}};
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
  TReportZeile *zeile = frage ? FindZeile(*frage) : nullptr;
  if (!zeile) {
    WriteAnzeige(anzeige, lesung.LeseZeit, felder, lesung.IdNr);
    return anzeige;
  }
  Ersetzen(*zeile, lesung.IdNr, ZeileOf(anzeige, frage->LeseZeit, felder));
  ReportWriter.RefreshReport();
  return anzeige;
}

TReportZeile *TZielLesungForm::FindZeile(const TLesung &lesung)
{
  const auto text = [&](const TReportZeile &zeile, int feldId) {
    return ReportWriter.GetRptColumnText(1, zeile.Zeilentext, feldId);
  };
  for (qsizetype nr = ReportWriter.ZeilenListe.size() - 1; nr >= 0; --nr) {
    TReportZeile &zeile = ReportWriter.ZeilenListe[nr];
    if (zeile.IsList() && zeile.IdNr == lesung.IdNr && text(zeile, fidChipNr) == QString::number(lesung.ChipNr) &&
        text(zeile, fidLesezeit) == lesung.LeseZeit.toString("HH:mm:ss"))
      return &zeile;
  }
  return nullptr;
}

void TZielLesungForm::Ersetzen(TReportZeile &zeile, int idNr, const TFelder &felder)
{
  zeile.IdNr = idNr;
  zeile.Zeilentext = ReportWriter.InitRptZeile(1);
  for (const TFeldWert &feld : felder)
    ReportWriter.WriteRptColumn(1, zeile.Zeilentext, feld.Text, feld.FeldId, feld.Index);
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

// The read-out of a line. Its card may have been read for several runners, and after its own reading once more.
static bool FindAuslesung(TTable &chip, int idNr, const QString &chipNr, const QString &leseZeit)
{
  chip.SetIndexName("ChipNr");
  for (bool more = chip.FindNearest(chipNr.toInt()); more && !chip.Eof() && chip.Str("ChipNr") == chipNr; chip.Next())
    if (chip.Int("TbNr") == 1 && chip.Moment("ChipLesezeit").Time.toString("HH:mm:ss") == leseZeit)
      return true;
  return chip.Locate("IdNr;ChipNr", QVariantList{idNr, chipNr}) || chip.Locate("ChipNr", chipNr);
}

// The card may have another runner by now. A line whose card the event does not have stays, but tells no result of a
// run that was deleted, perhaps at another computer.
void TZielLesungForm::UpdateZeilen()
{
  const auto auswertung = AuswertungDesWettkampfs(FormEtappe, ZeitFormat());
  TTable chip = WKDaten->CreateWKTable(Tabelle::Chip[FormEtappe]);
  OpenDBTable(chip);
  TLateWartebox box(this, "Aktualisiere...");
  int done = 0;
  for (TReportZeile &zeile : ReportWriter.ZeilenListe) {
    box.Show(++done, int(ReportWriter.ZeilenListe.size()));
    const QString chipNr = ReportWriter.GetRptColumnText(1, zeile.Zeilentext, fidChipNr),
                  leseZeit = ReportWriter.GetRptColumnText(1, zeile.Zeilentext, fidLesezeit);
    if (!zeile.IsList() || zeile.IdNr <= 0)
      continue;
    if (!FindAuslesung(chip, zeile.IdNr, chipNr, leseZeit)) {
      if (!chip.Locate("IdNr", zeile.IdNr)) // a second card has no read-out of its own
        Ersetzen(
            zeile, zeile.IdNr,
            {{fidLesezeit, leseZeit}, {fidChipNr, chipNr}, {fidText, MLTranslate("Die Auslesung wurde geloescht")}});
      continue;
    }
    if (!TeilnDB.Locate("IdNr", chip.Int("IdNr")))
      continue;
    const auto lesung = GespeicherteLesung(TeilnDB, *auswertung);
    if (!lesung)
      continue;
    const auto [anzeige, felder] = FelderOf(*lesung, auswertung.get());
    Ersetzen(zeile, lesung->IdNr, ZeileOf(anzeige, {}, felder) + TFelder{{fidLesezeit, leseZeit}});
  }
}
