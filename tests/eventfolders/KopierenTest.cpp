// What a copy brings of each table, compared with the tables of both events before.
#include "FolderTest.h"

#include "entries/WKCursor.h"
#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/TeilnHelpers.h"
#include "platform/tables/Folder.h"
#include "shell/events/WKCopy.h"
#include "shell/events/WKFolders.h"

namespace {

class KopierenTest : public TFolderTest
{
protected:
  // By table and key; a text for each field.
  using TStand = QMap<QString, QMap<QString, QStringList>>;
  static TStand Lies(const TZRWKDaten &daten)
  {
    TStand stand;
    for (const TWKTable &def : daten.Tables())
      for (int etappe = 1; etappe <= (def.Ort == TWKTable::JeEtappe ? MaxEtappen : 1); ++etappe) {
        const QString name = def.Ort == TWKTable::JeEtappe ? def.Name + QString::number(etappe) : def.Name;
        if (def.Ort == TWKTable::LogOrdner || !TableExists(daten.aktWKVerz, name))
          continue;
        TTable table(daten.aktWKVerz, name);
        int nr = 0;
        for (table.Open(); !table.Eof(); table.Next()) {
          const bool hatNr = table.FieldDef(0).Type == TFieldType::Int32 && name != "Adress";
          QStringList &werte = stand[name][hatNr ? table.Str(0) + '/' + table.Str(1) : QString::number(++nr)];
          for (int i = 0; i < table.FieldCount(); ++i)
            if (const QString feld = table.FieldDef(i).Name; !feld.startsWith("AdressIdNr") && name != "Adress")
              werte += feld + '=' + table.Str(i);
        }
      }
    return stand;
  }
  // "Teiln - Start1 Ziel1 | VoidLeg1 -": where records are missing or new, and the fields that differ in the others
  static QString Unterschied(const TStand &vorher, const TStand &nachher)
  {
    QStringList texte;
    for (const QString &name :
         QSet<QString>(vorher.keyBegin(), vorher.keyEnd()) + QSet<QString>(nachher.keyBegin(), nachher.keyEnd())) {
      const auto alt = vorher.value(name), neu = nachher.value(name);
      QStringList felder;
      for (auto satz = neu.cbegin(); satz != neu.cend(); ++satz)
        if (alt.contains(satz.key()))
          for (const QString &wert : *satz)
            if (const QString feld = wert.section('=', 0, 0); !alt[satz.key()].contains(wert) && !felder.contains(feld))
              felder += feld;
      felder.sort();
      if (neu.size() != alt.size())
        felder.prepend(neu.size() < alt.size() ? "-" : "+");
      if (!felder.isEmpty())
        texte += name + ' ' + felder.join(' ');
    }
    texte.sort();
    return texte.join(" | ");
  }
};

TEST_F(KopierenTest, WithoutReadOutsNothingOfLastYearsRaceComesAlong)
{
  for (const TDemo demo : {Score, Rogaine}) {
    OpenDemo(demo);
    WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
    WKDaten->EtappeChipOptions[1].StartpostenTyp = 0;
    WKDaten->WriteWKCfg();
    Aendern("Kat", Wert("Teiln", 3, "KatNr").toInt(), {{"EmitStartpunchKat1", true}});
    Aendern("Club", 1, {{"SG1", 48}, {"SGAnz1", 2}});
    const int zusatz = Neu("Teiln", {{"Name", "Zusatz"}, {"KatNr", ReserveKatNr}, {"ClubNr", BckChipClubNr}});
    Neu("Chip1", {{"IdNr", zusatz}, {"TbNr", 1}, {"ChipNr", 555}});
    Neu("Teiln", {{"Name", "Reserve"}, {"KatNr", ReserveKatNr}});
    Neu("Teiln", {{"Name", "Vakant"}, {"KatNr", 1}, {"ClubNr", VakantClubNr}});
    Aendern("Teiln", 1, {{"ChipNrBck1", 555}, {"MergeText1", "Gemischt"}, {"NCKommentar1", "Fuss"}});
    Aendern("Teiln", 2, {{"ChipNrBck1", 777}}); // entered, but not read
    Aendern("Teiln", 3, {{"OrgStart1", 600}, {"Start1", 700}});
    Aendern("Teiln", 4, {{"OrgStart1", KeineZeit}, {"Start1", 700}});
    TWKCursor("Chip1", {{"IdNr", "=", 3}}).ChangeAll({{"ChipStart", 700}});
    TWKCursor("Chip1", {{"IdNr", "=", 4}}).ChangeAll({{"ChipStart", KeineZeit}}); // his start was timed
    Neu("SpMemo", {{"IdNr", 1}});
    Neu("SpPunch1", {{"TeilnIdNr", 1}});
    Neu("VoidLeg1");
    TWKCursor("Teiln").ChangeAll({{"MietChip", false}});
    Aendern("Teiln", 6, {{"MietChip", true}});
    Aendern("Kat", Wert("Teiln", 7, "KatNr").toInt(), {{"Startgeld", 12}});
    Aendern("Teiln", 7, {{"IstStartgeld", 18}}); // entered late: 50 % more
    const TWKCursor anderer("Teiln", {{"KatNr", "<>", Wert("Teiln", 7, "KatNr")}});
    Aendern("Kat", anderer.Int("KatNr"), {{"Startgeld", 10}, {"Startgeld2", 15}});
    Aendern("Teiln", anderer.Int("IdNr"), {{"IstStartgeld", 15}}); // the second fee, which is as much
    Merke(mkZiel, 1, 1, {{.Zeit = 5}});
    Merke(mkChipNr, 1, 5, {{.Nr = 4711}, {.Nr = Wert("Teiln", 5, "ChipNr1").toInt()}}); // he ran with another card
    Aendern("Teiln", 11, {{"ChipNr1", 4713}}); // their numbers had been exchanged
    Aendern("Teiln", 12, {{"ChipNr1", 4712}});
    Merke(mkChipNr, 1, 11, {{.Nr = 4712}, {.Nr = 4713}});
    Merke(mkChipNr, 1, 12, {{.Nr = 4713}, {.Nr = 4712}});
    const int team = demo == Rogaine ? Wert("Teiln", 8, "TeamIdNr").toInt() : 4;
    Aendern("Teiln", 8, {{"TeamIdNr", QVariant()}});
    Merke(mkTeam, 0, 8, {{.Nr = 0}, {.Nr = team}}); // he gave up, and his team went on without him

    const TStand quelle = Lies(*WKDaten);
    QStringList hinweise;
    const auto kopiere = [&](TCopyOptions optionen) {
      const auto ziel = OpenWKDaten<TTolvaWKDaten>(AddDemo(demo == Score ? Rogaine : Score, "Ziel"));
      ziel->CheckMultiMtDB(2); // it had two stages once
      for (const char *tabelle : {"Chip2", "SpPunch2", "SpMemo"})
        TWKCursor(*ziel, tabelle).Add({{"IdNr", 2}});
      optionen.Alles = false;
      optionen.Bahnen = optionen.Teiln = true;
      hinweise = CopyWK(*WKDaten, *ziel, WKDaten->Bez, optionen);
      const TStand kopie = Lies(*ziel);
      DeleteWKFolder(ziel->aktWKVerz);
      return kopie;
    };
    EXPECT_EQ(Unterschied(quelle, kopiere({})), "");
    const QString
        ohneLauf = "Chip1 - | Club SG1 SGAnz1 | Merk - | SpPunch1 - | Teiln - Bezahlt ChipNr1 ChipNrBck1 IstStartgeld "
                   "MergeText1 MietChip NCKen1 NCKommentar1 %1Start1 %2%3Zeit1 Ziel1 | VoidLeg1 -",
        wiederImTeam = demo == Rogaine ? "TeamIdNr " : "";
    EXPECT_EQ(Unterschied(quelle, kopiere({.ClearStartZ = true, .ClearStartnr = true})),
              ohneLauf.arg("OrgStart1 ", "StartNr ", wiederImTeam) + " | WKCfg WKNullzeit1 WKNzDatum1"); // this year
    const TStand mitStart = kopiere({.ClearZiel = true});
    EXPECT_EQ(Unterschied(quelle, mitStart), ohneLauf.arg("", "", wiederImTeam));
    EXPECT_TRUE(hinweise.join("").contains(QRegularExpression(" 4712, .* 4713$"))) << hinweise.join("");
    EXPECT_FALSE(hinweise.join("").contains("4711")) << "he had borrowed it";
    for (const auto &[idNr, wert] : {std::pair{2, "ChipNrBck1=777"},
                                     {3, "Start1=600"},
                                     {4, "Start1=700"},
                                     {5, "ChipNr1=4711"},
                                     {6, "ChipNr1="},
                                     {7, "IstStartgeld=12"},
                                     {anderer.Int("IdNr"), "IstStartgeld=15"}})
      EXPECT_TRUE(std::ranges::any_of(mitStart["Teiln"], [&](const QStringList &werte) {
        return werte.contains(QString("IdNr=%1").arg(idNr)) && werte.contains(wert);
      })) << wert;
  }
}

TEST_F(KopierenTest, ThisYearsEventKeepsItsDateUntilStartsComeAlong)
{
  const auto quelle = OpenWKDaten<TTolvaWKDaten>(AddDemo(Rogaine, "Quelle"));
  TWKCursor("Teiln").DeleteAll();
  const QDate datum(2027, 4, 17);
  WKDaten->EtappeNzDatum[1] = datum;
  WKDaten->EtappeNullZeit[1] = 11 * ZeitStunde;
  WKDaten->WriteWKCfg();
  CopyWK(*quelle, *WKDaten, "Neu", {.Alles = false, .Club = true, .Kat = true});
  WKDaten->ReadWKCfg();
  EXPECT_EQ(WKDaten->EtappeNzDatum[1], datum);
  EXPECT_EQ(WKDaten->EtappeNullZeit[1], 11 * ZeitStunde);
  EXPECT_EQ(WKDaten->IsTeamWK(), quelle->IsTeamWK());
  CopyWK(*quelle, *WKDaten, "Neu", {.Alles = false, .Teiln = true});
  EXPECT_EQ(WKDaten->EtappeNzDatum[1], quelle->EtappeNzDatum[1]);
}

// The course setter has prepared them in an event of his own, with his settings and without rules.
TEST_F(KopierenTest, CoursesOrClubsAloneLeaveSettingsAndRules)
{
  const auto quelle = OpenWKDaten<TTolvaWKDaten>(AddDemo(Rogaine, "Quelle"));
  TWKCursor(*quelle, "WKCfg").ChangeAll({{"WKStrafzeiten2", 7 * ZeitMinute}});
  TWKCursor(*quelle, "ScoRegel1").DeleteAll();
  TWKCursor(*quelle, "Kat")
      .ChangeAll({{"EhrungZeit1", QDateTime(QDate(2026, 5, 1), QTime(15, 0))},
                  {"EtOK1", false},
                  {"ZeitLimit1", 24 * ZeitStunde}});
  TWKCursor("Teiln").DeleteAll();
  const TStand vorher = Lies(*WKDaten);
  QStringList hinweise;
  const auto kopiere = [&](const TCopyOptions &optionen) {
    hinweise = CopyWK(*quelle, *WKDaten, WKDaten->Bez, optionen);
    const TStand nachher = Lies(*WKDaten);
    QStringList geaendert;
    for (const char *name : {"WKCfg", "ScoRegel1"})
      if (nachher[name] != vorher[name])
        geaendert += name;
    return geaendert.join(' ');
  };
  EXPECT_EQ(kopiere({.Alles = false, .Club = true, .Bahnen = true}), "");
  TWKCursor(*quelle, "ScoRegel1").Add({{"IdNr", 1}, {"Name", "Neu"}});
  EXPECT_EQ(kopiere({.Alles = false, .Bahnen = true}), "");
  EXPECT_EQ(kopiere({.Alles = false, .Kat = true, .Bahnen = true}), "WKCfg ScoRegel1");
  EXPECT_EQ(WKDaten->StrafZeiten[2], 7 * ZeitMinute);
  EXPECT_TRUE(Wert("Kat", 1, "EhrungZeit1").isNull() && Wert("Kat", 1, "EtOK1").toBool());
  EXPECT_EQ(WKDaten->EtappeChipOptions[1].WKDauerSI, 0); // the organiser has confirmed that
  EXPECT_TRUE(hinweise.join(' ').contains("erreicht die Wettkampfdauer")) << hinweise.join(' ');
  TWKCursor(*quelle, "WKCfg").ChangeAll({{"WKChipOptionsOK1", false}});
  kopiere({.Alles = false, .Kat = true, .Bahnen = true});
  EXPECT_EQ(WKDaten->EtappeChipOptions[1].WKDauerSI, 24);
  EXPECT_TRUE(hinweise.join(' ').endsWith("ist jetzt: mehr als 24 Stunden")) << hinweise.join(' ');
}

TEST_F(KopierenTest, ClubsForAnEventWithEntriesLeaveItsSettingsAndPayments)
{
  const auto quelle = OpenWKDaten<TTolvaWKDaten>(AddDemo(Rogaine, "Quelle"));
  TWKCursor(*quelle, "Club").ChangeAll({{"SG1", 48}, {"Text1", "neu"}});
  TWKCursor(*quelle, "Club", {{"ClubNr", "=", 2}}).ChangeAll({{"Ort", "Anderswo"}});
  TWKCursor(*quelle, "Club", {{"ClubNr", "=", 3}}).DeleteAll();
  TWKCursor("Club").ChangeAll({{"SG1", 20}, {"StBlock1", 7}});
  Neu("Teiln", {{"Name", "Vakant"}, {"KatNr", 1}, {"ClubNr", VakantClubNr}});
  Neu("Club", {{"ClubNr", VakantClubNr}, {"Ort", "Vakant"}});
  const TStand vorher = Lies(*WKDaten);
  EXPECT_EQ(
      CopyWK(*quelle, *WKDaten, WKDaten->Bez, {.Alles = false, .Club = true}),
      (QStringList{"Vereine, die durch diesen Import verloren gingen: 3",
                   "Vereine, deren Nummer jetzt einen anderen Verein meint: 2 Falkenried, TSV -> Anderswo, TSV"}));
  EXPECT_EQ(Unterschied(vorher, Lies(*WKDaten)), "Adress - | Club - Text1");
  EXPECT_EQ(Wert("Club", 1, "SG1").toInt() + Wert("Club", 2, "SG1").toInt(), 20);
}

} // namespace
