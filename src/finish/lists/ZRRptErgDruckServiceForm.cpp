#include "finish/lists/ZRRptErgDruckServiceForm.h"

#include "chipdrivers/SITreiber.h"
#include "chipreading/Zuordnung.h"
#include "chipreading/slips/Schnellwertung.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "finish/lists/ZielReportForm.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"
#include "scoring/ChipSatz.h"

#include <QLayout>
#include <QScopeGuard>

namespace {
constexpr QColor InArbeit(255, 221, 255), Gedruckt(221, 255, 221), Fehler(255, 221, 221);
}

// --- the window

void TZRRptErgDruckServiceForm::InitReport()
{
  TTeilnReportForm::InitReport();
  HelpContext = 5520;
  UseListen({{5520001, "Automatischer Ergebnis Druck-Service"}});
  UseLogWindow();
  IsWorkReport = KeepTablesOpen = true;
  Ausgabe[agLabel].ShowDialog = false;
  gb_Settings->SetCaption(MLText("Druck-Service"));
  fld_Etappe->setEnabled(false);
  miLabel->hide(); // their layouts stay
  miLabelPdf->hide();
  const std::pair<TVNMenuItem *, MLText> hints[] = {{miDrucker, MLText("Das Log-Fenster ausdrucken")},
                                                    {miPdf, MLText("Das Log-Fenster als PDF ausgeben")},
                                                    {miPublish, MLText("Das Log-Fenster publizieren (html, txt)")}};
  for (const auto &[item, hint] : hints)
    item->setToolTip(hint);
  ReportStatusLine->show();
  BuildLetzterChip();
}

void TZRRptErgDruckServiceForm::BuildLetzterChip()
{
  TBuild row = TBuild(BottomPanel).Row();
  row.Add(VN(fld_LesChipNr), "", "Chipnummer")->setFixedWidth(110);
  row.Add(VN(fld_LesName), "", "Name")->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
  row.Add(VN(fld_LesStartnr), "", "Startnummer")->setFixedWidth(80);
  row.Add(VN(fld_LesKat), "", "Kategorie")->setFixedWidth(130);
  BottomPanel->layout()->setContentsMargins(6, 4, 6, 4);
  BottomPanel->show();
}

void TZRRptErgDruckServiceForm::BuildSettings(TBuild &panel)
{
  TBuild slips = panel.Panel("gb_Schnellw", "Schnellwertung");
  Optionen.Add(slips.Add(VN(fld_PrintLabel), "Drucken"), "Label", "Print", true);
  slips.Add(VN(fld_LabelSplitExt), "Erweitertes Format", "Mit den Besten der Kategorie", [this] { ApplyReportIds(); });
  Optionen.Add(fld_LabelSplitExt, "Label", "Extended", false);

  TBuild results = panel.Panel("gb_Ergebnisse", "Ergebnisse drucken");
  auto &[offiziell, gesamt, splits] = FErgebnisse;
  Optionen.Add(results.Add(offiziell.Option, "fld_PrintOffzErg", "Offiziell"), "Results", "PrintOfficialClass", false);
  if (WKDaten->IsMTWK() && !WKDaten->IsScoreWK()) // points of several stages are not added up
    Optionen.Add(results.Add(gesamt.Option, "fld_PrintOffzErgGesamt", "Gesamt-Ergebnis"), "Results",
                 "PrintOfficialClassOverall", false);
  Optionen.Add(results.Add(splits.Option, "fld_PrintSplitErg", "Zwischenzeiten"), "Results", "PrintSplitClass", false);
}

TBaseReportForm::TReportIds TZRRptErgDruckServiceForm::ReportIds() const
{
  return {Liste().ReportId, AbschnittLabel(IsErweitert())};
}

QString TZRRptErgDruckServiceForm::Titel() const
{
  const QString device = Station.DeviceName();
  return device.isEmpty() ? FormCaption : FormCaption + " - " + device;
}

void TZRRptErgDruckServiceForm::DoAfterCreate()
{
  Station.Open({.OnCard = [this](const TControlCard &card) { HandleCard(card); },
                .OnChanged = [this] { SetListTitel(); },
                .OnSettings = [this] { DoRefresh(); },
                .StartsByItself = true});
  if (TSITreiber *treiber = Station.SITreiber())
    treiber->SICard6BlockListe.clear(); // the number is enough
}

// The station comes last: no card finds a printer that was not chosen yet.
void TZRRptErgDruckServiceForm::DoAfterVisible()
{
  AskLabelPrinter();
  for (TVNCheckbox *box : {fld_PrintLabel, fld_LabelSplitExt}) // each layout has a printer of its own
    Connect(box, &TVNCheckbox::Changed, this, &TZRRptErgDruckServiceForm::AskLabelPrinter);
  Connect(findChild<TVNCombobox *>("fld_LabelLayoutNamen"), &TVNCombobox::Changed, this,
          &TZRRptErgDruckServiceForm::AskLabelPrinter);
  for (TKatErgebnis &ergebnis : FErgebnisse) {
    if (!ergebnis.Option)
      continue;
    OpenOrCloseErgForm(ergebnis);
    Connect(ergebnis.Option, &TVNCheckbox::Changed, this, [this, &ergebnis] { OpenOrCloseErgForm(ergebnis); });
  }
  spReportLeft->SetOpened(true);
  Station.AfterVisible();
}

void TZRRptErgDruckServiceForm::DoBeforeClose()
{
  for (TKatErgebnis &ergebnis : FErgebnisse)
    CloseErgForm(ergebnis);
  Station.Close();
}

// --- printers

void TZRRptErgDruckServiceForm::AskLabelPrinter()
{
  if (fld_PrintLabel->isChecked() && !AskPrinterOf(LabelLayout, true))
    fld_PrintLabel->setChecked(false);
}

void TZRRptErgDruckServiceForm::OpenOrCloseErgForm(TKatErgebnis &ergebnis)
{
  CloseErgForm(ergebnis);
  if (!ergebnis.Option->isChecked())
    return;
  if (!RunGuarded([&] { OpenErgForm(ergebnis); }))
    ergebnis.Option->setChecked(false);
  FocusForm();
}

// Aborts when it has no printer.
void TZRRptErgDruckServiceForm::OpenErgForm(TKatErgebnis &ergebnis)
{
  TKatDruck &druck = CreateErgForm(ergebnis.ReportId, ergebnis.Umfang);
  auto close = qScopeGuard([&] { druck.Form.close(); });
  druck.Form.fld_ZeitAbs->SetWKZeitAbs(fld_ZeitAbs->WKZeitAbs());
  druck.Form.fld_ZeitFormat->SetWKZeitFormat(ZeitFormat());
  druck.Form.ShowWindow();
  if (!druck.SetPrinter())
    Abort();
  close.dismiss();
  ergebnis.Druck = &druck;
  const auto switchOff = [&ergebnis] {
    if (!ergebnis.Druck)
      ergebnis.Option->setChecked(false);
  };
  // Queued, so that the option is remembered as it was when all windows are closed together.
  Connect(&druck, &QObject::destroyed, this, switchOff, Qt::QueuedConnection);
}

void TZRRptErgDruckServiceForm::CloseErgForm(TKatErgebnis &ergebnis)
{
  if (const QPointer<TKatDruck> druck = std::exchange(ergebnis.Druck, nullptr))
    druck->Form.close();
}

// --- a card

void TZRRptErgDruckServiceForm::HandleCard(const TControlCard &card)
{
  const int chipNr = card.ChipNr();
  if (LetzterChip == chipNr)
    return Station.SetSignal(card);
  LetzterChip.reset();
  const QString lesezeit = LongTimeText();
  MLText fehler;
  if (!RunBusy([&] { RunDBStep([&] { fehler = PrintForChip(chipNr); }); }, true)) {
    const QString cause = LastMessage.simplified();
    return WriteFehler(lesezeit, chipNr, "Ausdruck abgebrochen", cause); // nobody waits: the next runner tries again
  }
  if (!fehler.isEmpty())
    return WriteFehler(lesezeit, chipNr, fehler);

  LetzterChip = chipNr;
  TeilnDB.Locate("IdNr", aktTeilnIdNr);
  TZeile zeile = Zeile(1).Add(TeilnFelder(Quelle(true), FormEtappe)).Add(PersonFelder(TeilnDB, FormEtappe));
  zeile.Set(fidLesezeit, lesezeit).Set(fidText, AusgabenText()).WriteOnline(aktTeilnIdNr);
  ShowFarbe(Gedruckt);
  Station.SetSignal(card);
}

// Of several who ran with a card the one who was read last. While that reading waits for its runner, nobody.
bool TZRRptErgDruckServiceForm::LocateTeiln(int chipNr)
{
  const QList<int> besitzer = GetKartenBesitzer(chipNr, FormEtappe, TeilnDB);
  int idNr = besitzer.value(0, -1);
  QDateTime zuletzt;
  TTable chip = WKDaten->CreateWKTable(Tabelle::Chip[FormEtappe]);
  chip.SetFilter("TbNr=1 AND ChipNr=" + QString::number(chipNr));
  chip.SetFiltered(true);
  for (OpenDBTable(chip); !chip.Eof(); chip.Next()) {
    const QDateTime leseZeit = chip.DateTime("ChipLesezeit");
    const bool isSpaeter = !zuletzt.isValid() || leseZeit > zuletzt;
    if (isSpaeter && TeilnDB.Locate("IdNr", chip.Int("IdNr")) &&
        (besitzer.contains(TeilnDB.Int("IdNr")) || IsReserveTeiln(TeilnDB))) {
      zuletzt = leseZeit;
      idNr = TeilnDB.Int("IdNr");
    }
  }
  return TeilnDB.Locate("IdNr", idNr) && !IsReserveTeiln(TeilnDB);
}

// What is wrong with the card; nothing when all was printed. A runner who takes this station for that of the finish
// must not hear its signal: to him it says that his card is stored.
MLText TZRRptErgDruckServiceForm::PrintForChip(int chipNr)
{
  RereadWKCfg();
  OpenDatabase(); // with what the finish has stored meanwhile
  if (!LocateTeiln(chipNr))
    return "Chip nicht gefunden";
  aktTeilnIdNr = TeilnDB.Int("IdNr");
  TTable chip = WKDaten->CreateWKTable(Tabelle::Chip[FormEtappe]);
  OpenDBTable(chip);
  if (!IsChipDa(aktTeilnIdNr, chip) && !HatZielOderWertung(TeilnDB, FormEtappe))
    return "Noch nicht eingelesen";
  const int katNr = TeilnDB.Int("KatNr");
  const QString name = GetLayoutName(TeilnDB, NameLayout());
  ShowChip(chipNr, name, VarToIntStrZero(TeilnDB.Value("StartNr"), false), GetKatKurzStr(katNr, KatDB));
  ShowFarbe(InArbeit);
  BottomPanel->repaint();
  if (fld_PrintLabel->isChecked() && !RunOutput(agLabel))
    Abort();
  PrintServiceReports(QString::number(chipNr) + ' ' + name, katNr);
  return {};
}

void TZRRptErgDruckServiceForm::PrintServiceReports(const QString &teiln, int katNr)
{
  for (const TKatErgebnis &ergebnis : FErgebnisse)
    if (ergebnis.Druck && !ergebnis.Druck->Form.isHidden())
      ergebnis.Druck->PrintReport(teiln, katNr);
}

// --- the log

QString TZRRptErgDruckServiceForm::AusgabenText() const
{
  QStringList texte;
  if (fld_PrintLabel->isChecked())
    texte += IsErweitert() ? MLTranslate("Erweitertes Format") : MLTranslate("Schnellwertung");
  for (const TKatErgebnis &ergebnis : FErgebnisse)
    if (ergebnis.Druck)
      texte += ergebnis.Option->text();
  return texte.join('/');
}

void TZRRptErgDruckServiceForm::ShowChip(int chipNr, const QString &name, const QString &startNr, const QString &kat)
{
  fld_LesChipNr->SetCaption(QString::number(chipNr));
  fld_LesName->SetCaption(name);
  fld_LesStartnr->SetCaption(startNr);
  fld_LesKat->SetCaption(kat);
}

void TZRRptErgDruckServiceForm::ShowFarbe(const QColor &color)
{
  fld_LesChipNr->SetFillColor(color);
  fld_LesName->SetFillColor(color);
}

void TZRRptErgDruckServiceForm::WriteFehler(const QString &lesezeit, int chipNr, const MLText &text,
                                            const QString &grund)
{
  const QString marked = "*** " + MLTranslate(text);
  TZeile zeile = Zeile(1).Set(fidLesezeit, lesezeit).Set(fidChipNr, chipNr);
  zeile.Set(fidName, marked).Set(fidNachname, marked).Set(fidText, grund).WriteOnline();
  ShowChip(chipNr, grund.isEmpty() ? MLTranslate(text) : grund);
  ShowFarbe(Fehler);
}
