#pragma once
// The edit that opens in a cell, and in the filter row. What it accepts and shows is the editor's; where it goes after
// a key is the view's.

#include "platform/grid/GridEditor.h"

#include <QLineEdit>

class QToolButton;

class TGridCellEdit : public QLineEdit
{
  Q_OBJECT

public:
  TGridCellEdit(TGridEditor &editor, const QVariant &value, QWidget *parent);
  ~TGridCellEdit() override;

  TGridEditor &Editor() const { return FEditor; }
  QVariant OldValue() const { return FValue; }
  void SetValue(const QVariant &value);                 // the stored value, shown anew; what is typed replaces it
  TGridInput Input() const;                             // the value of the text as it is now
  void Type(const QString &text);                       // as if typed over the whole text
  void KeepMarked(const std::function<void()> &change); // the caret and what the user has marked

  void Dismiss(QWidget *next); // closes the edit, also while it handles a key, and gives its focus on

  void DropDown();
  void CloseDropDown();
  bool IsDroppedDown() const;

  // Takes the text over, as leaving the cell would; false when it is refused.
  bool CheckInput();

  std::function<bool(QKeyEvent &key)> OnKey; // the view's keys; true = done
  std::function<void()> OnStore;             // an exception refuses the text
  std::function<void()> OnLeave;             // the focus went to another control

signals:
  void Changed();   // by the user
  void Picked();    // from the list
  void TakenBack(); // what was chosen there before anything was typed

protected:
  bool event(QEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;
  void inputMethodEvent(QInputMethodEvent *event) override;
  void focusInEvent(QFocusEvent *event) override;
  void focusOutEvent(QFocusEvent *event) override;
  void mousePressEvent(QMouseEvent *event) override;
  void mouseDoubleClickEvent(QMouseEvent *event) override;
  void mouseMoveEvent(QMouseEvent *event) override;
  void mouseReleaseEvent(QMouseEvent *event) override;
  void resizeEvent(QResizeEvent *event) override;

private:
  bool IsAllMarked() const;
  void InsertText(const QString &text);
  void CompletePrefix();
  bool ShowChosen();
  void TakePicked();
  void Choose(int step);
  void TakeBackChosen();
  void PressButton();
  bool HandleListKey(QKeyEvent &key);

  TGridEditor &FEditor;
  QVariant FValue;
  QToolButton *FButton = nullptr;
  std::unique_ptr<TGridDropDown> FDropDown;
  std::optional<QVariant> FPicked; // a picked value whose text may stand for several
  bool FChoosing = false;          // with the arrow keys, in the open list
  std::optional<QString> FTyped;   // before that; none = the stored value was shown
  bool FMarksAll = false;          // this click, which came to the cell; the next one sets the caret
  bool FWasPressed = false;        // by the mouse, since it is open
};
