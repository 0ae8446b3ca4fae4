#pragma once
// Courses of the current stage from the course setter's file, with their controls, classes and reserve controls. What
// the organiser has typed for a control stays as long as a course uses it.

#include "imports/BahnText.h"
#include "imports/Import.h"

class TBahnImport : public TImport
{
public:
  // In a score event controls have points, all courses are for everybody, and their controls have no order.
  TBahnImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll, bool mitPunkten);

  MLText Name() const override { return "Bahnen"; }
  MLText FehlerTitel() const override { return "Fehler und weitere Informationen"; }
  QString Datei() const override;
  void ReadText(const QString &text) override;
  std::unique_ptr<TXMLImport> CreateXMLImport() override;
  int Anzahl() const override { return int(FDaten.Bahnen.size()); }
  QString Zeile(int nr) const override { return FDaten.Bahnen.at(nr).Zeile; }

  bool LoeschtDaten() const override { return TImport::LoeschtDaten() || FPostenNeu; }
  void DeleteOldData() override;
  void ImportSatz(int nr) override;
  void AfterImport() override;
  void WriteSummary() override;
  void WriteWarnings() override;

private:
  struct TZiel { // which record a course of the file goes into
    int BahnNr, AlteNr;
    bool Gefunden;
  };
  int ImportBahn(TBahnSatz satz);
  TZiel FindeBahn(const TBahnSatz &satz);
  bool HatIndividuelle(); // some class has them
  bool LocateBahn(int bahnNr);
  bool LocateBez(const QString &bez);
  bool LocateNr(const TBahnSatz &satz);
  void Speichere(const TBahnSatz &satz, const TZiel &ziel);
  void ImportPosten(const TBahnSatz::TPosten &posten);

  void LocateLaeufer(const QString &startNr); // who may have a course of his own
  void GibLaeuferBahn(int bahnNr);
  void ImportEigene(const TBahnSatz &satz);

  void OrdneZu(const QList<TBahnZuordnung> &liste, TImportZahlen &zahlen,
               void (TBahnImport::*eine)(const TBahnZuordnung &));
  void OrdneKategorieZu(const TBahnZuordnung &zuordnung);
  void OrdneTeilnehmerZu(const TBahnZuordnung &zuordnung);
  void ImportErsatz();
  void LoescheFunkposten();
  void LoescheFreiePosten();
  void SucheVerlorene();

  const bool FMitPunkten, FPostenNeu;
  const int FEtappe;
  const TBahnFormat FFormat;
  const QString FBahnNrFeld; // of classes and runners
  bool FFunkpostenGeloescht = false, FDateiHatPunkte = false;

  TBahnDaten FDaten;
  QHash<int, int> FPunkte; // by code, as the file has them
  QSet<int> FAlteBahnen, FAltePosten, FZugeordnet, FImportiert;
  QList<std::pair<QString, TDefaults>> FStartplaene; // by name: those of the courses that come anew
  int FAutomatisch = 0;
  TImportZahlen FPosten, FErsatz, FKategorien{TImportZahlen::Keine}, FStartNr{TImportZahlen::Keine};
  QStringList FZuLang, FUmbenannt;
  QSet<int> FVerloreneBahnen, FVerlorenePosten;
};
