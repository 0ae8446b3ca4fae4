#include "chipreading/windows/TolvaZielLogDateienForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/files/Paths.h"
#include "shell/forms/VNFileForm.h"

#include <QFileInfo>

static const TFormRegistration<TTolvaZielLogDateienForm> Registration;

static void BindFile(TTable &log, const QString &fileName)
{
  const QFileInfo file(fileName);
  log.Bind(file.absolutePath(), file.completeBaseName());
}

void TTolvaZielLogDateienForm::InitReport()
{
  TZielNachlesenForm::InitReport();
  UseListen({{5080001, "Log-Dateien einlesen"}});
  HelpContext = 5080;
}

TZielNachlesenForm::TTexte TTolvaZielLogDateienForm::Texte() const
{
  return {"Falls noetig, waehlen Sie die gewuenschten Chips aus der Log-Datei.\\\\nKlicken Sie dann auf Start!",
          "Log-Datei einlesen Beginn",
          "Log-Datei einlesen Ende",
          "Log-Datei einlesen wurde abgebrochen",
          "Log-Datei wurde eingelesen",
          "Log-Datei wird eingelesen..."};
}

QString TTolvaZielLogDateienForm::Herkunft() const
{
  return MLTranslate("Datei") + ": " + fld_LogDateiName->text();
}

void TTolvaZielLogDateienForm::BuildHerkunft(TBuild &row)
{
  row.Add(VN(fld_LogArt));
  fld_LogArt->addItems(
      {MLTranslate("Notfall-Log-Datei"), MLTranslate("Log-Datei dieses Wettkampfs"), MLTranslate("Andere Datei")});
  Connect(fld_LogArt, &QComboBox::activated, this, [this](int art) {
    fld_LogArt->setCurrentIndex(FArt); // until the other one is open
    art == laAndere ? fld_LogDateiNameRightButtonClick() : UseLog(TLogArt(art));
  });
  row.Add(VN(fld_LogDateiName));
  fld_LogDateiName->setReadOnly(true);
  fld_LogDateiName->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  fld_LogDateiName->SetRightButton("Ordner", "Datei auswaehlen");
  Connect(fld_LogDateiName, &TVNCustomEdit::RightButtonClick, this,
          &TTolvaZielLogDateienForm::fld_LogDateiNameRightButtonClick);
  row.Add(VN(btn_ClearLogDatei), "Loeschen", "Inhalt der Log-Datei loeschen",
          &TTolvaZielLogDateienForm::btn_ClearLogDateiClick);
}

// The emergency log, when it has something for this event.
void TTolvaZielLogDateienForm::DoAfterVisible()
{
  TZielNachlesenForm::DoAfterVisible();
  UseLog(spAuswahl->SelectedKeys().isEmpty() ? laAuslesen : laNotfall);
}

void TTolvaZielLogDateienForm::Bind(TTable &log, TLogArt art) const
{
  if (art == laNotfall)
    WKDaten->CheckNotfallChipLogDB(FormEtappe, log);
  else if (art == laAuslesen)
    WKDaten->CheckChipLogDB(FormEtappe, log);
  else
    BindFile(log, FAndereDatei);
}

void TTolvaZielLogDateienForm::UseLog(TLogArt art)
{
  TTable log;
  RunDBStep([&] { Bind(log, art); });
  FArt = art;
  fld_LogArt->setCurrentIndex(art);
  fld_LogDateiName->setText(JoinPath(log.Folder(), log.TableName() + ".DAT"));
  btn_ClearLogDatei->setEnabled(art == laNotfall);
  NeuLaden();
}

QList<TKarte> TTolvaZielLogDateienForm::LadeKarten()
{
  TTable log;
  Bind(log, FArt);
  OpenDBTable(log);
  return ReadKartenLog(log);
}

void TTolvaZielLogDateienForm::fld_LogDateiNameRightButtonClick()
{
  QString fileName = fld_LogDateiName->text();
  if (SelectFile(this, fileName, {".DAT"}, true, false))
    OpenLogDatei(fileName);
}

void TTolvaZielLogDateienForm::OpenLogDatei(const QString &fileName)
{
  const auto isLog = [&] {
    TTable file, own;
    RunDBStep([&] { Bind(own, laAuslesen); });
    OpenDBTable(own);
    try {
      BindFile(file, fileName);
      file.Open();
      return file.HasField("ChipVersion") && SameTableStructure(file, own);
    } catch (const EDatabaseError &) {
      return false;
    }
  };
  if (!isLog())
    FehlerDlgAbort(this, "Das ist keine passende Log-Datei!");
  FAndereDatei = fileName;
  UseLog(laAndere);
}

void TTolvaZielLogDateienForm::CheckHerkunft()
{
  const QString name = QFileInfo(fld_LogDateiName->text()).completeBaseName();
  if (WKDaten->IsMTWK() && !name.endsWith(strEt) && !name.endsWith(strEt + "_EM") &&
      !FrageDlg(this, "Warnung", "Das ist evtl. die Logdatei einer anderen Etappe.\\\\nWeiter?"))
    Abort();
}

void TTolvaZielLogDateienForm::btn_ClearLogDateiClick()
{
  if (!FrageNeinDlg(this, "Inhalt der Log-Datei loeschen", "Wollen Sie wirklich die Log-Datei loeschen?"))
    return;
  TTable log;
  RunDBStep([&] { Bind(log, laNotfall); });
  OpenDBTable(log);
  EmptyTableExclusive(log);
  NeuLaden();
}
