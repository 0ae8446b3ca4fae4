#include "foundation/report/LabelFeld.h"
#include "foundation/report/RptLabel.h"
#include "foundation/text/MLTranslator.h"
#include "kit/TestKit.h"
#include "language/NativeTexts.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QDirIterator>

namespace {
QStringList FilesBelow(const QString &folder, const QStringList &masks)
{
  QStringList files;
  for (QDirIterator it(folder, masks, QDir::Files, QDirIterator::Subdirectories); it.hasNext();)
    files += it.next();
  files.sort();
  return files;
}

QList<TNativeText> TextsOfSources(const QString &root)
{
  TNativeTexts known;
  QList<std::pair<QString, QList<TToken>>> sources;
  for (const QString &fileName : FilesBelow(JoinPath(root, "src"), {"*.h", "*.cpp"}))
    sources.append({fileName.mid(root.size() + 1), ReadTokens(ReadTextFile(fileName))});
  for (const auto &[fileName, tokens] : sources)
    known.Learn(tokens);
  QList<TNativeText> texts;
  for (const auto &[fileName, tokens] : sources)
    texts += known.Find(tokens, fileName);
  return texts;
}

// The names of the layouts and the captions of their columns and label fields, as the program reads them.
QList<TNativeText> TextsOfLayouts(const QString &root)
{
  QList<TNativeText> texts;
  for (const QString &fileName : FilesBelow(root, {"*.vnrpt", "*.vnlbl"})) {
    const TIniFile ini(fileName);
    const auto add = [&](const QString &text) { texts.append({text.trimmed(), fileName.mid(root.size() + 1)}); };
    for (const QString &line : ReadLines(fileName).filter(QRegularExpression(R"(^\[.*\]$)"))) {
      const QString section = line.mid(1, line.size() - 2);
      const QStringList series = ini.ReadString(section, "SerCol").split(',');
      for (const QString &key : ini.Keys(section)) {
        const QString value = ini.ReadString(section, key);
        TRptLabel column;
        TLabelFeld field;
        if (section.compare("LayoutNames", Qt::CaseInsensitive) == 0)
          add(value);
        else if (key.startsWith("Column", Qt::CaseInsensitive) && column.ReadFromIniString(value)) {
          column.SplitSerienText();
          add(series.contains(QString::number(column.FeldId)) ? column.OrgTextRoot : column.OrgText);
        } else if (section.endsWith("_FieldList", Qt::CaseInsensitive) && field.ReadFromIniString(value))
          add(field.Feldname);
      }
    }
  }
  return texts;
}

struct TTranslations {
  QHash<QString, QString> Complete; // native text to its line
  void Read(const QString &fileName)
  {
    for (const QString &line : ReadLines(fileName).mid(1))
      if (!GetMLField(2, line).trimmed().isEmpty() && !GetMLField(3, line).trimmed().isEmpty()) {
        const QString native = GetMLField(1, line).trimmed().toUpper();
        EXPECT_FALSE(Complete.contains(native)) << "is there twice: " << line;
        for (const int language : {2, 3})
          for (const char *part : {"%1", "%2", "%3", "%4"})
            EXPECT_EQ(GetMLField(language, line).contains(part), native.contains(part)) << part << " in " << line;
        Complete.insert(native, line);
      }
  }
};

class LanguageTest : public TAppTest
{
};
} // namespace

TEST_F(LanguageTest, FindsTextsByTheirDeclaredType)
{
  const auto tokens = ReadTokens(R"(
    #include "no text"
    struct TItem { QString Name; int Width = 5, Height; MLText Caption, Hint; };
    struct TMenu { MLText Title = "yes1"; QList<TItem> Items; QString Picture; };
    class TForm : public QWidget
    {
    public:
      explicit TForm(QWidget *owner, const MLText &title = "yes2");
      void Add(const QMap<int, QString> &map, const MLText &caption, const QString &name);
      template <class T> T *Add(T *&member, const char *name, const MLText &caption = {}, const MLText &hint = {}, TClick handler = {});
      template <class T> T *Add(const char *name, const MLText &caption = {}, const MLText &hint = {}, TClick handler = {});
      void AddItems(const QList<TItem> &items);
      void AddItem(TItem item);
    private:
      MLText FTitle;
      QString FName = "no";
    };
    const TItem Items[] = {{"no", 1, 2, "yes3", "yes" "4"}, {"no", 1, 2, "yes5"}};
    static const QList<TMenu> Menus{{"yes6", {{"no", 0, 0, "yes7"}, {"no"}}, "no"}};
    const MLText Names[] = {"yes8", "yes9"};
    TForm::TForm(QWidget *owner, const MLText &title) : FTitle("yes10"), FName("no") { FName = "no"; FTitle = "yes11"; }
    MLText TForm::Caption(int kind) const
    {
      if (kind == Find("no"))
        return "yes12"; // "no"
      const QString text = "no";
      return kind < 3 ? QString("yes13") : Load("no");
    }
    QList<TItem> TForm::Make() { return {{"no", 1, 2, "yes14"}}; }
    QString TForm::Other() { return "no"; }
    void TForm::Run()
    {
      Add({{1, "no"}}, a == "no" ? "yes15" : "yes16", "no");
      Connect(btn, &QPushButton::clicked, this, [this] { Add(Map<int, int>("no"), (("yes17")), "no"); });
      AddItems({{"no", 1, 2, "yes18"}, TItem{"no", 1, 2, "yes19"}});
      TForm form(this, "yes20");
      auto *other = new TForm(this, "yes21\\\\n \"x\"");
      label->setText("yes22"); Load("no", MLText("yes23"));
      TItem item; item.Caption = "yes24"; item.Name = "no";
      Add(VN(fld_Name), "yes25", "yes26"); page.Add<QMap<int, T>>("no", "yes27");
      using TItems = QList<TItem>; const TItems more = {{"no", 1, 2, "yes28"}};
      AddItem({"no", 1, 2, "yes29"});
      const auto refuse = [this, &item](const MLText &why) { throw why; };
      refuse("yes30"); page.Add<TItem>(item.Name, "yes31", "", [this] { Load("no"); });
      Add({}, "part" + name, "no");
    }
  )");
  TNativeTexts known;
  known.Learn(tokens);
  QStringList found, expected;
  for (const TNativeText &text : known.Find(tokens, "x"))
    found += text.IsPart ? "(" + text.Text + ")" : text.Text;
  for (int i = 1; i <= 31; i++)
    expected += QStringLiteral("yes%1%2").arg(i).arg(i == 21 ? "\\\\n \"x\"" : "");
  EXPECT_EQ(found.join(' '), expected.join(' ') + " (part)");
}

TEST_F(LanguageTest, FindsTextsOfLayouts)
{
  TIniFile report(JoinPath(Folder(), "L1.vnrpt")), label(JoinPath(Folder(), "L2.vnlbl"));
  report.WriteString("LayoutNames", "L0", "yes1");
  report.WriteString("L0_Line1", "Name", "no");
  report.WriteString("L0_Line1", "SerCol", "23,");
  report.WriteString("L0_Line1", "Column0", "\"yes2\",\"no\",1,1,0,300,0,");
  report.WriteString("L0_Line1", "Column1", "\"yes3 12\",\"\",23,1,300,300,0,");
  label.WriteString("L0_FieldList", "Field0", "yes4,\"no\",0,0,5,100,0,");
  report.Save();
  label.Save();
  QStringList found;
  for (const TNativeText &text : TextsOfLayouts(Folder()))
    found += text.Text;
  EXPECT_EQ(found, QStringList({"yes1", "yes2", "yes3", "yes4"}));
}

TEST_F(LanguageTest, EveryTextHasDeutschAndEnglish)
{
  const QString root = QFileInfo(ProgramDataFolder()).canonicalPath();
  TTranslations translations;
  translations.Read(GetMLFileName());
  const auto texts = TextsOfSources(root) + TextsOfLayouts(JoinPath(QFileInfo(ProgramDataFolder()).path(), "Default"));
  ASSERT_GT(texts.size(), 10);

  for (const TNativeText &text : texts) {
    const QString key = text.Text.trimmed().toUpper();
    if (!key.isEmpty() && !translations.Complete.contains(key))
      ADD_FAILURE() << qPrintable(text.File) << ":" << text.Line << ": data/Tolvaro.MLF has no line "
                    << qPrintable(text.Text) << "¦Deutsch¦English¦";
    if (text.IsPart)
      ADD_FAILURE() << qPrintable(text.File) << ":" << text.Line << ": \"" << qPrintable(text.Text)
                    << "\" is joined to other texts before it is translated; give it to MLTranslate alone";
  }
}
