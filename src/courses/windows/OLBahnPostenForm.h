#pragma once
// The controls of one course in their order: on the left the course, on the right all controls of the net. OK writes
// the caller's list and sends TFormMsg::CourseChanged to the owner.

#include "foundation/controls/VNNumberEdits.h"
#include "platform/grid/Grid.h"
#include "shell/forms/BaseDlgForm.h"

class TOLBahnPostenForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TOLBahnPostenForm(QWidget *owner, int etappe, QList<int> &postenListe, const TTable &bahn);

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoAfterShow() override;
  void DoOK() override;
  bool eventFilter(QObject *control, QEvent *event) override;

private:
  TGridView *AddList(TGrid *grid, const QString &name, const TGridColumns &columns);
  void ConnectKeys();
  void ConnectDragging();
  void DrawBahnCell(TGridCellLook &cell) const;
  void CountHint();

  void NumerierePosten(int focusRow); // shows the course anew
  bool HasRoom() const;               // else it beeps
  void AddPosten(int codeNr);
  void AddFocusedPosten();
  void AddTypedPosten();
  void RemovePosten();
  void DropOnBahn(TGridView *source, int row);
  void SetAmEnde(bool amEnde);
  int Count() const { return static_cast<int>(FPosten.size()); }

  QList<int> &PostenListe;
  const TTable &BAhnenDB; // stands on the course
  TTable PosbesDB;
  QList<int> FPosten;
  bool FAmEnde = false; // the course stands behind its last row, where controls are appended
  int DragZeiger = -1;  // the row before which a drop would insert; Count() appends
  int HIntCnt = 1;

  TVNHeaderPanel *fld_BahnBez;
  TGrid *fld_Bahn, *fld_Alle;
  TGridView *tvBahn, *tvAlle;
  TVNIntegerEdit *fld_CodeNr;
};
