#include "chipreading/LesenKit.h"
#include "chipreading/windows/TolvaZielBackupCSForm.h"

#include <unistd.h>

namespace {
int Flushes = 0;
}

// In place of the system's, for the tables: each one can take 15 ms.
extern "C" int fdatasync(int file)
{
  ++Flushes;
  return fsync(file);
}

namespace {

class NachlesenTest : public TLesenTest
{
protected:
  static TKarte Gelesen(const QString &line, QDate tag)
  {
    TKarte karte = SIKarte(line);
    karte.LeseZeit = QDateTime(tag, QTime(11, 5));
    return karte;
  }
};

TEST_F(NachlesenTest, TheEmergencyLogGivesTheCardsOfThisEventAndCanBeEmptied)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, 8000002);
  QString voll = "8000001 start@10:00:00 finish@11:00:00"; // takes two records
  for (int i = 0; i < 100; ++i)
    voll += QString(" %1@10:%2:00").arg(130 - i).arg(10 + i / 3);
  {
    TKartenLeser leser(1);
    leser.InNotfallLog(Gelesen(Lauf(8000002, {31}), QDate(2026, 4, 25)));
    leser.InNotfallLog(Gelesen(voll, QDate(2026, 5, 2)));
    leser.InNotfallLog(Gelesen(Lauf(8000099, {31}), QDate(2026, 5, 2)));
  }
  const auto form = OpenWindow<TTolvaZielLogDateienForm>({}, {1200, 680});
  TakePicture(*form, "LogDateien");
  EXPECT_EQ(Nachlesen(form), "1 0 1");
  TakePicture(*form, "LogDateienGelesen");
  EXPECT_EQ(Punkte(anna), 21);
  EXPECT_EQ(Punkte(otto), -1);
  EXPECT_EQ(Wert("Chip1", anna, "ChipLesezeit"), QDateTime(QDate(2026, 5, 2), QTime(11, 5)));
  const QString vorher = Stand();
  EXPECT_EQ(Nachlesen(form), "0 1 1");
  EXPECT_EQ(Stand(), vorher);

  Script.Expect("wirklich die Log-Datei loeschen", mrYes);
  Click(form->Log.btn_ClearLogDatei);
  Script.Expect("Keine Chips ausgewaehlt");
  Click(form->btn_Start);
}

TEST_F(NachlesenTest, ManyCardsWaitForTheDiskTogether)
{
  constexpr int Count = 300, MostFlushes = 100;
  {
    TKartenLeser leser(1);
    for (int nr = 1; nr <= Count; ++nr) {
      Laeufer("Anna Berger", nr, 8000000 + nr);
      leser.InNotfallLog(Gelesen(Lauf(8000000 + nr, {31}), QDate(2026, 5, 2)));
    }
  }
  const auto form = OpenWindow<TTolvaZielLogDateienForm>();
  Flushes = 0;
  EXPECT_EQ(Nachlesen(form), "300 0 0");
  EXPECT_LT(Flushes, MostFlushes);
  EXPECT_GT(Flushes, 0);
  EXPECT_EQ(Anzahl("Chip1"), Count);
}

TEST_F(NachlesenTest, ADamagedLogGoesOnWithWhatCanBeRead)
{
  int nr = 0;
  const auto lies = [&] {
    ++nr;
    Laeufer("Anna Berger", nr, 8000000 + nr);
    return TKartenLeser(1).Lesen(Gelesen(Lauf(8000000 + nr, {31}), QDate(2026, 5, 2))).Bemerkung();
  };
  const QString logs = WKDaten->GetAktLogVerz();
  const auto damage = [&](qint64 pages) {
    CloseDataFolder(logs);
    QFile file(JoinPath(logs, "ChipLog1.DAT"));
    ASSERT_TRUE(file.open(QFile::ReadWrite) && file.seek(pages > 0 ? file.size() - 4096 * pages : 0));
    file.write(QByteArray(pages > 0 ? 4096 : file.size(), 'z'));
  };
  while (nr < 60)
    lies();
  damage(2); // the last cards but a few
  EXPECT_EQ(lies(), "");
  const auto form = OpenWindow<TTolvaZielLogDateienForm>();
  EXPECT_GT(Nachlesen(form).section(' ', 1, 1).toInt(), 30);
  CloseWindow(form);
  damage(0);
  EXPECT_EQ(lies(), "");
}

TEST_F(NachlesenTest, AChosenFileOfAnOlderLayoutStaysAsItIsAndAnyOtherIsRefused)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001);
  const QString stick = Folder("Stick"), file = JoinPath(stick, "ChipLog1.DAT");
  {
    TTable log;
    WKDaten->CheckChipLogDB(1, log);
    OpenDBTable(log);
    WriteKartenLog(log, SIKarte(Lauf(8000001, {33})), 1);
    CopyTable(log.Folder(), log.TableName(), stick, "ChipLog1");
    TTableDef alt{"ChipLog1", log.Def().Fields, {{"", "RecordIdNr", true}}};
    alt.Fields.removeIf([](const TFieldDef &field) { return field.Name == "TbNr"; });
    RebuildTable(stick, alt);
  }
  WKDaten->CreateDB(stick, "PunchLog1");
  WriteFileAtomic(JoinPath(stick, "Foto.DAT"), QByteArray(5000, 'x'));

  const auto form = OpenWindow<TTolvaZielLogDateienForm>();
  for (const char *other : {"PunchLog1.DAT", "Foto.DAT"}) {
    Script.Expect("keine passende Log-Datei");
    EXPECT_THROW(form->Log.OpenDatei(JoinPath(stick, other)), TAbort);
  }
  form->Log.OpenDatei(file);
  EXPECT_FALSE(form->Log.btn_ClearLogDatei->isEnabled());
  EXPECT_EQ(Nachlesen(form), "1 0 0");
  EXPECT_EQ(Punkte(anna), 3);
  const TFields fields = ReadTableDef(stick, "ChipLog1").Fields;
  EXPECT_EQ(std::ranges::count(fields, "TbNr", &TFieldDef::Name), 0);
}

TEST_F(NachlesenTest, TheMemoryOfAStationKeepsTheTimesOfReading)
{
  WKDaten->ChipSystem = 0;
  WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = 248;
  WKDaten->WriteWKCfg();
  AppCfg->emitLeseGeraet = 1;
  const int anna = Laeufer("Anna Berger", 1, 204711);
  TSimStation station(TSimStation::EmitMTR);
  for (const QString &karte : {"2026-04-25 " + Lauf(204711, {36}).mid(7), Lauf(204711, {31, 32}).mid(7)})
    station.Insert("204711 " + karte);
  station.OnRequest = [&](const QByteArray &request) {
    const QByteArray numbers = SimLowFirst(4'000'000'002, 4) + SimLowFirst(4'000'000'001, 4);
    if (request == "/ST")
      station.Send(
          SimMTRMessage('S', QDateTime::currentDateTime().addSecs(180), ('\0' + numbers).leftJustified(41, 0)));
    return request == "/ST";
  };
  const auto form = OpenWindow<TTolvaZielBackupCSForm>({}, {1200, 680});
  Script.Expect("Die Uhr geht anders");
  Click(form->btn_StationAuslesen);
  EXPECT_EQ(form->spAuswahl->fld_Anz->text(), "1/2");
  EXPECT_EQ(Nachlesen(form), "1 0 0");
  TakePicture(*form, "BackupCS");
  EXPECT_EQ(Punkte(anna), 3);
  EXPECT_EQ(Wert("Teiln", anna, "Ziel1"), Zeit("1:00:00"));
}

TEST_F(NachlesenTest, TheMemoryOfASportIdentStationBringsOnlyWhatTheEventLacks)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001), uwe = Laeufer("Uwe Fuenf", 2, 12345);
  TSimStation station;
  const auto finish = OpenWindow<TTolvaZielChipsLesenForm>();
  for (const QString &karte : {Lauf(8000001, {31, 32}), Lauf(12345, {34})})
    ASSERT_TRUE(station.Read(karte));
  finish->Station.Stop();
  {
    TZuordnung zuordnung(1);
    zuordnung.Loeschen(uwe);
    zuordnung.Commit();
  }
  const auto form = OpenWindow<TTolvaZielBackupCSForm>();
  Click(form->btn_StationAuslesen);
  EXPECT_EQ(Nachlesen(form), "1 1 0");
  EXPECT_EQ(Punkte(anna), 3);
  EXPECT_EQ(Punkte(uwe), 4);
}

TEST_F(NachlesenTest, TheMemoryOfASportIdentStationGivesNobodyHisRunOfLastWeek)
{
  const QDateTime beginn = QDateTime::currentDateTime().addSecs(-2 * 3600);
  WKDaten->EtappeNzDatum[1] = beginn.date();
  WKDaten->EtappeNullZeit[1] = beginn.time().msecsSinceStartOfDay() / 10;
  WKDaten->WriteWKCfg();
  const int anna = Laeufer("Anna Berger", 1, 8000001), uwe = Laeufer("Uwe Fuenf", 2, 8000002),
            unterwegs = Laeufer("Ida Novak", 3, 8000003);
  TSimStation station;
  const auto lies = [&](int chipNr, int code, int minute, int tage) {
    QString karte = QString::number(chipNr);
    const QString posten = QString::number(code);
    for (const auto &[wo, nach] : {std::pair(QString("start"), 0), {posten, 5}, {posten, 30}, {QString("finish"), 31}})
      karte += beginn.addDays(tage).addSecs(60 * (minute + nach)).toString(" yyyy-MM-dd '%1'@H:mm:ss").arg(wo);
    station.Unit.Memory += TSimCard(karte).SIImage();
  };
  lies(8000003, 31, 10, -7);
  lies(8000002, 31, 12, -7);
  lies(8000001, 31, 13, -7);
  lies(8000099, 31, 14, -7); // the last one then, or the first one now
  lies(8000001, 32, 14, 0);
  lies(8000002, 31, 12, -7); // tried out before he started
  lies(8000002, 33, 50, 0);
  const auto form = OpenWindow<TTolvaZielBackupCSForm>({}, {1200, 680});
  Script.Expect("nicht von diesem Wettkampf"); // some may be, where others tried out their cards
  Click(form->btn_StationAuslesen);
  TakePicture(*form, "FruehereWochen");
  EXPECT_EQ(form->spAuswahl->fld_Anz->text(), "3/7");
  EXPECT_EQ(Nachlesen(form), "2 0 1");
  EXPECT_EQ(Punkte(anna), 2);
  EXPECT_EQ(Punkte(uwe), 3);
  EXPECT_EQ(Punkte(unterwegs), -1);
}

TEST_F(NachlesenTest, OnlyARunThatCannotBeOfTodayIsDatedBack)
{
  const auto alte = [](const QStringList &speicher) {
    QList<TKarte> karten;
    for (const QString &lauf : speicher) // the last digit of the card, day, start, first control, last control, finish
      karten += Gelesen(QString("800000%1 %2 start@%3 31@%4 32@%5 finish@%6")
                            .arg(lauf.section(' ', 0, 0), lauf.section(' ', 1, 1), lauf.section(' ', 2, 2),
                                 lauf.section(' ', 3, 3), lauf.section(' ', 4, 4), lauf.section(' ', 5, 5)),
                        QDate(2026, 5, 2));
    const bool hatAlte = DatiereAlteLaeufe(karten, 1);
    QString nummern;
    for (int nr = 1; const TKarte &karte : std::as_const(karten)) {
      if (karte.LeseZeit.date() < QDate(2026, 5, 2))
        nummern += QString::number(nr);
      ++nr;
    }
    EXPECT_EQ(hatAlte, !nummern.isEmpty());
    return nummern;
  };
  const QString heute = "2026-05-02 ", woche = "2026-04-25 ", gestern = "2026-05-01 ";
  const QString anna = "1 " + heute + "10:00:00 10:05:00 10:40:00 10:41:00";
  const QString uwe = "2 " + heute + "10:02:00 10:06:00 10:50:00 10:51:00";
  EXPECT_EQ(alte({anna, uwe, anna}), "");
  EXPECT_EQ(alte({anna, uwe, "1 " + heute + "10:55:00 10:58:00 11:20:00 11:21:00"}), "") << "twice on one day";
  EXPECT_EQ(alte({anna, uwe, "3 " + woche + "10:30:00 10:35:00 11:40:00 11:41:00",
                  "3 " + heute + "10:56:00 10:59:00 11:30:00 11:31:00"}),
            "3")
      << "tried out before the start: those before it are of today";
  EXPECT_EQ(alte({"1 " + gestern + "10:30:00 10:35:00 11:40:00 11:41:00", anna, uwe}), "") << "another event";
  EXPECT_EQ(alte({anna, uwe, "1 2026-05-03 09:30:00 09:35:00 10:10:00 10:11:00"}), "") << "the second day";
  EXPECT_EQ(
      alte({"4 " + woche + "10:00:00 10:05:00 10:20:00 10:21:00", "1 " + woche + "10:10:00 10:15:00 10:45:00 10:46:00",
            "2 " + woche + "10:10:00 10:15:00 10:46:00 10:47:00", anna, uwe}),
      "123")
      << "who did not come again";
  EXPECT_EQ(alte({anna, uwe, "1 " + heute + "09:30:00 10:58:00 11:20:00 11:21:00"}), "")
      << "the start has a wrong clock";
}

TEST_F(NachlesenTest, TheLogOfAnotherStageIsReadOnlyAfterAQuestion)
{
  WKDaten->IstEtappenAnz = 2;
  WKDaten->WriteWKCfg();
  const int anna = Laeufer("Anna Berger", 1, 8000001);
  TKartenLeser(2).InNotfallLog(SIKarte(Lauf(8000001, {33})));
  const auto form = OpenWindow<TTolvaZielLogDateienForm>();
  form->Log.OpenDatei(JoinPath(WKDaten->GetLogsFolder(), "ChipLog2_EM.DAT"));
  Script.Expect("einer anderen Etappe", mrNo);
  Click(form->btn_Start);
  EXPECT_EQ(Punkte(anna), -1);
  Script.Expect("einer anderen Etappe", mrYes);
  EXPECT_EQ(Nachlesen(form), "1 0 0");
}

} // namespace
