// Radio times typed on the numeric keypad.
#include "finish/ZielTest.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "kit/GridKit.h"
#include "scoring/Funkposten.h"

namespace {

class ManuellTest : public TZielTest
{
protected:
  QString Funkzeiten(int codeNr)
  {
    TTable punch = WKDaten->CreateWKTable("SpPunch1");
    OpenDBTable(punch);
    QStringList zeiten;
    for (const int idNr : Laeufer30)
      zeiten +=
          TWKZeit(GetFunkzeit(idNr, {codeNr == 31 ? 1 : 3, codeNr}, punch), SSMMSS, 10 * ZeitStunde, true).RptText();
    return zeiten.join(' ');
  }

  QList<int> Laeufer30;
};

TEST_F(ManuellTest, ThirtyRunnersPassWithACorrectionADeletionAndAnUnknownNumber)
{
  for (const auto &[pNr, codeNr] : {std::pair{1, 31}, {3, 33}})
    Neu("SpKat1", {{"KatNr", HE}, {"PNr", pNr}, {"CodeNr", codeNr}});
  QStringList erwartet;
  for (int i = 0; i < 30; ++i)
    Laeufer30 += Laeufer("Nr" + QString::number(101 + i));
  Open("TZRSpMonManuellForm");
  Control<QWidget>(*List, "fld_CodeNr")->setFocus();
  Type("31 ");
  for (int i = 0; i < 30; ++i) {
    const QString zeit = QString("10,%1,%2").arg(10 + i).arg(10 + i);
    Type(QString::number(101 + i) + ' ' + zeit + ' ');
    erwartet += QString(zeit).replace(',', ':');
  }
  EXPECT_EQ(Funkzeiten(31), erwartet.join(' '));

  Type("102 10,50,00 "); // corrected
  Type("103 ");
  PressKey(Qt::Key_Delete);
  Type(" ");
  EXPECT_EQ(Marke(), "");
  Type("999 10,51,00 ");
  EXPECT_EQ(Marke(), "Startnummer unbekannt");
  erwartet[1] = "10:50:00";
  erwartet[2] = "";
  EXPECT_EQ(Funkzeiten(31), erwartet.join(' '));
  EXPECT_TRUE(Zeilen({fidCodeNr, fidNachname, fidStempel, fidZeit})
                  .endsWith("1 (31) Nr102 10:50:00 45:00, *** alte Zwischenzeit: 10:11:11 6:11, 1 (31) Nr103, "
                            "*** alte Zwischenzeit: 10:12:12 7:12"))
      << Zeilen({fidCodeNr, fidNachname, fidStempel, fidZeit});
  TakePicture(*List, "manuell");

  const int leiter = Laeufer("Rot1", {{"StartNr", 8}});
  Team("Rot", HE, {leiter, Laeufer("Rot2", {{"StartNr", 8}})});
  Type("8 10,52,00 ");
  EXPECT_EQ(Zeilen({fidNachname, fidStempel}).section(", ", -1), "Rot1 10:52:00");

  Control<QWidget>(*List, "fld_CodeNr")->setFocus();
  Control<QLineEdit>(*List, "fld_CodeNr")->selectAll();
  Type("32 101 11,00,00 ");
  EXPECT_EQ(Marke(), "Die Codenr. ist nicht als Funkposten definiert.");
  Type("33 ");
  Click(Control<QWidget>(*List, "fld_AutoZeit"));
  Control<QWidget>(*List, "fld_StartNr")->setFocus();
  Control<QLineEdit>(*List, "fld_StartNr")->selectAll();
  Type("105 ");
  EXPECT_EQ(Anzahl("SpPunch1"), 31) << "the clock gives the time";

  WKDaten->EtappeChipOptions[1].WKDauerSI = 24;
  WKDaten->EtappeNzDatum[1] = QDate::currentDate().addDays(-2);
  for (int i = 0; i < 2; ++i) // off and on
    Click(Control<QWidget>(*List, "fld_AutoZeit"));
  EXPECT_GT(Control<TVNWKZeitEdit>(*List, "fld_Ziel")->Wert(), ZeitTag) << "it knows the day";
}

} // namespace
