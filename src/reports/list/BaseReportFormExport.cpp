// The export of a list as CSV, press text or IOF XML.

#include "reports/list/BaseReportForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/TeilnExport.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/FileBytes.h"
#include "platform/files/FileError.h"
#include "platform/files/TextFile.h"
#include "reports/output/ExportDLL.h"
#include "reports/output/OutputFiles.h"
#include "reports/output/VNExportForm.h"

#include <QScopeGuard>

namespace {
constexpr char LineEnd[] = "\r\n";

bool IsXML(TExportTyp typ)
{
  return typ == TExportTyp::XML || typ == TExportTyp::XML3;
}

QByteArray Encode(const QString &text, const TVNReportWriter &writer)
{
  if (IsXML(writer.ExportTyp))
    return EncodeXML(text, writer.XMLExportUtf8);
  return writer.ExportTyp == TExportTyp::prtxt ? EncodeText(text, TEncoding::Utf8Bom) : EncodePlainFile(writer, text);
}

// Results with split times are large: none of this text is copied.
void AddElements(QString &text, QStringList elements, const QString &xmlListenTyp)
{
  elements.removeAll(QString());
  for (const QString &element : InXMLV3Order(std::move(elements), xmlListenTyp))
    (text += element) += LineEnd;
}
} // namespace

void TBaseReportForm::UseXMLExport(const QString &listenTyp, const QString &gruppe)
{
  UseCSVExport();
  ReportWriter.AllowXML3 = true;
  xmlListenTyp = listenTyp;
  xmlxtHeader = gruppe;
}

void TBaseReportForm::UsePresseExport()
{
  miExport->show();
  FIsPresseExport = true;
}

void TBaseReportForm::ExportReport()
{
  if (FIsPresseExport)
    ReportWriter.ExportTyp = TExportTyp::prtxt;
  if (Ausgabe[agExport].ShowDialog) {
    AskUser(agExport, *CreateDlg<TVNExportForm>(this, ReportWriter));
    ReportWriter.SaveExportSettings();
  }
  ReportWriter.UploadFiles.clear();
  WriteExportFile();
  ReportWriter.UploadFiles = {{LastExportDateiName}};
  // What the library does on this computer does not need the network.
  const bool isUploaded = !ReportWriter.ExportToWeb || RunGuarded([this] {
    Upload(agExport, ReportWriter, ReportWriter.ExportHost, [this] { ReportWriter.SaveExportSettings(); });
  });
  if (ReportWriter.ExportToDLL)
    ExecuteExportDLL(this, AppCfg->ExportDLL, LastExportDateiName);
  if (!isUploaded)
    Abort();
}

void TBaseReportForm::WriteExportFile()
{
  QString text;
  RunWithNewLines([&] {
    const auto closeBox = qScopeGuard([this] { FProgress.reset(); });
    FProgress = ShowBar("Anzahl uebertragene Saetze:", ReportWriter.CountzTypRecords(rpt_ztExport));
    text = GetExportText();
  });
  LastExportDateiName = ReportWriter.GetExportDateiname();
  StoreFile(LastExportDateiName, Encode(text, ReportWriter));
}

void TBaseReportForm::StoreFile(const QString &fileName, const QByteArray &content)
{
  MLText failure = "Datei konnte nicht geoeffnet werden:";
  try {
    TNewFile file(fileName);
    failure = "Laufwerk nicht bereit";
    file.Write(content);
    file.Finish();
  } catch (const EFileError &error) {
    FehlerDlgAbort(this, MLTranslate(failure) + '\n' + error.Message);
  }
  MerkeExport(fileName, content);
}

QString TBaseReportForm::GetExportText()
{
  return IsXML(ReportWriter.ExportTyp) ? GetXMLText() : GetCSVText();
}

QString TBaseReportForm::GetCSVText()
{
  QString text = LoadExportCSVLabel() + LineEnd;
  for (const TReportZeile &line : QList(ReportWriter.ZeilenListe)) // a log may grow meanwhile
    if (IsExported(line)) {
      FProgress->StepStatus(true);
      text += LoadExportCSVLine(line.IdNr) + LineEnd;
    }
  return text;
}

QString TBaseReportForm::GetXMLText()
{
  if (xmlListenTyp.isEmpty())
    FehlerDlgAbort(this, "XML Document type nicht definiert");
  DoBeforeExportXML();
  QString text = LoadExportXMLStart().trimmed() + LineEnd, groupEnd;
  QStringList elements;
  const auto endGroup = [&] {
    AddElements(text, std::exchange(elements, {}), xmlListenTyp);
    text += std::exchange(groupEnd, {});
  };
  for (const TReportZeile &line : QList(ReportWriter.ZeilenListe))
    if (line.zTyp == ztHeader && !xmlxtHeader.isEmpty()) {
      endGroup();
      if (line.IdNr < 0) // only ends the group before it
        continue;
      text += XMLStartTag(xmlxtHeader) + LineEnd + LoadExportXMLGroup(line.IdNr) + LineEnd;
      groupEnd = XMLEndTag(xmlxtHeader) + LineEnd;
    } else if (IsExported(line)) {
      FProgress->StepStatus(true);
      elements += LoadExportXMLLine(line.IdNr);
    }
  endGroup();
  text += XMLEndTag(xmlListenTyp) + LineEnd;
  return text;
}

// The event comes with its stage where the user can choose one.
QString TBaseReportForm::LoadExportXMLStart()
{
  if (ReportWriter.ExportTyp == TExportTyp::XML)
    return WriteXMLPrologIOF2(xmlListenTyp, ReportWriter.XMLExportUtf8);
  const QString head = WriteXMLPrologIOF3(xmlListenTyp, ReportWriter.XMLExportUtf8).trimmed() + LineEnd;
  if (!xml3IncludeEvent || !WKDaten)
    return head;
  return head + WKDaten->LoadExportXMLV3WK(fld_MT->isHidden() ? 0 : FormEtappe, xml3EventId);
}

QString TBaseReportForm::LoadExportCSVLabel()
{
  FehlerDlgAbort(this, "Interner Fehler: Abstrakte Methode");
}

QString TBaseReportForm::LoadExportCSVLine(int)
{
  FehlerDlgAbort(this, "Interner Fehler: Abstrakte Methode");
}

QString TBaseReportForm::LoadExportXMLLine(int)
{
  FehlerDlgAbort(this, "Interner Fehler: Abstrakte Methode");
}
