#pragma once

#include "foundation/controls/VNCombobox.h"

class QStandardItem;

// A drop-down list in which several items can be ticked. Item 0 stands for all of them: it excludes the others.
//
//     fld_KatTyp->ClearCheckItems(); // only "Alle", ticked
//     for (const QString &name : names)
//       fld_KatTyp->AddCheckItem(name, false);
//     Connect(fld_KatTyp, &TVNCombobox::CloseUp, this, &TMyForm::FilterKategorien);
class TVNCheckCombobox : public TVNCombobox
{
  Q_OBJECT
public:
  explicit TVNCheckCombobox(QWidget *parent = nullptr);

  void ClearCheckItems();
  void AddCheckItem(const QString &text, bool checked) { AddCheckItemDetail(text, {}, checked); }
  void AddCheckItemDetail(const QString &text, const QString &detail, bool checked);
  bool IsChecked(int index) const;
  void SetChecked(int index, bool checked); // leaves the other items as they are
  void CheckAlleIfNone();                   // a list without any tick means all

  QString GetDisplayText() const; // the ticked items, joined by "; "
  // What the closed combo shows of each ticked item, when that is not its whole text.
  std::function<QString(const QString &text)> ShortText;

protected:
  void initStyleOption(QStyleOptionComboBox *option) const override;
  void keyPressEvent(QKeyEvent *event) override;
  void wheelEvent(QWheelEvent *event) override { event->ignore(); }
  bool eventFilter(QObject *watched, QEvent *event) override;

private:
  QStandardItem *Item(int index) const;
  QStringList CheckedTexts() const;
  void Toggle(int index);

  bool FIsPressed = false;
};
