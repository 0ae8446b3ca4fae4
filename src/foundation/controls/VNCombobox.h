#pragma once

#include "foundation/controls/VNInput.h"
#include "foundation/text/WKZeit.h"

#include <QComboBox>
#include <QElapsedTimer>
#include <QFontComboBox>
#include <optional>

// The drop-down list; its list is always as wide as its texts. With setEditable(true) the user may also type, and what
// he types stays as it is.
class TVNCombobox : public TVNInput<QComboBox>
{
  Q_OBJECT
public:
  explicit TVNCombobox(QWidget *parent = nullptr);
  void setEditable(bool editable);
  bool IsNull() const override { return currentText().isEmpty() && (isEditable() || currentIndex() < 0); }
  void showPopup() override;
  bool ClearsUnknown = false; // letters that begin no word of an item leave none chosen, in place of the last one

signals:
  void Changed();  // another item or text, also when code sets it
  void DropDown(); // the list is about to open: fill it here
  void CloseUp();  // the list has closed

protected:
  bool eventFilter(QObject *watched, QEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;
  void inputMethodEvent(QInputMethodEvent *event) override;
  void focusInEvent(QFocusEvent *event) override
  {
    FTyped.clear();
    TVNInput::focusInEvent(event);
  }

private:
  void Choose(int row); // as the user
  std::optional<int> TypedRow(const QKeyEvent &key, int current);
  int FindTyped(const QString &text, int current) const;

  QStringList FTyped; // letters of one search, from pause to pause
  QElapsedTimer FLastKey;
};

// A combo with fixed items, given as native texts.
class TVNChoiceCombo : public TVNCombobox
{
  Q_OBJECT
public:
  TVNChoiceCombo(QWidget *parent, const QList<MLText> &nativeTexts);
};

class TVNWKZeitFormatCombo : public TVNChoiceCombo
{
  Q_OBJECT
public:
  explicit TVNWKZeitFormatCombo(QWidget *parent = nullptr);
  TWKZeitFormat WKZeitFormat() const { return TWKZeitFormat(currentIndex()); } // SSMMSS at first
  void SetWKZeitFormat(TWKZeitFormat format) { setCurrentIndex(format); }
  // Clock times need a format with hours: switches a format without them to its twin and answers false.
  bool CheckAbsolutFormat();
};

class TVNWKZeitAbsCombo : public TVNChoiceCombo
{
  Q_OBJECT
public:
  explicit TVNWKZeitAbsCombo(QWidget *parent = nullptr);
  bool WKZeitAbs() const { return currentIndex() == 1; } // true at first
  void SetWKZeitAbs(bool absolut) { setCurrentIndex(absolut ? 1 : 0); }
};

class TVNNAmeLayoutCombo : public TVNChoiceCombo
{
  Q_OBJECT
public:
  explicit TVNNAmeLayoutCombo(QWidget *parent = nullptr);
  int NameLayout() const { return currentIndex(); }
  void SetNameLayout(int layout) { setCurrentIndex(layout); }
};

class TVNSortModeCombo : public TVNChoiceCombo
{
  Q_OBJECT
public:
  explicit TVNSortModeCombo(QWidget *parent = nullptr);
  bool SortByDisplay() const { return currentIndex() == 0; } // true at first
  void SetSortByDisplay(bool on) { setCurrentIndex(on ? 0 : 1); }
};

class TVNFontCombobox : public TVNInput<QFontComboBox>
{
  Q_OBJECT
public:
  explicit TVNFontCombobox(QWidget *parent = nullptr);
  bool IsNull() const override { return currentIndex() < 0; }

signals:
  void Changed();
};

// Sizes in points.
class TVNFontSizeCombobox : public TVNCombobox
{
  Q_OBJECT
public:
  explicit TVNFontSizeCombobox(QWidget *parent = nullptr);
  int FontSize() const { return currentText().toInt(); }
  void SetFontSize(int size); // a size that the list lacks is added
};
