#include "results/lists/ZRRptErgKategorienForm.h"

#include "eventdb/event/OLLookups.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/TextFile.h"
#include "results/FinnlandDatei.h"
#include "shell/forms/VNFileForm.h"

#include <QScopeGuard>

static const TFormVariant Registration[] = {
    FormVariant<TZRRptErgKategorienForm>("TZRRptErgKategorienForm"),
    FormVariant<TZRRptErgKategorienForm, AlleEtappen>("TZRRptErgKategorienMTForm"),
};

void TZRRptErgKategorienForm::BuildSettings(TBuild &panel)
{
  TRptErgKategorienForm::BuildSettings(panel);
  AddDarstellung(panel);
}

void TZRRptErgKategorienForm::AddDarstellung(TBuild &panel)
{
  if (IsSpecialFormat || Ist(elSplits))
    return;
  if (HatKat([this](const TTable &kat) { return kat.Bool(Feld::BahnIndividuell[FormEtappe]); })) {
    TBuild bahnen = panel.Panel("gb_IndBahnen", "Individuelle Bahnen");
    bahnen.Add(VN(fld_BahnIndex), "Bahnen sortieren nach");
    fld_BahnIndex->addItem(MLTranslate("Bahnbezeichnung"), "Bez");
    fld_BahnIndex->addItem(MLTranslate("Bahn-Nr."), "");
    bahnen.Add(VN(fld_BahnTrennen), "Bahnen trennen");
    Optionen.Add(fld_BahnIndex, {}, "SubIndex", 0);
    Optionen.Add(fld_BahnTrennen, "IndCourse", "SepCourses", false);
  }
  if (IsTeamReport)
    return;
  panel.Panel("gb_ErgLayout", "Ergebnis-Darstellung").Add(VN(fld_AKAmEnde), "AK am Ende");
  Optionen.Add(fld_AKAmEnde, "Display", "ncAtEnd", true);
}

TErgAuftrag TZRRptErgKategorienForm::ErgAuftrag() const
{
  TErgAuftrag auftrag = TRptErgKategorienForm::ErgAuftrag();
  auftrag.AKDazwischen = fld_AKAmEnde && !fld_AKAmEnde->isChecked();
  return auftrag;
}

// Where each runner has a course of his own, those of the same course may be ranked by themselves.
void TZRRptErgKategorienForm::LoadKat(int katNr)
{
  const bool istGetrennt = fld_BahnTrennen && fld_BahnTrennen->isChecked();
  if (!istGetrennt || !KatInfo(katNr).BahnIndividuell)
    return TRptErgKategorienForm::LoadKat(katNr);
  QMap<int, QList<int>> jeBahn;
  for (const int idNr : KatTeiln(katNr))
    jeBahn[WertungOf(idNr).BahnNr.toInt()] += idNr;
  QList<std::pair<int, QString>> bahnen;
  {
    const auto byNumber = qScopeGuard([this] { BahnenDB.SetIndexName({}); });
    BahnenDB.SetIndexName(fld_BahnIndex->currentData().toString());
    const TFilterScope ersteTeile(BahnenDB, "TbNr=1");
    for (BahnenDB.First(); !BahnenDB.Eof(); BahnenDB.Next())
      bahnen.emplace_back(BahnenDB.Int("BahnNr"), BahnenDB.Str("Bez"));
  }
  for (const auto &[bahnNr, bez] : std::as_const(bahnen))
    LoadGruppe(katNr, Rangieren(ErgebnisseOf(jeBahn.take(bahnNr)), Wieviele.Wahl()), " - " + bez);
  QList<int> ohneBahn; // has a result all the same
  for (const QList<int> &teiln : std::as_const(jeBahn))
    ohneBahn += teiln;
  LoadGruppe(katNr, Rangieren(ErgebnisseOf(ohneBahn), Wieviele.Wahl()));
}

// --- the Finnish file

void TZRRptErgKategorienForm::BuildCommands(TBuild &menu)
{
  TRptErgKategorienForm::BuildCommands(menu);
  if (Ist(elFunkzeiten))
    return;
  menu.SubMenu(VN(miExportSpecial), VN(smExportSpecial), "Exportieren (Spezialformate)")
      .Item(VN(miExportFin), "Finnland", "Finnland", "", &TZRRptErgKategorienForm::miExportFinClick);
  Optionen.AddText("Files", "Fin", AppCfg->LastExportVerz, FinFilename);
}

void TZRRptErgKategorienForm::miExportFinClick()
{
  RunBusy([this] {
    if (!SelectFile(this, FinFilename, {".txt"}, true, false))
      return;
    QString text;
    RunWithNewLines([&] { text = FinnlandText(); });
    StoreFile(FinFilename, EncodeText(text, TEncoding::Dos850));
  });
}

QString TZRRptErgKategorienForm::FinnlandText()
{
  constexpr int NachnameZuerst = 1;
  QString text;
  for (const TReportZeile &line : ReportWriter.ZeilenListe) {
    if (line.zTyp != rpt_ztExport || line.IdNr < 0 || !TeilnDB.Locate("IdNr", line.IdNr) || !KatOf(line.IdNr).EtOK)
      continue;
    const TTeilnWertung wertung = WertungOf(line.IdNr);
    const TErgebnis &ergebnis = wertung.Ergebnis;
    TWKZeit zeit(ergebnis.Zeit, ergebnis.AusserWertung ? ncAusserKonkurrenz : ergebnis.ncKen);
    if (IsSpecialFormat) // points may rank, but it tells times
      zeit = wertung.Gesamt;
    zeit.WKZeitFormat = ZeitFormat();
    QString verein;
    if (TeilnDB.Locate("IdNr", line.IdNr) && ClubDB.Locate("ClubNr", TeilnDB.Value("ClubNr"))) {
      const QString nat = ClubDB.Str("Nat").toUpper();
      verein = nat.isEmpty() || nat == "FIN" ? ClubDB.Str("Text1") : nat;
    }
    text += FinnlandZeile({TeilnDB.Str("DBIdNr"), GetLayoutName(TeilnDB, NachnameZuerst), verein,
                           GetKatKurzStr(TeilnDB.Value("KatNr"), KatDB), zeit}) +
            "\r\n";
  }
  return text;
}
