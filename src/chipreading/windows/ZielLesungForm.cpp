#include "chipreading/windows/ZielLesungForm.h"

#include "eventdb/tables/DBTable.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Waiting.h"
#include "results/ScoreFelder.h"
#include "scoring/ScoreAuswertung.h"

#include <QPainter>

using namespace std::chrono_literals;

namespace {

const QString Auffaellig = "\001*** "; // bold

bool IsAuffaellig(const TReportZeile &line)
{
  return std::ranges::any_of(line.Zeilentext, [](const QString &cell) { return cell.startsWith(Auffaellig); });
}

QString TextOf(const TFelder &felder, int feldId)
{
  const auto feld = std::ranges::find(felder, feldId, &TFeldWert::FeldId);
  return feld == felder.end() ? QString() : feld->Text;
}

} // namespace

void TZielLesungForm::InitReport()
{
  TTeilnReportForm::InitReport();
  UseTable(PosbesDB, Tabelle::PosBes);
  UseLogWindow();
  IsWorkReport = KeepTablesOpen = true;
  ReportMainTable = nullptr;
  fld_Etappe->setEnabled(false);
  ReportStatusLine->show();
  Leser.emplace(FormEtappe);
  ReportGrid->OnCustomDrawCell = [this, draw = ReportGrid->OnCustomDrawCell](QPainter &painter, int row, QRect rect) {
    draw(painter, row, rect);
    if (IsAuffaellig(ReportWriter.ZeilenListe[row]))
      painter.fillRect(rect, QColor(255, 0, 0, 50)); // on the screen only
  };
}

TFelder TZielLesungForm::ErgebnisFelder(bool hasErgebnis)
{
  if (!KatDB.Locate("KatNr", TeilnDB.Value("KatNr")))
    return {};
  const QVariant bahnNr = KatDB.Value(Feld::BahnNr[FormEtappe]);
  TFelder felder{{fidZeitlimit, ZeitText(ZeitFeld(KatDB, Feld::ZeitLimit[FormEtappe]))}};
  for (TFeldWert feld : BahnFelder(bahnNr, BahnenDB)) {
    if (feld.FeldId == fidBahnPosten)
      feld.Text += QString(" (%1)").arg(GetBahnScoreMax(bahnNr.toInt(), BahnenDB, PosbesDB));
    felder += feld;
  }
  if (!hasErgebnis)
    return felder;
  TScoreAuswertung auswertung(FormEtappe, ZeitFormat());
  const TTeilnWertung wertung = Werten(auswertung, TeilnDB, false);
  return felder + ScoreFelder(wertung, true, ZeitFormat()) +
         TFelder{{fidStartzeit, UhrzeitText(wertung.Zeiten.Start)}, {fidZielzeit, UhrzeitText(wertung.Zeiten.Ziel)}};
}

TFelder TZielLesungForm::EntryFelder(const TLesung &lesung)
{
  const TThrowDBErrors throwing;
  const TWaitLimit limit(200ms);
  TFelder felder;
  try {
    if (lesung.IdNr > 0 && TeilnDB.Locate("IdNr", lesung.IdNr)) {
      felder = TeilnFelder(Quelle(), FormEtappe) + PersonFelder(TeilnDB, FormEtappe);
      felder += ErgebnisFelder(lesung.HasErgebnis);
    }
  } catch (const EDatabaseError &) { // the card is stored; its line does with less
  }
  return felder;
}

TChipAnzeige TZielLesungForm::WriteLesung(const TLesung &lesung)
{
  const TFelder felder = EntryFelder(lesung);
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
  WriteAnzeige(anzeige, lesung.LeseZeit, felder, lesung.IdNr);
  return anzeige;
}

void TZielLesungForm::WriteAnzeige(const TChipAnzeige &anzeige, const QDateTime &leseZeit, const TFelder &felder,
                                   int idNr)
{
  QStringList bemerkung{anzeige.Bemerkung, anzeige.IsLeihchip ? MLTranslate("Leihchip") : QString()};
  bemerkung.removeAll(QString());
  Zeile(1)
      .Add(felder)
      .Set(fidLesezeit, leseZeit.toString("HH:mm:ss"))
      .Set(fidChipNr, anzeige.ChipNr)
      .Set(fidName, anzeige.Name)
      .Set(fidStartNr, anzeige.StartNr)
      .Set(fidKatKurz, anzeige.Kat)
      .Set(fidScoreErgebnis, anzeige.Ergebnis)
      .Set(fidText, (anzeige.Farbe == TChipAnzeige::Rot ? Auffaellig : QString()) + bemerkung.join("; "))
      .Write(idNr);
  ReportGrid->ScrollToEnd();
}

void TZielLesungForm::WriteZeile(const QString &text, bool isError)
{
  ReportWriter.WriteLog((isError ? Auffaellig : QString()) + text);
  ReportGrid->ScrollToEnd();
}
