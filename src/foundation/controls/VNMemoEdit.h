/*
 * The text lives in the Qt document alone, so Text, SetText and IsNull ask it directly and cannot
 * disagree.
 */
#pragma once

#include "foundation/controls/VNInput.h"

#include <QPlainTextEdit>

// A text of several lines.
class TVNMemoEdit : public TVNInput<QPlainTextEdit>
{
  Q_OBJECT
public:
  explicit TVNMemoEdit(QWidget *parent = nullptr);
  // Checked in keyPressEvent only; SetText does not shorten a longer text.
  void SetMaxLength(int length) { FMaxLength = length; } // 0 = any
  QString Text() const { return toPlainText(); }
  void SetText(const QString &text) { setPlainText(text); }
  bool IsNull() const override { return document()->isEmpty(); }
  QSize sizeHint() const override { return {150, 60}; }

signals:
  void Changed();

protected:
  void keyPressEvent(QKeyEvent *event) override;

private:
  int FMaxLength = 0;
};
