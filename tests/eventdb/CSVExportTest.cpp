#include "eventdb/export/ArchivExport.h"
#include "eventdb/export/OLExport.h"
#include "eventdb/export/TeilnExport.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/MLTranslator.h"
#include "kit/WKTest.h"
#include "platform/files/TextFile.h"

namespace {

class CSVExportTest : public TWKTest
{
protected:
  explicit CSVExportTest(int etappen = 1)
      : TWKTest(etappen)
  {
  }

  void SetUp() override
  {
    TWKTest::SetUp();
    for (TTable *table : {&TeilnDB, &RefTeilnDB, &TeamDB, &KatDB, &ClubDB, &AdressDB}) {
      WKDaten->LinkDB(*table);
      OpenDBTable(*table);
    }
  }

  // The cells of a line, each followed by the delimiter.
  static QStringList Cells(const QString &line)
  {
    QStringList cells;
    for (int position = 1; position <= line.size();)
      cells += GetCSVField(line, position, GetCSVDelimiter(), '"');
    return cells;
  }
  // "label=value" for every cell that has one.
  static QStringList Werte(const QString &header, const QString &line)
  {
    const QStringList labels = Cells(header), cells = Cells(line);
    EXPECT_EQ(labels.size(), cells.size());
    EXPECT_TRUE(line.endsWith(GetCSVDelimiter()));
    QStringList werte;
    for (int i = 0; i < cells.size(); ++i)
      if (!cells[i].isEmpty())
        werte += labels.value(i) + "=" + cells[i];
    return werte;
  }

  TTable TeilnDB{"", "Teiln"}, RefTeilnDB{"", "Teiln"}, TeamDB{"", "Team"}, KatDB{"", "Kat"}, ClubDB{"", "Club"},
      AdressDB{"", "Adress"};
  const TTeilnQuelle Quelle{TeilnDB, RefTeilnDB, TeamDB, KatDB, ClubDB, AdressDB, SSMMSSZ, true, 1};
};

class CSVExportMTTest : public CSVExportTest
{
protected:
  CSVExportMTTest()
      : CSVExportTest(2)
  {
  }
};

TEST_F(CSVExportTest, AnEntryIsReadBackAsItIs)
{
  const QString name = "O\"Neil; \"Jr\"\r\nx";
  const int adresse = Neu("Adress", {{"Name", "Meier"}, {"Ort", "\"Bad\""}});
  const int he = Kat("HE;lang"), olv = Club("Bad \"Ischl\"", "OLV", {{"Nat", "AUT"}, {"AdressIdNr1", adresse}});
  const int idNr = Teiln("Anna X", he, olv,
                         {{"Name", name},
                          {"AdressIdNr", adresse},
                          {"ChipNr1", 4711},
                          {"StartNr", 7},
                          {"EntryIdNr", 0},
                          {"NLStartNr1", 12},
                          {"NLText1", ";"},
                          {"Maennlich", false},
                          {"Jgg", 1985},
                          {"GebDatum", QDate(1985, 3, 7)},
                          {"Start1", 0},
                          {"Ziel1", Zeit("1:02:03,40")},
                          {"Zeit1", Zeit("0:05:40")},
                          {"NCKen1", 3},
                          {"RangPunkte", 12.5},
                          {"IstStartgeld", 0},
                          {"Bezahlt", true}});
  const QStringList expected = {"Stnr=7",
                                "XStnr=; 12",
                                "Chipnr=4711",
                                "Nachname=" + name,
                                "Vorname=Anna",
                                "Geburtsdatum=07.03.1985",
                                "Jg=1985",
                                "G_Sex=F",
                                "AK_notclass=0",
                                "Start=0:00,0",
                                "Ziel=1:02:03,4",
                                "Zeit=5:40,0",
                                "Wertung=3",
                                "Club-Nr.=1",
                                "Abk=OLV",
                                "Ort=Bad \"Ischl\"",
                                "Nat=AUT",
                                "Katnr=1",
                                "Kurz=HE;lang",
                                "Lang=HE;lang",
                                "Ranglistenpunkte=12,500",
                                "Adr. Nachname=Meier",
                                "Adr. Ort=\"Bad\"",
                                "Gemietet=0",
                                "Startgeld=0,00",
                                "Bezahlt=X"};
  for (const int delimiter : {1, 2, 0}) { // with a comma also times and points must be enclosed
    AppCfg->CSVDelimiter = quint8(delimiter);
    for (const int etappe : {1, 0})
      EXPECT_EQ(Werte(LoadExportCSVLabelTeilnTag(), LoadExportCSVTeilnTag(idNr, etappe, Quelle)), expected);
  }
  EXPECT_EQ(LoadExportCSVTeilnTag(99, 1, Quelle), "???");
  AppCfg->ExcelFormat = true;
  EXPECT_TRUE(Werte(LoadExportCSVLabelTeilnTag(), LoadExportCSVTeilnTag(idNr, 1, Quelle)).contains("Zeit=0:05:40,0"));
}

TEST_F(CSVExportTest, ATeamHasTheNamesOfItsMembers)
{
  const int he = Kat("HE"), anna = Teiln("Anna Berger", he), otto = Teiln("Otto Moser", he),
            eva = Teiln("Eva Huber", he);
  Team("Füchse", he, {anna, otto});
  const auto names = [&](int idNr) {
    return Werte(LoadExportCSVLabelTeilnTag(), LoadExportCSVTeilnTag(idNr, 1, Quelle))
        .filter(QRegularExpression("name|Team"));
  };
  EXPECT_EQ(names(anna), QStringList({"Nachname=Berger Anna / Moser Otto", "Team Idnr=1", "Team Name=Füchse"}));
  EXPECT_EQ(names(eva), QStringList({"Nachname=Huber", "Vorname=Eva"}));
}

TEST_F(CSVExportMTTest, AllStagesStandSideBySide)
{
  const int idNr = Teiln(
      "Anna Berger", Kat("HE"), {},
      {{"ChipNr2", 4712}, {"StBlock2", 3}, {"MldKen1", false}, {"Zeit2", Zeit("0:05:40")}, {"NCKommentar2", "a;b"}});
  const QStringList werte = Werte(LoadExportCSVLabelTeilnGesamt(), LoadExportCSVTeilnGesamt(idNr, 6, Quelle));
  for (const QString wert : {"Chipnr2=4712", "Block2=3", "MTMld1=0", "MTMld2=X", "Zeit2=5:40,0", "Kommentar2=a;b"})
    EXPECT_TRUE(werte.contains(wert)) << wert;
  EXPECT_EQ(Cells(LoadExportCSVLabelKat()).size(), 11 + 7);
  EXPECT_TRUE(LoadExportCSVLabelKat().endsWith(";E_Stage6 Max. Teilnehmer"));
}

TEST_F(CSVExportTest, WhatIsMissingKeepsItsColumns)
{
  const int adresse = Neu("Adress", {{"Name", "Meier"}}), olv = Club("Berg", "", {{"AdressIdNr1", adresse}});
  for (const QVariant &clubNr : {QVariant(olv), QVariant(99), QVariant()}) {
    Werte(LoadExportCSVLabelClub(), LoadExportCSVClub(clubNr, ClubDB));
    const QStringList werte = Werte(LoadExportCSVLabelClub(true), LoadExportCSVClub(clubNr, ClubDB, &AdressDB));
    EXPECT_EQ(werte, clubNr == olv ? QStringList({"Club-Nr.=1", "Ort=Berg", "Adr. Nachname1=Meier"}) : QStringList());
  }
  EXPECT_EQ(Cells(LoadExportCSVLabelKat()).last(), "Max. Teilnehmer");
  EXPECT_EQ(Cells(LoadExportCSVLabelBahn()).size(), 8 + 192);
  EXPECT_EQ(Cells(LoadExportCSVLabelBahn()).last(), "P192");
}

TEST_F(CSVExportTest, FilesKeepTheNamesOfFreeFields)
{
  const QString texts = JoinPath(Folder(), "Test.MLF");
  WriteTextFile(texts, "Native¦Deutsch¦\r\nText1¦Hotel¦\r\nNum3¦Betten¦\r\nRang¦Rangliste¦\r\n", TEncoding::Utf8);
  TMLTranslator translator(nullptr, {}, texts);
  translator.SetLanguage(2);
  for (const QString &label :
       {LoadExportCSVLabelTeilnTag(), LoadExportCSVLabelTeilnGesamt(), LoadExportCSVLabelArTeiln()})
    EXPECT_TRUE(label.contains(";Rangliste;Ranglistenpunkte;Num1;Num2;Num3;Text1;Text2;Text3;")) << label;
}

} // namespace
