#pragma once
// "Archiv bearbeiten": the runners, clubs and classes of the archive. It works like the entries window, without what
// belongs to an event.

#include "archive/ArchivFenster.h"
#include "entries/windows/StammForm.h"

class TArchivAnsicht;
class TVNDateEdit;

class TOLArchivBearbeitenForm : public TArchivFenster<TStammForm>
{
  Q_OBJECT
public:
  using TArchivFenster::TArchivFenster;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void ReadSettings() override;
  void OpenDatabase() override;
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void WriteSettings() override;
  void DoAfterCreate() override { setWindowTitle(FormCaption + " - " + Archiv->Bez); }
  void UpdateMenuExtra() override;
  void WorkGridFocusedViewChanged() override;
  void DoSuchen(const QString &text, bool fromStart) override;
  void PruefeTeiln() override;

private:
  void BuildLeft();
  void miJumpDoubletteClick();
  void ModusChanged();

  TArchivAnsicht *Ansicht;
  TVNTextEdit *fld_WKBez;
  TVNDateEdit *fld_nzDatum;
  TVNGroupbox *gb_Archiv;
};
