#pragma once
// The base of every online monitor client. A client says where its punches come from; here they are stored in the punch
// log, shown, and sent to the server, again and again until it has them.
//
//     class TMyClientForm : public TOLSpMonOnlineClientBaseForm
//
//     void TMyClientForm::InitReport()
//     {
//       TOLSpMonOnlineClientBaseForm::InitReport();
//       UseListen({{6140001, "Online-Monitor Client TCP"}});
//     }
//     void TMyClientForm::PrepareClient() { source.OnStempel = [this](const auto &stempel) { AddStempel(stempel); }; }

#include "chipdrivers/windows/StempelPanels.h"
#include "reports/list/EtappenLog.h"
#include "speaker/PunchLog.h"

class TVNCustomEdit;
class TVNIntegerEdit;

void SetAnzeige(TVNCustomEdit *field, int letters = 8); // it only shows a text of that length

class TOLSpMonOnlineClientBaseForm : public TEtappenLog<TBaseReportForm>
{
  Q_OBJECT
public:
  explicit TOLSpMonOnlineClientBaseForm(QWidget *owner);

  TSenderPanel Sendung{this, TStempelArt::Chiffriert};
  TVNIntegerEdit *fld_Punches, *fld_Nottransferred;
  TVNMenuItem *miPunchLogDB, *miPunchLogDBClear, *miPunchLogDBSend, *miPunchLogDBSendExt;
  TVNSubMenu *smLogDatei;
  void SendeAndereLogDatei(const QString &fileName);

protected:
  virtual void PrepareClient() = 0; // starts the source, when the window is visible

  // What the source has delivered, in its order. What cannot be stored stays here and is tried again.
  // True: all are in the log.
  bool AddStempel(const QList<TOnlineStempelRec> &stempel);
  void WriteStempelLog(const TOnlineStempelRec &rec, const QString &meldung = {});
  QList<TLogStempel> GespeicherteStempel() { return FLog.Read({.NurFehlende = false}, 0); }
  int GetOpTypForCode(int codeNr); // by the special radio controls of the stage
  TBuild CounterRow();             // above the log, for what belongs beside the counters

  void InitReport() override;
  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void ReadSettings() override;
  void WriteSettings() override;
  void DoAfterCreate() override;
  void LoadReport() override { CountPunchLog(); }
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void DoBeforeClose() override;

  TTable SpKatDB;

private:
  bool StoreStempel();
  void SendeFehlende();
  void Gesendet(const QList<int> &idNrs);
  void NichtGesendet();
  void CountPunchLog();
  void ShowAnzahl();
  void miPunchLogDBClearClick();
  void miPunchLogDBSendClick();
  void miPunchLogDBSendExtClick();

  TPunchLog FLog, FAndererLog;
  QMap<int, TOnlineStempelRec> FAndere; // of the other log, on their way, in its order
  QList<TOnlineStempelRec> FWartende;   // not stored yet
  qsizetype FGemeldet = 0;              // of them
  QTimer FNochmals;
  QTimer FZaehlen; // once for many; another window may have sent some of them
  int FFehlende = 0;
  bool FIsGestoert = false; // the user knows
  QWidget *FCounterRow = nullptr;
};
