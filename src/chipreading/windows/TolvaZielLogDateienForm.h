#pragma once

#include "chipreading/windows/ZielNachlesenForm.h"

// "Log-Dateien einlesen": the cards of the read-out log, of the emergency log, or of a log from another computer.
class TTolvaZielLogDateienForm : public TZielNachlesenForm
{
  Q_OBJECT
public:
  using TZielNachlesenForm::TZielNachlesenForm;
  enum TLogArt { laNotfall, laAuslesen, laAndere };
  void OpenLogDatei(const QString &fileName); // refuses what is no log of read-outs

  TVNCombobox *fld_LogArt;
  TVNButton *btn_ClearLogDatei;

protected:
  void InitReport() override;
  void DoAfterVisible() override;
  TTexte Texte() const override;
  QString Herkunft() const override;
  void BuildHerkunft(TBuild &row) override;
  QList<TKarte> LadeKarten() override;
  void CheckHerkunft() override;

private:
  void Bind(TTable &log, TLogArt art) const;
  void UseLog(TLogArt art);
  void fld_LogDateiNameRightButtonClick();
  void btn_ClearLogDateiClick();

  TVNTextEdit *fld_LogDateiName;
  TLogArt FArt = laNotfall;
  QString FAndereDatei;
};
