/*
 * Prints labels for entries, teams, courses, clubs, addresses and classes to a PDF and compares
 * the text read back from it. Each test stores records in a two-stage event, then hands Print a
 * list of field numbers and a loader. Print writes a layout with a single label, lets the loader
 * fill it and returns the printed lines from top to bottom. The loaders read through the fixture's
 * tables, which must be linked to the event and open before the first label.
 */
#include "eventdb/export/OLExport.h"
#include "eventdb/export/TeilnExport.h"
#include "kit/PdfKit.h"
#include "kit/WKTest.h"
#include "reports/labels/VNLabelPrintPDF.h"

namespace {

class LabelExportTest : public TWKTest
{
protected:
  LabelExportTest()
      : TWKTest(2)
  {
  }

  void SetUp() override
  {
    TWKTest::SetUp();
    for (TTable *table : {&TeilnDB, &RefTeilnDB, &TeamDB, &KatDB, &ClubDB, &AdressDB, &BahnenDB}) {
      WKDaten->LinkDB(*table);
      OpenDBTable(*table);
    }
  }

  // The lines of a label that has these fields below each other.
  QStringList Print(const QList<int> &felder, const std::function<bool(TVNLabelPrintBase &)> &load)
  {
    QByteArray layoutFile = "[LayoutNames]\nL0=Test\n[L0_Printer]\nRows=1\nCols=1\n[L0_FieldList]\n";
    // The fields stand 10 apart, starting at 10: the third one gets 10 + 10 * 2 = 30.
    for (int i = 0; i < felder.size(); ++i)
      layoutFile += QString("Field%1=Feld,\"\",%2,4,%3,150,0,\n").arg(i).arg(felder[i]).arg(10 + 10 * i).toUtf8();
    TVNLabelLayout layout;
    layout.SetReportId(2010002);
    // The file goes under the name that the layout itself gives, so that ReadFromFile on the next
    // line finds it.
    WriteFileAtomic(layout.GetLayoutFileName(), layoutFile);
    layout.ReadFromFile();
    layout.PdfFileNAme = JoinPath(Folder(), "Label.pdf");
    layout.SavePdfSettings();
    TVNLabelPrintPDF output("Test", layout);
    output.WriteNewLabel();
    // A loader returns false when there is no such record, as for the number 99 in the tests.
    // Nothing is printed then, and "nothing" keeps this apart from a label that came out empty.
    if (!load(output))
      return {"nothing"};
    EXPECT_TRUE(output.Print());
    QStringList lines;
    // Only the first page of the first file counts. value(0) gives an empty default if there is no
    // file or page, so a failed print shows as missing lines and not as a crash.
    for (const QString &line : PdfPages(layout.UploadFiles.value(0).FileName).value(0).split('\n', Qt::SkipEmptyParts))
      lines += line.simplified();
    return lines;
  }

  TTable TeilnDB{"", "Teiln"}, RefTeilnDB{"", "Teiln"}, TeamDB{"", "Team"}, KatDB{"", "Kat"}, ClubDB{"", "Club"},
      AdressDB{"", "Adress"}, BahnenDB{"", "Bahnen1"};
  // Must stay below the tables: members are built in the order of their declaration, and this one
  // takes the tables in its constructor.
  const TTeilnQuelle Quelle{TeilnDB, RefTeilnDB, TeamDB, KatDB, ClubDB, AdressDB, SSMMSS, true, 2};
};

TEST_F(LabelExportTest, ARunnerAndHisResult)
{
  const int he = Kat("HE"), idNr = Teiln("Anna Berger", he, {},
                                         {{"StartNr", 7},
                                          {"Maennlich", false},
                                          {"IOFIdNr", "I9"},
                                          {"ChipNr2", 4712},
                                          {"Start1", Zeit("0:05:00")},
                                          {"Ziel1", Zeit("1:05:00")},
                                          {"Zeit1", Zeit("0:58:00")},
                                          {"GutZeit1", Zeit("0:02:00")},
                                          {"StrafZeit1", Zeit("0:03:00")},
                                          {"Text2", "frei"}});
  const auto load = [&](const TTeilnLabelArt &art) {
    return [this, idNr, art](TVNLabelPrintBase &label) { return LoadLabelTeiln(label, idNr, 1, Quelle, art); };
  };
  // Twelve fields give eleven lines: 25 is the card, stage 1 has none, and an empty line is
  // skipped. Start1 and Ziel1 are counted from the zero time of 10:00, so 0:05:00 is printed as
  // 10:05:00, while Zeit1 is a duration and stays 58:00.
  EXPECT_EQ(Print({1, 5, 15, 52, 192, 4, 21, 16, 154, 155, 44, 25}, load({true})),
            QStringList({"Berger, Anna", "7", "HE", "W_Female", "I9", "10:05:00", "11:05:00", "58:00", "-2:00", "+3:00",
                         "frei"}));
  // a field for each stage; the card is that of another stage
  EXPECT_EQ(Print({36, 38, 36, 38, 25}, load({false, true, true})), QStringList({"5:00", "58:00", "4712"}));
  // Zeit1 is still stored, but with NCKen1 at 3 field 16 prints a text in its place.
  Aendern("Teiln", idNr, {{"NCKen1", 3}});
  EXPECT_EQ(Print({16}, load({})), QStringList("Fehlst"));
  EXPECT_EQ(Print({1}, [&](auto &label) { return LoadLabelTeiln(label, 99, 1, Quelle); }), QStringList("nothing"));
}

TEST_F(LabelExportTest, ATeamWithItsMembers)
{
  WKDaten->WKArt = 1;
  const int he = Kat("HE"), anna = Teiln("Anna Berger", he, {}, {{"ChipNr1", 1}, {"StartNr", 7}, {"Jgg", 1985}}),
            otto = Teiln("Otto Moser", he, {}, {{"ChipNr1", 2}, {"StartNr", 7}});
  Team("Füchse", he, {otto, anna});
  const auto load = [&](int idNr) {
    return [this, idNr](TVNLabelPrintBase &label) { return LoadLabelTeiln(label, idNr, 1, Quelle); };
  };
  // A field number that is repeated moves on to the next member: the first 1 and 25 are Anna with
  // card 1, the second ones Otto with card 2. Anna comes first although the team was made with
  // Otto in front and the label is loaded for him.
  EXPECT_EQ(Print({191, 5, 1, 25, 1, 25, 48}, load(otto)),
            QStringList({"Füchse", "7", "Berger, Anna", "1", "Moser, Otto", "2", "1985"}));
}

TEST_F(LabelExportTest, CoursesClubsAddressesAndClasses)
{
  const int teiler = Bahn("Lang", {31, 32, 33, 34}, 1, {{"BahnKm", 4.5}, {"BahnHm", 120}, {"PNrEnde1", 33}}),
            kurz = Bahn("Kurz", {31}, 1, {{"BahnKm", 2.27}, {"BahnHm", 0}}), ohne = Bahn("Ohne", {});
  const auto bahn = [&](int bahnNr) {
    return Print({10, 27, 68}, [&](TVNLabelPrintBase &label) { return LoadLabelBahn(label, bahnNr, BahnenDB); });
  };
  // PNrEnde1 is 33, the third of four controls, so the count is split into 3/1.
  EXPECT_EQ(bahn(teiler), QStringList({"1", "Lang", "4,5 km_Kilometer 120 Hm_Climbmeter 3/1 P_Controls"}));
  // 2.27 km is rounded to 2,3, and a climb of 0 is left out together with its unit.
  EXPECT_EQ(bahn(kurz).last(), "2,3 km_Kilometer 1 P_Controls");
  EXPECT_EQ(bahn(ohne).last(), "0 P_Controls");
  EXPECT_EQ(bahn(99), QStringList("nothing"));

  const int adresse = Neu("Adress", {{"Name", "Meier"}, {"Vorname", "Eva"}, {"PLZ", "5020"}}),
            club = Club("Berg", "OLV", {{"Nat", "AUT"}}), kat = Kat("HE", {{"KatTx", "Elite"}});
  EXPECT_EQ(Print({145, 19}, [&](auto &label) { return LoadLabelAdress(label, adresse, AdressDB, 0); }),
            QStringList({"Eva Meier", "5020"}));
  EXPECT_EQ(Print({2, 57, 46}, [&](auto &label) { return LoadLabelClub(label, club, ClubDB); }),
            QStringList({"OLV Berg", "Berg", "AUT"}));
  EXPECT_EQ(Print({15, 35}, [&](auto &label) { return LoadLabelKat(label, kat, KatDB); }),
            QStringList({"HE", "Elite"}));
}

} // namespace
