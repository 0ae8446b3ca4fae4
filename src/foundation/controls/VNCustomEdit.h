#pragma once
// The base of all single-line edits. When the focus leaves it, its text is trimmed, checked, turned into the value and
// written anew from the value; a wrong text beeps, shows why and keeps the focus.
//
// A new kind of edit overrides the hooks: which characters may be typed, text to value and back.

#include "foundation/controls/VNInput.h"

#include <QLineEdit>
#include <QVariant>

class TVNCustomEdit : public TVNInput<QLineEdit>
{
  Q_OBJECT
public:
  explicit TVNCustomEdit(QWidget *parent = nullptr);

  void SetMaxLength(int length) { FMaxLength = length; } // 0 = any
  QVariant MinValue() const { return FMinValue; }
  QVariant MaxValue() const { return FMaxValue; }
  void SetMinValue(const QVariant &value) { FMinValue = value; }
  void SetMaxValue(const QVariant &value) { FMaxValue = value; }

  bool IsNull() const override;
  bool CheckInput() override;
  void ShowTextRight(); // brings the end of a long text into view

  // A button inside the edit, with the picture of that name; F4 or Alt+Down press the right one. Native hint. It can be
  // set again: another picture, or none to hide it.
  void SetLeftButton(const QString &picture, const MLText &hint = {});
  void SetRightButton(const QString &picture, const MLText &hint = {});

  // The edit that was left with a wrong text and is about to get the focus back.
  static TVNCustomEdit *Returning();

signals:
  void Changed(); // the text, also when code sets it; a window that fills its edits can block it
  void LeftButtonClick();
  void RightButtonClick();
  void Exited(); // the focus has left; not for an edit that was left empty

protected:
  virtual bool IsValidChar(QChar) { return true; } // may it be typed at the cursor
  virtual bool TextToValue() { return true; }      // false for a wrong text
  virtual void ClearValue() { FValue.clear(); }
  virtual void ValueToText() {}                          // tidies the text, keeps the value in its limits
  virtual QString DisplayText() const { return text(); } // what the edit shows while it has no focus

  QString TypedWith(const QString &typed) const; // the text as it will be once these characters are typed

  void keyPressEvent(QKeyEvent *event) override;
  void inputMethodEvent(QInputMethodEvent *event) override;
  void focusInEvent(QFocusEvent *event) override;
  void focusOutEvent(QFocusEvent *event) override;
  bool focusNextPrevChild(bool next) override;
  void paintEvent(QPaintEvent *event) override;

  QVariant FValue; // Null = empty

private:
  using QLineEdit::setMaxLength; // cuts a longer text without a word: use SetMaxLength

  bool Accepts(const QString &typed);
  QString FaultOfText(); // empty when the text is right
  void ShowFormatFehler(const QString &message);

  using TButtonSignal = void (TVNCustomEdit::*)();
  void SetButton(QAction *&button, ActionPosition position, const QString &picture, const MLText &hint,
                 TButtonSignal click);

  QAction *FLeftButton = nullptr, *FRightButton = nullptr; // owned by the edit
  int FMaxLength = 0;
  QVariant FMinValue = 0, FMaxValue = 0;
};

class TVNTextEdit : public TVNCustomEdit
{
  Q_OBJECT
public:
  using TVNCustomEdit::TVNCustomEdit;

protected:
  bool IsValidChar(QChar) override { return true; }
};
