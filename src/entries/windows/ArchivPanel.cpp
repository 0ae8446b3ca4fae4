#include "entries/windows/ArchivPanel.h"

#include "entries/ArchivMeldung.h"
#include "entries/WKCursor.h"
#include "entries/windows/ArchivAnsicht.h"
#include "entries/windows/MeldeSpalten.h"
#include "entries/windows/SettingBox.h"
#include "eventdb/archive/ArchivListe.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/ColumnChooser.h"

#include <QKeyEvent>
#include <QScopeGuard>
#include <QShortcut>

namespace {
constexpr int SearchWidth = 180;

bool IsEnter(const QKeyEvent &key)
{
  return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
}
} // namespace

// --- controls

TArchivPanel::TArchivPanel(QWidget *parent)
    : TVNMenuPanel(parent)
{
  FTables.Add(ArKatDB, "ArKat");
  FTables.Add(ArClubDB, "ArClub");
  FTables.Add(ArAdressDB, "ArAdress");
  FTables.Add(ArTeilnDB, "ArTeiln");
  setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  TBuild page(this);
  BuildMenu(page.Tight().Panel(VN(mnArchivMenue)));
  mnArchivMenue->findChild<QShortcut *>()->setEnabled(false); // F10 is for the window's own bar, F6 leads here
  page.Add(VN(ArchivGrid));
  BuildGrid();
}

void TArchivPanel::BuildMenu(TBuild menu)
{
  menu.Item(VN(miOpenArchiv), "Oeffnen", "Archiv oeffnen", "", [this] {
    Open();
    miArchivSuchen->setFocus();
  });
  menu.Add(VN(miArchivSuchen), "", "Schnellsuche im Archiv", [this] { Suchen(true); });
  miArchivSuchen->setPlaceholderText("Suchen");
  miArchivSuchen->SetLeftButton("Suchen", "Weiter suchen");
  miArchivSuchen->setFixedWidth(SearchWidth);
  miArchivSuchen->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
  miArchivSuchen->installEventFilter(this);
  Connect(miArchivSuchen, &TVNTextEdit::LeftButtonClick, this, [this] { Suchen(false); });
  menu.Item(VN(miInsertMld), "Teilnehmer", "Teilnehmer in die Meldung uebernehmen", "key_Enter",
            &TArchivPanel::Waehlen);
  menu.Item(VN(miInsertClub), "Verein", "Neuen Verein aus dem Archiv einfuegen", "", &TArchivPanel::miInsertClubClick);
  menu.Separator();
  auto *chooser = new TColumnChooser(menu.SubMenu(VN(miArchivGridColumns), VN(smArchivGridColumns), "Spalten",
                                                  "dx_Click here to show/hide/move columns")
                                         .Panel("gb_ArchivGridColumns", "Spalten")
                                         .Add<TVNAdvancedListbox>("fld_ArchivGridColumns")); // owned by the list
  Connect(miArchivGridColumns, &QAbstractButton::clicked, this,
          [this, chooser] { chooser->Fill(ArchivGrid->ActiveView()); });
  menu.Item("miOptimizeArchivGrid", "Optimieren", "Spaltenbreiten optimieren", "", [this] {
    const TWaitCursor waiting;
    ArchivGrid->ActiveView()->FitColumns();
  });
  menu.Item("miRestoreArchivGrid", "Zuruecksetzen", "Tabellen-Layout zuruecksetzen", "", [this] {
    FLayouts.RestoreOrg(*ArchivGrid->ActiveView(), FIniName);
    if (IsOffen())
      SetArchivTeilnSortIndex(*tvArchiv);
  });
}

void TArchivPanel::BuildGrid()
{
  tvArchiv = ArchivGrid->AddView("tvArchiv");
  tvArchiv->AddColumns(ArchivSpalten());
  tvArchiv->SetReadOnly(true);
  tvArchiv->SetTable(&ArTeilnDB);
  tvArchiv->Column("Name")->SortPartner = tvArchiv->Column("Vorname");
  tvArchiv->Column("ClubNr")->OnGetText = [this](const TGridRecord &teiln) {
    return GetClubStr(teiln.Value("ClubNr"), ArClubDB, false);
  };
  tvArchiv->Column("KatNr")->OnGetText = [this](const TGridRecord &teiln) {
    return GetKatKurzStr(teiln.Value("KatNr"), ArKatDB);
  };
  tvArchiv->Column("AdressIdNr")->OnGetText = [this](const TGridRecord &teiln) {
    return GetAdressStr(teiln.Value("AdressIdNr"), ArAdressDB, false);
  };
  tvArchiv->OnKeyDown = [this](const QKeyEvent &key) { return GridKeyDown(key); };
  FollowFocus(tvArchiv);
  Ansicht = new TArchivAnsicht(*tvArchiv, ArKatDB, ArClubDB);
  Connect(Ansicht, &TArchivAnsicht::ModusChanged, this, [this] {
    emit Hint(MLText("Schalte Archiv-Modus um..."));
    const auto done = qScopeGuard([this] { emit Hint({}); });
    Close();
    OpenTables();
  });
}

void TArchivPanel::FollowFocus(TGridView *view)
{
  Connect(view, &TGridView::CellDoubleClicked, this, [this] { emit TeilnChosen(); });
  Connect(view, &TGridView::FocusedRowChanged, this, [this, view] {
    if (view->RowId(view->FocusedRow()) != FOhneTreffer)
      FOhneTreffer = 0;
  });
}

void TArchivPanel::BuildSettings(TBuild &box)
{
  Ansicht->BuildSettings(box);
  LinkSetting(box.Add(VN(fld_MldAutoArchiv), "Automatisch oeffnen"), AppCfg->MldAutoArchiv);
  LinkSetting(box.Add(VN(fld_MldQuickEnter), "Quick Modus"), AppCfg->MldQuickEnter);
  LinkSetting(box.Add(VN(fld_MldArchivChipNr), "Teilnehmer mit Chipnr suchen"), AppCfg->MldArchivChipNr);
  LinkSetting(box.Add(VN(fld_UseArchivClubNr), "Club-Nr. vom Archiv"), AppCfg->UseArchivClubNr);
  AddSortMode(box, "fld_SortModeArchiv", *tvArchiv);
}

void TArchivPanel::UseZuordnung()
{
  FTables.Add(tvArClubDB, "Club");
  tvArClub = ArchivGrid->AddView("tvArClub");
  tvArClub->AddColumns({{"ClubNr", "Nr", 60},
                        {"Ort", "Ort", 200, {}, coKeep, 1},
                        {"Abk", "Abk", 90, {}, coNone, 2},
                        {"Nat", "Nat", 50},
                        {"ClubOrt", "Club_Location", 140},
                        {"Region", "Region", 120}});
  tvArClub->SetReadOnly(true);
  tvArClub->SetTable(&tvArClubDB);
  tvArClub->SetNoDataText("Keine Vereine gefunden");
  tvArClub->Column("Ort")->SortPartner = tvArClub->Column("Abk");
  tvArClub->OnKeyDown = [this](const QKeyEvent &key) { return GridKeyDown(key); };
  FollowFocus(tvArClub);
  for (const char *field : {"Rang", "RangPunkte", "MietChip", "Num1", "Num2", "Num3", "Text1", "Text2", "Text3"})
    tvArchiv->Column(field)->SetVisible(false);
  for (QWidget *item : {miOpenArchiv, miInsertClub})
    item->hide();
  miInsertMld->setText("Zuordnen");
  TBuild(mnArchivMenue).Item("miRefreshArchiv", "Aktualisieren", "", "", [this] { Refresh(); });
  TBuild unsichtbar(this);
  Ansicht->BuildSettings(unsichtbar); // the mode follows the number of runners
  Ansicht->fld_ArchivQuickLoad->hide();
}

void TArchivPanel::ShowClubs(bool clubs)
{
  ArchivGrid->SetActiveView(clubs ? tvArClub : tvArchiv);
  FOhneTreffer = 0;
  miInsertMld->setToolTip(MLTranslate(clubs ? "Diesen Verein oben zuordnen" : "Diesen Teilnehmer oben zuordnen"));
}

void TArchivPanel::UpdateMenu(bool canOpen)
{
  FCanOpen = canOpen;
  miOpenArchiv->setEnabled(IsDa() && !IsOffen() && canOpen);
  for (QWidget *control :
       std::initializer_list<QWidget *>{miInsertMld, miInsertClub, miArchivSuchen, miArchivGridColumns})
    control->setEnabled(IsOffen());
}

void TArchivPanel::SaveOrgLayout(const QString &iniName)
{
  FIniName = iniName;
  FLayouts.SaveOrg(*ArchivGrid, FIniName);
}

void TArchivPanel::RestoreLayout()
{
  FLayouts.Restore(*ArchivGrid, FIniName, *this);
}

void TArchivPanel::SaveLayout() const
{
  FLayouts.Save(*ArchivGrid, FIniName, *this);
}

// --- opening

void TArchivPanel::Link(bool isNeeded)
{
  FDaten = OpenLastArchiv(isNeeded);
  if (IsDa())
    FTables.Link(FDaten.get(), 1);
  mnArchivMenue->setVisible(IsDa());
  tvArchiv->SetNoDataText(IsDa() ? "Bitte oeffnen Sie das Archiv mit dem Schalter links oben!"
                                 : "Keine Teilnehmer gefunden");
}

QString TArchivPanel::Titel() const
{
  if (!IsDa())
    return "- " + MLTranslate("Kein Archiv ausgewaehlt") + " -";
  return FDaten->Bez + "  " + VarToDateStr(FDaten->NzDatum) + "  <" + FDaten->aktWKVerz + ">";
}

void TArchivPanel::Open()
{
  if (!IsDa())
    return;
  OpenTables();
  Ansicht->Empfehlen();
}

void TArchivPanel::OpenTables()
{
  const TWaitCursor waiting;
  const auto update = qScopeGuard([this] { UpdateMenu(FCanOpen); });
  auto failed = qScopeGuard([this] { Close(); });
  Ansicht->BeforeOpen();
  FTables.Open();
  Ansicht->AfterOpen();
  tvArchiv->SetNoDataText("Keine Teilnehmer gefunden");
  failed.dismiss();
}

void TArchivPanel::Refresh() const
{
  if (IsOffen())
    FTables.Refresh();
}

// --- searching

void TArchivPanel::Suchen(bool fromStart)
{
  if (!IsOffen())
    return;
  const TGridView *view = ArchivGrid->ActiveView();
  const bool gefunden = view == tvArchiv ? Ansicht->Suchen(miArchivSuchen->text(), fromStart)
                                         : tvArClub->Search(miArchivSuchen->text(), fromStart);
  if (!gefunden)
    Beep();
  if (gefunden || fromStart)
    FOhneTreffer = gefunden ? 0 : view->RowId(view->FocusedRow());
}

void TArchivPanel::Waehlen()
{
  FOhneTreffer != 0 ? Beep() : emit TeilnChosen();
}

bool TArchivPanel::eventFilter(QObject *watched, QEvent *event)
{
  if (watched != miArchivSuchen || event->type() != QEvent::KeyPress)
    return false;
  const auto &key = *static_cast<QKeyEvent *>(event);
  if (IsEnter(key))
    Waehlen();
  else if (QList<int>{Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown}.contains(key.key()))
    ArchivGrid->setFocus();
  else
    return false;
  return true;
}

// Who types in the list is searching for the next runner.
bool TArchivPanel::GridKeyDown(const QKeyEvent &key)
{
  if (IsEnter(key))
    Waehlen();
  else if (IsTypedText(key) && IsOffen()) {
    miArchivSuchen->setFocus();
    miArchivSuchen->setText(key.text());
  } else
    return false;
  return true;
}

int TArchivPanel::LocateChip(const QVariant &chipNr)
{
  const int besitzer = TWKCursor(*FDaten, "Teiln", {{GetArchivChipFeld(), "=", chipNr}}).RecordCount();
  if (besitzer == 1)
    ArTeilnDB.Locate(GetArchivChipFeld(), chipNr);
  return besitzer;
}

bool TArchivPanel::IsLeihchip(const QVariant &chipNr) const
{
  return IsOffen() && !chipNr.isNull() &&
         !TWKCursor(*FDaten, "Teiln", {{GetArchivChipFeld(), "=", chipNr}, {"MietChip", "=", true}}).IsEmpty();
}

// --- clubs and addresses

const TTable *TArchivPanel::Adresse()
{
  return ArAdressDB.Locate("IdNr", ArTeilnDB.Value("AdressIdNr")) ? &ArAdressDB : nullptr;
}

const TTable *TArchivPanel::Club()
{
  return ArClubDB.Locate("ClubNr", ArTeilnDB.Value("ClubNr")) ? &ArClubDB : nullptr;
}

int TArchivPanel::TakeClub(const QVariant &arClubNr)
{
  if (!IsOffen() || !ArClubDB.Locate("ClubNr", arClubNr))
    return -1;
  const int clubNr = FindArchivClub(ArClubDB);
  return clubNr >= 0 ? clubNr : InsertArchivClub(ArClubDB, ArAdressDB, fld_UseArchivClubNr->isChecked(), true);
}

void TArchivPanel::miInsertClubClick()
{
  if (!Club())
    return Beep();
  const bool useNr = fld_UseArchivClubNr->isChecked();
  const int clubNr = FindArchivClub(ArClubDB);
  if (clubNr < 0)
    InsertArchivClub(ArClubDB, ArAdressDB, useNr, false);
  else if (useNr && clubNr != ArClubDB.Int("ClubNr"))
    MeldungDlg(this, "Verein bereits im Wettkampf eingetragen",
               "Die vorhandene Club-Nr. unterscheidet sich vom Archiv.\\\\nDiese wird verwendet.");
  else
    FehlerDlg(this, "Verein bereits im Wettkampf eingetragen");
}
