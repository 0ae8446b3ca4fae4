// The classes by which the scoring is tested, in every list and export.

#include "kit/VonHandTest.h"
#include "Abgleich.h"

#include <QRegularExpression>

namespace {

class VonHandTest : public TVonHandTest
{
protected:
  TSoll SollOf(const TVonHand &entry)
  {
    // Takes apart a result such as "100-4=96 2": 100 points, -4 as penalty, 96 as result and 2 as
    // place. A "-" in either half leaves its groups empty, so the numbers become 0 and the place
    // an empty text.
    const auto parts = QRegularExpression(R"(^(?:-|(\d+)([-+]\d+)=(\d+)) (?:-|(\d+))$)").match(entry.Ergebnis);
    EXPECT_TRUE(parts.hasMatch()) << entry.Ergebnis;
    const auto stored = [&](const char *field) { return Wert("Teiln", entry.IdNr, field); };
    const bool isImpossible = entry.Zeit <= 0; // finished before the start
    // Whatever is stored, a time of zero or less has the status of an exceeded time.
    const int ncKen = isImpossible ? ncZeitUeberschritten : stored("NCKen1").toInt();
    return {.Vorname = stored("Vorname").toString(),
            .Platz = stored("AKKen1").toBool() ? "AK_notclass" : parts.captured(4),
            .Status = ncKen == ncOK ? QString() : TWKZeit(KeineZeit, ncKen).RptNCText(),
            .Ergebnis = parts.captured(3).toInt(),
            .Punkte = parts.captured(1).toInt(),
            .Strafe = parts.captured(2).toInt(),
            .Zeit = TWKZeit(isImpossible ? KeineZeit : entry.Zeit, SSMMSS).RptText()};
  }
};

TEST_F(VonHandTest, EveryListAndExportTellsWhatWasWorkedOut)
{
  QMap<int, TSoll> soll;
  QList<int> sieger;
  for (const TVonHand &entry : EinzelKlasse() + TeamKlasse()) {
    if (entry.Zeit != KeineZeit) // else he is still out
      soll[entry.IdNr] = SollOf(entry);
    // The blank before the 1 keeps places such as 11 or 21 out.
    if (entry.Ergebnis.endsWith(" 1"))
      sieger += entry.IdNr;
  }
  // The lists differ in their order, so ids are compared sorted; the keys of the QMap are in that
  // order already.
  std::ranges::sort(sieger);
  const std::pair<QString, QList<int>> lists[] = {
      {"Kategorien", {5500001, 5500002, 5500003, 5500004}},
      {"Bahnen", {5500011, 5500012, 5500013, 5500014}},
      {"KatSieger", {5500006}},
      {"BahnenSieger", {5500016}},
      {"Clubs", {5500021, 5500022, 5500023}},
      {"Nationen", {5500024, 5500025, 5500027, 5500028}},
      {"ClubsPresse", {5500026}},
      {"Teilnehmer", {5500031, 5500032}},
  };
  // The kind of event must not change the results: both rounds use the same soll.
  for (const int wkArt : {0, 1}) {
    WKDaten->WKArt = wkArt;
    WKDaten->WriteWKCfg();
    for (const auto &[form, reportIds] : lists)
      for (const int reportId : reportIds) {
        const auto list = OpenList("TTolvaRptErg" + form + "Form", reportId);
        QList<int> listed = TAbgleich{list, soll, Folder("Out")}.CheckAll();
        std::ranges::sort(listed);
        EXPECT_EQ(listed, form.endsWith("Sieger") ? sieger : soll.keys()) << reportId;
        CloseWindow(list);
      }
  }
}

} // namespace
