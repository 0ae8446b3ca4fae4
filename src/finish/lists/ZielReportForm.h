#pragma once
// What the lists at the finish share: every person counts for himself, also in a team, and has a start and a finish.

#include "reports/list/TeilnReportForm.h"

TAuswahl ZielAuswahl(); // all who are entered for the stage, by start number, with finish, status and course
QString BahnBez(const QVariant &bahnNr, TAuswahlDaten &daten); // or that there is none

class TZielReportForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::TTeilnReportForm;

protected:
  static constexpr QChar Fett{1}, Kursiv{2}; // at the start of a cell or a log line

  void InitReport() override;
  void UpdateWKZeitSpalte() override;
  void DoEtappeChange() override;

  TZeile PersonZeile(); // of the entry on which TeilnDB stands, with its own start, finish and time or status
  QString ZeitOderWertung(int zeit, int ncKen) const { return TWKZeit(zeit, ncKen, ZeitFormat()).RptText(); }
  int ZeitOf(const TEtappeName &feld) const { return ZeitFeld(TeilnDB, feld[FormEtappe]); }
  int NCKen() const { return TeilnDB.Int(Feld::NCKen[FormEtappe]); }
  bool LocateGelesen(int idNr); // false also when the entry has no read-out

  void WriteAbsatz(const QString &text);      // a log line between blank ones
  void WriteUeberschrift(const MLText &text); // a header that stays with its first lines

  TTable ChipDB;
};
