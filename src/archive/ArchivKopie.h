#pragma once
// Classes with their types, or clubs with their addresses, from the archive into the open event, in place of those that
// it had. It is an import whose records come from the archive: all of them are stored or none, and its protocol tells
// whom the event has lost by it, and which numbers mean another one.

#include "eventdb/archive/ArchivDaten.h"
#include "eventdb/event/Besitz.h"
#include "imports/Import.h"

class TArchivKopie : public TImport
{
public:
  TArchivKopie(const TArchivDaten &archiv, const TImportHandler &wahl, TImportProtokoll &protokoll,
               const QString &tabelle);

  bool LiestDatei() const override { return false; }
  bool LoeschtDaten() const override { return true; }
  int Anzahl() const override { return Quelle.RecordCount(); }
  MLText FehlerTitel() const override { return "Fehler und weitere Informationen"; }
  void ImportSatz(int nr) override;

protected:
  virtual void Kopiere() = 0; // the record on which the source stands

  const TArchivDaten &Archiv;
  TWKCursor Quelle;
  const TVerweise Verweise;
};

class TKatKopie : public TArchivKopie
{
public:
  TKatKopie(const TArchivDaten &archiv, const TImportHandler &wahl, TImportProtokoll &protokoll)
      : TArchivKopie(archiv, wahl, protokoll, "Kat")
  {
  }
  MLText Name() const override { return "Kategorien"; }
  void DeleteOldData() override;
  void AfterImport() override;
  QString Zeile(int nr) const override;
  void WriteSummary() override;
  void WriteWarnings() override;

protected:
  void Kopiere() override;

private:
  int FTypen = 0;
  bool FHatteReserve = false;
};

class TClubKopie : public TArchivKopie
{
public:
  TClubKopie(const TArchivDaten &archiv, const TImportHandler &wahl, TImportProtokoll &protokoll)
      : TArchivKopie(archiv, wahl, protokoll, "Club"),
        FArAdress(archiv, "Adress")
  {
  }
  MLText Name() const override { return "Vereine"; }
  void DeleteOldData() override;
  void AfterImport() override;
  QString Zeile(int nr) const override;
  void WriteWarnings() override;

protected:
  void Kopiere() override;

private:
  TWKCursor FArAdress;
  TClubKonten FKonten;
  bool FHatteVakant = false, FHatteZusatz = false;
};
