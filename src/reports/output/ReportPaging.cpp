#include "reports/output/ReportPaging.h"

#include <cmath>

namespace {

class TPaging
{
public:
  TPaging(const TVNReportWriter &writer, const TPagingSetup &setup)
      : FWriter(writer),
        FLines(writer.ZeilenListe),
        FSetup(setup),
        FPosY(setup.DruckHoehe + 1)
  {
  }

  QList<TReportPage> Run()
  {
    SkipLayoutLines();
    for (; FIndex < FLines.size(); ++FIndex) {
      if (IsPageDue()) {
        SkipLayoutLines();
        if (FIndex == FLines.size())
          break;
        StartPage();
      }
      PlaceReportLine();
      const int type = FLines[FIndex].zTyp;
      FAtStart = FAtStart && (type == ztLeer || type == ztFF || type == ztCondFF || type == ztResetPageNo);
    }
    return FPages;
  }

private:
  const TVNReportWriter &FWriter;
  const QList<TReportZeile> &FLines;
  const TPagingSetup &FSetup;
  QList<TReportPage> FPages;
  int FIndex = 0;
  int FPosY;
  int FNumber = 0;
  bool FAtStart = true;
  int FHeader = -1; // the last group header placed
  QList<int> FSubHeaders;

  static bool IsLayoutLine(int type) { return type >= ztLeer && type <= ztResetPageNo; }

  int HalfLine() const { return int(std::lrint(FSetup.DefLineH / 2.0)); }

  int HeightOf(const TReportZeile &line) const
  {
    switch (line.zTyp) {
    case ztLeer:
      return HalfLine();
    case ztStrich:
      return FSetup.DefLineH;
    case ztFF:
    case ztCondFF:
    case ztResetPageNo:
      return 0;
    case ztLog:
      return std::max(FSetup.DefLineH, FWriter.LabelListeOf(line).prLineH);
    default:
      return FWriter.LabelListeOf(line).prLineH;
    }
  }

  // Do the current line and the next ones fit on this page? Names that go on below their line belong to it.
  bool Fits(int next) const
  {
    int end = FPosY;
    for (int i = FIndex; i < FLines.size() && end <= FSetup.DruckHoehe; ++i) {
      if (i > FIndex && FLines[i].IdNr != IdNrRest && --next < 0)
        break;
      end += HeightOf(FLines[i]);
    }
    return end <= FSetup.DruckHoehe;
  }

  // A page never begins with blank lines, rules or breaks.
  void SkipLayoutLines()
  {
    for (; FIndex < FLines.size() && IsLayoutLine(FLines[FIndex].zTyp); ++FIndex)
      if (FLines[FIndex].zTyp == ztResetPageNo)
        FNumber = 0;
  }

  bool IsPageDue()
  {
    const TReportZeile &line = FLines[FIndex];
    switch (line.zTyp) {
    case ztHeader:
      return !Fits(5) || IsTrennseite();
    case ztFF:
      return true;
    case ztCondFF: {
      bool isNumber = false;
      const int count = line.Text().trimmed().toInt(&isNumber);
      return !Fits(isNumber ? std::min(count, int(FLines.size())) : 1);
    }
    case ztResetPageNo:
      FNumber = 0;
      return false;
    default:
      return !Fits(line.IdNr == IdNrRest ? 0 : 1); // the line before has kept its room
    }
  }

  bool IsTrennseite() const { return FLines[FIndex].zTyp == ztHeader && FSetup.SeitenTrennen && !FAtStart; }

  void Place(TPageLineKind kind, int line, int height)
  {
    FPages.last().Lines.append({kind, line, FPosY, height});
    FPosY += height;
  }

  void StartPage()
  {
    const TReportZeile &first = FLines[FIndex];
    FPages.append({++FNumber, IsTrennseite(), first.zTyp == ztHeader ? first.IdNr : IdNrNone, {}});
    FPosY = 0;
    if (FSetup.DoPrintHeader) {
      FPosY = FSetup.HeadH;
      for (int aznr = 1; aznr <= 5; ++aznr)
        if (FWriter.RptLabelListe[aznr].HeaderAusgeben)
          Place(TPageLineKind::Captions, aznr, FSetup.DefLineH);
      FPosY += FSetup.DefLineH;
    }
    if (first.zTyp == ztHeader || FHeader < 0)
      return;
    Place(TPageLineKind::Continued, FHeader, FWriter.HeaderLabelListe.prLineH);
    FPosY += HalfLine();
    for (const int line : FSubHeaders)
      Place(TPageLineKind::SubHeader, line, HeightOf(FLines[line]));
    if (!FSubHeaders.isEmpty())
      FPosY += FSetup.DefLineH;
  }

  void PlaceReportLine()
  {
    const TReportZeile &line = FLines[FIndex];
    if (line.zTyp == ztHeader)
      BeginGroup(line);
    const int height = HeightOf(line);
    if (line.zTyp == ztLeer || height == 0)
      FPosY += height;
    else
      Place(TPageLineKind::Report, FIndex, height);
  }

  void BeginGroup(const TReportZeile &header)
  {
    FHeader = header.IsBlank() ? -1 : FIndex;
    FSubHeaders.clear();
    if (!FWriter.SubHeaderAktiv)
      return;
    for (int i = FIndex + 1; i < FLines.size() && FLines[i].zTyp != ztHeader; ++i) {
      if (!FLines[i].IsList() && !FSubHeaders.isEmpty())
        break;
      if (FLines[i].zTyp == ztList + FWriter.SubHeaderLabelNr)
        FSubHeaders.append(i);
    }
  }
};

} // namespace

QList<TReportPage> PageReport(const TVNReportWriter &writer, const TPagingSetup &setup)
{
  return TPaging(writer, setup).Run();
}
