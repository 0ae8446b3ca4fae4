#pragma once

#include "finish/lists/ZielChipsForm.h"

// All punches on the cards; with points also the controls that they lack.
class TRptZielChipsForm : public TZielChipsForm
{
  Q_OBJECT
public:
  using TZielChipsForm::TZielChipsForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override { WriteKeineChips(); }

  virtual bool IsChipListed() // the read-out in ChipTeilnRpt, which was checked
  {
    return !fld_NurBearbeitet->isChecked() || ChipDB.DateTime("ChipManzeit").isValid();
  }
  virtual void BereiteStempelVor(); // before they are written
  virtual QString CodeOf(int index);

private:
  struct TZelle {
    QString Code, Zeit;
  };
  TFelder ChipFelder();
  QList<TZelle> Zellen();

  TVNCheckbox *fld_NurBearbeitet = nullptr;
  // The same few texts stand on thousands of cards, so each is made once.
  QHash<std::pair<int, int>, QString> FCodes; // by code and points
  QHash<int, TZelle> FFehlende;               // by code
};

// Whose read-out lacks a control: his whole course with run times, and what he has punched instead.
class TZRRptZielChipsFehlstempelForm : public TRptZielChipsForm
{
  Q_OBJECT
public:
  explicit TZRRptZielChipsFehlstempelForm(QWidget *owner)
      : TRptZielChipsForm(owner, OhnePunkte)
  {
  }

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  bool IsChipListed() override { return ChipTeilnRpt().IsFehlstempel; }
  void BereiteStempelVor() override { ChipTeilnRpt().CalcErgStempel(); }
  QString CodeOf(int index) override { return ChipTeilnRpt().CodeNrStrPNr(index); }
  void DoAfterLoad() override;
};
