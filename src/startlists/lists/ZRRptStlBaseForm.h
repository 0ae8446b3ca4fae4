#pragma once
// What the start lists share: entry lists that tell where and when each one starts, and on which course. Those of a
// score event are their family's with the points of the course and the time limit.

#include "entries/lists/LaeuferReportForm.h"

enum TStlArt { slFamilie, slMitPunkten, slAlleEtappen };

class TZRRptStlBaseForm : public TLaeuferReportForm
{
  Q_OBJECT
public:
  TZRRptStlBaseForm(QWidget *owner, TStlArt art);

protected:
  enum TListenArt {
    slPunkteInZeilen = 2, // else in the headers
    slNurMitStart = 4,    // else other orders than by start time list also who has none
  };

  void InitReport() override;
  void UseListe(int reportId, const MLText &caption, int art = 0);
  void UseOrdnungen(const TSubIndex &ownOrder, bool zeitZuerst);
  bool MitPunkten() const { return FArt == slMitPunkten; }

  // --- a build; lines and headers are those of the record on which TeilnDB, KatDB or BahnenDB stands
  void OpenDatabase() override;
  void LoadRecord(int key) override; // a group: who has a start
  virtual TFelder GruppenKopf(const QString &suffix) { return GruppenFelder(suffix); }
  virtual QString GruppenText() { return {}; } // below the header
  TZeile TeilnZeile(int lfdNr) override;
  TFelder BahnFelderOf(const QVariant &bahnNr, bool mitPunkten); // remembered for the build
  QString PostenText(const QVariant &bahnNr);
  QString ErsterStart(const TTable &table) const; // of a class or a course

  // --- labels and export
  void DefineLabelFields() override;
  void LoadLabelPrint(int idNr) override;
  TFelder EtappenLabelFelder(int etappe, TTable &bahnen) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int idNr) override;
  void UseStartXML();
  QString LoadExportXMLLine(int idNr) override;

  TTable RefBahnenDB, PosbesDB;

private:
  QList<int> NachStartzeit(const QList<int> &teiln);
  QVariant BahnNrOfTeiln(); // the one he runs; a team runs that of its class

  const TStlArt FArt;
  int FStartzeitItem = -1; // of the orders
  QHash<int, TFelder> FBahnen;
};
