/*
 * Adds fees and rented chips to the lines, labels and CSV export of the entry lists. The fields
 * are read from the current row of TeilnDB; where a team shares one line, ForPartner visits the
 * other members through RefTeilnDB so that they count too. With the box for rented chips checked,
 * JeTeamEinmal is false: ForPartner then does nothing, and each runner stands for himself.
 */
#include "entries/lists/ZRRptMldMeldungenBaseForm.h"

#include "entries/Rechnung.h"
#include "foundation/text/FieldText.h"

// --- the window

void TZRRptMldMeldungenBaseForm::InitReport()
{
  TZRRptMldBaseForm::InitReport();
  EtappenSpalten = {{fidStartzeit, "Start"}, {fidGemeldet, "MTMld"}, {fidStartblock, "Block"}};
}

void TZRRptMldMeldungenBaseForm::UseGruppen(const TGruppierung &gruppierung, const TSubIndex &ownOrder)
{
  UseGruppierung(gruppierung);
  SetSubIndexes(
      {{"Eingabereihenfolge", ""}, {"Startnr", "StartNr"}, {"Name", "Name"}, ownOrder, {"Chipnr", "ChipNr#"}});
}

void TZRRptMldMeldungenBaseForm::BuildSettings(TBuild &panel)
{
  panel.Add(VN(fld_Rented), "Nur gemietete Chips", "Nur die Teilnehmer mit gemieteten Chips anzeigen");
  TLaeuferReportForm::BuildSettings(panel);
  // The parent of fld_MitNamen is read here, so that box must exist by now. Its group is disabled
  // while just rented chips are shown, since teams are off then.
  if (HatTeams())
    Connect(fld_Rented, &TVNCheckbox::Changed, this,
            [this, group = fld_MitNamen->parentWidget()] { group->setEnabled(!NurGemietet()); });
}

// --- a build

QString TZRRptMldMeldungenBaseForm::Titel() const
{
  return NurGemietet() ? FormCaption + " - " + MLTranslate("Gemietete Chips") : FormCaption;
}

bool TZRRptMldMeldungenBaseForm::NimmtTeil()
{
  return TLaeuferReportForm::NimmtTeil() && (!NurGemietet() || TeilnDB.Bool("MietChip"));
}

void TZRRptMldMeldungenBaseForm::DoAfterLoad()
{
  if (!NurGemietet())
    return;
  WriteLeer();
  // NimmtTeil lets through just the runners who rent, so the number of entries serves as the
  // number of chips.
  ReportWriter.WriteLog(MLTranslate("Anzahl Chips") + ": " + QString::number(AnzMeldungen));
  WriteLeer();
}

// --- lines

// Each member owes for himself. The line of a team has what all of them owe, and is paid when all have paid.
TFelder TZRRptMldMeldungenBaseForm::GeldFelder()
{
  // Starts with the runner on whom TeilnDB stands; his partners are added below. Fees of 20, 15
  // and 15 give 50, and one member who has not paid is enough to leave the line unpaid.
  QVariant startgeld = TeilnDB.Value("IstStartgeld");
  bool istBezahlt = TeilnDB.Bool("Bezahlt");
  ForPartner([&] {
    startgeld = startgeld.toDouble() + RefTeilnDB.Float("IstStartgeld");
    istBezahlt &= RefTeilnDB.Bool("Bezahlt");
  });
  return {{fidStartgeld, VarToCurrStrEx(startgeld, true, true)}, {fidBezahlt, VarToBoolX(istBezahlt)}};
}

void TZRRptMldMeldungenBaseForm::ForPartner(const std::function<void()> &step)
{
  if (JeTeamEinmal())
    ForMitglieder([&] {
      // The runner of TeilnDB is left out because the callers begin with his values; otherwise his
      // fee would count twice.
      if (RefTeilnDB.Int("IdNr") != TeilnDB.Int("IdNr"))
        step();
    });
}

QString TZRRptMldMeldungenBaseForm::GetMietChipText()
{
  // In the special format a runner who rents shows for how many stages, such as X(3), and his
  // partners are not asked. If he does not rent, the plain X below can still come from a partner.
  if (IsSpecialFormat && TeilnDB.Bool("MietChip"))
    return QString("X(%1)").arg(GetMietChipEtappenAnz(TeilnDB));
  bool mietet = TeilnDB.Bool("MietChip");
  ForPartner([&] { mietet |= RefTeilnDB.Bool("MietChip"); });
  return VarToBoolX(mietet);
}

TFelder TZRRptMldMeldungenBaseForm::EtappenFelder(int etappe)
{
  return TLaeuferReportForm::EtappenFelder(etappe) +
         TFelder{{fidStartblock, TeilnDB.Str(Feld::StBlock[etappe])},
                 {fidGemeldet, VarToBoolX(TeilnDB.Value(Feld::MldKen[etappe]))}};
}

TZeile TZRRptMldMeldungenBaseForm::TeilnZeile(int lfdNr)
{
  TZeile zeile = TLaeuferReportForm::TeilnZeile(lfdNr).Add(GeldFelder());
  return IsTeamReport() ? zeile : zeile.Set(fidGemietet, GetMietChipText());
}

// --- labels

void TZRRptMldMeldungenBaseForm::DefineLabelFields()
{
  OfferLabelFelder({fidGemietet, fidStartgeld, fidBezahlt, fidStartblock});
  TLaeuferReportForm::DefineLabelFields();
}

void TZRRptMldMeldungenBaseForm::LoadLabelPrint(int idNr)
{
  TLaeuferReportForm::LoadLabelPrint(idNr);
  // Both field functions read the current row, so TeilnDB is placed on the runner again after the
  // base call.
  if (TeilnDB.Locate("IdNr", idNr))
    WriteLabelFelder(GeldFelder() + TFelder{{fidGemietet, GetMietChipText()}});
}

TFelder TZRRptMldMeldungenBaseForm::EtappenLabelFelder(int etappe, TTable &)
{
  return {{fidStartblock, TeilnDB.Str(Feld::StBlock[etappe])}};
}

// --- export

// Among single runners a team is one line of the list, but in the file each member has his own: an import would take
// their joined names for another runner.
QString TZRRptMldMeldungenBaseForm::LoadExportCSVLine(int idNr)
{
  if (IsTeamReport())
    return TLaeuferReportForm::LoadExportCSVLine(idNr);
  QList<int> laeufer{idNr}; // the leader first, as an import wants him
  // The numbers are gathered first and the lines made afterwards, so TeilnCSV does not run inside
  // the walk over the members. Leader 7 with partners 8 and 9 gives three lines with a break
  // between them and none at the end.
  if (TeilnDB.Locate("IdNr", idNr))
    ForPartner([&] { laeufer += RefTeilnDB.Int("IdNr"); });
  QStringList zeilen;
  for (const int einer : laeufer)
    zeilen += TeilnCSV(einer, false);
  return zeilen.join("\r\n");
}
