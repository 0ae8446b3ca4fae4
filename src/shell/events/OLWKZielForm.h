#pragma once

#include "shell/events/DatenArt.h"
#include "shell/forms/BaseDlgForm.h"

class TZRWKDaten;

// The half that dialogs share which fill an event from elsewhere: a new one, which becomes the open one, or the open
// one. They stay open.
class TOLWKZielForm : public TBaseDlgForm
{
  Q_OBJECT
protected:
  struct TWarnung {
    MLText Neu, Ueberschreiben;
  };
  TOLWKZielForm(QWidget *owner, TDatenArt art, TWarnung warnung);

  virtual QString QuellBez() const = 0; // the new event's name, unless the user gives another one
  void BuildZiel(TBuild target);
  void BuildProgress(TBuild &page);
  void ShowZiel(); // after another source was chosen
  bool IsNewEvent() const { return fld_CreateNewEvent->isChecked(); }
  void CheckZiel(const QString &quellVerz); // the input; sets ZielVerz
  void ShowStep(const MLText &text, int step, int stepCount);
  void Run(const std::function<void()> &work); // and tells how it ended
  void OpenZiel();
  void SetOKResult() override {}

  const TDatenArt Art;
  QString ZielVerz;
  TVNCheckbox *fld_CreateNewEvent;
  TVNTextEdit *fld_WKBez, *fld_aktWKVerz;

private:
  const TWarnung Warnung;
  bool IsVerzEdited = false;
  TVNLabel *lbl_RestoreWarnung;
  TVNProgressbar *Progressbar;
};
