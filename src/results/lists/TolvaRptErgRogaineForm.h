#pragma once

#include "results/RogaineKlassen.h"
#include "results/lists/RptErgBaseForm.h"

// "Rogaining Gesamtergebnis": all teams of a course, each with its places in the classes in which it counts. While the
// classes of a course are no complete set, the list tells what is wrong with them instead.
class TTolvaRptErgRogaineForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  using TRptErgBaseForm::TRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void SetListTitel() override;
  bool NimmtTeil() override { return NimmtAnBahnTeil(); }
  void LoadSelectedRecords() override;
  void LoadRecord(int bahnNr) override;
  TZeile TeilnZeile(int aznr, int idNr, const TPlatz &platz) override;

private:
  TRogaineKlassen LoadKatMem(int bahnNr);
  bool CheckBahnKategorien(const QString &bahn, const TRogaineKlassen &klassen);
  void WriteKatGruppe(const TRogaineGruppe &gruppe, const QList<MLText> &fehler = {});
  void CheckSpaltenAnzahl(int anzahl);
  void WriteSpaltenTitel(const TRogaineKlassen &klassen);

  TTable KatTypDB;
  QHash<int, QList<TRogainePlatz>> FKatTypPlaetze; // of the course being written
  QSet<int> FToldLayouts;                          // that have another number of columns
};
