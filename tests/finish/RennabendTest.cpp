// The last checks of a race whose courses have an order, in the main window that offers them. Worked out by hand.
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "kit/ListKit.h"
#include "kit/MainTest.h"
#include "kit/RennenTest.h"
#include "platform/windows/FormMessages.h"

namespace {

class RennabendTest : public TRennen<TMainTest>
{
protected:
  QPointer<TBaseReportForm> Liste(int reportId)
  {
    SendFormMessage(Main.get(), TFormMsg::OpenReport, reportId);
    return qobject_cast<TBaseReportForm *>(Forms().last());
  }
  // "55:00", or the status: of the second stage.
  QString Ergebnis(int idNr)
  {
    return TWKZeit(Wert("Teiln", idNr, "Zeit2").toInt(), Wert("Teiln", idNr, "NCKen2").toInt(), SSMMSS).RptText();
  }
};

TEST_F(RennabendTest, ControlsLegsAndTheMaximumTime)
{
  Quit();
  const QList<TLaeufer> rennen = OpenRennen();
  const auto nummer = [&](const QString &name) { return std::ranges::find(rennen, name, &TLaeufer::Name)->IdNr; };
  const int otto = nummer("Otto Moser"), jana = nummer("Jana Fehl"), mia = nummer("Mia Lang");
  Posten(2, {{31, 0}, {32, 0}, {33, 0}});
  WKDaten->aktEtappe = 2;
  WKDaten->WriteWKCfg();
  Start<TZRMainForm>();
  WKDaten->LastWorkFormEtappe = 2;

  Run("miRptZielChipsFehlstempel");
  const QPointer fehlstempel = qobject_cast<TBaseReportForm *>(Forms().last());
  EXPECT_EQ(ListText(fehlstempel, {fidVorname}), "Jana");

  // 32 was never on the course; then it was, and somebody stole it.
  Aendern("Bahnen2", 1, {{"CodeNr2", 33}, {"CodeNr3", QVariant()}});
  EXPECT_EQ(ListText(Liste(5070005), {fidVorname, fidZeit}), "Jana 55:00");
  Aendern("Bahnen2", 1, {{"CodeNr2", 32}, {"CodeNr3", 33}});
  EXPECT_EQ(ListText(Liste(5070005), {fidVorname, fidZeit}), "Jana Fehlst");
  OnNextDialog([](QWidget &dialog) {
    Control<QComboBox>(dialog, "fld_CodeNr")->setCurrentText("32");
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  EXPECT_EQ(ListText(Liste(5070006), {fidVorname, fidZeit}), "Jana 55:00");
  Click(fehlstempel->miRefresh);
  EXPECT_EQ(ListText(fehlstempel, {fidVorname}), "");

  // Who waited at the road before 32 gets up to two minutes back, and as much behind it.
  Run("miZielVoidLegs");
  QPointer<QWidget> legs = Forms().last();
  Control<TVNIntegerEdit>(*legs, "fld_CodeNr")->SetValue(32);
  Click(Control<QWidget>(*legs, "btn_CreateVoidedLegs"));
  for (int leg = 1; leg <= Anzahl("VoidLeg2"); ++leg)
    Aendern("VoidLeg2", leg, {{"VoidedLimit", 2 * ZeitMinute}});
  EXPECT_EQ(Anzahl("VoidLeg2"), 2);
  Click(Control<QWidget>(*legs, "miCheckZeiten"));
  EXPECT_EQ(Ergebnis(otto), "46:00");
  EXPECT_EQ(Ergebnis(mia), "56:00");
  EXPECT_EQ(Ergebnis(jana), "51:00"); // nobody knows how long she has waited

  Run("miRptZielMaximalZeitPruefen");
  const QPointer<QWidget> maximalzeit = Forms().last();
  Control<TVNWKZeitEdit>(*maximalzeit, "fld_MaxPruefzeit")->SetWert(55 * ZeitMinute);
  Script.Expect("Sollen diese jetzt disqualifiziert werden?", mrYes);
  Click(Control<QWidget>(*maximalzeit, "btn_Start"));
  EXPECT_EQ(Ergebnis(mia), "ZeitÜb");
  EXPECT_EQ(Ergebnis(jana), "51:00");
}

} // namespace
