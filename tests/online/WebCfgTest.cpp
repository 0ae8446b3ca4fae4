// The organiser links his event to each of the services, by its dialog.

#include "online/WebTest.h"
#include "platform/files/Secrets.h"
#include "platform/files/Zip.h"
#include "platform/grid/Grid.h"
#include "platform/tables/Folder.h"

namespace {

// Drives the dialogs that link the event to an online service, and checks what ReadWebWK finds
// stored afterwards. The steps for a dialog are registered with OnDialog before Run or Press opens
// it, because that call does not come back until the dialog is closed; lists opened from within a
// dialog are nested in the same way. Trouble and Script.Expect likewise come before the click
// whose request or message they concern. The last tests change the stored table or key directly
// and look at how the link is read then.
class WebCfgTest : public TWebTest
{
protected:
  // Chooses the row with this text, and closes by OK.
  static void Waehle(const QString &liste, const QString &spalte, const QString &text, const QString &alle = {})
  {
    // Only registers the choice; the list opens with a later Press. The steps run after this
    // method has returned, so they hold copies of the texts and not references.
    OnDialog(liste, [=](QWidget &dialog) {
      auto *view = Control<TGrid>(dialog, "fld_Liste")->ActiveView();
      if (!alle.isEmpty()) {
        EXPECT_EQ(ShownTexts(view, spalte), alle);
      }
      TakePicture(dialog, liste + "_" + text.left(8));
      view->FocusRow(view->FindRow(spalte, text));
      PressKey(Qt::Key_Return);
    });
  }

  // Letters outside ASCII, a semicolon, quotes and an ampersand have to come through the service's
  // format, the dialog and the table unchanged.
  static constexpr char Name[] = "Dvořák; \"A\" & B";
};

TEST_F(WebCfgTest, EventorIsAskedForTheClubAndThenForItsEvents)
{
  OnDialog("OLEventorCfgForm", [&](QWidget &dialog) {
    EXPECT_TRUE(Text(dialog, "fld_EvWKBez").contains("Kein Wettkampf aus Eventor zugeordnet"));
    Press(dialog, "btn_WKSuchen");
    EXPECT_EQ(Marks(dialog), "Eingabe fehlt");
    // Meant for the request of the next btn_EvClub. The press after that gets a normal answer
    // again and fails by its password alone.
    Trouble("status 500 full");
    Script.Expect("Interner Server-Fehler"); // and nothing of the password
    Press(dialog, "btn_EvClub");
    Control<QLineEdit>(dialog, "fld_Password")->setText("wrong");
    Script.Expect("auf Eventor unbekannt");
    Press(dialog, "btn_EvClub");
    Control<QLineEdit>(dialog, "fld_Password")->setText(Key);
    Waehle("ClubListe", "Ort", "Verband_5", "Bushmen OC Verband_5 Verband_888");
    Press(dialog, "btn_EvClub");
    EXPECT_EQ(Text(dialog, "fld_EvOrganisationId"), "5");
  });
  Run("miEventorCfg");
  EXPECT_EQ(ReadWebWK(GetWebDienst(TDienst::Eventor)).Club, "Verband_5") << "also without OK";

  OnDialog("OLEventorCfgForm", [&](QWidget &dialog) {
    // The club is stored by now but no event, so OK has to refuse and leave the dialog open for
    // the steps that follow.
    Press(dialog, "btn_OK");
    EXPECT_TRUE(Marks(dialog).contains("richtigen Wettkampf aus Eventor"));
    OnDialog("WKListe", [](QWidget &liste) {
      auto *view = Control<TGrid>(liste, "fld_Liste")->ActiveView();
      EXPECT_EQ(ShownTexts(view, "IdNr"), "4713 4712 4711");
      EXPECT_EQ(view->Text(view->FocusedRow(), "IdNr"), "4711") << "the latest one";
      Type(liste, "fld_TimeShift", "12:01");
      Press(liste, "btn_SetTimeShift");
      EXPECT_TRUE(Marks(liste).contains("12:00"));
      Type(liste, "fld_TimeShift", "0:30");
      Press(liste, "btn_SetTimeShift");
      // The shift is added to date and time together: 23:45 on 29 March plus 0:30 is 00:15 on 30
      // March. An event without a date, like 4713, stays without one.
      EXPECT_EQ(view->Text(view->FindRow("IdNr", 4712), "WKNzDatum"), "30.03.2026") << "past midnight";
      EXPECT_EQ(view->Text(view->FindRow("IdNr", 4712), "WKNullzeit"), "00:15:00") << "on the day of summer time";
      EXPECT_EQ(view->Text(view->FindRow("IdNr", 4713), "WKNzDatum"), "");
      const int hoehe = view->height();
      liste.resize(liste.width(), liste.height() + 100);
      TakePicture(liste, "EventorWettkaempfe");
      EXPECT_EQ(view->height(), hoehe + 100) << "more rows in a larger window";
      Press(liste, "btn_OK");
    });
    Press(dialog, "btn_WKSuchen");
    EXPECT_EQ(Text(dialog, "fld_EvWKBez"), Name);
    EXPECT_EQ(Text(dialog, "fld_EvNullzeit"), "10:30:00");
    TakePicture(dialog, "EventorCfg");
    Control<QComboBox>(dialog, "fld_EvInstallId")->setCurrentIndex(eviIOF);
    EXPECT_EQ(Text(dialog, "fld_EvIdNr"), "") << "its number means another event there";
    EXPECT_EQ(Text(dialog, "fld_EvClub"), "");
    Waehle("ClubListe", "Ort", "Bushmen OC");
    Press(dialog, "btn_EvClub");
    // Each installation keeps its own link while the dialog is open. The club chosen for IOF must
    // not replace the Swedish one, so after OK the stored link is 4711 with Verband_5 again.
    Control<QComboBox>(dialog, "fld_EvInstallId")->setCurrentIndex(eviSWE);
    Press(dialog, "btn_OK");
  });
  Run("miEventorCfg");
  const TWebWK wk = ReadWebWK(GetWebDienst(TDienst::Eventor));
  EXPECT_EQ(wk.IdNr, 4711);
  EXPECT_EQ(wk.Bez, Name);
  EXPECT_EQ(wk.Club, "Verband_5");
  EXPECT_EQ(wk.NzDatum.date(), QDate(2026, 5, 9));
  EXPECT_EQ(wk.Nullzeit, Zeit("10:30:00"));
  EXPECT_EQ(wk.RaceIdNr[1], 5001);
}

TEST_F(WebCfgTest, OrisFindsTheEventsOfAClubOrAll)
{
  OnDialog("OLOrisCfgForm", [&](QWidget &dialog) {
    Press(dialog, "btn_WKSuchen");
    EXPECT_EQ(Marks(dialog), "Eingabe fehlt");
    Waehle("ClubListe", "Abk", "ZBM", "ZBM");
    Press(dialog, "btn_OrisClub");
    EXPECT_EQ(Text(dialog, "fld_OrisClub"), "Žabovřesky Brno");
    // The HTTP status is fine and only the status inside the XML tells of the failure, so the
    // program has to look at both.
    Trouble("status 200 <ORIS><Method>getEventList</Method><Format>xml</Format><Status>Overloaded</Status></ORIS>");
    Script.Expect("Fehlerhafte oder falsche XML-Datei"); // not that it knows no event
    Press(dialog, "btn_WKSuchen");
    Waehle("WKListe", "IdNr", "4711");
    Press(dialog, "btn_WKSuchen");
    // Two fields are joined without a separator for a single comparison.
    EXPECT_EQ(Text(dialog, "fld_OrisWKTyp") + Text(dialog, "fld_OrisSportId"), "Klasická traťOB");
    TakePicture(dialog, "OrisCfg");
    Press(dialog, "fld_ShowAll");
    // This event comes into the list only by fld_ShowAll. Without a date it cannot be linked, so
    // OK refuses it and 4711 has to be chosen again.
    Waehle("WKListe", "IdNr", "4712");
    Press(dialog, "btn_WKSuchen");
    Press(dialog, "btn_OK"); // it has no date yet
    EXPECT_TRUE(Marks(dialog).contains("richtigen Wettkampf aus ORIS"));
    Waehle("WKListe", "IdNr", "4711");
    Press(dialog, "btn_WKSuchen");
    Press(dialog, "btn_OK");
  });
  Run("miOrisCfg");
  const TWebWK wk = ReadWebWK(GetWebDienst(TDienst::Oris));
  EXPECT_EQ(wk.IdNr, 4711);
  EXPECT_EQ(wk.ClubId, 205);
  EXPECT_EQ(wk.SportId, 1);
  // The club was chosen by its short name ZBM, but the service has to be asked with the id 205.
  // The line break makes sure that the number ends there.
  EXPECT_TRUE(ServerFile("calls").contains("&club=205\n"));
  EXPECT_EQ(AppCfg->LastOrisClubShort, "ZBM");
}

TEST_F(WebCfgTest, TheOthersKnowTheEventByAKeyWhichStaysOnThisComputer)
{
  const struct {
    const char *Befehl, *Dialog, *Key, *Suchen;
    TDienst Dienst;
  } dienste[] = {{"miolEventsCfg", "OLolEventsCfgForm", "fld_olEvWKToken", "btn_TokenSuchen", TDienst::OlEvents},
                 {"miSICenterCfg", "OLSICenterCfgForm", "fld_SICWKToken", "btn_WKSuchen", TDienst::SICenter},
                 {"miOResultsCfg", "OLOresultsCfgForm", "fld_OResWKApiKey", "btn_TokenSuchen", TDienst::OResults}};
  for (const auto &dienst : dienste) {
    SCOPED_TRACE(dienst.Dialog);
    OnDialog(dienst.Dialog, [&](QWidget &dialog) {
      Press(dialog, dienst.Suchen);
      EXPECT_EQ(Marks(dialog), "Eingabe fehlt");
      Control<QLineEdit>(dialog, dienst.Key)->setText("wrong");
      Script.Expect("nicht bekannt");
      Press(dialog, dienst.Suchen);
      // A key is often pasted with blanks or a line break around it. They have to be gone before
      // it is sent and stored, as the comparison with Key below shows.
      Control<QLineEdit>(dialog, dienst.Key)->setText(QString(" ") + Key + " \n");
      // This service answers with a list of events to choose from, while the other two lead
      // straight to the one event of the key.
      if (dienst.Dienst == TDienst::SICenter)
        Waehle("WKListe", "IdNr", "4711");
      Press(dialog, dienst.Suchen);
      EXPECT_EQ(Text(dialog, "fld_WebWKBez"), Name);
      TakePicture(dialog, dienst.Dialog);
      Press(dialog, "btn_OK");
    });
    Run(dienst.Befehl);
    const TWebWK wk = ReadWebWK(GetWebDienst(dienst.Dienst));
    EXPECT_EQ(wk.IdNr, 4711);
    EXPECT_EQ(wk.Key, Key);
    EXPECT_EQ(wk.NzDatum.date(), QDate(2026, 5, 9));
  }
  EXPECT_EQ(ReadWebWK(GetWebDienst(TDienst::OResults)).Nullzeit, Zeit("9:30:00"));
}

TEST_F(WebCfgTest, AnOlderVersionsTableKeepsItsEventAndLosesItsKey)
{
  for (const auto &[name, felder] :
       {std::pair("EventorCfg", QStringList{"EvClub", "EvInstallId"}), std::pair("olEventsCfg", QStringList())}) {
    const TWebDienst &dienst = GetWebDienst(felder.isEmpty() ? TDienst::OlEvents : TDienst::Eventor);
    // Linked without a key, so that the key found later can only come from the table itself.
    Assign(dienst.Dienst, {}, "");
    TTableDef def = ReadTableDef(EventFolder(), name);
    def.Fields.removeIf([&felder = felder](const TFieldDef &feld) { return felder.contains(feld.Name); });
    RebuildTable(EventFolder(), def);
    Aendern(name, 4711, {{"WKDBVersion", "V110AB"}});
    // Puts the key into the table in plain text. ReadWebWK has to return it and also take it out
    // of there, because TearDown accepts the key in no file but Secrets.
    if (dienst.HatKey())
      Aendern(name, 4711, {{dienst.KeyFeld, Key}});
    const TWebWK wk = ReadWebWK(dienst);
    EXPECT_EQ(wk.IdNr, 4711);
    EXPECT_EQ(wk.Bez, "Wald-OL");
    EXPECT_EQ(wk.Installation, eviSWE);
    EXPECT_EQ(wk.Key, dienst.HatKey() ? Key : "");
    EXPECT_EQ(Wert(name, 4711, "WKDBVersion").toString(), WebTableVersion);
  }
  // Others get the backup.
  const QString backup = JoinPath(Folder("Backup"), "event.vnb");
  Script.Expect("Fertig");
  RunDialog("miWKSichern", {{"fld_Dateiname", backup}});
  // Unpacked, the files of the backup lie below the test's folder, where the search in TearDown
  // would also find a key that had gone into the backup.
  TZipFile(backup, TZipFile::Read).ExtractAll(Folder("Backup/Event"));
  EXPECT_TRUE(TableExists(Folder("Backup/Event"), "olEventsCfg"));
}

TEST_F(WebCfgTest, OKShowsTheEventOfANewKeyBeforeItCounts)
{
  Assign(TDienst::OResults);
  TWebWK wk = ReadWebWK(GetWebDienst(TDienst::OResults));
  wk.IdNr = 17;
  wk.Key = "old";
  WriteWebWK(GetWebDienst(TDienst::OResults), wk);
  OnDialog("OLOresultsCfgForm", [&](QWidget &dialog) {
    Control<QLineEdit>(dialog, "fld_OResWKApiKey")->clear();
    Press(dialog, "btn_OK");
    EXPECT_TRUE(Marks(dialog).contains("Eingabe fehlt"));
    Control<QLineEdit>(dialog, "fld_OResWKApiKey")->setText(Key);
    // The first OK with a new key only fetches and shows its event. The table still holds 17 until
    // a second OK confirms 4711.
    Press(dialog, "btn_OK");
    EXPECT_EQ(Text(dialog, "fld_WebWKIdNr"), "4711");
    EXPECT_TRUE(Marks(dialog).contains("richtige Wettkampf"));
    EXPECT_EQ(ReadWebWK(GetWebDienst(TDienst::OResults)).IdNr, 17);
    Press(dialog, "btn_OK");
  });
  Run("miOResultsCfg");
  EXPECT_EQ(ReadWebWK(GetWebDienst(TDienst::OResults)).IdNr, 4711);
}

// Another computer has linked the folder to another event, or a backup was restored there.
TEST_F(WebCfgTest, AKeyOpensOnlyTheEventForWhichItWasEntered)
{
  Assign(TDienst::OlEvents);
  Aendern("olEventsCfg", 4711, {{"WKIdNr", 17}});
  EXPECT_EQ(ReadWebWK(GetWebDienst(TDienst::OlEvents)).Key, "");
  // The key was withheld and not deleted: once the table names 4711 again, it is back. The row is
  // addressed by its number, which is 17 at this point.
  Aendern("olEventsCfg", 17, {{"WKIdNr", 4711}});
  EXPECT_EQ(ReadWebWK(GetWebDienst(TDienst::OlEvents)).Key, Key);
}

} // namespace
