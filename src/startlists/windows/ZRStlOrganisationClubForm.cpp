#include "startlists/windows/ZRStlOrganisationClubForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/VNNummernForm.h"
#include "startlists/Zeitbloecke.h"

#include <QKeyEvent>

static const TFormRegistration<TZRStlOrganisationClubForm> Registration;

void TZRStlOrganisationClubForm::BuildCommands(TBuild &menu)
{
  using TForm = TZRStlOrganisationClubForm;
  miInsert->hide();
  miDelete->hide();
  menu.Item(VN(miRptUebersicht), "Uebersicht", "Uebersicht Startlisten-Organisation", "", [this] {
    CheckBloecke(false);
    StoreLinks();
    OpenReport(4060001);
  });
  menu.Item(VN(miStBlockDuplicate), "Duplizieren", "Zeitbloecke der 1. Etappe auf die anderen Etappen uebertragen", "",
            &TForm::miStBlockDuplicateClick);
  menu.Item(VN(miAutoStBlock), "Verteilen", "Zeitbloecke automatisch vergeben", "", &TForm::miAutoStBlockClick);
}

void TZRStlOrganisationClubForm::BuildSettings(TBuild &panel)
{
  TBuild bloecke = panel.Panel("gb_Zeitblock", "Zeitbloecke");
  bloecke.Add(VN(fld_StlOrgZeitblock), "Zeitbloecke verwenden")->setEnabled(false);
  bloecke.Add(VN(fld_StlOrgZeitblockAnz), "AnzahlNr")->SetMaxLength(3);
  bloecke.Add(VN(fld_StlOrgZeitblockLaenge), "Laenge")->SetMaxLength(11);
  bloecke.Add(VN(fld_LastStartzeit), "Letzte Startzeit")->setReadOnly(true);
  Link(fld_StlOrgZeitblock, WKDaten->StlOrgZeitBlock);
  Link(fld_StlOrgZeitblockAnz, WKDaten->StlOrgZeitBlockAnz);
  Link(fld_StlOrgZeitblockLaenge, WKDaten->StlOrgZeitBlockLaenge);
  panel.Panel(VN(gb_BlockAnz), "Anzahl Teilnehmer pro Zeitblock").Add(VN(fld_BlockAnz));
  gb_Settings->SetCaption("Startliste");
  spWorkLeft->show();
}

void TZRStlOrganisationClubForm::BuildViews()
{
  setWindowTitle("Startlisten-Organisation Vereine");
  resize(1000, 600);
  HelpContext = 4060;
  SetFormEtappe(WKDaten->IstEtappenAnz);
  UseTable(WorkDB, "Club");
  WorkDB.SetFilter("ClubNr<>" + QString::number(BckChipClubNr));
  WorkDB.SetFiltered(true);
  TGridColumns columns{
      {"ClubNr", "Nr", 60, {}, coNoFocus, 1},   {"Ort", "Ort", 180, {}, coNoFocus},
      {"Abk", "Abk", 80, {}, coNoFocus},        {"Nat", "Nat", 50, {}, coNoFocus},
      {"Region", "Region", 100, {}, coNoFocus}, {"Anz", "Anz", 60, GridInteger(), coUnbound | coNoFocus | coNoSort},
  };
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    columns += TGridColumnDef{Feld::StBlock[etappe], {}, 75, GridInteger(0, 999), coKeep};
  tvWorkGridDB =
      AddView({.Name = "tvWorkGridDB", .Table = &WorkDB, .Columns = columns, .NoDataText = "Keine Vereine gefunden"});
  tvWorkGridDB->SetAppending(false);
  tvWorkGridDB->Column("Ort")->SortPartner = tvWorkGridDB->Column("Abk");
  tvWorkGridDB->Column("Anz")->OnGetText = [this](const TGridRecord &club) {
    return QString::number(ClubAnzListe.value(club.Int("ClubNr")));
  };
  Connect(tvWorkGridDB, &TGridView::FocusedColumnChanged, this, &TZRStlOrganisationClubForm::ShowBloecke);
}

void TZRStlOrganisationClubForm::OpenDatabase()
{
  TBaseWorkForm::OpenDatabase();
  RunDBStep([this] { ClubAnzListe = ZaehleClubTeilnehmer(); });
}

void TZRStlOrganisationClubForm::DoAfterCreate()
{
  miStBlockDuplicate->setVisible(WKDaten->IsMTWK());
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    TGridColumn *column = tvWorkGridDB->Column(QString(Feld::StBlock[etappe]));
    column->SetCaption(WKDaten->IsMTWK() ? MLTranslate("Block") + ' ' + QString::number(etappe)
                                         : MLTranslate("Zeitblock"));
    column->SetVisible(etappe <= EtappenMitBloecken());
  }
  Connect(fld_StlOrgZeitblockAnz, &TVNIntegerEdit::Changed, this, &TZRStlOrganisationClubForm::ShowBloecke);
  Connect(fld_StlOrgZeitblockLaenge, &TVNWKZeitEdit::Changed, this, &TZRStlOrganisationClubForm::ShowBloecke);
  UpdateWKZeitSpalte();
  ShowBloecke();
}

void TZRStlOrganisationClubForm::DoAfterVisible()
{
  if (!WKDaten->StlOrgZeitBlock)
    MeldungDlg(this, windowTitle(),
               "Diese Funktion ist nur sinnvoll, falls Sie fuer die Startlisten-Organisation Zeitbloecke verwenden.");
}

void TZRStlOrganisationClubForm::UpdateForm()
{
  TBaseWorkForm::UpdateForm();
  ClubAnzListe = ZaehleClubTeilnehmer();
  ShowBloecke();
}

void TZRStlOrganisationClubForm::UpdateMenuExtra()
{
  for (QWidget *item : {miRptUebersicht, miStBlockDuplicate, miAutoStBlock})
    item->setEnabled(!FGeaendert);
}

void TZRStlOrganisationClubForm::UpdateWKZeitSpalte()
{
  for (TVNWKZeitEdit *field : {fld_StlOrgZeitblockLaenge, fld_LastStartzeit}) {
    field->SetWKZeitFormat(fld_ZeitFormat->WKZeitFormat());
    field->SetWKNullzeit(0);
  }
}

void TZRStlOrganisationClubForm::WorkDBAfterPost(TTable &table)
{
  TBaseWorkForm::WorkDBAfterPost(table);
  ShowBloecke();
}

// --- the blocks

int TZRStlOrganisationClubForm::AktEtappe() const
{
  const TGridColumn *column = tvWorkGridDB->FocusedColumn();
  for (int etappe = 1; WKDaten->IsMTWK() && column && etappe <= MaxEtappen; ++etappe)
    if (column->Name() == QString(Feld::StBlock[etappe]))
      return etappe;
  return 1;
}

void TZRStlOrganisationClubForm::ShowBloecke()
{
  if (Creating)
    return;
  const int anz = Anz(), laenge = fld_StlOrgZeitblockLaenge->Wert(), etappe = AktEtappe();
  fld_LastStartzeit->SetWert(anz > 0 && laenge < KeineZeit ? anz * laenge : KeineZeit);
  QHash<int, int> teilnehmer;
  for (int row = 0; row < tvWorkGridDB->RowCount(); ++row) {
    const TGridRecord club = tvWorkGridDB->Record(row);
    teilnehmer[club.Int(QString(Feld::StBlock[etappe]))] += ClubAnzListe.value(club.Int("ClubNr"));
  }
  fld_BlockAnz->clear();
  for (int block = 1; block <= anz; ++block)
    fld_BlockAnz->AddItem(MLTranslate("Block") + ' ' + QString::number(block),
                          QString::number(teilnehmer.value(block)));
  const QString caption = MLTranslate("Anzahl Teilnehmer pro Zeitblock");
  gb_BlockAnz->SetCaption(WKDaten->IsMTWK() ? caption + ": " + MLTranslate("E_Stage") + ' ' + QString::number(etappe)
                                            : caption);
}

// Blocks need a length. Who needs blocks needs their number too.
void TZRStlOrganisationClubForm::CheckBloecke(bool isRequired)
{
  ClearFehler();
  CheckEditFelder();
  if (isRequired && Anz() <= 0)
    AddFeldFehler(fld_StlOrgZeitblockAnz, "Eingabe fehlt");
  if (const int laenge = fld_StlOrgZeitblockLaenge->Wert(); Anz() > 0 && (laenge <= 0 || laenge >= KeineZeit))
    AddFeldFehler(fld_StlOrgZeitblockLaenge, "Eingabe fehlt");
  AbortOnFehler();
}

void TZRStlOrganisationClubForm::EingabePruefen()
{
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    if (const QString block = Feld::StBlock[etappe];
        WorkDB.Value(block) != WorkDB.OldValue(block) && WorkDB.Int(block) > Anz())
      AddSpaltenFehler(tvWorkGridDB->Column(block), "Einige Zeitbloecke sind groesser als der Maximalwert.");
}

// Escape takes back the number and length that were typed, so that the window can always be closed.
void TZRStlOrganisationClubForm::keyPressEvent(QKeyEvent *event)
{
  if (event->key() != Qt::Key_Escape || FGeaendert)
    return TBaseWorkForm::keyPressEvent(event);
  ClearFehler();
  Links.Show();
}

void TZRStlOrganisationClubForm::StoreLinks()
{
  if (fld_StlOrgZeitblockLaenge->IsNull())
    fld_StlOrgZeitblockLaenge->SetWert(WKDaten->StlOrgZeitBlockLaenge);
  TBaseWorkForm::StoreLinks();
}

void TZRStlOrganisationClubForm::DoCloseQuery(bool &canClose)
{
  TBaseWorkForm::DoCloseQuery(canClose);
  if (canClose && Links.IsChanged())
    canClose = RunGuarded([this] {
      CheckBloecke(false);
      CheckGroessteBloecke();
    });
}

void TZRStlOrganisationClubForm::CheckGroessteBloecke()
{
  WorkDB.Refresh();
  for (int row = 0; row < tvWorkGridDB->RowCount(); ++row)
    for (int etappe = 1; etappe <= EtappenMitBloecken(); ++etappe)
      if (const QString block = Feld::StBlock[etappe]; tvWorkGridDB->Record(row).Int(block) > Anz()) {
        tvWorkGridDB->FocusCell(row, block);
        AddSpaltenFehler(tvWorkGridDB->Column(block), "Einige Zeitbloecke sind groesser als der Maximalwert.");
        AbortOnFehler();
      }
}

// --- commands

void TZRStlOrganisationClubForm::miAutoStBlockClick()
{
  CheckBloecke(true);
  int etappe = AktEtappe();
  if (WKDaten->IsMTWK()) {
    const auto dialog = CreateDlg<TVNNummernForm>(this, etappe, MLText("Etappe"), MLText("Etappe waehlen"));
    dialog->maxWert = WKDaten->IstEtappenAnz;
    if (dialog->ShowModal() == mrOk)
      etappe = dialog->Nummer();
  }
  const int antwort = FrageAbbruchDlg(this, "Automatische Zuteilung von Zeitbloecken",
                                      "Sollen bereits eingegebene Zeitbloecke auch ueberschrieben werden?");
  if (antwort == mrCancel)
    return;
  const TWaitCursor waiting;
  RunDBStep([&] { VerteileBloecke(etappe, Anz(), antwort == mrYes); });
  UpdateForm();
}

void TZRStlOrganisationClubForm::miStBlockDuplicateClick()
{
  const TWaitCursor waiting;
  RunDBStep([] { DupliziereBloecke(); });
  UpdateForm();
}
