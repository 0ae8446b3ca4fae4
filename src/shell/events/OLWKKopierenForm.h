#pragma once

#include "shell/events/DatenArt.h"
#include "shell/events/WKCopy.h"
#include "shell/forms/BaseDlgForm.h"

class TWKListeGrid;

// Copies another event into the open one, or into a new one that becomes the open one. Stays open.
class TOLWKKopierenForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TOLWKKopierenForm(QWidget *owner, TDatenArt art);
  ~TOLWKKopierenForm() override;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;
  void SetOKResult() override {}
  void DoDestroy() override;

private:
  // Data that is copied completely, or without some of its parts.
  struct TGroup {
    TVNCheckbox *Chosen, *Alles;
    QList<TVNCheckbox *> Clear;
    MLText NoOptionText;
  };
  void BuildOptions(TBuild options);
  void ConnectOptions();
  void EnableOptions();
  void ShowZiel();
  bool IsNewEvent() const { return fld_CreateNewEvent->isChecked(); }
  TCopyOptions Options() const;

  void CheckFolders();
  void CheckOptions();
  void OpenQuellWKDaten();
  void CopyInto(TZRWKDaten &ziel);
  void CopyIntoNewEvent();

  const TDatenArt Art;
  QString QuellVerz, ZielVerz;
  std::unique_ptr<TZRWKDaten> QuellWKDaten;
  bool IsVerzEdited = false;
  QList<TGroup> Groups;

  TWKListeGrid *fld_QuellWKs;
  TVNTextEdit *fld_WKBez, *fld_aktWKVerz;
  TVNLabel *lbl_RestoreWarnung;
  TVNCheckbox *fld_CreateNewEvent, *cb_Alles, *cb_WKCfg, *cb_Club;
  TVNCheckbox *cb_Teiln, *cb_TeilnAlles, *cb_TeilnClearStartZ, *cb_TeilnClearZiel, *cb_TeilnClearStartnr;
  TVNCheckbox *cb_Bahnen, *cb_BahnenAlles, *cb_BahnenClearStl, *cb_Kat, *cb_KatAlles, *cb_KatClearStl;
  TVNProgressbar *Progressbar;
};
