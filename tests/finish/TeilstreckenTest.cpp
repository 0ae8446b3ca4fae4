// Legs whose time does not count, and runs that were too long.
#include "finish/ZielTest.h"
#include "finish/lists/ZRRptZielMaximalZeitPruefenForm.h"
#include "finish/windows/ZRZielVoidLegsForm.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/messages/MessageDlg.h"

namespace {

class TeilstreckenTest : public TZielTest
{
protected:
  QString Legs()
  {
    QStringList texte;
    TTable legs = WKDaten->CreateWKTable("VoidLeg1");
    for (OpenDBTable(legs); !legs.Eof(); legs.Next())
      texte += legs.Str("CodeNr1") + '-' + legs.Str("CodeNr2");
    return texte.join(' ');
  }
};

TEST_F(TeilstreckenTest, TheLegsOfAControlAreVoidedForSomeClassesUpToALimit)
{
  const int de = Kat("DE", {{"BahnNr1", Bahn("Kurz", {32, 33})}});
  Kat("Ohne Bahn");
  const int anna = ImZiel("Anna", "31@0:10:00 32@0:15:00 33@0:18:00");
  const auto form = OpenWindow<TZRZielVoidLegsForm>();
  EXPECT_FALSE(form->miInsert->isEnabled());
  Click(form->btn_CreateVoidedLegs);
  form->fld_CodeNr->SetValue(99);
  Click(form->btn_CreateVoidedLegs);
  EXPECT_EQ(Legs(), "");
  form->fld_CodeNr->SetValue(32);
  Click(form->btn_CreateVoidedLegs);
  EXPECT_EQ(Legs(), "31-32 32-33 998-32"); // the second leg is one of both courses
  Click(form->btn_CreateVoidedLegs);
  EXPECT_EQ(Anzahl("VoidLeg1"), 3);
  EXPECT_TRUE(form->miInsert->isEnabled());
  TakePicture(*form, "teilstrecken");

  List = OpenList("TZRRptZielVoidLegsForm");
  EXPECT_EQ(Zeilen({fidCodeNr, fidText}), "31 32 X, 32 33 X, S_Startpunch 32 X");
  Picture("teilstrecken-liste");
  Click(form->miCheckZeiten);
  EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), Zeit("0:32:00"));

  TTable legs = WKDaten->CreateWKTable("VoidLeg1");
  OpenDBTable(legs);
  legs.Edit();
  legs.Set("VoidedLimit", 2 * ZeitMinute);
  legs.Post();
  legs.Next();
  legs.Edit();
  legs.Set("AllVoided", false);
  legs.Set("KatNr1", de);
  legs.Post();
  EXPECT_TRUE(CloseWindow(form));
  EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), Zeit("0:38:00"));
}

TEST_F(TeilstreckenTest, WhoHasRunForTooLongHasNoResult)
{
  const auto laeufer = [&](const QString &name, const QString &zeit, const TWerte &werte = {}) {
    return ImZiel(name, "31", TWerte{{"Ziel1", Start + Zeit(zeit)}, {"Zeit1", Zeit(zeit)}} + werte);
  };
  laeufer("Genau", "1:00:00");
  laeufer("Darueber", "1:00:01");
  laeufer("Ausser Konkurrenz", "2:00:00", {{"AKKen1", true}});
  laeufer("Aufgegeben", "2:00:00", {{"NCKen1", int(ncAufgegeben)}});
  Laeufer("Draussen");
  // Was on the way for 1:05:00, without a void leg for 50:00.
  Team("Zu zweit", HE, {laeufer("Team", "1:05:00", {{"Zeit1", Zeit("0:50:00")}}), laeufer("Partner", "1:04:00")});
  const QPointer form = OpenWindow<TZRRptZielMaximalZeitPruefenForm>();
  List = form;
  Click(form->btn_Start); // no time is typed
  form->fld_MaxPruefzeit->SetWert(ZeitStunde);
  Script.Expect("Sollen diese jetzt disqualifiziert werden?", mrNo);
  Click(form->btn_Start);
  EXPECT_EQ(Wert("Teiln", 2, "NCKen1"), int(ncOK));
  Script.Expect("Sollen diese jetzt disqualifiziert werden?", mrYes);
  Click(form->btn_Start);
  EXPECT_EQ(Wert("Teiln", 2, "NCKen1"), int(ncZeitUeberschritten));
  Click(form->btn_Start);
  EXPECT_EQ(Zeilen({fidNachname, fidZeit}), "Darueber 1:00:01, Darueber 1:00:01");
  EXPECT_TRUE(LogText(List).contains("##### Keine Teilnehmer gefunden")) << LogText(List);
  Picture("maximalzeit");
}

} // namespace
