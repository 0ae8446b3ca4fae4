// A race in which time alone ranks, at its finish: what is missing on a card is a status, and a correction takes it
// back.

#include "events/AusgabeTexte.h"
#include "events/Organisator.h"
#include "kit/GridKit.h"
#include "kit/RennenTest.h"

namespace {

class ZeitlaufTest : public TRennen<TOrganisator>
{
protected:
  QString Ergebnis()
  {
    auto *liste = Open<TBaseReportForm>("miRptErgKatOffz");
    // Rows are joined with ", " so that the whole list compares as one line. The window is closed
    // before returning, since a failing check calls this again for its message.
    const QString text = ListText(liste, {fidPlatz, fidNachname, fidZeit}).replace('\n', ", ");
    EXPECT_TRUE(CloseWindow(QPointer(liste)));
    return text;
  }
};

TEST_F(ZeitlaufTest, AMissingControlIsAStatusUntilItIsCounted)
{
  OpenRennen();
  const int klasse = Kat("D18", {{"BahnNr1", 1}});
  // Both start at 0, the zero time of the event, which is 10:00:00 here: a finish at 10:39:00
  // gives 39:00.
  for (const auto &[name, chipNr] : {std::pair("Ada Erste", 2000801), {"Bea Zweite", 2000802}})
    Teiln(name, klasse, 1, {{"Start1", 0}, {"MldKen1", true}, {"ChipNr1", chipNr}});
  Start<TZRMainForm>();
  BeginneEinlesen();
  EXPECT_EQ(Lies("2000801 31@10:10:00 32@10:20:00 33@10:30:00 finish@10:39:00"), "Ada Erste 39:00");
  // Bea is the faster one, but without 32 her card gives the status in place of 38:00.
  EXPECT_EQ(Lies("2000802 31@10:10:00 33@10:30:00 finish@10:38:00"), "Bea Zweite Fehlst *** Fehlende Posten: 32");
  const QStringList abschnitte = Gedruckt();
  ASSERT_EQ(abschnitte.size(), 2);
  EXPECT_TRUE(abschnitte[0].simplified().contains("39:00 1 1")) << abschnitte[0];
  EXPECT_TRUE(abschnitte[1].contains("Fehlst")) << abschnitte[1];
  EXPECT_FALSE(abschnitte.join(' ').contains("Punkte"));
  TakePicture(*Lesen, "Zeitlauf_Lesen");

  auto *auswerten = Open<TBaseWorkForm>("miZielChipsAuswerten");
  auto *laeufer = Control<TGridView>(*auswerten, "tvWorkGridDB"),
       *stempel = Control<TGridView>(*auswerten, "tvStempel");
  ClickCell(laeufer, laeufer->FindRow("Name", "Zweite"), "Name");
  // The missing 32 stands behind the controls that were punched, so it is row 2, counted from 0,
  // that gets the time below.
  ASSERT_EQ(ShownTexts(stempel, "CodeNr"), "31 33 32");
  TakePicture(*auswerten, "Zeitlauf_Auswerten");
  ClickCell(stempel, 2, "ChipStempel");
  Keys("10:20:00\n");
  EXPECT_EQ(Wert("Teiln", laeufer->Value(laeufer->FindRow("Name", "Zweite"), "IdNr").toInt(), "NCKen1"), ncOK);
  // With 32 counted her time is valid again, and 38:00 puts her before Ada's 39:00.
  EXPECT_TRUE(Ergebnis().endsWith("1 Zweite 38:00, 2 Erste 39:00")) << Ergebnis();
}

} // namespace
