#pragma once

#include "foundation/controls/VNMemoEdit.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNPasswordEdit.h"
#include "reports/editors/ClubPost.h"
#include "reports/list/BaseReportForm.h"

class TSmtpSession;

// Sends each club its own part of the list that FormArgument names; its report is the protocol.
class TOLRptSendEMailsForm : public TBaseReportForm
{
  Q_OBJECT
public:
  explicit TOLRptSendEMailsForm(QWidget *owner);
  ~TOLRptSendEMailsForm() override;

  TVNMemoEdit *fld_EMailText;
  TVNTextEdit *fld_EMailAbsender, *fld_EMailBetreff, *fld_SMTPServername, *fld_SMTPUsername;
  TVNIntegerEdit *fld_SMTPPort;
  TVNCheckbox *fld_UseSSL;
  TVNPasswordEdit *fld_SMTPPassword;
  TVNButton *btn_Senden, *btn_Cancel;
  TVNProgressbar *Progressbar;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void SetSelections(const QString &) override { spAuswahl->SetSelections({}); } // each list has other clubs
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void WriteCaption() override;
  void EnableForm(bool enabled) override;
  bool CreateReport() override { return !EMailsSending || TBaseReportForm::CreateReport(); }
  void DoBeforeLoad() override;
  void LoadRecord(int rowNr) override;
  void DoAfterReport() override;

private:
  void SetQuellReport(const TBaseReportForm &quelle);
  TAuswahl AdressAuswahl();
  void FillAdressListe(TTable &list, TAuswahlDaten &daten) const;
  void EingabePruefen();
  void StoreInput();
  void btn_SendenClick();
  QStringList OhneAdresse(); // the clubs of the list to which nothing can go
  void ConnectSMTP();
  QString SendEMail(const TTable &adresse, const TClubPost &post); // what went wrong; empty when it was sent
  void WriteAbsatz(const QStringList &lines);
  void ShowOutcome();

  QString QuellTitel;
  TVNReportWriter QuellLayout{this}; // the layout file of the list, which keeps subject and text
  QList<TClubPost> Post;

  std::unique_ptr<TSmtpSession> SMTP;
  bool EMailsSending = false, EMailsAborted = false;
  int AnzGesamt = 0, AnzVerschickt = 0;
  QStringList NichtVerschickt; // club and address
};
