#include "finish/lists/TolvaRptZielChipsForm.h"

#include "foundation/text/LocaleFormats.h"

namespace {
const TFormRegistration<TTolvaRptZielChipsForm> Registration;
constexpr int azStempel = 2;

TFelder ChipFelder(const TChipSatz &satz)
{
  return {
      {fidLesezeit, LongTimeText(satz.LeseZeit.Time)},
      {fidManuellZeit, LongTimeText(satz.ManuellZeit.Time)},
      {fidClearStempel, satz.StempelZeitStr(satz.ClearStempel.CodeZeit)},
      {fidCheckStempel, satz.StempelZeitStr(satz.CHeckStempel.CodeZeit)},
      {fidStartStempel, satz.StempelZeitStr(satz.StartStempel.CodeZeit)},
      {fidZielStempel, satz.StempelZeitStr(satz.ZielStempel.CodeZeit)},
  };
}
} // namespace

void TTolvaRptZielChipsForm::InitReport()
{
  TTolvaRptZielChipsBaseForm::InitReport();
  UseListen({{5070001, "Chips"}});
  UseAuswahl(ZielAuswahl());
  TBuild(spAuswahl->AuswahlMenu).Add(VN(fld_NurBearbeitet), "Nur bearbeitete Chips");
}

void TTolvaRptZielChipsForm::DoBeforeLoad()
{
  TTolvaRptZielChipsBaseForm::DoBeforeLoad();
  FCodes.clear();
  FFehlende.clear();
  ReportWriter.HTMLColorZeile[1] = true;
  if (fld_NurBearbeitet->isChecked())
    WriteAbsatz(Fett + (" ***** " + fld_NurBearbeitet->text() + " ***** "));
}

// The punches, the finish and, behind a gap, the missing controls in italics.
QList<TTolvaRptZielChipsForm::TZelle> TTolvaRptZielChipsForm::ZellenOf(TScoreChipSatz &satz)
{
  satz.InsertFehlendeCodes();
  QList<TZelle> zellen;
  zellen.reserve(satz.Stempel.size() + satz.FehlendeStempel.size() + 2);
  for (int i = 0; i < satz.Stempel.size(); ++i) {
    QString &code = FCodes[{satz.Stempel[i].CodeNr, satz.Stempel[i].PNr}];
    if (code.isEmpty())
      code = satz.CodeNrStrScore(i);
    zellen += {code, satz.CodeZeitStr(i)};
  }
  zellen += {MLTranslate("Z_Finishpunch"), satz.StempelZeitStr(satz.Ziel)};
  if (!satz.FehlendeStempel.isEmpty())
    zellen += TZelle();
  for (int i = 0; i < satz.FehlendeStempel.size(); ++i) {
    TZelle &zelle = FFehlende[satz.FehlendeStempel[i].CodeNr];
    if (zelle.Code.isEmpty())
      zelle = {Kursiv + ('*' + satz.FehlCodeNrStr(i)), Kursiv + satz.FehlZeitStr(i)};
    zellen += zelle;
  }
  return zellen;
}

void TTolvaRptZielChipsForm::LoadRecord(int idNr)
{
  if (!LocateGelesen(idNr) || (fld_NurBearbeitet->isChecked() && !ChipDB.DateTime("ChipManzeit").isValid()))
    return;
  TZeile zeile = TeilnZeile();
  TScoreChipSatz &satz = ChipTeilnRpt();
  const int spalten = ReportWriter.GetAnzReihenFelder(azStempel, fidStempel);
  const bool hasZellen = spalten > 0 && !(NCKen() == ncNichtAngetreten && satz.IsErgEmpty());
  const QList<TZelle> zellen = hasZellen ? ZellenOf(satz) : QList<TZelle>();
  if (hasZellen)
    ReportWriter.WriteCondFF((zellen.size() - 1) / spalten * 2 + 3);
  zeile.Add(ChipFelder(satz)).Write(idNr);
  for (int first = 0; first < zellen.size(); first += spalten)
    for (const auto text : {&TZelle::Code, &TZelle::Zeit}) {
      TZeile row = Zeile(azStempel);
      for (int i = 0; i < spalten && first + i < zellen.size(); ++i)
        row.Set(fidStempel, zellen[first + i].*text, i + 1);
      row.Write(IdNrSample);
    }
}
