#pragma once
// Classes from a file into an event. An import into an archive has other columns.

#include "eventdb/export/OLExport.h"
#include "imports/StammImport.h"

class TKatImport : public TStammImport<TOLKatExport>
{
public:
  using TStammImport::TStammImport;
  MLText Name() const override { return "Kategorien"; }
  std::unique_ptr<TXMLImport> CreateXMLImport() override;
  void DeleteOldData() override;
  void WriteSummary() override;
  void WriteWarnings() override;

protected:
  void Columns(TCSVColumns &csv, TOLKatExport &kat) const override;
  const TStamm &Stamm() const override;
  QStringList Kuerze(const TTable &tabelle, TOLKatExport &kat) const override;
  QString &Nr(TOLKatExport &kat) const override { return kat.KatNr; }
  bool LocateName(TWKCursor &tabelle, const TOLKatExport &kat) const override
  {
    return LocateKat(tabelle, kat.KatNr, kat.KatKurz, kat.KatLang);
  }
  bool Heisst(const TTable &tabelle, const TOLKatExport &kat) const override;
  int NaechsteNr(TWKCursor &tabelle) const override;
  void AfterNummer(const QVariant &alt, const QVariant &neu) override;
  void PruefeNamen(TWKCursor &tabelle, TOLKatExport &kat, bool gefunden) override;
  void Speichere(TWKCursor &tabelle, const TOLKatExport &kat) override;

private:
  QVariant KatTypNr(const QString &name);

  QStringList FNeueTypen, FUmbenannt;
  bool FIstAndere = false; // the record in work: an old class gives its number to a new one
};
