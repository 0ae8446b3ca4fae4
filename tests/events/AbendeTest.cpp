// A series of trainings with one archive: each evening's event is a copy of the last one without its punches, and the
// archive learns from each. Cards are forgotten, lent, hired and shared.

#include "archive/ArchivAbgleich.h"
#include "chipreading/ZielTest.h"
#include "kit/ArchivTest.h"
#include "shell/events/WKCopy.h"

namespace {

class AbendeTest : public TZielTest
{
protected:
  static constexpr int Leihchip = 8000777;
  const QList<std::pair<QString, QVariant>> Mitglieder{{"Anton", 8000001}, {"Paula", 8000002}, {"Ida", 8000003},
                                                       {"Eva", 8000003},   {"Max", {}},        {"Nina", {}}};

  void SetUp() override
  {
    TZielTest::SetUp();
    Aendern("Kat", Offen, {{"Maennlich", {}}});
    AppCfg->LAstArchivVerz = Folder("Archiv") + '/';
    AppCfg->MldAutoArchiv = true;
    AppCfg->MldQuickEnter = false;
    TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
    Archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
    for (const auto &[name, chipNr] : Mitglieder)
      TWKCursor(*Archiv, "Teiln").Add({{"Name", name}, {"Vorname", "X"}, {"Maennlich", false}, {"ChipNr", chipNr}});
    TWKCursor(*Archiv, "Teiln").Add({{"Name", "Leihchip"}, {"ChipNr", Leihchip}, {"MietChip", true}});
  }
  void TearDown() override
  {
    DeleteOpenWindows();
    Archiv.reset();
    TZielTest::TearDown();
  }

  void NaechsterAbend()
  {
    const QString ordner = Folder("Abend" + QString::number(++Abend));
    TTolvaWKDaten neu;
    neu.CreateNeuenWK(ordner, 1);
    neu.Open(ordner);
    CopyWK(*WKDaten, neu, "Training",
           {.Alles = false, .Bahnen = true, .Teiln = true, .ClearZiel = true, .InNeuen = true});
    WKDaten = OpenWKDaten<TTolvaWKDaten>(ordner);
  }

  // Who is not in the event yet comes from the archive. Without another card he has the one that stands there.
  void Melde(const QString &name, int karte = 0)
  {
    if (TWKCursor("Teiln").Locate("Name", name)) {
      Tisch.GoToRow(name);
    } else {
      Tisch.Key(Qt::Key_Insert);
      Tisch.NimmAusArchiv(name);
    }
    if (karte > 0)
      Tisch.Fill({{"ChipNr1", QString::number(karte)}});
    Tisch.Enter();
    Tisch.Escape();
  }

  // Each to another control. Answers whether the card was hers at once; else the operator is asked whose it is.
  bool Laeuft(const QString &name, int karte)
  {
    const int idNr = TWKCursor("Teiln", {{"Name", "=", name}}).Int("IdNr"),
              punkte = 1 + int(std::ranges::find(Mitglieder, name, &std::pair<QString, QVariant>::first) -
                               Mitglieder.begin());
    const TLesung lesung = TKartenLeser(1).Lesen(SIKarte(Lauf(karte, {30 + punkte})));
    if (lesung.Frage != TLesung::KeineFrage) {
      TZuordnung zuordnung(1);
      zuordnung.Zuordnen(lesung.IdNr, idNr);
      zuordnung.Commit();
    }
    EXPECT_EQ(Punkte(idNr), punkte) << name;
    return lesung.IdNr == idNr;
  }

  // Afterwards. Answers the cards that it has then.
  QString LerneImArchiv() const
  {
    const TClubPaare clubs = FindeArchivClubs(*Archiv);
    AktualisiereArchiv(*Archiv, VergleicheLaeufer(*Archiv, clubs, {}), clubs, ~0);
    return TabellenText(*Archiv, "Teiln", {"Name", "ChipNr"});
  }

  std::unique_ptr<TArchivDaten> Archiv;
  TMeldeKeys Tisch;
  int Abend = 1;
};

TEST_F(AbendeTest, EverybodyHasHisOwnRunAndTheArchiveHisOwnCard)
{
  const QString karten = "Anton,8000001; Paula,8000002; Ida,8000003; Eva,8000003; Max,; Nina,; Leihchip,8000777";

  Tisch.Open();
  Melde("Anton", 8000002); // has forgotten his, and Paula is not there
  Melde("Ida");
  Script.Expect("Doppelte Chipnummer: 8000003 - X Ida", mrYes);
  Melde("Eva");
  Script.Expect("als gemietet markiert", mrYes);
  Melde("Max", Leihchip);
  EXPECT_TRUE(CloseWindow(Tisch.Form));
  EXPECT_TRUE(Laeuft("Anton", 8000002) && Laeuft("Max", Leihchip));
  EXPECT_FALSE(Laeuft("Ida", 8000003) || Laeuft("Eva", 8000003));
  EXPECT_EQ(LerneImArchiv(), karten);

  NaechsterAbend();
  Tisch.Open();
  Script.Expect("Doppelte Chipnummer: 8000002 - X Anton", mrYes);
  Melde("Paula");
  Script.Expect("als gemietet markiert", mrYes);
  Melde("Nina", Leihchip);
  EXPECT_TRUE(CloseWindow(Tisch.Form));
  EXPECT_TRUE(Laeuft("Nina", Leihchip));
  EXPECT_FALSE(Laeuft("Paula", 8000002) || Laeuft("Anton", 8000001) || Laeuft("Eva", 8000003));
  EXPECT_EQ(LerneImArchiv(), karten);

  NaechsterAbend();
  Tisch.Open();
  Melde("Anton", 8000001);
  Script.Expect("als gemietet markiert", mrYes);
  Melde("Max", Leihchip);
  EXPECT_TRUE(CloseWindow(Tisch.Form));
  EXPECT_TRUE(Laeuft("Max", Leihchip) && Laeuft("Anton", 8000001) && Laeuft("Paula", 8000002));
  EXPECT_EQ(LerneImArchiv(), karten);
}

} // namespace
