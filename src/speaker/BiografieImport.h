/*
 * Import of the speaker's notes, built on the general import of lines and supplying the columns,
 * the filter and the storing.
 */
#pragma once

#include "imports/Import.h"
#include "imports/TeilnSuche.h"
#include "speaker/Biografien.h"

class TBiografieImport : public TSatzImport<TBiografieSatz>
{
public:
  using TSatzImport::TSatzImport;
  MLText Name() const override { return "Biografien"; }
  void DeleteOldData() override; // the notes; who is a VIP stays one

protected:
  void Columns(TCSVColumns &csv, TBiografieSatz &satz) const override { BiografieColumns(csv, satz); }
  // Lines without a note are dropped when the old ones are deleted.
  bool AcceptLine(const TBiografieSatz &satz) override;
  void Import(TBiografieSatz &satz) override;

private:
  // Empty until Import meets its first line.
  std::optional<TTeilnSuche> FSuche;
};
