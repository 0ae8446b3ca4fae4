#include "finish/lists/ZRRptZielStartBreakForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"

static const TFormRegistration<TZRRptZielStartBreakForm> Registration;

void TZRRptZielStartBreakForm::InitReport()
{
  TZielReportForm::InitReport();
  HelpContext = 5200;
  UseListen({{5200001, "Start-Unterbrechung"}});
  UseLogWindow();
  fld_MT->setEnabled(false);
  TBuild buttons = UseStartLeiste("Pruefen Sie links die Einstellungen.\\\\nKlicken Sie dann auf Start!");
  buttons.Add(VN(btn_Start), "Start_Action", "Startzeiten verschieben", &TZRRptZielStartBreakForm::btn_StartClick);
  buttons.Stretch();
}

void TZRRptZielStartBreakForm::BuildSettings(TBuild &panel)
{
  gb_Settings->SetCaption("Startzeiten verschieben");
  panel.Add(VN(fld_MoveStartZ1), "Beginnen mit");
  panel.Add(VN(fld_MoveDiff), "Verschieben um");
  Startorte.Build(panel);
  panel.Add(VN(fld_MoveFinishers), "Teilnehmer verschieben, die bereits im Ziel sind");
  fld_MoveDiff->SetNegativErlaubt(true);
  Optionen.Add(fld_MoveStartZ1, "Move", "Start", KeineZeit);
  Optionen.Add(fld_MoveDiff, "Move", "Diff", KeineZeit);
  Optionen.Add(fld_MoveFinishers, "Move", "Finishers", false);
}

void TZRRptZielStartBreakForm::UpdateWKZeitSpalte()
{
  fld_MoveStartZ1->SetWKZeitFormat(ZeitFormat());
  fld_MoveStartZ1->SetWKNullzeit(WKDaten->GetAktNullzeit(FormEtappe));
  fld_MoveStartZ1->SetWKZeitAbs(fld_ZeitAbs->WKZeitAbs());
  fld_MoveDiff->SetWKZeitFormat(ZeitFormat());
}

void TZRRptZielStartBreakForm::btn_StartClick()
{
  CheckMoveEingabe();
  if (DoRefresh() && !Verschoben.isEmpty() && MainForm())
    PostFormMessage(MainForm(), TFormMsg::ReadoutsChanged);
}

void TZRRptZielStartBreakForm::CheckMoveEingabe()
{
  ClearFehler();
  CheckFeldEingabe(fld_MoveStartZ1);
  CheckFeldEingabe(fld_MoveDiff);
  AbortOnFehler();
  if (WKZeitAdd(fld_MoveStartZ1->Wert(), fld_MoveDiff->Wert()) < 0)
    AddFeldFehler(fld_MoveDiff, "Verschiebung vor die Nullzeit ist nicht erlaubt");
  AbortOnFehler();
  QString frage = MLTranslate("Wollen Sie die Startzeiten wirklich aendern?");
  if (const int bleiben = BleibenImZiel(Verschiebung()); bleiben > 0)
    frage = MLTranslate("Teilnehmer, die bereits im Ziel sind und ihre Startzeit behalten:") + ' ' +
            QString::number(bleiben) + "\r\n" + frage;
  if (!FrageDlg(this, "Startzeiten verschieben", frage))
    Abort();
}

TStartVerschiebung TZRRptZielStartBreakForm::Verschiebung() const
{
  return {.Etappe = FormEtappe,
          .Ab = fld_MoveStartZ1->Wert(),
          .Um = fld_MoveDiff->Wert(),
          .AuchImZiel = fld_MoveFinishers->isChecked(),
          .IsGewaehlt = [this](const TTable &kat, TTable &bahnen) { return Startorte.IsGewaehlt(kat, bahnen); }};
}

void TZRRptZielStartBreakForm::DoBeforeLoad()
{
  Verschoben.clear();
  WriteLeer();
  ReportWriter.WriteLog(Fett + MLTranslate("Startzeiten verschieben") + "  " + LongTimeText());
  ReportWriter.WriteLog(" ");
  const std::pair<QString, QString> angaben[] = {
      {MLTranslate("Beginnen mit"), fld_MoveStartZ1->text()},
      {MLTranslate("Verschieben um"), fld_MoveDiff->text()},
      {MLTranslate("Startplaetze"), Startorte.fld_Startplatz->GetDisplayText()},
      {MLTranslate("Startboxen"), Startorte.fld_Startbox->GetDisplayText()},
      {fld_MoveFinishers->text(), MLTranslate(fld_MoveFinishers->isChecked() ? "Ja" : "Nein")},
  };
  for (const auto &[name, wert] : angaben)
    ReportWriter.WriteLog("    " + name + ": " + wert);
  ReportWriter.WriteLog(" ");
}

QList<TVerschobenerStart> TZRRptZielStartBreakForm::Verschiebe()
{
  try {
    return VerschiebeStarts(Verschiebung());
  } catch (const EDatabaseError &error) {
    ReportWriter.WriteLog(Fett + ("*** " + MLTranslate("Keine Startzeit wurde geaendert")) + ": " +
                          error.Message.simplified());
    throw;
  }
}

void TZRRptZielStartBreakForm::LoadReport()
{
  Verschoben = Verschiebe();
  TeilnDB.Refresh();
  for (const TVerschobenerStart &start : std::as_const(Verschoben))
    if (TeilnDB.Locate("IdNr", start.IdNr))
      LoadStart(start);
}

void TZRRptZielStartBreakForm::LoadStart(const TVerschobenerStart &start)
{
  QString text = MLTranslate(start.IsZeitNeu ? MLText("Zeit geaendert") : MLText("OK"));
  if (start.IsZeitFehler)
    text += "   " + MLTranslate("Zeitfehler");
  if (start.IsStempelFehler)
    text += "   " + MLTranslate("Stempelfehler");
  PersonZeile().Set(fidText, text).Write(start.IdNr);
}

void TZRRptZielStartBreakForm::DoAfterLoad()
{
  const auto write = [this](const MLText &text, bool TVerschobenerStart::*welche) {
    const auto anzahl = welche ? std::ranges::count(Verschoben, true, welche) : Verschoben.size();
    ReportWriter.WriteLog(MLTranslate(text) + ' ' + QString::number(anzahl));
  };
  ReportWriter.WriteLog(" ");
  write("Startzeiten geaendert", nullptr);
  write("Zeiten geaendert", &TVerschobenerStart::IsZeitNeu);
  write("Fehler Zeiten", &TVerschobenerStart::IsZeitFehler);
  write("Fehler Stempel", &TVerschobenerStart::IsStempelFehler);
  ReportWriter.WriteLog(" ", true);
}
