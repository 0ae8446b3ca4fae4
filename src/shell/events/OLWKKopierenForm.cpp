#include "shell/events/OLWKKopierenForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/FileError.h"
#include "platform/files/Paths.h"
#include "shell/events/WKListeGrid.h"
#include "shell/events/WKQuestions.h"

#include <QLayout>

namespace {
// Options stand to the right of what they belong to.
TBuild Indented(TBuild parent)
{
  TBuild column = parent.Column();
  column.Container()->layout()->setContentsMargins(18, 0, 0, 0);
  return column;
}
} // namespace

TOLWKKopierenForm::TOLWKKopierenForm(QWidget *owner, TDatenArt art)
    : TBaseDlgForm(owner),
      Art(art)
{
}

TOLWKKopierenForm::~TOLWKKopierenForm() = default;

void TOLWKKopierenForm::BuildControls(TBuild &page)
{
  setWindowTitle("Wettkampf kopieren");
  HelpContext = 1120;
  AllowResize = true;

  TBuild source = page.Panel("gb_Quelle", "Von welchem Wettkampf?").Row();
  source.Add(VN(fld_QuellWKs));
  TGridView *view = fld_QuellWKs->BuildView("tvQuellWKs", Art);
  TBuild tools = source.Column();
  tools.Item("miRestoreGrid", "", "Tabellen-Layout zuruecksetzen", "",
             [this, view] { GridLayouts.RestoreOrg(*view, GetIniDateiName()); });
  tools.Stretch();
  tools.Container()->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);

  TBuild target = page.Panel("gb_Ziel", "In welchen Wettkampf?");
  target.Add(VN(fld_CreateNewEvent), "Neuen Wettkampf anlegen", "", &TOLWKKopierenForm::ShowZiel);
  target.Add(VN(fld_WKBez), "Bezeichnung", "", [this] {
    if (IsNewEvent() && !IsVerzEdited)
      fld_aktWKVerz->setText(MakeShortFileName(fld_WKBez->text()));
  });
  fld_WKBez->SetMaxLength(60);
  target.Beside(VN(fld_aktWKVerz), "Ordner", "Wettkampf-Ordner");
  Connect(fld_aktWKVerz, &QLineEdit::textEdited, this, [this] { IsVerzEdited = true; });
  target.Add(VN(lbl_RestoreWarnung));

  BuildOptions(page.Panel("gb_Daten", "Welche Daten?"));
  page.Add(VN(Progressbar))->setValue(0);
}

void TOLWKKopierenForm::BuildOptions(TBuild options)
{
  TBuild columns = options.Row();
  TBuild whole = columns.Column();
  whole.Add(VN(cb_Alles), "Alles");
  whole.Add(VN(cb_WKCfg), "Wettkampf-Einstellungen")->setEnabled(false);
  whole.Add(VN(cb_Club), "Vereine");

  TBuild kat = columns.Column();
  kat.Add(VN(cb_Kat), "Kategorien");
  TBuild katParts = Indented(kat);
  katParts.Add(VN(cb_KatAlles), "Komplett");
  katParts.Add(VN(cb_KatClearStl), "Startlisten-Organisation loeschen");
  kat.Add(VN(cb_Bahnen), "Bahnen");
  TBuild bahnenParts = Indented(kat);
  bahnenParts.Add(VN(cb_BahnenAlles), "Komplett");
  bahnenParts.Add(VN(cb_BahnenClearStl), "Startlisten-Organisation loeschen");

  TBuild teiln = columns.Column();
  teiln.Add(VN(cb_Teiln), "Teilnehmers");
  TBuild teilnParts = Indented(teiln);
  teilnParts.Add(VN(cb_TeilnAlles), "Komplett");
  teilnParts.Add(VN(cb_TeilnClearStartZ), "Startzeiten loeschen");
  teilnParts.Add(VN(cb_TeilnClearZiel), "Zielzeiten und Stempel loeschen");
  teilnParts.Add(VN(cb_TeilnClearStartnr), "Startnummern loeschen");

  Groups = {{cb_Bahnen, cb_BahnenAlles, {cb_BahnenClearStl}, MLText("Keine Optionen fuer Bahnen ausgewaehlt")},
            {cb_Kat, cb_KatAlles, {cb_KatClearStl}, MLText("Keine Optionen fuer Kategorien ausgewaehlt")},
            {cb_Teiln,
             cb_TeilnAlles,
             {cb_TeilnClearStartZ, cb_TeilnClearZiel, cb_TeilnClearStartnr},
             MLText("Keine Optionen fuer Teilnehmer ausgewaehlt")}};
  for (TVNCheckbox *box : {cb_Alles, cb_WKCfg, cb_KatAlles, cb_BahnenAlles, cb_TeilnAlles})
    box->setChecked(true);
  ConnectOptions();
}

void TOLWKKopierenForm::ConnectOptions()
{
  for (const TGroup &group : Groups)
    Connect(group.Alles, &TVNCheckbox::Changed, this, [group] {
      for (TVNCheckbox *clear : group.Clear) // the only other choice is taken at once
        clear->setChecked(!group.Alles->isChecked() && group.Clear.size() == 1);
    });
  for (TVNCheckbox *box : findChild<QWidget *>("gb_Daten")->findChildren<TVNCheckbox *>())
    Connect(box, &TVNCheckbox::Changed, this, &TOLWKKopierenForm::EnableOptions);
}

void TOLWKKopierenForm::EnableOptions()
{
  const std::pair<TVNCheckbox *, TVNCheckbox *> needs[] = {
      {cb_Teiln, cb_Kat}, {cb_Teiln, cb_Club}, {cb_TeilnClearStartZ, cb_TeilnClearZiel}};
  for (const auto &[box, needed] : needs)
    if (box->isChecked())
      needed->setChecked(true);
  const bool parts = !cb_Alles->isChecked();
  cb_Club->setEnabled(parts);
  for (const TGroup &group : Groups) {
    group.Chosen->setEnabled(parts);
    group.Alles->setEnabled(parts && group.Chosen->isChecked());
    for (TVNCheckbox *clear : group.Clear)
      clear->setEnabled(group.Alles->isEnabled() && !group.Alles->isChecked());
  }
}

void TOLWKKopierenForm::DoInit()
{
  btn_OK->setText(MLTranslate("Start_Action"));
  ShowCancelAsClose();
  RereadWKCfg();
  SaveOrgGridLayout(*fld_QuellWKs);
  RestoreGridLayout(*fld_QuellWKs);
  fld_QuellWKs->ReadList(AppCfg->aktDatenVerz, Art);
  fld_CreateNewEvent->setChecked(AppCfg->CreateNewRestoreEvent);
  EnableOptions();
  ShowZiel();
  Connect(fld_QuellWKs->ActiveView(), &TGridView::FocusedRowChanged, this, &TOLWKKopierenForm::ShowZiel);
}

void TOLWKKopierenForm::DoDestroy()
{
  SaveGridLayout(*fld_QuellWKs);
  AppCfg->CreateNewRestoreEvent = IsNewEvent();
  RunSaving([] { AppCfg->WriteAppCfgWKVerz(); });
}

void TOLWKKopierenForm::ShowZiel()
{
  IsVerzEdited = false;
  fld_aktWKVerz->setReadOnly(!IsNewEvent());
  fld_WKBez->setText(IsNewEvent() ? fld_QuellWKs->Bez() : WKDaten->Bez);
  fld_aktWKVerz->setText(IsNewEvent() ? MakeShortFileName(fld_WKBez->text()) : FolderNameOf(WKDaten->aktWKVerz));
  lbl_RestoreWarnung->setText(
      MLTranslate(IsNewEvent() ? "Kopieren in einen neuen Wettkampf" : "Kopieren ueberschreibt diesen Wettkampf!"));
  ColorTargetWarning(fld_CreateNewEvent, lbl_RestoreWarnung);
}

TCopyOptions TOLWKKopierenForm::Options() const
{
  return {.Alles = cb_Alles->isChecked(),
          .Club = cb_Club->isChecked(),
          .Kat = cb_Kat->isChecked(),
          .Bahnen = cb_Bahnen->isChecked(),
          .Teiln = cb_Teiln->isChecked(),
          .KatClearStl = cb_KatClearStl->isChecked(),
          .BahnenClearStl = cb_BahnenClearStl->isChecked(),
          .ClearStartZ = cb_TeilnClearStartZ->isChecked(),
          .ClearZiel = cb_TeilnClearZiel->isChecked(),
          .ClearStartnr = cb_TeilnClearStartnr->isChecked(),
          .WithSpeaker = Art.Kind == TDatenArt::Family};
}

// --- OK

void TOLWKKopierenForm::EingabePruefen()
{
  CheckFolders();
  CheckOptions();
  OpenQuellWKDaten();
  if (!IsNewEvent() && !cb_Alles->isChecked() && QuellWKDaten->IstEtappenAnz != WKDaten->IstEtappenAnz &&
      !FrageNeinDlg(this, "Warnung",
                    "Die beiden Wettkaempfe haben eine unterschiedliche Anzahl Etappen.\\\\nTrotzdem kopieren?"))
    Abort();
  ConfirmOverwrite(this, ZielVerz, Art);
}

void TOLWKKopierenForm::CheckFolders()
{
  if (IsNewEvent())
    fld_aktWKVerz->setText(MakeShortFileName(fld_aktWKVerz->text()));
  CheckFeldEingabe(fld_WKBez);
  CheckFeldEingabe(fld_aktWKVerz);
  AbortOnFehler();
  if (fld_QuellWKs->IsEmpty())
    FehlerDlgAbort(this, "Kein Wettkampf gefunden");
  ZielVerz = IsNewEvent() ? JoinPath(AppCfg->aktDatenVerz, fld_aktWKVerz->text()) : WKDaten->aktWKVerz;
  QuellVerz = JoinPath(AppCfg->aktDatenVerz, fld_QuellWKs->Ordner());
  if (IsSamePath(ZielVerz, QuellVerz) || ZielVerz.compare(QuellVerz, Qt::CaseInsensitive) == 0)
    AddFeldFehler(fld_WKBez, "Die beiden Ordner muessen unterschiedlich sein.");
  AbortOnFehler();
}

void TOLWKKopierenForm::CheckOptions()
{
  for (const TGroup &group : Groups)
    if (group.Alles->isEnabled() && !group.Alles->isChecked() &&
        std::none_of(group.Clear.begin(), group.Clear.end(), std::mem_fn(&TVNCheckbox::isChecked)))
      FehlerDlgAbort(this, group.NoOptionText);
}

void TOLWKKopierenForm::OpenQuellWKDaten()
{
  if (!TUrWKDaten::TestWKDBVersion(QuellVerz, WKDaten->DBVersion))
    FehlerDlgAbort(this, "Der ausgewaehlte Wettkampf hat ein anderes Datenformat.");
  QuellWKDaten = Art.NewWKDaten();
  if (!RunGuarded([this] { QuellWKDaten->Open(QuellVerz); }))
    FehlerDlgAbort(this, "Die Daten dieses Wettkampfes sind unvollstaendig oder beschaedigt.");
  if (HasOpenTables(QuellVerz))
    RefuseForOtherUsers(this);
}

void TOLWKKopierenForm::DoOK()
{
  const bool isCopied = RunGuarded([this] { IsNewEvent() ? CopyIntoNewEvent() : CopyInto(*WKDaten); });
  QuellWKDaten.reset();
  Progressbar->setRange(0, 1);
  Progressbar->setValue(isCopied);
  Progressbar->SetStatusText({});
  MeldungDlg(this, windowTitle(), isCopied ? "Fertig!" : "Abgebrochen mit Fehler");
  if (!WKDaten || !WKDaten->IsOpen()) { // its drive went away
    WKDaten.reset();
    AppCfg->LAstWKVerz.clear();
    reject();
  }
}

void TOLWKKopierenForm::CopyInto(TZRWKDaten &ziel)
{
  const auto progress = [this](const MLText &text, int step, int stepCount) {
    Progressbar->setRange(0, stepCount);
    Progressbar->setValue(step);
    Progressbar->SetStatusText(MLTranslate(text));
    Progressbar->repaint();
  };
  try {
    RunDBStep([&] { CopyWK(*QuellWKDaten, ziel, fld_WKBez->text(), Options(), progress); });
  } catch (const EFileError &error) {
    FehlerDlgAbort(this, MLTranslate("Datei konnte nicht kopiert werden") + ":\r\n" + error.Message);
  }
}

// The open event stays the open one until the new one is complete.
void TOLWKKopierenForm::CopyIntoNewEvent()
{
  DBLocaleId = QuellWKDaten->GetLocaleId();
  const auto ziel = Art.NewWKDaten();
  ziel->CreateNeuenWK(ZielVerz, QuellWKDaten->IstEtappenAnz);
  ziel->Open(ZielVerz);
  CopyInto(*ziel);
  TTable katTyp = ziel->CreateWKTable("KatTyp");
  OpenDBTable(katTyp);
  if (katTyp.RecordCount() == 0)
    ziel->InitKatTypDB(katTyp);
  WKDaten->Open(ZielVerz);
  Art.MakeCurrent(ZielVerz);
}
