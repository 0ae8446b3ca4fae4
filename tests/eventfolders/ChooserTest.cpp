#include "FolderTest.h"

#include "foundation/controls/VNListbox.h"
#include "shell/forms/VNFileForm.h"

#include <QTreeView>

using ChooserTest = TFolderTest;

TEST_F(ChooserTest, TheTypedNameBecomesAPathOfAnAllowedType)
{
  const QString folder = WithSlash(Folder("Files"));
  const struct {
    QStringList Extensions;
    QString Typed, Chosen;
  } cases[] = {{{".vnb"}, "\"Lauf\"", folder + "Lauf.vnb"},
               {{".vnb"}, "Lauf.VNB", folder + "Lauf.VNB"},
               {{".*"}, "/tmp/a.b", "/tmp/a.b"},
               {{".vnrpt", ".vnlbl"}, "a.vnlbl", folder + "a.vnlbl"},
               {{".vnrpt", ".vnlbl"}, "a.txt", folder},
               {{".vnb"}, "\"\"", folder}};
  for (const auto &one : cases) {
    OnNextDialog([&](QWidget &dialog) {
      Fill(dialog, {{"fld_Dateiname", one.Typed}});
      QTest::keyClick(Control<QWidget>(dialog, "fld_Dateiname"), Qt::Key_Return);
    });
    QString name = folder;
    EXPECT_EQ(SelectFile(nullptr, name, one.Extensions, true), one.Chosen != folder) << one.Typed;
    EXPECT_EQ(name, one.Chosen);
  }
}

TEST_F(ChooserTest, OutputsAreListedWithoutTheirPartsAndChosenWithoutTheirStamps)
{
  for (const char *name : {"20240101_120000_A.html", "20240101_120000123_B.html", "A_0001.html", "C.txt"})
    WriteFileAtomic(JoinPath(Folder("Files/Web"), name), "");
  for (const int row : {0, 1}) {
    OnNextDialog([row](QWidget &dialog) {
      auto *list = Control<TVNListbox>(dialog, "fld_DateiSelect");
      const auto open = [list](int row) {
        const QPoint place = list->visualItemRect(list->item(row)).center();
        QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, place);
        QTest::mouseDClick(list->viewport(), Qt::LeftButton, {}, place);
      };
      open(0);
      ASSERT_EQ(list->count(), 2);
      open(row);
    });
    QString name = Folder("Files");
    EXPECT_TRUE(SelectFile(nullptr, name, {".html"}, false));
    EXPECT_EQ(name, JoinPath(Folder("Files/Web"), row == 0 ? "B.html" : "A.html"));
  }
}

TEST_F(ChooserTest, AMissingFolderStartsAtItsParentWhereANewOneCanBeMade)
{
  QString folder = JoinPath(Folder(".hidden/Files"), "gone/too");
  Folder(".hidden/Files/Alt");
  Script.Expect("Ordner nicht gefunden");
  OnNextDialog([](QWidget &dialog) {
    auto *tree = Control<QTreeView>(dialog, "fld_Verz");
    ASSERT_TRUE(QTest::qWaitFor([tree] { return tree->model()->rowCount(tree->currentIndex()) > 0; }, 60'000));
    Click(Control<QWidget>(dialog, "btn_NeuVerz"));
    auto *name = tree->findChild<QLineEdit *>();
    ASSERT_TRUE(name);
    QTest::keyClicks(name, "Listen");
    QTest::keyClick(name, Qt::Key_Return);
    QTest::qWait(1);
    ASSERT_TRUE(dialog.isVisible());
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  EXPECT_TRUE(SelectVerz(nullptr, folder));
  EXPECT_TRUE(FolderExists(folder));
  EXPECT_EQ(folder, JoinPath(Folder(".hidden/Files"), "Listen/"));
}

TEST_F(ChooserTest, TheFolderOfTheOpenEventKeepsItsName)
{
  AppCfg->LAstWKVerz = WithSlash(Folder("Events/Lauf"));
  const std::pair<const char *, bool> cases[] = {{"Events/Lauf", false}, {"Events", false}, {"Events/La", true}};
  for (const auto &[name, canRename] : cases) {
    OnNextDialog([canRename = canRename](QWidget &dialog) {
      Control<QAbstractButton>(dialog, "miRenameVerz")->click();
      QCoreApplication::processEvents();
      EXPECT_EQ(Control<QTreeView>(dialog, "fld_Verz")->findChild<QLineEdit *>() != nullptr, canRename);
    });
    QString folder = Folder(name);
    SelectVerz(nullptr, folder);
  }
}
