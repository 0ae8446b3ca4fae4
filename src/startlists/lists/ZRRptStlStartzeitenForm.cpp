#include "startlists/lists/ZRRptStlStartzeitenForm.h"

#include "courses/Startorte.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/MessageDlg.h"

#include <QLayout>

static const TFormVariant Startzeiten[] = {
    FormVariant<TZRRptStlStartzeitenForm, slFamilie>("TZRRptStlStartzeitenForm"),
    FormVariant<TZRRptStlStartzeitenForm, slMitPunkten>("TTolvaRptStlStartzeitenForm"),
};

// --- the window

void TZRRptStlStartzeitenForm::InitReport()
{
  TZRRptStlBaseForm::InitReport();
  UseListe(4090005, "Startliste nach Startzeiten", slPunkteInZeilen);
  TBuild row = TBuild(BottomPanel).Row();
  Startorte.Build(row);
  row.Add<TVNLabel>("lbl_Startzeiten", "Startzeiten");
  row.Add(VN(fld_StartZVon), "von")->setFixedWidth(90);
  row.Add(VN(fld_StartZbis), "bis")->setFixedWidth(90);
  row.Stretch();
  BottomPanel->layout()->setContentsMargins(6, 4, 6, 4);
  BottomPanel->show();

  const auto remember = [this](const QString &key, TVNWKZeitEdit *field) {
    Optionen.AddNumber(
        "Selection", key, KeineZeit,
        [this, field](int zeit) { field->SetWert(AreSelectionsOfThisEvent() ? zeit : KeineZeit); },
        [field] { return field->Wert(); });
  };
  remember("StartFrom", fld_StartZVon);
  remember("StartTo", fld_StartZbis);
}

void TZRRptStlStartzeitenForm::DoEtappeChange()
{
  Startorte.Fill(FormEtappe);
  TZRRptStlBaseForm::DoEtappeChange();
}

void TZRRptStlStartzeitenForm::UpdateWKZeitSpalte()
{
  for (TVNWKZeitEdit *field : {fld_StartZVon, fld_StartZbis}) {
    field->SetWKZeitFormat(ZeitFormat());
    field->SetWKNullzeit(WKDaten->GetAktNullzeit(FormEtappe));
    field->SetWKZeitAbs(fld_ZeitAbs->WKZeitAbs());
    field->SetNegativErlaubt(!fld_ZeitAbs->WKZeitAbs());
  }
}

void TZRRptStlStartzeitenForm::EnableForm(bool enabled)
{
  TZRRptStlBaseForm::EnableForm(enabled);
  BottomPanel->setEnabled(enabled);
}

// --- a build

void TZRRptStlStartzeitenForm::DoBeforeLoad()
{
  TZRRptStlBaseForm::DoBeforeLoad();
  if (Startorte.fld_Startplatz->IsChecked(0))
    return;
  QStringList ohnePlatz;
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
    if (KatDB.Int("KatNr") != ReserveKatNr && KatDB.IsNull(Feld::StartPlatz[FormEtappe]))
      ohnePlatz += KatDB.Str("KatKurz");
  if (!ohnePlatz.isEmpty())
    MeldungDlg(this, "Warnung",
               MLTranslate("Einige Kategorien haben keinen Startplatz") + ":\r\n" + ohnePlatz.join(' ') + "\r\n" +
                   MLTranslate("Ergaenzen Sie die fehlenden Startplaetze!"));
}

// Also who is not entered for the stage: whoever has a start is expected there.
QList<TZRRptStlStartzeitenForm::TStart> TZRRptStlStartzeitenForm::LoadStarts()
{
  QHash<int, int> boxen; // of the chosen classes
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
    if (KatDB.Int("KatNr") != ReserveKatNr && Startorte.IsGewaehlt(KatDB, BahnenDB))
      boxen[KatDB.Int("KatNr")] = GetStartbox(KatDB, BahnenDB, FormEtappe);

  QList<TStart> starts;
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next()) {
    const auto box = boxen.constFind(TeilnDB.Int("KatNr"));
    if (box == boxen.constEnd() || !IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB))
      continue;
    const int zeit = TZRWKDaten::CalcTeamStartzeit(TeilnDB, RefTeilnDB, FormEtappe);
    if (zeit != KeineZeit)
      starts += {zeit, *box, TeilnDB.Int("StartNr"), TeilnDB.Int("IdNr")};
  }
  std::ranges::sort(starts);
  return starts;
}

// Times of the day: a "from" behind the last start means the day before, since the first may go before the zero time,
// and "to" is the next such time after it.
int TZRRptStlStartzeitenForm::WaehleZeitraum(QList<TStart> &starts) const
{
  const int beginn = qMin(0, starts.first().Zeit);
  int von = fld_StartZVon->IsNull() ? beginn : fld_StartZVon->Wert();
  if (von > starts.last().Zeit && IsKurzVorNullzeit(von - ZeitTag))
    von -= ZeitTag;
  const int dauer = fld_StartZbis->IsNull() ? KeineZeit : ((fld_StartZbis->Wert() - von) % ZeitTag + ZeitTag) % ZeitTag;
  starts.removeIf([&](const TStart &start) { return start.Zeit < von || start.Zeit - von > dauer; });
  return qMax(von, beginn);
}

void TZRRptStlStartzeitenForm::LoadReport()
{
  const auto minuteOf = [](int zeit) { return zeit - (zeit % ZeitMinute + ZeitMinute) % ZeitMinute; };
  QList<TStart> starts = LoadStarts();
  WriteLeer(2);
  if (starts.isEmpty())
    return;
  int minute = minuteOf(WaehleZeitraum(starts));
  if (starts.isEmpty())
    ReportWriter.WriteLog(MLTranslate("In diesem Zeitraum startet niemand"));
  const bool jederMitZeit = std::ranges::any_of(starts, [](const TStart &start) { return start.Zeit % ZeitMinute; });
  for (auto next = starts.begin(); next != starts.end(); minute += ZeitMinute) {
    const auto end =
        std::find_if(next, starts.end(), [&](const TStart &start) { return start.Zeit >= minute + ZeitMinute; });
    LoadMinute(minute, {next, end}, jederMitZeit);
    next = end;
  }
  WriteLeer();
}

void TZRRptStlStartzeitenForm::LoadMinute(int minute, std::span<const TStart> starts, bool jederMitZeit)
{
  constexpr int MostLines = 10;
  const int lines = int(starts.size()) * (MitNamen() ? 4 : 1);
  FZeitText = UhrzeitText(minute);
  if (starts.empty())
    Zeile(1).Set(fidStartzeit, FZeitText).Write();
  else
    ReportWriter.WriteCondFF(qMin(lines, MostLines) + 1);
  for (const TStart &start : starts) {
    if (jederMitZeit)
      FZeitText = UhrzeitText(start.Zeit);
    if (TeilnDB.Locate("IdNr", start.IdNr))
      LoadMeldung(0);
    FZeitText.clear();
  }
  ReportWriter.WriteStrich();
}

TZeile TZRRptStlStartzeitenForm::TeilnZeile(int lfdNr)
{
  return TZRRptStlBaseForm::TeilnZeile(lfdNr).Set(fidStartzeit, FZeitText);
}
