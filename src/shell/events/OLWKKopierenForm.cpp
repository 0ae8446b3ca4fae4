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
    : TOLWKZielForm(owner, art, {"Kopieren in einen neuen Wettkampf", "Kopieren ueberschreibt diesen Wettkampf!"})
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

  BuildZiel(page.Panel("gb_Ziel", "In welchen Wettkampf?"));
  BuildOptions(page.Panel("gb_Daten", "Welche Daten?"));
  BuildProgress(page);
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
  cb_WKCfg->setChecked(MitEinstellungen());
  const bool parts = !cb_Alles->isChecked();
  cb_Club->setEnabled(parts);
  for (const TGroup &group : Groups) {
    group.Chosen->setEnabled(parts);
    group.Alles->setEnabled(parts && group.Chosen->isChecked());
    for (TVNCheckbox *clear : group.Clear)
      clear->setEnabled(group.Alles->isEnabled() && !group.Alles->isChecked());
  }
}

bool TOLWKKopierenForm::MitEinstellungen() const
{
  return BringtEinstellungen(Options(), *WKDaten);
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
  Connect(fld_CreateNewEvent, &TVNCheckbox::Changed, this, &TOLWKKopierenForm::EnableOptions);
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

QString TOLWKKopierenForm::QuellBez() const
{
  return fld_QuellWKs->Bez();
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
          .InNeuen = IsNewEvent()};
}

// --- OK

void TOLWKKopierenForm::EingabePruefen()
{
  if (fld_QuellWKs->IsEmpty())
    FehlerDlgAbort(this, "Kein Wettkampf gefunden");
  QuellVerz = JoinPath(AppCfg->aktDatenVerz, fld_QuellWKs->Ordner());
  CheckZiel(QuellVerz);
  CheckOptions();
  OpenQuellWKDaten();
  if (!IsNewEvent() && !cb_Alles->isChecked() && QuellWKDaten->IstEtappenAnz != WKDaten->IstEtappenAnz &&
      !FrageNeinDlg(this, "Warnung",
                    "Die beiden Wettkaempfe haben eine unterschiedliche Anzahl Etappen.\\\\nTrotzdem kopieren?"))
    Abort();
  ConfirmOverwrite(this, ZielVerz, Art);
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
  Verluste.clear();
  Run([this] { IsNewEvent() ? CopyIntoNewEvent() : CopyInto(*WKDaten); });
  QuellWKDaten.reset();
  if (!Verluste.isEmpty())
    MeldungDlg(this, windowTitle(), Verluste.join("\r\n"));
}

void TOLWKKopierenForm::CopyInto(TZRWKDaten &ziel)
{
  const auto progress = [this](const MLText &text, int step, int stepCount) { ShowStep(text, step, stepCount); };
  try {
    RunDBStep([&] { Verluste = CopyWK(*QuellWKDaten, ziel, fld_WKBez->text(), Options(), progress); });
  } catch (const EFileError &error) {
    FehlerDlgAbort(this, MLTranslate("Datei konnte nicht kopiert werden") + ":\r\n" + error.Message);
  }
}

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
  RunSaving([this] { AppCfg->ForgetWK(WithoutSlash(ZielVerz)); }); // the one that was there before
  OpenZiel();
}
