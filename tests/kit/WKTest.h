#pragma once
// A test with an open score event. One line enters a class, a club, a runner, and answers its number:
//
//     class ErgebnisTest : public TWKTest {};
//
//     TEST_F(ErgebnisTest, ListsTheRunnerWithTheMostPointsFirst)
//     {
//       const int he = Kat("HE"), olv = Club("Berg", "OLV");
//       Posten(1, {{31, 10}, {32, 20}});
//       Bahn("Lang", {31, 32});
//       const int anna = Teiln("Anna Berger", he, olv, {{"ChipNr1", 4711}, {"Start1", Zeit("0:05:00")}});
//       ...
//       EXPECT_EQ(Wert("Teiln", anna, "NCKen1"), 0);
//     }
//
// Any other record is entered with Neu("ScoRegel1", {{"Name", "Standard"}}). The event has one stage; a class that
// needs more has the constructor
//     ErgebnisTest() : TWKTest(3) {}

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "platform/windows/Abort.h"

class TWKTest : public TAppTest
{
public:
  explicit TWKTest(int etappen = 1)
      : FEtappen(etappen)
  {
  }

protected:
  using TWerte = TDefaults;

  void SetUp() override
  {
    TTolvaWKDaten().CreateNeuenWK(EventFolder(), FEtappen);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(EventFolder());
    WKDaten->Bez = "Testlauf";
    WKDaten->ChipSystem = 1;
    for (int etappe = 1; etappe <= FEtappen; ++etappe) {
      WKDaten->EtappeNzDatum[etappe] = QDate(2026, 5, 1 + etappe);
      WKDaten->EtappeNullZeit[etappe] = 10 * ZeitStunde;
      WKDaten->EtappeChipOptions[etappe].ChipOptionsOK = true;
    }
    WKDaten->WriteWKCfg();
  }

  void TearDown() override
  {
    DeleteOpenWindows();
    WKDaten.reset();
    TAppTest::TearDown();
  }

  // A new record with the defaults of its table; answers its number. Without one among the values it gets the next.
  int Neu(const QString &tableName, const TWerte &werte = {})
  {
    TTable table = WKDaten->CreateWKTable(tableName);
    OpenDBTable(table);
    table.Append();
    WKDaten->InitRec(table);
    SetWerte(table, werte);
    if (table.IsNull(0))
      SetNewIdNr(table);
    table.Post();
    return table.Int(0);
  }

  int Kat(const QString &kurz, const TWerte &werte = {})
  {
    return Neu("Kat", TWerte{{"KatKurz", kurz}, {"KatLang", kurz}} + werte);
  }

  int Club(const QString &ort, const QString &abk = {}, const TWerte &werte = {})
  {
    return Neu("Club", TWerte{{"Ort", ort}, {"Abk", abk}} + werte);
  }

  // "Vorname Nachname"; without a club unless one is given
  int Teiln(const QString &name, int katNr, const QVariant &clubNr = {}, const TWerte &werte = {})
  {
    const int blank = name.indexOf(' ');
    return Neu(
        "Teiln",
        TWerte{{"Vorname", name.left(blank)}, {"Name", name.mid(blank + 1)}, {"KatNr", katNr}, {"ClubNr", clubNr}} +
            werte);
  }

  // The first of the entries leads the team.
  int Team(const QString &name, int katNr, const QList<int> &mitglieder)
  {
    const int team = Neu("Team", {{"Name", name}, {"KatNr", katNr}, {"LeaderIdNr", mitglieder.value(0)}});
    for (const int idNr : mitglieder)
      Aendern("Teiln", idNr, {{"TeamIdNr", team}});
    return team;
  }

  // A course with its controls, also one of more than 64.
  int Bahn(const QString &bez, const QList<int> &codes, int etappe = 1, const TWerte &werte = {})
  {
    const QString table = "Bahnen" + QString::number(etappe);
    int nr = 0;
    for (int first = 0, teil = 1; first == 0 || first < codes.size(); first += PostenJeSatz, ++teil) {
      TWerte satz{{"TbNr", teil}};
      for (int i = first; i < qMin(first + PostenJeSatz, int(codes.size())); ++i)
        satz += {"CodeNr" + QString::number(i - first + 1), codes[i]};
      if (teil == 1)
        nr = Neu(table, satz + TWerte{{"Bez", bez}} + werte);
      else
        Neu(table, satz + TWerte{{"BahnNr", nr}});
    }
    return nr;
  }

  // Controls with their points.
  void Posten(int etappe, const QList<std::pair<int, int>> &codesMitPunkten)
  {
    for (const auto &[code, punkte] : codesMitPunkten)
      Neu("PosBes" + QString::number(etappe), {{"CodeNr", code}, {"Score", punkte}});
  }

  void Aendern(const QString &tableName, int nr, const TWerte &werte)
  {
    TTable table = WKDaten->CreateWKTable(tableName);
    OpenDBTable(table);
    ASSERT_TRUE(table.Locate(table.Def().Fields[0].Name, nr)) << tableName << " " << nr;
    table.Edit();
    SetWerte(table, werte);
    table.Post();
  }

  QVariant Wert(const QString &tableName, int nr, const QString &field)
  {
    TTable table = WKDaten->CreateWKTable(tableName);
    OpenDBTable(table);
    EXPECT_TRUE(table.Locate(table.Def().Fields[0].Name, nr)) << tableName << " " << nr;
    return table.Value(field);
  }

  int Anzahl(const QString &tableName)
  {
    TTable table = WKDaten->CreateWKTable(tableName);
    OpenDBTable(table);
    return table.RecordCount();
  }

  // "0:35:20" or "0:35:20,05" after the zero time, or as a duration.
  static int Zeit(const QString &text)
  {
    TWKZeit zeit(KeineZeit, text.contains(',') ? SSMMSSHH : SSMMSS);
    EXPECT_TRUE(zeit.StrToZeit(text)) << text;
    return zeit.Wert;
  }

private:
  static void SetWerte(TTable &table, const TWerte &werte)
  {
    for (const auto &[field, value] : werte)
      table.Set(field, value);
  }

  const int FEtappen;
  TTolvaAppCfg FAppCfg;
};
