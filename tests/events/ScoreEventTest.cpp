// A whole score event on two computers, from the first entry to the published result: how the parts are used together.

#include "events/AusgabeTexte.h"
#include "events/ErgebnisListe.h"
#include "kit/PdfKit.h"
#include "kit/WKTest.h"
#include "platform/tables/Folder.h"
#include "reports/output/VNReportHTML.h"
#include "reports/output/VNReportPrintPDF.h"

namespace {

const QDate Datum(2026, 5, 2);
constexpr int Nullzeit = 11 * ZeitStunde, Abstand = 5 * ZeitMinute, EmitZiel = 90;

// What happened: each runner punched a control every five minutes. Cards are emit (1) or SportIdent of a generation.
const struct TLauf {
  QString Klasse, Name, Verein;
  int Karte, ChipNr;
  QString Start, Posten, Ziel;
} Laeufe[] = {
    {"Herren", "Otto Moser", "Berg", 5, 412345, "11:30:00", "31 32 33 34 35 36", "12:28:20"},
    {"Herren", "Max Huber", "Tal", 9, 1400199, "11:32:00", "31 32 33 34 35 36", "12:34:10"}, // 3 minutes late: -6
    {"Herren", "Ivo Dvořák", "Tal", 1, 310077, "11:34:00", "31 33 35 36", "12:30:00"},
    {"Herren", "Jan Gruber", "Berg", 8, 2000104, "11:36:00", "31", "12:00:00"},          // gave up
    {"Damen", "Ida Novak", "Tal", 8, 2000105, "11:31:00", "33 34", "12:16:00"},          // just in time
    {"Damen", "Anna Berger", "Berg", 8, 2000106, "11:33:00", "31 32 33 34", "12:12:30"}, // 5 minutes left: +5
    {"Damen", "Eva Leitner", "Tal", 5, 412346, "11:35:00", "34 33 32 31", "12:14:30"},
    {"Paare", "Leo Maier", "Berg", 8, 2000108, "11:40:00", "31 32 36", "12:30:00"},
    {"Paare", "Lea Maier", "Berg", 1, 310078, "11:40:00", "31 32 36", "12:30:40"}, // the last one counts
    {"Paare", "Ben Wolf", "Tal", 8, 2000110, "11:42:00", "31 36 35", "12:35:00"},  // his partner was not at 35
    {"Paare", "Kim Wolf", "Tal", 8, 2000111, "11:42:00", "31 36", "12:34:50"},
    {"", "", "", 8, 7654321, "11:42:00", "31 32", "12:36:00"}, // nobody's card
};

// The result by hand. The controls are worth 10, 10, 20, 20, 30 and 50 points. Herren and Paare have an hour, Damen 45
// minutes; each minute begun after that costs 2 points, and Damen get one for each full minute left.
const QStringList Ergebnis = {
    "Herren",
    "1 Otto Moser OLV Berg 58:20 140",
    "2 Max Huber SC Tal 1:02:10 134",
    "3 Ivo Dvořák SC Tal 56:00 110",
    "Jan Gruber OLV Berg 24:00 Aufg",
    "Damen",
    "1 Anna Berger OLV Berg 39:30 65",
    "1 Eva Leitner SC Tal 39:30 65",
    "3 Ida Novak SC Tal 45:00 40",
    "Paare",
    "1 Leo Maier / Lea Maier OLV Berg 50:40 70",
    "2 Ben Wolf / Kim Wolf SC Tal 53:00 60",
};

int Uhrzeit(const QString &text)
{
  return TWKZeit(QTime::fromString(text, "h:mm:ss"), SSMMSS, 0).Wert;
}

// --- the cards, as stations deliver them

TSIControlCard SIKarte(const TLauf &lauf)
{
  const bool isCard5 = lauf.Karte == 5; // its clock has twelve hours and no days
  const int uhr = isCard5 ? ZeitTag / 2 : ZeitTag, tag = isCard5 ? -1 : Datum.dayOfWeek();
  const QStringList codes = lauf.Posten.split(' ');
  TSIControlCard karte;
  karte.SCVersion = lauf.Karte;
  karte.SNrKarte = lauf.ChipNr;
  karte.PostenZeiger = int(codes.size()) + isCard5;
  for (int i = 1; i <= codes.size(); ++i)
    karte.Posten[i] = {codes[i - 1].toInt(), tag, (Uhrzeit(lauf.Start) + i * Abstand) % uhr};
  karte.ZielStempel = {2, tag, Uhrzeit(lauf.Ziel) % uhr};
  return karte;
}

TEmitControlCard EmitKarte(const TLauf &lauf)
{
  const int ziel = Uhrzeit(lauf.Ziel) - Uhrzeit(lauf.Start); // its clock runs from the start
  TEmitControlCard karte;
  karte.ChipNr = lauf.ChipNr;
  karte.TimeStamp = QDateTime(Datum, QTime::fromString(lauf.Ziel, "h:mm:ss").addSecs(120));
  int i = 1;
  for (const QString &code : lauf.Posten.split(' ')) {
    karte.Posten[i + 1] = {code.toInt(), -1, i * Abstand};
    ++i;
  }
  karte.Posten[++i] = {EmitZiel, -1, ziel};
  karte.Posten[++i] = {EmitLastCode, -1, ziel + 2 * ZeitMinute};
  return karte;
}

// --- the finish

void LiesKarte(const TLauf &lauf)
{
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  TScoreAuswertung auswertung(1);
  if (lauf.Karte == EmitChip)
    auswertung.Satz.ReadFromECard(EmitKarte(lauf));
  else
    auswertung.Satz.ReadFromSIKarte(SIKarte(lauf));
  const int chipNr = auswertung.Satz.ChipNr;
  if (!teiln.Locate("ChipNr1", chipNr) && !teiln.Locate("ChipNrBck1", chipNr)) {
    WKDaten->CreateReserveTeiln(teiln, 1);
    teiln.Edit();
    teiln.Set("ChipNr1", chipNr);
    teiln.Post();
  }
  auswertung.StoreSatz(teiln);
}

// Two computers share the work: each reads every second card.
void LiesKarten(int first)
{
  for (int i = first; i < int(std::size(Laeufe)); i += 2)
    LiesKarte(Laeufe[i]);
}

// --- the result

// The lines from the first class on, without captions.
QStringList Tabelle(const QString &text)
{
  QStringList lines;
  for (const QString &line : text.split('\n'))
    if (const QString words = line.simplified(); !words.isEmpty() && !words.startsWith("Platz"))
      lines += words;
  return lines.mid(qMax(0, lines.indexOf(Ergebnis.first())));
}

QString ReportText()
{
  TVNReportWriter writer;
  TErgebnisListe().WriteReport(writer);
  QStringList lines;
  for (const TReportZeile &line : std::as_const(writer.ZeilenListe))
    lines += line.Zeilentext.join(' ');
  return lines.join('\n');
}

const TProcessStep ZweiterComputer("Zweiter Computer", [](const QStringList &arguments) {
  SetUserFoldersRoot(arguments[1]);
  const TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  LiesKarten(1);
  puts("read");
  fflush(stdout);
  getchar(); // until all have finished
  puts(qPrintable(ReportText()));
  WKDaten.reset();
  return 0;
});

class ScoreEventTest : public TWKTest
{
protected:
  void Eingeben()
  {
    WKDaten->EtappeNzDatum[1] = Datum;
    WKDaten->EtappeNullZeit[1] = Nullzeit;
    WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = EmitZiel;
    WKDaten->MAxTeamStempelDiff = 2 * ZeitMinute;
    WKDaten->WriteWKCfg();
    Posten(1, {{31, 10}, {32, 10}, {33, 20}, {34, 20}, {35, 30}, {36, 50}});
    const int lang = Bahn("Lang", {31, 32, 33, 34, 35, 36}), kurz = Bahn("Kurz", {31, 32, 33, 34});
    const int streng = Neu("ScoRegel1", {{"Name", "2 je Minute"}, {"Strafe1", 2}}),
              bonus = Neu("ScoRegel1", {{"Name", "Mit Bonus"}, {"Strafe1", 2}, {"Gut1", 1}});
    const QHash<QString, int> klassen = {
        {"Herren", Kat("Herren", {{"BahnNr1", lang}, {"ScoRegel1", streng}, {"ZeitLimit1", Zeit("1:00:00")}})},
        {"Damen", Kat("Damen", {{"BahnNr1", kurz}, {"ScoRegel1", bonus}, {"ZeitLimit1", Zeit("45:00")}})},
        {"Paare", Kat("Paare", {{"BahnNr1", lang}, {"ScoRegel1", streng}, {"ZeitLimit1", Zeit("1:00:00")}})}};
    const QHash<QString, int> clubs = {{"Berg", Club("Berg", "OLV")}, {"Tal", Club("Tal", "SC")}};
    QHash<QString, int> teiln;
    for (const TLauf &lauf : Laeufe)
      if (!lauf.Name.isEmpty())
        teiln[lauf.Name] = Teiln(lauf.Name, klassen[lauf.Klasse], clubs[lauf.Verein],
                                 {{"ChipNr1", lauf.ChipNr}, {"Start1", Uhrzeit(lauf.Start) - Nullzeit}});
    Team("Füchse", klassen["Paare"], {teiln["Leo Maier"], teiln["Lea Maier"]});
    Team("Dachse", klassen["Paare"], {teiln["Ben Wolf"], teiln["Kim Wolf"]});
    // His own card stays dark, so he runs with a rented one.
    Aendern("Teiln", teiln["Max Huber"], {{"ChipNr1", 2000102}, {"ChipNrBck1", 1400199}, {"MietChip", true}});
    Aendern("Teiln", teiln["Jan Gruber"], {{"NCKen1", 2}});
  }
};

TEST_F(ScoreEventTest, FromTheFirstEntryToThePublishedResult)
{
  Eingeben();
  const auto other = TProcessStep::Start("Zweiter Computer", {EventFolder(), Folder("Zweiter")});
  LiesKarten(0);
  ASSERT_TRUE(other->waitForReadyRead());
  ASSERT_EQ(other->readLine(), "read\n");
  EXPECT_EQ(Tabelle(ReportText()), Ergebnis);
  EXPECT_EQ(Anzahl("Chip1"), std::size(Laeufe)); // nobody's card is kept, too

  TErgebnisListe liste;
  TVNReportWriter writer;
  liste.WriteReport(writer);
  const QString name = JoinPath(Folder(), "Ergebnis");
  writer.PdfFileNAme = name + ".pdf";
  writer.HTMLFileNAme = name + ".html";
  EXPECT_TRUE(TVNReportPrintPDF(writer, WKDaten->Bez, {}, {}, false).Print());
  EXPECT_TRUE(TVNReportHTML(writer, WKDaten->Bez, {}, {}, false).Print());
  WriteTextFile(name + ".csv", liste.CSV(), TEncoding::Utf8Bom);
  WriteFileAtomic(name + ".xml", EncodeXML(liste.XML(), true));
  EXPECT_EQ(Tabelle(PdfPages(name + ".pdf").join('\n')), Ergebnis);
  EXPECT_EQ(Tabelle(HTMLText(name + ".html")), Ergebnis);
  EXPECT_EQ(Tabelle(CSVText(name + ".csv")), Ergebnis);
  EXPECT_EQ(Tabelle(XMLText(name + ".xml")), Ergebnis);
  for (const QString extension : {".pdf", ".html", ".csv", ".xml"})
    KeepFile(name + extension);

  other->write("\n");
  ASSERT_TRUE(other->waitForFinished());
  EXPECT_EQ(Tabelle(QString::fromUtf8(other->readAll())), Ergebnis);

  CopyDataFolder(EventFolder(), Folder("Kopie"));
  WKDaten = OpenWKDaten<TTolvaWKDaten>(Folder("Kopie"));
  EXPECT_EQ(Tabelle(ReportText()), Ergebnis);
}

} // namespace
