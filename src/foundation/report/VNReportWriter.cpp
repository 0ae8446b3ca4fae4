#include "foundation/report/VNReportWriter.h"
#include "foundation/report/VNReportGrid.h"
#include "foundation/text/Allgemein.h"
#include "platform/windows/Feedback.h"

MLText BannerText;

bool TReportZeile::IsBlank() const
{
  return std::all_of(Zeilentext.begin(), Zeilentext.end(),
                     [](const QString &cell) { return cell.trimmed().isEmpty(); });
}

static const TLayoutKind ReportKind = {
    ".vnrpt",   "L0_Line1", {"Printer", "PDF", "Header", "Line1", "Line2", "Line3", "Line4", "Line5", "Pictures"},
    "00000000", "99999999", "Neues Layout"};

TVNReportWriter::TVNReportWriter(QWidget *reportForm, TVNReportGrid *reportGrid)
    : TLayoutFile(reportForm, ReportKind),
      ReportGrid(reportGrid)
{
  ConnectPreview();
}

TVNReportWriter::~TVNReportWriter()
{
  if (ReportGrid)
    ReportGrid->Disconnect();
}

// Comments and messages have line breaks; a cell is one line in every output.
static bool HasLineBreak(const QString &text)
{
  return std::any_of(text.begin(), text.end(), [](QChar letter) { return letter >= '\t' && letter <= '\r'; });
}

// --- building

void TVNReportWriter::BeginUpdate()
{
  if (ReportGrid)
    ReportGrid->BeginUpdate(IsLogWindow);
}

void TVNReportWriter::EndUpdate()
{
  if (!IsLogWindow || ZeilenListe.isEmpty() || ZeilenListe.last().zTyp != ztLeer) // a log keeps its lines
    WriteLeer();
  if (!ReportGrid)
    return;
  if (!IsLogWindow) {
    CalcSizes(); // the list may have changed columns and captions
    ReportGrid->SetRowCount(ZeilenListe.size());
  }
  ReportGrid->EndUpdate(IsLogWindow);
}

void TVNReportWriter::ClearReport()
{
  ZeilenListe.clear();
  if (ReportGrid)
    ReportGrid->SetRowCount(0);
  WriteLeer();
}

void TVNReportWriter::RefreshReport()
{
  if (ReportGrid)
    ReportGrid->Refresh();
}

void TVNReportWriter::AddRptZeile(int zTyp, const TRptZeile &line, int idNr)
{
  ZeilenListe.append({zTyp, idNr, line});
  for (int i = 0; i < line.size(); ++i)
    if (HasLineBreak(line[i]))
      ZeilenListe.last().Zeilentext[i] = line[i].simplified();
  if (IsLogWindow && ReportGrid)
    ReportGrid->AddRow();
}

// A fifth of the limit at once, so that a long log is not moved with every line.
void TVNReportWriter::LimitLog()
{
  if (!IsLogWindow || ZeilenListe.size() <= LogLinesLimit)
    return;
  const int count = std::min(int(ZeilenListe.size()), LogLinesLimit / 5);
  ZeilenListe.remove(0, count);
  if (ReportGrid)
    ReportGrid->RemoveFirstRows(count);
}

void TVNReportWriter::ShowEndOfLog()
{
  if (!IsLogWindow || !ReportGrid)
    return;
  ReportGrid->ScrollToEnd();
  constexpr int Shown = 40; // often enough for the eye; painting each of thousands of lines would take its time
  if (FLastShown.isValid() && FLastShown.elapsed() < Shown)
    return;
  ProcessMessages();
  FLastShown.start();
}

// --- lines

TRptZeile TVNReportWriter::InitRptZeile(int aznr) const
{
  return RptLabelListe[aznr].InitRptZeile();
}

bool TVNReportWriter::WriteRptColumn(int aznr, TRptZeile &line, const QString &text, int feldId, int index) const
{
  return RptLabelListe[aznr].WriteRptColumn(line, text, feldId, index);
}

QString TVNReportWriter::GetRptColumnText(int aznr, const TRptZeile &line, int feldId, int index) const
{
  return RptLabelListe[aznr].GetRptColumnText(line, feldId, index);
}

QString TVNReportWriter::GetHeaderColumnText(const TRptZeile &line, int feldId, int index) const
{
  return HeaderLabelListe.GetRptColumnText(line, feldId, index);
}

// The hidden end of a series is not kept while it is empty: it would be more than half of a list of punches.
void TVNReportWriter::WriteList(int aznr, const TRptZeile &line, int idNr)
{
  const TRptLabelListe &columns = RptLabelListe[aznr];
  int kept = int(line.size());
  while (kept > 0 && kept <= columns.Count() && line[kept - 1].isEmpty() && !columns[kept - 1].ShowField)
    --kept;
  AddRptZeile(ztList + aznr, kept < line.size() ? line.first(kept) : line, idNr);
  LimitLog();
}

void TVNReportWriter::WriteHeader(const TRptZeile &line, int idNr)
{
  AddRptZeile(ztHeader, line, idNr);
}

void TVNReportWriter::WriteLeer()
{
  AddRptZeile(ztLeer, {}, IdNrNone);
}

void TVNReportWriter::WriteStrich()
{
  AddRptZeile(ztStrich, {" "}, IdNrNone);
}

void TVNReportWriter::WriteFF()
{
  AddRptZeile(ztFF, {}, IdNrNone);
}

void TVNReportWriter::WriteCondFF(int lines)
{
  AddRptZeile(ztCondFF, {QString::number(lines)}, IdNrNone);
}

void TVNReportWriter::ResetPageNo()
{
  AddRptZeile(ztResetPageNo, {}, IdNrNone);
}

void TVNReportWriter::WriteLog(const QString &text, bool online, int idNr)
{
  if (text.isEmpty())
    return;
  AddRptZeile(ztLog, {text}, idNr);
  LimitLog();
  EnsureLineWidth(int(text.size()) * ColW);
  if (online)
    ShowEndOfLog();
}

void TVNReportWriter::WriteLogFormat(const TRptZeile &line, bool online, int idNr)
{
  AddRptZeile(ztList + 1, line, idNr);
  LimitLog();
  if (online)
    ShowEndOfLog();
}

// --- questions

int TVNReportWriter::CountzTypRecords(int zTyp) const
{
  if (!HasColumns(zTyp))
    return 0;
  return int(std::count_if(ZeilenListe.begin(), ZeilenListe.end(),
                           [&](const TReportZeile &line) { return line.zTyp == zTyp && line.IdNr >= 0; }));
}

TRptZeile TVNReportWriter::FindFirstzTypLine(int zTyp) const
{
  if (HasColumns(zTyp))
    for (const TReportZeile &line : ZeilenListe)
      if (line.zTyp == zTyp && (line.IdNr > 0 || line.IdNr == IdNrSample))
        return line.Zeilentext;
  return {};
}

// Only headers and data lines stand for records.
bool TVNReportWriter::HasColumns(int zTyp) const
{
  if (zTyp == ztHeader)
    return !HeaderLabelListe.IsEmpty();
  return zTyp > ztList && zTyp <= ztList + 5 && !RptLabelListe[zTyp - ztList].IsEmpty();
}

bool TVNReportWriter::RptLineisVisible(int aznr) const
{
  return RptLabelListe[aznr].IsVisible();
}

int TVNReportWriter::GetAnzReihenFelder(int aznr, int feldId) const
{
  return RptLabelListe[aznr].GetAnzReihenFelder(feldId);
}

QString TVNReportWriter::GetExportDateiname() const
{
  const QString name = ExportTyp == TExportTyp::CSV     ? CSVFilename
                       : ExportTyp == TExportTyp::prtxt ? PresseExportFilename
                                                        : XMLFilename;
  return ExportUniqueFileNames ? InsertFileNamePrefix(GetTimeStamp(), name) : name;
}

// --- captions

bool TVNReportWriter::UpdateRptColumnHeader(int aznr, const QString &text, int feldId, int index)
{
  return RptLabelListe[aznr].UpdateRptColumnHeader(text, feldId, index);
}

bool TVNReportWriter::IsDefaultHeader(int aznr, int feldId, int index) const
{
  return RptLabelListe[aznr].IsDefaultHeader(feldId, index);
}

// --- the layout

void TVNReportWriter::ClearReportLayout()
{
  HTMLColorZeile = {};
  for (TRptLabelListe &columns : RptLabelListe) {
    columns.Clear();
    columns.ClearSerienSpalten();
    columns.HeaderAusgeben = false;
  }
  GrafikListe.clear();
}

// Each layout has an order of its own, and a log is not built again.
void TVNReportWriter::FollowColumns(const std::array<TRptLabelListe, 6> &before)
{
  for (TReportZeile &line : ZeilenListe) {
    const TRptLabelListe &old = before[line.AZNr()], &columns = LabelListeOf(line);
    if ((line.zTyp != ztHeader && !line.IsList()) || old.IsEmpty() || columns.IsEmpty())
      continue;
    const TRptZeile cells = std::exchange(line.Zeilentext, columns.InitRptZeile());
    for (int i = 0; i < std::min(old.Count(), int(cells.size())); ++i)
      if (!cells[i].isEmpty())
        columns.WriteRptColumn(line.Zeilentext, cells[i], old[i].FeldId, old[i].SerienIndex);
  }
}
