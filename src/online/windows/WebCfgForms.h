/*
 * Each form binds the common TWebCfgForm to one service: the constructor passes a TDienst value
 * and a number, and the overrides supply the service's part of building, checking, reading and
 * searching. Two services that need just one key share TWebKeyCfgForm, which owns the input field
 * and copies it into WK.Key, so their classes only hand a name and a caption to BuildKey.
 */
#pragma once
// The settings of each online service.

#include "online/windows/WebCfgForm.h"

class TVNPasswordEdit;
struct TOLClubExport;

class TOLEventorCfgForm : public TWebCfgForm
{
  Q_OBJECT
public:
  explicit TOLEventorCfgForm(QWidget *owner)
      : TWebCfgForm(owner, TDienst::Eventor, 83010)
  {
  }

protected:
  void BuildZugang(TBuild &page) override;
  void CheckZugang() override;
  void LeseZugang() override;
  void Suche() override;
  void DoOK() override;

private:
  void fld_EvInstallIdChange();
  void btn_EvClubClick();
  void ShowClub();
  QString CheckKonto(); // the file with the user's clubs
  void StoreKonto();

  // One entry per installation: inserting a second club for the same installation replaces the
  // first.
  QHash<int, std::pair<int, QString>> FVereine; // number and name, by the installation where they were chosen
  TVNCombobox *fld_EvInstallId;
  TVNCheckbox *fld_UseTestEventor;
  TVNTextEdit *fld_Username, *fld_EvOrganisationId, *fld_EvClub;
  TVNPasswordEdit *fld_Password;
};

class TOLOrisCfgForm : public TWebCfgForm
{
  Q_OBJECT
public:
  explicit TOLOrisCfgForm(QWidget *owner)
      : TWebCfgForm(owner, TDienst::Oris, 83210)
  {
  }

protected:
  void BuildZugang(TBuild &page) override;
  void CheckZugang() override;
  // Empty, so this hook changes no setting for this service.
  void LeseZugang() override {}
  void Suche() override;

private:
  void btn_OrisClubClick();
  void ShowClub();
  void StoreClub();

  TVNTextEdit *fld_OrisOrganisationId, *fld_OrisClub, *fld_OrisClubShort;
  TVNCheckbox *fld_ShowAll;
};

class TOLSICenterCfgForm : public TWebCfgForm
{
  Q_OBJECT
public:
  explicit TOLSICenterCfgForm(QWidget *owner)
      : TWebCfgForm(owner, TDienst::SICenter, 83410)
  {
  }

protected:
  void BuildZugang(TBuild &page) override;
  void CheckZugang() override { CheckFeldEingabe(fld_SICWKToken); }
  void LeseZugang() override;
  void Suche() override;
  void EingabePruefen() override;

private:
  TVNTextEdit *fld_SICWKToken;
  TVNCheckbox *fld_UseStaging;
};

// Services that know the event by its key alone.
class TWebKeyCfgForm : public TWebCfgForm
{
  Q_OBJECT
protected:
  using TWebCfgForm::TWebCfgForm;
  void BuildKey(TBuild &page, const char *name, const MLText &caption);
  void CheckZugang() override { CheckFeldEingabe(fld_Key); }
  // Blanks around a pasted key are dropped, so " ab12 " is kept as "ab12" and an input of blanks
  // alone becomes empty.
  void LeseZugang() override { WK.Key = fld_Key->text().trimmed(); }
  void Suche() override;
  void EingabePruefen() override;

private:
  // It has no initial value, so it must be set before CheckZugang or LeseZugang uses it. Being
  // private, it is reached by subclasses only through the methods here.
  TVNTextEdit *fld_Key;
};

class TOLolEventsCfgForm : public TWebKeyCfgForm
{
  Q_OBJECT
public:
  explicit TOLolEventsCfgForm(QWidget *owner)
      : TWebKeyCfgForm(owner, TDienst::OlEvents, 83310)
  {
  }

protected:
  void BuildZugang(TBuild &page) override { BuildKey(page, "fld_olEvWKToken", "Token"); }
};

class TOLOresultsCfgForm : public TWebKeyCfgForm
{
  Q_OBJECT
public:
  explicit TOLOresultsCfgForm(QWidget *owner)
      : TWebKeyCfgForm(owner, TDienst::OResults, 83510)
  {
  }

protected:
  void BuildZugang(TBuild &page) override { BuildKey(page, "fld_OResWKApiKey", "API-Key"); }
};
