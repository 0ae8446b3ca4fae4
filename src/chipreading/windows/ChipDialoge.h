#pragma once
// The dialogs behind ChipFragen.h. They only ask; nothing is stored here.

#include "chipreading/Zuordnung.h"
#include "foundation/controls/Choice.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNCustomEdit.h"
#include "foundation/controls/VNListbox.h"
#include "shell/forms/BaseDlgForm.h"

// Runners are waiting: Enter is enough, and the window behind, which goes on showing cards, stays readable.
class TChipFrageForm : public TBaseDlgForm
{
protected:
  explicit TChipFrageForm(QWidget *owner);
  void keyPressEvent(QKeyEvent *event) override;
};

class TChipTeilnWahlForm : public TChipFrageForm
{
  Q_OBJECT
public:
  TChipTeilnWahlForm(QWidget *owner, int etappe, const MLText &titel, const MLText &hinweis, const QList<int> &zuerst);
  int IdNr = -1;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  void Suchen();

  const int FEtappe;
  const QString FTitel, FHinweis;
  const QList<int> FZuerst;
  TTable TeilnDB, KatDB, ClubDB;
  TVNTextEdit *fld_Suchen;
  TVNListbox *fld_Teiln;
};

// For a runner who has a read-out already.
class TChipKonfliktForm : public TChipFrageForm
{
  Q_OBJECT
public:
  enum TWahl { Lassen, Mischen, Tauschen };
  TChipKonfliktForm(QWidget *owner, const QString &name, const TChipSatz &bisher, const TChipSatz &neu);
  TWahl Wahl = Lassen;

protected:
  void BuildControls(TBuild &page) override;
  void DoOK() override;

private:
  const QString FName;
  const TChipSatz FBisher, FNeu;
  TVNRadioButton *fld_Lassen, *fld_Mischen, *fld_Tauschen;
};

class TChipAnmeldungForm : public TChipFrageForm
{
  Q_OBJECT
public:
  TChipAnmeldungForm(QWidget *owner, int chipNr, TAnmeldung &anmeldung);

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  const int FChipNr;
  TAnmeldung &FAnmeldung;
  TTable KatDB, ClubDB;
  TVNTextEdit *fld_Vorname, *fld_Name;
  TVNCombobox *fld_Club, *fld_Kat;
};
