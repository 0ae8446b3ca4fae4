#pragma once
// The imports of what online services send: those of files, with what is otherwise there.

#include "archive/ArchivImport.h"
#include "archive/LaeuferImport.h"
#include "imports/MeldungenImport.h"
#include "online/WebWK.h"

class TKatDownload : public TKatImport
{
public:
  TKatDownload(const TUrWKDaten &wk, const TImportHandler &wahl, TImportProtokoll &protokoll, TDienst dienst);
  void WriteSummary() override;

protected:
  void Speichere(TWKCursor &tabelle, const TOLKatExport &kat) override;

private:
  const int FEtappen; // whose fees make that of the whole event
};

class TMeldungenDownload : public TMeldungenImport
{
public:
  TMeldungenDownload(const TUrWKDaten &wk, const TImportHandler &wahl, TImportProtokoll &protokoll, TDienst dienst);
  void WriteSummary() override;

protected:
  bool AcceptLine(const TMeldeSatz &satz) override; // of the days that the user wants
  void SpeichereWeitere(TWKCursor &teiln, const TMeldeSatz &satz) override;
  bool BerechnetStart() const override { return !FIstOlEvents && TMeldungenImport::BerechnetStart(); }

private:
  const QDate FVon, FBis; // invalid: open
  const bool FIstOlEvents, FStartzeiten;
};

// ORIS also has the clubs and runners of other countries, which belong into no archive.
class TArchivClubDownload : public TArchivClubImport
{
public:
  TArchivClubDownload(const TUrWKDaten &archiv, const TImportHandler &wahl, TImportProtokoll &protokoll,
                      TDienst dienst);
  void WriteSummary() override;

protected:
  bool AcceptLine(const TOLClubExport &club) override;

private:
  const bool FIstOris;
  int FAuslaendische = 0;
};

class TLaeuferDownload : public TLaeuferImport
{
public:
  TLaeuferDownload(const TUrWKDaten &archiv, const TImportHandler &wahl, TImportProtokoll &protokoll, TDienst dienst);
  void WriteSummary() override;

protected:
  bool AcceptLine(const TArTeilnSatz &satz) override;

private:
  const bool FIstOris;
  int FAuslaendische = 0;
};
