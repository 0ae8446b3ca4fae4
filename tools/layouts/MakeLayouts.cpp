// Writes the shipped layouts: make_layouts <folder> <files ...>. Reports come from tables whose form
// docs/recipes/lists.md describes; labels are copied, or made by TLabelMaker.

#include "MakeLabels.h"

#include "foundation/report/FeldKatalog.h"

#include <QDir>
#include <QFile>
#include <QRegularExpression>
#include <cstdio>
#include <stdexcept>

namespace {
// All lengths are in tenths of a millimetre.
constexpr int Margin = 100, PortraitWidth = 1900, LandscapeWidth = 2770, SpacerWidth = 100;
constexpr int ContinuedWidth = 170; // a header leaves room for "(Forts.)"
// Spacers is the number of hidden empty columns that AddLine puts at the end of each line.
constexpr int DefaultPoints = 10, Spacers = 2;

// Throws, so that ForEachLine can put file and line number in front of the text.
[[noreturn]] void Fail(const QString &text)
{
  throw std::runtime_error(text.toStdString());
}

// Words; a text in quotes belongs to its word.
QStringList Split(const QString &line)
{
  static const QRegularExpression word(R"((?:"[^"]*"|[^\s"])+)");
  QStringList words;
  for (auto matches = word.globalMatch(line); matches.hasNext();) {
    const QString text = matches.next().captured();
    // Only a word that begins with # starts a comment; inside a word or a quoted text the sign is
    // kept.
    if (text.startsWith('#'))
      break;
    words += text;
  }
  return words;
}

struct TStyle {
  int Points = DefaultPoints;
  QString Letters;
  bool IsTypewriter = false;
  // ColumnKeys compares with this to leave out fonts that equal the default.
  bool operator==(const TStyle &) const = default;
  QString Font() const
  {
    return QString("%1,%2,%3,1,clBlack,0").arg(IsTypewriter ? "COURIER NEW" : "ARIAL").arg(Points).arg(Letters);
  }

  // From the groups "flags" and "points" of a line or column.
  TStyle With(const QRegularExpressionMatch &match) const
  {
    TStyle style = *this;
    if (!match.captured("points").isEmpty())
      style.Points = match.captured("points").toInt();
    // The n comes first, whatever its place among the flags: "bn" on a bold italic style drops
    // both letters and then adds the B again.
    if (match.captured("flags").contains('n'))
      style.Letters.clear();
    // Typewriter can be switched on here but not off, so a column inherits it from its line.
    style.IsTypewriter = style.IsTypewriter || match.captured("flags").contains('t');
    for (const QChar letter : QString("BI"))
      if (match.captured("flags").contains(letter.toLower()) && !style.Letters.contains(letter))
        style.Letters += letter;
    return style;
  }
};

// A column that isn't Shown is still written to the file but takes no room. Align is 0 for left, 1
// for centred, 2 for right, the positions in "lcr".
struct TColumn {
  int FeldId;
  QString Caption;
  bool Shown, Shares;
  int Width, Align;
  TStyle Style;
};

class TLine
{
public:
  TStyle Style;
  QList<TColumn> Columns;
  // Field ids of the series, each followed by a comma; empty if the line has none.
  QString Series;

  void Add(const QString &word, bool shown);
  void ShareWidth(int room);
  QString ColumnKeys(const TStyle &defaultStyle) const;

private:
  struct TMembers {
    int Shown = 0, All = 0; // none: the column is no series
  };
  TColumn ReadColumn(const QString &word, bool shown, TMembers &members) const;
};

TColumn TLine::ReadColumn(const QString &word, bool shown, TMembers &members) const
{
  // The parts have a fixed order: 23x12/40*=150rb@8:"Text" is field 23 as a series, sharing, 150
  // wide, right-aligned and bold, in 8 points, with its own caption.
  static const QRegularExpression form(R"(^(?<id>\d+)(?:x(?<shown>\d+)(?:/(?<all>\d+))?)?(?<shares>\*)?)"
                                       R"((?:=(?<width>\d+))?(?<flags>[bintlcr]*)(?:@(?<points>\d+))?)"
                                       R"re((?::"(?<caption>[^"]*)")?$)re");
  const QRegularExpressionMatch match = form.match(word);
  const TFeldInfo *info = match.hasMatch() ? FindFeldInfo(match.captured("id").toInt()) : nullptr;
  if (!info)
    Fail("neither a field of the catalogue nor a set: " + word);

  TColumn column{info->FeldId, info->Caption,    shown, !match.captured("shares").isEmpty(), 0,
                 info->Align,  Style.With(match)};
  // Null means that no caption was given, while :"" gives an empty one, which is kept. The short
  // caption of the catalogue serves shown columns only.
  if (!match.captured("caption").isNull())
    column.Caption = match.captured("caption");
  else if (shown && !info->ShortCaption.isEmpty())
    column.Caption = info->ShortCaption;
  // A character takes 2.1 tenths of a millimetre per point, rounded: 21 at 10 points, 17 at 8. One
  // character is added as a gap, so a field of 5 characters gets 6 * 21 = 126.
  const int charWidth = (column.Style.Points * 21 + 5) / 10;
  column.Width = match.captured("width").isEmpty() ? (info->Zeichen + 1) * charWidth : match.captured("width").toInt();
  for (const QChar flag : match.captured("flags"))
    if (const int align = QString("lcr").indexOf(flag); align >= 0)
      column.Align = align;
  // Without a total, or with one too small, there are as many members as are shown. Parts without
  // an x leave the numbers of the series alone.
  if (const int shownMembers = match.captured("shown").toInt())
    members = {shownMembers, std::max(shownMembers, match.captured("all").toInt())};
  return column;
}

// A column, a series (23x12/40) or several in turn (23x12/40+119+120): the first member of each, then the second.
void TLine::Add(const QString &word, bool shown)
{
  // Splits only at a plus with an even number of quotes behind it, so one inside a caption stays.
  static const QRegularExpression plus(R"re(\+(?=(?:[^"]*"[^"]*")*[^"]*$))re");
  TMembers members;
  QList<TColumn> columns;
  for (const QString &part : word.split(plus))
    columns += ReadColumn(part, shown, members);
  // Empty columns may repeat, which the spacers of AddLine rely on.
  const auto isKnown = [this](const TColumn &column) {
    return column.FeldId != fidLeereSpalte &&
           std::ranges::find(Columns, column.FeldId, &TColumn::FeldId) != Columns.end();
  };
  // Behind the "|" a repeated field is dropped without a word, so a set may be listed there
  // although some of its fields are shown already. One known field drops the whole word.
  if (std::ranges::any_of(columns, isKnown)) {
    if (shown)
      Fail("shown twice: " + word);
    return;
  }
  if (members.All == 0) {
    if (columns.size() > 1)
      Fail("how many members? " + word);
    Columns += columns;
    return;
  }
  for (const TColumn &column : std::as_const(columns))
    Series += QString::number(column.FeldId) + ',';
  // 23x2+119 gives 23 first member, 119 first member, 23 second, 119 second. Members beyond the
  // shown number are kept as hidden columns.
  for (int member = 1; member <= members.All; ++member)
    for (TColumn column : std::as_const(columns)) {
      column.Caption += ' ' + QString::number(member);
      column.Shown = shown && member <= members.Shown;
      Columns += column;
    }
}

// Those with a star share what the others leave, in proportion to their own widths.
void TLine::ShareWidth(int room)
{
  int wanted = 0;
  // Fixed columns reduce the room, those with a star add to what is wanted.
  for (const TColumn &column : Columns)
    if (column.Shown)
      (column.Shares ? wanted : room) += column.Shares ? column.Width : -column.Width;
  // The sharing columns may shrink to half their own width, but no further.
  if (room < wanted / 2)
    Fail(QString("wider than the page by %1").arg(wanted / 2 - room));
  for (TColumn &column : Columns)
    if (column.Shown && column.Shares)
      column.Width = column.Width * room / wanted;
}

QString TLine::ColumnKeys(const TStyle &defaultStyle) const
{
  QString text = "SerCol=" + Series + '\n';
  int next = 0, x = -1;
  for (int i = 0; i < Columns.size(); ++i) {
    const TColumn &column = Columns[i];
    // A hidden column gets a place one unit right of its predecessor, which keeps the places in
    // the order of the columns. Shown with width 300, hidden, shown gives 0, 1, 300; the hidden
    // one doesn't move the next shown one.
    x = column.Shown ? std::exchange(next, next + column.Width) : x + 1;
    text += QString("Column%1=\"%2\",\"\",").arg(i).arg(column.Caption);
    for (const int number : {column.FeldId, int(column.Shown), x, column.Width, column.Align})
      text += QString::number(number) + ',';
    text += (column.Style == defaultStyle ? QString() : column.Style.Font()) + '\n';
  }
  return text;
}

// Collects the layouts in Files, keyed by file name. ReadSets has to see all the lines before
// ReadLayouts sees the first, so a set may be used above its definition or in another table.
class TMaker
{
public:
  void ReadSets(const QString &line);
  void ReadLayouts(const QString &line);
  void CheckLayout() const;
  QMap<QString, QString> Files;

private:
  QStringList Expanded(const QStringList &words) const;
  void BeginLayout(const QStringList &words);
  void AddLine(const QStringList &words);

  QHash<QString, QStringList> FSets;
  QString FFileName;
  TStyle FStyle;
  int FWidth = 0;
};

void TMaker::ReadSets(const QString &line)
{
  const QStringList words = Split(line);
  if (words.value(1) != "=")
    return;
  if (FSets.contains(words[0]))
    Fail("a second set " + words[0]);
  FSets[words[0]] = words.mid(2);
}

// Sets may contain sets, and also the "|" that hides what follows. A set must not lead back to
// itself, since the recursion ends only at words that aren't sets.
QStringList TMaker::Expanded(const QStringList &words) const
{
  QStringList all;
  for (const QString &word : words)
    all += FSets.contains(word) ? Expanded(FSets[word]) : QStringList{word};
  return all;
}

void TMaker::ReadLayouts(const QString &line)
{
  const QStringList words = Split(line);
  if (words.isEmpty() || words.value(1) == "=")
    return;
  // A line with leading blanks belongs to the layout above it, one without begins a new layout.
  if (line.front().isSpace())
    AddLine(words);
  else
    BeginLayout(words);
}

// Looks at the layout begun last, so it is due before the next one begins and once more after the
// last line. Before the first layout the name is empty and nothing is checked.
void TMaker::CheckLayout() const
{
  if (!FFileName.isEmpty() && !Files[FFileName].contains("[L0_Line1]"))
    Fail(FFileName + " has no line 1");
}

void TMaker::BeginLayout(const QStringList &words)
{
  CheckLayout();
  static const QRegularExpression form(R"(^(?<id>\d+)(?<special>M?) (?<date>\d{8})(?<landscape> landscape)?)"
                                       R"re((?: @(?<points>\d+))? (?<forms>(?:T\w+ )+)"(?<title>[^"]+)"$)re");
  const QRegularExpressionMatch match = form.match(words.join(' '));
  if (!match.hasMatch())
    Fail("expected: id[M] yyyymmdd [landscape] [@points] TClass... \"title\"");
  // Id 12 becomes L000000012.vnrpt, and 12M becomes L000000012M.vnrpt.
  FFileName = 'L' + match.captured("id").rightJustified(9, '0') + match.captured("special") + ".vnrpt";
  if (Files.contains(FFileName))
    Fail("a second layout " + FFileName);
  const bool isLandscape = !match.captured("landscape").isEmpty();
  FWidth = isLandscape ? LandscapeWidth : PortraitWidth;
  // This form has no group "flags", which reads as empty, so only the points can change.
  FStyle = TStyle().With(match);
  Files[FFileName] = QString("[General]\nVer=V120\nRelDate=%1\nZoom=100\nLayoutId=0\nAppId=3\nTitle=%2\nForms=%3\n"
                             "[LayoutNames]\nL0=rpt_Standard\n[LayoutDates]\nL0=%1\n[L0_PDF]\nOrientation=%4\n"
                             "LR=%6\nOR=%6\nRR=%6\nUR=%6\n"
                             "[L0_Printer]\nDefaultFont=%5\nOrientation=%4\nDMPaper=9\nDMBin=7\n"
                             "LR=%6\nOR=%6\nRR=%6\nUR=%6\n")
                         .arg(match.captured("date"), match.captured("title"), match.captured("forms").trimmed(),
                              QString::number(isLandscape), FStyle.Font(), QString::number(Margin));
}

void TMaker::AddLine(const QStringList &words)
{
  static const QRegularExpression form(R"(^(?<line>[H1-5])(?<captions>[+-])?(?<flags>[bin]*)(?:@(?<points>\d+))?$)");
  const QRegularExpressionMatch match = form.match(words[0]);
  if (!match.hasMatch() || FFileName.isEmpty())
    Fail("expected: H or 1 to 5, below the head of a layout");
  const QString number = match.captured("line"), captions = match.captured("captions");
  const bool isHeader = number == "H";

  // A header starts one point larger and in bold; its own flags and points come on top. From 10
  // points "H" gives 11 bold, "Hn" 11 plain.
  TLine line{(isHeader ? TStyle{FStyle.Points + 1, "B"} : FStyle).With(match)};
  bool shown = true;
  // Everything behind the "|" is added as hidden.
  for (const QString &word : Expanded(words.mid(1)))
    if (word == "|")
      shown = false;
    else
      line.Add(word, shown);
  if (number == "1" && (line.Columns.isEmpty() || !line.Columns[0].Shown))
    Fail("log lines need a first column that is shown");
  for (int i = 0; i < Spacers; ++i)
    line.Add(QString("%1=%2").arg(fidLeereSpalte).arg(SpacerWidth), false);
  // Called after all columns are in, since the shares depend on the widths of the others.
  line.ShareWidth(isHeader ? FWidth - ContinuedWidth : FWidth);

  const QString section = isHeader ? "[L0_Header]\n" : "[L0_Line" + number + "]\n";
  if (Files[FFileName].contains(section))
    Fail("a second line " + number);
  const bool hasCaptions = captions.isEmpty() ? number == "1" : captions == "+";
  // Compared with the layout's style, which is the DefaultFont in the file, and not with the
  // line's own, so a bold line writes its font into each column.
  Files[FFileName] += section + (hasCaptions ? "ShowHeader=1\n" : "") + line.ColumnKeys(FStyle);
}

void ForEachLine(const QStringList &fileNames, const std::function<void(const QString &line)> &step)
{
  for (const QString &fileName : fileNames) {
    QFile file(fileName);
    if (!file.open(QFile::ReadOnly | QFile::Text))
      Fail("cannot read " + fileName);
    for (int number = 1; !file.atEnd(); ++number)
      try {
        // The line keeps its line break, which the copying of label files needs; Split skips it as
        // blank space.
        step(QString::fromUtf8(file.readLine()));
      } catch (const std::runtime_error &error) {
        Fail(QString("%1:%2: error: %3").arg(fileName).arg(number).arg(error.what()));
      }
  }
}

// Builds all texts in memory before it touches the folder, so an error in a table leaves the old
// layouts in place.
void MakeLayouts(QDir folder, const QStringList &sources)
{
  const QStringList tables = sources.filter(QRegularExpression("\\.txt$"));
  TMaker maker;
  ForEachLine(tables, [&](const QString &line) { maker.ReadSets(line); });
  ForEachLine(tables, [&](const QString &line) { maker.ReadLayouts(line); });
  maker.CheckLayout();
  for (const QString &label : sources.filter(QRegularExpression("\\.vnlbl$")))
    ForEachLine({label}, [&](const QString &line) { maker.Files[QFileInfo(label).fileName()] += line; });
  // Works on the same map, so its files are written together with the reports and copied labels.
  TLabelMaker labels(maker.Files);
  ForEachLine(sources.filter(QRegularExpression("\\.labels$")), [&](const QString &line) { labels.Read(Split(line)); });

  folder.mkpath(".");
  // Clears old layouts first, so that one no longer in the sources disappears.
  for (const QString &old : folder.entryList({"*.vnrpt", "*.vnlbl"}))
    folder.remove(old);
  // The flush brings out errors of buffered writing, which would otherwise appear only when the
  // file closes.
  for (auto entry = maker.Files.cbegin(); entry != maker.Files.cend(); ++entry)
    if (QFile file(folder.filePath(entry.key()));
        !file.open(QFile::WriteOnly) || file.write(entry.value().toUtf8()) < 0 || !file.flush())
      Fail("cannot write " + file.fileName());
}
} // namespace

int main(int argc, char **argv)
{
  try {
    if (argc < 2)
      Fail("make_layouts <folder> <files ...>");
    MakeLayouts(QDir(argv[1]), QStringList(argv + 2, argv + argc));
    return 0;
  } catch (const std::runtime_error &error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
