// The settings record of an event, and the questions that make sure that the chip system is set up.

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"
#include "platform/windows/FormMessages.h"
#include "platform/windows/Forms.h"

#include <QAbstractButton>
#include <QScopeGuard>

namespace {
// The windows that store only their own settings, by their help contexts.
enum {
  Startstempel = 1, // CheckChipOptionsStartStempel
  Meldungen = 2010,
  Startgeld = 2060,
  MeldungenImport = 2140,
  PlanKat = 4010,
  PlanBahn = 4030,
  PlanClub = 4060,
  LosKat = 4070,
  LosBahn = 4080,
  JagdKat = 4120,
  JagdBahn = 4130,
  Emit = 10220,
  SI = 10230
};
} // namespace

QList<TCfgField> TZRWKDaten::CfgFields()
{
  const QList<int> plan{PlanKat, PlanBahn}, los{LosKat, LosBahn}, chip{Emit, SI}, start{Startstempel, Emit, SI};
  QList<TCfgField> fields{
      {"WKApp", App},
      {"WKDBVersion", DBVersion},
      {"WKBez", Bez},
      TCfgField("WKArt", WKArt).IfMissing(0),
      TCfgField("WKRptZus1", RptZus1).IfMissing(""),
      TCfgField("WKRptZus2", RptZus2).IfMissing(""),
      TCfgField("WKRptPrintExtraLine", RptPrintExtraLine).IfMissing(false),
      {"WKaktEtappe", aktEtappe},
      {"WKIstEtappenAnz", IstEtappenAnz},
      {"WKChipSystem", ChipSystem},
      TCfgField("WKMietChipPreis", MIetChipPreis).StoredBy({Startgeld}),
      TCfgField("WKStlDefVakant", StlDefVakant).StoredBy(plan),
      TCfgField("WKStlDefVakantUnit", StlDefVakantUnit).StoredBy(plan),
      TCfgField("WKStlStartNr1", StlStartNr1).StoredBy(los),
      TCfgField("WKStlVakant", StlVakant).StoredBy(los),
      TCfgField("WKStlStartNrKat", StlStartNrKat).StoredBy(los),
      TCfgField("WKStlDefStartInt", StlDefStartInt).StoredBy(plan),
      TCfgField("WKStlSortOrder", StlSortOrder).IfMissing(0).StoredBy(los),
      TCfgField("WKStlSortItem", StlSortItem).IfMissing(0).StoredBy(los),
      TCfgField("WKStlOrgZeitBlock", StlOrgZeitBlock).StoredBy(plan),
      TCfgField("WKStlOrgZeitBlockAnz", StlOrgZeitBlockAnz).StoredBy({PlanClub}),
      TCfgField("WKStlOrgZeitBlockLaenge", StlOrgZeitBlockLaenge).StoredBy({PlanClub}),
      TCfgField("WKStlNQStartZ1", StlNQStartZ1).StoredBy({JagdKat, JagdBahn}),
      {"WKStlMitJagdStart", MitJagdstart},
      {"WKInsCodeList", InsCodeList},
      {"WKLastInsCode", LastInscode, -1},
      TCfgField("WKStgAdd", StgAdd).IfMissing(50.0).StoredBy({Meldungen, MeldungenImport}),
      TCfgField("WKStgAddUnit", StgAddUnit).IfMissing(0).StoredBy({Meldungen, MeldungenImport}),
      TCfgField("WKMldLateDatum", MldLateDatum).IfMissing(QDateTime()).StoredBy({MeldungenImport}),
      TCfgField("WKkeinCC", NoCodeChecking).IfMissing(false),
      TCfgField("MtPCalcMethod", MtpCfg.CalcMethod).IfMissing(0),
      TCfgField("MtPCalcEtAnz", MtpCfg.CalcEtAnz, 1).IfMissing(1),
      TCfgField("MtPCalcDez", MtpCfg.CAlcDez).IfMissing(2),
      TCfgField("MtPCalcRounded", MtpCfg.CAlcRounded).IfMissing(true),
      TCfgField("MtPProzentMax", MtpCfg.ProzentMax, 100).IfMissing(100),
      TCfgField("MtPJsBestZeitFix", MtpCfg.JsBestZeitFix).IfMissing(false),
      TCfgField("MtPJsBestzeit", MtpCfg.JsBestZeit, KeineZeit).IfMissing(KeineZeit),
      TCfgField("MtPJsUsePoints", MtpCfg.JsUsePoints).IfMissing(false),
      TCfgField("MaxTeamStempelDiff", MAxTeamStempelDiff).IfMissing(KeineZeit),
      TCfgField("HiddenCodeMode", HiddenCodeMode).IfMissing(false),
  };
  for (int i = 1; i <= 5; ++i) {
    const QString nr = QString::number(i);
    fields += {TCfgField("WKSondergeldName" + nr, SondergeldName[i]).StoredBy({Startgeld}),
               TCfgField("WKSondergeldPreis" + nr, SondergeldPreis[i]).StoredBy({Startgeld})};
  }
  for (int i = 1; i <= MaxEtappen; ++i) {
    const QString nr = QString::number(i);
    TChipOptions &options = EtappeChipOptions[i];
    fields += {{"WKEtappeName" + nr, EtappeName[i]},
               TCfgField("WKNzDatum" + nr, EtappeNzDatum[i]).StoredBy(chip, i),
               TCfgField("WKNullzeit" + nr, EtappeNullZeit[i]).StoredBy(chip, i),
               TCfgField("WKDauerSI" + nr, options.WKDauerSI).StoredBy(chip, i),
               TCfgField("WKPunchStartzeit" + nr, options.PunchStartzeit).StoredBy(start, i),
               TCfgField("WKPunchZielzeit" + nr, options.PunchZielzeit).StoredBy(chip, i),
               TCfgField("WKStartPostenTyp" + nr, options.StartpostenTyp).IfMissing(0).StoredBy(start, i),
               TCfgField("WKZielPostenTyp" + nr, options.ZielpostenTyp).StoredBy(chip, i),
               TCfgField("WKCalcZeitFormat" + nr, options.WKCalcZeitFormat).IfMissing(SSMMSS).StoredBy(chip, i),
               TCfgField("WKEmitAlleKat" + nr, options.StPAlleKat).StoredBy(start, i),
               TCfgField("WKChipOptionsOK" + nr, options.ChipOptionsOK).StoredBy(chip, i)};
    for (int k = 1; k <= 3; ++k)
      fields +=
          TCfgField("WKEmitZielCodeNr" + nr + QString::number(k), options.EmitZielCodeNr[k], -1).StoredBy({Emit}, i);
  }
  return fields;
}

// Each computer has its own current stage of an event that lies on a server.

void TZRWKDaten::AfterReadWKCfg()
{
  if (IstEtappenAnz < 1 || IstEtappenAnz > MaxEtappen) {
    IstEtappenAnz = 1;
    DatenbankFehlerDlg(nullptr, "Datenbank inkonsistent", "WKCfg");
    Abort();
  }
  if (IsNetworkFolder(aktWKVerz))
    aktEtappe = AppCfg->ReadaktEtappe(aktEtappe, aktWKVerz);
  if (aktEtappe < 1 || aktEtappe > IstEtappenAnz) // the event had more when this computer chose its own
    aktEtappe = 1;
  for (TChipOptions &options : EtappeChipOptions)
    options.IsNoCodeChecking = NoCodeChecking;
}

void TZRWKDaten::AfterWriteWKCfg(const QStringList &fields)
{
  if (fields.contains("WKaktEtappe") && IsNetworkFolder(aktWKVerz))
    AppCfg->WriteAktEtappe(aktEtappe, aktWKVerz);
}

// --- chip system

// The station dialogs register by name. They take the stage, have the group gb_Nullzeit, are shown and ended by "Run",
// and set their property "DoCheckFps" when start or finish are radio controls.
void TZRWKDaten::EditChipOptions(QWidget *owner, QWidget *item, int etappe, bool allowNullzeit, bool allowCheckFp)
{
  const QString className = QString("TZR%1%2CfgForm").arg(IsMTWK() ? "MT" : "", ChipSystem == 0 ? "Emit" : "SI");
  const QPointer<QWidget> dialog = CreateFormByName(className, owner, etappe);
  const auto ending = qScopeGuard([&dialog] { const std::unique_ptr<QWidget> gone(dialog.data()); });
  if (!dialog)
    return ShowNotImplemented("Chip-System", false);
  if (auto *nullzeit = dialog->findChild<QWidget *>("gb_Nullzeit"))
    nullzeit->setEnabled(allowNullzeit);
  if (auto *button = qobject_cast<QAbstractButton *>(item))
    CopyFormIcon(button, dialog);
  QMetaObject::invokeMethod(dialog, "Run");
  if (!dialog || !allowCheckFp || !dialog->property("DoCheckFps").toBool())
    return;
  MeldungDlg(owner, dialog->windowTitle(), "Bitte definieren Sie die Funkposten fuer Start und/oder Ziel!");
  if (!IsMTWK())
    SendFormMessage(MainForm(), TFormMsg::OpenRadioControls);
}

void TZRWKDaten::CheckChipOptions(QWidget *item, int etappe, bool allowCheckFp)
{
  if (EtappeChipOptions[etappe].ChipOptionsOK)
    return;
  QWidget *owner = item ? item->window() : MainForm(); // else the main window would come up and hide the one that asks
  MeldungDlg(owner, Bez, "Bitte ueberpruefen Sie die Einstellungen fuer das Chip-System.");
  EditChipOptions(owner, item, etappe, true, allowCheckFp);
}

// Start punches would take their place.
static bool HatGeplanteStarts(const TZRWKDaten &wk, int etappe)
{
  TTable teiln = wk.CreateWKTable("Teiln");
  OpenDBTable(teiln);
  while (!teiln.Eof() && GetOrgStart(teiln, etappe) >= KeineZeit)
    teiln.Next();
  return !teiln.Eof();
}

void TZRWKDaten::CheckChipOptionsStartStempel(const QString &caption, int etappe)
{
  TChipOptions &options = EtappeChipOptions[etappe];
  if (options.PunchStartzeit && options.StartpostenTyp == 0)
    return;
  const auto frage = HatGeplanteStarts(*this, etappe) ? FrageNeinDlg : FrageDlg;
  if (!frage(nullptr, caption,
             "Diese Funktion ist nur sinnvoll, falls Startstempel verwendet werden.\\\\n"
             "Diese Einstellung wird jetzt angepasst."))
    return;
  TTable kat = CreateWKTable("Kat"); // the mark of the class alone decides whether its start punch counts
  OpenDBTable(kat);
  RunDBStep([&] {
    TBatch batch(aktWKVerz);
    for (kat.First(); !kat.Eof(); kat.Next()) {
      kat.Edit();
      kat.Set(Feld::EmitStartpunchKat[etappe], true);
      kat.Post();
    }
    batch.Commit();
  });
  options.PunchStartzeit = true;
  options.StartpostenTyp = 0;
  options.StPAlleKat = true;
  WriteWKCfg(1, etappe);
}

QList<int> TZRWKDaten::GetZeitlimits(int etappe) const
{
  QList<int> limits;
  TTable kat = CreateWKTable("Kat");
  for (OpenDBTable(kat); !kat.Eof(); kat.Next())
    limits += ZeitFeld(kat, Feld::ZeitLimit[etappe]);
  return limits;
}

QString TZRWKDaten::FolgeZeitlimits(int etappe, const QList<int> &vorher)
{
  const auto dauerFuer = [](const QList<int> &limits) {
    int dauer = 0;
    for (const int limit : limits)
      dauer = std::max(dauer, TChipOptions::DauerFuer(limit));
    return dauer;
  };
  const QList<int> limits = GetZeitlimits(etappe);
  if (limits == vorher)
    return {};
  ReadWKCfg(); // another computer may have changed it
  int &dauer = EtappeChipOptions[etappe].WKDauerSI;
  const int bisher = dauer, noetig = dauerFuer(limits);
  dauer = bisher == dauerFuer(vorher) ? noetig : std::max(bisher, noetig);
  if (dauer == bisher)
    return {};
  WriteWKCfg(SI, etappe);
  if (ChipSystem == 0) // emit does not ask for it
    return {};
  return MLTranslate("Die Wettkampfdauer richtet sich nach dem laengsten Zeitlimit und ist jetzt:") + ' ' +
         MLTranslate(TChipOptions::Dauern()[dauer / TChipOptions::DauerStufe]);
}
