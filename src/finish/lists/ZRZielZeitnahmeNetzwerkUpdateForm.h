/*
 * Declares the report form that joins a choice of log file with a read-in run: Log answers for the
 * source, and the overrides supply the records, the run and its sums.
 */
#pragma once

#include "finish/Zeitnahme.h"
#include "finish/lists/ZielReportForm.h"
#include "reports/list/LogDateiWahl.h"
#include "reports/list/Nachlesen.h"

// "Zeitnahme - Netzwerk-Update": the event takes over the times that were stored elsewhere while it was out of reach.
class TZRZielZeitnahmeNetzwerkUpdateForm : public TNachlesen<TEtappenLog<TZielReportForm>>
{
  Q_OBJECT
public:
  explicit TZRZielZeitnahmeNetzwerkUpdateForm(QWidget *owner);
  TLogDateiWahl Log;

protected:
  void InitReport() override;
  void DoAfterVisible() override;
  TTexte Texte() const override;
  QString Herkunft() const override { return Log.Herkunft(); }
  void BuildHerkunft(TBuild &row) override { Log.Build(row); }
  void CheckHerkunft() override { Log.CheckEtappe(FormEtappe); }
  TAuswahl Datensaetze() override;
  void Nachlesen(QList<int> nummern) override;
  // Both counts belong to the last run, since Nachlesen resets them when it begins.
  TSummen Summen() const override { return {{"Eingefuegt", AnzInserts}, {"Gefunden", AnzGef}}; }

private:
  void NeuLaden();
  void FillAuswahl(TTable &list, TAuswahlDaten &daten);
  void WriteLogZeile(const TTable &record, bool isNeu);

  // Has no value until the form has become visible.
  std::optional<TZeitLog> ZielLog;
  int AnzInserts = 0, AnzGef = 0;
};
