#pragma once

#include "foundation/controls/Choice.h"
#include "foundation/controls/VNSpinEdit.h"
#include "shell/main/WKMainForm.h"

// The main window of the family of programs: the event and its stages, live results, and the menus for speaker, timing
// and online services, which this product hides.
class TZRMainForm : public TWKMainForm
{
  Q_OBJECT
protected:
  void InitApp() override;
  bool IsProduct() const override { return false; }
  void CreateWKDaten() override;
  void TranslateTexts() override;
  void InitCommands() override;
  void BuildGroup(const QString &name, TBuild &group) override;
  void BuildMenuBar(TBuild &bar) override;
  int MetRules() const override;
  QString FormClass(const TMenuEntry &entry) const override;
  void CheckCommand(const TMenuEntry &entry) override;
  void UpdateMenu() override;
  void HandleFormMessage(TFormMessage &message) override;

private:
  void fld_EtappeChange();
  QList<QPointer<TWindowForm>> LiveForms() const;
  void ShowLive();
  void CloseLive();
  void BuildPortale(TBuild &group);
  void ReadPortale();
  void UploadEventorErg(const TMenuEntry &entry);

  TVNMenuPanel *fld_MT;
  TVNSpinEdit *fld_Etappe;
  QHash<QString, TVNCheckbox *> FPortale; // by the group that they show
};
