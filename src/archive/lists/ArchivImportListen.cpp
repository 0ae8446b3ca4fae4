#include "archive/lists/ArchivImportListen.h"

#include "archive/ArchivImport.h"
#include "archive/ArchivKopie.h"
#include "archive/LaeuferImport.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/MessageDlg.h"

namespace {

constexpr int KatKopieId = 8130001, ClubKopieId = 8160001;

const TFormVariant ArchivVariants[] = {
    FormVariant<TOLRptArchivImportForm, 8100001>("TOLRptArchivImportTeilnehmerForm"),
    FormVariant<TOLRptArchivImportForm, 8110001>("TOLRptArchivImportKategorienForm"),
    FormVariant<TOLRptArchivImportForm, 8120001>("TOLRptArchivImportClubsForm"),
    FormVariant<TZRRptArchivKopierenForm, KatKopieId>("TZRRptArchivKatKopierenForm"),
    FormVariant<TZRRptArchivKopierenForm, ClubKopieId>("TZRRptArchivClubKopierenForm"),
};

template <class T>
std::unique_ptr<TImport> NeuerImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll)
{
  return std::make_unique<T>(daten, wahl, protokoll);
}

struct TArchivImportListe {
  int ReportId;
  MLText Caption;
  std::unique_ptr<TImport> (*Neu)(const TUrWKDaten &, const TImportHandler &, TImportProtokoll &);
};

const TArchivImportListe ArchivImporte[] = {
    {8100001, "Teilnehmer in das Archiv importieren", NeuerImport<TLaeuferImport>},
    {8110001, "Kategorien in das Archiv importieren", NeuerImport<TArchivKatImport>},
    {8120001, "Vereine in das Archiv importieren", NeuerImport<TArchivClubImport>},
};

const TArchivImportListe &ArchivImportOf(int reportId)
{
  return *std::ranges::find(ArchivImporte, reportId, &TArchivImportListe::ReportId);
}

constexpr int HelpOf(int reportId)
{
  return reportId / 1000;
}

} // namespace

void TOLRptArchivImportForm::InitReport()
{
  UseImport(FReportId, ArchivImportOf(FReportId).Caption, HelpOf(FReportId));
}

std::unique_ptr<TImport> TOLRptArchivImportForm::CreateImport(TImportProtokoll &protokoll)
{
  return ArchivImportOf(FReportId).Neu(*Archiv, *ImportHandler, protokoll);
}

// --- into the event

TZRRptArchivKopierenForm::TZRRptArchivKopierenForm(QWidget *owner, int reportId)
    : TOLRptImportBaseForm(owner),
      FReportId(reportId),
      Archiv(OpenLastArchiv())
{
  if (!Archiv)
    Abort();
}

bool TZRRptArchivKopierenForm::IsKat() const
{
  return FReportId == KatKopieId;
}

void TZRRptArchivKopierenForm::InitReport()
{
  const MLText caption = IsKat() ? MLText("Kategorien vom Archiv in den Wettkampf kopieren")
                                 : MLText("Vereine vom Archiv in den Wettkampf kopieren");
  UseImport(FReportId, caption, HelpOf(FReportId));
}

std::unique_ptr<TImport> TZRRptArchivKopierenForm::CreateImport(TImportProtokoll &protokoll)
{
  if (IsKat())
    return std::make_unique<TKatKopie>(*Archiv, *ImportHandler, protokoll);
  return std::make_unique<TClubKopie>(*Archiv, *ImportHandler, protokoll);
}

bool TZRRptArchivKopierenForm::Frage()
{
  if (std::exchange(FGefragt, false))
    return true;
  return IsKat()
             ? FrageDlg(this, "Kategorien kopieren",
                        "Die Kategorien im aktuellen Wettkampf werden jetzt ueberschrieben.")
             : FrageDlg(this, "Vereine kopieren", "Die Vereine im aktuellen Wettkampf werden jetzt ueberschrieben.");
}

void TZRRptArchivKopierenForm::WriteEinstellungen(const TImport &, TImportProtokoll &protokoll)
{
  const MLText vorher = IsKat() ? MLText("Anzahl Kategorien vorher") : MLText("Anzahl Vereine vorher");
  protokoll.Log(QChar(1) + MLTranslate("Archiv") + ": " + Archiv->Bez);
  protokoll.Log(QChar(1) + MLTranslate("Wettkampf") + ": " + WKDaten->Bez);
  protokoll.Log("     " + MLTranslate(vorher) + ": " +
                QString::number(TWKCursor(IsKat() ? "Kat" : "Club").RecordCount()));
}
