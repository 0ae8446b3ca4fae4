#pragma once
// What dialogs, data windows and list windows share: their settings file, how they begin and end, the marking of wrong
// input, and their tables. A window declares its tables once and never binds, opens or closes them by hand:
//
//     UseTable(KatDB, "Kat");
//     UseTable(ChipDB, Tabelle::Chip); // that of FormEtappe, also after the user chose another stage

#include "eventdb/tables/Felder.h"
#include "shell/forms/FeldPruefung.h"
#include "shell/forms/FieldLinks.h"

#include <functional>

class TGridView;
class TUrWKDaten;

// A column named like "Start#" shows the field of this stage. Data windows and selections of lists do it by themselves.
void LinkEtappenSpalten(TGridView &view, int etappe);

// Tables that are bound, opened, refreshed and closed together.
class TFormTables
{
public:
  void Add(TTable &table, const QString &name) { FTables += {&table, name, false}; }
  void Add(TTable &table, const TEtappeName &name) { FTables += {&table, name.OhneEtappe(), true}; }
  void Link(const TUrWKDaten *daten, int etappe) const;
  void Open() const;    // a failure shows its message and aborts
  void Refresh() const; // a table that cannot be reached stays as it is
  void Close() const;

private:
  struct TUsed {
    TTable *Table;
    QString Name;
    bool JeEtappe;
  };
  QList<TUsed> FTables;
};

class TFormCore : protected TFeldPruefung
{
public:
  virtual ~TFormCore() = default;

  int HelpContext = 0;   // names the window's settings file and its help topic
  QVariant FormArgument; // given by CreateFormByName, before Init
  virtual QString GetIniDateiName() const;

protected:
  explicit TFormCore(QWidget *form);

  virtual void DoBeforeInit() {}
  virtual void TranslateTexts() {} // what is no caption, title or hint of a control
  virtual void ArrangeControls() {}
  virtual void DoBeforeClose() {}
  virtual void DoDestroy() {}

  // --- tables
  void UseTable(TTable &table, const QString &name) { FormTables.Add(table, name); }
  void UseTable(TTable &table, const TEtappeName &name) { FormTables.Add(table, name); }
  virtual TUrWKDaten *Daten() const; // whose folder the tables are in: the open event
  virtual void DoBeforeLinkDatabase() {}
  virtual void LinkDatabase() { FormTables.Link(Daten(), FormEtappe); }
  virtual void OpenDatabase() { FormTables.Open(); }
  virtual void CloseDatabase() { FormTables.Close(); }
  virtual void DoEtappeChange();  // opens the tables of the new stage
  void SetFormEtappe(int etappe); // while the window is created; later ChangeEtappe
  void ChangeEtappe(int etappe);

  // --- settings of the event or the program. The control shows the value from now on, and a refresh what others have
  // changed. What was changed in the control is stored by OK, or in the event when the window closes.
  template <class TControl, class TValue> void Link(TControl *control, TValue &value) { Links.Add(control, value); }
  TFieldLinks Links;
  virtual void StoreLinks(); // those of a window, now
  void RereadWKCfg();        // what another computer changed; a folder that cannot be reached changes nothing

  // --- for the bases: begin and end
  // Runs the steps of Init. A fault in them is told with this text and its cause, and aborts.
  void RunCreation(const MLText &errorText, const std::function<void()> &steps);
  void RunCreation(const std::function<void()> &steps);
  void TranslateWindow();
  // A step of closing that stores settings. A file that cannot be written does not bother the user, a fault is shown;
  // neither keeps the window from closing or the next step from running.
  static void RunSaving(const std::function<void()> &step);

  bool Creating = true;
  bool IsSpecialFormat = false; // has a settings file of this product's own
  int FormEtappe = 1;           // the stage that the window works on
  QString strEt = "1";
  TFormTables FormTables;

private:
  QWidget *const FWindow;
};
