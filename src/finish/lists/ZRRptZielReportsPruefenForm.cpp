#include "finish/lists/ZRRptZielReportsPruefenForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/PostenHelpers.h"
#include "scoring/ChipSatz.h"

namespace {
const TFormRegistration<TZRRptZielReportsPruefenForm> Registration;

struct TTeilListe {
  TVerbleibArt Art;
  MLText Titel;
};
const TTeilListe TeilListen[] = {{vbFehlt, "Fehlende Teilnehmer"},
                                 {vbOhneZielzeit, "Teilnehmer im Ziel ohne Zielzeit"},
                                 {vbOhneChip, "Teilnehmer im Ziel ohne Chip"}};

// By the time of day, as the event's date may be wrong. Only the date can tell that a race is in its second day.
int Jetzt(int etappe, TWKZeitFormat format)
{
  const QDateTime now = QDateTime::currentDateTime();
  const int nullzeit = WKDaten->GetAktNullzeit(etappe);
  TWKZeit mitDatum;
  mitDatum.Init(now, format, WKDaten->EtappeNzDatum[etappe], nullzeit);
  return mitDatum.Wert / ZeitTag == 1 ? mitDatum.Wert : TWKZeit(now.time(), format, nullzeit).Wert;
}
} // namespace

void TZRRptZielReportsPruefenForm::InitReport()
{
  TZRRptZielReportsBaseForm::InitReport();
  UseListen({{5060002, "Fehlende Teilnehmer"}});
}

void TZRRptZielReportsPruefenForm::LoadSelectedRecords()
{
  FStempel = TStationsStempel(FormEtappe);
  FVerbleib = FindVerbleib(FormEtappe, FStempel);
  LoadZusammenfassung();
  const QList<int> teiln = ListedTeiln();
  for (const auto &[art, titel] : TeilListen) {
    WriteUeberschrift(titel);
    for (const int idNr : teiln)
      if (FVerbleib.Teiln.value(idNr).Art == art)
        LoadTeiln(idNr, art);
    WriteLeer(2);
  }
  if (WKDaten->ChipSystem == 1)
    LoadFremdeChips();
  if (!ZielFehler)
    ReportWriter.WriteLog(MLTranslate("+++ keine Fehler"));
  WriteLeer();
}

// The selected ones, and behind them all whom the user cannot have meant to leave out, since the grid lacks them.
QList<int> TZRRptZielReportsPruefenForm::ListedTeiln()
{
  QList<int> teiln;
  for (const QVariant &key : spAuswahl->SelectedKeys())
    teiln += key.toInt();
  for (const int idNr : FVerbleib.Teiln.keys())
    if (!Angeboten.contains(idNr))
      teiln += idNr;
  return teiln;
}

void TZRRptZielReportsPruefenForm::LoadZusammenfassung()
{
  struct TAnzahl {
    int Gemeldet = 0, Fehlen = 0;
  } gesamt;
  QHash<int, TAnzahl> jeKat;
  for (const TTeilnVerbleib &teiln : std::as_const(FVerbleib.Teiln))
    for (TAnzahl *anzahl : {&jeKat[teiln.KatNr], &gesamt}) {
      anzahl->Gemeldet += teiln.IsGemeldet || teiln.Art == vbFehlt;
      anzahl->Fehlen += teiln.Art == vbFehlt;
    }

  const auto write = [this](const QString &text, const auto &gemeldet, const auto &fehlen) {
    Zeile(2).Set(fidKatLang, text).Set(fidAnzahl, gemeldet, 1).Set(fidAnzahl, fehlen, 2).Write();
  };
  WriteLeer();
  WriteUeberschrift("Zusammenfassung nach Kategorien");
  write(Kursiv + MLTranslate("Kategorie"), QString(Kursiv + MLTranslate("Anzahl")),
        QString(Kursiv + MLTranslate("Fehlen")));
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
    if (const int katNr = KatDB.Int("KatNr"); katNr != ReserveKatNr)
      write(KatDB.Str("KatLang"), jeKat[katNr].Gemeldet, jeKat[katNr].Fehlen);
  WriteLeer();
  write(MLTranslate("Gesamt"), gesamt.Gemeldet, gesamt.Fehlen);
  WriteLeer(2);
}

void TZRRptZielReportsPruefenForm::LoadTeiln(int idNr, TVerbleibArt art)
{
  if (!TeilnDB.Locate("IdNr", idNr))
    return;
  ZielFehler = true;
  TeilnZeile().Add(StempelFelder(idNr)).Write(idNr);
  if (art == vbFehlt)
    ReportWriter.WriteLog(GetFunkStempelStr(idNr));
}

// Start and finish as stations or radio controls know them, marked "#", and for how long somebody has been out.
TFelder TZRRptZielReportsPruefenForm::StempelFelder(int idNr)
{
  const auto either = [](int zeit, int otherwise) { return zeit != KeineZeit ? zeit : otherwise; };
  const TStartZielStempel station = FStempel.Stationen.value(TeilnDB.Int(Feld::ChipNr[FormEtappe])),
                          funk = FStempel.FunkStartZiel(idNr);
  const int start = ZeitOf(Feld::Start), startStempel = either(station.StartFuer(start), funk.StartFuer(start));
  TFelder felder;
  if (startStempel != KeineZeit)
    felder += {fidStartzeit, UhrzeitText(startStempel) + '#'};
  if (ZeitOf(Feld::Ziel) != KeineZeit || IsChipDa(idNr, ChipDB))
    return felder;

  const int unterwegs = WKZeitSub(Jetzt(FormEtappe, ZeitFormat()), either(startStempel, start));
  if (const int zielStempel = either(station.Ziel, funk.Ziel); zielStempel != KeineZeit)
    felder += {fidZielzeit, UhrzeitText(zielStempel) + '#'};
  else if (NCKen() == ncOK && unterwegs > 0 && unterwegs != KeineZeit)
    felder += {fidZeit, ZeitText(unterwegs)};
  return felder;
}

QString TZRRptZielReportsPruefenForm::GetFunkStempelStr(int idNr) const
{
  QString text;
  for (const auto &[opTyp, codeNr, zeit] : FStempel.Funk.value(idNr)) {
    const QString posten = opTyp != opControl ? GetOpTypText(opTyp) : codeNr > 0 ? QString::number(codeNr) : QString();
    text += posten + ' ' + TWKZeit(zeit, ZeitFormat(), WKDaten->GetAktNullzeit(FormEtappe), true).RptText() + "  ";
  }
  return text.isEmpty() ? text : "       ### " + MLTranslate("Funkstempels") + ": " + text;
}

void TZRRptZielReportsPruefenForm::LoadFremdeChips()
{
  WriteUeberschrift("Nicht registrierte Teilnehmer (aus Startstempel)");
  const QString name = "--- " + MLTranslate("Chip nicht registriert");
  for (auto chip = FVerbleib.FremdeChips.cbegin(); chip != FVerbleib.FremdeChips.cend(); ++chip) {
    ZielFehler = true;
    TZeile zeile = Zeile(1).Set(fidName, name).Set(fidNachname, name);
    if (chip.value() != KeineZeit) // else only a control knows it
      zeile.Set(fidStartzeit, UhrzeitText(chip.value()) + '#');
    zeile.Set(fidChipNr, chip.key()).Write();
  }
  WriteLeer(2);
}
