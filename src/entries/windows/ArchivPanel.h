#pragma once
// The runners of the archive below the entries, with their search and their settings. The window that updates the
// archive has them too, with the clubs as a second view.

#include "eventdb/archive/ArchivDaten.h"
#include "foundation/controls/Build.h"
#include "foundation/controls/Choice.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNCustomEdit.h"
#include "foundation/controls/VNListbox.h"
#include "platform/grid/Grid.h"
#include "shell/forms/FormCore.h"
#include "shell/forms/GridLayouts.h"

class TArchivAnsicht;

class TArchivPanel : public TVNMenuPanel
{
  Q_OBJECT
public:
  explicit TArchivPanel(QWidget *parent);
  void BuildSettings(TBuild &box);
  void UseZuordnung(); // in place of the settings: runners and clubs are assigned to those of the event
  void ShowClubs(bool clubs);

  void Link(bool isNeeded = false); // to the archive last used; when it is needed, the user is told why it is not there
  bool IsDa() const { return FDaten != nullptr; }
  bool IsOffen() const { return ArTeilnDB.Active(); }
  QString Titel() const;
  const TArchivDaten &Daten() const { return *FDaten; }
  void Open();
  void Close() { FTables.Close(); }
  void Refresh() const;
  void UpdateMenu(bool canOpen);

  void SaveOrgLayout(const QString &iniName);
  void RestoreLayout();
  void SaveLayout() const;

  // --- the focused runner; the tables of his club and address are null when he has none
  bool HasTeiln() const { return IsOffen() && ArTeilnDB.RecordCount() > 0; }
  int LocateChip(const QVariant &chipNr); // answers how many have it; only a single one gets the focus
  const TTable &Teiln() const { return ArTeilnDB; }
  const TTable &FocusedClub() const { return tvArClubDB; } // of the view of clubs
  const TTable *Adresse();
  const TTable *Club();

  bool IsLeihchip(const QVariant &chipNr) const;
  int TakeClub(const QVariant &arClubNr); // its number in the event, where it is put when it is missing; -1 = failed

  TGridView *tvArchiv;
  TVNTextEdit *miArchivSuchen;
  TArchivAnsicht *Ansicht;
  TVNCheckbox *fld_MldAutoArchiv, *fld_MldQuickEnter, *fld_MldArchivChipNr, *fld_UseArchivClubNr;

signals:
  void TeilnChosen();
  void Hint(const QString &nativeText);

private:
  void BuildMenu(TBuild menu);
  void BuildGrid();
  void FollowFocus(TGridView *view);
  void OpenTables();
  void Suchen(bool fromStart);
  void Waehlen();
  void miInsertClubClick();
  bool GridKeyDown(const QKeyEvent &key);
  bool eventFilter(QObject *watched, QEvent *event) override;

  std::unique_ptr<TArchivDaten> FDaten;
  TTable ArTeilnDB, ArKatDB, ArClubDB, ArAdressDB, tvArClubDB;
  TFormTables FTables;
  TGridLayouts FLayouts;
  QString FIniName;
  bool FCanOpen = true;
  qint64 FOhneTreffer = 0; // the row that was marked when nobody began with the typed letters: he is not meant

  TGrid *ArchivGrid;
  TGridView *tvArClub = nullptr;
  TVNMenuBar *mnArchivMenue;
  TVNMenuItem *miOpenArchiv, *miInsertMld, *miInsertClub, *miArchivGridColumns;
  TVNSubMenu *smArchivGridColumns;
};
