#pragma once
// An event at its finish: one class on a course of three controls, worth 10, 20 and 30 points.

#include "foundation/controls/VNFehlerHintPanel.h"
#include "kit/ChipTest.h"
#include "kit/ListKit.h"
#include "scoring/ScoreAuswertung.h"

class TZielTest : public TChipTest
{
protected:
  using TChipTest::TChipTest;

  void SetUp() override
  {
    TChipTest::SetUp();
    Posten(1, {{31, 10}, {32, 20}, {33, 30}});
    HE = Kat("HE", {{"BahnNr1", Bahn("Lang", {31, 32, 33})}, {"ZeitLimit1", ZeitStunde}});
    Club("Berg");
  }

  // Starts at 10:05; his start number is 100 more than that of his entry.
  int Laeufer(const QString &name, const TWerte &werte = {})
  {
    return Teiln("A " + name, HE, 1, TWerte{{"StartNr", 101 + Anzahl("Teiln")}, {"Start1", Start}} + werte);
  }
  int ImZiel(const QString &name, const QString &stempel, const TWerte &werte = {})
  {
    const int idNr = Laeufer(name, TWerte{{"Ziel1", Start + Zeit("0:40:00")}, {"Zeit1", Zeit("0:40:00")}} + werte);
    Auslesen(idNr, stempel, Start);
    return idNr;
  }
  void ChangeChip(int idNr, const std::function<void(TChipSatz &)> &change)
  {
    TEtappenTabellen tabellen(1);
    TChipSatz satz(TChipSatzCfg(1), idNr);
    ASSERT_TRUE(satz.ReadFromDB(tabellen.ChipDB));
    change(satz);
    ASSERT_TRUE(satz.WriteToDB(tabellen.ChipDB, false));
  }
  // As the station's clock has it.
  void Station(int chipNr, int modeId, int zeit)
  {
    const int uhr = WKDaten->EtappeNullZeit[1] + zeit, tag = WKDaten->EtappeNzDatum[1].dayOfWeek() + uhr / ZeitTag;
    Neu("SIPunch1",
        {{"ChipNr", chipNr}, {"ModeId", modeId}, {"ChipStempelTag", tag % 7}, {"ChipStempel", uhr % ZeitTag}});
  }
  void Station(int chipNr, int modeId, const QString &zeit) { Station(chipNr, modeId, Zeit(zeit)); }

  // With times of the clock.
  void Open(const QString &className)
  {
    List = OpenList(className);
    List->fld_ZeitAbs->SetWKZeitAbs(true);
    List->fld_ZeitFormat->SetWKZeitFormat(SSMMSS);
    Click(List->miRefresh);
  }
  void Picture(const QString &name) { TakeListPictures(List, name, Folder("Out")); }
  QString Zeilen(const QList<int> &felder, int aznr = 1) const
  {
    return ListText(List, felder, aznr).replace('\n', ", ");
  }
  // Keys of the numeric keypad only; a blank is its Enter.
  void Type(const QString &keys)
  {
    Activate(List);
    for (const QChar key : keys)
      if (key == ' ')
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Enter, Qt::KeypadModifier);
      else
        QTest::keyClick(QApplication::focusWidget(), key.toLatin1(), Qt::KeypadModifier);
  }
  QString Marke() const // what is wrong in the list's fields
  {
    for (const auto *mark : List->findChildren<TVNFehlerHintPanel *>())
      if (mark->IsFehler)
        return mark->LastFehlertext;
    return {};
  }
  static QString Ergebnis()
  {
    const auto list = OpenList("TTolvaRptErgBahnenForm", 5500011);
    const QString text = ListText(list, {fidPlatz, fidNachname, fidScoreErgebnis}).replace('\n', ", ");
    CloseWindow(list);
    return text;
  }

  static constexpr int Start = 5 * ZeitMinute;
  int HE = 0;
  QPointer<TBaseReportForm> List;
};
