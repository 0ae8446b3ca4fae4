#include "kit/ReportKit.h"
#include "kit/TestKit.h"
#include "reports/output/ReportPaging.h"

// Lines of 10, group headers of 20, captions and page headers of none: a page of 100 holds ten lines.
class PagingTest : public TAppTest
{
protected:
  PagingTest()
  {
    AddColumn(Writer.HeaderLabelListe, "Kategorie", 1, 0, 100);
    AddColumn(Writer.RptLabelListe[1], "Name", 1, 0, 100);
    AddColumn(Writer.RptLabelListe[2], "Lauf", 1, 0, 100);
    Writer.HeaderLabelListe.prLineH = 20;
    Writer.RptLabelListe[1].prLineH = Writer.RptLabelListe[2].prLineH = 10;
  }

  // h header, i empty header, 1 and 2 data lines, + names that go on below theirs, l log, . blank, - rule, f page
  // break, c5 conditional one, r restart
  void Write(const QString &lines)
  {
    Writer.ZeilenListe.clear();
    for (int i = 0; i < lines.size(); ++i) {
      const int count = i + 1 < lines.size() ? lines[i + 1].digitValue() : 0;
      switch (lines[i].toLatin1()) {
      case 'h':
        Writer.WriteHeader({"H21"}, 1);
        break;
      case 'i':
        Writer.WriteHeader({}, IdNrNone);
        break;
      case '1':
        Writer.WriteList(1, {"Meier"}, 1);
        break;
      case '+':
        Writer.WriteList(1, {"Kohlhaase"}, IdNrRest);
        break;
      case '2':
        Writer.WriteList(2, {"Lauf"}, 1);
        break;
      case 'l':
        Writer.WriteLog("Text");
        break;
      case '.':
        Writer.WriteLeer();
        break;
      case '-':
        Writer.WriteStrich();
        break;
      case 'f':
        Writer.WriteFF();
        break;
      case 'c':
        Writer.WriteCondFF(count);
        ++i;
        break;
      case 'r':
        Writer.ResetPageNo();
        break;
      }
    }
  }

  // "1:h.1|2:(h)11": the number of each page and what stands on it; (h) is a continued header, [2] a repeated line,
  // "!" marks a page that begins a group of its own
  QString Pages()
  {
    QString text;
    for (const TReportPage &page : PageReport(Writer, Setup)) {
      text += (text.isEmpty() ? "" : "|") + QString::number(page.Number) + (page.IsTrennseite ? "!" : ":");
      for (const TPageLine &line : page.Lines) {
        const int type = line.Kind == TPageLineKind::Captions ? 0 : Writer.ZeilenListe[line.Line].zTyp;
        const QString letter = type == ztHeader   ? "h"
                               : type == ztLog    ? "l"
                               : type == ztStrich ? "-"
                                                  : QString::number(type % 100);
        text += line.Kind == TPageLineKind::Continued   ? "(h)"
                : line.Kind == TPageLineKind::SubHeader ? '[' + letter + ']'
                : line.Kind == TPageLineKind::Captions  ? "C" + QString::number(line.Line)
                                                        : letter;
        EXPECT_LE(line.Top + line.Height, Setup.DruckHoehe);
      }
    }
    return text;
  }

  TVNReportWriter Writer;
  TPagingSetup Setup{100, 10, 0, false, false};
};

TEST_F(PagingTest, Pages)
{
  const struct {
    const char *Lines, *Pages;
  } cases[] = {
      {"", ""},
      {"..-fc3r", ""},                            // nothing to print
      {"..f-1", "1:1"},                           // no page begins with what only separates
      {"11111111111", "1:111111111|2:11"},        // no line stands alone on the last page
      {"1111111111", "1:1111111111"},             //
      {"1111h11111", "1:1111|2:h11111"},          // a header and the five lines after it
      {"111h11111", "1:111h11111"},               //
      {"1111h", "1:1111h"},                       //
      {"h111111111111", "1:h1111111|2:(h)11111"}, // the group goes on
      {"hi111111111111", "1:hh11111|2:1111111"},  // an empty header ends it
      {"11111.c4111", "1:11111111"},              //
      {"111111.c41111", "1:111111|2:1111"},       // the blank line counts too
      {"111f111", "1:111|2:111"},                 //
      {"111rf111f1", "1:111|1:111|2:1"},          //
      {"111fr..111", "1:111|1:111"},              // a restart among the lines passed over
      {"1111111111.", "1:111111111|2:1"},         // the line below it counts even when it is blank
      {"11111-l1", "1:11111-l1"},                 //
      {"111111111+1", "1:11111111|2:111"},        // a name is not torn
      {"111111c31+1+11", "1:111111|2:111111"},    // and does not take the room of the next lines
  };
  for (const auto &c : cases) {
    Write(c.Lines);
    EXPECT_EQ(Pages(), c.Pages) << c.Lines;
  }
}

TEST_F(PagingTest, EveryGroupOnItsOwnPage)
{
  Setup.SeitenTrennen = true;
  Write(".h1.fh1h1");
  EXPECT_EQ(Pages(), "1:h1|2!h1|3!h1"); // and no empty page between a break and a group
}

TEST_F(PagingTest, SubHeadersAreRepeatedWithTheirOwnGroup)
{
  Writer.SubHeaderAktiv = true;
  Writer.SubHeaderLabelNr = 2;
  Write("h.2211111111h111111111");
  EXPECT_EQ(Pages(), "1:h221111|2:(h)[2][2]111|3:(h)[2][2]1|4:h1111111|5:(h)11");
}

TEST_F(PagingTest, CaptionsStandOnEveryPage)
{
  Setup.DoPrintHeader = true;
  Setup.HeadH = 20;
  Writer.RptLabelListe[1].HeaderAusgeben = true;
  Writer.RptLabelListe[2].HeaderAusgeben = true;
  Write("111111111");
  EXPECT_EQ(Pages(), "1:C1C21111|2:C1C211111"); // 100 - 20 for the head - 3 lines leaves five
}
