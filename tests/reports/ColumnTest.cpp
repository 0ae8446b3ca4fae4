/*
 * Checks how report columns, pictures and label fields are read from and written to their text
 * form, and how a list of columns finds, places and names its members. The text tests compare what
 * is written after reading, so they also pin down how odd input is put right. The list tests build
 * small lists with AddColumn and work out positions and indexes by hand.
 */
#include "foundation/report/GrafikFeld.h"
#include "foundation/report/LabelFeld.h"
#include "foundation/report/RptLabelListe.h"
#include "kit/ReportKit.h"
#include "kit/TestKit.h"

class ColumnTest : public TAppTest
{
};

TEST_F(ColumnTest, TextFormOfColumns)
{
  // Where the two texts differ, reading has tidied the input: semicolons and blanks around numbers
  // go, quotes are doubled, a missing name becomes empty, and a width of 2000000000 is cut to
  // 10000.
  const struct {
    const char *Text, *Written; // null: refused
  } cases[] = {
      {R"("Name","",3,1,250,400,0,)", R"("Name","",3,1,250,400,0,)"},
      {R"("Zeit","Laufzeit",28,0,1200,150,2,Arial,10,B,1,clBlack,0)",
       R"("Zeit","Laufzeit",28,0,1200,150,2,Arial,10,B,1,clBlack,0)"},
      {R"(",ab"",c","5"" Zoll",1; 1 ;2,3,1)", R"(",ab"",c","5"" Zoll",1,1,2,3,1,)"},
      {R"("5" Zoll","",1,2,2,3,1,)", R"("5"" Zoll","",1,0,2,3,1,)"}, // only 1 shows a column
      {R"(3,1,0,100,0,)", R"("","",3,1,0,100,0,)"},
      {R"("Name","",3,1,-9,2000000000,0,)", R"("Name","",3,1,-1,10000,0,)"}, // as text it would fill the disk
      {R"("Name","",x,1,250,400,0,)", nullptr},
      {R"("Name","",3,1,250)", nullptr},
      {R"(Name)", nullptr},
  };
  for (const auto &c : cases) {
    TRptLabel column;
    const bool isRead = column.ReadFromIniString(c.Text);
    EXPECT_EQ(isRead, c.Written != nullptr) << c.Text;
    if (isRead && c.Written) {
      EXPECT_EQ(column.WritetoIniString(), c.Written);
    }
  }
}

TEST_F(ColumnTest, TextFormOfPicturesAndLabelFields)
{
  TGrafikFeld picture;
  EXPECT_TRUE(picture.ReadFromIniString("/tmp/logo.png,10,30,40,1,"));
  EXPECT_EQ(picture.WritetoIniString(), R"("/tmp/logo.png",10,30,40,1,)");
  // A comma and quotes in a file name would split the text if they were not quoted, so the name
  // has to survive being written and read.
  picture.Dateiname = R"(/tmp/Club "A", Bern.png)";
  TGrafikFeld again;
  EXPECT_TRUE(again.ReadFromIniString(picture.WritetoIniString()));
  EXPECT_EQ(again.Dateiname, picture.Dateiname);
  EXPECT_FALSE(again.ReadFromIniString("/tmp/logo.png,10,x,40,1,"));

  TLabelFeld feld;
  EXPECT_TRUE(feld.ReadFromIniString(R"(Text,"Nr., ""5""",0,4,26,10,2,ARIAL,12,B,1,clBlack,0)"));
  EXPECT_EQ(feld.FixedText, R"(Nr., "5")");
  EXPECT_EQ(feld.WritetoIniString(), R"(Text,"Nr., ""5""",0,4,26,10,2,ARIAL,12,B,1,clBlack,0)");
  // Only the fixed text field writes its text. Once FeldId is 5, the text comes out empty.
  feld.FeldId = 5;
  EXPECT_EQ(feld.WritetoIniString().left(12), R"(Text,"",5,4,)");
}

TEST_F(ColumnTest, SeriesFindTheirMembers)
{
  TRptLabelListe columns;
  // Name has index 0, the forty members of field 23 have 1 to 40, and the column of field 24 has
  // 41. Only the first three members are visible.
  AddColumn(columns, "Name", 1, 0, 100);
  for (int i = 1; i <= 40; ++i)
    AddColumn(columns, "Posten " + QString::number(i), 23, 0, 100, tfLeft, i <= 3);
  AddColumn(columns, "Posten 1", 24, 0, 100);
  columns.SerienSpalten = "23,x,24,";
  columns.ApplySerienSpalten();
  EXPECT_EQ(columns[7].SerienIndex, 7);
  EXPECT_EQ(columns[7].Caption, "Posten 7");
  EXPECT_EQ(columns[41].SerienIndex, -1); // the list of series ends at what is no number
  EXPECT_EQ(columns.GetRptColumnIndex(23, 7), 7);
  EXPECT_EQ(columns.GetRptColumnIndex(23), 1);
  EXPECT_EQ(columns.GetRptColumnIndex(23, 41), -1);

  TRptZeile line = columns.InitRptZeile();
  EXPECT_TRUE(columns.WriteRptColumn(line, "12:03", 23, 3));
  // Writing to a field that has no column succeeds and changes nothing, so the line still holds
  // just the five characters of "12:03".
  EXPECT_TRUE(columns.WriteRptColumn(line, "dropped", 99));
  EXPECT_EQ(line.join("").size(), 5);
  EXPECT_EQ(columns.GetRptColumnText(line, 23, 3), "12:03");
  EXPECT_EQ(columns.GetAnzReihenFelder(23), 3);
}

TEST_F(ColumnTest, GapsBetweenColumnsClose)
{
  TRptLabelListe columns;
  AddColumn(columns, "c", 3, 300, 200);
  AddColumn(columns, "a", 1, 0, 100);
  AddColumn(columns, "b", 2, 50, 100, tfLeft, false);
  // By position the order is a, hidden b, c. The hidden one stands 1 behind the start of a and
  // takes no room, so c moves from 300 to 100, the width of a.
  columns.CalculateXPos();
  EXPECT_EQ(columns[1].XPos, 0);
  EXPECT_EQ(columns[2].XPos, 1);
  EXPECT_EQ(columns[0].XPos, 100);
}

TEST_F(ColumnTest, ACaptionOfTheUserStays)
{
  TRptLabelListe columns;
  AddColumn(columns, "Zeit", 16, 0, 100);
  EXPECT_TRUE(columns.UpdateRptColumnHeader("Laufzeit", 16));
  EXPECT_EQ(columns[0].Caption, "Laufzeit");
  // A caption that the user has set is kept against a new default text, but an empty text still
  // clears it.
  columns.Edit(0).LabelText = columns.Edit(0).Caption = "Meine Zeit";
  EXPECT_FALSE(columns.UpdateRptColumnHeader("Laufzeit", 16));
  EXPECT_FALSE(columns.IsDefaultHeader(16));
  EXPECT_EQ(columns[0].Caption, "Meine Zeit");
  EXPECT_TRUE(columns.UpdateRptColumnHeader("", 16));
  EXPECT_EQ(columns[0].Caption, "");
}
