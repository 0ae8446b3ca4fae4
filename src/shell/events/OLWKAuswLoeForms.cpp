#include "shell/events/OLWKAuswLoeForms.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/Pictures.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Feedback.h"
#include "shell/events/WKFolders.h"
#include "shell/events/WKListeGrid.h"
#include "shell/events/WKQuestions.h"
#include "shell/events/WKRepair.h"
#include "shell/forms/VNVerzForm.h"

#include <QScopeGuard>

namespace {
struct TAuswLoeTexte {
  int SelectHelp, DeleteHelp;
  MLText Select, NotSelected, Repair, Delete, DeleteHint, DeleteQuestion;
};
const TAuswLoeTexte WettkampfTexte{1010,
                                   1100,
                                   "Wettkampf auswaehlen",
                                   "Wettkampf konnte nicht ausgewaehlt werden",
                                   "Wettkampf reparieren",
                                   "Wettkampf loeschen",
                                   "Den markierten Wettkampf loeschen",
                                   "Der gewaehlte Wettkampf wird geloescht."};
const TAuswLoeTexte ArchivTexte{8040,
                                8060,
                                "Archiv auswaehlen",
                                "Archiv konnte nicht ausgewaehlt werden",
                                "Archiv reparieren",
                                "Archiv loeschen",
                                "Das markierte Archiv loeschen",
                                "Das gewaehlte Archiv wird geloescht."};

const TAuswLoeTexte &TexteOf(TDatenArt art)
{
  return art.IsArchiv() ? ArchivTexte : WettkampfTexte;
}
} // namespace

TOLWKAuswLoeBaseForm::TOLWKAuswLoeBaseForm(QWidget *owner, TDatenArt art)
    : TBaseDlgForm(owner),
      Art(art)
{
}

void TOLWKAuswLoeBaseForm::BuildControls(TBuild &page)
{
  AllowResize = true;
  TBuild top = page.Row();
  top.Add(VN(fld_AktDatenVerz), "Stamm-Ordner", "", &TOLWKAuswLoeBaseForm::RootChanged);
  fld_AktDatenVerz->SetRightButton("Ordner", "Ordner auswaehlen");
  Connect(fld_AktDatenVerz, &TVNTextEdit::RightButtonClick, this, &TOLWKAuswLoeBaseForm::SelectRoot);
  top.Add(VN(fld_IsRemote));
  top.Add(VN(btn_Switch), "", "", &TOLWKAuswLoeBaseForm::btn_SwitchClick);
  top.Add<TVNButton>("btn_RestoreGrid", "", "Tabellen-Layout zuruecksetzen", [this] {
    GridLayouts.RestoreOrg(*fld_WKListe->ActiveView(), GetIniDateiName());
    fld_WKListe->ActiveView()->setFocus();
  });

  page.Add(VN(fld_WKListe));
  ConfirmByRow(*fld_WKListe->BuildView("tvWKListe", Art));
}

void TOLWKAuswLoeBaseForm::DoInit()
{
  SaveOrgGridLayout(*fld_WKListe);
  RestoreGridLayout(*fld_WKListe);
  fld_AktDatenVerz->setText(ExistingFolderOrWarn(parentWidget(), Art.Settings().Root));
}

void TOLWKAuswLoeBaseForm::DoAfterShow()
{
  fld_AktDatenVerz->ShowTextRight();
  if (!fld_WKListe->IsEmpty())
    fld_WKListe->ActiveView()->setFocus();
}

void TOLWKAuswLoeBaseForm::DoDestroy()
{
  SaveGridLayout(*fld_WKListe);
}

void TOLWKAuswLoeBaseForm::RootChanged()
{
  NeuaktDatenVerz = WithSlash(fld_AktDatenVerz->text());
  const bool exists = NeuaktDatenVerz.startsWith('/') && FolderExists(NeuaktDatenVerz);
  fld_AktDatenVerz->SetFontColor(exists ? Qt::black : Qt::red);
  if (exists)
    RefreshWKListe();
}

void TOLWKAuswLoeBaseForm::RefreshWKListe()
{
  ShowDrive(IsRemoteDrive(NeuaktDatenVerz));
  fld_WKListe->ReadList(NeuaktDatenVerz, Art, FolderNameOf(Art.Settings().Last));
  btn_OK->setEnabled(!fld_WKListe->IsEmpty());
  const bool isTyping = fld_AktDatenVerz->hasFocus() && fld_AktDatenVerz->isModified();
  if (fld_WKListe->IsEmpty() || isTyping)
    fld_AktDatenVerz->setFocus();
  else
    fld_WKListe->ActiveView()->setFocus();
}

void TOLWKAuswLoeBaseForm::ShowDrive(bool isRemote)
{
  fld_IsRemote->setText(MLTranslate(isRemote ? "Netzwerk" : "Lokal"));
  fld_IsRemote->setFont(GetAppFont(isRemote));
  QPalette colors = fld_IsRemote->palette();
  colors.setColor(QPalette::WindowText, isRemote ? Qt::darkMagenta : Qt::darkGreen);
  fld_IsRemote->setPalette(colors);
  btn_Switch->setToolTip(
      MLTranslate(isRemote ? "Zeige letzten lokalen Stamm-Ordner" : "Zeige letzten Netzwerk-Stamm-Ordner"));
}

void TOLWKAuswLoeBaseForm::SelectRoot()
{
  if (QString folder = fld_AktDatenVerz->text(); SelectVerz(this, folder))
    fld_AktDatenVerz->setText(folder);
}

void TOLWKAuswLoeBaseForm::btn_SwitchClick()
{
  const TVerzSettings verz = Art.Settings();
  const bool toRemote = fld_IsRemote->text() == MLTranslate("Lokal");
  const QString target = toRemote ? verz.RootRemote : verz.RootLokal;
  if (target.isEmpty())
    return Beep();
  const QString existing = ExistingFolderOrWarn(this, target);
  if (!toRemote || FolderExists(target))
    fld_AktDatenVerz->setText(existing);
  else if (!verz.RootLokal.isEmpty())
    fld_AktDatenVerz->setText(verz.RootLokal);
}

void TOLWKAuswLoeBaseForm::EingabePruefen()
{
  if (NeuaktDatenVerz.isEmpty())
    AddFeldFehler(fld_AktDatenVerz, "Bitte waehlen Sie den Stamm-Ordner aus!");
  else if (!NeuaktDatenVerz.startsWith('/') || !FolderExists(NeuaktDatenVerz))
    AddFeldFehler(fld_AktDatenVerz, "Ordner nicht gefunden");
  AbortOnFehler();
  NeuWKVerz = WithSlash(NeuaktDatenVerz + fld_WKListe->Ordner());
  if (fld_WKListe->IsEmpty() || !FolderExists(NeuWKVerz))
    FehlerDlgAbort(this, "Ordner nicht gefunden");
}

// --- selection

void TOLWKAuswaehlenForm::DoBeforeInit()
{
  setWindowTitle(TexteOf(Art).Select);
  HelpContext = TexteOf(Art).SelectHelp;
}

void TOLWKAuswaehlenForm::BuildControls(TBuild &page)
{
  TOLWKAuswLoeBaseForm::BuildControls(page);
  fld_WKListe->MitBeschaedigten = true;
}

void TOLWKAuswaehlenForm::EingabePruefen()
{
  TOLWKAuswLoeBaseForm::EingabePruefen();
  if (IsDamagedFolder(NeuWKVerz) && !Repariere([this] { return SaveDamagedFolder(NeuWKVerz, Art); }))
    Abort();
  if (!TUrWKDaten::CHeckWKApp(NeuWKVerz, Art.WKapp(), true))
    FehlerDlgAbort(this, TexteOf(Art).NotSelected);
  const auto opens = [this] { return RunGuarded([this] { Art.NewDaten()->Open(NeuWKVerz); }); };
  if (!opens() && !(OfferRepair() && opens()))
    FehlerDlgAbort(this, TexteOf(Art).NotSelected);
}

// The menu repairs only the open event, which a damaged one cannot become.
bool TOLWKAuswaehlenForm::OfferRepair()
{
  return TUrWKDaten::TestWKDBVersion(NeuWKVerz, Art.NewDaten()->aktDBVersion) && Repariere([&] {
           QStringList found;
           RepairWKFolder(
               NeuWKVerz, Art, ReadTableLocale(NeuWKVerz, "WKCfg"),
               {[](const QString &) {}, [&](const QString &line) { found += line; }, [](const QString &, int, int) {}});
           return found;
         });
}

bool TOLWKAuswaehlenForm::Repariere(const std::function<QStringList()> &repair)
{
  if (!FrageNeinDlg(this, TexteOf(Art).Repair, "Soll versucht werden, die Daten zu reparieren?"))
    return false;
  CheckNotInUse(this, NeuWKVerz);
  QStringList found;
  RunDBStep([&] { found = repair(); });
  constexpr int FitsTheBox = 15;
  MeldungDlg(this, TexteOf(Art).Repair, found.mid(0, FitsTheBox).join("\r\n"));
  return true;
}

void TOLWKAuswaehlenForm::DoOK()
{
  const TVerzSettings verz = Art.Settings();
  verz.Root = (IsRemoteDrive(NeuaktDatenVerz) ? verz.RootRemote : verz.RootLokal) = NeuaktDatenVerz;
  Art.MakeCurrent(NeuWKVerz);
}

// --- deletion

void TOLWKLoeschenForm::DoBeforeInit()
{
  setWindowTitle(TexteOf(Art).Delete);
  HelpContext = TexteOf(Art).DeleteHelp;
  btn_OK->setText("LoeschenDel");
  btn_OK->setToolTip(TexteOf(Art).DeleteHint);
  btn_OK->setIcon(GetPicture("btn_Loeschen"));
  ShowCancelAsClose();
}

void TOLWKLoeschenForm::EingabePruefen()
{
  TOLWKAuswLoeBaseForm::EingabePruefen();
  const QString question = MLTranslate(TexteOf(Art).DeleteQuestion) + "\r\n" + fld_WKListe->Bez();
  if (!FrageNeinDlg(this, TexteOf(Art).Delete, question))
    Abort();
  CheckNotInUse(this, NeuWKVerz);
}

void TOLWKLoeschenForm::DoOK()
{
  const auto refresh = qScopeGuard([this] { RunGuarded([this] { RefreshWKListe(); }); });
  if (QString &last = Art.Settings().Last; !last.isEmpty() && IsSamePath(last, NeuWKVerz)) {
    last.clear();
    if (!Art.IsArchiv())
      WKDaten.reset();
    RunSaving([] { AppCfg->WriteAppCfgWKVerz(); }); // who deletes may do so because the disk is full
  }
  for (const QString &left : DeleteWKFolder(NeuWKVerz))
    MeldungDlg(this, "Hinweis", MLTranslate("Verzeichnis konnte nicht vollstaendig geloescht werden:") + "\r\n" + left);
  RunSaving([this] { AppCfg->ForgetWK(WithoutSlash(NeuWKVerz)); });
}
