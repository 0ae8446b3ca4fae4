#pragma once
// Times that are typed on the numeric keypad: a start number, a time, Enter. Each is stored at once and shown in the
// log, with the time that it has replaced. A window says which fields it has, and what Enter stores.

#include "finish/lists/ZielReportForm.h"
#include "reports/list/EtappenLog.h"

class TZeitEingabeForm : public TEtappenLog<TZielReportForm>
{
  Q_OBJECT
public:
  using TEtappenLog::TEtappenLog;

protected:
  void InitReport() override;
  virtual void BuildEingabe(TBuild &row) = 0; // the fields in their order, with these two among them:
  void AddStartNrUndZeit(TBuild &row, const MLText &zeitCaption);
  void DoAfterVisible() override;
  void UpdateWKZeitSpalte() override;
  void FocusGrid() override { FocusFeld(fld_StartNr); }
  bool eventFilter(QObject *watched, QEvent *event) override;

  virtual std::function<void()> ActionOfKey(const QObject *field, int key); // none: the field gets the key
  static bool IsEnter(int key) { return key == Qt::Key_Enter || key == Qt::Key_Return; }
  static void FocusFeld(QLineEdit *field);

  void SaveEingabe();
  virtual void CheckFelder() { CheckFeldEingabe(fld_StartNr); }
  virtual void StoreEingabe() = 0; // of the entry on which TeilnDB stands
  void WriteAlteZeit(const MLText &text, const TFelder &zeiten);

  TVNIntegerEdit *fld_StartNr;
  TVNWKZeitEdit *fld_Ziel;
  bool FuerTeamleiter = false; // the number that a whole team has means its leader

private:
  void FolgeNullzeit();
  void LocateStartNr();
};
