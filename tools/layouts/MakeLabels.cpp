/*
 * Turns the lines of a label table, already split into words, into the text of layout files, which
 * it puts into the caller's map. A "labels" line opens two files that differ in few rows, a
 * "layout" line starts a section in both, and the rows after it add fields at a running height.
 * The position, the current layout and the field counter last from line to line, so the lines must
 * come in this order. Errors leave as std::runtime_error.
 */
#include "MakeLabels.h"

#include "foundation/report/FeldKatalog.h"

#include <QRegularExpression>
#include <stdexcept>

namespace {
// The pattern must cover the whole text. An alternative in it needs its own group, or the anchors
// would bind to one branch each.
QRegularExpressionMatch Match(const QString &text, const QString &pattern, const char *expected)
{
  const QRegularExpressionMatch match = QRegularExpression('^' + pattern + '$').match(text);
  if (!match.hasMatch())
    throw std::runtime_error(text.toStdString() + ": expected " + expected);
  return match;
}

QString Font(int points, bool bold = false)
{
  return QString("ARIAL,%1,%2,1,clBlack,0").arg(points).arg(bold ? "B" : "");
}

// Takes a dash, a text in quotes or a field number. The name of the competition is answered before
// the catalogue is asked.
std::pair<QString, int> NameAndId(const QString &what)
{
  if (what == "-")
    return {"Linie", fidLinie};
  if (what.startsWith('"'))
    return {what.mid(1, what.size() - 2), fidText};
  if (what.toInt() == fidWettkampf)
    return {"Wettkampfbezeichnung", fidWettkampf};
  const TFeldInfo *info = FindFeldInfo(what.toInt());
  if (!info)
    throw std::runtime_error("unknown field " + what.toStdString());
  return {info->Caption, info->FeldId};
}
} // namespace

void TLabelMaker::Read(const QStringList &words)
{
  if (words.isEmpty())
    return;
  if (words[0] == "labels")
    return BeginFiles(words);
  if (words[0] == "layout")
    return BeginLayout(words);
  // BeginFiles sets the id back to -1, so rows right after a "labels" line end here too.
  if (FLayoutId < 0)
    throw std::runtime_error("a row without a layout");
  // A row with "+" goes into the second file only, whose height then runs ahead of the first
  // one's.
  if (words[0] == "+")
    return AddRow(FVariants.last(), words.mid(1));
  for (TVariant &variant : FVariants)
    AddRow(variant, words);
}

void TLabelMaker::BeginFiles(const QStringList &words)
{
  const auto head = Match(words.join(' '), R"re(labels (\d+) (\d+) (\d{8}) "(.+)")re", "two ids, date, title");
  FDate = head.captured(3);
  FLayoutId = -1;
  FVariants.clear();
  for (const QString &id : {head.captured(1), head.captured(2)}) {
    // Id 12 becomes L000000012.vnlbl.
    FVariants += {'L' + id.rightJustified(9, '0') + ".vnlbl"};
    // Both section heads at the end stay empty until BeginLayout fills them. Passing both values
    // in one arg call keeps a percent sign in the title from being replaced.
    FFiles[FVariants.last().FileName] =
        QString("[General]\nVer=V120\nRelDate=%1\nLayoutId=0\nAppId=3\nTitle=%2\n[LayoutNames]\n[LayoutDates]\n")
            .arg(FDate, head.captured(4));
  }
}

void TLabelMaker::BeginLayout(const QStringList &words)
{
  const auto head = Match(words.join(' '), R"re(layout "(.+)" (\d+)x(\d+) @(\d+) (.*) \| (.*))re",
                          "name, size, font, keys of the printer | keys of the PDF");
  const QString key = 'L' + QString::number(++FLayoutId);
  FWidth = head.captured(2).toInt();
  FHeight = head.captured(3).toInt();
  FPoints = head.captured(4).toInt();
  for (TVariant &variant : FVariants) {
    // Keeps the file name and sets height and row count back to 0 for the new layout.
    variant = {variant.FileName};
    QString &file = FFiles[variant.FileName];
    // The name goes in front of the [LayoutDates] head, thus to the end of the names; the date
    // goes right behind it. With two layouts the names read L0, L1 and the dates L1, L0.
    file.replace("[LayoutDates]\n", QString("%1=%2\n[LayoutDates]\n%1=%3\n").arg(key, head.captured(1), FDate));
    // The field list comes last, because AddField simply appends to the file. Blanks between the
    // keys become line breaks.
    file += QString("[%1_Printer]\nDefaultFont=%2\n%3\n[%1_PDF]\n%4\n[%1_FieldList]\n")
                .arg(key, Font(FPoints), head.captured(5).replace(' ', '\n'), head.captured(6).replace(' ', '\n'));
  }
}

void TLabelMaker::AddRow(TVariant &variant, const QStringList &words)
{
  if (words[0] == "emit") { // the last line of a layout: it ends the fields
    FFiles[variant.FileName] += QString("[L%1_Pictures]\nPic0=\"\",%2,%3,%4,1,\n")
                                    .arg(FLayoutId)
                                    .arg(words.value(1), QString::number(FHeight - 1), words.value(2));
    return;
  }
  const auto row = Match(words[0], R"((\d+)(?:(?:x(\d+)|(\*))/(\d+))?)", "millimetres down, such as 5, 5x8/4 or 5*/22");
  const int step = row.captured(4).toInt();
  const bool fills = row.hasCaptured(3);
  // Heights are relative to the last row. From 10, "5x8/4" sets rows at 15, 19 and so on to 43,
  // and a following "5" lands at 48.
  variant.Y += row.captured(1).toInt();
  // Counted once per layout, so later filling rows repeat equally often. Height 97, first row at
  // 12 and step 22 give (97 - 12 + 3) / 22 = 4 rows; the 3 lets the last one be slightly short of
  // room.
  if (fills && variant.Rows == 0)
    variant.Rows = (FHeight - variant.Y + 3) / step;
  const int rows = fills ? variant.Rows : qMax(1, row.captured(2).toInt());
  for (int i = 0; i < rows; ++i)
    for (const QString &word : words.mid(1))
      AddField(variant.FileName, word, variant.Y + i * step);
  // After filling rows the height stays at the first of them, so the next line can add to the same
  // repeated block.
  if (!fills)
    variant.Y += (rows - 1) * step;
}

void TLabelMaker::AddField(const QString &fileName, const QString &word, int y)
{
  const auto field =
      Match(word, R"((\d+|-|".+"):(\d+)-(\d+)(?:x(\d+))?([bcr]*)(?:@(\d+))?)", "a field, such as 1:0-90b@14");
  const auto [name, id] = NameAndId(field.captured(1));
  // The word gives left and right edge; the width is their difference. "1:0-30x3" makes three
  // fields 30 wide at 0, 30 and 60.
  const int x = field.captured(2).toInt(), width = field.captured(3).toInt() - x;
  const int count = qMax(1, field.captured(4).toInt()),
            points = field.hasCaptured(6) ? field.captured(6).toInt() : FPoints;
  const QString flags = field.captured(5), font = Font(points, flags.contains('b'));
  if (x + count * width > FWidth || y >= FHeight)
    throw std::runtime_error(word.toStdString() + " is not on the label");
  // FKey is never set back, so no two fields share a key, even across files. Alignment is 2 for
  // right, 1 for centred and 0 for left; the font stays empty where it equals the layout's
  // default.
  for (int i = 0; i < count; ++i)
    FFiles[fileName] += QString("Field%1=%2,\"\",%3,%4,%5,%6,%7,%8\n")
                            .arg(FKey++)
                            .arg(name)
                            .arg(id)
                            .arg(x + i * width)
                            .arg(y)
                            .arg(width)
                            .arg(flags.contains('r') ? 2 : flags.contains('c'))
                            .arg(font == Font(FPoints) ? QString() : font);
}
