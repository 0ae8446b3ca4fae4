#include "chipdrivers/windows/ZRChipCfgForm.h"

#include "chipdrivers/EmitTreiber.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/event/Zeitlimit.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNListbox.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/settings/AppCfg.h"
#include "platform/tables/Folder.h"
#include "shell/events/WKQuestions.h"

namespace {
const TFormRegistration<TZRSICfgForm> SIRegistration({"TZRMTSICfgForm"});
const TFormRegistration<TZREmitCfgForm> EmitRegistration({"TZRMTEmitCfgForm"});

enum { VomChip, Online }; // where a punch of start or finish comes from

void AddItems(TVNCombobox *combo, const QList<MLText> &texts)
{
  for (const QString &text : texts)
    combo->addItem(MLTranslate(text));
}

// Not every main window has the one that defines them.
bool HatFunkposten()
{
  return !MainForm() || MainForm()->findChild<QWidget *>("miSpFunkposten");
}

// What the times of a card depend on.
auto TimeSettings(const TChipOptions &options, QDate datum, int nullzeit)
{
  return std::tuple(datum, nullzeit, options.WKDauerSI, options.WKCalcZeitFormat, options.PunchStartzeit,
                    options.PunchZielzeit, options.StartpostenTyp, options.ZielpostenTyp, options.EmitZielCodeNr[1],
                    options.EmitZielCodeNr[2], options.EmitZielCodeNr[3]);
}
} // namespace

// --- both systems

void TZRChipCfgForm::Run()
{
  const QPointer<TZRChipCfgForm> self(this);
  ShowModal();
  if (self)
    Destroy();
}

void TZRChipCfgForm::BuildControls(TBuild &page)
{
  constexpr int ListHeight = 150;
  SetFormEtappe(FormArgument.isValid() ? FormArgument.toInt() : WKDaten->aktEtappe);
  UseTable(KatDB, "Kat");
  FBegun = TTolvaWKDaten().CfgValues();
  TakeFremdes();

  TBuild columns = page.Row();
  TBuild left = columns.Column(), right = columns.Column();
  TBuild nullzeit = left.Panel(VN(gb_Nullzeit), "Nullzeit");
  nullzeit.Add(VN(fld_nzDatum), "Datum", "Der Tag, an dem der Wettkampf beginnt");
  nullzeit.Add(VN(fld_Nullzeit), "Uhrzeit", "Von hier an zaehlen alle Zeiten. Niemand startet frueher.");
  fld_Nullzeit->SetWKNullzeit(0);
  fld_Nullzeit->SetWKZeitAbs(true);
  TBuild zeiten = right.Panel("gb_Zeiten", "Zeiten");
  zeiten.Add(VN(fld_CalcZeitFormat), "Zeitformat", "So genau werden die Zeiten gerechnet");

  TBuild start = left.Panel("gb_Start", "Start");
  start.Add(VN(fld_PunchStartzeit), "Der Start wird gestempelt");
  start.Add(VN(fld_StartpostenTyp));
  start.Add(VN(fld_StPAlleKat), "In allen Kategorien", "Sonst gilt der Startstempel nur in den angehakten Kategorien");
  start.Add(VN(fld_StPKat))->setMinimumHeight(ListHeight);
  TBuild ziel = right.Panel("gb_Ziel", "Ziel");
  ziel.Add(VN(fld_PunchZielzeit), "Das Ziel wird gestempelt");
  ziel.Add(VN(fld_ZielpostenTyp));
  for (const auto &[typ, stored] :
       {std::pair(fld_StartpostenTyp, FOptions.StartpostenTyp), std::pair(fld_ZielpostenTyp, FOptions.ZielpostenTyp)}) {
    AddItems(typ, {"Stempel vom Chip lesen"});
    if (HatFunkposten() || stored == Online)
      AddItems(typ, {"Online-Stempel"});
  }
  BuildSystem(right, zeiten, ziel);
  right.Stretch();

  Link(fld_nzDatum, FNzDatum);
  Link(fld_Nullzeit, FNullzeit);
  Link(fld_CalcZeitFormat, FOptions.WKCalcZeitFormat);
  Link(fld_PunchStartzeit, FOptions.PunchStartzeit);
  Link(fld_StartpostenTyp, FOptions.StartpostenTyp);
  Link(fld_StPAlleKat, FOptions.StPAlleKat);
  Link(fld_PunchZielzeit, FOptions.PunchZielzeit);
  Link(fld_ZielpostenTyp, FOptions.ZielpostenTyp);
}

void TZRChipCfgForm::DoInit()
{
  if (WKDaten->IsMTWK())
    setWindowTitle(windowTitle() + " - " + WKDaten->EtappeName[FormEtappe]);
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next()) {
    const bool marke = KatDB.Bool(Feld::EmitStartpunchKat[FormEtappe]);
    FKatNr += KatDB.Int("KatNr");
    FMarken.insert(FKatNr.last(), marke);
    fld_StPKat->AddCheckItem(KatDB.Str("KatKurz"), FOptions.StPAlleKat || marke);
  }
  for (TVNCheckbox *box : {fld_PunchStartzeit, fld_PunchZielzeit, fld_StPAlleKat})
    Connect(box, &TVNCheckbox::Changed, this, [this] { UpdateControls(); });
  for (TVNCombobox *typ : {fld_StartpostenTyp, fld_ZielpostenTyp})
    Connect(typ, &TVNCombobox::Changed, this, [this] { UpdateControls(); });
  UpdateControls();
}

bool TZRChipCfgForm::IsZielVomChip() const
{
  return fld_PunchZielzeit->isChecked() && fld_ZielpostenTyp->currentIndex() == VomChip;
}

void TZRChipCfgForm::UpdateControls()
{
  const bool isStartVomChip = fld_PunchStartzeit->isChecked() && fld_StartpostenTyp->currentIndex() == VomChip;
  fld_StartpostenTyp->setEnabled(fld_PunchStartzeit->isChecked());
  fld_StPAlleKat->setEnabled(isStartVomChip);
  fld_StPKat->setEnabled(isStartVomChip && !fld_StPAlleKat->isChecked());
  for (int row = 0; fld_StPAlleKat->isChecked() && row < fld_StPKat->count(); ++row)
    fld_StPKat->SetChecked(row, true);
  fld_ZielpostenTyp->setEnabled(fld_PunchZielzeit->isChecked());
}

void TZRChipCfgForm::EingabePruefen()
{
  if (!gb_Nullzeit->isEnabled())
    return;
  CheckFeldEingabe(fld_nzDatum);
  CheckFeldEingabe(fld_Nullzeit);
}

void TZRChipCfgForm::TakeFremdes()
{
  RereadWKCfg();
  TTolvaWKDaten etappe; // with the settings of this stage alone
  auto hier = std::tie(FOptions, FNzDatum, FNullzeit);
  auto werte = std::tie(etappe.EtappeChipOptions[FormEtappe], etappe.EtappeNzDatum[FormEtappe],
                        etappe.EtappeNullZeit[FormEtappe]);
  werte = hier;
  const TCfgValues eingabe = etappe.CfgValues();
  werte = std::tie(WKDaten->EtappeChipOptions[FormEtappe], WKDaten->EtappeNzDatum[FormEtappe],
                   WKDaten->EtappeNullZeit[FormEtappe]);
  etappe.TakeChanges(eingabe, std::exchange(FBegun, etappe.CfgValues()));
  hier = werte;
}

void TZRChipCfgForm::DoOK()
{
  TakeFremdes();
  const int alt = WKDaten->EtappeNullZeit[FormEtappe];
  const bool behalten = FNullzeit != alt && alt < ZeitMarken && BehaltenUhrzeit(this, FormEtappe),
             isAndererTag = FNzDatum != WKDaten->EtappeNzDatum[FormEtappe];
  RunDBStep([this] { WriteKategorien(); }, "Kat");
  WriteOptions(behalten);
  if (FIsChanged)
    WKDaten->CheckEtappeStempelZeiten(FormEtappe);
  FIsChanged = false;
  if (isAndererTag)
    NenneFruehereLaeufe(this, FormEtappe);
  DoCheckFps = HatFunkposten() && ((FOptions.PunchStartzeit && FOptions.StartpostenTyp == Online) ||
                                   (FOptions.PunchZielzeit && FOptions.ZielpostenTyp == Online));
}

// The mark of the class alone decides whether its start punch counts.
void TZRChipCfgForm::WriteKategorien()
{
  const QString feld = Feld::EmitStartpunchKat[FormEtappe];
  TBatch batch(WKDaten->aktWKVerz);
  KatDB.Refresh();
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next()) {
    const int katNr = KatDB.Int("KatNr"), row = int(FKatNr.indexOf(katNr)); // -1: it was added elsewhere meanwhile
    const bool isChanged = row >= 0 && fld_StPKat->IsChecked(row) != FMarken[katNr];
    const bool counts = FOptions.StPAlleKat || (isChanged ? fld_StPKat->IsChecked(row) : KatDB.Bool(feld));
    if (!KatDB.IsNull(feld) && KatDB.Bool(feld) == counts)
      continue;
    KatDB.Edit();
    KatDB.Set(feld, counts);
    KatDB.Post();
    FIsChanged = true;
  }
  batch.Commit();
}

void TZRChipCfgForm::WriteOptions(bool behalten)
{
  auto event = std::tie(WKDaten->EtappeChipOptions[FormEtappe], WKDaten->EtappeNzDatum[FormEtappe],
                        WKDaten->EtappeNullZeit[FormEtappe]);
  const std::tuple<TChipOptions, QDate, int> before = event;
  FIsChanged |= std::apply(TimeSettings, before) != TimeSettings(FOptions, FNzDatum, FNullzeit);
  FOptions.ChipOptionsOK = true;
  event = std::tie(FOptions, FNzDatum, FNullzeit);
  auto undo = qScopeGuard([&] { event = before; }); // what is not stored does not hold
  TBatch batch(WKDaten->aktWKVerz);
  if (behalten)
    RunDBStep([&] { WKDaten->BehalteUhrzeiten(FormEtappe); });
  WKDaten->WriteWKCfg(HelpContext, FormEtappe);
  batch.Commit();
  undo.dismiss();
  RereadWKCfg(); // with what another computer has changed while the dialog was open
}

// --- SportIdent

void TZRSICfgForm::BuildSystem(TBuild &, TBuild &zeiten, TBuild &)
{
  setWindowTitle("Einstellungen fuer SportIdent");
  HelpContext = 10230;
  zeiten.Add(VN(fld_WKDauer), "Wettkampfdauer", "Von der Nullzeit bis zum letzten Zieleinlauf");
  AddItems(fld_WKDauer, TChipOptions::Dauern());
  fld_WKDauer->setCurrentIndex(std::clamp(FOptions.WKDauerSI / TChipOptions::DauerStufe, 0, 2));
  zeiten.Add<TVNLabel>("lbl_Chip5", "Mit SI-Card 5 liegt jeder Start in den ersten 12 Stunden nach der Nullzeit.")
      ->setWordWrap(true);
}

void TZRSICfgForm::DoOK()
{
  FOptions.WKDauerSI = fld_WKDauer->currentIndex() * TChipOptions::DauerStufe;
  const QString zuKurz = ZuKurzeDauer(*WKDaten, FormEtappe, FOptions.WKDauerSI);
  if (!zuKurz.isEmpty() &&
      !FrageNeinDlg(this, windowTitle(), zuKurz + '\n' + MLTranslate("Trotzdem bei dieser Wettkampfdauer bleiben?"))) {
    fld_WKDauer->setFocus();
    Abort();
  }
  TZRChipCfgForm::DoOK();
}

// --- emit

void TZREmitCfgForm::BuildSystem(TBuild &column, TBuild &, TBuild &ziel)
{
  constexpr int CodeWidth = 50;
  setWindowTitle("Einstellungen fuer emit");
  HelpContext = 10220;
  ziel.Add(VN(fld_ZielCodeNr1), "Codenummern", "Die Codenummern der Zielposten");
  ziel.Beside(VN(fld_ZielCodeNr2));
  ziel.Beside(VN(fld_ZielCodeNr3));
  for (int i = 1; TVNIntegerEdit * feld : ZielCodeFelder()) {
    const int code = FOptions.EmitZielCodeNr[i++];
    feld->SetValue(code > 0 ? QVariant(code) : QVariant());
    feld->setFixedWidth(CodeWidth);
  }
  column.Panel("gb_LeseGeraet", "Lesegeraet").Add(VN(fld_LeseGeraet), "Typ", "Gilt fuer diesen Computer");
  AddItems(fld_LeseGeraet, TEmitTreiber::LeseGeraete());
  Link(fld_LeseGeraet, AppCfg->emitLeseGeraet);
}

void TZREmitCfgForm::UpdateControls()
{
  TZRChipCfgForm::UpdateControls();
  for (TVNIntegerEdit *feld : ZielCodeFelder())
    feld->setEnabled(fld_PunchZielzeit->isChecked());
}

void TZREmitCfgForm::EingabePruefen()
{
  constexpr int LastCode = 250;
  TZRChipCfgForm::EingabePruefen();
  const QList<TVNIntegerEdit *> felder = ZielCodeFelder();
  if (IsZielVomChip() && std::all_of(felder.begin(), felder.end(), [](auto *feld) { return feld->IsNull(); }))
    CheckFeldEingabe(fld_ZielCodeNr1);
  for (TVNIntegerEdit *feld : felder)
    if (feld->isEnabled() && !feld->IsNull() && !feld->CheckBereich(1, LastCode))
      AddFeldFehler(feld, "Eine Codenummer liegt zwischen 1 und 250");
}

void TZREmitCfgForm::DoOK()
{
  FOptions.EmitZielCodeNr = TArray1<int, 3>(-1);
  for (int i = 1; const TVNIntegerEdit *feld : ZielCodeFelder()) // without gaps: the first tells whether there are any
    if (!feld->IsNull())
      FOptions.EmitZielCodeNr[i++] = feld->Value().toInt();
  AppCfg->WriteAppCfgEmit();
  TZRChipCfgForm::DoOK();
}
