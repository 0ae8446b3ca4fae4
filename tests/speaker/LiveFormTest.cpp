// The windows of the speaker, with mouse and keys.
#include "finish/ZielTest.h"
#include "foundation/controls/VNMemoEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/GridKit.h"
#include "speaker/StempelAblage.h"
#include "speaker/windows/ZRSpBiografieForm.h"
#include "speaker/windows/ZRSpPrewarnForm.h"
#include "speaker/windows/ZRSpSpeakerForm.h"

namespace {

class LiveFormTest : public TZielTest
{
protected:
  // The race runs now, so that the clock of the windows fits.
  void SetUp() override
  {
    TZielTest::SetUp();
    const QDateTime start = QDateTime::currentDateTime().addSecs(-3600);
    WKDaten->EtappeNzDatum[1] = start.date();
    WKDaten->EtappeNullZeit[1] = start.time().msecsSinceStartOfDay() / 10;
    WKDaten->WriteWKCfg();
    const int kat = Kat("DE", {{"BahnNr1", Bahn("Schleife", {31, 32, 31})}});
    DE = kat;
    for (const int pNr : {1, 3})
      Neu("SpKat1", {{"KatNr", kat}, {"PNr", pNr}, {"CodeNr", 31}});
    for (const char *name : {"Anna", "Berta", "Clara"})
      Laeuferinnen += Teiln(QString(name) + " Muster", kat, 1,
                            {{"StartNr", 201 + Laeuferinnen.size()}, {"Start1", Zeit("0:30:00")}, {"ChipNr1", 300}});
  }
  void Funk(int idNr, const QString &zeit) { TStempelAblage(1).Eintragen(idNr, 31, Zeit(zeit), {}); }

  int DE = 0;
  QList<int> Laeuferinnen;
};

TEST_F(LiveFormTest, AWrongSplitTimeIsDeletedAndAnotherMoved)
{
  Funk(Laeuferinnen[0], "0:40:00");
  Funk(Laeuferinnen[1], "0:41:00");
  Aendern("Teiln", Laeuferinnen[0], {{"Ziel1", Zeit("0:55:00")}, {"Zeit1", Zeit("0:25:00")}});
  const auto form = OpenWindow<TZRSpSpeakerForm>();
  form->fld_AuswKat->setCurrentIndex(form->fld_AuswKat->findText("DE"));
  TGridView *grid = Control<TGridView>(*form, "tvKat");
  const auto zeiten = [&](int idNr) {
    const int row = grid->FindRow("IdNr", idNr);
    return grid->Text(row, "ZwZeit1") + " | " +
           (grid->Text(row, "ZwZeit2").contains('(') ? grid->Text(row, "ZwZeit2") : "-");
  };
  EXPECT_EQ(grid->Column("ZwZeit1")->Caption(), "1 (31)");
  EXPECT_EQ(zeiten(Laeuferinnen[0]), "10:00 (1) | -");
  EXPECT_EQ(zeiten(Laeuferinnen[1]), "11:00 (2) | -");
  TakePicture(*form, "speaker");

  Script.Expect("201  Anna Muster", mrYes);
  Click(form->miMovePunch);
  ClickCell(grid, grid->FindRow("IdNr", Laeuferinnen[0]), "ZwZeit1");
  EXPECT_TRUE(zeiten(Laeuferinnen[0]).endsWith(" | 10:00 (1)")) << zeiten(Laeuferinnen[0]);

  Click(form->miDeletePunch);
  ClickCell(grid, 0, "Name"); // no split time: nothing happens
  EXPECT_TRUE(form->miDeletePunch->isEnabled());
  Script.Expect("202  Berta Muster", mrYes);
  Click(form->miDeletePunch);
  ClickCell(grid, grid->FindRow("IdNr", Laeuferinnen[1]), "ZwZeit1");
  EXPECT_FALSE(zeiten(Laeuferinnen[1]).contains('(')) << zeiten(Laeuferinnen[1]);

  form->fld_SuchStartNr->setFocus();
  TypeText("203");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(grid->Value(grid->FocusedRow(), "IdNr"), Laeuferinnen[2]);
}

TEST_F(LiveFormTest, ThePrewarningShowsTheClassOfTheRunnerInUse)
{
  Funk(Laeuferinnen[0], "0:55:00");
  Funk(Laeuferinnen[1], "0:54:00");
  const auto form = OpenWindow<TZRSpPrewarnForm>();
  form->fld_Posten->setCurrentIndex(form->fld_Posten->findText("31"));
  TGridView *grid = Control<TGridView>(*form, "tvPrewarn");
  EXPECT_EQ(ShownTexts(grid, "StartNr"), "202 201") << "the newest last";
  form->fld_ShowQuickResult->setChecked(true);
  ClickCell(grid, 1, "Name");
  EXPECT_EQ(ShownTexts(form->tvQR, "StartNr"), "202 201");
  EXPECT_EQ(ShownTexts(form->tvQR, "Pl"), "1 2");
  TakePicture(*form, "vorwarnung");
}

TEST_F(LiveFormTest, ANoteLandsAtItsRunnerAndComesBackFromAFile)
{
  const auto form = OpenWindow<TZRSpBiografieForm>();
  EXPECT_EQ(Anzahl("SpMemo"), Anzahl("Teiln"));
  TGridView *grid = Control<TGridView>(*form, "tvWorkGridDB");
  ClickCell(grid, grid->FindRow("StartNr", 202), "Name");
  form->fld_SpMemoText->selectAll();
  form->fld_SpMemoText->setFocus();
  const QString text = "Dreifache \"Meisterin\"; seit 1999\nWohnt in Berg";
  form->fld_SpMemoText->insertPlainText(text);
  grid->SortBy("StartNr", TGridSort::Descending);
  ClickCell(grid, 0, "Name"); // the note is not stored yet
  Click(form->btn_Post);
  EXPECT_EQ(Wert("SpMemo", Laeuferinnen[1], "Text"), QString(text).replace('\n', "\r\n"));
  EXPECT_EQ(Wert("SpMemo", Laeuferinnen[0], "Text"), "-----");
  form->fld_SpMemoText->selectAll();
  form->fld_SpMemoText->insertPlainText(QString(300, 'x'));
  EXPECT_EQ(form->fld_SpMemoText->Text(), text) << "too long";
  TakePicture(*form, "biografien");
  EXPECT_TRUE(CloseWindow(form));

  List = OpenList("TZRRptSpBiografieForm");
  const QString datei = WriteOutput(List, TOutput::CSV, Folder("Out"));
  EXPECT_TRUE(ReadTextFile(datei).contains("Meisterin"));
}

} // namespace
