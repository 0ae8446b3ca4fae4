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
        "Selection", key, KeineZeit, [field](int zeit) { field->SetWert(zeit > 0 ? zeit : KeineZeit); },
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

  const int von = fld_StartZVon->IsNull() ? -KeineZeit : fld_StartZVon->Wert(), bis = fld_StartZbis->Wert();
  QList<TStart> starts;
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next()) {
    const auto box = boxen.constFind(TeilnDB.Int("KatNr"));
    if (box == boxen.constEnd() || !IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB))
      continue;
    const int zeit = TZRWKDaten::CalcTeamStartzeit(TeilnDB, RefTeilnDB, FormEtappe);
    if (zeit != KeineZeit && von <= zeit && zeit <= bis)
      starts += {zeit, *box, TeilnDB.Int("StartNr"), TeilnDB.Int("IdNr")};
  }
  std::ranges::sort(starts);
  return starts;
}

void TZRRptStlStartzeitenForm::LoadReport()
{
  const auto minuteOf = [](int zeit) { return zeit - (zeit % ZeitMinute + ZeitMinute) % ZeitMinute; };
  const QList<TStart> starts = LoadStarts();
  const bool jederMitZeit = std::ranges::any_of(starts, [](const TStart &start) { return start.Zeit % ZeitMinute; });
  WriteLeer(2);
  if (starts.isEmpty())
    return;
  int minute = minuteOf(fld_StartZVon->IsNull() ? qMin(0, starts.first().Zeit) : fld_StartZVon->Wert());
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
