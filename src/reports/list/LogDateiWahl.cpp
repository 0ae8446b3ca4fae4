/*
 * Lets the user choose which log table a window reads, and shows its path. Each choice ends in
 * Use, which binds the table, remembers the kind, updates the controls and calls OnChanged; the
 * window then binds its own table through Bind. A file picked by hand first passes the check in
 * OpenDatei. Build must run before Use, since the controls are created there.
 */
#include "reports/list/LogDateiWahl.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNCustomEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/files/Paths.h"
#include "shell/forms/VNFileForm.h"

#include <QFileInfo>

static void BindFile(TTable &log, const QString &fileName)
{
  const QFileInfo file(fileName);
  // The complete base name drops just the last suffix, so "Chips.2.DAT" becomes table "Chips.2".
  log.Bind(file.absolutePath(), file.completeBaseName());
}

TLogDateiWahl::TLogDateiWahl(QWidget *window, const TCfg &cfg)
    : FWindow(window),
      FCfg(cfg)
{
}

void TLogDateiWahl::Build(TBuild &row)
{
  row.Add(VN(fld_LogArt));
  fld_LogArt->addItem(MLTranslate("Notfall-Log-Datei"), laNotfall);
  if (FCfg.OffersEigene)
    fld_LogArt->addItem(MLTranslate("Log-Datei dieses Wettkampfs"), laEigene);
  fld_LogArt->addItem(MLTranslate("Andere Datei"), laAndere);
  Connect(fld_LogArt, &QComboBox::activated, this, [this](int index) {
    const TArt art = TArt(fld_LogArt->itemData(index).toInt());
    // The box has already moved to the new entry when this runs. It goes back to the log in use,
    // so that a cancelled or refused choice leaves it showing the truth; Use sets it on success.
    fld_LogArt->setCurrentIndex(fld_LogArt->findData(FArt)); // until the other one is open
    art == laAndere ? SelectDatei() : Use(art);
  });
  row.Add(VN(fld_LogDateiName));
  fld_LogDateiName->setReadOnly(true);
  fld_LogDateiName->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  fld_LogDateiName->SetRightButton("Ordner", "Datei auswaehlen");
  Connect(fld_LogDateiName, &TVNCustomEdit::RightButtonClick, this, [this] { SelectDatei(); });
  row.Add(VN(btn_ClearLogDatei), "Loeschen", "Inhalt der Log-Datei loeschen", [this] { Leeren(); });
}

void TLogDateiWahl::Bind(TTable &log, TArt art) const
{
  if (art == laAndere)
    BindFile(log, FAndereDatei);
  else
    (art == laNotfall ? FCfg.Notfall : FCfg.Eigene)(log);
}

void TLogDateiWahl::Use(TArt art)
{
  // This table is bound only to learn the folder and name to show; it is not opened here.
  TTable log;
  RunDBStep([&] { Bind(log, art); });
  FArt = art;
  fld_LogArt->setCurrentIndex(fld_LogArt->findData(art));
  fld_LogDateiName->setText(JoinPath(log.Folder(), log.TableName() + ".DAT"));
  // Emptying is offered for the emergency log alone, and Leeren binds that one whatever is chosen.
  btn_ClearLogDatei->setEnabled(art == laNotfall);
  FCfg.OnChanged();
}

void TLogDateiWahl::SelectDatei()
{
  QString fileName = fld_LogDateiName->text();
  if (SelectFile(FWindow, fileName, {".DAT"}, true, false))
    OpenDatei(fileName);
}

void TLogDateiWahl::OpenDatei(const QString &fileName)
{
  // The tables live only inside the lambda, so they are gone before Use binds the chosen file.
  const auto isLog = [&] {
    TTable file, own;
    // The event's log is the pattern for the structure, so FCfg.Eigene must be set even if
    // OffersEigene is false.
    RunDBStep([&] { Bind(own, laEigene); });
    OpenDBTable(own);
    // An error in the chosen file just means that it is no log. The event's own log is opened
    // outside the try, so its errors are not mistaken for that.
    try {
      BindFile(file, fileName);
      file.Open();
      return file.HasField(FCfg.Feld) && SameTableStructure(file, own);
    } catch (const EDatabaseError &) {
      return false;
    }
  };
  if (!isLog())
    FehlerDlgAbort(FWindow, "Das ist keine passende Log-Datei!");
  // Has to be set before Use, because Bind takes the file name from it.
  FAndereDatei = fileName;
  Use(laAndere);
}

QString TLogDateiWahl::Herkunft() const
{
  return MLTranslate("Datei") + ": " + fld_LogDateiName->text();
}

void TLogDateiWahl::CheckEtappe(int etappe) const
{
  const QString name = QFileInfo(fld_LogDateiName->text()).completeBaseName(), nr = QString::number(etappe);
  // In an event of several stages the name should end in the stage number: for stage 2, "Log2" and
  // "Log2_EM" pass without a question.
  if (WKDaten->IsMTWK() && !name.endsWith(nr) && !name.endsWith(nr + "_EM") &&
      !FrageDlg(FWindow, "Warnung", "Das ist evtl. die Logdatei einer anderen Etappe.\\\\nWeiter?"))
    Abort();
}

void TLogDateiWahl::Leeren()
{
  if (!FrageNeinDlg(FWindow, "Inhalt der Log-Datei loeschen", "Wollen Sie wirklich die Log-Datei loeschen?"))
    return;
  TTable log;
  RunDBStep([&] { Bind(log, laNotfall); });
  OpenDBTable(log);
  EmptyTableExclusive(log);
  // The choice is the same but the content is gone, so the window has to read it again.
  FCfg.OnChanged();
}
