#pragma once
// Which club of the event an entry means, by number, place and abbreviation. One that is missing is created, also from
// the archive.

#include "eventdb/archive/ArchivDaten.h"
#include "eventdb/export/OLExport.h"
#include "imports/Import.h"
#include "imports/StammAnlage.h"

class TClubZuordnung
{
public:
  // Some files have names of their own for clubs, which stay in Text1.
  explicit TClubZuordnung(TImport &import, bool nachText1 = false);
  // Its number, Null for none; refuses the entry when there can be none.
  QVariant Finde(const TOLClubExport &club, const TIstUmbenannt &istUmbenannt);
  void NenneNeue(); // when all lines are stored, so that the refused ones stand together

  TImportZahlen Zahlen, Adressen;
  int AusArchiv = 0, NeueNummern = 0;
  QStringList Umbenannte;

private:
  struct TGefunden {
    int ClubNr = -1;
    bool IstNeu = false, ImArchiv = false; // the archive's table then stands on it
  };
  struct TNeuer {
    QString Name;
    MLText Meldung;
  };
  TGefunden Suche(const TOLClubExport &club, const TIstUmbenannt &istUmbenannt);
  bool LocateName(TWKCursor &tabelle, const TOLClubExport &club) const;
  bool LocateImArchiv(const TOLClubExport &club);
  QVariant Zuordnen(const TOLClubExport &club, const TIstUmbenannt &istUmbenannt);
  void FuegeEin(TOLClubExport club, TGefunden &gefunden);
  void AusArchivEinfuegen(TGefunden &gefunden);
  void VergleicheNamen(const TOLClubExport &club);
  void Hinweis(int clubNr, const QString &ort, const QString &abk, const MLText &meldung);
  int NaechsteNr();

  TImport &FImport;
  const bool FNachText1;
  const bool FMitNummern;                // clubs keep their number of the archive
  std::unique_ptr<TArchivDaten> FArchiv; // null when it is not wanted
  std::optional<TWKCursor> FArClub, FArAdress;
  QHash<QString, std::optional<QVariant>> FBekannte; // without a value: refused
  QList<TNeuer> FNeue;
  TNummernVergleich FVergleich;
};
