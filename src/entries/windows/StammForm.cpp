#include "entries/windows/StammForm.h"

#include "entries/Meldungen.h"
#include "entries/StammPruefung.h"
#include "entries/WKCursor.h"
#include "entries/windows/ClubPanel.h"
#include "entries/windows/KatTypPanel.h"
#include "entries/windows/TeilnPanel.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/UrWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridCellEdit.h"
#include "platform/grid/GridPick.h"

#include <QKeyEvent>

namespace {
// The lists that drop down from these columns keep their layout, under these names.
constexpr std::pair<const char *, const char *> ListenMitLayout[] = {{"ClubNr", "tvClubListe"},
                                                                     {"KatNr", "tvKatListe"}};
constexpr const char *ClubAdressFelder[] = {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"};
} // namespace

// --- controls

TBuild TStammForm::AddItemGroup(TBuild &menu, TVNMenuPanel *&panel, const char *name)
{
  TBuild items = menu.Panel(panel, name).Tight().Row().Tight();
  panel->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
  items.Separator();
  return items;
}

void TStammForm::BuildDetailItems(TBuild &menu, const MLText &caption, const MLText &hint)
{
  TBuild details = AddItemGroup(menu, VN(mnpMldDetails));
  details.Item(VN(miClubEdit), "Verein", "Vereinsdetails anzeigen/schliessen", "F6", &TStammForm::miClubEditClick);
  details.Item(VN(miMldDetails), caption, hint, "F6", [this] { ShowPanel(spAdresse, miMldDetails->isChecked()); });

  TBuild adressen = AddItemGroup(menu, VN(mnpClubAdressen));
  adressen.Item(VN(miClubAdressen), "Adressen", "Adressen anzeigen/schliessen", "F6",
                [this] { ShowPanel(spClub, miClubAdressen->isChecked()); });
  for (TVNMenuItem *item : {miClubEdit, miMldDetails, miClubAdressen})
    item->setCheckable(true);
  SetDiscardsInput(miClubEdit); // it takes over an unknown club
}

void TStammForm::BuildPanels()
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
  SetDiscardsInput(spClub->btn_ClubNeu); // it takes over an unknown club
  Connect(spClub->btn_ClubNeu, &QAbstractButton::clicked, this, &TStammForm::BeginNeuerVerein);
  Connect(spKatTyp->btn_KatTypNeu, &QAbstractButton::clicked, this, [this] {
    ShowSpalte("KatTyp1");
    spKatTyp->BeginNeu();
  });
}

void TStammForm::BuildTeilnView(const TGridColumns &spalten)
{
  UseTable(Listen.Kat, "Kat");
  UseTable(KlKatDB, "Kat");
  UseTable(Listen.Club, "Club");
  UseTable(ClClubDB, "Club");
  UseTable(Listen.KatTyp, "KatTyp");
  UseTable(AdressDB, "Adress");
  UseTable(RefTeilnDB, "Teiln");
  UseTable(WorkDB, "Teiln");
  tvWorkGridDB = AddView({.Name = "tvWorkGridDB",
                          .Caption = "Teilnehmers",
                          .Table = &WorkDB,
                          .Columns = spalten,
                          .NoDataText = "Keine Teilnehmer gefunden",
                          .DeleteConfirm = "Teilnehmer wirklich loeschen?",
                          .UseAutoIncIdNr = true});
  Spalte("Name")->SortPartner = Spalte("Vorname");
  Liste("ClubNr")->Column("Ort")->OnGetText = [](const TGridRecord &club) {
    return FormatClubOrtAbk(club.Str("Ort"), club.Str("Abk"));
  };
  Spalte("ClubNr")->EditorAs<TGridLookupEditor>()->Unbekannt = "Verein unbekannt";
  Spalte("ClubNr")->OnGetText = [this](const TGridRecord &teiln) {
    const QVariant clubNr = teiln.Value("ClubNr"); // a club that comes with the runner has no number yet
    return clubNr.isNull() && IsInEdit(teiln) ? NeuerClub() : Spalte("ClubNr")->Editor().DisplayText(clubNr);
  };
  Spalte("AdressIdNr")->OnGetText = [this](const TGridRecord &teiln) {
    return GetAdressStr(teiln.Value("AdressIdNr"), AdressDB, false);
  };
  AddGroup("- keine -", nullptr);
  AddGroup("Vereine", Spalte("ClubNr"));
  AddGroup("Kategorien", Spalte("KatNr"));
  Connect(tvWorkGridDB, &TGridView::ValueChanged, this, [this](TGridColumn *spalte) { TeilnChanged(spalte->Field()); });
}

void TStammForm::BuildStammViews(const TGridColumns &clubs, int clubHelp, const TGridColumns &klassen, int katHelp)
{
  tvClubDB = AddView({.Name = "tvClubDB",
                      .Caption = "Vereine",
                      .Table = &ClClubDB,
                      .Columns = clubs,
                      .NoDataText = "Keine Vereine gefunden",
                      .DeleteConfirm = "Verein wirklich loeschen?",
                      .HelpContext = clubHelp});
  tvClubDB->Column("Ort")->SortPartner = tvClubDB->Column("Abk");
  for (const QString field : ClubAdressFelder)
    tvClubDB->Column(field)->OnGetText = [this, field](const TGridRecord &club) {
      return GetAdressStr(club.Value(field), AdressDB, true);
    };

  tvKatDB = AddView({.Name = "tvKatDB",
                     .Caption = "Kategorien",
                     .Table = &KlKatDB,
                     .Columns = klassen,
                     .NoDataText = "Keine Kategorien gefunden",
                     .DeleteConfirm = "Kategorie wirklich loeschen?",
                     .HelpContext = katHelp});
  Connect(tvKatDB, &TGridView::ValueChanged, this, [this](TGridColumn *spalte) {
    if (spalte->Field() == "KatTyp1")
      spKatTyp->Reload();
  });
  for (TGridView *view : WorkGrid->Views())
    Connect(view, &TGridView::FocusedRowChanged, this, [this] {
      if (!Creating)
        FocusedRowChanged();
    });
}

TGridView *TStammForm::Liste(const QString &field) const
{
  return Spalte(field)->EditorAs<TGridLookupEditor>()->List();
}

bool TStammForm::IsInEdit(const TGridRecord &teiln) const
{
  return WorkDB.IsEditing() && (teiln.IsNew() || teiln.Id() == WorkDB.RowId());
}

QString TStammForm::NeuerClub() const
{
  return spClub->NeuerClub();
}

// --- opening and closing

void TStammForm::LinkDatabase()
{
  TBaseWorkForm::LinkDatabase();
  for (TDetailPanel *panel : Panels())
    panel->Daten = Daten();
}

void TStammForm::RestoreLayout()
{
  TBaseWorkForm::RestoreLayout();
  const TIniFile ini(FormIniDateiName);
  for (const auto &[field, section] : ListenMitLayout)
    Liste(field)->RestoreLayout(ini, section);
  for (TDetailPanel *panel : Panels()) {
    panel->ReadFromIni(FormIniDateiName);
    panel->SetOpened(true);
  }
}

void TStammForm::RestoreOrgLayout()
{
  TBaseWorkForm::RestoreOrgLayout();
  for (TDetailPanel *panel : Panels())
    panel->SetOpenedSize(panel->MinOpenedSize());
}

void TStammForm::CheckSliderSizes()
{
  TBaseWorkForm::CheckSliderSizes();
  for (TDetailPanel *panel : Panels())
    LimitSlider(panel, width());
}

void TStammForm::SaveLayout()
{
  TBaseWorkForm::SaveLayout();
  for (const TDetailPanel *panel : Panels())
    panel->WriteToIni(FormIniDateiName);
  TIniFile ini(FormIniDateiName);
  for (const auto &[field, section] : ListenMitLayout)
    Liste(field)->SaveLayout(ini, section);
  ini.Save();
}

void TStammForm::CloseDatabase()
{
  Creating = true; // nothing follows the tables any more
  TBaseWorkForm::CloseDatabase();
}

// --- following the user

void TStammForm::UpdateForm()
{
  TBaseWorkForm::UpdateForm();
  FocusedRowChanged();
}

void TStammForm::UpdateMenuExtra()
{
  for (TVNMenuItem *item : {miClubEdit, miClubAdressen}) {
    item->setChecked(!spClub->isHidden());
    item->setEnabled(spClub->isHidden() || !FGeaendert);
  }
  miMldDetails->setChecked(!spAdresse->isHidden());
  miMldDetails->setEnabled(spAdresse->isHidden() || !FGeaendert);
  spClub->btn_ClubClose->setEnabled(!FGeaendert);
  spAdresse->btn_AdresseClose->setEnabled(!FGeaendert);
}

void TStammForm::WorkGridFocusedViewChanged()
{
  const bool clubs = ActiveView() == tvClubDB;
  if (std::exchange(FLastView, ActiveView()) == tvWorkGridDB && !IsTeilnView()) {
    const QString key = clubs ? "ClubNr" : "KatNr";
    if (!ActiveTable()->Locate(key, WorkDB.Value(key)))
      ActiveView()->FocusRow(0);
  }
  spClub->SetSatz(clubs ? &ClClubDB : &WorkDB);
  spClub->hide();
  spAdresse->hide();
  spKatTyp->setVisible(IsKatView());
  mnpMldDetails->setVisible(IsTeilnView());
  mnpClubAdressen->setVisible(clubs);
  ReloadPanels();
  TBaseWorkForm::WorkGridFocusedViewChanged();
}

bool TStammForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  if (key.key() != Qt::Key_F12 || key.modifiers() || !miNaechster->isVisibleTo(mnWorkMenue))
    return TBaseWorkForm::tvWorkGridDBEditKeyDown(key);
  WillWeiter();
  miNaechster->click();
  return true;
}

// Escape in a slider does what it does in the grid, and leads back there.
void TStammForm::keyPressEvent(QKeyEvent *event)
{
  if (event->key() != Qt::Key_Escape)
    return TBaseWorkForm::keyPressEvent(event);
  FocusGrid();
  RunGuarded([this] { miCancelClick(); });
}

void TStammForm::TeilnChanged(const QString &field)
{
  if (field == "ClubNr")
    spClub->Reload();
}

void TStammForm::ShowSpalte(const QString &field)
{
  TGridColumn *spalte = FindSpalte(*ActiveView(), field);
  spalte->SetVisible(true);
  ActiveView()->FocusColumn(spalte);
}

// --- panels

QList<TDetailPanel *> TStammForm::Panels() const
{
  return {spClub, spAdresse, spKatTyp};
}

bool TStammForm::HasEingaben() const
{
  return TBaseWorkForm::HasEingaben() || std::ranges::any_of(Panels(), &TDetailPanel::IsGeaendert);
}

void TStammForm::ShowPanel(TDetailPanel *panel, bool show, const QString &field)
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

QString TStammForm::UnbekannterVerein() const
{
  const TGridCellEdit *zelle = tvWorkGridDB->CellEdit();
  const bool isVerein = IsTeilnView() && zelle && tvWorkGridDB->FocusedColumn() == Spalte("ClubNr");
  return isVerein && zelle->isModified() && !zelle->Input().Valid ? zelle->text().trimmed() : QString();
}

void TStammForm::BeginNeuerVerein()
{
  const QString name = UnbekannterVerein();
  if (name.isEmpty() && !CheckActiveInput())
    return;
  tvWorkGridDB->CancelCell();
  ClearFehler();
  WorkDB.Edit();
  ShowSpalte("ClubNr");
  TeilnChanged("ClubNr");
  spClub->BeginNeu(name);
}

void TStammForm::miClubEditClick()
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

void TStammForm::FocusNextPart()
{
  if (UnbekannterVerein().isEmpty())
    TBaseWorkForm::FocusNextPart();
  else
    miClubEditClick();
}

void TStammForm::ReloadPanels()
{
  for (TDetailPanel *panel : Panels())
    panel->Reload();
}

void TStammForm::FocusedRowChanged()
{
  for (TDetailPanel *panel : Panels())
    if (!panel->IsGeaendert())
      panel->Reload();
}

void TStammForm::PruefePanels()
{
  for (TDetailPanel *panel : Panels())
    for (const TFeldFehler &fehler : panel->Pruefen()) {
      panel->SetOpened(true);
      AddFeldFehler(fehler.Control, fehler.Text);
    }
  AbortOnFehler();
}

// --- the life of a record

int TStammForm::NeueClubNr()
{
  return GetNextClubNr(ClClubDB);
}

void TStammForm::DoBeforeInsert()
{
  const auto wieDerLetzte = [this](QStringList fields) {
    fields.removeIf([this](const QString &field) { return !ActiveTable()->HasField(field); });
    return ActiveTable()->RecordCount() > 0 ? GetWerte(*ActiveTable(), fields) : TDefaults();
  };
  if (IsTeilnView()) // a card that waits for its runner has no class or club for the next one
    FNeu = WorkDB.Int("KatNr") == ReserveKatNr ? wieDerLetzte({"Maennlich"})
                                               : wieDerLetzte({"KatNr", "TeamIdNr", "ClubNr", "Maennlich"});
  else if (IsKatView())
    FNeu = wieDerLetzte({"KatKurz", "KatLang", "Startgeld", "StartgeldEt", "Startgeld2", "Maennlich", "KatTyp1"}) +
           TDefaults{{"KatNr", GetNextKatNr(KlKatDB)}};
  else
    FNeu = {{"ClubNr", NeueClubNr()}};
}

void TStammForm::DoNewRecord()
{
  Daten()->InitRec(*ActiveTable());
  SetWerte(*ActiveTable(), FNeu);
  if (IsTeilnView())
    NewTeilnRecord();
  ReloadPanels();
}

void TStammForm::EingabePruefen()
{
  RunDBStep([this] {
    RefTeilnDB.Refresh(); // what the other computers have entered counts too
    if (IsTeilnView())
      return PruefeTeiln();
    PruefeStamm();
    PruefePanels();
  });
}

QString TStammForm::FremdesDaneben() const
{
  QString zeilen;
  for (const TDetailPanel *panel : Panels())
    zeilen += panel->FremdeWerte();
  return zeilen;
}

void TStammForm::PruefeStamm()
{
  if (IsKatView())
    PruefeKat(*Daten(), KlKatDB, *this);
  else
    PruefeClub(*Daten(), ClClubDB, *this);
}

// While the user thought about a question, another computer may have taken a number: so these checks come again.
void TStammForm::WriteWithPost()
{
  if (!IsTeilnView())
    PruefeUmnummerieren(*Daten(), *ActiveTable(), *this);
  PruefePanels();
  for (TDetailPanel *panel : Panels())
    panel->Write();
}

void TStammForm::WorkDBAfterPost(TTable &table)
{
  for (TTable *liste : {&Listen.Kat, &Listen.Club, &Listen.Team, &AdressDB}) // else new ones of others show as "???"
    if (liste->Active())
      liste->Refresh();
  ReloadPanels();
  TBaseWorkForm::WorkDBAfterPost(table);
}

void TStammForm::WorkDBAfterCancel(TTable &table)
{
  ReloadPanels();
  TBaseWorkForm::WorkDBAfterCancel(table);
}

void TStammForm::DoBeforeDelete()
{
  RunDBStep([this] {
    RefTeilnDB.Refresh();
    PruefeLoeschen();
  });
}

void TStammForm::PruefeLoeschen()
{
  if (IsKatView())
    PruefeKatLoeschen(*Daten(), KlKatDB, *this);
  else if (!IsTeilnView())
    PruefeClubLoeschen(*Daten(), ClClubDB, *this);
}

void TStammForm::WriteWithDelete()
{
  PruefeLoeschen(); // again, since it may have waited for another computer
  if (IsTeilnView())
    DeleteAdresse(*Daten(), WorkDB.Value("AdressIdNr"));
  else if (!IsKatView())
    for (const char *field : ClubAdressFelder)
      DeleteAdresse(*Daten(), ClClubDB.Value(field));
}

// --- what the checks say to the user

bool TStammForm::IsSichtbar(const QString &field) const
{
  const TGridColumn *spalte = FindSpalte(*ActiveView(), field);
  return spalte && spalte->Visible();
}

void TStammForm::MarkFeld(const QString &field, const MLText &text)
{
  TGridColumn *spalte = FindSpalte(*ActiveView(), field);
  spalte->SetVisible(true); // else the record would be refused for no reason that he can see
  AddSpaltenFehler(spalte, text);
}

void TStammForm::StopMitFehler(const MLText &text)
{
  FehlerDlgAbort(this, text);
}

void TStammForm::StopBeiFeld(const QString &field)
{
  ShowSpalte(field);
  Abort();
}

bool TStammForm::Frage(TVNMsgDlgTyp kind, const MLText &caption, const MLText &text)
{
  const int answer = ShowMessageDlg(this, kind, caption.isEmpty() ? windowTitle() : caption, text);
  if (answer == mrCancel && kind == TVNMsgDlgTyp::mdtFrageAbbruch)
    Abort();
  return answer == mrYes || answer == mrOk;
}
