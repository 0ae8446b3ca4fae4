/*
 * Writes for each listed runner a row with his card times and below it his punches in pairs of
 * rows, codes above times. LoadRecord drives this: it locates the read-out, asks IsChipListed,
 * lets BereiteStempelVor complete the punches and lays out what Zellen returns. The mispunch list
 * changes only these hooks and the texts around the list. The caches for codes and missing
 * controls last for one load.
 */
#include "finish/lists/RptZielChipsForm.h"

#include "foundation/text/LocaleFormats.h"

namespace {
constexpr int azStempel = 2;
} // namespace

void TRptZielChipsForm::InitReport()
{
  TZielChipsForm::InitReport();
  UseListen({{5070001, "Chips"}});
  UseAuswahl(ZielAuswahl()); // those of additional cards too
  TBuild(spAuswahl->AuswahlMenu).Add(VN(fld_NurBearbeitet), "Nur bearbeitete Chips");
}

void TRptZielChipsForm::DoBeforeLoad()
{
  TZielChipsForm::DoBeforeLoad();
  FCodes.clear();
  FFehlende.clear();
  ReportWriter.HTMLColorZeile[1] = true;
  // The mispunch list never creates this box, so the pointer can be null here.
  if (fld_NurBearbeitet && fld_NurBearbeitet->isChecked())
    WriteAbsatz(Fett + (" ***** " + fld_NurBearbeitet->text() + " ***** "));
}

void TRptZielChipsForm::BereiteStempelVor()
{
  if (Art == MitPunkten)
    ChipTeilnRpt().InsertFehlendeCodes();
}

QString TRptZielChipsForm::CodeOf(int index)
{
  const TTeilnStempel &stempel = ChipTeilnRpt().Stempel[index];
  // This text contains the position, so it cannot be shared between cards: the third punch at
  // control 45 gives "3(45)".
  if (Art == OhnePunkte)
    return QString("%1(%2)").arg(index + 1).arg(stempel.CodeNr);
  // A new key inserts an empty text, which the next lines fill through the reference.
  QString &code = FCodes[{stempel.CodeNr, stempel.PNr}];
  if (code.isEmpty())
    code = Score().Satz.CodeNrStrScore(index);
  return code;
}

TFelder TRptZielChipsForm::ChipFelder()
{
  const TChipSatz &satz = ChipTeilnRpt();
  return {
      {fidLesezeit, LongTimeText(satz.LeseZeit.Time)},
      {fidManuellZeit, LongTimeText(satz.ManuellZeit.Time)},
      {fidClearStempel, UhrzeitText(satz.ClearStempel.CodeZeit)},
      {fidCheckStempel, UhrzeitText(satz.CHeckStempel.CodeZeit)},
      {fidStartStempel, UhrzeitText(satz.StartStempel.CodeZeit)},
      {fidZielStempel, UhrzeitText(satz.ZielStempel.CodeZeit)},
  };
}

// The punches, the finish and, behind a gap, the other controls in italics.
QList<TRptZielChipsForm::TZelle> TRptZielChipsForm::Zellen()
{
  const TChipSatz &satz = ChipTeilnRpt();
  QList<TZelle> zellen;
  zellen.reserve(satz.Stempel.size() + satz.FehlendeStempel.size() + 2);
  for (int i = 0; i < satz.Stempel.size(); ++i)
    zellen += {CodeOf(i), satz.CodeZeitStr(i)};
  zellen += {MLTranslate("Z_Finishpunch"), satz.StempelZeitStr(satz.Ziel)};
  if (!satz.FehlendeStempel.isEmpty())
    zellen += TZelle();
  for (int i = 0; i < satz.FehlendeStempel.size(); ++i) {
    // With points the reference leads into the cache, so a cell made here serves later cards too.
    // Otherwise it is the local one, made anew for each control.
    TZelle neue, &zelle = Art == MitPunkten ? FFehlende[satz.FehlendeStempel[i].CodeNr] : neue;
    if (zelle.Code.isEmpty())
      zelle = {Kursiv + ('*' + satz.FehlCodeNrStr(i)), Kursiv + satz.FehlZeitStr(i)};
    zellen += zelle;
  }
  return zellen;
}

void TRptZielChipsForm::LoadRecord(int idNr)
{
  if (!LocateGelesen(idNr))
    return;
  TZeile zeile = TeilnZeile();
  if (!IsChipListed())
    return;
  zeile.Add(ChipFelder());
  // Has to come before Zellen, because it can change the punches that are read there.
  BereiteStempelVor();
  const TChipSatz &satz = ChipTeilnRpt();
  const int spalten = ReportWriter.GetAnzReihenFelder(azStempel, fidStempel);
  // A layout without punch columns would otherwise lead to a division by zero. Someone who did not
  // start and has an empty result gets just his own row.
  const bool hasZellen = spalten > 0 && !(NCKen() == ncNichtAngetreten && satz.IsErgEmpty());
  const QList<TZelle> zellen = hasZellen ? Zellen() : QList<TZelle>();
  if (hasZellen)
    ReportWriter.WriteCondFF((zellen.size() - 1) / spalten * 2 + 3);
  zeile.Write(idNr);
  // Each pass writes one pair of rows, first the codes, then the times of the same cells. The last
  // pair may be shorter.
  for (int first = 0; first < zellen.size(); first += spalten)
    for (const auto text : {&TZelle::Code, &TZelle::Zeit}) {
      TZeile row = Zeile(azStempel);
      for (int i = 0; i < spalten && first + i < zellen.size(); ++i)
        row.Set(fidStempel, zellen[first + i].*text, i + 1);
      row.Write(IdNrSample);
    }
}

// --- mispunches

void TZRRptZielChipsFehlstempelForm::InitReport()
{
  // Skips the direct base on purpose: its list, selection and check box are not wanted here, and
  // IsChipListed is overridden to do without the box.
  TZielChipsForm::InitReport();
  UseListen({{5070002, "Fehlstempel"}});
  UseAuswahl(ChipAuswahl());
}

void TZRRptZielChipsFehlstempelForm::DoBeforeLoad()
{
  TRptZielChipsForm::DoBeforeLoad();
  ChipTeilnRpt().RptZeitAbsolut = false; // run times
}

void TZRRptZielChipsFehlstempelForm::DoAfterLoad()
{
  WriteKeineChips();
  WriteLeer();
  // One reserve entry is enough for the hint.
  if (TeilnDB.Locate("KatNr", ReserveKatNr))
    ReportWriter.WriteLog(
        Fett + ("##### " + MLTranslate("Es sind noch Reserveplaetze mit nicht zugeordneten Chips vorhanden.")));
}
