#pragma once
// The base of the windows that plan and draw starts: the grid of start boxes, at its right a list to choose from, and
// below them a panel with the values of the start in use. What is typed there belongs to no record of a grid: until the
// user stores it by Enter or takes it back by Escape, he can go nowhere else.

#include "shell/forms/BaseWorkForm.h"
#include "startlists/windows/BoxGrid.h"

class TStartboxForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;
  bool eventFilter(QObject *watched, QEvent *event) override;

protected:
  // --- for BuildViews
  void BuildBoxen(const MLText &noDataText, const MLText &caption = {});
  TGridView *BuildListe(const QString &viewName, const MLText &caption, const MLText &noDataText);
  TBuild BuildPanel(const char *name, const MLText &caption); // a click on it leads to its first field
  static TVNTextEdit *NurLesen(TVNTextEdit *field, int width);
  void BuildKnoepfe(TBuild &row); // to store and to take back
  // Through the starts of one cell; with the name of what the panel shows: btn_PrevKat.
  void BuildPfeile(TBuild &row, const QString &name, const MLText &vorher, const MLText &naechste);
  template <class TField> void Watch(TField *field) // the user changes it; the first one gets the focus
  {
    FFelder += field;
    field->installEventFilter(this);
    Connect(field, &TField::Changed, this, &TStartboxForm::PanelChanged);
  }

  // --- what the window shows
  virtual void ShowBoxen() = 0;       // reads everything anew, also the list
  virtual void LoadPanel(int nr) = 0; // 0 = nothing is in use
  virtual void StorePanel() = 0;      // after the check; an error leaves everything as it is
  virtual int NrInListe() const = 0;  // of the focused row, 0 = none

  int Nr() const { return FNr; } // of the start in the panel
  void ShowInPanel(int nr);
  void SelectInZelle(int index);
  virtual void SelectNr(int nr); // in the focused cell or in the list; else the first one of the cell
  virtual void ListeGewaehlt(bool /*zeileChanged*/) { ShowInPanel(NrInListe()); } // else it only got the focus
  void RefreshBoxen(int nr);                           // shows everything anew, and this start in the panel
  void LoadQuietly(const std::function<void()> &load); // what code sets is no change

  // By course: vacant places are entries, and everybody needs a course.
  void CheckVakantplaetze();
  void CheckBahnZuordnung();

  void UpdateForm() override;
  void UpdateWKZeitSpalte() override;
  void DoPost() override;
  void DoCancel() override;
  bool CheckGeaendert() override;
  void UpdateMenuExtra() override;
  void RestoreLayout() override;
  void SaveLayout() override;
  bool tvWorkGridDBEditKeyDown(const QKeyEvent &key) override;

  TBoxGrid *Boxen = nullptr;
  TVNSlidePanel *spListe = nullptr;
  TGridView *Liste = nullptr;
  TVNButton *btn_Post, *btn_Cancel, *FVorher, *FNaechste;
  bool IsDragging = false; // the focus then shows where the start would go

private:
  void FocusPanel();
  void PanelChanged();
  void ZelleChanged();
  void ListeChanged();

  TVNGroupbox *FPanel = nullptr;
  QList<QWidget *> FFelder;
  int FNr = 0, FIndex = 0;
  std::pair<int, int> FOrt; // box and time of the cell in the panel
  bool FLoading = false;
};
