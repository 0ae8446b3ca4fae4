#include "results/lists/RptErgClubsForm.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgClubsForm, NachPunkten>("TTolvaRptErgClubsForm"),
    FormVariant<TRptErgClubsForm, NachZeit>("TZRRptErgClubsForm"),
    FormVariant<TRptErgClubsForm, NachZeit, AlleEtappen>("TZRRptErgClubsMTForm"),
};

static const TListen ClubsListen = {
    {5500021, "Ergebnis nach Vereinen", "Ergebnis", elMitTeams},
    {5500022, "Zwischenzeiten nach Vereinen", "Zwischenzeiten Ergebnis", elMitTeams | elSplits},
    {5500023, "Ergebnis nach Vereinen", "Ergebnis", elMitTeams | elErweitert},
};

void TRptErgClubsForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen(ClubsListen);
  UseGruppierung(NachVereinen, Wertung->Eigenheiten().Clubs());
  SetSubIndexes({{"Eingabereihenfolge", ""},
                 {"Startnr", "StartNr"},
                 {"Name", "Name"},
                 {"Kategorie", "KatNr"},
                 {"Chipnr", "ChipNr#"}});
  UseEMails(5500200);
  miSendEMailsHTML->hide();
  if (Ist(elSplits))
    miSendEMailsLabelsPDF->hide();
}

void TRptErgClubsForm::BuildSettings(TBuild &panel)
{
  TRptErgBaseForm::BuildSettings(panel);
  if (Ist(elSplits))
    return;
  TBuild group = panel.Panel("gb_OffzExt", "Layout");
  auto *box = group.Add<TVNCheckbox>("fld_OffzExt", "Erweitertes Format");
  AddErsteDerAnderen(group);
  UseUmschalter(box, elErweitert, 5500021, 5500023);
  fld_ExtAnzKat->setEnabled(box->isChecked());
  Connect(box, &TVNCheckbox::Changed, this, [this, box] { fld_ExtAnzKat->setEnabled(box->isChecked()); });
}

bool TRptErgClubsForm::NimmtTeil()
{
  return TRptErgBaseForm::NimmtTeil() &&
         (IsSpecialFormat || Ist(elErweitert) || TeilnDB.Bool(Feld::MldKen[FormEtappe]));
}

void TRptErgClubsForm::LoadRecord(int clubNr)
{
  if (Ist(elErweitert))
    return LoadAuszug(TeilnDerGruppe(), clubNr, true);
  const QList<int> teiln = MitErgebnis(TeilnDerGruppe());
  if (teiln.isEmpty())
    return;
  ReportWriter.WriteCondFF(Ist(elSplits) ? 13 : 5);
  Kopf().Add(GruppenFelder()).Write(clubNr);
  WriteLeer();
  for (const int idNr : teiln)
    LoadTeiln(idNr, KatPlatz(idNr));
  WriteLeer(2);
}
