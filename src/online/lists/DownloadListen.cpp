/*
 * Provides the windows that download categories, entries, archive data, rankings or a youth draw
 * from a service. The report id drives them: one of its digits picks a row of DownloadArten, which
 * gives the caption, the layout of the top panel and the function that makes the import.
 * InitReport builds the window from that row, and CreateImport later uses the same row to make the
 * import for the service of the window.
 */
#include "online/lists/DownloadListen.h"

#include "archive/ArchivFenster.h"
#include "online/Downloads.h"
#include "online/OrisImport.h"
#include "online/WebAbfrage.h"
#include "online/windows/WebAnzeige.h"
#include "shell/events/OLWKSichernForm.h"

namespace {

using TArchivListe = TArchivFenster<TDownloadListe>;

// The id must fit the tables: its fifth digit from the right has to occur in DownloadArten.
// Archive contents use TArchivListe, in line with InsArchiv there.
const TFormVariant ListenVariants[] = {
    FormVariant<TDownloadListe, TDienst::Eventor, 83020001>("TZRRptEventorDownloadKatForm"),
    FormVariant<TDownloadListe, TDienst::Eventor, 83030001>("TZRRptEventorDownloadMldForm"),
    FormVariant<TArchivListe, TDienst::Eventor, 83040001>("TOLRptEventorDownloadArchivClubsForm"),
    FormVariant<TArchivListe, TDienst::Eventor, 83050001>("TOLRptEventorDownloadArchivTeilnForm"),
    FormVariant<TDownloadListe, TDienst::Oris, 83220001>("TZRRptOrisDownloadKatForm"),
    FormVariant<TDownloadListe, TDienst::Oris, 83230001>("TZRRptOrisDownloadMldForm"),
    FormVariant<TArchivListe, TDienst::Oris, 83240001>("TOLRptOrisDownloadArchivClubsForm"),
    FormVariant<TArchivListe, TDienst::Oris, 83250001>("TOLRptOrisDownloadArchivTeilnForm"),
    FormVariant<TDownloadListe, TDienst::Oris, 83260001>("TZRRptOrisDownloadRankForm"),
    FormVariant<TDownloadListe, TDienst::Oris, 83270001>("TZRRptOrisImportStlJugendForm"),
    FormVariant<TDownloadListe, TDienst::OlEvents, 83320001>("TZRRptolEventsDownloadKatForm"),
    FormVariant<TDownloadListe, TDienst::OlEvents, 83330001>("TZRRptolEventsDownloadMldForm"),
};

template <class T> std::unique_ptr<TImport> NeuerDownload(const TUrWKDaten &daten, const TImportHandler &wahl,
                                                          TImportProtokoll &protokoll, TDienst dienst)
{
  // The imports for ORIS alone take no service. The choice falls at compile time, as the other
  // constructor call would not compile; the unused parameter gives all these functions the one
  // signature that Neu needs.
  if constexpr (std::derived_from<T, TOrisImport>)
    return std::make_unique<T>(daten, wahl, protokoll);
  else
    return std::make_unique<T>(daten, wahl, protokoll, dienst);
}

// The last digit but four of a report id tells the content, those before it the service.
struct TDownloadArt {
  int Ziffer;
  MLText Caption;
  bool InsArchiv;
  std::unique_ptr<TImport> (*Neu)(const TUrWKDaten &, const TImportHandler &, TImportProtokoll &, TDienst);
};

const TDownloadArt DownloadArten[] = {
    {2, "Kategorien herunterladen", false, NeuerDownload<TKatDownload>},
    {3, "Meldungen herunterladen", false, NeuerDownload<TMeldungenDownload>},
    {4, "Archiv-Vereine herunterladen", true, NeuerDownload<TArchivClubDownload>},
    {5, "Archiv-Teilnehmer herunterladen", true, NeuerDownload<TLaeuferDownload>},
    {6, "Rangliste herunterladen", false, NeuerDownload<TOrisRangImport>},
    {7, "Jugend-Auslosung importieren", false, NeuerDownload<TOrisJugendImport>},
};

const TDownloadArt &ArtOf(int reportId)
{
  // 83020001 / 10000 is 8302, and its last digit 2 means categories. A digit without a row would
  // leave nothing to refer to, as the end is not checked.
  return *std::ranges::find(DownloadArten, reportId / 10000 % 10, &TDownloadArt::Ziffer);
}

} // namespace

void TDownloadListe::InitReport()
{
  const TDownloadArt &art = ArtOf(FReportId);
  // The last argument is the id without its final three digits, 83020 for 83020001.
  UseImport(FReportId, art.Caption, FReportId / 1000);
  const TWebWK wk = ReadWebWK(FDienst);
  TBuild oben = TBuild(TopPanel).Row();
  // An archive download does not concern the open event, so the panel names the archive in place
  // of the linked event.
  if (art.InsArchiv)
    AddArchivBez(oben, true);
  else
    BuildWebWK(oben, FDienst);
  BuildServer(oben, FDienst, wk);
  ShowWebWK(*this, FDienst, wk);
  TopPanel->show();
}

std::unique_ptr<TImport> TDownloadListe::CreateImport(TImportProtokoll &protokoll)
{
  return ArtOf(FReportId).Neu(*Daten(), *ImportHandler, protokoll, FDienst.Dienst);
}
