#include "archive/ArchivAbgleich.h"
#include "eventdb/event/Merkzettel.h"
#include "kit/ArchivTest.h"
#include "kit/DemoArchiv.h"
#include "kit/DemoTest.h"
#include "kit/GridKit.h"

#include <csignal>

// "Name: state" of all whom the comparison lists.
static QString ListeUnterschiede(const TArchivDaten &archiv, const TLaeuferIdent &ident = {})
{
  static const QStringList stand{"geaendert", "neu", "mehrere", "ohne Club"};
  QStringList texte;
  for (const TLaeuferPaar &paar : VergleicheLaeufer(archiv, FindeArchivClubs(archiv), ident))
    texte += TWKCursor("Teiln", {{"IdNr", "=", paar.IdNr}}).Str("Name") + ": " + stand[paar.Stand];
  return texte.join(", ");
}

static void SchreibeAlle(const TArchivDaten &archiv, int spalten, const TLaeuferIdent &ident = {})
{
  const TClubPaare clubs = FindeArchivClubs(archiv);
  AktualisiereArchiv(archiv, VergleicheLaeufer(archiv, clubs, ident), clubs, spalten);
}

static QList<TLaeuferIdent> JedeArt()
{
  return {{"DBIdNr"}, {"ChipNr"}, {"IOFIdNr"}, {"Name"}, {"Name", true, true}};
}

// What an event teaches the archive. The event has the clubs 1 Berg and 2 Tal, the archive the same and 3 See.
class ArchivAbgleichTest : public TArchivTest
{
protected:
  void SetUp() override
  {
    TArchivTest::SetUp();
    FKat = Kat("H21");
    for (const char *ort : {"Berg", "Tal"}) {
      Club(ort);
      ArNeu("Club", {{"Ort", ort}});
    }
    ArNeu("Club", {{"Ort", "See"}});
  }

  // In both. The same runner, unless one side is told otherwise.
  void Beide(const QString &name, int club, const TWerte &imWettkampf = {}, const TWerte &imArchiv = {})
  {
    const TWerte gemeinsam{{"DBIdNr", "D" + name}, {"Jgg", 1990}, {"Maennlich", true}};
    Teiln("Eva " + name, FKat, club, gemeinsam + imWettkampf);
    ArNeu("Teiln", TWerte{{"Name", name}, {"Vorname", "Eva"}, {"ClubNr", club}} + gemeinsam + imArchiv);
  }

  QString Unterschiede(const TLaeuferIdent &ident = {}) const { return ListeUnterschiede(*Archiv, ident); }
  void Schreibe(int spalten, const TLaeuferIdent &ident = {}) const { SchreibeAlle(*Archiv, spalten, ident); }

  int FKat = 0;
};

TEST_F(ArchivAbgleichTest, ClubsArePairedByNumberOrByName)
{
  EXPECT_EQ(FindeArchivClubs(*Archiv), (TClubPaare{{1, 1}, {2, 2}}));
  Club("Vakant", "", {{"ClubNr", 0}});
  Aendern("Club", 1, {{"Ort", "see"}}); // one of two names is not enough to trust the numbers
  EXPECT_EQ(FindeArchivClubs(*Archiv), (TClubPaare{{1, 3}, {2, 2}}));
  Club("Fremd", "", {{"ClubNr", 90001}});
  EXPECT_FALSE(FindeArchivClubs(*Archiv).contains(90001));
}

TEST_F(ArchivAbgleichTest, TheArchiveLearnsWhatTheEventKnowsAndNobodyIsDoubled)
{
  Beide("Gleich", 1, {{"ChipNr1", 10}}, {{"ChipNr", 10}});
  Beide("Chip", 1, {{"ChipNr1", 11}}, {{"ChipNr", 12}});
  Beide("Leihchip", 1, {{"ChipNr1", 99}, {"MietChip", true}}, {{"ChipNr", 13}});
  Beide("Wechsel", 2, {{"ChipNr1", 14}}, {{"ChipNr", 14}, {"ClubNr", 1}});
  Beide("Umzug", 1, {{"AdressIdNr", Neu("Adress", {{"Ort", "Ulm"}})}},
        {{"AdressIdNr", ArNeu("Adress", {{"Ort", "Graz"}})}});
  Beide("Doppelt", 1, {{"DBIdNr", {}}}, {{"DBIdNr", {}}});
  ArNeu("Teiln", {{"Name", "Doppelt"}, {"Vorname", "Eva"}, {"ClubNr", 1}, {"Jgg", 1990}, {"Maennlich", true}});
  Teiln("Eva Neu", FKat, 2, {{"DBIdNr", "N"}, {"ChipNr1", 20}, {"AdressIdNr", Neu("Adress", {{"Ort", "Linz"}})}});
  Teiln("Eva Ohne", FKat, {}, {{"MietChip", true}, {"ChipNr1", 98}});
  Teiln("Eva Ohne", Kat("Offen"), {}, {{"MietChip", true}, {"ChipNr1", 98}}); // runs twice
  const int fremd = Club("Fremd", "", {{"ClubNr", 50}});
  Teiln("Eva Fremd", FKat, fremd);
  Teiln("Eva Zusatz", ReserveKatNr, BckChipClubNr);

  const QString alle = "Chip: geaendert, Leihchip: geaendert, Wechsel: geaendert, Umzug: geaendert, Doppelt: mehrere, "
                       "Neu: neu, Ohne: neu, Ohne: neu, Fremd: ohne Club";
  EXPECT_EQ(Unterschiede(), alle);
  Schreibe(asChip);
  EXPECT_EQ(ArDump("Teiln", {"Name", "ChipNr", "ClubNr", "DBIdNr"}),
            "Gleich,10,1,DGleich; Chip,11,1,DChip; Leihchip,13,1,DLeihchip; Wechsel,14,1,DWechsel; Umzug,,1,DUmzug; "
            "Doppelt,,1,; Doppelt,,1,; Neu,20,2,N; Ohne,,,");
  Schreibe(asVerein | asAdresse);
  EXPECT_EQ(ArDump("Adress", {"Ort"}), "Ulm; Linz");
  EXPECT_EQ(Unterschiede(), "Leihchip: geaendert, Doppelt: mehrere, Fremd: ohne Club");

  const int anzahl = TWKCursor(*Archiv, "Teiln").RecordCount();
  for (const TLaeuferIdent &ident : JedeArt()) {
    EXPECT_FALSE(Unterschiede(ident).contains(": neu")) << ident.Feld << Unterschiede(ident);
    Schreibe(~0, ident);
    EXPECT_EQ(TWKCursor(*Archiv, "Teiln").RecordCount(), anzahl) << ident.Feld;
  }
}

TEST_F(ArchivAbgleichTest, NobodyGetsTheCardOfANamesake)
{
  const TWerte ohneId{{"DBIdNr", {}}};
  Beide("Meier", 1, ohneId + TWerte{{"Jgg", 1990}, {"ChipNr1", 11}}, ohneId + TWerte{{"Jgg", 1950}});
  Beide("Ohne", 1, ohneId + TWerte{{"ChipNr1", 12}}, ohneId + TWerte{{"Jgg", {}}});
  Beide("Kind", 1, {{"Jgg", 2010}, {"ChipNr1", 13}}, {{"Jgg", 2011}}); // found by his id
  EXPECT_EQ(Unterschiede(), "Meier: mehrere, Ohne: geaendert, Kind: geaendert");
  EXPECT_EQ(Unterschiede({"Name"}), "Meier: geaendert, Ohne: geaendert, Kind: geaendert");
  EXPECT_EQ(Unterschiede({"Name", true}), "Meier: mehrere, Ohne: geaendert, Kind: mehrere");

  // Two entries with one card: it belongs to the one whom the archive knows.
  Beide("Karte", 1, {{"ChipNr1", 20}}, {{"ChipNr", 20}});
  Teiln("Uta Leiht", FKat, 2, {{"ChipNr1", 20}});
  EXPECT_TRUE(Unterschiede({"ChipNr"}).endsWith("Leiht: mehrere"));
  EXPECT_FALSE(Unterschiede({"ChipNr"}).contains("Karte"));

  // Born in the same year, and both are here: the archive knows the one of Berg.
  Beide("Zwei", 1, ohneId + TWerte{{"ChipNr1", 30}}, ohneId + TWerte{{"ChipNr", 30}});
  Teiln("Eva Zwei", FKat, 2, {{"Jgg", 1990}, {"Maennlich", true}, {"ChipNr1", 31}});
  EXPECT_TRUE(Unterschiede({"Name", true}).endsWith("Kind: mehrere, Leiht: neu, Zwei: mehrere"))
      << Unterschiede({"Name", true});
}

TEST_F(ArchivAbgleichTest, ABorrowedCardStaysWithItsOwner)
{
  const struct {
    QString Name;
    int Eigener, Gelaufen;
    QVariant ImArchiv;
  } laeufer[] = {
      {"Anna", 11, 12, 11},
      {"Bert", 12, 11, {}}, // they had exchanged their cards
      {"Cora", 13, 30, 13}, // has a new one
      {"Dora", 14, 31, 14}, // that of somebody who did not come
  };
  for (int idNr = 1; const auto &each : laeufer) {
    Beide(each.Name, 1, {{"ChipNr1", each.Gelaufen}}, {{"ChipNr", each.ImArchiv}});
    Merke(mkChipNr, 1, idNr++, {{.Nr = each.Eigener}, {.Nr = each.Gelaufen}});
  }
  ArNeu("Teiln", {{"Name", "Fern"}, {"ChipNr", 31}});
  Beide("Emil", 1, {{"ChipNr1", 31}}, {{"ChipNr", 15}}); // was entered with it
  Beide("Fritz", 1, {{"ChipNr1", 31}});                  // the same, but the family may have only one
  for (const TLaeuferIdent &ident : JedeArt()) {
    Schreibe(asChip, ident);
    EXPECT_EQ(ArDump("Teiln", {"ChipNr"}), "11; ; 30; 14; 31; 15; 31") << ident.Feld;
  }
}

const TProcessStep NummerNeuVergeben("Nummer neu vergeben", [](const QStringList &arguments) {
  TTable teiln(arguments[0], arguments[1]);
  teiln.Open();
  teiln.Last();
  const int idNr = teiln.Int("IdNr");
  teiln.Delete();
  teiln.Append();
  teiln.Set("IdNr", idNr);
  teiln.Set("Name", "Anders");
  teiln.Set("Vorname", "Eva");
  teiln.Post();
  return 0;
});

TEST_F(ArchivAbgleichTest, WhoGotTheNumberOfADeletedRunnerIsPassedOver)
{
  Beide("Eins", 1, {{"ChipNr1", 11}});
  Beide("Zwei", 1, {{"ChipNr1", 12}});
  const TClubPaare clubs = FindeArchivClubs(*Archiv);
  const std::tuple<QString, QString, QString> faelle[] = {{Archiv->aktWKVerz, "ArTeiln", "Zwei: neu"},
                                                          {WKDaten->aktWKVerz, "Teiln", ""}};
  for (const auto &[ordner, tabelle, naechstes] : faelle) {
    const QList<TLaeuferPaar> paare = VergleicheLaeufer(*Archiv, clubs, {"Name"});
    EXPECT_TRUE(TProcessStep::Start("Nummer neu vergeben", {ordner, tabelle})->waitForFinished(-1));
    AktualisiereArchiv(*Archiv, paare, clubs, asChip);
    EXPECT_EQ(ArDump("Teiln", {"Name", "ChipNr"}), "Eins,11; Anders,");
    EXPECT_EQ(Unterschiede({"Name"}), naechstes);
  }
}

// The demo event with an archive that differs in one case each.
class DemoAbgleichTest : public TDemoTest
{
};

TEST_F(DemoAbgleichTest, TheDemoEventUpdatesAnArchiveMadeByHand)
{
  ChooseDemoArchiv(Folder("Archiv"));
  const auto archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
  const auto aendere = [&](int nr, const TWerte &werte) {
    TWKCursor(*archiv, "Teiln", {{"IdNr", "=", nr}}).Change(werte);
  };
  TWKCursor(*archiv, "Teiln", {{"ChipNr", "<", 1500000}}).ChangeAll({{"ChipNr", {}}}); // rented
  EXPECT_EQ(ListeUnterschiede(*archiv), "");
  aendere(1, {{"ChipNr", 4711}});
  TWKCursor doppelt(*archiv, "Teiln", {{"IdNr", "=", 2}});
  TWKCursor(*archiv, "Teiln").Add(GetWerte(doppelt, {"Name", "Vorname", "Jgg", "Maennlich", "ClubNr"}));
  Aendern("Teiln", 4, {{"DBIdNr", "D4"}});
  aendere(4, {{"DBIdNr", "D4"}, {"ClubNr", 1}});
  Aendern("Teiln", 6, {{"AdressIdNr", Neu("Adress", {{"Ort", "Ulm"}})}});
  aendere(7, {{"ChipNr", 4712}}); // has a rented card in the event
  TWKCursor(*archiv, "Teiln", {{"IdNr", "=", 8}}).DeleteAll();
  Teiln("Eva Zusatz", ReserveKatNr, BckChipClubNr);
  EXPECT_EQ(ListeUnterschiede(*archiv), "Moser: geaendert, Zeller: mehrere, Roth: geaendert, Leitner: geaendert, "
                                        "Weiß: geaendert, Graf: neu");
  SchreibeAlle(*archiv, ~0);
  const QString alle = TabellenText(*archiv, "Teiln", {"Name", "ChipNr", "ClubNr", "AdressIdNr"});
  EXPECT_EQ(alle.section("; ", 0, 7), "Moser,2001248,2,; Zeller,2002929,5,; Hofer,2003020,8,; Roth,2004446,3,; "
                                      "Böhm,2005878,6,; Leitner,2006824,1,9; Weiß,4712,4,; Pohl,2009116,2,");
  EXPECT_EQ(alle.section("; ", -2), "Zeller,,5,; Graf,2008220,7,");
  for (const TLaeuferIdent &ident : JedeArt()) {
    EXPECT_FALSE(ListeUnterschiede(*archiv, ident).contains(": neu")) << ident.Feld;
    SchreibeAlle(*archiv, ~0, ident);
    EXPECT_EQ(TWKCursor(*archiv, "Teiln").RecordCount(), 61) << ident.Feld;
  }
}

static const TProcessStep AbgleichGetoetet("Archiv-Abgleich", [](const QStringList &arguments) {
  SetUserFoldersRoot(arguments[2]);
  const TTolvaAppCfg cfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  const auto archiv = OpenWKDaten<TArchivDaten>(arguments[1]);
  const TBatch batch(archiv->aktWKVerz); // everything is written, and nothing for good
  const TClubPaare clubs = FindeArchivClubs(*archiv);
  AktualisiereArchiv(*archiv, VergleicheLaeufer(*archiv, clubs, {}), clubs, ~0);
  return std::raise(SIGKILL);
});

TEST_F(ArchivAbgleichTest, AFullDiskOrAKilledProgramChangesNothing)
{
  Beide("Chip", 1, {{"ChipNr1", 11}});
  for (int nr = 0; nr < 50; ++nr)
    Teiln("Eva N" + QString::number(nr), FKat, 1);
  const QString vorher = AlleTabellen(*Archiv);
  {
    const TFullDisk full;
    EXPECT_THROW(Schreibe(~0), EDatabaseError);
  }
  EXPECT_EQ(AlleTabellen(*Archiv), vorher);
  const auto process =
      TProcessStep::Start("Archiv-Abgleich", {WKDaten->aktWKVerz, Archiv->aktWKVerz, Folder("Zweiter")});
  EXPECT_TRUE(process->waitForFinished(-1));
  EXPECT_EQ(process->exitStatus(), QProcess::CrashExit);
  EXPECT_EQ(AlleTabellen(*Archiv), vorher);
}

TEST_F(ArchivAbgleichTest, TheWindowLeadsThroughTheSteps)
{
  Beide("Chip", 1, {{"ChipNr1", 11}}, {{"ChipNr", 12}});
  Teiln("Eva Neu", FKat, 2, {{"DBIdNr", "N"}});
  Teiln("Eva Fremd", FKat, Club("Fremd"));
  Script.Expect("Vereinszuordnungen");
  Open("TZRArchivWKUpdateForm");
  EXPECT_EQ(View()->objectName(), "tvClubAssign");
  EXPECT_EQ(ShownTexts(View(), "ArOrt"), "Berg Tal ");
  TakePicture(*Form, "archiv_vereine");
  Form->resize(960, 510); // a small screen, less its title bar
  QCoreApplication::processEvents();
  TakePicture(*Form, "archiv_vereine_klein");
  EXPECT_TRUE(View()->viewport()->rect().contains(View()->CellRect(2, View()->Column("Ort"))));
  View()->FocusRow(View()->FindRow("Ort", "Fremd"));
  KeyTo(Qt::Key_F6, "miArchivSuchen");
  TypeText("See");
  Enter();
  EXPECT_EQ(ShownTexts(View(), "ArOrt"), "Berg Tal See");

  Key(Qt::Key_Tab, Qt::ControlModifier);
  Click(Ctl("btn_Suchen"));
  EXPECT_EQ(ShownTexts(View(), "Name"), "Chip Neu Fremd");
  EXPECT_FALSE(Form->findChild<TGridView *>("tvArchiv")->Column("Rang")->Visible());
  Click(Ctl("btn_QuickSelect"));
  TakePicture(*Form, "archiv_laeufer");
  Click(Ctl("btn_UpdateArchiv"));
  EXPECT_EQ(ArDump("Teiln", {"Name", "ChipNr", "ClubNr"}), "Chip,11,1; Neu,,2; Fremd,,3");
  EXPECT_EQ(View()->RowCount(), 0);

  ASSERT_TRUE(CloseWindow(Form));
  AppCfg->LAstArchivVerz = Folder("Archive") + "/Fort/";
  Script.Expect("Archiv nicht gefunden: " + Folder("Archive") + "/Fort");
  EXPECT_THROW(Open("TZRArchivWKUpdateForm"), TAbort);
}
