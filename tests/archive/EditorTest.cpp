#include "kit/ArchivTest.h"
#include "kit/GridKit.h"
#include "simulator/SimStation.h"

// The editor of the archive, worked by keys alone while no event is open.
class ArchivEditorTest : public TArchivTest
{
protected:
  void SetUp() override
  {
    TArchivTest::SetUp();
    WKDaten.reset();
  }
  void OpenEditor() { Open("TOLArchivBearbeitenForm"); }
  static void NextView() { Key(Qt::Key_Tab, Qt::ControlModifier); }
};

TEST_F(ArchivEditorTest, AYearsArchiveIsTypedAndWhoWasEnteredTwiceIsFound)
{
  OpenEditor();
  NextView();
  Key(Qt::Key_Insert);
  for (const char *club : {"Berg", "Tal", "See", "Wald"}) {
    Fill({{"Ort", club}, {"Abk", QString(club).left(1)}});
    if (Ctl<QWidget>("spClub")->isHidden())
      Menu("miClubAdressen");
    KeyTo(Qt::Key_F6, "gb_ClubAdress1");
    Key(Qt::Key_Space);
    KeyTo(Qt::Key_Tab, "fld_Name1");
    TypeText(QString("Post ") + club);
    Enter();
  }
  Escape();
  EXPECT_EQ(ArDump("Club", {"ClubNr", "Ort", "Abk", "AdressIdNr1"}), "1,Berg,B,1; 2,Tal,T,2; 3,See,S,3; 4,Wald,W,4");
  EXPECT_EQ(ArDump("Adress", {"IdNr", "Name"}), "1,Post Berg; 2,Post Tal; 3,Post See; 4,Post Wald");

  NextView();
  Key(Qt::Key_Insert);
  for (const char *kat : {"H21", "D21", "H12"})
    Store({{"KatKurz", kat}, {"KatLang", kat}, {"Startgeld", "10"}, {"Maennlich", *kat == 'D' ? "W" : "M"}});
  Escape();
  EXPECT_EQ(ArDump("Kat", {"KatNr", "KatKurz", "Maennlich"}), "1,H21,true; 2,D21,false; 3,H12,true");

  NextView();
  Key(Qt::Key_Insert);
  for (int nr = 1; nr <= 19; ++nr)
    Store({{"Name", "Lauf" + QString::number(nr)}, {"Vorname", "Eva"}, {"KatNr", "D"}, {"ClubNr", "T"}});
  Store({{"Name", "lauf7"}, {"Vorname", "EVA"}});
  const QString vorher = AlleTabellen(*Archiv);
  Fill({{"Name", "Niemand"}, {"ClubNr", "Nirgends"}});
  Key(Qt::Key_F6); // takes the unknown club over as a new one
  EXPECT_EQ(Ctl<QLineEdit>("fld_ClubOrt")->text(), "Nirgends");
  Ctl<QLineEdit>("fld_EMail2")->setText("nie@example.org");
  Escape();
  EXPECT_EQ(AlleTabellen(*Archiv), vorher);
  EXPECT_EQ(ArDump("Teiln", {"IdNr", "Name", "KatNr", "ClubNr"}).section("; ", -1), "20,lauf7,2,2");

  Key(Qt::Key_Home, Qt::ControlModifier);
  Key(Qt::Key_F12);
  EXPECT_EQ(Cell("Name").toLower(), "lauf7");
  Script.Expect("Keine weiteren Doubletten");
  Key(Qt::Key_F12);
  TakePicture(*Form, "archiv_teilnehmer");
}

TEST_F(ArchivEditorTest, RefusesWhatWouldSpoilTheArchive)
{
  ArNeu("Club", {{"ClubNr", 0}, {"Ort", "Vakant"}});
  ArNeu("Club", {{"ClubNr", 5}, {"Ort", "Berg"}, {"Abk", "OLV"}});
  ArNeu("Kat", {{"KatNr", 5}, {"KatKurz", "H21"}, {"KatLang", "Herren"}, {"Startgeld", 10}});
  ArNeu("Teiln", {{"Name", "Lind"}, {"ClubNr", 5}, {"KatNr", 5}, {"AdressIdNr", ArNeu("Adress", {{"Ort", "Ulm"}})}});
  OpenEditor();
  const std::pair<const char *, const char *> jahre[] = {{"1899", "Jahrgang unzulaessig"},
                                                         {"2101", "Jahrgang unzulaessig"}};
  for (const auto &[jahr, grund] : jahre) {
    Store({{"Jgg", jahr}});
    EXPECT_EQ(MarkCount(View()), 1) << grund;
  }
  Store({{"Jgg", "1900"}});
  EXPECT_EQ(ArDump("Teiln", {"Jgg"}), "1900");

  NextView(); // the club of the runner
  EXPECT_EQ(Cell("Ort"), "Berg");
  Store({{"ClubNr", "6"}});
  EXPECT_EQ(MarkCount(View()), 1);
  Escape();
  Script.Expect("Verein wirklich loeschen?", mrYes).Expect("Verein wird noch verwendet");
  Key(Qt::Key_Delete, Qt::ControlModifier);
  KeyUntil(Qt::Key_Down, [this] { return Cell("ClubNr") == "0"; });
  Store({{"ClubNr", "7"}});
  EXPECT_EQ(MarkCount(View()), 1);
  Escape();
  Script.Expect("Verein wirklich loeschen?", mrYes);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(ArDump("Club", {"ClubNr"}), "5");

  NextView();
  NextView();
  Script.Expect("Teilnehmer wirklich loeschen?", mrYes);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(ArDump("Teiln") + ArDump("Adress"), "");
}

TEST_F(ArchivEditorTest, KeepsItsNameAndNeedsOne)
{
  OpenEditor();
  Ctl<QLineEdit>("fld_WKBez")->setText("");
  Script.Expect("Bitte geben Sie eine Bezeichnung");
  EXPECT_FALSE(CloseWindow(Form));
  EXPECT_EQ(Ctl<QLineEdit>("fld_WKBez")->text(), "Verband");
  Ctl<QLineEdit>("fld_WKBez")->setText("Verband 2027");
  EXPECT_TRUE(CloseWindow(Form));
  Archiv->ReadWKCfg();
  EXPECT_EQ(Archiv->Bez, "Verband 2027");
  OpenEditor();
  Ctl<QLineEdit>("fld_WKBez")->setText("Verband 2028");
  const TReadOnlyFolder settings(AppCfg->AppSettingsVerz);
  EXPECT_TRUE(CloseWindow(Form));
  Archiv->ReadWKCfg();
  EXPECT_EQ(Archiv->Bez, "Verband 2028");
}

TEST_F(ArchivEditorTest, ClubsAreSortedByTheirNumbersUntilTheUserWantsTheirNames)
{
  for (const char *club : {"Tal", "Berg"})
    ArNeu("Teiln", {{"Name", club}, {"ClubNr", ArNeu("Club", {{"Ort", club}})}});
  OpenEditor();
  Form->resize(1200, 600); // the column is in sight
  ClickHeader(View(), "ClubNr");
  EXPECT_EQ(ShownTexts(View(), "Name"), "Tal Berg");
  Ctl<QComboBox>("fld_SortModeTeiln")->setCurrentIndex(0);
  EXPECT_EQ(ShownTexts(View(), "Name"), "Berg Tal");
}

// --- two computers

constexpr int JeComputer = 15;

static void TypeRunners(TMeldeKeys &user, const QString &name)
{
  TMeldeKeys::Key(Qt::Key_Insert);
  for (int nr = 0; nr < JeComputer; ++nr)
    user.Store({{"Name", name + QString::number(nr)}, {"Vorname", "Eva"}});
  TMeldeKeys::Escape();
}

const TProcessStep AndererComputer("Archiv am zweiten Computer", [](const QStringList &arguments) {
  SetUserFoldersRoot(arguments[1]);
  const TTolvaAppCfg appCfg;
  TMessageScript script;
  AppCfg->LAstArchivVerz = arguments[0];
  TMeldeKeys user;
  user.Open("TOLArchivBearbeitenForm");
  puts("open");
  fflush(stdout);
  TypeRunners(user, "B");
  CloseWindow(user.Form);
  puts(qPrintable(script.Failures().join('\n')));
  return 0;
});

TEST_F(ArchivEditorTest, TwoComputersTakeNoNumberTwice)
{
  OpenEditor();
  const auto other = TProcessStep::Start("Archiv am zweiten Computer", {AppCfg->LAstArchivVerz, Folder("Zweiter")});
  RunUntil([&] { return other->canReadLine() || other->state() == QProcess::NotRunning; }, 60'000);
  ASSERT_EQ(QString::fromUtf8(other->readLine()), "open\n");
  TypeRunners(*this, "A");
  ASSERT_TRUE(RunUntil([&] { return other->state() == QProcess::NotRunning; }, 60'000));
  EXPECT_EQ(QString::fromUtf8(other->readAll()), "\n");
  Archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
  for (const QString field : {"IdNr", "Name"}) {
    const QStringList werte = ArDump("Teiln", {field}).split("; ");
    EXPECT_EQ(QSet(werte.begin(), werte.end()).size(), 2 * JeComputer) << field;
  }
}
