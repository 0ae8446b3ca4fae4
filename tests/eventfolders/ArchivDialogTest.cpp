#include "FolderTest.h"

#include "eventdb/archive/ArchivDaten.h"
#include "kit/GridKit.h"
#include "platform/grid/Grid.h"

// The dialogs of the menu "Archiv". They work while no event is open.
class ArchivDialogTest : public TFolderTest
{
protected:
  void SetUp() override
  {
    TFolderTest::SetUp();
    AppCfg->aktArchivDatenVerz = WithSlash(Folder("Archive"));
    AppCfg->LAstArchivVerz.clear();
    WKDaten.reset();
  }
  static QString Archiv(const QString &name) { return AppCfg->aktArchivDatenVerz + name; }
  static std::unique_ptr<TArchivDaten> Open(const QString &name) { return OpenWKDaten<TArchivDaten>(Archiv(name)); }
};

TEST_F(ArchivDialogTest, ANewOneIsTheCurrentOneAndHasItsClassTypes)
{
  EXPECT_EQ(Run("TOLArchivNeuForm", {{"fld_WKBez", ""}}), "Eingabe fehlt");
  EXPECT_EQ(Run("TOLArchivNeuForm", {{"fld_nzDatum", ""}}), "Eingabe fehlt");
  EXPECT_TRUE(Run("TOLArchivNeuForm", {{"fld_aktArchivVerz", "Alt_R"}}).contains("nicht erlaubt"));
  EXPECT_EQ(Run("TOLArchivNeuForm", {{"fld_WKBez", "Verband 2026"}, {"fld_nzDatum", "1.2.2026"}}), "OK");
  EXPECT_EQ(AppCfg->LAstArchivVerz, Archiv("Verband2026/"));
  EXPECT_EQ(AppCfg->LAstArchivVerzLokal, AppCfg->LAstArchivVerz);
  const auto archiv = Open("Verband2026");
  EXPECT_EQ(std::tuple(archiv->Bez, archiv->NzDatum.date()), std::tuple("Verband 2026", QDate(2026, 2, 1)));
  EXPECT_EQ(Count(archiv->aktWKVerz, "ArKatTyp"), 10);
}

TEST_F(ArchivDialogTest, ReplacesOnlyAnArchiveThatNobodyUses)
{
  EXPECT_EQ(Run("TOLArchivNeuForm", {{"fld_WKBez", "A"}}), "OK");
  auto other = std::make_optional<TOtherComputer>(Archiv("A"));
  Script.Expect("Archivordner existiert bereits", mrYes).Expect("exclusiver Zugriff");
  EXPECT_EQ(Run("TOLArchivNeuForm", {{"fld_WKBez", "A"}}), "open");
  Script.Expect("wird geloescht", mrYes).Expect("exclusiver Zugriff");
  Run("TOLArchivLoeschenForm");
  EXPECT_EQ(Count(Archiv("A"), "ArKatTyp"), 10);
  other.reset();
  Script.Expect("Archivordner existiert bereits", mrYes);
  EXPECT_EQ(Run("TOLArchivNeuForm", {{"fld_WKBez", "A"}}), "OK");

  CreateDataFolder(Archiv("Abgebrochen")); // by a program that was killed then
  WriteFileAtomic(Folder("Archive/Leer") + "/WKCfg.Dat", "");
  for (const char *name : {"Abgebrochen", "Leer"}) {
    Script.Expect("Archivordner existiert bereits", mrYes);
    EXPECT_EQ(Run("TOLArchivNeuForm", {{"fld_WKBez", name}}), "OK");
    EXPECT_EQ(Count(Archiv(name), "ArKatTyp"), 10);
  }

  TTolvaWKDaten().CreateNeuenWK(Archiv("Lauf"), 1);
  Script.Expect("liegt ein Wettkampf");
  EXPECT_EQ(Run("TOLArchivNeuForm", {{"fld_WKBez", "Lauf"}}), "open");
  AppCfg->aktDatenVerz = AppCfg->aktArchivDatenVerz;
  Script.Expect("liegt ein Archiv");
  const TInput when{{"fld_nzDatum", "1.5.2026"}, {"fld_Nullzeit", "10:30:00"}};
  EXPECT_EQ(Run("TTolvaWKNeuForm", when + TInput{{"fld_WKBez", "A"}}), "open");
}

TEST_F(ArchivDialogTest, IsChosenAndDeleted)
{
  for (const auto &[name, date] : {std::pair("A", "1.2.2026"), std::pair("B", "1.2.2025")})
    EXPECT_EQ(Run("TOLArchivNeuForm", {{"fld_WKBez", name}, {"fld_nzDatum", date}}), "OK");
  AppCfg->LAstArchivVerz.clear();
  TTolvaWKDaten().CreateNeuenWK(Archiv("Lauf"), 1);
  EXPECT_EQ(Run("TOLArchivAuswaehlenForm", {},
                [](QWidget &dialog) {
                  auto *view = dialog.findChild<TGridView *>();
                  EXPECT_EQ(ShownTexts(view, "WKOrdner"), "B A");
                  EXPECT_EQ(view->FocusedRow(), 1) << "the newest";
                }),
            "OK");
  EXPECT_EQ(AppCfg->LAstArchivVerz, Archiv("A/"));
  Script.Expect("Das gewaehlte Archiv wird geloescht.", mrYes);
  Run("TOLArchivLoeschenForm");
  EXPECT_FALSE(QFile::exists(Archiv("A")));
  EXPECT_EQ(AppCfg->LAstArchivVerz, "");
  EXPECT_TRUE(QFile::exists(Archiv("B")) && QFile::exists(Archiv("Lauf")));
}
