#include "archive/ArchivKopie.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "imports/ImportFelder.h"

TArchivKopie::TArchivKopie(const TArchivDaten &archiv, const TImportHandler &wahl, TImportProtokoll &protokoll,
                           const QString &tabelle)
    : TImport(*WKDaten, wahl, protokoll),
      Archiv(archiv),
      Quelle(archiv, tabelle),
      Verweise(WKDaten->aktWKVerz, tabelle)
{
}

void TArchivKopie::ImportSatz(int nr)
{
  Quelle.GotoPosition(nr);
  Kopiere();
  ++Zahlen.Neu;
}

// --- classes

void TKatKopie::DeleteOldData()
{
  TWKCursor &kat = Cursor("Kat"), &typ = Cursor("KatTyp");
  FHatteReserve = kat.Locate("KatNr", ReserveKatNr);
  kat.DeleteAll();
  typ.DeleteAll();
  for (TWKCursor arTyp(Archiv, "KatTyp"); !arTyp.Eof(); arTyp.Next(), ++FTypen)
    typ.Add(GetWerte(arTyp, {"IdNr", "Name"}));
}

void TKatKopie::Kopiere()
{
  Cursor("Kat").Add(GetWerte(Quelle, {"KatNr", "KatKurz", "KatLang", "Startgeld", "Maennlich", "AlterVon", "AlterBis",
                                      "SortIdNr", "KatDoResult", "Startgeld2", "KatTyp1"}));
}

void TKatKopie::AfterImport()
{
  if (FHatteReserve)
    WKDaten->CheckReserveKat(Cursor("Kat"));
}

QString TKatKopie::Zeile(int nr) const
{
  return Quelle.ValueAt(nr, "KatNr").toString() + " " + Quelle.ValueAt(nr, "KatKurz").toString();
}

void TKatKopie::WriteSummary()
{
  Protokoll.Anzahl("Kategorientypen", FTypen);
}

void TKatKopie::WriteWarnings()
{
  Protokoll.Werte("Kategorien, die durch diesen Import verloren gingen", Verweise.Verlorene());
  Protokoll.Eintraege("Kategorien, deren Nummer jetzt eine andere Kategorie meint", Verweise.Andere());
}

// --- clubs

void TClubKopie::DeleteOldData()
{
  TWKCursor &club = Cursor("Club"), &adress = Cursor("Adress");
  FHatteVakant = club.Locate("ClubNr", VakantClubNr);
  FHatteZusatz = club.Locate("ClubNr", BckChipClubNr);
  FKonten = GetClubKonten(club);
  const QSet<int> ihre = GetNummern(club, {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"});
  for (const int nr : ihre - GetNummern(Cursor("Teiln"), {"AdressIdNr"}))
    if (adress.Locate("IdNr", nr))
      adress.Delete();
  club.DeleteAll();
}

void TClubKopie::Kopiere()
{
  TWKCursor &club = Cursor("Club");
  if (club.Locate("ClubNr", Quelle.Value("ClubNr")))
    throw EImportFehler{"Club-Nr. schon vorhanden"};
  if (club.Locate("Ort;Abk", QVariantList{Quelle.Value("Ort"), Quelle.Value("Abk")}, loCaseInsensitive))
    throw EImportFehler{"Verein schon vorhanden"};
  if (!WKDaten->InsertClubFromArchiv(true, club, true, FArAdress, Quelle, Cursor("Adress")))
    throw ETableError(ETableError::Other, "Club",
                      MLTranslate("Verein kann nicht eingefuegt werden") + ": " + Zeile(Quelle.Position()));
  if (const auto konto = FKonten.constFind(GetClubSchluessel(club)); konto != FKonten.constEnd())
    club.Change(*konto);
}

void TClubKopie::AfterImport()
{
  if (FHatteZusatz)
    WKDaten->CheckBckClub(Cursor("Club"));
  if (FHatteVakant)
    CheckVakantClub();
}

QString TClubKopie::Zeile(int nr) const
{
  return Quelle.ValueAt(nr, "ClubNr").toString() + " " +
         FormatClubOrtAbk(Quelle.ValueAt(nr, "Ort").toString(), Quelle.ValueAt(nr, "Abk").toString());
}

void TClubKopie::WriteWarnings()
{
  Protokoll.Werte("Vereine, die durch diesen Import verloren gingen", Verweise.Verlorene());
  Protokoll.Eintraege("Vereine, deren Nummer jetzt einen anderen Verein meint", Verweise.Andere());
}
