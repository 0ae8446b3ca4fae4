/*
 * Turns the lines of a report into HTML pages and writes them to files. DoPrint sends each line
 * through PrintReportLine, which opens and closes tables as the kind of line changes and starts a
 * group at a header. HTMLWriter collects the text of one page at a time; EndPage moves it to
 * FPages, and BeginGroup adds the matching entry to FLinks. Files are written only at the end by
 * SavePages, because the navigation needs all the groups.
 */
#include "reports/output/VNReportHTML.h"
#include "platform/files/TextFile.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"
#include "reports/output/OutputFiles.h"
#include "reports/output/VNFilePrintBox.h"

#include <QDir>
#include <QFileInfo>

// How the groups of each kind of list are named: the field that identifies one and the field that users read.
struct TLinkKind {
  int AnchorField, CaptionField;
  bool ShowAnchor;
  MLText Navigation;
};
// Indexed by TeilnReportTyp, so the rows must stay in the order of its values, and a new value
// needs a row here.
static const TLinkKind LinkKinds[] = {
    {0, 0, false, ""},
    {15, 3, false, "Kategorie auswaehlen"},
    {6, 2, true, "Verein auswaehlen"},
    {10, 27, true, "Bahn auswaehlen"},
    {46, 46, false, "Nation auswaehlen"},
    {142, 142, false, "Region auswaehlen"},
};

TVNReportHTML::TVNReportHTML(TVNReportWriter &writer, const QString &wkStr, const QString &leftStr,
                             const QString &rightStr, bool printExtraLine)
    : ReportWriter(writer),
      HTMLWriter(writer, wkStr, leftStr, rightStr, printExtraLine)
{
}

bool TVNReportHTML::Print()
{
  const TWaitCursor wait;
  return RunGuarded([this] {
    TFileStatus status(ReportWriter.ReportForm, MLTranslate(ReportWriter.ListTitel));
    // The status lives only inside this call, so FStatus, which Save uses, is valid only while
    // DoPrint runs.
    FStatus = &status;
    DoPrint();
  });
}

void TVNReportHTML::DoPrint()
{
  const TVNReportWriter &writer = ReportWriter;
  ReportWriter.UploadFiles.clear();
  if (writer.ZeilenListe.isEmpty())
    return;
  FMainName = GetOutputName(writer.HTMLFileNAme, writer.PublishUniqueFileNames);
  const bool hasGroups = std::any_of(writer.ZeilenListe.begin(), writer.ZeilenListe.end(),
                                     [](const TReportZeile &line) { return line.zTyp == ztHeader; });
  FIsSplit = writer.HTMLSeitentrennen && hasGroups;
  // Must be set before the first PrintDateiAnfang, which links the style sheet if there is a name
  // and writes it into the page if not. "Liste.html" gets "Liste.css".
  if (FIsSplit && !writer.HTMLCSSinSeiten)
    HTMLWriter.CSSName = QFileInfo(FMainName).completeBaseName() + ".css";

  HTMLWriter.PrintDateiAnfang();
  // Without groups or header columns the captions stand once at the top; otherwise BeginGroup
  // repeats them under each header.
  if (writer.HeaderLabelListe.IsEmpty() || !hasGroups)
    PrintCaptionTables();
  for (const TReportZeile &line : writer.ZeilenListe) {
    PrintReportLine(line);
    FLast = line;
  }
  EndPage();
  SavePages();
}

// --- lines

void TVNReportHTML::CloseTable()
{
  if (FTable > 0)
    HTMLWriter.PrintTableEnd();
  FTable = 0;
}

void TVNReportHTML::PrintCaptionTables()
{
  int count = 0;
  for (int aznr = 1; aznr <= 5; ++aznr)
    if (ReportWriter.RptLabelListe[aznr].HeaderAusgeben && ReportWriter.RptLineisVisible(aznr)) {
      HTMLWriter.PrintCaptions(aznr);
      ++count;
    }
  if (count > 1 || ReportWriter.HeaderLabelListe.IsEmpty())
    HTMLWriter.PrintBlankLine();
}

void TVNReportHTML::PrintReportLine(const TReportZeile &line)
{
  if (line.IsList()) {
    if (!ReportWriter.RptLineisVisible(line.AZNr()))
      return;
    // Neighbouring lines with the same line definition share one table; another definition closes
    // it and opens its own.
    if (FTable != line.AZNr()) {
      CloseTable();
      FTable = line.AZNr();
      HTMLWriter.PrintTableStart(FTable);
    }
    HTMLWriter.PrintRecord(FTable, line);
    return;
  }
  switch (line.zTyp) {
  case ztHeader:
    if (FLast.zTyp != ztHeader || FLast.Zeilentext != line.Zeilentext) // the same header twice is one group
      BeginGroup(line);
    break;
  case ztLog:
    CloseTable();
    HTMLWriter.PrintLog(line.Text());
    break;
  case ztLeer:
    // Inside a table the gap must be a row. Outside, one that directly follows a group header is
    // dropped.
    if (FTable > 0)
      HTMLWriter.PrintBlankRecord(FTable);
    else if (FLast.zTyp != ztHeader)
      HTMLWriter.PrintBlankLine();
    break;
  case ztStrich:
    CloseTable();
    HTMLWriter.PrintLine();
    break;
  }
}

// What stands before the first group goes on its page.
void TVNReportHTML::BeginGroup(const TReportZeile &header)
{
  CloseTable();
  // FLinks is still empty at the first group, so no page ends there. Later each group ends the
  // page before it, which keeps FPages and FLinks at the same index.
  if (FIsSplit && !FLinks.isEmpty()) {
    EndPage();
    HTMLWriter.PrintDateiAnfang();
  }
  // Only now, because EndPage has just stored the number of the previous group with its page.
  FIdNr = header.IdNr;
  if (const THTMLLink link = GetLink(header); !link.Target.isEmpty()) {
    if (!FIsSplit)
      HTMLWriter.PrintAnchor(link.Target.mid(1));
    FLinks.append(link);
  }
  if (ReportWriter.HeaderLabelListe.IsEmpty() || header.IsBlank())
    return;
  HTMLWriter.PrintHeader(header.Zeilentext);
  PrintCaptionTables();
}

THTMLLink TVNReportHTML::GetLink(const TReportZeile &header) const
{
  static const QRegularExpression count(R"(\s*\(\d+(/\d+)?\)\s*$)"); // "H21 (35)" is listed as "H21"
  const TLinkKind &kind = LinkKinds[ReportWriter.TeilnReportTyp];
  const auto text = [&](int feldId) {
    QString cell = ReportWriter.GetHeaderColumnText(header.Zeilentext, feldId);
    ExtractStyleCodes(cell);
    return cell.remove(count).trimmed();
  };
  const QString anchor = text(kind.AnchorField), caption = text(kind.CaptionField);
  // With ShowAnchor, a caption "Nord" and an anchor "7" give "Nord - 7"; an empty anchor leaves
  // the caption alone.
  THTMLLink link{{}, kind.ShowAnchor && !anchor.isEmpty() ? caption + " - " + anchor : caption, header.Zeilentext};
  if (header.IsBlank()) { // the sums below the last group
    link.Caption = MLTranslate(ReportWriter.ListTitel);
    link.Header = TRptZeile(ReportWriter.HeaderLabelListe.Count(), link.Caption);
  }
  // This link is not in the list yet, so the size of FLinks is the index of its own page. Unsplit
  // plain lists get no target, and BeginGroup then adds no link.
  if (FIsSplit)
    link.Target = GetPageName(FLinks.size());
  else if (ReportWriter.TeilnReportTyp != rtPlain && !header.IsBlank())
    link.Target = '#' + (anchor.isEmpty() ? link.Caption : anchor);
  return link;
}

// --- files

QString TVNReportHTML::GetPageName(int index) const
{
  return QFileInfo(GetSplitFileName(FMainName, index + 1)).fileName();
}

void TVNReportHTML::EndPage()
{
  CloseTable();
  const bool hasLinks = ReportWriter.TeilnReportTyp != rtPlain;
  if (FIsSplit && !hasLinks && !ReportWriter.HTMLCSSinSeiten)
    HTMLWriter.PrintBackLink(QFileInfo(FMainName).fileName());
  FPages.append({HTMLWriter.PrintDateiEnde(), FIdNr});
}

// Letters that the 8-bit page lacks are written as numbers, so that every name is right there too.
static QByteArray EncodeHtmlAnsi(const QString &text)
{
  QByteArray bytes;
  // Goes by whole code points, so a letter outside the 16-bit range gives one number, not two.
  // 0x80 to 0x9F differ between Unicode and windows-1252 and are written as numbers as well;
  // U+20AC becomes "&#8364;".
  for (const char32_t letter : text.toStdU32String())
    if (letter < 0x80 || (letter >= 0xA0 && letter <= 0xFF))
      bytes += char(letter);
    else
      bytes += "&#" + QByteArray::number(uint(letter)) + ';';
  return bytes;
}

void TVNReportHTML::Save(const QString &name, const QString &content, int idNr)
{
  FStatus->ShowFile(name);
  SaveOutputFile(ReportWriter, {name, idNr},
                 ReportWriter.HTMLExportUTF8 ? EncodeText(content, TEncoding::Utf8Bom) : EncodeHtmlAnsi(content));
}

// The navigation lists all groups, so it comes into the pages when the last one is known. A page that has its style
// sheet inside goes out alone, by e-mail: there the links would lead nowhere.
void TVNReportHTML::SavePages()
{
  const TLinkKind &kind = LinkKinds[ReportWriter.TeilnReportTyp];
  const bool hasLinks = ReportWriter.TeilnReportTyp != rtPlain && !FLinks.isEmpty();
  const bool isAlone = FIsSplit && ReportWriter.HTMLCSSinSeiten;
  const QString navigation =
      hasLinks && !isAlone ? HTMLWriter.GetLinkLeiste(kind.Navigation, FLinks) + "\r\n" : QString();
  for (TPage &page : FPages)
    page.Content.insert(page.Content.lastIndexOf("</body>"), navigation);
  // Has to come before any Save, since the new pages use the same split names.
  DeleteSplitFiles(FMainName);
  if (!FIsSplit) {
    Save(FMainName, FPages[0].Content);
    return;
  }
  for (int i = 0; i < FPages.size(); ++i)
    Save(GetSplitFileName(FMainName, i + 1), FPages[i].Content, FPages[i].IdNr);
  // With navigation the main file only forwards to the first page. A plain list gets a table of
  // links there instead, to which the back links of its pages lead.
  if (hasLinks)
    Save(FMainName, HTMLWriter.PrintAutoLink(GetPageName(0)));
  else {
    HTMLWriter.PrintDateiAnfang();
    HTMLWriter.PrintLinkTable(FLinks);
    Save(FMainName, HTMLWriter.PrintDateiEnde());
  }
  // The pages link the style sheet by its bare name, so it must lie in the folder of the main
  // file.
  if (!HTMLWriter.CSSName.isEmpty())
    Save(QFileInfo(FMainName).dir().filePath(HTMLWriter.CSSName), HTMLWriter.StyleSheet());
}
