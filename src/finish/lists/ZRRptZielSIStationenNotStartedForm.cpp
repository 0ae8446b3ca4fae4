#include "finish/lists/ZRRptZielSIStationenNotStartedForm.h"

#include "eventdb/tables/DBTable.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "reports/list/AuswahlSuche.h"

static const TFormRegistration<TZRRptZielSIStationenNotStartedForm> Registration;

void TZRRptZielSIStationenNotStartedForm::InitReport()
{
  NurGemeldete = false;
  TZRRptZielReportsBaseForm::InitReport();
  HelpContext = 5190;
  UseListen({{5190001, "Nicht gestartete Teilnehmer ermitteln"}});
  UseLogWindow();
  AddSuche(*spAuswahl);
  TBuild buttons = UseStartLeiste("Pruefen Sie links die Einstellungen.\\\\n"
                                  "Falls noetig, waehlen Sie die gewuenschten Teilnehmer aus der Liste.\\\\n"
                                  "Klicken Sie dann auf Start!");
  buttons.Add(VN(btn_Start), "Start_Action", "Nicht gestartete Teilnehmer ermitteln", [this] { Run(false); });
  buttons.Add(VN(btn_Undo), "ZuruecksetzenTOK", "Nicht gestartete Teilnehmer zuruecksetzen", [this] { Run(true); });
  buttons.Stretch();
}

void TZRRptZielSIStationenNotStartedForm::BuildSettings(TBuild &panel)
{
  gb_Settings->SetCaption("Nicht gestartete");
  TBuild stempel = panel.Panel(VN(gb_StempelTyp), "Stempel, die geprueft werden sollen");
  stempel.Add(VN(fld_CheckStempel), "Pruefstempels");
  stempel.Add(VN(fld_StartStempel), "Startstempels");
  stempel.Add(VN(fld_ClearStempel), "Loeschstempels");
  fld_CheckStempel->setChecked(true);
  fld_StartStempel->setChecked(true);
}

QList<TZRRptZielSIStationenNotStartedForm::TStempelKiste> TZRRptZielSIStationenNotStartedForm::StempelKisten() const
{
  return {{fld_CheckStempel, opCheck, "Anzahl Pruefstempel (Geraetespeicher/Funk):"},
          {fld_StartStempel, opStart, "Anzahl Startstempel (Geraetespeicher/Funk):"},
          {fld_ClearStempel, opClear, "Anzahl Loeschstempel  (Geraetespeicher/Funk):"}};
}

int TZRRptZielSIStationenNotStartedForm::StartArten() const
{
  int arten = 0;
  for (const TStempelKiste &kiste : StempelKisten())
    if (kiste.Box->isChecked())
      arten |= StempelArt(kiste.OpTyp);
  return arten;
}

bool TZRRptZielSIStationenNotStartedForm::HatStempel() const
{
  const TStationsStempel &stempel = Pruefung->Stempel();
  return std::ranges::any_of(StempelKisten(), [&](const TStempelKiste &kiste) {
    return kiste.Box->isChecked() && stempel.AnzStationen.value(kiste.OpTyp) + stempel.AnzFunk.value(kiste.OpTyp) > 0;
  });
}

void TZRRptZielSIStationenNotStartedForm::DoEtappeChange()
{
  TZRRptZielReportsBaseForm::DoEtappeChange();
  WriteLeer(2);
  ReportWriter.WriteLog("***** " + MLTranslate("Warnung") + ": " + MLTranslate("Etappe wurde geaendert") + ' ' +
                        MLTranslate("Etappe") + ' ' + QString::number(FormEtappe));
  ReportWriter.WriteLog(" ", true);
  SetListTitel();
}

// --- a run

void TZRRptZielSIStationenNotStartedForm::Run(bool isZurueck)
{
  IsZurueck = isZurueck;
  if (StartArten() == 0)
    FehlerDlgAbort(this, "Keine Stempel ausgewaehlt");
  if (tvReportAuswahl->SelectedCount() == 0)
    FehlerDlgAbort(this, "Keine Teilnehmer ausgewaehlt");
  Gefunden.clear();
  if (!DoRefresh() || Gefunden.isEmpty())
    return;
  if (Bestaetigt())
    Store();
  else
    ReportWriter.WriteLog(Fett + MLTranslate("+++ Aktion abgebrochen"));
  ReportWriter.WriteLog(" ", true);
}

void TZRRptZielSIStationenNotStartedForm::DoBeforeLoad()
{
  TZRRptZielReportsBaseForm::DoBeforeLoad();
  Pruefung = std::make_unique<TStartPruefung>(FormEtappe, StartArten(), IsZurueck);
  WriteLeer();
  ReportWriter.WriteLog(Fett +
                        MLTranslate(IsZurueck ? MLText("Nicht gestartete Teilnehmer zuruecksetzen")
                                              : MLText("Nicht gestartete Teilnehmer ermitteln")) +
                        "  " + LongTimeText());
  ReportWriter.WriteLog(" ");
  if (!Startplaetze.IsAlle())
    ReportWriter.WriteLog(Fett + MLTranslate("Ausgewaehlte Startplaetze") + ":  " + Startplaetze.Text());
  ReportWriter.WriteLog(MLTranslate("Anzahl ausgewaehlte Teilnehmer") + ": " + spAuswahl->fld_Anz->text());
  ReportWriter.WriteLog(gb_StempelTyp->Caption());
  const TStationsStempel &stempel = Pruefung->Stempel();
  for (const auto &[box, opTyp, anzahl] : StempelKisten()) {
    QString text = "    " + box->text() + ": " + MLTranslate(box->isChecked() ? "Ja" : "Nein");
    if (box->isChecked())
      text += QString("  %1 %2/%3")
                  .arg(MLTranslate(anzahl))
                  .arg(stempel.AnzStationen.value(opTyp))
                  .arg(stempel.AnzFunk.value(opTyp));
    ReportWriter.WriteLog(text);
  }
  ReportWriter.WriteLog(" ");
  ReportWriter.WriteLog(MLTranslate("Anzahl eingelesene Chips:") + ' ' + QString::number(ChipDB.RecordCount()));
  ReportWriter.WriteLog(" ");
}

void TZRRptZielSIStationenNotStartedForm::LoadSelectedRecords()
{
  QList<int> teiln;
  for (const QVariant &key : spAuswahl->SelectedKeys())
    teiln += key.toInt();
  if (const int doch = IsZurueck ? 0 : Pruefung->StoreGestartete(teiln); doch > 0)
    ReportWriter.WriteLog(MLTranslate("Teilnehmer, die doch gestartet sind und wieder gewertet werden:") + ' ' +
                          QString::number(doch));
  Gefunden = Pruefung->Find(teiln);
  OhneMannschaft = Pruefung->FindOhneMannschaft(teiln);
  TeilnDB.Refresh();
  for (const int idNr : std::as_const(Gefunden))
    if (TeilnDB.Locate("IdNr", idNr))
      TeilnZeile().Write(idNr);
}

void TZRRptZielSIStationenNotStartedForm::DoAfterLoad()
{
  ReportWriter.WriteLog(" ");
  ReportWriter.WriteLog(Fett + MLTranslate("Anzahl Teilnehmer") + ": " + QString::number(Gefunden.size()));
  ReportWriter.WriteLog(" ");
  QStringList namen;
  for (const int idNr : std::as_const(OhneMannschaft))
    if (TeilnDB.Locate("IdNr", idNr))
      namen += GetLayoutName(TeilnDB, NameLayout());
  if (!namen.isEmpty()) {
    ReportWriter.WriteLog(Fett + ("***** " +
                                  MLTranslate("Ihre Mannschaft ist ohne sie gestartet. Setzen Sie ihre Wertung in "
                                              "\"Chips auswerten\":") +
                                  ' ' + namen.join(", ")));
    ReportWriter.WriteLog(" ");
  }
  if (!Gefunden.isEmpty())
    return;
  ReportWriter.WriteLog(Fett + MLTranslate(IsZurueck ? MLText("+++ Es wurden keine passenden Teilnehmer gefunden.")
                                                     : MLText("+++ Es wurden keine fehlenden Teilnehmer gefunden.")));
  ReportWriter.WriteLog(" ");
}

bool TZRRptZielSIStationenNotStartedForm::Bestaetigt()
{
  if (IsZurueck)
    return FrageDlg(this, windowTitle(),
                    "Die angezeigten Teilnehmer haben keinen Stempel und werden wieder auf OK zurueckgesetzt.");
  QStringList fremdeChips;
  for (const auto &[chipNr, zeit] : Pruefung->FremdeChips().asKeyValueRange())
    fremdeChips += QString::number(chipNr) + (zeit == KeineZeit ? QString() : " (" + UhrzeitText(zeit) + ')');
  if (!fremdeChips.isEmpty())
    return FrageNeinDlg(this, windowTitle(),
                        MLTranslate("Diese Chips sind gestartet, gehoeren aber niemandem: %1\\\\n"
                                    "Ihre Laeufer koennen noch unterwegs sein und unter den Angezeigten stehen.\\\\n"
                                    "Trotzdem alle als nicht gestartet werten?")
                            .arg(fremdeChips.join(", ")));
  if (HatStempel())
    return FrageDlg(this, windowTitle(),
                    "Die angezeigten Teilnehmer haben keinen Stempel und werden jetzt als nicht gestartet gewertet.");
  return FrageNeinDlg(this, windowTitle(),
                      "Es wurden noch keine Stempel der gewaehlten Arten eingelesen.\\\\n"
                      "Die angezeigten Teilnehmer koennen also noch unterwegs sein.\\\\n"
                      "Trotzdem alle als nicht gestartet werten?");
}

void TZRRptZielSIStationenNotStartedForm::Store()
{
  int anzahl = 0;
  RunDBStep([&] { anzahl = Pruefung->Store(Gefunden); });
  ReportWriter.WriteLog(Fett +
                        ("***** " + MLTranslate(IsZurueck ? MLText("Diese Teilnehmer wurden wieder zurueckgesetzt.")
                                                          : MLText("Diese Teilnehmer wurden als nicht gestartet "
                                                                   "gewertet."))));
  if (const qsizetype inzwischen = Gefunden.size() - anzahl; inzwischen > 0)
    ReportWriter.WriteLog(MLTranslate("Davon ausgenommen, weil sie inzwischen eine Spur haben:") + ' ' +
                          QString::number(inzwischen));
  if (MainForm())
    PostFormMessage(MainForm(), TFormMsg::ReadoutsChanged);
}
