#pragma once
// "Online-Monitor Server": takes the punches of the radio controls, stores them in the event, and sends them on to one
// external receiver when the user wants it.

#include "chipdrivers/windows/StempelPanels.h"
#include "reports/list/EtappenLog.h"
#include "reports/list/TeilnReportForm.h"
#include "speaker/StempelAblage.h"

class TVNIntegerEdit;
struct TStempelFilter;

class TZRSpMonOnlineServerForm : public TEtappenLog<TTeilnReportForm>
{
  Q_OBJECT
public:
  explicit TZRSpMonOnlineServerForm(QWidget *owner);

  TEmpfaengerPanel Empfang{
      this, TStempelArt::Chiffriert,
      TEmpfaengerTexte{"Server gestartet", "Server angehalten", "Speaker-Server konnte nicht gestartet werden."}};
  TSenderPanel Sendung{this, TStempelArt::Offen, "Ext"};
  TVNCheckbox *fld_CalcZielzeit, *fld_CalcStartzeit;
  TVNIntegerEdit *fld_SpPunches, *fld_NottransferredExt;
  TVNMenuItem *miSpPunchDBExtSend;

protected:
  void InitReport() override;
  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void ReadSettings() override;
  void WriteSettings() override;
  void LoadReport() override;
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void DoBeforeClose() override;

private:
  qsizetype Store(const QList<TOnlineStempelRec> &stempel);
  void Melden(const TOnlineStempelRec &rec, const TAblage &ablage);
  void WriteTeilnLog(const TOnlineStempelRec &rec, const TAblage &ablage);
  void WriteStempelMeldung(const QString &text);
  void WriteStempelMeldung(const QString &text, const TOnlineStempelRec &rec);
  int ZeitOf(const TOnlineStempelRec &rec) const;

  bool IsUngesendet() const; // the punch on which SpPunchDB stands
  void Weiterleiten();       // that punch
  void SendeFehlende();
  void Gesendet(const QList<int> &idNrs);
  void miSpPunchDBExtSendClick();
  bool IsGewaehlt(const TStempelFilter &filter, int chipDerStartNr) const;

  void CountSpPunches();
  void ShowAnzahl();
  void btn_CSCfgClick();
  void SetOffizielle();
  void CheckStartZielFunkposten();

  TTable SpKatDB, SpPunchDB;
  std::optional<TStempelAblage> FAblage;
  QHash<int, int> FUnterwegs; // the time that was sent, by the number of the punch
  int FAnzPunches = 0, FFehlende = 0;
  QTimer FZaehlen;         // once for many
  qsizetype FGemeldet = 0; // of those that cannot be stored
  bool FIsGestoert = false;
};
