#pragma once
// The entry desk on the day of the event: the entries window, narrowed to typing one new entry after the other. It
// shows only those made since it was opened.

#include "entries/windows/ZRMldTeilnehmerForm.h"

class TVNCheckCombobox;

class TZRMldDirektForm : public TZRMldTeilnehmerForm
{
  Q_OBJECT
public:
  using TZRMldTeilnehmerForm::TZRMldTeilnehmerForm;

protected:
  TGridColumns Spalten() override;
  bool UseStartgeld2() const override;
  QVariantList ErlaubteKatTypen() const override;
  void TeilnChanged(const QString &field) override;
  void NewTeilnRecord() override;

  void BuildViews() override;
  void ReadSettings() override;
  void OpenDatabase() override;
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void WriteSettings() override;
  void UpdateMenuExtra() override;
  void WriteCaption() override;
  bool CheckGeaendert() override;
  void WorkDBBeforeEdit(TTable &table) override;
  void PruefeTeiln() override;
  void WriteWithPost() override;

private:
  void BuildDesk();
  void ReadSweJungAlter();
  void FilterKategorien();
  void CheckJugendStartgeld();
  void BieteStartAn();
  int Massenstart() const;
  void FolgeGeschlecht();

  TVNButton *btn_StartInsert;
  TVNCheckbox *fld_Stg2;
  TVNCheckCombobox *fld_KatTyp;
  int FErsteIdNr = 1; // shown here
  int FAngebotenerStart = KeineZeit;
  int SweJungAlter = 0; // up to which the second fee is chosen by itself; 0 = never
  bool FIstGeschlechtGetippt = false;
};
