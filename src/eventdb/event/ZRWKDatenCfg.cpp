// The settings record of an event, and the questions that make sure that the chip system is set up.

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

QList<TCfgField> TZRWKDaten::CfgFields()
{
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
      {"WKMietChipPreis", MIetChipPreis},
      {"WKStlDefVakant", StlDefVakant},
      {"WKStlDefVakantUnit", StlDefVakantUnit},
      {"WKStlStartNr1", StlStartNr1},
      {"WKStlVakant", StlVakant},
      {"WKStlStartNrKat", StlStartNrKat},
      {"WKStlDefStartInt", StlDefStartInt},
      TCfgField("WKStlSortOrder", StlSortOrder).IfMissing(0),
      TCfgField("WKStlSortItem", StlSortItem).IfMissing(0),
      {"WKStlOrgZeitBlock", StlOrgZeitBlock},
      {"WKStlOrgZeitBlockAnz", StlOrgZeitBlockAnz},
      {"WKStlOrgZeitBlockLaenge", StlOrgZeitBlockLaenge},
      {"WKStlNQStartZ1", StlNQStartZ1},
      {"WKStlMitJagdStart", MitJagdstart},
      {"WKInsCodeList", InsCodeList},
      {"WKLastInsCode", LastInscode, -1},
      TCfgField("WKStgAdd", StgAdd).IfMissing(50.0),
      TCfgField("WKStgAddUnit", StgAddUnit).IfMissing(0),
      TCfgField("WKMldLateDatum", MldLateDatum).IfMissing(QDateTime()),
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
    fields += {{"WKSondergeldName" + nr, SondergeldName[i]}, {"WKSondergeldPreis" + nr, SondergeldPreis[i]}};
  }
  for (int i = 1; i <= MaxEtappen; ++i) {
    const QString nr = QString::number(i);
    TChipOptions &options = EtappeChipOptions[i];
    fields += {{"WKEtappeName" + nr, EtappeName[i]},
               {"WKNzDatum" + nr, EtappeNzDatum[i]},
               {"WKNullzeit" + nr, EtappeNullZeit[i]},
               {"WKDauerSI" + nr, options.WKDauerSI},
               {"WKPunchStartzeit" + nr, options.PunchStartzeit},
               {"WKPunchZielzeit" + nr, options.PunchZielzeit},
               TCfgField("WKStartPostenTyp" + nr, options.StartpostenTyp).IfMissing(0),
               {"WKZielPostenTyp" + nr, options.ZielpostenTyp},
               TCfgField("WKCalcZeitFormat" + nr, options.WKCalcZeitFormat).IfMissing(SSMMSS),
               {"WKEmitZielCodeNr" + nr + "1", options.EmitZielCodeNr[1], -1},
               {"WKEmitZielCodeNr" + nr + "2", options.EmitZielCodeNr[2], -1},
               {"WKEmitZielCodeNr" + nr + "3", options.EmitZielCodeNr[3], -1},
               {"WKEmitAlleKat" + nr, options.StPAlleKat},
               {"WKChipOptionsOK" + nr, options.ChipOptionsOK}};
  }
  return fields;
}

QStringList TZRWKDaten::CfgGroup(int context, int index) const
{
  static const QStringList chipOptions{
      "WKNzDatum#",       "WKNullzeit#",       "WKDauerSI#",       "WKCalcZeitFormat#", "WKPunchStartzeit#",
      "WKPunchZielzeit#", "WKStartPostenTyp#", "WKZielPostenTyp#", "WKEmitAlleKat#",    "WKChipOptionsOK#"};
  static const QStringList startOrg{"WKStlDefVakant", "WKStlDefVakantUnit", "WKStlDefStartInt", "WKStlOrgZeitBlock"};
  static const QStringList draw{"WKStlVakant", "WKStlStartNr1", "WKStlStartNrKat", "WKStlSortOrder", "WKStlSortItem"};
  static const QStringList mtPunkte{"MtPCalcMethod", "MtPCalcEtAnz", "MtPCalcDez", "MtPCalcRounded", "MtPProzentMax"};
  static const QHash<int, QStringList> groups{
      {1, {"WKPunchStartzeit#", "WKStartPostenTyp#", "WKEmitAlleKat#"}},
      {2010, {"WKStgAdd", "WKStgAddUnit"}},
      {2060,
       {"WKMietChipPreis", "WKSondergeldName1", "WKSondergeldPreis1", "WKSondergeldName2", "WKSondergeldPreis2",
        "WKSondergeldName3", "WKSondergeldPreis3", "WKSondergeldName4", "WKSondergeldPreis4", "WKSondergeldName5",
        "WKSondergeldPreis5"}},
      {2140, {"WKStgAdd", "WKStgAddUnit", "WKMldLateDatum"}},
      {4010, startOrg},
      {4030, startOrg},
      {4060, {"WKStlOrgZeitBlockAnz", "WKStlOrgZeitBlockLaenge"}},
      {4070, draw},
      {4080, draw},
      {4120, QStringList{"WKStlNQStartZ1", "MtPJsBestZeitFix", "MtPJsBestzeit", "MtPJsUsePoints"} + mtPunkte},
      {4130, {"WKStlNQStartZ1"}},
      {5500, mtPunkte},
      {10220, chipOptions + QStringList{"WKEmitZielCodeNr#1", "WKEmitZielCodeNr#2", "WKEmitZielCodeNr#3"}},
      {10230, chipOptions},
  };
  return QStringList(groups.value(context)).replaceInStrings("#", QString::number(index));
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

void TZRWKDaten::CheckChipOptionsStartStempel(const QString &caption, int etappe)
{
  TChipOptions &options = EtappeChipOptions[etappe];
  if (options.PunchStartzeit && options.StartpostenTyp == 0)
    return;
  if (!FrageDlg(nullptr, caption,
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
