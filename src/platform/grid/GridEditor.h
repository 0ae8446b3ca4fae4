#pragma once
// What the cells of a column hold: how a value is shown, and how a typed text becomes a value. One class per kind of
// cell; a column gets its own object through one of the short functions at the end:
//
//     {"ClubNr", "Nr", 60, GridInteger(7)},
//     {"KatNr", "Kategorie", 90, GridLookup(&KatDB, "KatNr", "KatKurz")},

#include <QIcon>
#include <QString>
#include <QVariant>
#include <functional>
#include <memory>
#include <optional>

// A native text: whoever takes one translates it before it is shown. A QString is shown as it is.
using MLText = QString;

// What came of a typed text. A refused text keeps the user in the cell; its error is shown there, an empty one only
// beeps.
struct TGridInput {
  bool Valid = true;
  QVariant Value;
  QString Error;
};

// The list below a cell.
class TGridDropDown
{
public:
  virtual ~TGridDropDown() = default;
  virtual QWidget *Widget() = 0;
  virtual void Select(const QVariant &value) = 0;
  virtual bool SelectPrefix(const QString &) { return false; } // the entry that is so, or begins so
  virtual void MoveBy(int entries) = 0;
  virtual std::optional<QVariant> Selected() const = 0;
  virtual QSize Size(int cellWidth) const = 0;
  std::function<void()> OnPicked; // an entry was clicked
};

enum class TGridButton { None, DropDown, Dots };

class TGridEditor
{
public:
  virtual ~TGridEditor() = default;

  // --- showing; an invalid value is Null
  virtual QString DisplayText(const QVariant &value) const;
  virtual QIcon Picture(const QVariant &) const { return {}; }
  virtual Qt::Alignment Alignment() const { return Qt::AlignLeft; }
  virtual bool SortsByText() const { return false; } // the order is that of the texts, not of the values

  // --- editing
  virtual QString EditText(const QVariant &value) const { return DisplayText(value); }
  // May the character be typed at the caret? The text comes without its selected part.
  virtual bool IsValidChar(const QString &text, int caret, QChar character) const;
  virtual TGridInput TextToValue(const QString &text) const;
  // What was typed over a stored value. The text that stood there keeps that one, with what the text does not tell:
  // which of two teams of the same name, or the hundredths of a time.
  virtual TGridInput TextOver(const QVariant &stored, const QString &text) const;
  virtual TGridButton Button() const { return TGridButton::None; }
  virtual std::unique_ptr<TGridDropDown> CreateDropDown() { return nullptr; }
  virtual bool CompletesText() const { return false; } // typing opens the list and takes its entries
  virtual bool IsCheckBox() const { return false; }

  // The editor for values that this column is filtered by.
  virtual std::unique_ptr<TGridEditor> FilterEditor() const = 0;

  int MaxLength = 0; // 0 = as long as the field allows
  bool ReadOnly = false;
  bool BeepOnError = true;
  bool RestoreOnError = false;                       // a wrong text gives way to the old value instead of being refused
  bool PostAtOnce = false;                           // a chosen value posts the record
  std::function<void(TGridInput &input)> OnValidate; // the window's own check of a valid value
  std::function<void()> OnButtonClick;               // for the button with the dots
};

// Texts. Blanks around them are typing errors that nobody sees: they would make a second "Lund" of the first.
class TGridTextEditor : public TGridEditor
{
public:
  TGridInput TextToValue(const QString &text) const override { return TGridEditor::TextToValue(text.trimmed()); }
  std::unique_ptr<TGridEditor> FilterEditor() const override;
  TGridButton Button() const override { return OnButtonClick ? TGridButton::Dots : TGridButton::None; }
};

// Whole numbers of 32 bits.
class TGridIntegerEditor : public TGridEditor
{
public:
  TGridIntegerEditor() { BeepOnError = false; } // it tells the error in the cell
  QString DisplayText(const QVariant &value) const override;
  QString EditText(const QVariant &value) const override;
  Qt::Alignment Alignment() const override { return Qt::AlignRight; }
  bool IsValidChar(const QString &text, int caret, QChar character) const override;
  TGridInput TextToValue(const QString &text) const override;
  std::unique_ptr<TGridEditor> FilterEditor() const override;

  bool Nullable = true; // an emptied cell is Null, else 0
  QString NullString;   // shown for Null, and read as Null
  bool NegativErlaubt = false;
  int MinValue = 0, MaxValue = 0; // equal = no bounds
};

// Numbers with decimals, amounts of money among them.
class TGridFloatEditor : public TGridEditor
{
public:
  QString DisplayText(const QVariant &value) const override;
  QString EditText(const QVariant &value) const override;
  Qt::Alignment Alignment() const override { return Qt::AlignRight; }
  bool IsValidChar(const QString &text, int caret, QChar character) const override;
  TGridInput TextToValue(const QString &text) const override;
  std::unique_ptr<TGridEditor> FilterEditor() const override;

  static constexpr int AsNeeded = -1;
  int Decimals = 2;
  bool Thousands = true; // 1.234,50 when shown
  bool NegativErlaubt = true;

private:
  QString ToText(const QVariant &value, bool thousands) const;
};

class TGridCheckEditor : public TGridEditor
{
public:
  QString DisplayText(const QVariant &value) const override;
  Qt::Alignment Alignment() const override { return Qt::AlignHCenter; }
  bool IsCheckBox() const override { return true; }
  TGridInput TextToValue(const QString &text) const override;
  std::unique_ptr<TGridEditor> FilterEditor() const override;
};

// Dates and times of day, by the type of the field.
class TGridDateEditor : public TGridEditor
{
public:
  QString DisplayText(const QVariant &value) const override;
  TGridInput TextToValue(const QString &text) const override;
  TGridButton Button() const override;
  std::unique_ptr<TGridDropDown> CreateDropDown() override;
  std::unique_ptr<TGridEditor> FilterEditor() const override;

  enum class TKind { Date, Time, DateTime } Kind = TKind::Date;
  QString Format; // of QDateTime; empty = the short one of the computer's language
};

using TGridEditorFactory = std::function<std::unique_ptr<TGridEditor>()>;

// Any editor, with its settings:  GridCell<TGridIntegerEditor>([](auto &e) { e.NullString = "-"; })
template <class TEditor, class TSetup> TGridEditorFactory GridCell(TSetup setup)
{
  return [setup] {
    auto editor = std::make_unique<TEditor>();
    setup(*editor);
    return editor;
  };
}

TGridEditorFactory GridText(int maxLength = 0);
TGridEditorFactory GridInteger(int digits = 0);
TGridEditorFactory GridInteger(int minimum, int maximum);
TGridEditorFactory GridFloat(int decimals, int maxLength = 0);
TGridEditorFactory GridCheck(bool postAtOnce = false);
TGridEditorFactory GridDate();
TGridEditorFactory GridTimeOfDay(); // hours and minutes
