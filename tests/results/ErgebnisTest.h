#pragma once
// An event with a course of 100 points and a limit of an hour: each minute begun behind it costs 2 points, each whole
// one before it gives 1 to who has all controls.

#include "kit/ChipTest.h"
#include "kit/ListKit.h"

class TErgebnisTest : public TChipTest
{
protected:
  void SetUp() override
  {
    TChipTest::SetUp();
    Posten(1, {{31, 10}, {32, 20}, {33, 30}, {34, 40}});
    Lang = {{"BahnNr1", Bahn("Lang", {31, 32, 33, 34})},
            {"ZeitLimit1", ZeitStunde},
            {"ScoRegel1", Neu("ScoRegel1", {{"GutPunkteNeedAll", true}, {"Gut1", 1}, {"Strafe1", 2}})}};
    Berg = Club("Berg", "", {{"Nat", "AUT"}, {"Region", "Nord"}});
  }

  int Laeufer(const QString &name, int katNr, int clubNr, const QString &stempel, const QString &ziel,
              const TWerte &werte = {})
  {
    const TWerte zeiten{{"Start1", 0}, {"Ziel1", Zeit(ziel)}, {"Zeit1", Zeit(ziel)}};
    const int idNr = Teiln(name, katNr, clubNr, zeiten + werte);
    if (!stempel.isEmpty())
      Auslesen(idNr, stempel);
    return idNr;
  }
  void SetWKArt(int art)
  {
    WKDaten->WKArt = art;
    WKDaten->WriteWKCfg();
  }

  void Open(const QString &name, int reportId)
  {
    if (List)
      CloseWindow(List);
    List = OpenList("TTolvaRptErg" + name + "Form", reportId);
  }
  void Check(const char *name, bool checked = true) { Control<QAbstractButton>(*List, name)->setChecked(checked); }
  void Choose(const char *name)
  {
    Check(name);
    Click(List->miRefresh);
  }
  QString Text(const QList<int> &feldIds, int aznr = 1) const
  {
    return ListText(List, feldIds, aznr).replace('\n', ", ");
  }
  QString Export(TOutput output) { return ReadTextFile(WriteOutput(List, output, Folder("Out"))); }

  TWerte Lang; // of a class
  int Berg = 0;
  QPointer<TBaseReportForm> List;
};
