/*
 * Adapts the imports of classes, entries, clubs and runners to what an online service delivers.
 * Each constructor turns the service into a flag or a factor, and the overrides use it to filter
 * records, to correct stored values or to change the summary around the inherited import. The two
 * archive classes count in AcceptLine what they turn away and report it in WriteSummary, so the
 * summary has to come after the last record.
 */
#include "online/Downloads.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/IOFXml.h"
#include "online/WebAntwort.h"
#include "platform/files/IniFile.h"

namespace {

void WriteStartgeldHinweis(TImportProtokoll &protokoll)
{
  protokoll.Leer();
  protokoll.Log(QChar(1) + QString(5, ' ') + MLTranslate("WICHTIG! Ueberpruefen Sie die Startgelder!"));
  protokoll.Leer();
}

void WriteAuslaendische(TImportProtokoll &protokoll, int anzahl)
{
  protokoll.Leer();
  protokoll.Anzahl("Auslaendische Vereine (nicht importiert)", anzahl);
}

// Text that is no ISO date gives an invalid QDate, which AcceptLine takes as an open end.
QDate ReadDatum(const TImportHandler &wahl, const QString &key)
{
  return QDate::fromString(TIniFile(wahl.IniFilename).ReadString("Import", key), Qt::ISODate);
}

} // namespace

// --- classes

TKatDownload::TKatDownload(const TUrWKDaten &wk, const TImportHandler &wahl, TImportProtokoll &protokoll,
                           TDienst dienst)
    : TKatImport(wk, wahl, protokoll),
      FEtappen(dienst == TDienst::Eventor ? WKDaten->IstEtappenAnz : 1)
{
}

// The service tells the fees of one stage.
void TKatDownload::Speichere(TWKCursor &tabelle, const TOLKatExport &kat)
{
  // The base has to store first: the products below are made from the fields it has written.
  TKatImport::Speichere(tabelle, kat);
  if (FEtappen == 1)
    return;
  // StartgeldEt keeps the fee of one stage and the total goes to Startgeld: 12.50 for 3 stages
  // gives 37.50.
  if (!kat.StartgeldEt.isEmpty())
    tabelle.Set("Startgeld", tabelle.Value("StartgeldEt").toDouble() * FEtappen);
  // This one is multiplied in place, so it must have come with this record: 10 becomes 30 for 3
  // stages, and a second pass over the stored value would make it 90.
  if (!kat.Startgeld2.isEmpty())
    tabelle.Set("Startgeld2", tabelle.Value("Startgeld2").toDouble() * FEtappen);
}

void TKatDownload::WriteSummary()
{
  TKatImport::WriteSummary();
  WriteStartgeldHinweis(Protokoll);
}

// --- entries

TMeldungenDownload::TMeldungenDownload(const TUrWKDaten &wk, const TImportHandler &wahl, TImportProtokoll &protokoll,
                                       TDienst dienst)
    : TMeldungenImport(wk, wahl, protokoll),
      FVon(ReadDatum(wahl, "FromDate")),
      FBis(ReadDatum(wahl, "ToDate")),
      FIstOlEvents(dienst == TDienst::OlEvents),
      FStartzeiten(dienst == TDienst::OlEvents && Option("StartTimes", false))
{
}

bool TMeldungenDownload::AcceptLine(const TMeldeSatz &satz)
{
  const QDate tag = satz.MeldeZeit.date();
  // Both ends belong to the range, and the time of day does not count. An entry without a valid
  // date passes whatever the range is.
  return !tag.isValid() || ((!FVon.isValid() || tag >= FVon) && (!FBis.isValid() || tag <= FBis));
}

void TMeldungenDownload::SpeichereWeitere(TWKCursor &teiln, const TMeldeSatz &satz)
{
  TMeldungenImport::SpeichereWeitere(teiln, satz);
  // A text that ends in "T10:30:00" gives "10:30:00"; one without a "T" is taken whole.
  const QTime start = FStartzeiten ? XMLToTime(satz.Start[1].section('T', -1)) : QTime();
  // Midnight counts as no start time, just as an unreadable text does.
  if (!start.isValid() || start == QTime(0, 0))
    return;
  TWKZeit zeit;
  zeit.Init(start, SSMMSS, WKDaten->EtappeNullZeit[1]);
  zeit.RoundTime();
  SetStart(teiln, 1, zeit.Wert);
}

void TMeldungenDownload::WriteSummary()
{
  TMeldungenImport::WriteSummary();
  WriteStartgeldHinweis(Protokoll);
}

// --- the archive

TArchivClubDownload::TArchivClubDownload(const TUrWKDaten &archiv, const TImportHandler &wahl,
                                         TImportProtokoll &protokoll, TDienst dienst)
    : TArchivClubImport(archiv, wahl, protokoll),
      FIstOris(dienst == TDienst::Oris)
{
}

bool TArchivClubDownload::AcceptLine(const TOLClubExport &club)
{
  const bool istAuslaendisch = FIstOris && !StartsWithLetter(club.Region);
  FAuslaendische += istAuslaendisch;
  // The check of the base comes second, so a foreign club is counted here even if the base would
  // refuse it too.
  return !istAuslaendisch && TArchivClubImport::AcceptLine(club);
}

void TArchivClubDownload::WriteSummary()
{
  if (FIstOris)
    WriteAuslaendische(Protokoll, FAuslaendische);
  else
    TArchivClubImport::WriteSummary();
}

TLaeuferDownload::TLaeuferDownload(const TUrWKDaten &archiv, const TImportHandler &wahl, TImportProtokoll &protokoll,
                                   TDienst dienst)
    : TLaeuferImport(archiv, wahl, protokoll),
      FIstOris(dienst == TDienst::Oris)
{
}

bool TLaeuferDownload::AcceptLine(const TArTeilnSatz &satz)
{
  // For runners the registration number decides instead of a region, and the base is not asked.
  const bool istAuslaendisch = FIstOris && !StartsWithLetter(satz.DBIdNr);
  FAuslaendische += istAuslaendisch;
  return !istAuslaendisch;
}

void TLaeuferDownload::WriteSummary()
{
  if (FIstOris)
    WriteAuslaendische(Protokoll, FAuslaendische);
  else
    TLaeuferImport::WriteSummary();
}
