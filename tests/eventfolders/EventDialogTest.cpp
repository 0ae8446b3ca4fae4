#include "FolderTest.h"

#include "eventdb/archive/ArchivDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/grid/Grid.h"
#include "shell/events/WKQuestions.h"

#include <QtEndian>

class EventDialogTest : public TFolderTest
{
protected:
  static std::function<void(QWidget &)> Focus(const QString &folder)
  {
    return [folder](QWidget &dialog) {
      auto *view = dialog.findChild<TGridView *>();
      view->FocusRow(view->FindRow("WKOrdner", folder));
    };
  }
  const TInput When{{"fld_nzDatum", "1.5.2026"}, {"fld_Nullzeit", "10:30:00"}};
};

TEST_F(EventDialogTest, SelectsAmongTheEventsOfThisProgram)
{
  AddDemo(Rogaine, "Zweiter");
  TZRWKDaten().CreateNeuenWK(Path("Family"), 1);
  EXPECT_EQ(Run("TTolvaWKAuswaehlenForm", {},
                [](QWidget &dialog) { EXPECT_EQ(dialog.findChild<TGridView *>()->RowCount(), 2); }),
            "OK");
  EXPECT_EQ(AppCfg->LAstWKVerz, Path("Event/")); // the open one had the focus
  EXPECT_EQ(Run("TTolvaWKAuswaehlenForm", {}, Focus("Zweiter")), "OK");
  EXPECT_EQ(AppCfg->LAstWKVerzLokal, Path("Zweiter/"));

  EXPECT_EQ(Run("TTolvaWKAuswaehlenForm", {{"fld_AktDatenVerz", "/no/where"}}), "Ordner nicht gefunden");
  EXPECT_EQ(Run("TTolvaWKAuswaehlenForm", {{"fld_AktDatenVerz", Folder("Empty")}}), "open");
  DeleteTable(EventFolder(), "Kat");
  Script.Expect("Kat").Expect("").Expect("zu reparieren?", mrNo).Expect("konnte nicht ausgewaehlt werden");
  EXPECT_EQ(Run("TTolvaWKAuswaehlenForm", {}, Focus("Event")), "open");
  EXPECT_EQ(AppCfg->LAstWKVerz, Path("Zweiter/"));
  Script.Expect("Kat").Expect("").Expect("zu reparieren?", mrYes).Expect("Kat: Die Tabelle fehlte");
  EXPECT_EQ(Run("TTolvaWKAuswaehlenForm", {}, Focus("Event")), "OK");
}

// Not even its name can be read.
TEST_F(EventDialogTest, ADamagedEventIsRepairedWhenItIsSelected)
{
  WriteFileAtomic(JoinPath(Folder("Other"), "WKCfg.Dat"), QByteArray(9000, '\r')); // of another program
  const QString file = Path("Event/WKCfg.Dat");
  WKDaten.reset();
  CloseDataFolder(Path("Event"));
  WriteFileAtomic(file, ReadFileBytes(file).replace(0, 100, QByteArray(100, 'x')));
  QFile::remove(Path("Event/brenvol.vnlc"));
  {
    const TReadOnlyFolder drive(Path("Event")); // as the system makes it when it fails
    Script.Expect("zu reparieren?", mrYes).Expect("Laufwerk nicht bereit");
    EXPECT_EQ(Run("TTolvaWKAuswaehlenForm"), "open");
  }
  Script.Expect("zu reparieren?", mrYes).Expect("wurde gerettet");
  EXPECT_EQ(Run("TTolvaWKAuswaehlenForm", {},
                [](QWidget &dialog) { EXPECT_EQ(dialog.findChild<TGridView *>()->RowCount(), 1); }),
            "OK");
  EXPECT_EQ(Count(Path("Event"), "Teiln"), 60);
}

TEST_F(EventDialogTest, AnEventWithoutReadableSettingsKeepsItsRunners)
{
  const QString file = Path("Event/WKCfg.Dat"), bez = WKDaten->Bez;
  WKDaten.reset();
  CloseDataFolder(Path("Event"));
  QByteArray bytes = ReadFileBytes(file);
  const int pageSize = qFromBigEndian<quint16>(bytes.constData() + 16);
  qsizetype settings = -1;
  while ((settings = bytes.indexOf(bez.toUtf8(), settings + 1)) >= 0)
    bytes.replace(settings / pageSize * pageSize, pageSize, QByteArray(pageSize, 'x'));
  WriteFileAtomic(file, bytes);
  Script.Expect("zu reparieren?", mrYes).Expect("geben Sie Name, Datum und Nullzeit neu ein");
  EXPECT_EQ(Run("TTolvaWKAuswaehlenForm"), "OK");
  EXPECT_EQ(Count(Path("Event"), "Teiln"), 60);
}

TEST_F(EventDialogTest, DeletesAnEventWithItsOwnLogsOnly)
{
  const QString logs = WKDaten->GetAktLogVerz(), namesake = TUrWKDaten::CreateLogVerz(AddDemo(Score, "Stick/Event"));
  Script.Expect("wird geloescht", mrYes);
  Run("TTolvaWKLoeschenForm", {{"fld_AktDatenVerz", Path("Stick")}});
  EXPECT_FALSE(QFile::exists(Path("Stick/Event")) || QFile::exists(namesake));
  EXPECT_TRUE(WKDaten && QFile::exists(logs));

  Folder("Event/Fotos");
  Script.Expect("wird geloescht", mrYes).Expect("nicht vollstaendig geloescht");
  Run("TTolvaWKLoeschenForm");
  EXPECT_FALSE(WKDaten || IsDataFolder(Path("Event")) || QFile::exists(logs));
  EXPECT_EQ(AppCfg->LAstWKVerz, "");
}

TEST_F(EventDialogTest, CreatesAnEvent)
{
  EXPECT_EQ(Run("TTolvaWKNeuForm", When.first(1)), "Eingabe fehlt");
  EXPECT_EQ(Run("TTolvaWKNeuForm", When + TInput{{"fld_aktWKVerz", "../"}}), "Eingabe fehlt");
  EXPECT_TRUE(Run("TTolvaWKNeuForm", When + TInput{{"fld_WKBez", "Lauf_R"}}).contains("nicht erlaubt"));
  const TInput input = When + TInput{{"fld_WKBez", "Nacht-OL 2026"}, {"fld_MaxTeamStempelDiff", "0:01:00"}};
  EXPECT_EQ(Run("TTolvaWKNeuForm", input,
                [](QWidget &dialog) { Control<QComboBox>(dialog, "fld_WKArt")->setCurrentIndex(2); }),
            "OK");
  EXPECT_EQ(AppCfg->LAstWKVerz, Path("NachtOL2026/"));
  const auto wk = OpenWKDaten<TTolvaWKDaten>(AppCfg->LAstWKVerz);
  EXPECT_EQ(std::tuple(wk->Bez, wk->EtappeNzDatum[1], wk->EtappeNullZeit[1], wk->MAxTeamStempelDiff),
            std::tuple("Nacht-OL 2026", QDate(2026, 5, 1), Zeit("10:30:00"), ZeitMinute));
  EXPECT_TRUE(wk->IsRogaineWK() && wk->ChipSystem == 1 && wk->IstEtappenAnz == 1 && !wk->TeamEinzelStempel);

  Script.Expect(WKDaten->Bez, mrNo); // the question names whose folder it is
  EXPECT_EQ(Run("TTolvaWKNeuForm", When + TInput{{"fld_WKBez", "Event"}}), "open");
  EXPECT_EQ(Anzahl("Teiln"), 60);

  TArchivDaten().CreateNeuesArchiv(Path("Archiv"));
  Script.Expect("In diesem Ordner liegt ein Archiv");
  EXPECT_EQ(Run("TTolvaWKNeuForm", When + TInput{{"fld_WKBez", "Archiv"}}), "open");
  Script.Expect("In diesem Ordner liegt ein Wettkampf");
  QWidget dialog;
  EXPECT_THROW(ConfirmOverwrite(&dialog, EventFolder(), TDatenArt::Archiv), TAbort);
  Script.Expect("Archivordner existiert bereits", mrYes);
  ConfirmOverwrite(&dialog, Path("Archiv"), TDatenArt::Archiv);
}

TEST_F(EventDialogTest, AnotherZeroTimeMovesThePunchedTimes)
{
  const int ziel = Wert("Teiln", 1, "Ziel1").toInt(), start = Wert("Teiln", 11, "Start1").toInt();
  Script.Expect("ihre Uhrzeit behalten", mrYes);
  EXPECT_EQ(Run("TTolvaWKBearbeitenForm", {{"fld_RptZus1", "OLV"}, {"fld_Nullzeit", "9:00:00"}}), "OK");
  EXPECT_EQ(Wert("Teiln", 1, "Ziel1").toInt(), ziel + ZeitStunde);
  EXPECT_EQ(Wert("Teiln", 11, "Start1").toInt(), start + ZeitStunde); // still out
  Script.Expect("ihre Uhrzeit behalten", mrNo);
  EXPECT_EQ(Run("TTolvaWKBearbeitenForm", {{"fld_Nullzeit", "9:30:00"}}), "OK");
  EXPECT_EQ(Wert("Teiln", 11, "Start1").toInt(), start + ZeitStunde); // half an hour later by the clock
  EXPECT_EQ(OpenWKDaten<TTolvaWKDaten>(EventFolder())->RptZus1, "OLV");

  Script.Expect("ihre Uhrzeit behalten", mrYes, [this] { // at another computer, too
    const auto andere = OpenWKDaten<TTolvaWKDaten>(EventFolder());
    andere->Bez = "Neu";
    andere->EtappeNullZeit[1] = 10 * ZeitStunde;
    andere->BehalteUhrzeiten(1);
    andere->WriteWKCfg();
  });
  EXPECT_EQ(Run("TTolvaWKBearbeitenForm", {{"fld_Nullzeit", "10:00:00"}}), "OK");
  EXPECT_EQ(Wert("Teiln", 11, "Start1").toInt(), start + ZeitStunde / 2);
  EXPECT_EQ(WKDaten->Bez, "Neu");

  const auto setze = [this](const QString &tabelle, const QString &feld, int zeit) {
    EditRecords(EventFolder(), tabelle, [&](TTable &satz) { satz.Set(feld, zeit); });
  };
  setze("Teiln", "Start1", KeineZeit); // planned, but not drawn
  for (const auto &[tabelle, nullzeit] : {std::pair("Kat", "9:00:00"), {"Bahnen1", "8:00:00"}}) {
    setze("Kat", "StartZ11", KeineZeit);
    setze(tabelle, "StartZ11", ZeitStunde);
    Script.Expect("ihre Uhrzeit behalten", mrYes);
    EXPECT_EQ(Run("TTolvaWKBearbeitenForm", {{"fld_Nullzeit", nullzeit}}), "OK");
    EXPECT_EQ(Wert(tabelle, 1, "StartZ11"), 2 * ZeitStunde);
  }
}

// As when last week's event was copied with everything.
TEST_F(EventDialogTest, RunsFromBeforeTheNewDateAreTold)
{
  const auto setze = [](int tage) {
    const QDate datum = WKDaten->EtappeNzDatum[1].addDays(tage);
    return Run("TTolvaWKBearbeitenForm", {{"fld_nzDatum", datum.toString("d.M.yyyy")}});
  };
  Script.Expect("Von frueheren Tagen");
  EXPECT_EQ(setze(7), "OK");
  EXPECT_EQ(setze(-7), "OK");
}

TEST_F(EventDialogTest, StagesGetTheirTablesAndProposedDates)
{
  EXPECT_EQ(Run("TZRWKNeuMTForm", {{"fld_IstEtappenAnz", 3}, {"fld_NzD1", "30.5.2026"}, {"fld_NZ1", "9:00:00"}}), "OK");
  const auto wk = OpenWKDaten<TTolvaWKDaten>(AppCfg->LAstWKVerz);
  EXPECT_EQ(std::tuple(wk->IstEtappenAnz, wk->EtappeNzDatum[3], wk->EtappeNullZeit[3], wk->EtappeNzDatum[4]),
            std::tuple(3, QDate(2026, 6, 1), 9 * ZeitStunde, QDate()));

  const TInput second{{"fld_EName1", "A"}, {"fld_EName2", "B"}, {"fld_NzD2", "2.5.2026"}, {"fld_NZ2", "9:00:00"}};
  EXPECT_EQ(Run("TZRWKBearbeitenMTForm", TInput{{"fld_IstEtappenAnz", 2}} + second), "OK");
  EXPECT_TRUE(TableExists(EventFolder(), "ScoRegel2"));
  WKDaten->aktEtappe = 2;
  WKDaten->WriteWKCfg();
  EXPECT_EQ(Run("TZRWKBearbeitenMTForm", {{"fld_IstEtappenAnz", 1}}), "OK");
  EXPECT_EQ(WKDaten->aktEtappe, 1);
}

// --- copying

class CopyTest : public EventDialogTest
{
protected:
  void SetUp() override
  {
    EventDialogTest::SetUp();
    AddDemo(Rogaine, "Zweiter");
  }
  const TInput PartsIntoNew{{"fld_CreateNewEvent", true}, {"fld_WKBez", "Kopie"}, {"cb_Alles", false}};
};

TEST_F(CopyTest, EverythingButTheName)
{
  const QString bez = WKDaten->Bez;
  WriteFileAtomic(TUrWKDaten::CreateLogVerz(Path("Zweiter")) + "new.txt", "");
  WriteFileAtomic(WKDaten->GetAktLogVerz() + "old.txt", "");
  EXPECT_TRUE(Run("TTolvaWKKopierenForm", {}, Focus("Event")).contains("unterschiedlich"));
  Script.Expect("existiert bereits", mrYes).Expect("Fertig!");
  Run("TTolvaWKKopierenForm");
  EXPECT_EQ(std::tuple(WKDaten->Bez, WKDaten->IsRogaineWK(), Anzahl("Teiln")), std::tuple(bez, true, 39));
  EXPECT_EQ(QDir(WKDaten->GetAktLogVerz()).entryList({"*.txt"}), QStringList{"new.txt"});
}

TEST_F(CopyTest, EntriesForNextYearInANewEvent)
{
  const TInput entries = PartsIntoNew + TInput{{"cb_Teiln", true}, {"cb_TeilnAlles", false}};
  Script.Expect("Keine Optionen fuer Teilnehmer");
  Run("TTolvaWKKopierenForm", entries);
  EXPECT_FALSE(QFile::exists(Path("Kopie")));

  Script.Expect("Fertig!");
  Run("TTolvaWKKopierenForm", entries + TInput{{"cb_TeilnClearStartZ", true}});
  EXPECT_EQ(WKDaten->aktWKVerz + '/', Path("Kopie/"));
  EXPECT_EQ(AppCfg->LAstWKVerz, Path("Kopie/"));
  for (const char *table : {"Teiln", "Team", "Kat", "KatTyp", "Club", "Adress"})
    EXPECT_EQ(Anzahl(table), Count(Path("Zweiter"), table)) << table;
  EXPECT_EQ(Anzahl("Chip1") + Anzahl("Bahnen1") + Anzahl("ScoRegel1"), 0);
  for (const char *field : {"Start1", "Ziel1", "Zeit1"})
    EXPECT_EQ(Wert("Teiln", 1, field), KeineZeit) << field;
  EXPECT_FALSE(Wert("Teiln", 1, "StartNr").isNull());
  EXPECT_TRUE(Wert("Kat", 1, "BahnNr1").isNull() && Wert("Kat", 1, "ScoRegel1").isNull());
}

TEST_F(CopyTest, ClubsBringTheirAddressesAndLeaveThoseOfTheRunners)
{
  const int shared = Wert("Club", 1, "AdressIdNr1").toInt(), before = Anzahl("Adress");
  TTable source(Path("Zweiter"), "Adress");
  source.Open(); // the first is that of the first club
  const QVariant ofClub = source.Value("Name");
  source.Close();
  Aendern("Teiln", 1, {{"AdressIdNr", shared}});
  Aendern("Adress", shared, {{"Name", "Privat"}});
  Aendern("Teiln", 2, {{"ClubNr", 99}});
  Script.Expect("existiert bereits", mrYes).Expect("Fertig!").Expect("verloren gingen: 99");
  Run("TTolvaWKKopierenForm", {{"cb_Alles", false}, {"cb_Club", true}}, [](QWidget &dialog) {
    EXPECT_FALSE(Control<QAbstractButton>(dialog, "cb_WKCfg")->isChecked()); // the event has entries
  });
  EXPECT_FALSE(WKDaten->IsRogaineWK());
  EXPECT_EQ(Wert("Adress", Wert("Teiln", 1, "AdressIdNr").toInt(), "Name"), "Privat");
  EXPECT_EQ(Wert("Adress", Wert("Club", 1, "AdressIdNr1").toInt(), "Name"), ofClub);
  EXPECT_EQ(Anzahl("Adress"), before + 1);
}

TEST_F(CopyTest, AFailureHalfwayChangesNothing)
{
  RebuildTable(Path("Zweiter"), {"Teiln", {{"IdNr", TFieldType::Int32}}, {}});
  Script.Expect("existiert bereits", mrYes).Expect("").Expect("Abgebrochen mit Fehler");
  Run("TTolvaWKKopierenForm", {{"cb_Alles", false}, {"cb_Teiln", true}});
  WKDaten->ReadWKCfg();
  EXPECT_EQ(std::tuple(WKDaten->IsRogaineWK(), Anzahl("Kat"), Anzahl("Teiln")), std::tuple(false, 6, 60));
}
