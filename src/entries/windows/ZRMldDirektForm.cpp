#include "entries/windows/ZRMldDirektForm.h"

#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "entries/windows/ArchivPanel.h"
#include "entries/windows/KatZaehler.h"
#include "entries/windows/SettingBox.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNCheckCombobox.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/MLTranslator.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Feedback.h"

#include <QKeyEvent>
#include <QLayout>

static const TFormRegistration<TZRMldDirektForm> Registration;

// --- controls

TGridColumns TZRMldDirektForm::Spalten()
{
  QStringList vorn{"IdNr",    "ChipNr1", "KatNr",      "StartNr",   "Start1", "Name",     "Vorname", "IstStartgeld",
                   "Bezahlt", "Jgg",     "ChipNrBck1", "Maennlich", "ClubNr", "MietChip", "IOFIdNr"};
  if (WKDaten->IsTeamWK())
    vorn.insert(vorn.indexOf("IstStartgeld"), "TeamIdNr");
  TGridColumns spalten = TZRMldTeilnehmerForm::Spalten();
  spalten.first() =
      TGridColumnDef{"IdNr", "Nr", 50, {}, coNoFocus | coKeep}; // narrow, so that all of an entry is in sight
  for (TGridColumnDef &spalte : spalten) {
    spalte.Sort = spalte.Name == "IdNr";
    spalte.Options |= coNoSort;
    if (spalte.Name == "ChipNr1")
      spalte.Options |= coKeep;
    else if (!vorn.contains(spalte.Name) || spalte.Name == "ChipNrBck1")
      spalte.Options |= coHidden;
  }
  std::ranges::stable_sort(spalten, {}, [&](const TGridColumnDef &spalte) {
    return vorn.contains(spalte.Name) ? vorn.indexOf(spalte.Name) : vorn.size();
  });
  return spalten;
}

void TZRMldDirektForm::BuildViews()
{
  TZRMldTeilnehmerForm::BuildViews();
  setWindowTitle("Tagesmeldungen");
  HelpContext = 2120;
  tvWorkGridDB->SetNoDataText("Keine neuen Tagesmeldungen");
  for (QWidget *part : std::initializer_list<QWidget *>{WorkTabs, fld_GroupBy, gb_LayoutVorlagen})
    part->hide();
  ForceSetting(fld_MldEOD, true);
  ForceSetting(ArchivPanel->fld_MldQuickEnter, false);
  ArchivPanel->fld_UseArchivClubNr->setEnabled(false);
  BuildDesk();
}

void TZRMldDirektForm::BuildDesk()
{
  TBuild(TopPanel).Add<TVNLabel>("lbl_TopPanel",
                                 "Beachte: In der Tabelle werden nur die neuesten Meldungen angezeigt!");
  TopPanel->layout()->setContentsMargins(6, 4, 6, 4);
  TopPanel->show();

  TBuild strip(KatZaehler->parentWidget());
  strip.Add(VN(fld_Stg2), "Start_Fee2", "Startgeld umschalten fuer diese Meldung", [this] {
    if (IsInserting())
      UpdateStartgeld();
  });
  Connect(fld_Stg2, &TVNCheckbox::KeyDown, this, [this](QKeyEvent *key) {
    if (key->key() != Qt::Key_Return && key->key() != Qt::Key_Enter)
      return;
    key->accept();
    FocusGrid();
    miPostClick();
  });
  strip.Stretch();
  strip.Add(VN(btn_StartInsert), "Neue Meldungen hinzufuegen", "Klicken Sie hier, um die Neueingabe zu beginnen",
            [this] {
              FocusGrid();
              DoInsert();
            });
  btn_StartInsert->setMinimumSize(220, 32);

  TBuild(tbWorkLeft)
      .Panel("gb_Kat", "Erlaubte Kategorien")
      .Add(VN(fld_KatTyp), "", "Die Eingabe wird auf diese Kategorientypen beschraenkt");
  Connect(fld_KatTyp, &TVNCombobox::CloseUp, this, &TZRMldDirektForm::FilterKategorien);
  Connect(fld_MldCalcStart, &TVNCheckbox::Changed, this, &TZRMldDirektForm::BieteStartAn);
}

// --- opening and closing

void TZRMldDirektForm::ReadSettings()
{
  TZRMldTeilnehmerForm::ReadSettings();
  ReadSweJungAlter();
  const QStringList erlaubt = TIniFile(FormIniDateiName).ReadString("Settings", "ClassesAllowed").split(';');
  fld_KatTyp->ClearCheckItems();
  for (const QString &name : WKDaten->GetKatTypList())
    fld_KatTyp->AddCheckItem(name, erlaubt.contains(QString::number(fld_KatTyp->count())));
  fld_KatTyp->SetChecked(0, false);
  fld_KatTyp->CheckAlleIfNone();
}

void TZRMldDirektForm::ReadSweJungAlter()
{
  constexpr int Schwedisch = 4, Standard = 16;
  if (!TMLTranslator::Current() || TMLTranslator::Current()->Language() != Schwedisch)
    return;
  TIniFile ini(AppCfg->GetIniDateiName());
  SweJungAlter = ini.ReadInteger("Sverige", "AlderUngdom", -1);
  if (SweJungAlter >= 0)
    return;
  SweJungAlter = Standard;
  ini.WriteInteger("Sverige", "AlderUngdom", Standard);
  RunSaving([&] { ini.Save(); });
}

void TZRMldDirektForm::OpenDatabase()
{
  TZRMldTeilnehmerForm::OpenDatabase();
  FErsteIdNr = GetNextIdNr(WorkDB);
  WorkDB.SetFilterTerms({{"IdNr", ">=", FErsteIdNr}});
  WorkDB.SetFiltered(true);
  WorkDB.Refresh();
}

void TZRMldDirektForm::DoAfterCreate()
{
  TZRMldTeilnehmerForm::DoAfterCreate();
  mnpMeldungen->hide();
  FilterKategorien();
  WriteCaption();
}

void TZRMldDirektForm::WriteCaption()
{
  const QString etappe = " - " + MLTranslate("E_Stage") + strEt + ": " + WKDaten->EtappeName[FormEtappe];
  setWindowTitle(WKDaten->IsMTWK() ? FormCaption + etappe : FormCaption);
}

void TZRMldDirektForm::DoAfterVisible()
{
  TZRMldTeilnehmerForm::DoAfterVisible();
  if (ArchivPanel->IsDa() && !ArchivPanel->IsOffen()) {
    if (FrageDlg(this, windowTitle(), "Soll das Archiv gleich mit geoeffnet werden?"))
      RunGuarded([this] { ArchivPanel->Open(); });
    ArchivPanel->fld_MldAutoArchiv->setChecked(true);
  }
  if (!FGeaendert)
    DoInsert();
}

void TZRMldDirektForm::WriteSettings()
{
  TZRMldTeilnehmerForm::WriteSettings();
  QString erlaubt;
  for (const QVariant &typ : ErlaubteKatTypen())
    erlaubt += typ.toString() + ";";
  TIniFile ini(FormIniDateiName);
  ini.WriteString("Settings", "ClassesAllowed", erlaubt);
  ini.Save();
}

// --- classes that may be chosen

QVariantList TZRMldDirektForm::ErlaubteKatTypen() const
{
  QVariantList typen;
  for (int typ = 1; typ < fld_KatTyp->count() && !fld_KatTyp->IsChecked(0); ++typ)
    if (fld_KatTyp->IsChecked(typ))
      typen += typ;
  return typen;
}

void TZRMldDirektForm::FilterKategorien()
{
  fld_KatTyp->CheckAlleIfNone();
  const QVariantList typen = ErlaubteKatTypen();
  TGridView *liste = Liste("KatNr");
  const TGridFilterTerm term{liste->Column("KatTyp1"), TGridOperator::InList, typen};
  liste->SetColumnFilter(term.Column, typen.isEmpty() ? std::nullopt : std::optional(term));
}

// --- entering

void TZRMldDirektForm::NewTeilnRecord()
{
  TZRMldTeilnehmerForm::NewTeilnRecord();
  FIstGeschlechtGetippt = false;
  fld_Stg2->setChecked(fld_Startgeld2->isChecked());
  MeldeNurFuerEtappe();
  BieteStartAn();
}

void TZRMldDirektForm::PruefeTeiln()
{
  if (ZeitFeld(WorkDB, Feld::Start[FormEtappe]) == FAngebotenerStart)
    BieteStartAn(); // it may have been put off since then
  TZRMldTeilnehmerForm::PruefeTeiln();
}

void TZRMldDirektForm::WriteWithPost()
{
  if (IsTeilnView() && WorkDB.State() == TTableState::Insert)
    WorkDB.NumberOnPost("IdNr", FErsteIdNr); // else he would not be shown when the last entry was deleted meanwhile
  TZRMldTeilnehmerForm::WriteWithPost();
}

// The mass start of the class, as soon as it tells that its start is not punched, and unless it is to be computed. A
// typed start stays.
void TZRMldDirektForm::BieteStartAn()
{
  const QString start = Feld::Start[FormEtappe];
  const int bisher = ZeitFeld(WorkDB, start);
  if (!IsInserting() || !IsSichtbar(start) || (bisher != FAngebotenerStart && bisher < KeineZeit))
    return;
  const bool isOffen = fld_MldCalcStart->isChecked() || WorkDB.IsNull("KatNr") ||
                       StempeltStart(WorkDB.Value("KatNr"), RefKatDB, FormEtappe);
  FAngebotenerStart = isOffen ? KeineZeit : Massenstart();
  WorkDB.Set(start, FAngebotenerStart < KeineZeit ? QVariant(FAngebotenerStart) : QVariant());
}

int TZRMldDirektForm::Massenstart() const
{
  TWKCursor alle("Teiln"), kat("Kat");
  return TZRWKDaten::GetMassenstart(FormEtappe, WorkDB.Int("KatNr"), alle, kat);
}

bool TZRMldDirektForm::UseStartgeld2() const
{
  return IsInserting() ? fld_Stg2->isChecked() : TZRMldTeilnehmerForm::UseStartgeld2();
}

void TZRMldDirektForm::TeilnChanged(const QString &field)
{
  if (field == "KatNr" || field == "Jgg")
    CheckJugendStartgeld();
  if (field == "KatNr") {
    BieteStartAn();
    FolgeGeschlecht();
  } else if (field == "Maennlich")
    FIstGeschlechtGetippt = true;
  TZRMldTeilnehmerForm::TeilnChanged(field);
}

// Here the class comes first, and nobody need type what it tells.
void TZRMldDirektForm::FolgeGeschlecht()
{
  if (IsInserting() && !FIstGeschlechtGetippt && WorkDB.IsNull("ArchivIdNr") &&
      RefKatDB.Locate("KatNr", WorkDB.Value("KatNr")) && !RefKatDB.IsNull("Maennlich"))
    WorkDB.Set("Maennlich", RefKatDB.Value("Maennlich"));
}

void TZRMldDirektForm::CheckJugendStartgeld()
{
  if (SweJungAlter == 0 || !IsInserting() || WorkDB.IsNull("Jgg") || !RefKatDB.Locate("KatNr", WorkDB.Value("KatNr")))
    return;
  if (RefKatDB.Float("Startgeld2") <= 0)
    fld_Stg2->setChecked(false);
  else if (const int alter = WettkampfJahr() - WorkDB.Int("Jgg"); IsInRange(alter, 1, 149))
    fld_Stg2->setChecked(alter <= SweJungAlter);
}

void TZRMldDirektForm::UpdateMenuExtra()
{
  TZRMldTeilnehmerForm::UpdateMenuExtra();
  btn_StartInsert->setEnabled(miInsert->isEnabled());
  fld_Stg2->setEnabled(IsInserting());
}

void TZRMldDirektForm::WorkDBBeforeEdit(TTable &)
{
  Beep();
  if (!FrageNeinDlg(this, windowTitle(), "Sie wollen gerade eine vorhandene Meldung aendern.\\\\nWeiter?"))
    Abort();
}

// There is always a new entry waiting; it does not keep the window open.
bool TZRMldDirektForm::CheckGeaendert()
{
  return (Closing && IsInserting()) || TZRMldTeilnehmerForm::CheckGeaendert();
}
