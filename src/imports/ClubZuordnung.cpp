#include "imports/ClubZuordnung.h"

#include "entries/ArchivMeldung.h"
#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/export/OLExport.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "imports/ImportAdresse.h"
#include "imports/ImportFelder.h"
#include "imports/StammAnlage.h"

TClubZuordnung::TClubZuordnung(TImport &import, bool nachText1)
    : FImport(import),
      FNachText1(nachText1),
      FMitNummern(import.Option("UseArchiveClubNo", true))
{
  if (!import.Option("UseArchive", false))
    return;
  FArchiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
  FArClub.emplace(*FArchiv, "Club");
  FArAdress.emplace(*FArchiv, "Adress");
}

QVariant TClubZuordnung::Finde(const TOLClubExport &club, const TIstUmbenannt &istUmbenannt)
{
  const QString schluessel = QStringList{club.ClubNr, club.Ort, club.Abk}.join('\n').toCaseFolded();
  const auto bekannt = FBekannte.constFind(schluessel);
  // A club that was made for an entry is gone again when the entry could not be stored.
  if (bekannt == FBekannte.cend() ||
      (*bekannt && !(*bekannt)->isNull() && !FImport.Cursor("Club").Locate("ClubNr", **bekannt))) {
    FBekannte[schluessel] = {};
    FBekannte[schluessel] = Zuordnen(club, istUmbenannt);
  } else if (FBekannte[schluessel]) {
    ++Zahlen.Geaendert;
  }
  if (!FBekannte[schluessel])
    throw EImportFehler{"Verein unbekannt"};
  return *FBekannte[schluessel];
}

QVariant TClubZuordnung::Zuordnen(const TOLClubExport &club, const TIstUmbenannt &istUmbenannt)
{
  TWKCursor &clubs = FImport.Cursor("Club");
  const int nr = TextToInt(club.ClubNr);
  if (nr <= 0 && (club.Ort + club.Abk).isEmpty()) // the club of vacant places has a name
    return {};

  if (club.Ort == MLTranslate("Vakant")) // our own list may come into an event where nothing was drawn yet
    CheckVakantClub();
  TGefunden gefunden = Suche(club, istUmbenannt);
  if (gefunden.IstNeu) {
    FuegeEin(club, gefunden);
  } else {
    ++Zahlen.Geaendert;
    VergleicheNamen(club);
  }
  clubs.Locate("ClubNr", gefunden.ClubNr);
  if (!(gefunden.IstNeu && gefunden.ImArchiv)) { // else the archive's came along
    clubs.Edit();
    SpeichereClubAdressen(clubs, FImport.Cursor("Adress"), club, FImport.IsXML(), Adressen);
    PostWennAnders(clubs);
  }
  return gefunden.ClubNr;
}

bool TClubZuordnung::LocateImArchiv(const TOLClubExport &club)
{
  if (!FArchiv)
    return false;
  return (club.Ort + club.Abk).isEmpty() ? FArClub->Locate("ClubNr", TextToInt(club.ClubNr))
                                         : LocateName(*FArClub, club);
}

bool TClubZuordnung::LocateName(TWKCursor &tabelle, const TOLClubExport &club) const
{
  return FNachText1 ? tabelle.Locate("Text1", KuerzeText(tabelle, "Text1", club.Text1), loCaseInsensitive)
                    : LocateClubSatz(tabelle, club);
}

TClubZuordnung::TGefunden TClubZuordnung::Suche(const TOLClubExport &club, const TIstUmbenannt &istUmbenannt)
{
  TWKCursor &clubs = FImport.Cursor("Club");
  if (FNachText1 ? LocateName(clubs, club) : LocateGemeinten(clubs, club, istUmbenannt))
    return {clubs.Int("ClubNr")};
  const bool imArchiv = LocateImArchiv(club);
  const int neu = imArchiv && FMitNummern ? FArClub->Int("ClubNr") : TextToInt(club.ClubNr);
  return {neu > 0 && !clubs.Locate("ClubNr", neu) ? neu : NaechsteNr(), true, imArchiv};
}

int TClubZuordnung::NaechsteNr()
{
  const int nr = GetNextClubNr(FImport.Cursor("Club"));
  return FArchiv && FMitNummern ? qMax(nr, ErsteEigeneClubNr) : nr;
}

void TClubZuordnung::Hinweis(int clubNr, const QString &ort, const QString &abk, const MLText &meldung)
{
  FImport.Protokoll.Zeile(QString::number(clubNr) + " " + FormatClubOrtAbk(ort, abk), meldung);
}

void TClubZuordnung::VergleicheNamen(const TOLClubExport &club)
{
  const TWKCursor &clubs = FImport.Cursor("Club");
  if (const QString name = FNachText1 ? QString() : FVergleich.Club(clubs, club); !name.isEmpty())
    Hinweis(clubs.Int("ClubNr"), club.Ort, club.Abk, MLTranslate("Die Nummer gehoert zu:") + " " + name);
}

void TClubZuordnung::FuegeEin(TOLClubExport club, TGefunden &gefunden)
{
  TWKCursor &clubs = FImport.Cursor("Club");
  const auto refuse = [&](const MLText &meldung) {
    ++Zahlen.Fehler;
    Hinweis(gefunden.ClubNr, club.Ort, club.Abk, meldung);
    throw EImportFehler{"Verein unbekannt"};
  };
  if (gefunden.ImArchiv) {
    club.Abk = FArClub->Str("Abk");
    club.Ort = FArClub->Str("Ort");
  } else if (FArchiv && club.Ort.isEmpty()) {
    refuse("Verein nicht gefunden im Archiv");
  }
  const bool istFrei = !club.Ort.isEmpty() && !LocateClubSatz(clubs, club) &&
                       (gefunden.ClubNr == VakantClubNr || club.Ort != MLTranslate("Vakant"));
  club.Ort = KuerzeText(clubs, "Ort", club.Ort);
  club.Abk = KuerzeText(clubs, "Abk", club.Abk);
  if (!istFrei && (gefunden.ImArchiv || FNachText1))
    refuse("Verein (Ort/Abk) doppelt/fehlt");
  if (!istFrei) {
    const QString ersatz = "IMP" + QString::number(gefunden.ClubNr);
    club.Ort = club.Ort.isEmpty() ? club.Abk : club.Ort;
    club.Abk = ersatz;
    club.Ort = club.Ort.isEmpty() ? ersatz : club.Ort;
    Umbenannte += QString::number(gefunden.ClubNr) + " " + FormatClubOrtAbk(club.Ort, club.Abk);
  }
  if (gefunden.ImArchiv) {
    AusArchivEinfuegen(gefunden);
  } else {
    clubs.Add({{"ClubNr", gefunden.ClubNr},
               {"Abk", club.Abk},
               {"Ort", club.Ort},
               {"Nat", club.Nat},
               {"ClubOrt", club.ClubOrt},
               {"Region", club.Region},
               {"Text1", club.Text1}});
  }
  ++Zahlen.Neu;
  const QString name = QString::number(gefunden.ClubNr) + " " + FormatClubOrtAbk(club.Ort, club.Abk);
  if (const int nr = TextToInt(club.ClubNr); nr > 0 && nr != gefunden.ClubNr) {
    ++NeueNummern;
    FNeue.push_back({name, "Club-Nr. geaendert"});
  }
  if (!istFrei)
    FNeue.push_back({name, "Bezeichnung/Ort geaendert"});
  FNeue.push_back(
      {name, gefunden.ImArchiv ? MLText("Verein aus dem Archiv eingefuegt") : MLText("Verein neu eingefuegt")});
}

void TClubZuordnung::NenneNeue()
{
  for (const auto &[name, meldung] : FNeue)
    FImport.Protokoll.Zeile(name, meldung);
}

void TClubZuordnung::AusArchivEinfuegen(TGefunden &gefunden)
{
  const int nr = InsertArchivClub(*FArClub, *FArAdress, FMitNummern, true);
  if (nr < 0)
    throw EImportFehler{"Verein unbekannt"};
  TWKCursor &clubs = FImport.Cursor("Club");
  if (nr != gefunden.ClubNr && clubs.Locate("ClubNr", nr))
    clubs.Change({{"ClubNr", gefunden.ClubNr}});
  ++AusArchiv;
}
