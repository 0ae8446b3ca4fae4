#pragma once
// The slips of a list window at the finish: none, from a queue on demand, or by themselves when a sheet is full. What
// could not be printed stays in the queue. The window has this as a member and hands these hooks on:
//
//     TSchnellwertung Schnellw{*this};
//
//     BuildSettings:     Schnellw.BuildModus(panel); Schnellw.KeepModusInAppCfg(); Schnellw.BuildFormat(Optionen);
//     ReportIds:         return {Liste().ReportId, Schnellw.LabelId()};
//     DefineLabelFields: Schnellw.DefineLabelFields();
//     PrintLabels:       Schnellw.PrintLabels();
//     DoAfterVisible:    Schnellw.Start();
//     DoCloseQuery:      the base, then canClose = Closing = canClose && Schnellw.CloseQuery();
//
//     Schnellw.AddSchnellwListe(idNr, FormEtappe); // when a runner is stored

#include "chipreading/slips/TolvaRptErgExtLib.h"

#include <QTimer>

class TBaseReportForm;
class TBuild;
class TReportOptionen;
class TVNCheckbox;
class TVNCombobox;
class TVNGroupbox;

enum TSchnellwModus { swKeine, swWarteschlange, swAutomatisch };

class TSchnellwertung : public QObject
{
public:
  explicit TSchnellwertung(TBaseReportForm &form);

  void BuildModus(TBuild &panel);
  void KeepModusInAppCfg();                    // else the window adds fld_SchnellwModus to its options
  void BuildFormat(TReportOptionen &optionen); // "Erweitertes Format"
  TVNCombobox *fld_SchnellwModus = nullptr;
  TVNCheckbox *fld_SplitExt = nullptr;

  int LabelId() const;
  void DefineLabelFields();
  // For a window with labels of its own: fills the one that was begun.
  std::function<void(TVNLabelPrintBase &label, int idNr)> OnLoadLabelPrint;

  void Start(); // the automatic mode asks for printer and paper
  // Returns at once and shows nothing. An automatic slip follows when the window has been painted; its failure is a
  // line of the log, and the next runner brings the next try.
  void AddSchnellwListe(int idNr, int etappe);
  int Anzahl() const { return int(SchnellwListe.size()); }
  void PrintLabels(); // the whole queue; aborts when it was not printed
  bool CloseQuery();  // asks about what is queued

private:
  struct TAbschnitt {
    int IdNr, Etappe;
    bool operator==(const TAbschnitt &) const = default;
  };

  TSchnellwModus Modus() const;
  void fld_SchnellwModusClick();
  void RememberLayout();
  void PrintAutomatic();
  void Print(int count, bool showBox);
  void Fill(TVNLabelPrintBase &output, const QList<TAbschnitt> &job);
  void Rehearse();
  void UpdateMenu();

  TBaseReportForm &FForm;
  TVNGroupbox *gb_Schnellw = nullptr;
  QList<TAbschnitt> SchnellwListe;
  int AnzSchnellwAuto = 0; // labels on a sheet
  bool ShowLabelPrintDialog = true;
  bool FStarted = false, FBusy = false;
  QString FLastError;
  QTimer FAutoTimer;
  std::unique_ptr<TTolvaRptErgExtLib> FSlips; // of the last job: its tables stay in memory for the next one
};

// One slip for a window that is no list, after the print dialog, in the format and layout that were chosen last at the
// finish. Aborts when it was not printed.
void PrintAbschnitt(QWidget *owner, int idNr, int etappe, const TAbschnittFormat &format);

// The print dialog of the labels; what the user confirms is stored. With settingsOnly its button says "OK".
bool AskPrinterOf(TVNLabelLayout &layout, bool settingsOnly);
