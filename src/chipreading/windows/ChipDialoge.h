#pragma once
// The dialogs behind ChipFragen.h. They only ask; nothing is stored here.

#include "chipreading/windows/ChipFragen.h"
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
  TGewaehlt Gewaehlt;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;
  bool eventFilter(QObject *watched, QEvent *event) override;

private:
  void Suchen();
  bool Filtern(); // false when nobody is left
  void Nachlesen();

  const int FEtappe;
  const QString FTitel, FHinweis;
  const QList<int> FZuerst;
  TTable TeilnDB, KatDB, ClubDB;
  TVNTextEdit *fld_Suchen;
  TVNListbox *fld_Teiln;
  MLText FFehler; // when nobody is chosen
};

// For a runner who has a read-out already.
class TChipKonfliktForm : public TChipFrageForm
{
  Q_OBJECT
public:
  enum TWahl { Lassen, Mischen, Tauschen, Anderer };
  TChipKonfliktForm(QWidget *owner, const QString &name, const TChipSatz &bisher, const TChipSatz &neu,
                    bool mitAnderem = false); // the card may have been out with somebody else
  TWahl Wahl = Lassen;

protected:
  void BuildControls(TBuild &page) override;
  void DoOK() override;

private:
  const QString FName;
  const TChipSatz FBisher, FNeu;
  const bool FMitAnderem;
  TVNRadioButton *fld_Lassen, *fld_Mischen, *fld_Tauschen, *fld_Anderer;
};

class TChipAnmeldungForm : public TChipFrageForm
{
  Q_OBJECT
public:
  TChipAnmeldungForm(QWidget *owner, int etappe, int chipNr, TAnmeldung &anmeldung);
  TGewaehlt Gewaehlt; // the entry that he has already; without a number he is new

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  void ShowGemeldete();
  bool IsGemischt() const; // the class does not tell his sex
  int GewaehlteNr() const;

  const int FEtappe, FChipNr;
  TAnmeldung &FAnmeldung;
  TTable TeilnDB, ChipDB, KatDB, ClubDB;
  QList<int> FBesitzer, FGemeldete;
  QLabel *lbl_Gemeldet;
  TVNListbox *fld_Gemeldet;
  TVNTextEdit *fld_Vorname, *fld_Name;
  TVNCombobox *fld_Club, *fld_Kat, *fld_Sex;
};
