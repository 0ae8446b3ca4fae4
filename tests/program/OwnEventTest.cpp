// The life of an event as its organiser leads it through the menus of the main window.

#include "kit/MainTest.h"
#include "platform/tables/Folder.h"

namespace {

class OwnEventTest : public TMainTest
{
protected:
  QString Title() const { return Main->windowTitle().section("  -", 0, 0); }
};

TEST_F(OwnEventTest, IsCreatedChangedSavedRestoredAndDeleted)
{
  const QString backup = JoinPath(Folder("Stick"), "Lauf.vnb");
  Start();
  RunDialog("miWKNeu", {{"fld_WKBez", "Nacht-OL"}, {"fld_nzDatum", "1.5.2026"}, {"fld_Nullzeit", "20:30:00"}});
  EXPECT_EQ(Title(), "Nacht-OL");
  EXPECT_EQ(Anzahl("Teiln"), 0);
  Teiln("Anna Berger", Kat("D19"));
  Script.Expect("Fertig!");
  RunDialog("miWKSichern", {{"fld_Dateiname", backup}});

  RunDialog("miWKBearbeiten", {{"fld_WKBez", "Abend-OL"}});
  EXPECT_EQ(Title(), "Abend-OL");
  Teiln("Otto Moser", 1);

  Script.Expect("mit der Sicherung vom", mrYes);
  RunDialog("miWKWiederherstellen", {{"fld_Dateiname", backup}});
  EXPECT_EQ(Title(), "Nacht-OL");
  EXPECT_EQ(Anzahl("Teiln"), 1);

  WKDaten->EtappeChipOptions[1].ChipOptionsOK = true; // else the window asks for them
  WKDaten->WriteWKCfg();
  Run("miMldTeilnehmer");
  Start();
  EXPECT_EQ(Title(), "Nacht-OL");
  EXPECT_EQ(Forms().size(), 1);

  Script.Expect("alle Fenster geschlossen").Expect("wird gelöscht", mrYes);
  RunDialog("miWKLoeschen");
  EXPECT_EQ(Title(), "Tolvaro");
  EXPECT_FALSE(Item("miMld")->isEnabled());

  RunDialog("miWKAuswaehlen");
  EXPECT_TRUE(Title().startsWith("Demo") && Item("miMld")->isEnabled());
}

TEST_F(OwnEventTest, HasItsOwnTicksForNewEntries)
{
  const auto haken = [this](bool klicken = false) {
    WKDaten->EtappeChipOptions[1].ChipOptionsOK = true; // else the window asks for them
    WKDaten->WriteWKCfg();
    Run("miMldTeilnehmer");
    QString gesetzt;
    for (const char *name : {"fld_MldSetBezahlt", "fld_MldUseStgAdd", "fld_MldCalcStart"}) {
      auto *box = Control<QAbstractButton>(*Forms().first(), name);
      if (klicken)
        box->click();
      gesetzt += box->isChecked() ? 'x' : '-';
    }
    EXPECT_TRUE(CloseWindow(Forms().first()));
    return gesetzt;
  };
  AppCfg->CreateNewRestoreEvent = true;
  AppCfg->WriteAppCfgWKVerz();
  Start();
  EXPECT_EQ(haken(true), "xxx");
  const QString demo = AppCfg->LAstWKVerz;
  Script.Expect("Fertig!");
  RunDialog("miWKKopieren", {{"fld_WKBez", "Naechste Woche"}});
  EXPECT_EQ(haken(), "---");
  for (const char *vorher : {"", "geloescht", "ueberschrieben"}) {
    if (const QString text = vorher; text == "geloescht") {
      Script.Expect("wird gelöscht", mrYes);
      RunDialog("miWKLoeschen");
    } else if (text == "ueberschrieben")
      Script.Expect("Überschreiben?", mrYes);
    RunDialog("miWKNeu", {{"fld_WKBez", "Nacht-OL"}, {"fld_nzDatum", "1.5.2026"}, {"fld_Nullzeit", "20:30:00"}});
    EXPECT_EQ(haken(), "---") << vorher;
    haken(true);
  }
  AppCfg->LAstWKVerz = demo;
  Start();
  EXPECT_EQ(haken(), "xxx");
}

TEST_F(OwnEventTest, IsCopiedFromAnotherAndRepaired)
{
  AppCfg->CreateNewRestoreEvent = true;
  AppCfg->WriteAppCfgWKVerz();
  Start();
  Script.Expect("Fertig!");
  RunDialog("miWKKopieren", {{"fld_WKBez", "Kopie"}});
  EXPECT_EQ(Title(), "Kopie");
  EXPECT_EQ(FolderNameOf(WKDaten->aktWKVerz), "Kopie");
  const int entries = Anzahl("Teiln");
  EXPECT_GT(entries, 0);

  DeleteTable(WKDaten->aktWKVerz, "PosReserv1");
  Run("miWKReparieren");
  ASSERT_EQ(Forms().size(), 1);
  Click(Control<QWidget>(*Forms().first(), "btn_Start"));
  EXPECT_TRUE(TableExists(WKDaten->aktWKVerz, "PosReserv1"));
  EXPECT_EQ(Anzahl("Teiln"), entries);
}

} // namespace
