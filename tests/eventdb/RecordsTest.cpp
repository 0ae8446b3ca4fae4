/*
 * Checks the functions that look up, number, compare and validate single records: texts for
 * numbers, searches for clubs, free and reserved numbers, control counts, rules for teams and the
 * handling of table errors. Each test stores its own records with short helpers such as Kat, Club
 * and Teiln and then opens tables from CreateWKTable for the function in question. Some of these
 * functions search the table, others judge the record on which it stands, so there the right
 * record has to be located first.
 */
#include "eventdb/event/Besitz.h"
#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/OLLookups.h"
#include "foundation/text/LocaleFormats.h"
#include "kit/WKTest.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Sqlite.h"

namespace {

class RecordsTest : public TWKTest
{
};

TEST_F(RecordsTest, ShowsNumbersAsTexts)
{
  Club("Vakant", {}, {{"ClubNr", 0}});
  const int berg = Club("Berg", "OLV");
  const int he = Kat("HE", {{"KatLang", "Herren Elite"}});
  Neu("Adress", {{"IdNr", 7}, {"Name", "Berger"}, {"Vorname", "Anna"}, {"Ort", "Bern"}, {"EMail", "a@b.ch"}});
  TTable club = WKDaten->CreateWKTable("Club"), kat = WKDaten->CreateWKTable("Kat");
  TTable adress = WKDaten->CreateWKTable("Adress");
  const TOpenDBTables open(club, kat, adress);
  EXPECT_EQ(GetClubStr(berg, club, true), "OLV Berg");
  EXPECT_EQ(GetClubStr(berg, club, false), "Berg, OLV");
  EXPECT_EQ(GetClubStr(0, club, false), "Vakant");
  EXPECT_EQ(GetClubStr(-1, club, false), "");
  EXPECT_EQ(GetClubStr(QVariant(), club, false), "");
  EXPECT_EQ(GetClubStr(99, club, false), "???");
  EXPECT_EQ(GetKatKurzStr(he, kat), "HE");
  EXPECT_EQ(GetKatLangStr(he, kat), "Herren Elite");
  EXPECT_EQ(GetKatTypName(3, kat), "???"); // not a table of class types
  // Empty parts of the address keep their commas, so the place is still in its own position.
  EXPECT_EQ(GetAdressStr(7, adress, true), "Berger, Anna, a@b.ch, , , , Bern");
  EXPECT_EQ(GetAdressStr(8, adress, false), "");
}

TEST_F(RecordsTest, EachFieldOfAnEntryBelongsToSomebody)
{
  // ~0 asks for the fields of all groups at once.
  QStringList felder = GetTeilnFelder(~0);
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  // removeAll tells how often the name was in the list, and that must be exactly once, or not at
  // all for IdNr. A field that belongs to no group or to two of them fails here, and what is left
  // over afterwards does not exist in the table.
  for (const TFieldDef &feld : teiln.Def().Fields)
    EXPECT_EQ(felder.removeAll(feld.Name), feld.Name != "IdNr") << feld.Name;
  EXPECT_EQ(felder, QStringList()) << "no such field";
}

TEST_F(RecordsTest, KeepsWhatWasTakenFromAnEntry)
{
  EXPECT_TRUE(GetGemerkt(mkZiel, 1, 7).isEmpty());
  Merke(mkZiel, 1, 7, {});
  EXPECT_FALSE(TableExists(WKDaten->aktWKVerz, MerkTabelle)) << "nothing was kept";
  // Code 31 comes twice and the times are not in order, so the list has to come back as it was
  // given, neither sorted nor merged.
  const QList<TMerk> stempel{{31, 0, 4000}, {32, -1, KeineZeit}, {31, 2, 3000}};
  // The next call has the same key and fewer values. It replaces these four, and none of them may
  // be left behind the three new ones.
  Merke(mkStempel, 1, 7, {{99, 0, 1}, {98, 0, 2}, {97, 0, 3}, {96, 0, 4}});
  Merke(mkStempel, 1, 7, stempel);
  Merke(mkZiel, 1, 7, {{.Zeit = 36000}});
  Merke(mkZiel, 2, 7, {{.Zeit = 37000}});
  {
    // The batch ends without being confirmed, which undoes the deletion. Until then, reading
    // within it already shows the empty list.
    TBatch batch(WKDaten->aktWKVerz);
    Merke(mkStempel, 1, 7, {});
    EXPECT_TRUE(GetGemerkt(mkStempel, 1, 7).isEmpty());
  } // taken back
  EXPECT_EQ(GetGemerkt(mkStempel, 1, 7), stempel);
  EXPECT_EQ(GetGemerkt(mkZiel, 1, 7), (QList<TMerk>{{.Zeit = 36000}}));
  EXPECT_TRUE(GetGemerkt(mkZiel, 1, 8).isEmpty());
}

TEST_F(RecordsTest, FiltersNestWithinALoop)
{
  for (const char *name : {"A", "B", "C", "D", "E", "F"})
    Teiln(name, 1);
  Team("Rot", 1, {2, 5});
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  QList<int> visited;
  {
    const TFilterScope team(teiln, "TeamIdNr=1");
    for (teiln.First(); !teiln.Eof(); teiln.Next()) {
      visited += teiln.Int("IdNr");
      // This filter lies on the very table that the loop runs through, and Last moves it away as
      // well. At the end of the scope the outer filter and the position must be back, or Next
      // would not get from entry 2 to entry 5.
      const TFilterScope einzel(teiln, "TeamIdNr is NULL");
      EXPECT_EQ(teiln.RecordCount(), 4);
      teiln.Last();
    }
  }
  EXPECT_EQ(visited, (QList<int>{2, 5}));
  EXPECT_EQ(teiln.RecordCount(), 6);
}

TEST_F(RecordsTest, FindsClubsByPlaceAndAbbreviation)
{
  const int berg = Club("Nord", "OL Berg"), nord = Club("Berg Nord", "OL"), laufen = Club("OLG Laufen"),
            sued = Club("Süd");
  TTable club = WKDaten->CreateWKTable("Club");
  OpenDBTable(club);
  // Upper and lower case do not matter, and the abbreviation may be missing or stand within the
  // place: "OL Berg Nord" finds Nord of OL Berg. For "Berg Nord" with "OL" the joined text would
  // fit that club too, but the one with exactly these two fields wins. A wrong abbreviation finds
  // nothing.
  const struct {
    QString Ort, Abk;
    int ClubNr;
  } cases[] = {
      {"nord", "ol berg", berg}, {"OL Berg Nord", "", berg}, {"Berg Nord", "OL", nord}, {"Laufen", "OLG", laufen},
      {"SÜD", "", sued},         {"Nord", "", berg},         {"OLG Laufen", "X", 0},    {"", "", 0}};
  for (const auto &[ort, abk, clubNr] : cases)
    EXPECT_EQ(LocateClub(ort, abk, club) ? club.Int("ClubNr") : 0, clubNr) << ort << abk;

  // With false as the last argument the current record may keep its own place and abbreviation.
  // With true the same values count as taken, since they would belong to a further club.
  ASSERT_TRUE(club.Locate("ClubNr", berg));
  EXPECT_TRUE(IsClubUnique(club, "Nord", "OL Berg", false));
  EXPECT_FALSE(IsClubUnique(club, "NORD", "ol Berg", true));
  EXPECT_FALSE(IsClubUnique(club, "Berg Nord", "OL", false));
  EXPECT_FALSE(IsClubUnique(club, "", "", true));
}

TEST_F(RecordsTest, NewNumbersStayBelowTheReservedOnes)
{
  // Leaves exactly these numbers in the table of classes and asks for the next one.
  const auto next = [&](const QList<int> &numbers) {
    TTable kat = WKDaten->CreateWKTable("Kat");
    OpenDBTable(kat);
    EmptyTableExclusive(kat);
    for (const int number : numbers)
      Kat(QString::number(number), {{"KatNr", number}});
    return GetNextKatNr(kat);
  };
  EXPECT_EQ(next({}), 1);
  EXPECT_EQ(next({11000}), 1);
  // The next number follows the highest one below 11000, and the gap at 3 and 4 is not filled. If
  // 10999 is taken, the numbers directly below the limit are passed over: after 10999 and 10998
  // comes 3, so the answer is 4, and without the 3 it is 1.
  EXPECT_EQ(next({1, 2, 5, 11000}), 6);
  EXPECT_EQ(next({3, 11005}), 4);
  EXPECT_EQ(next({3, 10998, 10999, 11000}), 4);
  EXPECT_EQ(next({10998, 10999}), 1);
}

TEST_F(RecordsTest, ReservedRecordsAreMadeOnce)
{
  // The names of the reserved records are already in use, though written in another case, so the
  // new ones get 01 at the end.
  Club("additional chip");
  Kat("RES");
  TTable club = WKDaten->CreateWKTable("Club"), kat = WKDaten->CreateWKTable("Kat");
  const TOpenDBTables open(club, kat);
  // The second round finds the records by their reserved numbers and adds nothing, so each table
  // holds the existing record and one more.
  for (int i = 0; i < 2; ++i) {
    WKDaten->CheckBckClub(club);
    WKDaten->CheckReserveKat(kat);
  }
  EXPECT_EQ(club.RecordCount(), 2);
  EXPECT_EQ(Wert("Club", BckChipClubNr, "Ort"), "Additional Chip01");
  EXPECT_EQ(Wert("Kat", ReserveKatNr, "KatKurz"), "Res01");
  EXPECT_EQ(Wert("Kat", ReserveKatNr, "ZeitLimit1"), KeineZeit);
}

TEST_F(RecordsTest, CountsTheControlsOfACourse)
{
  QList<int> codes;
  for (int i = 0; i < 130; ++i)
    codes += 31 + i;
  // Control 40 comes twice in the short course. The split is made at its last visit, which gives 4
  // + 1 and not 2 + 3. Control 99 is not on the third course, so that one is not split.
  const int kurz = Bahn("Kurz", {31, 40, 32, 40, 33}, 1, {{"PNrEnde1", 40}}), lang = Bahn("Lang", codes),
            ohne = Bahn("Ohne", {31, 32}, 1, {{"PNrEnde1", 99}});
  TTable bahnen = WKDaten->CreateWKTable("Bahnen1");
  OpenDBTable(bahnen);
  const auto anzahl = [&](int bahn) {
    const auto [posten, aufteilung] = TZRWKDaten::GetPostenAnz(bahn, bahnen);
    return std::pair(posten, aufteilung);
  };
  EXPECT_EQ(anzahl(kurz), std::pair(4, 1));
  EXPECT_EQ(anzahl(lang), std::pair(130, 0));
  EXPECT_EQ(anzahl(ohne), std::pair(2, 0));
  EXPECT_EQ(anzahl(77), std::pair(0, 0));
  // All 130 codes, 31 to 160, come back in their order, so a long course is not cut off.
  EXPECT_EQ(TZRWKDaten::ReadBahnPosten(lang, bahnen), codes);
}

TEST_F(RecordsTest, AnAbsurdClassTypeFromElsewhereIsOnlyOneMore)
{
  Neu("KatTyp", {{"IdNr", 1}, {"Name", "Damen"}});
  CloseDataFolder(EventFolder());
  // This is the smallest 32-bit number, and arithmetic on it can overflow. It must not serve as a
  // position in the list; the name is just added.
  TConnection(JoinPath(EventFolder(), "WKCfg.Dat"), "KatTyp").Run("UPDATE KatTyp SET IdNr=-2147483648");
  EXPECT_EQ(WKDaten->GetKatTypList(), QStringList("Damen"));
}

TEST_F(RecordsTest, ClassTypesAreCountedFromOne)
{
  for (const auto &[nr, name] : {std::pair(1, "Damen"), std::pair(2, "Herren"), std::pair(5, "Familien")})
    Neu("KatTyp", {{"IdNr", nr}, {"Name", name}});
  EXPECT_EQ(WKDaten->GetKatTypList(), QStringList({"Damen", "Herren", "???", "???", "Familien"}));

  WKDaten->WKArt = 2;
  TTable katTyp = WKDaten->CreateWKTable("KatTyp");
  OpenDBTable(katTyp);
  EXPECT_TRUE(WKDaten->InitKatTypDB(katTyp));
  EXPECT_EQ(katTyp.RecordCount(), 3); // a text without translation is no name
}

TEST_F(RecordsTest, ATeamMustFitItsClass)
{
  // A class whose Maennlich is Null is a mixed one and needs both sexes. Frei has no limits at
  // all.
  const int mixed = Kat("Mixed", {{"AlterVon", 20}, {"AlterBis", 30}, {"Maennlich", QVariant()}}),
            damen = Kat("Damen", {{"AlterVon", 20}, {"AlterBis", 60}, {"Maennlich", false}}), frei = Kat("Frei");
  struct TMitglied {
    int GeburtsJahr;
    bool Maennlich;
  };
  // The check is made on the birthday of the members, so 2000 means 26 years and 2008 means 18,
  // which is below 20. A missing date of birth matters only if the class has age limits: it is an
  // error for Damen and none for Frei.
  const struct {
    int KatNr;
    QList<TMitglied> Mitglieder;
    QString Fehler;
  } cases[] = {
      {mixed, {{2000, true}, {2004, false}}, ""},
      {mixed, {{2008, true}, {2001, false}, {1996, false}}, "Alter von, Alter bis"},
      {mixed, {{2000, false}, {2001, false}}, "Geschlecht"},
      {damen, {{2000, false}, {2001, true}}, "Geschlecht"},
      {damen, {{2000, false}, {0, false}}, "Geburtsdatum fehlt"},
      {frei, {{0, true}}, ""},
  };
  TTable teiln = WKDaten->CreateWKTable("Teiln"), mitglieder = WKDaten->CreateWKTable("Teiln"),
         kat = WKDaten->CreateWKTable("Kat");
  for (const auto &[katNr, personen, fehler] : cases) {
    QList<int> team;
    for (const TMitglied &person : personen)
      team += Teiln("A B", katNr, {},
                    {{"GebDatum", person.GeburtsJahr ? QDate(person.GeburtsJahr, 5, 2) : QDate()},
                     {"Maennlich", person.Maennlich}});
    Team("Team", katNr, team);
    // Opened after the team is stored, and closed before the next case adds its records. Two
    // tables on Teiln are needed, one for the entry and one for going through its team.
    const TOpenDBTables open(teiln, mitglieder, kat);
    ASSERT_TRUE(teiln.Locate("IdNr", team[0]));
    EXPECT_EQ(TTolvaWKDaten::CheckTeamKatRegeln(teiln, mitglieder, kat, QDate(2026, 5, 2)), fehler);
  }
  // The birthday is one day after the check, so the year is not yet full: 25 and not 26.
  EXPECT_EQ(TTolvaWKDaten::CalcAlterJahre(QDate(2000, 5, 3), QDate(2026, 5, 2)), 25);
}

TEST_F(RecordsTest, ChipOptionsTellThePunchesThatEndARun)
{
  TChipOptions options;
  // The code goes to place 2, while the places before it keep their defaults. IsEmitZielCode finds
  // it there all the same.
  options.EmitZielCodeNr[2] = 99;
  EXPECT_FALSE(options.IsEmitZielCode(99)); // the finish is not punched
  options.PunchZielzeit = true;
  EXPECT_TRUE(options.IsEmitZielCode(99));
  EXPECT_FALSE(options.IsEmitRadioCode(99));
  EXPECT_FALSE(options.EmitZielCodesDa()); // it is the first one that counts
  EXPECT_FALSE(options.IsEmitZielZeitCode(248));
  // Whether 248 gives the finish time depends on the event and not only on these options, which
  // stay unchanged between the two calls.
  WKDaten->ChipSystem = 0;
  EXPECT_TRUE(options.IsEmitZielZeitCode(248));

  const int he = Kat("HE");
  Teiln("Anna Berger", he);
  TTable teiln = WKDaten->CreateWKTable("Teiln"), kat = WKDaten->CreateWKTable("Kat");
  const TOpenDBTables open(teiln, kat);
  EXPECT_FALSE(options.StartpunchValid(1, teiln, kat));
  // PunchStartzeit is needed for a start punch to count, but it is not sufficient: StartpostenTyp
  // 1 turns it off again for the same entry.
  options.PunchStartzeit = true;
  EXPECT_TRUE(options.StartpunchValid(1, teiln, kat));
  options.StartpostenTyp = 1;
  EXPECT_FALSE(options.StartpunchValid(1, teiln, kat));
}

// --- fields

TEST_F(RecordsTest, ReadsAmountsOfTheUsersLocale)
{
  const int he = Kat("HE");
  TTable kat = WKDaten->CreateWKTable("Kat");
  OpenDBTable(kat);
  ASSERT_TRUE(kat.Locate("KatNr", he));
  kat.Edit();
  // Puts the text into the open edit and returns what the field then holds. A text that is no
  // amount leaves Null, or 0 if zeroWhenNull is set.
  const auto set = [&](const QString &text, bool zeroWhenNull = false) {
    SetFieldFromCurrText(kat, "Startgeld", text, zeroWhenNull);
    return kat.Value("Startgeld");
  };
  // A comma and a point both separate the decimals in either locale. In en_US a comma normally
  // groups thousands, and "12,50" would become 1250.
  for (const QLocale &locale : {QLocale("de_DE"), QLocale("en_US")}) {
    SetLocaleFormats(locale);
    EXPECT_EQ(set("12,50").toDouble(), 12.5);
    EXPECT_EQ(set("\"7.5\"").toDouble(), 7.5);
    EXPECT_TRUE(set("viel").isNull());
    EXPECT_TRUE(set("").isNull());
    EXPECT_EQ(set("viel", true).toDouble(), 0);
  }
  // The formats hold for the whole process, so they are put back for the tests that follow.
  SetLocaleFormats(QLocale());
}

TEST_F(RecordsTest, AValueBelongsToOneRecord)
{
  Kat("HE");
  Kat("DE");
  TTable kat = WKDaten->CreateWKTable("Kat");
  OpenDBTable(kat);
  // The comparison leaves out the record on which the table stands, so its own "DE" is no
  // duplicate. The unsaved "he" is, because HE has it already and case does not matter.
  ASSERT_TRUE(kat.Locate("KatKurz", "DE"));
  kat.Edit();
  EXPECT_TRUE(IsFieldValueUnique(kat, "KatKurz"));
  kat.Set("KatKurz", "he");
  EXPECT_FALSE(IsFieldValueUnique(kat, "KatKurz"));
}

TEST_F(RecordsTest, ARecordChangedElsewhereIsReadAnew)
{
  const int he = Kat("HE");
  TTable kat = WKDaten->CreateWKTable("Kat");
  // The variable goes through all three calls. An error of an unknown kind leaves it as it is, a
  // changed record turns it into Retry without a message, and a busy table asks for a message and
  // ends in Abort.
  TErrorAction action = TErrorAction::Fail;
  HandleDataSetError(kat, EDatabaseError("x"), action);
  EXPECT_EQ(action, TErrorAction::Fail);
  OpenDBTable(kat);
  HandleDataSetError(kat, ETableError(ETableError::RecordChanged, "Kat", ""), action);
  EXPECT_EQ(action, TErrorAction::Retry);
  Script.Expect("Zugriffskonflikt");
  HandleDataSetError(kat, ETableError(ETableError::Busy, "Kat", ""), action);
  EXPECT_EQ(action, TErrorAction::Abort);
  EXPECT_EQ(Wert("Kat", he, "KatKurz"), "HE");
}

} // namespace
