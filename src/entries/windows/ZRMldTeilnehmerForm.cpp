#include "entries/windows/ZRMldTeilnehmerForm.h"

#include "entries/windows/ArchivPanel.h"
#include "entries/windows/ClubPanel.h"
#include "entries/windows/KatTypPanel.h"
#include "entries/windows/KatZaehler.h"
#include "entries/windows/SettingBox.h"
#include "entries/windows/TeilnPanel.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridCellEdit.h"
#include "platform/grid/GridPick.h"

#include <QKeyEvent>
#include <QLayout>

static const TFormRegistration<TZRMldTeilnehmerForm> Registration;

namespace {
// Items of the menu bar that are shown and enabled together.
TBuild AddItemGroup(TBuild &menu, TVNMenuPanel *&panel, const char *name)
{
  TBuild items = menu.Panel(panel, name).Tight().Row().Tight();
  panel->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
  items.Separator();
  return items;
}

// The lists that drop down from these columns keep their layout, under these names.
constexpr std::pair<const char *, const char *> ListenMitLayout[] = {{"ClubNr", "tvClubListe"},
                                                                     {"KatNr", "tvKatListe"}};
} // namespace

// --- controls

void TZRMldTeilnehmerForm::BuildCommands(TBuild &menu)
{
  TBuild meldungen = AddItemGroup(menu, VN(mnpMeldungen));
  meldungen.Item("miResetToVakant", "Vakant", "Teilnehmer auf Vakantplatz zuruecksetzen", "",
                 &TZRMldTeilnehmerForm::miResetToVakantClick);
  meldungen.Item(VN(miNextNoChip), "Chip", "Naechster Teilnehmer ohne Chip", "F12",
                 &TZRMldTeilnehmerForm::miNextNoChipClick);
  meldungen.Item(VN(miMoveKat), "Kategorien zusammenlegen",
                 "Alle Teilnehmer einer Kategorie in eine andere verschieben", "",
                 &TZRMldTeilnehmerForm::miMoveKatClick);

  TBuild details = AddItemGroup(menu, VN(mnpMldDetails));
  details.Item(VN(miClubEdit), "Verein", "Vereinsdetails anzeigen/schliessen", "F6",
               &TZRMldTeilnehmerForm::miClubEditClick);
  details.Item(VN(miMldDetails), "Details", "Weitere Details des Teilnehmers\\\\nAdresse, Mannschaft", "F6",
               [this] { ShowPanel(spAdresse, miMldDetails->isChecked()); });

  TBuild adressen = AddItemGroup(menu, VN(mnpClubAdressen));
  adressen.Item(VN(miClubAdressen), "Adressen", "Adressen anzeigen/schliessen", "F6",
                [this] { ShowPanel(spClub, miClubAdressen->isChecked()); });
  for (TVNMenuItem *item : {miClubEdit, miMldDetails, miClubAdressen})
    item->setCheckable(true);
  SetDiscardsInput(miClubEdit); // it takes over an unknown club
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
  for (TTable *kat : {&Listen.Kat, &RefKatDB, &KlKatDB})
    UseTable(*kat, "Kat");
  UseTable(Listen.Club, "Club");
  UseTable(ClClubDB, "Club");
  UseTable(Listen.Team, "Team");
  UseTable(Listen.KatTyp, "KatTyp");
  UseTable(Listen.Bahnen, Tabelle::Bahnen);
  UseTable(AdressDB, "Adress");
  UseTable(RefTeilnDB, "Teiln");
  UseTable(WorkDB, "Teiln");
  Listen.Bahnen.SetFilter("TbNr=1");
  Listen.Bahnen.SetFiltered(true);

  BuildPanels();
  BuildTeilnView();
  BuildStammViews();
  BuildSettingGroups();
  BuildLayoutItems();
}

void TZRMldTeilnehmerForm::BuildTeilnView()
{
  tvWorkGridDB = AddView({.Name = "tvWorkGridDB",
                          .Caption = "Teilnehmers",
                          .Table = &WorkDB,
                          .Columns = Spalten(),
                          .NoDataText = "Keine Teilnehmer gefunden",
                          .DeleteConfirm = "Teilnehmer wirklich loeschen?",
                          .UseAutoIncIdNr = true});
  if (IsAlleEtappen())
    Spalte("BahnNr1")->SetField(Feld::BahnNr[FormEtappe]);
  else
    SetSpaltenEtappe(*tvWorkGridDB, FormEtappe);
  Spalte("Name")->SortPartner = Spalte("Vorname");
  Liste("ClubNr")->Column("Ort")->OnGetText = [](const TGridRecord &club) {
    return FormatClubOrtAbk(club.Str("Ort"), club.Str("Abk"));
  };
  Spalte("ClubNr")->EditorAs<TGridLookupEditor>()->Unbekannt = "Verein unbekannt";
  Spalte("ClubNr")->OnGetText = [this](const TGridRecord &teiln) { return ClubText(teiln); };
  Spalte("TeamIdNr")->OnGetText = [this, &teams = Spalte("TeamIdNr")->Editor()](const TGridRecord &teiln) {
    const QVariant team = teiln.Value("TeamIdNr");
    return team.isNull() && IsInEdit(teiln) ? spAdresse->NeuesTeam() : teams.DisplayText(team);
  };
  Spalte("AdressIdNr")->OnGetText = [this](const TGridRecord &teiln) {
    return GetAdressStr(teiln.Value("AdressIdNr"), AdressDB, false);
  };
  tvWorkGridDB->OnDrawCell = DrawTeilnCell;
  AddGroup("- keine -", nullptr);
  AddGroup("Vereine", Spalte("ClubNr"));
  AddGroup("Kategorien", Spalte("KatNr"));

  Connect(tvWorkGridDB, &TGridView::ValueChanged, this, [this](TGridColumn *spalte) { TeilnChanged(spalte->Field()); });
  Connect(tvWorkGridDB, &TGridView::FocusedColumnChanged, this, [this](TGridColumn *verlassen) {
    SucheChipImArchiv(verlassen);
    FilterTeamListe();
  });
}

TGridView *TZRMldTeilnehmerForm::Liste(const QString &field) const
{
  return Spalte(field)->EditorAs<TGridLookupEditor>()->List();
}

bool TZRMldTeilnehmerForm::IsInEdit(const TGridRecord &teiln) const
{
  return WorkDB.IsEditing() && (teiln.IsNew() || teiln.Id() == WorkDB.RowId());
}

// A club that comes into the event with the entry has no number yet.
QString TZRMldTeilnehmerForm::ClubText(const TGridRecord &teiln) const
{
  const QVariant clubNr = teiln.Value("ClubNr");
  if (!clubNr.isNull() || !IsInEdit(teiln))
    return tvWorkGridDB->Column("ClubNr")->Editor().DisplayText(clubNr);
  return FArchivClub.Nr.isNull() ? spClub->NeuerClub() : FArchivClub.Text;
}

void TZRMldTeilnehmerForm::BuildStammViews()
{
  tvClubDB = AddView({.Name = "tvClubDB",
                      .Caption = "Vereine",
                      .Table = &ClClubDB,
                      .Columns = ClubSpalten(),
                      .NoDataText = "Keine Vereine gefunden",
                      .DeleteConfirm = "Verein wirklich loeschen?",
                      .HelpContext = 2090});
  tvClubDB->Column("Ort")->SortPartner = tvClubDB->Column("Abk");
  tvClubDB->Column("BezEinzeln")->OnGetText = [this](const TGridRecord &club) {
    return ClClubDB.IsEditing() ? QString()
                                : VarToCurrStrEx(CalcBezEinzeln(club.Int("ClubNr"), RefTeilnDB), true, true);
  };
  for (const QString field : {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"})
    tvClubDB->Column(field)->OnGetText = [this, field](const TGridRecord &club) {
      return GetAdressStr(club.Value(field), AdressDB, true);
    };

  tvKatDB = AddView({.Name = "tvKatDB",
                     .Caption = "Kategorien",
                     .Table = &KlKatDB,
                     .Columns = KatSpalten(Listen, IsAlleEtappen()),
                     .NoDataText = "Keine Kategorien gefunden",
                     .DeleteConfirm = "Kategorie wirklich loeschen?",
                     .HelpContext = 2070});
  Connect(tvKatDB, &TGridView::ValueChanged, this, [this](TGridColumn *spalte) {
    if (spalte->Field() == "KatTyp1")
      spKatTyp->Reload();
  });
  for (TGridView *view : WorkGrid->Views())
    Connect(view, &TGridView::FocusedRowChanged, this, &TZRMldTeilnehmerForm::FocusedRowChanged);
}

void TZRMldTeilnehmerForm::BuildPanels()
{
  TBuild rechts(WorkPanel->parentWidget());
  rechts.Add(VN(spClub), "Vereinsdetails");
  rechts.Add(VN(spAdresse), "Adresse")->SetSatz(&WorkDB);
  rechts.Add(VN(spKatTyp), "Kategorie")->SetSatz(&KlKatDB);
  spAdresse->NameLayout = [this] { return fld_NameLayout->NameLayout(); };
  for (TDetailPanel *panel : Panels())
    Connect(panel, &TDetailPanel::EnterPressed, this, [this] {
      if (FGeaendert && CheckActiveInput(this))
        miPostClick();
    });
  Connect(spClub->btn_ClubClose, &QAbstractButton::clicked, this, [this] { ShowPanel(spClub, false); });
  Connect(spAdresse->btn_AdresseClose, &QAbstractButton::clicked, this, [this] { ShowPanel(spAdresse, false); });
  Connect(spAdresse->btn_TeamNeu, &QAbstractButton::clicked, this, &TZRMldTeilnehmerForm::btn_TeamNeuClick);
  SetDiscardsInput(spClub->btn_ClubNeu); // it takes over an unknown club
  Connect(spClub->btn_ClubNeu, &QAbstractButton::clicked, this, &TZRMldTeilnehmerForm::BeginNeuerVerein);
  Connect(spKatTyp->btn_KatTypNeu, &QAbstractButton::clicked, this, [this] {
    ShowSpalte("KatTyp1");
    spKatTyp->BeginNeu();
  });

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
  box.Add(VN(fld_Startgeld2), "Startgeld 2 verwenden", "", [this] {
    if (IsInserting())
      UpdateStartgeld();
  });
  LinkSetting(box.Add(VN(fld_MldUseStgAdd), "Startgeld-Zuschlag addieren"), AppCfg->MldUseStgAdd);
  box.Add(VN(fld_StgAdd))->setMaximumWidth(80);
  box.Beside(VN(fld_StgAddUnit))->addItems({"%", LocaleFormats().CurrencySymbol});
  LinkSetting(box.Add(VN(fld_MldCalcStart), "Startzeit berechnen"), AppCfg->MldCalcStart);
  box.Add(VN(rb_MldCalcStartVorn), "Vorne");
  box.Beside<TVNRadioButton>("rb_MldCalcStartHinten", "Hinten")->setChecked(true);
  LinkSetting(rb_MldCalcStartVorn, AppCfg->MldCalcStartVorn);
  LinkSetting(box.Add(VN(fld_MldNameVomChip), "Name vom Chip lesen"), AppCfg->MldNAmeVomChip);

  TBuild left(spWorkLeft);
  left.Panel("gb_Teiln", "Teilnehmers")
      .Add(VN(fld_SortModeTeiln), "Sortier-Modus", "Sortier-Modus fuer Kategorien und Vereine",
           &TZRMldTeilnehmerForm::fld_SortModeTeilnChange)
      ->SetSortByDisplay(false);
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

void TZRMldTeilnehmerForm::fld_SortModeTeilnChange()
{
  for (const char *field : {"ClubNr", "KatNr", "MldKatNr", "TeamIdNr"})
    Spalte(field)->SetSortsByText(fld_SortModeTeiln->SortByDisplay());
}

// --- opening and closing

void TZRMldTeilnehmerForm::SaveOrgLayout()
{
  TBaseWorkForm::SaveOrgLayout();
  ArchivPanel->SaveOrgLayout(FormIniDateiName);
}

void TZRMldTeilnehmerForm::ReadSettings()
{
  TBaseWorkForm::ReadSettings();
  ArchivPanel->fld_ArchivQuickLoad->setChecked(
      TIniFile(FormIniDateiName).ReadBool("Settings", "ArchiveQuickLoad", false));
}

void TZRMldTeilnehmerForm::LinkDatabase()
{
  TBaseWorkForm::LinkDatabase();
  ArchivPanel->Link();
  spWorkBottom->SetCaption(ArchivPanel->Titel());
}

void TZRMldTeilnehmerForm::DoAfterCreate()
{
  FZuschlag = {.Zuschlag = WKDaten->StgAdd, .ZuschlagUnit = WKDaten->StgAddUnit == 1};
  fld_StgAdd->SetValue(FZuschlag.Zuschlag);
  fld_StgAddUnit->setCurrentIndex(FZuschlag.ZuschlagUnit);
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
  TBaseWorkForm::RestoreLayout();
  ArchivPanel->RestoreLayout();
  const TIniFile ini(FormIniDateiName);
  for (const auto &[field, section] : ListenMitLayout)
    Liste(field)->RestoreLayout(ini, section);
  for (TDetailPanel *panel : Panels()) {
    panel->ReadFromIni(FormIniDateiName);
    panel->SetOpened(true);
  }
  if (!ArchivPanel->IsDa()) // it would only take room
    spWorkBottom->SetOpened(false);
}

void TZRMldTeilnehmerForm::RestoreOrgLayout()
{
  TBaseWorkForm::RestoreOrgLayout();
  for (TDetailPanel *panel : Panels())
    panel->SetOpenedSize(panel->MinOpenedSize());
}

void TZRMldTeilnehmerForm::CheckSliderSizes()
{
  TBaseWorkForm::CheckSliderSizes();
  for (TDetailPanel *panel : Panels())
    LimitSlider(panel, width());
}

void TZRMldTeilnehmerForm::DoAfterVisible()
{
  Station.AfterVisible();
  if (ArchivPanel->fld_MldAutoArchiv->isChecked())
    RunGuarded([this] { ArchivPanel->Open(); });
}

void TZRMldTeilnehmerForm::DoBeforeClose()
{
  RunSaving([this] { Station.Close(); });
  if (const double zuschlag = fld_StgAdd->Value().toDouble(); zuschlag != FZuschlag.Zuschlag)
    WKDaten->StgAdd = zuschlag;
  if (fld_StgAddUnit->currentIndex() != FZuschlag.ZuschlagUnit)
    WKDaten->StgAddUnit = fld_StgAddUnit->currentIndex();
  WKDaten->WriteWKCfg(2010);
}

void TZRMldTeilnehmerForm::SaveLayout()
{
  if (!ArchivPanel->IsDa()) // for the day when there is one
    spWorkBottom->SetOpened(true);
  TBaseWorkForm::SaveLayout();
  ArchivPanel->SaveLayout();
  for (const TDetailPanel *panel : Panels())
    panel->WriteToIni(FormIniDateiName);
  TIniFile ini(FormIniDateiName);
  for (const auto &[field, section] : ListenMitLayout)
    Liste(field)->SaveLayout(ini, section);
  ini.Save();
}

void TZRMldTeilnehmerForm::WriteSettings()
{
  TBaseWorkForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  ini.WriteBool("Settings", "ArchiveQuickLoad", ArchivPanel->fld_ArchivQuickLoad->isChecked());
  ini.Save();
}

void TZRMldTeilnehmerForm::CloseDatabase()
{
  Creating = true; // nothing follows the tables any more
  TBaseWorkForm::CloseDatabase();
  ArchivPanel->Close();
}

// --- following the user

void TZRMldTeilnehmerForm::UpdateForm()
{
  TBaseWorkForm::UpdateForm();
  ArchivPanel->Refresh();
  ShowSondergeldNamen();
  UpdateWKZeitSpalte();
  FocusedRowChanged();
}

void TZRMldTeilnehmerForm::UpdateMenuExtra()
{
  spWorkLeft->setEnabled(true);
  mnpMeldungen->setEnabled(!FGeaendert);
  Station.miChipSystem->setEnabled(!FGeaendert);
  gb_LayoutVorlagen->setEnabled(IsTeilnView());
  for (TVNMenuItem *item : {miClubEdit, miClubAdressen}) {
    item->setChecked(!spClub->isHidden());
    item->setEnabled(spClub->isHidden() || !FGeaendert);
  }
  miMldDetails->setChecked(!spAdresse->isHidden());
  miMldDetails->setEnabled(spAdresse->isHidden() || !FGeaendert);
  spClub->btn_ClubClose->setEnabled(!FGeaendert);
  spAdresse->btn_AdresseClose->setEnabled(!FGeaendert);
  BottomPanel->setVisible(fld_MldEOD->isChecked() && IsTeilnView());
  ArchivPanel->UpdateMenu(!FGeaendert);
}

void TZRMldTeilnehmerForm::WorkGridFocusedViewChanged()
{
  const bool clubs = ActiveView() == tvClubDB, klassen = ActiveView() == tvKatDB;
  if (std::exchange(FLastView, ActiveView()) == tvWorkGridDB && !IsTeilnView()) {
    const QString key = clubs ? "ClubNr" : "KatNr";
    if (!ActiveTable()->Locate(key, WorkDB.Value(key)))
      ActiveView()->FocusRow(0);
  }
  spClub->SetSatz(clubs ? &ClClubDB : &WorkDB);
  spClub->hide();
  spAdresse->hide();
  spKatTyp->setVisible(klassen);
  spWorkBottom->setVisible(IsTeilnView() && fld_ShowBottomSlider->isChecked());
  mnpMeldungen->setVisible(IsTeilnView());
  mnpMldDetails->setVisible(IsTeilnView());
  mnpClubAdressen->setVisible(clubs);
  ReloadPanels();
  TBaseWorkForm::WorkGridFocusedViewChanged();
}

bool TZRMldTeilnehmerForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  if (key.key() != Qt::Key_F12 || key.modifiers() || !miNextNoChip->isVisibleTo(mnWorkMenue) ||
      !miNextNoChip->isEnabled())
    return TBaseWorkForm::tvWorkGridDBEditKeyDown(key);
  miNextNoChipClick();
  return true;
}

// Escape in a slider does what it does in the grid, and leads back there.
void TZRMldTeilnehmerForm::keyPressEvent(QKeyEvent *event)
{
  if (event->key() != Qt::Key_Escape)
    return TBaseWorkForm::keyPressEvent(event);
  FocusGrid();
  RunGuarded([this] { miCancelClick(); });
}

// --- panels

QList<TDetailPanel *> TZRMldTeilnehmerForm::Panels() const
{
  return {spClub, spAdresse, spKatTyp};
}

void TZRMldTeilnehmerForm::ShowPanel(TDetailPanel *panel, bool show, const QString &field)
{
  if (show || CheckGeaendert())
    panel->setVisible(show);
  if (!panel->IsGeaendert())
    panel->Reload();
  UpdateMenu();
  FocusGrid();
  if (show && !field.isEmpty())
    ActiveView()->FocusColumn(field);
}

QString TZRMldTeilnehmerForm::UnbekannterVerein() const
{
  const TGridCellEdit *zelle = tvWorkGridDB->CellEdit();
  const bool isVerein = IsTeilnView() && zelle && tvWorkGridDB->FocusedColumn() == Spalte("ClubNr");
  return isVerein && zelle->isModified() && !zelle->Input().Valid ? zelle->text().trimmed() : QString();
}

void TZRMldTeilnehmerForm::BeginNeuerVerein()
{
  const QString name = UnbekannterVerein();
  if (name.isEmpty() && !CheckActiveInput())
    return;
  tvWorkGridDB->CancelCell();
  ClearFehler();
  WorkDB.Edit();
  ShowSpalte("ClubNr");
  FArchivClub = {};
  spClub->BeginNeu(name);
}

void TZRMldTeilnehmerForm::miClubEditClick()
{
  if (UnbekannterVerein().isEmpty()) {
    if (CheckActiveInput())
      ShowPanel(spClub, miClubEdit->isChecked(), "ClubNr");
  } else {
    spClub->show();
    spClub->SetOpened(true);
    spClub->Reload();
    BeginNeuerVerein();
  }
  UpdateMenu();
}

void TZRMldTeilnehmerForm::FocusNextPart()
{
  if (UnbekannterVerein().isEmpty())
    TBaseWorkForm::FocusNextPart();
  else
    miClubEditClick();
}

void TZRMldTeilnehmerForm::ReloadPanels()
{
  for (TDetailPanel *panel : Panels())
    panel->Reload();
}

void TZRMldTeilnehmerForm::FocusedRowChanged()
{
  if (Creating)
    return;
  for (TDetailPanel *panel : Panels())
    if (!panel->IsGeaendert())
      panel->Reload();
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

void TZRMldTeilnehmerForm::ShowSpalte(const QString &field)
{
  TGridColumn *spalte = FindSpalte(*ActiveView(), field);
  spalte->SetVisible(true);
  ActiveView()->FocusColumn(spalte);
}
