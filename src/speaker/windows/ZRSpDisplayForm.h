#pragma once
// "Anzeigetafel": one runner at a time on a scoreboard, with his running time, whom he must beat, and who leads.
// Several of these windows share the library of the scoreboard; the one that showed somebody last follows him.

#include "shell/forms/BaseWorkForm.h"
#include "speaker/Anzeigetafel.h"

#include <QTimer>

class TVNCSLed;
class TVNIntegerEdit;

class TZRSpDisplayForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  explicit TZRSpDisplayForm(QWidget *owner);
  ~TZRSpDisplayForm() override;

  TVNIntegerEdit *fld_SuchStartNr;
  TVNCombobox *fld_AuswKat, *fld_Posten;
  TVNButton *btn_TVShowTime, *btn_TVActivate, *btn_TVRestart, *btn_TVStopTime, *btn_ShowList, *btn_ClearList,
      *btn_ListUp, *btn_ListDown, *btn_ShowClockTime, *btn_StopClockTime;
  TVNCheckbox *fld_ClockExtern;
  TVNTextEdit *fld_DisplayDLLFilename, *fld_CSVVerz, *fld_Kat, *fld_Clock;

protected:
  void BuildViews() override;
  void ReadSettings() override;
  void WriteSettings() override;
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void DoBeforeClose() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override { fld_Etappe->setEnabled(false); }
  void WriteCaption() override;
  void UpdateWKZeitSpalte() override;
  void FocusNextPart() override { ChoosePunkt(TAnzeigetafel::Start); } // F6
  bool tvWorkGridDBEditKeyDown(const QKeyEvent &key) override;
  bool eventFilter(QObject *watched, QEvent *event) override;
  void HandleFormMessage(TFormMessage &message) override;

private:
  using TZeile = std::array<TVNTextEdit *, 7>; // in the order of TAnzeigeLaeufer

  void BuildTop();
  void BuildTafel();
  TZeile BuildZeile(TBuild &panel, const char *name, const MLText &caption);
  static void ShowZeile(const TZeile &felder, const TAnzeigeLaeufer &laeufer);
  void FillTeilnehmer();
  void FillPosten();
  void ChoosePunkt(int punkt);

  template <class... T> void Zeige(const char *name, const T &...werte) const; // on a board that is active
  void ShowLaeufer();
  void ShowZeiten(bool startClock);
  void ClearTafel();
  void Activate();
  void Deactivate();
  void StopZeit();
  void ShowListe();
  void ShowUhrzeit();
  void SucheStartNr();
  void ChooseTreiber();
  void LoadTreiber();

  std::optional<TLiveZeiten> Live;
  std::optional<TAnzeigetafel> Tafel;
  TZeile FAktuell, FNaechster, FFuehrender;
  TAnzeigeBild FBild; // as it is on the board
  TVNCSLed *StatusLED;
  QTimer TVTimer, ClockTimer;
  int MarkierteIdNr = 0; // who is followed; 0 = nobody
  bool BoardActive = false, IsFirstDisplay = false;
  static inline int FOffene = 0;
};
