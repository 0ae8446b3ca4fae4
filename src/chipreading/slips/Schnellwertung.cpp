#include "chipreading/slips/Schnellwertung.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "platform/files/IniFile.h"
#include "platform/windows/QuietMessages.h"
#include "reports/labels/VNLabelPrintDlgForm.h"
#include "reports/labels/VNLabelPrintout.h"
#include "reports/list/BaseReportForm.h"

#include <QScopedValueRollback>

static QString WithCount(const MLText &text, int count)
{
  return QString("%1 [%2]").arg(MLTranslate(text)).arg(count);
}

static TIniFile LastFormatIni()
{
  return TIniFile(GetReportIniName("00" + QString::number(AbschnittLabelId)));
}

bool AskPrinterOf(TVNLabelLayout &layout, bool settingsOnly)
{
  const auto dialog = CreateDlg<TVNLabelPrintDlgForm>(layout.ReportForm, layout);
  if (settingsOnly)
    dialog->SetSettingsOnly();
  return dialog->ShowModal() == mrOk && layout.SavePrinterSettings();
}

TSchnellwertung::TSchnellwertung(TBaseReportForm &form)
    : FForm(form)
{
  FAutoTimer.setSingleShot(true);
  FAutoTimer.setInterval(1);
  Connect(&FAutoTimer, &QTimer::timeout, this, &TSchnellwertung::PrintAutomatic);
}

// --- settings

void TSchnellwertung::BuildModus(TBuild &panel)
{
  panel.Panel(VN(gb_Schnellw), "Schnellwertung").Add(VN(fld_SchnellwModus));
  fld_SchnellwModus->addItems({MLTranslate("Keine"), MLTranslate("Warteschlange"), MLTranslate("Automatisch")});
  fld_SchnellwModus->setMinimumContentsLength(16); // with the count
  for (TVNCombobox *choice : {fld_SchnellwModus, FForm.findChild<TVNCombobox *>("fld_LabelLayoutNamen")})
    Connect(choice, &TVNCombobox::Changed, this, &TSchnellwertung::fld_SchnellwModusClick);
  const MLText hint = "Schnellwertungs-Abschnitte drucken";
  FForm.miLabel->setToolTip(hint);
  FForm.miLabelPdf->hide();
}

void TSchnellwertung::KeepModusInAppCfg()
{
  fld_SchnellwModus->setCurrentIndex(qMin<int>(AppCfg->SchnellwModus, swAutomatisch));
  Connect(fld_SchnellwModus, &TVNCombobox::Changed, this, [this] {
    AppCfg->SchnellwModus = quint8(Modus());
    AppCfg->WriteAppCfg();
  });
}

void TSchnellwertung::BuildFormat(TReportOptionen &optionen)
{
  TBuild(gb_Schnellw).Add(VN(fld_SplitExt), "Erweitertes Format", "Mit den Besten der Kategorie", [this] {
    FForm.ApplyReportIds();
    fld_SchnellwModusClick();
  });
  optionen.Add(fld_SplitExt, "Split", "Extended", false);
}

TSchnellwModus TSchnellwertung::Modus() const
{
  return TSchnellwModus(qMax(0, fld_SchnellwModus->currentIndex()));
}

int TSchnellwertung::LabelId() const
{
  return AbschnittLabel(fld_SplitExt && fld_SplitExt->isChecked());
}

void TSchnellwertung::DefineLabelFields()
{
  TTolvaRptErgExtLib::DefineErgLabelFields(FForm.LabelLayout, fld_SplitExt && fld_SplitExt->isChecked());
}

void TSchnellwertung::Start()
{
  FStarted = true;
  UpdateMenu();
  fld_SchnellwModusClick();
}

// Each layout has a printer of its own, so another one is asked for again.
void TSchnellwertung::fld_SchnellwModusClick()
{
  if (!FStarted)
    return;
  RememberLayout();
  const QSignalBlocker renaming(fld_SchnellwModus);
  ShowLabelPrintDialog = Modus() != swAutomatisch;
  if (Modus() != swAutomatisch) {
    fld_SchnellwModus->setItemText(swAutomatisch, MLTranslate("Automatisch"));
    return;
  }
  const QScopedValueRollback<bool> busy(FBusy, true); // no slip goes to the printer that is being replaced
  AskPrinterOf(FForm.LabelLayout, true);
  AnzSchnellwAuto = FForm.LabelLayout.AnzReihen * FForm.LabelLayout.AnzSpalten;
  fld_SchnellwModus->setItemText(swAutomatisch, WithCount("Automatisch", AnzSchnellwAuto));
  Rehearse();
  FAutoTimer.start();
}

// So that the first runner waits no longer for his slip than the others. What fails here is told when it counts.
void TSchnellwertung::Rehearse()
{
  const TQuietMessages quiet;
  RunGuarded([this] {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    OpenDBTable(teiln);
    if (teiln.Eof())
      return;
    TVNLabelPrintout output(FForm.ReportWriter.ListTitel, FForm.LabelLayout);
    output.ShowBox = false;
    output.IsRehearsal = true;
    Fill(output, {{teiln.Int("IdNr"), WKDaten->aktEtappe}});
    output.Print();
  });
}

// For single slips. A file that cannot be written must not keep the window from its work.
void TSchnellwertung::RememberLayout()
{
  const TQuietMessages quiet;
  RunGuarded([this] {
    FForm.LabelLayout.SaveGeneralSettings();
    if (!fld_SplitExt)
      return;
    TIniFile ini = LastFormatIni();
    ini.WriteBool("Split", "Extended", fld_SplitExt->isChecked());
    ini.Save();
  });
}

// --- the queue

void TSchnellwertung::UpdateMenu()
{
  FForm.miLabel->setText(WithCount("Schnellwertung", Anzahl()));
  FForm.miLabel->setEnabled(Anzahl() > 0);
}

void TSchnellwertung::AddSchnellwListe(int idNr, int etappe)
{
  if (Modus() == swKeine)
    return;
  if (!SchnellwListe.contains(TAbschnitt{idNr, etappe}))
    SchnellwListe += {idNr, etappe};
  UpdateMenu();
  if (!FAutoTimer.isActive())
    FAutoTimer.start();
}

// A sheet at a time: cards are read between the sheets of a long queue, and a printer that is out of order costs one.
void TSchnellwertung::PrintAutomatic()
{
  const int sheet = qMax(1, AnzSchnellwAuto);
  if (Modus() != swAutomatisch || FBusy || Anzahl() < sheet)
    return;
  const QScopedValueRollback<bool> busy(FBusy, true);
  TQuietMessages quiet;
  if (RunGuarded([&] { Print(sheet, false); })) {
    FLastError.clear();
    FAutoTimer.start();
    return;
  }
  const QString error = quiet.Texts.join(' ').simplified();
  if (std::exchange(FLastError, error) == error)
    return;
  FForm.ReportWriter.WriteLog(
      "\001*** " + MLTranslate("Abschnitt nicht gedruckt, er bleibt in der Warteschlange") + ": " + error, true);
}

void TSchnellwertung::PrintLabels()
{
  if (FBusy)
    Abort();
  const QScopedValueRollback<bool> busy(FBusy, true);
  const bool isAsked = ShowLabelPrintDialog;
  if (isAsked && !AskPrinterOf(FForm.LabelLayout, false))
    Abort();
  ShowLabelPrintDialog = true; // after a failure the user can choose another printer
  Print(Anzahl(), isAsked);
  ShowLabelPrintDialog = false;
  FAutoTimer.start();
}

void TSchnellwertung::Print(int count, bool showBox)
{
  const QList<TAbschnitt> job = SchnellwListe.mid(0, count);
  TVNLabelPrintout output(FForm.ReportWriter.ListTitel, FForm.LabelLayout);
  output.ShowBox = showBox;
  Fill(output, job);
  if (!output.Print())
    Abort();
  SchnellwListe.remove(0, job.size()); // others may have come meanwhile
  UpdateMenu();
}

void TSchnellwertung::Fill(TVNLabelPrintBase &output, const QList<TAbschnitt> &job)
{
  const TAbschnittFormat format{FForm.fld_ZeitFormat->WKZeitFormat(), FForm.fld_ZeitAbs->WKZeitAbs(),
                                FForm.fld_NameLayout->NameLayout()};
  WKDaten->ReadWKCfg(); // another computer may have corrected the time steps
  RunDBStep([&] {
    int etappe = 0;
    for (const TAbschnitt &abschnitt : job) {
      if (OnLoadLabelPrint) {
        output.WriteNewLabel();
        OnLoadLabelPrint(output, abschnitt.IdNr);
        continue;
      }
      if (std::exchange(etappe, abschnitt.Etappe) != abschnitt.Etappe)
        FSlips = std::make_unique<TTolvaRptErgExtLib>(etappe, format);
      FSlips->WriteAbschnitt(output, abschnitt.IdNr);
    }
  });
}

bool TSchnellwertung::CloseQuery()
{
  if (SchnellwListe.isEmpty())
    return true;
  if (FrageDlg(&FForm, FForm.windowTitle(), "Es sind noch Schnellwertungs-Abschnitte zu drucken.\\\\nJetzt drucken?"))
    return FForm.RunOutput(agLabel);
  SchnellwListe.clear();
  UpdateMenu();
  return true;
}

// --- a single slip

void PrintAbschnitt(QWidget *owner, int idNr, int etappe, const TAbschnittFormat &format)
{
  const bool extended = LastFormatIni().ReadBool("Split", "Extended", false);
  TVNLabelLayout layout(owner);
  layout.SetReportId(AbschnittLabel(extended));
  TLayoutLeiste(layout).ReadFile();
  if (!AskPrinterOf(layout, false))
    Abort();
  TVNLabelPrintout output("Schnellwertung", layout);
  WKDaten->ReadWKCfg(); // another computer may have corrected the time steps
  RunDBStep([&] { TTolvaRptErgExtLib(etappe, format).WriteAbschnitt(output, idNr); });
  if (!output.Print())
    Abort();
}
