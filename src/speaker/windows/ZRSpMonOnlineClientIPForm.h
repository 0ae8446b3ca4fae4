#pragma once
// "Online-Monitor Client Web": takes its punches from a web service, which it asks again and again.

#include "speaker/WebStempel.h"
#include "speaker/windows/OLSpMonOnlineClientBaseForm.h"

class TVNDateEdit;
class TVNMemoEdit;
class TVNProgressbar;
class TVNTextEdit;
class TVNWKZeitEdit;

class TZRSpMonOnlineClientIPForm : public TOLSpMonOnlineClientBaseForm
{
  Q_OBJECT
public:
  explicit TZRSpMonOnlineClientIPForm(QWidget *owner);

  // The settings of a service; what it does not have is null.
  struct TDienst {
    TVNGroupbox *Gruppe = nullptr;
    TVNTextEdit *fld_ServerURL = nullptr, *fld_Request = nullptr;
    TVNIntegerEdit *fld_EventId = nullptr, *fld_LastId = nullptr;
    TVNPasswordEdit *fld_ApiKey = nullptr;
    TVNDateEdit *fld_AnfDatum = nullptr;
    TVNWKZeitEdit *fld_AnfZeit = nullptr;
    TVNMemoEdit *fld_EmitUnits = nullptr;
  };
  std::array<TDienst, WebDienste> Dienste;
  TVNCombobox *fld_IPName;
  TVNWKZeitEdit *fld_AutoInterval;
  TVNCheckbox *fld_ThisDayOnly;
  TVNButton *btn_StartWeb, *btn_StopWeb;
  TVNProgressbar *Progressbar;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void PrepareClient() override;
  void WriteCaption() override;
  void EnableForm(bool enabled) override;
  void DoBeforeClose() override;

private:
  void BuildDienst(TBuild &panel, int dienst);
  void ShowDienst(int dienst);
  TWebStempelCfg CfgOf(const TDienst &felder) const;
  int Dienst() const;
  void DienstChanged();

  void EingabePruefen();
  void FrageNachAbweichung(const QString &value, const QString &standard, const MLText &frage);
  void btn_StartWebClick();
  void btn_StopWebClick();
  void ShowLaeuft();

  void Abfragen();
  int AbfrageEins(int nr); // how many punches have come
  void MeldeKeine(const QString &geraet, QDateTime &seit);

  std::unique_ptr<TWebQuelle> FQuelle; // while it runs
  TStempelGedaechtnis FGedaechtnis{false};
  QHash<QString, QDateTime> FOhneStempel; // since when, by device
  QTimer FNaechste;
  bool FIsAbfrage = false, FHatFehler = false; // a request runs; one of the last turn has failed
};
