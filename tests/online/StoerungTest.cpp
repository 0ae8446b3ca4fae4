// Whatever goes wrong on the way to a service and back: the user is told what it was, and has all that he had before.

#include "eventdb/archive/ArchivDaten.h"
#include "online/WebTest.h"
#include "platform/tables/Folder.h"

namespace {

// Fixture with an event, an archive and services that are assigned. Bestand takes a picture of the
// stored data as text, so that two states can be compared after a failed request.
class StoerungTest : public TWebTest
{
protected:
  void SetUp() override
  {
    TWebTest::SetUp();
    AppCfg->LAstArchivVerz = Folder("Archive/Verband") + "/";
    TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
    AssignToAll();
    Start<TZRMainForm>(); // the menu knows the archive now
  }

  // Of event, archive and settings, each table and file by its name.
  QMap<QString, QString> Bestand() const
  {
    QMap<QString, QString> bestand;
    for (const QString &ordner : {EventFolder(), AppCfg->LAstArchivVerz})
      for (const QString &name : TableNames(ordner)) {
        // The reference creates the entry even if the table has no rows, so an empty table that
        // disappears is noticed by its missing key.
        QString &text = bestand[ordner + name];
        TTable table(ordner, name);
        table.Open();
        for (table.First(); !table.Eof(); table.Next())
          for (int feld = 0; feld < table.FieldCount(); ++feld)
            text += table.Str(feld) + '|';
      }
    // Log files are left out, since they may grow with a request without any data being changed.
    for (QDirIterator datei(AppCfg->AppSettingsVerz, QDir::Files, QDirIterator::Subdirectories); datei.hasNext();)
      if (const QString name = datei.next(); !name.contains("/Logs/")) {
        QStringList zeilen = ReadLines(name);
        zeilen.sort(); // a window that is closed writes its sections in another order
        bestand[name] = zeilen.join('|');
      }
    return bestand;
  }
};

// One download and one upload of each service. A server gets a key only when it has proved its name.
TEST_F(StoerungTest, AnyTroubleIsNamedAndLeavesEverythingAsItWas)
{
  const struct {
    const char *Befehl, *Dialog, *Knopf;
  } downloads[] = {{"miEventorDownloadKat", "OLEventorDownloadKatForm", "btn_OK"},
                   {"miOrisDownloadArchivClub", "OLOrisDownloadArchivClubsForm", "btn_OK"},
                   {"miolEventsDownloadMld", "ZRolEventsDownloadMldForm", "btn_OK"},
                   {"miSICenterCfg", "OLSICenterCfgForm", "btn_WKSuchen"},
                   {"miOResultsCfg", "OLOresultsCfgForm", "btn_TokenSuchen"}};
  const std::pair<const char *, QByteArray> uploads[] = {
      {"miEventorUploadStl", "status 400 No class Ö21., Mend it'"},
      {"miolEventsUploadErg", "status 422 {\"error\":\"No class Ö21\"}"},
      {"miSICenterUploadErg", "status 422 No class Ö21"},
      {"miOResultsUploadStl", "status 400 No class Ö21"}};
  constexpr char keineVerbindung[] = "konnte nicht hergestellt werden", fertig[] = "Alles ist hochgeladen";
  // An empty Download means that the dialogs are only opened. Where the status arrives but the
  // body is broken or unreadable, a download fails while an upload counts as done. "gone" has to
  // stay last, because the server is stopped for it and not started again.
  const struct {
    QByteArray Was;
    QStringList Download, Upload; // all that the message tells
  } stoerungen[] = {{"", {}, {fertig}},
                    {"status 500 full", {"500", "Interner Server-Fehler"}, {"500", "Interner Server-Fehler"}},
                    {"silent", {keineVerbindung, "Timeout"}, {keineVerbindung, "Timeout"}},
                    {"cut", {keineVerbindung, "remaining"}, {keineVerbindung, "remaining"}},
                    {"half", {"Die Antwort des Dienstes ist"}, {fertig}}, // the status came
                    {"status 200 <html>Back at noon</html>", {"Die Antwort des Dienstes ist nicht lesbar"}, {fertig}},
                    {"certificate " + OtherName.toUtf8(), {keineVerbindung, "name"}, {keineVerbindung, "name"}},
                    {"certificate " + Stranger.toUtf8(), {keineVerbindung, "signed"}, {keineVerbindung, "signed"}},
                    {"gone", {keineVerbindung, "connect"}, {keineVerbindung, "connect"}}};

  const auto pruefe = [this](const QStringList &meldung, const std::function<void()> &anfrage) {
    // The number of messages so far is the index of the next one, so the parts are looked for in
    // the first message that this request brings. If none comes, value() gives an empty text and
    // the check fails.
    const qsizetype vorher = Script.Shown().size();
    Script.Expect(meldung[0]);
    anfrage();
    EXPECT_EQ(Script.Failures(), QStringList());
    for (const QString &teil : meldung)
      EXPECT_TRUE(Script.Shown().value(vorher).contains(teil)) << teil << " in: " << Script.Shown().value(vorher);
  };
  QMap<QString, QString> bestand;
  for (const auto &[was, beimDownload, beimUpload] : stoerungen) {
    HttpTimeoutMs = was == "silent" ? 500 : 10'000;
    if (was == "gone")
      StopServer();
    const auto stoere = [&, was = was] {
      if (was != "gone" && !was.isEmpty())
        Trouble(was);
    };
    const QString anfragen = ServerFile("calls");
    for (const auto &[befehl, dialog, knopf] : downloads) {
      SCOPED_TRACE(befehl + (" " + was).toStdString());
      // The first round causes no trouble here: a download would change the data, while opening
      // the dialog lets it store its settings before the picture is taken.
      if (beimDownload.isEmpty()) { // only opened
        OnDialog(dialog, [](QWidget &) {});
        Run(befehl);
        continue;
      }
      // A trouble is used up by one request, so it is set anew before each download and upload.
      stoere();
      pruefe(beimDownload, [&, knopf = knopf] {
        OnDialog(dialog, [knopf](QWidget &form) { Press(form, knopf); });
        Run(befehl);
      });
      EXPECT_TRUE(Forms().isEmpty()) << "nothing is imported";
    }
    for (const auto &[befehl, ablehnung] : uploads) {
      SCOPED_TRACE(befehl + (" " + was).toStdString());
      Run(befehl);
      const QPointer list = qobject_cast<TBaseReportForm *>(Forms().value(0));
      ASSERT_TRUE(list);
      // In the first round each service refuses the list once with its own answer, as plain text
      // or as JSON. The reason must reach the user with its umlaut; for SICenter only the status
      // is checked. The same window then uploads again, this time with success.
      if (was.isEmpty()) {
        Trouble(ablehnung);
        pruefe({QString(befehl).contains("SICenter") ? "422" : "No class Ö21"}, [&] { Click(list->miExport); });
      }
      stoere();
      pruefe(beimUpload, [&] { Click(list->miExport); });
      EXPECT_TRUE(CloseWindow(list));
    }
    // The name of the server is checked before the request is sent, so its list of calls must not
    // have grown in this round.
    if (was.startsWith("certificate"))
      EXPECT_EQ(ServerFile("calls"), anfragen) << "a stranger gets nothing";
    if (bestand.isEmpty())
      bestand = Bestand(); // each window has kept its size by now
    const auto nachher = Bestand();
    // Compared first, because the loop below goes through the later names only and would not
    // notice a table or file that has vanished.
    EXPECT_EQ(bestand.keys(), nachher.keys());
    for (const QString &teil : nachher.keys())
      EXPECT_EQ(bestand[teil], nachher[teil]) << teil << " after " << was.toStdString();
  }
}

TEST_F(StoerungTest, AComputerWithoutTheKeySaysSoAndSendsNothing)
{
  // Eventor has a password for each installation in AppCfg, so this one is cleared apart from what
  // Assign gets below.
  AppCfg->EvPassword[eviSWE].clear();
  for (const auto &[dienst, befehl] :
       {std::pair(TDienst::Eventor, "miEventorUploadStl"), std::pair(TDienst::OlEvents, "miolEventsUploadStl"),
        std::pair(TDienst::SICenter, "miSICenterUploadErg"), std::pair(TDienst::OResults, "miOResultsUploadStl")}) {
    SCOPED_TRACE(befehl);
    Assign(dienst, {}, "");
    Run(befehl);
    const QPointer list = qobject_cast<TBaseReportForm *>(Forms().value(0));
    // The message has to name the service that lacks its key, in the language of the user.
    Script.Expect("fehlen die Zugangsdaten für " + MLTranslate(GetWebDienst(dienst).Name));
    Click(list->miExport);
    EXPECT_TRUE(CloseWindow(list));
  }
  // Checked after all four services: not even a first request may have reached the server.
  EXPECT_EQ(ServerFile("calls"), "");
}

} // namespace
