#include "imports/lists/OLRptImportBaseForm.h"

#include "eventdb/event/UrWKDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/messages/Wartebox.h"
#include "imports/Import.h"
#include "imports/ImportLauf.h"
#include "shell/events/WKQuestions.h"

TOLRptImportBaseForm::~TOLRptImportBaseForm() = default;

void TOLRptImportBaseForm::UseImport(int reportId, const MLText &caption, int helpContext)
{
  HelpContext = helpContext;
  UseListen({{reportId, caption}});
  IsWorkReport = true;
  BuildAtOpening = false;
  HideLabels();
}

void TOLRptImportBaseForm::DoAfterVisible()
{
  if (!Start())
    QMetaObject::invokeMethod(this, &QWidget::close, Qt::QueuedConnection);
}

void TOLRptImportBaseForm::miRefreshClick()
{
  Start();
}

bool TOLRptImportBaseForm::Start()
{
  ImportHandler.emplace(GetIniDateiName()); // in which the dialog has left the choices
  ImportHandler->ReadFromIni();
  return Frage() && IsFrei() && DoRefresh();
}

bool TOLRptImportBaseForm::Frage()
{
  TImportProtokoll protokoll(ReportWriter);
  const auto [meldungen, auslesungen] = CreateImport(protokoll)->Verlust();
  const MLText gewarnt = "Dieser Import koennte durch Fehler in der Import-Datei Ihre Daten beschaedigen.\\\\n"
                         "Wissen Sie genau, was Sie tun?";
  QString verlust;
  for (const auto &[text, anzahl] : {std::pair("Dieser Import loescht alle Meldungen:", meldungen),
                                     std::pair("Dieser Import loescht auch alle Auslesungen:", auslesungen)})
    if (anzahl > 0)
      verlust += MLTranslate(text) + " " + QString::number(anzahl) + "\r\n";
  return verlust.isEmpty() ? FrageDlg(this, FormCaption, gewarnt)
                           : FrageNeinDlg(this, FormCaption, verlust + "\r\n" + MLTranslate(gewarnt));
}

bool TOLRptImportBaseForm::IsFrei()
{
  if (!NeedsExclusive || !HasOpenTables(Daten()->aktWKVerz))
    return true;
  FehlerDlg(this, "Fuer diese Aufgabe wird exclusiver Zugriff auf die Daten benoetigt.\\\\n"
                  "Beenden Sie alle anderen Programme, die auf diesen Wettkampf zugreifen.");
  return false;
}

void TOLRptImportBaseForm::WriteEinstellungen(const TImport &import, TImportProtokoll &protokoll)
{
  protokoll.Titel("Einstellungen");
  protokoll.Log(MLTranslate("Datei") + " " + import.Datei());
  for (const QString &zeile : ImportHandler->ImportOptions)
    protokoll.Log(zeile);
}

void TOLRptImportBaseForm::LoadReport()
{
  TImportProtokoll protokoll(ReportWriter);
  const auto import = CreateImport(protokoll);
  WriteEinstellungen(*import, protokoll);
  TWartebox box(this, "Importiere neue Daten ...", FormCaption);
  box.OfferCancel();
  box.Show();
  RunImport(*import, box);
}
