#include "shell/events/OLWKNeuBearbeitenForms.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"
#include "shell/events/WKQuestions.h"

#include <QScopedValueRollback>

namespace {
constexpr int NameLength = 60, NameWidth = 380;

void SetNewEventDefaults(TZRWKDaten &wk)
{
  wk.Bez = MLTranslate("Neuer Wettkampf");
  wk.ChipSystem = 1;
  wk.IstEtappenAnz = 2; // where there are several
  wk.MitJagdstart = true;
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    wk.EtappeName[etappe] = MLTranslate("Etappe") + " " + QString::number(etappe);
    wk.EtappeNullZeit[etappe] = KeineZeit;
  }
}
} // namespace

TOLWKNeuBearbeitenBaseForm::TOLWKNeuBearbeitenBaseForm(QWidget *owner, TDatenArt art, TWKFormMode mode)
    : TBaseDlgForm(owner),
      Art(art),
      IsNeu(mode == wkNeu)
{
}

void TOLWKNeuBearbeitenBaseForm::BuildControls(TBuild &page)
{
  setWindowTitle(IsNeu ? "Neuen Wettkampf anlegen" : "Wettkampf-Einstellungen bearbeiten");
  HelpContext = IsNeu ? 1090 : 1030;

  TBuild general = page.Panel("gb_Wettkampf", "Wettkampf");
  general.Add(VN(fld_aktDatenVerz), "Stamm-Ordner")->setReadOnly(true);
  general.Add(VN(fld_aktWKVerz), "Wettkampf-Ordner")->setReadOnly(!IsNeu);
  Connect(fld_aktWKVerz, &QLineEdit::textEdited, this, [this] { IsVerzEdited = true; });
  general.Add(VN(fld_WKBez), "Bezeichnung", "", [this] {
    if (IsNeu && !IsVerzEdited)
      fld_aktWKVerz->setText(MakeShortFileName(fld_WKBez->text()));
  });
  fld_WKBez->SetMaxLength(NameLength);
  fld_WKBez->setMinimumWidth(NameWidth);
  general.Add(VN(fld_ChipSystem), "Chip-System");
  general.Beside(VN(btn_CSCfg), "Chip-System", "Einstellungen fuer das Chip-System",
                 &TOLWKNeuBearbeitenBaseForm::btn_CSCfgClick);
  btn_CSCfg->setVisible(!IsNeu);
  fld_ChipSystem->addItems({MLTranslate("cs_Emit"), MLTranslate("cs_SPORTIdent")});
  BuildWKFelder(page, general);

  TBuild reports = page.Panel("gb_Berichte", "Berichte");
  reports.Add(VN(fld_RptZus1), "Zusatz 1");
  reports.Add(VN(fld_RptZus2), "Zusatz 2");
  reports.Add(VN(fld_RptPrintExtraLine), "Zusaetzliche Zeile in Berichten mit den Zusatzfeldern");

  for (const TEtappeFelder &etappe : Etappen) {
    etappe.Nullzeit->SetWKNullzeit(0);
    etappe.Nullzeit->SetWKZeitAbs(true);
    etappe.Nullzeit->SetMaxLength(10);
    etappe.Nullzeit->setToolTip("Kurz vor dem ersten Start. Aeltere Chips zaehlen nur 12 Stunden.");
    etappe.Nullzeit->setPlaceholderText(MLTranslate("hh:mm:ss"));
  }
}

void TOLWKNeuBearbeitenBaseForm::DoInit()
{
  AktWKApp = Art.WKapp();
  fld_aktDatenVerz->setText(AppCfg->aktDatenVerz);
  if (IsNeu) {
    const auto defaults = Art.NewWKDaten();
    SetNewEventDefaults(*defaults);
    return LoadWKFelder(*defaults);
  }
  WKDaten->ReadWKCfg();
  fld_aktWKVerz->setText(FolderNameOf(WKDaten->aktWKVerz));
  LoadWKFelder(*WKDaten);
  FBegun = Values();
}

void TOLWKNeuBearbeitenBaseForm::DoAfterShow()
{
  fld_aktDatenVerz->ShowTextRight();
  fld_WKBez->setFocus();
  fld_WKBez->selectAll();
}

void TOLWKNeuBearbeitenBaseForm::LoadWKFelder(const TZRWKDaten &wk)
{
  fld_WKBez->setText(wk.Bez);
  fld_ChipSystem->setCurrentIndex(wk.ChipSystem == 0 ? 0 : 1);
  fld_RptZus1->setText(wk.RptZus1);
  fld_RptZus2->setText(wk.RptZus2);
  fld_RptPrintExtraLine->setChecked(wk.RptPrintExtraLine);
  for (int nr = 1; const TEtappeFelder &etappe : Etappen) {
    if (etappe.Name)
      etappe.Name->setText(wk.EtappeName[nr]);
    etappe.Datum->SetDate(wk.EtappeNzDatum[nr]);
    etappe.Nullzeit->SetWert(wk.EtappeNullZeit[nr++]);
  }
}

void TOLWKNeuBearbeitenBaseForm::StoreWKFelder(TZRWKDaten &wk) const
{
  wk.Bez = fld_WKBez->text();
  wk.ChipSystem = fld_ChipSystem->currentIndex();
  wk.RptZus1 = fld_RptZus1->text();
  wk.RptZus2 = fld_RptZus2->text();
  wk.RptPrintExtraLine = fld_RptPrintExtraLine->isChecked();
  for (int nr = 1; const TEtappeFelder &etappe : Etappen) {
    if (etappe.Name)
      wk.EtappeName[nr] = etappe.Name->text();
    wk.EtappeNzDatum[nr] = etappe.Datum->Date();
    wk.EtappeNullZeit[nr++] = etappe.Nullzeit->Wert();
  }
}

void TOLWKNeuBearbeitenBaseForm::EingabePruefen()
{
  if (IsNeu) {
    fld_aktWKVerz->setText(MakeShortFileName(fld_aktWKVerz->text()));
    CheckFeldEingabe(fld_aktWKVerz);
  }
  CheckFeldEingabe(fld_WKBez);
  for (const TEtappeFelder &etappe : Etappen.first(EtappenAnz()))
    CheckEtappe(etappe);
  AbortOnFehler();
  if (IsNeu)
    CheckNeuWKVerz();
  else
    ConfirmServerChange(this, WKDaten->aktWKVerz);
}

void TOLWKNeuBearbeitenBaseForm::CheckEtappe(const TEtappeFelder &etappe)
{
  AbortOnFehler(); // one mark at a time: it covers the field below
  if (etappe.Name)
    CheckFeldEingabe(etappe.Name);
  if (!etappe.Datum->text().isEmpty() && !etappe.Datum->IsValid())
    AddFeldFehler(etappe.Datum, "Datum fehlerhaft");
  else
    CheckFeldEingabe(etappe.Datum);
  CheckFeldEingabe(etappe.Nullzeit);
}

void TOLWKNeuBearbeitenBaseForm::CheckNeuWKVerz()
{
  if (fld_aktWKVerz->text().endsWith("_R")) // marks the log folders of events on a server
    AddFeldFehler(fld_aktWKVerz, "Dieser Name ist nicht erlaubt fuer Wettkampf-Ordner");
  AbortOnFehler();
  NeuWKVerz = JoinPath(AppCfg->aktDatenVerz, fld_aktWKVerz->text());
  ConfirmServerChange(this, NeuWKVerz);
  ConfirmOverwrite(this, NeuWKVerz, Art);
}

void TOLWKNeuBearbeitenBaseForm::DoOK()
{
  if (IsNeu)
    CreateWK();
  else
    UpdateWK();
}

void TOLWKNeuBearbeitenBaseForm::CreateWK()
{
  DBLocaleId = SystemTableLocale();
  const auto wk = Art.NewWKDaten();
  wk->CreateNeuenWK(NeuWKVerz, EtappenAnz());
  wk->Open(NeuWKVerz);
  StoreWKFelder(*wk);
  wk->WriteWKCfg();
  TTable katTyp = wk->CreateWKTable("KatTyp");
  OpenDBTable(katTyp);
  wk->InitKatTypDB(katTyp);
  RunSaving([this] { AppCfg->ForgetWK(WithoutSlash(NeuWKVerz)); }); // the one that was there before
  Art.MakeCurrent(NeuWKVerz);
}

TCfgValues TOLWKNeuBearbeitenBaseForm::Values() const
{
  const auto wk = Art.NewWKDaten();
  StoreWKFelder(*wk);
  return wk->CfgValues();
}

void TOLWKNeuBearbeitenBaseForm::UpdateWK()
{
  TZRWKDaten &wk = *WKDaten;
  RereadWKCfg();
  const auto neu = Art.NewWKDaten();
  neu->TakeChanges(wk.CfgValues(), {});
  neu->TakeChanges(Values(), FBegun);
  QList<int> moved, behalten; // stages whose punches stand for other times now, and those that keep their times of day
  QList<int> andererTag;
  for (int nr = 1; nr <= std::min(neu->IstEtappenAnz, wk.IstEtappenAnz); ++nr) {
    const int alt = wk.EtappeNullZeit[nr];
    const bool isMoved = neu->EtappeNullZeit[nr] != alt;
    if (wk.EtappeChipOptions[nr].ChipOptionsOK && (neu->EtappeNzDatum[nr] != wk.EtappeNzDatum[nr] || isMoved))
      moved += nr;
    if (isMoved && alt < ZeitMarken && BehaltenUhrzeit(this, nr))
      behalten += nr;
    if (neu->EtappeNzDatum[nr] != wk.EtappeNzDatum[nr])
      andererTag += nr;
  }
  for (int nr = wk.IstEtappenAnz + 1; nr <= neu->IstEtappenAnz; ++nr)
    wk.CheckMultiMtDB(nr);
  wk.TakeChanges(neu->CfgValues(), wk.CfgValues());
  const auto store = [&] {
    TBatch batch(wk.aktWKVerz);
    for (const int etappe : std::as_const(behalten))
      RunDBStep([&] { wk.BehalteUhrzeiten(etappe); });
    wk.WriteWKCfg();
    batch.Commit();
    wk.ReadWKCfg(); // with what another computer has changed while the dialog was open
  };
  if (!RunGuarded(store)) {
    RereadWKCfg(); // the program must not go on with what was not stored
    Abort();
  }
  IsStored = true;
  FBegun = Values();
  for (const int nr : moved)
    wk.CheckEtappeStempelZeiten(nr);
  for (const int nr : std::as_const(andererTag))
    NenneFruehereLaeufe(this, nr);
}

void TOLWKNeuBearbeitenBaseForm::SetOKResult()
{
  if (!StaysOpen)
    TBaseDlgForm::SetOKResult();
}

// What the button for the chip system has stored is not taken back by Cancel, so the main window must hear of it.
void TOLWKNeuBearbeitenBaseForm::done(int result)
{
  TBaseDlgForm::done(IsStored ? mrOk : result);
}

void TOLWKNeuBearbeitenBaseForm::btn_CSCfgClick()
{
  const QScopedValueRollback staying(StaysOpen, true);
  btn_OKClick();
  WKDaten->EditChipOptions(this, btn_CSCfg, WKDaten->aktEtappe, false, true);
}

// --- one stage

void TZRWKForm::BuildWKFelder(TBuild &, TBuild &general)
{
  general.Add(VN(fld_WKArt), "Wettkampf-Typ");
  auto *datum = general.Add<TVNDateEdit>("fld_nzDatum", "Datum");
  auto *nullzeit = general.Beside<TVNWKZeitEdit>("fld_Nullzeit", "Nullzeit");
  Etappen = {{nullptr, datum, nullzeit}};
  general.Add(VN(fld_WKNoCodeChecking), "Nur Zeitnahme, keine Code-Kontrolle");
  const auto texts = Art.NewWKDaten();
  for (int wkArt = 0; wkArt <= 2; ++wkArt)
    fld_WKArt->addItem(texts->GetWKArtText(wkArt));
}

void TZRWKForm::LoadWKFelder(const TZRWKDaten &wk)
{
  TOLWKNeuBearbeitenBaseForm::LoadWKFelder(wk);
  fld_WKArt->setCurrentIndex(wk.WKArt);
  fld_WKNoCodeChecking->setChecked(wk.NoCodeChecking);
}

void TZRWKForm::StoreWKFelder(TZRWKDaten &wk) const
{
  TOLWKNeuBearbeitenBaseForm::StoreWKFelder(wk);
  wk.WKArt = fld_WKArt->currentIndex();
  wk.NoCodeChecking = fld_WKNoCodeChecking->isChecked();
}

// --- a score event

void TTolvaWKForm::BuildWKFelder(TBuild &page, TBuild &general)
{
  TZRWKForm::BuildWKFelder(page, general);
  fld_WKNoCodeChecking->hide();
  fld_WKNoCodeChecking->setEnabled(false);
  TBuild score = page.Panel("gb_Score", "Stempel-Regeln");
  score.Add(VN(fld_HiddenCodeMode), "Geheime Postencodes", "Beachten Sie die Kontext-Hilfe zu diesem Thema!");
  score.Add(VN(fld_TeamEinzelStempel), "Teams: Alle muessen stempeln",
            "Beachten Sie die Kontext-Hilfe zu diesem Thema!");
  fld_TeamEinzelStempel->setEnabled(false);
  score.Add(VN(fld_MaxTeamStempelDiff), "max. Differenz",
            "Teams: maximal erlaubte Zeitdifferenz, mit der ein Stempel gewertet wird");
  fld_MaxTeamStempelDiff->setPlaceholderText(MLTranslate("hh:mm:ss"));
}

void TTolvaWKForm::LoadWKFelder(const TZRWKDaten &wk)
{
  TZRWKForm::LoadWKFelder(wk);
  fld_MaxTeamStempelDiff->SetWert(wk.MAxTeamStempelDiff);
  fld_HiddenCodeMode->setChecked(wk.HiddenCodeMode);
  fld_TeamEinzelStempel->setChecked(!static_cast<const TTolvaWKDaten &>(wk).TeamEinzelStempel);
}

void TTolvaWKForm::StoreWKFelder(TZRWKDaten &wk) const
{
  TZRWKForm::StoreWKFelder(wk);
  wk.MAxTeamStempelDiff = fld_MaxTeamStempelDiff->Wert();
  wk.HiddenCodeMode = fld_HiddenCodeMode->isChecked();
  static_cast<TTolvaWKDaten &>(wk).TeamEinzelStempel = !fld_TeamEinzelStempel->isChecked();
}

// --- several stages

void TZRWKMTForm::BuildWKFelder(TBuild &page, TBuild &)
{
  btn_CSCfg->setToolTip("Einstellungen fuer das Chip-System (aktuelle Etappe)");
  TBuild stages = page.Panel("gb_Etappen", "Etappe Name");
  stages.Add(VN(fld_IstEtappenAnz), "Anzahl Etappen")->SetRange(1, MaxEtappen);
  stages.Beside(VN(fld_MitJagdStart), "Letzte Etappe mit Jagdstart");
  for (int nr = 1; nr <= MaxEtappen; ++nr) {
    const QByteArray number = QByteArray::number(nr);
    auto *name = stages.Add<TVNTextEdit>(("fld_EName" + number).constData(), QString::number(nr));
    name->SetMaxLength(NameLength);
    auto *datum = stages.Beside<TVNDateEdit>(("fld_NzD" + number).constData(), "", "Datum");
    Etappen += {name, datum, stages.Beside<TVNWKZeitEdit>(("fld_NZ" + number).constData(), "", "Nullzeit")};
  }
  Connect(fld_IstEtappenAnz, &TVNSpinEdit::Changed, this, &TZRWKMTForm::EnableEtappen);
  Connect(Etappen.first().Datum, &TVNCustomEdit::Exited, this, &TZRWKMTForm::ProposeDates);
  Connect(Etappen.first().Nullzeit, &TVNCustomEdit::Exited, this, &TZRWKMTForm::ProposeNullzeiten);
}

void TZRWKMTForm::LoadWKFelder(const TZRWKDaten &wk)
{
  TOLWKNeuBearbeitenBaseForm::LoadWKFelder(wk);
  fld_IstEtappenAnz->SetValue(wk.IstEtappenAnz);
  fld_MitJagdStart->setChecked(wk.MitJagdstart);
  EnableEtappen();
}

void TZRWKMTForm::StoreWKFelder(TZRWKDaten &wk) const
{
  TOLWKNeuBearbeitenBaseForm::StoreWKFelder(wk);
  wk.WKArt = 0;
  wk.IstEtappenAnz = EtappenAnz();
  wk.MitJagdstart = fld_MitJagdStart->isChecked();
}

void TZRWKMTForm::EnableEtappen()
{
  for (int i = 0; i < Etappen.size(); ++i)
    for (QWidget *field : QWidgetList{Etappen[i].Name, Etappen[i].Datum, Etappen[i].Nullzeit})
      field->setEnabled(i < EtappenAnz());
}

void TZRWKMTForm::ProposeDates()
{
  const QList<TEtappeFelder> others = Etappen.mid(1, EtappenAnz() - 1);
  if (std::all_of(others.begin(), others.end(), [](const TEtappeFelder &other) { return other.Datum->IsNull(); }))
    for (int days = 1; const TEtappeFelder &other : others)
      other.Datum->SetDate(Etappen.first().Datum->Date().addDays(days++));
}

void TZRWKMTForm::ProposeNullzeiten()
{
  const QList<TEtappeFelder> others = Etappen.mid(1, EtappenAnz() - 1);
  if (std::all_of(others.begin(), others.end(), [](const TEtappeFelder &other) { return other.Nullzeit->IsNull(); }))
    for (const TEtappeFelder &other : others)
      other.Nullzeit->SetWert(Etappen.first().Nullzeit->Wert());
}
