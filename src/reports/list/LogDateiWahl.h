#pragma once
// The log from which a window takes over what the event lacks: the emergency log, the log of the event, or a file from
// another computer.
//
//     TLogDateiWahl Log{this, {.Notfall = ..., .Eigene = ..., .Feld = "ChipVersion", .OnChanged = ...}};

#include "foundation/controls/Build.h"
#include "platform/tables/Table.h"

class TVNCombobox;
class TVNTextEdit;

class TLogDateiWahl : public QObject
{
public:
  enum TArt { laNotfall, laEigene, laAndere };
  struct TCfg {
    std::function<void(TTable &log)> Notfall, Eigene; // bind the table
    QString Feld;                                     // that tells such a log from another one
    std::function<void()> OnChanged;                  // another log, or it was emptied
    bool OffersEigene = true;
  };
  TLogDateiWahl(QWidget *window, const TCfg &cfg);

  void Build(TBuild &row);
  void Use(TArt art);
  void OpenDatei(const QString &fileName); // refuses what is no such log
  void Bind(TTable &log) const { Bind(log, FArt); }
  bool IsNotfall() const { return FArt == laNotfall; }
  QString Herkunft() const;
  void CheckEtappe(int etappe) const; // asks about the log of another stage

  TVNCombobox *fld_LogArt;
  TVNButton *btn_ClearLogDatei;

private:
  void Bind(TTable &log, TArt art) const;
  void SelectDatei();
  void Leeren();

  QWidget *const FWindow;
  const TCfg FCfg;
  TVNTextEdit *fld_LogDateiName;
  TArt FArt = laNotfall;
  QString FAndereDatei;
};
