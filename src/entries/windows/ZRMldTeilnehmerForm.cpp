#include "entries/windows/ZRMldTeilnehmerForm.h"

#include "entries/windows/ArchivAnsicht.h"
#include "entries/windows/ArchivPanel.h"
#include "entries/windows/KatZaehler.h"
#include "entries/windows/SettingBox.h"
#include "entries/windows/TeilnPanel.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridPick.h"

#include <QLayout>

static const TFormRegistration<TZRMldTeilnehmerForm> Registration;

// --- controls

void TZRMldTeilnehmerForm::BuildCommands(TBuild &menu)
{
  TBuild meldungen = AddItemGroup(menu, VN(mnpMeldungen));
  meldungen.Item("miResetToVakant", "Vakant", "Teilnehmer auf Vakantplatz zuruecksetzen", "",
                 &TZRMldTeilnehmerForm::miResetToVakantClick);
  meldungen.Item(miNaechster, "miNextNoChip", "Chip", "Naechster Teilnehmer ohne Chip", "F12",
                 &TZRMldTeilnehmerForm::miNextNoChipClick);
  meldungen.Item(VN(miMoveKat), "Kategorien zusammenlegen",
                 "Alle Teilnehmer einer Kategorie in eine andere verschieben", "",
                 &TZRMldTeilnehmerForm::miMoveKatClick);

  BuildDetailItems(menu, "Details", "Weitere Details des Teilnehmers\\\\nAdresse, Mannschaft");
  menu.Separator();
  Station.BuildMenu(menu);
}

void TZRMldTeilnehmerForm::BuildViews()
{
  setWindowTitle("Meldungen");
  resize(1300, 690);
  HelpContext = 2010;
  GridLayouts.NewGridRelDate = "20240101";
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(RefKatDB, "Kat");
  UseTable(Listen.Team, "Team");
  UseTable(Listen.Bahnen, Tabelle::Bahnen);
  Listen.Bahnen.SetFilter("TbNr=1");
  Listen.Bahnen.SetFiltered(true);

  BuildPanels();
  BuildTeilnView(Spalten());
  BuildStammViews(ClubSpalten(), 2090, KatSpalten(Listen, IsAlleEtappen()), 2070);
  BuildViewDetails();
  BuildBottom();
  BuildSettingGroups();
  BuildLayoutItems();
}

void TZRMldTeilnehmerForm::BuildViewDetails()
{
  if (IsAlleEtappen())
    Spalte("BahnNr1")->SetField(Feld::BahnNr[FormEtappe]);
  else
    SetSpaltenEtappe(*tvWorkGridDB, FormEtappe);
  Spalte("TeamIdNr")->EditorAs<TGridLookupEditor>()->Unbekannt = "Mannschaft unbekannt, eine neue unter Details";
  Spalte("TeamIdNr")->OnGetText = [this, &teams = Spalte("TeamIdNr")->Editor()](const TGridRecord &teiln) {
    const QVariant team = teiln.Value("TeamIdNr");
    return team.isNull() && IsInEdit(teiln) ? spAdresse->NeuesTeam() : teams.DisplayText(team);
  };
  tvWorkGridDB->OnDrawCell = DrawTeilnCell;
  Connect(tvWorkGridDB, &TGridView::FocusedColumnChanged, this, [this](TGridColumn *verlassen) {
    SucheChipImArchiv(verlassen);
    FilterTeamListe();
  });
  tvClubDB->Column("BezEinzeln")->OnGetText = [this](const TGridRecord &club) {
    return ClClubDB.IsEditing() ? QString()
                                : VarToCurrStrEx(CalcBezEinzeln(club.Int("ClubNr"), RefTeilnDB), true, true);
  };
  Connect(spAdresse->btn_TeamNeu, &QAbstractButton::clicked, this, &TZRMldTeilnehmerForm::btn_TeamNeuClick);
}

QString TZRMldTeilnehmerForm::NeuerClub() const
{
  return FArchivClub.Nr.isNull() ? TStammForm::NeuerClub() : FArchivClub.Text;
}

void TZRMldTeilnehmerForm::BuildBottom()
{
  TBuild(BottomPanel).Row().Add(VN(KatZaehler));
  BottomPanel->layout()->setContentsMargins(6, 4, 6, 4);
  spWorkBottom->SetSizeLimits(210); // the bar and five runners
  TBuild(spWorkBottom).Tight().Add(VN(ArchivPanel));
  Connect(ArchivPanel, &TArchivPanel::TeilnChosen, this, &TZRMldTeilnehmerForm::miInsertMldClick);
  Connect(ArchivPanel, &TArchivPanel::Hint, this, [this](const QString &text) { WriteHint(text); });
}

void TZRMldTeilnehmerForm::BuildSettingGroups()
{
  spWorkLeft->SetSizeLimits(230);
  spWorkLeft->show();
  fld_ShowLeftSlider->show();
  fld_ShowBottomSlider->show();
  gb_Settings->SetCaption("Meldungen");
  TBuild box(gb_Settings);
  LinkSetting(box.Add(VN(fld_MldEOD), "Modus: Tagesmeldung", "", [this] { UpdateMenu(); }), AppCfg->MldEOD);
  LinkSetting(box.Add(VN(fld_SetArchivGemietet), "Gemieteten Chip setzen"), AppCfg->SetArchivGemietet);
  LinkSetting(box.Add(VN(fld_MldSetBezahlt), "Bezahlt setzen"), AppCfg->MldSetBezahlt);
  const auto update = [this] { // also the entry that is waiting for its runner
    if (IsInserting())
      UpdateStartgeld();
  };
  box.Add(VN(fld_Startgeld2), "Startgeld 2 verwenden", "", update);
  LinkSetting(box.Add(VN(fld_MldUseStgAdd), "Startgeld-Zuschlag addieren", "", update), AppCfg->MldUseStgAdd);
  box.Add(VN(fld_StgAdd), "", "", update)->setMaximumWidth(80);
  box.Beside(VN(fld_StgAddUnit), "", "", update)->addItems({"%", LocaleFormats().CurrencySymbol});
  Link(fld_StgAdd, WKDaten->StgAdd);
  Link(fld_StgAddUnit, WKDaten->StgAddUnit);
  LinkSetting(box.Add(VN(fld_MldCalcStart), "Startzeit berechnen"), AppCfg->MldCalcStart);
  box.Add(VN(rb_MldCalcStartVorn), "Vorne");
  box.Beside<TVNRadioButton>("rb_MldCalcStartHinten", "Hinten")->setChecked(true);
  LinkSetting(rb_MldCalcStartVorn, AppCfg->MldCalcStartVorn);
  LinkSetting(box.Add(VN(fld_MldNameVomChip), "Name vom Chip lesen"), AppCfg->MldNAmeVomChip);

  TBuild left(tbWorkLeft);
  TBuild teiln = left.Panel("gb_Teiln", "Teilnehmers");
  AddSortMode(teiln, "fld_SortModeTeiln", *tvWorkGridDB);
  TBuild archiv = left.Panel("gb_Archiv", "Archiv");
  ArchivPanel->BuildSettings(archiv);
  for (QComboBox *liste : spWorkLeft->findChildren<QComboBox *>()) // the grid needs the room more
    liste->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
}

void TZRMldTeilnehmerForm::BuildLayoutItems()
{
  TBuild box = TBuild(smWorkGridLayout).Panel(VN(gb_LayoutVorlagen), "Meldungen");
  const auto preset = [this](TMeldeLayout layout) {
    return [this, layout] { SetMeldeLayout(*tvWorkGridDB, layout, FormEtappe); };
  };
  box.Item("miSetEODLayout", "Layout: Tagesmeldungen", "", "", preset(mlTagesmeldung));
  box.Item("miSetLateLayout", "Layout: Nachmeldungen", "", "", preset(mlNachmeldung));
  box.Item("miSetPreLayout", "Layout: Voranmeldungen", "", "", preset(mlVoranmeldung));
}

// --- opening and closing

void TZRMldTeilnehmerForm::SaveOrgLayout()
{
  TStammForm::SaveOrgLayout();
  ArchivPanel->SaveOrgLayout(FormIniDateiName);
}

void TZRMldTeilnehmerForm::ReadSettings()
{
  TStammForm::ReadSettings();
  ArchivPanel->Ansicht->fld_ArchivQuickLoad->setChecked(
      TIniFile(FormIniDateiName).ReadBool("Settings", "ArchiveQuickLoad", false));
}

void TZRMldTeilnehmerForm::LinkDatabase()
{
  TStammForm::LinkDatabase();
  ArchivPanel->Link();
  spWorkBottom->SetCaption(ArchivPanel->Titel());
}

void TZRMldTeilnehmerForm::DoAfterCreate()
{
  CheckEtappeFeld();
  fld_Etappe->setEnabled(IsAlleEtappen());
  ShowSondergeldNamen();
  UpdateWKZeitSpalte();
  OpenStation();
}

void TZRMldTeilnehmerForm::ShowSondergeldNamen()
{
  for (int nr = 1; const QString &name : WKDaten->SondergeldName)
    tvClubDB->Column("SGAnz" + QString::number(nr++))->SetCaption(name);
}

void TZRMldTeilnehmerForm::RestoreLayout()
{
  TStammForm::RestoreLayout();
  ArchivPanel->RestoreLayout();
  if (!ArchivPanel->IsDa()) // it would only take room
    spWorkBottom->SetOpened(false);
}

void TZRMldTeilnehmerForm::DoAfterVisible()
{
  Station.AfterVisible();
  if (ArchivPanel->fld_MldAutoArchiv->isChecked())
    RunGuarded([this] { ArchivPanel->Open(); });
}

void TZRMldTeilnehmerForm::DoCloseQuery(bool &canClose)
{
  SpeichereWartenden();
  TStammForm::DoCloseQuery(canClose);
}

void TZRMldTeilnehmerForm::DoBeforeClose()
{
  RunSaving([this] { Station.Close(); });
}

void TZRMldTeilnehmerForm::SaveLayout()
{
  if (!ArchivPanel->IsDa()) // for the day when there is one
    spWorkBottom->SetOpened(true);
  TStammForm::SaveLayout();
  ArchivPanel->SaveLayout();
}

void TZRMldTeilnehmerForm::WriteSettings()
{
  TStammForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  ini.WriteBool("Settings", "ArchiveQuickLoad", ArchivPanel->Ansicht->fld_ArchivQuickLoad->isChecked());
  ini.Save();
}

void TZRMldTeilnehmerForm::CloseDatabase()
{
  TStammForm::CloseDatabase();
  ArchivPanel->Close();
}

// --- following the user

void TZRMldTeilnehmerForm::UpdateForm()
{
  TStammForm::UpdateForm();
  ArchivPanel->Refresh();
  ShowSondergeldNamen();
  UpdateWKZeitSpalte();
}

void TZRMldTeilnehmerForm::UpdateMenuExtra()
{
  TStammForm::UpdateMenuExtra();
  spWorkLeft->setEnabled(true);
  mnpMeldungen->setEnabled(!FGeaendert);
  Station.miChipSystem->setEnabled(!FGeaendert);
  gb_LayoutVorlagen->setEnabled(IsTeilnView());
  BottomPanel->setVisible(fld_MldEOD->isChecked() && IsTeilnView());
  ArchivPanel->UpdateMenu(!FGeaendert);
}

void TZRMldTeilnehmerForm::WorkGridFocusedViewChanged()
{
  spWorkBottom->setVisible(IsTeilnView() && fld_ShowBottomSlider->isChecked());
  mnpMeldungen->setVisible(IsTeilnView());
  TStammForm::WorkGridFocusedViewChanged();
}

void TZRMldTeilnehmerForm::FocusedRowChanged()
{
  TStammForm::FocusedRowChanged();
  FilterTeamListe();
}

void TZRMldTeilnehmerForm::FilterTeamListe()
{
  if (Creating || tvWorkGridDB->FocusedColumn() != Spalte("TeamIdNr"))
    return;
  TGridView *liste = Liste("TeamIdNr");
  liste->SetFilter({{liste->Column("KatNr"), TGridOperator::Equal, {WorkDB.Value("KatNr")}}});
}

void TZRMldTeilnehmerForm::UpdateEODAnzeige()
{
  if (fld_MldEOD->isChecked() && IsInserting() && Listen.Kat.Locate("KatNr", WorkDB.Value("KatNr")))
    KatZaehler->ShowKat(Listen.Kat, FormEtappe);
  else
    KatZaehler->Clear();
}
