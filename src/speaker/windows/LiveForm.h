#pragma once
// The base of the windows that the speaker watches: rows of their own that a timer keeps up to date, new times in
// colour for a while, a zoom, and the settings for that. A window has its columns, what a pass does, and a table of
// colours.

#include "reports/list/ReportOptionen.h"
#include "shell/forms/BaseWorkForm.h"
#include "speaker/SpeakerTafel.h"
#include "speaker/windows/LiveSpalten.h"

#include <QTimer>

class TVNIntegerEdit;
class TVNWKZeitEdit;

class TLiveForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

  TVNMenuItem *miClearMarkierungen;
  TVNSpinEdit *fld_FontSize;
  TVNGroupbox *gb_Highlight;
  TVNIntegerEdit *fld_maxHighlight;
  TVNWKZeitEdit *fld_ClearHighlight;
  TVNButton *btn_OKView;

protected:
  // --- what a window is
  virtual void BuildLive() = 0;                     // its view, in BuildViews
  virtual void BuildIntervalle(TBuild &panel) = 0;  // above the colours
  virtual QList<QWidget *> PflichtFelder() = 0;     // that "Uebernehmen" needs
  virtual int Intervall() = 0;                      // of the passes, in hundredths
  virtual void Laden(const QDateTime &jetzt) = 0;   // everything anew; nothing is marked as new then
  virtual void Schritt(const QDateTime &jetzt) = 0; // what has happened since
  virtual void ClearMarkierungen() = 0;
  virtual void Zoomen(int prozent) { tvWorkGridDB->SetZoom(prozent); }
  virtual void RundeIntervalle() {}          // as "Uebernehmen" takes them over
  virtual const char *Abschnitt() const = 0; // of its settings

  // --- for its columns
  QVariantList Person() { return PersonWerte(*Live, fld_NameLayout->NameLayout()); }
  QString ZeitText(int zeit, int ncKen = ncOK) const { return TWKZeit(zeit, ncKen, ZeitFormat()).RptText(); }
  QString DiffText(int zeit) const { return TWKZeit(zeit, ZeitFormat()).RptDiffText(); }
  TWKZeitFormat ZeitFormat() const { return fld_ZeitFormat->WKZeitFormat(); }
  bool IsVIP(int idNr);
  TVNWKZeitEdit *AddDauer(TBuild &panel, const char *name, const MLText &caption, const MLText &hint, const char *key,
                          int fallback);
  int Dauer(const TVNWKZeitEdit *field);                               // while it is empty, the one before holds
  void FuelleNeu(const std::function<void()> &fuellen);                // what is in use and in view stays so
  void SetZelle(int row, const QString &spalte, const QVariant &wert); // sorting and painting follow only from a change

  // --- colours: later rules win
  struct TFarbe {
    bool Gilt;
    QColor Fill, Text = {};
    bool IsFett = false;
  };
  static void Faerben(TGridCellLook &cell, std::initializer_list<TFarbe> farben);
  static inline const QColor Neu{0, 255, 255}, Inoffiziell{255, 128, 0}, Gewaehlt{255, 221, 255},
      Laufend{128, 128, 128}, Fuehrend{0, 0, 255};

  void Pause() { UpdateTimer.stop(); }
  void Weiter(); // without an interval only "Neu laden" brings something new

  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void BuildViews() override;
  void ReadSettings() override;
  void WriteSettings() override;
  void DoAfterCreate() override { CheckEtappeFeld(); }
  void DoAfterVisible() override;
  void DoBeforeClose() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override { fld_Etappe->setEnabled(false); }

  TReportOptionen Optionen;
  std::optional<TLiveZeiten> Live;
  QString Hinweis; // stays in the status line from pass to pass

private:
  void btn_OKViewClick();
  void UpdateTimerTimer();
  void Run(const std::function<void()> &step);

  QTimer UpdateTimer;
  QHash<const TVNWKZeitEdit *, int> FDauern;
};
