// The organiser plans the start by mouse and keys.
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "platform/tables/Folder.h"
#include "startlists/StartboxTest.h"
#include "startlists/windows/StlOrganisationForm.h"

namespace {

class OrganisationTest : public TStartboxTest
{
protected:
  using TStartboxTest::TStartboxTest;

  void Klassen(int anz, int runners)
  {
    for (int nr = 1; nr <= anz; ++nr) {
      const int katNr = Kat(QString("K%1").arg(nr, 2, 10, QChar('0')), {{"Vakant", 0}, {"BahnNr1", 1}});
      for (int i = 0; i < runners; ++i)
        Teiln(QString("%1 %2").arg(i).arg(nr), katNr, 1);
    }
  }
  void Open(const QString &className = "TTolvaStlOrganisationKatForm")
  {
    OpenForm(className);
    Liste = Control<TGridView>(*Form, "tvKat");
  }
  // From the list, by its name, into a box at a minute.
  void Place(const QString &name, int box, int minute)
  {
    const int row = Liste->FindRow("Name", name);
    ASSERT_GE(row, 0) << name;
    ClickCell(Liste, row, "Name");
    Drag(Liste, Mitte(Liste, row, "Name"), Org, Mitte(Org, minute, "Box" + QString::number(box)));
  }
  // "K01 1/0/4": box, first start and interval in minutes
  QString Plan(const TPlanArt &art = PlanKategorien) const
  {
    QStringList texte;
    for (const TPlanGruppe &each : TStartplan(art, 1).Gruppen)
      texte += each.IstGeplant() ? QString("%1 %2/%3/%4")
                                       .arg(each.Name)
                                       .arg(each.Box)
                                       .arg(each.StartZ1 / ZeitMinute)
                                       .arg(each.StartInt / ZeitMinute)
                                 : each.Name;
    return texte.join(' ');
  }

  TGridView *Liste = nullptr;
};

TEST_F(OrganisationTest, ClassesAreLaidOverTheBoxes)
{
  Bahn("Lang", {31, 32});
  Klassen(6, 3);
  Aendern("Kat", 1, {{"ZeitLimit1", 45 * ZeitMinute}});
  Open();
  EXPECT_EQ(ShownTexts(Liste, "Name"), "K01 K02 K03 K04 K05 K06");
  EXPECT_EQ(Liste->Text(0, "P1"), "0:45:00");
  for (const auto &[name, vorgabe] : {std::pair("fld_StlDefVakant", 10), std::pair("fld_StlDefStartboxen", 1)}) {
    auto *feld = Ctl<TVNSpinEdit>(name);
    feld->setFocus();
    feld->SetValue(5);
    PressKey(Qt::Key_Escape);
    EXPECT_EQ(feld->Value(), vorgabe) << name;
  }
  Ctl<TVNSpinEdit>("fld_StlDefStartboxen")->SetValue(3);
  Fill("fld_StlDefStartInt", "1:00\t");
  Place("K01", 1, 0);
  EXPECT_EQ(Ctl<QLineEdit>("fld_Zeitlimit")->text(), "0:45:00");
  Place("K02", 1, 0); // collides
  Place("K03", 2, 0);
  Place("K04", 2, 1);
  Place("K05", 3, 0);
  EXPECT_EQ(Plan(), "K01 1/0/1 K02 1/0/1 K03 2/0/1 K04 2/1/1 K05 3/0/1 K06");
  EXPECT_EQ(Org->Text(0, "Box1"), "K01  1 | K02  1");
  TakePicture(*Form, "stl_organisation");

  // typed
  ClickCell(Liste, 0, "Name");
  Click(Ctl<QWidget>("gb_Kat"));
  Keys("0\t");
  Fill("fld_StartZ1", "10:05:00");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Plan().section(' ', -1), "K06"); // without an interval
  Fill("fld_StartInt", "2:00");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Plan().section(' ', -1), "K06"); // in box 0
  PressKey(Qt::Key_Escape);
  EXPECT_EQ(Ctl<QLineEdit>("fld_Startbox")->text(), "");
  ClickCell(Liste, 0, "Name");
  Fill("fld_StartInt", "2"); // no time
  PressKey(Qt::Key_Escape);
  EXPECT_EQ(Ctl<QLineEdit>("fld_StartInt")->text(), "");
  ClickCell(Liste, 0, "Name");
  Fill("fld_Startbox", "3");
  Fill("fld_StartZ1", "10:05:00");
  Fill("fld_StartInt", "2:00");
  {
    const TFullDisk full;
    Script.Expect("");
    PressKey(Qt::Key_Return);
    EXPECT_EQ(Ctl<QLineEdit>("fld_StartInt")->text(), "2:00");
  }
  Ctl<QLineEdit>("fld_StartInt")->setFocus();
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Plan(), "K01 1/0/1 K02 1/0/1 K03 2/0/1 K04 2/1/1 K05 3/0/1 K06 3/5/2");
  for (const QString zeit : {"11:30:00", "10:05:00"}) { // it stays in the panel, and in sight
    Fill("fld_StartZ1", zeit);
    PressKey(Qt::Key_Return);
    EXPECT_EQ(Ctl<QLineEdit>("fld_KatKurz")->text() + ' ' + FocusedText(), "K06 K06  1") << zeit;
  }
  Fill("miSuchen", "k04");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Ctl<QLineEdit>("fld_KatKurz")->text(), "K04");
  for (const char *box : {"3", "2"}) {
    Fill("fld_Startbox", box); // what follows is refused, and the next number is meant for that class
    *box == '3' ? ClickCell(Org, 0, "Box1") : Click(Ctl<QWidget>("miSuchen"));
    TypeText("1");
    PressKey(Qt::Key_Return);
    EXPECT_EQ(Wert("Kat", 4, "Startbox1").toString(), box);
  }

  // a box moved, all packed, one removed
  Script.Expect("Diese Startbox wirklich verschieben?", mrYes);
  const int header = Org->CellRect(0, Org->Column("Box1")).top() - 5;
  Drag(Org, {Mitte(Org, 0, "Box3").x(), header}, Org, {4, header}); // to the front
  EXPECT_EQ(Plan(), "K01 2/0/1 K02 2/0/1 K03 3/0/1 K04 3/1/1 K05 1/0/1 K06 1/5/2");
  Script.Expect("Sind Sie sicher?", mrYes);
  Click(Ctl("miStlAnpassen"));
  EXPECT_EQ(Plan(), "K01 2/0/1 K02 2/3/1 K03 3/0/1 K04 3/3/1 K05 1/0/1 K06 1/3/2");
  ClickCell(Org, 3, "Box2");
  EXPECT_EQ(Ctl<QLineEdit>("fld_KatKurz")->text(), "K02");
  Click(Ctl("btn_ResetKat"));
  EXPECT_EQ(ShownTexts(Liste, "Name"), "K02");

  const auto liste = OpenList("TTolvaRptStlOrganisationKatForm", 4010001);
  EXPECT_EQ(ListText(liste, {fidStartbox, fidKatKurz, fidStartzeit, fidLetzteStartzeit, fidAnzahl}),
            "1 K05 10:00:00 10:02:00 3\n1 K06 10:03:00 10:07:00 3\n2 K01 10:00:00 10:02:00 3\n"
            "3 K03 10:00:00 10:02:00 3\n3 K04 10:03:00 10:05:00 3");
  EXPECT_TRUE(CloseWindow(Form));
}

TEST_F(OrganisationTest, AStoredStartKeepsWhatAnotherComputerHasChangedInTheClass)
{
  Klassen(1, 12);
  Aendern("Kat", 1, {{"Startbox1", 1}, {"StartZ11", 0}, {"StartInt1", ZeitMinute}, {"Vakant", {}}});
  Open();
  Fill("miSuchen", "K01");
  PressKey(Qt::Key_Return);
  Ctl<TVNSpinEdit>("fld_StlDefVakant")->SetValue(25);
  EXPECT_EQ(Ctl<QLineEdit>("fld_Vakant")->text(), "3"); // offered at once
  Aendern("Kat", 1, {{"StartPlatz1", 2}});
  const auto store = [&](const QString &start) {
    Fill("fld_StartZ1", start);
    PressKey(Qt::Key_Return);
    Fill("miSuchen", "K01");
    PressKey(Qt::Key_Return);
    return Plan() + ' ' + Wert("Kat", 1, "StartPlatz1").toString() + ',' + Wert("Kat", 1, "Vakant").toString();
  };
  EXPECT_EQ(store("10:05:00"), "K01 1/5/1 2,3");
  Aendern("Kat", 1, {{"Vakant", 0}});
  EXPECT_EQ(store("10:06:00"), "K01 1/6/1 2,0");
  TWKCursor("Kat").DeleteAll();
  Fill("fld_StartZ1", "10:07:00");
  Script.Expect("Kategorie unbekannt");
  PressKey(Qt::Key_Return);
  PressKey(Qt::Key_Escape);
}

TEST_F(OrganisationTest, AMassStartTakesOneDragForEachClassAndRaisesNoWarning)
{
  Bahn("Alle", {31});
  Klassen(15, 4);
  WKDaten->StlDefStartInt = 0;
  WKDaten->WriteWKCfg();
  Open();
  while (Liste->RowCount() > 0)
    Place(Liste->Text(0, "Name"), 1, 0);
  EXPECT_TRUE(TStartplan(PlanKategorien, 1).IstInOrdnung());
  EXPECT_EQ(Org->Text(0, "Box1").count("***"), 15);
  TakePicture(*Form, "stl_massenstart");
  Click(Ctl("btn_NextKat"));
  EXPECT_TRUE(Ctl("btn_PrevKat")->isVisible());
  const auto pruefung = OpenList("TZRRptStlOrganisationKatPruefenForm", 4010002);
  EXPECT_EQ(ListText(pruefung, {fidKatLang}).count("K"), 15); // the mass starts themselves
  EXPECT_EQ(ListText(pruefung, {fidText}, TZeile::Kopf).count("+++"), 5);
}

TEST_F(OrganisationTest, EachSectionOfTheCheckFindsItsFault)
{
  const int bahn = Bahn("Lang", {31});
  const auto kat = [&](const QString &name, int box, int start, int interval, const TWerte &mehr = {}) {
    const int katNr = Kat(
        name,
        TWerte{{"Startbox1", box}, {"StartZ11", start}, {"StartInt1", interval}, {"Vakant", 1}, {"StartPlatz1", 1}} +
            mehr);
    Teiln("Anna " + name, katNr, 1);
    return katNr;
  };
  kat("A", 1, 0, ZeitMinute);
  kat("B", 2, 0, ZeitMinute);
  const auto text = [](const QString &className, int id) {
    const auto liste = OpenList(className, id);
    const QString lines = ListText(liste, {fidStartbox, fidStartzeit, fidKatLang, fidBahn}, 2);
    return ListText(liste, {fidKatLang, fidBahn}) + " / " + lines;
  };
  EXPECT_EQ(text("TZRRptStlOrganisationKatPruefenForm", 4010002),
            " / Box Start Kategorien\nStart Kategorien Bahn\nBox Startplaetze");
  kat("C", 2, ZeitMinute, ZeitMinute, {{"StartPlatz1", 2}, {"BahnNr1", bahn}});
  kat("D", 3, ZeitMinute, ZeitMinute, {{"StartPlatz1", {}}, {"BahnNr1", bahn}});
  kat("E", 3, 0, 0);
  Kat("F", {{"StartPlatz1", 1}});
  EXPECT_EQ(text("TZRRptStlOrganisationKatPruefenForm", 4010002),
            "F\nE\nD / Box Start Kategorien\n2 10:01:00 B  C\nStart Kategorien Bahn\n10:01:00 C  D Lang\n"
            "10:02:00 C  D Lang\nBox Startplaetze\n2 1,2");
  {
    const QScopedValueRollback family(AppCfg->AppId, quint8(0)); // its runners have one course, and a first control
    EXPECT_TRUE(text("TZRRptStlOrganisationKatPruefenForm", 4010002)
                    .contains("Posten Start Kategorien\n31 10:01:00 C  D\n31 10:02:00 C  D\nStart"));
  }

  const auto plan = [&](int nr, int box, int interval) {
    Aendern("Bahnen1", nr, {{"Startbox1", box}, {"StartZ11", 0}, {"StartInt1", interval}});
  };
  const int kurz = Bahn("Kurz", {31}), alle = Bahn("Alle", {31});
  Bahn("Neu", {31});
  plan(bahn, 1, ZeitMinute);
  plan(kurz, 1, ZeitMinute);
  plan(alle, 1, 0);
  Aendern("Kat", 1, {{"BahnNr1", kurz}}); // without runners it would need no start
  Aendern("Kat", 6, {{"Vakant", 0}});
  EXPECT_EQ(text("TZRRptStlOrganisationBahnPruefenForm", 4030002),
            "Neu\nA\nB\nC\nD\nE\nAlle / Box Start Bahnen\n1 10:00:00 Lang  Kurz");
}

TEST_F(OrganisationTest, ByCourseMissingVacantPlacesAreAddedWhenTheUserAgrees)
{
  const int lang = Bahn("Lang", {31});
  Klassen(2, 3);
  Aendern("Kat", 1, {{"Vakant", 2}, {"BahnNr1", lang}});
  Script.Expect("fehlen Vakantplaetze", mrNo);
  Open("TTolvaStlOrganisationBahnForm");
  EXPECT_EQ(Anzahl("Teiln"), 6);
  Script.Expect("fehlen Vakantplaetze", mrYes)
      .Expect("einfuegte Vakantplaetze: 2\r\nAnzahl geloeschte Vakantplaetze: 0");
  Click(Form->miRefresh);
  EXPECT_EQ(Anzahl("Teiln"), 8);
  Place("Lang", 1, 0);
  EXPECT_EQ(Ctl<QLineEdit>("fld_Anz")->text(), "8");
  EXPECT_EQ(Plan(PlanBahnen), "Lang 1/0/4");
  Form->close();
  QFocusEvent focus(QEvent::FocusIn); // the window system may still give it
  QApplication::sendEvent(Org, &focus);
}

TEST_F(OrganisationTest, TimeBlocksChangeFirstStartsOnlyWhenTheUserAgrees)
{
  Kat("A", {{"Startbox1", 1}, {"StartZ11", 11 * ZeitMinute}, {"StartInt1", 2 * ZeitMinute}, {"Vakant", 0}});
  Open();
  auto *bloecke = Ctl("fld_StlOrgZeitblock");
  Script.Expect("Sind Sie sicher?", mrNo);
  Click(bloecke);
  EXPECT_FALSE(bloecke->isChecked());
  EXPECT_EQ(Plan(), "A 1/11/2");
  Script.Expect("Sind Sie sicher?", mrYes);
  Click(bloecke);
  EXPECT_EQ(Plan(), "A 1/1/2");
  EXPECT_EQ(Org->Text(Org->FindRow("Zeit", 119 * ZeitMinute), "Box1"), "A");
  WKDaten->StlDefStartInt = 0; // in another window
  Click(Form->miRefresh);
  EXPECT_EQ(WKDaten->StlDefStartInt, 0);
  EXPECT_TRUE(CloseWindow(Form));
  WKDaten->ReadWKCfg();
  EXPECT_TRUE(WKDaten->StlOrgZeitBlock);
}

// Another computer enters two runners into each class and gives it a time limit, one record after the other.
const TProcessStep Melden("StartMelden", [](const QStringList &arguments) {
  TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  for (int katNr = 1; katNr <= 12; ++katNr) {
    TBatch batch(WKDaten->aktWKVerz);
    for (int i = 0; i < 2; ++i)
      TWKCursor("Teiln").Add({{"Name", "Neu"}, {"KatNr", katNr}, {"ClubNr", 1}});
    TWKCursor("Kat", {{"KatNr", "=", katNr}}).ChangeAll({{"ZeitLimit1", katNr * ZeitMinute}});
    batch.Commit();
  }
  WKDaten.reset();
  return 0;
});

TEST_F(OrganisationTest, TwoComputersWorkOnTheSameClasses)
{
  Klassen(12, 3);
  Open();
  Ctl<TVNSpinEdit>("fld_StlDefStartboxen")->SetValue(3);
  const auto other = TProcessStep::Start("StartMelden", {EventFolder()});
  for (int nr = 1; nr <= 12; ++nr)
    Place(Liste->Text(0, "Name"), 1 + nr % 3, 0);
  other->waitForFinished(-1); // false when it had ended before
  ASSERT_EQ(other->exitCode(), 0);
  Click(Form->miRefresh);
  Script.Expect("Sind Sie sicher?", mrYes);
  Click(Ctl("miStlAnpassen"));
  Ctl<TVNSpinEdit>("fld_StlDefStartboxen")->SetValue(12);
  TakePicture(*Form, "stl_zwoelf_boxen");
  const TStartplan plan(PlanKategorien, 1);
  EXPECT_TRUE(plan.IstInOrdnung());
  for (const TPlanGruppe &kat : plan.Gruppen) {
    EXPECT_EQ(kat.Anz, 5);
    EXPECT_EQ(kat.StartZ1 % (20 * ZeitMinute), 0) << kat.Name; // five runners, four minutes apart
    EXPECT_EQ(Wert("Kat", kat.Nr, "ZeitLimit1"), kat.Nr * ZeitMinute);
  }
}

class ZweiEtappenTest : public OrganisationTest
{
public:
  ZweiEtappenTest()
      : OrganisationTest(2)
  {
  }
};

TEST_F(ZweiEtappenTest, APlanIsCopiedFromTheOtherStage)
{
  Kat("A", {{"Startbox2", 2}, {"StartZ12", 3 * ZeitMinute}, {"StartInt2", ZeitMinute}, {"Vakant", 0}});
  WKDaten->MitJagdstart = false;
  WKDaten->WriteWKCfg();
  Open();
  EXPECT_EQ(Plan(), "A");
  OnNextDialog([](QWidget &dialog) {
    Click(Control<QWidget>(dialog, "btn_OK")); // from the first stage to the first
    EXPECT_TRUE(dialog.isVisible());
    Control<TVNSpinEdit>(dialog, "fld_QuellEtappe")->SetValue(2);
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  Click(Ctl("miStlKopieren"));
  EXPECT_EQ(Plan(), "A 2/3/1");
}

TEST_F(OrganisationTest, ClubsGetTheirTimeBlocksAndTheListCountsThem)
{
  WKDaten->StlOrgZeitBlock = true;
  WKDaten->WriteWKCfg();
  const int kat = Kat("A"), berg = Club("Berg"), tal = Club("Tal"), see = Club("See");
  for (const auto &[club, anz] : {std::pair{berg, 4}, {tal, 3}, {see, 2}})
    for (int i = 0; i < anz; ++i)
      Teiln("Anna Ek", kat, club);
  Neu("Club", {{"ClubNr", BckChipClubNr}, {"Ort", "Additional Chip"}, {"StBlock1", 99}}); // nobody sees it
  const QPointer<TWindowForm> form = OpenWindow("TZRStlOrganisationClubForm");
  auto *view = Control<TGridView>(*form, "tvWorkGridDB");
  auto *anz = Control<QLineEdit>(*form, "fld_StlOrgZeitblockAnz"),
       *laenge = Control<QLineEdit>(*form, "fld_StlOrgZeitblockLaenge");
  const auto type = [](QLineEdit *edit, const QString &text) {
    edit->setFocus();
    edit->selectAll();
    TypeText(text);
  };
  for (const auto &[row, block] : {std::pair{0, "1\n"}, {1, "2\n"}, {2, "3\n"}}) {
    ClickCell(view, row, "StBlock1");
    Keys(block);
  }
  type(laenge, "0");
  type(anz, "2");
  EXPECT_FALSE(CloseWindow(form)); // blocks without a length
  type(laenge, "30:00");
  EXPECT_FALSE(CloseWindow(form)); // See has the third of two
  Keys("1\n");
  EXPECT_EQ(Control<TVNAdvancedListbox>(*form, "fld_BlockAnz")->count(), 2);
  EXPECT_TRUE(CloseWindow(form));
  EXPECT_EQ(WKDaten->StlOrgZeitBlockLaenge, 30 * ZeitMinute);
  EXPECT_TRUE(Wert("Club", berg, "Num2").isNull()); // the organiser's own column
  const auto liste = OpenList("TZRRptStlOrganisationClubForm", 4060001);
  EXPECT_EQ(ListText(liste, {fidClubName, fidAnzahl, fidStartblock}).section('\n', 0, 2), "Berg 4 1\nTal 3 2\nSee 2 1");
  EXPECT_EQ(ListText(liste, {fidClubName, fidStartblock}).section('\n', -2), "Block 1 6\nBlock 2 3");
}

} // namespace
