#pragma once

#include "foundation/controls/VNCustomEdit.h"

// What the edits for numbers share. The value follows the text while the user types; leaving the edit brings it into
// its limits, which count only when MinValue and MaxValue differ.
class TVNNumberEdit : public TVNCustomEdit
{
  Q_OBJECT
public:
  explicit TVNNumberEdit(QWidget *parent = nullptr);

  QVariant Value() const { return FValue; }        // Null = empty
  void SetValue(const QVariant &value);            // shows it too
  bool CheckBereich(double min, double max) const; // false when empty
  void SetNegativErlaubt(bool allowed) { FNegativErlaubt = allowed; }
  bool IsNull() const override { return FValue.isNull(); }

protected:
  virtual QVariant NumberOf(const QString &text) const = 0; // Null for a text that is no number
  virtual QString TextOf(const QVariant &number) const = 0;
  virtual bool IsNumberChar(QChar key) const { return key >= '0' && key <= '9'; } // beside the sign

  bool IsValidChar(QChar key) override;
  bool TextToValue() override;
  void ValueToText() override { SetValue(FValue); }

private:
  bool FNegativErlaubt = false;
};

// Whole numbers: start numbers, control codes, points.
class TVNIntegerEdit : public TVNNumberEdit
{
  Q_OBJECT
public:
  using TVNNumberEdit::TVNNumberEdit;

protected:
  QVariant NumberOf(const QString &text) const override;
  QString TextOf(const QVariant &number) const override;
};

// Amounts of money, read as in the cells of a grid and shown with the decimal separator of the user's locale.
class TVNCurrencyEdit : public TVNNumberEdit
{
  Q_OBJECT
public:
  explicit TVNCurrencyEdit(QWidget *parent = nullptr);
  void SetShowPlus(bool on) { FShowPlus = on; }
  void SetShowCurrency(bool on); // with the currency sign while the edit has no focus

protected:
  QVariant NumberOf(const QString &text) const override;
  QString TextOf(const QVariant &number) const override;
  bool IsNumberChar(QChar key) const override;
  QString DisplayText() const override;

private:
  bool FShowPlus = false, FShowCurrency = false;
};
