#pragma once

#include "shell/events/OLWKZielForm.h"
#include "shell/events/WKCopy.h"

class TWKListeGrid;

// Copies another event into the open one, or into a new one that becomes the open one. Stays open.
class TOLWKKopierenForm : public TOLWKZielForm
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
  QString QuellBez() const override;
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
  TCopyOptions Options() const;
  bool MitEinstellungen() const;

  void CheckOptions();
  void OpenQuellWKDaten();
  void CopyInto(TZRWKDaten &ziel);
  void CopyIntoNewEvent();

  QString QuellVerz;
  std::unique_ptr<TZRWKDaten> QuellWKDaten;
  QStringList Verluste; // what the copy has lost
  QList<TGroup> Groups;

  TWKListeGrid *fld_QuellWKs;
  TVNCheckbox *cb_Alles, *cb_WKCfg, *cb_Club;
  TVNCheckbox *cb_Teiln, *cb_TeilnAlles, *cb_TeilnClearStartZ, *cb_TeilnClearZiel, *cb_TeilnClearStartnr;
  TVNCheckbox *cb_Bahnen, *cb_BahnenAlles, *cb_BahnenClearStl, *cb_Kat, *cb_KatAlles, *cb_KatClearStl;
};
