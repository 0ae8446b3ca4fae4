#pragma once
// The base of every data-editing window: one or more tables of the open event in a grid, where the user inserts,
// changes, deletes and searches records. A window is its tables, its views as data, and its checks:
//
//     class TClubForm : public TBaseWorkForm
//     {
//       void BuildViews() override
//       {
//         setWindowTitle("Vereine");
//         HelpContext = 2090;
//         UseTable(ClubDB, "Club");
//         tvClubDB = AddView({.Name = "tvClubDB", .Table = &ClubDB, .Columns = {{"ClubNr", "Nr", 60, {}, coKeep, 1},
//                                                                               {"Ort", "", 200}}});
//       }
//       void DoNewRecord() override { ... }    // defaults of a new record
//       void EingabePruefen() override { CheckSpalteEingabe(tvClubDB->Column("Ort")); }
//     };
//
// A changed record is stored by Enter or "Speichern" and restored by Escape; until then the user cannot leave it, nor
// close the window. After a new record the next one begins at once. Ctrl+Tab shows the next view, F6 goes from the
// grid through the sliders and back.
//
// The hooks in their order: BuildCommands, BuildSettings, BuildViews, DoBeforeInit, ReadSettings, InitStatusLine,
// TranslateTexts, DoBeforeLinkDatabase, LinkDatabase, OpenDatabase, DoAfterCreate; shown: RestoreLayout,
// ArrangeControls, DoAfterShow, DoAfterVisible; closed: DoCloseQuery, DoBeforeClose, SaveLayout, WriteSettings,
// CloseDatabase; gone: DoDestroy.

#include "platform/tables/Table.h"
#include "shell/forms/WorkGridForm.h"

// A view of the window, as data. With several of them tabs appear.
struct TWorkView {
  QString Name;            // of the object, for example "tvClubDB"
  MLText Caption;          // of its tab
  TTable *Table = nullptr; // null = the window fills the rows
  TGridColumns Columns;
  MLText NoDataText; // shown when there are no records
  MLText DeleteConfirm = "Datensatz wirklich loeschen?";
  int HelpContext = 0;         // 0 = that of the window
  bool UseAutoIncIdNr = false; // the key of a new record gets the next free number when it is stored
};

class TBaseWorkForm : public TWorkGridForm
{
  Q_OBJECT
public:
  explicit TBaseWorkForm(QWidget *owner);
  ~TBaseWorkForm() override;
  void Init();                      // called by CreateForm
  virtual bool HasEingaben() const; // of the user, that are not stored yet

protected:
  virtual void BuildViews() = 0; // the tables and views, and whatever other controls the window has
  TGridView *AddView(const TWorkView &view);
  void LinkDatabase() override;
  void RestoreLayout() override;
  void DoCloseQuery(bool &canClose) override;

  // --- editing, always in the active view
  TTable *ActiveTable() const { return ActiveView()->Table(); }
  virtual void DoPost();
  virtual void DoDelete();
  virtual void DoInsert();
  virtual void DoCancel();
  virtual void EingabePruefen() {} // marks what is wrong by CheckSpalteEingabe, AddSpaltenFehler, AddFeldFehler
  virtual void AfterPruefen();     // after the check, also when it failed
  virtual void DoBeforeInsert() {}
  virtual void DoNewRecord() {}
  virtual void DoBeforeDelete() {} // after the question; an abort keeps the record
  // What another computer has stored meanwhile, a line for each value, is overwritten only knowingly.
  void FrageUeberschreiben(const QString &fremd);
  // What the user would overwrite beside the grid: a line for each value that another computer has stored meanwhile.
  virtual QString FremdesDaneben() const { return {}; }
  // What other records need when this one is stored or deleted. It happens with it or not at all, after all questions,
  // in one batch: nothing may be asked or shown here, but a mark refuses the record. A new one has its number.
  virtual void WriteWithPost() {}
  virtual void WriteWithDelete() {}
  virtual void UpdateForm();     // reads everything again
  void OpenReport(int reportId); // of the window's own; UseAufruferEtappe gives it this window's stage

  // The tables' events.
  virtual void WorkDBBeforeEdit(TTable &) {}
  virtual void WorkDBAfterPost(TTable &table);
  virtual void WorkDBAfterCancel(TTable &table);
  virtual void WorkDBAfterDelete(TTable &) {}

  // --- the changed state
  virtual void SetGeaendert(bool geaendert);
  virtual bool CheckGeaendert(); // false when something is not stored yet; then the user sees it at its cell
  void UpdateMenu() override;
  virtual void UpdateMenuExtra() {}
  virtual bool WorkTabsCanChangePage() { return true; }
  virtual void UpdateWorkTabs(); // one record is changed at a time: the other views wait
  void FocusGrid() override;
  virtual void FocusNextPart(); // F6: the panels beside the grid

  // --- faults in cells of the record in use
  void CheckSpalteEingabe(TGridColumn *column); // marks an empty cell with "Eingabe fehlt"
  void AddSpaltenFehler(TGridColumn *column, const MLText &text);
  void ClearFehler();
  void AbortOnFehler();

  void miRefreshClick();
  void miPostClick();
  void miCancelClick();
  void WillWeiter(); // aborts when something is not stored yet; what he types next is not meant for this record
  virtual bool tvWorkGridDBEditKeyDown(const QKeyEvent &key); // true = done
  virtual void WorkGridFocusedViewChanged();

  bool FGeaendert = false;     // the record is being changed or inserted
  bool WasInsert = false;      // the last post stored a new record
  bool PostPressed = false;    // the user asked for the post that runs
  bool UseAutoIncIdNr = false; // for all tables of the window; a view can ask for it alone
  QString txDeleteConfirm;     // the question of the active view, translated
  int GridFehlerAnz = 0;

  TTable WorkDB; // the main table
  TGridView *tvWorkGridDB = nullptr;

private:
  class TWorkSource;
  class TGreyClicks;

  void ConnectMenu();
  void ConnectTable(TTable &table);
  void WorkDBBeforePost(TTable &table);
  void WorkDBBeforeDelete(TTable &table);
  void WorkDBBeforeInsert(TTable &table);
  void WorkDBNewRecord(TTable &table);
  void WorkSrcStateChange(TTable &table);
  void WorkSrcUpdateData();
  bool GiltAnderemSatz(const QKeyEvent &key);
  QVariantList GeseheneWerte(const TTable &table) const;
  void AskForDeleting(TTable &table);
  QString FremdeWerte(const TTable &table, const QVariantList &gesehen) const;
  void CheckFremdeAenderung(TTable &table);
  void PruefeNullzeit();
  void PruefeDaneben();
  void PruefeGewaehltes();
  void ShowTab();
  void StepTab(int step);

  bool FWillWeiter = false; // to another record, which was refused; what he types is meant for that one
  QList<TWorkView> FViews;
  std::vector<std::unique_ptr<TWorkSource>> FSources;
  TGridColumn *FirstFehlerSpalte = nullptr;
  QVariantList FGesehen;   // the record in edit as the user knows it to be stored
  QString FGesehenDaneben; // what he has been asked about
  int FOrgHelpContext = 0;
};
